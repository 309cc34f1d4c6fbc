#pragma once

#include "engine/base/AnyRef.h"
#include "game/Core/Match/Action.h"
#include "game/Core/Match/Command.h"
#include "protocol/Emotes.h"
#include "protocol/MatchResponses.h"

namespace tindlewick::match {

/// The notice board of one match, by topic. Who shows something of a match subscribes to the bus of the match that runs
/// when it starts; the next match has its own. What stands on the board is handed on as it comes: a handler takes a
/// Ref<Pawn> from Pawns, a Ref<Ghost> from Ghosts, and so on.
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
        Event<std::optional<vec2>> OnCarried;    ///< the chosen one over the board, to there; over nothing: none
        Event<vec2> OnDropped;                   ///< he is let go there
        Event<bool> OnPointed;    ///< a free square is, on which the chosen one can be seen, or none any more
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
        Event<AnyRef, Ref<SceneObject>> OnOccupantAdded, OnOccupantRemoved;    ///< the tile first
        Event<AnyRef, AnyRef> OnGhostAdded, OnGhostRemoved;
        Event<AnyRef, AnyRef> OnPawnAdded, OnPawnRemoved;
    } Tiles;

    struct GhostEvents {
        Event<AnyRef> OnSpawned, OnDespawned, OnPlaced, OnRemoved;
        Event<std::vector<AnyRef>> OnMultiPlaced;
        Promise<std::vector<AnyRef>> WaitForMultiPlaced();
        EventBus* bus;
    } Ghosts{{}, {}, {}, {}, {}, this};

    struct PawnEvents {
        Event<AnyRef> OnSpawned, OnDespawned, OnSelected, OnDeselected, OnTargeted, OnUntargeted, OnKilled;
        Event<AnyRef, wire::SkillType> OnSkillSelected, OnSkillDeselected;
    } Pawns;

    struct ObstacleEvents {
        Event<AnyRef> OnSelected, OnDeselected, OnTargeted, OnUntargeted;
    } Obstacles;

    struct GameplayEvents {
        Event<> OnStarted;
        Event<int, int> OnStaminaUpdated;    ///< before, now; also when it is the same
        Event<wire::MatchPhase> OnPhaseChanged;
        Event<std::vector<AnyRef>> OnSummoned;
        Event<int, int> OnTimeUpdated;    ///< seconds left, seconds gone
        Event<AnyRef> OnPointCaptured;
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
