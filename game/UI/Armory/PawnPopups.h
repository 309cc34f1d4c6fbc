#pragma once

#include "engine/widgets/InputField.h"
#include "game/Core/Input/Controls.h"
#include "game/Kit/Popups/Popup.h"

// Two questions about a pawn or a hero. Whoever asks acts on the answer. Enter says yes, and Escape presses the button
// that leads back.
namespace tindlewick::armory {

class PawnQuestion : public Component {
protected:
    PawnQuestion() = default;
    void Created() override { _controls = std::make_unique<input::UIControls>(); }
    void Enabled() override;
    void Disabled() override { _listening.end(); }
    virtual void HandleEnter() = 0;

private:
    std::unique_ptr<input::UIControls> _controls;
    Scope _listening{scope};
};

class ArmoryRenamePawnPopup : public PawnQuestion {
public:
    Task<std::string> Show(std::string currentName);    ///< the new name, or the same again
    void HandleInputValueChanged(const std::string& value) { _confirmButton->setInteractable(!value.empty()); }

private:
    void Created() override;
    void HandleEnter() override { _confirmButton->Click(); }
    Ref<InputField> _inputField;
    Ref<Button> _confirmButton;
    FIELDS(_inputField, _confirmButton)
};

class ArmoryResignPawnPopup : public PawnQuestion {
public:
    Promise<popups::PopupResult> Show(const std::string& name);

private:
    void HandleEnter() override { find<popups::Popup>()->Yes(); }
    Ref<Text> _title, _text;    // names it as {name}
    FIELDS(_title, _text)
};

}
