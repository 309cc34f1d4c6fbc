/*
 * Plays matches through the online client against a running server and checks how they end,
 * whether both sides agree on the outcome, and what becomes of cut lines, lost matches and
 * restarts. The tests with a Table seat one or two players, start with begin and hand play a
 * condition that says when to stop; that condition is often where a test does its work. Whatever
 * is done to the server goes through control, as a name with JSON, so the server's time and the
 * client's frames move apart from each other. The two tests at the end do without a Table and
 * drive Game themselves.
 */
#include "game/Core/Match/Command.h"
#include "rules/HitBuilder.h"
#include "tests/online/Table.h"

namespace tindlewick::online {
namespace {

// The parameter seeds the table and the seats alike, so a number that fails can be run again with
// the same choices.
struct ByTaps : Table, testing::WithParamInterface<int> {
    ByTaps() : Table(std::uint64_t(GetParam())) {}
};

TEST_P(ByTaps, AgainstTheComputer) {
    Seat ann(server, "device-of-ann", std::uint64_t(GetParam()));
    constexpr glm::ivec2 screens[] = {{1920, 1080}, {2340, 1080}, {1024, 768}, {2560, 1080}, {1280, 720}};
    // One number spreads over screen, rival and outfit. 7 gives 1024 by 768 (7 % 5 = 2), strength
    // 1 and no outfit; 8 gives 2560 by 1080, strength 2 and the rich outfit. All of it is settled
    // before begin.
    ann.game.application.get<Screen>().size = screens[GetParam() % 5];
    ann.game.control("rivals", fmt::format(R"({{"strength":{}}})", GetParam() % 3));
    if (GetParam() % 2 == 0) {    // whoever has played for long has other skills
        const auto user = ann.game.single<profile::ProfileSubsystem>().profile().userId;
        ann.game.control("outfit", fmt::format(R"({{"user":"{}","kind":"rich"}})", user));
    }
    begin({&ann});
    // The condition never asks for a stop, so play has to come to its end by the match itself.
    play({&ann}, [] { return false; });
    // A failure in play is noted without leaving the test. The checks below count on a finished
    // match and would only bury the first cause.
    if (HasFailure()) return;
    ann.awaitFlow({GameplayStateId::End});
    for (auto* deed : {"Pick", "AutoPick", "Place", "AutoPlace", "Move"}) EXPECT_GT(ann.hands.count(deed), 0) << deed;
    // Which of the two comes up depends on the match, so the pair is summed, while each deed in
    // the list above must have happened.
    EXPECT_GT(ann.hands.count("Attack") + ann.hands.count("Skill"), 0);
    EXPECT_GT(ann.hands.count("Capture") + ann.hands.count("Loss"), 0);
    const auto reason = ann.game.match().result()->reason;
    EXPECT_TRUE(reason == wire::MatchResultReason::KingSlayed || reason == wire::MatchResultReason::LastKnightKilled)
        << nameOf(reason);
    EXPECT_THAT(ann.game.complaints, testing::IsEmpty());
    // Only whether SEEDS is set matters, not its value.
    if (std::getenv("SEEDS"))
        fmt::print("{}: {} obstacles, {} turns, {}: {}\n", GetParam(), ann.game.match().layout().obstacles.size(),
                   ann.turn, nameOf(reason), toJson(ann.hands.deeds));
    ann.hands.leave();
}
INSTANTIATE_TEST_SUITE_P(Play, ByTaps, seeds(1, 2));

// Ben is optional so that a test can take him away in the middle of a match. Both seats use the
// server of the base, which is built before them and destroyed after them. For parameter 3 ann
// plays with seed 3 and ben with 4, so they don't draw the same choices.
struct TwoByTaps : ByTaps {
    Seat ann{server, "device-of-ann", std::uint64_t(GetParam())};
    std::optional<Seat> ben{std::in_place, server, "device-of-ben", std::uint64_t(GetParam()) + 1};
};

TEST_P(TwoByTaps, SeeTheSameMatch) {
    begin({&ann, &*ben});
    play({&ann, &*ben}, [] { return false; });
    if (HasFailure()) return;
    for (auto* seat : {&ann, &*ben}) seat->awaitFlow({GameplayStateId::End});
    EXPECT_EQ(ann.game.match().result()->winningPlayer, ben->game.match().result()->winningPlayer);
    // The lesser of the two counts is checked, so a busy player can't make up for an idle one.
    EXPECT_GT(std::min(ann.hands.done(), ben->hands.done()), 6);
}

struct TwoOnBadDays : TwoByTaps {};

TEST_P(TwoOnBadDays, SeeTheSameMatch) {
    begin({&ann, &*ben});
    // Seeded from the parameter, so the pauses and the choice of the victim follow the same
    // sequence for the same number.
    Random chance{std::uint64_t(GetParam())};
    // untilNext counts the calls up to the next break. Starting at 1, it cuts a line on the very
    // first call; a drawn 5 lets four calls pass and cuts on the fifth.
    int untilNext = 1, breaks = 0;
    for (auto* seat : {&ann, &*ben}) seat->hands.isPatient = true;
    play({&ann, &*ben}, [&] {
        if (--untilNext > 0) return false;
        untilNext = chance.range(1, 40);
        ++breaks;
        // Zero picks ben, anything else ann.
        auto& game = chance.range(0, 2) ? ann.game : ben->game;
        const auto user = game.single<profile::ProfileSubsystem>().profile().userId;
        game.control("disconnect", fmt::format(R"({{"user":"{}"}})", user));
        // A few frames pass after the cut before play taps again. Every path returns false, since
        // the condition is here for what it does and must not end the match.
        for (int i = 0; i < 3; ++i) game.step();
        return false;
    });
    if (HasFailure()) return;
    // One client that has seen the end is enough here; the other gets its time in awaitFlow below.
    // The message names both states, because a match that hangs is best understood by where each
    // flow stands.
    ASSERT_TRUE(ann.game.match().ended() || ben->game.match().ended()) << fmt::format(
        "turn {}: {} in state {}, {} in state {}", ann.turn, toJson(ann.hands.deeds),
        nameOf(ann.game.flow->ActiveStateId()), toJson(ben->hands.deeds), nameOf(ben->game.flow->ActiveStateId()));
    for (auto* seat : {&ann, &*ben}) seat->awaitFlow({GameplayStateId::End});
    EXPECT_EQ(ann.game.match().result()->winningPlayer, ben->game.match().result()->winningPlayer);
    // Without this, a match with hardly a break would pass as if it had shown something.
    EXPECT_GT(breaks, 3);
}

TEST_P(TwoByTaps, WhoeverIsLeftAloneWins) {
    begin({&ann, &*ben});
    // Parameters 1, 2 and 3 give the turns 5, 10 and 0, and 4 gives 5 again.
    const int last = GetParam() * 5 % 15;    // in any phase, before flames could decide it
    play({&ann, &*ben}, [&] { return ann.turn >= last; });
    // Has to be read before the reset, as it comes from ben's own game.
    const auto who = ben->game.single<profile::ProfileSubsystem>().profile().userId;
    ann.game.control("disconnect", fmt::format(R"({{"user":"{}"}})", who));    // or the server may notice it too late
    // Destroys his seat together with its client, so nobody is left who could reconnect for him.
    ben.reset();
    ann.game.control("advance", R"({"seconds":200})");
    // Were her own line lost just now, the match would have waited for her: then its time begins when she is back.
    ann.game.isTimePassing = true;
    ann.game.stepUntil([&] { return ann.game.flow->ActiveStateId() == GameplayStateId::End; }, 0.1);
    EXPECT_EQ(ann.game.match().result()->winningPlayer, ann.game.match().player())
        << nameOf(ann.game.match().result()->reason);

    auto& profiles = ann.game.single<profile::ProfileSubsystem>();
    // A copy from before leave, so that the gain can be measured against it.
    const auto before = profiles.profile().tokenBalance;
    ann.hands.leave();    // and takes the coins along
    ann.game.control("advance", R"({"seconds":60})");
    // profiles is a reference, so after the refresh it shows the new balance. More tokens, with
    // none left to claim, mean that the prize was paid out and not just promised.
    ann.game.run([&] { return profiles.RefreshProfile(); });
    EXPECT_GT(profiles.profile().tokenBalance, before);
    EXPECT_EQ(profiles.profile().claimableTokens, BigInteger());
}
INSTANTIATE_TEST_SUITE_P(Play, TwoByTaps, seeds(1, 1));
INSTANTIATE_TEST_SUITE_P(Play, TwoOnBadDays, seeds(1, 0));    // by hand only
// GoogleTest fails a parameterized suite that ends up without tests. This allows it for the one
// suite whose seeds may yield none.
GTEST_ALLOW_UNINSTANTIATED_PARAMETERIZED_TEST(TwoOnBadDays);

// ---- bad days
TEST_F(Table, AMatchThatTheServerHasLostLeadsToTheHub) {
    Seat ann(server, "device-of-ann", 1);
    begin({&ann});
    const auto who = fmt::format(R"({{"user":"{}"}})", ann.game.single<profile::ProfileSubsystem>().profile().userId);
    // The match goes first and the line second, so that a client that comes back finds nothing to
    // join.
    ann.game.control("lose", who);
    ann.game.control("disconnect", who);
    ann.game.stepUntil([&] { return ann.hands.isShown("Popups/MatchLost"); }, 0.02);
    Entered here(&ann.game.application);
    // The popup alone isn't enough: the main menu must be loaded behind it, and the client must
    // have let go of its match.
    EXPECT_EQ(scenes::LevelController::Instance()->LoadedLevel(), scenes::Level::MainMenu);
    EXPECT_FALSE(ann.game.matches->match());
}

TEST_F(Table, AGameThatIsStartedAgainGoesOn) {
    {
        // The block ends the first client before a second one starts with the same device id,
        // which makes her the same player.
        Seat ann(server, "device-of-ann", 1);
        begin({&ann});
        // Stops some turns and deeds into the match and on her own turn, so that there is
        // something to come back to.
        play({&ann}, [&] { return ann.turn >= 12 && ann.isOnTurn() && ann.hands.done() > 2; });
    }
    Seat again(server, "device-of-ann", 2);
    // Entering the game takes the place of begin here, since a new match would hide whether the
    // old one was found.
    again.game.run([] { return login::EnterGame(); });
    // Either side may be on turn by the time she is back.
    again.awaitFlow({GameplayStateId::PlayerTurn, GameplayStateId::OpponentTurn});
    EXPECT_GT(again.game.single<assets::AssetsSubsystem>().GetEnergyBalanceNumeric(assets::EnergyType::CashGames), 0)
        << "the result asks for a ticket";
    play({&again}, [] { return false; });
    again.awaitFlow({GameplayStateId::End});
    // This seat has hands of its own, so the deeds from before the restart don't count.
    EXPECT_GT(again.hands.done(), 2);
}

TEST_F(Table, TimeThatRunsOutTakesThePlanAlong) {
    Seat ann(server, "device-of-ann", 1), ben(server, "device-of-ben", 2);
    begin({&ann, &ben});
    play({&ann, &ben}, [&] { return ann.turn >= 11 && ann.isOnTurn(); });
    ann.hands.planMove();
    // Makes sure that there is a plan to lose, or the check after the turn would hold for nothing.
    // No plan is expressed here by the type None, and the pointer is followed in both cases.
    EXPECT_FALSE(ann.game.actions->planned()->type == actions::ActionType::None);
    ann.game.control("advance", R"({"seconds":76})");
    ann.awaitFlow({GameplayStateId::OpponentTurn});
    EXPECT_EQ(ann.game.actions->planned()->type, actions::ActionType::None);
    Entered here(&ann.game.application);
    // The ghosts are looked at one frame later, not in the very moment the state changes.
    ann.game.step();
    EXPECT_TRUE(ann.game.board()->views().Ghosts.All().empty());
}

TEST_F(Table, FacesReachTheOtherSideUnlessItIsMuted) {
    Seat ann(server, "device-of-ann", 1), ben(server, "device-of-ben", 2);
    for (auto* seat : {&ann, &ben}) {    // the feature comes with the VIP level
        const auto user = seat->game.single<profile::ProfileSubsystem>().profile().userId;
        seat->game.control("outfit", fmt::format(R"({{"user":"{}","kind":"rich"}})", user));
    }
    begin({&ann, &ben});
    play({&ann, &ben}, [&] { return ann.isOnTurn() && ann.game.match().isInPlayingPhase(); });
    // Looks for the face on ben's screen for up to 60 frames of 0.05 seconds, which is 3 seconds,
    // and stops at the first sight of it. Then both games run for another 3.5 seconds, so that a
    // face that lingers can't be taken for the next one.
    auto isSeen = [&] {
        ben.game.ask();    // the answer comes behind the face
        bool isSeen = false;
        for (int i = 0; i < 60 && !isSeen; ++i, isSeen = ben.hands.seesFace()) ben.game.step(0.05);
        for (int i = 0; i < 70; ++i) ann.game.step(0.05), ben.game.step(0.05);    // until it has gone
        return isSeen;
    };
    for (auto face : match::AllFor(match::EmoteCategory::Emoji)) {
        ASSERT_TRUE(ann.hands.emote(face)) << nameOf(face);
        EXPECT_TRUE(isSeen()) << nameOf(face);
    }
    ben.hands.muteOpponent();
    // Sending must still succeed for ann, as the mute is ben's affair. A face that was not sent at
    // all would make the next check worthless.
    ASSERT_TRUE(ann.hands.emote(match::Emote::EmojiAngry));
    EXPECT_FALSE(isSeen());
}

TEST_F(Table, AFigureDoesntHideTheSquaresToWhichItCanGo) {
    Seat ann(server, "device-of-ann", 1);
    begin({&ann});
    bool isPlanned = false;
    // The attempt stands last in the chain, so it is made only on her own turn from 11 on. If it
    // fails, play goes on and a later call tries again; if the match ends first, isPlanned is
    // still false and the test fails.
    play({&ann}, [&] { return ann.turn >= 11 && ann.isOnTurn() && (isPlanned = ann.hands.planMoveBehindOneself()); });
    EXPECT_TRUE(isPlanned);
}

TEST_F(Table, ASecondTapOnAnEnemyOutOfReachWalksAndStrikes) {
    Seat ann(server, "device-of-ann", 1);
    begin({&ann});
    Guid striker;
    play({&ann}, [&] {
        // An empty Guid counts as false, so as long as no such strike is found play simply goes
        // on. No command may be under way when it is tried.
        return ann.turn >= 11 && ann.isOnTurn() && !ann.game.commands->IsExecuting()
               && (striker = ann.hands.strikeAfterAWalk());
    });
    ASSERT_TRUE(striker);
    std::vector<std::string> played;
    Entered here(&ann.game.application);
    ann.game.match().events().Commands.OnCommandExecuted.add(&ann.game.match(), [&](auto& command) {
        // Only the striker's commands are kept, as others may be carried out in between.
        if (command->Instigator() == striker) played.emplace_back(command->info().name);
    });
    // The walk and the blow are separate commands, so the wait is for two.
    ann.game.stepUntil([&] { return played.size() > 1; });
    EXPECT_THAT(played, testing::ElementsAre("MoveCommand", "AttackCommand"));
}

TEST_F(Table, ABlowThatComesWhileTheBoardGrowsIsPartOfIt) {
    Seat ann(server, "device-of-ann", 1);
    begin({&ann});
    play({&ann}, [&] { return ann.turn >= 11 && ann.isOnTurn(); });
    auto& match = ann.game.match();
    // Gives the first figure of a side that isn't its commander. Throwing when there is none ends
    // the test at once, where an empty id would travel on into the attack.
    auto somebody = [&](wire::Player side) {
        for (auto& pawn : match.state().Pawns())
            if (pawn->player == side && pawn->type != wire::PawnType::Commander) return pawn->id;
        throw std::runtime_error("nobody is left");
    };
    Entered here(&ann.game.application);
    int inconsistencies = 0;
    auto listener = Create<Object>();
    match.events().Errors.OnInconsistentStateError.add(listener.get(), [&] { ++inconsistencies; });
    // The five rounds put the blow 0, 0.02, 0.04, 0.06 and 0.08 seconds after the reset to Start,
    // so each catches the board at another moment.
    for (int frames = 0; frames < 5; ++frames) {    // from the answer of the resumed match on
        SCOPED_TRACE(frames);
        ann.game.flow->ClearAndResetTo(GameplayStateId::Start);
        for (int i = 0; i < frames; ++i) ann.game.application.step(0.02);
        // Picked anew in each round, since the victim of the round before is dead.
        const auto fallen = somebody(match.opponent());
        // The blow is handed straight to the match, because only so can it be placed on an exact
        // frame. Its parts must agree with each other: the hit is a kill, and its effect leaves 0
        // hitpoints.
        match.HandleAttack(gameplay::AttackBuilder::From(somebody(match.player()))
                               .Hit(fallen, wire::TargetType::Pawn)
                               .Type(wire::HitType::Kill)
                               .WithEffect(wire::HitEffectType::Damage)
                               .Target(fallen, wire::TargetType::Pawn)
                               .Value(999)
                               .Hitpoints(0)
                               .Return()
                               .Return()
                               .Build(5, true));
        // 300 frames of 0.02 seconds give the board and the blow 6 seconds to finish.
        for (int i = 0; i < 300; ++i) ann.game.application.step(0.02);
        EXPECT_FALSE(ann.game.board()->views().Pawns.Get(fallen));
        // The count also catches a figure that was left out or built twice while the board grew.
        EXPECT_EQ(ann.game.board()->views().Pawns.All().size(), match.state().Pawns().size());
    }
    EXPECT_EQ(inconsistencies, 0);
}

// From the hub to the hub, with a break of the line in each.
TEST_F(Table, MatchesLeaveNothingBehind) {
    Seat ann(server, "device-of-ann", 1);
    const auto who = fmt::format(R"({{"user":"{}"}})", ann.game.single<profile::ProfileSubsystem>().profile().userId);
    ann.hands.isPatient = true;
    std::vector<int> objects;
    // Five matches by default and twenty with SEEDS set, which also prints the count after each.
    const int matches = std::getenv("SEEDS") ? 20 : 5;
    for (int i = 0; i < matches; ++i) {
        // The seat is kept from match to match. With the turn count of the last one, the wait for
        // turn 13 would be over at once.
        ann.turn = 0, ann.compared = {};
        begin({&ann});
        play({&ann}, [&] { return ann.turn >= 13 && ann.isOnTurn(); });
        ann.game.control("disconnect", who);
        play({&ann}, [&] { return ann.turn >= 15 && ann.isOnTurn(); });
        ann.game.stepUntil([&] { return ann.hands.giveUp(); }, 0.1);
        ann.awaitFlow({GameplayStateId::End});
        ann.hands.leave();
        // None for a while: a moment without a flow may lie between two of them.
        for (int frame = 0, quiet = 0; frame < 600 && quiet < 30; ++frame) {
            ann.game.step(0.05);
            ann.hands.pressOneOf({"PlayOn", "Leave"});    // what is said waits for a tap
            // One frame with a waiting flow sets the count back to zero. 30 quiet frames in a row,
            // 1.5 seconds, end the wait, and 600 frames, 30 seconds, are its limit.
            quiet = ann.game.application.waitingFlows().empty() ? quiet + 1 : 0;
        }
        EXPECT_THAT(ann.game.application.waitingFlows(), testing::IsEmpty())
            << fmt::format("{}", fmt::join(ann.game.application.waitingFlows(), "\n"));
        objects.push_back(int(Object::count()));
        if (matches > 5) fmt::print("{}\n", objects.back());
    }
    // Five matches compare the fifth with the third, so 30 objects left by each would add up to 60
    // and fail. Twenty compare across 17 matches, where 3 objects each already make 51.
    EXPECT_NEAR(objects.back(), objects[2], 40);    // until the third match the hub has more to offer each time
}

TEST_F(Table, ASkillThatIsPutAwayTakesItsPlanAlong) {
    Seat ann(server, "device-of-ann", 1);
    const auto user = ann.game.single<profile::ProfileSubsystem>().profile().userId;
    ann.game.control("outfit", fmt::format(R"({{"user":"{}","kind":"rich"}})", user));
    begin({&ann});
    play({&ann}, [&] { return ann.isOnTurn() && ann.game.match().isInPlayingPhase(); });
    Entered here(&ann.game.application);
    auto& pawns = ann.game.match().events().Pawns;
    // There may be no plan at all or one of another type, so both are asked.
    auto plannedSkill = [&] {
        auto& planned = ann.game.actions->planned();
        return planned && planned->type == actions::ActionType::Skill;
    };
    for (auto* pawn : ann.game.board()->views().Pawns.All())
        for (auto skill : pawn->skills().skillSet()) {
            // A plan that already stands would prove nothing about the skill selected next.
            if (!pawn->isPlayerOwned() || plannedSkill()) continue;
            pawn->Select();
            pawns.OnSkillSelected(pawn, skill);    // one that is meant for its own pawn is planned at once
            // A skill that isn't planned by the selection alone is no use here, so the search
            // moves on.
            if (!plannedSkill()) continue;
            // The plan has to outlive a frame first, or its absence after the deselection would
            // say nothing.
            ann.game.step(0.2);
            EXPECT_TRUE(plannedSkill());
            pawns.OnSkillDeselected(pawn, skill);
            ann.game.step(0.2);
            ann.game.step();
            EXPECT_FALSE(plannedSkill()) << nameOf(skill);
            // One skill is enough; only a search without a find reaches FAIL.
            return;
        }
    FAIL() << "nobody has such a skill";
}

TEST(Play, TheFlagGivesUpTheMatch) {
    server::RunningServer server;
    Game game(server, "device-of-ann");
    game.run([&] { return game.matches->StartTrainingMatch(); });
    game.control("advance", R"({"seconds":1})");
    game.stepUntil([&] { return game.matches->isPlaying(); });
    game.stepUntil([&] { return game.flow->ActiveStateId() == GameplayStateId::Picking; }, 0.02);
    Hands hands(game, 1);
    // Runs for up to 2000 frames of 0.05 seconds. The hands are asked on every frame; when they
    // have nothing to do, each fifth frame moves the server on by a second.
    for (int i = 0; i < 2000 && !game.match().isInPlacingPhase(); ++i) {
        game.step(0.05);
        if (!hands.play() && i % 5 == 0) game.control("advance", R"({"seconds":1})");
    }
    // Compares by the order of the enumerators, so PlayerTurn and whatever follows it will do.
    game.stepUntil([&] { return game.flow->ActiveStateId() >= GameplayStateId::PlayerTurn; }, 0.05);
    game.stepUntil([&] { return hands.giveUp(); }, 0.1);
    game.stepUntil([&] { return game.match().ended(); }, 0.05);
    EXPECT_EQ(game.match().result()->winningPlayer, game.match().opponent());
}

// When an animation grows longer, the table of the computer's pace must grow with it.
TEST(Play, TheComputerGoesOnWhenItsLastActionHasBeenSeen) {
    server::RunningServer server;
    Game game(server, "device-of-ann");
    game.control("rivals", R"({"strength":2})");    // the weakest waste turns, and are beaten too soon
    game.run([&] { return game.matches->StartTrainingMatch(); });
    game.control("advance", R"({"seconds":1})");
    game.stepUntil([&] { return game.matches->isPlaying(); });
    game.stepUntil([&] { return game.flow->ActiveStateId() == GameplayStateId::Picking; }, 0.01);

    Entered here(&game.application);
    auto listener = Create<Object>();
    auto& events = game.match().events().Commands;
    // running holds the actions that are planned but not yet executed, actions all that were
    // planned.
    int running = 0, actions = 0;
    auto isAction = [](const Ref<commands::ICommand>& command) {
        auto name = command->info().name;
        return name == "MoveCommand" || name == "AttackCommand" || name == "ExecSkillCommand";
    };
    events.OnCommandPlanned.add(listener.get(), [&](auto& command) {
        if (!isAction(command)) return;
        // Others set out while somebody still acts, but every blow has the eye for itself.
        if (command->info().name != "MoveCommand")
            EXPECT_EQ(running, 0) << "still played when " << command->info().name << " came";
        // Counted after the check, so that a blow is held against the others and not against
        // itself.
        ++running, ++actions;
    });
    events.OnCommandExecuted.add(listener.get(), [&](auto& command) {
        if (isAction(command)) --running;
    });
    // Each round moves the server by 0.2 seconds and the client by four frames of 0.05, which is
    // 0.2 as well, so neither clock runs ahead of the other.
    for (int i = 0; i < 2000 && actions < 15 && !game.match().ended(); ++i) {
        // The player's turns are ended at once, so that the computer is the one who acts.
        if (game.match().isPlayerTurn()) game.match().EndTurn().forget();
        game.control("advance", R"({"seconds":0.2})");
        auto asking = game.match().GetMatchInfo();    // its answer comes behind all that was told
        game.stepUntil([&] { return asking.IsFinished() || game.match().ended(); });
        for (int frame = 0; frame < 4; ++frame) game.step(0.05);
    }
    EXPECT_GE(actions, 15);
}

}
}
