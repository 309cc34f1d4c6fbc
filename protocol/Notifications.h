/*
 * Describes the messages that the server pushes, and the codes that tell them apart. A receiver
 * looks at the NotificationCode or StreamDataCode first and then reads the content into the struct
 * that belongs to it. The structs hold data only; FIELDS names the members that travel, under
 * another name where as() gives one. Codes that are left out of a message stay at 0 through their
 * initialisers.
 */
#pragma once

#include "engine/base/Clock.h"
#include "protocol/Achievements.h"
#include "protocol/ItemCalls.h"
#include "protocol/Purchases.h"

// What the server tells by itself, as the content of a notification or of the data stream.
namespace tindlewick::wire {

// Counts on from -7, so UserChatRequest is -1, None is 0 and Message is 1. New codes belong at the
// end, since an insertion shifts the numbers behind it.
ENUM(NotificationCode, std::int32_t,
     MultiDeviceLogout = -7, ContactJoinedGame, GroupJoinRequest, GroupJoinAccept, UserFriendRequestAccepted,
     UserFriendRequest, UserChatRequest, None, Message, SentMessage, ItemReceived, ItemLost, TransactionUpdate,
     Notification, Maintenance, ItemUpdates, DiscordLinked, BalanceUpdate, PurchaseUpdate, DustUpdate,
     AccountLinkReward, RewardReceived, VipXpReceived, AchievementProgress)
ENUM(StreamDataCode, std::int32_t,
     None = 0, OfferCreated, OfferUpdated, Maintenance, DayChange, SeasonChange, BattleTowerPositionUpdate)
ENUM(StreamMode, std::int32_t,
     Notifications = 0, Status, ChatChannel, GroupChat, DirectMessage, RelayedMatch, AuthoritativeMatch, Data = 101)
ENUM(UpdateType, std::int32_t, Received = 0, Lost)
ENUM(NotificationType, std::int32_t,
     None = 0, ClaimUser, RefRewards, BuyChest, BuyAndOpenChest, OpenChest, Merge, CreateOffer, CancelOffer, BuyOffer,
     ItemSold, ClaimItems, MultiMerge, ClaimItemRewards, ClaimChestsRewards, ConvertChest, ClaimGems,
     ClaimOneTimeZeltRewards, BuyNft, Mint, DustItems, CreateSocket, SocketGem, UnsocketGem, MergeGems, SocketAll,
     CreateGem, SeasonRewardMint, SeasonPassClaimMint, PurchaseMint, VipSystemMint, BurnZELT, TradeupExecute)
ENUM(RewardSourceType, std::int32_t,
     None = 0, Seasonpass, DailyLogin, Purchase, BeginnersTrial, VipSystem, Quests, BattleTower, HeroReset, PromoCode,
     Achievements, Consumable, EnergyClaim, EnergyBuy, WatchedAd, WatchedAdLootdrop, TutorialCompletion, Lootdrop)

struct StreamData {
    StreamDataCode code{};
    // The content is text inside the message, so it needs a second decoding once the code tells
    // which type to expect.
    std::string payload;    ///< JSON text
    FIELDS(code, payload)
};
struct MessageNotification {
    std::string message;
    FIELDS(message)
};
struct ItemNotification {
    NakamaItem item;
    std::vector<std::string> sockets;
    std::vector<NakamaItem> socketedGems;
    FIELDS(item, sockets, socketedGems)
};
struct ItemUpdate {
    // Starts as Received, the zero value, so a loss has to be stated explicitly.
    UpdateType type{};
    NakamaItem item;
    FIELDS(type, item)
};
struct ItemsNotification {
    // Gains and losses share this one list; each entry's own type tells which it is.
    std::vector<ItemUpdate> items;
    Sockets sockets;
    std::vector<NakamaItem> socketedGems;
    FIELDS(items, sockets, socketedGems)
};
struct TransactionUpdate {
    NakamaTransaction transaction;
    FIELDS(transaction)
};
struct Notification {
    NotificationType type{};
    std::string transactionId, payload;
    DateTime creationDate;         // this and the next are the envelope's
    std::string notificationId;    ///< by which it is deleted
    // The envelope's two members are left out here, so decoding the content does not fill them.
    // Whoever unpacks the envelope has to set them, or the notification cannot be deleted by its
    // id later.
    FIELDS(type, transactionId, payload)
};
struct MaintenanceNotification {
    bool maintenance = false;
    std::int64_t start = 0;    ///< milliseconds since 1970; 0: none is planned
    FIELDS(maintenance, start)
};
struct DiscordNotification {
    bool isLinked = false, isVerified = false;
    std::string claimTransactionId;
    std::vector<std::string> itemsTransactionIds;
    FIELDS(isLinked, isVerified, claimTransactionId, itemsTransactionIds)
};
struct BalanceUpdateNotification {
    std::string balance;
    FIELDS(balance)
};
struct DustUpdateNotification {
    Map<items::Rarity, BigInteger> dust;
    FIELDS(dust)
};
struct AccountLinkRewardNotification {
    NotificationCode code{};
    NakamaItem item;
    FIELDS(code, item)
};
struct RewardReceivedNotification {
    RewardSourceType sourceType{};
    std::string sourceId;
    ReceivedReward rewards;
    // The member is called sourceType in the code but travels as "source"; renaming the text would
    // break the exchange with the server.
    FIELDS((sourceType, as("source")), sourceId, rewards)
};
struct VipXpReceivedNotification {
    RewardSourceType sourceType{};
    std::string sourceId;
    std::int32_t xp = 0;
    FIELDS((sourceType, as("source")), sourceId, xp)
};
struct AchievementProgressNotification {
    achievements::AchievementGroup type{};
    std::string id;
    // Both scores are sent, so the gain is their difference: from 3 to 5 is a step of 2.
    std::int32_t oldScore = 0, score = 0;
    bool unlocked = false;
    FIELDS(type, id, oldScore, score, unlocked)
};
struct BattleTowerPositionUpdateEntry {
    std::string userId;
    std::int32_t position = 0;
    FIELDS(userId, position)
};
struct BattleTowerPositionUpdateNotification {
    // One message can move several players, each entry naming its own user.
    std::vector<BattleTowerPositionUpdateEntry> entries;
    FIELDS(entries)
};

}
