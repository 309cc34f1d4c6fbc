/*
 * Declares the asset that builds the four kinds of match and carries the subsystems, handlers and
 * timings they share.
 */
#pragma once

#include "game/Core/Match/Handlers.h"
#include "game/Core/Match/Match.h"
#include "game/Core/Profile/ProfileSubsystem.h"

namespace tindlewick::match {

/// Makes matches, and holds what all of them work with.
class MatchFactory : public SingleAsset {
public:
    // The id is the server's own for this match; MatchSubsystem compares presence events with it
    // and resynchronizes by it. As with the other three, the caller still has to call Initialize
    // with a MatchContext.
    Pin<Match> Online(std::string id, Profiles profiles);
    Pin<Match> Local(Profiles profiles);
    Pin<Match> AI(Profiles profiles);          ///< the computer plays the opponent, on this device
    Pin<Match> Tutorial(Profiles profiles);    ///< without a communicator

    Asset<communication::CommunicationSubsystem> communication;
    Asset<config::ConfigSubsystem> config;
    Asset<MatchSubsystem> match;
    Asset<commands::CommandsSubsystem> commands;
    Asset<profile::ProfileSubsystem> profile;

    // These belong to the factory and not to a single match, so successive matches work with the
    // same handlers.
    Asset<PickingHandler> picking;
    Asset<GhostPlacedHandler> ghostPlaced;
    Asset<GhostRemovedHandler> ghostRemoved;
    Asset<SummonHandler> summon;
    Asset<MoveHandler> move;
    Asset<AttackHandler> attack;
    Asset<ExecSkillHandler> skill;
    Asset<TurnChangeHandler> turnChange;
    Asset<TimerUpdateHandler> timerUpdate;

    float emoteCooldown = 3, matchResultTimeout = 10;    ///< seconds
    FIELDS(communication, config, match, commands, profile, picking, ghostPlaced, ghostRemoved, summon, move, attack,
           skill, turnChange, timerUpdate, emoteCooldown, matchResultTimeout)
};

}
