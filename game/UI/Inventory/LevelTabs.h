#pragma once

#include "game/Core/Items/ItemSubsystem.h"
#include "game/Kit/NotificationIndicator.h"
#include "game/Kit/TabController.h"

namespace tindlewick::inventory {

using items::Level;

/// The levels of one kind of item, each with how many of them there are. Only those that the player has, if there is a
/// choice at all, and if the list doesn't show all of them at once.
class InventoryLevelTabController : public kit::TabController<Level> {
public:
    void Init(items::NftType type);       ///< and chooses the highest one that the player has
    void Recount(items::NftType type);    ///< stays where he is, as long as he has something there
    void setOffered(bool isOffered);
    void ChangeTo(Level level) override {
        MoveToKeyTransform(level);
        FireChangeKey(level);
    }

private:
    void Count(items::NftType type);
    Asset<items::ItemSubsystem> _itemSubsystem;
    Map<Level, Ref<kit::NotificationIndicator>> _indicatorConfig;
    FIELDS(_itemSubsystem, _indicatorConfig)
    bool _isOffered = true, _isChoice = false;
};

/// Every level that a thing can have, without None.
inline constexpr Level levels[] = {Level::One, Level::Two, Level::Three, Level::Four, Level::Five};
std::vector<items::ItemTypeIdentifier> allLevelsOf(items::NftType type);

}
