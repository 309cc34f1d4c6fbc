/*
 * Scales a scrolling strip to the screen and keeps a hint at its right end in step with how much
 * is still hidden there.
 */
#include "game/UI/Picking/Shelf.h"

#include "engine/motion/Tween.h"
#include "engine/widgets/Interface.h"

namespace tindlewick::picking {

COMPONENT(Shelf, Widget)

float Shelf::zoom() const {
    constexpr float phone = 1080;
    const auto screen = Interface::current().size();
    const float widest = _leastWidth > 0 ? screen.x / _leastWidth : _mostZoom;
    // With _mostZoom at 1.4 and width to spare, a height of 1350 gives 1.25 and 2160 gives 1.4.
    return std::clamp(std::min(screen.y / phone, widest), 1.f, _mostZoom);
}

float Shelf::beyond() const {
    auto& scroll = *_content->find<ScrollView>();
    return scroll.content().width() - _content->width() - scroll.offset().x;
}

void Shelf::GoOn() {
    auto& scroll = *_content->find<ScrollView>();
    scroll.stop();
    const float page = _content->width() / 2, from = scroll.offset().x;
    killTweens(&scroll);
    // Goes on by half a view, or by what is left if that is less.
    tweenTo([&scroll] { return scroll.offset().x; }, [&scroll](float x) { scroll.setOffset({x, 0}); },
            from + std::min(page, beyond()), 0.35f)
        .target(&scroll)
        .ease(Ease::OutQuad);
}

void Shelf::LateUpdate() {
    // Fades over the last 120 units: 60 left gives 0.5.
    const float more = std::clamp(beyond() / 120, 0.f, 1.f);
    _more->setAlpha(more);
    _more->setTakesPointer(more > 0);
    const float by = zoom();
    // Divided by the zoom so that, once scaled, it fills the width: 1400 at 1.4 becomes 1000.
    const vec2 size(rect().width() / by, _height);
    if (_content->size() == size) return;
    _content->setSize(size);
    _content->transform().setLocalScale({by, by, 1});
    rect().contentChanged();
}

}
