#pragma once

#include "engine/base/Map.h"
#include "engine/motion/Skeleton.h"

namespace tindlewick {

struct Vertex {
    vec3 position{0};
    std::int8_t normal[4] = {};    ///< the last is the joint
    std::uint8_t tint[4] = {};     ///< a colour as shown; on figures column and row of the palette. Last: the open sky
};

/// A place that moves with a joint: a socket for a tool, a point for effects.
struct Spot {
    int joint = -1;    ///< -1: fixed to the model
    glm::mat4 place{1};
};

/// A light that shines by itself, without lighting others.
struct Glow {
    Spot spot;    ///< its size is the radius
    vec3 light;
    bool flat = false;    ///< lies on the ground under a lamp
};

/// One look of a figure, or one mesh of a piece.
struct ModelPart {
    std::string name;
    int first = 0, count = 0;    ///< of the indices
    vec3 low{1e9f}, high{-1e9f};
};

/// What a GLB holds, turned once into the left-handed space of the world: meshes, skeleton, clips, places. It never
/// changes afterwards. In a template "Models/archer" names assets/Models/archer.glb; a damaged file gives a plain box.
class Model : public Object {
public:
    const ModelPart* part(std::string_view name) const;
    const Spot* spot(const std::string& name) const { return spots.find(name); }
    void pack();    ///< whoever builds one ends with it: equal corners become one, and no room is left over

    std::string path;
    std::vector<Vertex> vertices;
    std::vector<std::uint32_t> indices;
    std::vector<ModelPart> parts;
    Pin<Skeleton> skeleton = Create<Skeleton>();    ///< without joints: it stands still
    std::vector<Glow> glows;
    Map<std::string, Spot> spots;
    vec3 low{1e9f}, high{-1e9f};
    std::vector<std::uint8_t> palette;    ///< of a figure: 32 colours by 16 rows of people; alpha 0 shines by itself
    bool isFigure = false;                ///< takes its colours from the palette
    bool isMark = false;                  ///< lies on the ground, unlit and blended
};

/// Reads the bytes of a GLB; throws what is wrong with them.
Pin<Model> readModel(const std::string& path, const std::string& bytes);
/// A box of half a square: what stands in for a model that can't be read.
Pin<Model> plainBox();

}
