#pragma once

#include <cstdint>
#include <ft2build.h>
#include <hb.h>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>
#include FT_FREETYPE_H

namespace tindlewick {

/// A letter or icon on its line, in ems from the start of the line on its baseline, y up.
struct Glyph {
    FT_Face face = nullptr;
    std::uint32_t index = 0;
    float x = 0, y = 0;
    std::uint32_t at = 0;    ///< its first byte in the text
};

/// Text that any label can show: letters with their accents in one piece where Unicode has one, no broken UTF-8, no
/// control characters but new lines, and no marks that turn the direction of what follows.
std::string cleanText(std::string text);

/// One weight of a typeface, put together from the files into which its package splits it: the first file that has a
/// letter draws it, and a letter takes its accents from the same file. Later families stand in for scripts that the
/// first one lacks. The theme owns the fonts.
class Font {
public:
    explicit Font(std::vector<std::string> files);    ///< their contents
    ~Font();
    Font(const Font&) = delete;

    /// Some pairs of letters join in one language and must not in another.
    void setLanguage(const std::string& tag);

    /// Adds the glyphs of a clean text from `pen` on, which moves to its end.
    void shape(std::string_view text, std::vector<Glyph>& into, float& pen) const;
    const Glyph* named(std::string_view name) const;
    std::vector<std::string> names() const;
    float widthOf(const Glyph& icon) const;    ///< of one that was found by name, in ems
    float drop() const;                        ///< from the middle of a line down to its baseline, in ems

private:
    struct File {
        std::string content;
        FT_Face face;
        hb_font_t* font;
        float em;
    };
    struct Letter {
        char32_t letter;
        std::uint32_t at;
    };
    std::uint8_t fileOf(char32_t letter) const { return letter < _fileOf.size() ? _fileOf[letter] : nowhere; }
    void append(std::size_t from, std::size_t to, const File& file, std::vector<Glyph>& into, float& pen) const;
    void attach(Glyph& accent, const Glyph& letter) const;    // for pairs that the font itself does not know

    static constexpr std::uint8_t nowhere = 0xff;
    FT_Library _library;    // of its own: another thread may draw with another font
    std::vector<File> _files;
    std::vector<std::uint8_t> _fileOf;    // by code point, as far as the files go
    hb_buffer_t* _buffer;
    hb_language_t _language = hb_language_from_string("en", -1);
    mutable std::vector<Letter> _letters;
    mutable std::unordered_map<std::string, Glyph> _named;
};

}
