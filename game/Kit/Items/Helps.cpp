/*
 * Asks Beneficiary who gains from the item that EquipmentFacts above it holds, shows the first
 * gain and hides its object when there is none.
 */
#include "game/Kit/Items/Helps.h"

#include "game/Core/Items/Beneficiary.h"
#include "game/Kit/Items/RewardController.h"

namespace tindlewick::items {

COMPONENT(Helps, Component)

void Helps::Created() {
    if (auto* facts = findAbove<EquipmentFacts>()) {
        facts->onInit.add(this, [this](const Item& item) { _item = item, show(); });
        // The facts may have had their item before this listener was added.
        if (facts->item()) _item = *facts->item(), show();
    }
    _itemSubsystem->OnItemsUpdated.add(this, &Helps::show);    // it may be told of before the player has it
}

void Helps::show() {
    const auto gains = Application::current().get<Beneficiary>().of({_item});
    object().setActive(!gains.empty());
    if (gains.empty()) return;
    auto& text = *find<Text>();
    text.SetSubstitution("{hero}", gains[0].hero);
    text.SetSubstitution("{amount}", std::to_string(gains[0].power));
    // The amount is told where power grew; any other gain gets the plain text.
    text.SetRef(gains[0].power > 0 ? _isStronger : _isBetter);
}

}
