#pragma once

#include "engine/scene/StateMachine.h"

namespace tindlewick::match {

/// The course of a new player's first match: lessons in place of turns.
ENUM(TutorialStateId, std::int32_t, None = 0, Start, Intro, Picking, Placing, Playing, Match, Pause, End)

using TutorialFlow = fsm::StateMachine<TutorialStateId>;

}
