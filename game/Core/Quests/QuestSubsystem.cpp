#include "game/Core/Quests/QuestSubsystem.h"

namespace tindlewick::quests {

DATA_ASSET(QuestSubsystem, ScriptableObjectSubsystem)

void QuestSubsystem::Setup() {
    ScriptableObjectSubsystem::Setup();
    auto& server = _communicationSubsystem->nakama().notifications();
    _listening.end();
    _listening.on(_eventHub->OnUserLoggedOut, this, &QuestSubsystem::CleanUp);
    _listening.on(server.OnDayChange, this, &QuestSubsystem::Load);
    _listening.on(server.OnSeasonChange, this, &QuestSubsystem::Load);
}

void QuestSubsystem::Dispose() {
    ScriptableObjectSubsystem::Dispose();
    _listening.end();
    CleanUp();
}

std::vector<Quest> QuestSubsystem::GetQuests(QuestInterval interval) const {
    std::vector<Quest> quests;
    std::ranges::copy_if(_quests, std::back_inserter(quests), [&](auto& quest) { return quest.interval == interval; });
    return quests;
}

bool QuestSubsystem::HasUnfinishedQuest(QuestInterval interval) const {
    return std::ranges::any_of(_quests, [&](auto& quest) { return quest.interval == interval && !quest.completed; });
}

Task<> QuestSubsystem::LoadData(bool invokeEvent) {
    auto answer = co_await _communicationSubsystem->nakama().rpc().ReadAllQuest();
    std::vector<Quest> next;    // overlapping loads: the later answer counts as a whole
    for (auto& quest : answer.quests) {
        auto known = std::ranges::find(next, quest.group, &Quest::group);
        if (known == next.end()) next.push_back({quest});
        else if (std::pair(quest.completed, quest.maxCompletion) < std::pair(known->completed, known->maxCompletion))
            *known = {quest};
    }
    _quests = std::move(next);
    if (invokeEvent) OnQuestsLoaded();
}

}
