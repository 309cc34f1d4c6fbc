/*
 * Defines the records that the item and marketplace messages are made of. A NakamaItem is one
 * owned piece, while a NakamaItemType describes its kind; type and level occur in both and connect
 * them. Offers repeat the item's main traits, and transactions carry their steps with a status for
 * each.
 */
#pragma once

#include "engine/base/BigInteger.h"
#include "protocol/Attributes.h"

// Items, token balances, offers and transactions as the server tells them.
namespace tindlewick::wire {

struct NakamaItem {
    std::string nft, collection;
    std::int64_t nonce = 0;
    std::string owner;
    items::NftType type{};
    items::Level level{};
    // The type holds far more than this range, and nothing here clamps it.
    std::int32_t quality = 0;    ///< 0 to 255
    bool nonNft = false;         ///< exists on the server only
    // The collection travels as token; SftBalance has separate members of both names, so don't mix
    // them up.
    FIELDS(nft, (collection, as("token")), nonce, owner, type, level, quality, nonNft)
};

struct EquipmentData {
    std::int32_t ancientPower = 0, initiative = 0, attack = 0, defense = 0, hitpoints = 0, selfHeal = 0;
    float lifeSteal = 0;
    std::int32_t doubleStrike = 0;
    float evasion = 0, accuracy = 0, critical = 0;
    std::vector<std::string> sockets;
    FIELDS(ancientPower, initiative, attack, defense, hitpoints, selfHeal, lifeSteal, doubleStrike, evasion, accuracy,
           critical, sockets)
};
struct ChestData {
    std::optional<std::string> collection, nonce;
    std::int32_t itemAmount = 0;
    std::string price;
    // An entry is told only by its position, so the order of these lists must be kept.
    std::vector<float> rarities, slots, classes;    ///< the chances
    FIELDS(collection, nonce, itemAmount, price, rarities, slots, classes)
};
// Has no fields: that petData is present at all is the whole information.
struct PetData {
    FIELDS()
};
struct GemData {
    items::GemAttribute attribute{};
    float boost = 0;
    // The attribute travels by name, unlike the one in MintGemRequest, which is listed plainly.
    FIELDS((attribute, as("Attribute", byName)), (boost, as("Boost")))
};

/// One entry of the catalogue.
struct NakamaItemType {
    items::NftType nftType{};
    items::Level level{};
    items::Category category{};
    PawnType pawnType{};
    items::Rarity rarity{};
    // Check the optional before use. Nothing in this record ties the four to the category or makes
    // them exclude each other.
    std::optional<EquipmentData> equipmentData;
    std::optional<ChestData> chestData;
    std::optional<PetData> petData;
    std::optional<GemData> gemData;
    FIELDS(nftType, level, (category, byName), (pawnType, byName), rarity, equipmentData, chestData, petData, gemData)
};

struct SftBalance {
    std::string collection, nonce, token;
    // A BigInteger, so compare or convert it as one instead of narrowing it to an int first.
    BigInteger balance;
    FIELDS(collection, nonce, token, balance)
};

ENUM(OfferStatus, std::int32_t, Open = 0, Finished, Cancel)

struct Offer {
    std::int64_t id = 0;
    // nftId() joins this and the nonce with a dash, in decimal: ABC-12 and 7 give ABC-12-7.
    std::string nftIdentifier;
    std::int64_t nonce = 0;
    items::NftType type{};
    items::Level level{};
    std::string payIdentifier, price, seller;
    std::optional<std::string> buyer;
    OfferStatus status{};
    std::int32_t quality = 0;
    FIELDS(id, nftIdentifier, nonce, type, level, payIdentifier, price, seller, buyer, status, quality)

    std::string nftId() const { return nftIdentifier + "-" + std::to_string(nonce); }
};

// Only the first value is written out and the rest count up from it, so Mint is 1 and BuyChest is
// 2. Inserting one in the middle would renumber all that follow.
ENUM(NakamaTransactionType, std::int32_t,
     ClaimUser = 0, Mint, BuyChest, BuyAndOpenChest, OpenChest, ClaimItems, Merge, MultiMerge, CreateOffer, CancelOffer,
     BuyOffer, ClaimGems, ClaimItemRewards, ClaimChestRewards, ConvertChest, BuyAndOpenChestLocked, BuyChestLocked,
     ClaimOneTimeZeltRewards, BuyNft, DustItems, CreateSocket, SocketGem, UnsocketGem, MergeGems, SocketAll, CreateGem,
     BurnZELT, TradeupExecute)

struct NakamaTransactionStep {
    std::string hash;
    // A plain number, not a NakamaTransactionType, so don't compare it with the type of the
    // transaction.
    std::int32_t type = 0;
    std::string outputState;
    TransactionStatus status{};
    std::int64_t creationDate = 0;
    FIELDS(hash, type, outputState, status, creationDate)
};
struct NakamaTransaction {
    std::string transactionId;
    NakamaTransactionType type{};
    std::string inputState;
    std::int64_t creationDate = 0;
    // The status of the whole; each step has its own, which can differ from it.
    TransactionStatus status{};
    std::vector<NakamaTransactionStep> steps;
    // Text as received; it has to be parsed according to the type of the transaction.
    std::string result;
    FIELDS(transactionId, type, inputState, creationDate, status, steps, result)
};

}
