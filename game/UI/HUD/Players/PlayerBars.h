#pragma once

#include "engine/widgets/Bar.h"
#include "engine/widgets/Text.h"
#include "game/Kit/Sides/MatchWidget.h"
#include "protocol/Protocol.h"

namespace tindlewick::entities {
class Ghost;
class Pawn;
}

// The rows of a player's panel.
namespace tindlewick::hud {

/// The hit points of a side's commander, as the board shows them.
class PlayerHealthbar : public MatchWidget {
public:
    void Init(wire::Player player) { bind(player).forget(); }

private:
    Task<> bind(wire::Player player);
    void HandleHitpointsUpdated(int previous, int updated);
    void show(int hitpoints);

    Ref<Bar> _bar;
    Ref<Text> _value;
    float _countDuration = 0.4f;
    FIELDS(_bar, _value, _countDuration)

    Ref<entities::Pawn> _pawn;
    Scope _following{scope};
    Latest _binding;
};

/// How many units of each class a side has, with those that it is placing.
class PlayerUnitCounter : public MatchWidget {
public:
    void Init(wire::Player player);

private:
    void Follow(match::EventBus& events) override;
    void show();
    Map<wire::PawnType, Ref<Text>> _counters;
    float _noneAlpha = 0.3f;
    FIELDS(_counters, _noneAlpha)
    wire::Player _player{};
};

/// The ancient power that a side has on the board, out of what its rank allows; behind it what its ghosts will add.
class PlayerAncientPowerBar : public MatchWidget {
public:
    void Init(wire::Player player);

private:
    void Follow(match::EventBus& events) override;
    Task<> HandleGhostsChanged();
    void UpdateValue(int mod, bool instant);
    std::optional<int> maxAncientPower() const;    ///< none where no rank limits it

    Ref<Bar> _bar;
    Ref<Text> _value;
    float _countDuration = 0.4f;
    FIELDS(_bar, _value, _countDuration)
    wire::Player _player{};
    int _shown = 0;
};

}
