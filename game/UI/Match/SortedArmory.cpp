/*
 * Sorts pawns by the order stored in the profile's preferences for the armory that belongs to the
 * match mode. It returns false and leaves the pawns as they were when nothing is stored or the
 * stored text can't be read.
 */
#include "game/UI/Match/SortedArmory.h"

#include "engine/base/Enums.h"
#include "engine/base/Json.h"
#include "game/Core/Communication/Types/Progress.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/UI/Shared/SortButtons.h"

namespace tindlewick::hud {

using shared::SortDirection, shared::SortKey;

bool SortLikeArmory(std::vector<wire::GameplayPawn>& pawns, match::Match& match) {
    auto armory =
        match.mode() == match::GameMode::BattleTower ? wire::ArmoryType::BattleTowerAttack : wire::ArmoryType::Ranked;
    auto stored = library().single<profile::ProfileSubsystem>().prefs().TryGetString(
        fmt::format("SORT_ARMORY_{}", nameOf(armory)));
    if (!stored) return false;
    shared::SortModeDefinition order;
    if (!guarded([&] { order = fromJson<shared::SortModeDefinition>(*stored); })) return false;
    // Stable both ways, so pawns with equal values keep the order in which they came.
    auto by = [&](auto value) {
        if (order.direction == SortDirection::Ascending) std::ranges::stable_sort(pawns, {}, value);
        else std::ranges::stable_sort(pawns, std::greater{}, value);
    };
    // Any other sort key moves nothing, yet the result is still true.
    if (order.sortKey == SortKey::Level) by(&wire::GameplayPawn::level);
    if (order.sortKey == SortKey::AP) by(&wire::GameplayPawn::ancientPower);
    return true;
}

}
