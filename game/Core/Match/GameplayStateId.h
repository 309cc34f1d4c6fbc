#pragma once

#include "engine/scene/StateMachine.h"

namespace tindlewick::match {

/// The course of a match on the screen.
ENUM(GameplayStateId, std::int32_t, None = 0, Start, Intro, Picking, ChoosePlayer, PlayerTurn, OpponentTurn, Pause, End)

using GameplayFlow = fsm::StateMachine<GameplayStateId>;

}
