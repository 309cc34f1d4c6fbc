/*
 * Translates items between the catalogue's form and the forms that armies and matches carry, and
 * sums up what worn items are worth. Everything here is a free function without state of its own;
 * kinds, ownership and numbers are looked up in the ItemSubsystem passed in. For a pawn in a
 * match, GetEquipment joins its attributes, its items by way of ToItem, and the gems in them.
 */
#include "game/Core/Items/MatchItems.h"

#include "engine/base/Guid.h"

#include <charconv>

namespace tindlewick::items {

// The effective level takes the place of the item's own in the identifier, so the result no longer
// tells what level the item really has.
std::optional<Item> ToItem(const wire::MatchItem& item, const ItemSubsystem& itemSubsystem) {
    return itemSubsystem.NFTToItem({.id = item.nft,
                                    .collection = item.collection,
                                    .nonce = std::to_string(item.nonce),
                                    .identifier = {item.type, item.effectiveLevel},
                                    .quality = item.quality,
                                    .nonNft = item.nonNft});
}

wire::MatchItem MatchItemFrom(const Item& item, wire::Rank rank, const ItemSubsystem& itemSubsystem) {
    auto& [type, thing] = item;
    wire::MatchItem result{.nft = thing.id,
                           .collection = thing.collection,
                           .type = type.identifier.type,
                           .level = type.identifier.level,
                           .effectiveLevel = EffectiveLevel(type.identifier.level, rank),
                           .matchItemId = Guid::random(Application::current().random()).text(),
                           .nonNft = thing.nonNft};
    // The nonce must be a number to its last character: "12a" stops before the end and gives 0,
    // not 12.
    auto* end = thing.nonce.data() + thing.nonce.size();
    if (std::from_chars(thing.nonce.data(), end, result.nonce).ptr != end) result.nonce = 0;
    // Quality and numbers are taken at the item's own level, not the effective one. An item
    // without a stack keeps the defaults of both.
    if (auto stack = itemSubsystem.GetAttributeStack(item)) {
        result.quality = stack->Quality();
        result.set(stack->numbers());
    }
    return result;
}

std::vector<Item> GetItems(const wire::ArmoryPawn& pawn, const ItemSubsystem& itemSubsystem) {
    std::vector<Item> items;
    // Pending items count too, as a pawn may still wear them. An id that isn't found falls back to
    // the slot's default, so each entry yields exactly one item.
    for (auto& [category, id] : pawn.equipment)
        items.push_back(id == "+" ? itemSubsystem.GetBrokenItemPlus(pawn.type, category)
                                  : itemSubsystem.GetItemByNFTId(id, true).value_or(
                                        itemSubsystem.GetDefaultBrokenItem(pawn.type, category)));
    return items;
}

ItemAttributeAggregate AggregateAttributes(const std::vector<Item>& items, const ItemSubsystem& itemSubsystem,
                                           std::optional<wire::Rank> rank) {
    ItemAttributeAggregate sum;
    for (auto& item : items) {
        const auto identifier = item.itemType.identifier;
        const auto level = rank ? EffectiveLevel(identifier, *rank) : identifier.level;
        // Items without numbers add nothing. The blessed bonus must wait until the sum is
        // complete, since it is applied to the whole.
        if (auto stack = itemSubsystem.GetAttributeStack(item, level)) sum = AggregateAttributes(sum, *stack);
    }
    return ApplyBlessedBonus(sum, itemSubsystem.constants());
}

std::vector<Item> GetItems(const wire::GameplayPawn& pawn, const ItemSubsystem& itemSubsystem) {
    std::vector<Item> items;
    // Unknown kinds are dropped, so the result can be shorter than pawn.items and positions
    // needn't match.
    for (auto& worn : pawn.items)
        if (auto item = ToItem(worn, itemSubsystem)) items.push_back(std::move(*item));
    return items;
}

SocketedGems GetSocketedGems(const wire::GameplayPawn& pawn, const ItemSubsystem& itemSubsystem) {
    // Gems keep the order of their sockets; ids without a gem in pawn.gems, or of an unknown kind,
    // are skipped without leaving a gap. The item itself isn't checked against the catalogue, so a
    // key may name one that GetItems dropped.
    SocketedGems socketed;
    for (auto& item : pawn.items)
        if (auto* sockets = pawn.sockets.find(item.nft))
            for (auto& id : *sockets)
                if (auto gem = std::ranges::find(pawn.gems, id, &wire::NakamaItem::nft); gem != pawn.gems.end())
                    if (auto known = itemSubsystem.NFTToItem(NFTItem::From(*gem)))
                        socketed.slot(item.nft).push_back(std::move(*known));
    return socketed;
}

Equipment GetEquipment(const wire::GameplayPawn& pawn, const ItemSubsystem& itemSubsystem) {
    return {PawnAttributes::From(pawn), GetItems(pawn, itemSubsystem), GetSocketedGems(pawn, itemSubsystem)};
}

}
