#pragma once

#include "protocol/Items.h"
#include "protocol/Rewards.h"

namespace tindlewick::items {
class ItemSubsystem;
}
namespace tindlewick::rewards {

struct ChestReward {
    items::ItemType itemType;
    int amount = 0;
    bool nonNft = false;
};

struct DustReward {
    items::Rarity rarity{};
    int amount = 0;
};

struct MiscReward {
    wire::RewardType rewardType{};
    wire::BoosterType boosterType{};
    assets::EnergyType energyType{};
    int amount = 0;
};

/// What a player has received, sorted as every screen shows it.
struct NotificationRewards {
    std::vector<ChestReward> chests;
    std::vector<items::Item> items;
    std::vector<DustReward> dusts;
    std::vector<wire::BoosterReward> boosters;
    std::vector<MiscReward> miscRewards;

    bool isEmpty() const {
        return chests.empty() && items.empty() && dusts.empty() && boosters.empty() && miscRewards.empty();
    }
    int count() const {    ///< of the cards that show it
        return int(chests.size() + items.size() + dusts.size() + boosters.size() + miscRewards.size());
    }
    void Add(const NotificationRewards& more);    ///< what is there already becomes more of it
    /// None of a reward without anything in it. Things of a kind that the catalogue lacks are left out.
    static std::optional<NotificationRewards> From(const wire::ReceivedReward& reward,
                                                   const items::ItemSubsystem& itemSubsystem);
};

}
