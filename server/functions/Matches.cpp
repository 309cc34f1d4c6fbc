/*
 * Gives players the results of their matches and hands out what these brought: ZELT, extra loot
 * and the reward for the tutorial. Claimed ZELT moves from unclaimedZelt to owedZelt before payOut
 * starts the transaction, so a failed payment leaves a debt on the account. Loot and the
 * tutorial's reward are marked as claimed before they are given.
 */
#include "protocol/MatchResponses.h"
#include "server/Functions.h"
#include "server/MatchRewards.h"
#include "server/Transactions.h"

namespace tindlewick::server {
namespace {

using wire::ErrorCode;

// A match between two other players is refused with the same words as one that doesn't exist.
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

/// Of what is owed. Where it fails, that waits for another claim.
std::string payOut(Call& call, const BigInteger& tokens) {
    // The amount goes in twice, as text in zelt and as a number in paid.owed. Both callers set
    // owedZelt before they come here.
    return startTransaction(
        call.world, call.userId, wire::NakamaTransactionType::ClaimUser,
        {.notification = wire::NotificationType::ClaimUser, .zelt = tokens.text(), .paid = {.owed = tokens}});
}
wire::ClaimResponse ClaimMatchZelt(Call& call, const wire::MatchIdRequest& request) {
    auto& unclaimed = call.changeMe().unclaimedZelt;
    auto* won = unclaimed.find(request.matchId);
    if (!won) throw Refusal(ErrorCode::Generic, "This match has no ZELT to claim");
    // Copied before the erase, which would leave won pointing at a removed entry.
    auto tokens = *won;
    unclaimed.erase(request.matchId);
    call.changeMe().owedZelt += tokens;
    constexpr auto energy = assets::EnergyType::CashGames;
    // Claiming also costs energy: the price listed under ranked is passed as a negative change.
    // Without a table or without that entry, nothing is taken.
    if (auto* table = call.catalogue().rewards.energies.find(energy))
        if (auto* cost = table->costs.find("ranked")) changeEnergy(call.world, call.userId, energy, -float(*cost));
    return {tokens, payOut(call, tokens)};
}
/// Of what was left lying after its match, a part can still be had, as often as one likes.
wire::ClaimResponse Claim(Call& call, const Nothing&) {
    // Has to be worked out before unclaimedZelt is cleared below, since it is reckoned from the
    // account.
    auto tokens = claimableZelt(call.world, call.me());
    if (tokens <= BigInteger()) throw Refusal(ErrorCode::Generic, "There is no ZELT to claim");
    call.changeMe().unclaimedZelt.clear();
    // Replaces the debt, where ClaimMatchZelt adds to it.
    call.changeMe().owedZelt = tokens;
    return {tokens, payOut(call, tokens)};
}
wire::GetWinTokenEstimationResponse GetWinTokenEstimation(Call& call, const Nothing&) {
    return {zeltOfVictory(call.world, call.me())};
}

wire::AdClaimExtraLootdropResponse AdClaimExtraLootdrop(Call& call, const wire::MatchIdRequest& request) {
    // GetMatchResult refuses a stranger's match and one without a result, so the text parsed here
    // isn't empty.
    auto result = fromJson<wire::MatchResultResponse>(GetMatchResult(call, request));
    // Whoever isn't side a must be side b, since matchOf lets only these two through.
    auto own = matchOf(call, request.matchId).setup.a.userId == call.userId ? wire::Player::A : wire::Player::B;
    auto side = std::ranges::find(result.playerResults, own, &wire::PlayerMatchResult::player);
    if (side == result.playerResults.end() || !side->lootDrop)
        throw Refusal(ErrorCode::Generic, "This match brought no loot");
    // The name holds the match id, so the extra loot can be had once for each match. It is claimed
    // before giveLoot, so a repeat ends here.
    claimOnce(call.world, call.userId, "ad-loot-" + request.matchId);
    return {giveLoot(call.world, call.userId, wire::RewardSourceType::WatchedAdLootdrop, request.matchId)};
}

wire::TutorialMatchResultResponse ClaimTutorialCompletion(Call& call,
                                                          const wire::ClaimTutorialCompletionRequest& request) {
    if (call.me().profile.claimedTutorialCompletion)
        throw Refusal(ErrorCode::Generic, "This reward was claimed already");
    // Set before the test for skipping: whoever skips the tutorial gives up its reward for good.
    call.changeMe().profile.claimedTutorialCompletion = true;
    if (request.skipped) return {};
    count(call.world, call.userId, achievements::AchievementGroup::CompleteTutorial);
    auto xp = addSeasonXp(call.world, call.userId, 50);
    std::vector<wire::RewardDefinition> rewards;
    for (auto& authored : call.catalogue().rewards.tutorial) rewards.push_back(authored.definition());
    return {grant(call.world, call.userId, rewards, wire::RewardSourceType::TutorialCompletion), {}, 0, xp};
}

}

void Functions::addMatches() {
    add(Code::GetMatchResult, GetMatchResult);
    add(Code::GetRunningMatch, GetRunningMatch);
    add(Code::ClaimMatchZelt, ClaimMatchZelt);
    add(Code::Claim, Claim);
    add(Code::AdClaimExtraLootdrop, AdClaimExtraLootdrop);
    add(Code::GetWinTokenEstimation, GetWinTokenEstimation);
    add(Code::ClaimTutorialCompletion, ClaimTutorialCompletion);
}

}
