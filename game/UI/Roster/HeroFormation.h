/*
 * Binds one hero to one armory type: Init supplies the hero's id, while the type is a field. Init,
 * Enabled and the events subscribed in Created all end in show(), and OpenArmory passes the same
 * id and type on to the armory menu.
 */
#pragma once

#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Kit/Items/ItemPools.h"

namespace tindlewick::roster {

using heroes::Hero;

/// Whether a hero fights in one of the armies, what he wears there, and the way to it.
class HeroFormationDisplay : public Component {
public:
    void Init(const Hero& hero);
    Task<> OpenArmory();

private:
    void Created() override;
    void Enabled() override { show(); }
    void show();

    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Ref<Text> _armoryTitleText, _heroPowerText, _totalPowerText;
    Ref<SceneObject> _formationContainer, _notUsedContainer, _notificationBadge;
    Map<items::Category, Ref<items::UniversalItemElement>> _equipmentSlots;
    // Read by show() and OpenArmory, and changed by no method here.
    wire::ArmoryType _armoryType = wire::ArmoryType::Ranked;
    FIELDS(_armorySubsystem, _itemSubsystem, _armoryTitleText, _heroPowerText, _totalPowerText, _formationContainer,
           _notUsedContainer, _notificationBadge, _equipmentSlots, _armoryType)
    OPERATIONS(OpenArmory)
    std::string _heroId;
};

}
