#include "server/Armies.h"

#include "engine/base/Guid.h"
#include "server/Catalogue.h"

namespace tindlewick::server {
namespace {

using items::Attribute, items::GemAttribute, wire::PawnType;

constexpr std::size_t coreSize = 8;

// Quality spreads a number between the ends of its range; the ends are cut first.
std::int32_t withQuality(const Catalogue& catalogue, std::int32_t base, Attribute attribute, int quality) {
    auto* range = catalogue.gameplay.qualityRanges.find(attribute);
    if (quality < 0 || !range) return base;
    auto low = std::int32_t(range->min * float(base)), high = std::int32_t(range->max * float(base));
    return std::int32_t(float(low) + float(high - low) * std::clamp(float(quality) / 255, 0.f, 1.f));
}

struct Boosts {
    Map<GemAttribute, float> sums;
    float of(GemAttribute attribute) const {
        auto* sum = sums.find(attribute);
        return sum ? *sum : 0;
    }
    std::int32_t apply(std::int32_t value, GemAttribute attribute) const {
        return value + std::int32_t(std::floor(of(attribute) * float(value)));
    }
};

wire::MatchItem matchItem(const World& world, const wire::NakamaItem& item, wire::Rank rank, const Boosts& boosts) {
    auto& catalogue = world.catalogue();
    int level = std::max(1, std::min({int(item.level), int(wire::GetMainRank(rank)), 5}));
    auto* type = catalogue.find(item.type, items::Level(level));
    if (!type) type = catalogue.find(item.type, item.level);
    wire::MatchItem result{.nft = item.nft,
                           .collection = item.collection,
                           .nonce = item.nonce,
                           .type = item.type,
                           .level = item.level,
                           .quality = item.quality,
                           .effectiveLevel = items::Level(level),
                           .matchItemId = Guid::random().text(),
                           .nonNft = item.nonNft};
    if (!type || !type->equipmentData) return result;
    auto& data = *type->equipmentData;
    int quality = item.quality < 0
                      ? -1
                      : std::clamp(item.quality + int(std::ceil(boosts.of(GemAttribute::Quality) * 255)), 0, 255);
    result.ancientPower = withQuality(catalogue, data.ancientPower, Attribute::AncientPower, quality);
    result.hitpoints =
        boosts.apply(withQuality(catalogue, data.hitpoints, Attribute::Hitpoints, quality), GemAttribute::Hitpoints);
    result.attack = boosts.apply(withQuality(catalogue, data.attack, Attribute::Attack, quality), GemAttribute::Attack);
    result.defense =
        boosts.apply(withQuality(catalogue, data.defense, Attribute::Defense, quality), GemAttribute::Defense);
    result.selfHeal = boosts.apply(data.selfHeal, GemAttribute::Selfheal);
    result.lifesteal = data.lifeSteal * (1 + boosts.of(GemAttribute::Lifesteal));
    result.crit = data.critical * (1 + boosts.of(GemAttribute::Critical));
    result.accuracy = data.accuracy;
    return result;
}

// Whoever wears nothing wears what everybody starts with; "+" is the improved one.
wire::NakamaItem starterItem(const Catalogue& catalogue, PawnType class_, items::Category slot, bool isImproved) {
    const wire::NakamaItemType* found = nullptr;
    for (auto& type : catalogue.itemTypes)
        if (type.rarity == items::Rarity::Common && type.pawnType == class_ && type.category == slot
            && (!found || isImproved))
            found = &type;
    if (!found) throw std::runtime_error("there is no starter item for this class and slot");
    return {.nft = "", .type = found->nftType, .level = found->level, .quality = -1, .nonNft = true};
}

}

std::vector<wire::GameplayPawn> armyOf(const World& world, const std::string& userId, wire::ArmoryType armory) {
    std::vector<wire::GameplayPawn> army;
    auto& has = *world.belongings.find(userId);
    auto& catalogue = world.catalogue();
    auto rank = world.account(userId).profile.currentRank;
    auto* pawns = has.armories.find(armory);
    if (!pawns || pawns->empty()) pawns = has.armories.find(wire::ArmoryType::Ranked);
    if (!pawns) return army;

    for (auto& from : *pawns) {
        wire::GameplayPawn pawn{.id = from.id, .isCore = from.isCore, .type = from.type, .heroId = from.heroId};
        for (auto& [slot, id] : from.equipment) {
            auto owned = std::ranges::find(has.items, id, &wire::NakamaItem::nft);
            Boosts boosts;
            if (auto* sockets = has.sockets.find(id); sockets && owned != has.items.end()) {
                pawn.sockets.set(id, *sockets);
                for (auto& gem : has.gems) {
                    if (std::ranges::find(*sockets, gem.nft) == sockets->end()) continue;
                    pawn.gems.push_back(gem);
                    if (auto* type = catalogue.find(gem.type, gem.level); type && type->gemData)
                        boosts.sums.slot(type->gemData->attribute) += type->gemData->boost;
                }
            }
            auto item =
                matchItem(world, owned != has.items.end() ? *owned : starterItem(catalogue, from.type, slot, id == "+"),
                          rank, boosts);
            pawn.equipment.set(slot, item.matchItemId);
            pawn.ancientPower += item.ancientPower;
            pawn.maxHitpoints += item.hitpoints;
            pawn.attack += item.attack;
            pawn.defense += item.defense;
            pawn.selfHeal += item.selfHeal;
            pawn.lifesteal += item.lifesteal;
            pawn.accuracy += item.accuracy;
            pawn.critical += item.crit;
            pawn.items.push_back(std::move(item));
        }
        auto hero = std::ranges::find(has.heroes, from.heroId, &heroes::Hero::id);
        if (hero != has.heroes.end()) {
            auto& definition = catalogue.hero(hero->heroType);
            auto numbers = definition.GetAttributes(hero->level).numbers();
            pawn.name = hero->name;
            pawn.nftId = hero->nftId;
            pawn.level = hero->level;
            pawn.exp = hero->exp;
            pawn.heroType = hero->heroType;
            pawn.ancientPower += numbers.ancientPower;
            pawn.maxHitpoints += numbers.hitpoints;
            pawn.attack += numbers.attack;
            pawn.defense += numbers.defense;
            pawn.selfHeal += numbers.selfHeal;
            pawn.lifesteal += numbers.lifeSteal;
            pawn.accuracy += numbers.accuracy;
            pawn.critical += numbers.critical;
            for (auto& [level, skill] : definition.skills())
                if (level <= hero->level) pawn.skills.push_back(skill);
        }
        pawn.hitpoints = pawn.maxHitpoints;
        pawn.range = pawn.maxRange = catalogue.classOf(from.type).range;
        for (auto type : {PawnType::Knight, PawnType::Archer, PawnType::Mage, PawnType::Cleric})
            pawn.typeBonus.set(type,
                               wire::StrongAgainst(from.type) == type && from.type != type ? catalogue.typeBonus : 1);
        army.push_back(std::move(pawn));
    }
    return army;
}

std::vector<wire::ArmoryMessage> faultsOf(const World& world, const std::string& userId, wire::ArmoryType type) {
    std::vector<wire::ArmoryMessage> faults;
    auto* army = world.belongings.find(userId)->armories.find(type);
    std::size_t core = 0, support = 0;
    if (army)
        for (auto& pawn : *army) ++(pawn.isCore ? core : support);
    if (core < coreSize) faults.push_back({wire::ArmoryErrorCodes::NotEnoughPawns});
    if (core > coreSize) faults.push_back({wire::ArmoryErrorCodes::TooManyPawns});
    if (support > std::size_t(world.catalogue().gameplay.maxPawnsInArmory))
        faults.push_back({wire::ArmoryErrorCodes::TooManySupportPawns});
    return faults;
}

}
