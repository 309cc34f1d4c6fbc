#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Text.h"

namespace tindlewick {

ENUM(ContentType, std::int32_t, Standard = 0, Password, Email, Integer, Name)

/// A line that the player types. Pasted text is cleaned: no control characters, no marks that turn the direction, no
/// broken UTF-8, and never longer than allowed.
class InputField : public Selectable, public PointerClickHandler, public DragHandler {
public:
    const std::string& text() const { return _text; }
    void setText(std::string text);
    void setTextSilently(std::string text);
    bool isFocused() const;
    void Focus();
    void Leave();    ///< ends typing; onEndEdit tells it
    Event<std::string> onValueChanged, onEndEdit, onSubmit;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

private:
    Ref<Text> _label, _placeholder;
    std::string _text;
    ContentType _contentType = ContentType::Standard;
    int _characterLimit = 256;
    FIELDS(_label, _placeholder, _text, _contentType, _characterLimit, onValueChanged, onEndEdit, onSubmit)
};

}
