#pragma once

#include "engine/base/Guid.h"
#include "protocol/Heroes.h"

// Armies as a player keeps them, and what the server says against them.
namespace tindlewick::wire {

ENUM(ArmoryType, std::int32_t, Ranked = 0, BattleTowerDefense, BattleTowerDefenseDraft, BattleTowerAttack, None)
ENUM(ArmoryErrorCodes, std::int32_t,
     NotEnoughAncientPower = 0, TooManyPawns, InvalidItem, InvalidCoordinates, InvalidPawnType, NotEnoughPawns,
     PawnPositionDuplicated, MinLimitsNotReached, NotEnoughAncientPowerForStar, TooManySupportPawns)
ENUM(ArmoryMessageType, std::int32_t, Error = 0, Warning, Info)

struct ArmoryPawn {
    Guid id;
    std::string heroId;    ///< who leads it, if anybody
    PawnType type{};
    Map<items::Category, std::string> equipment;    ///< item ids; none stands for a broken item, "+" for a better one
    bool isCore = false;
    FIELDS((id, as("guid")), heroId, (type, byName), equipment, isCore)
    friend bool operator==(const ArmoryPawn&, const ArmoryPawn&) = default;
};
/// Marks the place after the last pawn of an army, where another one may join.
inline ArmoryPawn EmptyArmoryPawn() { return {}; }
inline bool IsEmptyArmoryPawn(const ArmoryPawn& pawn) { return !pawn.id; }
/// What the server finds wrong with an army. It is no failure of the call.
struct ArmoryMessage {
    ArmoryErrorCodes code{};
    std::string pawn;
    items::Category slot{};
    ArmoryMessageType messageType{};
    FIELDS(code, pawn, slot, messageType)
};

struct ArmoryRequest {
    ArmoryType armoryType{};
    FIELDS((armoryType, byName))
};
struct ReadAllPawnsResponse {
    std::vector<ArmoryPawn> pawns;
    std::vector<ArmoryMessage> errors;
    std::int32_t extraSupport = 0;    ///< support pawns that are allowed beyond the usual
    FIELDS(pawns, errors, extraSupport)
};
struct SaveArmoryPawnRequest {
    ArmoryPawn pawn;
    ArmoryType armoryType{};
    FIELDS(pawn, (armoryType, byName))
};
struct SaveArmoryPawnsRequest {
    std::vector<ArmoryPawn> pawns;
    ArmoryType armoryType{};
    FIELDS(pawns, (armoryType, byName))
};
struct DeleteArmoryPawnRequest {
    Guid id;
    ArmoryType armoryType{};
    FIELDS(id, (armoryType, byName))
};
struct CopyArmoryRequest {
    ArmoryType fromType{}, toType{};
    bool checkErrors = false;
    FIELDS((fromType, byName), (toType, byName), checkErrors)
};
struct SaveArmoryPawnResponse {
    std::vector<ArmoryMessage> errors;
    FIELDS(errors)
};
using DeleteArmoryPawnResponse = SaveArmoryPawnResponse;

}
