#include "game/Kit/Items/AddItemsController.h"

namespace tindlewick::items {

COMPONENT(AddItemsController, Component)

static constexpr int mostInRow = 6;

/// As large as the screen has room for; what it has none for scrolls, and a row that is cut off tells so.
void AddItemsController::fit(int count) {
    constexpr float gap = 24, least = 250, margin = 28,
                    inside = 162;             // what light needs in the list
    const bool isRow = count <= mostInRow;    // whose best one is larger, with its facts below its name
    const float name = isRow ? 262 : 150, most = isRow ? 380 : 440;    // others stand lower in a row
    _multiScrollRect->rect().setMargin({});                            // it has shown others before
    const auto room = _panel->above()->size();
    const int rows = (count + mostInRow - 1) / mostInRow, columns = (count + rows - 1) / rows;
    const float others = _panel->height() - _multiScrollRect->rect().height();    // title and button
    const float height = room.y - 2 * margin - others;
    const float across = std::min(room.x, _panel->width());
    const float wide = (across - 2 * gap - float(columns - 1) * gap) / float(columns) - gap;
    const float high = (height - 4 * gap - inside - float(rows - 1) * gap) / float(rows) - name;
    const float size = std::clamp(std::min(wide, isRow ? high / 1.23f : high), least, most);
    _rewards->setCardSize(size, isRow ? std::min(wide, std::max(size * 1.5f, 430.f))
                                      : 0);    // for the plate that names the best
}

void AddItemsController::InitRewards(const rewards::NotificationRewards& rewards) {
    _wear->Offer(rewards.items);
    const int count = rewards.count();
    SetActiveSafe(&_singleReward->object(), count <= 1);
    SetActiveSafe(&_multiScrollRect->object(), count > 1);
    if (count > 1) fit(count);
    else {
        const float size = std::clamp((_panel->above()->height() - 660) / 1.52f, 280.f, 490.f);
        _singleReward->setCardSize(size, size * 1.35f);
    }
    (count > 1 ? _rewards : _singleReward)->Init(rewards);
    auto &content = _multiScrollRect->content(), &seen = _multiScrollRect->rect();
    constexpr float cut = 110, above = 184, gap = 16;    // the rows may shine over what is beside them …
    const float height = content.neededHeight(content.neededWidth());
    const float below = count <= mostInRow ? 146 : 194;    // its facts end a row
    seen.setMargin({0, -above, 0, -below});
    seen.setHeight(height);
    constexpr float margin = 28;
    const float tooHigh = _panel->height() + 2 * margin - _panel->above()->height();
    if (count > 1 && tooHigh > 0) {    // … but what scrolls ends before it
        seen.setMargin({0, -above, 0, gap});
        seen.setHeight(height - tooHigh - cut - below - gap);
    }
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
