/*
 * Drives a whole local match together with the board that shows it, and checks that the board ends
 * up where the match is. SetUp builds the match from context(), generates the board from its
 * layout, spawns everybody and starts the match. Tests then either act() as a player would or hand
 * the match a ready answer through its Handle methods, and call play() to let the commands run
 * out. After that differences(), the log errors and the count of inconsistencies tell whether
 * something went astray. BlowTest adds attacks with chosen outcomes.
 */
#include "engine/scene/Scenes.h"
#include "game/Board/Entities/CapturePoint.h"
#include "game/Board/Entities/Destructible.h"
#include "game/Board/Entities/Obstacle.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Board/Spawners.h"
#include "game/Board/Weapons/Projectile.h"
#include "game/Board/Weapons/Weapon.h"
#include "game/Core/Match/LocalMatch.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "rules/HitBuilder.h"
#include "rules/LegalActions.h"
#include "rules/boards/EditorLayout.h"

#include <gmock/gmock.h>
#include <set>

namespace tindlewick {
namespace {

using board::BoardCoordinates;
using gameplay::AttackBuilder;
using wire::HitEffectSourceType, wire::HitEffectType, wire::HitType, wire::TargetType;
using wire::PawnType, wire::Player;

/// Two armies in the middle of a match on this device, and the board that shows it.
struct PlaybackTest : testing::Test {
    Application application;
    Entered here{&application};
    std::vector<std::string> errors;
    Ref<match::Match> match;
    Ref<board::Board> board;
    // Counted from the match's own event, apart from the errors in the log. Two tests provoke one
    // on purpose and expect exactly 1.
    int inconsistencies = 0;

    template <class T> T& single() { return library().single<T>(); }

    void SetUp() override {
        application.log().setSink([this](const LogLine& line) {
            if (line.level == LogLevel::Error || line.level == LogLevel::Exception) errors.push_back(line.text);
        });
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        single<communication::CommunicationSubsystem>().Setup();
        single<config::ConfigSubsystem>().Setup();
        single<commands::CommandsSubsystem>().Setup();
        single<match::MatchSubsystem>().Setup();

        auto made = Create<match::LocalMatch>(match::Profiles(), single<match::MatchFactory>());
        match = made.get();
        single<match::MatchSubsystem>().Run(made);
        match->Initialize(context());
        match->SetCommunicator(single<communication::CommunicationSubsystem>().local());
        match->events().Errors.OnInconsistentStateError.add(match.get(), [this] { ++inconsistencies; });

        application.get<Scenes>().setActive(application.get<Scenes>().create("match"));
        board = Instantiate(library().get("Board/Board"))->find<board::Board>();
        // The order matters: the squares are generated first, then the pawns are put on them, and
        // the match starts once a few frames have gone by.
        board->Generate(match->layout());
        fill();
        step(0.2f);
        match->Start();
    }

    /// Everybody whom the match knows, as it knows them.
    void fill() {
        // Commanders have a spawner of their own, which also wants the commander from the player's
        // info. The others are made from their record alone.
        for (auto& pawn : match->state().Pawns())
            if (pawn->type == PawnType::Commander)
                board->spawners().Commanders.Spawn(match::recordOf(*pawn),
                                                   match->GetPlayerInfo(pawn->player)->commander);
            else board->spawners().Pawns.Spawn(match::recordOf(*pawn));
    }

    match::MatchContext context() {
        match::MatchContext context;
        context.phase = wire::MatchPhase::Playing;
        context.player = context.activePlayer = Player::A;
        context.turnTime = 600, context.stamina = 12;
        context.layout = library().asset<board::EditorLayout>("Layouts/PowderYard").toLayout();
        for (auto player : {Player::A, Player::B}) {
            bool first = player == Player::A;
            add(context, player, PawnType::Commander, {first ? 0 : 14, 6});
            // Eight pawns a side, two of each of the first four types, on rows 2 to 9. The lines
            // stand at 5 and 8, three squares apart, and so within the range of 4 that add() gives
            // them.
            for (int i = 0; i < 8; ++i) add(context, player, PawnType(i % 4), {first ? 5 : 8, 2 + i});
        }
        // The layout may have an obstacle where a pawn was just put. It gives way, so that no
        // square starts out held by both.
        std::erase_if(context.layout.obstacles, [&](auto& obstacle) {
            return std::ranges::any_of(context.pawns,
                                       [&](auto& pawn) { return pawn.coordinates == obstacle.coordinates; });
        });
        return context;
    }
    void add(match::MatchContext& context, Player player, PawnType type, BoardCoordinates at) {
        wire::GameplayPawn pawn;
        pawn.id = Guid::random(application.random());
        pawn.type = type, pawn.player = player, pawn.coordinates = at;
        // Other places count on the 400: blow() subtracts from it, and the burning test expects
        // 370 left after a burn of 30. Change them together.
        pawn.hitpoints = pawn.maxHitpoints = type == PawnType::Commander ? 9000 : 400, pawn.range = pawn.maxRange = 4;
        pawn.attack = 150, pawn.defense = 80, pawn.selfHeal = 6, pawn.lifesteal = 0.1f;
        for (int i = 0; i < 3 && type != PawnType::Commander; ++i) {
            // Skill numbers follow from the type: type 2 gets 200, 201 and 202. Commanders get
            // none.
            pawn.skills.push_back(wire::SkillType(int(type) * 100 + i));
            pawn.skillStates.push_back({pawn.skills.back()});
        }
        // The states are kept twice, in the pawn and under its id in the context, and both must
        // say the same.
        context.skills.set(pawn.id, pawn.skillStates);
        context.pawns.push_back(pawn);
    }

    // Rounds up to whole frames of a thirtieth of a second: 0.05 plays two.
    void step(float seconds) {
        for (; seconds > 0; seconds -= 1 / 30.f) application.step(1 / 30.);
    }
    void act(const rules::LegalAction& action) {
        using enum wire::RequestCode;
        // The request is made from the state as it is now. A move takes its steps from it, while
        // the other actions carry what they need themselves. The answers aren't awaited here; the
        // caller steps the application until they are played.
        auto request = action.request(match::ruledStateOf(*match));
        if (action.code == MovePawn)
            match->Move(action.actor, {{}, std::get<wire::MovePawnRequest>(request).steps}).forget();
        else if (action.code == AttackPawn) match->Attack(action.actor, action.target, action.targetType).forget();
        else if (action.code == ExecSkill) match->ExecSkill(action.actor, action.square, action.skill).forget();
        else match->EndTurn().forget();
    }
    /// Until all is played, and says how long it took.
    double play(float atMost = 12) {
        const double begin = application.time();
        auto& commands = single<commands::CommandsSubsystem>();
        // The commands may not have started yet. If the loop asked at once, it could take the
        // quiet before them for the end.
        step(0.1f);
        while (commands.IsExecuting() && application.time() < begin + double(atMost)) application.step(1 / 30.);
        // The loop also ends when the time is up, so commands that hang fail the test here and
        // don't keep it running for good.
        EXPECT_FALSE(commands.IsExecuting()) << "it hangs";
        // Taken before the last wait, so a limit such as play() < 5 covers the commands and the
        // 0.1 seconds ahead of them, but not the reactions.
        const double seconds = application.time() - begin;
        step(1.5f);    // who was struck still reacts
        return seconds;
    }
    // Null once the pawn is no longer on the board, which the tests use to see that somebody fell.
    entities::Pawn* drawn(const Guid& id) { return board->views().Pawns.Get(id); }
    // Needs at least one such pawn on the board, since the result of First is used without a
    // check.
    Guid pawn(Player player, PawnType type) { return board->views().Pawns.First(player, type)->id(); }

    /// What the board shows otherwise than the match has it.
    std::vector<std::string> differences() {
        std::vector<std::string> different;
        auto pawns = match->state().Pawns();
        for (auto& pawn : pawns) {
            auto name = fmt::format("{} of {} on {}", int(pawn->type), int(pawn->player), pawn->coordinates.ToString());
            auto* shown = drawn(pawn->id);
            if (!shown) {
                different.push_back(name + " isn't shown");
                continue;
            }
            if (shown->coordinates() != pawn->coordinates)
                different.push_back(name + " stands on " + shown->coordinates().ToString());
            auto place = shown->tile()->transform().position() - shown->transform().position();
            // The coordinates may be right while the body was left halfway, so the place on the
            // ground is measured too, without the height.
            if (glm::length(vec2(place.x, place.z)) > 0.1f) different.push_back(name + " stands beside its square");
            if (shown->attributes().hitpoints() != pawn->attributes.hitpoints())
                different.push_back(fmt::format("{} has {}, not {}", name, shown->attributes().hitpoints(),
                                                pawn->attributes.hitpoints()));
        }
        // The loop above starts from the match's pawns, so one that is drawn but no longer known
        // to the match shows up just in the count.
        if (board->views().Pawns.All().size() != pawns.size()) different.push_back("somebody fallen still stands");
        // Looked at from the board's side: an obstacle that the match has lost must not be drawn
        // any more.
        for (auto* obstacle : board->views().Obstacles.All())
            if (!match->state().GetObstacle(obstacle->id()))
                different.push_back("an obstacle still stands on " + obstacle->coordinates().ToString());
        return different;
    }
};

TEST_F(PlaybackTest, AfterEveryAnswerTheBoardStandsAsTheMatchHasIt) {
    // A fixed seed gives the same course of play on each run. Each draw moves the sequence on, so
    // one more or one fewer changes all that follows.
    Random chance{5};
    auto gameplay = single<config::ConfigSubsystem>().gameplay();
    Map<wire::RequestCode, int> played;
    std::set<wire::SkillType> skills;
    for (int i = 0; i < 200 && !match->ended(); ++i) {
        auto state = match::ruledStateOf(*match);
        auto actions = rules::legalActions({gameplay, chance}, state);
        // Left to pure chance, moves could crowd out the fighting. So half the time the first
        // attack is looked up and otherwise the first skill, and if there is one it is taken in
        // six of ten cases. In the rest any legal action may come, that same one included.
        auto fight = std::ranges::find(
            actions, chance.value() < 0.5f ? wire::RequestCode::AttackPawn : wire::RequestCode::ExecSkill,
            &rules::LegalAction::code);
        // The second draw is made just when a fight was found. The upper end of range is excluded,
        // so the size serves as the bound, and there must be at least one legal action.
        auto& action = fight != actions.end() && chance.value() < 0.6f
                           ? *fight
                           : actions[std::size_t(chance.range(0, int(actions.size())))];
        act(action);
        ++played.slot(action.code);
        if (action.code == wire::RequestCode::ExecSkill) skills.insert(action.skill);
        play();
        // Stops at the first difference, since the actions after it would start from a board that
        // is already wrong.
        ASSERT_THAT(differences(), testing::IsEmpty()) << "after action " << i;
    }
    // Shows that chance has led far enough: each kind of action that came up was played more than
    // ten times, and at least seven different skills were used.
    for (auto& [code, times] : played) EXPECT_GT(times, 10) << int(code);
    EXPECT_GT(skills.size(), 6u);
    EXPECT_EQ(inconsistencies, 0);
    EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(PlaybackTest, APointBlinksOnceSomebodyStandsThere) {
    auto* fire = board->views().CapturePoints.At({7, 6})->object().findBelow<MeshRenderer>();
    auto color = [&] { return fire->material().getColor("_Color"); };
    const auto free = color();
    // The first side's fifth pawn: in context() i = 4 puts it on {5, 6}, two steps from the point.
    auto* walker = board->views().Pawns.At({5, 6});
    match->HandleMove({.mover = walker->id(), .from = {5, 6}, .steps = {{6, 6}, {7, 6}}});
    // Half a second in he is still on his way, and the point must keep its colour. It is the
    // arrival that counts, not the order to go there.
    step(0.5f);
    EXPECT_TRUE(walker->isMoving() && color() == free);
    play();
    step(0.1f);
    EXPECT_FALSE(color() == free);
    // Once he steps off, exactly the former colour has to come back, not just one close to it.
    match->HandleMove({.mover = walker->id(), .from = {7, 6}, .steps = {{6, 6}}});
    play();
    EXPECT_TRUE(color() == free);
}

TEST_F(PlaybackTest, GhostsComeAndGoAndBecomeWhomTheyStoodFor) {
    // Each call makes a new id, so a second ghost on the same square is a different one and not a
    // repetition.
    auto ghost = [&](BoardCoordinates at) {
        wire::GameplayPawn pawn;
        pawn.id = Guid::random(application.random());
        pawn.type = PawnType::Archer, pawn.player = Player::A, pawn.coordinates = at;
        pawn.hitpoints = pawn.maxHitpoints = 90;
        return pawn;
    };
    auto first = ghost({2, 2}), second = ghost({2, 4}), third = ghost({2, 8});
    auto ghosts = [&] { return board->views().Ghosts.All().size(); };
    match->HandleGhostPlaced({first});
    match->HandleMultiGhostPlaced({{second, third}});
    play();
    EXPECT_EQ(ghosts(), 3u);
    // The square {2, 2} is still held by the first ghost. The newcomer must not be drawn, the
    // count stays at 3, and the match reports one inconsistency.
    match->HandleGhostPlaced({ghost({2, 2})});
    play();
    EXPECT_EQ(ghosts(), 3u) << "two on one square";
    EXPECT_EQ(inconsistencies, 1);

    match->HandleGhostRemoved({third});
    play();
    EXPECT_EQ(ghosts(), 2u);
    // The summoned pawns carry the ids and squares of the two ghosts that are left. Both ghosts
    // have to go, and differences() then looks for real pawns in their place.
    match->HandleSummon({{first, second}});
    play();
    EXPECT_EQ(ghosts(), 0u);
    EXPECT_THAT(differences(), testing::IsEmpty());
}

// The healing of a new turn is shown before the burns of the last.
TEST_F(PlaybackTest, WhoBurnsAndThenHealsIsLeftWithWhatTheMatchSays) {
    auto id = pawn(Player::B, PawnType::Knight);
    wire::PassiveHitPayload burns;
    // From 400 the burns of 30 and 20 leave 370 and 350, and the healing of 6 makes it 356. Each
    // payload tells the hitpoints that are left, so a board that kept whichever number it was
    // shown last would end at 350.
    for (auto [damage, left] : {std::pair(30, 370), {20, 350}})
        burns.hits.push_back(gameplay::HitBuilder::Target(id, TargetType::Pawn)
                                 .Type(HitType::Hit)
                                 .WithEffect(HitEffectType::Damage)
                                 .Target(id, TargetType::Pawn)
                                 .Value(damage)
                                 .Hitpoints(left)
                                 .Return()
                                 .Build());
    match->HandleTurnChanged({.player = Player::B,
                              .phase = wire::MatchPhase::Playing,
                              .time = 600,
                              .stamina = 12,
                              .actions = {wire::TurnChangeAction::From(false, burns),
                                          wire::TurnChangeAction::From(true, wire::SelfHealPayload{{{id, 356, 6}}})}});
    play();
    EXPECT_EQ(drawn(id)->attributes().hitpoints(), 356);
    EXPECT_THAT(differences(), testing::IsEmpty());
}

TEST_F(PlaybackTest, APointIsTakenThoughItsTakerBurnsToDeathInTheSameChange) {
    const auto id = pawn(Player::B, PawnType::Knight);
    auto* point = board->views().CapturePoints.All().front();
    // A burn for all 400 that leaves 0, so he dies in the very change that also gives him the
    // point.
    const wire::PassiveHitPayload burns{{gameplay::HitBuilder::Target(id, TargetType::Pawn)
                                             .Type(HitType::Kill)
                                             .WithEffect(HitEffectType::Damage)
                                             .Target(id, TargetType::Pawn)
                                             .Value(400)
                                             .Hitpoints(0)
                                             .Return()
                                             .Build()}};
    // The capture names its taker by id. It has to count for his player even though his pawn is
    // gone by the end.
    const wire::PointCapturePayload capture{{{id, point->coordinates(), Player::B}}};
    match->HandleTurnChanged(
        {.player = Player::B,
         .phase = wire::MatchPhase::Playing,
         .time = 600,
         .stamina = 12,
         .actions = {wire::TurnChangeAction::From(false, capture), wire::TurnChangeAction::From(true, burns)}});
    play();
    // Time for both the fall and the capture to be over, so neither is judged halfway.
    step(4);
    EXPECT_FALSE(drawn(id));
    EXPECT_EQ(point->capturedBy(), Player::B);
    EXPECT_EQ(inconsistencies, 0);
}

// The connection came back, and the match is read anew while its answers are still played.
TEST_F(PlaybackTest, TheBoardMayBeBuiltAnewInTheMiddleOfEverything) {
    Random chance{12};
    auto gameplay = single<config::ConfigSubsystem>().gameplay();
    for (int i = 0; i < 60 && !match->ended(); ++i) {
        // The actions come from the match and not from the board, so the next one can be chosen
        // although the board was cut off in the middle of the last.
        auto actions = rules::legalActions({gameplay, chance}, match::ruledStateOf(*match));
        auto& action = actions[std::size_t(chance.range(0, int(actions.size())))];
        act(action);
        // Anything up to 2.5 seconds, so the cut falls at a different point of the playback each
        // time.
        step(chance.range(0.f, 2.5f));
        // Commands go first, because they may still work on the pawns that are cleared next. The
        // squares are then made anew before fill() puts everybody back as the match has them by
        // now.
        single<commands::CommandsSubsystem>().Clear();
        board->spawners().Pawns.Clear();
        board->spawners().Commanders.Clear();
        step(0.1f);
        board->Generate(match->layout());
        fill();
    }
    play();
    // After all the cuts nobody may be missing or drawn twice: the board holds as many pawns as
    // the match.
    EXPECT_EQ(board->views().Pawns.All().size(), match->state().Pawns().size());
    EXPECT_EQ(inconsistencies, 0);
    EXPECT_THAT(errors, testing::IsEmpty());
}

/// A blow of the first side's class against the other side's knight.
struct BlowTest : PlaybackTest {
    Guid target;
    void SetUp() override {
        PlaybackTest::SetUp();
        target = pawn(Player::B, PawnType::Knight);
    }
    // Makes the answer to an attack without asking the rules, so a test chooses the outcome
    // itself. The damage is counted from full health: 150 left means a value of 250. A miss has no
    // effect at all, and its hitpoints are ignored. The 3 given to Build is the stamina that the
    // match has afterwards.
    wire::AttackResponse blow(PawnType attacker, HitType type, int hitpoints) {
        auto own = pawn(Player::A, attacker);
        auto hit = AttackBuilder::From(own).Hit(target, TargetType::Pawn);
        hit.Type(type);
        if (type != HitType::Miss)
            hit.WithEffect(HitEffectType::Damage)
                .Source(own, HitEffectSourceType::Pawn)
                .Target(target, TargetType::Pawn)
                .Value(400 - hitpoints)
                .Hitpoints(hitpoints)
                .Return();
        return hit.Return().Build(3, true);
    }
};

TEST_F(BlowTest, EveryClassStrikesKillsAndMisses) {
    for (auto type : {PawnType::Knight, PawnType::Archer, PawnType::Mage, PawnType::Cleric}) {
        // Looks up the target anew on each call, so it follows when the target changes. What
        // sticks in him hangs below his object and is counted.
        auto missiles = [&] { return drawn(target)->object().findAllBelow<tools::Projectile>().size(); };
        const auto held = missiles();
        match->HandleAttack(blow(type, HitType::Miss, 0));
        EXPECT_LT(play(), 5);
        EXPECT_EQ(drawn(target)->attributes().hitpoints(), match->state().GetPawn(target)->attributes.hitpoints());
        EXPECT_EQ(missiles(), held);    // it flew past him

        match->HandleAttack(blow(type, HitType::Hit, 150));
        EXPECT_LT(play(), 5);
        EXPECT_EQ(drawn(target)->attributes().hitpoints(), 150);

        // Told as damage of 400 although he has 150 by now; what the board goes by is the 0 that
        // is left.
        match->HandleAttack(blow(type, HitType::Kill, 0));
        play();
        EXPECT_FALSE(drawn(target));
        EXPECT_THAT(differences(), testing::IsEmpty());
        // The last target is dead, so the next class needs another one who still stands.
        target = board->views().Pawns.For(Player::B).back()->id();
    }
    // Each blow was built with 3, and the match takes over the number it is told; it doesn't
    // subtract a cost of its own.
    EXPECT_EQ(match->stamina(), 3);
}

TEST_F(BlowTest, AnExplosionStrikesAfterTheBlowThatSetItOff) {
    // Starts with any obstacle so that the pointer is valid, then takes an explosive one if the
    // layout has it. The assertion below stops the test if it hasn't.
    auto* barrel = board->views().Obstacles.All().front();
    for (auto* obstacle : board->views().Obstacles.All())
        if (obstacle->explosive()) barrel = obstacle;
    ASSERT_TRUE(barrel->explosive());
    auto archer = pawn(Player::A, PawnType::Archer);
    // The blow against the barrel carries a second attack inside its effect, which strikes the
    // knight for 150 and leaves him 250 of his 400.
    match->HandleAttack(AttackBuilder::From(archer)
                            .Hit(barrel->id(), TargetType::Obstacle)
                            .Type(HitType::Kill)
                            .WithEffect(HitEffectType::Damage)
                            .Source(archer, HitEffectSourceType::Pawn)
                            .Target(barrel->id(), TargetType::Obstacle)
                            .Value(1)
                            .SubAttack(blow(PawnType::Archer, HitType::Hit, 250).attack)
                            .Return()
                            .Return()
                            .Build(3, true));
    play();
    step(3);
    EXPECT_EQ(drawn(target)->attributes().hitpoints(), 250);
    EXPECT_THAT(differences(), testing::IsEmpty());
}

TEST_F(BlowTest, WhatIsMissingCostsNoTurn) {
    // No clip tells anything, and nobody holds a weapon.
    auto* archer = drawn(pawn(Player::A, PawnType::Archer));
    // The playback normally waits for these to tell when the blow falls. With all of them gone it
    // must still come to its end and show the damage.
    Destroy(archer->find<animations::ToolAnimationEventsHandler>());
    Destroy(archer->find<animations::PawnAnimationEventsHandler>());
    Destroy(archer->findBelow<tools::Weapon>());
    match->HandleAttack(blow(PawnType::Archer, HitType::Hit, 300));
    play();
    EXPECT_EQ(drawn(target)->attributes().hitpoints(), 300);

    // The target vanishes while the arrow flies.
    match->HandleAttack(blow(PawnType::Mage, HitType::Hit, 200));
    step(1.6f);
    Destroy(&drawn(target)->object());
    // It is enough here that play() doesn't find it hanging; the board can't agree with the match,
    // as the target's object was taken away.
    play();

    // Nobody like that stands on the board.
    target = Guid::random(application.random());
    // The match knows no such id. It reports one inconsistency and plays next to nothing: of the
    // half second allowed, play() itself spends 0.1 before it looks.
    match->HandleAttack(blow(PawnType::Knight, HitType::Hit, 100));
    EXPECT_LT(play(), 0.5);
    EXPECT_EQ(inconsistencies, 1);
}

}
}
