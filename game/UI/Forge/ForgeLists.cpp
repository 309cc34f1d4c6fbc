/*
 * Turns what the store holds into the views of the forge's two lists, equipment to work on and
 * kinds of gem to set. The equipment list is rebuilt when its shared filter changes. FreeGems
 * serves both the gem list and the handler that picks a gem from it, so both leave out gems by the
 * same rule.
 */
#include "game/UI/Forge/ForgeLists.h"

#include "game/UI/Inventory/Wardrobe.h"

namespace tindlewick::forge {

using items::ItemView;

ForgeEquipmentViewBuilder::ForgeEquipmentViewBuilder(std::shared_ptr<Filter> filter,
                                                     const std::optional<Item>& preSelectedItem)
    : _filter(std::move(filter)), _preSelected(preSelectedItem ? preSelectedItem->nftItem.id : "") {
    // Uses the member, because the parameter has been moved from by now.
    _listening.on(_filter->OnUpdate, this, &ForgeEquipmentViewBuilder::Rebuild);
}

ItemViews ForgeEquipmentViewBuilder::Build(const ItemSubsystem& itemSubsystem, bool initial) {
    auto things = itemSubsystem.GetItemsByFilter(*_filter, false);
    std::erase_if(things, [](auto& item) {
        return item.nftItem.nonNft || !ItemSubsystem::TypeIsEquipment(item.itemType.identifier.type);
    });
    std::ranges::stable_sort(things, {}, [](auto& item) {
        auto& [type, level] = item.itemType.identifier;
        return std::tuple(-int(item.itemType.rarity), -item.nftItem.quality, type, -int(level));
    });
    const auto powerOf = [&](const Item& item) {
        const auto stack = itemSubsystem.GetAttributeStack(item);
        return stack ? stack->GetAttributeValue(items::Attribute::AncientPower).whole : 0;
    };
    // Being stable, this sort keeps the order above among equals: two items of power 40 stay
    // sorted by rarity, and one of 50 goes before both. An item without attributes counts as 0.
    std::ranges::stable_sort(things, std::greater(), powerOf);
    const auto& wardrobe = library().single<inventory::Wardrobe>();
    ItemViews views;
    for (auto& item : things) {
        auto view = Create<ItemView>(item);
        view->gems = itemSubsystem.GetSocketedGems(item);
        view->showEquipmentDetails = true;
        view->wearer = wardrobe.FaceOf(item.nftItem.id);
        view->selected = initial && item.nftItem.id == _preSelected;
        views.push_back(std::move(view));
    }
    return views;
}

std::vector<items::NFTItem> FreeGems(const ItemSubsystem& itemSubsystem, items::ItemTypeIdentifier identifier,
                                     const std::vector<std::string>& excluded) {
    auto gems = itemSubsystem.GetNFTItemsByIdentifiers({identifier}, false, false, false);
    // Excludes single gems by id, so others of the same kind remain.
    std::erase_if(gems, [&](auto& gem) { return std::ranges::count(excluded, gem.id) > 0; });
    return gems;
}

ItemViews ForgeGemViewBuilder::Build(const ItemSubsystem& itemSubsystem, bool initial) {
    auto types = itemSubsystem.GetItemTypesByNFTTypes(ItemSubsystem::GemTypes());
    std::erase_if(types, [&](auto& type) { return type.rarity != _rarity; });
    std::ranges::stable_sort(types, {},
                             [](auto& type) { return std::pair(type.identifier.type, type.identifier.level); });
    ItemViews views;
    for (auto& type : types) {
        // With two gems of a kind and one excluded, the card shows 1; with both excluded the kind
        // is left out.
        const auto amount = FreeGems(itemSubsystem, type.identifier, _excluded).size();
        if (!amount) continue;
        // The view stands for a kind and holds no particular gem, so whoever handles it must go by
        // the type's identifier.
        auto view = Create<ItemView>(Item{type, {}});
        view->itemCount = int(amount);
        view->showItemCount = view->isGroup = view->showLevelOnGroup = view->forceNftFrame = true;
        view->selected = initial && type.identifier == _preSelectedGemGroup;
        views.push_back(std::move(view));
    }
    return views;
}

}
