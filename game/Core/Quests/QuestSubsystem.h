#pragma once

#include "game/Core/Communication/CommunicationSubsystem.h"
#include "game/Core/Events/EventHub.h"

namespace tindlewick::quests {

using wire::QuestInterval;

struct Quest : wire::NakamaQuest {
    bool IsClaimable() const { return !completed && completion >= maxCompletion; }
    bool IsRunning() const { return !completed && completion < maxCompletion; }
};

/// The player's quests as the server last told them: of each group the next one to reach.
class QuestSubsystem : public ScriptableObjectSubsystem {
public:
    Task<> LoadData(bool invokeEvent);
    std::vector<Quest> GetQuests(QuestInterval interval) const;
    bool HasClaimableQuests() const { return std::ranges::any_of(_quests, &Quest::IsClaimable); }
    bool HasUnfinishedQuest(QuestInterval interval) const;    ///< or one that wasn't claimed
    Event<> OnQuestsLoaded;

    void Setup() override;
    void Dispose() override;

private:
    Task<> Load() { return LoadData(true); }
    void CleanUp() { _quests.clear(); }

    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<events::EventHub> _eventHub;
    FIELDS(_communicationSubsystem, _eventHub)

    std::vector<Quest> _quests;
    Scope _listening;
};

}
