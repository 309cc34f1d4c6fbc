#pragma once

#include "rules/Rules.h"

// When a match is over, who has won it, and what each side did for its score. Every kind of match is judged here.
namespace tindlewick::rules {

struct MatchEnd {
    Player winner{};    ///< none of the two: a draw
    wire::MatchResultReason reason{};
    friend bool operator==(const MatchEnd&, const MatchEnd&) = default;
};

/// The record of a pawn or a commander of the match, also of one who has fallen.
using WhoIs = std::function<const wire::GameplayPawn*(const Guid& id)>;

/// What has happened in a match that its state doesn't hold.
struct MatchCourse {
    struct Side {
        std::vector<wire::MatchAction> actions;    ///< that score
        std::int32_t idleTurns = 0;                ///< in a row, played without a single request
        float secondsAway = 0;                     ///< since it was last heard of; whoever knows it counts it
        bool hasJoined = true;                     ///< ever
        bool acted = false;                        ///< this turn
        FIELDS(actions, idleTurns, secondsAway, hasJoined, acted)
    };
    Side a, b;
    Player surrendered{};
    std::int32_t quietTurns = 0;    ///< since a pawn was last hurt
    bool fought = false;            ///< this turn
    float seconds = 0;
    FIELDS(a, b, surrendered, quietTurns, fought, seconds)

    Side& of(Player player) { return player == Player::B ? b : a; }
    const Side& of(Player player) const { return player == Player::B ? b : a; }

    /// Takes in what a request of the side on turn brought about, or the end of its time.
    void follow(const Rules& rules, const MatchState& state, Player player, const FuncResult& result, bool byRequest);
    // What scores, for its side.
    void score(const wire::GetGameplayConfigurationResponse& gameplay, const wire::Attack& attack, const WhoIs& whoIs);
    void score(const wire::GetGameplayConfigurationResponse& gameplay, const wire::CommanderHitPayload& hit,
               const WhoIs& whoIs);
};

/// A commander's fall, the last knight's, a surrender, a side that is gone or idle, or a match without a fight.
/// Pawns count only once the match is being played. None while it goes on.
std::optional<MatchEnd> judge(const MatchState& state, const MatchCourse& course);

struct MatchResultService {
    /// The bare result; what it brings the players is not known here.
    static wire::MatchResultResponse Create(Player winner, wire::MatchResultReason reason);
    /// With what both sides did and what it counts.
    static wire::MatchResultResponse Create(const Rules& rules, const MatchCourse& course, MatchEnd end);
};

}
