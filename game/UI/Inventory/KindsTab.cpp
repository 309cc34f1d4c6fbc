/*
 * Fills a grid with one card for each type from Kinds() and opens a details panel for the card
 * that is pressed. The grid is rebuilt from scratch on activation and after item or chest updates,
 * so _open, not a view, carries the selection from one build to the next.
 */
#include "game/UI/Inventory/KindsTab.h"

#include "game/UI/Inventory/DetailsScreen.h"

namespace tindlewick::inventory {

COMPONENT(KindDetails, Component)
COMPONENT(KindsTab, TabContent)

void KindsTab::Activate() {
    TabContent::Activate();
    _listening.on(_itemSubsystem->OnItemsUpdated, this, &KindsTab::BuildItems);
    _listening.on(_itemSubsystem->OnChestTransactionUpdated, this, &KindsTab::BuildItems);
    _itemGridController->Reset();
    _open = {};
    BuildItems();
    ChooseFirst(*_itemGridController);
}

// Takes the first item type found for each kind, in sorted order of the kinds; a kind without item
// types is left out.
std::vector<items::ItemType> KindsTab::FirstOfEach(std::vector<items::NftType> kinds) const {
    std::ranges::sort(kinds);
    std::vector<items::ItemType> first;
    for (auto kind : kinds)
        if (const auto types = _itemSubsystem->GetItemTypesByNFTTypes({kind}); !types.empty())
            first.push_back(types[0]);
    return first;
}

void KindsTab::BuildItems() {
    items::ItemViews views;
    for (auto& type : Kinds()) {
        auto view = TypeToView(type);
        view->isMissing = view->itemCount < 1;
        view->forceNftFrame = true;
        view->selected = hasDetails() && type.identifier.type == _open;
        view->OnItemClicked.add(this, &KindsTab::HandleItemClicked);
        views.push_back(std::move(view));
    }
    // False sorts before true, so owned kinds lead. The sort is stable and keeps the order of
    // Kinds() within both groups.
    std::ranges::stable_sort(views, {}, [](auto& view) { return view->isMissing; });
    _itemGridController->Initialize(std::move(views));
}

void KindsTab::HandleItemClicked(Ref<items::ItemView> view) {
    const auto type = view->item.itemType;
    _open = type.identifier.type;
    view->selected = true;
    OpenDetails<KindDetails>(*_detailsTemplate).Open(type);
    KeepInSight(_itemGridController, type.identifier).forget();
}

}
