/*
 * Offers a shortcut out of a ranked online result, and after a defeat a way into the revenge. Init
 * stores the response and decides what is visible; OfferRevenge then asks the profile and shows
 * either the revenge or the way home. Both ways end in Go, which tries to claim the coins and then
 * leaves through the MatchSummaryController above it.
 */
#include "game/UI/MatchResult/WayHome.h"

#include "game/Core/Match/LastRival.h"
#include "game/UI/MatchResult/MatchSummaryController.h"

namespace tindlewick::results {

COMPONENT(WayHome, hud::MatchWidget)

void WayHome::Init(const wire::MatchResultResponse& response) {
    _response = response;
    const bool isRanked = match().type() == match::MatchType::Online && match().mode() == wire::GameMode::Ranked;
    SetActiveSafe(&object(), isRanked);
    SetActiveSafe(_revenge, false);
    if (isRanked) _next->setAtX(_aside);
    if (isRanked && response.winningPlayer == match().opponent()) OfferRevenge().forget();
}

Task<> WayHome::OfferRevenge() {
    co_await scope.join();
    try {
        co_await _profileSubsystem->RefreshProfileFast();
    } catch (const Cancelled&) { throw; } catch (const std::exception&) {
        // Without a fresh profile the revenge stays hidden, as Init left it.
        co_return;
    }
    auto& profile = _profileSubsystem->profile();
    const bool isThere = profile.revenge && !profile.surrenderCooldown;
    SetActiveSafe(_revenge, isThere);
    SetActiveSafe(_home, !isThere);
}

// Coins that can't be had now wait in the hub, as they do for who leaves them lying.
Task<> WayHome::Go() {
    co_await scope.join();
    // A second press while the claim is under way ends here, so the coins are not asked for twice.
    auto going = _going.take();
    if (!going) co_return;
    constexpr auto ticket = assets::EnergyType::CashGames;
    BigInteger coins;
    if (auto* own = resultOf(match().player(), _response)) BigInteger::parse(own->tokenIncrease, coins);
    if (coins > BigInteger()
        && _assetsSubsystem->GetEnergyBalanceNumeric(ticket) >= _assetsSubsystem->GetEnergyCost(ticket, "ranked"))
        try {
            // A failed claim is swallowed so that the player still gets home; a cancelled one is
            // passed on and ends the task.
            co_await _communicationSubsystem->nakama().rpc().ClaimMatchZelt(_response.matchId);
        } catch (const Cancelled&) { throw; } catch (const std::exception&) {
        }
    findAbove<MatchSummaryController>()->GoHome();
}

Task<> WayHome::GoForRevenge() {
    Application::current().get<match::SoughtRevenge>().isSought = true;
    return Go();
}

}
