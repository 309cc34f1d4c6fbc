#pragma once

#include "game/Core/Communication/Backend/Local/Match/MatchState.h"
#include "game/Core/Match/Match.h"

namespace tindlewick::match {

/// Two players at one device: the local side is always the one on turn, and the rules engine answers.
class LocalMatch : public Match {
public:
    LocalMatch(Profiles profiles, MatchFactory& tools)
        : Match(MatchType::Local, "Local Match", std::move(profiles), tools) {}
    void Start() override;
    Task<> End(wire::MatchResultResponse result, bool force) override;
    void Dispose() override;
};

/// What a match on this device begins with.
MatchContext contextOf(const rules::MatchState& state, int turnTime);
/// A pawn of the mirror as it is now.
wire::GameplayPawn recordOf(const ServerPawn& pawn);
/// All that the mirror knows, for who judges it by the rules.
rules::MatchState ruledStateOf(Match& match);

}
