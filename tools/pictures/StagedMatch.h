#pragma once

#include "game/Core/Match/LocalMatch.h"
#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick::pictures {

/// A match against the computer in which nothing happens by itself: whoever shows or tests a screen says what does.
/// The player is Mirabel, on side A.
class StagedMatch {
public:
    explicit StagedMatch(wire::MatchPhase phase = wire::MatchPhase::Picking);
    match::Match& match() const { return *matches().match(); }
    match::MatchSubsystem& matches() const { return library().single<match::MatchSubsystem>(); }

    /// Fills slots with the strongest of each army; the slots after them are open, as many as given.
    void pick(int own, int opponents, int open);
    void turn(wire::MatchPhase phase, bool isOwn, int placements = 2);
    void place(int amount, bool isOwn);    ///< as ghosts
    void summon(int amount);               ///< on both sides
    void tellTime(int seconds) { match().events().Gameplay.OnTimeUpdated(seconds, match().turnTime() - seconds); }
    void result(wire::Player winner, int stars, wire::MatchResultReason reason = wire::MatchResultReason::KingSlayed);
    const std::vector<wire::GameplayPawn>& armory(wire::Player player) const {
        return match().GetPlayerInfo(player)->armory;
    }

private:
    wire::MatchStartResponse _start;
};

}
