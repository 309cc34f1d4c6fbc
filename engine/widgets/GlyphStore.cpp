#include "engine/widgets/GlyphStore.h"

#include FT_OUTLINE_H

namespace tindlewick {

GlyphStore::GlyphStore() : _pixels(side * side) {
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

const GlyphStore::Mask& GlyphStore::mask(const Glyph& glyph, float pixels, float& pen) {
    float quarters = std::round(pen * 4);
    pen = std::floor(quarters / 4);
    Key key{glyph.face, glyph.index, std::uint32_t(std::lround(pixels * 64)), std::uint32_t(quarters - pen * 4)};

    auto known = _masks.find(key);
    return known != _masks.end() ? known->second : _masks.emplace(key, draw(key)).first->second;
}

GlyphStore::Mask GlyphStore::draw(const Key& key) {
    FT_Set_Char_Size(key.face, 0, key.size, 72, 72);
    FT_Load_Glyph(key.face, key.index,
                  FT_LOAD_TARGET_LIGHT);    // fits heights to the rows of pixels, leaves widths alone
    auto* slot = key.face->glyph;
    FT_Outline_Translate(&slot->outline, key.quarter * 16, 0);
    FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL);

    const auto& bitmap = slot->bitmap;
    int width = int(bitmap.width), height = int(bitmap.rows);
    if (_shelfLeft + width + 1 > side) {
        _shelfTop += _shelfHeight;
        _shelfLeft = _shelfHeight = 0;
    }
    if (_shelfTop + height + 1 > side) {
        _isFull = true;
        return {};
    }
    _shelfHeight = std::max(_shelfHeight, height + 1);

    Mask mask{std::int16_t(_shelfLeft), std::int16_t(_shelfTop),         std::int16_t(width),
              std::int16_t(height),     std::int16_t(slot->bitmap_left), std::int16_t(slot->bitmap_top)};
    for (int row = 0; row < height; ++row)
        std::copy_n(bitmap.buffer + row * bitmap.pitch, width, &_pixels[(mask.y + row) * side + mask.x]);
    _shelfLeft += width + 1;
    _dirtyTop = std::min<int>(_dirtyTop, mask.y);
    _dirtyBottom = std::max<int>(_dirtyBottom, mask.y + height);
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
    _dirtyBottom = side;
}

}
