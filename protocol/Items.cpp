/*
 * Turns wire records into the client's items and back, and answers questions about kinds: their
 * level in a match, the quality of a merge, the faults of a designer's choice. Most of it rests on
 * ItemType::From, which derives rarity, category and class from the NftType code.
 */
#include "protocol/Items.h"

#include <charconv>
#include <stdexcept>

namespace tindlewick::items {
namespace {

std::int64_t wholeNumber(const std::string& text) {
    std::int64_t value = 0;
    auto* end = text.data() + text.size();
    // The whole text must be consumed, so an empty text, "12a", a leading space or a number beyond
    // 64 bits throws.
    if (auto [at, error] = std::from_chars(text.data(), end, value); error != std::errc{} || at != end)
        throw std::invalid_argument(fmt::format("expected a whole number, found \"{}\"", text));
    return value;
}

}

ItemType ItemType::From(NftType type, Level level) {
    auto rarity = GetRarity(type);
    return {{type, rarity == Rarity::Common ? Level::None : level}, rarity, GetCategory(type), GetPawnType(type)};
}

ItemType ItemType::From(const wire::NakamaItemType& type) {
    return {ItemTypeIdentifier::From(type), type.rarity, type.category, type.pawnType};
}

ItemType GetItemType(PawnType pawnType, Category category, Rarity rarity) {
    for (auto& one : enumeratorsOf<NftType>().declared) {    // in the order of the codes
        auto type = ItemType::From(NftType(one.value), Level::One);
        // The code 0 is passed over. A common match comes back with Level::None, though One was
        // asked for.
        if (one.value && type.pawnType == pawnType && type.category == category && type.rarity == rarity) return type;
    }
    throw std::invalid_argument("no item has this class, category and rarity");
}

Level EffectiveLevel(Level level, wire::Rank rank) {
    // Level 4 at main rank 2 counts as 2; a rank of 0 still gives 1.
    return Level(std::clamp(std::min(int(level), int(wire::GetMainRank(rank))), 1, 5));
}
Level EffectiveLevel(ItemTypeIdentifier item, wire::Rank rank) {
    return GetRarity(item.type) == Rarity::Common ? item.level : EffectiveLevel(item.level, rank);
}

NFTItem NFTItem::From(const wire::NakamaItem& item) {
    return {item.nft,     item.collection, std::to_string(item.nonce), 1, ItemTypeIdentifier::From(item),
            item.quality, item.nonNft};
}

NFTItem NFTItem::From(const wire::SftBalance& balance, NftType type) {
    return {balance.token, balance.collection, balance.nonce, balance.balance.clamped(), {type, Level::None}, -1,
            false};
}

wire::NakamaItem NFTItem::ToNakamaItem() const {
    // The amount isn't carried over, so an item read back from this record has an amount of 1.
    return {id, collection, wholeNumber(nonce), "", identifier.type, identifier.level, quality, nonNft};
}

int MergedQuality(int first, int second, int third) {
    // Multiplies before dividing to lose no fraction early: 60, 90 and 120 give 99, while three of
    // 100 give 110, cut to 100. At least one quality must be 0 or more, or the bounds of clamp
    // would cross.
    return std::clamp((first + second + third) * 110 / 300, 0, std::max({first, second, third}));
}

Offer Offer::From(const wire::Offer& offer, std::vector<std::string> sockets, std::vector<NFTItem> socketedGems) {
    Offer result{offer.id, offer.seller, {}, {}, std::move(sockets), std::move(socketedGems)};
    result.nftItem.id = offer.nftId();
    result.nftItem.identifier = {offer.type, offer.level};
    result.nftItem.quality = offer.quality;
    BigInteger::parse(offer.price, result.price);    // a price that is none costs nothing, and the list still shows
    return result;
}

std::string ItemDefinition::fault(PawnType class_, Category category) const {
    // The level is irrelevant here, since class, category and rarity come from the code alone.
    auto chosen = ItemType::From(type, Level::One);
    if (chosen.pawnType != class_) return "Selected NFT type does not correspond to the pawn type of the field";
    if (chosen.category != category) return "Selected NFT type does not correspond to the expected category";
    if (level == Level::None && chosen.rarity != Rarity::Common)
        return "Selected item is not broken please change the level to at least 'One'";
    return "";
}

}
