#include "engine/widgets/GlyphStore.h"

#include FT_OUTLINE_H

namespace tindlewick {

GlyphStore::GlyphStore() {
    glGenTextures(1, &_texture);
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, _texture);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_R8, side, side);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
}

GlyphStore::~GlyphStore() {
    if (_context.isBound()) glDeleteTextures(1, &_texture);
}

const GlyphStore::Mask& GlyphStore::mask(const Glyph& glyph, float pixels, float& pen, float shade) {
    float quarters = std::round(pen * 4);
    pen = std::floor(quarters / 4);
    Key key{glyph.face, glyph.index, std::uint32_t(std::lround(pixels * 64)), std::uint32_t(quarters - pen * 4),
            std::uint32_t(std::lround(shade * 64))};

    auto known = _masks.find(key);
    return known != _masks.end() ? known->second : _masks.emplace(key, draw(key)).first->second;
}

GlyphStore::Mask GlyphStore::place(int width, int height, int left, int top) {
    if (_shelfLeft + width + 1 > side) {
        _shelfTop += _shelfHeight;
        _shelfLeft = _shelfHeight = 0;
    }
    if (_shelfTop + height + 1 > side) {
        _isFull = true;
        return {};
    }
    _shelfHeight = std::max(_shelfHeight, height + 1);
    _pixels.resize(std::max(_pixels.size(), std::size_t(_shelfTop + _shelfHeight) * side));

    Mask mask{std::int16_t(_shelfLeft), std::int16_t(_shelfTop), std::int16_t(width),
              std::int16_t(height),     std::int16_t(left),      std::int16_t(top)};
    _shelfLeft += width + 1;
    _dirtyTop = std::min<int>(_dirtyTop, mask.y);
    _dirtyBottom = std::max<int>(_dirtyBottom, mask.y + height);
    return mask;
}

GlyphStore::Mask GlyphStore::draw(const Key& key) {
    FT_Set_Char_Size(key.face, 0, key.size, 72, 72);
    FT_Load_Glyph(key.face, key.index,
                  FT_LOAD_TARGET_LIGHT);    // fits heights to the rows of pixels, leaves widths alone
    auto* slot = key.face->glyph;
    FT_Outline_Translate(&slot->outline, key.quarter * 16, 0);
    FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL);

    const auto& bitmap = slot->bitmap;
    const int width = int(bitmap.width), height = int(bitmap.rows);
    if (!key.shade || !width || !height) {
        auto mask = place(width, height, slot->bitmap_left, slot->bitmap_top);
        for (int row = 0; row < mask.height; ++row)
            std::copy_n(bitmap.buffer + row * bitmap.pitch, width, &_pixels[(mask.y + row) * side + mask.x]);
        return mask;
    }

    // The letter pushed to all sides, farthest down. What is left of the light after all of them is not in the shade.
    const float shade = float(key.shade) / 64;
    const int edge = int(std::ceil(shade)) + 1;
    const int wide = width + 2 * edge, high = height + 2 * edge;
    auto mask = place(wide, high, slot->bitmap_left - edge, slot->bitmap_top + edge);
    if (!mask.width) return mask;
    std::vector<float> light(std::size_t(wide) * high, 1);
    for (auto [x, y] : {std::pair(-0.7f, -0.3f), {0.7f, -0.3f}, {-0.7f, 0.8f}, {0.7f, 0.8f}, {0, 1}}) {
        const float across = x * shade, whole = std::floor(across), part = across - whole;
        const int left = edge + int(whole), down = edge + int(std::lround(y * shade));
        for (int row = 0; row < height; ++row) {
            const auto* from = bitmap.buffer + row * bitmap.pitch;
            auto* to = &light[std::size_t(row + down) * wide + left];
            for (int column = 0; column <= width; ++column) {
                const float here = column < width ? from[column] : 0, before = column ? from[column - 1] : 0;
                to[column] *= 1 - (here * (1 - part) + before * part) / 255;
            }
        }
    }
    for (int row = 0; row < high; ++row)
        for (int column = 0; column < wide; ++column)
            _pixels[(mask.y + row) * side + mask.x + column] =
                std::uint8_t(std::lround(255 * (1 - light[std::size_t(row) * wide + column])));
    return mask;
}

void GlyphStore::upload() {
    if (_dirtyTop >= _dirtyBottom) return;
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, _texture);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, _dirtyTop, side, _dirtyBottom - _dirtyTop, GL_RED, GL_UNSIGNED_BYTE,
                    &_pixels[_dirtyTop * side]);
    _dirtyTop = side;
    _dirtyBottom = 0;
}

void GlyphStore::clear() {
    _masks.clear();
    std::ranges::fill(_pixels, 0);
    _shelfLeft = _shelfTop = _shelfHeight = 0;
    _isFull = false;
    _dirtyTop = 0;
    _dirtyBottom = int(_pixels.size() / side);
}

}
