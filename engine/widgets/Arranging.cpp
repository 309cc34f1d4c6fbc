/*
 * Helpers that fit images and rectangles, scroll an entry to the middle of a view, at once or as a
 * tween, and turn a button's next click into a promise.
 */
#include "engine/widgets/Arranging.h"

#include "engine/widgets/Interface.h"
#include "engine/widgets/Theme.h"

namespace tindlewick {

void SetSpriteNativeSize(Image& image, Sprite sprite) {
    image.setSprite(sprite);
    if (sprite) image.rect().setSize(sprite.data->size);
}

void AnchorsToCorners(Rect& target) {
    auto* above = target.above();
    if (!above) return;
    auto room = above->size(), size = target.size();
    // Measured before the setters change anything. In a 200 wide parent, a 50 wide target at 0,
    // both pivots 0.5, starts at 100 - 25 = 75: anchors 0.375 to 0.625.
    auto corner = vec2(target.transform().localPosition()) + above->pivot() * room - target.pivot() * size;
    target.setAnchor({corner / room, (corner + size) / room});
    target.setMargin({});
    target.setAt({0, 0});
}

float ComputeCenterVerticallyOffset(const ScrollView& scrollRect, const Rect& target) {
    auto content = scrollRect.content().onScreen(), entry = target.onScreen();
    // Dividing by the unit turns screen distance into interface size: 600 at unit 2 in a view 400
    // high gives 300 - 200 = 100.
    return (entry.middle().y - content.y) / Interface::current().unit() - scrollRect.rect().height() / 2;
}
void CenterVerticallyOn(ScrollView& scrollRect, const Rect& target) {
    scrollRect.setOffset({scrollRect.offset().x, ComputeCenterVerticallyOffset(scrollRect, target)});
}
Tween DOCenterVerticallyOn(ScrollView& scrollRect, const Rect& target, float duration) {
    return tweenTo([view = &scrollRect] { return view->offset().y; },
                   [view = &scrollRect](float y) { view->setOffset({view->offset().x, y}); },
                   ComputeCenterVerticallyOffset(scrollRect, target), duration)
        .target(&scrollRect);
}

Promise<Ref<Button>> ToPromise(Button& button) {
    Promise<Ref<Button>> clicked(button.scope);
    // Shared because the handler needs its own remover, which exists only once add() has returned.
    auto forget = std::make_shared<std::function<void()>>();
    *forget = button.onClick.add(&button, [clicked, forget, button = &button] {
        (*forget)();
        clicked.Resolve(button);
    });
    return clicked;
}

}
