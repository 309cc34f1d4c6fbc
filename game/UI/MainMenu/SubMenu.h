#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Core/Achievements/AchievementsSubsystem.h"
#include "game/Core/Items/ItemSubsystem.h"
#include "game/Core/Quests/QuestSubsystem.h"
#include "game/Core/Rewards/RewardsSubsystem.h"
#include "game/Core/Services/AdsSubsystem.h"
#include "game/Core/VIP/VIPSubsystem.h"

// The column of buttons at the left of the hub. Each knows when it is there and when something waits behind it.
namespace tindlewick::mainmenu {

/// Burns while something can be claimed, and says how many. Where that is one of the next steps, above the great
/// button, it only counts. What its data tells of leads to Init again.
class SubMenuController : public Component {
public:
    void Init();
    bool IsHighlighted() const { return waiting() > 0; }
    int Amount() const { return waiting(); }
    virtual bool IsVisible() const { return true; }
    Event<> OnShown;    ///< it has been judged anew

protected:
    Task<> Start() override;
    virtual int waiting() const { return 0; }    ///< how many things can be claimed

private:
    Sprite _backgroundImageHighlighted;    // takes the place of its own
    Maybe<SceneObject> _notifyImage;
    Maybe<Text> _amountText;
    bool _showNotifyImage = true, _isNextStep = false;
    FIELDS(_backgroundImageHighlighted, _notifyImage, _amountText, _showNotifyImage, _isNextStep)
    Sprite _backgroundImage;
};

/// Counts every chest that the player has, closed ones too. It goes where one is offered as what to do next.
class SubMenuChestsController : public SubMenuController {
public:
    bool IsVisible() const override;
    /// The first that is open. A few closed ones open first, to more of them it leads.
    Task<> StartOpenChest();

private:
    void Created() override;
    int waiting() const override { return open() + closed(); }
    int open() const;
    int closed() const;
    Task<> OpenAll();
    static constexpr int fewChests = 5;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    FIELDS(_itemSubsystem, _profileSubsystem)
    OPERATIONS(StartOpenChest)
    Busy _opening;
};

/// The booster that an advertisement brings, once a day.
class SubMenuDailyBoostController : public SubMenuController {
public:
    bool IsVisible() const override;
    Task<> ClaimReward();

private:
    void Created() override;
    int waiting() const override { return IsVisible(); }
    Asset<rewards::RewardsSubsystem> _rewardsSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<ads::AdsSubsystem> _adsSubsystem;
    FIELDS(_rewardsSubsystem, _communicationSubsystem, _adsSubsystem)
    OPERATIONS(ClaimReward)
    Busy _claiming;
};

class SubMenuJournal : public SubMenuController {
    void Created() override;
    int waiting() const override;
    Asset<events::EventHub> _eventHub;
    Asset<quests::QuestSubsystem> _questSubsystem;
    Asset<achievements::AchievementsSubsystem> _achievementsSubsystem;
    Asset<rewards::RewardsSubsystem> _rewardsSubsystem;
    FIELDS(_eventHub, _questSubsystem, _achievementsSubsystem, _rewardsSubsystem)
};

class SubMenuReferralsController : public SubMenuController {
    void Created() override;
    int waiting() const override;
    Asset<events::EventHub> _eventHub;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    FIELDS(_eventHub, _profileSubsystem)
};

/// Burns while the gift of the day waits there.
class SubMenuShopController : public SubMenuController {
    void Created() override;
    int waiting() const override;
    Asset<events::EventHub> _eventHub;
    Asset<ads::AdsSubsystem> _adsSubsystem;
    Asset<rewards::RewardsSubsystem> _rewardsSubsystem;
    FIELDS(_eventHub, _adsSubsystem, _rewardsSubsystem)
};

class SubMenuTutorialController : public SubMenuController {
    void Created() override;
    int waiting() const override;
    Asset<events::EventHub> _eventHub;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    FIELDS(_eventHub, _profileSubsystem)
};

class SubMenuVIPSystemController : public SubMenuController {
    void Created() override;
    int waiting() const override { return _vipSubsystem->HasClaimableLevelRewards(); }
    Asset<vip::VIPSubsystem> _vipSubsystem;
    FIELDS(_vipSubsystem)
};

}
