#pragma once

#include "game/Core/Communication/CommunicationSubsystem.h"
#include "game/Kit/Popups/Popup.h"

namespace tindlewick::formationeditor {

/// Comes before a match that begins with formations, and tells how long the opponent may still choose. No match does
/// that any more.
class SelectFormationController : public Component {
public:
    static Task<Ref<SelectFormationController>> Spawn(Ref<SceneObject> parent = {});
    void HandleTimerTick(const wire::TimerUpdateResponse& response);

private:
    Task<> Start() override;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Ref<popups::Popup> _selectFormationPopup;
    Ref<SceneObject> _waitingForOpponentContainer;
    Ref<Text> _timerTextPopUp, _timerTextWaiting;
    FIELDS(_communicationSubsystem, _selectFormationPopup, _waitingForOpponentContainer, _timerTextPopUp,
           _timerTextWaiting)
};

}
