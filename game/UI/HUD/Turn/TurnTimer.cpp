/*
 * Turns the whole seconds told by the match into a gauge that moves evenly, a number and a warning
 * colour. Each told second sets where the gauge starts from, and LateUpdate carries it on frame by
 * frame. A refill at a turn change takes the gauge over meanwhile: while _resetting is held,
 * LateUpdate keeps off and the warning and the pulse wait.
 */
#include "game/UI/HUD/Turn/TurnTimer.h"

#include "game/Core/Match/Match.h"

namespace tindlewick::hud {

COMPONENT(TurnTimer, MatchWidget)

void TurnTimer::Follow(match::EventBus& events) {
    // Kept before any pulse tints the background, as pulse and calm both lead back to it.
    _defaultBackgroundColor = _background->color();
    _timer->setFillAmount(0);
    tellSeconds(0);
    events.Gameplay.OnTimeUpdated.add(this, &TurnTimer::HandleTimerUpdate);
    events.Gameplay.OnTurnChanged.add(this, &TurnTimer::HandleTurnChanged);
}

float TurnTimer::normalizedTime() const {
    auto* match = _matchSubsystem->match();
    // Without a match or a turn time this is 0, so nothing is divided by zero. 15 seconds left of
    // 60 give 0.25.
    return match && match->turnTime() > 0 ? std::clamp(float(_time) / float(match->turnTime()), 0.f, 1.f) : 0;
}

void TurnTimer::HandleTurnChanged() {
    tellSeconds(0);
    ResetTimer(1);
}

void TurnTimer::tellSeconds(int left) {
    if (!_seconds) return;
    _seconds->rect().above()->object().setActive(left > 0);
    if (left <= 0) return;
    _seconds->setText(std::to_string(left));
    _seconds->setColor(left <= _fewSeconds ? std::optional(_warningColor) : std::nullopt);
}

void TurnTimer::HandleTimerUpdate(int time, int) {
    // The first time after none at all, as on joining a running turn, fills the gauge in a tween
    // instead of creeping up over a second.
    bool isFirst = !_time && time > 0;
    _time = time;
    tellSeconds(time);
    if (_resetting) return;    // the next second goes on from here
    if (isFirst) return ResetTimer(normalizedTime());
    _from = _timer->fillAmount(), _fromColor = _timer->color(), _way = 0;
}

// From one second to the next. A tween each time would be a handful of things to make and to throw away.
void TurnTimer::LateUpdate() {
    if (_way >= 1 || _resetting) return;
    // _way grows by the seconds passed, so it reaches 1 one second after it was set to 0.
    _way = std::min(1.f, _way + Application::current().deltaTime());
    float to = normalizedTime();
    _timer->setFillAmount(between(_from, to, _way));
    if (_mode == TurnTimerMode::Gradient) _timer->setColor(between(_fromColor, _gradient.at(to), _way));
}

Task<> TurnTimer::refill(float share) {
    co_await _reset.newest();    // the turn may change again during the refill
    auto resetting = _resetting.take();
    killTweens(_timer.get());
    // Ends the way of the old turn, so that the gauge rests after the refill until the next second
    // is told.
    _way = 1;
    if (_mode == TurnTimerMode::Gradient)
        _timer->tweenColor(_gradient.at(share), _resetTimerDuration).ease(_resetTimerEasing);
    else
        _timer->tweenColor(match().isPlayerTurn() ? _neutralPlayerColor : _neutralOpponentColor, _colorFadeDuration)
            .ease(_colorFadeEasing);
    co_await _timer->tweenFillAmount(share, _resetTimerDuration, _resetTimerEasing);
}

Task<> TurnTimer::warn() {
    co_await scope.join();
    if (_mode != TurnTimerMode::TwoColors) co_return;
    // A refill kills the tweens of the gauge and sets a neutral colour, which would undo a warning
    // begun before it.
    co_await While([this] { return bool(_resetting); });
    _timer->tweenColor(_warningColor, _colorFadeDuration).ease(_colorFadeEasing);
}

void TurnTimer::StartBackgroundPulse() {
    // The exchange lets a second call pass without starting a second loop.
    if (!std::exchange(_isHighlighted, true)) pulse().forget();
}
void TurnTimer::StopBackgroundPulse() {
    if (std::exchange(_isHighlighted, false)) calm().forget();
}

Task<> TurnTimer::pulse() {
    co_await scope.join();
    co_await While([this] { return bool(_resetting); });
    while (_isHighlighted)
        for (auto color : {_highlightBackgroundColor, _defaultBackgroundColor})
            co_await _background->tweenColor(color, 0.5f).ease(_highlightBackgroundEasing);
}

Task<> TurnTimer::calm() {
    co_await scope.join();
    co_await While([this] { return bool(_resetting); });
    _background->tweenColor(_defaultBackgroundColor, 0.5f).ease(_highlightBackgroundEasing);
}

}
