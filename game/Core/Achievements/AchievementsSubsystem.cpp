/*
 * Keeps the player's achievements as one grouped list and tells their progress. Read fetches the
 * list and numbers its steps, the getters filter or search it, and a claim loads it anew. A
 * progress notification changes the list at once, but is told through a queue that ProcessQueue
 * empties one by one, with a pause after each. The start of a match narrows that queue to what was
 * unlocked, and its coming end closes it until OpenNotificationQueue is called.
 */
#include "game/Core/Achievements/AchievementsSubsystem.h"

#include "engine/base/Collections.h"
#include "engine/base/Enums.h"
#include "game/Core/Player/Analytics.h"

namespace tindlewick::achievements {

DATA_ASSET(AchievementsSubsystem, communication::PlayerStore)

namespace {

constexpr int pageSize = 200;

// Those of one category stand together, and in it those of one kind, in the order in which they appeared first.
std::vector<Achievement> grouped(const std::vector<Achievement>& all) {
    Map<AchievementCategory, Map<AchievementGroup, std::vector<Achievement>>> groups;
    for (auto& it : all) groups.slot(it.category).slot(it.type).push_back(it);
    std::vector<Achievement> sorted;
    for (auto& [category, kinds] : groups)
        for (auto& [kind, steps] : kinds)
            for (auto& it : steps) {
                // The number is the place within the kind, read from the address in the vector:
                // three steps become 1, 2 and 3, each with maxInGroup 3. It follows the difficulty
                // only because Read sorts by maxRequired before it calls this.
                it.step = int(&it - steps.data()) + 1;
                it.maxInGroup = int(steps.size());
                sorted.push_back(std::move(it));
            }
    return sorted;
}

// A better rank in the tower is a smaller number: there is no half of the way.
float nearness(const Achievement& it) {
    if (it.type == AchievementGroup::ReachBattleTowerRank) return it.progress >= it.maxRequired;
    return it.progressPercent();
}

}

void AchievementsSubsystem::Setup() {
    PlayerStore::Setup();
    auto& nakama = _communicationSubsystem->nakama();
    _listening.on(server().OnAchievementProgress, this, &AchievementsSubsystem::HandleAchievementProgress);
    _listening.on(nakama.gameplay().OnMatchStart, this, &AchievementsSubsystem::HandleMatchStart);
    _listening.on(_matchSubsystem->OnMatchPreEnd, this, &AchievementsSubsystem::HandleMatchPreEnd);
    Follow(wire::RewardSourceType::Achievements);
}

Task<> AchievementsSubsystem::Read() {
    const int asked = _answers.ask();
    auto answer = co_await rpc().ReadAchievements(pageSize);
    // The number drawn before the wait tells whether this answer still counts. If not, the list
    // stays as it is.
    if (!_answers.isNews(asked)) co_return;
    // Has to come before grouped, which keeps the order it is given; steps with the same
    // requirement stay as the server sent them.
    stableSort(answer, [](auto& a, auto& b) { return a.maxRequired < b.maxRequired; });
    _achievements = grouped(answer);
}

void AchievementsSubsystem::CleanUp() {
    _achievements.clear();
    _notificationQueue.clear();
}

Task<> AchievementsSubsystem::LoadData(bool invokeEvent) {
    co_await _signedIn.join();
    co_await Read();
    // Told even if Read dropped its answer; a Read that throws skips it.
    if (invokeEvent) OnAchievementsLoaded();
}

std::vector<Achievement> AchievementsSubsystem::GetAchievements(AchievementCategory category,
                                                                AchievementGroup type) const {
    std::vector<Achievement> steps;
    std::ranges::copy_if(_achievements, std::back_inserter(steps),
                         [&](auto& it) { return it.category == category && it.type == type; });
    return steps;
}

std::vector<Achievement> AchievementsSubsystem::GetAchievementsByCategory(AchievementCategory category) const {
    std::vector<Achievement> steps;
    std::ranges::copy_if(_achievements, std::back_inserter(steps), [&](auto& it) { return it.category == category; });
    // Pairs compare from the left: unclaimed (false) comes before claimed (true), and the minus
    // puts the greater nearness first, so (false, -0.8) stands before (false, -0.3).
    auto place = [](const Achievement& it) { return std::pair(it.isClaimed(), -nearness(it)); };
    stableSort(steps, [&](auto& a, auto& b) { return place(a) < place(b); });
    return steps;
}

std::vector<AchievementCategory> AchievementsSubsystem::GetClaimableCategories() const {
    std::vector<AchievementCategory> categories;
    // Categories come in the order of the list, each once however many of its steps can be
    // claimed.
    for (auto& it : _achievements)
        if (it.isClaimable() && !Contains(categories, it.category)) categories.push_back(it.category);
    return categories;
}

std::optional<Achievement> AchievementsSubsystem::FirstClaimable() const {
    auto found = std::ranges::find_if(_achievements, &Achievement::isClaimable);
    return found == _achievements.end() ? std::nullopt : std::optional(*found);
}

std::string AchievementsSubsystem::GetCategoryName(AchievementCategory category) const {
    auto* name = _achievementCategories.find(category);
    return name ? name->GetValue() : "";
}

Task<> AchievementsSubsystem::ClaimAchievement(Achievement achievement) {
    co_await _signedIn.join();
    auto working = _working.take();
    try {
        co_await rpc().ClaimAchievement(achievement);
        analytics::LogEvent("achievement_claimed", {{"achievement_type", nameOf(achievement.type)},
                                                    {"achievement_category", nameOf(achievement.category)},
                                                    {"achievement_step", std::to_string(achievement.step)}});
        co_await LoadData(true);
    } catch (const std::exception&) {
        // A failed reload ends up here too, when the claim itself has already gone through and
        // been logged. The caller gets the exception in either case.
        KeepUpAfter(std::current_exception());
        throw;
    }
}

// ---- progress ----------------------------------------------------------------------------------------------------
void AchievementsSubsystem::HandleAchievementProgress(const AchievementProgressNotification& notification) {
    // One score serves all steps of its type, each capped at its own requirement: 30 turns steps
    // of 10, 25 and 50 into 10, 25 and 30. This happens even if the notification isn't told below.
    for (auto& it : _achievements)
        if (it.type == notification.type) it.progress = std::min(notification.score, it.maxRequired);

    const bool isInMatch = _matchSubsystem->isPlaying() || _matchSubsystem->match();
    if (notification.unlocked && !isInMatch) KeepUp().forget();    // after a match the hub does so
    // An open queue takes everything, a closed one only what was unlocked, and that only with
    // _allowCompleted. During a match mere progress is dropped even if the queue is open.
    const bool isOpen = !_queueClosed || (_allowCompleted && notification.unlocked);
    if (!isOpen || (isInMatch && !notification.unlocked)) return;
    _notificationQueue.push_back(notification);
    ProcessQueue().forget();
}

void AchievementsSubsystem::OpenNotificationQueue() { _queueClosed = false; }
// Concerns only what arrives from now on: entries already queued are still told. The flag has no
// effect while the queue is open.
void AchievementsSubsystem::CloseNotificationQueue(bool allowCompleted) {
    _queueClosed = true;
    _allowCompleted = allowCompleted;
}

Task<> AchievementsSubsystem::ProcessQueue() {
    co_await _signedIn.join();
    auto processing = _processing.take();
    // One loop at a time keeps the pauses between notifications. Whoever comes second can leave,
    // since the running loop looks at the queue again after each pause.
    if (!processing) co_return;
    while (!_notificationQueue.empty()) {
        auto notification = _notificationQueue.front();
        // Taken out before it is told, so that listeners may cause the queue to grow or be cleared
        // without touching this copy.
        _notificationQueue.pop_front();
        auto told = std::ranges::find_if(
            _achievements, [&](auto& it) { return it.type == notification.type && it.id == notification.id; });
        // The list no longer has this step, or never had it: skipped without a pause.
        if (told == _achievements.end()) continue;
        OnAchievementsProgressed(*told, notification);
        co_await Delay(_queueDelay);
    }
}

}
