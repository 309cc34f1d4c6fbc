#pragma once

#include "game/Kit/Items/ItemEquipmentController.h"
#include "game/Kit/PooledGridController.h"

// Cards that outlive the lists which show them: a list that is filled anew takes the same ones.
namespace tindlewick::items {

using ItemViews = std::vector<Pin<ItemView>>;
/// What a list shows an item with; it stands on the card.
using ItemViewElement = kit::PooledElement<Pin<ItemView>>;

class ItemElement : public ItemViewElement {
public:
    const Pin<ItemView>& data() const override { return find<ItemController>()->itemView(); }
    void setData(const Pin<ItemView>& view) override { find<ItemController>()->Init(view, scale); }
};

class EquipmentElement : public ItemViewElement {
public:
    const Pin<ItemView>& data() const override { return find<ItemEquipmentController>()->itemView(); }
    void setData(const Pin<ItemView>& view) override { find<ItemEquipmentController>()->Init(view, scale); }
};

/// The idle cards of the active scene, Kit/ItemCard; made with the first question.
class ItemPool : public kit::GlobalPool<ItemController> {
public:
    static ItemPool& Instance();

protected:
    void ActionOnRelease(ItemController& card) override;
};

/// Those of equipment, Kit/EquipmentCard.
class ItemEquipmentPool : public kit::GlobalPool<ItemEquipmentController> {
public:
    static ItemEquipmentPool& Instance();

protected:
    void ActionOnRelease(ItemEquipmentController& card) override;
};

/// An item of any kind, on the card that suits it, as large as its place (see Kit/Item).
class UniversalItemElement : public ItemViewElement {
public:
    void Init(const Pin<ItemView>& view) { setData(view); }
    const Pin<ItemView>& data() const override;
    void setData(const Pin<ItemView>& view) override;
    ItemController* itemController() const;    ///< the card; none before the first item
    void Clear();                              ///< gives it back

private:
    void Enabled() override { fit(); }
    void fit();
    Ref<Rect> _emptyParent;
    FIELDS(_emptyParent)
    Ref<ItemController> _spawnedItemController;
    Ref<ItemEquipmentController> _spawnedItemEquipmentController;
};

}
