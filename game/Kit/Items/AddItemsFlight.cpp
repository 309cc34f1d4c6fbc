/*
 * Lets received rewards grow onto a panel, stay a moment, then fly as small pictures to where
 * their stock is seen. Suits tells whether a batch may go this way. Show runs until the stay is
 * over and starts Leave without waiting for it, so it ends while pieces are still to fly. Leave
 * sends them off through Fly, waits for them and destroys the whole object. Its targets come from
 * a list that RewardPlace components join when enabled and quit when disabled.
 */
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
    // Entries whose component has gone are dropped here too, not just this one.
    std::erase_if(places(), [this](auto& place) { return !place || place.get() == this; });
}
Ref<RewardPlace> RewardPlace::Of(RewardType type) {
    // Searched from the back, so the place enabled last wins; once it is disabled, the one before
    // it is found again.
    for (auto& place : places() | std::views::reverse)
        if (place && place->_type == type) return place;
    return {};
}

bool AddItemsFlight::Suits(const rewards::NotificationRewards& rewards) {
    constexpr int most = 6;    // of them can be told apart in passing
    constexpr RewardType stocks[] = {RewardType::PremiumCurrency, RewardType::Runestones, RewardType::Energy,
                                     RewardType::SeasonPassXp, RewardType::VipXp};
    return rewards.chests.empty() && rewards.items.empty() && rewards.boosters.empty() && rewards.count() <= most
           && std::ranges::all_of(rewards.miscRewards, [&](auto& reward) {
                  return std::ranges::find(stocks, reward.rewardType) != std::end(stocks);
              });
}

Task<> AddItemsFlight::Show(rewards::NotificationRewards rewards) {
    co_await scope.join();
    _reward->Init(rewards);
    _ownPlaceGroup->setAlpha(0);
    const int count = rewards.count();
    _panel->transform().setLocalScale(vec3(0));
    co_await tweenLocalScale(_panel->transform(), vec3(count > 3 ? 0.8f : 1), _comeDuration).ease(Ease::OutBack);
    co_await WaitFor::Seconds(_stay + 0.15f * float(count - 1));
    // Leave pairs these by index with the cards of _reward, so dust before the others has to match
    // the order there.
    std::vector<int> amounts;
    for (auto& dust : rewards.dusts) amounts.push_back(dust.amount);
    for (auto& reward : rewards.miscRewards) amounts.push_back(reward.amount);
    Leave(std::move(amounts)).forget();
}

Task<> AddItemsFlight::Leave(std::vector<int> amounts) {
    co_await scope.join();
    // An amount of 3 sends 3 pieces; 500 sends 8 if it is alone and 5 beside others. Even 0 sends
    // one.
    const int most = amounts.size() > 1 ? 5 : 8;
    const auto rewards = _reward->Rewards();
    std::vector<IPromise> flying;
    for (std::size_t i = 0; i < rewards.size() && i < amounts.size(); ++i) {
        auto& reward = *rewards[i];
        const auto picture = reward.findBelow<MiscRewardController>()->object().at("Icon")->find<Image>()->sprite();
        Ref<Rect> target;
        if (auto place = RewardPlace::Of(reward.GetRewardType())) target = place->find<Rect>();
        if (!target) {
            _ownPicture->setSprite(picture);
            _ownPlaceGroup->tweenAlpha(1, _comeDuration);
            target = _ownPlace;
        }
        auto& card = reward.object();
        const auto from = card.find<Rect>()->onScreen().middle();
        tweenLocalScale(card.transform(), vec3(0), _comeDuration).ease(Ease::InBack);
        for (int piece = 0; piece < std::clamp(amounts[i], 1, most); ++piece) {
            // The pieces hang below this object and not below the card, which is shrinking to
            // nothing meanwhile.
            auto* flown = Instantiate<Image>(*_piece, &object());
            flown->setSprite(picture);
            flying.push_back(Fly(&flown->rect(), from, target));
            co_await WaitFor::Seconds(_gap);
        }
    }
    tweenLocalScale(_panel->transform(), vec3(0), _comeDuration).ease(Ease::InBack);
    // The pieces are children of this object, so destroying it earlier would cut their flight
    // short.
    co_await All(std::move(flying));
    co_await _ownPlaceGroup->tweenAlpha(0, _comeDuration);
    Destroy(&object());
}

Task<> AddItemsFlight::Fly(Ref<Rect> piece, vec2 from, Ref<Rect> target) {
    co_await scope.join();
    auto& random = Application::current().random();
    const vec2 start(random.range(-_spread, _spread), random.range(-_spread, _spread));
    co_await moveTo(*piece, piece->above()->fromScreen(from) + start, 0.12f).ease(Ease::OutQuad);
    if (!target) co_return;    // its screen has just been left
    tweenLocalScale(piece->transform(), vec3(0.5f), _flyDuration).ease(Ease::InQuad);
    co_await moveTo(*piece, piece->above()->fromScreen(target->onScreen().middle()), _flyDuration).ease(Ease::InQuad);
    // Asked again, since the target can vanish during the flight.
    if (target)
        if (auto* pressed = target->find<kit::Clickable>()) pressed->AnimateClick();
    Destroy(&piece->object());
}

}
