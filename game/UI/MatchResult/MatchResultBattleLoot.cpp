/*
 * Runs the result page of a match: it counts up the rewards, fills the quality bar, lets the
 * player claim tokens and leads on to the loot. Init prepares costs and bar and hands the response
 * to HandleMatchResultUpdated, which can run again when the rewards arrive. Play animates the
 * page, or goes straight to the loot if the token panel is hidden. A successful claim ends in
 * SkipGoldRewards, which shows the loot or, without any, ends the content.
 */
#include "game/UI/MatchResult/MatchResultBattleLoot.h"

#include "engine/base/Numbers.h"
#include "game/Core/Player/PlayerMessages.h"
#include "game/Kit/Assets/EnergyInfo.h"
#include "game/Kit/Platforms.h"
#include "game/Kit/Popups/Popup.h"
#include "game/Kit/Standing/Countdown.h"
#include "game/UI/MatchResult/RewardDetails.h"

namespace tindlewick::results {

COMPONENT(MatchResultRewardsController, Component)
COMPONENT(MatchResultBattleLoot, MatchResultContent)

using wire::BoosterType;
static constexpr auto energy = assets::EnergyType::CashGames;

// Gives the modifiers that touch the reward, the largest first, from a copy that leaves the score
// as it is. SurrenderOpponent stays only where it lowers the reward: 0.5 is kept, 1.2 is dropped.
std::vector<wire::MatchScoreModifier> RewardModifiers(const wire::MatchScore& score) {
    auto modifiers = score.modifiers;
    std::erase_if(modifiers, [](auto& one) {
        return one.rewardType != wire::MatchScoreModifierRewardType::Reward
               || (one.type == wire::MatchScoreModifierType::SurrenderOpponent && one.modifier >= 1);
    });
    std::ranges::stable_sort(modifiers, std::greater(), &wire::MatchScoreModifier::modifier);
    return modifiers;
}
// The product of the modifiers, so 0.9 and 0.5 give 0.45. Without any it is 0 and not 1. It can go
// beyond 1, which is why Play clamps it for the bar.
float QualityOf(const wire::MatchScore& score) {
    auto modifiers = RewardModifiers(score);
    float quality = modifiers.empty() ? 0 : 1;
    for (auto& one : modifiers) quality *= one.modifier;
    return quality;
}

// Takes apart a total that already has the bonus in it. With 1250 and a booster of 0.25, one
// percent is 1250 / 125 = 10, which makes 1000 and 250. The division is whole, so the two parts
// may fall short of the total by less than 100 + percent of the smallest units.
BoostedTokens BoostedTokens::From(const BigInteger& all, const Boosters& boosters) {
    auto* booster = boosters.find(BoosterType::ZELT);
    // The small addition keeps a float just under a whole percent from being cut to the one below.
    const int percent = booster ? int(booster->value * 100 + 0.01f) : 0;
    if (all <= BigInteger() || percent <= 0) return {all, {}};
    const auto onePercent = all / BigInteger(100 + percent);
    return {onePercent * BigInteger(100), onePercent * BigInteger(percent)};
}

// ---- the rewards --------------------------------------------------------------------------------------------------
void MatchResultRewardsController::Load() {
    // Once amounts have been shown, a later call doesn't bring the loading view back.
    if (_initialized) return;
    _rewardsContainer->setActive(false);
    _loadingContainer->setActive(true);
}

void MatchResultRewardsController::Init(const BigInteger& rewards, int seasonPassXp, const Boosters& boosters) {
    _initialized = true;
    _loadingContainer->setActive(false);
    _rewardsContainer->setActive(true);
    _coins->setActive(rewards > BigInteger());
    auto [tokens, bonus] = BoostedTokens::From(rewards, boosters);
    _tokens = tokens;
    _zeltBonusText->SetText(bonus);
    _zeltBonus->setActive(bonus > BigInteger());

    auto* booster = boosters.find(BoosterType::SeasonPassXp);
    const float share = booster ? booster->value : 0;
    // The XP too comes with its bonus inside: 150 at a share of 0.5 gives 0.5 * 150 / 1.5 = 50 as
    // bonus and leaves 100. Fractions round up in the bonus, and the 0.001 keeps a float error
    // just above 50 from making it 51.
    const int xpBonus = int(std::ceil(share * float(seasonPassXp) / (share + 1) - 0.001f));
    _xp = seasonPassXp - xpBonus;
    _xpBonusText->SetText(xpBonus);
    _xpBonus->setActive(xpBonus > 0);
    // Repaints at the share reached so far, so new amounts during the count-up don't throw it
    // back.
    show(_counted);
}

void MatchResultRewardsController::show(float share) {
    _counted = share;
    constexpr int steps = 1000;
    // The share is turned into thousandths because the amount is a whole number: 2000 at 0.25 is
    // 2000 * 250 / 1000 = 500. Dividing first would cut small amounts to 0.
    _rewardText->SetText(_tokens * BigInteger(int(share * steps)) / BigInteger(steps));
    _xpRewards->SetText(int(std::lround(float(_xp) * share)));
}
Tween MatchResultRewardsController::CountUp(float seconds) {
    return tweenTo([] { return 0.f; }, [this](float share) { show(share); }, 1, seconds)
        .ease(Ease::OutCubic)
        .target(this);
}

// ---- the page -----------------------------------------------------------------------------------------------------
void MatchResultBattleLoot::Created() {
    // Both handlers feed the same receiver, so the booster's coins add to the same balance.
    for (auto* coins : {&*_coinRewardHandler, &*_coinRewardHandlerBooster})
        coins->onRewardReceived.add(&*_coinRewardReceiver, &CoinRewardReceiver::HandleRewardReceived);
}

// Falls back to an empty result when there is none for this player, so callers can read its fields
// without a null check.
const wire::PlayerMatchResult& MatchResultBattleLoot::own() const {
    static const wire::PlayerMatchResult none;
    auto* result = resultOf(match().player(), _response);
    return result ? *result : none;
}

bool MatchResultBattleLoot::hasTokens() const {
    BigInteger tokens;
    BigInteger::parse(own().tokenIncrease, tokens);
    // Unequal to zero and not above it: a negative amount means that the tokens aren't known yet,
    // and the panel has to be there to show them loading.
    return tokens != BigInteger() && !isTutorial() && match().mode() != wire::GameMode::Training;
}

void MatchResultBattleLoot::Init(const wire::MatchResultResponse& response) {
    const float required = _configSubsystem->gameplay().qualityQuestRequirement;
    // Anchored at the required share of the bar, the point at which HandleValueChanged unlocks the
    // quest progress.
    _questMark->setAnchor({{required, 0.5f}, {required, 0.5f}});
    _gameQualitySlider->setValue(0);
    HandleValueChanged(0);
    _cashGameCostText->setText(std::to_string(_assetsSubsystem->GetEnergyCost(energy, "ranked")));
    if (const auto next = _assetsSubsystem->EnoughEnergyAt(energy, "ranked")) {
        _ticketsLeft->SetRef(_noTicketText);
        _ticketsLeft->SetSubstitution("{time}",
                                      standing::DurationText(std::chrono::duration_cast<std::chrono::milliseconds>(
                                          *next - _communicationSubsystem->GetServerTimeCached())));
    } else _ticketsLeft->SetSubstitution("{amount}", std::to_string(_assetsSubsystem->GetEnergyBalanceNumeric(energy)));
    _lootController->HideInstant();
    HandleMatchResultUpdated(response);
    MatchResultContent::Init(response);
}

// The rewards may come later than the outcome.
void MatchResultBattleLoot::HandleMatchResultUpdated(const wire::MatchResultResponse& response) {
    // Has to be stored first, as own() and hasTokens() read from it.
    _response = response;
    BigInteger tokens;
    BigInteger::parse(own().tokenIncrease, tokens);
    // Zero is a known result. Only a negative amount keeps the rewards loading and the claim
    // button locked.
    const bool isKnown = tokens >= BigInteger();
    if (isKnown) {
        _matchResultRewards->Init(tokens, own().seasonPassXP, own().boosters);
        OfferCoins(tokens);
    } else _matchResultRewards->Load();

    const bool isClaimable = hasTokens();
    // Settled only while the page is inactive, so a late update doesn't make the panel come or go
    // in front of the player.
    if (!object().isActiveSelf()) _panel->object().setActive(isClaimable);
    _cashgameActions->setActive(isClaimable);
    _noCashgameActions->setActive(!isClaimable);
    _tickets->setActive(isClaimable);
    _cashGameLoadable->find<Button>()->setInteractable(isKnown);
    // The exchange happens only when there is loot, and lets it be set up once however many
    // updates follow. SkipGoldRewards reads the same flag.
    if (own().lootDrop && !std::exchange(_hasLoot, true)) _lootController->Init(response.matchId, *own().lootDrop);
}

void MatchResultBattleLoot::OfferCoins(const BigInteger& tokens) {
    auto& server = _configSubsystem->server();
    const int digits = server.tokenDecimalPlacesDisplay;    // nobody gets less than what is shown
    // Counts in the smallest unit shown. With 8 decimal places of which 2 are shown, six drop out:
    // 123000000 becomes 123 and reads 1.23.
    const auto all = DivideByDecimals(tokens, server.tokenDecimalPlaces - digits);
    const BigInteger late(std::lround(all.approximate() * double(server.lateTokenShare)));
    _withTicket->SetSubstitution("{coins}", ToFixed(all, digits, digits));
    _withTicket->Translate();
    if (late <= BigInteger()) return;
    _withoutTicket->SetRef(_someCoins);
    _withoutTicket->SetSubstitution("{coins}", ToFixed(late, digits, digits));
    _withoutTicket->Translate();
}

Task<> MatchResultBattleLoot::Play() {
    if (!_panel->object().isActiveSelf()) co_return co_await _lootController->Show();
    // Not awaited, so it runs beside the bar. It starts at once and lasts for the bar's delay and
    // duration together, so both end at the same time.
    _matchResultRewards->CountUp(_sliderAnimation.delay + _sliderAnimation.duration);
    auto& score = match().player() == wire::Player::A ? _response.matchScorePlayerA : _response.matchScorePlayerB;
    co_await tweenTo([this] { return _gameQualitySlider->value(); }, [this](float value) { HandleValueChanged(value); },
                     std::clamp(QualityOf(score), 0.f, 1.f), _sliderAnimation.duration)
        .ease(_sliderAnimation.easing)
        .delay(_sliderAnimation.delay)
        .target(this);
}

// Runs on each step of the tween, so the lock opens at the moment the bar gets to the requirement;
// reaching it exactly is enough.
void MatchResultBattleLoot::HandleValueChanged(float value) {
    _gameQualitySlider->setValue(value);
    _gameQualitySlider->setColor(_qualityValueGradient.at(value));
    const bool counts = value >= _configSubsystem->gameplay().qualityQuestRequirement;
    _questProgressLockedContainer->setActive(!counts);
    _questProgressUnlockedContainer->setActive(counts);
}

// ---- the tokens
Task<> MatchResultBattleLoot::ClaimGoldRewards() {
    co_await scope.join();
    auto claiming = _claiming.take();
    if (!claiming) co_return;
    // Too few tickets open the energy info and claim nothing. The claim stays taken until that is
    // done, so further presses do nothing meanwhile.
    if (_assetsSubsystem->GetEnergyBalanceNumeric(energy) < _assetsSubsystem->GetEnergyCost(energy, "ranked"))
        co_return co_await assets::EnergyInfoController::Open(energy);

    _actionsCanvas->setInteractable(false);
    auto busy = _cashGameLoadable->Hold();
    // Copied before the claim. A refreshed profile may already contain the new tokens, and the
    // coins would then add them a second time.
    const auto balance = _profileSubsystem->profile().tokenBalance;
    std::exception_ptr failure;
    try {
        co_await _communicationSubsystem->nakama().rpc().ClaimMatchZelt(_response.matchId);
    } catch (const std::exception&) { failure = std::current_exception(); }
    busy = {};
    if (failure) {
        // Nothing was shown as paid, so the actions come back and the player can try again.
        _actionsCanvas->setInteractable(true);
        player::playerMessages().ShowErrorMessage(failure);
        co_return;
    }
    _profileSubsystem->RefreshProfile().forget();    // it is paid, whether or not that comes
    _coinRewardReceiver->HandleStartCoinClaim(balance);
    {
        // The braces let go of this before SkipGoldRewards runs, since ShowLoot takes one of its
        // own.
        auto playing = playOn();
        co_await FlyCoins();
    }
    _actionsCanvas->setInteractable(true);
    SkipGoldRewards();
}

Task<> MatchResultBattleLoot::FlyCoins() {
    BigInteger all;
    BigInteger::parse(own().tokenIncrease, all);
    auto [tokens, bonus] = BoostedTokens::From(all, own().boosters);
    // The booster's coins start after the last of the plain ones has landed. An empty part is left
    // out because StartCoinClaim would send at least one coin even for zero.
    if (tokens > BigInteger()) co_await _coinRewardHandler->StartCoinClaim(tokens);
    if (bonus > BigInteger()) co_await _coinRewardHandlerBooster->StartCoinClaim(bonus);
}

void MatchResultBattleLoot::SkipGoldRewards() {
    if (!_hasLoot) return EndContent();
    // Locked at once, as the panel could still be pressed during the 0.3 seconds of fading.
    _panel->setInteractable(false);
    _panel->tweenAlpha(0, 0.3f);
    ShowLoot().forget();
}

Task<> MatchResultBattleLoot::ShowLoot() {
    co_await scope.join();
    auto playing = playOn();
    co_await _lootController->Show();
}

void MatchResultBattleLoot::OpenRewardDetails() {
    auto& canvas = Application::current().get<kit::TopLevel>().canvas;
    auto* details =
        Instantiate<MatchRewardsDetailsController>(*_rewardDetailsPrefab, canvas ? &canvas->object() : nullptr);
    // Filled before it is shown, so the popup doesn't open empty.
    details->Init(_response);
    details->find<popups::Popup>()->Show();
}

}
