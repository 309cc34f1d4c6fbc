#pragma once

#include "game/Core/Audio/SoundEffect.h"
#include "game/Kit/Items/RewardController.h"

namespace tindlewick::items {

/// Whether the result has shown what its match gave: then the hub needn't.
struct SeenLoot {
    bool isSeen = false;
};

/// Shows what the player has just received, until it is closed: one thing large, many in a grid that scrolls. One after
/// the other they fly out of the light in the middle and land; the best one comes last, after a moment of its own.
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
    bool hasLanded() const { return _flying == 0; }    ///< everything that was received
    void Hurry();                                      ///< lets all land at once
    void Close();
    Event<> OnClose;    ///< also when it goes with its scene

private:
    void Created() override;
    void Destroyed() override;
    void fit(int count);
    Task<> reveal();
    Task<> wait(float seconds);
    Task<> fly(Ref<RewardController> reward, bool isBest, int show);
    void land(RewardController& reward, bool isBest);

    Ref<RewardBox> _singleReward, _rewards;
    Ref<ScrollView> _multiScrollRect;
    Ref<Rect> _panel;
    Ref<kit::Shine> _shine;
    Asset<SceneObject> _comet, _landing;
    Map<Rarity, Asset<audio::SoundEffectDefinition>> _raritySounds;
    Asset<audio::SoundEffectDefinition> _flySound, _goldSound;
    float _firstDelay = 0.2f, _gap = 0.13f, _flyDuration = 0.26f, _bestDelay = 0.4f;
    FIELDS(OnClose, _singleReward, _rewards, _multiScrollRect, _panel, _shine, _comet, _landing, _raritySounds,
           _flySound, _goldSound, _firstDelay, _gap, _flyDuration, _bestDelay)
    OPERATIONS(Close, Hurry)
    Latest _revealing;
    int _flying = 0, _show = 0;    // _show: the newest, if it is told twice what to show
    bool _isClosed = false, _isHurried = false;
};

}
