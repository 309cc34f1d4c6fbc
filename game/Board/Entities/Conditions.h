#pragma once

#include "engine/scene/Component.h"
#include "protocol/MatchResponses.h"

// What holds a pawn for some turns, and what it can do besides. Both mirror what the match says.
namespace tindlewick::entities {

class StatusEffects : public Component {
public:
    using List = std::vector<wire::StatusEffect>;
    void Set(List effects);    ///< works out what is new, ticked or gone
    const List& effects() const { return _effects; }
    bool Has(wire::StatusEffectType type) const;
    bool inactive() const;
    bool canMove() const;
    bool canPerformAction() const;

    Event<List, List, List> OnChanged;    ///< added, ticked, removed; also when nothing is any of them

private:
    List _effects;
};

class Skills : public Component {
public:
    void Setup(const wire::GameplayPawn& data);
    void Set(std::vector<wire::SkillState> skills);
    const std::vector<wire::SkillType>& skillSet() const { return _skills; }
    const std::vector<wire::SkillState>& states() const { return _skillStates; }
    bool CanUse(wire::SkillType type) const;
    Event<> OnChanged;

private:
    std::vector<wire::SkillType> _skills;
    std::vector<wire::SkillState> _skillStates;
};

}
