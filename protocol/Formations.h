/*
 * Holds saved formations in the shapes in which they are read, checked, updated and selected. A
 * formation lists its pawns with their equipment and names a commander; the validated form adds
 * error messages to it.
 */
#pragma once

#include "protocol/Armories.h"
#include "protocol/BoardRecords.h"

// Formations that a player saves: who begins where, in which order.
namespace tindlewick::wire {

/// A pawn of a saved formation, with the item in each slot.
struct FormationEntry {
    std::int32_t order = 0;
    board::BoardCoordinates coordinates;
    PawnType type{};
    std::string weapon, head, chest, legs, feet;
    FIELDS(order, coordinates, (type, byName), weapon, head, chest, legs, feet)

    FormationEntry WithOrder(int newOrder) const {
        auto copy = *this;
        copy.order = newOrder;
        return copy;
    }
    // Compares with all five slots. Pass an id that isn't empty, since an empty one equals a slot
    // without an item.
    bool HasItemEquipped(const std::string& nftId) const {
        return weapon == nftId || head == nftId || chest == nftId || legs == nftId || feet == nftId;
    }
};
struct ProfileCommander {
    CommanderType type{};
    std::optional<std::string> pet;
    FIELDS(type, pet)
};
struct NakamaFormation {
    std::string id, name;
    std::vector<FormationEntry> formation;
    ProfileCommander commander;
    FIELDS(id, name, formation, commander)
};
struct ValidatedNakamaFormation : NakamaFormation {
    std::vector<ArmoryMessage> errorMessages;
    // Adds to the fields of the base, so both travel as one flat record.
    FIELDS_OF(NakamaFormation, errorMessages)
};
struct UpdateFormationRequest {
    std::string id, name;
    std::vector<FormationEntry> formation;
    // Optional here, while a stored NakamaFormation has a commander in any case.
    std::optional<ProfileCommander> commander;
    bool ignoreErrors = false;
    FIELDS(id, name, formation, commander, ignoreErrors)
};
struct ReadAllFormationResponse {
    std::vector<ValidatedNakamaFormation> formations;
    FIELDS(formations)
};
struct SelectFormationRequest {
    std::string id;
    FIELDS(id)
};

}
