/*
 * Declares the screen over the chest stage, with its buttons, its hint and the finds. The scene
 * supplies what is listed in FIELDS, while the sequence arrives through Init, which therefore has
 * to run before anything is played or turned. The operations are what the buttons can call.
 */
#pragma once

#include "engine/widgets/Text.h"
#include "game/Core/Appearances/ItemsConfig.h"
#include "game/UI/Chests/ClaimChestSequence.h"
#include "game/UI/Chests/Finds.h"

namespace tindlewick::chests {

/// What lies over the stage: what a tap does at the moment, and between two chests the ways on.
class ClaimChestController : public mainmenu::ClaimChestController {
public:
    void Init(mainmenu::ClaimChestSequence& sequence) override;
    Task<> AnimateNextChest() override;
    // Without a chest it returns at once and leaves the buttons as they are.
    Task<> AnimateChest(std::optional<wire::PendingChest> chest);    ///< ends when it has been seen
    Task<> OpenShop();
    void Exit();
    void TurnAll();

private:
    void Destroyed() override;
    void uncoverStage();
    void InitChestIcon();
    void ShowButtons();
    void ShowHint();
    Task<> play(wire::PendingChest chest);
    void leave();

    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<appearances::ItemsConfig> _itemsConfig;
    Ref<OpacityGroup> _buttonCanvasGroup;
    Ref<SceneObject> _openNextButton, _exitButton, _buyChestsButton;
    Ref<Image> _nextButtonIcon;
    Ref<Text> _nextButtonChestAmount;
    // Serves both ways, for fading the buttons out before a chest and in again after it.
    float _buttonCanvasGroupFadeDuration = 0.25f;
    Ease _buttonCanvasGroupFadeEase = Ease::Linear;
    LocalizedString _claimChestErrorMessage;
    Ref<OpacityGroup> _hint;
    Ref<SceneObject> _progress;
    Ref<Text> _turned, _hintText;
    LocalizedString _tapToOpen, _tapToTurn;
    Ref<FindsController> _finds;
    FIELDS(_itemSubsystem, _itemsConfig, _buttonCanvasGroup, _openNextButton, _exitButton, _buyChestsButton,
           _nextButtonIcon, _nextButtonChestAmount, _buttonCanvasGroupFadeDuration, _buttonCanvasGroupFadeEase,
           _claimChestErrorMessage, _hint, _progress, _turned, _hintText, _tapToOpen, _tapToTurn, _finds)
    OPERATIONS(AnimateNextChest, OpenShop, Exit, TurnAll)

    Ref<ClaimChestSequenceController> _sequenceController;
    // Filled by uncoverStage and switched on again in Destroyed.
    std::vector<Ref<Canvas>> _covered;    // what would lie over the stage
    // Held for the whole of AnimateChest, error message included.
    Busy _playing;
};

}
