#pragma once

#include "game/Core/Quests/QuestSubsystem.h"

namespace tindlewick::quests {

inline float Share(const Quest& quest) { return float(quest.completion) / float(std::max(quest.maxCompletion, 1)); }

/// Of those that run the one that has come furthest; of those that haven't begun, the shortest.
inline const Quest* Nearest(const std::vector<Quest>& quests) {
    auto height = [](const Quest& it) { return std::pair(Share(it), it.completion - it.maxCompletion); };
    const Quest* nearest = nullptr;
    for (auto& quest : quests)
        if (quest.IsRunning() && (!nearest || height(quest) > height(*nearest))) nearest = &quest;
    return nearest;
}

}
