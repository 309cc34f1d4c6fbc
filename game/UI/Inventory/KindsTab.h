#pragma once

#include "game/Kit/Items/ItemGridController.h"
#include "game/UI/Inventory/TabContent.h"

namespace tindlewick::inventory {

/// The panel beside the list, about one of its kinds.
class KindDetails : public Component {
public:
    virtual void Open(items::ItemType type) = 0;
};

/// Every kind of something, with how many of it there are; those that the player has come first. A press opens the
/// panel about a kind.
class KindsTab : public TabContent {
public:
    void Activate() override;

protected:
    virtual std::vector<items::ItemType> Kinds() const = 0;
    virtual Pin<items::ItemView> TypeToView(const items::ItemType& type) const = 0;
    std::vector<items::ItemType> FirstOfEach(std::vector<items::NftType> kinds) const;    ///< whatever level it has
    Asset<items::ItemSubsystem> _itemSubsystem;

private:
    void BuildItems();
    void HandleItemClicked(Ref<items::ItemView> view);
    Ref<items::ItemGridController> _itemGridController;
    Asset<SceneObject> _detailsTemplate;
    FIELDS(_itemSubsystem, _itemGridController, _detailsTemplate)
    items::NftType _open{};    // the kind in the panel beside
};

}
