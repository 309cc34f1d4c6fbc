#pragma once

#include "engine/widgets/Theme.h"

namespace tindlewick {

/// A text as glyphs: shaped once, and broken into lines for the width that it gets. Places are in ems of its look.
///
/// Marks of rich texts, each up to its "</…>": <b>, <color=bad>, <color=#ffbb29>, <size=80%>, <size=+5>, <size=40>,
/// <voffset=0.2em>, <style=Label>, <link=terms>; and alone <sprite=hearts>, <sprite name="hearts" color=bad>,
/// <sprite=2>. All else is text.
class TextFlow {
public:
    struct Run {
        std::uint32_t first = 0;    // glyph
        const Font* font = nullptr;
        float size = 1, up = 0;    // shares of the look's size
        std::optional<Color> color;
        float opacity = 1;
        std::string link;
        Sprite sprite;
    };
    struct Line {
        std::uint32_t first = 0, last = 0;    // glyphs
        float from = 0, to = 0;               // where it begins and ends in the shaped text
    };

    void shape(std::string_view text, const TextLook& look, float size, bool isRich,
               const Map<std::string, Sprite>& sprites);
    void breakInto(float width, bool wraps);    ///< in ems
    /// Two lines of whole sentences, if none of them gets much longer than the other.
    void breakBetweenSentences(float width);
    /// Ends each line that is too long, and the last one that has room, with "…".
    void shorten(float width, std::size_t lines);
    float width() const { return _width; }               ///< unbroken
    bool splitsWords() const { return _splitsWords; }    ///< some are longer than a line

    const std::vector<Line>& lines() const { return _lines; }
    /// With a shade, only what lies around its letters, all in that colour.
    void draw(Painter& painter, vec2 corner, float size, float width, float share, float lineHeight, Color color,
              float shade = 0) const;
    const Run* runAt(const Line& line, float x) const;
    float placeOf(std::uint32_t at) const;    ///< of the letter that begins with this byte
    std::uint32_t byteAt(float x) const;      ///< of the letter there

private:
    void add(std::string_view text, std::uint32_t at, const Run& run, float& pen);
    void addSprite(Sprite sprite, std::uint32_t at, Run run, float& pen);
    const Run& runOf(std::uint32_t glyph) const;
    float endOf(std::uint32_t glyph) const { return glyph + 1 < _glyphs.size() ? _glyphs[glyph + 1].x : _end; }

    std::string_view _text;
    std::vector<Glyph> _glyphs;
    std::vector<Run> _runs;
    std::vector<Line> _lines;
    std::vector<std::uint32_t> _breaks;    // glyphs after which a new line must begin
    std::vector<Glyph> _dots;
    float _width = 0, _end = 0, _dotsWidth = 0;
    std::vector<bool> _isShortened;
    bool _splitsWords = false;
};

}
