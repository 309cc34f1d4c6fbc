/*
 * Plays the end of an explosive obstacle, from the fuse to the blast. Setup picks the ground
 * picture for the type of explosion; Explode then fades that picture, makes the model flash and
 * swell, starts the blast's effects and shrinks the model to nothing. Each stage is awaited before
 * the next, except the picture's fade, which runs beside the flashing.
 */
#include "game/Board/Entities/Explosive.h"

#include "engine/motion/TransformTweens.h"

namespace tindlewick::entities {

COMPONENT(Explosive, Component)

void Explosive::Setup(const board::ExplosiveObstacleBehaviour& parameters) {
    _type = parameters.type;
    if (!_decal) return;
    // A type without a texture switches the whole decal off, so that no wrong shape shows.
    if (auto* texture = _decalTextures.find(_type)) _decal->setTexture(texture->get());
    else _decal->object().setActive(false);
}

Task<> Explosive::Explode() {
    co_await scope.join();
    if (_decal) {
        auto get = [decal = _decal] { return decal->material().getColor("_Color"); };
        auto set = [decal = _decal](Color color) { decal->setColor(color); };
        tweenTo(get, set, Color{1, 1, 1, 0}, 0.2f).ease(Ease::OutCirc).target(_decal.get());
    }
    const auto where = transform().position();
    if (_fuseSoundEffect) _fuseSoundEffect->Play(where);

    auto& place = _model->transform();
    // Size and tint are read before the first swell changes them, since every flash returns to
    // them.
    const auto size = place.localScale();
    auto& material = _model->material();
    const auto tint = material.getColor("_Tint");
    auto swell = [&](Color color, vec3 scale) {
        // Each flash is two swells, out and back: 0.5 s for 3 flashes gives 0.5 / 6, about 0.083 s
        // each. With a count of 0 the loop never calls this, so nothing is divided by zero.
        const float seconds = _flashDuration / float(2 * _flashCount);
        auto get = [model = _model] { return model->material().getColor("_Tint"); };
        auto set = [model = _model](Color now) { model->material().setColor("_Tint", now); };
        auto flash = tweenTo(get, set, color, seconds).ease(Ease::OutCirc).target(_model.get());
        auto pulse = tweenLocalScale(place, scale, seconds).ease(Ease::OutCirc);
        return All({flash.ToPromise(), pulse.ToPromise()});
    };
    for (int i = 0; i < _flashCount; ++i) {
        co_await swell(_flashColor, size * _pulseSizeFactor);
        co_await swell(tint, size);
    }

    auto show = [&](effects::VisualEffectDefinition effect) { effect.SetPosition(where).Instantiate(); };
    if (_explosionSoundEffect) _explosionSoundEffect->Play(where);
    show(_explosionEffect);
    co_await WaitFor::Frames(1);
    show(_novaEffect);
    show(_groundCrackEffect);
    // The model is left at scale 0; nothing here gives it its size back.
    co_await tweenLocalScale(place, vec3(0), _scaleDownDuration).ease(Ease::OutQuad);
}

}
