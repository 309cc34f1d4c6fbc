/*
 * Runs the hub: fills the name plate, locks or dims entries by rank and matches played, and leads
 * presses to full screens or popups. A profile refresh redraws plate, gates and entries, while the
 * end of the loading screen starts the greetings, which are awaited one after another. Three
 * limits hold these back: _showing lets one popup at a time through the methods that take it,
 * _greetings counts those shown at this entry, and lastTold keeps a day per popup type and player.
 * The badges call OpenUnclaimedItems and OpenClaimSeasonRewards directly, so a press passes by the
 * count and the day.
 */
#include "game/UI/MainMenu/Hub.h"

#include "engine/base/Enums.h"
#include "engine/base/Numbers.h"
#include "game/Core/Items/NotificationRewards.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Services/PushNotificationSubsystem.h"
#include "game/Kit/Items/AddItemsController.h"
#include "game/Kit/OnlyWith.h"
#include "game/UI/Greetings/Events.h"
#include "game/UI/Greetings/Unclaimed.h"
#include "game/UI/MainMenu/ClaimCoins.h"
#include "game/UI/MainMenu/GameModes.h"
#include "game/UI/MainMenu/SubMenu.h"

namespace tindlewick::mainmenu {

COMPONENT(QuietStart, Component)
COMPONENT(MainMenuProfilePlate, Component)
COMPONENT(Gate, Component)
COMPONENT(RankGate, Gate)
COMPONENT(HubGuides, Component)
COMPONENT(MainMenuController, Component)
COMPONENT(UnclaimedItems, UnclaimedReward)
COMPONENT(UnclaimedSeasonRewards, UnclaimedReward)

void MainMenuProfilePlate::Init() {
    auto& profile = _profileSubsystem->profile();
    if (_userNameText) _userNameText->setText(profile.userName);
    if (auto appearance = _ranksConfig->GetAppearance(profile.currentRank); appearance && _rankText)
        _rankText->SetRef(appearance->name);
    if (_prestigeText) {
        // Only a Grandmaster sees the prestige; the text is filled in either way.
        SetActiveSafe(&_prestigeText->object(), profile.currentRank == wire::Rank::Grandmaster);
        _prestigeText->setText(culture().format(profile.currentPrestige, "N0"));
    }
    _rankIcon->Init(profile.currentRank);
    _starController->Init(profile.currentRank);
}

// ---- what isn't open to everybody
void QuietStart::Created() {
    _eventHub->OnProfileRefreshed.add(this, &QuietStart::Show);
    if (auto* levels = scenes::LevelController::Instance())
        levels->OnHideLoadingScreen.add(this, &QuietStart::HandleHideLoadingScreen);
    Show();
}
void QuietStart::HandleHideLoadingScreen(std::optional<scenes::Level> level) {
    if (level == scenes::Level::MainMenu && _welcome && HasJustOpened()) _welcome->setActive(true);
}
// True at exactly _matches fights: with 5 it holds at 5 and no longer at 6. An entry with a gate
// is left out, since its opening doesn't hang on the count alone.
bool QuietStart::HasJustOpened() const {
    return _isAway && _matches > 0 && _profileSubsystem->profile().matchesPlayed == _matches && !find<Gate>()
           && object().isActive();
}
// A highlighted entry is there whatever the count says. Otherwise, with _matches at 3, a player
// with 2 fights doesn't see it, and one with 3 still doesn't while its gate is closed.
bool QuietStart::IsAway() const {
    auto* gate = find<Gate>();
    auto* entry = find<SubMenuController>();
    if (entry && entry->IsHighlighted()) return false;
    return _isAway && (_profileSubsystem->profile().matchesPlayed < _matches || (gate && !gate->IsOpen()));
}
void QuietStart::Show() {
    // The dimming goes by the count alone, so it also reaches entries that are never taken away.
    _face->setAlpha(_profileSubsystem->profile().matchesPlayed < _matches ? _quietAlpha : 1);
    auto* screen = find<kit::OnlyWith>();
    // Without _isAway the object's active state isn't touched here. The OnlyWith condition is
    // asked as well, or enough matches would bring back an entry whose screen isn't offered.
    if (_isAway) SetActiveSafe(&object(), !IsAway() && (!screen || screen->isMet()));
}

void Gate::Created() {
    _eventHub->OnProfileRefreshed.add(this, &Gate::Show);
    // The reason is text in the player's language, so it has to be written anew when that changes.
    localization::LocalizationSettings::Instance().OnLocaleChanged.add(this,
                                                                       [this](Ref<localization::Locale>) { Show(); });
    Show();
}
// A rank without an appearance is told by its enumerator's name, so the note isn't left blank.
std::string RankGate::Reason() const {
    auto appearance = _ranksConfig->GetAppearance(_rank);
    return appearance ? appearance->name.GetValue() : std::string(nameOf(_rank));
}

void Gate::Show() {
    _icon->setGrey(!IsOpen());
    _icon->setAlpha(IsOpen() ? 1 : 0.5f);
    find<Button>()->setInteractable(IsOpen());
    _label->setColor(IsOpen() ? std::optional<Color>{} : _closedColor);
    SetActiveSafe(&_note->object(), !IsOpen());
    for (auto& part : _open) SetActiveSafe(part, IsOpen());
    _note->setText(Reason());
}

// ---- the hub
void MainMenuController::Created() {
    _eventHub->OnProfileRefreshed.add(this, &MainMenuController::HandleProfileRefreshed);
    _eventHub->OnClaimableItems.add(this, [this](const auto& items) { _claimableItems = items; });
    _armorySubsystem->OnValidate.add(this, &MainMenuController::ShowStanding);
    if (auto* levels = scenes::LevelController::Instance())
        levels->OnHideLoadingScreen.add(this, &MainMenuController::HandleHideLoadingScreen);
    if (_menu) {
        auto entries = _menu->findAllBelow<kit::OnlyWith>();
        // The panel shows if at least one entry below it is met; with no entries any_of is false
        // and it stays hidden. This is decided once, at creation.
        SetActiveSafe(_menu, std::ranges::any_of(entries, &kit::OnlyWith::isMet));
    }
    auto& instancer = *ui::UIInstancer::Instance();
    // The instancer keeps this function, so the hub is tested before each use; without one, no
    // screen counts as opening later.
    instancer.opensLater = [hub = Ref(this)](MainMenuFunction function) { return hub && hub->OpensLater(function); };
    instancer.OnMainMenuFunctionSpawned.add(this, [this](auto) { ShowSearch(); });
    instancer.OnMainMenuFunctionLeft.add(this, [this](auto) { ShowSearch(); });
    _matchSubsystem->OnSearchStarted.add(this, &MainMenuController::ShowSearch);
    _matchSubsystem->OnSearchCancelled.add(this, &MainMenuController::ShowSearch);
}
Task<> MainMenuController::Start() {
    DisplayExchange();
    ShowStanding();
    co_return;
}
Task<> MainMenuController::HandleProfileRefreshed() {
    DisplayExchange();
    _profilePlate->Init();
    co_await _armorySubsystem->LoadData(wire::ArmoryType::Ranked);    // another rank allows another army
}

// Matches a function to its entry by screen name: Shop becomes "Functions/Shop", which the entry's
// OnlyWith must carry. A function whose entry has no QuietStart never opens later.
bool MainMenuController::OpensLater(MainMenuFunction function) const {
    const auto screen = fmt::format("Functions/{}", nameOf(function));
    return std::ranges::any_of(object().findAllBelow<QuietStart>(), [&](auto* way) {
        auto* entry = way->template find<kit::OnlyWith>();
        return entry && entry->screen() == screen && way->IsAway();
    });
}

void MainMenuController::DisplayExchange() {
    auto& profile = _profileSubsystem->profile();
    // All of these must hold at once. OnlyWith comes last and is used untested, so the button
    // needs that component.
    if (_openExchangeButton)
        SetActiveSafe(_openExchangeButton, _projectConfig->environment() != config::Environment::Production
                                               && profile.pointBalance > BigInteger() && !profile.claimedGems
                                               && _configSubsystem->server().devnetAlphaClosed
                                               && _openExchangeButton->find<kit::OnlyWith>()->isMet());
    if (_dozProgress) {
        // The max keeps a need of 0 from dividing by zero. The division rounds down and the next
        // line caps it: 999 of 1000 gives 99%, 3000 of 1000 gives 100%.
        const auto percent = 100 * profile.pointBalance.clamped() / std::max(_profileSubsystem->dozMaxGemsNeeded(), 1);
        _dozProgress->setText(fmt::format("{}%", std::min<std::int64_t>(percent, 100)));
    }
    if (_dozEvent)
        SetActiveSafe(_dozEvent, profile.pointBalance > BigInteger() && _dozEvent->find<kit::OnlyWith>()->isMet());
}
void MainMenuController::ShowStanding() {
    SetActiveSafe(_armyBadge, !_armorySubsystem->GetMessages(wire::ArmoryType::Ranked).empty());
}

// ---- where its buttons lead
void MainMenuController::OpenProfile() {
    if (ui::UIInstancer::HasMainMenuFunction(MainMenuFunction::Profile)) Open(MainMenuFunction::Profile);
    else Show(player::PopupType::ChangeUsername);
}
void MainMenuController::OpenAmory() {
    // Set before the screen spawns, so that it doesn't open in a mode left from elsewhere.
    _armorySubsystem->SetMode(wire::ArmoryType::Ranked);
    Open(MainMenuFunction::Armory);
}
void MainMenuController::OpenTraining() {
    if (KnowsHowToPlay(_profileSubsystem->profile())) Show(player::PopupType::StartTraining);
    else OpenTutorial().forget();
}
Task<> MainMenuController::OpenClaimChest() { co_await ui::UIInstancer::Instance()->SpawnClaimChest(); }

// Two quick presses open one popup.
void MainMenuController::Show(player::PopupType type) {
    // The lambda captures nothing and takes its values as parameters: these are copied into the
    // coroutine's frame, while captures would die with the temporary lambda at the first
    // suspension. What take() gives is held until the popup has closed.
    [](Busy* showing, player::PopupType type) -> Task<> {
        auto mine = showing->take();
        if (mine) co_await ui::UIInstancer::Instance()->ShowPopup(type);
    }(&_showing, type)
                                                     .forget();
}
void MainMenuController::OpenRanking() {
    Instantiate(library().get(_rankingPrefab), &ui::UIInstancer::Instance()->TopLevelCanvas()->object());
}

// ---- the tutorial
Task<> MainMenuController::OpenTutorial() {
    // Held to the end of the method, so the notice about a running search counts as the one popup,
    // too.
    auto showing = _showing.take();
    if (!showing) co_return;
    if (_matchSubsystem->isSearching()) {
        co_await ui::UIInstancer::Instance()->ShowPopup(player::PopupType::SearchingMatch);
        co_return;
    }
    const std::string prefix = _profileSubsystem->profile().claimedTutorialCompletion ? "" : "initial_";
    if (co_await OfferTutorial(prefix)) StartTutorialMatch(*_matchSubsystem);
}

// Whoever opened the lessons and hasn't come to their end was interrupted: he is asked anew at the next start.
Task<> MainMenuController::OpenInitialTutorialPrompt() {
    struct Asked {
        std::string userId;
    };
    // Kept with the application and not with the hub, so a return from a match doesn't ask the
    // same user again; another user who signs in is asked.
    auto& asked = Application::current().get<Asked>().userId;
    auto& profile = _profileSubsystem->profile();
    auto& prefs = _profileSubsystem->prefs();
    // The last condition lets two kinds through: members of less than five minutes, and those of
    // any age who opened the lessons. One who joined ten minutes ago and never opened them isn't
    // asked.
    if (_matchSubsystem->isSearching() || KnowsHowToPlay(profile) || asked == profile.userId
        || prefs.GetBool(profile::TUTORIAL_DECLINED_PREFS_KEY) || prefs.GetBool(profile::TUTORIAL_FINISHED_PREF_KEY)
        || (!prefs.GetBool(profile::TUTORIAL_OPENED_PREFS_KEY)
            && !profile.IsMemberSinceLessThan(std::chrono::minutes(5))))
        co_return;
    // Noted before the popup is awaited, so a second call in the meantime turns back.
    asked = profile.userId;
    ++_greetings;
    const bool isAccepted = co_await OfferTutorial("initial_");
    if (isAccepted) StartTutorialMatch(*_matchSubsystem);
    else prefs.SetBool(profile::TUTORIAL_DECLINED_PREFS_KEY, true).forget();    // it is sent until the server has it
}

// The server hasn't heard of the end of the lessons: the line was lost, or the window closed.
Task<> MainMenuController::TakeLostTutorialReward() {
    const auto lost = co_await _profileSubsystem->ClaimLostTutorialCompletion();
    if (!lost) co_return;
    // ShowLootDrop reads the drops from the same subsystem later in this round of greetings.
    if (lost->lootDrop) _matchSubsystem->AddLootDrop(*lost->lootDrop);
    _profileSubsystem->KeepUp().forget();
}

Task<bool> MainMenuController::OfferTutorial(std::string prefix) {
    const auto type = _profileSubsystem->profile().claimedTutorialCompletion
                          ? player::PopupType::TutorialEnter
                          : player::PopupType::TutorialEnterWithReward;
    // Whatever isn't a Yes counts as declined, in the analytics and for the caller.
    const bool isAccepted = co_await ui::UIInstancer::Instance()->ShowPopup(type) == player::PopupResult::Yes;
    analytics::LogEvent(prefix + (isAccepted ? "tutorial_started" : "tutorial_declined"));
    co_return isAccepted;
}

// ---- the ways to play: the hub makes room for them
Task<> MainMenuController::OpenRankedMode() {
    co_await scope.join();
    auto showing = _showing.take();
    if (!showing) co_return;
    _fadeOutTransition->StartTransition(true);
    co_await Delay(150);
    auto* modes = Instantiate<GameModeSelectionController>(*_gameModeSelectionPrefab,
                                                           &ui::UIInstancer::Instance()->TopLevelCanvas()->object());
    // The closing handler below takes a copy of this, because it runs long after this coroutine
    // and its locals are gone.
    auto choose = [this](bool isChoosing) {
        _isChoosingMode = isChoosing;
        ShowSearch();
    };
    modes->OnChoosing.add(this, choose);
    modes->OnClosed.add(this, [this, choose] {
        choose(false);
        _fadeInTransition->StartTransition(false);
    });
}

// Where no search can be seen, one that runs is told above all screens.
void MainMenuController::ShowSearch() {
    auto& instancer = *ui::UIInstancer::Instance();
    // The cards aren't a main menu function, so the instancer can't tell of them and
    // _isChoosingMode has to.
    const bool isCovered = _isChoosingMode || instancer.GetCurrentMainMenuFunction() != MainMenuFunction::None;
    if (isCovered && _matchSubsystem->isSearching()) instancer.ShowSearchingOverlay();
    else instancer.HideSearchingOverlay();
}

// Into a match, or signed out.
static bool isLeaving() { return scenes::LevelController::Instance()->IsLoading(); }

// ---- what greets one. One after the other, and few at a time: the rest keeps its badge, and waits for the next entry.
Task<> MainMenuController::HandleHideLoadingScreen(std::optional<scenes::Level> level) {
    co_await scope.join();
    if (level != scenes::Level::MainMenu) co_return;
    // The comma saves first and then tests the fault, so the message is about this very save.
    if (auto& prefs = Application::current().prefs(); prefs.save(), !prefs.fault().empty())
        ui::UIInstancer::Instance()->SpawnErrorMessage(localization::translated("Notices/NotKept")).forget();
    _purchaseSubsystem->ShowCurrentPendingPayment().forget();
    // Must come before the tutorial prompt, which already counts. If that and the unclaimed items
    // are shown, the limit of 2 is reached and the season rewards wait.
    _greetings = 0;
    co_await TakeLostTutorialReward();
    co_await OpenInitialTutorialPrompt();
    if (co_await MayGreet()) co_await greetings::AlphaGuidePopupController::Greet();
    if (co_await MayGreet(player::PopupType::UnclaimedItems)) co_await OpenUnclaimedItems();
    if (co_await MayGreet(player::PopupType::UnclaimedSeasonRewards)) co_await OpenClaimSeasonRewards();
    if (co_await MayGreet()) co_await ShowLootDrop();
    co_await OpenDailyLoginReward();
    co_await OpenUnclaimedBeginnersTrialRewards();
    if (co_await MayGreet()) co_await TellWhatWaits();
    // The steps from here on don't ask MayGreet, so the leaving is tested for them here.
    if (isLeaving()) co_return;
    co_await RequestReviewAfterRankUp();
    co_await notifications::PushNotificationSubsystem::RequestPermission();
    _achievementSubsystem->CloseNotificationQueue(true);
    if (auto* guides = object().findBelow<HubGuides>()) co_await guides->Run();
}

static std::chrono::sys_days today() {
    // Cut to whole days in UTC by the server's clock: 23:50 and 00:10 fall on different days,
    // wherever the player lives.
    return std::chrono::floor<std::chrono::days>(
        library().single<communication::CommunicationSubsystem>().GetServerTimeCached());
}
// When the player was last told of it, in this run.
static std::chrono::sys_days& lastTold(player::PopupType type) {
    struct Told {
        std::string user;
        std::map<player::PopupType, std::chrono::sys_days> days;
    };
    auto& told = Application::current().get<Told>();
    const auto& user = library().single<profile::ProfileSubsystem>().profile().userId;
    // Another user starts with an empty map, so one player's "later" doesn't silence the popups of
    // the next.
    if (told.user != user) told = {user, {}};
    // A type not told yet gets the default day, the epoch, which is never today. The reference
    // lets callers write the new day through it.
    return told.days[type];
}

// He may have gone on meanwhile: what comes next waits until he is back. Whoever says "later" isn't asked again on the
// same day, since the badge stays.
Task<bool> MainMenuController::MayGreet(std::optional<player::PopupType> type) {
    co_await While([] { return ui::UIInstancer::Instance()->GetCurrentMainMenuFunction() != MainMenuFunction::None; });
    // Tested only after the wait, since the player may have entered a match or used up the
    // greetings meanwhile.
    co_return !isLeaving() && _greetings < mostGreetings && (!type || lastTold(*type) != today());
}

// What can't be shown yet waits.
Task<> MainMenuController::Offer(player::PopupType type) {
    auto showing = _showing.take();
    if (!showing) co_return;
    auto popup = co_await ui::UIInstancer::Instance()->SpawnImplodePopup(type);
    if (!popup) co_return;
    // Only a popup that has this controller needs the items, and it gets them before it is shown.
    if (auto* items = popup->find<greetings::UnclaimedItemsController>()) co_await items->Init(_claimableItems);
    ++_greetings;
    // Only a refusal marks the day. After a Yes more may be offered on the same day.
    if (co_await popup->Show() != player::PopupResult::Yes) lastTold(type) = today();
    co_await _profileSubsystem->RefreshProfile();
}

int MainMenuController::claimableItems() const {
    if (_configSubsystem->server().chestVersion == wire::ChestVersion::NFT) return _claimableItems.nft;
    // Summed without overflow and then capped to what an int holds: 2 and 3 give 5, three billion
    // gives 2147483647.
    BigInteger waiting;
    for (auto& balance : _claimableItems.sft) waiting += balance.balance;
    return int(std::min<std::int64_t>(waiting.clamped(), std::numeric_limits<int>::max()));
}
Task<> MainMenuController::OpenUnclaimedItems() {
    if (claimableItems() > 0) co_await Offer(player::PopupType::UnclaimedItems);
}

bool MainMenuController::hasSeasonRewards() const {
    auto& rewards = _profileSubsystem->profile().unclaimedSeasonRewards;
    return rewards.gems > 0 || !rewards.chests.empty();
}
Task<> MainMenuController::OpenClaimSeasonRewards() {
    if (hasSeasonRewards()) co_await Offer(player::PopupType::UnclaimedSeasonRewards);
}

// What also lies in a screen of its own, with a badge, is pointed to once a day. On his first one a player has enough
// to see.
Task<bool> MainMenuController::PointTo(player::PopupType type) {
    co_await scope.join();
    // Asked before _showing is taken: the wait may last as long as a screen is open, and would
    // block every popup that needs _showing.
    const bool mayGreet = co_await MayGreet(type);
    auto showing = _showing.take();
    if (!mayGreet || !showing || isNew()) co_return false;
    // Marked before the answer, so unlike in Offer even a Yes isn't followed by a second pointer
    // that day.
    lastTold(type) = today();
    ++_greetings;
    co_return co_await ui::UIInstancer::Instance()->ShowPopup(type) == player::PopupResult::Yes;
}
Task<> MainMenuController::OpenDailyLoginReward() {
    auto rewards = _rewardsSubsystem->GetDailyLoginRewards();
    if (std::ranges::count(rewards, wire::RewardClaimState::Claimable, &wire::DailyLoginReward::state))
        co_await PointTo(player::PopupType::DailyLoginReward);
}
Task<> MainMenuController::OpenUnclaimedBeginnersTrialRewards() {
    // PointTo runs only if there is something to claim, and the screen opens only on a Yes.
    if (_beginnersTrialSubsystem->HasClaimableRewards()
        && co_await PointTo(player::PopupType::UnclaimedBeginnersTrialRewards))
        Open(MainMenuFunction::BeginnersTrial);
}

bool MainMenuController::isNew() const {
    const auto now = library().single<communication::CommunicationSubsystem>().GetServerTimeCached();
    return now - _profileSubsystem->profile().memberSince < std::chrono::hours(6);
}

Task<> MainMenuController::TellWhatWaits() {
    constexpr auto told = "WHAT_WAITS_TOLD";
    constexpr int from = 3, before = 8;    // matches
    const int matches = _profileSubsystem->profile().matchesPlayed;
    auto showing = _showing.take();
    // Meant for 3 to 7 matches within the first six hours. PointTo turns new players away, so the
    // two don't meet in one evening's first steps.
    if (!showing || !isNew() || matches < from || matches >= before || _profileSubsystem->prefs().GetBool(told))
        co_return;
    // Stored before the popup shows, so closing the game while it is open doesn't bring it back.
    _profileSubsystem->prefs().SetBool(told, true).forget();
    ++_greetings;
    co_await ui::UIInstancer::Instance()->SpawnPopup(library().get("Greetings/WhatWaits")).Show();
}

Task<> MainMenuController::ShowLootDrop() {
    const auto drops = _matchSubsystem->lastLootDrops();
    // Reads the flag and resets it in one step, so a drop seen elsewhere silences this entry only
    // and not the next.
    const bool isSeen = std::exchange(Application::current().get<items::SeenLoot>().isSeen, false);
    _matchSubsystem->SetLootDrop({});    // it is never shown twice
    if (!drops || isSeen) co_return;
    auto found = rewards::NotificationRewards::From(*drops, *_itemSubsystem);
    if (!found) co_return;
    ++_greetings;
    co_await player::playerMessages().ShowRewards(*found);
}

Task<> MainMenuController::RequestReviewAfterRankUp() {
    // The win is used up here even with too few stars; a later entry needs a new one. Three stars
    // are the least that ask.
    bool hasWon = std::exchange(_matchSubsystem->matchWon, false);
    if (hasWon && _profileSubsystem->profile().rankingStars > 2) co_await _storesSubsystem->RequestReview();
}

}
