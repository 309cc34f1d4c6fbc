/*
 * Joins the parts of a pawn to the events of its match: blows, healing, choice and aim come in
 * through the parts' events, plans and turns through the match's, and the pawn turns them into
 * state, colour and announcements. Created must have gathered the parts before Setup fills them
 * from the match's data, and Setup may run without such data, as for some ghosts. Questions about
 * what the pawn can do are answered afresh from the match's stamina, the status effects and its
 * own rest. Several handlers are coroutines that wait a frame or more, so their effect comes later
 * than the event that called them.
 */
#include "game/Board/Entities/Pawn.h"

#include "engine/base/Enums.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"
#include "engine/physics/Collider.h"
#include "game/Board/Board.h"
#include "game/Board/Entities/Animations/ApplyRootMotion.h"
#include "game/Board/Entities/Animations/Movable.h"
#include "game/Board/Entities/Commander.h"
#include "game/Board/Entities/DisplayPawn.h"
#include "game/Board/Entities/Equipment.h"
#include "game/Board/Entities/Ghost.h"
#include "game/Board/Entities/Lean.h"
#include "game/Board/Entities/Locations.h"
#include "game/Board/Entities/Obstacle.h"
#include "game/Board/Entities/Overhead/ActionText.h"
#include "game/Board/Entities/Overhead/PawnOverhead.h"
#include "game/Board/Entities/PlayerIndicator.h"
#include "game/Board/Weapons/Armor.h"
#include "game/Board/Weapons/Weapon.h"
#include "game/Core/Player/AnalyticsNames.h"
#include "protocol/Faces.h"

namespace tindlewick::entities {
namespace {

using AttackCommand = commands::Command<wire::AttackResponse>;
using ExecSkillCommand = commands::Command<wire::ExecSkillResponse>;

// Divides the skills between isMoving and isExecutingAction: through hasExecuting a Blink counts
// as movement, any other skill as an action, so one skill command never counts as both.
bool movesItsPawn(wire::SkillType skill) { return skill == wire::SkillType::Blink; }

}

COMPONENT(Pawn, Component)

board::Board* Pawn::board() const { return _matchSubsystem->gameplay().Board.as<board::Board>().get(); }

// A pawn without a hero is told apart by its own id, so the look depends on the id alone and not
// on its place or type.
int lookOf(const wire::GameplayPawn& pawn) {
    return heroes::faceOf(pawn.heroId.empty() ? pawn.id.text() : pawn.heroId);
}

std::string portraitOf(const wire::GameplayPawn& pawn, bool isOwn) {
    return portraitOf(pawn.type, lookOf(pawn), isOwn);
}

static void logPawn(const char* event, const Pawn& pawn) {
    analytics::LogEvent(event,
                        {{"type", nameOf(pawn.type())}, {"owned", pawn.isPlayerOwned() ? "player" : "opponent"}});
}

// ---- its life ----------------------------------------------------------------------------------------------------
void Pawn::Created() {
    // Setup and the accessors use these references without looking again. Equipment, commander,
    // feedback, movable and renderer may be missing and are tested before use; the others are
    // dereferenced as they are, so a pawn needs them beside it.
    _attributes = find<Attributes>(), _navigator = find<Navigator>();
    _statusEffects = find<StatusEffects>(), _skills = find<Skills>();
    _selectable = find<Selectable>(), _targetable = find<Targetable>();
    _damageable = find<Damageable>(), _healable = find<Healable>(), _killable = find<Killable>();
    _locations = find<Locations>(), _equipment = find<Equipment>();
    _commander = find<Commander>(), _movable = find<animations::Movable>(), _renderer = find<SkinnedRenderer>();
    _feedback = find<ActionFeedback>();
}

Task<> Pawn::Start() {
    _selectable->OnSelected.add(this, [this] {
        if (match()) match()->events().Pawns.OnSelected(this);
        logPawn(analytics::EventPawnSelected, *this);
    });
    _selectable->OnDeselected.add(this, &Pawn::HandleDeselected);
    _targetable->OnTargeted.add(this, [this] {
        if (match()) match()->events().Pawns.OnTargeted(this);
    });
    _targetable->OnUntargeted.add(this, [this] {
        if (match()) match()->events().Pawns.OnUntargeted(this);
    });
    // The second number is what is left, not a difference, so it is set and never added up. That
    // is why one handler serves damage and healing alike: damage of 3 that leaves 7 simply writes
    // 7.
    auto takeHitpoints = [this](int /*amount*/, int hitpoints) { _attributes->setHitpoints(hitpoints); };
    _damageable->OnDamage.add(this, takeHitpoints);
    _healable->OnHeal.add(this, takeHitpoints);
    _killable->OnKilled.add(this, &Pawn::HandleKilled);
    // inactive() also asks the status effects, so a change among them can alter the colour
    // although _inactive stays the same.
    _statusEffects->OnChanged.add(this, [this](auto&...) { DisplayInactive().forget(); });

    // The parts above are wired in any case; without a match there are no plans or turns to hear
    // of.
    if (!match()) co_return;
    auto& events = match()->events();
    events.Gameplay.OnTurnChanged.add(this, &Pawn::HandleTurnChanged);
    // The match tells this to all its listeners, so each pawn has to pick out what concerns
    // itself.
    events.Pawns.OnSkillSelected.add(this, [this](Ref<Pawn> pawn, wire::SkillType skill) {
        if (pawn == this) _selectedSkill = skill;
    });
    events.Pawns.OnSkillDeselected.add(this, &Pawn::HandleSkillDeselected);
    events.Actions.OnPlanned.add(this, &Pawn::HandleActionPlanned);
    events.Actions.OnCanceled.add(this, &Pawn::HandleActionCanceled);
    events.Actions.OnConfirmed.add(this, &Pawn::HandleActionConfirmed);
    // No origin is compared here: whichever action has finished, the pawn forgets its own.
    events.Actions.OnExecutionFinished.add(this, [this](auto&) { _executingAction = nullptr; });
}

void Pawn::Destroyed() {
    if (!match()) return;
    // Listeners for pawns never hear of a vanishing ghost, which is why _isGhost has to be right
    // before the object goes.
    if (_isGhost) match()->events().Ghosts.OnDespawned(Ghost::From(this));
    else match()->events().Pawns.OnDespawned(this);
}

Pawn& Pawn::Setup(board::Tile* tile, std::optional<wire::GameplayPawn> pawn, bool isGhost) {
    _ref = std::move(pawn);
    // Without data the pawn has an empty id, no name and no player, and the block below is passed
    // over, so attributes, skills and status effects keep what they held before.
    _id = _ref ? _ref->id : Guid{};
    _name = _ref ? _ref->name : "";
    _player = _ref ? _ref->player : wire::Player::None;
    _selectedSkill = wire::SkillType::None;
    _isGhost = isGhost;
    // Remembered so that HandleDevicePassed can tell whether the device has really changed hands
    // since.
    _seenBy = match() ? match()->player() : wire::Player::None;
    if (_ref) {
        _inactive = _ref->inactive;
        DisplayInactive().forget();
        _statusEffects->Set(_ref->statusEffects);
        _skills->Setup(*_ref);
        if (_feedback) _feedback->Setup(_id);
        if (_equipment) _equipment->Setup(*_ref);
        _attributes->From(*_ref);
        if (_renderer) {
            showSide();
            // A look of 2 selects the part "look2", and portrait() later reads the number back
            // from the end of that name. Commanders keep the part they have.
            if (_type != wire::PawnType::Commander) _renderer->setPart(fmt::format("look{}", lookOf(*_ref)));
        }
    }
    _navigator->SetTile(tile);
    _locations->Clear();
    // Overhead and indicator are given the whole pawn, so they come after its owner, attributes
    // and tile have been set.
    if (_overhead) _overhead->Init(*this);
    if (_indicator) _indicator->Init(*this);
    auto* weapon = _equipment ? _equipment->ByCategory(items::Category::Weapon) : nullptr;
    if (weapon)
        for (auto* tool : object().findAllBelow<tools::Weapon>()) tool->ApplySkin(weapon->type);
    // Armour is worn piece by piece, and a category with nothing in it leaves that piece as it
    // was.
    if (auto* armor = object().findBelow<tools::Armor>(); armor && _equipment)
        for (auto category : {items::Category::Chest, items::Category::Legs, items::Category::Feet})
            if (auto* item = _equipment->ByCategory(category)) armor->Wear(item->type);
    return *this;
}

// Takes the pawn out of play at once and removes the figure later. Choice, aim, square and
// collider are given up before OnKilled is told, so its listeners find the square already free
// while the body is still to be seen. A commander stops there and stays on the board; any other
// pawn sinks and is then destroyed, which brings OnDespawned some time after OnKilled.
Task<> Pawn::HandleKilled() {
    logPawn(analytics::EventKill, *this);
    if (selected()) Deselect();
    if (targeted()) Untarget();
    if (auto* tile = this->tile()) tile->RemoveOccupant(&object());
    _selectable->isSelectable = _targetable->isTargetable = false;
    if (auto* collider = findBelow<Collider>()) collider->setEnabled(false);
    if (auto* lean = find<Lean>()) lean->Rise();
    // Root motion and navigation are switched off before the tween below begins to move the
    // figure.
    if (auto* walk = find<animations::ApplyRootMotion>()) walk->setEnabled(false);
    SetNavigation(false);
    if (match()) match()->events().Pawns.OnKilled(this);
    if (_type == wire::PawnType::Commander) co_return;
    if (_indicator) _indicator->Hide();
    if (_overhead) _overhead->Hide();

    auto& place = object().transform();
    // With the default values it sinks 2 units in 3 seconds, at an even pace.
    co_await tweenPosition(place, place.position() - vec3(0, _killPositionOffset, 0), _killDuration).ease(Ease::Linear);
    Destroy(&object());
}

// ---- who it is ---------------------------------------------------------------------------------------------------
bool Pawn::isPlayerOwned() const { return match() && _player == match()->player(); }
// Both questions of ownership are false without a match, so "not the opponent's" does not mean
// "the player's".
bool Pawn::isOpponentOwned() const { return match() && _player == match()->opponent(); }
BoardCoordinates Pawn::coordinates() const { return tile() ? tile()->coordinates() : BoardCoordinates::Invalid; }
// Turns a direction on the screen into a step on the board. The camera's forward is laid flat on
// the ground, so its tilt does not shorten the step, and the sum is rounded to whole squares, one
// unit to a square. With the camera looking along +z and its right along +x, one behind is the
// step {1, 0} and one to the right {0, 1}; seen from the other end, both signs turn round. Off the
// board, or without a camera, nobody is there.
bool Pawn::hasSomebodyAt(int right, int behind) const {
    auto* camera = Camera::main();
    auto* board = this->board();
    if (!camera || !board || !tile()) return false;
    auto& eye = camera->transform();
    const auto away = glm::normalize(vec3(eye.forward().x, 0, eye.forward().z));
    const auto way = eye.right() * float(right) + away * float(behind);
    auto* there = board->GetTile(coordinates() + BoardCoordinates{int(std::lround(way.z)), int(std::lround(way.x))});
    return there && there->pawn();
}
bool Pawn::isHigherThanNeighbours() const {
    // Squares side by side differ by one in row plus column, so just one of two neighbours has an
    // odd sum. Row 2, column 3 gives 5 and is raised; row 2, column 4 gives 6 and is not.
    return (coordinates().row + coordinates().column) % 2 && isBesideSomebody();
}
std::shared_ptr<const match::ServerPawn> Pawn::server() const {
    return match() ? match()->state().GetPawn(_id) : nullptr;
}
std::string Pawn::portrait() const {
    // Takes what follows the last slash; if there is none, rfind gives npos, adding 1 wraps to 0
    // and the whole path is kept. A model "Pawns/Archer" with the part "look2" on the player's
    // side becomes "Portraits/Archer-blue-2". It needs a renderer with a model and a part.
    auto figure = _renderer->model()->path.substr(_renderer->model()->path.rfind('/') + 1);
    return fmt::format("Portraits/{}-{}-{}", figure, isOpponentOwned() ? "red" : "blue", _renderer->part().back());
}

// ---- what it can do ----------------------------------------------------------------------------------------------
void Pawn::setInactive(bool inactive) {
    _inactive = inactive;
    DisplayInactive().forget();
}

// The common ground of attack, healing and skills, which add only their price and, for skills,
// CanUse. Walking asks the status effects another question, so a pawn may be able to do one and
// not the other.
bool Pawn::canPerformAction() const { return match() && !inactive() && _statusEffects->canPerformAction(); }
bool Pawn::canMove() const {
    // One point of stamina and one square of range are the least a step needs.
    return match() && !inactive() && match()->stamina() >= 1 && _attributes->range() >= 1 && _statusEffects->canMove();
}
bool Pawn::canAttack() const {
    return canPerformAction() && match()->stamina() >= _configSubsystem->gameplay().staminaConstants.attackCost;
}
bool Pawn::canHeal() const {
    return canPerformAction() && match()->stamina() >= _configSubsystem->gameplay().staminaConstants.healCost;
}
bool Pawn::CanExecSKill(wire::SkillType type) const {
    return canPerformAction() && _skills->CanUse(type)
           && match()->stamina() >= _configSubsystem->gameplay().skillConstants.GetSkillStaminaCost(type);
}
bool Pawn::canDoMoreThanWalk() const {
    return canAttack() || canHeal()
           || std::ranges::any_of(_skills->states(), [this](auto& skill) { return CanExecSKill(skill.type); });
}

bool Pawn::hasExecuting(bool moving) const {
    // Sorts the running commands this pawn has instigated. A Blink matches only when moving is
    // asked for, an attack only when it is not, and commands of other kinds match neither.
    return _commandsSubsystem->GetExecutingByInstigator(_id, [moving](const commands::ICommand& command) {
        if (auto* skill = dynamic_cast<const ExecSkillCommand*>(&command))
            return movesItsPawn(skill->Metadata().skill) == moving;
        return !moving && dynamic_cast<const AttackCommand*>(&command);
    });
}
// A pawn without a Movable never counts as moving, even while a Blink of its own is running.
bool Pawn::isMoving() const { return _movable && (_movable->IsMoving() || hasExecuting(true)); }
bool Pawn::isExecutingAction() const { return hasExecuting(false); }

Coordinates Pawn::GetTargetablesFor(ActionType type) const {
    // Reach is counted from the square the match's state has for the pawn, not from the tile its
    // figure stands on. A pawn no longer in that state, or another type of action, gives no
    // squares.
    auto pawn = server();
    if (pawn && type == ActionType::Attack) return _navigator->GetAttackCoordinates(pawn->coordinates);
    if (pawn && type == ActionType::Heal) return _navigator->GetHealCoordinates(pawn->coordinates);
    return {};
}

// The figure turns grey only once its own blow has been seen.
Task<> Pawn::DisplayInactive() {
    co_await scope.join();
    co_await _displayingInactive.newest();
    if (_isGhost) co_return;
    co_await WaitFor::Frames(1);
    // The id is copied into the test, which therefore does not read the pawn while it waits. Only
    // attacks and skills hold the colour back.
    co_await _commandsSubsystem->WaitForExecuted([id = _id](const commands::ICommand& command) {
        return command.Instigator() == id
               && (dynamic_cast<const AttackCommand*>(&command) || dynamic_cast<const ExecSkillCommand*>(&command));
    });
    co_await WaitFor::Frames(1);

    // Told after each run that gets this far, also when the pawn has become active again or has no
    // renderer. inactive() is asked only now, so what counts is the state after the waiting, not
    // the one that started it.
    OnInactiveShown();
    if (inactive() && selected()) Deselect();
    if (!_renderer) co_return;
    const auto color = inactive() ? _inactiveColor : Color{1, 1, 1, 1};
    auto now = [renderer = _renderer] {
        auto* material = renderer->sharedMaterial();
        return material ? material->getColor("_Color") : Color{1, 1, 1, 1};
    };
    // A missing material counts as white, so an active pawn without one ends here.
    if (now() == color) co_return;
    // Starts from the colour shown at this moment, so a change of mind halfway does not jump.
    // Armour has a renderer of its own and is given the same colour.
    tweenTo(
        now,
        [renderer = _renderer, armor = Ref(object().findBelow<tools::Armor>())](Color color) {
            renderer->material().setColor("_Color", color);
            if (armor) armor->find<Renderer>()->material().setColor("_Color", color);
        },
        color, _inactiveColoringDuration)
        .ease(Ease::Linear)
        .target(_renderer.get());
}

// ---- choosing and aiming -----------------------------------------------------------------------------------------
void Pawn::Select() {
    // Without this, choosing the chosen pawn again would throw away its plan.
    if (selected()) return;
    _plannedAction = _executingAction = nullptr;
    if (auto* board = this->board(); board && board->selectedPawn) board->selectedPawn->Deselect();
    _selectable->Select();
}

void Pawn::Deselect() {
    // Cleared before the part is told, so whoever hears of the deselection finds no plan left.
    _plannedAction = _executingAction = nullptr;
    _selectable->Deselect();
}

Task<> Pawn::Target() {
    co_await scope.join();
    if (targeted()) co_return;
    // The former target is let go at once but this one is marked a frame later, so targeted() is
    // still false right after the call.
    if (auto* board = this->board(); board && board->targetedPawn) board->targetedPawn->Untarget();
    co_await WaitFor::Frames(1);
    _targetable->Target();
}

void Pawn::Untarget() { _targetable->Untarget(); }

void Pawn::HandleDeselected() {
    if (!match()) return;
    if (auto* board = this->board()) {
        // An aim belongs to the pawn that was chosen and goes with it, be it at a pawn or an
        // obstacle.
        if (board->targetedPawn) board->targetedPawn->Untarget();
        if (board->targetedObstacle) board->targetedObstacle->Untarget();
    }
    auto& events = match()->events().Pawns;
    events.OnDeselected(this);
    // Listeners need to know which skill is dropped, so it is told before _selectedSkill is
    // cleared.
    events.OnSkillDeselected(this, _selectedSkill);
    _selectedSkill = wire::SkillType::None;
}

Task<> Pawn::HandleSkillDeselected(Ref<Pawn> pawn, wire::SkillType type) {
    co_await scope.join();
    co_await WaitFor::Frames(1);    // another skill may have been chosen instead
    if (pawn == this && _selectedSkill == type) _selectedSkill = wire::SkillType::None;
}

// ---- its plan ----------------------------------------------------------------------------------------------------
void Pawn::HandleActionPlanned(actions::ActionPtr action) {
    // An action is matched by the square it starts from. Either square will do, the one in the
    // match's state or the one under the figure, as the two can differ.
    auto pawn = server();
    if ((pawn && action->origin == pawn->coordinates) || action->origin == coordinates()) _plannedAction = action;
}

void Pawn::HandleActionCanceled(actions::ActionPtr action) {
    if (action && action->origin == coordinates()) _plannedAction = nullptr;
}

void Pawn::HandleActionConfirmed(actions::ActionPtr action) {
    // The plan moves on to _executingAction only for the pawn on the square of origin; it stays
    // there until an execution finishes, the choice changes or the turn does.
    if (!action || action->origin != coordinates()) return;
    _plannedAction = nullptr;
    _executingAction = action;
}

void Pawn::showSide() {
    // The figure's sides are 0 and 1, the armour's 1 and 2, so the two numbers must not be shared.
    // Without a match the pawn shows the player's side.
    if (_renderer) _renderer->setSide(isOpponentOwned() ? 1 : 0);
    // In a fight one has to see whose he is before one sees what he wears.
    if (auto* armor = object().findBelow<tools::Armor>())
        armor->find<SkinnedRenderer>()->setSide(isOpponentOwned() ? 2 : 1);
    if (_indicator) _indicator->Init(*this);
}

// The other player sees the board from its other end: colours change, and who looked a little towards the one looks
// towards the other.
void Pawn::HandleDevicePassed() {
    // Inverting twice gives the old rotation back, so this may happen only once for each change of
    // player. A figure turned 20 degrees to one side then stands 20 degrees to the other, and
    // InitialRotation follows so that both agree.
    if (_seenBy != match()->player()) {
        _seenBy = match()->player();
        transform().setRotation(glm::inverse(transform().rotation()));
        if (auto* movable = find<animations::Movable>())
            movable->InitialRotation = glm::inverse(movable->InitialRotation);
    }
    showSide();
    if (_commander) _commander->PlacePet();
    if (_overhead) _overhead->Init(*this);
}

Task<> Pawn::HandleTurnChanged() {
    co_await scope.join();
    co_await WaitFor::Frames(1);
    // Only a local match has two players at one device. Ghosts and pawns without data are left as
    // they stand.
    if (_ref && !_isGhost && match() && match()->type() == match::MatchType::Local) HandleDevicePassed();
    _plannedAction = _executingAction = nullptr;
    // Rest and range are restored at each change of turn, whichever side is next; status effects
    // may still keep the pawn inactive.
    setInactive(false);
    _attributes->setRange(_attributes->maxRange());
}

int Pawn::estimatedIncomingDamage() const {
    // A calculator that is set wins even while a preview exists. Without either, or when the
    // preview names no amount, the answer is 0.
    if (EstimatedIncomingDamageCalculator) return EstimatedIncomingDamageCalculator(*_attributes);
    auto* preview = match() && match()->attackPreview() ? &*match()->attackPreview() : nullptr;
    return preview ? preview->Damage(_id).amount.value_or(0) : 0;
}
int Pawn::estimatedIncomingHeal() const {
    if (EstimatedIncomingHealCalculator) return EstimatedIncomingHealCalculator(*_attributes);
    auto* preview = match() && match()->attackPreview() ? &*match()->attackPreview() : nullptr;
    return preview ? preview->Heal(_id).amount.value_or(0) : 0;
}

// ---- its place ---------------------------------------------------------------------------------------------------
void Pawn::Reposition(board::Tile* tile) {
    if (!tile) return;
    _navigator->SetTile(tile);
    auto place = tile->transform().position();
    // The height of the tile is dropped, so the figure stands at 0 whatever the tile's own height.
    transform().setPosition({place.x, 0, place.z});
}

void Pawn::SetNavigation(bool value) {
    if (auto* agent = find<NavAgent>()) agent->setEnabled(value);
}

// ---- ghosts ------------------------------------------------------------------------------------------------------
Ghost* Pawn::CopyAsGhost() {
    // Makes a copy that cannot be hit, chosen or steered. It does not yet count as a ghost: only
    // Setup with isGhost set does that, so each CreateGhost has to call it, or the copy would be
    // announced as a pawn when it goes.
    auto& copy = find<Ghostable>()->Create().object();
    if (auto* collider = copy.findBelow<Collider>()) collider->setEnabled(false);
    auto& pawn = *copy.find<Pawn>();
    pawn.selectable().isSelectable = false;
    pawn.SetNavigation(false);
    return &copy.add<Ghost>();
}

Ghost* Pawn::CreateGhost() {
    auto* ghost = CopyAsGhost();
    ghost->pawn()->Setup(nullptr, {}, true);
    ghost->FadeIn();
    return ghost;
}

Ghost* Pawn::CreateGhost(const wire::GameplayPawn& pawn, board::Tile* tile) {
    auto* ghost = CopyAsGhost();
    auto& look = *ghost->find<Ghostable>();
    // Whose it is can be asked only after Setup has taken over the player from the data.
    const bool isOpponent = ghost->pawn()->Setup(tile, pawn, true).isOpponentOwned();
    look.Apply(1);    // what it holds is its own now
    if (isOpponent) look.ShowOpponent();
    look.StandFirm(true);
    ghost->FadeIn();
    return ghost;
}

Ghost* Pawn::CreateGhost(board::Tile* tile) {
    auto* ghost = CopyAsGhost();
    if (tile) ghost->transform().setPosition(tile->transform().position());
    // The tile is taken over but no data, so the copy has neither id nor owner.
    ghost->pawn()->Setup(tile, {}, true);
    ghost->FadeIn();
    return ghost;
}

}
