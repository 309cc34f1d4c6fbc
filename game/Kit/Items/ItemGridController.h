#pragma once

#include "game/Core/Items/Filter.h"
#include "game/Kit/Items/ItemPools.h"

namespace tindlewick::items {

struct ItemViewController {
    Pin<ItemView> itemView;
    Ref<ItemController> itemController;    ///< its card; none while it can't be seen
};

/// A list of items that scrolls, with cards only for those that can be seen. Its first cards pop in one after another.
///
///     _grid->Initialize(views);      // views: ItemViews
class ItemGridController : public kit::PooledGridController<Pin<ItemView>, ItemViewElement> {
public:
    using PooledGridController::Initialize;
    void Initialize() override;
    void Initialize(ItemViews views, const Filter& filter);    ///< if that has left none, the list says so
    void Reset() { _alreadyInitialized = false; }              ///< the next ones pop in again

    std::optional<ItemViewController> GetItemViewControllerByNFTId(const std::string& nftId) const;
    std::optional<ItemViewController> GetItemViewControllerByItemTypeIdentifier(ItemTypeIdentifier identifier) const;
    Task<> ScrollToItemByNftId(std::string nftId, float duration, Ease ease = Ease::OutCubic);
    /// Nothing when its card can be seen.
    Task<> ScrollToItemByItemTypeIdentifier(ItemTypeIdentifier identifier, float duration, Ease ease = Ease::OutCubic);
    void RemoveItemsByNftIds(const std::vector<std::string>& nftIds);    ///< shown by the next Initialize
    std::vector<ItemEquipmentController*> VisibleEquipmentControllers() const;

protected:
    ItemViewElement& GetNext() override;
    void Return(ItemViewElement& element) override;

private:
    template <class Is> std::optional<ItemViewController> lookUp(Is is) const;
    template <class Is> int indexOf(Is is) const;
    void HandleBound(const Pin<ItemView>& view) override;
    void HandleItemClick(Ref<ItemView> itemView);

    Maybe<SceneObject> _waiting;                                     // shown until the first entries come
    Maybe<SceneObject> _scrollView, _noItemsLabel, _noMatchLabel;    // then one of these
    float _itemAnimationDuration = 0.03f;
    bool _selectMultiple = true;
    // Which cards it has, the first entry decides: equipment has others. Without these two it's its template.
    Asset<SceneObject> _equipmentTemplate, _itemTemplate;
    FIELDS(_waiting, _scrollView, _noItemsLabel, _noMatchLabel, _itemAnimationDuration, _selectMultiple,
           _equipmentTemplate, _itemTemplate)

    Ref<ItemView> _currentItem;    // the one that is selected, where it can only be one
    bool _alreadyInitialized = false, _isFiltered = false;
};

}
