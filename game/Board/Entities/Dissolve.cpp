/*
 * Lets an object appear or vanish by swapping its materials for a dissolving one and fading its
 * amount, where 0 is whole and 1 is gone. Skinned renderers form the figure, the others its
 * things, and each group has its own parameters and start. Run fades over time, Apply sets an
 * amount at once, and Clear gives back the usual materials that put has remembered.
 */
#include "game/Board/Entities/Dissolve.h"

#include "engine/base/Enums.h"
#include "game/Board/Entities/Parts.h"

namespace tindlewick::entities {

COMPONENT(Dissolve, Component)

Dissolve::Kind Dissolve::kindOf(bool isFigure, const Given& given) const {
    // What the caller gives goes before the defaults of the group.
    Kind kind{{}, given.value_or(isFigure ? _figure : _things)};
    for (auto* renderer : object().findAllBelow<Renderer>(false)) {
        auto* exclude = renderer->find<Exclude>();
        if ((!exclude || !exclude->Check(ExcludeFrom::Dissolve)) && bool(renderer->find<SkinnedRenderer>()) == isFigure)
            kind.renderers.emplace_back(renderer);
    }
    return kind;
}

void Dissolve::put(const Kind& kind, float amount) {
    const auto axis = int(kind.params.axis);
    for (auto& renderer : kind.renderers) {
        // Remembered only once: a second put would otherwise take the dissolving material for the
        // usual one, and Clear could never bring that back.
        if (std::ranges::find(_usual, renderer, [](auto& one) { return one.first; }) == _usual.end())
            _usual.emplace_back(renderer, renderer->sharedMaterial());
        renderer->setMaterial(kind.params.material.get());
        renderer->setGlowing(false);
        auto& material = renderer->material();
        for (auto one : {DissolveAxis::X, DissolveAxis::Y, DissolveAxis::Z})
            material.setKeyword("_DIRECTION_AXIS_" + std::string(nameOf(one)), one == kind.params.axis);
        // The size along the chosen axis, as the renderer's own bounds have it.
        material.setFloat("_Object_Height", renderer->localBounds().size()[axis]);
        material.setFloat("_Inverse", kind.params.inverse ? 1 : 0);
        material.setFloat("_Dissolve", amount);
    }
}

IPromise Dissolve::fade(const Kind& kind, float amount) {
    std::vector<IPromise> fades;
    for (auto& renderer : kind.renderers) {
        if (!renderer) continue;    // an arrow has flown meanwhile
        fades.push_back(tweenTo([renderer] { return renderer->material().getFloat("_Dissolve"); },
                                [renderer](float now) { renderer->material().setFloat("_Dissolve", now); }, amount,
                                kind.params.duration)
                            .ease(kind.params.easing)
                            .target(renderer.get())
                            .ToPromise());
    }
    return All(fades);
}

Task<> Dissolve::Show(Given figure, Given things) { return Run(true, std::move(figure), std::move(things)); }
Task<> Dissolve::Hide(Given figure, Given things) { return Run(false, std::move(figure), std::move(things)); }

// A newer call takes over: what was on its way to appear must not come back when it vanishes meanwhile.
Task<> Dissolve::Run(bool shows, Given given, Given givenThings) {
    co_await scope.join();
    co_await _running.newest();
    std::vector<IPromise> parts;
    // Children run alongside with their own parameters; those given here aren't passed on.
    for (auto& child : _children)
        if (child) parts.emplace_back(shows ? child->Show() : child->Hide());

    auto figure = kindOf(true, given), things = kindOf(false, givenThings);
    const float to = shows ? 0 : 1;
    // Starts from the opposite end: at 1 to appear, at 0 to vanish.
    put(figure, 1 - to);
    put(things, 1 - to);
    parts.push_back(fade(figure, to));
    const bool isLate = shows || figure.params.inverse;
    // The things follow the figure after a share of its duration. If that is 1 second and
    // _thingsStart 0.3, they wait 300 ms when appearing, and 700 ms when vanishing unless the
    // figure's dissolve is inverse.
    co_await Delay(int(figure.params.duration * (isLate ? _thingsStart : 1 - _thingsStart) * 1000));
    parts.push_back(fade(things, to));
    co_await All(parts);
    // After hiding, the dissolving material stays on, which keeps the object unseen; the usual
    // ones stay remembered for the next Show.
    if (shows) Clear();
}

void Dissolve::Apply(float amount, Given figure, Given things) {
    // A Show or Hide under way would otherwise go on to its next fade and change this amount. Even
    // an amount of 0 leaves the dissolving material on until Clear.
    _running.end();
    put(kindOf(true, figure), amount);
    put(kindOf(false, things), amount);
    for (auto& child : _children)
        if (child) child->Apply(amount);
}

void Dissolve::Clear() {
    // Empties the list as it goes through it, so the next put remembers afresh. Renderers that are
    // gone by now are passed over.
    for (auto& [renderer, material] : std::exchange(_usual, {}))
        if (renderer) {
            renderer->setMaterial(material.get());
            renderer->setGlowing(true);
        }
}

}
