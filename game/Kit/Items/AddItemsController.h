#pragma once

#include "game/Kit/Items/RewardShow.h"
#include "game/Kit/Items/WearFinds.h"

namespace tindlewick::items {

/// Whether the result has shown what its match gave: then the hub needn't.
struct SeenLoot {
    bool isSeen = false;
};

/// Shows what the player has just received, until it is closed: one thing large, many in a grid that scrolls.
/// Stores ask for it by playerMessages().ShowRewards.
class AddItemsController : public Component {
public:
    void InitRewards(const rewards::NotificationRewards& rewards);
    void Init(std::vector<Item> items) { InitRewards({.items = std::move(items)}); }
    void Init(ItemType type, int amount, bool nonNft) { InitRewards({.chests = {{type, amount, nonNft}}}); }
    void InitDust(Rarity rarity, int amount) { InitRewards({.dusts = {{rarity, amount}}}); }
    void InitMisc(MiscReward miscReward, int amount);
    void InitBooster(wire::BoosterReward boosterReward) { InitRewards({.boosters = {boosterReward}}); }
    const RewardBox& shown() const { return _singleReward->isActive() ? *_singleReward : *_rewards; }
    void Close();
    Event<> OnClose;    ///< also when it goes with its scene

private:
    void Destroyed() override;
    void ShowBest(const rewards::NotificationRewards& rewards);
    void ShowRows(const rewards::NotificationRewards& rewards);
    float across(int count) const;

    Ref<RewardBox> _singleReward, _rewards;
    Ref<ScrollView> _multiScrollRect;
    Ref<Rect> _panel;
    Ref<RewardShow> _show;
    Ref<WearFinds> _wear;
    FIELDS(OnClose, _singleReward, _rewards, _multiScrollRect, _panel, _show, _wear)
    OPERATIONS(Close)
    bool _isClosed = false;
};

}
