#pragma once

#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Kit/Items/ItemPools.h"
#include "game/Kit/Standing/Ranks.h"

namespace tindlewick::marketplace {

/// An offer by which somebody of the main army would become stronger.
struct Upgrade {
    items::Offer offer;
    items::ItemType type;
    armory::Comparison comparison;
};

/// The best of them: what it is, who needs it, and its price. A press shows its kind.
class UpgradeController : public Component {
public:
    void Init(const Upgrade& upgrade);
    void Open() { OnOpen(_type); }
    Event<items::ItemType> OnOpen;

private:
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<appearances::ItemsConfig> _itemsConfig;
    Ref<items::UniversalItemElement> _item;
    Ref<Text> _hero, _name, _level;
    Ref<standing::TokenText> _price;
    FIELDS(_heroesSubsystem, _itemsConfig, _item, _hero, _name, _level, _price)
    OPERATIONS(Open)
    items::ItemType _type;
};

/// As many of them side by side as there is room for; one for each class.
class UpgradesController : public Component {
public:
    void Show(std::vector<Upgrade> upgrades);
    Event<items::ItemType> OnOpen;

private:
    void Created() override;
    void Enabled() override { MakeRoom(true); }
    void Disabled() override { MakeRoom(false); }
    void LateUpdate() override;
    void MakeRoom(bool isShown);
    Ref<Rect> _list;    // below them
    std::vector<Ref<UpgradeController>> _places;
    float _least = 700;    // the width of one
    FIELDS(_list, _places, _least)
    std::size_t _amount = 0;
};

}
