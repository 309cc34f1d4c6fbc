/*
 * Stages one pawn of a class, arms him and runs the timeline once. Play keeps the chosen pawn in
 * _pawn, and the stance and attack cues reach him through staged(). When the timeline stops, _pawn
 * is cleared and further cues do nothing.
 */
#include "game/Flow/PawnCinematic.h"

#include "game/Board/Entities/Animations/AnimationController.h"
#include "game/Board/Entities/DisplayPawn.h"
#include "game/Board/Weapons/Weapon.h"

namespace tindlewick::scenes {

COMPONENT(PawnCinematic, Component)

Task<> PawnCinematic::Start() {
    // Play may have staged somebody before this runs, and he has to stay visible.
    if (!_pawn) DisablePawns();
    return {};
}

void PawnCinematic::DisablePawns() {
    for (auto& [type, pawn] : _pawns) pawn->object().setActive(false);
}

Task<> PawnCinematic::Play(wire::PawnType type) {
    auto* pawn = _pawns.find(type);
    if (_isPlaying || !pawn) co_return;
    co_await scope.join();
    DisablePawns();
    _pawn = *pawn;
    _pawn->object().setActive(true);
    auto* weapon = _weaponTypes.find(type);
    if (!weapon) co_return;
    _pawn->Equip(*weapon);
    for (auto* equipper : _pawn->object().findAllBelow<tools::WeaponEquipper>()) equipper->Unequip();
    co_await Delay(1000);
    if (_isPlaying) co_return;    // another was quicker
    // Raised only after the wait, so a later Play can still swap the pawn. If B is asked for 400
    // into A's 1000, A's call wakes first and films B.
    _isPlaying = true;
    auto* director = find<TimelineDirector>();
    director->Rewind();
    director->Play();
    co_await Until([director = Ref<TimelineDirector>(director)] { return !director->isPlaying(); }, 0);
    _pawn = {};
    _isPlaying = false;
}

entities::DisplayPawn* PawnCinematic::staged() const {
    return _pawn && _pawn->type() != wire::PawnType::Commander ? _pawn.get() : nullptr;
}
void PawnCinematic::ToActionStance() {
    if (auto* pawn = staged()) pawn->animations().SetStance(animations::Stance::Action);
}
void PawnCinematic::ToIdleStance() {
    if (auto* pawn = staged()) pawn->animations().SetStance(animations::Stance::Idle);
}

void PawnCinematic::Attack() {
    auto* pawn = staged();
    if (!pawn) return;
    pawn->animations().TriggerAttack();
    auto* target = _targets.find(pawn->type());
    const bool isArcher = pawn->type() == wire::PawnType::Archer;
    if (!target || (!isArcher && pawn->type() != wire::PawnType::Cleric)) return;    // what flies needs an end
    // An archer uses each bow found below him, a cleric each book. For the other classes the
    // animation is the whole attack.
    for (auto* weapon : pawn->object().findAllBelow<tools::Weapon>())
        if (weapon->type() == (isArcher ? tools::ToolType::Bow : tools::ToolType::Book))
            weapon->Use({{*target, {}}}).forget();
}

}
