#pragma once

#include "game/Kit/Heroes/HeroDisplayController.h"
#include "game/UI/MatchResult/MatchResultContent.h"

namespace tindlewick::results {

/// What the match taught the player's heroes: those who fought, and below them the reserve.
class MatchResultExperience : public MatchResultContent {
public:
    void Init(const wire::MatchResultResponse& response) override;
    void HandleMatchResultUpdated(const wire::MatchResultResponse& response) override { _response = response; }

private:
    Task<> Play() override;
    bool leavesByTap() const override { return true; }
    void InitHeroes(const std::vector<wire::GameplayPawn>& team, const std::vector<wire::GameplayPawn>& bench);
    void InitializeGrid(SceneObject& container, const SceneObject& card, const std::vector<wire::GameplayPawn>& pawns);

    Ref<SceneObject> _teamContainer, _secondTeamContainer, _benchContainer;
    Ref<Text> _noSupportLabel;
    Asset<SceneObject> _heroDisplayPrefab, _benchDisplayPrefab;
    Ref<kit::PulseAnimator> _pulseAnimator;
    int _heroDelay = 300;    // milliseconds between two
    FIELDS(_teamContainer, _secondTeamContainer, _benchContainer, _noSupportLabel, _heroDisplayPrefab,
           _benchDisplayPrefab, _pulseAnimator, _heroDelay)
    std::vector<Ref<cards::HeroDisplayController>> _heroDisplayList;
    wire::MatchResultResponse _response;
};

}
