#include "game/UI/HUD/Turn/TurnHint.h"

#include "engine/base/Screen.h"
#include "game/Board/Board.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Core/Match/Match.h"
#include "game/UI/HUD/HeadUpDisplay.h"

namespace tindlewick::hud {

COMPONENT(TurnHint, MatchWidget)

using actions::ActionType;

void TurnHint::Follow(match::EventBus& events) {
    _isFollowing = true;
    events.Actions.OnConfirmed.add(this, [this](auto&) { ++_done; });
    auto followAll = [this](auto&... all) {
        (all.add(this, [this](auto&&...) { _changedAt = Application::current().time(); }), ...);
    };
    followAll(events.Gameplay.OnStarted, events.Gameplay.OnPhaseChanged, events.Gameplay.OnTurnChanged,
              events.Gameplay.OnStaminaUpdated, events.Gameplay.OnEnded);
    followAll(events.Commands.OnCommandPlanned, events.Commands.OnCommandExecuting, events.Commands.OnCommandExecuted);
    followAll(events.Actions.OnPlanned, events.Actions.OnCanceled, events.Actions.OnConfirmed,
              events.Actions.OnExecutionStarted, events.Actions.OnExecutionFinished);
    followAll(events.Pawns.OnSelected, events.Pawns.OnDeselected, events.Pawns.OnSkillSelected,
              events.Pawns.OnSkillDeselected, events.Tiles.OnOccupantAdded, events.Tiles.OnOccupantRemoved);
    _changedAt = Application::current().time();
}

// Whom a pawn reaches takes a search: it is made only while something changes, and until all have heard of it.
void TurnHint::Update() {
    const double now = Application::current().time();
    if (!_isFollowing || !_matchSubsystem->match() || now - _lookedAt < 0.15) return;
    _lookedAt = now;
    Ref<HeadUpDisplay> display = gameplay().HUD;
    const auto button = display ? std::pair(display->turn().button().isEnabled(), display->turn().button().isArmed())
                                : std::pair(false, false);
    if (std::exchange(_button, button) != button) _changedAt = now;
    if (now - _changedAt < 1) tell(next());
    show(_texts.find(_advice.step) && (_done < _lessons || now - _since > _patience || isWarning()));
}

void TurnHint::tell(Advice advice) {
    if (advice == _advice) return;
    _advice = std::move(advice), _since = Application::current().time();
    const bool isTouch = Application::current().get<Screen>().isTouch;
    auto* text = _texts.find(_advice.step);
    if (!text) return;
    _text->SetSubstitution("{again}", (isTouch ? _tapAgain : _clickAgain).GetValue());
    _text->SetSubstitution("{name}", _advice.name);
    _text->SetSubstitution("{other}", _advice.other);
    _text->SetSubstitution("{amount}", std::to_string(_advice.amount));
    _text->SetRef(*text);
}

// Whoever is about to end his turn too early hears it, however much he knows.
bool TurnHint::isWarning() const {
    Ref<HeadUpDisplay> display = gameplay().HUD;
    return display && display->turn().button().isArmed() && _advice.step != TurnStep::ConfirmEnd;
}

void TurnHint::show(bool shown) {
    if (std::exchange(_isShown, shown) == shown) return;
    // One goes before the other comes: nobody can read two lines at one place.
    auto fade = [this](OpacityGroup& group, bool shown) {
        killTweens(&group);
        group.tweenAlpha(shown, _fadeDuration).delay(shown ? _fadeDuration : 0);
    };
    fade(*find<OpacityGroup>(), shown);
    if (_instead) fade(*_instead, !shown);
}

TurnHint::Advice TurnHint::next() const {
    using enum TurnStep;
    auto* board = this->board();
    Ref<HeadUpDisplay> display = gameplay().HUD;
    if (!board || !display || !match().isInPlayingPhase() || !match().isPlayerTurn() || match().ended()) return {};
    auto& button = display->turn().button();
    if (match().type() == match::MatchType::Tutorial || !button.isEnabled()) return {};    // its lessons say it all

    auto* pawn = board->selectedPawn.get();
    if (!pawn || button.isArmed()) return nextOfAll();
    if (!pawn->isPlayerOwned() || pawn->commander() || pawn->isMoving() || pawn->isExecutingAction()) return {};
    if (auto& planned = pawn->plannedAction(); planned && planned->target) {
        switch (planned->type) {
        case ActionType::Move: return {ConfirmMove, pawn->name()};
        case ActionType::Attack: return {ConfirmAttack, pawn->name()};
        case ActionType::Heal: {
            auto* other = board->views().Pawns.At(*planned->target);
            return {ConfirmHeal, pawn->name(), other ? other->name() : ""};
        }
        case ActionType::Skill: return {ConfirmSkill, pawn->name()};
        default: return {};
        }
    }
    if (pawn->selectedSkill() != wire::SkillType::None) return {Aim};
    if (auto advice = nextOf(*pawn); advice.step != None) return advice;
    return {pawn->canMove() && !pawn->inactive() ? Move : None};
}

TurnHint::Advice TurnHint::nextOf(entities::Pawn& pawn) const {
    using enum TurnStep;
    auto meet = [&](TurnStep one, TurnStep some, const std::vector<board::BoardCoordinates>& squares) {
        std::vector<std::string> names;
        for (auto& square : squares)
            if (auto* other = board()->views().Pawns.At(square)) names.push_back(other->name());
        return names.empty() ? Advice()
                             : Advice{names.size() > 1 ? some : one, pawn.name(), names[0], int(names.size())};
    };
    if (pawn.canAttack())
        if (auto strike = meet(Strike, StrikeSome, pawn.GetTargetablesFor(ActionType::Attack)); strike.step != None)
            return strike;
    return pawn.canHeal() ? meet(Heal, Heal, pawn.GetTargetablesFor(ActionType::Heal)) : Advice();
}

TurnHint::Advice TurnHint::nextOfAll() const {
    using enum TurnStep;
    auto pawns = board()->views().Pawns.For(match().player());
    const auto all = std::ranges::count_if(pawns, [](auto* pawn) { return !pawn->commander(); });
    std::erase_if(pawns, [](auto* pawn) { return !pawn->canStillAct(); });
    Ref<HeadUpDisplay> display = gameplay().HUD;
    const bool isArmed = display->turn().button().isArmed();
    if (pawns.empty()) return {isArmed ? ConfirmEnd : End};
    for (auto* pawn : pawns)
        if (auto advice = nextOf(*pawn); advice.step != None) return advice;
    if (!isArmed && int(pawns.size()) == all) return {Choose};
    if (std::ranges::none_of(pawns, &entities::Pawn::canDoMoreThanWalk)) {
        const int steps = match().state().stamina / std::max(1, _configSubsystem->gameplay().staminaConstants.moveCost);
        return {steps > 1 ? StepsLeft : StepLeft, "", "", steps};
    }
    return {pawns.size() > 1 ? SomeLeft : OneLeft, pawns[0]->name(), "", int(pawns.size())};
}

}
