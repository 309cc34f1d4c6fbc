/*
 * Checks what the board makes of a given state: which squares exist, how obstacles join, how
 * footsteps sound and which marks the tiles wear. Obstacles and pawns go into the context, begin()
 * builds the board, and selections and events of the match then change it. Marks brighten and fade
 * over several frames, so tests that read a tile let time pass first. The test of ranks asks the
 * renderer for a look directly and needs no time.
 */
#include "game/Board/Entities/Animations/AnimationEvents.h"
#include "game/Board/Entities/Destructible.h"
#include "game/Board/PathRenderer.h"
#include "game/Board/TileRenderer.h"
#include "game/Core/Audio/AudioController.h"
#include "tests/game/Board/BoardScene.h"

namespace tindlewick::board {
namespace {

using entities::ObstacleShape;
using enum wire::PawnType;

// Sets one of the two behaviours, never both; a test may add more, such as explosive, before
// begin(). The id comes from the current application's random numbers, so an application must be
// there.
Obstacle obstacle(BoardCoordinates at, bool breaks = false) {
    Obstacle made;
    made.id = Guid::random(Application::current().random());
    made.coordinates = at;
    if (breaks) made.behaviours.destructible = DestructibleObstacleBehaviour{2, 2};
    else made.behaviours.nonDestructible.emplace();
    return made;
}

TEST_F(BoardScene, RocksHaveNoSquareAndCommandersHaveOneOfTheirOwn) {
    context.layout.obstacles = {obstacle({5, 5}), obstacle({5, 7}, true)};
    begin();
    // 169 squares and one for each commander make 171. The rock at {5, 5} is still counted among
    // the coordinates, although GetTile finds nothing there.
    EXPECT_EQ(board->coordinates().size(), 13u * 13 + 2);
    // The commanders stand at {0, 6} and {14, 6}, outside the field. Its first coordinate starts
    // at 1 and its second ends at 12, so {0, 0} and {3, 13} are no squares while {1, 12} is one.
    const std::pair<BoardCoordinates, bool> squares[] = {
        {{0, 0}, false}, {{0, 6}, true},   {{14, 6}, true},  {{5, 5}, false},  {{5, 7}, true},
        {{1, 12}, true}, {{-1, 3}, false}, {{3, -1}, false}, {{15, 3}, false}, {{3, 13}, false}};
    for (auto& [square, exists] : squares) EXPECT_EQ(bool(board->GetTile(square)), exists) << square.ToString();
    EXPECT_FALSE(board->GetCommanderCoordinates(Player::None));

    auto obstacles = board->views().Obstacles;
    // At() finds a rock by its place, Get() finds only what a tile holds.
    EXPECT_TRUE(obstacles.At({5, 5}));
    EXPECT_FALSE(obstacles.Get(context.layout.obstacles[0].id));    // it stands on no tile
    EXPECT_EQ(obstacles.Get(context.layout.obstacles[1].id), board->GetTile({5, 7})->obstacle());
}

TEST_F(BoardScene, StepsSoundOfWhatLiesUnderThem) {
    context.layout.obstacles = {obstacle({5, 7}, true), obstacle({9, 2}, true)};
    context.layout.obstacles[1].behaviours.explosive.emplace();
    add(Player::A, Knight, {5, 3});
    begin();
    auto& knight = pawnAt({5, 3});
    auto silence = AudioClip::silence("silence", 0.1f);
    // A silent clip is played only to get hold of the object under which the sources live.
    auto* sounds = audio::AudioController::Play(silence.get(), {}, 1, false)->object().parent();
    auto stepOn = [&](BoardCoordinates at) {
        // Two seconds let the sounds of the step before run out, or their names would be heard
        // again.
        step(2);    // it is quiet
        knight.transform().setPosition(board->GetTile(at)->transform().position());
        knight.find<animations::MiscAnimationEventsHandler>()->Footstep(nullptr);
        std::string heard;
        for (auto* source : sounds->findAllBelow<AudioSource>(false))
            if (source->isPlaying()) heard += source->clip->name();
        // Cuts out what lies between the last slash and the last hyphen. In "Audio/step-grass-2"
        // these are at 5 and 16, so 10 characters from 6 on are taken: "step-grass". If nothing
        // plays, both searches fail and the result is empty.
        return heard.substr(heard.rfind('/') + 1, heard.rfind('-') - heard.rfind('/') - 1);
    };
    EXPECT_EQ(stepOn({5, 3}), "step-grass");
    EXPECT_EQ(stepOn({7, 3}), "step-stone");
    EXPECT_EQ(stepOn({5, 7}), "step-grass");
    // Nobody waits for the promises; the pause at the start of stepOn gives the obstacles time to
    // go.
    for (auto* one : board->views().Obstacles.All()) one->destructible()->Destroy().forget();
    EXPECT_EQ(stepOn({5, 7}), "step-wood");    // a few boards stay
    EXPECT_EQ(stepOn({9, 2}), "step-sand");    // and bare earth where powder went up
}

TEST_F(BoardScene, ObstaclesThatTouchBecomeOneStructure) {
    // An L with a foot of another kind, a T, and one alone.
    context.layout.obstacles = {obstacle({3, 3}),       obstacle({3, 4}), obstacle({4, 3}),
                                obstacle({5, 3}, true), obstacle({8, 8}), obstacle({8, 7}),
                                obstacle({8, 9}),       obstacle({9, 8}), obstacle({12, 12})};
    begin();
    struct Expected {
        BoardCoordinates at;
        ObstacleShape shape;
        vec3 forward;
    };
    const float half = std::sqrt(0.5f);
    // An end looks away from its only neighbour: {3, 4} has {3, 3} beside it and faces {1, 0, 0}.
    // The corner looks away from both arms, hence the diagonal of length 1 with 0.7071 on two
    // axes.
    const Expected pieces[] = {{{3, 3}, ObstacleShape::Corner, {-half, 0, -half}},    // its arms lie behind it
                               {{3, 4}, ObstacleShape::End, {1, 0, 0}},
                               {{4, 3}, ObstacleShape::End, {0, 0, 1}},
                               {{8, 8}, ObstacleShape::T, {0, 0, -1}},
                               {{9, 8}, ObstacleShape::End, {0, 0, 1}}};
    for (auto& piece : pieces) {
        auto* found = board->views().Obstacles.At(piece.at);
        ASSERT_TRUE(found);
        EXPECT_EQ(found->shape(), piece.shape) << piece.at.ToString();
        EXPECT_LT(glm::distance(found->transform().forward(), piece.forward), 1e-4f) << piece.at.ToString();
    }
    EXPECT_EQ(board->views().Obstacles.At({12, 12})->shape(), ObstacleShape::Single);
    EXPECT_EQ(board->views().Obstacles.At({5, 3})->shape(), ObstacleShape::Single);
}

// ---- what squares show ----------------------------------------------------------------------------------------------
std::string markOf(const ProceduralTileMaterialProperties& look) {
    // Takes the last word of the mark's path, so one that ends in "-reach" gives "reach". A path
    // without a hyphen comes back whole, and a look without a mark gives an empty string.
    return look.mark ? look.mark->path.substr(look.mark->path.rfind('-') + 1) : "";
}

TEST_F(BoardScene, WhatOutranksWhatOnASquare) {
    begin();
    auto& renderer = *board->find<TileRenderer>();
    const BoardCoordinates at{5, 5}, origin{5, 7};
    // One state of the board, told to a fresh builder, and what the square must show for it. A
    // secondary look means that the square pulses, and a background that isn't fully transparent
    // means that it is tinted.
    struct Case {
        const char* name;
        std::function<void(TileRendererContextBuilder&)> say;
        std::string mark;
        bool pulses = false, isTinted = false;
    };
    using Builder = TileRendererContextBuilder;
    using enum ActionType;
    // Read in order, the cases give the ranks: reach beats chosen, target beats attack, and an
    // excluded square shows nothing even as a target. The tint of a space stays under reach but
    // gives way to a target. The space is laid around origin, two squares from the one that is
    // looked at.
    const Case cases[] = {
        {"nothing", [](Builder&) {}, ""},
        {"selectable", [&](Builder& b) { b.Selectable({at}); }, "chosen"},
        {"reach", [&](Builder& b) { b.Selectable({at}).Actionables(Move, {at}); }, "reach"},
        {"attack", [&](Builder& b) { b.Actionables(Attack, {at}); }, "attack"},
        {"heal", [&](Builder& b) { b.Actionables(Heal, {at}); }, "heal"},
        {"target", [&](Builder& b) { b.Actionables(Attack, {at}).Target(Attack, at); }, "target", true},
        {"excluded", [&](Builder& b) { b.Target(Attack, at).Exclude({at}); }, ""},
        {"space", [&](Builder& b) { b.Origin(origin).Space(Skill, &attackSpace(Archer)); }, "", false, true},
        {"space and reach",
         [&](Builder& b) { b.Origin(origin).Space(Skill, &attackSpace(Archer)).Actionables(Move, {at}); }, "reach",
         false, true},
        {"space and target",
         [&](Builder& b) { b.Origin(origin).Space(Skill, &attackSpace(Archer)).Target(Attack, at); }, "target", true}};
    for (auto& one : cases) {
        Builder builder;
        one.say(builder);
        auto look = renderer.Compute(at, builder.Build());
        EXPECT_EQ(markOf(look.primary), one.mark) << one.name;
        EXPECT_EQ(bool(look.secondary), one.pulses) << one.name;
        EXPECT_EQ(look.primary.backgroundColor.a > 0, one.isTinted) << one.name;
    }

    // What can't be done now is greyed, and of a pawn that one can't command even more so.
    auto saturation = [&](bool can, float grey) {
        auto color = renderer
                         .Compute(at, Builder()
                                          .Origin(origin)
                                          .Space(Skill, &attackSpace(Archer))
                                          .ActionFlag(Skill, can)
                                          .OverallDesaturation(grey)
                                          .Build())
                         .primary.backgroundColor;
        // Grey has equal channels, so the gap between blue and green shrinks as the tint loses its
        // colour.
        return color.b - color.g;
    };
    EXPECT_GT(saturation(true, 0), saturation(false, 0));
    EXPECT_GT(saturation(true, 0), saturation(true, 0.5f));
}

TEST_F(BoardScene, TheSquaresOfATappedPawnLightWithinThreeFrames) {
    add(Player::A, Knight, {3, 3});
    add(Player::A, Archer, {3, 9});
    begin();
    auto shine = [&](BoardCoordinates at) {
        // A tile without a mark counts as dark, whatever alpha its colour still has.
        auto& look = board->GetTile(at)->look().shown();
        return look.mark ? look.color.a : 0;
    };
    pawnAt({3, 3}).Select();
    step(0.06);
    EXPECT_GT(shine({5, 3}), 0);
    // The first ones still brighten when the second pawn is tapped.
    pawnAt({3, 3}).Deselect();
    pawnAt({3, 9}).Select();
    // Read before any frame of the new selection, so that three frames later the old square must
    // already be darker. {5, 3} is 8 squares from the second pawn, beyond its range of 4, and has
    // to go out entirely.
    const float before = shine({5, 3});
    step(0.06);
    EXPECT_GT(shine({5, 9}), 0);
    EXPECT_LT(shine({5, 3}), before);
    step(0.5);
    EXPECT_EQ(shine({5, 3}), 0);
    EXPECT_EQ(markOf(board->GetTile({5, 9})->look().shown()), "reach");
}

TEST_F(BoardScene, WhatIsLitIsWhatIsPossibleWhateverHappens) {
    add(Player::A, Knight, {3, 3});
    add(Player::A, Mage, {5, 6});
    add(Player::B, Cleric, {4, 3});
    begin();
    match->RelayCommands();
    auto marks = [&] {
        // Half a second lets the fading end; otherwise two lists could differ just because they
        // were read at different moments of it.
        step(0.5);
        std::vector<std::string> all;
        // Places without a tile keep an empty entry, so the same index means the same place in
        // both lists.
        for (auto& tile : board->tiles()) all.push_back(tile ? std::string(markOf(tile->look().shown())) : "");
        return all;
    };
    auto at = [&](BoardCoordinates square) { return std::string(markOf(board->GetTile(square)->look().shown())); };

    // A skill that is put away leaves nothing of itself.
    auto& mage = pawnAt({5, 6});
    mage.Select();
    const auto plain = marks();
    match->events().Pawns.OnSkillSelected(&mage, wire::SkillType::Blink);
    EXPECT_NE(marks(), plain);
    match->events().Pawns.OnSkillDeselected(&mage, wire::SkillType::Blink);
    EXPECT_EQ(marks(), plain);

    // Somebody falls by another's hand: his square is free now.
    pawnAt({3, 3}).Select();
    marks();
    EXPECT_EQ(at({4, 3}), "aim");
    // Kept before the blow, since the pawn may not be found on its square afterwards.
    const auto foe = pawnAt({4, 3}).id();
    wire::Hit hit{.type = wire::HitType::Kill, .target = foe, .targetType = wire::TargetType::Pawn};
    hit.effects.push_back({.source = mage.id(), .targetType = wire::TargetType::Pawn, .target = foe, .value = 100});
    // The knight isn't selected again after this. The board has to work out anew, from the attack
    // alone, that {4, 3} is no longer a foe to aim at but a square to walk to.
    match->HandleAttack({.attack = {mage.id(), {hit}}, .inactive = true, .stamina = 6});
    marks();
    EXPECT_EQ(at({4, 3}), "reach");
}

TEST_F(BoardScene, WhereAWalkLeadsToABlowLooksOtherwise) {
    add(Player::A, Knight, {3, 3});
    add(Player::B, Cleric, {6, 3});
    begin();
    pawnAt({3, 3}).Select();
    step(0.5);
    auto lookAt = [&](BoardCoordinates square) { return board->GetTile(square)->look().shown(); };
    // Both squares are two steps from the knight, but only {5, 3} lies next to the foe at {6, 3}.
    // The mark is the same, and the size of the dot tells them apart.
    const auto beside = lookAt({5, 3}), plain = lookAt({3, 5});
    EXPECT_EQ(markOf(beside), markOf(plain));
    EXPECT_NE(beside.dotSize, plain.dotSize);
}

TEST_F(BoardScene, APlannedMoveShowsItsWayUntilItIsCanceled) {
    add(Player::A, Knight, {3, 3});
    begin();
    auto* path = board->object().child("Path");
    pawnAt({3, 3}).Select();
    step();
    auto move = std::make_shared<actions::MoveAction>(Path{{3, 3}, {{4, 3}, {4, 4}}});
    // The event is raised by hand in place of a player's plan. A way of two squares makes one
    // child under Path, and canceling the same action must remove it.
    match->events().Actions.OnPlanned(move);
    step(0.04);
    EXPECT_EQ(path->children().size(), 1u);
    match->events().Actions.OnCanceled(move);
    step(0.1);
    EXPECT_TRUE(path->children().empty());
}

}
}
