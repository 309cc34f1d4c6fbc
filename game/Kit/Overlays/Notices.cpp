/*
 * Animates the notices that lie over the game: banner, toast, disconnect overlay and searching
 * veil. Banner and toast remember where their template stands, start elsewhere and unseen, move
 * in, wait, fade and destroy themselves. The disconnect overlay may be told its state before or
 * after Start, and both ways lead to OfferRestart, which acts once. The veil only fades, and its
 * owner removes it.
 */
#include "game/Kit/Overlays/Notices.h"

#include "engine/widgets/Image.h"
#include "engine/widgets/RectTweens.h"
#include "game/Core/Scenes/LevelController.h"

namespace tindlewick::ui {

COMPONENT(ErrorMessageController, Component)
COMPONENT(ToastController, Component)
COMPONENT(DisconnectController, Component)
COMPONENT(SearchingOverlay, Component)

// ---- the banner
void ErrorMessageController::Created() {
    auto* rect = find<Rect>();
    // The place in the template is the goal of the slide, so it must be read before the banner is
    // moved away.
    _originPosition = rect->at();
    rect->setAt(_fromPosition);
    _opacityGroup->setAlpha(0);
}

Task<> ErrorMessageController::Show() {
    co_await scope.join();
    // The move isn't awaited: it runs beside the fade, with the same duration and ease, so both
    // end together before the delay begins.
    moveTo(*find<Rect>(), _originPosition, _animationDuration).ease(_animationEase);
    co_await _opacityGroup->tweenAlpha(1, _animationDuration).ease(_animationEase);
    co_await Delay(_messageDuration);
    co_await _opacityGroup->tweenAlpha(0, _animationDuration);
    Kill();
}

void ErrorMessageController::Kill() {
    // Switched off first, so that it is out of sight whenever the destruction takes effect. A
    // newer banner also ends this one here, in the midst of Show.
    SetActiveSafe(&object(), false);
    Destroy(&object());
}

// ---- the toast
void ToastController::Created() {
    auto* rect = find<Rect>();
    // Only the height is animated. This reading replaces the default of _originPosY, and x stays
    // as the template has it.
    _originPosY = rect->at().y;
    rect->setAtY(_startPosY);
    _opacityGroup->setAlpha(0);
}

void ToastController::Init(const std::string& text, bool success) {
    // The look is complete before Animate starts to fade it in.
    _outerBorder->setSprite(success ? _successSprite : _errorSprite);
    _icon->setSprite(success ? _successIcon : _errorIcon);
    _icon->setColor(success ? _successColor : _errorColor);
    _transactionText->setText(text);
    Animate().forget();
}

Task<> ToastController::Animate() {
    co_await scope.join();
    moveTo(*find<Rect>(), {find<Rect>()->at().x, _originPosY}, _animationDuration).ease(_animationEase);
    co_await _opacityGroup->tweenAlpha(1, _animationDuration).ease(_animationEase);
    co_await Delay(_toastDuration);
    co_await _opacityGroup->tweenAlpha(0, _animationDuration);
    Destroy(&object());
}

// ---- the disconnect overlay
Task<> DisconnectController::Start() {
    // The button is hidden before OfferRestart may show it. The other way round it would stay
    // hidden, as the offer is made only once.
    _restartButtonGroup->setInteractable(false);
    _restartButtonGroup->setAlpha(0);
    SetActiveSafe(&_restartButtonGroup->object(), false);
    if (!_isTold) {
        SetActiveSafe(_reconnectContainer, true);
        SetActiveSafe(_disconnectContainer, false);
    } else if (!_isReconnecting) OfferRestart();
    co_return;
}

void DisconnectController::SetIsReconnecting(bool isReconnecting) {
    // Before Start only the containers are switched, since Start would hide the button again;
    // _isTold then lets Start keep this state and make the offer itself.
    _isTold = true;
    _isReconnecting = isReconnecting;
    SetActiveSafe(_reconnectContainer, isReconnecting);
    SetActiveSafe(_disconnectContainer, !isReconnecting);
    // Nothing comes back by itself: the way out must be there at once.
    if (!isReconnecting && isStarted()) OfferRestart();
}

void DisconnectController::Update() {
    // Time counts only while reconnecting and isn't set back between attempts: with 5 seconds, 3
    // in one attempt and 2 in the next bring the button.
    if (!_isReconnecting || _isRestartOffered) return;
    _currentTime += Application::current().deltaTime();
    if (_currentTime >= float(_timeToShowRestart)) OfferRestart();
}

void DisconnectController::OfferRestart() {
    if (std::exchange(_isRestartOffered, true)) return;
    SetActiveSafe(&_restartButtonGroup->object(), true);
    _restartButtonGroup->setInteractable(true);
    _restartButtonGroup->tweenAlpha(1, _fadeInDuration);
}

void DisconnectController::RestartGame() {
    // Locked first, so that a second press can't load the level again. Listeners hear of the
    // restart before the load begins.
    _restartButtonGroup->setInteractable(false);
    OnRestartGame();
    scenes::LevelController::Instance()->Load(_level, true);
}

// ---- the veil
Task<> SearchingOverlay::fade(float to) {
    co_await scope.join();
    // A fade that still runs would pull the alpha the other way, as when Hide comes soon after
    // Show.
    killTweens(_opacityGroup.get());
    co_await _opacityGroup->tweenAlpha(to, _fadeAnimationSettings.duration).ease(_fadeAnimationSettings.easing);
}

}
