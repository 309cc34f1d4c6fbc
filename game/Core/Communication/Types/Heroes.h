/*
 * Numbers the kinds of hero and the rarities, each counting up from zero.
 */
#pragma once

#include "game/Core/Communication/Types/Attributes.h"

namespace tindlewick::heroes {

ENUM(HeroType, std::int32_t, None = 0, MercenaryKnight, MercenaryArcher, MercenaryMage, MercenaryCleric)
ENUM(Rarity, std::int32_t, Common = 0, Uncommon, Rare, Epic, Legendary)

}
