#pragma once

#include "engine/base/Type.h"

namespace tindlewick::scenes {

/// The scenes of the game. A member's name is the scene's key and name, and stands in analytics.
ENUM(Level, std::int32_t, Title = 0, MainMenu, Vedurev, Tutorial, ClericBackground, HunterBackground, KnightBackground,
     MageBackground, CommanderBackground, ClaimChestBackground, ClaimChest, Empty, ZuverPreview, MainMenuBackgroundDawn,
     MainMenuBackgroundDay, MainMenuBackgroundDusk, MainMenuBackgroundNight, AfterSignup, SeasonPass, Armory, RovizPreview,
     HeroPreview, TrainingGrounds)

}
