/*
 * Asks for confirmation before items become dust, sends the request and reports it. Open fills the
 * popup and returns its promise; Confirm answers that promise with Yes only once the request has
 * gone through. The reporting function and the id helper stand apart from the popup, so others can
 * use them too.
 */
#include "game/UI/Inventory/DustItems.h"

#include "engine/base/Enums.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Player/AnalyticsNames.h"

namespace tindlewick::inventory {

COMPONENT(InventoryDustItemsController, Component)

using items::ItemSubsystem;

std::vector<std::string> idsOf(const std::vector<Item>& items) {
    std::vector<std::string> ids;
    for (auto& item : items) ids.push_back(item.nftItem.id);
    return ids;
}

Promise<PopupResult> InventoryDustItemsController::Open(std::vector<Item> items) {
    _items = std::move(items);
    // Has to come before anything reads the first item, which stands for the whole group in the
    // popup.
    if (_items.empty()) return Promise<PopupResult>::Resolved(PopupResult::Cancel);
    _titleText->SetRef(_items.size() > 1 ? _pluralTitle : _singularTitle);
    auto view = Create<items::ItemView>(_items[0]);
    view->itemCount = int(_items.size());
    view->isGroup = view->showLevelOnGroup = view->showItemCount = _items.size() > 1;
    _item->Init(view);
    const auto rarity = _items[0].itemType.rarity;
    const auto dust = _itemSubsystem->GetItemDustValue(_items);
    // Only the rarity of the first item is shown, with 0 if the store names no dust for it.
    auto* amount = dust.find(rarity);
    _dustController->Init(rarity, amount ? *amount : 0);
    return find<popups::Popup>()->Show();
}

Task<> InventoryDustItemsController::Confirm() {
    co_await scope.join();
    auto waiting = _destroyButtonLoadable->Hold();
    try {
        co_await _itemSubsystem->DustItems(idsOf(_items));
    } catch (const std::exception&) {
        player::playerMessages().ShowErrorMessage(std::current_exception());
        // Leaves without a Yes, so the caller of Open doesn't take the items for dusted.
        co_return;
    }
    reportDust(*_itemSubsystem, _items, false);
    find<popups::Popup>()->Yes();
}

void reportDust(const ItemSubsystem& store, const std::vector<Item>& items, bool isMulti) {
    // Needs at least one item. Its type also decides below whether gems or other items are
    // reported.
    const auto type = items[0].itemType.identifier.type;
    std::vector<analytics::Param> params;
    // Left out for a batch, which may mix several types.
    if (!isMulti) params.emplace_back("item_type", nameOf(type));
    params.emplace_back("amount", std::to_string(items.size()));
    params.emplace_back("multi", int(isMulti));
    for (auto& [rarity, dust] : store.GetItemDustValue(items))
        params.emplace_back(fmt::format("{}_dust", nameOf(rarity)), dust);
    analytics::LogEvent(ItemSubsystem::TypeIsGem(type) ? analytics::EventDustGems : analytics::EventDustItems, params);
}

}
