/*
 * Models what a side can do as small objects: the base holds type, origin and an optional target,
 * and the derived classes add their details. Each constructor sets the type that belongs to its
 * class, so code can branch on type or ask through the virtual IsValid and Params. Actions are
 * passed on as shared ActionPtr, and a move may carry another action to follow it, which aimOf
 * brings out. They store coordinates and pawn records rather than links into the match, so IsValid
 * has to be asked with the state that counts at that moment.
 */
#pragma once

#include "game/Core/Player/Analytics.h"
#include "protocol/MatchRecords.h"
#include "rules/Paths.h"

namespace tindlewick::match {
class ServerState;
}

// What a side may do in its turn, as it is planned, confirmed and sent. An action is compared by identity.
namespace tindlewick::actions {

using board::BoardCoordinates;

// The numbers follow the order, from Surrender as 1 to Skill as 8, so an entry put in between
// shifts those after it.
ENUM(ActionType, std::int32_t, None = 0, Surrender, Wait, Move, Attack, Heal, Place, Remove, Skill)

class Action {
public:
    Action(ActionType type, BoardCoordinates origin, std::optional<BoardCoordinates> target)
        : type(type), origin(origin), target(target) {}
    virtual ~Action() = default;

    // Accepts every state unless overridden, as for NoopAction.
    virtual bool IsValid(const match::ServerState& /*state*/) const { return true; }
    virtual std::vector<analytics::Param> Params() const { return {}; }

    ActionType type;
    BoardCoordinates origin;    ///< as a rule the acting pawn's square
    // Empty for a move without a path and for a pawn not yet given a square, so test it before
    // use.
    std::optional<BoardCoordinates> target;
};
using ActionPtr = std::shared_ptr<Action>;

class NoopAction : public Action {
public:
    // Invalid stands for no square; don't look it up on the board.
    NoopAction() : Action(ActionType::None, BoardCoordinates::Invalid, {}) {}
};

class SurrenderAction : public Action {
public:
    // The target repeats the origin, so readers of target find the commander's square.
    explicit SurrenderAction(BoardCoordinates origin) : Action(ActionType::Surrender, origin, origin) {}
    bool IsValid(const match::ServerState& state) const override;
    std::vector<analytics::Param> Params() const override { return {{"action", "surrender"}}; }
};

class WaitAction : public Action {
public:
    explicit WaitAction(BoardCoordinates origin) : Action(ActionType::Wait, origin, origin) {}
    bool IsValid(const match::ServerState& state) const override;
    std::vector<analytics::Param> Params() const override { return {{"action", "wait"}}; }
};

class MoveAction : public Action {
public:
    // A move without steps or target, which IsValid refuses. As path is const, a route needs a new
    // action.
    explicit MoveAction(BoardCoordinates origin) : Action(ActionType::Move, origin, {}), path{origin, {}} {}
    // The base is built before the members, so it reads origin and destination from the parameter
    // before that is moved into the member of the same name.
    explicit MoveAction(board::Path path, ActionPtr then = nullptr)
        : Action(ActionType::Move, path.origin, path.destination()), path(std::move(path)), then(std::move(then)) {}
    bool IsValid(const match::ServerState& state) const override;
    std::vector<analytics::Param> Params() const override {
        // Counts steps, so a path of three steps reports 3.
        return {{"action", "move"}, {"distance", path.steps.size()}};
    }
    const board::Path path;
    // Null for a plain move.
    const ActionPtr then;    ///< the blow for whose sake he walks
};
/// What somebody plans in the end: he may have to walk first.
inline ActionPtr aimOf(const ActionPtr& action) {
    // The cast gives null for a null pointer or another class, and the action then comes back
    // unchanged. A walk with an attack behind it gives the attack. One level is unwrapped, not a
    // chain.
    auto* walk = dynamic_cast<const MoveAction*>(action.get());
    return walk && walk->then ? walk->then : action;
}

class AttackAction : public Action {
public:
    AttackAction(BoardCoordinates origin, BoardCoordinates target, wire::TargetType targetType)
        : Action(ActionType::Attack, origin, target), targetType(targetType) {}
    bool IsValid(const match::ServerState& state) const override;
    std::vector<analytics::Param> Params() const override;
    // Decides whether IsValid looks for an obstacle or a pawn on the target square.
    const wire::TargetType targetType;
};

class HealAction : public Action {
public:
    HealAction(BoardCoordinates origin, BoardCoordinates target) : Action(ActionType::Heal, origin, target) {}
    bool IsValid(const match::ServerState& state) const override;
    std::vector<analytics::Param> Params() const override { return {{"action", "heal"}}; }
};

class PlaceAction : public Action {
public:
    // For a pawn that has no square yet: the origin is Invalid and the target empty. The other
    // constructor sets both to the chosen square.
    explicit PlaceAction(wire::GameplayPawn pawn)
        : Action(ActionType::Place, BoardCoordinates::Invalid, {}), pawn(std::move(pawn)) {}
    PlaceAction(wire::GameplayPawn pawn, BoardCoordinates coordinates)
        : Action(ActionType::Place, coordinates, coordinates), pawn(std::move(pawn)) {}
    bool IsValid(const match::ServerState& state) const override;
    std::vector<analytics::Param> Params() const override;
    wire::GameplayPawn pawn;
};

class RemoveAction : public Action {
public:
    // IsValid uses both the square and the pawn's id, so the two should describe the same ghost.
    RemoveAction(wire::GameplayPawn pawn, BoardCoordinates coordinates)
        : Action(ActionType::Remove, coordinates, coordinates), pawn(std::move(pawn)) {}
    bool IsValid(const match::ServerState& state) const override;
    std::vector<analytics::Param> Params() const override;
    wire::GameplayPawn pawn;
};

/// What a skill does to pawns, as flags.
ENUM(SkillEffectFlag, std::int32_t, None = 0, DirectMove = 1, IndirectMove = 2, Attack = 4, StatusEffect = 8, All = 14)

class SkillAction : public Action {
public:
    // effectFlags is a sum of SkillEffectFlag values.
    SkillAction(BoardCoordinates origin, std::optional<BoardCoordinates> target, wire::SkillType skill, int effectFlags)
        : Action(ActionType::Skill, origin, target), skill(skill), _effectFlags(effectFlags) {}
    bool IsValid(const match::ServerState& state) const override;
    std::vector<analytics::Param> Params() const override;
    // True if at least one bit is shared. Flags of 6 (IndirectMove and Attack) give true for
    // Attack, as 6 & 4 is 4, and false for DirectMove, as 6 & 1 is 0. All is 14 and leaves out
    // DirectMove, so a skill with just that flag gives false for All.
    bool HasEffect(SkillEffectFlag effect) const { return (_effectFlags & int(effect)) != 0; }
    const wire::SkillType skill;

private:
    int _effectFlags;
};

}
