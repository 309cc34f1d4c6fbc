#include "game/UI/HUD/Armory/CardPull.h"

#include "engine/widgets/Interface.h"
#include "game/Kit/Heroes/HeroDisplayController.h"

namespace tindlewick::hud {

COMPONENT(CardPull, MatchWidget)

void CardPull::OnBeginDrag(PointerEvent& event) {
    const auto way = glm::abs(event.position - event.pressPosition);
    const bool isLesson = match().type() == match::MatchType::Tutorial;    // that leads his hand
    auto* list = findAbove<ScrollView>();
    _moved = nullptr;
    if (!list) return;
    if (isLesson || !find<cards::HeroDisplayController>()->IsEnabled()) event.dragged = &list->object();
    else if (way.y > way.x) {
        _moved = list;
        event.pressed = nullptr;    // whoever moves the list doesn't choose him
        list->OnBeginDrag(event);
    }
}

// He is chosen once he leaves the list; back over it, the press counts as one on his card.
void CardPull::OnDrag(PointerEvent& event) {
    const bool isOverBoard = !Interface::current().hit(event.position);
    if (_moved && !isOverBoard) return _moved->OnDrag(event);
    if (auto list = std::exchange(_moved, nullptr)) list->OnEndDrag(event);
    auto* card = find<cards::HeroDisplayController>();
    if (isOverBoard && !card->isSelected()) card->Select(true);
    match().events().Placing.OnCarried(isOverBoard ? std::optional(event.position) : std::nullopt);
}

void CardPull::OnEndDrag(PointerEvent& event) {
    if (auto list = std::exchange(_moved, nullptr)) return list->OnEndDrag(event);
    auto& placing = match().events().Placing;
    placing.OnCarried(std::nullopt);
    if (!Interface::current().hit(event.position)) placing.OnDropped(event.position);
}

}
