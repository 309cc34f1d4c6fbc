/*
 * Looks up how ranks and commanders appear, and steps from one commander to the next. A key
 * without an entry gives an empty optional, an empty sprite or null, so callers have to check.
 */
#include "game/Kit/Standing/RanksConfig.h"

#include "engine/base/Collections.h"

namespace tindlewick::standing {

DATA_ASSET(RanksConfig, SingleAsset)
DATA_ASSET(CommanderConfig, SingleAsset)

template <class K, class T> static std::optional<T> entryOf(const Map<K, T>& map, K key) {
    auto* found = map.find(key);
    return found ? std::optional(*found) : std::nullopt;
}

std::optional<RankAppearance> RanksConfig::GetAppearance(wire::Rank rank) const { return entryOf(_appearances, rank); }
Sprite CommanderAppearance::GetRandomBattlePreviewImage(Location location) const {
    auto* images = battlePreviewImages.find(location);
    return images && !images->empty() ? RandomOf(*images, Application::current().random()) : Sprite();
}
std::optional<CommanderAppearance> CommanderConfig::GetAppearance(wire::CommanderType type) const {
    return entryOf(_appearances, type);
}
wire::CommanderType CommanderBeside(wire::CommanderType type, int by) {
    const int count = int(wire::CommanderType::Zevid) + 1;
    // Adding count keeps a step back from going below zero, as long as by is not under -count.
    // With None at 0 and five values, 4 and 1 give 10 % 5 = 0, so a second step lands on 1.
    auto step = [&](wire::CommanderType from) { return wire::CommanderType((int(from) + by + count) % count); };
    const auto next = step(type);
    return next == wire::CommanderType::None ? step(next) : next;
}
const SceneObject* CommanderConfig::GetDisplayPawn(wire::CommanderType type) const {
    auto* found = _displayPawns.find(type);
    return found ? &library().get(found->path) : nullptr;
}

}
