#pragma once

#include "engine/base/AsyncTaskQueue.h"
#include "engine/scene/Subsystem.h"
#include "game/Core/Communication/CommunicationSubsystem.h"
#include "game/Core/Communication/Config/ConfigSubsystem.h"
#include "game/Core/Communication/Types/AttributeStack.h"
#include "game/Core/Events/EventHub.h"
#include "game/Core/Items/Filter.h"
#include "game/Core/Notifications/NotificationSubsystem.h"
#include "game/Core/Profile/ProfileSubsystem.h"

#include <unordered_map>

namespace tindlewick::items {

/// A thing or an offer that waits for the server to end a transaction.
struct PendingContext {
    std::string nftId, transactionId;
    std::int64_t offerId = 0;
    friend bool operator==(const PendingContext&, const PendingContext&) = default;
};

/// Chests that open: those whose contents the server still completes, and those of which the player hasn't seen all.
struct ChestTransactions {
    std::vector<wire::PendingChest> pendingChestTransactions, finishedChestTransactions;
};

struct ItemCounts {
    int items = 0, golden = 0;
};

/// The catalogue of all kinds of items, and all that the player has of them: things, gems in sockets, dust, chests that
/// open, and what players offer each other at the market.
///
/// Only the server changes any of it. An operation answers with the id of the transaction that does it, or with nothing
/// where it can't be done and nobody was asked; a refusal fails it. Until the transaction has ended its things are
/// pending: left out wherever one doesn't ask for them.
class ItemSubsystem : public ScriptableObjectSubsystem {
public:
    using TransactionId = std::optional<std::string>;

    Event<> OnItemsUpdated;    ///< things, or what is pending; once for all that merge together
    Event<> OnChestTransactionUpdated, OnDustUpdated;
    Event<> OnOffersLoaded, OnOffersUpdated;

    Task<> LoadData();
    bool DataLoaded() const { return _dataLoaded; }
    void ResetDataLoaded() { _dataLoaded = false; }    ///< another player, or a gap in what the server told

    // ---- kinds, in the catalogue's order
    const std::vector<ItemType>& GetItemTypes() const { return _itemTypes; }
    std::optional<ItemType> GetItemTypeByIdentifier(ItemTypeIdentifier identifier) const;
    ItemType GetItemTypeByNFTType(NftType type) const;    ///< the first, whatever its level; throws if there is none
    std::vector<ItemType> GetItemTypesByNFTTypes(const std::vector<NftType>& types) const;
    std::vector<ItemType> GetItemTypesByFilter(const Filter& filter) const;
    Category GetCategory(NftType type) const;
    /// None for what has no numbers: chests, pets and gems.
    const ItemAttributes* GetDefaultAttributes(ItemTypeIdentifier identifier) const;
    const ChestAttributes* GetChestData(NftType chestType) const;    ///< what it costs and what to expect of it
    std::optional<GemAttributes> GetGemData(ItemTypeIdentifier identifier) const;

    static bool TypeIsChest(NftType type) { return std::uint32_t(type) >> 28 == 0xA; }
    static bool TypeIsPet(NftType type) { return std::uint32_t(type) >> 28 == 0xB; }
    static bool TypeIsGem(NftType type) { return std::uint32_t(type) >> 28 == 0xC; }
    static bool TypeIsBrokenItem(NftType type);        ///< what everybody begins with
    static bool TypeIsBrokenItemPlus(NftType type);    ///< the improved ones, unlocked one by one
    static bool TypeIsEquipment(NftType type, bool includeBroken = false);
    static const std::vector<NftType>& ChestTypes();
    static const std::vector<NftType>& PetTypes();
    static const std::vector<NftType>& GemTypes();

    // ---- things of the player
    std::optional<Item> NFTToItem(const NFTItem& nft) const;    ///< none of a kind that the catalogue lacks
    std::optional<Item> GetItemByNFTId(const std::string& nftId, bool includePending = false) const;
    std::vector<Item> GetItemsByNFTIds(const std::vector<std::string>& nftIds, bool includePending = false) const;
    std::vector<Item> GetItemsByNFTItems(const std::vector<NFTItem>& items) const;
    std::vector<Item> GetItemsByFilter(const Filter& filter, bool includePending = false) const;
    /// Chest items are those that the player hasn't seen yet, virtual ones exist on the server only.
    std::vector<NFTItem> GetNFTItemsByIdentifier(ItemTypeIdentifier identifier, bool includePending,
                                                 bool includeChestItems) const;
    std::vector<NFTItem> GetNFTItemsByIdentifiers(const std::vector<ItemTypeIdentifier>& identifiers,
                                                  bool includePending, bool includeChestItems,
                                                  bool includeVirtualItems) const;
    ItemCounts GetItemAndGoldCountsByIdentifier(const std::vector<ItemTypeIdentifier>& identifiers, bool includePending,
                                                bool includeChestItems, bool includeVirtualItems) const;
    bool ItemTypeHasGoldenItems(const std::vector<ItemTypeIdentifier>& identifiers, bool includePending) const;

    std::vector<std::string> GetEquippedItems() const { return _equipped ? _equipped() : std::vector<std::string>{}; }
    bool ItemIsEquipped(const std::string& nftId) const;
    /// The armory tells what pawns wear: it builds on the items, not they on it.
    void setEquippedItems(std::function<std::vector<std::string>()> equipped) { _equipped = std::move(equipped); }

    /// What fills an empty slot: what everybody wears who has nothing better, and the improved one.
    std::vector<Item> GetBrokenItems(PawnType pawnType, Category category, bool onlyUnlocked) const;
    std::vector<ItemType> GetBrokenItemsBySlot(Category category) const;
    Item GetDefaultBrokenItem(PawnType pawnType, Category category) const;
    Item GetBrokenItemPlus(PawnType pawnType, Category category) const;
    static Item UnidentifiedItem();    ///< for an empty place

    // ---- what they are worth
    const items::QualityRanges& QualityRanges() const { return _configSubsystem->gameplay().qualityRanges; }
    const wire::ItemCalculationConstants& constants() const {
        return _configSubsystem->server().itemCalculationConstants;
    }
    /// Where a match counts an item at another level than its own, that one gives the base.
    std::optional<AttributeStack> GetAttributeStack(const Item& item, std::optional<Level> effectiveLevel = {}) const;
    std::optional<AttributeStack> GetAttributeStack(const Offer& offer) const;
    std::optional<AttributeStack> GetAttributeStackById(const std::string& id) const;
    /// What gems add hangs on the item's own level.
    std::optional<AttributeStack> GetAttributeStack(ItemTypeIdentifier identifier, int quality, bool nonNft,
                                                    const std::vector<ItemTypeIdentifier>& gems, Level ownLevel) const;

    // ---- what is pending. Whoever asks the server for a change of things tells here what it is about.
    void AddPendingItems(const std::vector<std::string>& nftIds, const std::string& transactionId, bool invokeUpdate);
    /// As long as one of them is pending, OnItemsUpdated waits.
    void AddMultiMergePendingItems(const std::vector<std::string>& nftIds, const std::string& transactionId);
    void AddPendingOffers(const std::vector<std::int64_t>& offerIds, const std::string& transactionId);
    bool ItemIsPending(const std::string& nftId) const;
    int GetItemAmountPending(const std::string& nftId) const;
    bool OfferIsPending(std::int64_t offerId) const;

    // ---- sockets and the gems in them
    bool HasSockets(const std::string& id) const;
    bool HasSocketedGems(const std::string& id) const;
    std::optional<Item> GetSocketedGem(const std::string& id) const;
    /// One for each socket of the item; a free one is empty.
    std::vector<std::optional<Item>> GetSocketedGems(const Item& item) const;
    std::vector<std::optional<Item>> GetSocketedGemsByEquipmentId(const std::string& id) const;
    std::vector<GemAttributes> GetGemAttributes(const Item& item) const;

    Task<TransactionId> UnlockSocket(std::string itemId);
    Task<TransactionId> SocketGem(std::string itemId, std::string gemId);    ///< into the first free socket
    Task<TransactionId> SocketGems(std::string itemId, std::vector<std::string> gemIds);    ///< both sockets at once
    Task<TransactionId> UnsocketGem(std::string itemId, std::string gemId);
    Task<TransactionId> MergeGems(std::vector<std::string> gemIds);
    Task<TransactionId> CreateGem(ItemType type, int amount);
    Task<TransactionId> CreateGem(GemAttribute attribute, Rarity rarity, int amount);
    int GetForgeableGemsAmount(const ItemType& type) const;
    /// Shows the new gems once all these transactions have made them; one request after the other.
    void AddPendingGemMint(std::vector<std::string> txIds, ItemType type, int amount);

    // ---- dust
    using Dust = Map<Rarity, int>;
    int GetAvailableDust(Rarity rarity) const;
    Dust GetItemDustValue(const Item& item) const;    ///< what dusting it would give
    Dust GetItemDustValue(const std::vector<Item>& items) const;
    /// The answer is "" when it is already done.
    Task<TransactionId> DustItems(std::vector<std::string> ids);
    Task<TransactionId> DustItem(std::string id) { return DustItems({std::move(id)}); }

    // ---- chests
    const ChestTransactions& GetChestTransactions() const { return _chestTransactions; }
    ChestTransactions GetChestTransactions(NftType type) const;
    std::optional<wire::PendingChest> GetNextChest() const;    ///< the first with something to see
    void AddPendingChest(wire::PendingChest pendingChest);     ///< an opening that has just begun
    void AddPendingChestTransactions(std::vector<wire::PendingChest> pendingChests);
    void AddFinishedChests(std::vector<wire::PendingChest> pendingChests);
    void RemovePendingChests(bool withInvoke);
    /// Tells the server how many of its items the player has seen. With the last one the chest is gone.
    Task<> UpdatePendingChest(wire::PendingChest chest);
    Task<> RefreshChests(bool fireItemsUpdated);    ///< the closed ones

    // ---- the market
    bool OffersLoaded() const { return _offersLoaded; }
    Task<> LoadOffers();
    std::vector<Offer> GetOffersByIdentifier(ItemTypeIdentifier identifier, bool includePending) const;
    std::vector<Offer> GetOwnOffers() const;
    std::vector<Offer> GetOwnOffersByFilter(const Filter& filter) const;
    BigInteger GetMinimumOfferPriceByIdentifier(ItemTypeIdentifier identifier) const;    ///< 0 when nobody offers one
    bool OfferIsOwnOffer(const Offer& offer) const;

    void Setup() override;
    void Dispose() override;

private:
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<notifications::NotificationSubsystem> _notificationSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<events::EventHub> _eventHub;
    FIELDS(_configSubsystem, _profileSubsystem, _notificationSubsystem, _communicationSubsystem, _eventHub)

    communication::RPC& rpc() const { return _communicationSubsystem->nakama().rpc(); }

    std::vector<ItemType> _itemTypes;
    std::unordered_map<ItemTypeIdentifier, ItemType> _itemTypesByIdentifier;
    std::unordered_map<ItemTypeIdentifier, ItemAttributes> _itemAttributes;
    std::unordered_map<ItemTypeIdentifier, GemAttributes> _gemAttributes;
    std::vector<ChestAttributes> _chestAttributes;

    wire::Sockets _sockets;
    std::vector<NFTItem> _itemList, _socketedGems;
    ChestTransactions _chestTransactions;
    std::function<std::vector<std::string>()> _equipped;
    bool _dataLoaded = false, _offersLoaded = false;
    Scope _listening;
};

}
