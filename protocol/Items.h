#pragma once

#include "protocol/ItemCalls.h"

// Items as the client holds them: a kind, and the thing itself where the player has one.
namespace tindlewick::items {

/// The key of a kind in the catalogue.
struct ItemTypeIdentifier {
    NftType type{};
    Level level{};
    FIELDS(type, level)

    static ItemTypeIdentifier From(const wire::NakamaItemType& type) { return {type.nftType, type.level}; }
    static ItemTypeIdentifier From(const wire::NakamaItem& item) { return {item.type, item.level}; }
    static ItemTypeIdentifier From(const wire::MintableItem& item) { return {item.nftType, item.level}; }
    static ItemTypeIdentifier From(const wire::OutcomeItem& item) { return {item.nftType, item.level}; }
    friend bool operator==(const ItemTypeIdentifier&, const ItemTypeIdentifier&) = default;
};

struct ItemType {
    ItemTypeIdentifier identifier;
    Rarity rarity{};
    Category category{};
    PawnType pawnType{};
    FIELDS(identifier, rarity, category, pawnType)

    static ItemType None() { return From(NftType::None, Level::None); }
    /// What the code alone says. Broken items, chests, pets and gems have no level.
    static ItemType From(NftType type, Level level);
    static ItemType From(const wire::NakamaItemType& type);
    friend bool operator==(const ItemType&, const ItemType&) = default;
};

/// The kind with the lowest code. Throws for a combination that no code has.
ItemType GetItemType(PawnType type, Category category, Rarity rarity);

/// Of the item that three become: a tenth above their average, and no better than the best of them.
int MergedQuality(int first, int second, int third);

/// The level at which a match counts an item: no higher than the player's rank.
Level EffectiveLevel(Level level, wire::Rank rank);
Level EffectiveLevel(ItemTypeIdentifier item, wire::Rank rank);    ///< what everybody starts with has no limit

struct NFTItem {
    std::string id, collection, nonce;
    std::int64_t amount = 0;
    ItemTypeIdentifier identifier;
    std::int32_t quality = 0;    ///< 0 to 255; -1 where it means nothing
    bool nonNft = false;
    FIELDS(id, collection, nonce, amount, identifier, quality, nonNft)

    static NFTItem From(const wire::NakamaItem& item);
    static NFTItem From(const wire::SftBalance& balance, NftType type);
    wire::NakamaItem ToNakamaItem() const;    ///< throws for a nonce that is no number
    bool isGold() const { return quality == 255; }
    float qualityPercent() const { return 1 + 99 * std::clamp(float(quality) / 255, 0.f, 1.f); }
};

struct Item {
    ItemType itemType;
    NFTItem nftItem;    ///< empty where only the kind is meant
};

struct Offer {
    std::int64_t id = 0;
    std::string seller;
    NFTItem nftItem;
    BigInteger price;
    std::vector<std::string> sockets;
    std::vector<NFTItem> socketedGems;

    static Offer From(const wire::Offer& offer, std::vector<std::string> sockets, std::vector<NFTItem> socketedGems);
};

/// An item that a designer chose; where it stands fixes the class and the slot.
struct ItemDefinition {
    NftType type{};
    Level level{};
    float quality = 0.5f;    ///< 0 to 1
    FIELDS(type, level, quality)

    ItemType itemType() const { return ItemType::From(type, level); }
    Rarity rarity() const { return itemType().rarity; }
    int qualityPoints() const { return int(std::floor(quality * 255)); }
    /// What is wrong with the choice, or nothing.
    std::string fault(PawnType class_, Category category) const;
};

}

template <> struct std::hash<tindlewick::items::ItemTypeIdentifier> {
    std::size_t operator()(const tindlewick::items::ItemTypeIdentifier& id) const noexcept {
        return std::size_t(id.type) * 31 + std::size_t(id.level);
    }
};
