/*
 * Takes a text through two stages held in one flow: shape prepares it for its style and size, then
 * fit breaks it into lines for a box and finds the font size. Both are done on demand and
 * remembered. Whatever changes the shape clears _isShaped and tells the rectangle, as the needed
 * size may differ; whatever breaks the flow outside fit must reset _fittedTo, or draw would show
 * the wrong lines. Widths in the flow are multiples of the font size, hence the many divisions by
 * it.
 */
#include "engine/widgets/Text.h"

#include "engine/widgets/TextFlow.h"

namespace tindlewick {

COMPONENT(Text, StringLocalizationEvent)

Text::Text() : _flow(std::make_unique<TextFlow>()) {}
Text::~Text() = default;

static const TextLook& lookOf(TextStyle style) {
    static const TextLook plain;
    return style.look ? *style.look : plain;
}

void Text::show(std::string text) {
    if (text == _text) return;
    constexpr std::size_t most = 100'000;    // more than anybody reads, less than what stops the game
    if (text.size() > most) text.resize(most);
    _text = cleanText(std::move(text));
    _isShaped = false;
    if (auto* rect = find<Rect>()) rect->contentChanged();
}

// Lets go of the reference first, so that the language no longer decides; ShowTranslation goes
// straight to show and keeps it.
void Text::setText(std::string text) {
    forgetReference();
    show(std::move(text));
}
void Text::ShowTranslation(const std::string& text) { show(text); }

void Text::setStyle(std::string_view name) {
    if (!TextStyle::parse(name, _style)) return logError("There is no text style '{}'", name);
    _isShaped = false;
    rect().contentChanged();
}

float Text::fontSize() const { return _fontSize > 0 ? _fontSize : lookOf(_style).size; }
void Text::setFontSize(float size) {
    if (size == _fontSize) return;
    _fontSize = size;
    _isShaped = false;
    rect().contentChanged();
}
void Text::setRich(bool rich) {
    if (std::exchange(_rich, rich) == rich) return;
    _isShaped = false;
    rect().contentChanged();
}

Color Text::color() const { return _color ? *_color : lookOf(_style).color.value_or(Theme::current().color("text")); }

float Text::lineHeight() const {
    auto& look = lookOf(_style);
    return look.line > 0 ? look.line : look.font == FontFace::Title || look.font == FontFace::Figure ? 1 : 1.15f;
}

void Text::shape() const {
    if (std::exchange(_isShaped, true)) return;
    _flow->shape(_text, lookOf(_style), fontSize(), _rich, _sprites);
    // No box has a negative size, so the next fit has to break the lines anew.
    _fittedTo = vec2(-1);
}

float Text::neededWidth() {
    shape();
    return _flow->width() * fontSize();
}

float Text::neededHeight(float width) {
    shape();
    std::size_t lines = 1;
    if (_overflow == Overflow::Wrap || _text.find('\n') != _text.npos) {
        // The half unit forgives rounding, and fit allows the same; otherwise a label given just
        // the width it asked for might wrap.
        _flow->breakInto((width + 0.5f) / fontSize(), _overflow == Overflow::Wrap);
        lines = _flow->lines().size();
        // The flow is now broken for this width, perhaps not for the box that fit remembers.
        _fittedTo = vec2(-1);
    }
    return float(lines) * lineHeight() * fontSize();
}

// Below each other and centred, lines are about as long as each other. Others are shortened only where a word would
// stand alone at the end, and no more than that takes.
static bool endsShort(const TextFlow& flow, float room) {
    auto& last = flow.lines().back();
    return flow.lines().size() > 1 && last.to - last.from < 0.3f * room;
}
// Halves its way to the narrowest width that needs no more lines and splits no word; `most` is
// always a width that works. In a room of 20 it tries 15 first, then 12.5 or 17.5. The last trial
// may have failed, so the lines are broken once more at `most`.
static void breakEvenly(TextFlow& flow, float most) {
    const auto lines = flow.lines().size();
    if (lines < 2 || flow.splitsWords()) return;
    const float room = most;
    float least = most / 2;
    for (int i = 0; i < 6; ++i) {
        const float width = (least + most) / 2;
        flow.breakInto(width, true);
        (flow.lines().size() > lines || flow.splitsWords() ? least : most) = width;
    }
    flow.breakInto(most, true);
    flow.breakBetweenSentences(room);
}
// Looks for the widest width at which the last line is no longer short, without another line or a
// split word. A good width sends the search wider, a short ending sends it narrower. If none is
// found, the full room is used again.
static void lengthenLast(TextFlow& flow, float room) {
    const auto lines = flow.lines().size();
    if (flow.splitsWords()) return;
    float least = room / 2, most = room, found = 0;
    for (int i = 0; i < 7; ++i) {
        const float width = (least + most) / 2;
        flow.breakInto(width, true);
        const bool isNarrow = flow.lines().size() > lines || flow.splitsWords();
        if (!isNarrow && !endsShort(flow, room)) found = width;
        (isNarrow || found == width ? least : most) = width;
    }
    flow.breakInto(found > 0 ? found : room, true);
}

float Text::fit(const Area& box) const {
    shape();
    if (_fittedTo == vec2(box.width, box.height)) return _fitted;
    _fittedTo = {box.width, box.height};
    float size = fontSize(), room = box.width + 0.5f;
    constexpr float least = 0.8f;
    switch (_overflow) {
    case Overflow::Show: _flow->breakInto(0, false); break;
    case Overflow::Shrink:
        // At size 20 in a room of 100, a width of 110 shrinks to about 18. A width of 150 stops at
        // 16, still too wide, and is shortened below.
        if (float width = _flow->width() * size; width > room) size *= std::max(least, room / width);
        [[fallthrough]];
    case Overflow::Ellipsis:
        _flow->breakInto(0, false);
        // A text just shrunk to the room is exactly as wide as it; the small allowance keeps
        // rounding from cutting it.
        if (_flow->width() * size > room * 1.001f) _flow->shorten(room / size, _flow->lines().size());
        break;
    case Overflow::Wrap:
        // Goes down by 5 % until the height fits or the size has passed below 80 %: from 20 the
        // last try is about 15.5.
        for (;; size *= 0.95f) {
            _flow->breakInto(room / size, true);
            float high = float(_flow->lines().size()) * lineHeight() * size;
            if (high <= box.height + 0.5f || size < fontSize() * least) break;
        }
        // What is still too high loses its last lines, but one line stays even in a box lower than
        // that.
        if (auto lines = std::max(1.f, std::floor((box.height + 0.5f) / lineHeight() / size));
            float(_flow->lines().size()) > lines)
            _flow->shorten(room / size, std::size_t(lines));
        else if (shareOf(_align).x == 0.5f) breakEvenly(*_flow, room / size);
        else if (endsShort(*_flow, room / size)) lengthenLast(*_flow, room / size);
    }
    return _fitted = size;
}

// Called for its effect on the flow. A later neededHeight breaks the same flow anew, so ask again
// rather than keep the lines.
const TextFlow& Text::flow() const {
    (void)fit(rect().box());
    return *_flow;
}

void Text::draw(Painter& painter, const Area& box) {
    if (_text.empty()) return;
    float size = fit(box);
    auto share = shareOf(_align);
    float high = float(_flow->lines().size()) * lineHeight() * size;
    auto color = _color ? *_color : lookOf(_style).color.value_or(painter.ink());
    vec2 corner{box.x, box.y + (box.height - high) * (1 - share.y)};
    // Drawn first, so that it lies below the letters, and with their alpha, so that both fade
    // together.
    if (float shade = lookOf(_style).shadow; shade > 0)    // all around, or it can't be read on what is bright
        _flow->draw(painter, corner, size, box.width, share.x, lineHeight(),
                    Theme::current().color("ink").withAlpha(color.a), shade);
    _flow->draw(painter, corner, size, box.width, share.x, lineHeight(), color);
}

std::string Text::linkAt(vec2 pixel) const {
    auto local = rect().fromScreen(pixel);
    auto box = rect().box();
    float size = fit(box), high = lineHeight() * size;
    auto share = shareOf(_align);
    auto& lines = _flow->lines();
    float top = box.y + (box.height - float(lines.size()) * high) * (1 - share.y);
    auto index = int(std::floor((-local.y - top) / high));
    if (index < 0 || index >= int(lines.size())) return {};
    auto& line = lines[index];
    float left = box.x + (box.width - (line.to - line.from) * size) * share.x;
    auto* run = _flow->runAt(line, (local.x - left) / size);
    return run ? run->link : "";
}

Tween Text::tweenColor(Color to, float seconds) {
    return tweenTo([this] { return color(); }, [this](Color color) { setColor(color); }, to, seconds).target(this);
}
// The first step gives the label a colour of its own, so it no longer takes that of its style.
Tween Text::tweenAlpha(float to, float seconds) {
    return tweenTo([this] { return color().a; }, [this](float alpha) { setAlpha(alpha); }, to, seconds).target(this);
}
// Each step goes through setText, so the label stops following the language; steps that format to
// the same text cost no new shaping.
Tween Text::tweenNumber(double from, double to, float seconds, std::function<std::string(double)> format) {
    return tweenShare([] {},
                      [this, from, to, format = std::move(format)](float share) {
                          setText(format(from + (to - from) * double(share)));
                      },
                      seconds)
        .target(this);
}

}
