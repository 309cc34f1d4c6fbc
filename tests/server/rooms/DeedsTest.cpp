/*
 * Feeds the same turn change to Deeds twice and compares the counts it writes as JSON.
 */
#include "server/rooms/Deeds.h"

#include "engine/base/Json.h"

#include <gtest/gtest.h>

namespace tindlewick::server {
namespace {

TEST(DeedsTest, FlamesAreWhatStrikesACommander) {
    Random random{7};
    rules::MatchState state;
    auto king = Guid::random(random);
    state.pawns.emplace_back(rules::PawnState::From(
        wire::GameplayPawn{.id = king, .type = wire::PawnType::Commander, .player = wire::Player::B}));
    wire::TurnChangedResponse turn;
    // The commander is B's, so the deed is credited to a: two hits of 25 make 50, and the 75 isn't
    // counted.
    turn.actions.push_back({.data = wire::CommanderHitPayload{king, 25, 75, {}}});
    Deeds deeds;
    deeds.follow(state, {.data = turn});
    deeds.follow(state, {.data = turn});
    EXPECT_EQ(toJson(deeds), R"({"a":{"CommanderAttack":2,"DominationPointDamage":50},"b":{}})");
}

}
}
