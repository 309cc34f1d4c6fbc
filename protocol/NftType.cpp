/*
 * Takes an item code apart by shifting and masking, with a fallback for numbers outside the known
 * range, and tells pets apart by where their codes lie.
 */
#include "protocol/NftType.h"

namespace tindlewick::items {

Rarity GetRarity(NftType type) {
    auto value = std::uint32_t(type) >> 28;
    return value >= 1 && value <= 4 ? Rarity(value) : Rarity::Common;
}

PawnType GetPawnType(NftType type) {
    auto value = std::uint32_t(type) >> 24 & 15;
    return value < 4 ? PawnType(value) : PawnType::None;
}

Category GetCategory(NftType type) {
    // Indexed by the code's slot number, which does not follow the order of Category: 2 is Feet
    // here, not Chest.
    static constexpr Category slots[] = {Category::Weapon, Category::Chest, Category::Feet, Category::Head,
                                         Category::Legs};
    auto value = std::uint32_t(type) >> 20 & 15;
    return value < std::size(slots) ? slots[value] : Category::Miscellaneous;
}

Pet ToPet(NftType type) {
    if (type < NftType::PetDoz || type > NftType::PetRovizLegendary1) return Pet::None;
    if (type == NftType::PetDoz) return Pet::Doz;
    if (type == NftType::PetZaze) return Pet::Zaze;
    return type <= NftType::PetZuverWhite ? Pet::Zuver : Pet::Roviz;
}

}
