#pragma once

#include "game/Core/Communication/PlayerStore.h"
#include "game/Core/Items/ItemSubsystem.h"

namespace tindlewick::quests {

using wire::QuestGroup, wire::QuestInterval;

struct Quest : wire::NakamaQuest {
    bool IsClaimable() const { return !completed && completion >= maxCompletion; }
    bool IsRunning() const { return !completed && completion < maxCompletion; }
    UtcTime TimeLimit() const { return UtcTime(std::chrono::seconds(timeLimit)); }    ///< the end of its day or week
};

/// The player's quests as the server last told them: of each group the next one to reach.
class QuestSubsystem : public communication::PlayerStore {
public:
    Task<> LoadData(bool invokeEvent);

    std::vector<Quest> GetQuests(QuestInterval interval) const;
    /// The one that counts the others of its day or week, and stands apart from them.
    bool QuestIsTopLevel(QuestInterval interval, const Quest& quest) const;
    bool HasClaimableQuests(QuestInterval interval) const;
    bool HasClaimableQuests() const { return std::ranges::any_of(_quests, &Quest::IsClaimable); }
    bool HasUnfinishedQuest(QuestInterval interval) const;    ///< or one that wasn't claimed
    bool DailyRerolled() const { return _dailyRerolled; }     ///< today's exchange is used up
    bool WeeklyRerolled() const { return _weeklyRerolled; }

    Task<> CompleteQuest(Quest quest);    ///< shows why it failed, and fails
    /// The same for a card that hides itself meanwhile: its quests change after `hidden`, and a refusal is only shown.
    Task<> CompleteQuest(Quest quest, Promise<> hidden);
    Task<std::optional<Quest>> RerollQuest(QuestInterval interval, QuestGroup questGroup);    ///< none when it failed

    Event<> OnQuestsLoaded, OnQuestCompleted;

    void Setup() override;

private:
    Task<> Read() override;
    void TellLoaded() override { OnQuestsLoaded(); }
    void CleanUp() override;

    Asset<items::ItemSubsystem> _itemSubsystem;
    Map<QuestInterval, QuestGroup> _topLevelQuestIntervalConfig;
    FIELDS(_itemSubsystem, _topLevelQuestIntervalConfig)

    std::vector<Quest> _quests;
    bool _dailyRerolled = false, _weeklyRerolled = false;
};

}
