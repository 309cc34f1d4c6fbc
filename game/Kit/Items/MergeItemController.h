/*
 * Holds the data and the widgets for choosing among possible merges. A MergeItemView carries the
 * items, their result and the choice; the grid hands such views to its elements, and these pass
 * them on to the controller of the row. The row writes the choice back into the shared view, where
 * the grid looks for it.
 */
#pragma once

#include "game/Core/Items/MergeCandidates.h"
#include "game/Kit/Items/ItemPools.h"

namespace tindlewick::items {

/// Three items that can become one, and whether they shall.
class MergeItemView : public Object {
public:
    MergeItemView(MergeMatch mergeItems, Item resultItem)
        : mergeItems(std::move(mergeItems)), resultItem(std::move(resultItem)) {}
    MergeMatch mergeItems;
    Item resultItem;
    bool selected = true;
};

/// Shows them in a row, with a mark to leave them out (see Kit/MergeRow).
class MergeItemController : public Component {
public:
    void Init(Pin<MergeItemView> mergeItemView);
    // Needs Init first, as it writes through the view. Kept there, the choice stays with its entry
    // when the row gets another one.
    void SetSelected(bool selected) { _mergeItemView->selected = selected; }
    const Pin<MergeItemView>& itemView() const { return _mergeItemView; }

private:
    void InitItemToMerge(const Item& item, ItemEquipmentController& controller);
    std::vector<Ref<ItemEquipmentController>> _itemsToMerge;
    Ref<ItemEquipmentController> _resultItem;
    Ref<Toggle> _selectedToggle;
    FIELDS(_itemsToMerge, _resultItem, _selectedToggle)
    OPERATIONS(SetSelected)
    Pin<MergeItemView> _mergeItemView;
};

class MergeItemElement : public kit::PooledElement<Pin<MergeItemView>> {
public:
    // The controller is looked up and used without a check, so a row needs both components.
    const Pin<MergeItemView>& data() const override { return find<MergeItemController>()->itemView(); }
    void setData(const Pin<MergeItemView>& view) override { find<MergeItemController>()->Init(view); }
};

class MergeItemGridController : public kit::PooledGridController<Pin<MergeItemView>, MergeItemElement> {
public:
    using PooledGridController::Initialize;
    void Initialize() override;
    std::vector<Pin<MergeItemView>> GetSelectedMergeItemViews() const;

private:
    Maybe<SceneObject> _noItemsLabel, _scrollView;    // one of them is shown
    FIELDS(_noItemsLabel, _scrollView)
};

}
