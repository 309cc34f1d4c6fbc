#pragma once

#include "game/Board/Entities/Ghost.h"
#include "game/Core/Match/Command.h"
#include "game/Core/Match/Match.h"

// What the screens of a match ask about one side, answered by the mirror: it is never behind the board.
namespace tindlewick::hud {

using match::Match;
using wire::Player;
using Pawns = std::vector<match::ServerState::Snapshot<match::ServerPawn>>;

inline Pawns of(Pawns pawns, Player player) {
    std::erase_if(pawns, [&](auto& pawn) { return pawn->player != player; });
    return pawns;
}
inline Pawns ghostsOf(Match& match, Player player) { return of(match.state().Ghosts(), player); }
inline Pawns pawnsOf(Match& match, Player player) {
    return of(match.state().Pawns(), player);
}    ///< its commander too

/// Calls when ghosts were placed or taken back, one or several, or summoned: those placed last may be so a moment after
/// the turn has changed.
template <class F> void followGhosts(match::EventBus& events, Object* owner, F changed) {
    auto call = [changed](auto&) { changed(); };
    events.Ghosts.OnPlaced.add(owner, call);
    events.Ghosts.OnMultiPlaced.add(owner, call);
    events.Ghosts.OnRemoved.add(owner, call);
    events.Commands.OnCommandPlanned.add(owner, [changed](const Ref<commands::ICommand>& command) {
        if (dynamic_cast<const commands::Command<wire::SummonResponse>*>(command.get())) changed();
    });
}

}
