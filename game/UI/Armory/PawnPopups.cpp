/*
 * Runs the two popups that ask about a pawn: while either is enabled, a performed Enter goes to
 * its own HandleEnter, and Show hands the answer of the Popup found on it back to the caller.
 */
#include "game/UI/Armory/PawnPopups.h"

namespace tindlewick::armory {

COMPONENT(PawnQuestion, Component)
COMPONENT(ArmoryRenamePawnPopup, PawnQuestion)
COMPONENT(ArmoryResignPawnPopup, PawnQuestion)

void PawnQuestion::Enabled() {
    auto& enter = _controls->UI.Enter;
    enter.setEnabled(true);
    // Bound to _listening, which Disabled ends, so that enabling the popup again doesn't leave two
    // handlers for one Enter.
    _listening.atEnd(enter.performed.add(this, [this](const InputContext&) { HandleEnter(); }));
}

void ArmoryRenamePawnPopup::Created() {
    PawnQuestion::Created();
    _inputField->onValueChanged.add(this, &ArmoryRenamePawnPopup::HandleInputValueChanged);
}

Task<std::string> ArmoryRenamePawnPopup::Show(std::string currentName) {
    _inputField->setText(currentName);
    _inputField->Focus();
    _inputField->Propose(currentName);
    auto answer = co_await find<popups::Popup>()->Show();
    if (answer != popups::PopupResult::Yes) co_return currentName;
    std::string name = _inputField->text();
    // Where nothing but blanks is found, npos + 1 wraps to 0 and all is erased; min then keeps the
    // second erase within the empty string.
    name.erase(name.find_last_not_of(" \t") + 1);
    name.erase(0, std::min(name.find_first_not_of(" \t"), name.size()));
    co_return name;
}

Promise<popups::PopupResult> ArmoryResignPawnPopup::Show(const std::string& name) {
    for (auto& text : {_title, _text}) text->SetSubstitution("{name}", name);
    return find<popups::Popup>()->Show();
}

}
