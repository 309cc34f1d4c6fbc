#pragma once

#include "game/Kit/Items/RewardController.h"
#include "game/Kit/Popovers/Popover.h"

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

/// A button that has only a sign: a word tells what it does while the pointer rests on it, or a finger stays. Whoever
/// held it to read presses nothing.
class SignButton : public Button {
public:
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;

private:
    void Update() override;
    void Disabled() override;
    void Hide();
    LocalizedString _title, _text;
    float _patience = 0.5f;
    FIELDS(_title, _text, _patience)
    Ref<Popover> _shown;
    float _rested = 0;
    bool _isRead = false;
};

/// From now on these widgets tell what their reward is good for when they are pressed. They were made from `rewards`.
void ExplainRewards(const items::RewardBox& box, const rewards::NotificationRewards& rewards);

}
