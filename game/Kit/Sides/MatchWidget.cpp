/*
 * Holds a widget back until a match runs and then lets it subscribe; slides and fades a panel at
 * once, to its place or away from it.
 */
#include "game/Kit/Sides/MatchWidget.h"

#include "engine/widgets/RectTweens.h"
#include "game/Board/Board.h"

namespace tindlewick::hud {

COMPONENT(MatchWidget, Component)
COMPONENT(Panel, MatchWidget)

board::Board* MatchWidget::board() const { return gameplay().Board.as<board::Board>().get(); }

Task<> MatchWidget::Start() {
    co_await scope.join();
    co_await Until([this] { return _matchSubsystem->match(); });
    Follow(match().events());
}

void Panel::Created() { _defaultAnchoredPosition = rect().at(); }

Task<> Panel::move(bool visible, bool instant) {
    // The call's own number. A Hide that a Show has overtaken finds a higher one in _moves at the
    // end and leaves the object active.
    auto move = ++_moves;
    _isVisible = visible;
    auto& group = *find<OpacityGroup>();
    if (visible) object().setActive(true);
    group.setInteractable(visible), group.setTakesPointer(visible);    // what can be seen can be pressed

    // Slide and fade both carry this as their target, so one call stops what an earlier move left
    // running.
    killTweens(this);
    auto& rect = this->rect();
    auto to = visible ? _defaultAnchoredPosition : _defaultAnchoredPosition + away();
    float seconds = instant ? 0 : visible ? _showDuration : _hideDuration;
    auto easing = visible ? _showEasing : _hideEasing;
    moveTo(rect, to, seconds).target(this).ease(easing);
    co_await tweenTo([&group] { return group.alpha(); }, [&group](float alpha) { group.setAlpha(alpha); }, visible,
                     seconds)
        .target(this)
        .ease(easing);
    if (move == _moves && !visible) object().setActive(false);
}

}
