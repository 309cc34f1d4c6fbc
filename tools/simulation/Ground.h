#pragma once

#include "rules/Beginning.h"
#include "rules/RulesMatch.h"
#include "rules/boards/Boards.h"
#include "rules/computer/Parameters.h"

// On what is played, and with whom: boards, armies and the beginning of a match.
namespace tindlewick::simulation {

using wire::PawnType, wire::Player, wire::SkillType;

/// What all matches share, read once from assets/. Nobody changes it, so any thread may play with it.
struct Ground {
    wire::GetGameplayConfigurationResponse gameplay;
    std::vector<rules::Army> armies;    ///< of the world's own players, the weakest first
    std::vector<rules::Army> newcomers, firstRivals;
    std::vector<board::DrawnBoard> boards;
    std::vector<gameplay::ai::Parameters> strengths;    ///< of the computer, the weakest first

    static constexpr int worlds = 8;    ///< that the armies come from
    static Ground load();
};

/// Whose armies play: everybody's, or those of the lowest, the middle or the highest third of the ranks.
/// First is one of a new player's first matches: he is the side that leans.
ENUM(Ranks, std::int32_t, All, Low, Middle, High, First)

/// A side whose army has four of one class and a mixed rest, against two of each. Without a side the armies are those
/// of two players of about the same rank, or two of each on both sides, to the last point the same.
struct Leaning {
    Player side{};
    PawnType type{};
    Ranks ranks{};
    bool isEqual = false;
    int challenge = 0;    ///< of a new player's rival
    float share = 0;      ///< of the new player's power that this one leads; 0: what the challenge asks for
    FIELDS(side, type, ranks, isEqual, challenge, share)
};

/// The match that a seed begins, with dice that began with it too; its board.
const board::DrawnBoard& begin(const Ground& ground, std::uint64_t seed, Random& dice, rules::Match& match,
                               Leaning leaning = {});

}
