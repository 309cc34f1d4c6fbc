/*
 * Colours, turns and scales the ring under a pawn and lights the pawn's own renderers to match.
 * Selection and targeting events, and calls from outside, start tweens that move shares between 0
 * and 1; their steps store the share and have choose, light or tint derive the look from it. Init
 * settles the side, on which colours, edges and gradient depend.
 */
#include "game/Board/Entities/PlayerIndicator.h"

#include "engine/graphics/Texture.h"
#include "game/Board/Entities/Pawn.h"

namespace tindlewick::entities {

COMPONENT(PlayerIndicator, Component)

void PlayerIndicator::Created() { choose(0); }

Task<> PlayerIndicator::Start() {
    if (auto* selectable = findAbove<Selectable>()) {
        selectable->OnSelected.add(this, [this] { turnTo(1); });
        selectable->OnDeselected.add(this, [this] { turnTo(0); });
    }
    if (auto* targetable = findAbove<Targetable>()) {
        targetable->OnTargeted.add(this, [this] { change(_targeting, _targeted, true); });
        targetable->OnUntargeted.add(this, [this] { change(_targeting, _targeted, false); });
    }
    co_return;
}

void PlayerIndicator::Init(const Pawn& pawn) {
    _isFoe = pawn.isOpponentOwned();
    _ring->setModel((_isFoe ? _opponentRing : _playerRing).get());
    tint();
    light();
}

void PlayerIndicator::tint() const {
    const auto color = mix(_isFoe ? _opponentColor : _playerColor, _isFoe ? _opponentAside : _playerAside, _aside);
    // The two alphas multiply: half faded in, a colour of alpha 0.5 is drawn with 0.25.
    _ring->material().setColor("_Color", color.withAlpha(_shown * color.a));
}

// Its thorns point into the corners of the square, wherever the figure looks.
void PlayerIndicator::LateUpdate() {
    transform().matrix();    // from here on a turn above it gives another version
    if (std::exchange(_version, transform().version()) == transform().version()) return;
    constexpr quat upright{1, 0, 0, 0};
    // The product is the cosine of half the angle between both, so about 1.6 degrees are let pass.
    // Its sign says nothing, since a quaternion and its negative are the same turn.
    if (std::abs(glm::dot(transform().rotation(), upright)) < 0.9999f) transform().setRotation(upright);
}

void PlayerIndicator::fade(float alpha, bool instant) {
    auto step = [this](float now) { _shown = now, tint(); };
    tweenTo([this] { return _shown; }, step, alpha, instant ? 0 : _fadeDuration).ease(Ease::Linear).target(this);
    // The glow does not follow _shown, so hiding has to end the choice too, or it would run on
    // without its ring.
    if (alpha == 0) turnTo(0);
}

void PlayerIndicator::turnTo(float chosen) {
    if (chosen > 0)
        _glow->material().setTexture("_Gradient", toTexture(_isFoe ? _opponentGradient : _playerGradient, 256).get());
    _choosing.Kill();
    _choosing = tweenTo([this] { return _chosen; }, [this](float now) { choose(now); }, chosen, _transitionDuration);
    _choosing.ease(Ease::OutQuad).target(this);
}

// The share has to be a field of this object, for the steps write through the reference long after
// this call. A new tween starts from the value reached: broken off at 0.4, it goes on from 0.4.
void PlayerIndicator::change(Tween& tween, float& share, float wanted) {
    auto step = [this, &share](float now) { share = now, light(), tint(); };
    tween.Kill();
    tween = tweenTo([&share] { return share; }, step, wanted, _transitionDuration);
    tween.ease(Ease::OutQuad).target(this);
}

void PlayerIndicator::setAside(float share) {
    // Compared with what was last asked for, not with _aside, which may still be on its way:
    // asking twice for 1 does not start the tween again.
    if (std::exchange(_wantedAside, share) != share) change(_stepping, _aside, share);
}

void PlayerIndicator::setInReach(bool inReach) {
    if (std::exchange(_isInReach, inReach) != inReach) change(_reaching, _inReach, inReach);
}

void PlayerIndicator::light() const {
    auto* pawn = findAbove<Pawn>();
    if (!pawn) return;
    const auto side = mix(_isFoe ? _opponentEdge : _playerEdge, _inReachEdge, _inReach);
    // Being aimed at outranks being chosen: once _targeted is above 0, the chosen edge drops out.
    const auto edge =
        _targeted > 0
            ? mix(side, _isFoe ? _targetedEdge : _helpedEdge, _targeted)
            : mix(side, _chosenEdge, _chosen * std::max(0.f, 1 - _aside));    // who is about to leave has half left
    for (auto* renderer : pawn->object().findAllBelow<Renderer>()) {
        auto* material = renderer->sharedMaterial();
        // By the default values a chosen pawn gets 1.1 and one set aside -0.62.
        const float shown = material ? material->getFloat("_Lit") : 0,
                    wanted = _light + _chosen * _selectedLight + _targeted * _targetedLight + _aside * _asideLight;
        if (shown != wanted && (!material || material->has("_Lit"))) renderer->material().setFloat("_Lit", wanted);
        if (material && material->has("_Outline") && material->getColor("_Outline") != edge)
            renderer->material().setColor("_Outline", edge);
    }
}

// The ring below grows with the light that runs in it.
void PlayerIndicator::choose(float share) {
    _chosen = share;
    _ring->transform().setLocalScale(vec3(between(1, _selectedSize, share)));
    _glow->object().setActive(share > 0);
    light();
    if (share == 0) return;
    auto& material = _glow->material();
    material.setFloat("_Alpha", share);
    material.setFloat("_Speed", _selectedAnimationSpeed);
    material.setFloat("_Circle_Size", _selectedCircleSize);
    material.setFloat("_Border_Size", between(_unselectedBorderSize, _selectedBorderSize, share));
}

}
