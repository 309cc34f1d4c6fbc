/*
 * Turns a text into glyphs on one endless line, measured in ems of the whole text, then cuts that
 * line into pieces and paints them. shape() comes first and fills the glyphs, the runs that say
 * how they look, and the forced breaks. breakInto() makes the lines from these;
 * breakBetweenSentences() and shorten() only adjust them, so they come after it and before draw().
 * Glyph places stay those of the unbroken line throughout. The characters are not copied: they
 * must stay in place as long as the glyphs are used.
 */
#include "engine/widgets/TextFlow.h"

#include <charconv>
#include <cstring>

namespace tindlewick {
namespace {

struct Mark {
    std::string_view name, value, color;    // color: of a sprite
    bool isEnd = false;
    std::size_t length = 0;    // 0: no mark, just text
};

// Takes apart a mark at the very start of `text`: sprite name="hearts" color=bad gives the name
// sprite, the value hearts and the color bad. A '>' beyond index 80, or a name not in the list
// below, gives length 0, and shape() then keeps the characters as text.
Mark readMark(std::string_view text) {
    auto end = text.find('>');
    if (text.empty() || text[0] != '<' || end == text.npos || end > 80) return {};
    Mark mark;
    mark.length = end + 1;
    auto inner = text.substr(1, end - 1);
    if (inner.starts_with('/')) mark.isEnd = true, inner.remove_prefix(1);
    auto stop = inner.find_first_of("= ");
    mark.name = inner.substr(0, stop);
    if (stop != inner.npos) {
        mark.value = inner.substr(stop + 1);
        if (mark.value.starts_with("name=")) mark.value.remove_prefix(5);
        if (auto color = mark.value.find(" color="); color != mark.value.npos) {
            mark.color = mark.value.substr(color + 7);
            mark.value = mark.value.substr(0, color);
        }
        if (mark.value.size() > 1 && mark.value.front() == '"' && mark.value.back() == '"')
            mark.value = mark.value.substr(1, mark.value.size() - 2);
    }
    for (auto* known : {"b", "i", "color", "size", "voffset", "link", "sprite", "style"})
        if (mark.name == known) return mark;
    return {};
}

std::optional<Color> colorOf(std::string_view text) {
    Color color;
    if (text.starts_with('#')) text.remove_prefix(1);
    return !text.empty() && Color::parse(text, color) ? std::optional(color) : std::nullopt;
}

// Reads as far as the digits go, so "80%" gives 80; the caller looks at the ending. from_chars
// takes no leading plus, hence its removal.
std::optional<float> number(std::string_view text) {
    float value = 0;
    if (text.starts_with('+')) text.remove_prefix(1);
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() ? std::optional(value) : std::nullopt;
}

}

void TextFlow::shape(std::string_view text, const TextLook& look, float size, bool isRich,
                     const Map<std::string, Sprite>& sprites) {
    auto& theme = Theme::current();
    _text = text;
    _glyphs.clear(), _runs.clear(), _breaks.clear(), _lines.clear();
    _width = 0;
    Run run;
    run.font = &theme.font(look.font);
    float pen = 0, start = 0;
    // The pen is not set back for a new line, so a line is as wide as the pen has moved since
    // `start`.
    auto endLine = [&] {
        _width = std::max(_width, pen - start);
        start = pen;
    };

    if (!isRich && text.find('\n') == text.npos) {
        _runs.push_back(run);
        run.font->shape(text, _glyphs, pen);
        _end = _width = pen;
        return;
    }
    std::vector<std::pair<std::string_view, Run>> outer;
    std::size_t from = 0;
    // Shapes what was collected since `from` in the look that held for it, so it must come before
    // `run` or `from` changes.
    auto flush = [&](std::size_t to) {
        if (to > from) add(text.substr(from, to - from), std::uint32_t(from), run, pen);
    };
    for (std::size_t at = 0; at < text.size();) {
        if (text[at] == '\n') {
            flush(at);
            from = ++at;
            // A newline gets no glyph. Kept is the index of the next line's first glyph; two
            // newlines in a row give it twice, and so an empty line.
            _breaks.push_back(std::uint32_t(_glyphs.size()));
            endLine();
            continue;
        }
        auto mark = isRich && text[at] == '<' ? readMark(text.substr(at)) : Mark{};
        if (!mark.length) {
            ++at;
            continue;
        }
        flush(at);
        auto here = std::uint32_t(at);
        from = at += mark.length;
        if (mark.isEnd) {
            // Goes back to the look from before the innermost open mark of this name and forgets
            // those opened inside it: when b holds color, the end of b ends both. An end mark that
            // closes nothing just vanishes from the text.
            for (auto open = outer.rbegin(); open != outer.rend(); ++open)
                if (open->first == mark.name) {
                    run = open->second;
                    outer.erase(std::prev(open.base()), outer.end());
                    break;
                }
            continue;
        }
        if (mark.name == "sprite") {
            Sprite sprite;
            // The text's own sprites come first by name, then by index from 0, and last those of
            // the theme.
            if (auto* own = sprites.find(std::string(mark.value))) sprite = *own;
            else if (auto index = number(mark.value); index && *index >= 0 && *index < float(sprites.size()))
                sprite = sprites.begin()[std::size_t(*index)].second;
            else sprite = Sprite::named(mark.value);
            auto own = run;
            if (auto color = colorOf(mark.color)) own.color = color;
            addSprite(sprite, here, own, pen);
            continue;
        }
        outer.push_back({mark.name, run});
        if (mark.name == "b") {
            if (look.font == FontFace::Plain || look.font == FontFace::Strong)
                run.font = &theme.font(FontFace::Emphasis);
        } else if (mark.name == "color") {
            if (auto color = colorOf(mark.value)) run.color = color;
        } else if (mark.name == "link") run.link = mark.value;
        else if (mark.name == "style") {
            if (auto* other = theme.text(mark.value)) {
                run.font = &theme.font(other->font);
                run.size = other->size / size;
                run.color = other->color;
                run.opacity = other->opacity;
            }
        } else if (auto value = number(mark.value)) {
            // All are shares of the whole text's size. At 32, a size of 40 gives 1.25 and +8 adds
            // 0.25; 80% multiplies the present share, so two nested ones give 0.64. A voffset of 8
            // lifts by 0.25, one in em by its own number.
            if (mark.name == "voffset") run.up += mark.value.ends_with("em") ? *value : *value / size;
            else if (mark.value.ends_with('%')) run.size *= *value / 100;
            else if (mark.value.starts_with('+') || mark.value.starts_with('-')) run.size += *value / size;
            else run.size = *value / size;
        }
    }
    flush(text.size());
    _end = pen;
    endLine();
}

// Shapes a piece from 0 in ems of its own run, then carries it into the whole. With the pen at 10
// and a run of size 0.5, a glyph at 2 comes to stand at 10 + 2 * 0.5 = 11. Byte offsets move by
// `at` in the same way.
void TextFlow::add(std::string_view text, std::uint32_t at, const Run& run, float& pen) {
    auto first = _glyphs.size();
    _runs.push_back(run);
    _runs.back().first = std::uint32_t(first);
    float length = 0;
    run.font->shape(text, _glyphs, length);
    for (auto glyph = first; glyph < _glyphs.size(); ++glyph) {
        _glyphs[glyph].x = pen + _glyphs[glyph].x * run.size;
        _glyphs[glyph].y *= run.size;
        _glyphs[glyph].at += at;
    }
    pen += length * run.size;
}

// As high as a capital letter and a little more, on the same middle.
void TextFlow::addSprite(Sprite sprite, std::uint32_t at, Run run, float& pen) {
    run.first = std::uint32_t(_glyphs.size());
    run.sprite = sprite;
    _runs.push_back(run);
    // The missing face tells draw() that this is a sprite. Its byte is the mark's '<', so
    // breakInto() finds no gap after it.
    _glyphs.push_back({nullptr, 0, pen, 0, at});
    pen += run.size * 1.08f;
}

const TextFlow::Run& TextFlow::runOf(std::uint32_t glyph) const {
    std::size_t run = 0;
    while (run + 1 < _runs.size() && _runs[run + 1].first <= glyph) ++run;
    return _runs[run];
}

// Fills a line until a glyph passes the width, then goes back to the last gap. With letters 1 wide
// and a width of 5, "one two" overflows at the 'w': the gap is 4, so the first line holds glyphs 0
// to 2 and the second begins at 4.
void TextFlow::breakInto(float width, bool wraps) {
    _lines.clear();
    _isShortened.clear();
    _splitsWords = false;
    auto count = std::uint32_t(_glyphs.size());
    auto forced = _breaks.begin();
    auto begin = [&](std::uint32_t glyph) {
        _lines.push_back({glyph, count, glyph < count ? _glyphs[glyph].x : _end, _end});
    };
    auto end = [&](std::uint32_t glyph) {
        auto& line = _lines.back();
        line.last = glyph;
        line.to = glyph > line.first ? endOf(glyph - 1) : line.from;
    };
    begin(0);
    std::uint32_t gap = 0;    // the glyph after the last place where a line may end
    // Goes one past the last glyph, so that a newline at the very end still opens an empty line.
    for (std::uint32_t glyph = 0; glyph <= count; ++glyph) {
        while (forced != _breaks.end() && *forced == glyph) {
            end(glyph);
            begin(glyph);
            gap = 0;
            ++forced;
        }
        if (glyph == count) break;
        char letter = _text[_glyphs[glyph].at];
        float start = _lines.back().from;
        // Spaces may hang over the edge. The first glyph of a line stays however wide it is, or
        // the line would be empty.
        if (wraps && letter != ' ' && endOf(glyph) - start > width && glyph > _lines.back().first) {
            // A gap at or before the line's first glyph, such as 0, is none: the word is then
            // split before this glyph.
            auto next = gap > _lines.back().first ? gap : glyph;
            _splitsWords |= next != gap;
            auto last = next;
            while (last > _lines.back().first && _text[_glyphs[last - 1].at] == ' ') --last;
            end(last);
            begin(next);
            gap = 0;
        }
        if (letter == ' ' || letter == '-') gap = glyph + 1;
    }
    end(count);
}

// Tries each space after a sentence mark and takes the split whose parts are most alike, if both
// fit. Parts of 6 and 8 give 0.75; 3 and 8 give 0.375, which is under 0.45 and leaves the lines as
// they were.
void TextFlow::breakBetweenSentences(float width) {
    if (_lines.size() != 2 || !_breaks.empty()) return;
    const auto letter = [&](std::uint32_t glyph) { return _text[_glyphs[glyph].at]; };
    const float from = _lines[0].from, to = _lines[1].to;
    float best = 0.45f;    // how long the shorter one is beside the other
    for (std::uint32_t gap = 1; gap + 1 < _glyphs.size(); ++gap) {
        if (letter(gap) != ' ' || !std::strchr(".!?:", letter(gap - 1))) continue;
        const float upper = endOf(gap - 1) - from, lower = to - _glyphs[gap + 1].x;
        const float share = std::min(upper, lower) / std::max(upper, lower);
        if (std::max(upper, lower) > width || share < best) continue;
        best = share;
        _lines[0].last = gap, _lines[0].to = endOf(gap - 1);
        _lines[1].first = gap + 1, _lines[1].from = _glyphs[gap + 1].x;
    }
}

void TextFlow::shorten(float width, std::size_t lines) {
    if (_dots.empty()) {
        _dotsWidth = 0;
        _runs[0].font->shape("…", _dots, _dotsWidth);
    }
    bool isCut = _lines.size() > lines;
    if (isCut) _lines.resize(std::max<std::size_t>(1, lines));
    _isShortened.assign(_lines.size(), false);
    for (std::size_t i = 0; i < _lines.size(); ++i) {
        auto& line = _lines[i];
        // After lines were dropped, the last one kept gets the dots even if it fits, since the
        // text goes on behind it.
        bool isLast = isCut && i + 1 == _lines.size();
        if (!isLast && line.to - line.from <= width) continue;
        while (line.last > line.first && endOf(line.last - 1) - line.from + _dotsWidth > width) --line.last;
        while (line.last > line.first && _text[_glyphs[line.last - 1].at] == ' ') --line.last;
        line.to = line.last > line.first ? endOf(line.last - 1) : line.from;
        _isShortened[i] = true;
    }
}

void TextFlow::draw(Painter& painter, vec2 corner, float size, float width, float share, float lineHeight, Color color,
                    float shade) const {
    float drop = _runs.empty() ? 0 : _runs[0].font->drop();
    for (std::size_t i = 0; i < _lines.size(); ++i) {
        auto& line = _lines[i];
        bool isShortened = i < _isShortened.size() && _isShortened[i];
        float length = (line.to - line.from + (isShortened ? _dotsWidth : 0)) * size;
        // Places count from the start of the whole text, so the line's beginning is taken off. At
        // size 20, a line from 10 to 14 in a width of 200 with share 0.5 gives 60 - 200 = -140,
        // and its first glyph lands at -140 + 200 = 60.
        float left = corner.x + (width - length) * share - line.from * size;
        float middle = corner.y + (float(i) + 0.5f) * lineHeight * size;
        float baseline = middle + drop * size;
        std::size_t run = 0;
        for (auto glyph = line.first; glyph < line.last; ++glyph) {
            while (run + 1 < _runs.size() && _runs[run + 1].first <= glyph) ++run;
            auto& look = _runs[run];
            auto ink = look.color && !shade ? *look.color : color;
            // `color` carries the alpha of the whole text, so a run with its own colour must take
            // that over too, or it would not fade with the rest.
            ink.a *= look.opacity * (look.color && !shade ? color.a : 1);
            auto& each = _glyphs[glyph];
            if (!each.face) {
                float side = look.size * size;
                Area box{left + each.x * size, middle - look.up * size - side / 2, side, side};
                if (auto* data = look.sprite.data; data && data->icon)
                    painter.icon(*data->icon, {box.x, box.y}, side, ink, nullptr, shade);
                else if (data && !data->picture.empty() && !shade)
                    painter.picture(box, 0, data->picture, box, Color{1, 1, 1, ink.a});
                continue;
            }
            // A glyph stands in ems of its own run, its place in those of the whole.
            Glyph drawn = each;
            drawn.x = drawn.y = 0;
            painter.letter(drawn, size * look.size, {left + each.x * size, baseline - (each.y + look.up) * size}, ink,
                           shade);
        }
        if (isShortened)
            for (auto& dot : _dots) painter.letter(dot, size, {left + line.to * size, baseline}, color, shade);
    }
}

// Here `x` counts in ems from the beginning of the line, in byteAt() along the unbroken text. The
// result points into _runs and is lost at the next shape().
const TextFlow::Run* TextFlow::runAt(const Line& line, float x) const {
    for (auto glyph = line.first; glyph < line.last; ++glyph)
        if (x >= _glyphs[glyph].x - line.from && x < endOf(glyph) - line.from) return &runOf(glyph);
    return nullptr;
}

// Needs byte offsets that ascend along the glyphs. A byte inside a mark gets the place of the next
// glyph, one behind the last glyph the end.
float TextFlow::placeOf(std::uint32_t at) const {
    for (auto& glyph : _glyphs)
        if (glyph.at >= at) return glyph.x;
    return _end;
}

// Divides each glyph at its middle: for one from 2 to 3, 2.4 gives its own byte and 2.6 that of
// the next, or the text's length after the last.
std::uint32_t TextFlow::byteAt(float x) const {
    for (std::uint32_t glyph = 0; glyph < _glyphs.size(); ++glyph)
        if (x < (_glyphs[glyph].x + endOf(glyph)) / 2) return _glyphs[glyph].at;
    return std::uint32_t(_text.size());
}

}
