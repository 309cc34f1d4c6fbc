/*
 * Declares the panel in which a pet is chosen for the commander: a grid of pets, the picture and
 * words of the selected one, and the operations that equip it, close the panel or lead to the
 * shop.
 */
#pragma once

#include "game/Core/Appearances/ItemsConfig.h"
#include "game/Core/Items/ItemSubsystem.h"
#include "game/Kit/Items/ItemGridController.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/SlideIns/SlideIn.h"

namespace tindlewick::profile {

/// The player's companions, the best first: one of them goes with his commander.
class EquipPetController : public Component {
public:
    void Open();
    // Does nothing when the panel isn't open, so calling it twice is fine.
    void Close();
    // Ends without a request when no pet is selected, the selected one is pending or an earlier
    // call still runs.
    Task<> Equip();
    void OpenShop();    ///< where companions are to be had

private:
    void Init();
    void SelectItem(Ref<items::ItemView> itemView);
    Pin<items::ItemView> ItemToView(const items::Item& item) const;

    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<ProfileSubsystem> _profileSubsystem;
    Asset<appearances::ItemsConfig> _itemsConfig;
    Ref<items::ItemGridController> _itemGridController;
    Ref<slideins::SlideIn> _equipSlideIn;
    Ref<loading::Loadable> _equipButton;
    Ref<SceneObject> _itemsContainer;
    Ref<Image> _selectedItemPicture;
    Ref<Text> _selectedItemName, _selectedItemDescriptions;
    wire::CommanderType _defaultCommanderType = wire::CommanderType::Rorevo;    // of who has never chosen one
    FIELDS(_itemSubsystem, _profileSubsystem, _itemsConfig, _itemGridController, _equipSlideIn, _equipButton,
           _itemsContainer, _selectedItemPicture, _selectedItemName, _selectedItemDescriptions, _defaultCommanderType)
    OPERATIONS(Close, Equip, OpenShop)

    Ref<items::ItemView> _currentItem;
    // Keeps the slide-in from being shown or hidden twice in a row.
    bool _isOpen = false;
    Busy _equipping;
};

}
