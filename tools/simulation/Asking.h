/*
 * Turns a legal action into the matching call on a client's match and hands back the task of that
 * call, so the caller has to wait for it.
 */
#pragma once

#include "game/Core/Match/LocalMatch.h"
#include "rules/LegalActions.h"

namespace tindlewick::simulation {

/// Wants of a client's match what the rules allow there, as its screens would.
inline Task<> ask(match::Match& match, const rules::LegalAction& action) {
    using wire::RequestCode;
    switch (action.code) {
    case RequestCode::Pick: return match.Pick({action.actor});
    case RequestCode::PlaceGhost: return match.PlaceGhost(action.actor, action.square);
    case RequestCode::RemoveGhost: return match.RemoveGhost(action.actor);
    case RequestCode::MovePawn: {
        // The action names only the square to reach; the steps there are worked out from the
        // present state.
        auto request = action.request(match::ruledStateOf(match));
        return match.Move(action.actor, {{}, std::get<wire::MovePawnRequest>(request).steps});
    }
    case RequestCode::AttackPawn: return match.Attack(action.actor, action.target, action.targetType);
    case RequestCode::ExecSkill: return match.ExecSkill(action.actor, action.square, action.skill);
    default: return match.EndTurn();
    }
}

}
