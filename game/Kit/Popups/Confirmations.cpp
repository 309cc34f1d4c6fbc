/*
 * Fills two confirmation dialogs; the one for deleting an account enables its button only while
 * the input equals the given text exactly.
 */
#include "game/Kit/Popups/Confirmations.h"

namespace tindlewick::popups {

COMPONENT(ConfirmUnlinkController, Component)
COMPONENT(ConfirmDeleteAccountController, Component)

void ConfirmUnlinkController::Setup(Sprite image, const std::string& text) {
    _methodImage->setSprite(image);
    _methodText->setText(text);
}

void ConfirmDeleteAccountController::Setup(std::string confirmationText) {
    _confirmationTextLocalizationEvent->SetSubstitution("{confirmationText}", confirmationText);
    _confirmationText = std::move(confirmationText);
    // Sets the button's first state, before anything is typed.
    HandleTextUpdate();
}
void ConfirmDeleteAccountController::HandleTextUpdate() {
    _confirmButton->SetEnabled(_confirmationInput->text() == _confirmationText);
}

}
