/*
 * Turns what a player owns into the pawns that go into a match, and weighs armies and single items
 * by the same reckoning. makeArmy is the centre: for each pawn it finds the items worn and the
 * gems in them, lets matchItem work out their attributes, and adds those of the hero. armyOf
 * returns its result whole, while powerOf and isWorthAStar only sum up the ancient power in it.
 * faultsOf counts the pawns of the stored armory and asks isWorthAStar for the ranked one. Each
 * player asked about needs a record in belongings.
 */
#include "server/Armies.h"

#include "engine/base/Guid.h"
#include "protocol/AttributeStack.h"
#include "server/Catalogue.h"
#include "server/Vip.h"

namespace tindlewick::server {
namespace {

using wire::PawnType;

// An item is worth no more than its owner's rank allows, if one is named.
wire::MatchItem matchItem(const World& world, const wire::NakamaItem& item, std::optional<wire::Rank> rank,
                          const std::vector<items::GemAttributes>& gems, bool isForMatch) {
    auto& catalogue = world.catalogue();
    // Without a rank the item counts at its own level. With one, the effective level picks the
    // catalogue entry and so the base attributes, while the gem boost below still goes by the
    // item's own level.
    const auto level = rank ? items::EffectiveLevel({item.type, item.level}, *rank) : item.level;
    auto* type = catalogue.find(item.type, level);
    wire::MatchItem result{.nft = item.nft,
                           .collection = item.collection,
                           .nonce = item.nonce,
                           .type = item.type,
                           .level = item.level,
                           .quality = item.quality,
                           .effectiveLevel = level,
                           .matchItemId = isForMatch ? Guid::random().text() : "",
                           .nonNft = item.nonNft};
    // An item that the catalogue doesn't know at this level, or that has no equipment data, still
    // goes along, but without attributes.
    if (type && type->equipmentData)
        result.set(items::ItemAttributes::From(items::ItemTypeIdentifier::From(*type), *type->equipmentData)
                       .ApplyQuality(item.quality, item.nonNft, catalogue.gameplay.qualityRanges)
                       .ApplyGemBoost(gems, type->rarity, type->category, item.level,
                                      catalogue.server.itemCalculationConstants)
                       .numbers());
    return result;
}

// Whoever wears nothing wears what everybody starts with; "+" is the improved one.
wire::NakamaItem starterItem(const Catalogue& catalogue, PawnType class_, items::Category slot, bool isImproved) {
    const wire::NakamaItemType* found = nullptr;
    for (auto& type : catalogue.itemTypes)
        if (type.rarity == items::Rarity::Common && type.pawnType == class_ && type.category == slot) {
            // The plain starter is the first match, so the search stops there. For the improved
            // one it goes on, and the last match stays; this depends on the order of the
            // catalogue.
            found = &type;
            if (!isImproved) break;    // the improved one comes last
        }
    if (!found) throw std::runtime_error("there is no starter item for this class and slot");
    return {.nft = "", .type = found->nftType, .level = found->level, .quality = -1, .nonNft = true};
}

// Whoever only weighs an army needs neither its reserve nor names for its things: lists of players weigh many.
std::vector<wire::GameplayPawn> makeArmy(const World& world, const std::string& userId, wire::ArmoryType armory,
                                         bool isForMatch, bool isLimited = true) {
    std::vector<wire::GameplayPawn> army;
    auto& has = *world.belongings.find(userId);
    auto& catalogue = world.catalogue();
    auto rank = isLimited ? std::optional(world.account(userId).profile.currentRank) : std::nullopt;
    auto* pawns = has.armories.find(armory);
    // An armory that is missing or empty is replaced by the ranked one. If that is missing too,
    // the army is empty.
    if (!pawns || pawns->empty()) pawns = has.armories.find(wire::ArmoryType::Ranked);
    if (!pawns) return army;

    for (auto& from : *pawns) {
        if (!isForMatch && !from.isCore) continue;
        wire::GameplayPawn pawn{.id = from.id, .isCore = from.isCore, .type = from.type, .heroId = from.heroId};
        for (auto& [slot, id] : from.equipment) {
            // The slot holds the id of an item. One that isn't among the player's items, "+"
            // included, leads to a starter item below.
            auto owned = std::ranges::find(has.items, id, &wire::NakamaItem::nft);
            std::vector<items::GemAttributes> gems;
            // Gems are looked up for owned items only, since a starter item has no sockets of its
            // own.
            if (auto* sockets = has.sockets.find(id); sockets && owned != has.items.end()) {
                pawn.sockets.set(id, *sockets);
                for (auto& gem : has.gems) {
                    if (std::ranges::find(*sockets, gem.nft) == sockets->end()) continue;
                    // The pawn lists each gem found in a socket, but only those with a known type
                    // that yields a boost count towards the attributes.
                    pawn.gems.push_back(gem);
                    if (auto* type = catalogue.find(gem.type, gem.level))
                        if (auto boost = items::GemAttributes::From(*type)) gems.push_back(*boost);
                }
            }
            auto item =
                matchItem(world, owned != has.items.end() ? *owned : starterItem(catalogue, from.type, slot, id == "+"),
                          rank, gems, isForMatch);
            pawn.equipment.set(slot, item.matchItemId);
            pawn.items.push_back(std::move(item));
        }
        // The items are summed first and the hero's attributes are added to that. A pawn whose
        // hero isn't found fights with its items alone, without name or skills.
        auto total = items::AggregateAttributes(pawn.items, catalogue.server.itemCalculationConstants);
        auto hero = std::ranges::find(has.heroes, from.heroId, &heroes::Hero::id);
        if (hero != has.heroes.end()) {
            auto& definition = catalogue.hero(hero->heroType);
            total = items::AggregateAttributes(total, definition.GetAttributes(hero->level));
            pawn.name = hero->name;
            pawn.nftId = hero->nftId;
            pawn.level = hero->level;
            pawn.exp = hero->exp;
            pawn.heroType = hero->heroType;
            // Skills are keyed by the level that opens them: a hero of level 5 gets those of
            // levels 1 to 5, but not one that opens at 6.
            for (auto& [level, skill] : definition.skills())
                if (level <= hero->level) pawn.skills.push_back(skill);
        }
        pawn.set(total.numbers());
        pawn.range = pawn.maxRange = catalogue.classOf(from.type).range;
        // Every class gets an entry, so a lookup finds one for each. Only the class against which
        // this one is strong has the bonus; the others have a neutral 1.
        for (auto type : {PawnType::Knight, PawnType::Archer, PawnType::Mage, PawnType::Cleric})
            pawn.typeBonus.set(type,
                               wire::StrongAgainst(from.type) == type && from.type != type ? catalogue.typeBonus : 1);
        army.push_back(std::move(pawn));
    }
    return army;
}

}

std::vector<wire::GameplayPawn> armyOf(const World& world, const std::string& userId, wire::ArmoryType armory) {
    return makeArmy(world, userId, armory, true);
}

// Neither rank nor gems are passed on, so this is the bare item at its full level.
std::int32_t powerOf(const World& world, const wire::NakamaItem& item) {
    return matchItem(world, item, {}, {}, false).ancientPower;
}
std::int32_t powerOfStarter(const World& world, PawnType class_, items::Category slot) {
    return powerOf(world, starterItem(world.catalogue(), class_, slot, false));
}

static std::int32_t powerOf(const std::vector<wire::GameplayPawn>& army) {
    std::int32_t power = 0;
    for (auto& pawn : army) power += pawn.ancientPower;
    return power;
}

std::int32_t powerOf(const World& world, const std::string& userId, wire::ArmoryType type) {
    return powerOf(makeArmy(world, userId, type, false));
}

// What the items are worth of themselves: nobody loses the star because his rank counts less of them.
bool isWorthAStar(const World& world, const std::string& userId) {
    // A rank without an entry in the catalogue asks for nothing, so its star is granted.
    auto* rank = world.catalogue().server.rankInformation.find(world.account(userId).profile.currentRank);
    return !rank || powerOf(makeArmy(world, userId, wire::ArmoryType::Ranked, false, false)) >= rank->minAncientPower;
}

std::int32_t extraSupport(const World& world, const Account& account) {
    return account.extraSupport + vipBonus(world, account, wire::VipFeatureType::IncreasedArmorySlots);
}

// Faults add up instead of ending the check. A missing armory counts as no pawns at all and so has
// too few; with a core of 8, both 7 and 9 are reported. Too little power for a star is only a
// warning.
std::vector<wire::ArmoryMessage> faultsOf(const World& world, const std::string& userId, wire::ArmoryType type) {
    std::vector<wire::ArmoryMessage> faults;
    auto* army = world.belongings.find(userId)->armories.find(type);
    std::size_t core = 0, support = 0;
    if (army)
        for (auto& pawn : *army) ++(pawn.isCore ? core : support);
    if (core < coreSize) faults.push_back({wire::ArmoryErrorCodes::NotEnoughPawns});
    if (core > coreSize) faults.push_back({wire::ArmoryErrorCodes::TooManyPawns});
    auto room = world.catalogue().gameplay.maxPawnsInArmory + extraSupport(world, world.account(userId));
    if (support > std::size_t(room)) faults.push_back({wire::ArmoryErrorCodes::TooManySupportPawns});
    if (type == wire::ArmoryType::Ranked && !isWorthAStar(world, userId))
        faults.push_back({.code = wire::ArmoryErrorCodes::NotEnoughAncientPowerForStar,
                          .messageType = wire::ArmoryMessageType::Warning});
    return faults;
}

}
