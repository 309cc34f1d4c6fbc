#include "game/Gameplay/Entities/Overhead/PawnOverhead.h"

#include "game/Gameplay/Entities/Pawn.h"

namespace tindlewick::entities {

COMPONENT(PawnHealthbarController, Fading)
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
    _bar->setPlanned(0);
    _bar->setValue(shareOf(pawn.attributes().hitpoints()));
    _following.end();
    _following.on(pawn.attributes().OnHitpointsUpdated, this, [this](int, int now) { MoveTo(now, 0); });
}

float PawnHealthbarController::shareOf(int hitpoints) const {
    const int all = _pawn->attributes().maxHitpoints();
    return all > 0 ? std::clamp(float(hitpoints) / float(all), 0.f, 1.f) : 0;
}

void PawnHealthbarController::MoveTo(int hitpoints, int planned) {
    _bar->setPlanned(shareOf(planned));
    _bar->MoveTo(shareOf(hitpoints));
}

void PawnHealthbarController::HandleAttackPreview(const wire::Attack& attack) {
    auto server = _pawn ? _pawn->server() : nullptr;
    const int change = _pawn ? _pawn->estimatedIncomingHeal() - _pawn->estimatedIncomingDamage() : 0;
    if (!server || !change || !attack.IsInvolved(_pawn->id())) return;
    const int now = server->attributes.hitpoints();
    MoveTo(std::min(now, now + change), std::max(now, now + change));
}

void PawnHealthbarController::HandleActionCanceled(actions::ActionPtr /*action*/) {
    if (_pawn) MoveTo(_pawn->attributes().hitpoints(), 0);
}

// ---- all of it ---------------------------------------------------------------------------------------------------
void PawnOverheadController::Init(Pawn& pawn) {
    _pawn = &pawn;
    _nameText->setText(pawn.name());
    _healthbar->Init(pawn);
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
    const bool isFree = !_actions->isVisible(), isFight = match->isInPlayingPhase();
    const bool isNamed = _pawn->isPlayerOwned() && _pawn->type() != wire::PawnType::Commander;
    auto set = [instant](Fading& part, bool shown) { shown ? part.Show(instant) : part.Hide(instant); };
    set(*_name, isFree && !isFight && isNamed);
    set(*_healthbar, isFree && isFight && !_pawn->isGhost() && !_pawn->attributes().killed());
}

void PawnOverheadController::Hide() {
    _isHidden = true;
    _name->Hide(true);
    _healthbar->Hide();
}

}
