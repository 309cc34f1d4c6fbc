/*
 * Sorts pawns by the order stored for an armory, and answers false, with the pawns untouched,
 * where none is stored or it can't be read.
 */
#include "game/Kit/Sides/SortedArmory.h"

#include "engine/base/Enums.h"
#include "engine/base/Json.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Kit/SortButtons.h"
#include "protocol/Armories.h"

namespace tindlewick::hud {

using kit::SortDirection, kit::SortKey;

bool SortLikeArmory(std::vector<wire::GameplayPawn>& pawns, match::Match& match) {
    // BattleTower takes the order of BattleTowerAttack, any other mode that of Ranked.
    auto armory =
        match.mode() == match::GameMode::BattleTower ? wire::ArmoryType::BattleTowerAttack : wire::ArmoryType::Ranked;
    auto stored = library().single<profile::ProfileSubsystem>().prefs().TryGetString(
        fmt::format("SORT_ARMORY_{}", nameOf(armory)));
    if (!stored) return false;
    kit::SortModeDefinition order;
    if (!guarded([&] { order = fromJson<kit::SortModeDefinition>(*stored); })) return false;
    // Stable both ways: pawns of equal value stay in the order they came in, which sorting upwards
    // and then reversing wouldn't keep.
    auto by = [&](auto value) {
        if (order.direction == SortDirection::Ascending) std::ranges::stable_sort(pawns, {}, value);
        else std::ranges::stable_sort(pawns, std::greater{}, value);
    };
    if (order.sortKey == SortKey::Level) by(&wire::GameplayPawn::level);
    if (order.sortKey == SortKey::AP) by(&wire::GameplayPawn::ancientPower);
    return true;
}

}
