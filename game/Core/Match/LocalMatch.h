#pragma once

#include "game/Core/Match/Match.h"
#include "rules/MatchState.h"
#include "rules/computer/AI.h"

namespace tindlewick::match {

/// Two players at one device: the local side is always the one on turn, and the rules engine answers.
class LocalMatch : public Match {
public:
    LocalMatch(Profiles profiles, MatchFactory& tools, MatchType type = MatchType::Local)
        : Match(type, "Local Match", std::move(profiles), tools) {}
    void Start() override;
    Task<> End(wire::MatchResultResponse result, bool force) override;
    void Dispose() override;
};

/// The other side is the computer's. It picks by itself; the flow of the match lets it place and play, one thing after
/// the other, when the last has been seen.
class AIMatch : public LocalMatch {
public:
    AIMatch(Profiles profiles, MatchFactory& tools) : LocalMatch(std::move(profiles), tools, MatchType::AI) {}
    void ChangeTurn(MatchPhase phase, Player player, int turnTime, int stamina, int placements) override;

private:
    Task<> PickForComputer();
};

/// What the computer does next for the side on turn, with what follows from it: of a match on this device. It ends the
/// turn when nothing is left to do.
std::vector<gameplay::ai::Choice> ComputeNext(Match& match);
Task<> Do(Match& match, gameplay::ai::Choice choice);

/// What developers can know of the computer that plays on this device.
class ComputerTurns : public SingleAsset {
public:
    Event<std::chrono::duration<double>> OnComputed;    ///< how long it thought
    Event<const gameplay::ai::Heatmap&> OnHeatmapGenerated;
};

/// A pawn of the mirror as it is now.
wire::GameplayPawn recordOf(const ServerPawn& pawn);
/// All that the mirror knows, for who judges it by the rules.
rules::MatchState ruledStateOf(Match& match);

}
