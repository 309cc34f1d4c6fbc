/*
 * Shows a panel, hides it again and gives one answer for each showing. Show starts open(), which
 * grows the panel, and only then sets _isOpen and calls onOpen. The buttons lead to answer(),
 * which waits for Hide, logs, calls the matching event and resolves the promise that Show
 * returned. _isOpen is false while the panel grows and while it shrinks, and that keeps a second
 * press from answering twice.
 */
#include "game/Kit/Popups/Popup.h"

#include "engine/base/Enums.h"
#include "engine/base/Replace.h"
#include "engine/motion/TransformTweens.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Player/AnalyticsNames.h"
#include "game/Kit/Moments.h"
#include "game/Kit/RectScaler.h"

namespace tindlewick::popups {

COMPONENT(Popup, Component)

// Invisible until it is shown.
void Popup::Created() {
    // Read before the scale is set to zero, as it is what the panel grows to when it has no
    // scaler.
    _originScale = _popupContainer->transform().localScale();
    _popupContainer->transform().setLocalScale(vec3(0));
}

std::string Popup::plainName() const {
    auto name = object().name();
    replaceAll(name, "(Clone)", "");
    return name;
}

Promise<PopupResult> Popup::Show() {
    _showTime = Application::current().clock().steadySeconds();
    _popupPromise = Promise<PopupResult>(scope);    // one that goes with its level is never answered
    kit::moments().OnPanelOpened();
    open().forget();
    analytics::LogEvent("open_" + plainName() + "_popup");
    return _popupPromise;
}

Task<> Popup::open() {
    if (_slowFadeIn && _backgroundBlocker) {
        // The object must be active before its background can fade in; AnimateShow would do this
        // too late.
        SetActiveSafe(&object(), true);
        co_await _backgroundBlocker->FadeInBackground(false);
    }
    co_await AnimateShow();
    _isOpen = true;
    onOpen();
}

Promise<> Popup::AnimateShow() {
    SetActiveSafe(&object(), true);
    auto& panel = _popupContainer->transform();
    auto* scaler = _popupContainer->find<kit::RectScaler>();
    auto scale = scaler ? scaler->CalculateScale() : _originScale;
    panel.setLocalScale(vec3(0));
    Promise<> shown;
    // A shrinking still under way has to stop first: its end would switch off the popup that is
    // being shown.
    killTweens(&panel.object());
    _hidden.Resolve();    // shown again while it went: the last answer is given all the same
    tweenLocalScale(panel, scale, _animationDuration).ease(_showAnimationEase).onComplete([shown] { shown.Resolve(); });
    return shown;
}

Promise<> Popup::Hide(bool instant) {
    if (!_isOpen) return Promise<>::Resolved();
    // Cleared before the tween starts, so another Hide or answer during the shrinking returns at
    // once.
    _isOpen = false;
    kit::moments().OnPanelClosed();
    // The tween and the caller share this promise, even if _hidden is replaced later.
    auto hidden = _hidden = {};
    tweenLocalScale(_popupContainer->transform(), vec3(0), instant ? 0 : _animationDuration)
        .ease(_hideAnimationEase)
        .onComplete([this, hidden] {
            // Switched off before the scale is restored, or the panel would flash at full size.
            // Destroying comes last.
            SetActiveSafe(&object(), false);
            _popupContainer->transform().setLocalScale(_originScale);
            hidden.Resolve();
            if (_destroyOnHide) Destroy(&object());
        });
    return hidden;
}

void Popup::SetBodyText(const std::string& bodyText) {
    if (_bodyText && !bodyText.empty()) _bodyText->setText(bodyText);
}

// Who is quick answers while the panel still grows: that counts as soon as it stands. Before one can read it, a press
// was meant for what was there until then.
Task<> Popup::answer(PopupResult result, bool instant, Event<> Popup::* event) {
    const bool grows = !_isOpen && object().isActive() && _hidden.IsFinished();
    // At an origin scale of 1, a press at 0.95 waits until the panel is open, while one at 0.5 is
    // dropped below.
    if (grows && _popupContainer->transform().localScale().x > 0.9f * _originScale.x)
        co_await Until([popup = Ref(this)] { return !popup || popup->_isOpen; }, 0);
    if (!_isOpen) co_return;
    // Name and promise are copied before hiding, since Hide may destroy the popup and another Show
    // would replace the promise.
    auto name = plainName();
    auto answered = _popupPromise;
    co_await Hide(instant);
    guarded([&] {
        analytics::LogEvent(analytics::EventClosePopup, {{analytics::ParameterName, name},
                                                         {analytics::ParameterResult, std::string(nameOf(result))},
                                                         {analytics::ParameterDuration,
                                                          Application::current().clock().steadySeconds() - _showTime}});
    });
    (this->*event)();
    answered.Resolve(result);
}

}
