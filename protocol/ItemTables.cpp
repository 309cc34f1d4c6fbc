/*
 * Builds the item catalogue from the declared NftType codes, with one record for each level that a
 * kind has. The top four bits of a code split the work: from 0xA up, specialType reads the kind
 * from the code and its name; below that, ItemType::From finds it and equipmentOf multiplies the
 * authored tables into its numbers.
 */
#include "protocol/ItemTables.h"

#include "engine/base/Enums.h"

namespace tindlewick::items {
namespace {

// Of chests, pets and gems the code says less than of equipment.
ItemType specialType(NftType type) {
    auto code = std::uint32_t(type);
    if (code >> 28 == 0xC) return {{type}, Rarity(code >> 24 & 15), Category::Gems, PawnType::None};
    auto name = enumeratorsOf<NftType>().name(code);
    auto rarity = Rarity::Common;
    // The rarity is sought in the enumerator's name: Common stays if none occurs there, and the
    // last match wins.
    for (auto& one : enumeratorsOf<Rarity>().declared)
        if (name.find(one.name) != name.npos) rarity = Rarity(one.value);
    return {{type}, rarity, code >> 28 == 0xA ? Category::Chests : Category::Pets, PawnType::None};
}

constexpr Level allLevels[] = {Level::One, Level::Two, Level::Three, Level::Four, Level::Five};

// The last digit counts the items of one kind.
int variantOf(NftType type) {
    auto name = nameOf(type);
    // Counts from zero: a final 3 gives 2, and a name without a final digit from 1 to 9 gives 0.
    return name.empty() || name.back() < '1' || name.back() > '9' ? 0 : name.back() - '1';
}

}

const ClassNumbers& ItemTables::classOf(PawnType type) const {
    // Static, so the reference outlives the call. Its factors of 1 leave the slot's numbers
    // unchanged.
    static const ClassNumbers none;
    auto* found = classes.find(type);
    return found ? *found : none;
}

std::vector<wire::NakamaItemType> ItemTables::types() const {
    std::vector<wire::NakamaItemType> types;
    auto add = [&](const ItemType& type) -> wire::NakamaItemType& {
        types.push_back({.nftType = type.identifier.type,
                         .level = type.identifier.level,
                         .category = type.category,
                         .pawnType = type.pawnType,
                         .rarity = type.rarity});
        return types.back();
    };
    for (auto& one : enumeratorsOf<NftType>().declared) {
        auto nft = NftType(one.value);
        if (nft == NftType::None) continue;
        if (std::uint32_t(nft) >> 28 >= 0xA) {
            auto type = specialType(nft);
            if (type.category == Category::Gems)
                for (auto level : allLevels) {
                    type.identifier.level = level;
                    // A low digit of 0 gives attribute 1.
                    add(type).gemData = {GemAttribute(int(std::uint32_t(nft) & 15) + 1),
                                         *gemBoosts.find(type.rarity) * *levels.find(level)};
                }
            else if (auto& record = add(type); IsPet(nft)) record.petData.emplace();
            continue;
        }
        bool isStarter = GetRarity(nft) == Rarity::Common;
        for (auto level : allLevels) {
            auto type = ItemType::From(nft, level);
            add(type).equipmentData = equipmentOf(type);
            // ItemType::From gives a common item Level::None whatever it is passed, so further
            // rounds would repeat this record.
            if (isStarter) break;
        }
    }
    return types;
}

wire::EquipmentData ItemTables::equipmentOf(const ItemType& type) const {
    // The slot, rarity and level need entries in the tables, for common items the level None too.
    // A class may be absent.
    auto& slot = *slots.find(type.category);
    auto& class_ = classOf(type.pawnType);
    float strength = *rarities.find(type.rarity) * *levels.find(type.identifier.level);
    int number = variantOf(type.identifier.type);
    bool isStarter = type.rarity == Rarity::Common;
    if (isStarter) strength *= 1 + float(number) * 0.15f;    // the improved one
    // With a variant of 0.1, number 1 gives 0.1, so attack times 1.1 and defense and hitpoints
    // times 0.9; number 2 gives -0.2, so 0.8 and 1.2.
    float lean = isStarter ? 0 : variant * float(number) * (number % 2 ? 1.f : -1.f);

    auto whole = [&](std::int32_t base, float factor) {
        return std::int32_t(std::lround(float(base) * strength * factor));
    };
    wire::EquipmentData data;
    data.ancientPower = whole(slot.ancientPower, 1);
    data.attack = whole(slot.attack, class_.attack * (1 + lean));
    data.defense = whole(slot.defense, class_.defense * (1 - lean));
    data.hitpoints = whole(slot.hitpoints, class_.hitpoints * (1 - lean));
    if (type.category == Category::Chest) data.selfHeal = whole(class_.selfHeal, 1);
    if (type.category == Category::Weapon) data.lifeSteal = class_.lifeSteal;
    data.accuracy = slot.accuracy;
    data.critical = slot.critical * strength;
    return data;
}

}
