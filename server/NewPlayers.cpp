/*
 * Makes accounts with all that belongs to them, for people and for the world's own rivals, and
 * draws the items that are found or come out of chests. An Outfit says how much somebody gets:
 * createAccount fills in the profile and hands over to equip, which sets balances, fills the bag,
 * dresses the ranked army from it and copies that army for the tower. addRivals derives the outfit
 * from the rank, and makeHistory then reads the finished account to invent fitting counts.
 * Randomness comes from world.random except for account ids, and new items take their numbers from
 * the world's counter.
 */
#include "server/NewPlayers.h"

#include "engine/base/Guid.h"
#include "protocol/Faces.h"
#include "server/Armies.h"
#include "server/Counting.h"
#include "server/Items.h"
#include "server/Rewards.h"

namespace tindlewick::server {
namespace {

using items::Category, items::Level, items::Rarity, wire::PawnType;

// The draws in randomItem and the turns of the spare heroes in equip use the lengths of these two
// lists as plain numbers, 4 and 5, so a new entry must be followed there.
constexpr PawnType fighters[] = {PawnType::Knight, PawnType::Archer, PawnType::Mage, PawnType::Cleric};
constexpr Category slots[] = {Category::Head, Category::Chest, Category::Legs, Category::Feet, Category::Weapon};

// Each further step is taken with a chance of 0.45. From 1 with a best of 3, the result is 1 in
// 55% of cases, 2 in about 25% and 3 in about 20%. A best below the start still gives the start.
template <class T> T upTo(Random& random, T best, int from = 0) {
    // The better, the rarer.
    int value = from;
    while (value < int(best) && random.value() < 0.45f) ++value;
    return T(value);
}

// Of gems the lowest level: the others are made of them.
std::vector<const wire::NakamaItemType*> kindsOf(const World& world, Category category) {
    std::vector<const wire::NakamaItemType*> kinds;
    for (auto& type : world.catalogue().itemTypes)
        if (type.category == category && type.level <= Level::One) kinds.push_back(&type);
    return kinds;
}

// By turns an item has one socket and two, of which the second is free.
void putGemsIn(World& world, const std::string& userId, Belongings& has, int count) {
    // Goes by position in the bag, so it must run while the bag holds nothing but equipment. The
    // gems go into has.gems, not among the loose items, and the socket list refers to them by nft.
    // With a count of 3, the first and third item get one filled socket, the second a filled and
    // an empty one.
    for (std::size_t i = 0; i < std::min(has.items.size(), std::size_t(count)); ++i) {
        auto& item = has.items[i];
        std::vector<const wire::NakamaItemType*> fitting;
        // A gem has the rarity of the item that it sits in. The draw below relies on the catalogue
        // having a gem kind for that rarity.
        for (auto* kind : kindsOf(world, Category::Gems))
            if (kind->rarity == items::GetRarity(item.type)) fitting.push_back(kind);
        auto& kind = *fitting[std::size_t(world.random.range(0, int(fitting.size())))];
        has.gems.push_back(newItem(world, userId, kind.nftType, kind.level, world.random.range(0, 256)));
        auto& sockets = has.sockets.slot(item.nft);
        sockets.push_back(has.gems.back().nft);
        if (i % 2) sockets.emplace_back();
    }
}

// The hero types follow the pawn types in the same order, shifted by one; both enums must keep
// that order.
heroes::HeroType mercenaryOf(PawnType class_) { return heroes::HeroType(int(class_) + 1); }

}

// The number is both the nonce and the end of the nft, which makes the nft unique within the
// world. It is used up even if the item is then thrown away, so gaps in the numbering are normal.
wire::NakamaItem newItem(World& world, const std::string& owner, items::NftType type, Level level, int quality) {
    auto number = world.nextItemNumber();
    auto* collection = "gear";
    return {.nft = fmt::format("{}-{}", collection, number),    // as an offer names it
            .collection = collection,
            .nonce = number,
            .owner = owner,
            .type = type,
            .level = level,
            .quality = quality};
}

wire::NakamaItem randomItem(World& world, const std::string& owner, Rarity rarity, std::optional<PawnType> class_,
                            std::optional<Category> slot) {
    auto& random = world.random;
    // value_or evaluates its argument in any case, so both lines draw a number even when class and
    // slot are given. A change here shifts what the generator yields afterwards.
    auto forClass = class_.value_or(fighters[random.range(0, 4)]);
    auto forSlot = slot.value_or(slots[random.range(0, 5)]);
    std::vector<items::NftType> fitting;
    for (auto& type : world.catalogue().itemTypes)
        if (type.level == Level::One && type.rarity == rarity && type.pawnType == forClass && type.category == forSlot)
            fitting.push_back(type.nftType);
    // Class and slot are settled before the search, so a combination that the catalogue lacks is
    // refused and not replaced by another.
    if (fitting.empty()) throw Refusal(wire::ErrorCode::InvalidItem, "There is no such item");
    auto type = fitting[std::size_t(random.range(0, int(fitting.size())))];
    return newItem(world, owner, type, Level::One, random.range(0, 256));
}

// It makes somebody stronger than what he wears there, and there isn't as good a one for each of them already.
static bool isMissing(const World& world, const std::string& owner, const std::vector<wire::NakamaItem>& found,
                      const wire::NakamaItem& item) {
    auto& has = *world.belongings.find(owner);
    auto* army = has.armories.find(wire::ArmoryType::Ranked);
    auto* kind = world.catalogue().find(item.type, item.level);
    // Without a ranked army, or for an item unknown to the catalogue, nothing counts as missing,
    // and drawnFor goes on drawing.
    if (!army || !kind) return false;
    auto given = item;
    given.nonNft = true;    // a reward may become that, which is worth less
    const auto power = powerOf(world, given);
    // Something no stronger than the starter equipment would help nobody, however few there are of
    // it.
    if (power <= powerOfStarter(world, kind->pawnType, kind->category)) return false;
    auto isAsGood = [&](const wire::NakamaItem& other) {
        auto* its = world.catalogue().find(other.type, other.level);
        return its && its->pawnType == kind->pawnType && its->category == kind->category
               && powerOf(world, other) >= power;
    };
    const auto wearers =
        std::ranges::count_if(*army, [&](auto& pawn) { return pawn.isCore && pawn.type == kind->pawnType; });
    // With two core knights and one equally strong helmet in the bag, 1 is less than 2, so a
    // second helmet is still missing. Once there are two, a third isn't. Pawns outside the core
    // don't count as wearers.
    return std::ranges::count_if(has.items, isAsGood) + std::ranges::count_if(found, isAsGood) < wearers;
}

wire::NakamaItem drawnFor(const World& world, const std::string& owner, const std::vector<wire::NakamaItem>& found,
                          const std::function<wire::NakamaItem()>& draw) {
    constexpr int newcomer = 10, most = 30;                        // matches, draws
    constexpr std::size_t plenty = coreSize * std::size(slots);    // to choose from, and to merge
    auto item = draw();
    // Whoever has played enough or owns plenty keeps the first draw, whatever it is.
    if (world.account(owner).profile.matchesPlayed >= newcomer || world.belongings.find(owner)->items.size() >= plenty)
        return item;
    // The first draw counts towards the 30. If none of them is missing, the last one is kept, so
    // there is always a result and the loop ends.
    for (int draws = 1; draws < most && !isMissing(world, owner, found, item); ++draws) item = draw();
    return item;
}

wire::NakamaItem foundItem(World& world, const std::string& owner, const Outfit& outfit) {
    // Starting from 1 leaves out the lowest rarity, even if the outfit's best is 0. randomItem
    // only finds things of level One, so the level is put on afterwards.
    auto item = randomItem(world, owner, upTo(world.random, outfit.bestRarity, 1));
    item.level = upTo(world.random, outfit.bestLevel, 1);
    return item;
}

std::vector<wire::NakamaItem> chestItems(World& world, const std::string& owner, const AuthoredChest& chest) {
    // Picks an index by weight: the roll is lowered by each chance that it passes. With chances
    // 0.7, 0.2 and 0.1, a roll of 0.85 passes the first, leaves 0.15 and stops at index 1. The
    // last entry takes whatever remains, so chances that add up to less than 1 can't lead past the
    // end; an empty list gives 0.
    auto draw = [&](const std::vector<float>& chances) {
        auto roll = world.random.value();
        int drawn = 0;
        while (drawn + 1 < int(chances.size()) && roll >= chances[std::size_t(drawn)])
            roll -= chances[std::size_t(drawn++)];
        return drawn;
    };
    std::vector<wire::NakamaItem> items;
    for (int i = 0; i < chest.itemAmount; ++i) {
        // Drawn once for each item and outside the function below: when drawnFor draws again,
        // class and slot change but the rarity stays, so a newcomer's luck isn't bettered in that
        // respect.
        auto rarity = Rarity(1 + draw(chest.rarities));    // none is common
        items.push_back(drawnFor(world, owner, items, [&] {
            return randomItem(world, owner, rarity, PawnType(draw(chest.classes)), Category(draw(chest.slots)));
        }));
    }
    return items;
}

std::string nameForHero(World& world, const Belongings& has, PawnType class_, bool isRival) {
    auto& players = world.catalogue().players;
    // A rival whose class has no names of its own gets one from the common list.
    const auto* names = isRival ? players.rivalHeroNames.find(class_) : &players.heroNames;
    std::vector<std::string> rarest;
    std::ptrdiff_t least = std::numeric_limits<std::ptrdiff_t>::max();
    for (auto& name : names ? *names : players.heroNames) {
        const auto count = std::ranges::count(has.heroes, name, &heroes::Hero::name);
        // A smaller count makes the names gathered so far worthless, an equal one joins them. If
        // the heroes have A twice and B and C once each, the choice is between B and C. An empty
        // list of names gives an empty name.
        if (count < least) rarest.clear();
        if (count <= least) rarest.push_back(name);
        least = std::min(least, count);
    }
    return rarest.empty() ? "" : rarest[std::size_t(world.random.range(0, int(rarest.size())))];
}

// A face belongs to an id, so that ids are drawn until one has it.
std::string idForHero(World& world, const Belongings& has, PawnType class_) {
    heroes::Likenesses others;
    // Heroes of other classes don't matter: a face need only be rare within its class.
    for (auto& hero : has.heroes)
        if (hero.type == class_) others.add(hero.id);
    while (true)
        if (auto id = Guid::random(world.random).text(); others.isRarest(id)) return id;
}

heroes::Hero newHero(World& world, const Belongings& has, PawnType class_, int level, bool isRival) {
    auto type = mercenaryOf(class_);
    // Levels begin at 1 and the table at 0, so level must lie between 1 and the number of steps.
    // The hero starts with the experience listed for his level.
    auto exp = float(world.catalogue().hero(type).levelExperienceSteps[std::size_t(level - 1)]);
    // The new hero isn't added to has. The caller must do that before making the next one, or
    // names and faces are chosen as if he weren't there.
    return {.id = idForHero(world, has, class_),
            .nftId = "",
            .level = level,
            .exp = exp,
            .type = class_,
            .name = nameForHero(world, has, class_, isRival),
            .heroType = type};
}

static void setBalances(World& world, const std::string& userId, const Outfit& outfit) {
    auto& account = world.accounts.change(userId);
    account.profile.premiumBalance = outfit.premium;
    account.profile.runestoneBalance = outfit.runestones;
    BigInteger::parse(outfit.zelt, account.profile.tokenBalance);
    account.profile.pointBalance = outfit.points;
    account.profile.egldBalance = "0";
    account.profile.lockedBalance.clear();
    // The locked part was cleared just before, so that it isn't added to an older one. An amount
    // that can't be parsed adds nothing.
    if (BigInteger locked; BigInteger::parse(outfit.lockedZelt, locked)) addLockedZelt(world, userId, locked);
    account.dust = outfit.dust;
    account.seasonXp = outfit.seasonXp;
    account.vipXp = outfit.vipXp;
    account.profile.matchesPlayed = account.profile.rankedMatchesPlayed = outfit.matches;
    // Somebody with matches behind him counts as through the tutorial; a claim made earlier is
    // never taken back.
    account.profile.claimedTutorialCompletion |= outfit.matches > 0;
    account.counts.set(achievements::AchievementGroup::MatchesPlayed, outfit.matches);
    account.profile.currentRank = account.profile.maxRank = account.profile.maxRankSeason = outfit.rank;
    if (auto* rank = world.catalogue().server.rankInformation.find(outfit.rank))
        account.profile.rankingStars = rank->minStars;
}

static void giveThings(World& world, const std::string& userId, const Outfit& outfit) {
    auto& has = world.belongings.change(userId);
    for (int i = 0; i < outfit.items; ++i) has.items.push_back(foundItem(world, userId, outfit));
    // Must come before the loose gems and pets join the bag, since putGemsIn takes items from its
    // front.
    putGemsIn(world, userId, has, outfit.sockets);
    for (auto [category, count] : {std::pair(Category::Gems, outfit.gems), std::pair(Category::Pets, outfit.pets)}) {
        auto kinds = kindsOf(world, category);
        for (int i = 0; i < count; ++i) {
            // Goes round the kinds in turn: five gems of three kinds are of kinds 0, 1, 2, 0 and
            // 1. With a count of zero the loop isn't entered, so an empty list of kinds does no
            // harm then.
            auto& kind = *kinds[std::size_t(i) % kinds.size()];
            has.items.push_back(newItem(world, userId, kind.nftType, kind.level, world.random.range(0, 256)));
        }
    }
    for (auto& item : has.items) item.nonNft = !outfit.tradable;
    auto& account = world.accounts.change(userId);
    account.chests.clear();
    // Only finished openings are dropped; those still going on stay with the account.
    std::erase_if(account.pendingChests, [](auto& opened) { return opened.finished; });
    auto& chest = world.catalogue().chests.back();
    if (outfit.chests) addChests(world, userId, chest.collection, chest.nonce, BigInteger(outfit.chests));
}

// Each pawn wears the strongest free thing of its class, or what everybody starts with. What nobody wears is left.
static std::vector<const wire::NakamaItem*> raiseArmy(World& world, Belongings& has, const Outfit& outfit) {
    std::vector<const wire::NakamaItem*> free;
    for (auto& item : has.items) free.push_back(&item);
    auto powerOf = [&](const wire::NakamaItem* item) {
        return world.catalogue().find(item->type, item->level)->equipmentData->ancientPower;
    };
    for (auto class_ : outfit.army) {
        auto hero = newHero(world, has, class_, outfit.heroLevel, outfit.isRival);
        auto& army = has.armories.slot(wire::ArmoryType::Ranked);
        wire::ArmoryPawn pawn{.id = Guid::random(world.random), .heroId = hero.id, .type = class_};
        // Judged before the pawn is added: the first coreSize pawns form the core, and later ones
        // are reserves.
        pawn.isCore = army.size() < coreSize;
        for (auto slot : slots) {
            const wire::NakamaItem** best = nullptr;
            for (auto& item : free) {
                auto* type = item ? world.catalogue().find(item->type, item->level) : nullptr;
                // The type is tested before the power, because powerOf needs equipment data, which
                // is only sure to matter for things of a fighting slot. Of equally strong items
                // the first one wins.
                if (type && type->category == slot && type->pawnType == class_
                    && (!best || powerOf(*best) < powerOf(item)))
                    best = &item;
            }
            // The taken entry becomes null in place, so no second pawn gets the same item and the
            // list keeps its shape during the search. The nulls are removed at the end.
            pawn.equipment.set(slot, best ? std::exchange(*best, nullptr)->nft : "");
        }
        army.push_back(std::move(pawn));
        has.heroes.push_back(std::move(hero));
    }
    std::erase(free, nullptr);
    return free;
}

// Whoever has found more than his army can wear has some of it three times, and can merge it.
static void addTwins(World& world, const std::string& userId, Belongings& has,
                     const std::vector<const wire::NakamaItem*>& unworn) {
    auto canMerge = [&](const wire::NakamaItem* item) {
        return item->level < Level::Five && world.catalogue().find(item->type, item->level)->equipmentData;
    };
    // Searched from the back, and things without equipment data, or already at level Five, are
    // passed over.
    auto loose = std::find_if(unworn.rbegin(), unworn.rend(), canMerge);    // the first ones may have gems in them
    if (loose == unworn.rend()) return;
    // A copy, since the first push_back below may move the bag's items and leave the pointers in
    // unworn dangling. Two more of the same type and level make three with the one that is there.
    const auto once = **loose;
    for (int i = 0; i < 2; ++i) {
        has.items.push_back(newItem(world, userId, once.type, once.level, world.random.range(0, 256)));
        has.items.back().nonNft = once.nonNft;
    }
}

void equip(World& world, const std::string& userId, const Outfit& outfit) {
    auto& has = world.belongings.change(userId);
    // Empties heroes, armies and sockets along with the bag; raiseArmy appends to the ranked army
    // and would otherwise lengthen the old one.
    has = {};
    setBalances(world, userId, outfit);
    giveThings(world, userId, outfit);
    const auto unworn = raiseArmy(world, has, outfit);
    // Six pawns with five slots each can wear 30 things, so twins come from the 31st item on.
    if (outfit.items > std::ssize(outfit.army) * std::ssize(slots)) addTwins(world, userId, has, unworn);
    // Taken by value, because the loop adds further armies to the same container. All of them name
    // the same heroes and items.
    auto army = *has.armories.find(wire::ArmoryType::Ranked);
    for (auto type : {wire::ArmoryType::BattleTowerAttack, wire::ArmoryType::BattleTowerDefense,
                      wire::ArmoryType::BattleTowerDefenseDraft})
        has.armories.set(type, army);
    for (int i = 0; i < outfit.spareHeroes; ++i)
        has.heroes.push_back(newHero(world, has, fighters[i % 4], world.random.range(1, outfit.heroLevel + 1)));
    openBooks(world.accounts.change(userId));
}

void equipAnew(World& world, const std::string& userId) {
    // equip overwrites balances, rank, chests and counts as well. The whole account is therefore
    // copied first and put back afterwards, so that only the belongings are new.
    const auto before = world.account(userId);
    auto outfit = before.isRival ? rivalOutfit(world, before.profile.maxRank) : world.catalogue().players.fresh;
    equip(world, userId, outfit);
    world.accounts.change(userId) = before;
}

std::string createAccount(World& world, const std::string& username, const Outfit& outfit) {
    // Drawn without the world's generator, unlike the ids of heroes and pawns.
    auto id = Guid::random().text();
    auto& account = world.accounts.change(id);
    auto& profile = account.profile;
    profile.userId = id;
    profile.username = profile.displayName = username;
    profile.acceptedPoliciesVersion = world.catalogue().server.currentPolicyVersion;    // nobody signs up without
    profile.created = profile.modified = world.seconds();
    profile.commanderType = wire::CommanderType::Ruvor;
    profile.refId = id.substr(0, 8);
    profile.walletType = wire::WalletType::PrivateKey;
    profile.wallet = newWallet(world);
    // Each kind of energy starts full, with the present time beside it.
    for (auto& [type, energy] : world.catalogue().rewards.energies)
        account.energies.set(type, {float(energy.max), world.milliseconds()});
    // Comes after the profile is filled in, as equip goes on to set balances, rank and match
    // counts in the same account.
    equip(world, id, outfit);
    return id;
}

Outfit rivalOutfit(const World& world, wire::Rank rank) {
    Outfit outfit = world.catalogue().players.fresh;
    outfit.isRival = true;
    // Most values follow the main rank, while hero level and matches follow the finer one. Rank 3
    // gives 41 matches; above main rank 0, hero levels rise by two for each rank until they stop
    // at 30.
    int main = int(wire::GetMainRank(rank));
    outfit.rank = rank;
    outfit.tradable = main > 0;
    outfit.heroLevel = main > 0 ? std::min(1 + int(rank) * 2, 30) : 1 + int(rank);    // a few matches make as much
    outfit.items = main > 0 ? 10 + 4 * main : 2 + 2 * int(rank);    // the first are dressed as newcomers are
    // Main rank 4 has 26 items, which become 104; main rank 6 has 34, which become 408. So many
    // leave raiseArmy a choice, and equip something to make twins of.
    if (main >= 4) outfit.items *= main > 5 ? 12 : 4;               // lords have played for long, and can choose
    outfit.bestRarity = Rarity(std::min(1 + main / 2, 4));
    outfit.bestLevel = Level(std::clamp(main, 1, 5));
    outfit.matches = 5 + 12 * int(rank);
    return outfit;
}

// Needs the finished account: matches played, tower wins and defences, highest rank and heroes
// must be set before the call.
void makeHistory(World& world, const std::string& rivalId) {
    using enum achievements::AchievementGroup;
    static constexpr std::pair<achievements::AchievementGroup, float> ofAMatch[] = {{MatchesPlayed, 1},
                                                                                    {MatchesWon, 0.5f},
                                                                                    {RankedMatchesPlayed, 0.8f},
                                                                                    {RankedMatchesWon, 0.4f},
                                                                                    {PawnsKilled, 5},
                                                                                    {PawnsKilledKnight, 1.5f},
                                                                                    {PawnsKilledArcher, 1.5f},
                                                                                    {PawnsKilledMage, 1},
                                                                                    {PawnsKilledCleric, 1},
                                                                                    {PawnsHealed, 1.5f},
                                                                                    {DominationPointDamage, 40},
                                                                                    {UseSkill, 5},
                                                                                    {PlayOnDays, 0.3f},
                                                                                    {OpenChests, 0.3f},
                                                                                    {LevelUpHero, 0.2f},
                                                                                    {ClaimLoginRewards, 0.3f},
                                                                                    {GetLucky, 0.05f},
                                                                                    {WinWithoutUnitLoss, 0.03f},
                                                                                    {CompleteTutorial, 1},
                                                                                    {EquipItem, 1},
                                                                                    {CompleteSeasonPassLevels, 0.2f}};
    auto& account = world.accounts.change(rivalId);
    // One factor for the whole table keeps the counts in proportion to each other, while two
    // rivals of equal rank still differ. For 65 matches at a factor of 1, half of them won gives
    // 32, as fractions are cut off.
    const auto matches = float(account.profile.matchesPlayed) * world.random.range(0.7f, 1.3f);
    // Only raises a count. A factor below 1 thus can't push the matches played under the number
    // that setBalances entered.
    auto reach = [&](achievements::AchievementGroup what, std::int32_t score) {
        auto& counted = account.counts.slot(what);
        counted = std::max(counted, score);
    };
    for (auto& [what, share] : ofAMatch) reach(what, std::int32_t(matches * share));
    reach(BattleTowerMatchesPlayed, account.towerWins + account.towerDefends);
    reach(ReachRank, std::int32_t(account.profile.maxRank));
    // Since reach keeps the highest, each class ends with the level of its best hero.
    for (auto& hero : world.belongings.find(rivalId)->heroes)
        for (auto [type, what] : {std::pair(PawnType::Knight, ReachLevelKnight),
                                  {PawnType::Archer, ReachLevelArcher},
                                  {PawnType::Mage, ReachLevelMage},
                                  {PawnType::Cleric, ReachLevelCleric}})
            if (hero.type == type) reach(what, hero.level);
    countThings(world, rivalId);
}

void addRivals(World& world) {
    auto& tables = world.catalogue().players;
    int position = int(tables.rivals.size()) + 1;
    for (auto& rival : tables.rivals) {
        --position;    // the strongest is listed last
        // The position has been counted down already, so a rival who is there keeps his place free
        // and the others get theirs from the table. Of three rivals the first listed gets position
        // 3 and the last 1.
        if (world.findByName(rival.name)) continue;
        auto outfit = rivalOutfit(world, rival.rank);
        // Replaces the newcomers' army that rivalOutfit took over, and must happen before
        // createAccount, which raises the army from it.
        outfit.army = *tables.styles.find(rival.style);
        auto id = createAccount(world, rival.name, outfit);
        auto& account = world.accounts.change(id);
        account.isRival = true;
        account.profile.commanderType = rival.commander;
        account.tower.registered = true;
        account.tower.position = position;
        // At main rank 2 this is 30, so wins and defences are each drawn from 0 to 29. They must
        // be set before makeHistory, which adds them up as tower matches.
        int most = 20 + 5 * int(wire::GetMainRank(rival.rank));
        account.towerWins = world.random.range(0, most);
        account.towerDefends = world.random.range(0, most);
        makeHistory(world, id);
    }
}

}
