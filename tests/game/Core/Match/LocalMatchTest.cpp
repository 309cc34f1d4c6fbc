/*
 * Plays whole matches inside one process: two players at one device, one against the computer, and
 * the tutorial with its scripted answers. Requests are coroutines that the tests start and let go,
 * then step the application so that the answer can reach the match. Results are therefore read
 * from the match state and not from the response. The tutorial fixture builds on the plain one and
 * adds prepare(), which brings a started match through picking and placing.
 */
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Core/Match/TutorialMatch.h"
#include "tools/simulation/Asking.h"

#include <gtest/gtest.h>

namespace tindlewick::match {
namespace {

using wire::RequestCode;

/// A client without a scene and without a server.
struct LocalMatchTest : testing::Test {
    Application application;
    Entered here{&application};
    Random chance{4};

    LocalMatchTest() {
        application.log().setSink([](const LogLine&) {});
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        single<communication::CommunicationSubsystem>().Setup();
        single<config::ConfigSubsystem>().Setup();
        single<items::ItemSubsystem>().Setup();
        single<commands::CommandsSubsystem>().Setup();
        single<MatchSubsystem>().Setup();
        // The communication subsystem is updated from the application's own pass, so stepping the
        // application is what moves requests along.
        application.addPass(Moment::Subsystems, [this] { single<communication::CommunicationSubsystem>().Update(); });
    }
    template <class T> T& single() { return library().single<T>(); }
};

TEST_F(LocalMatchTest, TwoPlayersAtOneDevicePlayToTheEnd) {
    // These rules are the test's own copy, built from the same config. They list what is legal in
    // the current state, and the match has to accept what they offer.
    rules::Rules rules{single<config::ConfigSubsystem>().gameplay(), chance};
    auto& match = *single<MatchSubsystem>().NewMatch(library().asset<LocalMatchSettings>("Match/Local"));
    match.Start();

    int turns = 0, sides = 0;
    // The limit turns a match that never ends into a failed assertion below instead of a hanging
    // test.
    for (int i = 0; i < 5000 && !match.ended(); ++i) {
        auto legal = legalActions(rules, ruledStateOf(match));
        // Attacks and skills go first because they bring the end nearer; without one, a random
        // legal action is taken.
        auto fight = std::ranges::find_if(legal, [](auto& action) {
            return action.code == RequestCode::AttackPawn || action.code == RequestCode::ExecSkill;
        });
        simulation::ask(match, fight != legal.end() ? *fight : legal[std::size_t(chance.range(0, int(legal.size())))])
            .forget();
        // Four frames give the request time to be answered before the next state is read.
        for (int frame = 0; frame < 4; ++frame) application.step(0.01);
        ASSERT_TRUE(match.isPlayerTurn()) << "who sits at the device is on turn";
        if (std::exchange(turns, match.turns()) != turns) sides |= int(match.player());
    }
    ASSERT_TRUE(match.ended());
    EXPECT_GT(turns, 10);
    EXPECT_EQ(sides, int(Player::A) | int(Player::B));
}

TEST_F(LocalMatchTest, TheComputerPicksForItself) {
    auto& match = *single<MatchSubsystem>().NewMatch(library().asset<LocalMatchSettings>("Match/Computer"));
    EXPECT_EQ(match.profiles().opponent.userName, "AI");
    match.Start();
    // Up to 60 simulated seconds, in ten frames each. The human side ends its turns without
    // picking, and the phase must still run out.
    for (int second = 0; second < 60 && match.isInPickingPhase(); ++second) {
        if (match.isPlayerTurn()) match.EndTurn().forget();
        for (int i = 0; i < 10; ++i) application.step(0.1);
    }
    EXPECT_TRUE(match.isInPlacingPhase());
    EXPECT_EQ(match.player(), Player::A);

    // What it puts down are the eight that it wants most.
    auto& armory = match.GetPlayerInfo(Player::B)->armory;
    for (auto& slot : match.state().GetPickingSlots(Player::B))
        EXPECT_TRUE(std::ranges::find(armory, slot.id, &wire::GameplayPawn::id)->isCore);
}

TEST_F(LocalMatchTest, TheLastThingBetweenTwoTurnsDecidesWhatIsLeft) {
    auto& match = *single<MatchSubsystem>().NewMatch(library().asset<LocalMatchSettings>("Match/Computer"));
    auto id = match.state().Pawns()[0]->id;
    // Both actions carry the hitpoints that remain, not a difference: the burn leaves 70, the heal
    // 75. Applied in list order they end at 75; the other way round it would be 70. The state is
    // read with no frame in between.
    wire::Hit burn{.type = wire::HitType::Hit, .target = id, .targetType = wire::TargetType::Pawn};
    burn.effects.push_back({.targetType = wire::TargetType::Pawn, .target = id, .value = 30, .hitpoints = 70});
    match.HandleTurnChanged({.player = Player::B,
                             .phase = wire::MatchPhase::Playing,
                             .actions = {wire::TurnChangeAction::From(false, wire::PassiveHitPayload{{burn}}),
                                         wire::TurnChangeAction::From(true, wire::SelfHealPayload{{{id, 75, 5}}})}});
    EXPECT_EQ(match.state().GetPawn(id)->attributes.hitpoints(), 75);
}

// ---- the lessons --------------------------------------------------------------------------------------------------
struct TutorialMatchTest : LocalMatchTest {
    // Initialised after the base constructor has set up the subsystems, which NewTutorialMatch()
    // relies on. The cast opens up the members that only the tutorial has.
    TutorialMatch& match = static_cast<TutorialMatch&>(single<MatchSubsystem>().NewTutorialMatch());
    TutorialMatchTest() { match.Start(); }

    void wait() {
        for (int i = 0; i < 8; ++i) application.step(0.02);
    }
    // Takes a function instead of a finished task, so the request starts in here, right before the
    // frames that carry it.
    template <class F> void ask(F request) {
        request().forget();
        wait();
    }
    const std::vector<wire::GameplayPawn>& armory(Player side) { return match.GetPlayerInfo(side)->armory; }
    /// Both sides pick and place their first eight, row by row.
    void prepare() {
        std::map<Player, std::size_t> next;
        // Hands the next four pawns of the active side to the callback. The count is kept per
        // player, so a side's first turn takes pawns 0 to 3 and its second 4 to 7.
        auto four = [&](auto take) {
            for (std::size_t end = next[match.activePlayer()] + 4; next[match.activePlayer()] < end;)
                take(armory(match.activePlayer())[next[match.activePlayer()]++]);
        };
        while (match.isInPickingPhase()) {
            std::vector<Guid> ids;
            four([&](auto& pawn) { ids.push_back(pawn.id); });
            // All four go out in one request, since a pick counts as a whole or not at all.
            ask([&] { return match.Pick(ids); });
            ask([&] { return match.EndTurn(); });
        }
        // Placing goes through the same pawns again, from the first.
        next.clear();
        while (match.isInPlacingPhase()) {
            Map<Guid, BoardCoordinates> places;
            int row = match.activePlayer() == Player::A ? 1 : 13;
            // The count has already moved on when the callback runs, so the first pawn lands in
            // column 1 and the eighth in column 8.
            four([&](auto& pawn) { places.set(pawn.id, {row, int(next[match.activePlayer()])}); });
            ask([&] { return match.PlaceGhosts(places); });
            ask([&] { return match.EndTurn(); });
        }
    }
    // Gives the first match or null. The pawn is a snapshot: requests put a new one into the
    // state, so tests can hold on to this one and compare it with GetPawn() afterwards.
    std::shared_ptr<const ServerPawn> pawn(Player side, int type) {
        for (auto& pawn : match.state().Pawns())
            if (pawn->player == side && int(pawn->type) == type) return pawn;
        return nullptr;
    }
};

TEST_F(TutorialMatchTest, LeadsThroughAllPhasesWithoutABackend) {
    auto& own = armory(Player::A);
    // Two ids are the player's own and one is made up, which must spoil the whole request.
    ask([&] { return match.Pick({own[0].id, Guid::random(chance), own[1].id}); });
    EXPECT_FALSE(match.state().GetPickingSlots(Player::A)[0].id) << "all of them or none";

    prepare();
    EXPECT_TRUE(match.isInPlayingPhase());
    // Sixteen come from prepare(), eight for each side; the other two are on the board without
    // being placed there.
    EXPECT_EQ(match.state().Pawns().size(), 18u);
    const auto& script = library().asset<LocalMatchSettings>("Match/Tutorial").StaminaOfTurns().find(Player::A);
    // Without a script of its own, side B falls back to the usual stamina, here 14 and the bonus
    // of 7. Side A keeps its script.
    match.StaminaOfTurns.erase(Player::B);
    EXPECT_EQ(match.stamina(), (*script)[0]) << "what the script needs";
    auto first = match.activePlayer();
    ask([&] { return match.EndTurn(); });
    EXPECT_EQ(match.activePlayer(), wire::Opponent(first));
    EXPECT_EQ(match.stamina(), 14 + 7) << "whoever plays second gets a bonus";
    ask([&] { return match.EndTurn(); });
    EXPECT_EQ(match.stamina(), (*script)[1]);
    // The first of these ends A's second turn and the next one B's, so A is in its third turn, for
    // which the script has no entry.
    for (int turn = 0; turn < 2; ++turn) ask([&] { return match.EndTurn(); });
    EXPECT_EQ(match.stamina(), 14) << "after the script all is as everywhere";
}

TEST_F(TutorialMatchTest, AnswersAsARealMatchWouldUntilTheScriptSaysOtherwise) {
    prepare();
    auto knight = pawn(Player::A, 0), foe = pawn(Player::B, 1);
    ask([&] { return match.Move(knight->id, {{}, {{2, 1}, {3, 1}}}); });
    EXPECT_EQ(match.state().GetPawn(knight->id)->coordinates, (BoardCoordinates{3, 1}));
    // Two steps along the path cost two points of range.
    EXPECT_EQ(match.state().GetPawn(knight->id)->attributes.range(), knight->attributes.range() - 2);

    // While this builder is set, its answer stands in for the usual one and is applied as it
    // comes: the kill removes the target from the state.
    match.CustomAttackResponseBuilder = [&](Guid attacker, Guid target) {
        wire::Attack attack{.attacker = attacker};
        attack.hits.push_back({.type = wire::HitType::Kill, .target = target, .targetType = wire::TargetType::Pawn});
        attack.hits[0].effects.push_back({.targetType = wire::TargetType::Pawn, .target = target, .value = 999});
        return wire::AttackResponse{.attack = attack, .inactive = true, .stamina = 5};
    };
    ask([&] { return match.Attack(knight->id, foe->id, wire::TargetType::Pawn); });
    EXPECT_FALSE(match.state().GetPawn(foe->id));

    ask([&] { return match.ExecSkill(knight->id, {3, 1}, wire::SkillType::Charge); });
    EXPECT_EQ(match.state().GetPawn(knight->id)->coordinates, (BoardCoordinates{3, 1})) << "no script, no skill";

    match.Pause();
    ask([&] { return match.EndTurn(); });
    EXPECT_TRUE(match.GetActions(Player::None).empty());
    match.SetSkipped(true);
    // Skipping goes one way; setting it back to false changes nothing.
    match.SetSkipped(false);
    EXPECT_TRUE(match.Skipped());
}

TEST_F(TutorialMatchTest, TheFreeMatchIsPlayedByTheRules) {
    prepare();
    // From here the local communicator answers instead of the tutorial, and the match, started
    // once by the fixture, is started again with the computer playing.
    match.SetCommunicator(single<communication::CommunicationSubsystem>().local());
    match.SetAIActive(true);
    match.Start();
    auto knight = pawn(match.activePlayer(), 0);
    // A path of a single step that jumps five columns. The rules refuse it, so the pawn must stand
    // where the snapshot has it.
    auto far = knight->coordinates + BoardCoordinates{0, 5};
    ask([&] { return match.Move(knight->id, {{}, {far}}); });
    EXPECT_EQ(match.state().GetPawn(knight->id)->coordinates, knight->coordinates);
    ask([&] { return match.EndTurn(); });
    EXPECT_EQ(match.activePlayer(), wire::Opponent(knight->player));
}

}
}
