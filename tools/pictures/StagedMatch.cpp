/*
 * Builds a match out of fixed sample armies and moves it from phase to phase as its callers ask.
 * The constructor sets up the subsystems, runs a match and initializes it from _start, which is
 * filled by hand; the other methods count on that having happened. Picking, placing and summoning
 * write to the match state first and then raise the event, so that whoever listens finds the new
 * state. Their counts take pawns from the front of an army, which makes the order of the sample
 * tables part of what is shown.
 */
#include "tools/pictures/StagedMatch.h"

#include "game/Core/Input/InputSubsystem.h"
#include "game/Core/Match/MatchFactory.h"
#include "game/Gameplay/Board/Layout/EditorLayout.h"

namespace tindlewick::pictures {

using match::MatchContext;
using wire::GameplayPawn, wire::MatchPhase, wire::PawnType, wire::Player;

namespace {

struct Sample {
    const char* name;
    PawnType type;
    int level, ancientPower;
    bool isCore = true;
};
// The index becomes the id in pawn(), and a count of 3 means the first three entries, so order
// matters. The last two are the ones with isCore off.
constexpr Sample own[] = {{"Corvin Hale", PawnType::Archer, 17, 96},  {"Wynn", PawnType::Cleric, 19, 88},
                          {"Edda Marsh", PawnType::Knight, 18, 93},   {"Aldous", PawnType::Mage, 16, 82},
                          {"Hob", PawnType::Knight, 14, 74},          {"Liesel", PawnType::Archer, 22, 187},
                          {"Tamsin", PawnType::Mage, 15, 79},         {"Joren", PawnType::Cleric, 13, 70},
                          {"Perrin", PawnType::Cleric, 9, 48, false}, {"Ash", PawnType::Mage, 11, 54, false}};
constexpr Sample opponents[] = {{"Brandt", PawnType::Knight, 15, 86}, {"Osric", PawnType::Mage, 20, 99},
                                {"Sable", PawnType::Archer, 16, 80},  {"Mirren", PawnType::Cleric, 14, 76},
                                {"Gorse", PawnType::Knight, 13, 73},  {"Fenn", PawnType::Archer, 12, 69},
                                {"Idony", PawnType::Mage, 17, 84},    {"Wat", PawnType::Archer, 11, 66}};

// Derives the values for fighting from ancientPower, so that a sample needs just the one number:
// 93 gives 300 + 372 = 672 hitpoints, 133 attack and, as the half is cut to 46, 76 defense.
GameplayPawn pawn(const Sample& sample, Player player, int number) {
    GameplayPawn pawn;
    // number counts from 0, the second byte from 1. Together with the side it keeps ids apart as
    // long as an army stays below 200 pawns.
    pawn.id.bytes = {std::uint8_t(player), std::uint8_t(number + 1)};
    pawn.name = sample.name, pawn.type = sample.type, pawn.player = player, pawn.isCore = sample.isCore;
    pawn.level = sample.level, pawn.ancientPower = sample.ancientPower;
    pawn.range = pawn.maxRange = 4;
    pawn.hitpoints = pawn.maxHitpoints = 300 + sample.ancientPower * 4;
    pawn.attack = 40 + sample.ancientPower, pawn.defense = 30 + sample.ancientPower / 2, pawn.selfHeal = 8;
    pawn.accuracy = 0.92f, pawn.critical = 0.18f, pawn.lifesteal = 0.06f;
    pawn.heroType = heroes::HeroType(int(sample.type) + 1);
    return pawn;
}

GameplayPawn commander(Player player) {
    GameplayPawn pawn;
    // 200 lies beyond the numbers that the two armies use, 1 to 10 and 1 to 8.
    pawn.id.bytes = {std::uint8_t(player), 200};
    pawn.type = PawnType::Commander, pawn.player = player;
    pawn.coordinates = {player == Player::A ? 0 : 14, 6};
    pawn.hitpoints = pawn.maxHitpoints = 1000;
    return pawn;
}

}

StagedMatch::StagedMatch(MatchPhase phase) {
    // The list names its element type because the pointers are of different classes. matches()
    // stands last, so the others are set up before it.
    for (ScriptableObjectSubsystem* subsystem : std::initializer_list<ScriptableObjectSubsystem*>{
             &library().single<communication::CommunicationSubsystem>(), &library().single<config::ConfigSubsystem>(),
             &library().single<profile::ProfileSubsystem>(), &library().single<commands::CommandsSubsystem>(),
             &library().single<input::InputSubsystem>(), &matches()})
        subsystem->Setup();
    match::Profiles profiles;
    profiles.player.userName = "Mirabel Thorne", profiles.opponent.userName = "Oswin_Kerr";
    profiles.player.currentRank = profiles.opponent.currentRank = wire::Rank::KnightII;
    matches().Run(
        Create<match::Match>(match::MatchType::AI, "staged", profiles, library().single<match::MatchFactory>()));

    _start.layout = library().asset<board::EditorLayout>("Layouts/Meadow").toLayout();
    _start.player = _start.activePlayer = Player::A;
    _start.commanderA = {wire::CommanderType::Rorevo, {}};
    _start.commanderB = {wire::CommanderType::Zevid, {}};
    for (auto& sample : own) _start.armoryA.push_back(pawn(sample, Player::A, int(_start.armoryA.size())));
    for (auto& sample : opponents) _start.armoryB.push_back(pawn(sample, Player::B, int(_start.armoryB.size())));
    _start.pawns = {commander(Player::A), commander(Player::B)};
    _start.turnTime = 60, _start.stamina = 10, _start.summonings = 2;
    _start.phase = phase;
    _start.mode = wire::GameMode::Ranked;
    match().Initialize(MatchContext::From(_start));
}

// pick(3, 2, 2) gives side A three picked slots, two empty and three locked ones, and side B two
// picked and six locked. An army needs at least as many pawns as are picked of it.
void StagedMatch::pick(int ownCount, int opponentCount, int open) {
    auto fill = [&](Player player, int count, int open) {
        std::vector<wire::PickingSlot> slots(8, wire::PickingSlot::AsLocked());
        for (int i = 0; i < 8; ++i)
            if (i < count) slots[std::size_t(i)] = wire::PickingSlot::AsPicked(armory(player)[std::size_t(i)].id);
            else if (i < count + open) slots[std::size_t(i)] = wire::PickingSlot::AsEmpty();
        match().state().SetPickingSlots(player, slots);
    };
    fill(Player::A, ownCount, open);
    fill(Player::B, opponentCount, 0);
    match().events().Picking.OnUpdate();
}

void StagedMatch::turn(MatchPhase phase, bool isOwn, int placements) {
    match().state().ChangeTurn(isOwn ? Player::A : Player::B, 10);
    match().ChangeTurn(phase, isOwn ? Player::A : Player::B, 60, 10, placements);
}

// amount may be no more than 8, the places of a side, nor more than the army has. The army itself
// stays as it is, since copies with coordinates are returned.
static std::vector<GameplayPawn> lineUp(const std::vector<GameplayPawn>& armory, int amount) {
    constexpr board::BoardCoordinates places[2][8] = {
        {{5, 7}, {2, 2}, {7, 6}, {4, 5}, {6, 3}, {4, 10}, {6, 10}, {3, 7}},
        {{9, 7}, {10, 1}, {11, 5}, {9, 4}, {8, 1}, {8, 10}, {12, 10}, {11, 8}}};
    std::vector<GameplayPawn> pawns;
    for (int i = 0; i < amount; ++i) {
        auto& pawn = armory[std::size_t(i)];
        pawns.push_back(pawn.WithCoordinates(places[pawn.player == Player::B][i]));
    }
    return pawns;
}

void StagedMatch::place(int amount, bool isOwn) {
    match().state().AddGhosts(lineUp(armory(isOwn ? Player::A : Player::B), amount));
    match().events().Ghosts.OnMultiPlaced({});
}

// The pawns take the same places from lineUp as the ghosts did, so the ghosts of a side go before
// its pawns come. The event waits until both sides stand.
void StagedMatch::summon(int amount) {
    for (auto player : {Player::A, Player::B}) {
        match().state().ClearGhosts(player);
        match().state().AddPawns(lineUp(armory(player), amount));
    }
    match().events().Gameplay.OnSummoned({});
}

void StagedMatch::result(Player winner, int stars, wire::MatchResultReason reason) {
    wire::MatchResultResponse result;
    result.winningPlayer = winner, result.reason = reason;
    for (auto player : {Player::A, Player::B}) {
        wire::PlayerMatchResult own;
        // With three stars the winner gets 3 and the other side -3.
        own.player = player, own.starChange = player == winner ? stars : -stars;
        result.playerResults.push_back(own);
    }
    match().events().Gameplay.OnEnded(result);
}

}
