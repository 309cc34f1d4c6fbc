/*
 * Names the categories and types of assets and the kinds of energy, each numbered from None = 0,
 * so a value-initialised field means None.
 */
#pragma once

#include "engine/base/Type.h"

namespace tindlewick::assets {

ENUM(AssetCategory, std::int32_t, None = 0, Consumable, Currency, Energy)
ENUM(AssetType, std::int32_t,
     None = 0, Runestones, Stamina, Cashgames, ZELTBooster, XPBooster, DustUncommon, DustRare, DustEpic, DustLegendary,
     BattleTowerAttempts, BattleTowerRerolls, XPGames, ZELT, PremiumCurrency)
ENUM(EnergyType, std::int32_t, None = 0, BattleTowerAttempt, BattleTowerReroll, CashGames, XpGames, Stamina)

}
