#pragma once

#include "game/Core/Match/Match.h"

namespace tindlewick::match {

/// What each side's heroes have lost since its last turn ended, and to whom.
class TurnLosses {
public:
    struct Cause {
        std::string name;                                ///< of who did it …
        std::optional<wire::StatusEffectType> effect;    ///< … or what still held the hero
        int amount = 0;
    };
    struct Loss {
        Guid hero;
        std::string name;
        Player side{};
        int amount = 0, ofAll = 0;
        bool hasFallen = false;
        std::vector<Cause> causes;    ///< the heaviest first
        bool isHeavy() const { return hasFallen || 3 * amount > ofAll; }
    };
    explicit TurnLosses(Application&) {}
    void BeginTurn(Match& match, Player player);             ///< from now on the others are in danger
    void Count(Match& match, const wire::Attack& attack);    ///< before the mirror knows of it: who falls, leaves it
    void Count(Match& match, const wire::Hit& passive);
    /// Those who fell, or else the one who lost most, if that was much.
    std::vector<Loss> Heaviest(Match& match, Player side) const;

private:
    void add(Match& match, const wire::Hit::Effect& effect, Cause cause);

    std::string _match;
    std::vector<Loss> _losses;
};

}
