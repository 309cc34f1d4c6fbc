#include "game/UI/HUD/Armory/CardPull.h"

#include "engine/widgets/Interface.h"
#include "engine/widgets/ScrollView.h"
#include "game/Kit/Heroes/HeroDisplayController.h"

namespace tindlewick::hud {

COMPONENT(CardPull, MatchWidget)

void CardPull::OnBeginDrag(PointerEvent& event) {
    const auto way = glm::abs(event.position - event.pressPosition);
    const bool isLesson = match().type() == match::MatchType::Tutorial;    // that leads his hand
    auto* list = findAbove<ScrollView>();
    if (list && (way.y > way.x || isLesson || !find<cards::HeroDisplayController>()->IsEnabled()))
        event.dragged = &list->object();
}

// He is chosen once he leaves the list; back over it, the press counts as one on his card.
void CardPull::OnDrag(PointerEvent& event) {
    const bool isOverBoard = !Interface::current().hit(event.position);
    auto* card = find<cards::HeroDisplayController>();
    if (isOverBoard && !card->isSelected()) card->Select(true);
    match().events().Placing.OnCarried(isOverBoard ? std::optional(event.position) : std::nullopt);
}

void CardPull::OnEndDrag(PointerEvent& event) {
    auto& placing = match().events().Placing;
    placing.OnCarried(std::nullopt);
    if (!Interface::current().hit(event.position)) placing.OnDropped(event.position);
}

}
