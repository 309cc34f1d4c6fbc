/*
 * Corrects the local scale of rectangles, either to hold them within shares of the screen or to
 * undo uneven scaling from above. Both components start from the scale of the parent, so what lies
 * above has to have its scale before they run.
 */
#include "game/Kit/RectScaler.h"

#include "engine/widgets/Interface.h"

namespace tindlewick::kit {

COMPONENT(RectScaler, Component)
COMPONENT(RectReUniformer, Component)

static vec2 scaleAbove(const Transform& transform) {
    return transform.parent() ? vec2(transform.parent()->scale()) : vec2(1);
}

vec3 RectScaler::CalculateScale() const {
    auto& interface = Interface::current();
    auto size = find<Rect>()->size() * scaleAbove(transform()) * interface.unit();
    auto share = [](bool scales, float size, float screen, float least, float most) {
        if (!scales || size <= 0) return 1.f;
        // A width of 1200 on a screen of 1000 with a most of 0.8 gives 800 / 1200, about 0.67. A
        // size of zero has left with 1 before it could be a divisor.
        if (size > most * screen) return most * screen / size;
        return size < least * screen ? least * screen / size : 1.f;
    };
    float x = share(_scaleX, size.x, float(interface.screen().size.x), _minScaleX, _maxScaleX);
    float y = share(_scaleY, size.y, float(interface.screen().size.y), _minScaleY, _maxScaleY);
    if (_scaleUniform) {    // when one wants to shrink and the other to grow, both have their way
        if ((x < 1 && y <= 1) || (x <= 1 && y < 1)) x = y = std::min(x, y);
        else if ((x > 1 && y >= 1) || (x >= 1 && y > 1)) x = y = std::max(x, y);
    }
    return {x, y, 1};
}

void RectReUniformer::Scale() {
    auto above = scaleAbove(transform());
    auto& rect = *find<Rect>();
    auto size = rect.size();
    if (std::abs(above.x - above.y) < 1e-6f * std::max(std::abs(above.x), std::abs(above.y))) return;
    auto scale = transform().localScale();
    // The larger axis is brought down to the smaller: with 2 by 1 above, x is halved and both come
    // out at 1.
    if (above.y < above.x) scale.x *= above.y / above.x;
    else scale.y *= above.x / above.y;
    transform().setLocalScale(scale);
    // Dividing by the new scale makes up for the shrinking: 100 wide at a scale of 0.5 becomes
    // 200.
    if (_keepWidth) rect.setWidth(size.x / scale.x);
    if (_keepHeight) rect.setHeight(size.y / scale.y);
}

}
