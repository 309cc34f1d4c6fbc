/*
 * Folds and unfolds the hub's panel of places through Unfold, which fades and scales it and
 * switches its input, while the panel itself stays active.
 */
#include "game/UI/MainMenu/HubMenu.h"

#include "engine/motion/TransformTweens.h"

namespace tindlewick::mainmenu {

COMPONENT(HubMenu, Component)

Task<> HubMenu::Start() {
    for (auto* place : _grid->object().findAllBelow<Button>()) place->onClick.add(this, &HubMenu::ClosePlaces);
    co_return;
}

void HubMenu::Unfold(bool isOpen) {
    if (std::exchange(_isOpen, isOpen) == isOpen) return;
    if (isOpen) {    // a newcomer has fewer of them
        const auto places = std::ranges::count_if(_grid->object().children(), [](auto& it) {
            return it->isActiveSelf() && !it->template find<Rect>()->isFloating();
        });
        constexpr int mostInARow = 4;
        // Up to four stand in one row, more in two: 5 give 3 columns, 7 give 4.
        _grid->setColumns(int(places <= mostInARow ? places : (places + 1) / 2));
        _places->transform().setLocalScale(vec3(0.96f));
    }
    // Ends a running tween first, or a quick reopening would have two pulling at the scale.
    killTweens(_places.get());
    tweenLocalScale(_places->transform(), vec3(isOpen ? 1 : 0.96f), 0.2f).ease(Ease::OutCubic).target(_places.get());
    _places->tweenAlpha(isOpen ? 1 : 0, isOpen ? 0.15f : 0.1f);
    _places->setTakesPointer(isOpen);
    _places->setInteractable(isOpen);
    SetActiveSafe(_shade, isOpen);
}

}
