/*
 * Picks the starting level among the items of one type and keeps the badges and visibility of the
 * tabs up to date. Init chooses a level, Recount keeps the current one while it still has items,
 * and both end in Count, whose result setOffered combines with the caller's wish.
 */
#include "game/UI/Inventory/LevelTabs.h"

namespace tindlewick::inventory {

COMPONENT(kit::TabController<Level>, Component)
COMPONENT(InventoryLevelTabController, kit::TabController<Level>)

std::vector<items::ItemTypeIdentifier> allLevelsOf(items::NftType type) {
    std::vector<items::ItemTypeIdentifier> identifiers;
    for (auto level : levels) identifiers.push_back({type, level});
    return identifiers;
}

void InventoryLevelTabController::Init(items::NftType type) {
    // What can be traded comes first; who has only other things still begins where they are.
    auto owned = _itemSubsystem->GetNFTItemsByIdentifiers(allLevelsOf(type), false, false, false);
    if (owned.empty()) owned = _itemSubsystem->GetNFTItemsByIdentifiers(allLevelsOf(type), false, false, true);
    const auto best = std::ranges::max_element(owned, {}, [](auto& item) { return item.identifier.level; });
    // With nothing owned, max_element gives end, which must not be dereferenced.
    ChangeTo(best == owned.end() ? Level::One : best->identifier.level);
    Count(type);
}

void InventoryLevelTabController::Recount(items::NftType type) {
    if (_itemSubsystem->GetNFTItemsByIdentifier({type, GetCurrentKey()}, true, false).empty()) return Init(type);
    // The key hasn't changed, but firing it again lets listeners renew what they show for it.
    FireChangeKey(GetCurrentKey());
    Count(type);
}

void InventoryLevelTabController::Count(items::NftType type) {
    int owned = 0;
    for (auto& [level, badge] : _indicatorConfig) {
        const auto count = _itemSubsystem->GetNFTItemsByIdentifier({type, level}, true, false).size();
        SetActiveSafe(badge->object().parent(), count > 0);
        badge->Init(int(count));
        owned += count > 0;
    }
    // Items at levels Two and Four give 2 and thus a choice; three items at level Two give only 1.
    _isChoice = owned > 1;
    setOffered(_isOffered);
}

void InventoryLevelTabController::setOffered(bool isOffered) {
    _isOffered = isOffered;
    SetActiveSafe(&object(), _isOffered && _isChoice);
}

}
