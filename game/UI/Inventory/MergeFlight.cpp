/*
 * Animates things along spiral arms into a result in the middle. Open has to run first: it makes
 * the material copy whose shader values the flights move, and sets the things out at the ends of
 * the arms. The public Fly clears the panel away, launches the indexed Fly once for each thing,
 * and fades everything out when all have arrived.
 */
#include "game/UI/Inventory/MergeFlight.h"

#include "engine/motion/TransformTweens.h"

namespace tindlewick::inventory {

COMPONENT(MergeFlight, Component)

vec2 MergeFlight::placeOf(std::size_t index, float way) const {
    constexpr float pi = 3.14159265f;
    const float angle = pi / 2 + 2 * pi * (float(index) / float(_things.size()) + _turns * way),
                distance = _radius * (1 - way);
    return {-std::cos(angle) * distance * _stretch, std::sin(angle) * distance};
}

void MergeFlight::show(std::string_view value, float to, float seconds) {
    const ShaderProperty property(value);
    tweenTo([curve = _curve, property] { return curve->getFloat(property); },
            [curve = _curve, property](float now) { curve->setFloat(property, now); }, to, seconds)
        .target(this);
}

Task<> MergeFlight::Open() {
    co_await scope.join();
    // The arms get a copy of their own, so that the animated values don't reach others that use
    // the same material.
    _curve = _arms->material()->copy();
    _arms->setMaterial(_curve.get());
    show("_Drawn", 1, 0.4f);
    for (std::size_t i = 0; i < _things.size(); ++i) {
        _things[i]->setAt(placeOf(i, 0));
        auto& thing = _things[i]->transform();
        thing.setLocalScale(vec3(0));
        tweenLocalScale(thing, vec3(1), 0.25f).ease(Ease::OutBack).delay(0.1f * float(i + 1));
    }
}

Task<> MergeFlight::Fly() {
    co_await scope.join();
    auto& stage = *find<Rect>();
    auto& panel = _panel->transform();
    _panel->setInteractable(false);
    _panel->tweenAlpha(0, 0.3f);
    tweenLocalScale(panel, vec3(0.9f), 0.3f).ease(Ease::InCubic);
    // Its anchors hang on the left part of the screen: from there to the middle.
    const auto middle = stage.above()->onScreen().middle();
    tweenLocalPosition(stage.transform(), vec3(stage.above()->fromScreen(middle), 0), 0.5f).ease(Ease::InOutSine);
    _glow->tweenAlpha(1, 0.5f);
    co_await Delay(300);
    std::vector<IPromise> flights;
    for (std::size_t i = 0; i < _things.size(); ++i) {
        // Not awaited here, so the flights overlap: by default they start 0.2 seconds apart and
        // take 1.5 seconds each.
        flights.push_back(Fly(i));
        co_await Delay(int(_gap * 1000));
    }
    co_await All(flights);
    co_await Delay(700);    // to see what has become of them
    co_await find<OpacityGroup>()->tweenAlpha(0, 0.25f);
}

Task<> MergeFlight::Fly(std::size_t index) {
    co_await scope.join();
    if (_flightSound) _flightSound->Play();
    // at() throws beyond the third name, so no more than three things can fly.
    const ShaderProperty head(std::array{"_First", "_Second", "_Third"}.at(index));
    co_await tweenTo([] { return 0.f; },
                     [this, index, head](float way) {
                         auto& thing = *_things[index];
                         thing.setAt(placeOf(index, way));
                         thing.transform().setLocalScale(vec3(1 - 0.8f * way));
                         _curve->setFloat(head, way);
                     },
                     1, _duration)
        .target(this)
        .ease(Ease::InSine);
    SetActiveSafe(&_things[index]->object(), false);
    if (auto& sound = index + 1 < _things.size() ? _arrivalSound : _endSound) sound->Play();
    auto& result = _result->transform();
    // Goes by index, not by a count of arrivals: with equal durations and staggered starts, the
    // highest index comes in last.
    const bool isLast = index + 1 == _things.size();
    result.setLocalScale(vec3(isLast ? 1.3f : 1.06f));
    tweenLocalScale(result, vec3(1), isLast ? 0.3f : 0.15f).ease(Ease::OutBack);
    if (isLast) Destroy(Instantiate(*_landing, &_result->object()), 1.5f);
}

}
