/*
 * Shows pawns and their commanders, in a sample match or on a stage of their own. The pictures
 * with a match reach the pawns through the views of the sample board and call them directly, with
 * no rules of the game between. Where a change needs frames to show, pass() runs the game on
 * before the next one is made.
 */
#include "tools/pictures/MatchScene.h"
#include "tools/pictures/Picture.h"

#include "engine/base/Enums.h"
#include "game/Board/Entities/Commander.h"
#include "game/Board/Entities/Dissolve.h"
#include "game/Board/Entities/Overhead/ActionText.h"
#include "game/Board/Entities/Overhead/PawnOverhead.h"
#include "game/Flow/PawnCinematic.h"

namespace tindlewick::pictures {

using namespace entities;

/// A commander of each side with the companion beside him.
PICTURE(companions) {
    sampleMatch();
    auto pawns = sampleBoard().views().Pawns;
    pawns.Commander(wire::Player::A)->commander()->Setup(items::NftType::PetDoz);
    pawns.Commander(wire::Player::B)->commander()->Setup(items::NftType::PetZuverBlue);
}

// A match in its middle with all that tells about pawns: chosen, aimed at, struck, healed, held by effects, planned.
PICTURE(pawns) {
    // With the default arguments side A is both looking and on turn, so the archer chosen below is
    // one that its player could choose.
    auto& match = sampleMatch();
    auto all = sampleBoard().views().Pawns;
    auto first = [&](wire::Player player, wire::PawnType type) { return all.First(player, type); };
    using enum wire::PawnType;
    using wire::Player;

    auto* archer = first(Player::A, Archer);
    archer->Select();
    pass(0.3);
    auto* target = first(Player::B, Mage);
    // Only the event of a planned attack is raised here; no action is handed to the match.
    match.events().Actions.OnPlanned(
        std::make_shared<actions::AttackAction>(archer->coordinates(), target->coordinates(), wire::TargetType::Pawn));
    // The effects leave a pawn able to move and act, so what shows is the effect and not a pawn
    // that is held back.
    auto effect = [](wire::StatusEffectType type, int duration) {
        wire::StatusEffect effect{.id = Guid::random(), .type = type, .duration = duration};
        effect.canMove = effect.canPerformAction = true;
        return effect;
    };
    using Effect = wire::StatusEffectType;
    first(Player::B, Cleric)->statusEffects().Set({effect(Effect::Burn, 3), effect(Effect::Curse, 1)});
    first(Player::A, Knight)->statusEffects().Set({effect(Effect::Defiance, 2)});
    first(Player::A, Cleric)->setInactive(true);
    // Selection, plan and effects get their frames here. The hits below come after it, so their
    // feedback is still at its beginning when the fill ends.
    pass(0.7);

    wire::Hit hit{.type = wire::HitType::Hit, .target = first(Player::B, Knight)->id(), .critical = true};
    hit.effects.push_back({.target = hit.target, .value = 128});
    first(Player::B, Knight)->feedback()->Show(hit);
    // The braces make a whole new hit, so the effect pushed for the knight does not carry over to
    // the mage.
    hit = {.type = wire::HitType::Heal, .target = first(Player::A, Mage)->id()};
    hit.effects.push_back({.type = wire::HitEffectType::Heal, .target = hit.target, .value = 64});
    first(Player::A, Mage)->feedback()->Show(hit);
    auto* missed = first(Player::B, Archer);
    missed->feedback()->Show(wire::Hit{.type = wire::HitType::Miss, .target = missed->id()});
}

// The summoned take the place of their ghosts.
PICTURE(dissolve) {
    auto* stage = Instantiate(library().get("Pawns/Stage"));
    float amount = 0;
    // Each pawn is dissolved further than the one before: the first by 0.11, the second by 0.22,
    // the ninth by 0.99. A tenth would get more than 1.
    for (auto* pawn : stage->findAllBelow<Pawn>()) pawn->find<Dissolve>()->Apply(amount += 0.11f);
}
/// One class shows how it fights: tools/shot showcase Archer a.png --seconds 2,2.8,3.2
const Picture showcase(
    "showcase",
    [](const std::string& name) {
        // A name that is no pawn type ends here, before anything is put into the scene.
        auto type = fromName<wire::PawnType>(name);
        if (!type) throw std::invalid_argument("a Knight, Archer, Mage or Cleric can fight");
        Instantiate(library().get("Pawns/CinematicStage"))->findBelow<scenes::PawnCinematic>()->Play(*type).forget();
    },
    {1280, 720});
// The same pawns at the same coordinates as on the default layout, so this one needs room for them
// too.
PICTURE(powder) { sampleMatch("PowderYard"); }

}
