#pragma once

#include "game/Core/Items/ItemSubsystem.h"
#include "game/Kit/Items/DustController.h"
#include "game/Kit/Items/ItemPools.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Popups/Popup.h"

namespace tindlewick::inventory {

using items::Item, player::PopupResult;

/// Asks before things become dust, and tells how much of it.
class InventoryDustItemsController : public Component {
public:
    Promise<PopupResult> Open(std::vector<Item> items);
    Task<> Confirm();

private:
    Asset<items::ItemSubsystem> _itemSubsystem;
    Ref<items::DustController> _dustController;
    Ref<Text> _titleText;
    Ref<items::UniversalItemElement> _item;
    Ref<loading::Loadable> _destroyButtonLoadable;
    LocalizedString _singularTitle, _pluralTitle;
    FIELDS(_itemSubsystem, _dustController, _titleText, _item, _destroyButtonLoadable, _singularTitle, _pluralTitle)
    OPERATIONS(Confirm)
    std::vector<Item> _items;
};

/// What the dashboards know of it, from one item to hundreds at once.
void reportDust(const items::ItemSubsystem& store, const std::vector<Item>& items, bool isMulti);

std::vector<std::string> idsOf(const std::vector<Item>& items);

}
