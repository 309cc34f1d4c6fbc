#include "game/UI/Inventory/EquipOffer.h"

#include "game/Kit/Items/Attributes.h"

namespace tindlewick::inventory {

COMPONENT(EquipOffer, Component)

std::string EquipOffer::NameOf(const armory::ArmoryPawn& pawn) const {
    auto hero = _heroesSubsystem->GetHeroById(pawn.heroId);
    return hero ? _heroesSubsystem->GetHeroName(*hero) : std::string();
}

std::optional<items::AttributeStack> EquipOffer::Show(const items::Item& item) {
    _fittings = _armorySubsystem->FittingsOf({item});
    std::erase_if(_fittings, [](auto& fitting) { return fitting.Gains().empty(); });
    SetActiveSafe(_equip, !_fittings.empty());
    const auto say = [&](const LocalizedString& sentence, const std::string& hero) {
        _reason->SetSubstitution("{hero}", hero);
        _reason->SetRef(sentence);
    };
    for (auto& pawn : _armorySubsystem->GetPawns(wire::ArmoryType::Ranked))
        for (auto& [slot, id] : pawn.equipment)
            if (id == item.nftItem.id && !id.empty()) return say(_isWorn, NameOf(pawn)), std::nullopt;
    const auto worth = _itemSubsystem->GetAttributeStack(item);
    const auto other = worth ? _armorySubsystem->Compare(item.itemType, *worth) : std::nullopt;
    if (!_fittings.empty()) {
        Offer();
        say(_isBetter, NameOf(_fittings[0].pawn));
    } else if (other) say(other->gain > 0 && !other->isAllowed ? _isTooStrong : _isWorse, NameOf(other->pawn));
    else say(_isUseless, {});
    return other ? _itemSubsystem->GetAttributeStack(other->worn) : std::nullopt;
}

void EquipOffer::Offer() {
    _equipText->SetSubstitution("{hero}", NameOf(_fittings[0].pawn));
    const auto [attribute, before, after] = _fittings[0].Gains()[0];
    if (auto* look = _attributesConfig->GetAppearance(attribute)) _gainIcon->setSprite(look->image);
    _gain->setText("+" + items::Format(attribute, after - before));
}

Task<> EquipOffer::PutOn() {
    co_await scope.join();
    auto puttingOn = _puttingOn.take();
    if (!puttingOn || _fittings.empty()) co_return;
    co_await _armorySubsystem->PutOn(_fittings);    // it shows a refusal
    OnPutOn();
}

}
