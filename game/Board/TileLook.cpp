/*
 * Shows a square's look on up to three layers: the mark, the mark again over figures, and a
 * painted rectangle with a dot. Static and Pulsing stop the tweens that ran before and start their
 * own, which call show at each step. show puts the step on the renderers and stores it in _shown,
 * where the next tween begins, so an interrupted change goes on without a jump.
 */
#include "game/Board/TileLook.h"

#include "engine/graphics/Meshes.h"

namespace tindlewick::board {

COMPONENT(TileLook, Component)

void TileLook::Created() {
    _mark->setEnabled(false);
    _square->setEnabled(false);
    _through->setEnabled(false);
}

Task<> TileLook::Static(Properties properties, std::optional<Transition> transition) {
    // Compared with what is wanted, not with _shown, so a repeated call leaves a running change
    // alone instead of starting it again.
    if (!_pulsing && _wanted == properties) co_return;
    co_await _newest.newest();
    killTweens(this);
    _pulsing = false, _wanted = properties;
    if (transition) co_await change(properties, *transition);
    else show(properties);
}

Task<> TileLook::Pulsing(Properties from, Properties to, Transition pulse, std::optional<Transition> transition) {
    if (_pulsing && _wanted == from && _pulsingTo == to) co_return;
    co_await _newest.newest();
    killTweens(this);
    _pulsing = true, _wanted = from, _pulsingTo = to;
    // A false result ends the call here, so a change that was cut off starts no swing.
    if (transition && !co_await change(from, *transition)) co_return;
    show(from);
    // Not awaited, as it repeats without end; the killTweens of a later call stops it.
    change(to, pulse).loops(-1, LoopType::Yoyo);
}

void TileLook::Lift(float height) {
    for (auto& layer : {_mark, _square, _through})
        layer->transform().setLocalPosition(layer->transform().localPosition() + vec3(0, height, 0));
}

Tween TileLook::change(Properties to, Transition transition) {
    return tweenTo([this] { return _shown; }, [this](const Properties& properties) { show(properties); }, to,
                   transition.duration)
        .ease(transition.easing)
        .target(this);
}

void TileLook::show(const Properties& properties) {
    _shown = properties;
    const bool marked = properties.mark && properties.color.a > 0;
    for (auto& layer : {_mark, _through}) {
        const bool isSeen = marked && (layer == _mark || !std::ranges::count(_behindFigures, properties.mark));
        layer->setEnabled(isSeen);
        if (!isSeen) continue;
        if (layer->model() != properties.mark.get()) layer->setModel(properties.mark.get());
        const float share = layer == _mark ? 1 : _throughFigures;
        // With _throughFigures at 0.55, a mark of alpha 0.8 is drawn over figures at 0.44.
        layer->material().setColor("_Color", properties.color.withAlpha(properties.color.a * share));
        layer->transform().setLocalScale({properties.rectSize, 1, properties.rectSize});
    }
    auto painted = properties;
    // The mark stands in for the rectangle's fill and border; background and dot are still
    // painted.
    if (properties.mark) painted.color = painted.borderColor = Properties::none;
    const bool seen = painted.backgroundColor.a > 0 || painted.borderColor.a > 0 || painted.color.a > 0
                      || (painted.dotSize > 0 && painted.dotColor.a + painted.dotBorderColor.a > 0);
    _square->setEnabled(seen);
    if (!seen) return;
    if (!_square->model()) _square->setModel(flatSquare());
    if (!_material) _material.emplace(&_square->material());
    _material->setProperties(painted);
}

}
