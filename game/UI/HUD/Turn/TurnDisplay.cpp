/*
 * Decides when the turn can be ended, when the button glows and which counter is shown. A turn
 * change picks the counter and sets the button: in the placing phase it is enabled once all pawns
 * are set down, in the playing phase for the whole of the player's turn. Started actions and
 * executed commands then check again whether any pawn can still act, which starts or stops the
 * glow. Separately, the timer's updates bring the sounds and warnings.
 */
#include "game/UI/HUD/Turn/TurnDisplay.h"

#include "game/Board/Board.h"
#include "game/Board/Entities/CapturePoint.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Kit/Sides/Sides.h"

namespace tindlewick::hud {

COMPONENT(TurnDisplay, Panel)

Task<> TurnDisplay::Start() {
    _summonings->Show(true).forget();
    _stamina->Hide(true).forget();
    // Worked out at each call, so it fits the board of that moment. The test for the board comes
    // first, because isMoreLeftThanSteps reads it; without one the answer is yes.
    _button->isAsking = [this] { return !gameplay().Board || isMoreLeftThanSteps(); };
    return Panel::Start();
}

void TurnDisplay::Follow(match::EventBus& events) {
    _button->SetEnabled(false);
    events.Gameplay.OnTimeUpdated.add(this, &TurnDisplay::HandleTimerUpdated);
    events.Gameplay.OnTurnChanged.add(this, &TurnDisplay::HandleTurnChanged);
    followGhosts(events, this, [this] { HandleGhostsChanged().forget(); });
    events.Actions.OnExecutionStarted.add(this, [this](auto&) { showWhetherDone(); });
    events.Commands.OnCommandExecuted.add(this, [this](auto&) { showWhetherDone(); });
}

void TurnDisplay::Highlight() { Bounce(&object(), _highlightScale, 1, _highlightDuration, _highlightEasing).forget(); }

void TurnDisplay::HandleTimerUpdated(int timer, int) {
    if (match().isOpponentTurn()) return;
    // With a threshold of 10 the warning sounds at 10 and the tick from 9 down to 1; zero is
    // silent.
    if (timer > 0 && timer <= _secondHighlightThreshold)
        audio::AudioController::PlayEffect(timer == _secondHighlightThreshold ? _warningSound : _tickSound);
    // The placing phase is spared this first warning, but not the second one below.
    if (timer == _firstHighlightThreshold && !match().isInPlacingPhase()) {
        Highlight();
        _button->StartPulse();
        _timer->FadeToWarningColor();
    }
    if (timer == _secondHighlightThreshold) {
        Highlight();
        _timer->StartBackgroundPulse();
        _timer->FadeToWarningColor();
    }
}

Task<> TurnDisplay::HandleTurnChanged() {
    co_await scope.join();
    co_await WaitFor::Frames(1);
    auto bring = [](Panel& panel, bool visible) {
        if (panel.isVisible() != visible) (visible ? panel.Show(false) : panel.Hide(false)).forget();
    };
    // In the playing phase the button is enabled before showWhetherDone is called, since that does
    // nothing while the button is disabled.
    bool isPlacing = match().isInPlacingPhase();
    if (isPlacing || match().isInPlayingPhase()) {
        bring(*_summonings, isPlacing);
        bring(*_stamina, !isPlacing);
        if (isPlacing) showPlacingProgress();
        else _button->SetEnabled(match().isPlayerTurn()), showWhetherDone();
    }
    _timer->StopBackgroundPulse();
}

// A match that is resumed may have all of them placed already.
void TurnDisplay::showPlacingProgress() {
    // Worked out anew each time: with 3 allowed, 3 ghosts enable the button, and a count back at 2
    // disables it at the next call.
    bool isComplete = match().isPlayerTurn() && int(ghostsOf(match(), match().player()).size()) == match().placements();
    _button->SetEnabled(isComplete);
    if (isComplete) _button->StartGlow(false);
}

Task<> TurnDisplay::HandleGhostsChanged() {
    co_await scope.join();
    if (match().isOpponentTurn() || !match().isInPlacingPhase()) co_return;
    co_await WaitFor::Frames(1);
    showPlacingProgress();
}

bool TurnDisplay::isAnythingLeftToDo() const {
    return std::ranges::any_of(board()->views().Pawns.For(match().player()), &entities::Pawn::canStillAct);
}

bool TurnDisplay::isMoreLeftThanSteps() const {
    const auto flames = board()->views().CapturePoints.All();
    return std::ranges::any_of(board()->views().Pawns.For(match().player()), [&](auto* pawn) {
        if (!pawn->canStillAct()) return false;
        // Both the range and the stamina set the limit: with range 4 and stamina 2, a flame at
        // distance 2 counts and one at 3 doesn't. No path is searched, so what stands in the way
        // isn't considered.
        const int steps = std::min(pawn->attributes().range(), match().stamina());
        return pawn->canDoMoreThanWalk() || std::ranges::any_of(flames, [&](auto* flame) {
                   return flame->capturedBy() != match().player()
                          && flame->coordinates().Distance(pawn->coordinates()) <= steps;
               });
    });
}

// A blow may also free a way, or leave somebody to heal.
void TurnDisplay::showWhetherDone() {
    if (!match().isInPlayingPhase() || !match().isPlayerTurn() || !_button->isEnabled() || !gameplay().Board) return;
    // Nothing happens while the glow already fits, so repeated events don't start it again.
    if (const bool isDone = !isAnythingLeftToDo(); isDone == _button->isGlowing()) return;
    else if (isDone) _button->StartGlow(true);
    else _button->StopGlow(false);
}

}
