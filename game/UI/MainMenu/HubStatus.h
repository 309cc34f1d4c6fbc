#pragma once

#include "engine/widgets/Toggle.h"
#include "game/Core/Appearances/RewardsConfig.h"
#include "game/Core/Items/ItemSubsystem.h"
#include "game/Kit/Animations.h"
#include "game/Kit/GrayScaleApplier.h"
#include "game/Kit/Presses.h"
#include "game/Kit/Standing/Countdown.h"

// What runs and what waits, on the hub itself.
namespace tindlewick::mainmenu {

/// A booster's bonus and how long it still lasts; grey while none of its kind runs.
class BoosterDisplay : public Component {
public:
    wire::BoosterType type() const { return _boosterType; }
    void ResetDisplay();
    void Init(const wire::Booster& booster);
    void SetEnable();
    void SetDisable();

private:
    void Created() override { _grayScaleApplier->Activate(); }
    const appearances::RewardAppearance* appearance() const;

    Asset<appearances::RewardsConfig> _rewardsConfig;
    Ref<Image> _icon;
    Ref<standing::Countdown> _countdown;
    Maybe<Text> _valueText;
    Ref<kit::GrayScaleApplier> _grayScaleApplier;
    wire::BoosterType _boosterType{};
    FIELDS(_rewardsConfig, _icon, _countdown, _valueText, _grayScaleApplier, _boosterType)
};

/// The boosters of all kinds. They are there while one of them runs.
class BoosterController : public Component {
public:
    void Init();

private:
    void Created() override;
    Task<> Start() override;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<events::EventHub> _eventHub;
    std::vector<Ref<BoosterDisplay>> _boosterDisplays;
    FIELDS(_profileSubsystem, _eventHub, _boosterDisplays)
};

/// How many of today's matches with more experience are left: a candle for each. Without one, when there are new ones.
/// As long as there are plenty, nobody needs to know.
class ExperienceBoostGamesController : public Component {
public:
    void Init();

private:
    void Created() override;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<events::EventHub> _eventHub;
    std::vector<Ref<Toggle>> _gameToggles;    // on: used up
    Ref<standing::Countdown> _countdown;
    Ref<Rect> _boostValueContainer, _gameToggleContainer;
    Ref<Text> _leftText;    // names them as {amount}
    int _plenty = 1000;
    FIELDS(_communicationSubsystem, _profileSubsystem, _eventHub, _gameToggles, _countdown, _boostValueContainer,
           _gameToggleContainer, _leftText, _plenty)
};

/// Chests that the server still opens, and those that can be looked into or opened. It can be wide only while the
/// server has any.
class ChestOpeningController : public Component {
public:
    void Init();
    void ToggleChestContainer();

private:
    void Created() override;
    Task<> Start() override;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Ref<Text> _pendingText;
    Maybe<Text> _finishedText;
    Ref<SceneObject> _none;    // says where to find some
    float _fullWidth = 469, _reducedWidth = 120, _animationDuration = 1;
    Ease _animationEase = Ease::OutQuart;
    FIELDS(_itemSubsystem, _pendingText, _finishedText, _none, _fullWidth, _reducedWidth, _animationDuration,
           _animationEase)
};

/// Something that the player could collect, and what its badge does.
class UnclaimedReward : public Component {
public:
    virtual bool RewardAvailable() const = 0;
    virtual Task<> HandleAction() = 0;
};

/// For guests: their army hangs on this device alone.
class UnclaimedLinkAccount : public UnclaimedReward {
public:
    bool RewardAvailable() const override { return _profileSubsystem->profile().IsGuest(); }
    Task<> HandleAction() override;

private:
    Task<> Start() override;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<SceneObject> _warning;    // once there is something to lose
    FIELDS(_profileSubsystem, _warning)
    Busy _linking;
};

/// A badge that pops up while the condition beside it holds.
class UnclaimedRewardsController : public Component {
public:
    void HandleProfileRefreshed() { Pop(find<UnclaimedReward>()->RewardAvailable()); }
    Task<> HandleAction() { return find<UnclaimedReward>()->HandleAction(); }
    void Show() { Pop(true); }
    void Hide() { Pop(false); }

private:
    void Created() override;
    void Pop(bool open);

    Asset<events::EventHub> _eventHub;
    kit::AnimationSettingsFloat _showAnimationSettings, _hideAnimationSettings;
    FIELDS(_eventHub, _showAnimationSettings, _hideAnimationSettings)
    OPERATIONS(HandleAction)
    bool _isOpen = false;
    float _originScale = 1;
};

}
