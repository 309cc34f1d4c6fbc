/*
 * Defines the requests and answers for heroes. Requests name a hero by id, or a type when
 * recruiting; answers carry whole heroes, whose definition isn't among the fields and has to be
 * linked afterwards.
 */
#pragma once

#include "protocol/Heroes.h"
#include "protocol/Rewards.h"

// Heroes: hired, raised, renamed, begun anew.
namespace tindlewick::wire {

struct ReadAllHeroResponse {
    std::vector<heroes::Hero> heroes;
    std::optional<std::string> cursor;
    FIELDS(heroes, (cursor, as("Cursor")))
};
struct ReadAllHeroDefinitionsResponse {
    std::vector<heroes::HeroDefinition> definitions;
    FIELDS(definitions)
};
struct HeroRequest {
    std::string heroId;
    FIELDS(heroId)
};
struct RenameHeroRequest {
    std::string heroId, newName;
    FIELDS(heroId, newName)
};
struct ResetHeroRequest {    ///< to see what it would bring; the reset itself is a HeroRequest
    // Text rather than a bool. The default makes a request with only a hero id a preview.
    std::string heroId, dryRun = "True";
    FIELDS(heroId, dryRun)
};
struct ApplyRunestonesRequest {
    std::string heroId;
    std::int32_t runestones = 0;
    FIELDS(heroId, runestones)
};
struct RecruitMercenaryRequest {
    heroes::HeroType heroType{};
    FIELDS(heroType)
};
struct ReadHeroResponse {
    heroes::Hero hero;
    FIELDS(hero)
};
struct LevelUpHeroResponse {
    heroes::Hero hero;
    // Arrives beside the hero, so the transaction can be looked up with a TransactionRequest.
    std::string transactionId;
    FIELDS(hero, transactionId)
};
struct ResetHeroResponse {
    heroes::Hero hero;
    std::vector<RewardDefinition> rewards;
    FIELDS(hero, rewards)
};

}
