/*
 * Keeps the player's quests as the server tells them, and sends completions and rerolls to it.
 * Read reduces the answer to one quest for each group, and the queries work on that list. Changes
 * of day, season, items or rewards have it read anew. Completing or rerolling doesn't alter the
 * list directly: the server is told first, then everything is read again, and then the events
 * follow.
 */
#include "game/Core/Quests/QuestSubsystem.h"

namespace tindlewick::quests {

DATA_ASSET(QuestSubsystem, communication::PlayerStore)

void QuestSubsystem::Setup() {
    PlayerStore::Setup();
    _listening.on(server().OnDayChange, this, &QuestSubsystem::KeepUp);
    _listening.on(server().OnSeasonChange, this, &QuestSubsystem::KeepUp);
    // Some count what is sold, merged or opened.
    _listening.on(_itemSubsystem->OnItemsUpdated, this, &QuestSubsystem::KeepUp);
    _listening.atEnd(
        server().OnRewardsReceived.add(this, [this](const wire::RewardReceivedNotification&) { KeepUp().forget(); }));
}

Task<> QuestSubsystem::Read() {
    const int asked = _answers.ask();
    auto answer = co_await rpc().ReadAllQuest();
    // Nothing is cleared before this point, so a failed or outdated answer leaves the old quests
    // in place.
    if (!_answers.isNews(asked)) co_return;
    _quests.clear();
    for (auto& quest : answer.quests) {
        // An open quest beats a completed one, and then the smaller goal wins. Completed 5, open
        // 10 and open 20 in one group leave open 10. The group keeps the place of its first quest.
        auto known = std::ranges::find(_quests, quest.group, &Quest::group);
        if (known == _quests.end()) _quests.push_back({quest});
        else if (std::pair(quest.completed, quest.maxCompletion) < std::pair(known->completed, known->maxCompletion))
            *known = {quest};
    }
    _dailyRerolled = answer.dailyRerolled;
    _weeklyRerolled = answer.weeklyRerolled;
}

void QuestSubsystem::CleanUp() {
    _quests.clear();
    _dailyRerolled = _weeklyRerolled = false;
}

Task<> QuestSubsystem::LoadData(bool invokeEvent) {
    co_await _signedIn.join();
    co_await Read();
    if (invokeEvent) OnQuestsLoaded();
}

std::vector<Quest> QuestSubsystem::GetQuests(QuestInterval interval) const {
    std::vector<Quest> quests;
    std::ranges::copy_if(_quests, std::back_inserter(quests), [&](auto& quest) { return quest.interval == interval; });
    return quests;
}
bool QuestSubsystem::QuestIsTopLevel(QuestInterval interval, const Quest& quest) const {
    auto* group = _topLevelQuestIntervalConfig.find(interval);
    // An interval without a configured group has no top-level quest.
    return group && *group == quest.group;
}
bool QuestSubsystem::HasClaimableQuests(QuestInterval interval) const {
    return std::ranges::any_of(_quests, [&](auto& quest) { return quest.interval == interval && quest.IsClaimable(); });
}
bool QuestSubsystem::HasUnfinishedQuest(QuestInterval interval) const {
    return std::ranges::any_of(_quests, [&](auto& quest) { return quest.interval == interval && !quest.completed; });
}

Task<> QuestSubsystem::CompleteQuest(Quest quest) {
    co_await _signedIn.join();
    // Held until the coroutine ends, on failure too.
    auto working = _working.take();
    try {
        co_await rpc().CompleteQuest(quest.id, quest.type);
        // The list is renewed before OnQuestCompleted, so its listeners see the new state. If this
        // reload fails, the caller gets an exception although the server has accepted the
        // completion.
        co_await LoadData(true);
        OnQuestCompleted();
    } catch (const std::exception&) {
        ShowFailure(std::current_exception());
        throw;
    }
}

Task<> QuestSubsystem::CompleteQuest(Quest quest, Promise<> hidden) {
    co_await _signedIn.join();
    auto working = _working.take();
    try {
        co_await rpc().CompleteQuest(quest.id, quest.type);
        // The server is asked while the card is still hiding; only the change of the list waits
        // for it.
        co_await hidden;
        // Loads without OnQuestsLoaded, so OnQuestCompleted is the one event raised here.
        co_await LoadData(false);
        OnQuestCompleted();
    } catch (const std::exception&) { ShowFailure(std::current_exception()); }
}

Task<std::optional<Quest>> QuestSubsystem::RerollQuest(QuestInterval interval, QuestGroup questGroup) {
    co_await _signedIn.join();
    auto working = _working.take();
    try {
        auto answer = co_await rpc().RerollQuest(interval, questGroup);
        co_await LoadData(true);
        // The new quest comes from the reroll's own answer, not from the list. A failed reload
        // still gives none.
        co_return Quest{answer.newQuest};
    } catch (const std::exception&) { ShowFailure(std::current_exception()); }
    co_return std::nullopt;
}

}
