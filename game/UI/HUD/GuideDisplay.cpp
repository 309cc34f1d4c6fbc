/*
 * Counts how long a player stays idle in his placing turn and then has the tutorial layer's guide
 * point at a card. LateUpdate gathers the time while mayGuide holds and starts BringGuide; events
 * of the match call PutAway, which ends it and clears the layer. _isGuiding links the two: while
 * it is set, no further guide starts.
 */
#include "game/UI/HUD/GuideDisplay.h"

#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/Sides/Sides.h"
#include "game/Kit/Tutorial/Tutorial.h"
#include "game/UI/HUD/HeadUpDisplay.h"

namespace tindlewick::hud {

COMPONENT(GuideDisplay, MatchWidget)

void GuideDisplay::Follow(match::EventBus& events) {
    events.Gameplay.OnTurnChanged.add(this, [this] { PutAway(true).forget(); });
    events.Placing.OnPawnSelected.add(this, [this](auto&) { PutAway(true).forget(); });
    events.Ghosts.OnPlaced.add(this, [this](auto&) { PutAway(false).forget(); });
    events.Ghosts.OnMultiPlaced.add(this, [this](auto&) { PutAway(false).forget(); });
}

// Ghosts count as placements already made: with 3 placements the guide may come at 0, 1 or 2
// ghosts, but not at 3.
bool GuideDisplay::mayGuide() const {
    auto* match = _matchSubsystem->match();
    return _active && !_isGuiding && match && match->type() == match::MatchType::Online && match->isInPlacingPhase()
           && match->isPlayerTurn() && int(ghostsOf(*match, match->player()).size()) < match->placements();
}

void GuideDisplay::LateUpdate() {
    // The timer stands still here and doesn't go back to zero: after 3 idle seconds and an
    // interruption, 2 of the default 5 remain.
    if (!mayGuide()) return;
    _inactiveTimer += Application::current().deltaTime();
    if (_inactiveTimer < _guideAfterInactiveTime) return;
    _inactiveTimer = 0;
    // Set before the coroutine starts, since BringGuide waits several times and the next frame
    // would otherwise begin to count for a second one.
    _isGuiding = true;
    BringGuide().forget();
}

Task<> GuideDisplay::BringGuide() {
    co_await scope.join();
    co_await _guiding.newest();
    auto* card = gameplay().HUD.as<HeadUpDisplay>()->armory().list().GetFirstPlaceable(wire::PawnType::None, true);
    const auto layer = ui::UIInstancer::Instance()->Tutorial();
    if (!card || !layer) co_return;
    const Ref<Rect> target = card->find<Rect>();
    layer->Activate();
    auto& guide = layer->Guide();
    guide.IsPulsing = false;
    co_await guide.ChangeType(tutorial::GuideType::Click, true);
    co_await guide.Hide();
    co_await guide.MoveTo(target, {0.25f, 0}, 0.f);    // on its way there it would point at the board
    co_await guide.Show();
    guide.IsPulsing = true;
    co_await guide.ShowPopover({.localized = _words, .position = tutorial::Position::MiddleRight});
}

// Once he has placed somebody he knows how: it comes again only for the next choice or turn.
Task<> GuideDisplay::PutAway(bool startsAnew) {
    co_await scope.join();
    _guiding.end();
    // Kept before the reset below, so that the layer is deactivated only if a guide had been
    // started from here.
    const bool wasGuiding = _isGuiding;
    if (startsAnew) _isGuiding = false, _inactiveTimer = 0;
    if (auto& layer = ui::UIInstancer::Instance()->Tutorial(); wasGuiding && layer) co_await layer->Deactivate(false);
}

}
