#pragma once

#include "engine/widgets/Text.h"
#include "game/Core/Player/PlayerMessages.h"
#include "game/Kit/BackgroundBlockerController.h"

namespace tindlewick::popups {

using player::PopupResult;

/// What every popup has beside its own component: it grows and shrinks its panel, and turns the player's choice into
/// one answer for whoever showed it. Buttons are bound to Yes, No, Cancel or Success.
class Popup : public Component {
public:
    Promise<PopupResult> Show();
    Promise<> AnimateShow();
    Promise<> Hide(bool instant);
    void SetBodyText(const std::string& bodyText);
    bool isOpen() const { return _isOpen; }

    void Yes() { answer(PopupResult::Yes, false, &Popup::onYes).forget(); }
    void Success() { answer(PopupResult::Yes, true, &Popup::onYes).forget(); }    ///< gone at once
    void No() { answer(PopupResult::No, false, &Popup::onNo).forget(); }
    void Cancel() { CancelAndWait().forget(); }
    Task<> CancelAndWait() { return answer(PopupResult::Cancel, false, &Popup::onCancel); }

    Event<> onOpen, onYes, onNo, onCancel;

private:
    void Created() override;
    Task<> open();
    Task<> answer(PopupResult result, bool instant, Event<> Popup::* event);
    std::string plainName() const;

    Maybe<Text> _bodyText;
    Ref<Rect> _popupContainer;
    Maybe<kit::BackgroundBlockerController> _backgroundBlocker;
    float _animationDuration = 0.25f;
    Ease _showAnimationEase = Ease::OutCubic, _hideAnimationEase = Ease::InCubic;
    bool _destroyOnHide = false, _slowFadeIn = false;
    FIELDS(onOpen, onYes, onNo, onCancel, _bodyText, _popupContainer, _backgroundBlocker, _animationDuration,
           _showAnimationEase, _hideAnimationEase, _destroyOnHide, _slowFadeIn)
    OPERATIONS(Yes, Success, No, Cancel)

    Promise<PopupResult> _popupPromise;
    Promise<> _hidden;
    bool _isOpen = false;
    vec3 _originScale{0};
    double _showTime = 0;
};

}
