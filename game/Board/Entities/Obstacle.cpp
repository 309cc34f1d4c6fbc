/*
 * Ties an obstacle on the board to its record in the match. Setup takes over id, square and
 * behaviours; Start passes selection and targeting on to the match's events. Selecting and
 * targeting go through the board, so that the obstacle chosen before gives way first. The
 * components found in Created are optional, and each use checks for them.
 */
#include "game/Board/Entities/Obstacle.h"

#include "game/Board/Board.h"
#include "game/Board/Entities/Destructible.h"
#include "game/Board/Entities/Explosive.h"

namespace tindlewick::entities {

COMPONENT(Obstacle, Component)

void Obstacle::Created() {
    _selectable = find<Selectable>(), _targetable = find<Targetable>();
    _destructible = find<Destructible>(), _explosive = find<Explosive>();
}

Task<> Obstacle::Start() {
    // Takes a pointer to the member event and looks the match up only when the event fires, so
    // Start needs no match yet, and an event without one is dropped.
    auto tell = [this](Event<>& event, Event<AnyRef> match::EventBus::ObstacleEvents::* told) {
        event.add(this, [this, told] {
            if (match()) (match()->events().Obstacles.*told)(this);
        });
    };
    using Events = match::EventBus::ObstacleEvents;
    if (_selectable) {
        tell(_selectable->OnSelected, &Events::OnSelected);
        // Aim ends with selection: deselecting this obstacle untargets whichever one the board has
        // targeted.
        _selectable->OnDeselected.add(this, [this] {
            if (auto* board = this->board(); board && board->targetedObstacle) board->targetedObstacle->Untarget();
        });
        tell(_selectable->OnDeselected, &Events::OnDeselected);
    }
    if (_targetable) {
        tell(_targetable->OnTargeted, &Events::OnTargeted);
        tell(_targetable->OnUntargeted, &Events::OnUntargeted);
    }
    co_return;
}

// Otherwise the tile would go on listing an object that is gone.
void Obstacle::Destroyed() {
    if (_tile) _tile->RemoveOccupant(&object());
}

match::Match* Obstacle::match() const { return _matchSubsystem->match(); }
board::Board* Obstacle::board() const { return _matchSubsystem->gameplay().Board.as<board::Board>().get(); }

void Obstacle::Setup(const board::Obstacle& record, board::Tile* tile) {
    _id = record.id;
    _coordinates = record.coordinates;
    // A repeated Setup leaves the former tile first, so the obstacle is never an occupant of two.
    if (_tile) _tile->RemoveOccupant(&object());
    _tile = tile;
    if (tile) tile->AddOccupant(&object());
    // Needs both the component and the behaviour in the record; with only one of them nothing is
    // set up.
    if (_destructible && record.behaviours.destructible) _destructible->Setup(*this, *record.behaviours.destructible);
    if (_explosive && record.behaviours.explosive) _explosive->Setup(*record.behaviours.explosive);
}

bool Obstacle::HasBehaviour(ObstacleBehaviourType behaviour) const {
    return std::ranges::find(_behaviours, behaviour) != _behaviours.end();
}
// Compares whole sets: the order doesn't matter, but one behaviour more or less makes it false.
bool Obstacle::HasBehaviours(const board::ObstacleBehaviours& behaviours) const {
    return board::ToMask(_behaviours) == board::ToMask(behaviours);
}
// Looked up by id at each call, so it reflects the match's present state; empty without a match.
std::optional<match::ServerObstacle> Obstacle::server() const {
    return match() ? match()->state().GetObstacle(_id) : std::nullopt;
}

// ---- choosing and aiming: one obstacle of the board each ---------------------------------------------------------
bool Obstacle::targeted() const { return _targetable && _targetable->targeted(); }

void Obstacle::Select() {
    // Has to come before the next step, which would otherwise deselect this very obstacle when it
    // is selected already.
    if (!_selectable || _selectable->selected()) return;
    if (auto* board = this->board(); board && board->selectedObstacle) board->selectedObstacle->Deselect();
    _selectable->Select();
}

void Obstacle::Deselect() {
    if (_selectable) _selectable->Deselect();
}

Task<> Obstacle::Target() {
    co_await scope.join();
    if (!_targetable || targeted()) co_return;
    if (auto* board = this->board(); board && board->targetedObstacle) board->targetedObstacle->Untarget();
    // Leaves one frame between the old target's release and the new one's marking. It passes even
    // when nothing was targeted before.
    co_await WaitFor::Frames(1);
    _targetable->Target();
}

void Obstacle::Untarget() {
    if (_targetable) _targetable->Untarget();
}

}
