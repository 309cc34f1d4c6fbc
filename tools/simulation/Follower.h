#pragma once

#include "rules/RulesMatch.h"

#include <memory>

namespace tindlewick::simulation {

/// A client without a scene. It is told the answers of a match as they travel, and nothing else: what its mirror then
/// holds must be what the rules hold. Each thread has its own.
class Follower {
public:
    Follower();
    ~Follower();

    void begin(const rules::MatchState& state);
    void hear(const rules::FuncResult& result);
    /// What the two disagree about; empty when they are the same. The cooldown of a skill that was used this turn is
    /// told as it will be, and ghosts keep the skills of their armory.
    std::string differenceTo(const rules::MatchState& state) const;

private:
    struct Client;
    std::unique_ptr<Client> _client;
};

}
