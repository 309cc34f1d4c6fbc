#pragma once

#include "game/Core/Services/AdsSubsystem.h"
#include "game/Kit/Items/RewardShow.h"
#include "game/Kit/Items/WearFinds.h"
#include "game/Kit/Sides/MatchWidget.h"

namespace tindlewick::results {

/// What was found in the match, and one thing more for watching a short film. Who has paid for a game without
/// advertisements gets that at once.
class LootController : public hud::MatchWidget {
public:
    void Init(std::string matchId, const wire::ReceivedReward& loot);
    Task<> Show();
    void HideInstant();
    Task<> ClaimSoulboundAdRewards();

private:
    void Created() override;
    Task<> Start() override { return {}; }
    void HandleExtraLoot();
    Task<> AddAdditionalLootDropItem();

    Asset<ads::AdsSubsystem> _adsSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Ref<OpacityGroup> _backgroundCanvas, _actionsCanvas;
    Ref<SceneObject> _rewardsContainer, _extraLootItem;
    Ref<items::RewardBox> _loot, _extraLoot;
    Ref<items::RewardShow> _show;
    Ref<kit::Shine> _light;
    Ref<items::WearFinds> _wear;
    float _lootAnimationDuration = 0.3f, _mostHeight = 620;    ///< a long list gets smaller
    FIELDS(_adsSubsystem, _profileSubsystem, _itemSubsystem, _communicationSubsystem, _backgroundCanvas, _actionsCanvas,
           _rewardsContainer, _extraLootItem, _loot, _extraLoot, _show, _light, _wear, _lootAnimationDuration,
           _mostHeight)
    OPERATIONS(ClaimSoulboundAdRewards)
    std::string _matchId;
    float _originRewardsScale = 1;
    Busy _claiming;
};

}
