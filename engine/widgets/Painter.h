#pragma once

#include "engine/base/Values.h"
#include "engine/graphics/Program.h"
#include "engine/widgets/GlyphStore.h"
#include "engine/widgets/Measures.h"
#include "engine/widgets/PictureStore.h"

namespace tindlewick {

class Material;

ENUM(FillWay, std::int32_t, Down = 0, Across, Round)    // Round: from a point to the farthest corner

/// What fills a shape: one colour, or two along a way across its box. Outside of start and end the colours stay; more
/// than two stops are more than one shape.
struct Fill {
    Color from, to;
    FillWay way = FillWay::Down;
    float start = 0, end = 1;
    vec2 middle{0.5f};    // where Round begins, as shares of the box

    Fill(Color color) : from(color), to(color) {}
    Fill(Color from, Color to, FillWay way = FillWay::Down, float start = 0, float end = 1, vec2 middle = vec2(0.5f))
        : from(from), to(to), way(way), start(start), end(end), middle(middle) {}
};

/// Draws the interface: everything is a quad of one shader, so that a screen takes one draw call and another for each
/// change of clip or large picture. Callers speak in units, y down; edges come to lie on whole pixels.
class Painter {
public:
    Painter();
    ~Painter();
    Painter(const Painter&) = delete;

    /// Pixels of the target, pixels per unit; for a canvas in the world also the way from its units to the screen.
    void begin(glm::ivec2 size, float unit, const glm::mat4* world = nullptr);
    int end();    ///< draws, tells the number of draw calls

    /// What a widget passes on to all that is in it.
    struct Group {
        vec2 place{0};        ///< comes to lie on a whole pixel: a list that scrolls moves as one piece
        vec2 scale{1};        ///< letters are as sharp as the rest, but fitted to the pixels of the full size
        float degrees = 0;    ///< clockwise
        float alpha = 1;
        bool grey = false;
    };
    void enter(const Group& group);
    struct State;
    const State& state() const { return _groups.back(); }
    void enter(const State& state) { _groups.push_back(state); }    ///< again, later in the same frame
    void leave() { _groups.pop_back(); }
    void shift(vec2 by);                                ///< of the group that was entered last
    Color ink() const { return _groups.back().ink; }    ///< of texts and icons without a colour of their own
    void setInk(Color ink) { _groups.back().ink = ink; }
    float alpha() const { return float(_groups.back().alpha) / 255; }
    bool isHidden() const { return _groups.back().alpha == 0; }

    /// What follows, up to the call without one, also passes through the shader of a material: a file below
    /// assets/Shaders with `vec4 shade(vec4 color, vec2 at)`. The colour is multiplied by its opacity, the place goes
    /// from 0 to 1 across the box and down. `seconds` is there too. Each material costs a draw call.
    void setMaterial(const Material* material, const Area& box = {});

    void clip(const Area& box);    ///< cuts what follows, up to unclip
    void unclip();
    bool isOutside(const Area& box) const;    ///< of what can be seen

    void shape(const Area& box, float radius, const Fill& fill);
    void sweep(const Area& box, float radius, Color color, float share);    ///< clockwise from above
    void ring(const Area& box, float radius, Color color, float width);     ///< around the box, not under it
    void shadow(const Area& box, float radius, Color color, float blur, float down = 0, float grow = 0);
    /// A shadow, an edge or a line within.
    void inner(const Area& box, float radius, Color color, float blur, float down, float width = 0);
    void frame(const Area& box, const Glyph& slices, const Glyph& bead, Color above, Color below);
    void picture(const Area& clip, float radius, const std::string& path, const Area& place, Color tint);
    void texture(const Area& clip, float radius, GLuint texture, const Area& place, Color tint);
    void drawing(const Area& box, GLuint texture);    ///< what a camera drew, its lower row first
    void icon(const Glyph& icon, vec2 corner, float size, Color color, const Area* part = nullptr, float shade = 0);
    /// With a shade, what makes the letter readable on any ground: its dark surroundings, to be drawn before it.
    void letter(const Glyph& glyph, float size, vec2 baseline, Color color, float shade = 0);

    float unit() const { return _unit; }
    bool isIncomplete() const { return _glyphs.isFull() || _pictures.isFull(); }
    void forgetPictures();                                 ///< makes room: draw again
    bool isBound() const { return _context.isBound(); }    ///< or its device is gone, and a new painter is needed
    std::size_t bytes() const { return _glyphs.bytes() + _pictures.bytes() + _quads.size() * sizeof(Quad); }

private:
    enum Kind : std::uint8_t { Linear, Radial, Shadow, Inner, Mask, Image, Sweep };
    using Bytes = std::array<std::uint8_t, 4>;
    using Clip = std::array<int, 4>;

public:
    struct State {
        std::array<float, 4> turn{1, 0, 0, 1};    // where "across" and "down" lead
        vec2 place{0};
        Color ink{1, 1, 1, 1};
        std::uint8_t alpha = 255, grey = 0;
    };

private:
    struct Quad {
        std::array<float, 4> turn, box, map, form;
        Bytes from, to, mode;    // mode: kind, alpha, grey, radius
    };
    struct Run {
        GLuint picture;
        Clip clip;
        std::size_t end;
        const Material* material = nullptr;
        std::array<float, 4> image{};    // the box that a material paints, in pixels from its group's place
        vec2 group{0};
    };
    struct Drawing {
        GLuint program = 0;
        GLint toScreen = -1, values = -1, image = -1, group = -1, seconds = -1;
    };
    Drawing make(const Material* material) const;
    const Drawing& drawingOf(const Material* material);
    struct Placed {
        Area box;    // in pixels
        float radius;
    };
    Placed place(const Area& box, float radius, float grow) const;
    void startRun(GLuint picture, const Clip& clip);
    void startRun(Run run);
    float thickness(float units) const;    // in pixels, at least one: thin lines do not fade
    void add(Kind kind, const Area& pixels, std::array<float, 4> map, std::array<float, 4> form, Color from, Color to,
             std::uint8_t radius = 0);
    float detail(float most) const;
    float detailOfMask(float pixels) const;
    void addMask(const GlyphStore::Mask& mask, float x, float y, Color color, float detail);
    void addPicture(const Area& clip, float radius, const PictureStore::Place& from, const Area& place, Color tint);

    graphics::ContextBound _context;
    GlyphStore _glyphs;
    PictureStore _pictures;
    std::map<std::pair<const class Shader*, std::uint32_t>, Drawing> _drawings;    // by shader and keywords
    GLuint _array = 0, _buffer = 0;
    std::vector<Quad> _quads;
    std::vector<Run> _runs;
    std::vector<State> _groups;
    std::vector<Clip> _clips;
    glm::mat4 _toScreen{1};
    float _unit = 1;
    glm::ivec2 _size{0};
};

}
