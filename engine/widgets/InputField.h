#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Text.h"

namespace tindlewick {

struct InputEvent;

ENUM(ContentType, std::int32_t, Standard = 0, Password, Email, Integer, Name)

/// A line that the player types. What is pasted is cleaned and cut: no control characters, no marks that turn the
/// direction, no broken UTF-8, no second line.
class InputField : public Selectable, public PointerClickHandler, public DragHandler {
public:
    const std::string& text() const { return _text; }
    void setText(std::string text);
    void setTextSilently(std::string text);
    std::size_t caret() const { return _caret; }    ///< in bytes
    bool isFocused() const;
    void Focus();
    void Leave();    ///< ends typing; onEndEdit tells it
    bool isChosen() const override { return isFocused(); }
    Event<std::string> onValueChanged, onEndEdit, onSubmit;

    void TakeInput(const InputEvent& input);    ///< keys and typed text, while it has the focus
    std::string selection() const { return _text.substr(first(), last() - first()); }
    void Select(std::size_t from, std::size_t to);    ///< bytes
    void Propose(std::string text);                   ///< silently; what is typed takes its place, also after a tap

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void draw(Painter& painter, const Area& box) override;
    bool hidesOutside() const override { return true; }

private:
    friend class Interface;
    void focusLost();
    void Enabled() override;
    void Disabled() override;
    std::size_t first() const { return std::min(_caret, _anchor); }
    std::size_t last() const { return std::max(_caret, _anchor); }
    std::string shown() const;                      // dots for a password, with what is being composed
    std::size_t shownAt(std::size_t byte) const;    // the same place in what is shown
    std::size_t byteAt(const PointerEvent& event) const;
    std::size_t beside(std::size_t at, int way, bool isWord) const;
    void insert(std::string text);
    void refresh();
    void moveCaret(std::size_t to, bool isSelecting);

    Ref<Text> _label;
    Maybe<Text> _placeholder;
    std::string _text;
    ContentType _contentType = ContentType::Standard;
    int _characterLimit = 256;
    FIELDS(_label, _placeholder, _text, _contentType, _characterLimit, onValueChanged, onEndEdit, onSubmit)

    std::string _composed;
    std::size_t _caret = 0, _anchor = 0;
    double _caretMoved = 0, _clicked = -1;
    float _scrolled = 0;
    bool _isProposal = false;
};

}
