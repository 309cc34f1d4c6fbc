/*
 * Turns the fields of an ItemSample into an ItemView when it is created and hands that to the
 * ItemViewElement beside it; a click flips the view's selected flag.
 */
#include "game/UI/Kit/Showcase.h"

namespace tindlewick::kit {

COMPONENT(shared::TabController<ShowcaseTab>, Component)
COMPONENT(ShowcaseTabs, shared::TabController<ShowcaseTab>)
COMPONENT(ItemSample, Component)

void ItemSample::Created() {
    using namespace items;
    auto view = Create<ItemView>();
    view->item.itemType = _item.itemType();
    view->item.nftItem.identifier = view->item.itemType.identifier;
    view->item.nftItem.quality = _item.qualityPoints();
    // A count of 0 or 1 shows a single item; 3 shows a group with its number and details.
    view->isGroup = view->showItemCount = _count > 1;
    view->showItemDetails = view->isGroup || _disabled;
    view->itemCount = _count;
    view->selected = _selected, view->checkable = view->checked = _checked, view->disabled = _disabled;
    for (auto gem : _gems) view->gems.push_back(Item{ItemType::From(gem, Level::None), {}});
    view->OnItemClicked.add(this, [](Ref<ItemView> view) { view->selected = !view->selected; });
    find<ItemViewElement>()->setData(view);
}

}
