#pragma once

#include "engine/widgets/Toggle.h"
#include "game/Core/Items/ItemSubsystem.h"
#include "game/Kit/Items/MergeItemController.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/UI/Inventory/BatchProgress.h"
#include "game/UI/Inventory/Wardrobe.h"

namespace tindlewick::inventory {

/// All that can be merged at once, three by three. Its player leaves out what he wants to keep.
class InventoryMultiMergeController : public Component {
public:
    /// Undershoot allows partners that lower the quality, overshoot some that are too good for it.
    static Task<> Open(std::shared_ptr<items::Filter> filter, bool undershoot, bool overshoot);
    void Init(std::shared_ptr<items::Filter> currentFilter, bool undershoot, bool overshoot);
    Task<> Reload();
    Task<> StartMerge();

private:
    static constexpr std::size_t mostInOneRequest = 20;

    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<Wardrobe> _wardrobe;
    Ref<items::MergeItemGridController> _gridController;
    Ref<SceneObject> _loadingContainer, _mergingItemsContainer;
    Ref<Toggle> _toggleUndershoot, _toggleOvershoot;
    Ref<BatchProgress> _progress;
    Ref<loading::Loadable> _mergeLoadable;
    FIELDS(_itemSubsystem, _wardrobe, _gridController, _loadingContainer, _mergingItemsContainer, _toggleUndershoot,
           _toggleOvershoot, _progress, _mergeLoadable)
    OPERATIONS(Reload, StartMerge)

    std::shared_ptr<items::Filter> _currentFilter;
    Latest _loading;
};

/// What of it can be merged, three by three: neither worn nor with gems in it.
std::vector<items::MergeMatch> Mergeable(const items::Filter& filter, const items::ItemSubsystem& itemSubsystem,
                                         const Wardrobe& wardrobe, bool undershoot, bool overshoot);

}
