#pragma once

#include "game/Kit/Items/RewardController.h"

namespace tindlewick::popovers {

/// What an item does for who wears it, beside the pressed place.
void Explain(const items::Item& item, vec2 position);

/// From now on these widgets tell what their reward is good for when they are pressed. They were made from `rewards`.
void ExplainRewards(const items::RewardBox& box, const rewards::NotificationRewards& rewards);

}
