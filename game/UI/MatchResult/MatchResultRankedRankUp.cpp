/*
 * Fills the page for a newly reached rank. Init derives that rank from the one before the match,
 * RankUpController looks up its emblem and the server's numbers, and Play only starts the pulse.
 */
#include "game/UI/MatchResult/MatchResultRankedRankUp.h"

#include "game/Core/Communication/ConfigSubsystem.h"

namespace tindlewick::results {

COMPONENT(RankUpController, Component)
COMPONENT(MatchResultRankedRankUp, MatchResultContent)

using wire::Rank;

void RankUpController::Setup(Rank rank) {
    if (auto look = _ranksConfig->GetAppearance(rank)) {
        _rankImage->setSprite(look->image);
        _rankName->SetRef(look->name);
    }
    auto& ranks = _configSubsystem->server().rankInformation;
    auto *own = ranks.find(rank), *lowest = ranks.find(Rank::PeasantI);
    // A rank the server doesn't list keeps the texts as they were.
    if (!own) return;
    _ancientPowerText->setText(culture().format(std::abs(own->minAncientPower), "N0") + " – "
                               + culture().format(own->maxAncientPower, "N0"));
    // The lowest rank is the measure: 125 against its 50 gives x2.5. If it is missing or not above
    // 0, the divisor is 1.
    const float least = lowest && lowest->tokenPercentage > 0 ? lowest->tokenPercentage : 1;
    _tokenMultiplierText->setText("x" + culture().format(own->tokenPercentage / least, "0.##"));
    int chests = 0;
    for (auto& chest : own->seasonRewards.chests) chests += chest.amount;
    _seasonRewardText->setText("x" + std::to_string(chests));
    _seasonRewardsContainer->setActive(chests > 0);
    _noSeasonRewardsContainer->setActive(chests == 0);
}

// The player's profile may not have been told yet; the page is only seen by who has risen by one.
void MatchResultRankedRankUp::Init(const wire::MatchResultResponse& response) {
    const auto before = match().profiles().player.currentRank;
    // Grandmaster stays as it is, since the step by one is only for ranks below it.
    _rankUpController->Setup(before == Rank::Grandmaster ? before : Rank(int(before) + 1));
    MatchResultContent::Init(response);
}

Task<> MatchResultRankedRankUp::Play() {
    _pulseAnimator->Animate();
    co_return;
}

}
