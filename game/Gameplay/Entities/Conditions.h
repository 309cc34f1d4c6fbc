#pragma once

#include "engine/scene/Component.h"
#include "game/Core/Communication/Types/MatchResponses.h"

// What holds a pawn for some turns, and what it can do besides. Both mirror what the match says.
namespace tindlewick::entities {

class Pawn;

class StatusEffects : public Component {
public:
    using List = std::vector<wire::StatusEffect>;
    void Setup(Pawn& pawn, const wire::GameplayPawn& data);
    void Set(List effects);    ///< works out what is new, ticked or gone, and shows it
    const List& effects() const { return _effects; }
    bool Has(wire::StatusEffectType type) const;
    bool inactive() const;
    bool canMove() const;
    bool canPerformAction() const;
    void Attack(Pawn& target, const wire::Hit& hit);
    void Defend(Pawn& attacker, const wire::Hit& hit);

    Event<List, List, List> OnChanged;    ///< added, ticked, removed
    Event<List> OnAdded, OnTicked, OnRemoved;

private:
    Task<> Display(List added, List ticked, List removed);
    Ref<Pawn> _pawn;
    List _effects;
};

class Skills : public Component {
public:
    void Setup(Pawn& pawn, const wire::GameplayPawn& data);
    void Set(std::vector<wire::SkillState> skills);
    const std::vector<wire::SkillType>& skillSet() const { return _skills; }
    const std::vector<wire::SkillState>& states() const { return _skillStates; }
    bool CanUse(wire::SkillType type) const;
    Event<> OnChanged;

private:
    Ref<Pawn> _pawn;
    std::vector<wire::SkillType> _skills;
    std::vector<wire::SkillState> _skillStates;
};

}
