/*
 * Lets the player put pawns from his armory on his zone, one by one or all at once. The list's
 * events set _selectedArmoryPawn, and that choice decides what Update shows, which square
 * FindMeant picks and whom HandlePlaceClick places. Clicks on the board become plans or go
 * straight to execution through _actionService, while auto-placing hands its squares to the match.
 * Enter resets the shared fields before it binds the handlers, and Leave takes back the board's
 * callback and the shadow.
 */
#include "game/Board/Entities/Ghost.h"
#include "game/Board/Markers.h"
#include "game/Board/RendererController.h"
#include "game/Board/Spawners.h"
#include "game/Core/Match/LocalMatch.h"
#include "game/Core/Match/SquadPower.h"
#include "game/Flow/TurnStates.h"
#include "rules/Choices.h"

namespace tindlewick::flow {

DATA_ASSET(PlacingState, PlayerState)

using namespace actions;

void PlacingState::Enter(State* prev) {
    PlayerState::Enter(prev);
    deselectPawn();
    _zone = match()->layout().GetZone(match()->player());
    _selectedArmoryPawn.reset();
    _carriedTo.reset();
    // HandlePlaceClick and HandleAutoPlaceClicked each take one of these and stop if they get
    // nothing, so every visit starts with fresh ones.
    _placing = {};
    _autoPlacing = {};
    inState.on(_inputSubsystem->Gameplay().OnClickOrTouch, this, &PlacingState::HandleClickOrTouch);
    auto& events = match()->events();
    inState.on(events.Actions.OnConfirmed, this, &PlacingState::HandleActionConfirmed);
    inState.on(events.Placing.OnAutoPlaceClicked, this, &PlacingState::HandleAutoPlaceClicked);
    inState.on(events.Placing.OnPawnSelected, this, &PlacingState::HandlePawnSelected);
    inState.on(events.Placing.OnPawnDeselected, this, &PlacingState::HandlePawnDeselected);
    inState.on(events.Placing.OnCarried, this, [this](std::optional<vec2> place) { _carriedTo = place; });
    inState.on(events.Placing.OnDropped, this, &PlacingState::HandleDropped);
    if (board()) board()->meantAt = [this](vec2 place) { return FindMeant(place); };
}

void PlacingState::Leave(State* next) {
    PlayerState::Leave(next);
    // The callback captures this state, so the board mustn't keep it once the state is left.
    if (board()) board()->meantAt = nullptr;
    dropShadow();
}

// Where a pointer or a finger shows a free square, whoever waits to be placed can be seen on it.
void PlacingState::Update() {
    auto* markers = board() && _selectedArmoryPawn ? board()->find<board::Markers>() : nullptr;
    // A pawn carried from the list counts before the pointer: as long as _carriedTo holds a place,
    // the marker's square is ignored.
    auto* square = !markers ? nullptr : _carriedTo ? FindMeant(*_carriedTo) : markers->pointed();
    // A square is found only with a chosen pawn, so isFree also vouches for _selectedArmoryPawn
    // below. Whoever already has a ghost gets no shadow.
    const bool isFree = square && IsFree(*square) && !board()->views().Ghosts.Get(_selectedArmoryPawn->id);
    // A shadow of the pawn chosen before goes first. As isNew is read after this, the new pawn's
    // shadow appears in the same update.
    if (!isFree || (_shadow && _shadow->id() != _selectedArmoryPawn->id)) dropShadow();
    if (!isFree) return;
    const bool isNew = !_shadow;
    if (isNew)
        _shadow = board()->spawners().Ghosts.SpawnShadow(_selectedArmoryPawn->WithCoordinates(square->coordinates()));
    if (_shadow) {
        // The shadow is spawned once and then moved, so going from one free square to the next
        // raises no further OnPointed.
        _shadow->transform().setPosition(square->transform().position());
        board()->find<board::RendererController>()->RenderHeld(_shadow->pawn(), square->coordinates());
    }
    if (_shadow && isNew) match()->events().Placing.OnPointed(true);
}

bool PlacingState::IsFree(const board::Tile& square) const {
    return !square.pawn() && !square.ghost() && !square.obstacle()
           && std::ranges::find(_zone, square.coordinates()) != _zone.end();
}

// Beside the zone he only stays chosen.
void PlacingState::HandleDropped(vec2 place) {
    auto* square = Active && _selectedArmoryPawn ? FindMeant(place) : nullptr;
    if (square && IsFree(*square)) HandlePlaceClick(square->coordinates()).forget();
}

void PlacingState::dropShadow() {
    // OnPointed(false) is raised only if there was a shadow, which pairs it with the
    // OnPointed(true) from Update however often this is called.
    if (!_shadow) return;
    _shadow->Destroy();
    _shadow = nullptr;
    if (board()) board()->find<board::RendererController>()->RenderHeld(nullptr);
    if (match()) match()->events().Placing.OnPointed(false);
}

// ---- the board -----------------------------------------------------------------------------------------------------
// While somebody waits to be placed, a free square of the zone counts before whoever hides it.
board::Tile* PlacingState::FindMeant(vec2 place) const {
    const auto found = _raycastService->CastThrough(input::ClickOrTouchContext::Click(place));
    if (found.empty()) return nullptr;
    auto* ground = found.back().tile.get();
    // Only the first and the last hit matter. With a figure on A drawn before zone square B, a
    // chosen pawn makes this B, and without one it is A.
    const bool isWanted =
        _selectedArmoryPawn && !found.back().isFigure && _clickService->IsZone(found.back(), match()->player());
    return isWanted ? ground : found.front().tile.get();
}

void PlacingState::HandleClickOrTouch(input::ClickOrTouchContext context) {
    if (!Active) return;
    if (_raycastService->CheckForUI(context)) return;
    auto* tile = FindMeant(context.Position);
    if (!tile) return HandleVoidClick();
    // The order decides: a tap on a pawn or a ghost deals with him even while somebody waits to be
    // placed, and only then does the zone count.
    if (auto* pawn = tile->pawn()) return HandlePawnClick(*pawn);
    if (auto* ghost = tile->ghost()) return HandleRemoveClick(*ghost);
    if (_selectedArmoryPawn && std::ranges::find(_zone, tile->coordinates()) != _zone.end())
        return HandlePlaceClick(tile->coordinates()).forget();
    HandleVoidClick();
}

void PlacingState::HandleVoidClick() {
    deselectPawn();
    // _selectedArmoryPawn isn't reset here; HandlePawnDeselected does that before it calls this.
    _actionService->Cancel();
    _actionService->Plan(std::make_shared<NoopAction>());
}

void PlacingState::HandlePawnClick(Pawn& pawn) {
    deselectPawn();
    pawn.Select();
    _actionService->Cancel();
    offerSurrender(pawn);
}

void PlacingState::HandleRemoveClick(const Pawn& ghost) {
    auto* planned = dynamic_cast<RemoveAction*>(_actionService->planned().get());
    // A second tap on the same ghost leaves the plan for his removal as it is.
    if (planned && planned->pawn.id == ghost.id()) return;
    _actionService->Cancel();
    auto* info = match()->GetPlayerInfo(match()->player());
    if (!info) return;
    auto own = std::ranges::find(info->armory, ghost.id(), &wire::GameplayPawn::id);
    // A ghost whose id isn't in the player's own armory gets no plan, though the earlier one is
    // already cancelled.
    if (own != info->armory.end()) _actionService->Plan(std::make_shared<RemoveAction>(*own, ghost.coordinates()));
}

Task<> PlacingState::HandlePlaceClick(BoardCoordinates coordinates) {
    co_await inState.join();
    auto placed = std::ranges::count(match()->state().Ghosts(), match()->player(), [](auto& g) { return g->player; });
    auto placing = _placing.take();
    // A copy, since the selection can change while the actions below are awaited. Both callers
    // make sure that somebody is chosen.
    const auto chosen = *_selectedArmoryPawn;
    auto* ghost = board()->views().Ghosts.Get(chosen.id);    // he stands somewhere already, and goes there instead
    // The limit holds for newcomers only. With three placements and three ghosts a fourth pawn is
    // turned away, but any of the three can still move.
    if (!placing || (!ghost && placed >= match()->placements())) co_return;
    const auto from = ghost ? ghost->pawn()->coordinates() : BoardCoordinates::Invalid;
    _actionService->Cancel();
    // Moving is a removal followed by a placement. If the removal fails, the pawn keeps his old
    // square and isn't placed a second time.
    if (ghost && !co_await _actionService->Execute(std::make_shared<RemoveAction>(chosen, from))) co_return;
    auto pawn = chosen.WithCoordinates(coordinates);
    co_await _actionService->Execute(std::make_shared<PlaceAction>(pawn, coordinates));
    _inputSubsystem->SetGameplayInputActive(true);    // the list switches it off while the pointer is over it
}

// ---- the list of pawns ---------------------------------------------------------------------------------------------
void PlacingState::HandlePawnSelected(wire::GameplayPawn pawn) {
    deselectPawn();
    _selectedArmoryPawn = pawn;
    // Choosing somebody who already stands as a ghost plans his removal; anybody else gets a
    // placement that has no square yet.
    if (auto* ghost = board() ? board()->views().Ghosts.Get(pawn.id) : nullptr) HandleRemoveClick(*ghost->pawn());
    else _actionService->Plan(std::make_shared<PlaceAction>(pawn));
}

Task<> PlacingState::HandlePawnDeselected(wire::GameplayPawn pawn) {
    co_await inState.join();
    // When the player goes from A to B, B's selection may arrive just after A's deselection.
    // Without this frame the reset would wipe out B and his plan.
    co_await WaitFor::Frames(1);
    if (_selectedArmoryPawn && _selectedArmoryPawn->id != pawn.id) co_return;    // another one was chosen
    _selectedArmoryPawn.reset();
    HandleVoidClick();
}

Task<> PlacingState::HandleAutoPlaceClicked() {
    co_await inState.join();
    auto placing = _autoPlacing.take();
    if (!placing) co_return;
    Map<Guid, BoardCoordinates> placements;
    auto limits = match::GetPowerLimits(*match(), match()->player());
    const auto state = match::ruledStateOf(*match());
    for (auto& [id, square] : rules::autoPlace(state, limits, rules::Formation::Together).placements)
        placements.set(id, square);
    if (!placements.empty()) {
        // The wait is set up before the ghosts are sent, so an event raised during PlaceGhosts
        // isn't missed. The race ends it after 2000 at the latest, and until then a further click
        // finds _autoPlacing taken.
        auto shown = match()->events().Ghosts.WaitForMultiPlaced();
        co_await match()->PlaceGhosts(std::move(placements));
        co_await Race({shown, Delay(2000)});
    }
    _inputSubsystem->SetGameplayInputActive(true);
}

Task<> PlacingState::HandleActionConfirmed(ActionPtr action) {
    if (action->type == ActionType::Surrender) co_return Machine->Set(PlayerTurnStateId::Surrender);
    // The plan is emptied before the action runs, so what is being carried out no longer stands as
    // planned. Surrender never gets here, as it has a state of its own.
    _actionService->Plan(std::make_shared<NoopAction>());
    co_await _actionService->Execute(action);
}

}
