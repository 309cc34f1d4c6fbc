/*
 * Keeps the balances at the edge of the menu up to date and lets reward coins fly into the token
 * balance. Profile, stocks and language all lead to one Refresh that writes everything anew. While
 * coins are expected, Refresh leaves the token text to ClaimRewardReceiver, which raises it coin
 * by coin. A countdown that ends loads the data again, and the buttons lead to shop, energy popup,
 * settings and notifications.
 */
#include "game/Kit/Assets/Statusbar.h"

#include "engine/base/Enums.h"
#include "engine/base/Numbers.h"
#include "engine/motion/TransformTweens.h"
#include "engine/widgets/RectTweens.h"
#include "engine/widgets/Theme.h"
#include "game/Kit/Assets/EnergyInfo.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::mainmenu {

COMPONENT(ClaimRewardReceiver, Component)
COMPONENT(StatusbarController, Component)

// ---- the coins that land
void ClaimRewardReceiver::Expect() {
    // Has to be called before the profile takes in the reward, because counting starts from the
    // balance of this moment. From here until the last coin has landed, Refresh doesn't write the
    // token balance.
    _isExpecting = true;
    _tokenAmount = _profileSubsystem->profile().tokenBalance;
}

Task<> ClaimRewardReceiver::HandleRewardsSpawned(std::vector<ClaimReward> rewards) {
    co_await scope.join();
    std::vector<IPromise> flying;
    for (auto& reward : rewards) {
        // Each coin starts without waiting for the one before to land: with a delay of d, three
        // coins set off at about 0, d and 2d. Only after all have landed is the balance free for
        // Refresh again.
        flying.push_back(Land(reward));
        co_await Delay(_rewardMoveDelay);
    }
    if (!flying.empty()) co_await All(flying);
    _isExpecting = false;
}

Task<> ClaimRewardReceiver::Land(ClaimReward reward) {
    co_await scope.join();
    if (!reward.coin) co_return;
    // The middle of the target is taken on the screen and converted into the space of the coin's
    // parent, since the two may sit under different parents.
    const auto target = reward.coin->above()->fromScreen(_rewardTarget->onScreen().middle());
    tweenLocalScale(reward.coin->transform(), vec3(0), _moveDuration).ease(_moveEase).delay(_moveFadeDelay);
    // Only the flight is awaited, not the shrinking. The amount is therefore added when the coin
    // arrives.
    co_await moveTo(*reward.coin, target, _moveDuration).ease(_moveEase);
    _tokenAmount += reward.amount;
    _tokenText->SetText(_tokenAmount);
    if (_rewardClickable) _rewardClickable->AnimateClick();
    if (_rewardAudioPlayer) _rewardAudioPlayer->Play();
    // Asked again, because the coin may have gone during the flight.
    if (reward.coin) Destroy(&reward.coin->object());
}

// ---- the balances
void StatusbarController::Created() {
    _eventHub->OnProfileRefreshed.add(this, &StatusbarController::Refresh);
    _assetsSubsystem->OnAssetsUpdated.add(this, &StatusbarController::Refresh);
    localization::LocalizationSettings::Instance().OnLocaleChanged.add(
        this, [this](Ref<localization::Locale>) { Refresh(); });    // numbers are written otherwise there
    for (auto& countdown : {_staminaCountdown, _cashGameCountdown, _towerTicketCountdown})
        if (countdown) countdown->OnCountdownEnd.add(this, &StatusbarController::HandleCountdownEnd);
    SetActiveSafe(_notifications, bool(_notificationsTemplate));
    HideWayTo({});
    // Only balances that are switched on now are remembered, so one that is off from the start
    // isn't switched on by Refresh. The list must be filled before the first Refresh, which hides
    // those that need more matches.
    for (auto& [name, matches] : _useFrom)
        if (auto* balance = object().child(name); balance && balance->isActiveSelf())
            _early.push_back({balance, matches});
    Refresh();
}

void StatusbarController::Refresh() {
    auto& profile = _profileSubsystem->profile();
    auto* coins = find<ClaimRewardReceiver>();
    if (!coins || !coins->isExpecting()) _tokenBalance->SetText(profile.tokenBalance);
    // Stays hidden until the player has a ranking star or a token.
    if (_waitsForCoins)
        SetActiveSafe(&_tokenBalance->object(), profile.rankingStars > 0 || profile.tokenBalance > BigInteger());
    _premiumBalance->SetText(profile.premiumBalance);
    _runestoneBalance->SetText(profile.runestoneBalance);
    for (auto& [balance, matches] : _early) SetActiveSafe(balance, profile.matchesPlayed >= matches);

    // Production shows the locked tokens, other environments the points. Whether the place is
    // shown is read from the finished text: "0.00" has no digit from 1 to 9 and hides it, "0.05"
    // keeps it.
    if (_projectConfig->environment() == config::Environment::Production)
        _lockedTokenBalance->SetText(profile.totalLockedTokenBalance());
    else _lockedTokenBalance->TextComponent().setText(ToFixed(profile.pointBalance, 0, 0));
    // What is too little to be written isn't worth a place.
    SetActiveSafe(_pointsOrLockedTokenBalance,
                  _lockedTokenBalance->TextComponent().text().find_first_of("123456789") != std::string::npos);

    using enum assets::EnergyType;
    ShowEnergy(CashGames, _cashGameBalance.get(), _cashGameCountdown.get());
    ShowEnergy(Stamina, _energyBalance.get(), _staminaCountdown.get());
    ShowEnergy(BattleTowerAttempt, _towerTicketBalance.get(), _towerTicketCountdown.get());
}

// Balance and countdown may each be null and are handled apart, so a bar can show one without the
// other.
void StatusbarController::ShowEnergy(assets::EnergyType type, Text* balance, standing::Countdown* countdown) {
    if (balance) {
        balance->setText(_assetsSubsystem->GetEnergyBalance(type));
        auto* energy = _assetsSubsystem->GetAssetByEnergyType(type);
        // Only more than the maximum counts: with a maximum of 5, 5 looks ordinary and 6 is lit.
        const bool isOverfull =
            energy && _assetsSubsystem->GetEnergyBalanceNumeric(type) > energy->data.energyMetadata->max;
        balance->setColor(isOverfull ? std::optional(Theme::current().color("lit"))
                                     : std::nullopt);    // given, not a mistake
    }
    if (!countdown) return;
    auto next = _assetsSubsystem->NextEnergy(type);
    // Without a next energy to wait for, the countdown is hidden and not started.
    SetActiveSafe(&countdown->object(), next.has_value());
    if (next) countdown->Init(*next);
}

// A countdown ends up to a second early, and the server's clock may be behind: one look a second, until it is there.
Task<> StatusbarController::HandleCountdownEnd() {
    co_await scope.join();
    // Several countdowns may end together; the first takes the turn and the others leave, so one
    // reload serves them all.
    auto reloading = _reloading.take();
    if (!reloading) co_return;
    co_await Delay(1000);
    co_await _assetsSubsystem->LoadData(false);
    co_await _profileSubsystem->RefreshProfile();
    // Given back before Refresh, which starts the countdowns anew. If one ended at once while the
    // turn was still held, its call would be dropped and the looking would stop.
    reloading.reset();
    Refresh();
}
void StatusbarController::HideWayTo(std::string_view tab) {
    // The button to the given tab is hidden, as are all of them when the menu has no shop.
    for (auto& [page, button] : _shopButtons)
        SetActiveSafe(button, page != tab && ui::UIInstancer::HasMainMenuFunction(MainMenuFunction::Shop));
}
Task<> StatusbarController::OpenShopAt(std::string tab) {
    auto& instancer = *ui::UIInstancer::Instance();
    // If the shop is open but no screen is found above this bar, the shop is spawned as from
    // elsewhere.
    if (instancer.GetCurrentMainMenuFunction() == MainMenuFunction::Shop)    // there it turns the page
        if (auto* screen = findAbove<MainMenuFunctionController>()) {
            screen->SetMetaData({{"tab", tab}});
            return {};
        }
    return instancer.SpawnMainMenuFunction(
        MainMenuFunction::Shop,
        {{"tab", tab}, {"originalFunction", std::string(nameOf(instancer.GetCurrentMainMenuFunction()))}});
}
Task<> StatusbarController::OpenEnergy(assets::EnergyType type) {
    // Held until the popup's task is done, so a second press meanwhile opens nothing.
    auto opening = _opening.take();
    if (opening) co_await assets::EnergyInfoController::Open(type);
}
void StatusbarController::OpenSettings() {
    Instantiate(*_settingsTemplate, &ui::UIInstancer::Instance()->TopLevelCanvas()->object());
}
void StatusbarController::OpenNotifications() {
    // The template may be missing; Created then switches _notifications off.
    Instantiate(*_notificationsTemplate, &ui::UIInstancer::Instance()->TopLevelCanvas()->object());
}

}
