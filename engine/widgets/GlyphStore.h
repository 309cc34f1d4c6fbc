#pragma once

#include "engine/graphics/Program.h"
#include "engine/widgets/Font.h"

#include <GLES3/gl3.h>

namespace tindlewick {

/// Letters and icons as masks, each drawn once for the very size in which it stands on the screen: small text is as
/// sharp as its outline allows. The painter owns the store and empties it when it is full.
class GlyphStore {
public:
    struct Mask {
        std::int16_t x = 0, y = 0, width = 0, height = 0;    ///< where it lies in the texture
        std::int16_t left = 0, top = 0;                      ///< from the pen to its upper left corner, y up
    };

    GlyphStore();
    ~GlyphStore();
    GlyphStore(const GlyphStore&) = delete;

    /// A letter has a mask for each quarter of a pixel, or the gaps of small text would differ to the eye: the pen
    /// comes back on the whole pixel to its left. With a shade it is what lies around and below the letter, so many
    /// pixels wide.
    const Mask& mask(const Glyph& glyph, float pixels, float& pen, float shade = 0);

    void upload();    ///< once a frame, before drawing
    void clear();
    bool isFull() const { return _isFull; }    ///< letters are missing: clear it and draw again
    GLuint texture() const { return _texture; }
    std::size_t bytes() const { return std::size_t(side) * side; }    ///< of the device's memory
    static constexpr GLenum unit = 14;    ///< of its own: what draws the world leaves its textures bound

private:
    static constexpr int side = 2048;
    struct Key {
        FT_Face face;
        std::uint32_t index, size, quarter, shade;    // both in 64ths
        bool operator==(const Key&) const = default;
    };
    struct Hash {
        std::size_t operator()(const Key& key) const {
            return (std::size_t(key.face) >> 4) * 0x9E3779B97F4A7C15u
                   ^ (std::size_t(key.index) << 20 ^ std::size_t(key.shade) << 40 ^ key.size << 2 ^ key.quarter)
                         * 0xC2B2AE3D27D4EB4Fu;
        }
    };
    Mask draw(const Key& key);
    Mask place(int width, int height, int left, int top);

    std::unordered_map<Key, Mask, Hash> _masks;
    std::vector<std::uint8_t> _pixels;    // the rows that are taken
    graphics::ContextBound _context;
    GLuint _texture = 0;
    int _shelfLeft = 0, _shelfTop = 0, _shelfHeight = 0;
    bool _isFull = false;
    int _dirtyTop = side, _dirtyBottom = 0;
};

}
