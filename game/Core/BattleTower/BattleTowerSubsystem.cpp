/*
 * Keeps the player's tower profile, the leaderboard and the history as the server last told them,
 * and carries out the player's operations. Read fills all three, at the request of LoadData or of
 * the base class. Operations go through Do, which reads again afterwards and judges by the profile
 * whether a failed call took effect after all. Questions through Ask return their answer without
 * storing it. Attempts, rerolls and crystals are calculated from the stored profile and the time
 * given.
 */
#include "game/Core/BattleTower/BattleTowerSubsystem.h"

#include "engine/base/Collections.h"
#include "game/Core/Assets/AssetsSubsystem.h"
#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::battletower {

DATA_ASSET(BattleTowerSubsystem, communication::PlayerStore)

using assets::AssetsSubsystem;

namespace {
constexpr int pageSize = 50, historyLength = 20, recentBattles = 3;
}

void BattleTowerSubsystem::Setup() {
    PlayerStore::Setup();
    Follow(wire::RewardSourceType::BattleTower);
    _listening.on(server().OnBattleTowerPositionUpdate, this, &BattleTowerSubsystem::HandlePositionUpdate);
}

void BattleTowerSubsystem::HandlePositionUpdate(const wire::BattleTowerPositionUpdateNotification& update) {
    // Position updates that don't name this player cause no reading.
    if (Contains(update.entries, _profileSubsystem->profile().userId, &wire::BattleTowerPositionUpdateEntry::userId))
        KeepUp().forget();
}

Task<> BattleTowerSubsystem::Read() {
    const int asked = _answers.ask();
    auto leaderboardAnswer = rpc().ReadBattleTowerLeaderboard(pageSize);
    auto historyAnswer = rpc().GetBattleTowerHistory(historyLength, newest());
    auto profile = co_await rpc().GetBattleTowerProfile();
    auto leaderboard = co_await leaderboardAnswer;
    auto history = co_await historyAnswer;
    // Nothing is stored before all three answers are in, so they change together, and a failure
    // leaves the old ones. An answer overtaken by a later question is dropped.
    if (!_answers.isNews(asked)) co_return;
    _battleTowerProfile = std::move(profile);
    _leaderboardEntries = std::move(leaderboard);
    _history = std::move(history);
}

void BattleTowerSubsystem::CleanUp() {
    _battleTowerProfile = {};
    _leaderboardEntries.clear();
    _history.clear();
}

// A failure is shown here and not passed on, so callers can't tell it from success; OnRefreshed is
// then not raised.
Task<> BattleTowerSubsystem::LoadData(bool withRefresh) {
    co_await _signedIn.join();
    try {
        co_await Read();
        if (withRefresh) OnRefreshed();
    } catch (const std::exception&) { ShowFailure(std::current_exception()); }
}

std::vector<BattleTowerHistoryEntry> BattleTowerSubsystem::GetRecentBattles() const {
    // The smaller number guards a short history: with two battles, two are returned.
    return {_history.begin(), _history.begin() + std::min<std::ptrdiff_t>(std::ssize(_history), recentBattles)};
}
bool BattleTowerSubsystem::IsLaunched() const {
    return now() > UtcTime(std::chrono::milliseconds(_configSubsystem->battleTower().launchStartDate));
}

// A device whose clock is slow would miss the last battles.
UtcTime BattleTowerSubsystem::newest() const { return now() + std::chrono::days(1); }

// ---- what is read for one question
template <class T> Task<std::vector<T>> BattleTowerSubsystem::Ask(Task<std::vector<T>> question) {
    co_await _signedIn.join();
    // Awaited inside the try, so that a failure is caught here. The caller then gets an empty
    // list, just as when there are no entries.
    try {
        co_return co_await question;
    } catch (const std::exception&) { ShowFailure(std::current_exception()); }
    co_return {};
}
Task<std::vector<BattleTowerLeaderboardEntry>> BattleTowerSubsystem::GetChallenges() {
    return Ask(rpc().GetBattleTowerChallengableUsers());
}
Task<std::vector<BattleTowerLeaderboardEntry>> BattleTowerSubsystem::GetLeaderboardEntries() {
    return Ask(rpc().ReadBattleTowerLeaderboard(pageSize));
}
Task<std::vector<BattleTowerHistoryEntry>> BattleTowerSubsystem::GetHistory() {
    return Ask(rpc().GetBattleTowerHistory(historyLength, newest()));
}

// ---- what is done
// Each raises something, by which one knows whether it was done although its answer was lost.
Task<> BattleTowerSubsystem::Do(Task<> operation, Measure raised, Crystals moves, Event<>* done) {
    co_await _signedIn.join();
    auto working = _working.take();
    // Calculated anew at each call, as both the profile and the time move on. Without a profile it
    // counts as 0.
    auto height = [&] { return _battleTowerProfile ? raised(*_battleTowerProfile, now()) : 0; };
    const int before = height();
    // Kept for later because C++ allows no co_await inside a catch block.
    std::exception_ptr failure;
    try {
        co_await operation;
        // LoadData raises OnRefreshed itself when that is the event wanted, which is why the last
        // line leaves it out.
        co_await LoadData(done == &OnRefreshed);
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) {
        _answers.ask();    // what is on its way was asked for too early
        KeepUp().forget();
        co_await Until([this] { return !_answers.isBehind(); });
        // The newly read profile decides. With 2 attempts before a purchase whose answer was lost,
        // 3 now mean that it succeeded and the code goes on; 2 mean that it failed, and the error
        // is shown.
        if (height() <= before) {
            player::playerMessages().ShowErrorMessage(failure);
            co_return;
        }
    }
    // Awaited before the event, so that its listeners come after the profile has been asked to
    // catch up with the crystals.
    if (moves == Crystals::Move) co_await ToPromise(_profileSubsystem->KeepUp());
    if (done != &OnRefreshed) (*done)();
}

using Own = wire::GetBattleTowerProfileResponse;

Task<> BattleTowerSubsystem::RegisterBattleTower() {
    // The measure goes from 0 to 1 with the registration.
    return Do(
        rpc().RegisterBattleTower(), [](const Own& own, UtcTime) { return int(own.registered); }, Crystals::Stay,
        &OnRefreshed);
}
Task<> BattleTowerSubsystem::RerollChallenges() {
    // Rerolls become fewer, so the count is negated to make success a rise: from 3 to 2 is from -3
    // to -2.
    auto spent = [](const Own& own, UtcTime now) {
        return -CalculateLimitedResource(own.rerolls, own.maxRerolls, own.rerollStart, own.rerollRefreshRate, now);
    };
    return Do(rpc().RerollBattleTowerChallenge(), spent, Crystals::Stay, &OnChallengeRerolled);
}
Task<> BattleTowerSubsystem::AddBattleTowerTicket() {
    auto tickets = [](const Own& own, UtcTime now) {
        return CalculateLimitedResource(own.attempts, own.maxAttempts, own.attemptStart, own.attemptRefreshRate, now);
    };
    return Do(rpc().BuyBattleTowerAttempt(), tickets, Crystals::Move, &OnChallengeTicketAdded);
}
Task<> BattleTowerSubsystem::ClaimCrystalRewards() {
    // The lambda takes the subsystem as a parameter because a coroutine keeps its parameters but
    // not its lambda's captures. It also drops the response, as Do expects a task without a
    // result.
    auto claim = [](Ref<BattleTowerSubsystem> self) -> Task<> { co_await self->rpc().ClaimBattleTowerRewards(); };
    // Negated, since claiming lowers the amount: from 120 to 0 is a rise from -120 to 0. A Measure
    // is a plain function pointer and can't capture the configuration, so 0 stands for the start
    // date and earnStart alone counts.
    auto taken = [](const Own& own, UtcTime now) { return -CalculateProducedRewards(own, 0, now); };
    return Do(claim(this), taken, Crystals::Move, &OnCrystalRewardClaimed);
}

// ---- what grows by itself
int BattleTowerSubsystem::CalculateLimitedResource(float startValue, int maxValue, std::int64_t startTime,
                                                   std::int64_t refreshRate, UtcTime now) {
    return AssetsSubsystem::CalculateLimitedResource(startValue, maxValue, startTime, refreshRate, now);
}
std::chrono::milliseconds BattleTowerSubsystem::CalculateRefreshTime(float startValue, int maxValue,
                                                                     std::int64_t startTime, std::int64_t refreshRate,
                                                                     UtcTime now) {
    return AssetsSubsystem::CalculateRefreshTime(startValue, maxValue, startTime, refreshRate, now);
}
int BattleTowerSubsystem::CalculateProducedRewards(const wire::GetBattleTowerProfileResponse& profile,
                                                   std::int64_t rewardStartDate, UtcTime now) {
    // Earning begins at the later of the two dates, both in milliseconds.
    const auto start = std::max(rewardStartDate, profile.earnStart);
    const double days = double(now.time_since_epoch().count() - start) / 1000 / 60 / 60 / 24;
    const double room = float(profile.earnLimit) - profile.savedEarnings;
    // Saved crystals stay, and growth fills the room up to the limit. At 10 a day with 20 saved
    // and a limit of 100, 2.5 days give 45 and 10 days give 100. Before the start the days are
    // negative, the growth counts as 0 and 20 remain. Fractions are cut off.
    return int(std::max(std::min(days * profile.earnRatePerDay, room), 0.) + profile.savedEarnings);
}
int BattleTowerSubsystem::GetProducedBattleTowerRewards(UtcTime now) const {
    if (!_battleTowerProfile) return 0;
    return CalculateProducedRewards(*_battleTowerProfile, _configSubsystem->battleTower().rewardStartDate, now);
}

}
