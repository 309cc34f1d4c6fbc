/*
 * Looks up item types in the catalogue and things of the player, and works out the attributes of a
 * thing. NFTToItem joins a thing with its type, and what the catalogue doesn't know drops out
 * there. What is pending is taken off in freePartOf, so callers can ask for whole things or for
 * what is still free. The GetAttributeStack overloads gather a base identifier, a thing and its
 * gems, each from another source, and end in stackOf. Apart from the simulated items nothing here
 * changes the player's things.
 */
#include "engine/base/Enums.h"
#include "game/Core/Items/ItemSubsystem.h"

namespace tindlewick::items {
namespace {

// The pointer leads into the catalogue and dies with it when a load puts another in its place.
template <class T> const T* in(const std::unordered_map<ItemTypeIdentifier, T>& map, ItemTypeIdentifier identifier) {
    auto found = map.find(identifier);
    return found == map.end() ? nullptr : &found->second;
}
// For callers that may keep the result beyond the next load.
template <class T> std::optional<T> copied(const T* found) { return found ? std::optional(*found) : std::nullopt; }

template <class F> std::vector<NftType> typesThat(F&& is) {
    std::vector<NftType> types;
    std::ranges::copy_if(ToList<NftType>(), std::back_inserter(types), is);
    return types;
}

// What everybody has, so that it isn't anybody's own.
Item starterItem(const ItemType& type, bool isImproved) {
    // The id only tells improved from plain and is shared by many starter items, so it can't serve
    // as a key.
    return {type, {.id = isImproved ? "+" : "", .identifier = type.identifier, .quality = -1, .nonNft = true}};
}

}

// ---- kinds -------------------------------------------------------------------------------------------------------

bool ItemSubsystem::TypeIsBrokenItem(NftType type) { return type != NftType::None && std::uint32_t(type) >> 28 == 0; }
// The low 20 bits decide: 0x00100002 & 0xFFFFF is 2, so it is an improved one, while 0x00100001
// gives 1.
bool ItemSubsystem::TypeIsBrokenItemPlus(NftType type) {
    return TypeIsBrokenItem(type) && (std::uint32_t(type) & 0xFFFFF) == 2;
}
// Defined by what it is not, so a new kind of NftType counts as equipment until it is excluded
// here.
bool ItemSubsystem::TypeIsEquipment(NftType type, bool includeBroken) {
    return !TypeIsChest(type) && !TypeIsPet(type) && !TypeIsGem(type) && !(includeBroken && TypeIsBrokenItem(type));
}
const std::vector<NftType>& ItemSubsystem::ChestTypes() {
    // Built on the first call and kept, so the reference stays valid. The same goes for the two
    // lists below.
    static const auto types = typesThat(TypeIsChest);
    return types;
}
const std::vector<NftType>& ItemSubsystem::PetTypes() {
    static const auto types = typesThat(TypeIsPet);
    return types;
}
const std::vector<NftType>& ItemSubsystem::GemTypes() {
    static const auto types = typesThat(TypeIsGem);
    return types;
}

std::optional<ItemType> ItemSubsystem::GetItemTypeByIdentifier(ItemTypeIdentifier identifier) const {
    return copied(in(_catalogue.byIdentifier, identifier));
}

// A type may be in the catalogue at several levels; the first entry wins, and its level says
// nothing about a particular thing. An unknown type throws here, while GetCategory falls back to
// Miscellaneous.
ItemType ItemSubsystem::GetItemTypeByNFTType(NftType type) const {
    for (auto& known : _catalogue.types)
        if (known.identifier.type == type) return known;
    throw std::out_of_range(fmt::format("The catalogue has no {:#x}", std::uint32_t(type)));
}

// The result follows the order of the catalogue, not that of the types asked for, and has an entry
// for each level of a type.
std::vector<ItemType> ItemSubsystem::GetItemTypesByNFTTypes(const std::vector<NftType>& types) const {
    std::vector<ItemType> found;
    for (auto& type : _catalogue.types)
        if (std::ranges::find(types, type.identifier.type) != types.end()) found.push_back(type);
    return found;
}

std::vector<ItemType> ItemSubsystem::GetItemTypesByFilter(const Filter& filter) const {
    // Identifiers of what is worn. Worn ids for which there is no thing are passed over.
    std::unordered_set<ItemTypeIdentifier> worn;
    if (filter.IsEquipped())
        for (auto& id : GetEquippedItems())
            if (auto* thing = _things.find(id)) worn.insert(thing->identifier);
    std::vector<ItemType> found;
    // A kind passes if at least one thing of it is worn or owned, so GetItemsByFilter still has to
    // test the single things. Quality isn't looked at, because it belongs to a thing and not to a
    // kind.
    for (auto& type : _catalogue.types)
        if (filter.matches(type) && (!filter.IsEquipped() || worn.contains(type.identifier))
            && (!filter.IsOwned() || !_things.of(type.identifier).empty()))
            found.push_back(type);
    return found;
}

Category ItemSubsystem::GetCategory(NftType type) const {
    for (auto& known : _catalogue.types)
        if (known.identifier.type == type) return known.category;
    return Category::Miscellaneous;
}

// Null for kinds without equipment data. Don't keep the pointer across a wait: a load may replace
// the catalogue.
const ItemAttributes* ItemSubsystem::GetDefaultAttributes(ItemTypeIdentifier identifier) const {
    return in(_catalogue.attributes, identifier);
}
const ChestAttributes* ItemSubsystem::GetChestData(NftType chestType) const {
    auto found = std::ranges::find(_catalogue.chests, chestType, &ChestAttributes::type);
    return found == _catalogue.chests.end() ? nullptr : &*found;
}
std::optional<GemAttributes> ItemSubsystem::GetGemData(ItemTypeIdentifier identifier) const {
    return copied(in(_catalogue.gems, identifier));
}

// ---- things of the player ----------------------------------------------------------------------------------------

std::optional<NFTItem> ItemSubsystem::freePartOf(const NFTItem& thing) const {
    const int pending = GetItemAmountPending(thing.id);
    // Of 5 with 2 pending, 3 are free; with 5 pending nothing is left and there is no thing to
    // return. The amount is lowered in a copy, the stored thing stays whole.
    if (pending >= thing.amount) return {};
    auto free = thing;
    free.amount -= pending;
    return free;
}

std::optional<Item> ItemSubsystem::NFTToItem(const NFTItem& nft) const {
    auto* type = in(_catalogue.byIdentifier, nft.identifier);
    return type ? std::optional(Item{*type, nft}) : std::nullopt;
}

// With includePending the thing comes with its full amount, otherwise with the free part of it.
std::optional<Item> ItemSubsystem::GetItemByNFTId(const std::string& nftId, bool includePending) const {
    auto* thing = _things.find(nftId);
    if (!thing) return {};
    if (includePending) return NFTToItem(*thing);
    auto free = freePartOf(*thing);
    return free ? NFTToItem(*free) : std::nullopt;
}

// Ids that are unknown or have nothing free are left out, so positions in the result needn't match
// those in nftIds.
std::vector<Item> ItemSubsystem::GetItemsByNFTIds(const std::vector<std::string>& nftIds, bool includePending) const {
    std::vector<Item> found;
    for (auto& id : nftIds)
        if (auto item = GetItemByNFTId(id, includePending)) found.push_back(std::move(*item));
    return found;
}

std::vector<Item> ItemSubsystem::GetItemsByNFTItems(const std::vector<NFTItem>& items) const {
    std::vector<Item> found;
    for (auto& thing : items)
        if (auto item = NFTToItem(thing)) found.push_back(std::move(*item));
    return found;
}

std::vector<Item> ItemSubsystem::GetItemsByFilter(const Filter& filter, bool includePending) const {
    std::unordered_set<std::string> worn;
    if (filter.IsEquipped())
        for (auto& id : GetEquippedItems()) worn.insert(std::move(id));
    // The full range skips the test below: no attribute stacks are built, and a thing whose
    // quality lies outside 1 to 100 passes too.
    const bool anyQuality = filter.Quality() == MinMax(1, 100);
    auto hasQuality = [&](const Item& item) {
        // The stack is asked first; the thing's own value is for kinds that have no attributes and
        // so no stack.
        auto stack = GetAttributeStack(item);
        return filter.Quality().IsWithin(stack ? stack->QualityPercent() : item.nftItem.qualityPercent());
    };
    std::vector<Item> found;
    for (auto& type : GetItemTypesByFilter(filter))
        for (auto& thing : _things.of(type.identifier)) {
            if (filter.IsEquipped() && !worn.contains(thing.id)) continue;
            // Things in chests stay out even when pending ones are wanted. A thing of which only a
            // part is pending is left out whole here, unlike in GetNFTItemsByIdentifiers, which
            // returns the rest.
            if (_chestItems.contains(thing.id) || (!includePending && ItemIsPending(thing.id))) continue;
            // Added before its quality is known, since the test needs a complete Item, and taken
            // off again if it fails.
            found.push_back({type, thing});
            if (!anyQuality && !hasQuality(found.back())) found.pop_back();
        }
    return found;
}

std::vector<Item> ItemSubsystem::GetEquipment() const {
    // This filter already leaves out the Common rarity; chests, pets and gems are removed
    // afterwards.
    auto things = GetItemsByFilter(Filter(false));
    std::erase_if(things, [](auto& thing) { return !TypeIsEquipment(thing.itemType.identifier.type); });
    return things;
}

std::vector<NFTItem> ItemSubsystem::GetNFTItemsByIdentifier(ItemTypeIdentifier identifier, bool includePending,
                                                            bool includeChestItems) const {
    return GetNFTItemsByIdentifiers({identifier}, includePending, includeChestItems, true);
}

std::vector<NFTItem> ItemSubsystem::GetNFTItemsByIdentifiers(const std::vector<ItemTypeIdentifier>& identifiers,
                                                             bool includePending, bool includeChestItems,
                                                             bool includeVirtualItems) const {
    std::vector<NFTItem> found;
    for (auto& identifier : identifiers)
        for (auto& thing : _things.of(identifier)) {
            if (!includeChestItems && _chestItems.contains(thing.id)) continue;
            if (includePending) found.push_back(thing);
            else if (includeVirtualItems || !thing.nonNft)
                if (auto free = freePartOf(thing)) found.push_back(std::move(*free));
        }
    return found;
}

ItemCounts ItemSubsystem::GetItemAndGoldCountsByIdentifier(const std::vector<ItemTypeIdentifier>& identifiers,
                                                           bool includePending, bool includeChestItems,
                                                           bool includeVirtualItems) const {
    // Asking for pending things brings in those in chests as well.
    auto all =
        GetNFTItemsByIdentifiers(identifiers, includePending, includePending || includeChestItems, includeVirtualItems);
    // Counts entries, not amounts: one entry with an amount of 5 counts as 1.
    return {int(all.size()), int(std::ranges::count_if(all, &NFTItem::isGold))};
}

bool ItemSubsystem::ItemTypeHasGoldenItems(const std::vector<ItemTypeIdentifier>& identifiers,
                                           bool includePending) const {
    // Things in chests don't count here even if pending ones do, unlike in the counts above.
    return std::ranges::any_of(GetNFTItemsByIdentifiers(identifiers, includePending, false, false), &NFTItem::isGold);
}

bool ItemSubsystem::ItemIsEquipped(const std::string& nftId) const {
    auto worn = GetEquippedItems();
    return std::ranges::find(worn, nftId) != worn.end();
}

std::optional<Item> ItemSubsystem::SimulateItem(ItemTypeIdentifier id, int quality) {
    // Turned down before anything is stored, as a thing without a known type couldn't be returned
    // as an Item.
    if (!_catalogue.byIdentifier.contains(id)) return {};
    // The number is one more than there are things: with 4 of them the id ends in -5.
    NFTItem thing{.id = fmt::format("{}-{}", nameOf(id.type), _things.size() + 1),
                  .nonce = "0",
                  .amount = 1,
                  .identifier = id,
                  .quality = quality,
                  .nonNft = true};
    // Stored as a copy, because the id is needed again below. Such a thing lasts until the next
    // load, which clears _things.
    _things.put(thing.id, id, thing);
    FireItemsUpdated();
    return GetItemByNFTId(thing.id);
}

void ItemSubsystem::SimulateItems(const std::vector<SimulatedItem>& items) {
    // Each one is a thing of its own with an amount of 1, and each is announced separately.
    for (auto& [id, amount, quality] : items)
        for (int i = 0; i < amount; ++i) SimulateItem(id, quality);
}

// ---- what fills an empty slot ------------------------------------------------------------------------------------

std::vector<Item> ItemSubsystem::GetBrokenItems(PawnType pawnType, Category category, bool onlyUnlocked) const {
    std::vector<Item> found;
    for (auto& type : _catalogue.types) {
        if (type.rarity != Rarity::Common || type.pawnType != pawnType || type.category != category) continue;
        const bool isImproved = TypeIsBrokenItemPlus(type.identifier.type);
        // Only improved ones have to be unlocked; plain ones are there from the start.
        if (!onlyUnlocked || !isImproved || _profileSubsystem->BrokenItemUnlocked(type.identifier.type))
            found.push_back(starterItem(type, isImproved));
    }
    return found;
}

// For all pawn types together, plain and improved, whether unlocked or not.
std::vector<ItemType> ItemSubsystem::GetBrokenItemsBySlot(Category category) const {
    std::vector<ItemType> found;
    for (auto& type : _catalogue.types)
        if (type.rarity == Rarity::Common && type.category == category) found.push_back(type);
    return found;
}

Item ItemSubsystem::starterOf(PawnType pawnType, Category category, bool isImproved) const {
    // Answered without the catalogue, so a Commander never gets to the throw below.
    if (pawnType == PawnType::Commander) return starterItem(ItemType::None(), false);
    // Asks for locked ones too: what the starter item is doesn't depend on the player's progress.
    for (auto& item : GetBrokenItems(pawnType, category, false))
        if (TypeIsBrokenItemPlus(item.itemType.identifier.type) == isImproved) return item;
    throw std::out_of_range(
        fmt::format("The catalogue has nothing that a {} wears at first as {}", nameOf(pawnType), nameOf(category)));
}
Item ItemSubsystem::GetDefaultBrokenItem(PawnType pawnType, Category category) const {
    return starterOf(pawnType, category, false);
}
Item ItemSubsystem::GetBrokenItemPlus(PawnType pawnType, Category category) const {
    return starterOf(pawnType, category, true);
}

Item ItemSubsystem::UnidentifiedItem() { return {{{}, Rarity::Common, Category::Miscellaneous, PawnType::None}, {}}; }

// ---- what they are worth -----------------------------------------------------------------------------------------

std::optional<AttributeStack> ItemSubsystem::GetAttributeStack(const Item& item,
                                                               std::optional<Level> effectiveLevel) const {
    // Only the base attributes move to the other level. The thing keeps its own, and stackOf uses
    // that for the gems: a level two thing seen at level four has the attributes of four and gem
    // boosts as for two.
    auto identifier = item.itemType.identifier;
    identifier.level = effectiveLevel.value_or(identifier.level);
    return stackOf(identifier, item.nftItem, GetGemAttributes(item));
}

std::optional<AttributeStack> ItemSubsystem::GetAttributeStack(ItemTypeIdentifier identifier, int quality, bool nonNft,
                                                               const std::vector<ItemTypeIdentifier>& gems,
                                                               Level ownLevel) const {
    std::vector<GemAttributes> boosts;
    for (auto& gem : gems)
        if (auto boost = GetGemData(gem)) boosts.push_back(*boost);
    // Stands in for a thing that needn't exist. It carries ownLevel, while the identifier before
    // it picks the base attributes.
    return stackOf(identifier, {.identifier = {identifier.type, ownLevel}, .quality = quality, .nonNft = nonNft},
                   std::move(boosts));
}

std::optional<AttributeStack> ItemSubsystem::GetAttributeStack(const Offer& offer) const {
    // The gems come with the offer and needn't be the player's, so _socketedGems is of no use
    // here. Sockets whose gem isn't in the offer, or isn't in the catalogue, add nothing.
    std::vector<GemAttributes> gems;
    for (auto& id : offer.sockets)
        if (auto gem = std::ranges::find(offer.socketedGems, id, &NFTItem::id); gem != offer.socketedGems.end())
            if (auto data = GetGemData(gem->identifier)) gems.push_back(*data);
    return stackOf(offer.nftItem.identifier, offer.nftItem, std::move(gems));
}

std::optional<AttributeStack> ItemSubsystem::GetAttributeStack(const AttributeStack& worth,
                                                               Level effectiveLevel) const {
    // Neither the thing nor its sockets are needed: type, quality, origin and gems are read back
    // from the stack.
    const auto own = worth.Default.identifier;
    const auto& made = worth.WithQuality;
    return stackOf({own.type, effectiveLevel}, {.identifier = own, .quality = made.Quality(), .nonNft = made.nonNft()},
                   worth.Boosts());
}

std::optional<AttributeStack> ItemSubsystem::GetAttributeStackById(const std::string& id) const {
    auto item = GetItemByNFTId(id);
    return item ? GetAttributeStack(*item) : std::nullopt;
}

std::optional<AttributeStack> ItemSubsystem::stackOf(ItemTypeIdentifier identifier, const NFTItem& thing,
                                                     std::vector<GemAttributes> gems) const {
    // Kinds without equipment data end here, which is why callers get an optional.
    auto* base = GetDefaultAttributes(identifier);
    if (!base) return {};
    // The catalogue takes in attributes only together with their type, so the fallback is just a
    // formality.
    auto type = GetItemTypeByIdentifier(identifier).value_or(ItemType{});
    AttributeStack stack(*base, thing.quality, thing.nonNft, QualityRanges());
    // Gems build on the values that already include quality, so this has to come after the
    // constructor.
    stack.WithBoosts = stack.WithQuality.ApplyGemBoost(std::move(gems), type.rarity, type.category,
                                                       thing.identifier.level, constants());
    return stack;
}

}
