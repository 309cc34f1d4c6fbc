#pragma once

#include "game/Core/Match/Action.h"
#include "game/Core/Match/Command.h"
#include "game/Core/Match/Message.h"
#include "protocol/MatchResponses.h"

namespace tindlewick::board {
class Tile;
}
namespace tindlewick::entities {
class Pawn;
class Ghost;
class Obstacle;
class CapturePoint;
}

namespace tindlewick::match {

using entities::CapturePoint;
using entities::Ghost;
using entities::Obstacle;
using entities::Pawn;

/// The notice board of one match, by topic. Who shows something of a match subscribes to the bus of the match that runs
/// when it starts; the next match has its own.
///
///     match.events().Gameplay.OnTurnChanged.add(this, &TurnTimer::HandleTurnChanged);
///     co_await match.events().Gameplay.WaitForTurnChanged();
class EventBus : public Object {
    template <class... A>
    static auto next(Object* bus, Event<A...>& event, std::function<bool(const A&...)> accepts = {});

public:
    struct ErrorEvents {
        Event<> OnInconsistentStateError;    ///< an answer doesn't fit the board
        Event<wire::ErrorCode, std::string> OnCommunicationError;
    } Errors;

    struct PickingEvents {
        Event<> OnUpdate;    ///< the slots are others now
        Event<> OnAutoPickingClicked;
        Promise<> WaitForUpdate();
        EventBus* bus;
    } Picking{{}, {}, this};

    struct PlacingEvents {
        Event<wire::GameplayPawn> OnPawnSelected, OnPawnDeselected;    ///< in the list of pawns to place
        Event<> OnAutoPlaceClicked;
        void FirePawnSelected(const wire::GameplayPawn& pawn);
    } Placing;

    struct ActionEvents {
        Event<actions::ActionPtr> OnPlanningStarted, OnPlanned, OnCanceled, OnConfirmed;
        Event<actions::ActionPtr> OnExecutionStarted, OnExecutionFinished;
    } Actions;

    struct CommandEvents {
        Event<Ref<commands::ICommand>> OnCommandPlanned, OnCommandExecuting, OnCommandExecuted;
        Promise<> WaitForCommandExecuted(std::function<bool(const Ref<commands::ICommand>&)> accepts);
        EventBus* bus;
    } Commands{{}, {}, {}, this};

    struct TileEvents {
        Event<Ref<board::Tile>, Ref<SceneObject>> OnOccupantAdded, OnOccupantRemoved;
        Event<Ref<board::Tile>, Ref<Ghost>> OnGhostAdded, OnGhostRemoved;
        Event<Ref<board::Tile>, Ref<Pawn>> OnPawnAdded, OnPawnRemoved;
    } Tiles;

    struct GhostEvents {
        Event<Ref<Ghost>> OnSpawned, OnDespawned, OnPlaced, OnRemoved;
        Event<std::vector<Ref<Ghost>>> OnMultiPlaced;
        Promise<std::vector<Ref<Ghost>>> WaitForMultiPlaced();
        EventBus* bus;
    } Ghosts{{}, {}, {}, {}, {}, this};

    struct PawnEvents {
        Event<Ref<Pawn>> OnSpawned, OnDespawned, OnSelected, OnDeselected, OnTargeted, OnUntargeted, OnKilled;
        Event<Ref<Pawn>, wire::SkillType> OnSkillSelected, OnSkillDeselected;
    } Pawns;

    struct ObstacleEvents {
        Event<Ref<Obstacle>> OnSelected, OnDeselected, OnTargeted, OnUntargeted;
    } Obstacles;

    struct GameplayEvents {
        Event<> OnStarted;
        Event<int, int> OnStaminaUpdated;    ///< before, now; also when it is the same
        Event<wire::MatchPhase> OnPhaseChanged;
        Event<std::vector<Ref<Pawn>>> OnSummoned;
        Event<int, int> OnTimeUpdated;    ///< seconds left, seconds gone
        Event<Ref<CapturePoint>> OnPointCaptured;
        Event<> OnTurnChanged, OnPaused;
        Event<wire::MatchResultResponse> OnPreEnd, OnEnded, OnResultUpdated;
        Event<wire::Attack> OnAttackPreview;
        Promise<> WaitForTurnChanged();
        EventBus* bus;
    } Gameplay{{}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, this};

    struct MessagesEvents {
        Event<Emote> OnEmoteSent, OnEmoteReceived;
    } Messages;
};

}
