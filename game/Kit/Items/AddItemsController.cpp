#include "game/Kit/Items/AddItemsController.h"

#include "engine/motion/TransformTweens.h"
#include "game/Kit/SparkBurst.h"

namespace tindlewick::items {

COMPONENT(AddItemsController, Component)

static constexpr int mostInRow = 6;

void AddItemsController::Created() { _shine->setColor({1, 0.69f, 0.27f, 1}); }

/// As large as the screen has room for; what it has none for scrolls, and a row that is cut off tells so.
void AddItemsController::fit(int count) {
    constexpr float gap = 24, name = 92, least = 220, most = 430, margin = 28;
    const auto room = _panel->above()->size();
    const int rows = (count + mostInRow - 1) / mostInRow, columns = (count + rows - 1) / rows;
    const float others = _panel->height() - _multiScrollRect->rect().height();    // title and button
    const float height = room.y - 2 * margin - others;
    const float wide = (room.x - 2 * gap - float(columns - 1) * gap) / float(columns) - gap;
    const float high = (height - 4 * gap - float(rows - 1) * gap) / float(rows) - name;
    _rewards->setCardSize(std::clamp(std::min(wide, high), least, most));
}

void AddItemsController::InitRewards(const rewards::NotificationRewards& rewards) {
    const int count = rewards.count();
    SetActiveSafe(&_singleReward->object(), count <= 1);
    SetActiveSafe(&_multiScrollRect->object(), count > 1);
    if (count > 1) fit(count);
    (count > 1 ? _rewards : _singleReward)->Init(rewards);
    auto &content = _multiScrollRect->content(), &seen = _multiScrollRect->rect();
    const float height = content.neededHeight(content.neededWidth());
    seen.setHeight(height);
    constexpr float margin = 28, cut = 130;
    const float tooHigh = _panel->height() + 2 * margin - _panel->above()->height();
    if (count > 1 && tooHigh > 0) seen.setHeight(height - tooHigh - cut);
    _multiScrollRect->setOffset({0, 0});
    reveal().forget();
}

void AddItemsController::InitMisc(MiscReward miscReward, int amount) {
    miscReward.amount = amount;
    InitRewards({.miscRewards = {miscReward}});
}

// ---- how it comes -------------------------------------------------------------------------------------------------
static SceneObject& cardOf(RewardController& reward) { return *reward.object().at("Place"); }
static SceneObject& nameOf(RewardController& reward) { return *reward.object().at("RewardName"); }

// Ends at once when a tap hurries it.
Task<> AddItemsController::wait(float seconds) {
    co_await scope.join();
    for (float passed = 0; passed < seconds && !_isHurried; passed += Application::current().deltaTime())
        co_await WaitFor::Frames(1);
}

Task<> AddItemsController::reveal() {
    co_await scope.join();
    co_await _revealing.newest();
    auto coming = shown().Rewards();
    std::ranges::stable_sort(coming, {}, [](auto& reward) { return reward->worth(); });
    _flying = int(coming.size());
    const int show = ++_show;
    _isHurried = false;
    for (auto& reward : coming) {
        reward->Shine(false, 1);
        cardOf(*reward).transform().setLocalScale(vec3(0));
        nameOf(*reward).transform().setLocalScale(vec3(0));
    }
    if (coming.empty()) co_return;
    co_await wait(_firstDelay);
    const float gap = std::min(_gap, 1.4f / float(coming.size()));
    for (auto& reward : coming) {
        const bool isBest = reward == coming.back();
        if (isBest && coming.size() > 1) {
            co_await wait(_bestDelay);
            _shine->setColor(reward->light());
            _shine->Flare();
        } else if (isBest) _shine->setColor(reward->light());
        fly(reward, isBest, show).forget();
        co_await wait(gap);
    }
}

Task<> AddItemsController::fly(Ref<RewardController> reward, bool isBest, int show) {
    co_await scope.join();
    auto& card = cardOf(*reward);
    if (!_isHurried) {
        if (_flySound) _flySound->Play();
        Ref<kit::Shine> comet = Instantiate<kit::Shine>(*_comet, &object());
        comet->setColor(reward->light());
        auto& rect = comet->rect();
        const auto target = rect.above()->fromScreen(card.find<Rect>()->onScreen().middle());
        comet->transform().setLocalScale(vec3(0.4f));
        tweenLocalScale(comet->transform(), vec3(1), _flyDuration).ease(Ease::OutQuad);
        for (float passed = 0; passed < _flyDuration && !_isHurried; passed += Application::current().deltaTime()) {
            const float share = eased(Ease::OutCubic, passed / _flyDuration);
            rect.setAt(target * share + vec2(0, 70 * std::sin(share * 3.1415927f)));    // in a small arc
            co_await WaitFor::Frames(1);
        }
        if (comet) Destroy(&comet->object());
    }
    if (reward && show == _show) land(*reward, isBest);
}

void AddItemsController::land(RewardController& reward, bool isBest) {
    auto& card = cardOf(reward).transform();
    killTweens(&card.object());
    card.setLocalScale(vec3(isBest ? 1.5f : 1.3f));
    tweenLocalScale(card, vec3(1), isBest ? 0.34f : 0.24f).ease(Ease::OutBack);
    tweenLocalScale(nameOf(reward).transform(), vec3(1), 0.2f).ease(Ease::OutCubic);
    const bool isAlone = _singleReward->isActive();
    reward.Shine(true, isAlone ? 2.3f : isBest ? 1.72f : 1.55f);
    auto* landing = Instantiate(*_landing, &cardOf(reward));
    landing->findBelow<kit::SparkBurst>()->setColor(reward.light(), reward.light());
    Destroy(landing, 1.5f);
    if (--_flying == 0) _shine->Flare();
    if (_isHurried && !isBest) return;    // they would all sound at once
    if (auto* sound = _raritySounds.find(reward.rarity()); sound && *sound) (*sound)->Play();
    if (reward.worth() >= 10 && _goldSound) _goldSound->Play();
}

void AddItemsController::Hurry() { _isHurried = true; }

void AddItemsController::Close() {
    Destroy(&object());
    if (!std::exchange(_isClosed, true)) OnClose();
}
void AddItemsController::Destroyed() {
    if (!std::exchange(_isClosed, true)) OnClose();
}

}
