/*
 * Fills the panel from the armory each time show() runs: it looks up the hero's pawn for the
 * configured armory type, switches between the two containers by whether there is one, then writes
 * the powers and fills the equipment slots. Init stores only the hero's id, so the pawn is looked
 * up afresh and no pointer to it outlives a call.
 */
#include "game/UI/Roster/HeroFormation.h"

#include "engine/base/Culture.h"
#include "engine/base/Enums.h"
#include "game/Core/Items/MatchItems.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::roster {

COMPONENT(HeroFormationDisplay, Component)

using wire::ArmoryType;

void HeroFormationDisplay::Created() {
    _armorySubsystem->OnPawnChanged.add(this, [this](auto&) { show(); });
    _armorySubsystem->OnValidate.add(this, [this] { show(); });
}

void HeroFormationDisplay::Init(const Hero& hero) {
    _heroId = hero.id;
    show();
}

void HeroFormationDisplay::show() {
    // Enabled and the armory events can come before Init has named a hero.
    if (_heroId.empty()) return;
    auto& armory = *_armorySubsystem;
    _armoryTitleText->setText(armory.GetTitle(_armoryType));
    auto* pawn = armory.GetArmoryPawnByHeroId(_heroId, _armoryType);
    _formationContainer->setActive(pawn);
    _notUsedContainer->setActive(!pawn);
    _notificationBadge->setActive(pawn && armory.HasErrors(_armoryType));
    if (!pawn) return;

    auto number = [](int value) { return culture().format(value, "N0"); };
    _heroPowerText->setText(number(armory.GetAncientPower(*pawn)));
    // Ranked sets the cap beside the hero's own power, BattleTowerAttack the armory's current
    // figure; other types leave this text untouched.
    if (_armoryType == ArmoryType::Ranked) _totalPowerText->setText(number(armory.GetAncientPowerCap()));
    if (_armoryType == ArmoryType::BattleTowerAttack)
        _totalPowerText->setText(number(armory.GetCurrentArmoryAp(_armoryType, false)));
    const auto worn = items::GetItems(*pawn, *_itemSubsystem);
    for (auto& [category, slot] : _equipmentSlots) {
        // A slot whose category is not worn has to be cleared, or it would keep the item of the
        // hero shown before.
        auto item = std::ranges::find(worn, category, [](auto& one) { return one.itemType.category; });
        if (item == worn.end()) {
            slot->Clear();
            continue;
        }
        auto view = Create<items::ItemView>(*item);
        view->countedLevel = armory.limitOf({*item});
        slot->Init(view);
    }
}

Task<> HeroFormationDisplay::OpenArmory() {
    _armorySubsystem->SetMode(_armoryType);
    return ui::UIInstancer::Instance()->SpawnMainMenuFunction(
        ui::MainMenuFunction::Armory, {{"mode", std::string(nameOf(_armoryType))}, {"hero", _heroId}});
}

}
