#pragma once

#include "game/Core/Profile/Profile.h"
#include "protocol/MatchRecords.h"
#include "rules/computer/Parameters.h"

namespace tindlewick::match {

inline profile::Profile localProfile(std::string name) {
    profile::Profile profile;
    profile.userName = std::move(name);
    profile.currentRank = wire::Rank::KnightIII;
    return profile;
}

/// Who plays on this client, and against whom.
struct Profiles {
    profile::Profile player = localProfile("Local Player"), opponent = localProfile("Local Opponent");
};

/// What one side brought into the match.
struct PlayerInfo {
    profile::Profile profile;
    wire::MatchCommander commander;
    std::vector<wire::GameplayPawn> armory;
    std::optional<gameplay::ai::Parameters> parameters;    ///< where the computer plays it
    int turns = 0;                                         ///< turn changes that this client's side has seen
};

}
