/*
 * Works out which core pawns of the ranked army gain by which things, and puts them on. growth
 * weighs a change in attributes, and gainOf sets it against the change in power. FittingsOf uses
 * both to hand out the player's free things one by one, Improving and HeroesToDress build on that,
 * and Compare judges a single thing that he needn't own. All of these only reckon on copies; PutOn
 * alone changes pawns, and checks anew what still holds by then.
 */
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Items/MatchItems.h"
#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::armory {

using items::Attribute;

// Power isn't among them: it grows with all of them, and says of none how much. Accuracy isn't either: every blow
// lands.
static constexpr Attribute felt[] = {Attribute::Attack,   Attribute::Hitpoints, Attribute::Defense,
                                     Attribute::Critical, Attribute::Lifesteal, Attribute::Selfheal};

/// How much of a hero's strength a change is: a tenth more attack is worth as much as a tenth more hit points.
static float growth(Attribute attribute, const items::IAttributeHolder& before, const items::IAttributeHolder& after) {
    const float old = before.GetAttributeValue(attribute).fine, now = after.GetAttributeValue(attribute).fine;
    // Percentages are compared by their points: from 5 to 8 is 0.03.
    if (items::GetAttributeType(attribute) == items::AttributeType::Percentage) return (now - old) / 100;
    // Others are measured against the old value: from 200 to 220 is 0.1. Selfheal is measured
    // against 100 whatever it was, so 10 to 15 is 0.05. The floor of 1 keeps an old value of 0
    // from dividing by zero.
    return (now - old) / std::max(attribute == Attribute::Selfheal ? 100.f : old, 1.f);
}

static float growth(const items::IAttributeHolder& before, const items::IAttributeHolder& after) {
    float sum = 0;
    // Losses count against gains: 0.1 more attack with 0.04 less defense makes 0.06.
    for (auto attribute : felt) sum += growth(attribute, before, after);
    return sum;
}

// Power is what a player sees of his hero: less of it is no gain, and with as much of it only what is felt in a fight.
static float gainOf(const items::AttributeSet& before, const items::AttributeSet& after) {
    constexpr float felt = 0.03f;
    const float sum = growth(before, after);
    const int power = after.values.ancientPower - before.values.ancientPower;
    // With more power the sum counts as it is. With equal power 0.02 becomes 0 and 0.04 stays;
    // with less power 0.5 becomes 0, while a loss of 0.1 stays a loss.
    return power > 0 || (power == 0 && sum >= felt) ? sum : std::min(sum, 0.f);
}

static constexpr float noticed = 0.001f;    // a smaller change is none

std::vector<Fitting::Gain> Fitting::Gains() const {
    std::vector<Gain> gains;
    for (auto attribute : felt)
        if (growth(attribute, before, after) > 0)
            gains.push_back({attribute, before.GetAttributeValue(attribute), after.GetAttributeValue(attribute)});
    std::ranges::stable_sort(gains, std::greater(),
                             [&](const Gain& gain) { return growth(gain.attribute, before, after); });
    return gains;
}

std::vector<Fitting> ArmorySubsystem::FittingsOf(std::vector<items::Item> things) const {
    std::vector<Fitting> fittings;
    for (auto& pawn : GetPawns(ArmoryType::Ranked))
        if (pawn.isCore && !IsEmptyArmoryPawn(pawn)) fittings.push_back({pawn, {}, attributesOf(pawn), {}});
    // after begins as before, so the first thing is measured against what he wears now and each
    // later one against what he was given already.
    for (auto& fitting : fittings) fitting.after = fitting.before;

    // A reward is told before the thing has an id: the same one among his own stands for it, each for one. What is told
    // twice is one thing all the same.
    const auto worn = wornBy(GetPawns(ArmoryType::Ranked));
    auto own = _itemSubsystem->GetEquipment();
    // What is left is free to give: nobody in the ranked army wears it.
    std::erase_if(own, [&](auto& item) { return std::ranges::count(worn, item.nftItem.id); });
    for (auto& thing : things) {
        auto same = std::ranges::find(own, thing.nftItem.id, [](auto& item) { return item.nftItem.id; });
        const bool isHis = _itemSubsystem->GetItemByNFTId(thing.nftItem.id, true).has_value();
        // Only a thing whose id the player doesn't know may be matched by type and quality; a
        // known id means just that item.
        if (same == own.end() && !isHis)
            same = std::ranges::find_if(own, [&](auto& item) {
                return item.itemType.identifier == thing.itemType.identifier
                       && item.nftItem.quality == thing.nftItem.quality;
            });
        if (same == own.end()) {
            // His, but no longer free: it is worn, or an earlier entry has taken it. Told A twice,
            // the first A takes it out of own and the second ends here; without an id it is
            // dropped below.
            if (isHis) thing.nftItem.id.clear();
            continue;
        }
        thing = *same;
        own.erase(same);
    }
    std::erase_if(things, [&](const items::Item& thing) {
        auto& id = thing.nftItem.id;
        return !items::ItemSubsystem::TypeIsEquipment(thing.itemType.identifier.type) || id.empty()
               || _itemSubsystem->ItemIsPending(id) || std::ranges::count(worn, id);
    });
    // The best things are handed out first: level decides, then rarity, then quality.
    std::ranges::stable_sort(things, [](const items::Item& a, const items::Item& b) {
        auto rank = [](const items::Item& it) {
            return std::tuple(it.itemType.identifier.level, it.itemType.rarity, it.nftItem.quality);
        };
        return rank(a) > rank(b);
    });

    // The cap holds for the core alone. If the army is already above it, room is negative and
    // nobody gets anything, since a thing that lowers power is never a gain.
    int room = GetAncientPowerCap() - GetCurrentArmoryAp(ArmoryType::Ranked, false);
    for (auto& thing : things) {
        Fitting* best = nullptr;
        float most = noticed;
        std::pair<ArmoryPawn, items::AttributeSet> dressed;
        for (auto& fitting : fittings) {
            if (fitting.pawn.type != thing.itemType.pawnType) continue;
            auto pawn = fitting.pawn;
            pawn.equipment.set(thing.itemType.category, thing.nftItem.id);
            const auto after = attributesOf(pawn);
            const float sum = gainOf(fitting.after, after);
            // With room for 10, a thing that adds 12 power to one pawn is passed over for him but
            // may still go to another to whom it adds 8. On a tie the earlier pawn keeps it.
            if (sum <= most || after.values.ancientPower - fitting.after.values.ancientPower > room) continue;
            best = &fitting, most = sum, dressed = {pawn, after};
        }
        if (!best) continue;
        // Must come before best->after is overwritten below, or the difference would be 0 and the
        // cap would no longer hold.
        room -= dressed.second.values.ancientPower - best->after.values.ancientPower;
        // A thing he was given earlier for the same slot gives way, and isn't offered to anybody
        // again.
        std::erase_if(best->things, [&](auto& other) { return other.itemType.category == thing.itemType.category; });
        best->things.push_back(thing);
        std::tie(best->pawn, best->after) = std::move(dressed);
    }
    std::erase_if(fittings, [](auto& fitting) { return fitting.things.empty(); });
    return fittings;
}

std::vector<Fitting> ArmorySubsystem::Improving(std::vector<items::Item> things) const {
    auto fittings = FittingsOf(std::move(things));
    // Gains looks from the first state to the last, so all his new things are judged together.
    std::erase_if(fittings, [](auto& fitting) { return fitting.Gains().empty(); });
    return fittings;
}

std::set<std::string> ArmorySubsystem::HeroesToDress() const {
    std::set<std::string> heroes;
    for (auto& fitting : Improving(_itemSubsystem->GetEquipment())) heroes.insert(fitting.pawn.heroId);
    return heroes;
}

std::optional<Comparison> ArmorySubsystem::Compare(const items::ItemType& type,
                                                   const items::AttributeStack& ownWorth) const {
    // The thing is weighed at the level that counts for the player's rank, like the worn ones
    // below; if there is no such stack, its own worth is used.
    const auto worth = _itemSubsystem->GetAttributeStack(ownWorth, countedLevel(type.identifier)).value_or(ownWorth);
    const int room = GetAncientPowerCap() - GetCurrentArmoryAp(ArmoryType::Ranked, false);
    std::optional<Comparison> best;
    for (auto& pawn : GetPawns(ArmoryType::Ranked)) {
        if (!pawn.isCore || pawn.type != type.pawnType || IsEmptyArmoryPawn(pawn)) continue;
        items::ItemAttributeAggregate own, other;
        std::optional<items::Item> worn;
        for (auto& item : items::GetItems(pawn, *_itemSubsystem)) {
            const auto stack = _itemSubsystem->GetAttributeStack(item, countedLevel(item.itemType.identifier));
            // An item without a stack enters neither sum and doesn't count as worn.
            if (!stack) continue;
            const bool isReplaced = item.itemType.category == type.category;
            if (isReplaced) worn = item;
            own = items::AggregateAttributes(own, *stack);
            other = items::AggregateAttributes(other, isReplaced ? worth : *stack);
        }
        if (!worn) {
            // With nothing in that slot, the default item is named as the one replaced. It adds
            // nothing to own, and the new thing is simply added to other.
            worn = _itemSubsystem->GetDefaultBrokenItem(pawn.type, type.category);
            other = items::AggregateAttributes(other, worth);
        }
        const auto hero = _heroesSubsystem->GetHeroById(pawn.heroId);
        const auto strengthOf = [&](const items::ItemAttributeAggregate& sum) -> items::AttributeSet {
            // The bonus is applied to the finished sum, and the hero comes after it, alike for
            // both sides so that they can be compared.
            const auto all = items::ApplyBlessedBonus(sum, _itemSubsystem->constants());
            if (hero && hero->definition) return items::AggregateAttributes(all, hero->GetAttributes());
            return all;
        };
        const auto before = strengthOf(own), after = strengthOf(other);
        float gain = gainOf(before, after);
        if (std::abs(gain) <= noticed) gain = 0;
        const bool isAllowed = after.values.ancientPower - before.values.ancientPower <= room;
        // An allowed gain goes before everything else: 0.1 that fits beats 0.4 that doesn't.
        // Without one the higher number wins, so a loss of 0.02 beats a loss of 0.1.
        const auto rank = [](bool isAllowed, float gain) { return std::pair(isAllowed && gain > 0, gain); };
        if (!best || rank(isAllowed, gain) > rank(best->isAllowed, best->gain)) best = {pawn, *worn, gain, isAllowed};
    }
    return best;
}

// Who has changed meanwhile keeps what else he wears now, and what somebody else has put on is his.
Task<bool> ArmorySubsystem::PutOn(std::vector<Fitting> fittings) {
    // Held until the end, so that other holders of a turn can't change a pawn between the reading
    // and the saving below.
    auto turn = co_await MyTurn();
    try {
        for (auto& fitting : fittings) {
            // The fitting may be old, so the pawn is taken from the army as it is now; one who has
            // left it is skipped.
            auto* held = First([&](auto& pawn) { return pawn.id == fitting.pawn.id; }, ArmoryType::Ranked);
            if (!held) continue;
            auto pawn = *held;
            // Read again for each pawn, because the Save before may have put things on.
            const auto worn = wornBy(GetPawns(ArmoryType::Ranked));
            for (auto& thing : fitting.things)
                if (auto& id = thing.nftItem.id;
                    !std::ranges::count(worn, id)
                    && _itemSubsystem->GetItemByNFTId(id))    // else it is still on its way
                    pawn.equipment.set(thing.itemType.category, id);
            co_await Save(std::move(pawn), ArmoryType::Ranked);
        }
        co_return true;
    } catch (const Cancelled&) { throw; } catch (const std::exception&) {
        player::playerMessages().ShowErrorMessage(std::current_exception());
    }
    // Pawns saved before the failure keep their new things; false only says that not all went
    // through.
    co_return false;
}

}
