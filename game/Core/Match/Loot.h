#pragma once

#include "protocol/Rewards.h"

namespace tindlewick::match {

/// What the last match brought. It grows until the hub has shown it.
class Loot {
public:
    const std::optional<wire::ReceivedReward>& drops() const { return _drops; }
    void Add(const wire::ReceivedReward& drop) {
        if (!_drops) _drops.emplace();
        _drops->Add(drop);
    }
    void Set(std::optional<wire::ReceivedReward> drops) { _drops = std::move(drops); }

private:
    std::optional<wire::ReceivedReward> _drops;
};

}
