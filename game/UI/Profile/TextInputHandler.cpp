/*
 * Switches a text between reading and editing. Entering keeps the present text, and cancelling
 * puts that back, so EnterEditMode has to come before CancelEditMode.
 */
#include "game/UI/Profile/TextInputHandler.h"

namespace tindlewick::profile {

COMPONENT(TextInputHandler, Component)

void TextInputHandler::EnterEditMode() {
    _currentText = _text->text();
    Show(true);
    _text->Focus();
    _text->Propose(_currentText);
}

void TextInputHandler::CancelEditMode() {
    _text->setText(_currentText);
    Show(false);
}

void TextInputHandler::Show(bool isEditing) {
    for (auto& one : _enterActions) SetActiveSafe(one, isEditing);
    for (auto& one : _editActions) SetActiveSafe(one, !isEditing);
}

}
