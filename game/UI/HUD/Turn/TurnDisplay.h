#pragma once

#include "game/Core/Audio/AudioController.h"
#include "game/UI/HUD/Turn/PlanButton.h"
#include "game/UI/HUD/Turn/TurnButton.h"
#include "game/UI/HUD/Turn/TurnCounters.h"
#include "game/UI/HUD/Turn/TurnTimer.h"

namespace tindlewick::hud {

/// What a turn still has, and the button that ends it. It tells the button when it can be pressed, warns when the time
/// runs out and points out that nothing is left to do.
class TurnDisplay : public Panel {
public:
    TurnButton& button() const { return *_button; }
    PlanButton& plan() const { return *_plan; }
    TurnTimer& timer() const { return *_timer; }
    TurnStamina& stamina() const { return *_stamina; }
    TurnSummonings& summonings() const { return *_summonings; }
    void Highlight();

private:
    Task<> Start() override;
    void Follow(match::EventBus& events) override;
    vec2 away() const override { return {0, -rect().height()}; }
    void HandleTimerUpdated(int timer, int tick);
    Task<> HandleTurnChanged();
    Task<> HandleGhostsChanged();
    void showPlacingProgress();
    void showWhetherDone();
    bool isAnythingLeftToDo() const;
    bool isMoreLeftThanSteps() const;    ///< steps to a flame count

    Ref<TurnTimer> _timer;
    Ref<TurnSummonings> _summonings;
    Ref<TurnStamina> _stamina;
    Ref<TurnButton> _button;
    Ref<PlanButton> _plan;
    int _firstHighlightThreshold = 25, _secondHighlightThreshold = 10;    // seconds left
    float _highlightScale = 1.1f, _highlightDuration = 0;
    Ease _highlightEasing = Ease::Linear;
    Asset<audio::SoundEffect> _warningSound, _tickSound;    // once, and then each of the last seconds
    FIELDS(_timer, _summonings, _stamina, _button, _plan, _firstHighlightThreshold, _secondHighlightThreshold,
           _highlightScale, _highlightDuration, _highlightEasing, _warningSound, _tickSound)
};

}
