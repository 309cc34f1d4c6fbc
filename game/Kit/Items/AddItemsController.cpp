#include "game/Kit/Items/AddItemsController.h"

#include "engine/motion/TransformTweens.h"

namespace tindlewick::items {

COMPONENT(AddItemsController, Component)

void AddItemsController::Created() {
    _panel->transform().setLocalScale(vec3(0));
    tweenLocalScale(_panel->transform(), vec3(1), _animationDuration).ease(Ease::OutCubic);
}

void AddItemsController::InitRewards(const rewards::NotificationRewards& rewards) {
    const auto count = rewards.chests.size() + rewards.items.size() + rewards.dusts.size() + rewards.boosters.size()
                       + rewards.miscRewards.size();
    SetActiveSafe(&_singleReward->object(), count <= 1);
    SetActiveSafe(&_multiScrollRect->object(), count > 1);
    (count > 1 ? _rewards : _singleReward)->Init(rewards);
    auto &content = _multiScrollRect->content(), &seen = _multiScrollRect->rect();
    const float height = content.neededHeight(content.neededWidth());
    seen.setHeight(height);
    // What the screen has no room for scrolls; a row that is cut off tells so.
    constexpr float margin = 28, cut = 130;
    const float tooHigh = _panel->height() + 2 * margin - _panel->above()->height();
    if (count > 1 && tooHigh > 0) seen.setHeight(height - tooHigh - cut);
    _multiScrollRect->setOffset({0, 0});
}

void AddItemsController::InitMisc(MiscReward miscReward, int amount) {
    miscReward.amount = amount;
    InitRewards({.miscRewards = {miscReward}});
}

void AddItemsController::Close() {
    Destroy(&object());
    if (!std::exchange(_isClosed, true)) OnClose();
}
void AddItemsController::Destroyed() {
    if (!std::exchange(_isClosed, true)) OnClose();
}

}
