/*
 * Fills the equipment tab with one card per kind and offers merging and dusting in bulk. A change
 * of the filter, the items or the armory leads to FilterItems, which builds the cards anew, hands
 * them to the grid and then counts for the two bulk buttons. A press on a card opens the details
 * panel with the piece on that card, and _open remembers its kind, so that the rebuilt card can be
 * marked again. The counts and the screens behind the buttons start from the same two filter
 * helpers.
 */
#include "game/UI/Inventory/EquipmentTab.h"

#include "game/UI/Inventory/EquipmentDetails.h"
#include "game/UI/Inventory/InventoryController.h"
#include "game/UI/Inventory/MultiDust.h"
#include "game/UI/Inventory/MultiMerge.h"

namespace tindlewick::inventory {

COMPONENT(InventoryEquipmentController, TabContent)

using items::Category, items::Level;

void InventoryEquipmentController::Activate() {
    TabContent::Activate();
    _listening.on(_filterbarController->OnFilterUpdate, this, &InventoryEquipmentController::FilterItems);
    _listening.on(_itemSubsystem->OnItemsUpdated, this, &InventoryEquipmentController::FilterItems);
    _listening.on(_armorySubsystem->OnValidate, this, &InventoryEquipmentController::FilterItems);    // who wears it
    _equipmentGridController->Reset();
    // Forgotten before FilterItems runs, because KindToView compares each kind with it to mark a
    // card.
    _open = {};
    FilterItems();
}

void InventoryEquipmentController::FilterItems() {
    auto types = _itemSubsystem->GetItemTypesByFilter(_filterbarController->Filter());
    // This leans on the order of Category: whatever is declared after Feet gets no card here.
    std::erase_if(types, [](auto& type) { return type.category > Category::Feet; });
    auto views = BuildItemViews(types);
    for (auto& view : views) view->OnItemClicked.add(this, &InventoryEquipmentController::HandleItemClicked);
    _equipmentGridController->Initialize(std::move(views), _filterbarController->Filter());
    ChooseFirst(*_equipmentGridController);
    ShowAmounts();
}

ItemViews InventoryEquipmentController::BuildItemViews(const std::vector<ItemType>& itemTypes) const {
    const auto improving = _wardrobe->Improving(_itemSubsystem->GetEquipment()), worn = _wardrobe->Worn();
    ItemViews views;
    std::unordered_set<items::NftType> kinds;    // the levels of one kind are one card
    for (auto& type : itemTypes)
        if (kinds.insert(type.identifier.type).second) views.push_back(KindToView(type, improving, worn));
    // False sorts before true, so kinds with a piece come before missing ones; the minus signs put
    // high rarity and level first.
    std::ranges::stable_sort(views, {}, [](auto& view) {
        auto& type = view->item.itemType;
        return std::tuple(view->isMissing, -int(type.rarity), type.pawnType, type.category, type.identifier.type,
                          -int(type.identifier.level));
    });
    return views;
}

// It shows the piece that a press opens: the best one that helps somebody, or else the best of all.
Pin<ItemView> InventoryEquipmentController::KindToView(const ItemType& type, const Ids& improving,
                                                       const Ids& worn) const {
    const auto kind = type.identifier.type;
    auto pieces = _itemSubsystem->GetNFTItemsByIdentifiers(allLevelsOf(kind), false, false, true);
    // A piece that can't be turned into an item, or has no attribute stack, counts as power 0.
    auto powerOf = [&](auto& piece) {
        const auto item = _itemSubsystem->NFTToItem(piece);
        const auto worth = item ? _itemSubsystem->GetAttributeStack(*item) : std::nullopt;
        return worth ? worth->GetAttributeValue(items::Attribute::AncientPower).whole : 0;
    };
    // Compared from left to right: a piece that improves somebody with power 30 beats one with 50
    // that improves nobody. With no pieces this is the end of the list, so it may only be read
    // where there are some.
    const auto best = std::ranges::max_element(pieces, {}, [&](auto& piece) {
        return std::tuple(improving.contains(piece.id), powerOf(piece), piece.identifier.level, piece.quality);
    });
    auto isSpare = [&](auto& piece) {    // and as good as the one that is shown
        return !worn.contains(piece.id) && piece.identifier.level == best->identifier.level
               && powerOf(piece) == powerOf(*best);
    };
    const auto piece = pieces.empty() ? std::nullopt : _itemSubsystem->NFTToItem(*best);
    auto view = Create<ItemView>(piece ? *piece : items::Item{type, {}});
    view->isBetter = piece && improving.contains(piece->nftItem.id);
    if (!view->isBetter) view->wearer = _wardrobe->FaceOf(view->item.nftItem.id);
    view->showPawnType = _filterbarController->Filter().PawnTypes().size() != 1;
    view->forceNftFrame = true;
    view->showSockets = false;
    view->itemCount = int(!pieces.empty());
    // A worn best piece keeps the count of 1. Else its equals are counted with itself: two free
    // ones and a worn one of the same level and power give 2.
    if (piece && !worn.contains(best->id)) view->itemCount = int(std::ranges::count_if(pieces, isSpare));
    view->showItemCount = !pieces.empty();
    view->isMissing = pieces.empty();
    view->golden = std::ranges::any_of(pieces, &items::NFTItem::isGold);
    view->selected = hasDetails() && kind == _open;
    return view;
}

void InventoryEquipmentController::HandleItemClicked(Ref<ItemView> itemView) {
    const auto type = itemView->item.itemType;
    _open = type.identifier.type;
    itemView->selected = true;
    OpenDetails<InventoryEquipmentDetailsController>(*_equipmentDetailSliderTemplate)
        .Open(type, itemView->item.nftItem.id);
    KeepInSight(_equipmentGridController, type.identifier).forget();
}

// ---- all at once -------------------------------------------------------------------------------------------------
std::shared_ptr<Filter> InventoryEquipmentController::ownedInFilter() const {
    // A copy, so that the changes below don't reach the filter of the bar.
    std::shared_ptr<Filter> filter(new Filter(_filterbarController->Filter().Copy()));
    filter->setIsOwned(true);
    filter->setIsEquipped(false);
    std::vector<items::NftType> equipment;
    for (auto& type : _itemSubsystem->GetItemTypes())
        if (ItemSubsystem::TypeIsEquipment(type.identifier.type)) equipment.push_back(type.identifier.type);
    filter->UpdateNftTypes(equipment, true);
    return filter;
}

std::shared_ptr<Filter> InventoryEquipmentController::mergeableInFilter() const {
    auto filter = ownedInFilter();
    // Sets the levels anew, whatever the bar had chosen: Five is off and the others are on.
    for (auto level : levels) filter->UpdateLevels(level, level != Level::Five);
    return filter;
}

void InventoryEquipmentController::ShowAmounts() {
    auto show = [](Selectable& button, std::size_t amount) {
        SetActiveSafe(&button.object(), amount > 0);
        button.object().at("Content/Amount")->findBelow<Text>()->setText(std::to_string(amount));
    };
    // Each entry stands for three pieces: 4 entries show as 12, and none hides the button.
    show(*_mergeAll, Mergeable(*mergeableInFilter(), *_itemSubsystem, *_wardrobe, false, false).size() * 3);
    // Only this count is narrowed to qualities from 1 to weak; OpenDustAll hands over the whole
    // filter and the Quality mode instead.
    const auto weak = ownedInFilter();
    weak->UpdateQuality(1, InventoryMultiDustController::weak);
    show(*_dustAll, Dustable(*weak, *_itemSubsystem, *_wardrobe).size());
}

Task<> InventoryEquipmentController::OpenMergeAll() {
    return InventoryMultiMergeController::Open(mergeableInFilter(), false, false);
}

Task<> InventoryEquipmentController::OpenDustAll() {
    return InventoryMultiDustController::Open(ownedInFilter(), InventoryMultiDustController::FilterMode::Quality);
}

}
