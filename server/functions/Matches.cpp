#include "game/Core/Communication/Types/MatchResponses.h"
#include "server/Functions.h"
#include "server/Transactions.h"

namespace tindlewick::server {
namespace {

using wire::ErrorCode;

const MatchRecord& matchOf(Call& call, const std::string& id) {
    auto* match = call.world.matches.find(id);
    if (!match || (match->setup.a.userId != call.userId && match->setup.b.userId != call.userId))
        throw Refusal(ErrorCode::Generic, "There is no such match");
    return *match;
}

// An error means that it still runs: the client then goes back to it.
std::string GetMatchResult(Call& call, const wire::MatchIdRequest& request) {
    auto& match = matchOf(call, request.matchId);
    if (match.result.empty()) throw Refusal(ErrorCode::Generic, "The match is still running");
    return match.result;
}
std::string GetRunningMatch(Call& call, const Nothing&) { return call.me().runningMatch; }

wire::ClaimResponse ClaimMatchZelt(Call& call, const wire::MatchIdRequest& request) {
    auto result = fromJson<wire::MatchResultResponse>(GetMatchResult(call, request));
    auto own = matchOf(call, request.matchId).setup.a.userId == call.userId ? wire::Player::A : wire::Player::B;
    auto side = std::ranges::find(result.playerResults, own, &wire::PlayerMatchResult::player);
    BigInteger tokens;
    if (side != result.playerResults.end()) BigInteger::parse(side->tokenIncrease, tokens);
    if (tokens <= BigInteger()) throw Refusal(ErrorCode::Generic, "This match brought no ZELT");
    claimOnce(call.world, call.userId, "zelt-" + request.matchId);
    count(call.world, call.userId, achievements::AchievementGroup::ClaimZelt);
    return {tokens, startTransaction(call.world, call.userId, wire::NakamaTransactionType::ClaimUser,
                                     {.notification = wire::NotificationType::ClaimUser, .zelt = tokens.text()})};
}
wire::GetWinTokenEstimationResponse GetWinTokenEstimation(Call& call, const Nothing&) {
    auto* rank = call.catalogue().server.rankInformation.find(call.me().profile.currentRank);
    return {BigInteger(std::int64_t(200 * (rank ? rank->tokenPercentage : 1))) * BigInteger(10'000'000'000'000'000)};
}

wire::TutorialMatchResultResponse ClaimTutorialCompletion(Call& call,
                                                          const wire::ClaimTutorialCompletionRequest& request) {
    if (call.me().profile.claimedTutorialCompletion)
        throw Refusal(ErrorCode::Generic, "This reward was claimed already");
    call.changeMe().profile.claimedTutorialCompletion = true;
    if (request.skipped) return {};
    count(call.world, call.userId, achievements::AchievementGroup::CompleteTutorial);
    addSeasonXp(call.world, call.userId, 50);
    wire::RewardDefinition item{wire::RewardType::Virtual, 1, R"({"rarity":1})"};
    return {grant(call.world, call.userId, {item}, wire::RewardSourceType::TutorialCompletion), {}, 0, 50};
}

}

void Functions::addMatches() {
    add(Code::GetMatchResult, GetMatchResult);
    add(Code::GetRunningMatch, GetRunningMatch);
    add(Code::ClaimMatchZelt, ClaimMatchZelt);
    add(Code::GetWinTokenEstimation, GetWinTokenEstimation);
    add(Code::ClaimTutorialCompletion, ClaimTutorialCompletion);
}

}
