/*
 * Ties the forge's tabs to their contents: the tab controller announces a change, and the forge
 * controller activates what belongs to that tab and deactivates the rest.
 */
#pragma once

#include "game/Core/Input/InputSubsystem.h"
#include "game/Core/Items/ItemSubsystem.h"
#include "game/Kit/Items/DustController.h"
#include "game/Kit/TabController.h"
#include "game/UI/Inventory/TabContent.h"

namespace tindlewick::forge {

using items::Rarity;

ENUM(ForgeTab, std::int32_t, ForgeItem = 0, ForgeGems, TradeUp)

class ForgeTabController : public kit::TabController<ForgeTab> {
public:
    void ChangeTo(ForgeTab tab) override {
        // The event comes last and carries the tab, so listeners such as ForgeController need not
        // ask for it.
        MoveToKeyTransform(tab);
        FireChangeKey(tab);
    }
};

/// All that can be made out of dust, a feature under each tab. How much dust there is stands above them.
class ForgeController : public Component {
public:
    void ToggleDustSubMenu() { showDustSubMenu(!_dustSubMenuOpen); }

private:
    Task<> Start() override;
    void HandleTabChanged(ForgeTab tab);
    void HandleDustUpdated();
    void HandleClickOrTap();
    void showDustSubMenu(bool isOpen);

    Asset<input::InputSubsystem> _inputSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Ref<ForgeTabController> _tabController;
    // A tab may lack an entry; changing to it then just puts the others away.
    Map<ForgeTab, Ref<inventory::TabContent>> _controllers;
    // Start tells each one its rarity by the key here. A rarity without an entry is missing from
    // the total too.
    Map<Rarity, Ref<items::DustController>> _dustControllers;
    Ref<Text> _totalDustAmount;
    Ref<SceneObject> _dustSubMenu;
    Ref<Rect> _subMenuArrow;
    FIELDS(_inputSubsystem, _itemSubsystem, _tabController, _controllers, _dustControllers, _totalDustAmount,
           _dustSubMenu, _subMenuArrow)
    OPERATIONS(ToggleDustSubMenu)
    bool _dustSubMenuOpen = false;
};

}
