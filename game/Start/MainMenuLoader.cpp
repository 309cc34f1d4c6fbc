/*
 * Fills the hub's stores by going through a table of steps, one at a time, and then adds the scene
 * and music of the hour. Each step is repeated until it succeeds, though all but the profile are
 * given up after enough refusals. Opening the hub clears the match state first, while a reconnect
 * runs the same loading without that. _loading marks a run in progress and keeps a reconnect from
 * starting another.
 */
#include "game/Start/MainMenuLoader.h"

#include "engine/base/PerfTimer.h"
#include "game/Core/Scenes/LevelController.h"
#include "game/Start/TitleController.h"

namespace tindlewick::scenes {

COMPONENT(MainMenuController, SceneController)

// In the order in which they build on each other.
const MainMenuController::Step MainMenuController::steps[] = {
    {"MainmenuLoader ProfileSubsystem took ",
     [](Ref<MainMenuController> self) { return self->_profileSubsystem->RefreshProfile(); }},
    {"MainmenuLoader ItemSubsystem took ",
     [](Ref<MainMenuController> self) -> Task<> {
         // Item data is loaded once and then kept. HandleOnReconnect resets the mark, so that it
         // is fetched again.
         if (!self->_itemSubsystem->DataLoaded()) co_await self->_itemSubsystem->LoadData();
     }},
    {"MainmenuLoader ArmorySubsystem took ",
     [](Ref<MainMenuController> self) { return self->_armorySubsystem->Refresh(); }},
    {"MainmenuLoader BattleTowerSubsystem took ",
     [](Ref<MainMenuController> self) { return self->_battleTowerSubsystem->Refresh(); }},
    {"MainmenuLoader HeroSubsystem took ",
     [](Ref<MainMenuController> self) { return self->_heroesSubsystem->Refresh(); }},
    {"MainmenuLoader QuestSubsystem took ",
     [](Ref<MainMenuController> self) { return self->_questSubsystem->Refresh(); }},
    {"MainmenuLoader SeasonSubsystem took ",
     [](Ref<MainMenuController> self) { return self->_seasonSubsystem->Refresh(); }},
    {"MainmenuLoader PurchaseSubsystem took ",
     [](Ref<MainMenuController> self) { return self->_purchaseSubsystem->Refresh(); }},
    {"MainmenuLoader RewardsSubsystem took ",
     [](Ref<MainMenuController> self) { return self->_rewardsSubsystem->Refresh(); }},
    {"MainmenuLoader AchievementSubsystem took ",
     [](Ref<MainMenuController> self) { return self->_achievementsSubsystem->Refresh(); }},
    {"MainmenuLoader AssetsSubsystem took ",
     [](Ref<MainMenuController> self) { return self->_assetsSubsystem->Refresh(); }},
    {"MainmenuLoader VipSubsystem took ", [](Ref<MainMenuController> self) { return self->_vipSubsystem->Refresh(); }},
    {"MainmenuLoader BeginnersTrialSubsystem took ",
     [](Ref<MainMenuController> self) { return self->_beginnersTrialSubsystem->Refresh(); }},
};

void MainMenuController::Enabled() {
    _watching.on(_communicationSubsystem->nakama().OnReconnect, this, &MainMenuController::HandleOnReconnect);
}

// Whoever comes here looks for no match and is in none, whatever he left behind.
Task<> MainMenuController::Load() {
    _matchSubsystem->Cleanup();
    return LoadEverything();
}

Task<> MainMenuController::LoadEverything() {
    co_await scope.join();
    logInformation("MainMenuLoader started");
    // Held until this coroutine ends, also by an exception. The planned action below and
    // HandleOnReconnect both read it.
    auto loading = _loading.take();
    // After _patience, 10,000 milliseconds unless set otherwise, the way back is offered if the
    // loading still runs. It isn't broken off by that.
    PlanAction(
        this,
        [this] {
            if (_loading) LevelController::Instance()->OfferReturn();
        },
        _patience);
    for (auto& step : steps) co_await LoadUntilItComes(&step);
    co_await LoadDaytime();
    logInformation("MainMenuLoader finished");
}

// The server itself said no: asking once more brings nothing else.
static bool isRefusal(std::exception_ptr failure) {
    constexpr int notFound = 5, unimplemented = 12;
    try {
        std::rethrow_exception(failure);
    } catch (const wire::RpcException& refusal) {
        // A wrapped failure is judged by what lies inside it. NoUser is no refusal, so it doesn't
        // use up the attempts.
        return refusal.inner ? isRefusal(refusal.inner) : refusal.code != wire::ErrorCode::NoUser;
    } catch (const net::ApiFailure& refusal) {
        return refusal.statusCode == notFound || refusal.statusCode == unimplemented;
    } catch (...) { return false; }
}

// The player has just signed out, and the hub is about to go.
static bool isSignedOut(std::exception_ptr failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const wire::RpcException& refusal) { return refusal.code == wire::ErrorCode::NoUser; } catch (...) {
        return false;
    }
}

// Without a profile there is nobody to play. All else the hub can do without, should this server not have it.
Task<> MainMenuController::LoadUntilItComes(const Step* step) {
    co_await scope.join();
    auto timer = PerfTimer::WithLog(step->timer);
    constexpr int mostRefusals = 5;
    // The first step is the profile, and its loop has no limit. Another step ends after its fifth
    // refusal and the next one begins; lost connections don't count, so they may repeat without
    // end.
    for (int refusals = 0; step == steps || refusals < mostRefusals;) {
        std::exception_ptr failure;
        try {
            co_await step->load(this);
            co_return;
        } catch (const std::exception&) { failure = std::current_exception(); }
        // Signing out makes the running requests fail as a matter of course, so that isn't logged.
        if (!isSignedOut(failure)) logFailure(failure);
        // Adds one for a refusal and nothing for any other failure.
        refusals += isRefusal(failure);
        // Keeps the repeats from flooding the server. Five refusals in a row cost one second of
        // waiting in all.
        co_await Delay(200);
    }
}

Task<> MainMenuController::LoadDaytime() {
    // A reconnect comes through here too and must not add the scene twice. The mark is set only at
    // the end, so a failed attempt can be repeated.
    if (_daytimeSceneLoaded) co_return;
    auto* found = ofThisHour(_daytimeConfig);
    if (!found) co_return;
    // A copy, so that what follows the wait doesn't depend on the entry in the list.
    const auto daytime = *found;
    co_await LevelController::Instance()->LoadAdditive(daytime.level);
    if (daytime.backgroundMusicClip)
        audio::AudioController::PlayBackground(daytime.backgroundMusicClip, daytime.backgroundMusicMixerGroup,
                                               daytime.backgroundMusicVolume);
    _daytimeSceneLoaded = true;
}

Task<> MainMenuController::HandleOnReconnect() {
    co_await _watching.join();
    logInformation("MainMenuLoader Reconnect");
    // The running load repeats its failed steps anyway. The item data is reset only after this
    // check, so it isn't dropped in the middle of that load.
    if (_loading) co_return;
    _itemSubsystem->ResetDataLoaded();
    co_await LoadEverything();    // a search goes on
}

}
