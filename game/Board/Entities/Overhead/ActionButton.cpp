/*
 * Puts a confirm button over the target of a planned action and sends the plan on when it is
 * pressed. ActionsController listens to the match: a plan aimed at its own square opens the
 * button, while confirming, a turn change, deselection or death closes it. ActionButtonController
 * keeps the current plan in _action, which is also its only sign of being visible, so showing sets
 * it first and hiding clears it before the button has shrunk away. A press raises OnConfirmed, and
 * the listener for that event is what closes the button again.
 */
#include "game/Board/Entities/Overhead/ActionButton.h"

#include "engine/graphics/Camera.h"
#include "engine/motion/TransformTweens.h"
#include "engine/widgets/Interface.h"
#include "game/Board/Aiming.h"
#include "game/Board/Board.h"
#include "game/Board/Entities/Obstacle.h"
#include "game/Board/Entities/Pawn.h"

namespace tindlewick::entities {

COMPONENT(ActionButtonController, Component)
COMPONENT(ActionsController, Component)

// ---- the button --------------------------------------------------------------------------------------------------
Task<> ActionButtonController::Start() {
    _button->onClick.add(this, &ActionButtonController::Confirm);
    co_return;
}

// Of the display, or the rim of the screen.
static bool isCovered(const Area& area) {
    auto& interface = Interface::current();
    const auto screen = vec2(interface.screen().size);
    // Five samples stand for the whole area: the middle and four points 15% in from the edges. A
    // button at x 100 that is 200 wide is probed at 130, 200 and 270, so its outermost rim may
    // touch an edge without counting as covered.
    for (vec2 corner :
         {vec2(0.5f, 0.5f), vec2(0.15f, 0.15f), vec2(0.85f, 0.15f), vec2(0.15f, 0.85f), vec2(0.85f, 0.85f)}) {
        const auto point = vec2(area.x, area.y) + corner * vec2(area.width, area.height);
        if (!Area{0, 0, screen.x, screen.y}.contains(point)) return true;
        auto* panel = interface.hit(point);
        // Only widgets on an overlay canvas count as cover; a hit in another canvas space leaves
        // the point free.
        if (panel && panel->canvas() && panel->canvas()->space() == CanvasSpace::Overlay) return true;
    }
    return false;
}

// It has one usual place, where the finger finds it, and leaves that only for an enemy who could be struck instead, or
// for a panel.
static void makeRoom(Rect& rect, const actions::Action& action, match::MatchSubsystem& matches) {
    // Above, at the sides, in front, and at last on whom it is meant for; in units.
    constexpr vec2 places[] = {{0, 0}, {92, -96}, {-92, -96}, {0, -236}, {0, -150}};
    // Set before the early return below, so that without a camera or a selected pawn, and for a
    // surrender, the button still stands in its usual place.
    rect.setAt(places[0]);
    auto* camera = Camera::main();
    Ref<board::Board> board = matches.gameplay().Board;
    auto* actor = board ? board->selectedPawn.get() : nullptr;
    if (!camera || !actor || action.type == actions::ActionType::Surrender) return;

    const auto skill = actor->selectedSkill();
    // The enemies that matter are those the selected pawn could strike right now: by its plain
    // attack when no skill is chosen, otherwise by that skill.
    const auto aims = skill == wire::SkillType::None
                          ? actor->navigator().GetAttackCoordinates()
                          : skills::GetTargetableCoordinates(*matches.match(), actor->id(), skill);
    std::vector<vec2> enemies;    // head and chest
    for (auto& square : aims) {
        // The plan's own target is left out, since the button may well stand on the one it is
        // meant for.
        auto* tile = square == action.target ? nullptr : board->GetTile(square);
        if (!tile || !tile->pawn() || !tile->pawn()->isOpponentOwned()) continue;
        for (float height : {0.5f, 1.f})
            enemies.emplace_back(camera->worldToScreen(tile->pawn()->transform().toWorld({0, height, 0})));
    }

    // A button that was hidden has shrunk towards 0, and a visible one is pulsing. Measured like
    // that its area would be wrong, so it is tried at full size and gets its scale back at the
    // end.
    const auto scale = rect.transform().localScale();
    rect.transform().setLocalScale(vec3(1));
    constexpr std::ptrdiff_t panel = 1000;    // worse than any number of enemies
    auto least = std::numeric_limits<std::ptrdiff_t>::max();
    vec2 best = places[0];
    for (auto place : places) {
        rect.setAt(place);
        const auto area = rect.onScreen();
        const auto hidden = std::ranges::count_if(enemies, [&](vec2 point) { return area.contains(point); });
        // With two enemies under it and no panel a place costs 2, and with a panel but no enemy
        // 1000, so hiding enemies is still the better choice.
        const auto cost = hidden + (isCovered(area) ? panel : 0);
        // Only a strictly lower cost wins, so among equals the earlier place stays: costs of 2, 1,
        // 1 choose the second. The order of the list is therefore the order of preference.
        if (cost < least) least = cost, best = place;
        if (cost == 0) break;
    }
    rect.setAt(best);
    rect.transform().setLocalScale(scale);
}

void ActionButtonController::ShowConfirm(actions::ActionPtr action) {
    // Has to be read before _action is replaced, as isVisible() looks at nothing else. The action
    // must not be null: it is used right away.
    const bool wasVisible = isVisible();
    _action = std::move(action);
    if (auto* icon = _icons.find(_action->type)) _icon->setSprite(*icon);
    // A skill's own icon replaces the one for the action type. If neither is found, the icon keeps
    // its previous sprite.
    if (auto* skill = dynamic_cast<actions::SkillAction*>(_action.get()))
        if (auto* appearance = _skillsConfig->GetAppearance(skill->skill)) _icon->setSprite(appearance->icon);
    const bool givesUp = _action->type == actions::ActionType::Surrender;
    _button->find<Image>()->setSprite(givesUp ? _surrenderPlate : _plate);
    _surrenderCaption->setActive(givesUp);
    // A Hide may still be shrinking the button, and its completion would switch off what is being
    // shown now.
    if (!wasVisible) killTweens(&_button->object());
    _button->object().setActive(true);    // what is off has no place on the screen
    makeRoom(*_button->find<Rect>(), *_action, *_matchSubsystem);
    // A button that was already up only changes its icon, plate and place; it goes on breathing,
    // and OnShow is not raised again.
    if (wasVisible) return;

    auto& place = _button->transform();
    place.setLocalScale(vec3(0));
    Sequence show;
    show.Append(tweenLocalScale(place, vec3(1), _appearDuration).ease(Ease::OutBack)).target(&_button->object());
    // Breathing waits for the end of the entrance, because both tween the same scale.
    show.onComplete([this] { breathe(); });
    OnShow();
}

// Until somebody presses it.
void ActionButtonController::breathe() {
    // This loop has no end of its own. Whatever else wants to animate the scale has to kill the
    // button's tweens first, as Nudge and Hide do.
    tweenLocalScale(_button->transform(), vec3(_pulseSize), _pulseDuration)
        .ease(Ease::InOutSine)
        .loops(-1, LoopType::Yoyo);
}

void ActionButtonController::Nudge() {
    if (!isVisible()) return;
    auto& place = _button->transform();
    killTweens(&_button->object());
    // Jumps straight to 1.4 by default, settles back to 1 and only then breathes again.
    place.setLocalScale(vec3(_nudgeSize));
    tweenLocalScale(place, vec3(1), _appearDuration).ease(Ease::OutBack).onComplete([this] { breathe(); });
}

Button* ActionButtonController::GetButton(actions::ActionType type) const {
    return _action && _action->type == type ? _button.get() : nullptr;
}

void ActionButtonController::Hide() {
    // Several events can ask for this at once, so a second call does nothing and OnHide is raised
    // once for each showing.
    if (!isVisible()) return;
    // Cleared before the shrinking starts: a press during it confirms nothing, and a new plan
    // counts as a fresh showing.
    _action = nullptr;
    killTweens(&_button->object());
    tweenLocalScale(_button->transform(), vec3(0), _appearDuration / 2)
        .ease(Ease::InQuad)
        .onComplete([object = Ref<SceneObject>(&_button->object())] { SetActiveSafe(object, false); });
    OnHide();
}

void ActionButtonController::Confirm() {
    if (auto* match = _matchSubsystem->match(); match && _action) match->events().Actions.OnConfirmed(_action);
}

// ---- when it shows -----------------------------------------------------------------------------------------------
Task<> ActionsController::Start() {
    // The same component sits on pawns and on obstacles, so each of these neighbours is optional.
    if (auto* selectable = find<Selectable>()) selectable->OnDeselected.add(this, &ActionsController::Hide);
    if (auto* targetable = find<Targetable>()) targetable->OnUntargeted.add(this, &ActionsController::Hide);
    if (auto* killable = find<Killable>()) killable->OnKilled.add(this, &ActionsController::Hide);
    auto* match = _matchSubsystem->match();
    if (!match) co_return;
    auto& events = match->events();
    events.Actions.OnPlanned.add(this, &ActionsController::HandleActionPlanned);
    events.Actions.OnCanceled.add(this, &ActionsController::HandleActionCanceled);
    events.Actions.OnConfirmed.add(this, [this](auto&) { Hide(); });
    events.Actions.OnExecutionFinished.add(this, &ActionsController::HandleActionExecutionFinished);
    events.Gameplay.OnTurnChanged.add(this, &ActionsController::Hide);
}

board::BoardCoordinates ActionsController::coordinates() const {
    auto* pawn = find<Pawn>();
    // Without a pawn there has to be an Obstacle beside it; this is not checked.
    return pawn ? pawn->coordinates() : find<Obstacle>()->coordinates();
}

void ActionsController::HandleActionPlanned(actions::ActionPtr action) {
    // A plan for another square closes this button, so it moves along when the aim goes from one
    // target to the next.
    if (action->target != coordinates()) return Hide();
    auto isBusy = [](Pawn* pawn) { return pawn && (pawn->isMoving() || pawn->isExecutingAction()); };
    auto* tile = _matchSubsystem->gameplay().Board.as<board::Board>()->GetTile(action->origin);
    // Neither the one standing here nor the one who is to act may be moving or in the middle of an
    // action. The origin may also have no tile or no pawn, which counts as not busy.
    if (!isBusy(find<Pawn>()) && !isBusy(tile ? tile->pawn() : nullptr)) ShowConfirm(action);
}

// A plan that was made while its target was still busy has no button yet.
Task<> ActionsController::HandleActionExecutionFinished(actions::ActionPtr /*action*/) {
    co_await scope.join();
    co_await WaitFor::Frames(1);
    auto* pawn = find<Pawn>();
    auto* match = _matchSubsystem->match();
    // Read after the wait, so what counts is the selection and the plan as they stand one frame
    // after the action has ended.
    auto plan = match && pawn && pawn->selected() ? pawn->plannedAction() : nullptr;
    if (plan && plan->type != actions::ActionType::Surrender)    // nobody asked for that one yet
        match->events().Actions.OnPlanningStarted(plan);
}

Task<> ActionsController::HandleActionCanceled(actions::ActionPtr action) {
    co_await scope.join();
    co_await WaitFor::Frames(1);    // another plan may have taken its place
    // If plan A is cancelled and B is shown within that frame, action() already gives B and its
    // button stays.
    if (_actions->action() == action) Hide();
}

}
