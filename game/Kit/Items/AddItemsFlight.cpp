#include "game/Kit/Items/AddItemsFlight.h"

#include "engine/base/Random.h"
#include "engine/motion/TransformTweens.h"
#include "engine/widgets/RectTweens.h"
#include "game/Kit/Presses.h"

namespace tindlewick::items {

COMPONENT(RewardPlace, Component)
COMPONENT(AddItemsFlight, Component)

using wire::RewardType;

struct RewardPlaces {
    std::vector<Ref<RewardPlace>> seen;    // the newest last
};
static auto& places() { return Application::current().get<RewardPlaces>().seen; }

void RewardPlace::Enabled() { places().push_back(this); }
void RewardPlace::Disabled() {
    std::erase_if(places(), [this](auto& place) { return !place || place.get() == this; });
}
Ref<RewardPlace> RewardPlace::Of(RewardType type) {
    for (auto& place : places() | std::views::reverse)
        if (place && place->_type == type) return place;
    return {};
}

bool AddItemsFlight::Suits(const rewards::NotificationRewards& rewards) {
    if (!rewards.chests.empty() || !rewards.items.empty() || !rewards.boosters.empty()
        || rewards.dusts.size() + rewards.miscRewards.size() != 1)
        return false;
    if (!rewards.dusts.empty()) return true;
    const auto type = rewards.miscRewards[0].rewardType;
    return type == RewardType::PremiumCurrency || type == RewardType::Runestones;
}

Task<> AddItemsFlight::Show(rewards::NotificationRewards rewards) {
    co_await scope.join();
    _reward->Init(rewards);
    _ownPlaceGroup->setAlpha(0);
    _panel->transform().setLocalScale(vec3(0));
    co_await tweenLocalScale(_panel->transform(), vec3(1), _comeDuration).ease(Ease::OutBack);
    co_await WaitFor::Seconds(_stay);
    constexpr int most = 8;
    const int amount = rewards.dusts.empty() ? rewards.miscRewards[0].amount : rewards.dusts[0].amount;
    Leave(std::clamp(amount, 1, most)).forget();
}

Task<> AddItemsFlight::Leave(int pieces) {
    co_await scope.join();
    auto& reward = *_reward->Rewards()[0];
    const auto picture = reward.findBelow<MiscRewardController>()->object().at("Icon")->find<Image>()->sprite();
    Ref<Rect> target;
    if (auto place = RewardPlace::Of(reward.GetRewardType())) target = place->find<Rect>();
    if (!target) {
        _ownPicture->setSprite(picture);
        _ownPlaceGroup->tweenAlpha(1, _comeDuration);
        target = _ownPlace;
    }
    tweenLocalScale(_panel->transform(), vec3(0), _comeDuration).ease(Ease::InBack);
    std::vector<IPromise> flying;
    for (int i = 0; i < pieces; ++i) {
        auto* piece = Instantiate<Image>(*_piece, &object());
        piece->setSprite(picture);
        flying.push_back(Fly(&piece->rect(), target));
        co_await WaitFor::Seconds(_gap);
    }
    co_await All(std::move(flying));
    co_await _ownPlaceGroup->tweenAlpha(0, _comeDuration);
    Destroy(&object());
}

Task<> AddItemsFlight::Fly(Ref<Rect> piece, Ref<Rect> target) {
    co_await scope.join();
    auto& random = Application::current().random();
    const vec2 start(random.range(-_spread, _spread), random.range(-_spread, _spread));
    co_await moveTo(*piece, piece->above()->fromScreen(_panel->onScreen().middle()) + start, 0.12f).ease(Ease::OutQuad);
    if (!target) co_return;    // its screen has just been left
    tweenLocalScale(piece->transform(), vec3(0.5f), _flyDuration).ease(Ease::InQuad);
    co_await moveTo(*piece, piece->above()->fromScreen(target->onScreen().middle()), _flyDuration).ease(Ease::InQuad);
    if (target)
        if (auto* pressed = target->find<kit::Clickable>()) pressed->AnimateClick();
    Destroy(&piece->object());
}

}
