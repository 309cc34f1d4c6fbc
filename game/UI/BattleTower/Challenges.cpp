/*
 * Lists the opponents a player can challenge and takes one of them from the card to a running
 * search. The list controller loads and sorts the entries, fills the cards, and keeps attempts and
 * rerolls up to date by events and once a second. A card checks for a running search and a valid
 * army before it opens the confirmation. The confirmation then sees to a ticket, offering one more
 * where none is left, and starts the match search. Its _matchTicket is the shared state there: as
 * long as it isn't empty, a search is on and can be cancelled.
 */
#include "game/UI/BattleTower/Challenges.h"

#include "engine/base/Collections.h"
#include "engine/base/Enums.h"
#include "engine/motion/Tween.h"
#include "engine/net/HttpClient.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::battletower {

COMPONENT(BattleTowerChallengeController, Component)
COMPONENT(BattleTowerChallengesController, Component)
COMPONENT(BattleTowerConfirmChallengeController, Component)
COMPONENT(AddChallengeTicketPopupController, Component)

using player::PopupResult, player::PopupType, wire::ArmoryType;

// ---- a card ------------------------------------------------------------------------------------------------------
void BattleTowerChallengeController::Init(const BattleTowerLeaderboardEntry& challenge, bool isSecond, int ownPower) {
    _challengeEntry = challenge;
    _isSecond = isSecond;
    _player->Init(challenge, false, isSecond);
    ShowOdds(ownPower);
}

void BattleTowerChallengeController::ShowOdds(int ownPower) {
    // 900 against an own power of 1000 gives 0.9. The divisor is at least 1, so a power of 0
    // divides by no zero; the text is then hidden anyway.
    const float share = float(_challengeEntry.ancientPower) / float(std::max(ownPower, 1));
    // The first band that reaches the share wins, so _odds has to be sorted by rising upTo.
    auto odds = std::ranges::find_if(_odds, [&](auto& one) { return share <= one.upTo; });
    SetActiveSafe(&_oddsText->object(), ownPower > 0 && odds != _odds.end());
    if (odds == _odds.end()) return;
    _oddsText->SetRef(odds->name);
    _oddsText->setColor(odds->color);
}

void BattleTowerChallengeController::Show() {
    auto& rect = *_canvasGroup->find<Rect>();
    // A slide still running would go on writing its own position against the new one.
    killTweens(&rect);
    rect.setAtY(-_animationOffset);
    tweenTo([&rect] { return rect.at().y; }, [&rect](float y) { rect.setAtY(y); }, 0.f, _showDuration)
        .target(&rect)
        .ease(Ease::OutCubic);
    // The fade takes twice as long as the slide, so the card has arrived before it is fully there.
    _canvasGroup->tweenAlpha(1, 2 * _showDuration).ease(Ease::OutCubic);
}
void BattleTowerChallengeController::Hide() {
    // The slide hangs on the rect and the fade on the group, so both are stopped before the values
    // are set; a running tween would overwrite them.
    killTweens(_canvasGroup->find<Rect>());
    killTweens(_canvasGroup.get());
    _canvasGroup->setAlpha(0);
    _canvasGroup->find<Rect>()->setAtY(0);
}

Task<> BattleTowerChallengeController::StartChallenge() {
    auto starting = _starting.take();
    if (!starting) co_return;
    co_await scope.join();
    auto& instancer = *ui::UIInstancer::Instance();
    // Asked first, before anything is loaded, since a second search mustn't be prepared beside the
    // one that runs.
    if (_matchSubsystem->isSearching()) {
        co_await instancer.ShowPopup(PopupType::SearchingMatch);
        co_return;
    }
    std::exception_ptr failure;
    try {
        co_await _armorySubsystem->LoadData(ArmoryType::BattleTowerAttack);
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) {
        player::playerMessages().ShowErrorMessage(failure);
        co_return;
    }
    // Checked on what was just loaded, so that an army changed elsewhere is judged as it is now.
    if (_armorySubsystem->HasErrors(ArmoryType::BattleTowerAttack)) {
        _armorySubsystem->SetMode(ArmoryType::BattleTowerAttack);    // the army that its button leads to
        co_await instancer.ShowPopup(PopupType::InvalidArmory);
        co_return;
    }
    auto popup = co_await instancer.SpawnPopup(PopupType::StartBattleTowerChallenge);
    if (!popup) co_return;
    // The entry has to be in place before the popup shows. Awaiting Show then keeps _starting
    // taken until the popup is answered, and further presses on this card do nothing.
    popup->find<BattleTowerConfirmChallengeController>()->Init(_challengeEntry, _isSecond);
    co_await popup->Show();
}

// ---- all of them -------------------------------------------------------------------------------------------------
Task<> BattleTowerChallengesController::Start() {
    _battleTowerSubsystem->OnChallengeRerolled.add(this, &BattleTowerChallengesController::BuildChallengesWrapper);
    _battleTowerSubsystem->OnChallengeRerolled.add(this, &BattleTowerChallengesController::HandleRerolls);
    _battleTowerSubsystem->OnChallengeTicketAdded.add(this, &BattleTowerChallengesController::HandleAttempts);
    _communicationSubsystem->nakama().notifications().OnBattleTowerPositionUpdate.add(
        this, &BattleTowerChallengesController::HandlePositionUpdate);
    // Nothing is shown on the cards until BuildChallenges has filled them.
    for (auto& card : _challengeControllers) card->Hide();
    co_await scope.join();
    // Both numbers depend on the server's time and can grow without any event.
    for (;; co_await Delay(1000)) {
        HandleAttempts();
        HandleRerolls();
    }
}

void BattleTowerChallengesController::Init() {
    HandleAttempts();
    HandleRerolls();
    // With true the cards stay visible while the list loads and are then filled without a pause
    // between them; after a reroll they are hidden first and come one by one.
    BuildChallenges(true).forget();
}

// Of the player's own moves the store tells, once it knows more.
void BattleTowerChallengesController::HandlePositionUpdate(const wire::BattleTowerPositionUpdateNotification& update) {
    // Only a move of somebody on the cards matters; the rest of the tower may change without a
    // rebuild.
    if (object().isActive() && std::ranges::any_of(update.entries, [this](auto& moved) {
            return Contains(_challenges, moved.userId, &BattleTowerLeaderboardEntry::userId);
        }))
        Init();
}

void BattleTowerChallengesController::HandleAttempts() {
    auto& own = _battleTowerSubsystem->Profile();
    if (!own) return;
    const auto now = _communicationSubsystem->GetServerTimeCached();
    // Worked out for this moment, as the stored attempts are only a starting point from which time
    // goes on counting.
    const int tickets = TicketsNow(*_battleTowerSubsystem, now);
    _ticketsText->setText(fmt::format("{}<color=muted>/{}</color>", tickets, own->maxAttempts));
    SetActiveSafe(_ticketTimerContainer, tickets < own->maxAttempts);
    _ticketTimer->setText(HoursAndMinutes(BattleTowerSubsystem::CalculateRefreshTime(
        own->attempts, own->maxAttempts, own->attemptStart, own->attemptRefreshRate, now)));
}

void BattleTowerChallengesController::HandleRerolls() {
    auto& own = _battleTowerSubsystem->Profile();
    // While a reroll runs the button is held, so its state and label are left alone;
    // RerollChallenges calls this again when it is done.
    if (!own || _rerolling) return;
    const auto now = _communicationSubsystem->GetServerTimeCached();
    const int rerolls = BattleTowerSubsystem::CalculateLimitedResource(own->rerolls, own->maxRerolls, own->rerollStart,
                                                                       own->rerollRefreshRate, now);
    _rerollButton->find<Selectable>()->setInteractable(rerolls > 0);
    _rerollsText->SetSubstitution("[REROLLS]", fmt::format("{}/{}", rerolls, own->maxRerolls));
    _rerollsText->SetSubstitution("[TIME]",
                                  HoursAndMinutes(BattleTowerSubsystem::CalculateRefreshTime(
                                      own->rerolls, own->maxRerolls, own->rerollStart, own->rerollRefreshRate, now)));
    _rerollsText->SetRef(rerolls > 0 ? _newChallengesLabel : _noRerollsLeftLabel);
}

Task<int> BattleTowerChallengesController::OwnPower() {
    try {
        co_await _armorySubsystem->LoadData(ArmoryType::BattleTowerAttack);
    } catch (const std::exception&) {}    // the player's own place tells of it
    // After a failed load this still answers, with what the store holds.
    co_return _armorySubsystem->GetCurrentArmoryAp(ArmoryType::BattleTowerAttack, false);
}

Task<> BattleTowerChallengesController::BuildChallenges(bool init) {
    co_await scope.join();
    co_await _building.newest();
    if (!init)
        for (auto& card : _challengeControllers) card->Hide();
    _challenges = co_await _battleTowerSubsystem->GetChallenges();
    // Highest rank first, and within a rank the smallest floor number, which is the highest floor.
    // Rank 3 floor 2 gives (-3, 2) and comes before (-3, 5), and that before (-2, 1).
    std::ranges::stable_sort(_challenges, {}, [](auto& one) { return std::pair(-int(one.rank), one.subRank); });
    const int power = co_await OwnPower();
    // Points into _challenges and is compared by address below, so it can be taken only after the
    // sort, which moves the entries.
    const auto* next = NextFloor();
    for (std::size_t i = 0; i < _challengeControllers.size(); ++i) {
        auto& card = *_challengeControllers[i];
        SetActiveSafe(&card.object(), i < _challenges.size());
        if (i >= _challenges.size()) continue;
        const auto before = _challenges.begin() + std::ptrdiff_t(i);
        // Counts the earlier cards with the same commander: the first gets 0, the second 1, the
        // third 2 % 2 = 0. So cards of one commander take turns with isSecond.
        card.Init(_challenges[i],
                  std::ranges::count(_challenges.begin(), before, _challenges[i].commanderType,
                                     &BattleTowerLeaderboardEntry::commanderType)
                      % 2,
                  power);
        card.ShowWayUp(next == &_challenges[i]);
        card.Show();
        // _cardDelay is in seconds and Delay takes milliseconds: 0.25 waits 250.
        if (!init) co_await Delay(int(_cardDelay * 1000));
    }
}

// Finds the lowest place among those above the player's own. The floor is negated since a smaller
// number is higher: from rank 2 floor 3, that is (2, -3), floors 1 and 2 and rank 3 floor 5 are
// all above, and floor 2 is chosen. Null without a profile, or if nobody on the list stands
// higher.
const BattleTowerLeaderboardEntry* BattleTowerChallengesController::NextFloor() const {
    auto& own = _battleTowerSubsystem->Profile();
    auto height = [](auto& place) { return std::pair(place.rank, -place.subRank); };
    const BattleTowerLeaderboardEntry* next = nullptr;
    if (own)
        for (auto& one : _challenges)
            if (height(one) > height(*own) && (!next || height(one) < height(*next))) next = &one;
    return next;
}

Task<> BattleTowerChallengesController::RerollChallenges() {
    {
        // The inner block has to end before the last line: HandleRerolls returns at once as long
        // as _rerolling is taken.
        auto rerolling = _rerolling.take();
        if (!rerolling) co_return;
        co_await scope.join();
        auto busy = _rerollButton->Hold();
        co_await _battleTowerSubsystem->RerollChallenges();    // tells when it has others
    }
    HandleRerolls();
}

Task<> BattleTowerChallengesController::StartAddChallengeTickets() {
    // Held until the popup has been answered, so a second press opens no other.
    auto adding = _adding.take();
    if (adding) co_await ui::UIInstancer::Instance()->ShowPopup(PopupType::AddChallengeTicket);
}

// ---- the question before it --------------------------------------------------------------------------------------
void BattleTowerConfirmChallengeController::Created() {
    // A search ends with its line, and can't be cancelled any more.
    _communicationSubsystem->nakama().OnDisconnect.add(this, [this](bool) { _matchTicket.clear(); });
}

void BattleTowerConfirmChallengeController::Init(const BattleTowerLeaderboardEntry& entry, bool isSecond) {
    _entry = entry;
    _player->Init(entry, false, isSecond);
}

// What else goes wrong with a search is told in words for developers.
void BattleTowerConfirmChallengeController::ShowFailure(std::exception_ptr failure) const {
    // Rethrown only to tell failures apart by type: a lost connection has a message fit for the
    // player, while the others are logged and replaced by a general text.
    try {
        std::rethrow_exception(failure);
    } catch (const net::ConnectionFailure&) { player::playerMessages().ShowErrorMessage(failure); } catch (...) {
        logFailure(failure);
        ui::UIInstancer::Instance()->SpawnErrorMessage(_generalSearchMatchError.GetValue()).forget();
    }
}

// There is no way out before the server has answered: its ticket would be left behind, and a match begin.
Task<> BattleTowerConfirmChallengeController::StartChallenge() {
    auto starting = _starting.take();
    if (!starting) co_return;
    co_await scope.join();
    // A function and not a value, because it is asked again after the purchase: a Yes alone isn't
    // enough, a ticket has to be there by then.
    auto hasTicket = [this] {
        return TicketsNow(*_battleSubsystem, _communicationSubsystem->GetServerTimeCached()) > 0;
    };
    if (!hasTicket()
        && (co_await ui::UIInstancer::Instance()->ShowPopup(PopupType::AddChallengeTicket) != PopupResult::Yes
            || !hasTicket()))
        co_return;
    auto busy = _confirmLoadable->Hold();
    SetActiveSafe(_cancelButton, false);
    std::exception_ptr failure;
    try {
        // An empty ticket means that no search is on; a failure leaves the former value, as the
        // assignment isn't reached.
        _matchTicket = co_await _matchSubsystem->StartBattleTowerChallenge(_entry.userId);
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) ShowFailure(failure);
    else if (!_matchTicket.empty()) co_await Delay(_cancelDelay);
    // Reached after a failure too, so the player can always leave the popup again.
    SetActiveSafe(_cancelButton, true);
    // Keeps _starting and the button held for as long as the search lasts. CancelSearch or a lost
    // connection ends the wait by clearing the ticket.
    if (!_matchTicket.empty()) co_await Until([this] { return _matchTicket.empty(); }, 100);
}

Task<> BattleTowerConfirmChallengeController::CancelSearch() {
    auto cancelling = _cancelling.take();
    if (!cancelling) co_return;
    co_await scope.join();
    // Without a ticket there is nothing to tell the server, and the popup is just closed.
    if (!_matchTicket.empty()) {
        std::exception_ptr failure;
        bool isCancelled = false;
        try {
            isCancelled = co_await _matchSubsystem->CancelSearch(_matchTicket);
        } catch (const std::exception&) { failure = std::current_exception(); }
        if (failure) ShowFailure(failure);
        else if (!isCancelled)
            ui::UIInstancer::Instance()->SpawnErrorMessage(_unableToCancelSearchErrorMessage.GetValue()).forget();
        // isCancelled is false after an exception as well. In both cases the search may still be
        // on, so the ticket and the popup stay, and the player can try again.
        if (!isCancelled) co_return;
        // This lets the wait in StartChallenge come to its end.
        _matchTicket.clear();
    }
    find<popups::Popup>()->Cancel();
}

// ---- one more attempt --------------------------------------------------------------------------------------------
Task<> AddChallengeTicketPopupController::Start() {
    auto& own = _battleTowerSubsystem->Profile();
    const int price = own ? own->buyAttemptPrice : 0;
    // A balance equal to the price is enough. Exactly one of the two buttons is shown, either to
    // pay or to get more.
    const bool canPay = _profileSubsystem->profile().premiumBalance >= price;
    SetActiveSafe(_getMoreButton, !canPay);
    SetActiveSafe(_confirmButton, canPay);
    _ticketText->setText(_productName.GetValue() + " x1");
    _priceText->setText(culture().format(price, "N0"));
    // Nothing here is awaited, so this is a plain function that has done its work before it
    // returns a finished task.
    return {};
}

// The store has told why when none came.
Task<> AddChallengeTicketPopupController::PurchaseAttempt() {
    auto buying = _buying.take();
    if (!buying) co_return;
    co_await scope.join();
    auto busy = _purchaseLoadable->Hold();
    bool isBought = false;
    // The event is the only sign of success. The handler refers to the local isBought, so it
    // mustn't outlive this call: listening is declared after it and thus destroyed first.
    Scope listening;
    listening.atEnd(_battleTowerSubsystem->OnChallengeTicketAdded.add(_battleTowerSubsystem.get(),
                                                                      [&isBought] { isBought = true; }));
    co_await _battleTowerSubsystem->AddBattleTowerTicket();
    // Yes is what StartChallenge waits for before it looks for a ticket again; without a purchase
    // the popup stays open.
    if (isBought) find<popups::Popup>()->Yes();
}

Task<> AddChallengeTicketPopupController::OpenShop() {
    auto& instancer = *ui::UIInstancer::Instance();
    // The current function is read now, before the shop takes its place, so that the shop is told
    // where the player came from.
    ui::MetaData metaData{{"tab", "PremiumCurrency"},
                          {"originalFunction", std::string(nameOf(instancer.GetCurrentMainMenuFunction()))}};
    // The answer No ends a waiting StartChallenge before the shop opens. From here on only locals
    // are used, not members of this popup, which has been answered.
    find<popups::Popup>()->No();
    co_await WaitFor::Frames(1);
    co_await instancer.SpawnMainMenuFunction(ui::MainMenuFunction::Shop, metaData);
}

}
