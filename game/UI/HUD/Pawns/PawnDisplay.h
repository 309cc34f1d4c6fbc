#pragma once

#include "game/Board/Entities/Overhead/PawnOverhead.h"
#include "game/Core/Input/InputSubsystem.h"
#include "game/Kit/Heroes/HeroDisplayController.h"
#include "game/Kit/Items/Attributes.h"
#include "game/UI/HUD/Pawns/PawnEquipment.h"
#include "game/UI/HUD/Pawns/PawnHealthbar.h"
#include "game/UI/HUD/Pawns/PawnSkills.h"

namespace tindlewick::hud {

/// One pawn in detail: on the left the one that acts, on the right the one that it aims at, or the one to be placed. A
/// press on its card shows what it wears, until the next press anywhere.
class PawnDisplay : public Panel {
public:
    void Init(entities::Pawn& pawn);
    void Init(const wire::GameplayPawn& pawn);    ///< one that isn't on the board yet
    const Guid& id() const { return _id; }        ///< of the pawn shown last
    cards::HeroDisplayController& hero() const { return *_hero; }

private:
    void Created() override;
    void show(const wire::GameplayPawn& pawn, const items::IAttributeHolder& attributes);
    Task<> OpenEquipment();
    Task<> CloseEquipment();

    Asset<input::InputSubsystem> _inputSubsystem;
    Ref<cards::HeroDisplayController> _hero;
    Ref<PawnHealthbar> _healthbar;
    Ref<items::ItemAttributesController> _attributes;
    Ref<entities::StatusEffectController> _statusEffects;
    Ref<PawnSkills> _skills;
    Ref<PawnEquipment> _equipment;
    Maybe<PawnDisplay> _other;    // at the other edge; nobody is shown by both
    LocalizedString _struckTitle, _struckText;
    FIELDS(_inputSubsystem, _hero, _healthbar, _attributes, _statusEffects, _skills, _equipment, _other, _struckTitle,
           _struckText)
    Guid _id;
    Busy _openingEquipment, _closingEquipment;
};

}
