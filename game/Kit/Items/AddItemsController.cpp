#include "game/Kit/Items/AddItemsController.h"

namespace tindlewick::items {

COMPONENT(AddItemsController, Component)

static constexpr int mostInRow = 6;
static constexpr float gap = 24;

/// How large a card can be that stands beside others.
float AddItemsController::across(int count) const {
    const int rows = (count + mostInRow - 1) / mostInRow, columns = (count + rows - 1) / rows;
    const float room = std::min(_panel->above()->width(), _panel->width());
    return (room - 2 * gap - float(columns - 1) * gap) / float(columns) - gap;
}

/// As large as the screen has room for; what it has none for scrolls, and a row that is cut off tells so.
void AddItemsController::ShowRows(const rewards::NotificationRewards& rewards) {
    constexpr float margin = 28, name = 150, least = 250, most = 440;
    constexpr float inside = 162, above = 184, below = 194;    // the rows may shine over what is beside them
    auto &content = _multiScrollRect->content(), &seen = _multiScrollRect->rect();
    seen.setMargin({});    // it has shown others before
    const int count = rewards.count(), rows = (count + mostInRow - 1) / mostInRow;
    const float others = _panel->height() - seen.height();    // title and button
    const float room = _panel->above()->height() - 2 * margin;
    const float high = (room - others - 4 * gap - inside - float(rows - 1) * gap) / float(rows) - name;
    _rewards->setCardSize(std::clamp(std::min(across(count), high), least, most));
    _rewards->Init(rewards);
    const float height = content.neededHeight(content.neededWidth());
    seen.setMargin({0, -above, 0, -below});
    seen.setHeight(height);
    const float tooHigh = _panel->height() - room;
    if (tooHigh <= 0) return;
    constexpr float cut = 110, end = 16;    // what scrolls ends before what is below it
    seen.setMargin({0, -above, 0, end});
    seen.setHeight(height - tooHigh - cut - below - end);
}

/// One thing large, with its facts below its name: as large as these leave room.
void AddItemsController::ShowBest(const rewards::NotificationRewards& rewards) {
    constexpr float margin = 12, least = 170, most = 380, above = 236, below = 174, presented = 2.6f;
    const int count = rewards.count();
    auto& box = count > 1 ? *_rewards : *_singleReward;
    auto &content = _multiScrollRect->content(), &seen = _multiScrollRect->rect();
    for (float size = std::clamp(across(count), least, most);;) {
        box.setCardSize(size, std::min(across(count), std::max(size * 1.5f, 430.f)));    // for the plate that names it
        box.Init(rewards);
        seen.setMargin({0, -above, 0, -below});
        if (count > 1) seen.setHeight(content.neededHeight(content.neededWidth()));
        const float tooHigh = _panel->height() + 2 * margin - _panel->above()->height();
        if (tooHigh <= 0 || size <= least) return;
        size = std::max(least, size - std::max(1.f, tooHigh / presented));
    }
}

void AddItemsController::InitRewards(const rewards::NotificationRewards& rewards) {
    _wear->Offer(rewards.items);
    const int count = rewards.count();
    SetActiveSafe(&_singleReward->object(), count <= 1);
    SetActiveSafe(&_multiScrollRect->object(), count > 1);
    count <= mostInRow ? ShowBest(rewards) : ShowRows(rewards);
    _multiScrollRect->setOffset({0, 0});
    _show->Play(shown().Rewards()).forget();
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
