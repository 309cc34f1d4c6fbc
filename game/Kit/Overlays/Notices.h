#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Kit/Animations.h"
#include "protocol/Level.h"

namespace tindlewick::ui {

/// The banner that slides in with what went wrong, and vanishes by itself.
class ErrorMessageController : public Component {
public:
    void SetText(const std::string& message) { _messageText->setText(message); }
    Task<> Show();
    void Kill();

private:
    void Created() override;
    Ref<Text> _messageText;
    Ref<OpacityGroup> _opacityGroup;
    vec2 _fromPosition{0, 160};
    int _messageDuration = 1500;    // milliseconds that it stays
    float _animationDuration = 1;
    Ease _animationEase = Ease::OutQuint;
    FIELDS(_messageText, _opacityGroup, _fromPosition, _messageDuration, _animationDuration, _animationEase)
    vec2 _originPosition{0};
};

/// A short notice that something has worked, or has not.
class ToastController : public Component {
public:
    void Init(const std::string& text, bool success);

private:
    void Created() override;
    Task<> Animate();
    Ref<Text> _transactionText;
    Ref<Image> _outerBorder;
    Ref<Image> _icon;
    Ref<OpacityGroup> _opacityGroup;
    float _startPosY = -280;
    int _toastDuration = 3000;
    float _animationDuration = 2;
    Ease _animationEase = Ease::Linear;
    Sprite _successSprite, _errorSprite, _successIcon, _errorIcon;
    Color _successColor, _errorColor;
    FIELDS(_transactionText, _outerBorder, _icon, _opacityGroup, _startPosY, _toastDuration, _animationDuration,
           _animationEase, _successSprite, _errorSprite, _successIcon, _errorIcon, _successColor, _errorColor)
    float _originPosY = -20;
};

/// Lies over everything while the connection is gone. If it stays away, the player may start again.
class DisconnectController : public Component {
public:
    void SetIsReconnecting(bool isReconnecting);
    void SetLevel(scenes::Level level) { _level = level; }
    void RestartGame();
    Event<> OnRestartGame;

private:
    Task<> Start() override;
    void Update() override;
    void OfferRestart();

    Ref<SceneObject> _disconnectContainer, _reconnectContainer;
    Ref<OpacityGroup> _restartButtonGroup;
    int _timeToShowRestart = 5;    // seconds
    float _fadeInDuration = 0.2f;
    scenes::Level _level = scenes::Level::Title;
    FIELDS(_disconnectContainer, _reconnectContainer, _restartButtonGroup, _timeToShowRestart, _fadeInDuration, _level)
    OPERATIONS(RestartGame)
    bool _isReconnecting = false, _isRestartOffered = false, _isTold = false;
    float _currentTime = 0;
};

/// A veil over the hub while an opponent is looked for.
class SearchingOverlay : public Component {
public:
    void Show() { fade(1).forget(); }
    Task<> Hide() { return fade(0); }

private:
    void Created() override { _opacityGroup->setAlpha(0); }
    Task<> fade(float to);
    Ref<OpacityGroup> _opacityGroup;
    kit::AnimationSettings _fadeAnimationSettings;
    FIELDS(_opacityGroup, _fadeAnimationSettings)
};

}
