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
/// press on its card shows what it wears, until the next press anywhere, or chooses a friend who is aimed at. One that
/// can be folded tells of an opponent only who he is and what he has left, until somebody presses it.
class PawnDisplay : public Panel {
public:
    void Init(entities::Pawn& pawn);
    void Init(const wire::GameplayPawn& pawn);    ///< one that isn't on the board yet
    const Guid& id() const { return _id; }        ///< of the pawn shown last
    cards::HeroDisplayController& hero() const { return *_hero; }
    void Fold(bool folded);
    bool isFolded() const { return _isFolded; }

private:
    void Created() override;
    void show(const wire::GameplayPawn& pawn, const items::IAttributeHolder& attributes);
    void Turn() { Fold(!_isFolded); }
    entities::Pawn* offered() const;
    Task<> OpenEquipment();
    Task<> CloseEquipment();

    Asset<input::InputSubsystem> _inputSubsystem;
    Ref<cards::HeroDisplayController> _hero;
    Ref<PawnHealthbar> _healthbar;
    Ref<items::ItemAttributesController> _attributes, _allAttributes;    // at a glance, and beside the equipment
    Ref<entities::StatusEffectController> _statusEffects;
    Ref<PawnSkills> _skills;
    Ref<PawnEquipment> _equipment;
    Maybe<PawnDisplay> _other;    // at the other edge; nobody is shown by both
    Maybe<SceneObject> _brief;    // in place of the details
    Maybe<PawnHealthbar> _briefHealthbar;
    std::vector<Ref<SceneObject>> _details;
    LocalizedString _struckTitle, _struckText;
    FIELDS(_inputSubsystem, _hero, _healthbar, _attributes, _allAttributes, _statusEffects, _skills, _equipment, _other,
           _brief, _briefHealthbar, _details, _struckTitle, _struckText)
    OPERATIONS(Turn)
    Guid _id;
    bool _isFolded = false;
    Busy _openingEquipment, _closingEquipment;
};

}
