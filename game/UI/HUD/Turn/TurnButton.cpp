/*
 * Runs the button that ends the turn, which takes two presses unless nothing is left to do. The
 * first press arms it through _needsConformation, the second sends EndTurn, and a tap elsewhere
 * disarms it. SetEnabled clears all of this and restyles a frame later. Pulse and glow are
 * separate loops, marked by _isHighlighted and _isGlowing; they share the colours, so the glow
 * leaves these alone while the pulse runs.
 */
#include "game/UI/HUD/Turn/TurnButton.h"

#include "engine/motion/TransformTweens.h"

namespace tindlewick::hud {

COMPONENT(TurnButton, MatchWidget)

using match::MatchType;

// Each of the four steps takes a quarter of the time: 1.2 and 1 give 1.2, 1, 1.2, 1, so it ends at
// rest.
Task<> Bounce(Ref<SceneObject> object, float to, float rest, float seconds, Ease easing) {
    for (float scale : {to, rest, to, rest})
        co_await tweenLocalScale(object->transform(), vec3(scale), seconds / 4).ease(easing);
}

Task<> TurnButton::Start() {
    _inputSubsystem->UI().OnClickOrTap.add(this, &TurnButton::HandleClickOrTap);
    return MatchWidget::Start();
}

void TurnButton::Follow(match::EventBus& events) {
    events.Actions.OnConfirmed.add(this, [this](auto&) {
        // Remembers a deed confirmed with the pointer over this button, so that press doesn't take
        // the next tap there for a wish to end the turn at once.
        if (isUnderPointer()) _doneAt = Application::current().time();
    });
}

const LocalizedString& TurnButton::GetText() const {
    if (match().isOpponentTurn()) return _opponentTurnText;
    if (_needsConformation) return _confirmationText;
    return match().isInPlacingPhase() ? _endSummoningText : _endTurnText;
}

const TurnButtonColors& TurnButton::GetColors() const {
    if (!match().isPlayerTurn()) return _opponentDisabledColors;
    // The glow has colours of its own only in the playing phase; in others it keeps those of the
    // phase.
    if (_isEnabled && _isGlowing && _glowingColors && match().isInPlayingPhase()) return *_glowingColors;
    auto* enabled = _isEnabled ? _phaseColors.find(match().phase()) : nullptr;
    // A phase without an entry looks like a disabled button.
    return enabled ? *enabled : _playerDisabledColors;
}

std::array<Image*, 4> TurnButton::fills() const {
    return {_backgroundFillLeft.get(), _backgroundFillRight.get(), _foregroundFillLeft.get(),
            _foregroundFillRight.get()};
}

Tween TurnButton::scaleTo(float scale, float seconds) {
    killTweens(&object(), true);
    return tweenLocalScale(transform(), vec3(scale), seconds).ease(_scaleEasing);
}

// All parts take the same time, so whoever awaits the returned tween of the foreground has waited
// for the rest too. The text has no highlight.
Tween TurnButton::Colorize(const TurnButtonColors& colors, float seconds, Ease easing, bool highlight) {
    auto fade = [&](Image& image, Color plain, Color highlighted) {
        killTweens(&image, true);
        return image.tweenColor(highlight ? highlighted : plain, seconds).ease(easing);
    };
    _text->tweenColor(_needsConformation ? colors.filledText : colors.text, seconds);
    fade(*_backgroundFillLeft, colors.backgroundFill, colors.backgroundFillHighlight);
    fade(*_backgroundFillRight, colors.backgroundFill, colors.backgroundFillHighlight);
    fade(*_foregroundFillLeft, colors.foregroundFill, colors.foregroundFillHighlight);
    fade(*_foregroundFillRight, colors.foregroundFill, colors.foregroundFillHighlight);
    fade(*_background, colors.background, colors.backgroundHighlight);
    return fade(*_foreground, colors.foreground, colors.foregroundHighlight);
}

void TurnButton::SetEnabled(bool value) {
    // Both flags are set before the stops below, because these colour the button by them.
    _needsConformation = false;
    _isEnabled = value;
    // The glow goes first: if a pulse runs, StopGlow leaves the colours to StopPulse, which then
    // finds _isGlowing already false.
    StopGlow(true);
    StopPulse(true);
    ResetFills();
    restyle().forget();
}

Task<> TurnButton::restyle() {
    co_await _restyling.newest();
    co_await WaitFor::Frames(1);
    // The match may have ended during the frame, and the text and colours are read from it.
    if (!_matchSubsystem->match()) co_return;
    // Enabling is animated, disabling happens at once.
    float seconds = _isEnabled ? _scaleDuration : 0;
    scaleTo(_isEnabled ? _defaultScale : _disabledScale, seconds);
    // A pulse cut short may leave the button tilted by its shake; this sets it upright.
    tweenLocalRotation(transform(), quat(1, 0, 0, 0), seconds).ease(_scaleEasing);
    _text->SetRef(GetText());
    SetActiveSafe(&_disabledPlate->object(), !_isEnabled || !match().isPlayerTurn());
    Colorize(GetColors(), _defaultColorizationDuration, _defaultColorizationEasing, false);
}

// ---- the warning pulse --------------------------------------------------------------------------------------------
void TurnButton::StartPulse() {
    // _isEnabled is tested first, so that a disabled button isn't marked as pulsing.
    if (_isEnabled && !std::exchange(_isHighlighted, true)) pulse().forget();
}

Task<> TurnButton::pulse() {
    co_await scope.join();
    co_await _pulsing.newest();
    for (;;) {
        // Read anew in each round, so a change of phase or glow shows from the next round on.
        const auto colors = GetColors();
        co_await Colorize(colors, _highlightColorizationDuration, _highlightColorizationEasing, true);
        shakeRotation(transform(), _highlightShakeDuration, {.strength = {0, 0, _highlightShakeStrength}});
        co_await WaitFor::Seconds(_highlightColorRetentionDelay);
        co_await Colorize(colors, _defaultColorizationDuration, _defaultColorizationEasing, false);
        co_await WaitFor::Seconds(_defaultColorRetentionDelay);
    }
}

void TurnButton::StopPulse(bool instant) {
    if (!std::exchange(_isHighlighted, false)) return;
    // The loop has to end before the plain colours are set, or it would go on to colour over them.
    _pulsing.end();
    Colorize(GetColors(), instant ? 0 : _defaultColorizationDuration, _defaultColorizationEasing, false);
}

// ---- the glow -----------------------------------------------------------------------------------------------------
void TurnButton::StartGlow(bool withHighlight) {
    if (std::exchange(_isGlowing, true)) return;
    // While the pulse runs, it picks up the glowing colours by itself in its next round.
    if (!_isHighlighted) Colorize(GetColors(), _defaultColorizationDuration, _defaultColorizationEasing, false);
    if (withHighlight) Bounce(&object(), _highlightScale, _defaultScale, _highlightDuration, _highlightEasing).forget();
    glow().forget();
}

Task<> TurnButton::glow() {
    co_await scope.join();
    co_await _breathing.newest();
    // The first rise from nothing to full is awaited; after it the alpha swings between 1 and
    // _glowTargetAlpha without end.
    co_await _glow->tweenAlpha(1, _glowDuration).ease(_glowEasing);
    _glow->tweenAlpha(_glowTargetAlpha, _glowDuration).ease(_glowEasing).loops(-1, LoopType::Yoyo);
}

void TurnButton::StopGlow(bool instant) {
    if (!std::exchange(_isGlowing, false)) return;
    if (!_isHighlighted)
        Colorize(GetColors(), instant ? 0 : _defaultColorizationDuration, _defaultColorizationEasing, false);
    // Ended before the tweens are killed, so that glow can't start its endless swing afterwards.
    _breathing.end();
    killTweens(_glow.get());
    _glow->tweenAlpha(0, instant ? 0 : _glowDuration).ease(_glowEasing);
}

// ---- the two presses ----------------------------------------------------------------------------------------------
void TurnButton::ResetFills() {
    for (auto* fill : fills()) {
        killTweens(fill, true);
        fill->setFillAmount(0);
    }
}

void TurnButton::StartConformation() {
    // press has set _needsConformation by now, so this is the question whether he is sure.
    _text->SetRef(GetText());
    _text->tweenColor(GetColors().filledText, _fillDuration);
    scaleTo(_conformationScale, _scaleDuration);
    for (auto* fill : fills()) {
        killTweens(fill, true);
        fill->tweenFillAmount(0.5f, _fillDuration, _fillEasing);
    }
}

void TurnButton::StopConformation() {
    // The caller must have cleared _needsConformation, or GetText would give the question again.
    _text->SetRef(GetText());
    _text->tweenColor(GetColors().text, 0);
    scaleTo(_defaultScale, _scaleDuration);
    ResetFills();
}

Task<> TurnButton::press() {
    if (!_isEnabled || match().isOpponentTurn()) co_return;
    const double now = Application::current().time();
    // Who has nothing left to do needn't be asked whether he is sure.
    const bool isDone = match().isInPlayingPhase() && match().type() != MatchType::Tutorial
                        && now - _doneAt > double(_afterDeed) && (_isGlowing || (isAsking && !isAsking()));
    // The first press ends here. When nothing is left to do, the exchange isn't reached and this
    // very press goes on to end the turn.
    if (!isDone && !std::exchange(_needsConformation, true)) {
        _armedAt = now;
        StartConformation();
        onClicked();
        co_return;
    }
    // Whoever taps on and on meant something else, as long as somebody could still do it.
    const bool isMoreLeft =
        match().isInPlayingPhase() && match().type() != MatchType::Tutorial && isAsking && isAsking();
    // Early presses are dropped, and while more is left each one starts the wait again. With a
    // wait of 1 second and presses at 0, 0.6 and 1.2, the third comes 0.6 after the second and is
    // dropped; without the restart it would count.
    if (!isDone && now - _armedAt < (isMoreLeft ? _whileMoreIsLeft : _secondThought)) {
        if (isMoreLeft) _armedAt = now;
        co_return;
    }
    auto sending = _sending.take();    // a second end of turn would be the other side's
    if (!sending) co_return;
    // Noted before the wait, to tell afterwards whether the turn has moved on.
    int turn = match().turns();
    co_await match().EndTurn();
    // The next turn may have begun meanwhile, and may be the player's again.
    if (auto* match = _matchSubsystem->match(); match && match->turns() == turn) SetEnabled(false);
    onClicked();
}

bool TurnButton::isUnderPointer() const {
    return find<Rect>()->isUnder(_inputSubsystem->UI().GetTouchOrMousePosition());
}

void TurnButton::HandleClickOrTap() {
    // Once the end of the turn is being sent, a tap elsewhere no longer calls it back.
    if (!_isEnabled || !_needsConformation || _sending || match().type() == MatchType::Tutorial) return;
    // Taps on the button itself are left to press.
    if (isUnderPointer()) return;
    _needsConformation = false;
    StopConformation();
}

}
