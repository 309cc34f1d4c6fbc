#pragma once

#include "game/UI/Shared/TabController.h"

namespace tindlewick::kit {

ENUM(ShowcaseTab, std::int32_t, Featured = 0, Chests, Crystals, SeasonPass, NobleHouses)

/// The tabs of the page that shows the parts of the interface: ./play --kit
class ShowcaseTabs : public shared::TabController<ShowcaseTab> {};

}
