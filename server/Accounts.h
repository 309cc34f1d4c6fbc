#pragma once

#include "engine/net/GameServerRecords.h"
#include "protocol/Armories.h"
#include "protocol/BattleTower.h"
#include "protocol/Notifications.h"
#include "protocol/Profile.h"
#include "protocol/Quests.h"
#include "server/Rivals.h"
#include "server/rooms/MatchRoom.h"

// What the server keeps of each player and each match. Fields may be added; a file of an older build is still read.
namespace tindlewick::server {

/// Something that fills up by itself.
struct EnergyState {
    float amount = 0;
    std::int64_t at = 0;    ///< when it was that much, in milliseconds since 1970
    FIELDS(amount, at)
};

/// Things that go together, with the gems in their sockets.
struct Goods {
    std::vector<wire::NakamaItem> items;
    wire::Sockets sockets;
    std::vector<wire::NakamaItem> gems;
    FIELDS(items, sockets, gems)
};

/// What is taken as a transaction begins. It comes back if that fails.
struct Payment {
    BigInteger zelt;
    Map<items::Rarity, std::int32_t> dust;
    std::vector<wire::SftBalance> chests, locked, claimable;    // locked tokens, and items that wait for a claim
    BigInteger owed;                                            ///< ZELT on its way to the player
    std::int64_t points = 0;
    FIELDS(zelt, dust, chests, locked, claimable, owed, points)
};

/// What a player can count; each change of it is booked, so that what is there always equals what came less what went.
ENUM(Currency, std::int32_t, ZELT = 0, PremiumCurrency, Runestones, Points, DustUncommon, DustRare, DustEpic, DustLegendary)
struct Turnover {
    BigInteger received, spent;
    FIELDS(received, spent)
};

/// What a transaction will do once it is through.
struct PendingEffect {
    std::string transactionId;
    std::int64_t due = 0;    ///< milliseconds since 1970
    wire::NotificationType notification{};
    std::string zelt = "0";    // this and the next are given
    std::vector<wire::NakamaItem> items;
    Map<items::Rarity, std::int32_t> dust;
    std::vector<wire::SftBalance> chests;
    std::vector<std::string> taken;    ///< things that go, and are held until then; gems in them come back
    wire::Sockets sockets;             ///< of those of them that stay: what is in them afterwards
    std::string wallet;                ///< that gets the ZELT, if it isn't the player's own
    BigInteger price;                  ///< for which the things that go are put up on the market
    std::int64_t offer = 0;            ///< that is bought, or taken back
    Payment paid;
    std::int32_t vipXp = 0;    ///< for what was bought
    FIELDS(transactionId, due, notification, zelt, items, dust, chests, taken, sockets, wallet, price, offer, paid,
           vipXp)
};

/// On its way, or done. Its price is what it was when it began.
struct Purchase {
    std::string id, secret;    ///< the second opens its page
    wire::ProviderType provider{};
    wire::PurchaseStatus status{};
    iap::ProductIdentifier product;
    std::int32_t amount = 0;
    std::string price;    ///< of all together, in the form of its provider
    bool staysClosed = false;
    std::int64_t created = 0;    ///< milliseconds since 1970
    FIELDS(id, secret, provider, status, product, amount, price, staysClosed, created)
};

struct Account {
    wire::GetProfileResponse profile;
    bool isRival = false;             ///< one of the world's own players
    std::int64_t sessionsFrom = 0;    ///< sessions begun before this second are over
    std::string pushToken, email;
    std::string successor;    ///< the account with which its player went on
    bool hasJoinedDiscord = false;

    Map<items::Rarity, std::int32_t> dust;
    std::vector<wire::SftBalance> chests;       ///< closed ones
    std::vector<wire::SftBalance> claimable;    ///< items that wait for a claim, by the chest from which they come
    Map<Currency, Turnover> turnover;
    Map<std::string, BigInteger> unclaimedZelt;    ///< by the match that brought it
    BigInteger owedZelt;                           ///< claimed, but its payout has failed
    BigInteger refPoints;                          ///< for those whom the player has brought
    Map<assets::EnergyType, EnergyState> energies;
    std::vector<wire::Consumable> consumables;
    std::vector<std::string> unlocked;    ///< functions beyond those of the VIP level
    std::int32_t extraSupport = 0, marketTickets = 0;
    std::vector<wire::Booster> boosters;
    std::vector<wire::NakamaTransaction> transactions;    // the latest last
    std::vector<PendingEffect> effects;
    std::vector<net::ServerNotification> notifications;
    std::vector<wire::PendingChest> pendingChests;
    std::vector<Purchase> purchases;          // the latest last
    Map<std::string, std::int32_t> bought;    ///< how often, by the variant's identifier

    std::vector<wire::NakamaQuest> quests;
    std::int64_t questDay = 0;
    std::int32_t seasonXp = 0, vipXp = 0;
    std::int64_t loginStart = 0;    ///< the day on which the login streak began, counted from 1970
    bool seasonPremium = false;
    Map<achievements::AchievementGroup, std::int32_t> counts;
    Map<std::string, std::int64_t> reached;            ///< achievements by id, with the time
    Map<std::string, std::int64_t> claimed;            ///< rewards by name, with the time of the claim
    Map<std::int32_t, wire::NakamaItem> trialItems;    ///< won in the beginners' trial, by its steps

    std::string runningMatch;
    std::int32_t challenge = 0;            ///< by which his rivals are chosen, see Challenge
    std::string victor;                    ///< the rival who has beaten him and wasn't beaten since
    bool isRevengeFree = false;            ///< the next match with that one costs nothing, and comes at once
    Map<std::string, Meeting> meetings;    ///< by the rival's user id
    std::string lastBoard;
    wire::GetBattleTowerProfileResponse tower;
    std::int32_t towerWins = 0, towerDefends = 0;
    std::vector<std::string> challengers;    ///< whom the player can attack
    std::vector<wire::BattleTowerHistoryEntry> towerHistory;
    FIELDS(profile, isRival, sessionsFrom, pushToken, email, successor, dust, chests, claimable, turnover,
           unclaimedZelt, owedZelt, refPoints, energies, consumables, unlocked, extraSupport, marketTickets, boosters,
           transactions, effects, notifications, pendingChests, purchases, bought, quests, questDay, seasonXp, vipXp,
           loginStart, seasonPremium, counts, reached, claimed, trialItems, runningMatch, challenge, victor,
           isRevengeFree, meetings, lastBoard, hasJoinedDiscord, tower, towerWins, towerDefends, challengers,
           towerHistory)
};

/// What an account owns and leads; apart, since it is long and rarely changes.
struct Belongings {
    std::vector<wire::NakamaItem> items, gems;    ///< gems in sockets; loose ones are items
    wire::Sockets sockets;
    std::vector<heroes::Hero> heroes;
    Map<wire::ArmoryType, std::vector<wire::ArmoryPawn>> armories;
    FIELDS(items, gems, sockets, heroes, armories)
};

/// One way to sign in. Its key is a hash: the file names no device and no address.
struct Identity {
    std::string userId, password;
    wire::AccountType type{};
    FIELDS(userId, password, type)
};

struct MatchRecord {
    MatchSetup setup;
    std::string state;     ///< of the room, while the match runs
    std::string result;    ///< JSON of the protocol's MatchResultResponse, once it is booked
    std::int64_t ended = 0;
    FIELDS(setup, state, result, ended)
};

struct MarketOffer {
    wire::Offer offer;
    std::string sellerId;
    std::string heldBy;    ///< the transaction that buys it, or takes it back
    Goods goods;
    std::vector<wire::SftBalance> chests;
    std::int64_t until = 0;    ///< seconds since 1970; only the world's own players give up waiting
    FIELDS(offer, sellerId, heldBy, goods, chests, until)
};

struct ServerSettings {
    std::string tokenSecret;
    std::int64_t itemCount = 0;    ///< ever made: each has a number of its own
    std::int64_t offerCount = 0;
    std::int64_t day = -1, season = -1;    ///< the latest that has begun for all
    std::int64_t marketTime = 0;           ///< until when the world's own players have traded, in seconds
    std::int32_t version = 0;              ///< of what the records mean; older ones are carried over at the start
    FIELDS(tokenSecret, itemCount, offerCount, day, season, marketTime, version)
};

}
