/*
 * Creates a coin and starts its growth and its flight together, without waiting for either.
 */
#include "game/Kit/Coins.h"

#include "engine/motion/TransformTweens.h"
#include "engine/widgets/RectTweens.h"

namespace tindlewick::kit {

Rect& SpringOut(const SceneObject& prefab, SceneObject& parent, float radius, float seconds, Ease ease) {
    auto& coin = *Instantiate(prefab, &parent)->find<Rect>();
    auto& random = Application::current().random();
    // The root spreads coins evenly over the disc: a draw of 0.25 gives half the radius, which
    // encloses a quarter of the area.
    const float angle = random.range(0.f, 6.2831853f), far = std::sqrt(random.range(0.f, 1.f)) * radius;
    const auto size = coin.transform().localScale();
    coin.transform().setLocalScale(vec3(0));
    tweenLocalScale(coin.transform(), size, seconds).ease(ease);
    moveTo(coin, vec2(std::cos(angle), std::sin(angle)) * far, seconds).ease(ease);
    return coin;
}

}
