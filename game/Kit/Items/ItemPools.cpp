/*
 * Lends out item and equipment cards from one pool per kind, and shows an item of either kind in a
 * fixed place. A pool is instantiated when first asked for and found again through the
 * application. UniversalItemElement borrows the card that suits its view, keeps it while the kind
 * stays the same, and gives it back before it takes the other; at most one of its two references
 * is set.
 */
#include "game/Kit/Items/ItemPools.h"

namespace tindlewick::items {

COMPONENT(ItemViewElement, Component)
COMPONENT(ItemElement, ItemViewElement)
COMPONENT(EquipmentElement, ItemViewElement)
COMPONENT(UniversalItemElement, ItemViewElement)
COMPONENT(kit::GlobalPool<ItemController>, Component)
COMPONENT(kit::GlobalPool<ItemEquipmentController>, Component)
COMPONENT(ItemPool, kit::GlobalPool<ItemController>)
COMPONENT(ItemEquipmentPool, kit::GlobalPool<ItemEquipmentController>)

// ---- pools -------------------------------------------------------------------------------------------------------
template <class TPool> static TPool& poolOf(const char* source) {
    // A type local to the template, so each kind of pool gets an entry of its own in the
    // application.
    struct ThePool {
        Ref<TPool> pool;
    };
    auto& pool = Application::current().get<ThePool>().pool;    // it goes with its scene
    // The reference is empty at first and again when the pool has gone with its scene; either way
    // the next call makes a new one.
    if (!pool) pool = Instantiate<TPool>(library().get(source));
    return *pool;
}
ItemPool& ItemPool::Instance() { return poolOf<ItemPool>("Kit/ItemPool"); }
ItemEquipmentPool& ItemEquipmentPool::Instance() { return poolOf<ItemEquipmentPool>("Kit/EquipmentPool"); }

void ItemPool::ActionOnRelease(ItemController& card) {
    // Stops a card that is still growing, so that its next user doesn't get it at a size in
    // between.
    card.ResetScale();
    GlobalPool::ActionOnRelease(card);
}
void ItemEquipmentPool::ActionOnRelease(ItemEquipmentController& card) {
    card.ResetView();
    GlobalPool::ActionOnRelease(card);
}

// ---- any kind ----------------------------------------------------------------------------------------------------
ItemController* UniversalItemElement::itemController() const {
    return _spawnedItemController            ? _spawnedItemController.get()
           : _spawnedItemEquipmentController ? _spawnedItemEquipmentController->find<ItemController>()
                                             : nullptr;
}

const Pin<ItemView>& UniversalItemElement::data() const {
    // The function returns a reference, so the empty case needs a pin that outlives the call.
    static const Pin<ItemView> none;
    auto* card = itemController();
    return card ? card->itemView() : none;
}

void UniversalItemElement::Clear() {
    // The reference is emptied before the card is released, so a second Clear does nothing.
    if (_spawnedItemController) ItemPool::Instance().Release(*std::exchange(_spawnedItemController, {}));
    if (_spawnedItemEquipmentController)
        ItemEquipmentPool::Instance().Release(*std::exchange(_spawnedItemEquipmentController, {}));
}

void UniversalItemElement::setData(const Pin<ItemView>& view) {
    // A group of equipment goes on the plain card, since the Init of the equipment card would set
    // isGroup to false.
    const bool isEquipment = !view->isGroup && view->isEquipment();
    // While the kind stays the same, the card is kept and just gets the new view. An item card
    // that is to show equipment doesn't suit, so it is returned and an equipment card is put in
    // its place.
    const bool suits = isEquipment ? bool(_spawnedItemEquipmentController) : bool(_spawnedItemController);
    if (!suits) {
        Clear();
        if (isEquipment) _spawnedItemEquipmentController = &ItemEquipmentPool::Instance().Get();
        else _spawnedItemController = &ItemPool::Instance().Get();
        auto& card = *itemController();
        card.object().setParent(&_emptyParent->object());
        card.object().setSiblingIndex(0);    // what its place has itself lies above
        card.find<Rect>()->setAnchor({vec2(0.5f), vec2(0.5f)});
        card.find<Rect>()->setAt({0, 0});
        fit();
    }
    if (isEquipment) _spawnedItemEquipmentController->Init(view);
    else _spawnedItemController->Init(view);
}

// All measures of a card stay in proportion.
void UniversalItemElement::fit() {
    auto* card = itemController();
    if (!card) return;
    auto place = _emptyParent->size(), size = card->find<Rect>()->size();
    // The smaller ratio wins, so the whole card fits: a card of 100 by 100 in a place of 200 by
    // 150 gets min(2, 1.5), a scale of 1.5.
    card->transform().setLocalScale(vec3(std::min(place.x / size.x, place.y / size.y)));
}

}
