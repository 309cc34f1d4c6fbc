/*
 * Shows the player's rank, the estimated token reward and the part of the leaderboard around him.
 * Init fills in the rank from local data, then waits for the estimate and after it for the rows,
 * and a failure of the first does not stop the second. ShowRows builds the rows from one
 * leaderboard answer and shows them, then fetches the other players' ranks one by one. The loading
 * sign and the list take turns through ToggleLoading.
 */
#include "game/UI/Profile/Ranking.h"

#include "engine/base/Numbers.h"
#include "game/Core/Player/Constants.h"
#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::ranking {

COMPONENT(RankingItemController, Component)
COMPONENT(RankingController, Component)

using net::LeaderboardRecord;

void RankingItemController::Setup(const LeaderboardRecord& record, bool isOwn) {
    _rankPositionText->setText(fmt::format("{}.", record.rank));
    _userNameText->setText(record.username);
    _scoreText->setText(culture().format(record.score, "N0"));
    if (isOwn) _backgroundImage->setSprite(_backgroundSpriteHighlighted);
}
void RankingItemController::SetRank(wire::Rank rank) {
    // The reduced image is preferred, with the full one as fallback.
    if (auto appearance = _ranksConfig->GetAppearance(rank))
        _rankImage->setSprite(appearance->imageReduced ? appearance->imageReduced : appearance->image);
}

std::vector<LeaderboardRecord> RankingController::BuildPlayerRankItems(std::vector<LeaderboardRecord> records,
                                                                       const std::string& userId) {
    auto own = std::ranges::find(records, userId, &LeaderboardRecord::ownerId);
    // A player missing from the records gets no rows at all, and Init then shows _nobody.
    if (own == records.end()) return {};
    constexpr std::int64_t width = 2 * Constants::RANKING_ITEM_BORDERS_AROUND_PLAYER;
    const auto last = std::ranges::max(records, {}, &LeaderboardRecord::rank).rank;
    // Centres the window on the player but shifts it at either end to stay full. With a width of 4
    // and a last rank of 10, rank 9 gives min(7, 6) = 6 and keeps 6 to 10; rank 1 gives min(-1,
    // 6), raised to 1, and keeps 1 to 5. The last rank is the highest among the records received.
    const auto lower = std::max<std::int64_t>(1, std::min(own->rank - width / 2, last - width));
    // This invalidates own, which points into records, so the bounds are worked out before it.
    std::erase_if(records, [&](auto& record) { return record.rank < lower || record.rank > lower + width; });
    std::ranges::sort(records, {}, &LeaderboardRecord::rank);
    return records;
}

Task<> RankingController::Start() {
    find<popups::Popup>()->Show();
    return Init();
}

void RankingController::ToggleLoading(bool isLoading) {
    SetActiveSafe(_loadingContainer, isLoading);
    SetActiveSafe(_rankingItemsContainer, !isLoading);
}

Task<> RankingController::Init() {
    co_await scope.join();
    ToggleLoading(true);
    const auto rank = _profileSubsystem->profile().currentRank;
    if (auto* information = _configSubsystem->server().rankInformation.find(rank))
        _maxAncientPower->setText(culture().format(information->maxAncientPower, "N0"));
    _rankController->Init(rank);
    if (auto appearance = _ranksConfig->GetAppearance(rank)) _rankName->SetRef(appearance->name);
    std::exception_ptr failure;
    try {
        co_await ShowEstimation();
    } catch (const std::exception&) { failure = std::current_exception(); }
    // The exchange empties failure, so the check after ShowRows sees only what went wrong there.
    if (failure) player::playerMessages().ShowErrorMessage(std::exchange(failure, {}));
    try {
        co_await ShowRows();
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) co_return player::playerMessages().ShowErrorMessage(failure);    // the list stays on its way
    ToggleLoading(false);
    SetActiveSafe(_nobody, _rankingItemsContainer->children().empty());
}

Task<> RankingController::ShowEstimation() {
    auto answer = co_await _communicationSubsystem->nakama().rpc().EstimateWinTokens();
    auto& server = _configSubsystem->server();
    _tokenRewards->setText(ToFixed(answer.tokens, server.tokenDecimalPlaces, server.tokenDecimalPlacesDisplay));
}

Task<> RankingController::ShowRows() {
    auto ranking = co_await _communicationSubsystem->nakama().social().GetLeaderboard(wire::Leaderboard::Ranking);
    const auto own = _profileSubsystem->profile();
    std::vector<std::pair<Ref<RankingItemController>, std::string>> others;
    for (auto& record : BuildPlayerRankItems(std::move(ranking.user20), own.userId)) {
        const bool isOwn = record.ownerId == own.userId;    // his name there may be one that he had before
        auto* row = Instantiate<RankingItemController>(*_rankingItemPrefab, _rankingItemsContainer.get());
        row->Setup(record, isOwn);
        if (isOwn) row->SetRank(own.currentRank);
        else others.emplace_back(row, record.ownerId);
    }
    // The list appears before the other ranks are known, so slow profile requests don't hold it
    // back.
    ToggleLoading(false);
    for (auto& [row, userId] : others) {    // who has gone meanwhile only lacks his sign
        try {
            auto profile = co_await _profileSubsystem->GetProfile(userId);
            // The row may have been destroyed during the wait. A refused request is logged and the
            // loop goes on, while another kind of exception ends it and reaches Init.
            if (row) row->SetRank(profile.currentRank);
        } catch (const wire::RpcException&) { logFailure(std::current_exception()); }
    }
}

}
