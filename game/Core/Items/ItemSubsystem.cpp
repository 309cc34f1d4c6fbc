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

void ItemSubsystem::Dispose() {
    ScriptableObjectSubsystem::Dispose();
    _listening.end();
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

std::optional<Item> ItemSubsystem::GetItemByNFTId(const std::string& nftId, bool) const {
    auto found = std::ranges::find(_itemList, nftId, &NFTItem::id);
    return found != _itemList.end() ? NFTToItem(*found) : std::nullopt;
}

Item ItemSubsystem::GetDefaultBrokenItem(PawnType pawnType, Category category) const {
    if (pawnType == PawnType::Commander) return {ItemType::None(), {.quality = -1, .nonNft = true}};
    auto type = GetItemType(pawnType, category, Rarity::Common);
    return {type, {.identifier = type.identifier, .quality = -1, .nonNft = true}};
}

Item ItemSubsystem::GetBrokenItemPlus(PawnType pawnType, Category category) const {
    auto item = GetDefaultBrokenItem(pawnType, category);
    if (pawnType == PawnType::Commander) return item;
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

// ---- written one after the other
[[noreturn]] static void notThereYet(const char* what) {
    throw std::logic_error(fmt::format("{}: not there yet", what));
}
ItemType ItemSubsystem::GetItemTypeByNFTType(NftType) const { notThereYet("GetItemTypeByNFTType"); }
std::vector<ItemType> ItemSubsystem::GetItemTypesByNFTTypes(const std::vector<NftType>&) const {
    notThereYet("GetItemTypesByNFTTypes");
}
std::vector<ItemType> ItemSubsystem::GetItemTypesByFilter(const Filter&) const { notThereYet("GetItemTypesByFilter"); }
Category ItemSubsystem::GetCategory(NftType) const { notThereYet("GetCategory"); }
const ChestAttributes* ItemSubsystem::GetChestData(NftType) const { notThereYet("GetChestData"); }
bool ItemSubsystem::TypeIsBrokenItem(NftType) { notThereYet("TypeIsBrokenItem"); }
bool ItemSubsystem::TypeIsBrokenItemPlus(NftType) { notThereYet("TypeIsBrokenItemPlus"); }
bool ItemSubsystem::TypeIsEquipment(NftType, bool) { notThereYet("TypeIsEquipment"); }
const std::vector<NftType>& ItemSubsystem::ChestTypes() { notThereYet("ChestTypes"); }
const std::vector<NftType>& ItemSubsystem::PetTypes() { notThereYet("PetTypes"); }
const std::vector<NftType>& ItemSubsystem::GemTypes() { notThereYet("GemTypes"); }
std::vector<Item> ItemSubsystem::GetItemsByNFTIds(const std::vector<std::string>&, bool) const {
    notThereYet("GetItemsByNFTIds");
}
std::vector<Item> ItemSubsystem::GetItemsByNFTItems(const std::vector<NFTItem>&) const {
    notThereYet("GetItemsByNFTItems");
}
std::vector<Item> ItemSubsystem::GetItemsByFilter(const Filter&, bool) const { notThereYet("GetItemsByFilter"); }
std::vector<NFTItem> ItemSubsystem::GetNFTItemsByIdentifier(ItemTypeIdentifier, bool, bool) const {
    notThereYet("GetNFTItemsByIdentifier");
}
std::vector<NFTItem> ItemSubsystem::GetNFTItemsByIdentifiers(const std::vector<ItemTypeIdentifier>&, bool, bool,
                                                             bool) const {
    notThereYet("GetNFTItemsByIdentifiers");
}
ItemCounts ItemSubsystem::GetItemAndGoldCountsByIdentifier(const std::vector<ItemTypeIdentifier>&, bool, bool,
                                                           bool) const {
    notThereYet("GetItemAndGoldCountsByIdentifier");
}
bool ItemSubsystem::ItemTypeHasGoldenItems(const std::vector<ItemTypeIdentifier>&, bool) const {
    notThereYet("ItemTypeHasGoldenItems");
}
bool ItemSubsystem::ItemIsEquipped(const std::string&) const { notThereYet("ItemIsEquipped"); }
std::vector<Item> ItemSubsystem::GetBrokenItems(PawnType, Category, bool) const { notThereYet("GetBrokenItems"); }
std::vector<ItemType> ItemSubsystem::GetBrokenItemsBySlot(Category) const { notThereYet("GetBrokenItemsBySlot"); }
Item ItemSubsystem::UnidentifiedItem() { notThereYet("UnidentifiedItem"); }
std::optional<AttributeStack> ItemSubsystem::GetAttributeStackById(const std::string&) const {
    notThereYet("GetAttributeStackById");
}
void ItemSubsystem::AddPendingItems(const std::vector<std::string>&, const std::string&, bool) {
    notThereYet("AddPendingItems");
}
void ItemSubsystem::AddMultiMergePendingItems(const std::vector<std::string>&, const std::string&) {
    notThereYet("AddMultiMergePendingItems");
}
void ItemSubsystem::AddPendingOffers(const std::vector<std::int64_t>&, const std::string&) {
    notThereYet("AddPendingOffers");
}
bool ItemSubsystem::ItemIsPending(const std::string&) const { notThereYet("ItemIsPending"); }
int ItemSubsystem::GetItemAmountPending(const std::string&) const { notThereYet("GetItemAmountPending"); }
bool ItemSubsystem::OfferIsPending(std::int64_t) const { notThereYet("OfferIsPending"); }
bool ItemSubsystem::HasSockets(const std::string&) const { notThereYet("HasSockets"); }
bool ItemSubsystem::HasSocketedGems(const std::string&) const { notThereYet("HasSocketedGems"); }
std::optional<Item> ItemSubsystem::GetSocketedGem(const std::string&) const { notThereYet("GetSocketedGem"); }
std::vector<std::optional<Item>> ItemSubsystem::GetSocketedGemsByEquipmentId(const std::string&) const {
    notThereYet("GetSocketedGemsByEquipmentId");
}
std::vector<GemAttributes> ItemSubsystem::GetGemAttributes(const Item&) const { notThereYet("GetGemAttributes"); }
Task<ItemSubsystem::TransactionId> ItemSubsystem::UnlockSocket(std::string) { notThereYet("UnlockSocket"); }
Task<ItemSubsystem::TransactionId> ItemSubsystem::SocketGem(std::string, std::string) { notThereYet("SocketGem"); }
Task<ItemSubsystem::TransactionId> ItemSubsystem::SocketGems(std::string, std::vector<std::string>) {
    notThereYet("SocketGems");
}
Task<ItemSubsystem::TransactionId> ItemSubsystem::UnsocketGem(std::string, std::string) { notThereYet("UnsocketGem"); }
Task<ItemSubsystem::TransactionId> ItemSubsystem::MergeGems(std::vector<std::string>) { notThereYet("MergeGems"); }
Task<ItemSubsystem::TransactionId> ItemSubsystem::CreateGem(ItemType, int) { notThereYet("CreateGem"); }
Task<ItemSubsystem::TransactionId> ItemSubsystem::CreateGem(GemAttribute, Rarity, int) { notThereYet("CreateGem"); }
int ItemSubsystem::GetForgeableGemsAmount(const ItemType&) const { notThereYet("GetForgeableGemsAmount"); }
void ItemSubsystem::AddPendingGemMint(std::vector<std::string>, ItemType, int) { notThereYet("AddPendingGemMint"); }
int ItemSubsystem::GetAvailableDust(Rarity) const { notThereYet("GetAvailableDust"); }
ItemSubsystem::Dust ItemSubsystem::GetItemDustValue(const Item&) const { notThereYet("GetItemDustValue"); }
ItemSubsystem::Dust ItemSubsystem::GetItemDustValue(const std::vector<Item>&) const { notThereYet("GetItemDustValue"); }
Task<ItemSubsystem::TransactionId> ItemSubsystem::DustItems(std::vector<std::string>) { notThereYet("DustItems"); }
ChestTransactions ItemSubsystem::GetChestTransactions(NftType) const { notThereYet("GetChestTransactions"); }
std::optional<wire::PendingChest> ItemSubsystem::GetNextChest() const { notThereYet("GetNextChest"); }
void ItemSubsystem::AddPendingChest(wire::PendingChest) { notThereYet("AddPendingChest"); }
void ItemSubsystem::AddPendingChestTransactions(std::vector<wire::PendingChest>) {
    notThereYet("AddPendingChestTransactions");
}
void ItemSubsystem::AddFinishedChests(std::vector<wire::PendingChest>) { notThereYet("AddFinishedChests"); }
void ItemSubsystem::RemovePendingChests(bool) { notThereYet("RemovePendingChests"); }
Task<> ItemSubsystem::UpdatePendingChest(wire::PendingChest) { notThereYet("UpdatePendingChest"); }
Task<> ItemSubsystem::RefreshChests(bool) { notThereYet("RefreshChests"); }
Task<> ItemSubsystem::LoadOffers() { notThereYet("LoadOffers"); }
std::vector<Offer> ItemSubsystem::GetOffersByIdentifier(ItemTypeIdentifier, bool) const {
    notThereYet("GetOffersByIdentifier");
}
std::vector<Offer> ItemSubsystem::GetOwnOffers() const { notThereYet("GetOwnOffers"); }
std::vector<Offer> ItemSubsystem::GetOwnOffersByFilter(const Filter&) const { notThereYet("GetOwnOffersByFilter"); }
BigInteger ItemSubsystem::GetMinimumOfferPriceByIdentifier(ItemTypeIdentifier) const {
    notThereYet("GetMinimumOfferPriceByIdentifier");
}
bool ItemSubsystem::OfferIsOwnOffer(const Offer&) const { notThereYet("OfferIsOwnOffer"); }

}
