/*
 * Shows a rank and plays how a match changes it, as separate steps that a caller puts in order.
 * Setup draws a rank, ApplyMatchResult moves the stars, and the two checks then read from the
 * ribbon whether the rank must change. RankUp and RankDown animate the old rank away and return
 * the new one, but _currentRank changes only in Setup, so that has to be called before AnimateIn.
 * How many stars are lit is not stored apart: it is counted from the toggles each time.
 */
#include "game/UI/MatchResult/PlayerRankController.h"

#include "engine/motion/TransformTweens.h"

namespace tindlewick::results {

COMPONENT(RankRibbonController, Component)
COMPONENT(RankValueController, Component)
COMPONENT(MatchResultGrandmasterValuesController, hud::MatchWidget)
COMPONENT(PlayerRankController, Component)

using kit::StarToggle;
using wire::Rank;

const wire::PlayerMatchResult* resultOf(wire::Player player, const wire::MatchResultResponse& matchResult) {
    // The pointer leads into matchResult and is valid only as long as that lives. Null means that
    // the player has no entry, which callers have to check.
    auto own = std::ranges::find(matchResult.playerResults, player, &wire::PlayerMatchResult::player);
    return own == matchResult.playerResults.end() ? nullptr : &*own;
}

Tween Pause(int milliseconds) {
    // A tween that changes nothing and just takes its time. The cast comes before the division, so
    // 300 gives 0.3 seconds and not the 0 of whole numbers.
    return tweenTo([] { return 0.f; }, [](float) {}, 1, float(milliseconds) / 1000);
}

// ---- the stars ----------------------------------------------------------------------------------------------------
RankRibbonController::Stars RankRibbonController::GetStars(bool lit) const {
    // Works on a copy of the references, so _stars keeps its full list. Stars that are switched
    // off are left out whether lit or not, as they are not part of this rank.
    auto stars = _stars;
    std::erase_if(stars, [&](auto& star) {
        return !star->object().isActiveSelf() || star->template find<Toggle>()->isOn() != lit;
    });
    return stars;
}

Tween RankRibbonController::Fade(bool in) {
    return find<OpacityGroup>()->tweenAlpha(in, _animationDuration).ease(Ease::OutQuint);
}

// ---- beyond the last rank -----------------------------------------------------------------------------------------
void RankValueController::Created() {
    // Both marks start invisible; UpdateValue fades in the one that fits.
    _valueIncrease->setAlpha(0);
    _valueDecrease->setAlpha(0);
}

void RankValueController::SetValue(int value) {
    _valueText->setText(culture().format(value, "N0"));
    _currentValue = value;
}

void RankValueController::UpdateValue(int newValue) {
    // The comparison needs the old value, so it comes before SetValue overwrites it. Going from
    // 120 to 95 fades in _valueDecrease; an equal value shows neither.
    if (newValue != _currentValue) (newValue > _currentValue ? _valueIncrease : _valueDecrease)->tweenAlpha(1, 0.5f);
    SetValue(newValue);
}

void MatchResultGrandmasterValuesController::Init(const wire::MatchResultResponse& matchResult, Rank rank,
                                                  wire::Player player) {
    object().setActive(rank == Rank::Grandmaster);
    auto* own = resultOf(player, matchResult);
    if (rank != Rank::Grandmaster || !own) return;
    _rankValueController->UpdateValue(own->currentRankPosition);
    // The change is added to the prestige in the profile, which is taken to be the one from before
    // the match.
    _prestigeValueController->UpdateValue(own->rankingChange + match().profiles().player.currentPrestige);
    find<OpacityGroup>()->setAlpha(0);
    Fade(true);
}

Tween MatchResultGrandmasterValuesController::Fade(bool in) {
    return find<OpacityGroup>()->tweenAlpha(in, _fadeDuration);
}

// ---- the rank -----------------------------------------------------------------------------------------------------
void PlayerRankController::Setup(Rank rank, int rankingStars) {
    _currentRank = rank;
    if (auto look = _ranksConfig->GetAppearance(rank)) {
        _rankImage->setSprite(look->image);
        _rankName->SetRef(look->name);
    }
    SetActiveSafe(_grandmasterSparkles, rank == Rank::Grandmaster);
    // The ribbon has to be set before showWay, which counts its dark stars.
    _ribbon->Setup(rank, rankingStars);
    showWay();
}

/// What the stars are for. The last rank leads nowhere, and a full one is about to.
void PlayerRankController::showWay() {
    const auto left = _ribbon->GetStars(false).size();
    // The last rank is caught before one is added, so no rank beyond the enum is looked up. This
    // and the rank changes below rely on the ranks following each other by one.
    auto next =
        _currentRank == Rank::Grandmaster ? std::nullopt : _ranksConfig->GetAppearance(Rank(int(_currentRank) + 1));
    SetActiveSafe(&_way->object(), next && left > 0);
    if (!next || left == 0) return;
    _way->SetRef(left == 1 ? _oneStarLeft : _starsLeft);
    _way->SetSubstitution("{amount}", std::to_string(left));
    _way->SetSubstitution("{rank}", next->name);
}

bool PlayerRankController::isRankUpReady(int starsOnTheWay) const {
    // Stars still in flight count as landed: with 2 dark and 2 on the way the rank is ready, with
    // 1 on the way it is not.
    return _currentRank != Rank::Grandmaster && int(_ribbon->GetStars(false).size()) <= starsOnTheWay;
}
bool PlayerRankController::isRankDownNeeded() const {
    return _currentRank != Rank::PeasantI && _ribbon->GetStars(true).empty();
}

Task<> PlayerRankController::ApplyMatchResult(wire::MatchResultResponse matchResult, wire::Player player) {
    // The result is passed by value because this coroutine outlives the call; own points into that
    // copy and stays valid across the waits.
    auto* own = resultOf(player, matchResult);
    int change = own ? own->starChange : 0;
    if (matchResult.winningPlayer == player) {
        std::vector<IPromise> flying;
        // The dark slots are listed once, before the first star lands, so each star gets its own.
        // A change of 2 with 4 dark slots fills the first two; with fewer slots than stars won,
        // the loop ends with the slots.
        for (auto& slot : _ribbon->GetStars(false)) {
            if (change-- <= 0) break;
            // The flights are collected instead of awaited, so they overlap, begun _starSpawnDelay
            // apart. The wait on them together makes sure that the last has landed before this
            // returns.
            flying.push_back(AddStar(slot));
            co_await Pause(_starSpawnDelay);
        }
        co_await All(std::move(flying));
    } else if (auto lit = _ribbon->GetStars(true);
               matchResult.winningPlayer != wire::Player::None && change < 0 && !lit.empty())
        co_await RemoveStar(lit.back());
}

// It appears, can be seen for a moment, and flies into its place.
Task<> PlayerRankController::AddStar(Ref<StarToggle> slot) {
    Ref<SceneObject> star = Instantiate(*_starSpawnTemplate, _starSpawnPosition.get());
    _onStarSpawn();
    star->transform().setLocalScale(vec3(_starSpawnStartScale));
    tweenLocalScale(star->transform(), vec3(_starSpawnTargetScale), _starSpawnStartAnimationDuration)
        .ease(Ease::OutBack);
    // The growing is not awaited, so this pause includes it: of 1000 milliseconds, 300 go to the
    // growing by default.
    co_await Pause(_starStay);
    // Runs beside the move for the same time, so the star arrives in the size of its slot.
    tweenLocalScale(star->transform(), slot->transform().localScale(), _starMoveDuration).ease(Ease::InQuad);
    co_await tweenPosition(star->transform(), slot->transform().position(), _starMoveDuration).ease(Ease::InQuad);
    _onStarAdded();
    // The slot lights up before the flying star is destroyed, so there is no gap between them.
    // showWay comes after that, because it counts dark slots.
    slot->Activate();
    Destroy(star);
    slot->Burst();
    showWay();
}

Task<> PlayerRankController::RemoveStar(Ref<StarToggle> star) {
    // Kept so that the slot can grow back at the end. The star is cleared while its scale is zero,
    // so the change to dark is not seen.
    auto scale = star->transform().localScale();
    _onStarRemove();
    co_await tweenLocalScale(star->transform(), scale * 1.2f, 0.2f).ease(Ease::OutQuint);
    co_await shakeRotation(star->transform(), 0.3f, {.strength = {0, 0, 12}});
    co_await tweenLocalScale(star->transform(), vec3(0), 0.6f).ease(Ease::InBack);
    star->Clear();
    showWay();
    co_await tweenLocalScale(star->transform(), scale, 0.3f).ease(Ease::OutCubic);
}

Task<Rank> PlayerRankController::RankUp() {
    for (auto& star : _ribbon->GetStars(true)) {
        star->Burst();
        co_await Pause(_starBurstDelay);
    }
    co_await AnimateOut();
    // There is no check for a rank above, so isRankUpReady must have said yes first; RankDown
    // needs isRankDownNeeded in the same way.
    co_return Rank(int(_currentRank) + 1);
}

Task<Rank> PlayerRankController::RankDown() {
    co_await AnimateOut();
    co_return Rank(int(_currentRank) - 1);
}

Task<> PlayerRankController::AnimateOut() {
    _onAnimateRankOut();
    // The ribbon fades while the image shrinks; only the image is waited for.
    _ribbon->Fade(false);
    co_await tweenLocalScale(_rankImage->transform(), vec3(0), _outAnimationDuration).ease(Ease::InBack);
}

Task<> PlayerRankController::AnimateIn(bool rankUp) {
    (rankUp ? _onAnimateRankIn : _onAnimateInRankDown)();
    _ribbon->Fade(true);
    // Grows the image from the zero scale at which AnimateOut left it.
    co_await tweenLocalScale(_rankImage->transform(), vec3(1), _inAnimationDuration).ease(Ease::OutBack);
}

}
