#pragma once

#include "engine/graphics/Mood.h"
#include "engine/graphics/Sparks.h"
#include "engine/motion/Model.h"

namespace tindlewick {

class Shader;
class Texture;

namespace graphics {

/// How one camera looks at the world.
struct View {
    glm::mat4 sight{1};    ///< from the world into the picture
    vec3 eye{0}, forward{0, 0, 1};
    MoodValues mood;
    std::uint32_t layers = ~0u;
    vec4 shade{0};
    bool sky = true;
    Color clearColor;
    float time = 0;
};

struct Instance {
    std::uint16_t place;     ///< of its first matrix, in the numbers of the list
    std::uint16_t rows;      ///< to go down in the palette; from there on the marks below
    std::uint16_t values;    ///< of its material
    std::uint16_t phase;     ///< of its flames, so that no two move alike
    static constexpr std::uint16_t palette = 0x100, skinned = 0x200, worn = 0x400;
};

/// What is drawn with one call: instances of one mesh, one shader and one set of textures.
struct Batch {
    const Model* model = nullptr;
    int firstIndex = 0, indexCount = 0;
    const Shader* shader = nullptr;
    std::uint32_t keywords = 0;
    std::array<const Texture*, 2> textures{};
    int first = 0, count = 0;    ///< of the instances
    float height = 0;            ///< of the lowest: what lies on the ground is drawn upwards
};

/// All that one camera draws in a frame.
struct DrawList {
    std::vector<vec4> numbers;    ///< matrices, three each, and values of materials, at multiples of three
    std::vector<Instance> instances;
    std::vector<Batch> solids, shadows, grounds, ghosts;
    Sparks sparks;    ///< all that adds light
    Sparks puffs;     ///< what covers instead: smoke, strings
    std::vector<Blaze> fires;
    std::vector<std::pair<vec3, vec3>> lamps;    ///< where, and how much light
    std::vector<Ref<const Texture>> strips;      ///< rows of colours that materials name by their number; they stay
};

}
}
