/*
 * Drives what floats above a pawn: its name, its health bar and the chips of its status effects.
 * PawnOverheadController hands its pawn on to the two other controllers, which follow that pawn's
 * own events for their contents. It decides itself, in Refresh, which parts are visible, and asks
 * again when the actions show or hide and when the turn or phase changes.
 */
#include "game/Gameplay/Entities/Overhead/PawnOverhead.h"

#include "engine/base/Culture.h"
#include "engine/motion/TransformTweens.h"

namespace tindlewick::entities {

COMPONENT(PawnHealthbarController, Fading)
COMPONENT(StatusEffectController, Fading)
COMPONENT(PawnOverheadController, OverheadController)

// ---- the bar -----------------------------------------------------------------------------------------------------
Task<> PawnHealthbarController::Start() {
    auto* match = _matchSubsystem->match();
    if (!match) co_return;
    match->events().Gameplay.OnAttackPreview.add(this, &PawnHealthbarController::HandleAttackPreview);
    match->events().Actions.OnCanceled.add(this, &PawnHealthbarController::HandleActionCanceled);
    match->events().Gameplay.OnTurnChanged.add(this, [this] {    // at one device the sides change their places
        if (_pawn && _matchSubsystem->match()->type() == match::MatchType::Local) Init(*_pawn);
    });
}

void PawnHealthbarController::Init(Pawn& pawn) {
    _pawn = &pawn;
    _bar->setColor(pawn.isOpponentOwned() ? _opponentColor : _playerColor);
    _bar->transform().setLocalScale({pawn.isOpponentOwned() ? -1.f : 1.f, 1, 1});    // each empties towards the middle
    _bar->setPlanned(0);
    _bar->setValue(shareOf(pawn.attributes().hitpoints()));
    // Init can run again, as it does at a turn change in a local match, so the earlier
    // subscription has to end first. Otherwise one change of hitpoints would be handled twice, or
    // a former pawn would still move the bar.
    _following.end();
    _following.on(pawn.attributes().OnHitpointsUpdated, this, [this](int, int now) { MoveTo(now, 0); });
}

float PawnHealthbarController::shareOf(int hitpoints) const {
    // A maximum of 0 gives an empty bar instead of a division by zero.
    const int all = _pawn->attributes().maxHitpoints();
    return all > 0 ? std::clamp(float(hitpoints) / float(all), 0.f, 1.f) : 0;
}

void PawnHealthbarController::MoveTo(int hitpoints, int planned) {
    _bar->setPlanned(shareOf(planned));
    _bar->MoveTo(shareOf(hitpoints));
}

void PawnHealthbarController::HandleAttackPreview(const wire::Attack& attack) {
    auto server = _pawn ? _pawn->server() : nullptr;
    // Healing and damage are netted. With 10 hitpoints of 20, 4 damage and 1 heal make -3: the bar
    // goes to 7 (0.35) and the planned part to 10 (0.5). A net heal of 3 keeps the bar at 10 and
    // plans 13. A net of 0 leaves the bar alone.
    const int change = _pawn ? _pawn->estimatedIncomingHeal() - _pawn->estimatedIncomingDamage() : 0;
    if (!server || !change || !attack.IsInvolved(_pawn->id())) return;
    const int now = server->attributes.hitpoints();
    MoveTo(std::min(now, now + change), std::max(now, now + change));
}

void PawnHealthbarController::HandleActionCanceled(actions::ActionPtr /*action*/) {
    // Takes the preview back: the bar returns to the pawn's current hitpoints with nothing
    // planned.
    if (_pawn) MoveTo(_pawn->attributes().hitpoints(), 0);
}

// ---- effects -----------------------------------------------------------------------------------------------------
void StatusEffectController::Init(Pawn& pawn) {
    _pawn = &pawn;
    _following.end();
    _following.on(pawn.statusEffects().OnChanged, this, [this](auto&, auto& ticked, auto&) { Fill(ticked); });
    Fill({});
}

void StatusEffectController::Clear() {
    _following.end();
    for (auto& chip : object().children()) chip->setActive(false), Destroy(chip);
}

// Builds the chips anew at each change instead of matching them to the old ones, so no chip
// outlives its effect.
void StatusEffectController::Fill(const StatusEffects::List& ticked) {
    for (auto& chip : object().children()) chip->setActive(false), Destroy(chip);
    for (auto& effect : _pawn->statusEffects().effects()) {
        auto* chip = Instantiate(*_chip, &object());
        if (auto* appearance = _statusEffectsConfig->GetAppearance(effect.type)) {
            chip->find<Image>()->setColor(appearance->color);
            auto* icon = chip->child("Icon")->find<Image>();
            icon->setSprite(appearance->icon);
            icon->setColor(appearance->color);
        }
        auto* turns = chip->at("Turns/Value")->find<Text>();
        turns->setText(culture().format(effect.duration, "N0"));
        // Only the effects in the ticked list start at 1.3 times their size and settle within 0.2
        // s. Init passes an empty list, so nothing pulses at first.
        if (std::ranges::find(ticked, effect.id, &wire::StatusEffect::id) == ticked.end()) continue;
        chip->transform().setLocalScale(vec3(1.3f));
        tweenLocalScale(chip->transform(), vec3(1), 0.2f);
    }
}

// ---- all of it ---------------------------------------------------------------------------------------------------
void PawnOverheadController::Init(Pawn& pawn) {
    _pawn = &pawn;
    if (!pawn.name().empty()) _nameText->setText(pawn.name());    // else that of its class
    _healthbar->Init(pawn);
    _statusEffects->Init(pawn);
    Refresh(true);
}

Task<> PawnOverheadController::Start() {
    auto refresh = [this](auto&&...) { Refresh(); };
    _actions->OnShow.add(this, refresh);
    _actions->OnHide.add(this, refresh);
    auto* match = _matchSubsystem->match();
    if (!match) co_return;
    match->events().Gameplay.OnTurnChanged.add(this, refresh);
    match->events().Gameplay.OnPhaseChanged.add(this, refresh);
}

void PawnOverheadController::Refresh(bool instant) {
    auto* match = _matchSubsystem->match();
    if (!match || !_pawn || _isHidden) return;
    // The name belongs to the time before the fight, the bar and effects to the fight, so a
    // refresh never asks for both. All of them give way while the actions are visible.
    const bool isFree = !_actions->isVisible(), isFight = match->isInPlayingPhase();
    const bool isNamed = _pawn->isPlayerOwned() && _pawn->type() != wire::PawnType::Commander;
    auto set = [instant](Fading& part, bool shown) { shown ? part.Show(instant) : part.Hide(instant); };
    set(*_name, isFree && !isFight && isNamed);
    const bool isAlive = isFight && !_pawn->isGhost() && !_pawn->attributes().killed();
    set(*_healthbar, isFree && isAlive);
    set(*_statusEffects, isFree && isAlive);
}

void PawnOverheadController::Hide() {
    // With this set, Refresh returns early, so a later turn or phase event can't bring the parts
    // back.
    _isHidden = true;
    _name->Hide(true);
    _healthbar->Hide();
    _statusEffects->Hide();
}

}
