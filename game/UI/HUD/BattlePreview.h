/*
 * Declares the preview and the portrait it shows for each side. The fields listed in FIELDS are
 * settings and links to the scene, while the origins below them are measured when the preview is
 * created and serve as the targets of its animation.
 */
#pragma once

#include "engine/widgets/Bar.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Kit/BackgroundBlockerController.h"
#include "game/Kit/Sides/MatchWidget.h"

namespace tindlewick::standing {
class CommanderConfig;
}

namespace tindlewick::hud {

/// Both players' portraits fly in, meet and fly out again. It plays as soon as it is there, and then removes itself.
class BattlePreviewController : public MatchWidget {
private:
    void Created() override;
    Task<> Start() override;
    // Moves a portrait sideways from where it is to the given x. The tween is returned so that the
    // caller can delay it, await it or let it run.
    Tween fly(Rect& portrait, float to, Ease easing);

    Ref<kit::BackgroundBlockerController> _backgroundBlockerController;
    Ref<SceneObject> _parentContainer;
    Ref<Rect> _playerPortrait, _opponentPortrait;
    Ref<OpacityGroup> _versusImage;
    // The player's portrait starts at its origin minus this offset and the opponent's at its
    // origin plus it, so the sign decides from which side each one comes. The versus image starts
    // at six times scale and shrinks to its own.
    float _portraitOffsetX = -1500, _versusScaleOffset = 6;
    // If false, the object stays after the show instead of being destroyed.
    bool _destroyAfterShow = true;
    float _portraitAnimationDuration = 1, _portraitOutAnimationDelay = 0.3f;
    Ease _portraitInAnimationEase = Ease::OutExpo, _portraitOutAnimationEase = Ease::InExpo;
    // The scale changes much faster than the opacity: 0.1 against 0.8 seconds. The delay counts
    // from the end of the fading in.
    float _versusAnimationDuration = 0.1f, _versusAnimationFadeDuration = 0.8f, _versusOutAnimationDelay = 1.1f;
    Curve _versusInAnimationEase;
    Ease _versusOutAnimationEase = Ease::OutExpo;
    FIELDS(_backgroundBlockerController, _parentContainer, _playerPortrait, _opponentPortrait, _versusImage,
           _portraitOffsetX, _versusScaleOffset, _destroyAfterShow, _portraitAnimationDuration,
           _portraitOutAnimationDelay, _portraitInAnimationEase, _portraitOutAnimationEase, _versusAnimationDuration,
           _versusAnimationFadeDuration, _versusOutAnimationDelay, _versusInAnimationEase, _versusOutAnimationEase)

    float _playerPortraitXOrigin = 0, _opponentPortraitXOrigin = 0, _versusScaleOrigin = 1;
};

/// One of them: who it is, with a commander.
class PlayerPortraitController : public MatchWidget {
private:
    void Follow(match::EventBus& events) override;

    Asset<standing::CommanderConfig> _commanderConfig;
    Ref<Text> _playerText;
    Ref<Bar> _slider;
    Ref<Image> _commanderImage;
    // Chooses whose name is shown, the own player's or the opponent's, and which kind of image
    // goes with it.
    bool _isPlayer = true;
    FIELDS(_commanderConfig, _playerText, _slider, _commanderImage, _isPlayer)
};

}
