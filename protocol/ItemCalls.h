/*
 * Defines the bodies of the calls about items, chests, offers and gems, mostly as plain requests
 * and answers without logic. Calls that start a transaction answer with its id, which the
 * transaction requests then take to ask for its state. Item and offer lists come in parts that
 * belong together: the records, a map from item to gem ids, and the records of those gems. Amounts
 * and socket numbers start at 0 and ids start empty, so a request has to be filled before it is
 * sent.
 */
#pragma once

#include "engine/base/Decimal.h"
#include "protocol/Rewards.h"

// What travels when items, chests, offers and gems are read, bought, merged and claimed.
namespace tindlewick::wire {

using Sockets = Map<std::string, std::vector<std::string>>;    ///< of an item: the gems in it

// ---- pages and transactions --------------------------------------------------------------------------------------
struct ReadAllRequest {
    std::int32_t amount = 0;
    // Empty in a fresh request, so no page is named; to go on, pass the cursor that the previous
    // answer gave.
    std::optional<std::string> cursor;    ///< where the page starts
    FIELDS(amount, cursor)
};
// Pages by limit and offset instead of a cursor, and ReadAllItemResponse accordingly has no cursor
// to pass on.
struct ReadAllItemRequest {
    std::optional<std::string> userId;
    std::int32_t limit = 0, offset = 0;
    FIELDS(userId, limit, offset)
};
struct PendingTransactionResponse {
    std::string transactionId;
    FIELDS(transactionId)
};
// For calls that start several transactions at once; the list fits TransactionListRequest as it
// is.
struct PendingTransactionsResponse {
    std::vector<std::string> transactionIds;
    FIELDS(transactionIds)
};
struct TransactionRequest {
    std::string transactionId;
    FIELDS(transactionId)
};
struct TransactionListRequest {
    std::vector<std::string> transactionIds;
    FIELDS(transactionIds)
};
struct TransactionListResponse {
    std::vector<NakamaTransaction> transactions;
    FIELDS(transactions)
};

// ---- items -------------------------------------------------------------------------------------------------------
struct ReadAllItemResponse {
    std::vector<NakamaItem> items;
    // Holds ids only. To show an item's gems, look up the item here, then find each id among the
    // nft members of socketedGems.
    Sockets sockets;
    std::vector<NakamaItem> socketedGems;
    std::string userId;
    FIELDS(items, sockets, socketedGems, userId)
};
struct IdRequest {    ///< of an item or an offer
    std::string id;
    FIELDS(id)
};
struct ReadItemResponse {
    NakamaItem item;
    // A plain list, not the map of ReadAllItemResponse, because there is only one item that the
    // gems can belong to.
    std::vector<std::string> sockets;
    std::vector<NakamaItem> socketedGems;
    FIELDS(item, sockets, socketedGems)
};
struct ReadAllItemTypeResponse {
    std::vector<NakamaItemType> itemTypes;
    std::optional<std::string> cursor;
    FIELDS(itemTypes, cursor)
};
struct BuyNftRequest {
    items::NftType type{};
    FIELDS(type)
};

// ---- chests ------------------------------------------------------------------------------------------------------
struct BuyChestRequest {
    items::NftType chest{};
    // The nonce is text here, but a number in Transfer, which BuyChestLockedRequest adds to the
    // same message.
    std::string collection, nonce;
    std::int32_t amount = 0;
    FIELDS(chest, collection, nonce, amount)
};
struct Transfer {
    std::string tokenIdentifier;
    std::int64_t nonce = 0;
    BigInteger balance;
    FIELDS(tokenIdentifier, nonce, balance)
};
struct BuyChestLockedRequest : BuyChestRequest {
    // Comes on top of the fields of BuyChestRequest, which travel unchanged beside it. Passing
    // this struct by value as its base would drop the transfers.
    std::vector<Transfer> transfers;    ///< locked tokens that pay part of it
    FIELDS_OF(BuyChestRequest, transfers)
};
struct OpenChestRequest {
    std::string collection, nonce;
    std::int32_t amount = 0;
    FIELDS(collection, nonce, amount)
};
struct OpenChestResponse {    ///< the result of its transaction
    std::vector<NakamaItem> items;
    FIELDS(items)
};
struct GetChestsResponse {
    std::vector<SftBalance> chests;
    FIELDS(chests)
};
struct GetPendingChestsResponse {
    std::vector<PendingChest> pendingChests;
    std::optional<std::string> cursor;
    FIELDS(pendingChests, cursor)
};
struct UpdatePendingChestRequest {
    PendingChest chest;
    FIELDS(chest)
};

// ---- merging, dust, claims ---------------------------------------------------------------------------------------
struct MergeRequest {
    // Takes exactly three items in named fields; NftsRequest carries a list of any length instead.
    std::string nft1, nft2, nft3;
    FIELDS(nft1, nft2, nft3)
};
struct NftsRequest {    ///< for merges, dust and the forge
    std::vector<std::string> nfts;
    FIELDS(nfts)
};
struct DustSystem {
    // Four separate tallies, each by rarity. A rarity can be missing from one and present in
    // another, so look each up on its own.
    Map<items::Rarity, BigInteger> used, extra, blockchain, available;
    FIELDS(used, extra, blockchain, available)
};
struct GetDustResponse {
    DustSystem dust;
    FIELDS(dust)
};
struct ClaimResponse {
    BigInteger tokens;
    std::string transactionId;
    FIELDS(tokens, transactionId)
};
// Gathers rewards of different kinds in one answer. Any of the lists can be empty, and more than
// one transaction can belong to a single claim.
struct ClaimRewardsResponse {
    std::vector<PendingChest> pendingChests;
    std::vector<NakamaItem> nonNfts;
    std::vector<std::string> transactionIds;
    // Counts in 32 bits, whereas DustSystem uses BigInteger, so adding the two needs a conversion.
    Map<items::Rarity, std::int32_t> dust;
    std::vector<BoosterReward> boosters;
    std::int32_t seasonPassXP = 0;
    // The name in the data differs from the member in its capitals, so it is spelled out here.
    FIELDS(pendingChests, nonNfts, transactionIds, dust, boosters, (seasonPassXP, as("seasonpassXp")))
};
struct GetClaimableItemsRequest {
    std::optional<std::string> userId;
    FIELDS(userId)
};
struct GetClaimableItemsResponse {    ///< the server configuration's ChestVersion says which of the two counts
    // A bare count, while sft lists a balance for each kind of chest. The two shouldn't be added
    // up.
    std::int32_t nft = 0;
    std::vector<SftBalance> sft;
    FIELDS(nft, sft)
};
struct ClaimItemsRequest {
    std::string collection, nonce;
    FIELDS(collection, nonce)
};

// ---- the marketplace ---------------------------------------------------------------------------------------------
struct ReadAllOfferResponse {
    std::vector<Offer> offers;
    // Covers the items of all offers on the page; Offer::nftId() builds an id from an offer's own
    // fields.
    Sockets sockets;
    std::vector<NakamaItem> socketedGems;
    std::optional<std::string> cursor;
    FIELDS(offers, sockets, socketedGems, cursor)
};
struct ReadOfferResponse {
    Offer offer;
    std::vector<std::string> sockets;
    std::vector<NakamaItem> socketedGems;
    FIELDS(offer, sockets, socketedGems)
};
struct CreateOfferUserRequest {
    // All three are text, the price included, as it also is in Offer; a number has to be formatted
    // first.
    std::string collection, nonce, price;
    FIELDS(collection, nonce, price)
};
// The values follow from the order, Cancel 0 and Buy 1, so a new action belongs at the end.
ENUM(UpdateOfferUserAction, std::int32_t, Cancel = 0, Buy)
struct UpdateOfferUserRequest {
    std::string id;
    UpdateOfferUserAction action{};
    // Optional, unlike the price in CreateOfferUserRequest, so a request can be made without one.
    std::optional<std::string> price;
    FIELDS(id, action, price)
};

// ---- the forge and gems ------------------------------------------------------------------------------------------
struct OutcomeItem {
    items::NftType nftType{};
    float chance = 0;
    items::Level level{};
    // Only nftType is renamed: it travels as type, the name that NakamaItem uses for its own
    // member.
    FIELDS((nftType, as("type")), chance, level)
};
struct GetOutcomeItemsResponse {
    // One quality range for the whole answer; the chance and the level are given per item.
    std::int32_t minQuality = 0, maxQuality = 0;
    std::vector<OutcomeItem> items;
    // The list travels as outputItems, so the shorter member name has no bearing on the format.
    FIELDS(minQuality, maxQuality, (items, as("outputItems")))
};
struct ExecuteTradeUpResponse {
    std::string transactionId;
    MintableItem item;
    FIELDS(transactionId, item)
};
struct GemConversionRateResponse {
    BigInteger totalTokens, totalPoints, tokens;
    // Kept as text, so that no digits are lost by rounding to a float; parse them as decimals
    // before calculating.
    std::string exchangeRate, exchangeRateRaw;    ///< decimal numbers with a point
    FIELDS(totalTokens, totalPoints, tokens, exchangeRate, exchangeRateRaw)
};
struct ClaimGemsRequest {
    std::string wallet;
    FIELDS(wallet)
};
using ClaimGemsResponse = ClaimResponse;
struct MintGemRequest {
    // A gem to mint is described by attribute and rarity, not by an id, since it doesn't exist
    // yet.
    items::GemAttribute attribute{};
    items::Rarity rarity{};
    std::int32_t amount = 0;
    FIELDS(attribute, rarity, amount)
};
struct SocketGemRequest {
    std::string nft, gem;
    // The default of 0 names no socket, so it has to be set before sending.
    std::int32_t socket = 0;    ///< from 1
    FIELDS(nft, gem, socket)
};
struct SocketAllRequest {
    // Names two gems and no socket numbers, in contrast to SocketGemRequest, which places one gem
    // in one chosen socket.
    std::string nft, gem1, gem2;
    FIELDS(nft, gem1, gem2)
};
struct UnsocketGemRequest {
    std::string nft;
    // The socket is named by number, not by the gem in it.
    std::int32_t socket = 0;
    FIELDS(nft, socket)
};
struct CreateSocketRequest {
    std::string nft;
    FIELDS(nft)
};
struct BuyChestResponse {
    NakamaItem item;
    FIELDS(item)
};
struct ReadItemTypeResponse {
    NakamaItemType itemType;
    FIELDS(itemType)
};

}
