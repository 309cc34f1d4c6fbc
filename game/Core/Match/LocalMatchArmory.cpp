/*
 * Turns an army written by hand in an asset into the pawns that a match takes from a server. On
 * loading, gaps in the pawns are filled and what remains wrong is gathered into one error, so the
 * conversion can count on complete equipment. Later ToGameplayPawnsFor makes a pawn of each entry,
 * with its items, gems, sockets and the attributes summed from them. Ids are drawn anew on every
 * conversion, so two armies from the same asset share none of them by design.
 */
#include "game/Core/Match/LocalMatchArmory.h"

#include "engine/base/Enums.h"
#include "engine/base/Random.h"
#include "protocol/Faces.h"

namespace tindlewick::match {

DATA_ASSET(LocalMatchArmory, DataAsset)

using items::Category, items::Level, items::NftType, items::Rarity, wire::PawnType;

namespace {

// Repair goes through these, so a pawn has something in each of the five after loading.
constexpr Category slots[] = {Category::Weapon, Category::Head, Category::Chest, Category::Legs, Category::Feet};
constexpr PawnType fighters[] = {PawnType::Knight, PawnType::Archer, PawnType::Mage, PawnType::Cleric};
constexpr const char* collection = "Local Armory";

Guid newId() { return Guid::random(Application::current().random()); }

// None marks a type that can't be in an armory; Repair and ValidationMessage both go by it.
heroes::HeroType heroOf(PawnType type) {
    using enum heroes::HeroType;
    switch (type) {
    case PawnType::Knight: return MercenaryKnight;
    case PawnType::Archer: return MercenaryArcher;
    case PawnType::Mage: return MercenaryMage;
    case PawnType::Cleric: return MercenaryCleric;
    default: return None;
    }
}

// Gives an empty text when nothing is wrong. An empty socket is no fault, and for the rest the
// check goes by the name of the enum value, which must begin with Gem and contain the name of the
// item's rarity.
std::string gemFault(NftType gem, Rarity rarity) {
    auto name = nameOf(gem);
    if (gem == NftType::None) return "";
    if (!name.starts_with("Gem")) return fmt::format("Select gem type '{}' is not a valid gem.", name);
    if (name.find(nameOf(rarity)) == name.npos)
        return fmt::format("Select gem type '{}' does not adhere to the rarity restrictions.", name);
    return "";
}

}

// ---- items -------------------------------------------------------------------------------------------------------
LocalMatchArmory::Item LocalMatchArmory::Item::Broken(PawnType class_, Category slot) {
    // Carries no level, since ValidationMessage refuses a broken item that has one.
    return {.type = items::GetItemType(class_, slot, Rarity::Common).identifier.type, .nonNft = true};
}

// Goes by the names of the enum values, so renaming one changes what is valid. The chain stops at
// the first fault of the item itself: the type must be chosen, be equipment, have a level unless
// it is broken, and then name both the class and the slot.
std::string LocalMatchArmory::Item::ValidationMessage(PawnType class_, Category slot) const {
    auto name = nameOf(type);
    bool isBroken = name.find("Broken") != name.npos;
    std::string fault;
    if (type == NftType::None) fault = "A valid item type must be selected.";
    else if (name.starts_with("Gem") || name.starts_with("Pet") || name.starts_with("Misc"))
        fault = fmt::format("Select type '{}' is not a valid equipment item.", name);
    else if (isBroken && level != Level::None)
        fault = fmt::format("Select type '{}' is broken, but level is selected. Broken items have no level.", name);
    else if (!isBroken && level == Level::None)
        fault = fmt::format(
            "Select type '{}' is not broken, but level is not selected. Non-broken items must have a level.", name);
    else if (name.find(nameOf(class_)) == name.npos)
        fault = fmt::format("Selected type '{}' is not a valid item for the type '{}'.", name, nameOf(class_));
    else if (name.find(nameOf(slot)) == name.npos)
        fault = fmt::format("Selected type '{}' is not a valid item for the category '{}'.", name, nameOf(slot));

    // The gems are looked at even when the item already has a fault, and their messages follow on
    // lines of their own. One item can thus report up to three faults.
    if (CanHaveGems())
        for (auto gem : {firstGemType, secondGemType})
            if (auto message = gemFault(gem, items::GetRarity(type)); !message.empty())
                fault += (fault.empty() ? "" : "\n") + message;
    return fault;
}

Level LocalMatchArmory::Item::EffectiveLevel(wire::Rank rank) const {
    return items::EffectiveLevel(items::ItemTypeIdentifier{type, level}, rank);
}

items::AttributeStack LocalMatchArmory::Item::GetAttributes(wire::Rank rank, const items::ItemSubsystem& items) const {
    std::vector<items::ItemTypeIdentifier> gems;
    // Gems written into an item that can't have any add nothing to its attributes.
    if (CanHaveGems()) gems = {{firstGemType, firstGemLevel}, {secondGemType, secondGemLevel}};
    auto effective = EffectiveLevel(rank);
    // The asset holds quality as a normalized share, while the attribute tables and the match item
    // want points.
    int points = items::QualityStatics::NormalizedPercentageToPoints(quality);
    return *items.GetAttributeStack({type, effective}, points, nonNft, gems, effective);
}

// Both levels go along: the one written in the asset, and the one that counts at this rank. The
// attributes are reckoned from the latter.
wire::MatchItem LocalMatchArmory::Item::ToMatchItem(wire::Rank rank, const items::ItemSubsystem& items) const {
    wire::MatchItem item{.nft = newId().text(),
                         .collection = collection,
                         .nonce = -1,
                         .type = type,
                         .level = level,
                         .quality = items::QualityStatics::NormalizedPercentageToPoints(quality),
                         .effectiveLevel = EffectiveLevel(rank),
                         .matchItemId = newId().text(),
                         .nonNft = nonNft};
    // Set last, on the finished record, from the same rank that gave the effective level.
    item.set(GetAttributes(rank, items).numbers());
    return item;
}

std::vector<wire::NakamaItem> LocalMatchArmory::Item::GetGems(wire::Rank rank) const {
    std::vector<wire::NakamaItem> gems;
    // An empty socket is left out, so the list holds none, one or two gems. Their level is already
    // the one that counts at the rank.
    for (auto [gem, gemLevel] : {std::pair(firstGemType, firstGemLevel), std::pair(secondGemType, secondGemLevel)})
        if (gem != NftType::None)
            gems.push_back({.nft = newId().text(),
                            .collection = collection,
                            .nonce = -1,
                            .type = gem,
                            .level = items::EffectiveLevel(gemLevel, rank)});
    return gems;
}

// ---- pawns -------------------------------------------------------------------------------------------------------
void LocalMatchArmory::Pawn::Repair() {
    // Left as it is, so that ValidationMessage finds the wrong type and Loaded reports it.
    if (heroOf(type) == heroes::HeroType::None) return;    // to be refused
    if (hero == heroes::HeroType::None) hero = heroOf(type);
    // Only slots without an entry get a broken item; a wrong item that was put there stays and is
    // reported.
    for (auto slot : slots)
        if (!equipment.contains(slot)) equipment.set(slot, Item::Broken(type, slot));
    // Filled only when nothing at all was given. A map with a single type in it is taken as meant
    // and gets no further entries.
    if (typeBonus.empty())
        for (auto other : fighters) typeBonus.set(other, 1);
}

std::string LocalMatchArmory::Pawn::ValidationMessage() const {
    if (heroOf(type) == heroes::HeroType::None)
        return fmt::format("'{}' is not a valid armory pawn type.", nameOf(type));
    std::string faults;
    int count = 0;
    // Counts items, not faults: a helmet with a wrong level and a wrong gem adds 1 to the number
    // and two lines to the text.
    for (auto& [slot, item] : equipment)
        if (auto fault = item.ValidationMessage(type, slot); !fault.empty()) ++count, faults += '\n' + fault;
    return count ? fmt::format("Contains {} invalid items in equipment. Please check.{}", count, faults) : "";
}

wire::GameplayPawn LocalMatchArmory::Pawn::ToGameplayPawn(wire::Player player, wire::Rank rank,
                                                          const config::ConfigSubsystem& config,
                                                          const items::ItemSubsystem& items) const {
    // The pawn stands on no square yet, hence the invalid coordinates. The range of the asset
    // serves as both the present and the greatest one.
    wire::GameplayPawn pawn{.coordinates = board::BoardCoordinates::Invalid,
                            .id = newId(),
                            .isCore = isCore,
                            .name = name,
                            .type = type,
                            .player = player,
                            .range = range,
                            .maxRange = range,
                            .typeBonus = typeBonus,
                            .skills = skills,
                            .nftId = newId().text(),
                            .level = level,
                            .exp = float(exp),
                            .heroType = hero};
    for (auto& [slot, item] : equipment) {
        pawn.items.push_back(item.ToMatchItem(rank, items));
        // Equipment points to an item by its matchItemId, but sockets are keyed by its nft; the
        // two ids are drawn separately and can't stand in for each other.
        pawn.equipment.set(slot, pawn.items.back().matchItemId);
        // Makes an entry even for an item without gems, whose list then stays empty.
        auto& socketed = pawn.sockets.slot(pawn.items.back().nft);
        for (auto& gem : item.GetGems(rank)) {
            socketed.push_back(gem.nft);
            pawn.gems.push_back(gem);
        }
    }
    // With no gem on the whole pawn the empty lists go too. With one gemmed item among five, the
    // other four keep their empty lists.
    if (pawn.gems.empty()) pawn.sockets.clear();

    // Has to follow the loop, as it sums the attributes of the items gathered there.
    pawn.set(items::AggregateAttributes(pawn.items, config.server().itemCalculationConstants).numbers());
    return pawn;
}

// ---- the army ----------------------------------------------------------------------------------------------------
void LocalMatchArmory::Loaded() {
    std::string faults;
    int count = 0;
    for (auto& pawn : _pawns) {
        // Repaired before it is judged, so that a missing item or hero isn't held against the
        // pawn.
        pawn.Repair();
        if (auto fault = pawn.ValidationMessage(); !fault.empty()) ++count, faults += '\n' + pawn.name + ": " + fault;
    }
    // Thrown after the last pawn, so the author of the asset sees the faults of the whole army at
    // once. As above, the number is that of pawns and not of their faults.
    if (count)
        throw AuthoringError(fmt::format("{}: Contains {} invalid pawns. Please check.{}", path(), count, faults));
}

std::vector<wire::GameplayPawn> LocalMatchArmory::ToGameplayPawnsFor(wire::Player player, wire::Rank rank,
                                                                     const config::ConfigSubsystem& config,
                                                                     const items::ItemSubsystem& items) const {
    std::vector<wire::GameplayPawn> army;
    // Kept by pawn type and for this army alone, so a knight is compared with knights but not with
    // archers or with the other side.
    Map<PawnType, heroes::Likenesses> likenesses;
    for (auto& pawn : _pawns) {
        // A reference into the pawn just added, so an id drawn again below lands in the pawn
        // itself. It holds until the next pawn is added, which may move the vector.
        auto& id = army.emplace_back(pawn.ToGameplayPawn(player, rank, config, items)).id;
        auto& others = likenesses.slot(pawn.type);
        while (!others.isRarest(id.text())) id = newId();
        // Added only once the id is settled; those that were refused on the way leave no trace for
        // later pawns.
        others.add(id.text());
    }
    return army;
}

}
