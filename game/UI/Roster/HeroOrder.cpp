/*
 * Keeps the chosen hero order as JSON in the profile preferences and sorts hero lists by it. The
 * one-argument SortHeroes loads the stored order and hands it to the other overload, or returns
 * the list unchanged when there is none.
 */
#include "game/UI/Roster/HeroOrder.h"

#include "engine/base/Json.h"
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Profile/ProfileSubsystem.h"

namespace tindlewick::roster {

static constexpr const char* sortKey = "SORT_HEROES";
static profile::ProfilePrefs& prefs() { return library().single<profile::ProfileSubsystem>().prefs(); }

std::optional<SortModeDefinition> StoredHeroOrder() {
    auto stored = prefs().TryGetString(sortKey);
    std::optional<SortModeDefinition> order;
    // The order stays empty unless parsing finishes.
    if (stored) guarded([&] { order = fromJson<SortModeDefinition>(*stored); });
    return order;
}

void StoreHeroOrder(SortModeDefinition order) { prefs().SetString(sortKey, toJson(order)).forget(); }

Heroes SortHeroes(Heroes heroes, SortKey key, SortDirection direction) {
    auto value = [key](const std::shared_ptr<Hero>& hero) {
        if (key == SortKey::Level) return hero->level;
        auto& armory = library().single<armory::ArmorySubsystem>();
        auto* pawn = armory.GetArmoryPawnByHeroId(hero->id);
        return armory.GetAncientPower(pawn ? *pawn : wire::ArmoryPawn{.heroId = hero->id});    // as his card tells it
    };
    // The projection above treats each key but Level as power, so other keys must leave here.
    if (key != SortKey::Level && key != SortKey::AP) return heroes;
    // Stable in both directions: levels 3, 5, 3 descending become 5, 3, 3, with the first 3 still
    // ahead.
    if (direction == SortDirection::Ascending) std::ranges::stable_sort(heroes, {}, value);
    else std::ranges::stable_sort(heroes, std::greater{}, value);
    return heroes;
}

Heroes SortHeroes(Heroes heroes) {
    auto order = StoredHeroOrder();
    return order ? SortHeroes(std::move(heroes), order->sortKey, order->direction) : heroes;
}

}
