#pragma once

#include "engine/widgets/Text.h"
#include "game/Kit/Loops.h"
#include "game/Kit/Presses.h"
#include "game/Kit/Sides/MatchWidget.h"

// What the player is to do now, how long there is time for it, and the buttons that end it.
namespace tindlewick::picking {

/// Seconds until the battle. It begins to count when the picking is over.
class StartCountdown : public hud::MatchWidget {
public:
    void Init(int countdown);

private:
    Task<> Start() override { return {}; }
    void LateUpdate() override;
    Ref<Text> _text;
    FIELDS(_text)
    int _countdown = 0;
    float _timer = 0;
};

ENUM(PickingState, std::int32_t, Waiting = 0, Confirm, Start, Countdown)

class PickingStatus : public Component {
public:
    void SetState(PickingState state);
    void SetCountdown(int countdown);
    SceneObject& object(PickingState state) const { return **_stateObjects.find(state); }

private:
    Ref<StartCountdown> _startCountdown;
    Map<PickingState, Ref<SceneObject>> _stateObjects;
    FIELDS(_startCountdown, _stateObjects)
};

/// Tells in words whose turn it is to choose, and how many are still to be chosen.
class PickingPrompt : public hud::MatchWidget {
    void Follow(match::EventBus& events) override;
    void Show();
    LocalizedString _choose, _chooseMore, _chooseOne, _chosen, _opponentChooses;
    FIELDS(_choose, _chooseMore, _chooseOne, _chosen, _opponentChooses)
};

/// The time that is left for picking.
class PickingTimer : public hud::MatchWidget {
    void Follow(match::EventBus& events) override;
    void HandleTimerUpdated(int timer, int tick);
    Ref<Text> _text;
    Ref<OpacityGroup> _group;    // with its icon
    Color _hurry;                // when little is left
    FIELDS(_text, _group, _hurry)
};

/// Ends the turn of picking, or begins the battle, once every open slot is filled.
class ConfirmButton : public hud::MatchWidget {
public:
    void Click() { click().forget(); }
    void Refresh();

private:
    void Follow(match::EventBus& events) override;
    Task<> refreshLater();
    Task<> click();
    Ref<kit::ImageAlphaPulse> _glow;
    Ref<kit::ButtonController> _button;
    FIELDS(_glow, _button)
    OPERATIONS(Click)
};

/// Asks the match to fill the open slots.
class AutoPickButton : public hud::MatchWidget {
public:
    void Click();
    void Refresh();

private:
    void Follow(match::EventBus& events) override;
    Task<> refreshLater();
    kit::ButtonController& button() const { return *find<kit::ButtonController>(); }
    OPERATIONS(Click)
};

}
