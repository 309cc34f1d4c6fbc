#pragma once

#include "game/Core/Communication/Backend/Local/Match/MatchState.h"
#include "game/Core/Match/Match.h"

namespace tindlewick::match {

/// Both sides play on this device, by the rules engine.
class LocalMatch : public Match {
public:
    LocalMatch(Profiles profiles, MatchFactory& tools) : LocalMatch(MatchType::Local, std::move(profiles), tools) {}
    void Start() override;
    Task<> End(wire::MatchResultResponse result, bool force) override;
    void Dispose() override;

protected:
    LocalMatch(MatchType type, Profiles profiles, MatchFactory& tools)
        : Match(type, "Local Match", std::move(profiles), tools) {}
};

/// The same against the computer.
class AIMatch : public LocalMatch {
public:
    AIMatch(Profiles profiles, MatchFactory& tools) : LocalMatch(MatchType::AI, std::move(profiles), tools) {}
};

/// A pawn of the mirror as it is now.
wire::GameplayPawn recordOf(const ServerPawn& pawn);
/// All that the mirror knows, for who judges it by the rules.
rules::MatchState ruledStateOf(Match& match);

}
