/*
 * Holds the match messages to their JSON and checks the sums drawn from an attack. Responses are
 * parsed from literal text and read field by field, requests are written out and compared as whole
 * strings, so key order counts there too. The later tests need no JSON: they build hits and
 * attacks in memory and ask them for damage, healing and remaining hitpoints. The ids X and Y are
 * shared throughout, and the literals spell out the same two ids as text.
 */
#include "engine/base/Json.h"
#include "protocol/MatchRequests.h"
#include "protocol/MatchResponses.h"

#include <gtest/gtest.h>

using namespace tindlewick;
using namespace tindlewick::wire;

namespace {

constexpr auto knight = "11111111-1111-1111-1111-111111111111";
constexpr auto priest = "22222222-2222-2222-2222-222222222222";

Guid guid(std::string_view text) {
    Guid id;
    EXPECT_TRUE(Guid::parse(text, id));
    return id;
}
// Both are set up before any test runs; the texts they parse are constexpr and therefore ready by
// then.
const Guid X = guid(knight), Y = guid(priest);

// The keys are typed by hand: client and server share the records, so a wrong one would pass every other test.
TEST(MatchRecords, ReadAStartAsTheServerSendsIt) {
    auto start = fromJson<MatchStartResponse>(R"({
        "layout": {"arena": "Vedurev", "boardSize": {"row": 13, "column": 13},
                   "zones": [{"coordinates": {"row": 1, "column": 4}, "player": 1}],
                   "obstacles": [{"id": "11111111-1111-1111-1111-111111111111", "coordinates": {"row": 5, "column": 2},
                                  "behaviours": {"None": null, "Destructible": {"maxHitpoints": 3, "hitpoints": 2},
                                                 "Explosive": {"type": 2}, "NonDestructible": {}}}],
                   "capturePoints": [{"id": "22222222-2222-2222-2222-222222222222",
                                      "coordinates": [{"row": 7, "column": 6}], "capturedBy": 2}]},
        "player": 2, "activePlayer": 1, "commanderB": {"type": 2, "pet": 2952790017},
        "armoryA": [{"coordinates": {"row": 0, "column": 0}, "id": "22222222-2222-2222-2222-222222222222",
                     "isCore": true, "name": "Wenna", "type": "Priest", "player": 1, "ancientPower": 120, "crit": 0.25,
                     "typeBonus": {"Hunter": 1.5, "King": 1}, "matchItemEquipment": {"Weapon": "w1"},
                     "items": [{"nft": "A-1", "token": "A", "type": 1, "critical": 0.1, "effectiveLevel": 2,
                                "matchItemId": "w1"}],
                     "sockets": {"A-1": ["G-1"]}, "socketedGems": [{"nft": "G-1", "token": "G"}],
                     "statusEffects": [], "skills": [300, 301], "skillStates": [{"type": 300, "maxCooldown": 4}],
                     "heroType": 4}],
        "armoryB": [], "pickingSlots": {"A": [{"locked": true, "id": "00000000-0000-0000-0000-000000000000"}], "B": []},
        "pawns": [], "skills": {"22222222-2222-2222-2222-222222222222": [{"type": 300, "cooldown": 1}]},
        "turnTime": 60, "stamina": 5, "summonings": 3, "phase": 2, "playerAName": "Ada", "playerBName": "Bo",
        "mode": "battle-tower"})");

    auto& obstacle = start.layout.obstacles.at(0);
    // Three behaviours hold an object and give three bits. None is null and adds nothing, while
    // NonDestructible counts although its object is empty.
    EXPECT_EQ(ToMask(obstacle.behaviours), 2 | 4 | 32);
    EXPECT_EQ(obstacle.behaviours.destructible->hitpoints, 2);
    EXPECT_EQ(start.layout.capturePoints.at(0).coordinates(), (BoardCoordinates{7, 6}));
    // The text has no commanderA at all; a missing key has to leave the optional empty instead of
    // failing the parse.
    EXPECT_FALSE(start.commanderA);
    // 2952790017 is 0xB0000001, the item code written as a plain decimal number.
    EXPECT_EQ(start.commanderB->pet, items::NftType::PetZaze);

    auto& pawn = start.armoryA.at(0);
    // Pawn types go by other names in the JSON: Priest is read as Cleric and Hunter as Archer.
    // Renaming an enumerator must leave those texts alone.
    EXPECT_EQ(pawn.type, PawnType::Cleric);
    // The key for this value depends on the record: a pawn has "crit" for its member critical, an
    // item has "critical" for its member crit. Swapping them would leave one of the two unread.
    EXPECT_FLOAT_EQ(pawn.critical, 0.25f);
    EXPECT_FLOAT_EQ(*pawn.typeBonus.find(PawnType::Archer), 1.5f);
    EXPECT_EQ(*pawn.equipment.find(items::Category::Weapon), "w1");
    EXPECT_EQ(pawn.items.at(0).collection, "A");
    EXPECT_FLOAT_EQ(pawn.items.at(0).crit, 0.1f);
    EXPECT_EQ(pawn.gems.at(0).nft, "G-1");
    EXPECT_EQ(pawn.skills, (std::vector{SkillType::HealingNova, SkillType::Cleanse}));
    EXPECT_TRUE(start.pickingSlots.find(Player::A)->at(0).locked);
    // One turn of cooldown is left, which is enough to block the skill.
    EXPECT_FALSE(start.skills.find(Y)->at(0).canUse());
    EXPECT_EQ(start.phase, MatchPhase::Preparation);
    EXPECT_EQ(start.mode, GameMode::BattleTower);
    // Writing must use the same names as reading, so the Cleric goes out as Priest again.
    EXPECT_NE(toJson(start).find(R"("type":"Priest")"), std::string::npos);
    EXPECT_NE(toJson(start).find(R"("mode":"battle-tower")"), std::string::npos);
}

TEST(MatchRecords, ReadTheOtherMessagesByTheirOwnKeys) {
    auto move = fromJson<MovePawnResponse>(
        R"({"pawn": "11111111-1111-1111-1111-111111111111", "from": {"row": 1, "column": 2},
            "steps": [{"row": 2, "column": 2}], "range": 3, "stamina": 4,
            "effects": {"11111111-1111-1111-1111-111111111111": [{"type": 3, "canMove": true}]}})");
    // The response calls the moving pawn "pawn", whereas MovePawnRequest writes "mover"; the two
    // records can't share one key.
    EXPECT_EQ(move.mover, X);
    EXPECT_FALSE(move.statusEffects.find(X)->at(0).inactive());

    // The key here is "executer", but the request further down is written with "executor". Both
    // spellings belong to the protocol and have to stay as they are.
    auto skill = fromJson<ExecSkillResponse>(
        R"({"executer": "11111111-1111-1111-1111-111111111111", "skill": 202, "attack": null,
            "destinations": {"11111111-1111-1111-1111-111111111111": {"row": 4, "column": 5}}})");
    EXPECT_EQ(*skill.destinations.find(X), (BoardCoordinates{4, 5}));
    EXPECT_FALSE(skill.attack);

    auto result = fromJson<MatchResultResponse>(
        R"({"matchId": "m", "playerResults": [{"tokenIncrease": "-1", "seasonPassXp": 5,
              "boosters": {"ZELT": {"type": "ZELT", "value": 0.5, "end": 7}}, "heroXpChange": [{"heroId": "h", "xp": 2}],
              "lootDrop": {"dust": {"Rare": 3}, "minted": [{"nftType": 1}], "seasonpassXp": 4, "energy": [{"type": 5}]}}],
            "reason": 3, "winningPlayer": 1, "rewardMultiplierA": 1.5, "scorePlayerA": {"actions": [{"score": 9}]}})");
    // A tokenIncrease of "-1" marks rewards that are not settled yet. "0" is a real result, so the
    // check must not treat it as missing.
    EXPECT_FALSE(result.hasPlayerResults()) << "the rewards are still on their way";
    result.playerResults[0].tokenIncrease = "0";
    EXPECT_TRUE(result.hasPlayerResults());
    EXPECT_EQ(result.playerResults[0].heroXPChange.at(0).xp, 2);
    EXPECT_EQ(result.playerResults[0].lootDrop->energies.at(0).type, assets::EnergyType::Stamina);
    EXPECT_EQ(result.matchScorePlayerA.actions.at(0).score, 9);
    // The first argument is the side whose result is asked for. With winningPlayer 1, which is A,
    // swapping the arguments turns Win into Lose.
    EXPECT_EQ(result.GetMatchResultType(Player::A, Player::B), MatchResultType::Win);
    EXPECT_EQ(result.GetMatchResultType(Player::B, Player::A), MatchResultType::Lose);
}

TEST(MatchRecords, ATurnChangeCarriesItsPayloadsAsText) {
    CommanderHitPayload hit{X, 10, 90, {{7, 6}}};
    // From derives the action's type from the payload's C++ type; a commander hit gives 4. The
    // payload is serialised first and then stored as a string, hence the escaped quotes inside the
    // outer JSON.
    auto action = TurnChangeAction::From(true, hit);
    EXPECT_EQ(toJson(action),
              R"({"start":true,"type":4,"payload":"{\"target\":\"11111111-1111-1111-1111-111111111111\",)"
              R"(\"damage\":10,\"hitpoints\":90,\"capturePoints\":[{\"row\":7,\"column\":6}]}"})");

    auto change = fromJson<TurnChangedResponse>(
        R"({"player": 1, "mode": 1, "actions": [{"start": false, "type": 2, "payload": "{\"captures\": []}"},
            {"type": 1, "payload": ""},
            {"type": 0, "payload": "{\"healings\":[{\"pawn\":\"22222222-2222-2222-2222-222222222222\"}]}"}]})");
    // Parsing leaves the payload as text; data is filled only by this call. The loop takes
    // references because the result is stored in the action itself.
    for (auto& one : change.actions) one.ReadPayload();
    // Here the phase arrives under "mode" as a number, while in the start message "mode" is the
    // name of the game mode and "phase" has its own key.
    EXPECT_EQ(change.phase, MatchPhase::Playing);
    EXPECT_TRUE(std::holds_alternative<PointCapturePayload>(change.actions[0].data));
    // An empty payload leaves data at monostate, so code that reads it must be ready for an action
    // without details.
    EXPECT_TRUE(std::holds_alternative<std::monostate>(change.actions[1].data));
    EXPECT_EQ(std::get<SelfHealPayload>(change.actions[2].data).healings.at(0).target, Y);
}

TEST(MatchRecords, RequestsAreWrittenAsTheServerReadsThem) {
    EXPECT_EQ(toJson(PickingRequest{X}), R"({"id":"11111111-1111-1111-1111-111111111111"})");
    EXPECT_EQ(toJson(MultiPickingRequest{{Y}}), R"({"ids":["22222222-2222-2222-2222-222222222222"]})");
    EXPECT_EQ(toJson(MultiPlaceGhostRequest{{{X, {2, 3}}}}),
              R"({"summonings":[{"pawn":"11111111-1111-1111-1111-111111111111","coordinates":{"row":2,"column":3}}]})");
    EXPECT_EQ(toJson(RemoveGhostRequest{X}), R"({"pawn":"11111111-1111-1111-1111-111111111111"})");
    EXPECT_EQ(toJson(MovePawnRequest{X, {}}), R"({"mover":"11111111-1111-1111-1111-111111111111","steps":[]})");
    EXPECT_EQ(toJson(AttackRequest{X, Y, TargetType::Pawn}),
              R"({"attacker":"11111111-1111-1111-1111-111111111111","target":"22222222-2222-2222-2222-222222222222",)"
              R"("type":1})");
    // The skill is not set here and is still written, as -1; the key is not dropped.
    EXPECT_EQ(toJson(ExecSkillRequest{X, {5, 6}}),
              R"({"executor":"11111111-1111-1111-1111-111111111111","target":{"row":5,"column":6},"skill":-1})");
}

// ---- what an attack did ------------------------------------------------------------------------------------------
Hit::Effect damage(Guid target, int value, int hitpoints) {
    // The effect type is left at its default, which Damage counts as a loss; heal below changes
    // only that.
    return {.source = X, .target = target, .value = value, .hitpoints = hitpoints};
}
Hit::Effect heal(Guid target, int value, int hitpoints) {
    auto effect = damage(target, value, hitpoints);
    effect.type = HitEffectType::Heal;
    return effect;
}

TEST(Attack, SumsWhatATargetLostAndGained) {
    Hit hit{.effects = {damage(Y, 5, 20), damage(Y, 7, 13), heal(Y, 5, 20), heal(Y, 7, 13)}};
    // Both sums are 5 + 7 = 12, but the hitpoints differ: for damage the lower value, 13, is
    // reported, for healing the higher, 20, although the effect with 13 comes last.
    EXPECT_EQ(hit.Damage(Y), (Change{12, 13}));
    EXPECT_EQ(hit.Heal(Y), (Change{12, 20}));
    EXPECT_EQ(hit.Damage(X), Change{});
    EXPECT_TRUE(hit.IsInvolved(X)) << "as the source";
    EXPECT_FALSE((Hit{.target = Y}.IsInvolved(Y))) << "a miss changes nothing";
}

TEST(Attack, LooksIntoWhatAnEffectSetOff) {
    Guid other = Guid::random();
    auto spark = damage(other, 1, 9);
    // The effect on the other pawn sets off an attack of its own, which takes 6 from Y. Damage
    // follows such nested attacks; Hitpoints looks at the hit's own effects only.
    spark.attack = Box(Attack{X, {{.effects = {damage(Y, 6, 4)}}}});
    Hit hit{.effects = {spark}};
    EXPECT_EQ(hit.Damage(Y), (Change{6, 4}));
    EXPECT_EQ(hit.Hitpoints(Y), std::nullopt) << "no effect of the hit itself names it";
    EXPECT_EQ(hit.Damage(X), (Change{0, {}}));

    Attack attack{X, {hit, {.effects = {damage(other, 2, 7)}}}};
    EXPECT_EQ(attack.Damage(Y), (Change{6, 4}));
    EXPECT_EQ(attack.Damage(X), (Change{0, {}})) << "involved, but unharmed";
    EXPECT_EQ(attack.Damage(Guid::random()), Change{});
    EXPECT_EQ(attack.Hitpoints(Y), std::nullopt) << "the last hit is another's";
    // The other pawn was left with 9 by the first hit and 7 by the second; the last hit decides.
    EXPECT_EQ(attack.Hitpoints(other), 7);
}

TEST(Healing, CountsOnlyTheAskedSource) {
    // The effects keep the default source, which From finds as Pawn. The middle one heals 0 and is
    // skipped altogether: the sum is 4 + 6 = 10, and its 99 must not appear as the hitpoints.
    Hit hit{.target = Y, .effects = {heal(Y, 4, 30), heal(Y, 0, 99), heal(Y, 6, 36)}, .critical = true};
    auto healing = Healing::From(hit, HitEffectSourceType::Pawn);
    EXPECT_EQ(healing->heal, 10);
    EXPECT_EQ(healing->hitpoints, 36);
    EXPECT_FALSE(Healing::From(hit, HitEffectSourceType::StatusEffect));

    EXPECT_FALSE(Healing::Lifesteal(hit));
    // Coming from an attribute is not enough: the Selfheal effect with its 4 is left out and only
    // the 6 from Lifesteal counts.
    hit.effects[0].sourceType = hit.effects[2].sourceType = HitEffectSourceType::Attribute;
    hit.effects[0].attribute = items::Attribute::Selfheal;
    hit.effects[2].attribute = items::Attribute::Lifesteal;
    EXPECT_EQ(Healing::Lifesteal(hit)->heal, 6);
}

}
