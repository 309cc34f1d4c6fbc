#pragma once

#include "engine/scene/Subsystem.h"
#include "game/Core/Communication/CommunicationSubsystem.h"
#include "game/Core/Communication/Config/ConfigSubsystem.h"
#include "game/Core/Communication/Types/AttributeStack.h"
#include "game/Core/Events/EventHub.h"

#include <unordered_map>

namespace tindlewick::items {

/// The catalogue of all kinds of items, as it is authored, and what the player has.
class ItemSubsystem : public ScriptableObjectSubsystem {
public:
    void Setup() override;
    Task<> LoadData();
    bool DataLoaded() const { return _dataLoaded; }
    void ResetDataLoaded() { _dataLoaded = false; }    ///< another player, or a gap in what the server told

    // ---- kinds
    const std::vector<ItemType>& GetItemTypes() const { return _itemTypes; }
    std::optional<ItemType> GetItemTypeByIdentifier(ItemTypeIdentifier identifier) const;
    /// None for what has no numbers: chests, pets and gems.
    const ItemAttributes* GetDefaultAttributes(ItemTypeIdentifier identifier) const;
    std::optional<GemAttributes> GetGemData(ItemTypeIdentifier identifier) const;
    const items::QualityRanges& QualityRanges() const { return _configSubsystem->gameplay().qualityRanges; }
    const wire::ItemCalculationConstants& constants() const {
        return _configSubsystem->server().itemCalculationConstants;
    }

    // ---- things
    std::optional<Item> NFTToItem(const NFTItem& nft) const;               ///< none of a kind that the catalogue lacks
    std::optional<Item> GetItemByNFTId(const std::string& nftId) const;    ///< of the player's own
    /// What everybody wears who has nothing better, and the improved one.
    Item GetDefaultBrokenItem(PawnType pawnType, Category category) const;
    Item GetBrokenItemPlus(PawnType pawnType, Category category) const;
    /// One for each socket of the item; a free one is empty.
    std::vector<std::optional<Item>> GetSocketedGems(const Item& item) const;
    /// Where a match counts an item at another level than its own, that one gives the base.
    std::optional<AttributeStack> GetAttributeStack(const Item& item, std::optional<Level> effectiveLevel = {}) const;
    std::optional<AttributeStack> GetAttributeStack(const Offer& offer) const;
    /// What gems add hangs on the item's own level.
    std::optional<AttributeStack> GetAttributeStack(ItemTypeIdentifier identifier, int quality, bool nonNft,
                                                    const std::vector<ItemTypeIdentifier>& gems, Level ownLevel) const;

private:
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<events::EventHub> _eventHub;
    FIELDS(_configSubsystem, _communicationSubsystem, _eventHub)

    std::vector<ItemType> _itemTypes;
    std::unordered_map<ItemTypeIdentifier, ItemType> _itemTypesByIdentifier;
    std::unordered_map<ItemTypeIdentifier, ItemAttributes> _itemAttributes;
    std::unordered_map<ItemTypeIdentifier, GemAttributes> _gemAttributes;

    wire::Sockets _sockets;
    std::vector<NFTItem> _itemList, _socketedGems;
    bool _dataLoaded = false;
    Scope _listening;
};

}
