/*
 * Gives a figure's renderers the ghost material and steers its look through shader values. Apply
 * has to come first: it collects the renderers that colours, firmness and fades then walk over. A
 * dissolve value of 0 shows the figure, 1 hides it.
 */
#include "game/Board/Entities/Ghostable.h"

#include "game/Board/Entities/Parts.h"

namespace tindlewick::entities {

COMPONENT(Ghostable, Component)

Ghostable& Ghostable::Create() {
    auto* copy = Instantiate(object(), object().parent());
    copy->setName("Ghost " + object().name());
    auto& ghost = *copy->find<Ghostable>();
    // Starts fully dissolved, so the copy stays unseen until FadeIn.
    ghost.Apply(1);
    return ghost;
}

void Ghostable::Apply(float dissolve) {
    _renderers.clear();
    for (auto* renderer : object().findAllBelow<Renderer>()) {
        // Excluded renderers keep their own material and stay out of the list, so later fades and
        // colours pass them by.
        if (auto* exclude = renderer->find<Exclude>(); exclude && exclude->Check(ExcludeFrom::Ghost)) continue;
        renderer->setMaterial(_material.get());
        renderer->setCastsShadow(false);
        renderer->setGlowing(false);
        renderer->material().setFloat("_Object_Height", renderer->localBounds().high().y);
        _renderers.push_back(renderer);
    }
    SetDissolveValue(dissolve);
}

void Ghostable::SetDissolveValue(float value) {
    for (auto& renderer : _renderers)
        if (renderer) renderer->material().setFloat("_Dissolve", value);
}

float Ghostable::dissolveValue() const {
    // The first renderer speaks for all, as they are all given the same value. Without one the
    // figure counts as gone.
    return _renderers.empty() || !_renderers[0] ? 1 : _renderers[0]->material().getFloat("_Dissolve");
}

void Ghostable::SetColors(Color color1, Color color2) {
    for (auto& renderer : _renderers)
        if (renderer) {
            renderer->material().setColor("_Color1", color1);
            renderer->material().setColor("_Color2", color2);
        }
}

void Ghostable::StandFirm(bool firm) {
    _isFirm = firm;
    for (auto& renderer : _renderers) {
        if (!renderer) continue;
        // Firm sets both to 1; otherwise they go back to the configured values, 0.88 and 0.66 by
        // default.
        renderer->material().setFloat("_Presence", firm ? 1 : _presence);
        renderer->material().setFloat("_Solidity", firm ? 1 : _solidity);
        renderer->setCastsShadow(firm);
        renderer->setGlowing(firm);
    }
}

Promise<> Ghostable::FadeIn() { return FadeTo(0, _fadeInDuration, _fadeInEase); }
Promise<> Ghostable::FadeOut() { return FadeTo(1, _fadeOutDuration, _fadeOutEase); }

Promise<> Ghostable::FadeTo(float value, float seconds, Ease ease) {
    // The old fade has to stop first, or two tweens would write the same value. The new one starts
    // from the present value but takes its full time.
    _fade.Kill();
    _fade = tweenTo([this] { return dissolveValue(); }, [this](float now) { SetDissolveValue(now); }, value, seconds);
    _fade.ease(ease).target(this);
    Promise<> faded;
    // Resolved on completion and on a kill alike, so whoever awaits a fade that is cut short isn't
    // left waiting.
    _fade.onComplete([faded] { faded.Resolve(); }).onKill([faded] { faded.Resolve(); });
    return faded;
}

}
