#pragma once

#include "game/UI/Items/ItemPools.h"
#include "game/UI/Shared/TabController.h"

namespace tindlewick::kit {

ENUM(ShowcaseTab, std::int32_t, Featured = 0, Chests, Crystals, SeasonPass, NobleHouses)

/// The tabs of the page that shows the parts of the interface: ./play --kit
class ShowcaseTabs : public shared::TabController<ShowcaseTab> {};

/// Lays an item on the card beside it. A click chooses it.
class ItemSample : public Component {
    void Created() override;
    items::ItemDefinition _item;
    int _count = 0;    // more than one: a group of this kind
    bool _selected = false, _checked = false, _disabled = false;
    std::vector<items::NftType> _gems;
    FIELDS(_item, _count, _selected, _checked, _disabled, _gems)
};

}
