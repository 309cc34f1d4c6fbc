/*
 * Edits one line of UTF-8, with a caret and an anchor between which the selection lies. While
 * Interface gives the field the focus, TakeInput turns keys and typed text into caret moves or
 * into insert, which replaces the selection and reports the change. Text still being composed is
 * kept apart and joined in only for showing. Places are counted in bytes but limits in letters, so
 * each step has to land on the first byte of a letter.
 */
#include "engine/widgets/InputField.h"

#include "engine/widgets/Interface.h"
#include "engine/widgets/TextFlow.h"

#include <unicode/uchar.h>
#include <unicode/utf8.h>

namespace tindlewick {

COMPONENT(InputField, Selectable)

namespace {

enum Key {
    A = 4,
    C = 6,
    V = 25,
    X = 27,
    Enter = 40,
    Backspace = 42,
    Home = 74,
    Delete = 76,
    End = 77,
    Right = 79,
    Left = 80,
    OtherEnter = 88
};

// Counts the bytes that begin a code point, skipping those of the form 10xxxxxx: "é" has two bytes
// and counts once.
std::size_t lettersIn(std::string_view text) {
    return std::size_t(std::ranges::count_if(text, [](char c) { return (c & 0xc0) != 0x80; }));
}

bool isAllowed(ContentType type, char32_t letter) {
    switch (type) {
    case ContentType::Integer: return (letter >= '0' && letter <= '9') || letter == '-';
    case ContentType::Email: return letter > ' ' && letter < 0x7f;
    default: return true;
    }
}

std::string cleaned(std::string text, ContentType type) {
    text = cleanText(std::move(text));
    // A space takes the place of a line break, so that pasted lines don't run together.
    std::ranges::replace(text, '\n', ' ');
    std::string kept;
    for (std::int32_t at = 0, length = std::int32_t(text.size()); at < length;) {
        auto from = at;
        UChar32 letter;
        // Moves at past the letter, so that from and at enclose its bytes.
        U8_NEXT(text.data(), at, length, letter);
        if (isAllowed(type, char32_t(letter))) kept.append(text, std::size_t(from), std::size_t(at - from));
    }
    return kept;
}

// Stops only at the first byte of a letter, so none is split: "aéb" cut to 2 letters keeps 3
// bytes.
std::string cut(std::string text, std::size_t letters) {
    std::size_t at = 0;
    for (; at < text.size(); ++at)
        if ((text[at] & 0xc0) != 0x80 && letters-- == 0) break;
    text.resize(at);
    return text;
}

}

// ---- text --------------------------------------------------------------------------------------------------------
void InputField::setTextSilently(std::string text) {
    // The first cut bounds the work of cleaning. The limit comes after it, so that letters which
    // are thrown out don't use up room.
    _text = cut(cleaned(cut(std::move(text), 100'000), _contentType), std::size_t(std::max(0, _characterLimit)));
    _caret = _anchor = std::min(_caret, _text.size());
    refresh();
}

void InputField::setText(std::string text) {
    auto before = _text;
    setTextSilently(std::move(text));
    if (_text != before) onValueChanged(_text);
}

void InputField::insert(std::string text) {
    // What is selected will go, so its letters count as room: limit 256, 250 letters and 10 of
    // them selected leave 16.
    auto room = std::size_t(std::max(0, _characterLimit)) + lettersIn(selection()) - lettersIn(_text);
    text = cut(cleaned(cut(std::move(text), 100'000), _contentType), room);
    // An empty text with a selection goes on and deletes it, which is how Backspace, Delete and
    // cutting work.
    if (text.empty() && first() == last()) return;
    auto at = first();
    _text.replace(at, last() - at, text);
    _caret = _anchor = at + text.size();
    refresh();
    // Comes last, so that a listener finds text, caret and label already in agreement.
    onValueChanged(_text);
}

std::string InputField::shown() const {
    auto text = _text.substr(0, _caret) + _composed + _text.substr(_caret);
    if (_contentType != ContentType::Password) return text;
    std::string dots;
    for (auto left = lettersIn(text); left--;) dots += "•";
    return dots;
}

// A dot takes three bytes: in the password "aé", byte 3 lies after two letters and becomes 6.
// Composed text isn't counted, so draw adds it for itself.
std::size_t InputField::shownAt(std::size_t byte) const {
    if (_contentType != ContentType::Password) return byte;
    return lettersIn(std::string_view(_text).substr(0, byte)) * std::string_view("•").size();
}

void InputField::refresh() {
    // Restarts the blinking, so the caret is visible right after a change.
    _caretMoved = Application::current().time();
    if (_label) _label->setText(shown());
    if (_placeholder) SetActiveSafe(&_placeholder->object(), _text.empty() && _composed.empty());
}

// ---- focus -------------------------------------------------------------------------------------------------------
void InputField::Enabled() {
    Selectable::Enabled();
    refresh();
}

void InputField::Disabled() {
    // Gives up the focus first, so that onEndEdit is still raised for a field switched off while
    // typing.
    if (isFocused()) Leave();
    Selectable::Disabled();
}

bool InputField::isFocused() const { return Interface::current().focus() == this; }

void InputField::Focus() {
    if (!isInteractable() || isFocused()) return;
    Interface::current().setFocus(this);
    _caretMoved = Application::current().time();
}

void InputField::Leave() {
    if (isFocused()) Interface::current().setFocus(nullptr);
}

// Called by Interface::setFocus, also when another field takes the focus. Unfinished composition
// is dropped and is not part of what onEndEdit reports.
void InputField::focusLost() {
    _composed.clear();
    _anchor = _caret;
    refresh();
    onEndEdit(_text);
}

// ---- keys --------------------------------------------------------------------------------------------------------
std::size_t InputField::beside(std::size_t at, int way, bool isWord) const {
    auto step = [&](std::size_t from) {
        // A way of -1 wraps round as unsigned, and the addition then takes one off. At 0 that
        // would go wrong, hence isEnd before each step.
        do from += std::size_t(way);
        while (from > 0 && from < _text.size() && (_text[from] & 0xc0) == 0x80);
        return from;
    };
    auto isEnd = [&](std::size_t from) { return way < 0 ? from == 0 : from >= _text.size(); };
    if (isEnd(at)) return at;
    at = step(at);
    while (isWord && !isEnd(at) && (_text[at - (way < 0 ? 1 : 0)] != ' ')) at = step(at);
    return at;
}

void InputField::moveCaret(std::size_t to, bool isSelecting) {
    _caret = to;
    // Otherwise the anchor stays behind, and what lies between is selected.
    if (!isSelecting) _anchor = to;
    _caretMoved = Application::current().time();
}

void InputField::Select(std::size_t from, std::size_t to) {
    _anchor = std::min(from, _text.size());
    _caret = std::min(to, _text.size());
}

void InputField::Propose(std::string text) {
    setTextSilently(std::move(text));
    Select(0, _text.size());
    // Lets the next press select everything again where it would otherwise only place the caret.
    // Any input ends this.
    _isProposal = true;
}

void InputField::TakeInput(const InputEvent& input) {
    _isProposal = false;
    if (input.kind == InputEvent::Kind::Text) {
        _composed.clear();
        return insert(input.text);
    }
    if (input.kind == InputEvent::Kind::Composition) {
        // Each event brings the whole composition anew. It stays out of _text, so onValueChanged
        // is silent until the finished text arrives.
        _composed = cleanText(input.text);
        return refresh();
    }
    if (input.kind != InputEvent::Kind::KeyDown) return;
    auto& platform = Application::current().platform();
    bool isPassword = _contentType == ContentType::Password;
    switch (input.key) {
    case Left:
    case Right: {
        int way = input.key == Left ? -1 : 1;
        // With a selection, a plain arrow goes to its edge and no further.
        bool collapses = first() != last() && !input.shift;
        moveCaret(collapses ? (way < 0 ? first() : last()) : beside(_caret, way, input.control), input.shift);
        break;
    }
    case Home: moveCaret(0, input.shift); break;
    case End: moveCaret(_text.size(), input.shift); break;
    case Backspace:
    case Delete:
        // Without a selection, takes the neighbouring letter or word as one for insert to delete.
        // At the end of the text nothing is selected and nothing happens.
        if (first() == last()) _anchor = beside(_caret, input.key == Backspace ? -1 : 1, input.control);
        insert("");
        break;
    case Enter:
    case OtherEnter: onSubmit(_text); break;
    case A:
        if (input.control) Select(0, _text.size());
        break;
    case C:
    case X:
        // A password never reaches the clipboard from here.
        if (!input.control || isPassword || first() == last()) break;
        platform.setClipboard(selection());
        if (input.key == X) insert("");
        break;
    case V:
        if (input.control) insert(platform.clipboard());
        break;
    default: break;
    }
}

// ---- pointer -----------------------------------------------------------------------------------------------------
std::size_t InputField::byteAt(const PointerEvent& event) const {
    auto& rect = _label->rect();
    // The flow measures in font sizes, so the distance from the label's left edge is divided by
    // one.
    float x = (rect.fromScreen(event.position).x - rect.box().x) / _label->fontSize();
    std::size_t at = _label->flow().byteAt(x);
    if (_contentType != ContentType::Password) return std::min(at, _text.size());
    // Turns dots back into letters: 6 bytes of dots are two letters, which in "aéb" end at byte 3.
    std::size_t byte = 0;
    for (auto letters = at / std::string_view("•").size(); letters-- && byte < _text.size();)
        byte = beside(byte, 1, false);
    return byte;
}

void InputField::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    if (!isInteractable()) return;
    // Asked before Focus, or the press that brings the focus could count as the second of a double
    // press.
    bool wasFocused = isFocused();
    Focus();
    auto now = Application::current().time();
    if (std::exchange(_isProposal, false) || (wasFocused && now - _clicked < 0.35)) Select(0, _text.size());
    else moveCaret(byteAt(event), false);
    _clicked = now;
}
// Does nothing, but as a PointerClickHandler the field counts as a clear target in Interface::hit.
void InputField::OnPointerClick(PointerEvent&) {}
void InputField::OnDrag(PointerEvent& event) {
    if (isFocused()) moveCaret(byteAt(event), true);
}

// ---- drawing -----------------------------------------------------------------------------------------------------
// The label shows all of the text, moved so that the caret can be seen.
void InputField::draw(Painter& painter, const Area& box) {
    if (!_label) return;
    float size = _label->fontSize(), room = _label->rect().width();
    auto& flow = _label->flow();
    auto placeOf = [&](std::size_t byte) { return flow.placeOf(std::uint32_t(shownAt(byte))) * size; };
    float caret =
        placeOf(_caret) + (flow.placeOf(std::uint32_t(shownAt(_caret) + _composed.size())) * size - placeOf(_caret));
    if (!isFocused()) caret = 0;
    // Scrolls no more than needed: with room for 200 and the caret at 250, anything from 54 to 250
    // will do. Without focus the caret counts as 0, which brings the start back into view. The
    // room must be at least 4, or the bounds cross.
    _scrolled = std::clamp(_scrolled, std::max(0.f, caret - room + 4), std::max(0.f, caret));
    _label->rect().setAtX(-_scrolled);

    if (!isFocused()) return;
    auto place = _label->transform().localPosition();
    auto inner = _label->rect().box();
    float left = place.x + inner.x, high = size * 1.25f, top = box.y + (box.height - high) / 2;
    auto lit = Theme::current().color("lit");
    // Keeps the marks 8 from the edges, so a selection that runs out of view ends there. The box
    // must be at least 16 wide.
    auto inside = [&](float x) { return std::clamp(x, box.x + 8, box.x + box.width - 8); };
    if (first() != last()) {
        float from = inside(left + placeOf(first())), to = inside(left + placeOf(last()));
        painter.shape({from, top, to - from, high}, 4, lit.withAlpha(0.3f));
    }
    if (!_composed.empty())
        painter.shape({inside(left + placeOf(_caret)), top + high - 3, caret - placeOf(_caret), 3}, 0, lit);
    double since = Application::current().time() - _caretMoved;
    // Shown in the first half of each second since the caret last moved: at 1.2 s yes, at 0.7 s
    // no.
    if (std::fmod(since, 1.0) < 0.5) painter.shape({inside(left + caret) - 1, top, 3, high}, 1, lit);
}

}
