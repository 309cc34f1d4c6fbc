/*
 * Holds the small helpers the rules share: when a countdown is due at a change of turn, how a
 * response is named and written, and how a configured number is read with a fallback.
 */
#include "rules/Rules.h"

#include "engine/base/Json.h"

namespace tindlewick::rules {

// The current player must still be the one whose turn starts or ends. At the end of B's turn,
// start is false and an effect with OpponentTurnEnd on A's pawn is due.
bool ShouldTick(TickOn tickOn, bool start, const MatchState& state, const PawnState& owner) {
    bool own = state.currentPlayer == owner.player();
    bool other = state.currentPlayer == wire::Opponent(owner.player());
    switch (tickOn) {
    case TickOn::EveryTurnStart: return start;
    case TickOn::EveryTurnEnd: return !start;
    case TickOn::PlayerTurnStart: return start && own;
    case TickOn::PlayerTurnEnd: return !start && own;
    case TickOn::OpponentTurnStart: return start && other;
    case TickOn::OpponentTurnEnd: return !start && other;
    }
    return false;
}

wire::ResponseCode Response::code() const {
    using enum wire::ResponseCode;
    // In the order of the alternatives of Data. The assertion below compares the counts alone, so
    // two swapped entries would still compile.
    static constexpr wire::ResponseCode codes[] = {MatchResult, TimerUpdate,   TurnChanged,  AttackPawn,
                                                   MovePawn,    GhostPlaced,   GhostRemoved, SummonPawns,
                                                   ExecSkill,   PreviewAttack, Picking,      MultiGhostPlaced};
    static_assert(std::size(codes) == std::variant_size_v<Data>);
    return codes[data.index()];
}

std::string Response::json() const {
    return std::visit([](auto& record) { return toJson(record); }, data);
}

float valueOf(const Map<std::string, float>& values, const std::string& key, float otherwise) {
    auto* value = values.find(key);
    return value ? *value : otherwise;
}

}
