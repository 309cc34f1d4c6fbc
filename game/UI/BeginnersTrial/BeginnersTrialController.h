#pragma once

#include "game/Core/BeginnersTrial/BeginnersTrialSubsystem.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Kit/Items/ItemPools.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/PreviewProgressBar.h"
#include "game/Kit/TabController.h"

namespace tindlewick::trial {

using items::Category;

struct BeginnersTrialMission {
    int RequiredMatchesPlayed = 0, Index = 0;    ///< its place in the track
    wire::RewardClaimState State{};
    items::Item Item;
};
using Missions = std::vector<BeginnersTrialMission>;

class BeginnersTrialTabController : public kit::TabController<Category> {
public:
    void ChangeTo(Category key) override {
        if (key == GetCurrentKey()) return;
        MoveToKeyTransform(key);
        FireChangeKey(key);
    }
};

// ---- the rows ----------------------------------------------------------------------------------------------------

/// An item, and for how many matches it is given. Those that are claimed need no more than this.
class MissionController : public Component {
public:
    virtual void Init(const BeginnersTrialMission& mission);

protected:
    Asset<profile::ProfileSubsystem> ProfileSubsystem;
    BeginnersTrialMission Mission;

private:
    Asset<appearances::ItemsConfig> _itemsConfig;
    Ref<items::UniversalItemElement> _rewardItemController;
    Ref<Text> MissionDescriptionText, MissionNameTextEvent;
    Map<items::PawnType, LocalizedString> TypeTranslations;

protected:
    FIELDS(ProfileSubsystem, _itemsConfig, _rewardItemController, MissionDescriptionText, MissionNameTextEvent,
           TypeTranslations)
};

class ClaimableMissionController : public MissionController {
public:
    Task<> Claim();
    Event<> OnClaimed;

private:
    Asset<BeginnersTrialSubsystem> _beginnersTrialSubsystem;
    Ref<loading::Loadable> _claimLoadable;
    FIELDS_OF(MissionController, _beginnersTrialSubsystem, _claimLoadable)
    OPERATIONS(Claim)
    Busy _claiming;
};

/// More matches are to be played for it.
class OpenMissionController : public MissionController {
public:
    void Init(const BeginnersTrialMission& mission) override;

private:
    Ref<Text> _progressText;
    Ref<kit::PreviewProgressBar> _missionProgress;
    FIELDS_OF(MissionController, _progressText, _missionProgress)
};

/// The missions of one slot, in the track's order.
class BeginnersTrialMissionController : public Component {
public:
    void Init(Category slot);
    void Refresh() { Init(_currentItemSlot); }
    Event<const Missions&> OnMissionUpdate;    ///< all of them, whatever their slot

private:
    void BuildMissions(Category slot, const std::vector<wire::BeginnersTrialReward>& rewards);
    const SceneObject& GetMissionPrefab(const BeginnersTrialMission& mission) const;

    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<BeginnersTrialSubsystem> _beginnersTrialSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Ref<SceneObject> _missionListContainer;
    Asset<SceneObject> _claimableMissionPrefab, _completedMissionPrefab, _isRunningMissionPrefab;
    FIELDS(_profileSubsystem, _beginnersTrialSubsystem, _itemSubsystem, _missionListContainer, _claimableMissionPrefab,
           _completedMissionPrefab, _isRunningMissionPrefab)
    Category _currentItemSlot = Category::Weapon;
    std::vector<Ref<SceneObject>> _rows;
};

// ---- around them -------------------------------------------------------------------------------------------------

/// On a tab: how much of its slot is claimed. It is locked until all of the slot before it are.
class BeginnersTrialMissionTabButton : public Component {
public:
    void Init(const Missions& missions);

private:
    void Created() override;
    Asset<BeginnersTrialSubsystem> _beginnersTrialSubsystem;
    Maybe<BeginnersTrialMissionController> _missionListController;    // always, on the screen
    Ref<Text> _text;
    Ref<Toggle> _toggle;
    Ref<SceneObject> _checkImage, _lockedContainer, _notificationBadge;
    Category _itemSlot{}, _previousItemSlot = Category::Miscellaneous;    // Miscellaneous: none
    FIELDS(_beginnersTrialSubsystem, _missionListController, _text, _toggle, _checkImage, _lockedContainer,
           _notificationBadge, _itemSlot, _previousItemSlot)
};

/// The special item of the slot, for each class.
class BeginnersTrialTopLevelMissionController : public Component {
public:
    void Init(Category itemSlot);

private:
    Asset<items::ItemSubsystem> _itemSubsystem;
    Map<items::PawnType, Ref<items::UniversalItemElement>> _rewardItemController;
    Ref<Text> _itemSlotLocalization;
    Map<Category, LocalizedString> _itemSlotTranslations;
    FIELDS(_itemSubsystem, _rewardItemController, _itemSlotLocalization, _itemSlotTranslations)
};

/// The trial on its tile in the hub, until all of it is claimed.
class BeginnersTrialMiniController : public Component {
public:
    void Init();
    void Open();

private:
    Task<> Start() override;
    Asset<BeginnersTrialSubsystem> _beginnersTrialSubsystem;
    Ref<Text> _progressText;
    Ref<SceneObject> _notificationBadge;
    FIELDS(_beginnersTrialSubsystem, _progressText, _notificationBadge)
    OPERATIONS(Open)
};

/// Items for the first matches of a new player.
class BeginnersTrialController : public Component {
public:
    void HandleKeyChange(Category key);

private:
    Task<> Start() override;
    Asset<BeginnersTrialSubsystem> _beginnersTrialSubsystem;
    Ref<BeginnersTrialTabController> _tabController;
    Ref<BeginnersTrialMissionController> _missionListController;
    Ref<BeginnersTrialTopLevelMissionController> _topLevelController;
    FIELDS(_beginnersTrialSubsystem, _tabController, _missionListController, _topLevelController)
};

}
