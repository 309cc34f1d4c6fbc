/*
 * Floats a row of pills over a breakable obstacle, one for each hitpoint, and shows it only while
 * it matters. Init builds the row from the Destructible and listens to its hitpoints; Start
 * listens to the match. Changes of phase, selection, aim and hitpoints all end in Refresh, which
 * decides afresh from the current state. An attack preview makes the pills about to be lost blink.
 */
#include "game/Board/Entities/Overhead/ObstacleOverhead.h"

#include "game/Board/Entities/Destructible.h"

namespace tindlewick::entities {

COMPONENT(ObstacleOverheadController, OverheadController)

void ObstacleOverheadController::Init(Destructible& destructible) {
    _destructible = &destructible;
    // With 2 of 3 points left the fillings are 1, 1, 0. Each call adds pills, so this is meant to
    // run once for an obstacle.
    for (int i = 0; i < destructible.maxHitpoints(); ++i) {
        auto* pill = Instantiate(*_pillTemplate, &_pills->object());
        auto& filling = _fillings.emplace_back(pill->find<Image>());
        filling->setFillAmount(i < destructible.hitpoints() ? 1 : 0);
    }
    destructible.OnHitpointsUpdated.add(this, &ObstacleOverheadController::HandleHitpointsUpdated);
    Refresh();
}

Task<> ObstacleOverheadController::Start() {
    auto refresh = [this](auto&&...) { Refresh(); };
    auto* match = _matchSubsystem->match();
    if (!match) co_return;
    match->events().Gameplay.OnPhaseChanged.add(this, refresh);
    match->events().Gameplay.OnAttackPreview.add(this, &ObstacleOverheadController::HandleAttackPreview);
    match->events().Actions.OnCanceled.add(this, [this](auto&) {
        // The preview may have left pills blinking, and nothing else ends their loop when the plan
        // is dropped.
        for (auto& filling : _fillings) Blink(*filling, false);
        setAimedAt(false);
    });
    match->events().Actions.OnExecutionFinished.add(this, [this](auto&) { setAimedAt(false); });
    match->events().Obstacles.OnSelected.add(this, refresh);
    match->events().Obstacles.OnDeselected.add(this, refresh);
}

void ObstacleOverheadController::setAimedAt(bool isAimedAt) {
    // Stores the new value either way, but refreshes only when it differs.
    if (std::exchange(_isAimedAt, isAimedAt) != isAimedAt) Refresh();
}

// Most never matter: only what is damaged, chosen or about to be struck tells how much it can take.
void ObstacleOverheadController::Refresh() {
    auto* match = _matchSubsystem->match();
    auto* selectable = _destructible ? _destructible->find<Selectable>() : nullptr;
    const bool matters = _isAimedAt || (selectable && selectable->selected())
                         || (_destructible && _destructible->hitpoints() < _destructible->maxHitpoints());
    // Even a damaged obstacle shows its pills only in the playing phase, and _isHidden outweighs
    // everything else.
    if (match && match->isInPlayingPhase() && matters && !_isHidden) _pills->Show();
    else _pills->Hide();
}

void ObstacleOverheadController::Hide() {
    _isHidden = true;
    Refresh();
}

void ObstacleOverheadController::HandleAttackPreview(const wire::Attack& attack) {
    auto* obstacle = _destructible ? _destructible->find<Obstacle>() : nullptr;
    // A preview that does not involve this obstacle also ends an earlier aim at it.
    setAimedAt(obstacle && attack.IsInvolved(obstacle->id()));
    if (!_isAimedAt) return;
    // With 3 points and damage of 2, one is left and the pills at 1 and 2 blink. Damage of 5 gives
    // -2, which the loop raises to 0, so all three blink; without an amount none does.
    const int left = _destructible->hitpoints() - attack.Damage(obstacle->id()).amount.value_or(0);
    for (int i = std::max(0, left); i < std::min(_destructible->hitpoints(), int(_fillings.size())); ++i)
        Blink(*_fillings[std::size_t(i)], true);
}

void ObstacleOverheadController::HandleHitpointsUpdated(int /*previous*/, int updated) {
    for (int i = std::max(0, updated); i < int(_fillings.size()); ++i) {
        auto& filling = *_fillings[std::size_t(i)];
        // Has to come before the emptying, because Blink kills the tweens of the pill.
        Blink(filling, false);
        filling.tweenFillAmount(0, _emptyDuration);
    }
    Refresh();
}

void ObstacleOverheadController::Blink(Image& pill, bool active) {
    killTweens(&pill);
    // A killed blink can stop half faded, so the pill is made opaque again before anything else.
    pill.setAlpha(1);
    if (active) pill.tweenAlpha(_blinkAlphaTarget, _blinkDuration).ease(Ease::Linear).loops(-1, LoopType::Yoyo);
}

}
