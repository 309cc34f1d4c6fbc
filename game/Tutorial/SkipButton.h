#pragma once

#include "game/UI/HUD/HeadUpDisplay.h"

namespace tindlewick::tutorial {

/// Leads out of the tutorial, and to the settings: both lie above the darkness of the lessons, from the picking on
/// until the match ends. In any other match it isn't there.
class SkipButton : public hud::MatchWidget {
public:
    void Skip() { skip().forget(); }
    void OpenSettings() { gameplay().HUD.as<hud::HeadUpDisplay>()->OpenSettings(); }

private:
    Task<> Start() override;
    Task<> skip();
    void HandleStateChanged(match::TutorialStateId previous, match::TutorialStateId current);

    Asset<match::TutorialFlow> _tutorialStateMachine;
    Ref<Button> _skipButton;
    Ref<SceneObject> _content, _buttons, _middle;
    FIELDS(_tutorialStateMachine, _skipButton, _content, _buttons, _middle)
    OPERATIONS(Skip, OpenSettings)
    Busy _asking;
};

}
