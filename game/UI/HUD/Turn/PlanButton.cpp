/*
 * Offers the planned action as a button in place of the one that ends the turn. Events only set
 * _planned; LateUpdate compares it with _shown, holds it back while a pawn at its origin or target
 * is busy, and calls show when they differ. A press confirms _shown, so it sets off what the
 * button displays.
 */
#include "game/UI/HUD/Turn/PlanButton.h"

#include "game/Board/Board.h"
#include "game/Board/Entities/Pawn.h"

namespace tindlewick::hud {

COMPONENT(PlanButton, MatchWidget)

using actions::ActionType;

Task<> PlanButton::Start() {
    _button->object().setActive(false);
    _button->onClick.add(this, [this] {
        if (_shown) match().events().Actions.OnConfirmed(_shown);
    });
    return MatchWidget::Start();
}

void PlanButton::Follow(match::EventBus& events) {
    _isFollowing = true;
    auto forget = [this](auto&&...) { _planned = nullptr; };
    // An action without a target is no plan to confirm, and it also clears the one before.
    events.Actions.OnPlanned.add(this, [this](auto& action) { _planned = action->target ? action : nullptr; });
    events.Actions.OnCanceled.add(this, &PlanButton::HandleCanceled);
    events.Actions.OnConfirmed.add(this, forget);
    events.Gameplay.OnTurnChanged.add(this, forget);
    events.Gameplay.OnEnded.add(this, forget);
}

// Another plan may take its place at once.
Task<> PlanButton::HandleCanceled(actions::ActionPtr action) {
    co_await scope.join();
    co_await WaitFor::Frames(1);
    if (_planned == action) _planned = nullptr;
}

bool PlanButton::isBusyAt(std::optional<board::BoardCoordinates> square) const {
    auto* tile = square && board() ? board()->GetTile(*square) : nullptr;
    auto* pawn = tile ? tile->pawn() : nullptr;
    return pawn && (pawn->isMoving() || pawn->isExecutingAction());
}

void PlanButton::LateUpdate() {
    // Frames may come before Follow has run or while there is no match.
    if (!_isFollowing || !_matchSubsystem->match()) return;
    const bool isReady =
        _planned && _looks.find(_planned->type) && !isBusyAt(_planned->origin) && !isBusyAt(_planned->target);
    if (const auto wanted = isReady ? _planned : nullptr; wanted != _shown) show(wanted);
}

void PlanButton::show(actions::ActionPtr action) {
    const bool wasShown = bool(_shown);
    _shown = std::move(action);
    _button->object().setActive(bool(_shown));
    if (_shown) {
        const auto aim = aimOf(_shown);
        auto& look = *_looks.find(aim->type);
        auto* skill = dynamic_cast<actions::SkillAction*>(aim.get());
        auto* appearance = skill ? _skillsConfig->GetAppearance(skill->skill) : nullptr;
        // A skill brings its own icon and name; other actions, and skills without an appearance,
        // take those of their type.
        _icon->setSprite(appearance ? appearance->icon : look.icon);
        _text->SetRef(appearance ? appearance->name : look.text);    // what it does, its target tells
        _button->find<Image>()->setSprite(look.plate);
        const auto cost = _stamina ? _stamina->costOf(*_shown) : std::nullopt;
        _cost->rect().above()->object().setActive(cost.has_value());
        if (cost) _cost->setText(std::to_string(*cost));
    }
    // Going from one plan to another ends here; only appearing or vanishing touches the button
    // beneath.
    if (bool(_shown) == wasShown) return;
    // A fade still running would bring the other button back into view under this one.
    killTweens(_endTurn.get());
    _endTurn->setInteractable(false);
    if (_shown) return _endTurn->setAlpha(0);
    _endTurn->tweenAlpha(1, _fadeDuration).onComplete([group = _endTurn] { group->setInteractable(true); });
}

}
