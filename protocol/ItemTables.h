#pragma once

#include "protocol/Items.h"

// The balance of all items, as it is authored: server and client make the same catalogue of it.
namespace tindlewick::items {

struct SlotNumbers {
    std::int32_t ancientPower = 0, attack = 0, defense = 0, hitpoints = 0;
    float accuracy = 0, critical = 0;
    FIELDS(ancientPower, attack, defense, hitpoints, accuracy, critical)
};
struct ClassNumbers {
    std::int32_t range = 0;
    float attack = 1, defense = 1, hitpoints = 1;
    std::int32_t selfHeal = 0;
    float lifeSteal = 0;
    FIELDS(range, attack, defense, hitpoints, selfHeal, lifeSteal)
};

/// The numbers of a piece of equipment: those of its slot, times what class, rarity and level make of them.
struct ItemTables {
    Map<Category, SlotNumbers> slots;
    Map<PawnType, ClassNumbers> classes;
    Map<Rarity, float> rarities, gemBoosts;
    Map<Level, float> levels;
    float variant = 0;    ///< by how much each further item of the same kind leans to attack, or the next to defense
    FIELDS(slots, classes, rarities, gemBoosts, levels, variant)

    /// Every kind at every level that it has. What chests hold isn't the items' business.
    std::vector<wire::NakamaItemType> types() const;
    const ClassNumbers& classOf(PawnType type) const;

private:
    wire::EquipmentData equipmentOf(const ItemType& type) const;
};

}
