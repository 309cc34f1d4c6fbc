/*
 * Keeps two counters in step with the match: the stamina left to spend, and in the placing phase
 * the pawns already set down. Both subscribe in Follow and redraw from the match's present state
 * rather than from what an event carries. Their handlers test isInPlacingPhase, so that one
 * redraws in that phase and the other outside it. The stamina counter also prices a planned action
 * and shows what it would leave.
 */
#include "game/UI/HUD/Turn/TurnCounters.h"

#include "game/Core/Communication/ConfigSubsystem.h"
#include "game/Core/Match/Match.h"
#include "game/Kit/Sides/Amounts.h"
#include "game/Kit/Sides/Sides.h"

namespace tindlewick::hud {

COMPONENT(TurnStamina, Panel)
COMPONENT(TurnSummonings, Panel)

using actions::ActionType;

int TurnStamina::max() const {
    if (match().type() == match::MatchType::Tutorial) return _atBegin;    // its turns bring what they need
    // The larger of the two keeps the bar from overflowing at the start of a rich turn: with 10
    // points per turn and 12 at the beginning, a full bar stands for 12.
    return std::max(_configSubsystem->gameplay().staminaConstants.pointsPerTurn, _atBegin);
}
int TurnStamina::current() const { return match().state().stamina; }

void TurnStamina::Follow(match::EventBus& events) {
    events.Gameplay.OnTurnChanged.add(this, &TurnStamina::HandleTurnChanged);
    events.Gameplay.OnStaminaUpdated.add(this, &TurnStamina::HandleStaminaUpdated);
    events.Actions.OnPlanned.add(this, &TurnStamina::HandleActionPlanned);
    events.Actions.OnCanceled.add(this, &TurnStamina::HandleActionCanceled);
    UpdateValue(0, false, false);
}

void TurnStamina::HandleTurnChanged() {
    // Stored before the redraw, because max() measures the bar against it.
    _atBegin = current();
    HandleStaminaUpdated(0, 0);
}

void TurnStamina::UpdateValue(int cost, bool preview, bool highlight) {
    int left = current() - cost;
    auto share = [this](int stamina) { return max() ? float(stamina) / float(max()) : 0; };
    // With 6 of 10 left and a cost of 2, the planned part reaches to 0.6 while the bar itself
    // moves to 0.4. A maximum of zero gives a share of 0 instead of a division.
    _bar->setPlanned(preview ? share(current()) : 0);
    _bar->MoveTo(share(left));
    _value->setText(highlight ? planned(current(), left, left, _highlightTextColor) : outOf(left, max()));
}

void TurnStamina::HandleStaminaUpdated(int, int) {
    if (!match().isInPlacingPhase()) UpdateValue(0, false, false);
}

std::optional<int> TurnStamina::costOf(const actions::Action& action) const {
    auto& gameplay = _configSubsystem->gameplay();
    auto& constants = gameplay.staminaConstants;
    switch (action.type) {
    case ActionType::Move: {
        auto& walk = static_cast<const actions::MoveAction&>(action);
        // What follows the walk is priced by recursion: three steps at 1 and then an attack at 2
        // make 5. A follow-up without a price adds nothing.
        return constants.moveCost * int(walk.path.steps.size()) + (walk.then ? costOf(*walk.then).value_or(0) : 0);
    }
    case ActionType::Attack: return constants.attackCost;
    case ActionType::Heal: return constants.healCost;
    case ActionType::Skill:
        return gameplay.skillConstants.GetSkillStaminaCost(static_cast<const actions::SkillAction&>(action).skill);
    default: return {};
    }
}

void TurnStamina::HandleActionPlanned(actions::ActionPtr action) {
    if (match().isInPlacingPhase()) return;
    if (action->type == ActionType::None || !action->target) return UpdateValue(0, false, false);
    // An action that costs nothing, or has no price, leaves the counter as it was.
    if (auto cost = costOf(*action).value_or(0)) UpdateValue(cost, true, true);
}

void TurnSummonings::Follow(match::EventBus& events) {
    UpdateCount();
    events.Gameplay.OnTurnChanged.add(this, &TurnSummonings::HandleChanged);
    followGhosts(events, this, [this] { HandleChanged().forget(); });
}

Task<> TurnSummonings::HandleChanged() {
    co_await scope.join();
    if (!match().isInPlacingPhase()) co_return;
    co_await WaitFor::Frames(1);    // the board shows the change then
    UpdateCount();
}

void TurnSummonings::UpdateCount() {
    int placed = int(ghostsOf(match(), match().activePlayer()).size()), all = match().placements();
    _value->setText(outOf(placed, all));
    const auto places = _places->children();
    for (int i = 0; i < int(places.size()); ++i) {
        // With five figures, three allowed and one placed, the last two are hidden and only the
        // first is coloured as placed.
        places[i]->setActive(i < all);
        places[i]->find<Image>()->setColor(i < placed ? _placedColor : _freeColor);
    }
}

}
