#pragma once

#include "engine/widgets/Bar.h"
#include "engine/widgets/Text.h"
#include "game/Core/Match/Action.h"
#include "game/Kit/Sides/MatchWidget.h"

namespace tindlewick::config {
class ConfigSubsystem;
}

// What a turn still allows. The turn display shows one of them at a time.
namespace tindlewick::hud {

/// The stamina that is left this turn, and while an action is planned what it would leave.
class TurnStamina : public Panel {
public:
    int max() const;    ///< that a turn has, or that this one began with
    int current() const;
    void UpdateValue(int cost, bool preview, bool highlight);
    std::optional<int> costOf(const actions::Action& action) const;

private:
    void Follow(match::EventBus& events) override;
    void HandleTurnChanged();
    void HandleStaminaUpdated(int previous, int updated);
    void HandleActionPlanned(actions::ActionPtr action);
    void HandleActionCanceled(actions::ActionPtr) { HandleStaminaUpdated(0, 0); }

    Asset<config::ConfigSubsystem> _configSubsystem;
    Ref<Text> _value;
    Ref<Bar> _bar;
    Color _highlightTextColor{1, 1, 1, 1};
    FIELDS(_configSubsystem, _value, _bar, _highlightTextColor)
    int _atBegin = 0;
};

/// How many pawns are placed of those that this turn may summon.
class TurnSummonings : public Panel {
public:
    void UpdateCount();

private:
    void Follow(match::EventBus& events) override;
    Task<> HandleChanged();

    Ref<Text> _value;
    Ref<SceneObject> _places;    // a figure for each of them
    Color _placedColor, _freeColor;
    FIELDS(_value, _places, _placedColor, _freeColor)
};

}
