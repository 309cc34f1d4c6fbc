/*
 * Spawns a screen that waits for the opponent and writes each timer tick, from either gameplay
 * channel, as minutes and seconds into both of its timer texts.
 */
#include "game/UI/FormationEditor/SelectFormation.h"

#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::formationeditor {

COMPONENT(SelectFormationController, Component)

Task<Ref<SelectFormationController>> SelectFormationController::Spawn(Ref<SceneObject> parent) {
    // A null parent means the top level canvas, so the UIInstancer has to exist by then.
    if (!parent) parent = &ui::UIInstancer::Instance()->TopLevelCanvas()->object();
    return Instantiate(AssetReference<SelectFormationController>{"FormationEditor/SelectFormation"}, parent);
}

Task<> SelectFormationController::Start() {
    auto& communication = *_communicationSubsystem;
    for (auto* channel : {&communication.local().gameplay(), &communication.nakama().gameplay()})
        channel->OnTimerUpdate.add(this, &SelectFormationController::HandleTimerTick);
    _selectFormationPopup->object().setActive(false);
    _waitingForOpponentContainer->setActive(true);
    return {};
}

void SelectFormationController::HandleTimerTick(const wire::TimerUpdateResponse& response) {
    // 125 seconds read "02:05". The width of two is only a minimum: 6000 seconds read "100:00".
    const auto time = fmt::format("{:02}:{:02}", response.timer / 60, response.timer % 60);
    _timerTextPopUp->setText(time);
    _timerTextWaiting->setText(time);
}

}
