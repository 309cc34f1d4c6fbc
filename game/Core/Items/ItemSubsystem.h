#pragma once

#include "game/Core/Communication/ConfigSubsystem.h"
#include "game/Core/Communication/PlayerStore.h"
#include "game/Core/Items/ByKind.h"
#include "game/Core/Items/Filter.h"
#include "game/Core/Items/Pending.h"
#include "game/Core/Notifications/NotificationSubsystem.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "protocol/AttributeStack.h"

#include <unordered_set>

namespace tindlewick::items {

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
class ItemSubsystem : public communication::PlayerStore {
public:
    using TransactionId = std::optional<std::string>;

    Event<> OnItemsUpdated;    ///< things, or what is pending; once for all that merge together
    Event<> OnChestTransactionUpdated, OnDustUpdated;
    Event<> OnOffersLoaded, OnOffersUpdated;

    Task<> LoadData() { return Refresh(); }
    bool DataLoaded() const { return _dataLoaded; }
    void ResetDataLoaded() { _dataLoaded = false, ++_gaps; }    ///< something that the server told may have been missed

    // ---- kinds, in the catalogue's order
    const std::vector<ItemType>& GetItemTypes() const { return _catalogue.types; }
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
    std::vector<Item> GetEquipment() const;    ///< all that heroes can wear and nothing is being done with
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
    /// Things that only this client knows, for trying a screen. None of a kind that the catalogue lacks.
    std::optional<Item> SimulateItem(ItemTypeIdentifier id, int quality = 0);
    struct SimulatedItem {
        ItemTypeIdentifier id;
        int amount = 1, quality = 0;    ///< quality: up to 255, which is golden
    };
    void SimulateItems(const std::vector<SimulatedItem>& items);

    // ---- what they are worth
    const items::QualityRanges& QualityRanges() const { return _configSubsystem->gameplay().qualityRanges; }
    const wire::ItemCalculationConstants& constants() const {
        return _configSubsystem->server().itemCalculationConstants;
    }
    /// Where a match counts an item at another level than its own, that one gives the base.
    std::optional<AttributeStack> GetAttributeStack(const Item& item, std::optional<Level> effectiveLevel = {}) const;
    std::optional<AttributeStack> GetAttributeStack(const Offer& offer) const;
    /// The same thing where a match counts less of it.
    std::optional<AttributeStack> GetAttributeStack(const AttributeStack& worth, Level effectiveLevel) const;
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

    // ---- merging: three of a kind and level become one of the next
    Task<TransactionId> Merge(std::string first, std::string second, std::string third);
    Task<TransactionId> MultiMerge(std::vector<std::array<std::string, 3>> triples);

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
    Task<> OpenChests(NFTItem stack, int amount);

    // ---- the market
    bool OffersLoaded() const { return _offersLoaded; }
    Task<> LoadOffers();
    std::vector<Offer> GetOffersByIdentifier(ItemTypeIdentifier identifier, bool includePending) const;
    std::vector<Offer> GetOwnOffers() const;
    std::vector<Offer> GetOwnOffersByFilter(const Filter& filter) const;
    BigInteger GetMinimumOfferPriceByIdentifier(ItemTypeIdentifier identifier) const;    ///< 0 when nobody offers one
    bool OfferIsOwnOffer(const Offer& offer) const;
    Task<TransactionId> CreateOffer(NFTItem thing, BigInteger price);    ///< in the token's smallest unit

    void Setup() override;

private:
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<notifications::NotificationSubsystem> _notificationSubsystem;
    FIELDS(_configSubsystem, _profileSubsystem, _notificationSubsystem)

    struct Catalogue {
        Catalogue() = default;
        explicit Catalogue(const std::vector<wire::NakamaItemType>& records);
        std::vector<ItemType> types;
        std::unordered_map<ItemTypeIdentifier, ItemType> byIdentifier;
        std::unordered_map<ItemTypeIdentifier, ItemAttributes> attributes;
        std::unordered_map<ItemTypeIdentifier, GemAttributes> gems;
        std::vector<ChestAttributes> chests;
    };
    /// What the server tells while loads are on their way: an answer may be older than what came after its question.
    /// What came before is in it, or was overtaken by what nobody heard.
    struct Heard {
        std::vector<wire::ItemsNotification> items;
        std::vector<wire::ReadOfferResponse> offers;
        int dust = 0;    // updates
    };

    /// Without an answer nobody knows whether it was done: then all is read anew.
    Task<std::string> Ask(Task<std::string> request);

    Task<> Read() override;
    void TellLoaded() override;
    void CleanUp() override;
    Task<> ReadOnce();
    std::shared_ptr<Heard> listen();
    Task<> EndForgottenTransactions();
    void FireItemsUpdated();

    void HandleItemReceived(const wire::ItemNotification& notification);
    void HandleItemLost(const wire::ItemNotification& notification);
    void HandleItemsUpdated(const wire::ItemsNotification& notification);
    void HandleAccountLinkReward(const wire::NakamaItem& item);
    Task<> HandleOnTransactionUpdate(wire::NakamaTransaction transaction);
    void HandleDustUpdate(const Map<Rarity, BigInteger>& update);
    void StoreDust(const Map<Rarity, BigInteger>& balances);
    void HandleOfferUpdated(const wire::ReadOfferResponse& response);
    void Apply(const wire::ItemsNotification& notification);
    void Apply(const wire::ReadOfferResponse& response);
    void Release(const std::string& nftId);
    void ReleaseTransaction(const std::string& transactionId);
    bool expect(const std::string& transactionId) const;    // false: it is over

    const std::vector<std::string>& socketsOf(const std::string& id) const;
    std::optional<Item> freeItem(const std::string& nftId, bool isGem) const;
    Task<> ShowNewGems(std::vector<std::string> txIds, ItemType type, int amount);

    NftType chestOf(const wire::SftBalance& balance) const;
    struct Balances {
        int asked = 0;
        std::unordered_set<std::string> booked;
        std::vector<wire::SftBalance> chests;
    };
    Task<Balances> AskForChests();
    void Store(Balances balances);    // as far as they are news
    void StoreChests(std::vector<wire::SftBalance> balances);
    void SpendChests(const std::string& transactionId);
    Task<> ReadChests();
    Task<std::vector<wire::PendingChest>> AskForOpenings();
    Task<> ReportRead(wire::PendingChest chest);
    Task<> KeepReporting(std::string transactionId);
    void StoreOpenings(std::vector<wire::PendingChest> openings);
    bool FinishChest(const wire::NakamaTransaction& transaction);    // false: nobody told us of it
    void HideUnreadItems();

    std::optional<NFTItem> freePartOf(const NFTItem& thing) const;
    Item starterOf(PawnType pawnType, Category category, bool isImproved) const;
    std::optional<AttributeStack> stackOf(ItemTypeIdentifier identifier, const NFTItem& thing,
                                          std::vector<GemAttributes> gems) const;

    Catalogue _catalogue;
    ByKind<std::string, NFTItem> _things;                                  // closed chests too
    std::unordered_map<std::string, std::vector<std::string>> _sockets;    // of a thing: the gems in it
    std::unordered_map<std::string, NFTItem> _socketedGems;
    Dust _availableDust;
    std::function<std::vector<std::string>()> _equipped;

    Pending<std::string> _pendingItems, _multiMerges;
    Pending<std::int64_t> _pendingOffers;

    std::vector<wire::SftBalance> _chests;
    ChestTransactions _chestTransactions;
    std::unordered_set<std::string> _chestItems;    // that the player hasn't seen yet
    std::unordered_set<std::string> _readChests;    // by their transaction: one told twice doesn't come back
    std::unordered_set<std::string> _unbooked;      // transactions that are through, but not yet in the balances
    communication::Answers _chestAnswers;

    ByKind<std::int64_t, Offer> _offers;

    bool _dataLoaded = false, _offersLoaded = false;
    int _gaps = 0;
    std::weak_ptr<Heard> _heard;
    Latest _loadingOffers;
};

}
