/*
 * Rewards are sorted by worth, their cards are shrunk to nothing, and they are sent out from one
 * light in overlapping flights. Play starts the flights without awaiting them; a flight ends by
 * landing its card, which sets size, glow and caption distance and counts down what is still to
 * come. The last landing flares the light and switches the cover off.
 */
#include "game/Kit/Items/RewardShow.h"

#include "engine/motion/TransformTweens.h"
#include "game/Kit/SparkBurst.h"

namespace tindlewick::items {

COMPONENT(RewardShow, Component)

static SceneObject& cardOf(RewardController& reward) { return *reward.object().at("Place"); }

// A tween, so that a screen which hurries all that moves hurries this too.
Task<> RewardShow::wait(float seconds) {
    co_await scope.join();
    // Hurry ends a wait under way by completing its tween, and the flag skips those that would
    // follow.
    if (!_isHurried) co_await tweenShare([] {}, [](float) {}, seconds).target(this);
}
void RewardShow::Hurry() {
    _isHurried = true;
    completeAllTweens();
}

Task<> RewardShow::Play(std::vector<Ref<RewardController>> rewards) {
    co_await scope.join();
    co_await _playing.newest();
    // Equal worth keeps the given order, so the last of the equals counts as the best.
    std::ranges::stable_sort(rewards, {}, [](auto& reward) { return reward->worth(); });
    _amount = _flying = int(rewards.size());
    _isBestPresented = !rewards.empty() && rewards.back()->overhang() > 0;
    // A flight compares this number before it lands, so one from an earlier show can't count down
    // the new one.
    const int show = ++_show;
    _isHurried = false;
    SetActiveSafe(_cover, _flying > 0);
    for (auto& reward : rewards) {
        reward->Shine(false, 1);
        cardOf(*reward).transform().setLocalScale(vec3(0));
        for (auto& text : reward->captions()) text->transform().setLocalScale(vec3(0));
    }
    if (rewards.empty()) co_return;
    co_await wait(_firstDelay);
    // Many rewards share about 1.4 seconds of gaps: by default ten still come 0.13 apart, twenty
    // only 0.07.
    const float gap = std::min(_gap, 1.4f / float(rewards.size()));
    for (auto& reward : rewards) {
        const bool isBest = reward == rewards.back();
        if (isBest) {
            if (_amount > 1) co_await wait(_bestDelay);
            if (!reward) co_return;
            _shine->setColor(reward->light());
            if (_isBestPresented) {    // it stands in the light, wherever that is in its row
                auto& light = _shine->rect();
                auto& card = cardOf(*reward).transform();
                card.setLocalScale(vec3(1));    // else all of it is at one point
                // Both points are turned into the space of the light's parent, and the light moves
                // by their difference.
                light.setAt(light.at() + light.above()->fromScreen(reward->BrightestOnScreen())
                            - light.above()->fromScreen(light.onScreen().middle()));
                card.setLocalScale(vec3(0));
            }
            // Worth 0 gives 0.55 of full size, worth 4 gives 0.95, and from 5 on it stays at 1.
            _shine->transform().setLocalScale(vec3(std::min(1.f, 0.55f + 0.1f * float(reward->worth()))));
            if (_amount > 1) _shine->Flare();
        }
        fly(reward, isBest, show).forget();
        co_await wait(gap);
    }
}

// Asks only whether the card's middle lies above the list's lower edge; one scrolled out at the
// top still counts as seen.
bool RewardShow::isSeen(const Rect& card) const {
    if (!_scroll || !_scroll->isActive()) return true;
    const auto seen = _scroll->rect().onScreen();
    return card.onScreen().middle().y < seen.y + seen.height;
}

Task<> RewardShow::fly(Ref<RewardController> reward, bool isBest, int show) {
    co_await scope.join();
    if (!reward) co_return;
    auto& place = *cardOf(*reward).find<Rect>();
    if (!_isHurried && isSeen(place)) {
        if (_flySound) _flySound->Play();
        Ref<kit::Shine> comet = Instantiate<kit::Shine>(*_comet, &object());
        comet->setColor(reward->light());
        auto& rect = comet->rect();
        const auto from = rect.above()->fromScreen(_shine->rect().onScreen().middle()),
                   to = rect.above()->fromScreen(place.onScreen().middle());
        comet->transform().setLocalScale(vec3(0.4f));
        tweenLocalScale(comet->transform(), vec3(1), _flyDuration).ease(Ease::OutQuad);
        co_await tweenShare([] {},
                            [&rect, from, to](float share) {    // in a small arc
                                rect.setAt(between(from, to, share) + vec2(0, 70 * std::sin(share * 3.1415927f)));
                            },
                            _flyDuration)
            .ease(Ease::OutCubic)
            .target(comet.get());
        if (comet) Destroy(&comet->object());
    }
    if (reward && show == _show) land(*reward, isBest);
}

void RewardShow::land(RewardController& reward, bool isBest) {
    auto& card = cardOf(reward).transform();
    // A card that is shown again may still be settling from its former landing.
    killTweens(&card.object());
    card.setLocalScale(vec3(isBest ? 1.5f : 1.3f));
    const bool isPresented = reward.overhang() > 0;    // it is large already
    // Alone or presented, a card ends at size 1. By default the best among six grows to 1.2 and
    // among seven to 1.06, while the others shrink to 0.86, or to 0.74 beside a presented one.
    const float size = _amount == 1 || isPresented  ? 1
                       : !isBest                    ? (_isBestPresented ? _besidePresented : _otherSize)
                       : _amount > _mostBesideLarge ? _bestAmongMany
                                                    : _bestSize;
    if (isPresented || _isBestPresented) reward.LayPlate(size);
    tweenLocalScale(card, vec3(size), isBest ? 0.34f : 0.24f).ease(Ease::OutBack);
    const float height = card.object().find<Rect>()->height();
    // Scaling about the middle draws the lower edge in by half the lost height: a card 200 high
    // moves its captions by 14 at size 0.86, and by -20 at 1.2.
    const float further = (1 - size) / 2 * height - reward.overhang();    // as close to each card
    for (auto& text : reward.captions()) {
        text->setAtY(further);
        tweenLocalScale(text->transform(), vec3(1), 0.2f).ease(Ease::OutCubic);
    }
    // Beside what stands in the great light, small lights would only look cheap.
    reward.Shine(isPresented || !_isBestPresented, isPresented    ? _presentedGlow
                                                   : _amount == 1 ? _loneGlow
                                                   : isBest       ? _bestGlow
                                                                  : _glow);
    auto* landing = Instantiate(*_landing, &card.object());
    landing->findBelow<kit::SparkBurst>()->setColor(mix(reward.light(), Color{1, 1, 1, 1}, 0.6f), reward.light());
    if (_amount == 1) landing->transform().setLocalScale(vec3(height / 392));    // it may be enlarged as a whole
    Destroy(landing, 1.5f);
    // The best starts last but may land before others, as a card out of sight has no flight, so
    // landings are counted.
    if (--_flying == 0) {
        _shine->Flare();
        SetActiveSafe(_cover, false);
    }
    if (!isBest && (_isHurried || !isSeen(*card.object().find<Rect>()))) return;    // one is heard
    if (auto* sound = _raritySounds.find(reward.rarity()); sound && *sound) (*sound)->Play();
    if (reward.worth() >= 10 && _goldSound) _goldSound->Play();
}

}
