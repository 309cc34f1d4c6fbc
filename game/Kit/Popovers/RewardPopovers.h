#pragma once

#include "game/Kit/Items/RewardController.h"

namespace tindlewick::popovers {

/// What an item does for who wears it, beside the pressed place.
void Explain(const items::Item& item, vec2 position);

/// Beside the button of a stock: a press tells what it is good for.
class StockExplainer : public Component {
    void Created() override;
    assets::AssetType _stock{};
    LocalizedString _title, _text;    // in place of those of the stock
    FIELDS(_stock, _title, _text)
};

/// Beside the button of a number: a press tells what it means.
class AttributeExplainer : public Component {
    void Created() override;
    items::Attribute _attribute{};
    FIELDS(_attribute)
};

/// From now on these widgets tell what their reward is good for when they are pressed. They were made from `rewards`.
void ExplainRewards(const items::RewardBox& box, const rewards::NotificationRewards& rewards);

}
