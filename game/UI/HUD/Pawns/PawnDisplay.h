#pragma once

#include "game/UI/HUD/Pawns/PawnHealthbar.h"
#include "game/UI/HUD/Pawns/PawnSkills.h"
#include "game/UI/Heroes/HeroDisplayController.h"
#include "game/UI/Items/Attributes.h"

namespace tindlewick::hud {

/// One pawn in detail: on the left the one that acts, on the right the one that it aims at, or the one to be placed.
class PawnDisplay : public Panel {
public:
    void Init(entities::Pawn& pawn);
    void Init(const wire::GameplayPawn& pawn);    ///< one that isn't on the board yet
    const Guid& id() const { return _id; }        ///< of the pawn shown last
    cards::HeroDisplayController& hero() const { return *_hero; }

private:
    void show(const wire::GameplayPawn& pawn, const items::IAttributeHolder& attributes);
    Ref<cards::HeroDisplayController> _hero;
    Ref<PawnHealthbar> _healthbar;
    Ref<items::ItemAttributesController> _attributes;
    Ref<PawnSkills> _skills;
    FIELDS(_hero, _healthbar, _attributes, _skills)
    Guid _id;
};

}
