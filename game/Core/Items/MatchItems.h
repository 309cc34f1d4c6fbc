#pragma once

#include "game/Core/Items/ItemSubsystem.h"
#include "protocol/Armories.h"
#include "protocol/PawnAttributes.h"

// What pawns wear, in the armory and in a match, and the items that their owners know: one made of the other.
namespace tindlewick::items {

/// None of a kind that the catalogue doesn't have at the level at which the match counts it.
std::optional<Item> ToItem(const wire::MatchItem& item, const ItemSubsystem& itemSubsystem);
/// The item as it counts for a player of this rank.
wire::MatchItem MatchItemFrom(const Item& item, wire::Rank rank, const ItemSubsystem& itemSubsystem);

/// Of an army at home: one for each slot.
std::vector<Item> GetItems(const wire::ArmoryPawn& pawn, const ItemSubsystem& itemSubsystem);
/// Of all that a pawn wears. No item counts above the level that a rank allows.
ItemAttributeAggregate AggregateAttributes(const std::vector<Item>& items, const ItemSubsystem& itemSubsystem,
                                           std::optional<wire::Rank> rank = {});

using SocketedGems = Map<std::string, std::vector<Item>>;    ///< by the item that they sit in, if there are any
std::vector<Item> GetItems(const wire::GameplayPawn& pawn, const ItemSubsystem& itemSubsystem);
SocketedGems GetSocketedGems(const wire::GameplayPawn& pawn, const ItemSubsystem& itemSubsystem);

struct Equipment {
    PawnAttributes attributes;
    std::vector<Item> items;
    SocketedGems gems;
};
Equipment GetEquipment(const wire::GameplayPawn& pawn, const ItemSubsystem& itemSubsystem);

}
