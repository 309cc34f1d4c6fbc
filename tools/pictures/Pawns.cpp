#include "tools/pictures/Picture.h"

#include "game/Gameplay/Entities/Dissolve.h"
#include "game/Gameplay/Entities/Ghost.h"
#include "game/Gameplay/Entities/Overhead/ActionText.h"
#include "game/Gameplay/Entities/Overhead/PawnOverhead.h"
#include "game/Gameplay/Entities/PlayerIndicator.h"

namespace tindlewick::pictures {

using namespace entities;

// Everything that stands on a board, with what tells about it: chosen, aimed at, struck, healed, planned.
PICTURE(pawns) {
    auto* stage = Instantiate(library().get("Pawns/Stage"));
    int number = 0;
    for (auto* pawn : stage->findAllBelow<Pawn>()) {
        wire::GameplayPawn record;
        record.id.bytes[0] = std::uint8_t(++number);
        record.type = pawn->type();
        record.name = pawn->object().name();
        record.maxHitpoints = 400, record.hitpoints = 400 - number * 45;
        pawn->Setup(nullptr, record, false);
        pawn->ui()->healthbar().Show(true);
    }
    auto find = [&](const char* name) { return stage->at(std::string("Pawns/") + name)->find<Pawn>(); };
    Application::current().step(1 / 60.);
    find("Archer")->Select();
    auto attack = std::make_shared<actions::AttackAction>(board::BoardCoordinates{}, board::BoardCoordinates{},
                                                          wire::TargetType::Pawn);
    find("Mage")->ui()->actions().ShowConfirm(attack);
    find("Cleric")->ui()->healthbar().Hide(true);
    find("Cleric")->ui()->name().Show(true);
    auto* ghost = find("Knight")->CreateGhost();
    ghost->transform().setPosition({5, 0, 4});
    wire::Hit hit;
    hit.type = wire::HitType::Hit, hit.target = find("Rorevo")->id(), hit.critical = true;
    hit.effects.push_back({.target = hit.target, .value = 128});
    find("Rorevo")->feedback()->Show(hit);
    hit = {.type = wire::HitType::Heal, .target = find("Zevid")->id()};
    hit.effects.push_back({.type = wire::HitEffectType::Heal, .target = hit.target, .value = 64});
    find("Zevid")->feedback()->Show(hit);
    find("Viraz")->feedback()->Show(wire::Hit{.type = wire::HitType::Miss, .target = find("Viraz")->id()});
}

// The summoned take the place of their ghosts.
PICTURE(dissolve) {
    auto* stage = Instantiate(library().get("Pawns/Stage"));
    float amount = 0;
    for (auto* pawn : stage->findAllBelow<Pawn>()) pawn->find<Dissolve>()->Apply(amount += 0.11f);
}

}
