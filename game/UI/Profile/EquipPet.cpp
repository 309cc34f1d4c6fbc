/*
 * Lets the player look through his pets and equip one. Open rebuilds the list and preselects a
 * pet, a click on a view moves the selection, and Equip sends the selected one to the profile
 * subsystem and closes on success. All of this meets in _currentItem, which SelectItem sets and
 * both Open and Close clear.
 */
#include "game/UI/Profile/EquipPet.h"

#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Greetings/Unclaimed.h"

namespace tindlewick::profile {

COMPONENT(EquipPetController, Component)

using items::Item, items::ItemView;

void EquipPetController::Open() {
    // Cleared before Init, because SelectItem returns early for the id it already holds and would
    // pass over the newly made view.
    _currentItem = {};
    Init();
    // Opening while open renews the list but doesn't slide in again.
    if (!std::exchange(_isOpen, true)) _equipSlideIn->Show();
}

void EquipPetController::Close() {
    if (!std::exchange(_isOpen, false)) return;
    _equipSlideIn->Hide(false, false);
    _currentItem = {};
}

Pin<ItemView> EquipPetController::ItemToView(const Item& item) const {
    auto view = Create<ItemView>(item);
    view->selected = item.nftItem.id == _profileSubsystem->profile().commanderPetItemId;
    view->pending = _itemSubsystem->ItemIsPending(item.nftItem.id);
    view->showItemDetails = false;
    view->forceNftFrame = true;
    return view;
}

void EquipPetController::Init() {
    items::Filter filter(true);    // companions are for no class, and of any rarity
    filter.UpdateCategories(items::Category::Pets, true);
    auto pets = _itemSubsystem->GetItemsByFilter(filter);
    std::ranges::stable_sort(pets, [](const Item& a, const Item& b) {
        auto rank = [](const Item& item) {
            auto& type = item.itemType;
            // Smaller tuples come first, so the minus signs put high rarity, level and quality
            // ahead, while type runs upwards: within one rarity and type, level 3 precedes level
            // 2.
            return std::tuple(-int(type.rarity), type.identifier.type, -int(type.identifier.level),
                              -item.nftItem.quality);
        };
        return rank(a) < rank(b);
    });
    items::ItemViews views;
    for (auto& pet : pets) {
        views.push_back(ItemToView(pet));
        views.back()->OnItemClicked.add(this, &EquipPetController::SelectItem);
    }
    SetActiveSafe(_itemsContainer, !views.empty());
    _equipButton->find<Selectable>()->setInteractable(!views.empty());
    auto worn = std::ranges::find_if(views, [](auto& view) { return view->selected; });
    // Must come before the views are moved into the grid. The worn pet is preferred, else the
    // first in order.
    if (!views.empty()) SelectItem((worn == views.end() ? views.front() : *worn).get());
    _itemGridController->Initialize(std::move(views));
}

void EquipPetController::SelectItem(Ref<ItemView> itemView) {
    if (_currentItem && _currentItem->item.nftItem.id == itemView->item.nftItem.id) return;
    itemView->selected = true;
    _currentItem = itemView;
    auto& look = _itemsConfig->GetAppearance(itemView->item);
    _selectedItemPicture->setSprite(look.image);
    _selectedItemName->SetRef(look.name);
    _selectedItemDescriptions->SetRef(look.description);
}

void EquipPetController::OpenShop() {
    Close();
    ui::UIInstancer::Instance()->SpawnMainMenuFunction(mainmenu::MainMenuFunction::Shop, {{"tab", "Pets"}}).forget();
}

Task<> EquipPetController::Equip() {
    co_await scope.join();
    // Held until the coroutine ends, so a second press during the request finds it taken and
    // leaves.
    auto equipping = _equipping.take();
    if (!equipping || !_currentItem || _itemSubsystem->ItemIsPending(_currentItem->item.nftItem.id)) co_return;
    auto commander = _profileSubsystem->profile().commanderType;
    // The request carries commander and pet together, so a player without a commander sends the
    // default one along.
    if (commander == wire::CommanderType::None) commander = _defaultCommanderType;
    if (co_await greetings::Attempt(_equipButton,
                                    _profileSubsystem->SetCommander(commander, _currentItem->item.nftItem.id)))
        Close();
}

}
