/*
 * Sets up a whole match from fixed armies and lets its caller play both sides by hand. Begin
 * readies the subsystems, runs a StagedMatch and initializes it with a start message put together
 * by the staged helpers; after that pick, place and summon change the state and raise the matching
 * event, and end raises one with a result made up on the spot. In the other direction, Pick,
 * Unpick and EndTurn leave the match as it is and just note what was asked, for tests to read.
 * Counts take pawns from the front of an army, so the order of the samples decides who appears.
 */
#pragma once

#include "game/Core/Input/InputSubsystem.h"
#include "game/Core/Match/LocalMatch.h"
#include "game/Core/Match/MatchFactory.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "protocol/Faces.h"
#include "protocol/Items.h"
#include "rules/boards/EditorLayout.h"

#include <span>

namespace tindlewick::pictures {

using wire::GameplayPawn, wire::MatchPhase, wire::PawnType, wire::Player;

/// A match in which nothing happens by itself, for pictures and tests of its screens: they say what happens, and find
/// here what was asked for. The player is on side A.
class StagedMatch : public match::Match {
public:
    explicit StagedMatch(match::Profiles profiles)
        : Match(match::MatchType::AI, "staged", std::move(profiles), library().single<match::MatchFactory>()) {}
    using Match::setType;
    static StagedMatch& Begin(MatchPhase phase);

    /// Fills slots with the first ones of each army; the own slots after them are open, as many as given. Of the own
    /// ones so many were confirmed in earlier turns, or all when none is open.
    void pick(int own, int opponents, int open, int confirmed = 0);
    void turn(MatchPhase phase, bool isOwn, int placements = 2);
    void place(int amount, bool isOwn);    ///< as ghosts
    void summon(int amount);               ///< on both sides
    // The two values add up to the length of the turn: in one of 60 seconds, 45 goes out with 15.
    void tellTime(int seconds) { events().Gameplay.OnTimeUpdated(seconds, turnTime() - seconds); }
    void end(Player winner, int stars, wire::MatchResultReason reason = wire::MatchResultReason::KingSlayed);
    const std::vector<GameplayPawn>& armory(Player player) { return GetPlayerInfo(player)->armory; }

    // Both lists grow in the order of the requests and are not emptied here; an id that was picked
    // and then unpicked stands in both.
    std::vector<Guid> picked, unpicked;
    int endedTurns = 0;
    // Takes the ids by value, since a coroutine must own what it uses if it is resumed after its
    // caller has gone on. No slot changes here; pick does that.
    Task<> Pick(std::vector<Guid> ids) override {
        picked.insert(picked.end(), ids.begin(), ids.end());
        co_return;
    }
    Task<> Unpick(Guid id) override {
        unpicked.push_back(id);
        co_return;
    }
    // Counts before it waits, so the number is already up while the request seems under way. The
    // next turn comes with turn().
    Task<> EndTurn() override {
        ++endedTurns;
        co_await WaitFor::Frames(3);    // as long as a request is on its way
    }
    Task<> Preview(Guid, board::BoardCoordinates, wire::SkillType) override { co_return; }
};

namespace staged {

struct Sample {
    const char* name;
    PawnType type;
    int level, ancientPower;
    bool isCore = true;
    int face = -1;    // whichever is rarest
};
/// The heroes whom the outfit "rich" gives an army, so that all pictures show the same people.
constexpr Sample own[] = {{"Shimmer", PawnType::Archer, 17, 96, true, 6},  {"Dawn", PawnType::Cleric, 19, 88, true, 7},
                          {"Halo", PawnType::Knight, 18, 93, true, 4},     {"Fuse", PawnType::Mage, 16, 82, true, 6},
                          {"Lumen", PawnType::Knight, 14, 74, true, 5},    {"Honey", PawnType::Mage, 15, 79, true, 7},
                          {"Resin", PawnType::Archer, 13, 70, true, 2},    {"Blaze", PawnType::Cleric, 12, 68, true, 1},
                          {"Vesper", PawnType::Archer, 22, 207, false, 1}, {"Amber", PawnType::Mage, 11, 54, false, 5}};
constexpr Sample opponents[] = {{"Brandt", PawnType::Knight, 15, 86}, {"Osric", PawnType::Mage, 20, 99},
                                {"Sable", PawnType::Archer, 16, 80},  {"Mirren", PawnType::Cleric, 14, 76},
                                {"Gorse", PawnType::Knight, 13, 73},  {"Fenn", PawnType::Archer, 12, 69},
                                {"Idony", PawnType::Mage, 17, 84},    {"Wat", PawnType::Archer, 11, 66}};

// number is the index in the army and feeds the id, the hero id, the experience and the choice of
// items, so moving a sample changes more than its place.
inline GameplayPawn pawn(const Sample& sample, Player player, int number) {
    GameplayPawn pawn;
    pawn.id.bytes = {std::uint8_t(player), std::uint8_t(number + 1)};
    pawn.name = sample.name, pawn.type = sample.type, pawn.player = player, pawn.isCore = sample.isCore;
    pawn.level = sample.level, pawn.ancientPower = sample.ancientPower;
    pawn.range = pawn.maxRange = 4;
    pawn.hitpoints = pawn.maxHitpoints = 300 + sample.ancientPower * 4;
    pawn.attack = 40 + sample.ancientPower, pawn.defense = 30 + sample.ancientPower / 2, pawn.selfHeal = 8;
    pawn.accuracy = 0.92f, pawn.critical = 0.18f, pawn.lifesteal = 0.06f;
    // Skills are numbered in hundreds by type: a type with the number 2 has 200, 201 and 202. The
    // middle one differs from its neighbours by a 2 in its state where they have 0.
    for (int i = 0; i < 3; ++i) {
        auto skill = wire::SkillType(int(sample.type) * 100 + i);
        pawn.skills.push_back(skill);
        pawn.skillStates.push_back({skill, i == 1 ? 2 : 0, 3});
    }
    pawn.heroType = heroes::HeroType(int(sample.type) + 1);
    pawn.heroId = fmt::format("hero-{}", number);
    // The remainder is 0 to 79, which keeps the sum inside the level: at level 16 and number 3 it
    // is 1600 - 85 + 13 = 1528, between 1500 and 1600.
    pawn.exp = float(sample.level * 100 - 85 + number * 31 % 80);    // of levels that need 100 each
    for (int slot = 0; slot < 5; ++slot) {
        auto category = items::Category(slot);
        // Number and slot together go round five rarities, so a pawn wears one of each: number 3
        // gets 3, 4, 0, 1 and 2.
        auto item = items::GetItemType(sample.type, category, items::Rarity((number + slot) % 5)).identifier;
        auto id = fmt::format("{}-{}", number, slot);
        pawn.items.push_back({.nft = id,
                              .type = item.type,
                              .level = item.level,
                              .quality = 160,
                              .effectiveLevel = item.level,
                              .matchItemId = id});
        pawn.equipment.set(category, id);
    }
    return pawn;
}

// Lengthens a hero id with '+' until it yields the wanted face or, at -1, until isRarest accepts
// it beside the earlier ones of the same type. The search has no other end, so a sample must ask
// for a face that some id can yield.
inline std::vector<GameplayPawn> army(std::span<const Sample> samples, Player player) {
    std::vector<GameplayPawn> pawns;
    std::map<PawnType, heroes::Likenesses> likenesses;
    for (auto& sample : samples) {
        // This refers into pawns and holds until the next emplace_back, which may move them.
        auto& id = pawns.emplace_back(pawn(sample, player, int(pawns.size()))).heroId;
        auto& others = likenesses[sample.type];
        while (sample.face < 0 ? !others.isRarest(id) : heroes::faceOf(id) != sample.face) id += '+';
        others.add(id);
    }
    return pawns;
}

inline GameplayPawn commander(Player player) {
    GameplayPawn pawn;
    pawn.id.bytes = {std::uint8_t(player), 200};
    pawn.type = PawnType::Commander, pawn.player = player;
    pawn.coordinates = {player == Player::A ? 0 : 14, 6};
    pawn.hitpoints = pawn.maxHitpoints = 1000;
    return pawn;
}

// The comparison picks the first row of places for side A and the second for B. Each has eight, so
// amount must not go beyond that, nor beyond the army.
inline std::vector<GameplayPawn> lineUp(const std::vector<GameplayPawn>& armory, int amount) {
    constexpr board::BoardCoordinates places[2][8] = {
        {{5, 7}, {2, 2}, {7, 6}, {4, 5}, {6, 3}, {4, 9}, {6, 10}, {3, 7}},
        {{9, 6}, {10, 1}, {11, 5}, {9, 4}, {8, 2}, {8, 10}, {12, 10}, {11, 8}}};
    std::vector<GameplayPawn> pawns;
    for (int i = 0; i < amount; ++i) {
        auto& pawn = armory[std::size_t(i)];
        pawns.push_back(pawn.WithCoordinates(places[pawn.player == Player::B][i]));
    }
    return pawns;
}

}

// The order counts: the subsystems are set up first, with matches as the last of them, then the
// match is run, and Initialize follows once start is complete.
inline StagedMatch& StagedMatch::Begin(MatchPhase phase) {
    auto& matches = library().single<match::MatchSubsystem>();
    for (ScriptableObjectSubsystem* subsystem : std::initializer_list<ScriptableObjectSubsystem*>{
             &library().single<communication::CommunicationSubsystem>(), &library().single<config::ConfigSubsystem>(),
             &library().single<profile::ProfileSubsystem>(), &library().single<commands::CommandsSubsystem>(),
             &library().single<input::InputSubsystem>(), &library().single<items::ItemSubsystem>(), &matches})
        subsystem->Setup();
    match::Profiles profiles;
    profiles.player.userName = "HonestDrum", profiles.opponent.userName = "Duskmantle";
    profiles.player.currentRank = profiles.opponent.currentRank = wire::Rank::KnightII;
    profiles.player.rankingStars = 28;    // the first of this rank
    auto match = Create<StagedMatch>(profiles);
    matches.Run(match);

    wire::MatchStartResponse start;
    start.layout = library().asset<board::EditorLayout>("Layouts/Meadow").toLayout();
    start.player = start.activePlayer = Player::A;
    start.commanderA = {wire::CommanderType::Ruvor, {}};
    start.commanderB = {wire::CommanderType::Zevid, {}};
    start.armoryA = staged::army(staged::own, Player::A), start.armoryB = staged::army(staged::opponents, Player::B);
    start.pawns = {staged::commander(Player::A), staged::commander(Player::B)};
    start.turnTime = 60, start.stamina = 10, start.summonings = 2;
    start.phase = phase;
    start.mode = wire::GameMode::Ranked;
    match->Initialize(match::MatchContext::From(start));
    return *match;
}

// With pick(4, 3, 2, 1) the own slots 0 to 3 are picked and just the first is confirmed, 4 and 5
// are empty, 6 and 7 locked. The opponents have no open slot, so their three are confirmed
// whatever the last number says.
inline void StagedMatch::pick(int own, int opponents, int open, int confirmed) {
    auto fill = [&](Player player, int count, int open) {
        std::vector<wire::PickingSlot> slots(8, wire::PickingSlot::AsLocked());
        for (int i = 0; i < 8; ++i)
            if (i < count) slots[std::size_t(i)] = {open == 0 || i < confirmed, armory(player)[std::size_t(i)].id};
            else if (i < count + open) slots[std::size_t(i)] = wire::PickingSlot::AsEmpty();
        state().SetPickingSlots(player, slots);
    };
    fill(Player::A, own, open);
    fill(Player::B, opponents, 0);
    events().Picking.OnUpdate();
}

inline void StagedMatch::turn(MatchPhase phase, bool isOwn, int placements) {
    auto player = isOwn ? Player::A : Player::B;
    state().ChangeTurn(player, 10);
    ChangeTurn(phase, player, 60, 10, placements);
}

inline void StagedMatch::place(int amount, bool isOwn) {
    state().AddGhosts(staged::lineUp(armory(isOwn ? Player::A : Player::B), amount));
    events().Ghosts.OnMultiPlaced({});
}

// Clears the ghosts of a side first, as its pawns go to the very places that place() gave them.
inline void StagedMatch::summon(int amount) {
    for (auto player : {Player::A, Player::B}) {
        state().ClearGhosts(player);
        state().AddPawns(staged::lineUp(armory(player), amount));
    }
    events().Gameplay.OnSummoned({});
}

inline void StagedMatch::end(Player winner, int stars, wire::MatchResultReason reason) {
    wire::MatchResultResponse result;
    result.winningPlayer = winner, result.reason = reason;
    for (auto player : {Player::A, Player::B}) {
        wire::PlayerMatchResult own;
        own.player = player, own.starChange = player == winner ? stars : -stars;
        own.seasonPassXP = 60;
        for (auto& pawn : armory(player)) own.heroXPChange.push_back({pawn.heroId, pawn.isCore ? 30 : 15, pawn.isCore});
        if (player == winner) {
            // A text, as the number is beyond what 64 bits hold.
            own.tokenIncrease = "20000000000000000000";
            own.boosters.set(wire::BoosterType::ZELT, {.type = wire::BoosterType::ZELT, .value = 0.25f});
            own.lootDrop = {.dust = {{items::Rarity::Uncommon, 20}},
                            .items = {{items::NftType::KnightWeaponRare3, items::Level::One, 6000}}};
        } else own.tokenIncrease = "0";
        result.playerResults.push_back(own);
    }
    // Both sides share these two. The one for the win must be added afterwards, or this assignment
    // would wipe it out.
    result.matchScorePlayerA.modifiers = result.matchScorePlayerB.modifiers = {
        {0.9f, wire::MatchScoreModifierType::Time, wire::MatchScoreModifierRewardType::Reward},
        {0.8f, wire::MatchScoreModifierType::Score, wire::MatchScoreModifierRewardType::Reward}};
    using enum wire::MatchActionType;
    auto &winners = winner == Player::A ? result.matchScorePlayerA : result.matchScorePlayerB,
         &losers = winner == Player::A ? result.matchScorePlayerB : result.matchScorePlayerA;
    // In 14 rounds the winners get 10 attacks, 4 heals (at 0, 4, 8 and 12) and 5 kills, the losers
    // 7 attacks and 3 kills. With the 20 for the commander the values add up to 470 against 299.
    for (int i = 0; i < 14; ++i) {
        winners.actions.push_back({i % 4 ? Attack : Heal, 5});
        if (i % 2) losers.actions.push_back({Attack, 5});
        if (i % 3 == 0) winners.actions.push_back({Kills, 76});
        if (i % 5 == 0) losers.actions.push_back({Kills, 88});
    }
    winners.actions.push_back({CommanderAttack, 20});
    winners.modifiers.push_back({1.5f, wire::MatchScoreModifierType::Win, wire::MatchScoreModifierRewardType::Score});
    events().Gameplay.OnEnded(result);
}

}
