#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/InputField.h"
#include "game/Kit/Popups/Popup.h"
#include "game/Kit/Presses.h"

// What is asked before an account loses something. Each component is beside the Popup of its template.
namespace tindlewick::popups {

/// Before a way to sign in is taken away.
class ConfirmUnlinkController : public Component {
public:
    void Setup(Sprite image, const std::string& text);

private:
    Ref<Image> _methodImage;
    Ref<Text> _methodText;
    FIELDS(_methodImage, _methodText)
};

/// Before the account itself goes: only who types a given text can say yes.
class ConfirmDeleteAccountController : public Component {
public:
    void Setup(std::string confirmationText);
    void HandleTextUpdate();

private:
    Ref<Text> _confirmationTextLocalizationEvent;    // names it as {confirmationText}
    Ref<InputField> _confirmationInput;
    Ref<kit::ButtonController> _confirmButton;
    FIELDS(_confirmationTextLocalizationEvent, _confirmationInput, _confirmButton)
    OPERATIONS(HandleTextUpdate)
    std::string _confirmationText;
};

}
