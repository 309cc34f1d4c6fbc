/*
 * Each frame, sets the alpha of its own image by how far the list's content reaches past the
 * list's lower edge.
 */
#include "game/Kit/ListFoot.h"

#include "engine/widgets/Image.h"

namespace tindlewick::kit {

COMPONENT(ListFoot, Component)

void ListFoot::LateUpdate() {
    if (!_list || !_list->object().isActive()) _list = object().parent()->findBelow<ScrollView>(false);
    float below = 0;
    if (_list) {
        const auto list = _list->find<Rect>()->onScreen(), all = _list->content().onScreen();
        const auto own = find<Rect>()->onScreen();
        const float unit = own.height / std::max(find<Rect>()->height(), 1.f);
        // Measured in its own heights: a quarter of one gives alpha 0.5, a half or more gives 1.
        below = (all.y + all.height - list.y - list.height - _room * unit) / std::max(own.height, 1.f);
    }
    find<Image>()->setAlpha(std::clamp(below * 2, 0.f, 1.f));
}

}
