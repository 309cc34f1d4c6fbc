#include "game/UI/Inventory/EquipOffer.h"

#include "game/Kit/Items/Attributes.h"
#include "game/Kit/Overlays/UIInstancer.h"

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
    const armory::ArmoryPawn* wearer = nullptr;
    const auto& army = _armorySubsystem->GetPawns(wire::ArmoryType::Ranked);
    for (auto& pawn : army)
        for (auto& [slot, id] : pawn.equipment)
            if (id == item.nftItem.id && !id.empty()) wearer = &pawn;
    SetActiveSafe(_toForge,
                  wearer && !item.nftItem.nonNft && ui::UIInstancer::HasMainMenuFunction(ui::MainMenuFunction::Forge));
    SetActiveSafe(_sell, !wearer && _fittings.empty() && !item.nftItem.nonNft);
    if (wearer) {
        say(_isWorn, NameOf(*wearer));
        return {};
    }
    const auto worth = _itemSubsystem->GetAttributeStack(item);
    const auto other = worth ? _armorySubsystem->Compare(item.itemType, *worth) : std::nullopt;
    const auto replaced = other ? _itemSubsystem->GetAttributeStack(other->worn) : std::nullopt;
    if (!_fittings.empty() && replaced) {
        Offer(*replaced, *worth);
        say(_isBetter, NameOf(_fittings[0].pawn));
    } else if (other) say(other->gain > 0 && !other->isAllowed ? _isTooStrong : _isWorse, NameOf(other->pawn));
    else say(_isUseless, {});
    return replaced;
}

void EquipOffer::Offer(const items::AttributeStack& worn, const items::AttributeStack& worth) {
    _equipText->SetSubstitution("{hero}", NameOf(_fittings[0].pawn));
    const auto attribute = _fittings[0].Gains()[0].attribute;
    if (auto* look = _attributesConfig->GetAppearance(attribute)) _gainIcon->setSprite(look->image);
    _gain->setText("+"
                   + items::Format(attribute, worth.GetAttributeValue(attribute) - worn.GetAttributeValue(attribute)));
}

Task<> EquipOffer::PutOn() {
    co_await scope.join();
    auto puttingOn = _puttingOn.take();
    if (!puttingOn || _fittings.empty()) co_return;
    co_await _armorySubsystem->PutOn(_fittings);    // it shows a refusal
    OnPutOn();
}

void EquipOffer::OpenForge() {
    ui::UIInstancer::Instance()->SpawnMainMenuFunction(ui::MainMenuFunction::Forge).forget();
}

}
