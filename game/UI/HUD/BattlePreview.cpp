/*
 * Plays the opening scene of a match, in which two portraits and a versus image come in and leave
 * again. Created() notes where everything rests in the layout and then moves it to its starting
 * state; Start() animates to those noted places and back out. The portraits fill in their own name
 * and image as they begin to follow the match.
 */
#include "game/UI/HUD/BattlePreview.h"

#include "engine/motion/TransformTweens.h"
#include "game/Core/Match/Match.h"
#include "game/Kit/Standing/RanksConfig.h"

namespace tindlewick::hud {

COMPONENT(BattlePreviewController, MatchWidget)
COMPONENT(PlayerPortraitController, MatchWidget)

void BattlePreviewController::Created() {
    // The resting places have to be read before the lines below move everything away from them.
    _playerPortraitXOrigin = _playerPortrait->at().x;
    _opponentPortraitXOrigin = _opponentPortrait->at().x;
    _versusScaleOrigin = _versusImage->transform().localScale().x;
    _parentContainer->setActive(false);
    // With the default offset of -1500, a player's portrait resting at -400 starts at 1100, and an
    // opponent's resting at 400 starts at -1100.
    _playerPortrait->setAtX(_playerPortraitXOrigin - _portraitOffsetX);
    _opponentPortrait->setAtX(_opponentPortraitXOrigin + _portraitOffsetX);
    _versusImage->transform().setLocalScale(vec3(_versusScaleOffset));
    _versusImage->setAlpha(0);
}

Tween BattlePreviewController::fly(Rect& portrait, float to, Ease easing) {
    return tweenTo([&portrait] { return portrait.at().x; }, [&portrait](float x) { portrait.setAtX(x); }, to,
                   _portraitAnimationDuration)
        .ease(easing)
        .target(&portrait);
}

Task<> BattlePreviewController::Start() {
    co_await scope.join();
    co_await _backgroundBlockerController->FadeInBackground(false);
    _parentContainer->setActive(true);
    // Not awaited, so both fly together. They take equally long, and waiting for the second is
    // enough.
    fly(*_playerPortrait, _playerPortraitXOrigin, _portraitInAnimationEase);
    co_await fly(*_opponentPortrait, _opponentPortraitXOrigin, _portraitInAnimationEase);

    auto& versus = _versusImage->transform();
    tweenLocalScale(versus, vec3(_versusScaleOrigin), _versusAnimationDuration).ease(_versusInAnimationEase);
    co_await _versusImage->tweenAlpha(1, _versusAnimationFadeDuration);

    tweenLocalScale(versus, vec3(0), _versusAnimationDuration)
        .ease(_versusOutAnimationEase)
        .delay(_versusOutAnimationDelay);
    // By default this fade ends last, after 1.1 + 0.8 = 1.9 seconds, while the portraits are gone
    // after 0.3 + 1 = 1.3. Waiting for it alone therefore covers all four tweens; longer portrait
    // times would break that.
    auto versusOut = _versusImage->tweenAlpha(0, _versusAnimationFadeDuration).delay(_versusOutAnimationDelay);
    fly(*_playerPortrait, _playerPortraitXOrigin - _portraitOffsetX, _portraitOutAnimationEase)
        .delay(_portraitOutAnimationDelay);
    fly(*_opponentPortrait, _opponentPortraitXOrigin + _portraitOffsetX, _portraitOutAnimationEase)
        .delay(_portraitOutAnimationDelay);
    co_await versusOut;
    co_await _backgroundBlockerController->FadeOutBackground(false);
    if (_destroyAfterShow) Destroy(&object());
}

void PlayerPortraitController::Follow(match::EventBus&) {
    // Set before the player is looked up, so the bar is full even if there is no info about him.
    _slider->setValue(1);
    auto* info = match().GetPlayerInfo(_isPlayer ? match().player() : match().opponent());
    if (!info) return;
    _playerText->setText(info->profile.userName);
    auto look = _commanderConfig->GetAppearance(wire::CommanderType::Rorevo);
    const auto location = _isPlayer ? standing::Location::Top : standing::Location::Bottom;
    _commanderImage->setSprite(look ? look->GetRandomBattlePreviewImage(location) : Sprite());
}

}
