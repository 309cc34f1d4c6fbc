/*
 * Listens to the equipment facts above it and tells whom the item they show would help. With no
 * facts above, it hears of no item.
 */
#include "game/Kit/Heroes/Helps.h"

#include "game/Kit/Items/RewardController.h"

namespace tindlewick::cards {

COMPONENT(Helps, Component)

void Helps::Created() {
    if (auto* facts = findAbove<items::EquipmentFacts>())
        facts->onInit.add(this, [this](const items::Item& item) { show(item); });
}

void Helps::show(const items::Item& item) {
    const auto fittings = _armorySubsystem->FittingsOf({item});
    const auto gains = fittings.empty() ? std::vector<armory::Fitting::Gain>() : fittings[0].Gains();
    // Switched off, not destroyed, so the next item with gains can bring it back.
    object().setActive(!gains.empty());
    if (gains.empty()) return;
    auto& text = *find<Text>();
    const auto hero = _heroesSubsystem->GetHeroById(fittings[0].pawn.heroId);
    text.SetSubstitution("{hero}", hero ? _heroesSubsystem->GetHeroName(*hero) : "");
    // Ancient power rising from 40 to 52 reads as 12; gains without it take the text that has no
    // amount.
    const auto power = std::ranges::find(gains, items::Attribute::AncientPower, &armory::Fitting::Gain::attribute);
    if (power != gains.end())
        text.SetSubstitution("{amount}", std::to_string(power->after.whole - power->before.whole));
    text.SetRef(power != gains.end() ? _isStronger : _isBetter);
}

}
