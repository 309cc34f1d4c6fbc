/*
 * Foretells how many flames each side holds when the turn changes, and shows what the difference
 * costs. Events that may move pawns or flames ask for a Refresh, which takes a new Outlook from
 * the match state and writes the texts. The last Outlook is kept, so that only a changed one is
 * animated.
 */
#include "game/UI/HUD/Players/FlameBalance.h"

#include "engine/motion/TransformTweens.h"
#include "game/Core/Match/Match.h"
#include "game/Kit/Heroes/SkillCards.h"
#include "game/Kit/Sides/Amounts.h"

namespace tindlewick::hud {

COMPONENT(FlameBalance, Panel)

void FlameBalance::Follow(match::EventBus& events) {
    auto refresh = [this](auto&&...) { Refresh().forget(); };
    events.Gameplay.OnTurnChanged.add(this, refresh);
    events.Gameplay.OnSummoned.add(this, refresh);
    events.Gameplay.OnPointCaptured.add(this, refresh);
    events.Tiles.OnPawnAdded.add(this, refresh);
    events.Tiles.OnPawnRemoved.add(this, refresh);
    events.Pawns.OnKilled.add(this, refresh);
    Refresh().forget();
}

// Whoever stands on a flame takes it before it burns anybody.
FlameBalance::Outlook FlameBalance::outlook() const {
    Outlook outlook;
    for (auto& point : match().state().CapturePoints()) {
        auto square = point.coordinates();
        auto pawn = square ? match().state().GetPawnAt(*square) : nullptr;
        // A pawn on the square outweighs whoever captured the flame before; without a pawn or a
        // square the earlier holder counts.
        auto holder = pawn ? pawn->player : point.capturedBy;
        if (holder == match().player()) ++outlook.own;
        if (holder == match().opponent()) ++outlook.opponents;
        // Only the player's own pawn on a flame not yet his makes this unsure, and only in his
        // turn, while it can still leave.
        if (match().isPlayerTurn() && holder == match().player() && point.capturedBy != holder) outlook.isSure = false;
    }
    auto& damages = _configSubsystem->gameplay().capturePointDamage;
    // The table goes by the difference: 3 flames against 1 look up 2. A difference it lacks leaves
    // the damage at 0.
    if (auto* damage = damages.find(std::abs(outlook.own - outlook.opponents))) outlook.damage = *damage;
    if (outlook.own == outlook.opponents) outlook.damage = 0;
    return outlook;
}

Task<> FlameBalance::Refresh() {
    co_await scope.join();
    co_await _refreshing.newest();
    co_await WaitFor::Frames(1);
    const auto now = outlook();
    _own->setText(grouped(now.own));
    _opponents->setText(grouped(now.opponents));
    // The side with fewer flames pays. At a tie this is false, but the damage is 0 then and both
    // costs stay hidden.
    const bool isOwn = now.own < now.opponents;
    _ownCost->object().setActive(now.damage > 0 && isOwn);
    _opponentsCost->object().setActive(now.damage > 0 && !isOwn);
    _even->object().setActive(now.damage <= 0);
    auto& cost = isOwn ? _ownCost : _opponentsCost;
    for (auto [text, wording] : {std::pair(&_even, &_evenWording), std::pair(&_ownCost, &_ownWording),
                                 std::pair(&_opponentsCost, &_opponentsWording)})
        (*text)->SetRef(now.isSure ? wording->sure : wording->open);
    cost->SetSubstitution("{amount}", grouped(now.damage));
    // Stores the new outlook and compares the old one in a single step; the same outlook again
    // leaves a running swing undisturbed.
    if (std::exchange(_shown, now) == now) co_return;
    // The swing loops without end, so it is stopped and the scale put back before it may start
    // anew.
    killTweens(&_ownCount->object());
    _ownCount->transform().setLocalScale(vec3(1));
    if (!now.isSure)
        tweenLocalScale(_ownCount->transform(), vec3(1 + _swing), _swingSeconds)
            .ease(Ease::InOutSine)
            .loops(-1, LoopType::Yoyo);
    killTweens(cost.get());
    cost->transform().setLocalScale(vec3(1.12f));
    tweenLocalScale(cost->transform(), vec3(1), 0.25f).ease(Ease::OutBack);
}

void FlameBalance::Explain() {
    const auto area = rect().onScreen();
    cards::Explain(_title.GetValue(), _explanation.GetValue(), {area.middle().x, area.y + area.height});
}

}
