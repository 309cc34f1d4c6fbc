/*
 * Takes a player through whole days in a private server world whose clock is moved by hand, and
 * reads off how the account stands on chosen days. drawMatches() plays battles beforehand; live()
 * then builds one Life and calls its day() over and over, which books one of those results for
 * each match instead of playing it. Apart from matches and payment, the player acts by asking
 * server functions by name, and a refusal mostly just means that something can't be had now. The
 * world holds the account and its belongings, so each step reads what the step before it left.
 */
#include "tools/simulation/Month.h"

#include "protocol/HeroCalls.h"
#include "protocol/RecurringRewards.h"
#include "protocol/SeasonPass.h"
#include "server/Catalogue.h"
#include "server/Functions.h"
#include "server/Items.h"
#include "server/Market.h"
#include "server/MatchRewards.h"
#include "server/NewPlayers.h"
#include "server/Purchases.h"
#include "server/Rewards.h"
#include "server/SignIn.h"

#include <atomic>
#include <set>
#include <thread>

namespace tindlewick::simulation {
namespace {

using namespace server;
using items::Category, items::Rarity;

// One player with a world of his own. Counters that the server doesn't keep, such as merges and
// chests opened, gather in _standing; the rest is read from the world when somebody asks for it.
class Life {
public:
    Life(const Plan& plan, const std::vector<Outcome>& matches, std::uint64_t seed)
        : _plan(plan), _matches(matches), _random(seed) {
        _clock->advance(8 * 3600);
        // Reseeded before the sign-in, so that whatever is drawn for the new account already
        // follows from the seed.
        _world.random.reseed(seed);
        _id = signIn(_world, "device", {{"id", "device-of-" + plan.name}}, true, "").userId;
        _world.passTime();
    }

    // Claims come first, so that their energy and items serve the matches, and again at the end
    // for what the matches have earned. With six matches, improve() runs after the first and the
    // fourth, and once more after the last claim.
    void day() {
        if (_plan.claims) claim();
        // The flag is set before the purchase is tried, so a refused one isn't repeated on the
        // next day.
        if (!std::exchange(_hasPaid, true) && !_plan.bought.empty()) buy(_plan.bought, wire::ProviderType::Stripe);
        for (int i = 0; i < _plan.matches; ++i) {
            play();
            if (i % 3 == 0) improve();
        }
        if (_plan.claims) claim();
        improve();
        auto second = _world.seconds() % 86400;
        // On to eight o'clock of the next day: at 50000 seconds into the day, 36400 are left until
        // midnight, and 28800 come on top.
        wait(double(86400 - second + 8 * 3600));
        ++_standing.day;
    }
    Standing standing() const {
        // Works on a copy, so that hero levels and item counts start empty at each call and don't
        // add up from one report to the next.
        auto standing = _standing;
        standing.rank = account().profile.currentRank;
        standing.turnover = account().turnover;
        standing.seasonXp = account().seasonXp;
        standing.vipXp = account().vipXp;
        for (auto& hero : has().heroes) standing.heroLevels.push_back(hero.level);
        for (auto& item : has().items) {
            ++standing.items[int(item.level)];
            if (isWorn(item.nft)) standing.wornPower += powerOf(item);
        }
        return standing;
    }

private:
    const Account& account() const { return _world.account(_id); }
    const Belongings& has() const { return *_world.belongings.find(_id); }
    // The world doesn't notice the clock by itself: passTime() has to follow each advance, before
    // the news is told.
    void wait(double seconds) {
        _clock->advance(seconds);
        _world.passTime();
        _world.tellNews();
    }

    // Calls a server function as this player, through the same JSON as a real request. An error
    // gives an empty optional, so the result also tells whether it worked; an answer without data
    // is read as an empty object.
    template <class Answer = Nothing, class Request = Nothing>
    std::optional<Answer> ask(const std::string& name, const Request& request = {}) {
        auto answer = fromJson<wire::RpcResponse>(_functions.call(_world, name, _id, toJson(request)));
        if (answer.isError()) return {};
        return fromJson<Answer>(answer.data.empty() ? "{}" : answer.data);
    }
    /// An improvement, that takes a moment.
    template <class Request> bool carryOut(const std::string& name, const Request& request) {
        // A refused request costs no time.
        if (!ask(name, request)) return false;
        wait(2);
        return true;
    }

    // Books a ranked match without playing it. With less than 10 stamina nothing happens and no
    // time passes, so a plan may get fewer matches than it names. There must be at least one drawn
    // outcome to choose from.
    void play() {
        constexpr double minutes = 60, length = 12;
        if (energyNow(_world, account(), assets::EnergyType::Stamina) < 10) return;
        auto& match = _matches[std::size_t(_random.range(0, int(_matches.size())))];
        auto id = Guid::random().text();
        std::string rival;
        _world.accounts.each([&](auto& other, auto& account) {
            // The walk over the accounts can't be stopped early, so the check for an empty name
            // keeps the first rival found.
            if (account.isRival && rival.empty()) rival = other;
        });
        // The stamina is paid and the match set up in one change, before time moves on;
        // bookMatch() then finds the match under this id.
        _world.change([&] {
            changeEnergy(_world, _id, assets::EnergyType::Stamina, -10);
            auto& setup = _world.matches.change(id).setup;
            setup.matchId = id, setup.mode = "ranked";
            setup.a.userId = _id, setup.b.userId = rival, setup.b.isComputer = true;
        });
        wait(length * minutes);
        bookMatch(_world, id, match.booked);
        ask("ClaimMatchZelt", wire::MatchIdRequest{id});
        wait(2);
    }

    // ---- what waits for a claim
    void claim() {
        // Asks for everything without checking first whether it is due; what isn't is refused, and
        // the refusal is ignored.
        ask("ClaimDailyLoginReward", wire::ClaimDailyLoginRewardRequest{});
        for (auto& ad : _world.catalogue().rewards.ads) ask("AdClaimReward", wire::AdClaimRewardRequest{ad.type});
        for (auto type : {assets::EnergyType::Stamina, assets::EnergyType::XpGames})
            for (auto* id : {"free", "ad"}) ask("AssetsClaimEnergy", wire::AssetsClaimEnergyRequest{type, id});
        for (int again = 0; again < 2; ++again) {    // the top ones follow from the others
            auto all = *ask<wire::ReadAllQuestsResponse>("ReadAllQuests");
            for (auto& quest : all.quests)
                if (!quest.completed && quest.completion >= quest.maxCompletion)
                    ask("CompleteQuest", wire::CompleteQuestRequest{quest.id, quest.type});
        }
        // Read after the quests, so that slots which their completion has opened are seen as
        // claimable in the same round.
        auto pass = *ask<seasons::BackendSeasonPass>("GetSeasonPass");
        for (auto& level : pass.levels)
            for (auto* slot : {&level.freeSlot, &level.premiumSlot})
                if (slot->state == seasons::SlotState::Claimable)
                    ask("ClaimSeasonPassRewards", wire::ClaimSeasonPassRewardsRequest{slot->level, slot->premium});
        for (auto& one : _world.catalogue().rewards.achievements)
            ask("ClaimAchievementReward", wire::ClaimAchievementRequest{one.type, one.id});
        for (auto& level : _world.catalogue().rewards.vip)
            ask("ClaimVipLevelRewards", wire::ClaimVipLevelRewardsRequest{level.level});
        for (int i = 0; i < int(_world.catalogue().rewards.beginnersTrial.size()); ++i)
            ask("ClaimBeginnersTrialReward", wire::ClaimBeginnersTrialRewardRequest{i});
        ask("ClaimSeasonRewards");
        // Goes over a copy, since claiming may change the list in the account.
        for (auto& waiting : std::vector(account().claimable))
            ask("ClaimItems", wire::ClaimItemsRequest{waiting.collection, waiting.nonce});
        wait(2);
    }

    // ---- what gets better
    void improve() {
        // The order matters: chests are opened before the best is chosen to wear, and wearing is
        // settled before gems and dust, which both go by isWorn(). Chests bought at the end are
        // dealt with at the next call.
        openChests();
        wearBest();
        merge();
        setGems();
        levelHeroes();
        turnToDust();
        spendTheRest();
    }
    void openChests() {
        for (auto& chest : std::vector(account().chests)) {
            // No more than 50 of a kind at once: of 120, 50 are asked for now and the others at
            // later calls.
            auto amount = int(std::min(chest.balance, BigInteger(50)).clamped());
            carryOut("OpenChest", wire::OpenChestRequest{chest.collection, chest.nonce, amount});
        }
        for (auto chest : std::vector(account().pendingChests)) {
            // A chest may still be pending at the next call; its transaction is counted and
            // reported only once.
            if (!_seen.insert(chest.transactionId).second) continue;
            ++_standing.chestsOpened;    // those of rewards too, which nobody has to open
            chest.itemsRead = chest.estimatedItems;
            ask("UpdatePendingChest", wire::UpdatePendingChestRequest{chest});
        }
    }
    void levelHeroes() {
        constexpr int kept = 10;    // for the next breakthrough
        auto heroes = has().heroes;
        // The negated key puts the most experienced hero first, who is thus the first to be
        // offered the spare runestones.
        std::ranges::sort(heroes, {}, [](auto& hero) { return -hero.exp; });
        for (auto& hero : heroes) {
            // The balance is read anew for each hero. With 25 runestones the first gets 15; once
            // they are spent, the others find nothing to spare.
            if (int spare = account().profile.runestoneBalance - kept; spare > 0)
                ask("ApplyRunestones", wire::ApplyRunestonesRequest{hero.id, spare});
            while (ask("LevelUpHero", wire::HeroRequest{hero.id})) ++_standing.levelsGained;
        }
    }
    int powerOf(const wire::NakamaItem& item) const {
        auto* type = _world.catalogue().find(item.type, item.level);
        // Things without equipment data count as -1, below equipment with no power at all.
        return type && type->equipmentData ? type->equipmentData->ancientPower : -1;
    }
    // Fills each slot anew with the strongest fitting item, whether or not it was worn before.
    // Pawns choose in the army's order: of powers 30, 50 and 40, two pawns of one type get 50 and
    // 40. The set keeps one item from being given twice, and equal powers leave the first found.
    void wearBest() {
        auto army = *has().armories.find(wire::ArmoryType::Ranked);
        std::set<std::string> worn;
        for (auto& pawn : army)
            for (auto& [slot, id] : pawn.equipment) {
                const wire::NakamaItem* best = nullptr;
                for (auto& item : has().items) {
                    auto* type = _world.catalogue().find(item.type, item.level);
                    if (type && type->category == slot && type->pawnType == pawn.type && !worn.contains(item.nft)
                        && (!best || powerOf(*best) < powerOf(item)))
                        best = &item;
                }
                id = best ? best->nft : "";
                worn.insert(id);
            }
        for (auto type : {wire::ArmoryType::Ranked, wire::ArmoryType::BattleTowerAttack})
            ask("SavePawns", wire::SaveArmoryPawnsRequest{army, type});
    }
    // Goes by the ranked army as the world has stored it, so a new choice counts only once
    // SavePawns has accepted it.
    bool isWorn(const std::string& id) const {
        for (auto& pawn : *has().armories.find(wire::ArmoryType::Ranked))
            for (auto& [slot, worn] : pawn.equipment)
                if (worn == id) return true;
        return false;
    }
    // Three of the same type and level make one merge, and each kind gets at most one per call: of
    // six alike, three wait. The ids are copied out first, because merging and buying change the
    // belongings.
    void merge() {
        std::map<std::pair<items::NftType, items::Level>, std::vector<std::string>> alike;
        for (auto& item : has().items)
            if (isTradableEquipment(_world.catalogue(), item) && item.level < items::Level::Five)
                alike[{item.type, item.level}].push_back(item.nft);
        for (auto& [kind, ids] : alike) {
            // The bought one isn't added to ids, so a pair completed here can merge at the next
            // call at the earliest.
            if (ids.size() < 3) buyAnother(kind.first, kind.second);
            if (ids.size() >= 3 && carryOut("Merge", wire::MergeRequest{ids[0], ids[1], ids[2]})) ++_standing.merged;
        }
    }
    void buyAnother(items::NftType type, items::Level level) {
        wire::Offer best;
        // The limit is a third of the tokens, and a price must be below it: with 900, an offer at
        // 299 will do and one at 300 won't. Each cheaper offer lowers the limit further, which
        // leaves the cheapest.
        BigInteger bestPrice = account().profile.tokenBalance / BigInteger(3);
        _world.offers.each([&](auto&, auto& offer) {
            BigInteger price;
            BigInteger::parse(offer.offer.price, price);
            if (offer.offer.type == type && offer.offer.level == level && price < bestPrice)
                best = offer.offer, bestPrice = price;
        });
        if (best.id)
            carryOut("UpdateOfferUser", wire::UpdateOfferUserRequest{std::to_string(best.id),
                                                                     wire::UpdateOfferUserAction::Buy, best.price});
    }
    // Into what is worn, for whose rarity there is dust.
    void setGems() {
        auto& costs = _world.catalogue().server.dustSettings;
        // Goes over a copy, since minting adds to the belongings while the loop runs.
        for (auto item : std::vector(has().items)) {
            if (!isTradableEquipment(_world.catalogue(), item) || !isWorn(item.nft)) continue;
            auto rarity = items::GetRarity(item.type);
            auto* dust = account().dust.find(rarity);
            auto* sockets = has().sockets.find(item.nft);
            if (!dust || (sockets && sockets->size() == 2 && !sockets->back().empty())) continue;
            // The last socket decides: an empty one is used, while none at all or a filled one
            // calls for another, up to two.
            bool needsSocket = !sockets || !sockets->back().empty();
            // The whole way is reckoned beforehand, so that dust isn't spent on a socket or gem
            // that can't be finished. If minting costs 10, setting 5 and a socket 20, it takes 35,
            // or 15 with an empty socket there.
            if (*dust < costs.costPerGemMint + costs.costPerSocketing + (needsSocket ? costs.costPerSocket : 0))
                continue;
            if (needsSocket && !carryOut("CreateSocket", wire::CreateSocketRequest{item.nft})) continue;
            auto attribute = items::GemAttribute(_random.range(1, 8));
            if (!carryOut("MintGem", wire::MintGemRequest{attribute, rarity, 1})) continue;
            // Relies on the gem just minted being the last of the belongings; nothing else may be
            // added in between.
            auto gem = has().items.back().nft;
            // Looked up again, as the socket may be new. Sockets count from one, so the size is
            // the number of the last.
            auto number = int(has().sockets.find(item.nft)->size());
            _standing.gemsSet += carryOut("SocketGem", wire::SocketGemRequest{item.nft, gem, number});
        }
    }
    // What can't be merged and isn't worn.
    void turnToDust() {
        std::vector<std::string> rest;
        // At most 50 in one request; what is left over waits for the next call.
        for (auto& item : has().items)
            if (item.nonNft && !isWorn(item.nft) && rest.size() < 50) rest.push_back(item.nft);
        if (!rest.empty()) carryOut("DustItems", wire::NftsRequest{rest});
    }
    void spendTheRest() {
        auto reserve = BigInteger(40) * oneZelt(_world);    // for heroes and sockets
        for (auto& chest : _world.catalogue().chests) {
            BigInteger price;
            BigInteger::parse(chest.price, price);
            // Locked tokens pay first.
            wire::BuyChestLockedRequest request{{chest.nftType, chest.collection, chest.nonce, 1}, {}};
            // Takes from each locked balance what it can: a price of 100 with 30 and 50 locked
            // leaves 20 to be paid in free tokens.
            for (auto& locked : account().profile.lockedBalance)
                if (auto part = std::min(price, locked.balance); part > BigInteger()) {
                    request.transfers.push_back({locked.collection, std::atoll(locked.nonce.c_str()), part});
                    price -= part;
                }
            // The price here is what locked tokens didn't cover. The reserve must remain even if
            // they cover all of it.
            if (chest.nftType != items::NftType::MiscChestSftBasic || account().profile.tokenBalance < price + reserve)
                continue;
            const bool isLocked = !request.transfers.empty();
            if (isLocked && price > BigInteger()) request.transfers.push_back({"ZELT", 0, price});
            // The plain purchase is sent as the smaller request type, which leaves the transfers
            // out.
            if (isLocked) carryOut("BuyAndOpenChestLocked", request);
            else carryOut<wire::BuyChestRequest>("BuyAndOpenChest", request);
        }
        if (account().profile.pointBalance >= 1000)
            ask("ClaimGems", wire::ClaimGemsRequest{"erd1" + std::string(58, 'q')});
        if (!_plan.claims) return;
        // What premium currency buys, the dearest that is there.
        auto balance = BigInteger(account().profile.premiumBalance);
        const iap::ProductVariant* best = nullptr;
        BigInteger bestPrice;
        // Kept in a variable of its own, because best points into it until the purchase.
        auto shop = *ask<wire::GetProductsResponse>("GetShopProducts");
        for (auto& product : shop.products)
            for (auto& variant : product.variants) {
                auto* offered = variant.priceData.find(wire::ProviderType::PremiumCurrency);
                BigInteger price;
                // The dearest within the balance wins: with 500, of 200, 450 and 600 it is 450.
                // Since the price to beat starts at zero, free ones are never chosen.
                if (offered && BigInteger::parse(offered->discountedPrice, price) && price <= balance
                    && price > bestPrice && !_soldOut.contains(variant.identifier))
                    best = &variant, bestPrice = price;
            }
        // A refused variant is struck off for good; otherwise it would be chosen each time and
        // keep cheaper ones from their turn.
        if (best && !buy(best->identifier, wire::ProviderType::PremiumCurrency)) _soldOut.insert(best->identifier);
    }
    // Orders one piece of the variant and settles the payment right away. False if the catalogue
    // has no such variant or the order is refused.
    bool buy(const std::string& identifier, wire::ProviderType provider) {
        for (auto& product : _world.catalogue().shop.products)
            for (auto& variant : product.variants) {
                if (variant.identifier != identifier) continue;
                std::string way(enumeratorsOf<wire::ProviderType>().name(int(provider)));
                auto made = ask<wire::CreatePurchaseResponse>(
                    "CreatePurchase", wire::CreatePurchaseRequest{way, product.type, identifier, 1});
                if (!made) return false;
                _world.change([&] { payPurchase(_world, _id, made->purchaseId); });    // on its page, or at once
                return true;
            }
        return false;
    }

    // Both are references: the plan and the matches must outlive this player.
    const Plan& _plan;
    const std::vector<Outcome>& _matches;
    Random _random;
    // Must stay declared before _world, which is built with it; both then share one clock.
    std::shared_ptr<SteppedClock> _clock = std::make_shared<SteppedClock>();
    World _world{{.clock = _clock}};
    Functions _functions;
    std::string _id;
    Standing _standing;
    std::set<std::string> _seen, _soldOut;
    bool _hasPaid = false;
};

}

// The last entry of days says how long to play, so the list must be in rising order and not empty:
// 1, 7 and 30 give thirty days and three standings.
std::vector<Standing> live(const Plan& plan, const std::vector<Outcome>& matches, const std::vector<int>& days,
                           std::uint64_t seed) {
    Life life(plan, matches, seed);
    std::vector<Standing> standings;
    for (int day = 1; day <= days.back(); ++day) {
        life.day();
        if (std::ranges::find(days, day) != days.end()) standings.push_back(life.standing());
    }
    return standings;
}

// Plays count battles with the first strength for both sides, one for each seed from zero. May
// return fewer than asked for, since battles with nothing to book are dropped.
std::vector<Outcome> drawMatches(const Ground& ground, int count) {
    auto choose = [&](auto& rules, auto& state, Random& random) {
        return gameplay::ai::chooseNext(rules, state, ground.strengths.front(), random);
    };
    Simulation simulation{ground, choose, choose};
    auto outcomes = std::vector<Outcome>(std::size_t(count));
    std::atomic<int> next = 0;
    {
        std::vector<std::jthread> threads;
        for (int i = 0; i < 4; ++i)
            threads.emplace_back([&] {
                // The shared counter hands each seed to one thread, and each result goes to its
                // seed's own place. So no lock is needed, and the order doesn't depend on which
                // thread is faster.
                for (int seed; (seed = next++) < count;)
                    outcomes[std::size_t(seed)] = simulation.play(std::uint64_t(seed));
            });
    }
    // Only after the block above, whose end joins the threads; until then they still write here.
    std::erase_if(outcomes, [](auto& outcome) { return outcome.booked.empty(); });
    return outcomes;
}

}
