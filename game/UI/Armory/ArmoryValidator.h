#pragma once

#include "game/Core/Formations/FormationSubsystem.h"
#include "game/Kit/Animations.h"
#include "game/UI/Armory/ArmoryArmyController.h"

namespace tindlewick::armory {

/// What the server finds wrong with one part of the army, and how to mend it: the first of its messages in words, and a
/// mark on every card and slot that one of them is about. Each panel has the codes that concern its part.
class ArmoryValidator : public Component {
public:
    void Validate();
    void HandleArmoryInitialized();
    void HandleHeroSelected(const cards::HeroDisplay& heroDisplay);
    Task<> Show();
    Task<> Hide(bool instant);

private:
    struct Look {
        Color color, fontColor;
        Sprite sprite;
        FIELDS(color, fontColor, sprite)
    };
    void Created() override;
    void HandleMessageText(const ArmoryMessage& message);
    bool HandleMessageType(wire::ArmoryMessageType type);
    void HandleNotifications();
    std::optional<std::pair<std::string_view, int>> AmountOf(const ArmoryMessage& message) const;

    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<formations::ArmoryErrorMessageLocalizationConfig> _errorConfig;
    Asset<ArmorySubsystem> _armorySubsystem;
    Ref<ArmoryArmyController> _army;
    Ref<OpacityGroup> _stateFrame;
    Ref<Image> _stateImage, _textboxImage;
    Ref<Text> _messageText;
    Map<wire::ArmoryMessageType, Look> _looks;
    std::vector<wire::ArmoryErrorCodes> _errorCodesToHandle;
    kit::AnimationSettings _fadeAnimationSettings{.duration = 0.15f, .easing = Ease::OutCubic};
    FIELDS(_configSubsystem, _errorConfig, _armorySubsystem, _army, _stateFrame, _stateImage, _textboxImage,
           _messageText, _looks, _errorCodesToHandle, _fadeAnimationSettings)

    std::vector<Ref<cards::HeroDisplayController>> _heroDisplays;
    Latest _fading;
};

}
