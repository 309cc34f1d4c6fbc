#include "game/Kit/Items/WearFinds.h"

#include "game/Core/Items/Beneficiary.h"

namespace tindlewick::items {

COMPONENT(WearFinds, Component)

// It may be told of what was found before the player has it.
void WearFinds::Created() { _itemSubsystem->OnItemsUpdated.add(this, &WearFinds::show); }

void WearFinds::Offer(std::vector<Item> found) {
    _found = std::move(found);
    show();
}

void WearFinds::show() {
    auto& beneficiary = Application::current().get<Beneficiary>();
    std::optional<Beneficiary::Gain> most;
    _best.reset();
    for (auto& item : _found)
        if (auto gain = beneficiary.of(item); gain && (!most || gain->power > most->power)) most = gain, _best = item;
    object().setActive(most.has_value());
    _other->setSprite(most ? "Quiet" : "Primary");
    if (most) _text->SetSubstitution("{hero}", most->hero);
}

void WearFinds::Wear() {
    if (_best) Application::current().get<Beneficiary>().wear(*_best);
}

}
