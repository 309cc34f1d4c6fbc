/*
 * Defines the 32-bit item codes and the functions that read rarity, class, slot and pet from them.
 * The meaning sits in the number itself, so no lookup table is needed: 0x21300000 splits into
 * rarity 2, class 1 and slot 3, a rare archer head. Entries without a number continue from the one
 * before, which makes PetZuverRed 0xB0000002, and an insertion in the middle of a run moves the
 * codes behind it. The reading functions do not check the kind of item, so a caller has to know
 * whether it holds equipment, a chest, a pet or a gem before trusting the answer.
 */
#pragma once

#include "protocol/Protocol.h"

// The codes of all kinds of items. Names carry meaning: pets and gems are found by the beginning of theirs, the profile
// keeps unlocked items by them.
namespace tindlewick::items {

using wire::PawnType;

// The numbers 1 to 4 equal the top four bits of an equipment code, and GetRarity casts them
// straight across: 0x30100000 shifted right by 28 gives 3, Epic. Reordering the names would change
// what existing codes mean. Broken equipment has 0 in those bits and reads as Common, and so do
// chests, pets and gems, whose 10, 11 and 12 lie out of range.
ENUM(Rarity, std::int32_t, Common = 0, Uncommon, Rare, Epic, Legendary)
ENUM(Level, std::int32_t, None = 0, One, Two, Three, Four, Five)
ENUM(Category, std::int32_t, Weapon = 0, Head, Chest, Legs, Feet, Miscellaneous, Chests, Pets, Gems)
ENUM(Pet, std::int32_t, None = 0, Doz, Zaze, Zuver, Roviz)
ENUM(ItemStatus, std::int32_t, Available = 0, Marketplace, Formation)

/// Bits 28 to 31: the rarity of equipment, or A chests, B pets, C gems. Bits 24 to 27: the class, of a gem its rarity.
/// Bits 20 to 23: the slot. The rest counts the variants.
ENUM(NftType, std::uint32_t,
     None = 0,
     KnightWeaponBroken1, KnightWeaponBroken2, KnightChestBroken1 = 0x00100001, KnightChestBroken2,
     KnightFeetBroken1 = 0x00200001, KnightFeetBroken2, KnightHeadBroken1 = 0x00300001, KnightHeadBroken2,
     KnightLegsBroken1 = 0x00400001, KnightLegsBroken2,
     ArcherWeaponBroken1 = 0x01000001, ArcherWeaponBroken2, ArcherChestBroken1 = 0x01100001, ArcherChestBroken2,
     ArcherFeetBroken1 = 0x01200001, ArcherFeetBroken2, ArcherHeadBroken1 = 0x01300001, ArcherHeadBroken2,
     ArcherLegsBroken1 = 0x01400001, ArcherLegsBroken2,
     MageWeaponBroken1 = 0x02000001, MageWeaponBroken2, MageChestBroken1 = 0x02100001, MageChestBroken2,
     MageFeetBroken1 = 0x02200001, MageFeetBroken2, MageHeadBroken1 = 0x02300001, MageHeadBroken2,
     MageLegsBroken1 = 0x02400001, MageLegsBroken2,
     ClericWeaponBroken1 = 0x03000001, ClericWeaponBroken2, ClericChestBroken1 = 0x03100001, ClericChestBroken2,
     ClericFeetBroken1 = 0x03200001, ClericFeetBroken2, ClericHeadBroken1 = 0x03300001, ClericHeadBroken2,
     ClericLegsBroken1 = 0x03400001, ClericLegsBroken2,
     KnightWeaponUncommon1 = 0x10000000, KnightWeaponUncommon2, KnightWeaponUncommon3, KnightWeaponUncommon4,
     KnightChestUncommon1 = 0x10100000, KnightFeetUncommon1 = 0x10200000, KnightHeadUncommon1 = 0x10300000,
     KnightLegsUncommon1 = 0x10400000,
     ArcherWeaponUncommon1 = 0x11000000, ArcherWeaponUncommon2, ArcherWeaponUncommon3, ArcherWeaponUncommon4,
     ArcherChestUncommon1 = 0x11100000, ArcherFeetUncommon1 = 0x11200000, ArcherHeadUncommon1 = 0x11300000,
     ArcherLegsUncommon1 = 0x11400000,
     MageWeaponUncommon1 = 0x12000000, MageWeaponUncommon2, MageWeaponUncommon3, MageWeaponUncommon4,
     MageChestUncommon1 = 0x12100000, MageFeetUncommon1 = 0x12200000, MageHeadUncommon1 = 0x12300000,
     MageLegsUncommon1 = 0x12400000,
     ClericWeaponUncommon1 = 0x13000000, ClericWeaponUncommon2, ClericWeaponUncommon3, ClericWeaponUncommon4,
     ClericChestUncommon1 = 0x13100000, ClericFeetUncommon1 = 0x13200000, ClericHeadUncommon1 = 0x13300000,
     ClericLegsUncommon1 = 0x13400000,
     KnightWeaponRare1 = 0x20000000, KnightWeaponRare2, KnightWeaponRare3, KnightChestRare1 = 0x20100000,
     KnightFeetRare1 = 0x20200000, KnightHeadRare1 = 0x20300000, KnightLegsRare1 = 0x20400000,
     ArcherWeaponRare1 = 0x21000000, ArcherWeaponRare2, ArcherWeaponRare3, ArcherChestRare1 = 0x21100000,
     ArcherFeetRare1 = 0x21200000, ArcherHeadRare1 = 0x21300000, ArcherLegsRare1 = 0x21400000,
     MageWeaponRare1 = 0x22000000, MageWeaponRare2, MageWeaponRare3, MageChestRare1 = 0x22100000,
     MageFeetRare1 = 0x22200000, MageHeadRare1 = 0x22300000, MageLegsRare1 = 0x22400000,
     ClericWeaponRare1 = 0x23000000, ClericWeaponRare2, ClericWeaponRare3, ClericChestRare1 = 0x23100000,
     ClericFeetRare1 = 0x23200000, ClericHeadRare1 = 0x23300000, ClericLegsRare1 = 0x23400000,
     KnightWeaponEpic1 = 0x30000000, KnightWeaponEpic2, KnightChestEpic1 = 0x30100000, KnightFeetEpic1 = 0x30200000,
     KnightHeadEpic1 = 0x30300000, KnightLegsEpic1 = 0x30400000,
     ArcherWeaponEpic1 = 0x31000000, ArcherWeaponEpic2, ArcherChestEpic1 = 0x31100000, ArcherFeetEpic1 = 0x31200000,
     ArcherHeadEpic1 = 0x31300000, ArcherLegsEpic1 = 0x31400000,
     MageWeaponEpic1 = 0x32000000, MageWeaponEpic2, MageChestEpic1 = 0x32100000, MageFeetEpic1 = 0x32200000,
     MageHeadEpic1 = 0x32300000, MageLegsEpic1 = 0x32400000,
     ClericWeaponEpic1 = 0x33000000, ClericWeaponEpic2, ClericChestEpic1 = 0x33100000, ClericFeetEpic1 = 0x33200000,
     ClericHeadEpic1 = 0x33300000, ClericLegsEpic1 = 0x33400000,
     KnightWeaponLegendary1 = 0x40000000, KnightChestLegendary1 = 0x40100000, KnightFeetLegendary1 = 0x40200000,
     KnightHeadLegendary1 = 0x40300000, KnightLegsLegendary1 = 0x40400000,
     ArcherWeaponLegendary1 = 0x41000000, ArcherChestLegendary1 = 0x41100000, ArcherFeetLegendary1 = 0x41200000,
     ArcherHeadLegendary1 = 0x41300000, ArcherLegsLegendary1 = 0x41400000,
     MageWeaponLegendary1 = 0x42000000, MageChestLegendary1 = 0x42100000, MageFeetLegendary1 = 0x42200000,
     MageHeadLegendary1 = 0x42300000, MageLegsLegendary1 = 0x42400000,
     ClericWeaponLegendary1 = 0x43000000, ClericChestLegendary1 = 0x43100000, ClericFeetLegendary1 = 0x43200000,
     ClericHeadLegendary1 = 0x43300000, ClericLegsLegendary1 = 0x43400000,
     MiscChestBroken = 0xA0000000, MiscChestUncommon, MiscChestRare, MiscChestEpic, MiscChestSftBasic = 0xA0000005,
     PetDoz = 0xB0000000, PetZaze, PetZuverRed, PetZuverBlue, PetZuverGreen, PetZuverBlack, PetZuverWhite,
     PetRovizUncommon1, PetRovizUncommon2, PetRovizUncommon3, PetRovizUncommon4, PetRovizRare1, PetRovizRare2,
     PetRovizRare3, PetRovizEpic1, PetRovizEpic2, PetRovizLegendary1,
     GemQualityUncommon = 0xC1000000, GemHitpointsUncommon, GemAttackUncommon, GemDefenseUncommon,
     GemCriticalUncommon, GemLifestealUncommon, GemSelfhealUncommon,
     GemQualityRare = 0xC2000000, GemHitpointsRare, GemAttackRare, GemDefenseRare, GemCriticalRare, GemLifestealRare,
     GemSelfhealRare,
     GemQualityEpic = 0xC3000000, GemHitpointsEpic, GemAttackEpic, GemDefenseEpic, GemCriticalEpic, GemLifestealEpic,
     GemSelfhealEpic,
     GemQualityLegendary = 0xC4000000, GemHitpointsLegendary, GemAttackLegendary, GemDefenseLegendary,
     GemCriticalLegendary, GemLifestealLegendary, GemSelfhealLegendary)

constexpr bool IsEquipment(Category category) { return category >= Category::Weapon && category <= Category::Feet; }

// What the code itself says, whatever kind of item it is: a gem's rarity reads as a class.
Rarity GetRarity(NftType type);
// Casts bits 24 to 27 to a PawnType when they are below 4, so it leans on the numbering of that
// enum. A gem has its rarity there: 0xC1000000 gives the class numbered 1, while 0xC4000000 gives
// None. Chests and pets have 0 in these bits and read as the class numbered 0.
PawnType GetPawnType(NftType type);
// Maps slots 0 to 4 through a table, since the codes count slots in another order than Category
// does. Slots 5 to 15 give Miscellaneous. Chests, Pets and Gems are not among the results: PetDoz
// has slot 0 and comes out as Weapon, so IsEquipment on this result does not rule out a pet.
Category GetCategory(NftType type);
// Compares against the first and last code of each family, so the order of the pet entries
// matters: 0xB0000002 to 0xB0000006 are Zuver, 0xB0000007 to 0xB0000010 are Roviz. A code outside
// the pets, None included, gives Pet::None.
Pet ToPet(NftType type);
// A pet code added after PetRovizLegendary1 is not recognised until the upper bound in ToPet moves
// with it.
inline bool IsPet(NftType type) { return ToPet(type) != Pet::None; }

}
