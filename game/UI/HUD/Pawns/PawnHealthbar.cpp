/*
 * Shows hitpoints as a filling and a number, and on top of them what a planned action would
 * change. Init with a pawn follows its hitpoints, while Init with plain numbers follows nobody and
 * leaves _pawn null, which the preview and cancel handlers test. A preview leads to showPlan, a
 * cancelled action to showNow, and a real change to HandleHitpointsUpdated, which lets the number
 * run to its new value.
 */
#include "game/UI/HUD/Pawns/PawnHealthbar.h"

#include "engine/base/Percent.h"
#include "game/Board/Board.h"
#include "game/Board/Entities/Overhead/PawnOverhead.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Core/Match/Match.h"
#include "game/Kit/Sides/Amounts.h"

namespace tindlewick::hud {

COMPONENT(PawnHealthbar, MatchWidget)

void PawnHealthbar::Follow(match::EventBus& events) {
    events.Gameplay.OnAttackPreview.add(this, &PawnHealthbar::HandleAttackPreview);
    events.Actions.OnCanceled.add(this, &PawnHealthbar::HandleActionCanceled);
    events.Gameplay.OnTurnChanged.add(this, [this] {    // at one device the sides change their places
        if (match().type() == match::MatchType::Local && _pawn) Init(*_pawn);
    });
}

void PawnHealthbar::Init(entities::Pawn& pawn) {
    auto& attributes = pawn.attributes();
    // Must come first: this overload ends the old subscription and clears _pawn, so the pawn is
    // set and followed only afterwards.
    Init(pawn.player(), attributes.hitpoints(), attributes.maxHitpoints());
    _pawn = &pawn;
    _following.on(attributes.OnHitpointsUpdated, this, &PawnHealthbar::HandleHitpointsUpdated);
    showPlan();
}

void PawnHealthbar::Init(wire::Player player, int hitpoints, int maxHitpoints) {
    _following.end();
    _pawn = nullptr;
    _chance->object().setActive(false);
    // A number still running for the previous pawn would write over the new text.
    killTweens(_value.get());
    auto color = player == match().player() ? _playerDefaultColor : _opponentDefaultColor;
    _bar->setColor(color);
    _heart->setColor(color);
    _bar->setPlanned(0);
    // A maximum of 0 gives an empty bar instead of a division by zero.
    _bar->setValue(maxHitpoints ? float(hitpoints) / float(maxHitpoints) : 0);
    _value->setText(outOf(hitpoints, maxHitpoints));
}

// A loss is what lies between the two fillings; a gain lies beyond the first.
void PawnHealthbar::showPlan() {
    const auto estimate = entities::estimatedChange(*_pawn);
    const int change = estimate.least;
    if (!change) return;
    auto& attributes = _pawn->attributes();
    const int now = attributes.hitpoints(), max = attributes.maxHitpoints();
    // With 10 of 30 and an estimate of -4 to -7, left is 6 and most is 3: the planned filling
    // stays at 10/30 and the bar moves to 6/30. With +5 the planned filling goes to 15/30 and the
    // bar stays at 10/30. Clamping turns 3 - 4 into 0.
    const int left = std::clamp(now + change, 0, max), most = std::clamp(now + estimate.most, 0, max);
    _planned->setColor(change < 0 ? _damageFillColor : _healFillColor);
    _bar->setPlanned(float(std::max(left, now)) / float(max));
    _bar->MoveTo(float(std::min(left, now)) / float(max));
    _value->setText(planned(now, left, most, change < 0 ? _damagePreviewColor : _healPreviewColor));
    showChance(left);
}

// Only a plain blow or a healing can be critical. Whoever falls or is whole anyway has nothing to expect of it.
void PawnHealthbar::showChance(int least) {
    auto* actor = board()->views().Pawns.Get(match().attackPreview() ? match().attackPreview()->attacker : Guid());
    const auto plan = actor ? aimOf(actor->plannedAction()) : nullptr;
    const bool isPlain = plan && (plan->type == actions::ActionType::Attack || plan->type == actions::ActionType::Heal);
    // Rounded, not cut, because the product may lie just below the whole number. Without an actor,
    // or with another kind of plan, the chance is 0 and its sign stays hidden.
    const int chance = isPlain ? int(std::lround(actor->attributes().numbers().critical * 100)) : 0;
    // least is what the pawn would have left, not the change: of 30, the values 1 to 29 leave room
    // for a critical.
    const bool isOpen = least > 0 && least < _pawn->attributes().maxHitpoints();
    _chance->object().setActive(chance > 0 && isOpen && actor != _pawn.get());
    _chance->setText(fmt::format("<sprite=gooey-impact> {} {}", percent(std::to_string(chance)), _critical.GetValue()));
}

// Takes back what showPlan drew, from the pawn's present hitpoints.
void PawnHealthbar::showNow() {
    _chance->object().setActive(false);
    auto& attributes = _pawn->attributes();
    _bar->setPlanned(0);
    _bar->MoveTo(float(attributes.hitpoints()) / float(attributes.maxHitpoints()));
    _value->setText(outOf(attributes.hitpoints(), attributes.maxHitpoints()));
}

void PawnHealthbar::HandleAttackPreview(const wire::Attack&) {
    if (_pawn) showPlan();
}

void PawnHealthbar::HandleActionCanceled(actions::ActionPtr action) {
    using actions::ActionType;
    // Cancelling another kind of action, or one without a target, leaves the bar alone.
    bool couldHurt =
        action->type == ActionType::Attack || action->type == ActionType::Heal || action->type == ActionType::Skill;
    if (_pawn && action->target && couldHurt) showNow();
}

void PawnHealthbar::HandleHitpointsUpdated(int previous, int updated) {
    // _pawn is set whenever this runs, since clearing it goes together with ending the
    // subscription.
    int max = _pawn->attributes().maxHitpoints();
    _chance->object().setActive(false);
    updated = std::clamp(updated, 0, max);
    _planned->setColor(_damageFillColor);
    _bar->setPlanned(0);
    _bar->MoveTo(float(updated) / float(max));
    // Two quick changes would otherwise have two animations writing the same text.
    killTweens(_value.get());
    _value->tweenNumber(previous, updated, _textAnimationDuration,
                        [max](double value) { return outOf(int(value), max); });
}

}
