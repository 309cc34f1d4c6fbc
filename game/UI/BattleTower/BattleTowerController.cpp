/*
 * Fills the tower's screen and leads from it to the army, the rewards and the registration. The
 * controller loads the profile, shows the current tab and the player's dashboard, and then asks
 * whoever isn't registered to enter. Later refreshes of the store run the same Init again, so it
 * has to bear being repeated. The dashboard also redraws itself after a claim and counts the
 * rewards anew every second. Busy members keep a second press from starting what is still under
 * way.
 */
#include "game/UI/BattleTower/BattleTowerController.h"

#include "engine/base/Enums.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::battletower {

COMPONENT(kit::TabController<BattleTowerTab>, Component)
COMPONENT(BattleTowerTabController, kit::TabController<BattleTowerTab>)
COMPONENT(BattleTowerPlayerDashboard, Component)
COMPONENT(BattleTowerController, Component)

using player::PopupResult, player::PopupType, wire::ArmoryType;

// ---- the player's own place --------------------------------------------------------------------------------------
Task<> BattleTowerPlayerDashboard::Start() {
    _battleTowerSubsystem->OnCrystalRewardClaimed.add(this, &BattleTowerPlayerDashboard::InitAsync);
    co_await scope.join();
    // What has been produced depends on the server's time, so it is worked out again each second,
    // without waiting for an event.
    for (;; co_await Delay(1000)) UpdateClaimableRewards();
}

Task<> BattleTowerPlayerDashboard::Init() {
    co_await scope.join();
    // The screen's Init and a claimed reward can both start this, so runs may overlap at the
    // awaits; all of them pass through _showing before they touch the texts.
    co_await _showing.newest();
    std::exception_ptr failure;
    try {
        co_await _armorySubsystem->LoadData(ArmoryType::BattleTowerAttack);
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) player::playerMessages().ShowErrorMessage(failure);    // and what was known is shown
    auto& own = _battleTowerSubsystem->Profile();
    if (!own) co_return;
    const auto battles = _battleTowerSubsystem->GetRecentBattles();
    // Only the first battle in the list counts: a lost defence further down no longer changes the
    // text.
    const bool isThrownBack = !battles.empty() && battles[0].type == wire::BattleTowerType::Defense
                              && battles[0].result == wire::MatchResultType::Lose;
    SetActiveSafe(&_lostText->object(), isThrownBack);
    if (isThrownBack) _lostText->SetSubstitution("{name}", battles[0].opponentName);
    // A share of 0.426 is shown as 43, and one of 0.004 rounds to 0, which hides the text below.
    const auto betterThan = std::lround(own->betterThanPercentage * 100);
    SetActiveSafe(&_betterThanText->object(), !isThrownBack && own->rank > BattleTowerRank::Unranked && betterThan > 0);
    _betterThanText->SetSubstitution("[AMOUNT]", std::to_string(betterThan));
    _lostText->Translate();
    const int power = own->registered ? _armorySubsystem->GetCurrentArmoryAp(ArmoryType::BattleTowerAttack, false) : 0;
    _battleTowerStats->Init(power, own->earnRatePerDay, own->rank, own->subRank, true);
    ShowBelow(own->rank, own->subRank);
    _portrait->Init(_profileSubsystem->profile().commanderType, true);
    SetActiveSafe(_armoryNotificationBadge, !_armorySubsystem->GetMessages(ArmoryType::BattleTowerAttack).empty());
    UpdateClaimableRewards();
}

// Floors are counted downwards, so the highest subRank is the lowest floor, while ranks grow
// upwards. Below the last floor of a rank between Wood and Ranked comes the rank one lower; on any
// other floor the same rank goes on. The last floor of Wood, like no rank at all, stands on the
// ground.
void BattleTowerPlayerDashboard::ShowBelow(BattleTowerRank rank, int subRank) {
    const bool isLowest = subRank >= floorsOfTower;
    const bool isOnGround = rank <= BattleTowerRank::Unranked || (rank == BattleTowerRank::Wood && isLowest);
    SetActiveSafe(_ground, isOnGround);
    SetActiveSafe(&_storeyBelow->object(), !isOnGround);
    const bool isNextTower = isLowest && rank < BattleTowerRank::Ranked;
    if (!isOnGround) _storeyBelow->Init(0, -1, isNextTower ? BattleTowerRank(int(rank) - 1) : rank, -1, false);
}

void BattleTowerPlayerDashboard::UpdateClaimableRewards() {
    auto& own = _battleTowerSubsystem->Profile();
    if (!own) return;
    const auto now = _communicationSubsystem->GetServerTimeCached();
    const int produced = own->registered ? _battleTowerSubsystem->GetProducedBattleTowerRewards(now) : 0;
    _playerRewardText->setText(fmt::format("{}<color=muted>/{}</color>", produced, own->earnLimit));
    // At least 1, so that a limit of 0 doesn't leave the slider without a range.
    _slider->SetMaxValue(float(std::max(own->earnLimit, 1)));
    _slider->SetOnlyValue(float(produced), true);
    // The first condition matters when the limit is 0: nothing produced would otherwise count as
    // full.
    SetActiveSafe(_notificationBadge, produced >= 1 && produced >= own->earnLimit);
    if (!_claiming) SetActiveSafe(&_rewardButton->object(), produced > 0);
}

Task<> BattleTowerPlayerDashboard::ClaimCrystalRewards() {
    {
        // The inner block gives back _claiming and the button before the last update. Inside it
        // UpdateClaimableRewards, which the timer goes on calling, leaves the button's visibility
        // alone.
        auto claiming = _claiming.take();
        if (!claiming) co_return;
        co_await scope.join();
        auto busy = _rewardButton->Hold();
        co_await _battleTowerSubsystem->ClaimCrystalRewards();    // tells when it is done, and else why not
    }
    UpdateClaimableRewards();
}

// ---- the screen --------------------------------------------------------------------------------------------------
Task<> BattleTowerController::Start() {
    // Both handlers are added before the first load, so that a refresh raised during it isn't
    // missed.
    _battleTowerTabController->OnKeyChange.add(this, &BattleTowerController::HandleBattleTowerTabChanged);
    _battleTowerSubsystem->OnRefreshed.add(this, [this] { Init().forget(); });
    SetActiveSafe(_functionContainer, false);
    co_await scope.join();
    co_await _battleTowerSubsystem->LoadData(false);
    co_await Init();
}

// Back from the army, the shop or wherever a button has led.
void BattleTowerController::Enabled() {
    // The first enabling is left to Start, which loads for itself. Nothing is redrawn here: that
    // is up to OnRefreshed.
    if (isStarted()) _battleTowerSubsystem->LoadData(true).forget();
}

// A place can change at any time: whoever reads a list then goes on reading it.
Task<> BattleTowerController::Init() {
    co_await scope.join();
    co_await _opening.newest();
    if (!_battleTowerSubsystem->Profile()) {    // the store has told why
        Close();
        co_return;
    }
    SetActiveSafe(_functionContainer, true);
    _softLaunch->Init();
    // Called directly because the tab hasn't changed: its content still has to follow the profile
    // and the launch state.
    HandleBattleTowerTabChanged(_battleTowerTabController->GetCurrentKey());
    co_await _battleTowerPlayerDashboard->Init();
    // Not awaited, so that Init ends without waiting for the player's answer.
    AskToRegister().forget();
}

Task<> BattleTowerController::AskToRegister() {
    // Needs a loaded profile. While EditArmy runs, the player is already on the way to
    // registering, and a refresh in the meantime mustn't ask again.
    if (_battleTowerSubsystem->Profile()->registered || !_battleTowerSubsystem->IsLaunched() || _editing) co_return;
    auto asking = _asking.take();
    if (!asking) co_return;
    co_await scope.join();
    if (co_await ui::UIInstancer::Instance()->ShowPopup(PopupType::BatleTowerRegister) == PopupResult::Yes)
        EditArmy().forget();
    else Close();
}

void BattleTowerController::HandleBattleTowerTabChanged(BattleTowerTab tab) {
    using enum BattleTowerTab;
    // Before the launch all four containers are hidden and none is filled, whichever tab is
    // chosen.
    const bool isOpen = _battleTowerSubsystem->IsLaunched();
    SetActiveSafe(&_challengesContainer->object(), isOpen && tab == Challenges);
    SetActiveSafe(&_leaderboardContainer->object(), isOpen && tab == Leaderboard);
    SetActiveSafe(&_rewardsContainer->object(), isOpen && tab == Rewards);
    SetActiveSafe(&_battleTowerHistoryController->object(), isOpen && tab == History);
    if (!isOpen) return;
    switch (tab) {
    case Challenges: return _challengesContainer->Init();
    case Leaderboard: return _leaderboardContainer->Init().forget();
    case Rewards: return _rewardsContainer->Init();
    case History: return _battleTowerHistoryController->Init().forget();
    }
    // Every named tab has returned by now, so only a value outside the enum gets here.
    throw std::out_of_range("tab");
}

// Only who has entered has an army there.
Task<> BattleTowerController::EditArmy() {
    auto editing = _editing.take();
    if (!editing) co_return;
    co_await scope.join();
    auto isRegistered = [this] {
        auto& own = _battleTowerSubsystem->Profile();
        return own && own->registered;
    };
    if (!isRegistered()) co_await _battleTowerSubsystem->RegisterBattleTower();
    // Whether the registration worked is read from the profile, not from the call. If it didn't,
    // the screen closes once the tower is launched, and before that it stays open.
    if (isRegistered())
        co_await ui::UIInstancer::Instance()->SpawnMainMenuFunction(
            ui::MainMenuFunction::Armory, {{"mode", std::string(nameOf(ArmoryType::BattleTowerAttack))}});
    else if (_battleTowerSubsystem->IsLaunched()) Close();
}

void BattleTowerController::OpenInfoPopup() {
    // The lambda captures nothing and takes the pointer as a parameter: the closure is gone after
    // this statement, while a parameter lives on in the coroutine's frame across the await.
    [](Busy* informing) -> Task<> {
        auto mine = informing->take();
        if (mine) co_await ui::UIInstancer::Instance()->ShowPopup(PopupType::BattleTowerInfo);
    }(&_informing)
                               .forget();
}

void BattleTowerController::Close() {
    // Listeners hear OnFadeOut before the menu function is closed and OnFadedOut right after it,
    // within the same call.
    OnFadeOut();
    find<mainmenu::MainMenuFunctionController>()->Close();
    OnFadedOut();
}

}
