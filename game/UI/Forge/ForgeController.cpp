/*
 * Switches the contents under the forge's tabs and keeps the dust amounts current. Start fills in
 * the dust, takes up the current tab and from then on lets events drive the rest. Whether the
 * submenu is open is kept in _dustSubMenuOpen, which showDustSubMenu alone changes, together with
 * what is seen of it.
 */
#include "game/UI/Forge/ForgeController.h"

#include "engine/base/Culture.h"
#include "engine/motion/TransformTweens.h"

namespace tindlewick::forge {

COMPONENT(kit::TabController<ForgeTab>, Component)
COMPONENT(ForgeTabController, kit::TabController<ForgeTab>)
COMPONENT(ForgeController, Component)

Task<> ForgeController::Start() {
    for (auto& [rarity, dust] : _dustControllers) dust->SetRarity(rarity);
    HandleDustUpdated();
    _itemSubsystem->OnDustUpdated.add(this, &ForgeController::HandleDustUpdated);
    _inputSubsystem->UI().OnClickOrTap.add(this, &ForgeController::HandleClickOrTap);
    _tabController->OnKeyChange.add(this, &ForgeController::HandleTabChanged);
    // Called by hand once, since the listener only hears of changes from here on.
    HandleTabChanged(_tabController->GetCurrentKey());
    return {};
}

void ForgeController::HandleTabChanged(ForgeTab tab) {
    // The others are put away before the new one is activated.
    for (auto& [key, content] : _controllers)
        if (key != tab) content->Deactivate();
    if (auto* content = _controllers.find(tab)) (*content)->Activate();
    showDustSubMenu(false);
}

void ForgeController::HandleDustUpdated() {
    int total = 0;
    for (auto& [rarity, dust] : _dustControllers) {
        dust->SetValue(_itemSubsystem->GetAvailableDust(rarity));
        // Added up from what the controllers hold after they were set, so the total agrees with
        // the single amounts.
        total += dust->value();
    }
    _totalDustAmount->setText(culture().format(total, "N0"));
}

// It lies over what can be pressed there, so the next tap beside it puts it away. Its own button does that by itself.
void ForgeController::HandleClickOrTap() {
    const auto place = _inputSubsystem->UI().GetTouchOrMousePosition();
    auto isOn = [&](const Component& part) { return part.find<Rect>()->onScreen().contains(place); };
    // The arrow's button is left out because it toggles: if this closed the menu first, the same
    // tap would open it again.
    if (_dustSubMenuOpen && !isOn(*_dustSubMenu->find<Rect>()) && !isOn(*_subMenuArrow->findAbove<Button>()))
        showDustSubMenu(false);
}

void ForgeController::showDustSubMenu(bool isOpen) {
    _dustSubMenuOpen = isOpen;
    SetActiveSafe(_dustSubMenu, isOpen);
    if (isOpen) {    // it unrolls
        auto& menu = _dustSubMenu->transform();
        // Flat in height only, so that it grows along one axis.
        menu.setLocalScale(vec3(1, 0, 1));
        tweenLocalScale(menu, vec3(1), 0.2f).ease(Ease::OutCubic);
    }
    _subMenuArrow->transform().setLocalScale({1, isOpen ? -1 : 1, 1});
}

}
