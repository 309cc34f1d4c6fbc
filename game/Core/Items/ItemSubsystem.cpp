#include "game/Core/Items/ItemSubsystem.h"

#include "game/Core/Communication/Types/ItemTables.h"
#include "game/Core/Config/AuthoredRecord.h"

namespace tindlewick::items {

DATA_ASSET(ItemSubsystem, ScriptableObjectSubsystem)

namespace {
template <class T> const T* in(const std::unordered_map<ItemTypeIdentifier, T>& map, ItemTypeIdentifier identifier) {
    auto found = map.find(identifier);
    return found == map.end() ? nullptr : &found->second;
}
template <class T> std::optional<T> copied(const T* found) { return found ? std::optional(*found) : std::nullopt; }
}

void ItemSubsystem::Setup() {
    ScriptableObjectSubsystem::Setup();
    _itemTypes.clear(), _itemTypesByIdentifier.clear(), _itemAttributes.clear(), _gemAttributes.clear();
    _dataLoaded = false;
    _listening.end();
    _listening.on(_eventHub->OnUserLoggedOut, this, &ItemSubsystem::ResetDataLoaded);
    for (auto& record : config::authored<ItemTables>("Configuration/Items").types()) {
        auto type = ItemType::From(record);
        _itemTypes.push_back(type);
        _itemTypesByIdentifier.emplace(type.identifier, type);
        if (record.equipmentData)
            _itemAttributes.emplace(type.identifier, ItemAttributes::From(type.identifier, *record.equipmentData));
        if (auto gem = GemAttributes::From(record)) _gemAttributes.emplace(type.identifier, *gem);
    }
}

Task<> ItemSubsystem::LoadData() {
    constexpr int pageSize = 800;
    auto owned = co_await _communicationSubsystem->nakama().rpc().ReadAllItem({}, pageSize);
    _sockets = std::move(owned.sockets);
    auto take = [](auto& records, auto& things) {
        things.clear();
        for (auto& record : records) things.push_back(NFTItem::From(record));
    };
    take(owned.items, _itemList);
    take(owned.socketedGems, _socketedGems);
    _dataLoaded = true;
}

// ---- kinds
std::optional<ItemType> ItemSubsystem::GetItemTypeByIdentifier(ItemTypeIdentifier identifier) const {
    return copied(in(_itemTypesByIdentifier, identifier));
}
const ItemAttributes* ItemSubsystem::GetDefaultAttributes(ItemTypeIdentifier identifier) const {
    return in(_itemAttributes, identifier);
}
std::optional<GemAttributes> ItemSubsystem::GetGemData(ItemTypeIdentifier identifier) const {
    return copied(in(_gemAttributes, identifier));
}

// ---- things
std::optional<Item> ItemSubsystem::NFTToItem(const NFTItem& nft) const {
    auto type = GetItemTypeByIdentifier(nft.identifier);
    return type ? std::optional(Item{*type, nft}) : std::nullopt;
}

std::optional<Item> ItemSubsystem::GetItemByNFTId(const std::string& nftId) const {
    auto found = std::ranges::find(_itemList, nftId, &NFTItem::id);
    return found != _itemList.end() ? NFTToItem(*found) : std::nullopt;
}

Item ItemSubsystem::GetDefaultBrokenItem(PawnType pawnType, Category category) const {
    auto type = GetItemType(pawnType, category, Rarity::Common);
    return {type, {.identifier = type.identifier, .quality = -1, .nonNft = true}};
}

Item ItemSubsystem::GetBrokenItemPlus(PawnType pawnType, Category category) const {
    auto item = GetDefaultBrokenItem(pawnType, category);
    auto& type = item.itemType.identifier.type;
    item.nftItem.identifier.type = type = NftType(std::uint32_t(type) + 1);
    item.nftItem.id = "+";
    return item;
}

std::vector<std::optional<Item>> ItemSubsystem::GetSocketedGems(const Item& item) const {
    std::vector<std::optional<Item>> gems;
    if (auto* sockets = _sockets.find(item.nftItem.id))
        for (auto& id : *sockets) {
            auto gem = std::ranges::find(_socketedGems, id, &NFTItem::id);
            gems.push_back(gem != _socketedGems.end() ? NFTToItem(*gem) : std::nullopt);
        }
    return gems;
}

std::optional<AttributeStack> ItemSubsystem::GetAttributeStack(const Item& item,
                                                               std::optional<Level> effectiveLevel) const {
    auto identifier = item.itemType.identifier;
    identifier.level = effectiveLevel.value_or(identifier.level);
    std::vector<ItemTypeIdentifier> gems;
    for (auto& gem : GetSocketedGems(item))
        if (gem) gems.push_back(gem->itemType.identifier);
    auto& thing = item.nftItem;
    return GetAttributeStack(identifier, thing.quality, thing.nonNft, gems, thing.identifier.level);
}

std::optional<AttributeStack> ItemSubsystem::GetAttributeStack(const Offer& offer) const {
    std::vector<ItemTypeIdentifier> gems;
    for (auto& id : offer.sockets)
        if (auto gem = std::ranges::find(offer.socketedGems, id, &NFTItem::id); gem != offer.socketedGems.end())
            gems.push_back(gem->identifier);
    auto& thing = offer.nftItem;
    return GetAttributeStack(thing.identifier, thing.quality, thing.nonNft, gems, thing.identifier.level);
}

std::optional<AttributeStack> ItemSubsystem::GetAttributeStack(ItemTypeIdentifier identifier, int quality, bool nonNft,
                                                               const std::vector<ItemTypeIdentifier>& gems,
                                                               Level ownLevel) const {
    auto* base = GetDefaultAttributes(identifier);
    if (!base) return {};
    std::vector<GemAttributes> boosts;
    for (auto& gem : gems)
        if (auto boost = GetGemData(gem)) boosts.push_back(*boost);
    auto type = *GetItemTypeByIdentifier(identifier);
    AttributeStack stack(*base, quality, nonNft, QualityRanges());
    stack.WithBoosts =
        stack.WithQuality.ApplyGemBoost(std::move(boosts), type.rarity, type.category, ownLevel, constants());
    return stack;
}

}
