/*
 * Builds JSON payloads for server functions out of what earlier reads returned, so that random
 * calls speak mostly of things the player has. The constructor parses the reads into lists; make
 * draws one entry from each, fills one broad set of fields, and then replaces those whose meaning
 * depends on the function. Later settings win over earlier ones, so the order of the blocks in
 * make matters. The lists are a snapshot: once calls have changed the player's belongings, new
 * reads and a new Requests are needed to follow them.
 */
#pragma once

#include "engine/base/Guid.h"
#include "engine/base/Json.h"
#include "engine/base/Random.h"
#include "protocol/Armories.h"
#include "protocol/HeroCalls.h"
#include "protocol/ItemCalls.h"
#include "protocol/Profile.h"
#include "protocol/Purchases.h"
#include "protocol/Quests.h"

#include <algorithm>

// Seeded calls of server functions as a player might make them, about what somebody has.
namespace tindlewick::server {

/// The reads that show all a player has.
inline constexpr const char* everyRead[] = {
    "GetProfile",     "ReadAllItem",          "GetDust",       "GetChests",        "GetPendingChests",
    "ReadMercenarys", "ReadAllPawns",         "ReadAllQuests", "GetSeasonPass",    "GetDailyLoginRewards",
    "GetVipSystem",   "GetBoosters",          "AssetsReadAll", "ReadAchievements", "GetBeginnersTrialRewards",
    "AdGetRewards",   "GetBattleTowerProfile"};
inline constexpr const char* whole = R"({"amount":1000,"limit":1000,"offset":0,"armoryType":"Ranked"})";
using Reads = Map<std::string, std::string>;

/// Requests about what the reads told. A record takes the fields that it knows, so that one serves any function.
class Requests {
public:
    // Each read named in the initialisers must be in the map, since its entry is used without a
    // check. Only ReadAllOffer may be absent, and the list of offers then stays empty.
    explicit Requests(const Reads& reads)
        : _items(read<wire::ReadAllItemResponse>(reads, "ReadAllItem").items),
          _sockets(read<wire::ReadAllItemResponse>(reads, "ReadAllItem").sockets),
          _heroes(read<wire::ReadAllHeroResponse>(reads, "ReadMercenarys").heroes),
          _army(read<wire::ReadAllPawnsResponse>(reads, "ReadAllPawns").pawns),
          _quests(read<wire::ReadAllQuestsResponse>(reads, "ReadAllQuests").quests),
          _achievements(read<wire::ReadAchievementsResponse>(reads, "ReadAchievements").achievements),
          _pending(read<wire::GetPendingChestsResponse>(reads, "GetPendingChests").pendingChests),
          _chests(read<wire::GetChestsResponse>(reads, "GetChests").chests) {
        if (reads.contains("ReadAllOffer")) _offers = read<wire::ReadAllOfferResponse>(reads, "ReadAllOffer").offers;
    }

    // Takes the generator by value: the same state, function, lists and purchaseId give the same
    // text, and the caller's own generator doesn't advance. An added or moved draw changes what
    // later draws give for a known seed.
    std::string make(const std::string& function, Random random) const {
        // An empty list gives a blank T and draws nothing. The upper end of range is excluded,
        // which keeps the index inside the list.
        auto one = [&]<class T>(const std::vector<T>& list) {
            return list.empty() ? T{} : list[std::size_t(random.range(0, int(list.size())))];
        };
        auto item = one(_items);
        auto hero = one(_heroes);
        auto pawn = one(_army);
        auto quest = one(_quests);
        auto achievement = one(_achievements);
        auto pending = one(_pending);
        auto chest = one(_chests);
        // In about half the cases the pawn's first piece of equipment becomes a random item,
        // whether it fits there or not.
        if (!pawn.equipment.empty() && random.range(0, 2)) pawn.equipment.begin()->second = item.nft;
        pending.itemsRead += random.range(0, 6);
        // The amount runs from -1 to 2, so negative and zero amounts are sent as well; number runs
        // from 0 to 11.
        int amount = random.range(-1, 3), number = random.range(0, 12);
        bool is = random.range(0, 2);

        // The values are finished JSON, which is why strings carry their own quotes here. The set
        // below converts plain values, and fields.set takes the text as it is.
        Map<std::string, std::string> fields{
            {"armoryType", R"("Ranked")"},        {"fromType", R"("Ranked")"},
            {"toType", R"("BattleTowerAttack")"}, {"identifier", is ? R"("DailyBooster")" : R"("ShopSoulbound")"},
            {"userName", R"("Aldric")"},          {"code", is ? R"("TALLOW")" : R"("GOLDENWICK")"}};
        auto set = [&](const char* name, const auto& value) { fields.set(name, toJson(value)); };
        set("amount", amount);
        set("limit", 20);
        set("price", 20 * amount);
        set("heroId", hero.id);
        set("heroType", random.range(1, 5));
        set("newName", fmt::format("Aldo {}", number));
        set("username", fmt::format("Wick{}", number));
        set("pawn", pawn);
        if (function == "SavePawns") set("pawns", _army);
        set("collection", chest.collection);
        set("nonce", chest.nonce);
        set("chest", pending);
        // Must come before alike, which looks for items of the same type and level as this one:
        // merging needs gems, and the item drawn above may be something else.
        if (function == "MergeGems")
            if (auto gem = std::ranges::find(_items, gemFor("", random), &wire::NakamaItem::nft); gem != _items.end())
                item = *gem;
        // The item itself is among the results, as it matches its own type and level.
        auto like = alike(item, function == "TradeUpExecute" ? 12 : 3, function.starts_with("Trade"));
        // From the third on, each one overwrites nft3, so of twelve the last remains there. With
        // fewer than three the missing names are left out.
        for (std::size_t i = 0; i < like.size(); ++i) set(i == 0 ? "nft1" : i == 1 ? "nft2" : "nft3", like[i]);
        set("nfts", function == "DustItems" && is ? std::vector{item.nft} : like);
        // Chosen before the gems, because gemFor picks those that go with this host. If no item
        // has the sockets needed, the random one is sent.
        auto host = hostFor(function, random).value_or(item.nft);
        set("nft", host);
        for (auto* name : {"gem", "gem1", "gem2"}) set(name, gemFor(host, random));
        set("socket", random.range(0, 3));
        set("attribute", random.range(0, 8));
        set("rarity", random.range(0, 5));
        set("wallet", "erd1" + std::string(58, 'q'));
        if (function.starts_with("Buy")) {
            set("chest", std::uint32_t(items::NftType::MiscChestSftBasic));
            // One whole ZELT in its smallest units. The price is split over two transfers: for an
            // amount of 2, 79 ZELT and 1 LOCKED make the 80 for two chests; for 0 or -1 it is 39
            // and 1, the price of one.
            BigInteger zelt(1'000'000'000'000'000'000);    // a chest costs 40
            set("transfers", std::vector<wire::Transfer>{{"LOCKED", 1, zelt},
                                                         {"ZELT", 0, BigInteger(40 * std::max(amount, 1) - 1) * zelt}});
        }
        if (function == "ClaimItems") fields.set("collection", R"("chest-basic")"), fields.set("nonce", R"("1")");
        set("level", number);
        set("rewardIndex", number);
        set("premium", is);
        set("claimWithPremium", is);
        set("didWin", is);
        set("ints", Map<std::string, std::int32_t>{{"n", number}});
        set("interval", int(quest.interval));
        set("group", int(quest.group));
        set("token", fmt::format("push-{}", number));
        set("purchaseId", purchaseId);
        set("runestones", 10 * number);

        // What one name means here and another there.
        set("id", quest.id);
        if (function == "CreateOfferUser") {
            // Otherwise the collection and nonce of the chest set above remain, so chests are
            // offered as well as items. The nonce goes as text here.
            if (is) set("collection", item.collection), set("nonce", std::to_string(item.nonce));
            set("price", std::string("2000000000000000000"));
        } else if (function == "UpdateOfferUser" || function == "ReadOffer") {
            auto offer = one(_offers);
            set("id", std::to_string(offer.id));
            set("price", offer.price);
            set("action", int(is));
        }
        set("type", random.range(0, 5));
        // Here type is the group's name as text, in place of the number set just above.
        if (function == "ClaimAchievementReward") {
            set("id", achievement.id);
            set("type", std::string(enumeratorsOf<achievements::AchievementGroup>().name(int(achievement.type))));
        } else if (function == "CreatePurchase") {
            // One flag picks the provider, the product type and the goods together, so they always
            // match: a booster for crystals, or crystals through Stripe.
            fields.set("type", is ? R"("PremiumCurrency")" : R"("Stripe")");
            set("productType", int(is ? iap::ProductType::Booster : iap::ProductType::PremiumCurrency));
            fields.set("goodsId", is ? R"("xp_booster_day")" : R"("premium_small")");
        } else if (function == "AssetsUseConsumable") {
            set("amount", std::to_string(amount));
        } else if (function.starts_with("Assets")) {
            // AssetsUseConsumable has to be asked for earlier, since its name starts with Assets
            // too. An odd number gives Stamina, an even one CashGames.
            fields.set("id", is ? R"("free")" : R"("ad")");
            fields.set("type", number % 2 ? R"("Stamina")" : R"("CashGames")");
        } else if (function == "DeletePawn") set("id", pawn.id);

        std::string text = "{";
        // The text has length 1 only before the first field, so just that one gets no comma.
        for (auto& [name, value] : fields) text += fmt::format("{}\"{}\":{}", text.size() > 1 ? "," : "", name, value);
        return text + "}";
    }

    // Set from outside, as make is const and never learns what a call answered.
    std::string purchaseId;    ///< the latest

private:
    // Of the same kind and level, or for a trade only of the same level.
    std::vector<std::string> alike(const wire::NakamaItem& item, std::size_t wanted, bool levelOnly) const {
        // Takes matches in the order of the list and stops at the wanted count, so the result may
        // be shorter.
        std::vector<std::string> found;
        for (auto& other : _items)
            if (found.size() < wanted && other.level == item.level && (levelOnly || other.type == item.type))
                found.push_back(other.nft);
        return found;
    }
    // With as many free sockets as the function needs.
    std::optional<std::string> hostFor(const std::string& function, Random& random) const {
        std::vector<std::string> fitting;
        for (auto& [id, sockets] : _sockets) {
            // An empty string in the list of sockets is a free one.
            auto free = std::ranges::count(sockets, "");
            // SocketAll needs exactly two free, SocketGem at least one, and CreateSocket a single
            // socket that is free. UnsocketGem takes any entry, even one without a gem; for other
            // functions nothing fits and the result is empty.
            if (function == "SocketAll"      ? free == 2
                : function == "SocketGem"    ? free > 0
                : function == "CreateSocket" ? sockets.size() == 1 && free == 1
                                             : function == "UnsocketGem")
                fitting.push_back(id);
        }
        if (fitting.empty()) return {};
        return fitting[std::size_t(random.range(0, int(fitting.size())))];
    }
    // The top four bits of a gem's type are 12, and the next four equal the top four of the type
    // it goes into: 0xC3000000 fits a host whose type starts with 3. If the host isn't in the
    // list, every gem fits.
    std::string gemFor(const std::string& host, Random& random) const {
        auto item = std::ranges::find(_items, host, &wire::NakamaItem::nft);
        std::vector<std::string> fitting;
        for (auto& gem : _items)
            if (std::uint32_t(gem.type) >> 28 == 12
                && (item == _items.end() || (std::uint32_t(gem.type) >> 24 & 15) == std::uint32_t(item->type) >> 28))
                fitting.push_back(gem.nft);
        return fitting.empty() ? "" : fitting[std::size_t(random.range(0, int(fitting.size())))];
    }

    template <class T> static T read(const Reads& reads, const char* name) { return fromJson<T>(*reads.find(name)); }

    std::vector<wire::NakamaItem> _items;
    wire::Sockets _sockets;
    std::vector<heroes::Hero> _heroes;
    std::vector<wire::ArmoryPawn> _army;
    std::vector<wire::NakamaQuest> _quests;
    std::vector<achievements::Achievement> _achievements;
    std::vector<wire::PendingChest> _pending;
    std::vector<wire::SftBalance> _chests;
    std::vector<wire::Offer> _offers;
};

}
