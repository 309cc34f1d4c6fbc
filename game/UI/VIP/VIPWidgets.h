#pragma once

#include "engine/widgets/Text.h"
#include "game/Core/VIP/VIPSubsystem.h"
#include "game/Kit/Animations.h"
#include "game/Kit/Overlays/MainMenuFunctions.h"
#include "game/Kit/PreviewProgressBar.h"

// What tells of VIP levels outside their screen.
namespace tindlewick::vip {

std::string VipText(int level);    ///< "VIP 3"

/// The level that the player has.
class VIPMiniController : public Component {
public:
    void Init();

private:
    Task<> Start() override;
    Asset<VIPSubsystem> _vipSubsystem;
    Ref<Text> _levelText;
    FIELDS(_vipSubsystem, _levelText)
};

/// On what a VIP level unlocks: names that level, and goes as soon as it is reached. A button around it can't be
/// pressed until then.
///     !VIP/Gate {vipFeatureType: MultiMerge}
class VIPLevelRequirement : public Component {
public:
    void Init();
    void Explain();    ///< how one gets there
    Event<> OnRequirementMet, OnRequirementBelow;

private:
    void Created() override;
    Task<> Start() override;
    Asset<VIPSubsystem> _vipSubsystem;
    Asset<events::EventHub> _eventHub;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Maybe<SceneObject> _requirementContainer;
    Maybe<Text> _requiredLevelText;
    wire::VipFeatureType _vipFeatureType{};
    bool _disabledWhenUnlocked = true;
    FIELDS(OnRequirementMet, OnRequirementBelow, _vipSubsystem, _eventHub, _profileSubsystem, _requirementContainer,
           _requiredLevelText, _vipFeatureType, _disabledWhenUnlocked)
    OPERATIONS(Explain)
};

/// The toast of new VIP experience: its bar runs, and a level that it reaches flashes.
class VIPAddXPController : public mainmenu::VIPAddXP {
public:
    Task<> Init(int addedXP) override;
    Task<> Show(int addedXP);
    Task<> Hide();
    void LevelUp();

private:
    void Created() override;
    void ShowXP(float xp);

    Asset<VIPSubsystem> _vipSubsystem;
    Ref<Text> _progressText, _nextLevelText, _addedXpText;
    Ref<kit::PreviewProgressBar> _progressSlider;
    Ref<OpacityGroup> _addedXp, _levelUpImage;
    Ref<SceneObject> _defaultContainer, _levelUpContainer;
    kit::AnimationSettingsFloat _showAnimationSettings, _hideAnimationSettings;
    float _addedTextYAnimationOffset = 50;
    int _secondsBeforeClose = 2000;    // milliseconds
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    int _heardOfFrom = 0;    // matches: until then only a new level is worth telling
    FIELDS(_vipSubsystem, _progressText, _nextLevelText, _addedXpText, _progressSlider, _addedXp, _levelUpImage,
           _defaultContainer, _levelUpContainer, _showAnimationSettings, _hideAnimationSettings,
           _addedTextYAnimationOffset, _secondsBeforeClose, _profileSubsystem, _heardOfFrom)
    int _from = 0, _to = 1;
};

}
