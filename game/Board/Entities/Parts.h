#pragma once

#include "engine/scene/Component.h"

// The small components that pawns, ghosts and obstacles are put together from. They decide nothing: whoever plays an
// answer tells them what happens, and they tell whoever shows it.
namespace tindlewick::entities {

class Selectable : public Component {
public:
    void Select();
    void Deselect();
    bool selected() const { return _selected; }
    bool isSelectable = true;
    Event<> OnSelected, OnDeselected;
    FIELDS(OnSelected, OnDeselected)

private:
    bool _selected = false;
};

class Targetable : public Component {
public:
    void Target();
    void Untarget();
    bool targeted() const { return _targeted; }
    bool isTargetable = true;
    Event<> OnTargeted, OnUntargeted;
    FIELDS(OnTargeted, OnUntargeted)

private:
    bool _targeted = false;
};

class Damageable : public Component {
public:
    /// Both are told only together.
    void Damage(std::optional<int> amount, std::optional<int> hitpoints) {
        if (amount && hitpoints) OnDamage(*amount, *hitpoints);
    }
    Event<int, int> OnDamage;    ///< how much, and what is left
    FIELDS(OnDamage)
};

class Healable : public Component {
public:
    void Heal(std::optional<int> amount, std::optional<int> hitpoints) {
        if (amount && hitpoints) OnHeal(*amount, *hitpoints);
    }
    Event<int, int> OnHeal;
    FIELDS(OnHeal)
};

class Killable : public Component {
public:
    void Kill() { OnKilled(); }
    Event<> OnKilled;
    FIELDS(OnKilled)
};

using Targets = std::vector<Ref<SceneObject>>;

class Attacker : public Component {
public:
    void Attack(const Targets& targets) { OnAttack(targets); }
    Event<Targets> OnAttack;
};

class Healer : public Component {
public:
    void Heal(const Targets& targets) { OnHeal(targets); }
    Event<Targets> OnHeal;
};

ENUM(ExcludeFrom, std::int32_t, Ghost = 1, Dissolve = 2)

/// Keeps what is drawn here out of effects that give a whole pawn another material.
class Exclude : public Component {
public:
    bool Check(ExcludeFrom from) const { return std::ranges::find(_from, from) != _from.end(); }

private:
    std::vector<ExcludeFrom> _from;
    FIELDS(_from)
};

}
