/*
 * Offers the merges that a filter allows, as groups of three, and sends the selected groups off in
 * several requests. Init stores the filter and the two toggles, then Reload asks Mergeable for the
 * groups and fills the grid. StartMerge reads its triples back from that grid, so the grid's
 * selection is the only record of what shall be merged. A failed run goes back to Reload; a
 * finished one hides the grid and leaves the button off.
 */
#include "game/UI/Inventory/MultiMerge.h"

#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::inventory {

COMPONENT(InventoryMultiMergeController, Component)

using items::MergeItemView;

Task<> InventoryMultiMergeController::Open(std::shared_ptr<items::Filter> filter, bool undershoot, bool overshoot) {
    auto popup = co_await ui::UIInstancer::Instance()->SpawnPopup(player::PopupType::MergeAll);
    if (!popup) co_return;
    popup->find<InventoryMultiMergeController>()->Init(filter, undershoot, overshoot);
    co_await popup->Show();
}

// ---- what can be merged ------------------------------------------------------------------------------------------
void InventoryMultiMergeController::Init(std::shared_ptr<items::Filter> currentFilter, bool undershoot,
                                         bool overshoot) {
    _currentFilter = std::move(currentFilter);
    // Both toggles are set silently, as Init starts the one Reload that is needed itself.
    _toggleUndershoot->SetIsOnWithoutNotify(undershoot);
    _toggleOvershoot->SetIsOnWithoutNotify(overshoot);
    Reload().forget();
}

Task<> InventoryMultiMergeController::Reload() {
    co_await scope.join();
    co_await _loading.newest();
    SetActiveSafe(_loadingContainer, true);
    SetActiveSafe(_mergingItemsContainer, false);
    SetActiveSafe(&_gridController->object(), true);
    // Off until the new groups are known, so that no merge starts from the list being replaced.
    _mergeLoadable->find<Selectable>()->setInteractable(false);
    // Open calls Init before Show, so the first Reload gets here while the popup is still closed.
    co_await Until([this] { return find<popups::Popup>()->isOpen(); });
    co_await WaitFor::Frames(2);    // it can be seen that something happens
    std::vector<Pin<MergeItemView>> groups;
    for (auto& match :
         Mergeable(*_currentFilter, *_itemSubsystem, *_wardrobe, _toggleUndershoot->isOn(), _toggleOvershoot->isOn()))
        groups.push_back(Create<MergeItemView>(match, items::GetMergeResultItem(match)));
    _mergeLoadable->find<Selectable>()->setInteractable(!groups.empty());
    _gridController->Initialize(std::move(groups));
    SetActiveSafe(_loadingContainer, false);
}

std::vector<items::MergeMatch> Mergeable(const items::Filter& filter, const items::ItemSubsystem& itemSubsystem,
                                         const Wardrobe& wardrobe, bool undershoot, bool overshoot) {
    auto pieces = itemSubsystem.GetItemsByFilter(filter, false);
    const auto worn = wardrobe.Worn();
    // Things marked nonNft go too: StartMerge names its pieces by nftItem.id alone.
    std::erase_if(pieces, [&](auto& piece) {
        auto& thing = piece.nftItem;
        return thing.nonNft || worn.contains(thing.id) || itemSubsystem.HasSocketedGems(thing.id);
    });
    return items::FindAllMergeItems(pieces, undershoot, overshoot);
}

// ---- merging -----------------------------------------------------------------------------------------------------
Task<> InventoryMultiMergeController::StartMerge() {
    co_await scope.join();
    // The ids are copied out first, so the requests below don't depend on the grid's views while
    // they wait.
    std::vector<std::array<std::string, 3>> triples;
    for (auto& group : _gridController->GetSelectedMergeItemViews()) {
        auto& [first, second, third] = group->mergeItems;
        triples.push_back({first.nftItem.id, second.nftItem.id, third.nftItem.id});
    }
    if (triples.empty()) co_return;
    bool isDone = false;
    // Another list would offer what is just being sent.
    auto lockToggles = [this](bool isLocked) {
        for (auto& toggle : {_toggleUndershoot, _toggleOvershoot}) toggle->setInteractable(!isLocked);
    };
    lockToggles(true);
    {
        // Held for this block only: the hold has ended before Reload or the last line sets the
        // button's state.
        auto waiting = _mergeLoadable->Hold();
        SetActiveSafe(_mergingItemsContainer, true);
        _progress->Begin(int(triples.size()));
        try {
            // With 45 triples the requests carry 20, 20 and 5, and the progress reaches 20, 40 and
            // 45. An exception leaves the loop at once, so the batches after it are not sent.
            for (std::size_t sent = 0; sent < triples.size();) {
                const auto end = std::min(sent + mostInOneRequest, triples.size());
                co_await _itemSubsystem->MultiMerge(
                    {triples.begin() + std::ptrdiff_t(sent), triples.begin() + std::ptrdiff_t(end)});
                sent = end;
                co_await _progress->Reach(int(sent));
            }
            isDone = true;
        } catch (const std::exception&) { player::playerMessages().ShowErrorMessage(std::current_exception()); }
    }
    lockToggles(false);
    // What was sent is pending, and must not be offered again.
    if (!isDone) co_return co_await Reload();
    _progress->End();
    SetActiveSafe(&_gridController->object(), false);    // it would say that there was nothing
    // These triples are spent. The next Reload turns the button on again if it finds groups.
    _mergeLoadable->find<Selectable>()->setInteractable(false);
}

}
