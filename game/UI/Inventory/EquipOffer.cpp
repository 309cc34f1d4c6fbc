/*
 * Decides which actions and which verdict a single item gets. Show looks for pawns that would gain
 * by it, then for a wearer in the ranked army, and switches the buttons accordingly. It also keeps
 * the fittings and the hero for later presses, so PutOn and OpenArmy act on the item that was
 * shown last. Merging, selling and the time after putting on are passed on as events for the owner
 * to handle.
 */
#include "game/UI/Inventory/EquipOffer.h"

#include "game/Kit/Items/Attributes.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::inventory {

COMPONENT(EquipOffer, Component)

std::optional<items::AttributeStack> EquipOffer::Show(const items::Item& item, bool canBeMerged) {
    _fittings = _armorySubsystem->Improving({item});
    SetActiveSafe(_equip, !_fittings.empty());
    const armory::ArmoryPawn* wearer = nullptr;
    // Only the ranked army counts here. Empty ids are skipped, or an item without an id would seem
    // to be worn in every empty slot.
    const auto& army = _armorySubsystem->GetPawns(wire::ArmoryType::Ranked);
    for (auto& pawn : army)
        for (auto& [slot, id] : pawn.equipment)
            if (id == item.nftItem.id && !id.empty()) wearer = &pawn;
    SetActiveSafe(_toForge,
                  wearer && !item.nftItem.nonNft && ui::UIInstancer::HasMainMenuFunction(ui::MainMenuFunction::Forge));
    // Nobody wears it, nobody gains by it, and it isn't marked nonNft. Only then is it offered for
    // merging or, if that can't be done, for sale, never both at once.
    const bool isLeft = !wearer && _fittings.empty() && !item.nftItem.nonNft;
    SetActiveSafe(_merge, isLeft && canBeMerged);
    SetActiveSafe(_sell, isLeft && !canBeMerged);
    // Sets the hero even when the button stays hidden. The button needs a hero, an army screen to
    // open and no fitting, since putting on comes first.
    auto offerArmy = [this](const armory::ArmoryPawn* pawn) {
        _heroId = pawn ? pawn->heroId : std::string();
        SetActiveSafe(_toArmy, _fittings.empty() && !_heroId.empty()
                                   && ui::UIInstancer::HasMainMenuFunction(ui::MainMenuFunction::Armory));
    };
    // A worn item is compared with nothing, so the caller gets no replaced values.
    if (wearer) {
        offerArmy(wearer);
        _verdict->Say(_isWorn, wearer->heroId);
        return {};
    }
    const auto worth = _itemSubsystem->GetAttributeStack(item);
    const auto other = worth ? _armorySubsystem->Compare(item.itemType, *worth) : std::nullopt;
    offerArmy(other ? &other->pawn : nullptr);
    const auto replaced = other ? _itemSubsystem->GetAttributeStack(other->worn) : std::nullopt;
    // The direct offer needs both a fitting and the values of what is worn now. Otherwise the sign
    // of the gain picks the words: below 0 is worse, 0 is even, above 0 is too strong.
    if (!_fittings.empty() && replaced) {
        Offer();
        _verdict->Say(_isBetter, _fittings[0].pawn.heroId, other->worn);
    } else if (other)
        _verdict->Say(other->gain < 0 ? _isWorse : other->gain == 0 ? _isEven : _isTooStrong, other->pawn.heroId);
    else _verdict->Say(_isUseless, {});
    return replaced;
}

void EquipOffer::Offer() {
    // Expects at least one fitting; the first one gives both the hero's name and the gain.
    const auto hero = _heroesSubsystem->GetHeroById(_fittings[0].pawn.heroId);
    _equipText->SetSubstitution("{hero}", hero ? _heroesSubsystem->GetHeroName(*hero) : std::string());
    auto& fitting = _fittings[0];
    auto attribute = items::Attribute::AncientPower;
    const int power = fitting.after.values.ancientPower - fitting.before.values.ancientPower;
    const auto gains = fitting.Gains();
    // Ancient power is shown unless it stays the same. From 120 to 135 it reads "+15"; from 120 to
    // 120 the first attribute among the gains takes its place.
    if (power == 0 && !gains.empty()) attribute = gains[0].attribute;
    if (auto* look = _attributesConfig->GetAppearance(attribute)) _gainIcon->setSprite(look->image);
    _gain->setText(fmt::format("+{}", fitting.after.GetAttributeValue(attribute).whole
                                          - fitting.before.GetAttributeValue(attribute).whole));
}

Task<> EquipOffer::PutOn() {
    co_await scope.join();
    auto puttingOn = _puttingOn.take();
    if (!puttingOn || _fittings.empty()) co_return;
    co_await _armorySubsystem->PutOn(_fittings);    // it shows a refusal
    // Raised without asking how it went, so listeners should read the armies anew rather than take
    // the item for worn.
    OnPutOn();
}

Task<> EquipOffer::OpenArmy() {
    return ui::UIInstancer::Instance()->SpawnMainMenuFunction(ui::MainMenuFunction::Armory, {{"hero", _heroId}});
}
void EquipOffer::OpenForge() {
    ui::UIInstancer::Instance()->SpawnMainMenuFunction(ui::MainMenuFunction::Forge).forget();
}

}
