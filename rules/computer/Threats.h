#pragma once

#include "rules/CoordinateSpace.h"
#include "rules/MatchState.h"
#include "rules/Rules.h"

// Whom a side would lose in its opponent's next turn, also if one of its heroes stood elsewhere.
namespace tindlewick::gameplay::ai {

class Threats {
public:
    using Square = board::BoardCoordinates;
    struct Hero {
        const rules::PawnState* pawn;
        Square at;
        bool isLost = false;
    };

    Threats(const rules::Rules& rules, const rules::MatchState& state, wire::Player side);

    std::vector<Hero>& heroes() { return _heroes; }
    /// What the opponent can fell with his stamina, each of his heroes striking once. Somebody alone counts most, and
    /// somebody among friends who can strike back little, unless he is wounded.
    float losses();
    /// … and those whom he could fell instead, each a little.
    float peril();
    /// What he counts if the opponent can fell him, whoever else there is to strike.
    float dangerOf(std::size_t hero) const;
    int strikersAt(Square square) const;

private:
    struct Striker {
        std::vector<std::int8_t> costs;    ///< of a blow at each square; 0 where he can't strike
        std::vector<int> damage;           ///< to each hero
    };
    std::size_t index(Square square) const { return std::size_t(GetIndexFromCoordinates(square, _columns)); }
    /// The stamina to fell a hero, and who does it.
    std::optional<int> costToFell(std::size_t hero, int stamina, unsigned strikers, unsigned& used) const;
    float worthOf(const Hero& hero) const;

    int _columns, _stamina;
    std::vector<Hero> _heroes;
    std::vector<Striker> _strikers;
};

}
