/*
 * Shows an explosive obstacle: Setup picks the decal for its type, and Explode flashes and pulses
 * the model before it shrinks to nothing.
 */
#include "game/Gameplay/Entities/Explosive.h"

#include "engine/motion/TransformTweens.h"

namespace tindlewick::entities {

COMPONENT(Explosive, Component)

void Explosive::Setup(const board::ExplosiveObstacleBehaviour& parameters) {
    _type = parameters.type;
    // A type without a texture hides its decal.
    if (!_decal) return;
    if (auto* texture = _decalTextures.find(_type)) _decal->setTexture(texture->get());
    else _decal->object().setActive(false);
}

Task<> Explosive::Explode() {
    auto& place = _model->transform();
    const auto size = place.localScale();
    auto& material = _model->material();
    const auto tint = material.getColor("_Tint");
    auto swell = [&](Color color, vec3 scale) {
        // One flash takes two calls, out and back, so 0.6 s and 3 flashes give 0.1 s a call.
        const float seconds = _flashDuration / float(2 * _flashCount);
        auto get = [model = _model] { return model->material().getColor("_Tint"); };
        auto set = [model = _model](Color now) { model->material().setColor("_Tint", now); };
        auto flash = tweenTo(get, set, color, seconds).ease(Ease::OutCirc).target(_model.get());
        auto pulse = tweenLocalScale(place, scale, seconds).ease(Ease::OutCirc);
        return All({flash.ToPromise(), pulse.ToPromise()});
    };
    // Each round ends at the tint and size read at the start, so the pulses don't add up.
    for (int i = 0; i < _flashCount; ++i) {
        co_await swell(_flashColor, size * _pulseSizeFactor);
        co_await swell(tint, size);
    }
    co_await WaitFor::Frames(1);
    co_await tweenLocalScale(place, vec3(0), _scaleDownDuration).ease(Ease::OutQuad);
}

}
