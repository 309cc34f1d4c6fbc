#include "game/UI/HUD/Turn/TurnHint.h"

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
}

void TurnHint::Update() {
    const double now = Application::current().time();
    if (!_isFollowing || !_matchSubsystem->match() || now - _lookedAt < 0.1) return;
    _lookedAt = now;
    if (const auto step = next(); step != _step) {
        _step = step, _since = now;
        if (auto* text = _texts.find(step)) _text->SetRef(*text);
    }
    show(_texts.find(_step) && (_done < _lessons || now - _since > _patience));
}

void TurnHint::show(bool shown) {
    if (std::exchange(_isShown, shown) == shown) return;
    killTweens(find<OpacityGroup>());
    find<OpacityGroup>()->tweenAlpha(shown, _fadeDuration);
}

TurnStep TurnHint::next() const {
    using enum TurnStep;
    auto* board = this->board();
    Ref<HeadUpDisplay> display = gameplay().HUD;
    if (!board || !display || !match().isInPlayingPhase() || !match().isPlayerTurn() || match().ended()) return None;
    auto& button = display->turn().button();
    if (match().type() == match::MatchType::Tutorial || !button.isEnabled()) return None;    // its lessons say it all
    if (button.isArmed()) return ConfirmEnd;

    auto* pawn = board->selectedPawn.get();
    if (!pawn) return button.isGlowing() ? End : Choose;
    if (!pawn->isPlayerOwned() || pawn->commander() || pawn->isMoving() || pawn->isExecutingAction()) return None;
    if (auto& planned = pawn->plannedAction(); planned && planned->target) {
        switch (planned->type) {
        case ActionType::Move: return ConfirmMove;
        case ActionType::Attack: return ConfirmAttack;
        case ActionType::Heal: return ConfirmHeal;
        case ActionType::Skill: return ConfirmSkill;
        default: return None;
        }
    }
    if (pawn->selectedSkill() != wire::SkillType::None) return Aim;
    const bool canMove = pawn->canMove() && !pawn->inactive(), canStrike = pawn->canAttackAndHasTargets();
    return canMove && canStrike ? ActOrStrike : canMove ? Move : canStrike ? Strike : None;
}

}
