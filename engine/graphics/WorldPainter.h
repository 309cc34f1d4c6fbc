#pragma once

#include "engine/graphics/DrawList.h"
#include "engine/graphics/Program.h"

#include <map>

namespace tindlewick::graphics {

class Device;

/// Draws what World lists: shadow map, all that stands there, what lies on the ground, what glows. It owns everything
/// that the drawing context holds of it; when that is lost, another painter takes its place.
class WorldPainter {
public:
    WorldPainter();
    ~WorldPainter();
    WorldPainter(const WorldPainter&) = delete;
    bool isBound() const { return _context.isBound(); }

    struct Order {
        glm::ivec2 size{0};       ///< of the picture
        float scale = 1;          ///< of what is drawn for it
        int shadowSide = 1792;    ///< 0: round shadows
        bool covers = true;       ///< else it is laid over what is there
    };
    /// Afterwards the finished picture is drawn with show().
    void draw(const View& view, const DrawList& list, const Order& order);
    void show() const;                                           ///< over the whole of what is being drawn into
    void read(const Texture& texture);                           ///< a picture that a camera draws into …
    std::vector<std::uint8_t> pixels(const Texture& texture);    ///< … and what is on it, the upper row first
    void showOn(const Texture& texture);
    GLuint nameOf(const Texture& texture) const;    ///< of such a picture, its lower row first; 0: not drawn yet

    struct Costs {
        int calls = 0, triangles = 0, shades = 0;    ///< shades: triangles of the shadow map, beside the others
        std::size_t buffers = 0, textures = 0, targets = 0;    ///< bytes
    };
    Costs costs() const;                             ///< of the last picture
    std::function<void(const char* pass)> onPass;    ///< for measuring

private:
    struct Mesh {
        Ref<const Model> model;
        std::uint32_t firstVertex = 0, vertices = 0, firstIndex = 0, indices = 0;
    };
    struct Picture {
        Ref<const Texture> texture;
        std::uint32_t version = 0;
        GLuint name = 0;
        std::unique_ptr<Target> target;
    };
    struct Variant {
        const Shader* shader;
        std::uint32_t keywords;
        int form;
        friend auto operator<=>(const Variant&, const Variant&) = default;
    };
    enum Form { shadow = 1, light = 2, round = 4, outline = 8 };

    /// What a picture is drawn in. Cameras with pictures of other sizes have some of their own, from frame to frame.
    struct Surfaces {
        std::unique_ptr<Target> shadows, samples, result, half[2];
        GLenum format = 0;
        int idle = 0;    // pictures since it was used
    };
    void takeSurfaces(glm::ivec2 size, GLenum format);
    void setFrame(const View& view, const DrawList& list, const Order& order);
    void upload(const DrawList& list);
    const Mesh& meshOf(const Model& model);
    void grow(std::size_t vertices, std::size_t indices);
    void put(const Mesh& mesh);
    void bind(const Texture* texture, int unit);
    const Program& programOf(const Batch& batch, int form);
    void drawShadows(const DrawList& list);
    void drawSolids(const View& view, const DrawList& list, int form);
    void drawMarks(const View& view, const DrawList& list, int form);
    void drawGlows(const DrawList& list);
    void softenDistance(float stride);
    void drawBatches(const std::vector<Batch>& batches, int form);
    void drawSparks(const Sparks& sparks, const Program& corners, const Program& discs);
    void drawFires(const std::vector<Blaze>& fires);
    void drawFull(const Program& program) const;
    void pass(const char* name) const {
        if (onPass) onPass(name);
    }

    ContextBound _context;
    GLuint _frame = 0, _numbers = 0, _instances = 0, _sparks = 0, _discs = 0, _fires = 0, _vertices = 0, _indices = 0,
           _palette = 0, _strips = 0, _white = 0;
    std::vector<std::pair<const Texture*, std::uint32_t>> _stripsShown;
    GLuint _solidArray = 0, _sparkArray = 0, _discArray = 0, _fireArray = 0;
    int _numberRows = 0;
    std::size_t _vertexRoom = 0, _indexRoom = 0, _vertexCount = 0, _indexCount = 0;
    std::map<const Model*, Mesh> _meshes;
    std::map<const Texture*, Picture> _pictures;
    std::map<Variant, std::unique_ptr<Program>> _programs;

    bool _canDrawLight = true;
    int _samples = 4;
    std::vector<std::pair<vec3, vec3>> _lamps;    // the brightest first
    Surfaces _now;
    std::vector<Surfaces> _others;
    std::unique_ptr<Program> _sky[2], _glow[2], _glowDisc[2], _cover[2], _coverDisc[2], _fire[2], _last[2], _soften;
    bool _light = false;
    mutable Costs _costs;
};

}
