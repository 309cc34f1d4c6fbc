#include "game/UI/Picking/Shelf.h"

#include "engine/widgets/Interface.h"
#include "engine/widgets/ScrollView.h"

namespace tindlewick::picking {

COMPONENT(Shelf, Widget)

float Shelf::zoom() const {
    constexpr float phone = 1080;
    const auto screen = Interface::current().size();
    const float widest = _leastWidth > 0 ? screen.x / _leastWidth : _mostZoom;
    return std::clamp(std::min(screen.y / phone, widest), 1.f, _mostZoom);
}

void Shelf::LateUpdate() {
    auto& scroll = *_content->find<ScrollView>();
    const float beyond = scroll.content().width() - _content->width() - scroll.offset().x;
    _more->setAlpha(std::clamp(beyond / 120, 0.f, 1.f));
    const float by = zoom();
    const vec2 size(rect().width() / by, _height);
    if (_content->size() == size) return;
    _content->setSize(size);
    _content->transform().setLocalScale({by, by, 1});
    rect().contentChanged();
}

}
