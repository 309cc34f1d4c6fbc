/*
 * Fills three rows of a player's panel: the commander's hit points, the units by class and the
 * ancient power. The first binds to one commander and follows its attributes directly. The other
 * two count afresh from the match's pawns and ghosts at each event, so they keep no running sum
 * that could drift; until Init has given them a player they ignore these events.
 */
#include "game/UI/HUD/Players/PlayerBars.h"

#include "game/Board/Board.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Kit/Sides/Amounts.h"
#include "game/Kit/Sides/Sides.h"

#include "game/Core/Match/SquadPower.h"
#include <numeric>

namespace tindlewick::hud {

COMPONENT(PlayerHealthbar, MatchWidget)
COMPONENT(PlayerUnitCounter, MatchWidget)
COMPONENT(PlayerAncientPowerBar, MatchWidget)

using wire::PawnType;

// ---- hit points ---------------------------------------------------------------------------------------------------
Task<> PlayerHealthbar::bind(Player player) {
    co_await scope.join();
    co_await _binding.newest();
    // Let go of the old commander before the wait, so that its hit points don't move the bar in
    // between.
    _following.end();
    auto own = pawnsOf(match(), player);
    // The match state may know a commander before the board has views of any pawns. Without one in
    // the state there is nothing to wait for.
    if (std::ranges::any_of(own, [](auto& pawn) { return pawn->type == PawnType::Commander; }))
        co_await Until([this] { return board() && !board()->views().Pawns.All().empty(); });
    _pawn = board() ? board()->views().Pawns.Commander(player) : nullptr;
    // show and HandleHitpointsUpdated use _pawn unchecked, so neither may run before this test.
    if (!_pawn) co_return _bar->setValue(0);
    auto& attributes = _pawn->attributes();
    _bar->setPlanned(0);
    _bar->setValue(float(attributes.hitpoints()) / float(attributes.maxHitpoints()));
    show(attributes.hitpoints());
    _following.on(attributes.OnHitpointsUpdated, this, &PlayerHealthbar::HandleHitpointsUpdated);
}

void PlayerHealthbar::show(int hitpoints) { _value->setText(outOf(hitpoints, _pawn->attributes().maxHitpoints())); }

void PlayerHealthbar::HandleHitpointsUpdated(int previous, int updated) {
    int max = _pawn->attributes().maxHitpoints();
    // The bar gets the plain share, while the number is held between 0 and max: an update to -3 of
    // 20 counts down to 0.
    _bar->MoveTo(float(updated) / float(max));
    killTweens(_value.get());
    _value->tweenNumber(previous, std::clamp(updated, 0, max), _countDuration,
                        [max](double value) { return outOf(int(value), max); });
}

// ---- units --------------------------------------------------------------------------------------------------------
void PlayerUnitCounter::Init(Player player) {
    _player = player;
    show();
}

void PlayerUnitCounter::show() {
    if (_player == Player::None) return;
    auto units = pawnsOf(match(), _player);
    // Ghosts count like pawns, so a unit being placed shows at once.
    std::ranges::copy(ghostsOf(match(), _player), std::back_inserter(units));
    for (auto& [type, label] : _counters) {
        const int count = int(std::ranges::count(units, type, [](auto& pawn) { return pawn->type; }));
        label->setText(grouped(count));
        // The group sits on the label's parent, so the whole entry is dimmed at a count of 0.
        label->object().parent()->find<OpacityGroup>()->setAlpha(count ? 1 : _noneAlpha);
    }
}

void PlayerUnitCounter::Follow(match::EventBus& events) {
    followGhosts(events, this, [this] { show(); });
    events.Gameplay.OnSummoned.add(this, [this](auto&) { show(); });
    events.Pawns.OnKilled.add(this, [this](auto&) { show(); });
}

// ---- ancient power ------------------------------------------------------------------------------------------------
static int powerOf(const Pawns& pawns) {
    return std::accumulate(pawns.begin(), pawns.end(), 0,
                           [](int sum, auto& pawn) { return sum + pawn->attributes.numbers().ancientPower; });
}

std::optional<int> PlayerAncientPowerBar::maxAncientPower() const {
    // No value means no limit. A ranked side whose rank isn't found gets a limit of 0 instead.
    if (match().mode() != wire::GameMode::Ranked) return {};
    auto* rank = match::GetRankInformation(match(), _player);
    return rank ? rank->maxAncientPower : 0;
}

void PlayerAncientPowerBar::Init(Player player) {
    if (player == Player::None) return;
    _player = player;
    UpdateValue(powerOf(ghostsOf(match(), player)), true);    // a match that goes on after a break has some
}

void PlayerAncientPowerBar::Follow(match::EventBus& events) {
    followGhosts(events, this, [this] { HandleGhostsChanged().forget(); });
    auto update = [this](auto&) {
        // With a mod of 0 the planned part behind the bar is gone; only pawns count.
        if (_player != Player::None) UpdateValue(0, false);
    };
    events.Gameplay.OnSummoned.add(this, update);
    events.Pawns.OnKilled.add(this, update);
}

Task<> PlayerAncientPowerBar::HandleGhostsChanged() {
    co_await scope.join();
    if (_player == Player::None) co_return;
    // The ghosts are counted a frame after the event, not while it is being handled.
    co_await WaitFor::Frames(1);
    UpdateValue(powerOf(ghostsOf(match(), _player)), false);
}

void PlayerAncientPowerBar::UpdateValue(int mod, bool instant) {
    auto max = maxAncientPower();
    int current = powerOf(pawnsOf(match(), _player));
    // Ghosts fill up to the limit but don't lower what is there: 8 with 5 more of 10 gives 10, and
    // 12 of 10 stays 12.
    int target = max ? std::max(current, std::min(current + mod, *max)) : current + mod;
    // Without a limit the divisor is 1, so any power from 1 up fills the bar. A limit of 0 is
    // divided as 1 too.
    auto share = [&](int value) { return std::min(1.f, float(value) / float(std::max(1, max.value_or(1)))); };
    _bar->setPlanned(mod ? share(target) : 0);
    if (instant) _bar->setValue(share(current));
    else _bar->MoveTo(share(current));
    auto text = [max](double value) { return max ? outOf(int(value), *max) : grouped(int(value)); };
    killTweens(_value.get());
    if (instant) _value->setText(text(target));
    else _value->tweenNumber(_shown, target, _countDuration, text);
    // The next count starts from this target, even if the present one is cut short.
    _shown = target;
}

}
