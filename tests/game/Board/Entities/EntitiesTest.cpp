/*
 * Sets up a match on the board prefab from a context written by hand, then drives pawns,
 * obstacles, capture points and portraits through their own methods and the match's events. A test
 * first fills the context with add and addObstacle and then calls begin, which starts the match,
 * generates the board from its layout and spawns a view for each pawn; what the context gets later
 * has no view. Match state and views are separate, linked by the pawn's id. Time passes only
 * through run, so effects that take a while are checked between calls to it. StatusEffects and
 * Attributes are tested alone, without a board.
 */
#include "engine/base/InputEvents.h"
#include "engine/base/Screen.h"
#include "engine/graphics/Camera.h"
#include "engine/widgets/Interface.h"
#include "game/Board/Entities/CapturePoint.h"
#include "game/Board/Entities/Destructible.h"
#include "game/Board/Entities/Dissolve.h"
#include "game/Board/Entities/Ghost.h"
#include "game/Board/Entities/Locations.h"
#include "game/Board/Entities/Overhead/ActionText.h"
#include "game/Board/Entities/Overhead/PawnOverhead.h"
#include "game/Board/Entities/Portraits.h"
#include "game/Board/Spawners.h"
#include "game/Board/Weapons/Armor.h"
#include "game/Board/Weapons/Weapon.h"
#include "game/Core/Match/LocalMatch.h"
#include "game/Core/Match/MatchFactory.h"
#include "rules/LegalActions.h"

#include <gmock/gmock.h>

namespace tindlewick::entities {

using testing::ElementsAre, testing::IsEmpty, testing::UnorderedElementsAreArray;
using wire::PawnType, wire::Player;

/// A match on the real board, without a server.
struct EntitiesTest : testing::Test {
    // Declared first, so that it exists before the constructor's body uses the library, and
    // outlives the match and the board, which are destroyed in reverse order.
    Application application;
    match::MatchContext context;
    Pin<match::Match> match;
    Ref<board::Board> board;

    // Both commanders are in the context of each test, so the squares {0, 6} and {14, 6} are
    // taken.
    EntitiesTest() {
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        library().single<config::ConfigSubsystem>().Setup();
        context.phase = wire::MatchPhase::Playing;
        context.player = context.activePlayer = Player::A;
        context.stamina = 10;
        context.layout = board::Layout::Empty();
        add(Player::A, PawnType::Commander, {0, 6});
        add(Player::B, PawnType::Commander, {14, 6});
    }
    // The subsystem belongs to the library and holds the running match, so it lets go here, before
    // the fixture's members are destroyed.
    ~EntitiesTest() override { library().single<match::MatchSubsystem>().DisposeMatch(); }

    // Maximum hitpoints stay at 100 whatever is passed, so 80 means a pawn at four fifths. The
    // returned id finds both the pawn's state and its view after begin.
    Guid add(Player player, PawnType type, BoardCoordinates at, int hitpoints = 100) {
        wire::GameplayPawn pawn{.coordinates = at, .id = Guid::random(application.random())};
        pawn.type = type, pawn.player = player;
        pawn.hitpoints = hitpoints, pawn.maxHitpoints = 100;
        pawn.range = pawn.maxRange = 4;
        context.pawns.push_back(pawn);
        return pawn.id;
    }
    void addObstacle(BoardCoordinates at, board::ObstacleBehaviours behaviours) {
        context.layout.obstacles.push_back({Guid::random(application.random()), at, behaviours});
    }
    // The order matters: the match takes its layout and pawns from the context in Initialize, the
    // board is generated from that layout, and the views need its tiles to stand on.
    void begin() {
        auto& subsystem = library().single<match::MatchSubsystem>();
        match = Create<match::Match>(match::MatchType::AI, "test", match::Profiles(),
                                     library().single<match::MatchFactory>());
        subsystem.Run(match);
        match->Initialize(context);
        board = Instantiate<board::Board>(library().get("Board/Board"));
        board->Generate(match->layout());
        // Commanders have a spawner of their own.
        for (auto& pawn : match->state().Pawns())
            if (pawn->type == PawnType::Commander) board->spawners().Commanders.Spawn(*pawn->ref, {});
            else board->spawners().Pawns.Spawn(*pawn->ref);
        // Tests that measure widgets on the screen depend on this camera's place and angle.
        auto* eye = newObject("Camera");
        eye->transform().setPosition({44, 42, 7});
        eye->transform().setLocalEuler({47.7f, -90, 0});
        eye->add<Camera>().setAngle(13);
        run(0.1f);
    }
    // Fifty steps a second. Rounding keeps a product just below a whole number from losing a step;
    // 0.3 seconds make 15.
    void run(float seconds) {
        for (int i = 0; i < int(std::lround(seconds * 50)); ++i) application.step(0.02);
    }
    void tap(const Rect& widget) {
        for (auto kind : {InputEvent::Kind::PointerMove, InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp}) {
            application.get<InputEvents>().add({.kind = kind, .position = widget.onScreen().middle()});
            run(0.02f);
        }
    }
    // The id must belong to a pawn whose view the board still holds, since the result is
    // dereferenced at once.
    Pawn& pawn(const Guid& id) { return *board->views().Pawns.Get(id); }
};

// What the board lights is what the judge of the match lets through, wherever everybody stands.
TEST_F(EntitiesTest, ReachIsWhatTheRulesAccept) {
    // A fixed seed repeats the same placements on each run.
    Random random(7);
    // A set needs an ordering, given here by row and then column. The lambda captures nothing, so
    // the set can create the comparator from its type.
    std::set<BoardCoordinates,
             decltype([](auto a, auto b) { return std::tie(a.row, a.column) < std::tie(b.row, b.column); })>
        taken;
    auto anywhere = [&] {
        // Inserting both tests and reserves a square, so the loop draws again until it hits a free
        // one. The first coordinate starts at 4 and goes no further than 10, clear of the
        // commanders at 0 and 14.
        for (;;)
            if (BoardCoordinates c{random.range(4, 10), random.range(2, 10)}; taken.insert(c).second) return c;
    };
    for (int i = 0; i < 12; ++i)
        if (random.value() < 0.5f) addObstacle(anywhere(), {.nonDestructible = board::EmptyObstacleBehaviour{}});
        else addObstacle(anywhere(), {.destructible = board::DestructibleObstacleBehaviour{2, 2}});
    // A draw of 0 leaves a pawn at 40 of 100 hitpoints, which gives the clerics somebody to heal.
    for (auto type : {PawnType::Knight, PawnType::Archer, PawnType::Mage, PawnType::Cleric, PawnType::Cleric})
        for (auto player : {Player::A, Player::B}) add(player, type, anywhere(), random.range(0, 2) ? 100 : 40);
    begin();

    auto& gameplay = library().single<config::ConfigSubsystem>().gameplay();
    int compared = 0;
    for (int round = 0; round < 40; ++round) {
        for (auto& one : match->state().Pawns()) {    // everybody jumps somewhere else
            if (one->type == PawnType::Commander) continue;
            // The old square is given back before the new one is drawn, so a pawn may land where
            // it stood. Obstacles keep theirs for the whole test.
            taken.erase(one->coordinates);
            auto to = anywhere();
            // State and view are moved together: the rules judge the match state, while the
            // navigator belongs to the view. Moving one alone would make them disagree.
            match->state().Reposition(one->id, to, random.range(0, 5));
            pawn(one->id).Reposition(board->GetTile(to));
        }
        // Taken after everybody has moved, since each pawn's reach depends on where the others
        // stand.
        auto state = match::ruledStateOf(*match);
        auto legal = rules::legalActions({gameplay, random}, state);
        for (auto& one : match->state().Pawns()) {
            if (one->player != Player::A || one->type == PawnType::Commander) continue;
            Coordinates moves, blows;
            for (auto& action : legal)
                if (action.actor == one->id && action.code == wire::RequestCode::MovePawn)
                    moves.push_back(action.square);
                else if (action.actor == one->id && action.code == wire::RequestCode::AttackPawn)
                    blows.push_back(action.square);
            auto& navigator = pawn(one->id).navigator();
            // The coordinates read below come from this computation, so it has to be repeated
            // after each round of moves.
            navigator.PreComputeCoordinates(match->stamina()).forget();
            auto lit = navigator.GetAttackCoordinates();
            // The rules list blows and heals under the same request, AttackPawn, so the two lit
            // sets are joined before they are compared. The matcher counts duplicates too: a
            // square lit twice but listed once would fail.
            std::ranges::copy(navigator.GetHealCoordinates(), std::back_inserter(lit));
            EXPECT_THAT(navigator.GetPreComputedCoordinates(ActionType::Move), UnorderedElementsAreArray(moves));
            EXPECT_THAT(lit, UnorderedElementsAreArray(blows));
            compared += int(moves.size() + blows.size());
        }
    }
    // Two empty lists would agree as well. Forty rounds with five pawns give 200 comparisons, so
    // this demands more than five squares for each on average.
    EXPECT_GT(compared, 1000);
}

TEST_F(EntitiesTest, OnePawnIsChosenAndOneAimedAtATime) {
    auto knight = add(Player::A, PawnType::Knight, {5, 5}), mage = add(Player::A, PawnType::Mage, {6, 5}),
         foe = add(Player::B, PawnType::Knight, {7, 5});
    begin();
    std::vector<std::string> told;
    auto tell = [&](auto& event, std::string what) {
        // The label is copied because the listener outlives this call; the log is shared by
        // reference.
        event.add(match.get(), [&, what](const Ref<Pawn>& who) {
            told.push_back(what + " " + std::string(enumeratorsOf<PawnType>().name(std::int64_t(who->type()))));
        });
    };
    tell(match->events().Pawns.OnSelected, "+");
    tell(match->events().Pawns.OnDeselected, "-");
    tell(match->events().Pawns.OnUntargeted, "off");

    pawn(knight).Select();
    pawn(foe).Target().forget();
    run(0.1f);
    EXPECT_EQ(board->targetedPawn, &pawn(foe));
    pawn(mage).Select();
    pawn(mage).Select();
    // Choosing the mage first drops the target, then the knight, and only then announces the mage.
    // "off Knight" is the foe and "- Knight" the pawn chosen before. Selecting the mage a second
    // time tells nothing.
    EXPECT_THAT(told, ElementsAre("+ Knight", "off Knight", "- Knight", "+ Mage"));
    EXPECT_EQ(board->selectedPawn, &pawn(mage));
    EXPECT_FALSE(pawn(foe).targeted());
}

TEST_F(EntitiesTest, TheFallenSinkAndCommandersStay) {
    auto id = add(Player::B, PawnType::Knight, {5, 5});
    begin();
    // Refs rather than plain references, because the knight's object is destroyed during the test
    // and a Ref then tests false.
    Ref<Pawn> knight = &pawn(id), commander = board->views().Pawns.Commander(Player::B);
    knight->killable().Kill();
    commander->killable().Kill();
    // Checked before any time has passed: the square is free at once, while the body is still
    // there to sink.
    EXPECT_FALSE(board->GetTile({5, 5})->pawn());
    EXPECT_FALSE(knight->selectable().isSelectable);
    // After 2.5 seconds the knight is below the ground but still exists; a second later he is
    // gone.
    run(2.5f);
    EXPECT_LT(knight->transform().position().y, -1);
    run(1);
    EXPECT_FALSE(knight);
    ASSERT_TRUE(commander);
    EXPECT_FLOAT_EQ(commander->transform().position().y, 0);
}

TEST_F(EntitiesTest, WhoVanishesWhileHeAppearsStaysAway) {
    auto id = add(Player::A, PawnType::Knight, {5, 5});
    begin();
    auto& dissolve = *pawn(id).find<Dissolve>();
    // The material's _Dissolve is 1 when the pawn has vanished completely and falls while he
    // appears.
    auto gone = [&] { return pawn(id).find<SkinnedRenderer>()->material().getFloat("_Dissolve"); };
    auto shown = dissolve.Show();
    run(0.3f);
    EXPECT_GT(gone(), 0);
    // Show is still under way after 0.3 seconds. Hide has to take over from it, or the unfinished
    // Show would bring him back.
    dissolve.Hide().forget();
    run(2);
    EXPECT_EQ(gone(), 1);
    dissolve.Show().forget();
    run(2);
    // A completed Show removes the property altogether instead of leaving it at 0.
    EXPECT_FALSE(pawn(id).find<SkinnedRenderer>()->material().has("_Dissolve"));
}

TEST_F(EntitiesTest, WhoHasActedIsGreyUntilTheTurnChanges) {
    auto id = add(Player::A, PawnType::Archer, {5, 5});
    begin();
    auto& archer = pawn(id);
    // Grey is read from the red channel of the tint, with 0.9 as the limit.
    auto grey = [&] { return archer.find<SkinnedRenderer>()->material().getColor("_Color").r < 0.9f; };
    EXPECT_TRUE(archer.canAttack() && archer.canMove());
    archer.Select();
    archer.setInactive(true);
    run(0.5f);
    // Becoming inactive also ends the selection made above.
    EXPECT_TRUE(grey() && !archer.selected() && !archer.canAttack() && !archer.canMove());

    // With the range at 0 beforehand, the turn change must still leave him able to attack, not
    // merely take the grey away.
    archer.attributes().setRange(0);
    match->events().Gameplay.OnTurnChanged();
    run(0.5f);
    EXPECT_TRUE(!grey() && archer.canAttack() && archer.canMove());
    // One point of stamina is enough for a move but not for an attack.
    match->setStamina(1);
    EXPECT_TRUE(archer.canMove() && !archer.canAttack());
    // The stamina is unchanged, so it is the stun alone that forbids the move.
    archer.statusEffects().Set({{.type = wire::StatusEffectType::Stun}});
    EXPECT_FALSE(archer.canMove());
}

TEST(StatusEffects, TellWhatIsNewTickedAndGone) {
    Application application;
    auto& effects = newObject("Pawn")->add<StatusEffects>();
    Random random(1);
    const Guid a = Guid::random(random), b = Guid::random(random);
    auto turns = [](Guid id, int duration) {
        wire::StatusEffect effect;
        effect.id = id, effect.duration = duration;
        return effect;
    };
    using List = StatusEffects::List;
    std::vector<std::size_t> told;
    // Each event overwrites the counts, so the third case passes only if OnChanged fires with
    // three empty lists: the case before left {0, 1, 0}.
    effects.OnChanged.add(&effects, [&](const List& added, const List& ticked, const List& removed) {
        told = {added.size(), ticked.size(), removed.size()};
    });
    struct Case {
        List now;
        std::vector<std::size_t> told;
    };
    // Effects are matched by id. A new id is added, a shorter duration has ticked, and a longer
    // one, 1 to 3, appears in no list. In the last case the doubled b counts as one addition, and
    // a is removed.
    for (auto& [now, expected] : {Case{{turns(a, 2)}, {1, 0, 0}}, Case{{turns(a, 1)}, {0, 1, 0}},
                                  Case{{turns(a, 3)}, {0, 0, 0}}, Case{{turns(b, 3), turns(b, 3)}, {1, 0, 1}}}) {
        effects.Set(now);
        EXPECT_EQ(told, expected);
    }
}

TEST(Attributes, TellWhatCameAndKeepWhatFits) {
    Application application;
    auto& attributes = newObject("Pawn")->add<Attributes>();
    wire::GameplayPawn pawn;
    pawn.hitpoints = 7, pawn.maxHitpoints = 10, pawn.range = 2, pawn.maxRange = 4;
    attributes.From(pawn);
    std::vector<std::pair<int, int>> told;
    int kills = 0;
    // Added after From, so the initial filling is not in the log.
    attributes.OnHitpointsUpdated.add(&attributes, [&](int before, int now) { told.emplace_back(before, now); });
    attributes.OnKilled.add(&attributes, [&] { ++kills; });
    attributes.setHitpoints(12);
    EXPECT_EQ(attributes.hitpoints(), 10);
    attributes.setHitpoints(-3);
    EXPECT_EQ(attributes.hitpoints(), 0);
    // The event carries the value that was asked for, not the one kept: 12 is told but 10 stored,
    // then -3 is told, starting from 10, and 0 stored.
    EXPECT_THAT(told, ElementsAre(std::pair(7, 12), std::pair(10, -3)));
    EXPECT_EQ(kills, 1);
    attributes.setRange(9);
    // Range is limited by maxRange in the same way, so 9 becomes 4.
    EXPECT_EQ(attributes.range(), 4);
}

// ---- ghosts ------------------------------------------------------------------------------------------------------
TEST_F(EntitiesTest, GhostsStandBesideTheLiving) {
    auto id = add(Player::A, PawnType::Knight, {5, 5});
    begin();
    auto& knight = pawn(id);
    auto* there = board->GetTile({6, 6});
    Ref<Ghost> ghost = knight.CreateGhost(there);
    // A tile keeps ghost and pawn apart, so a ghost on it doesn't make it count as occupied, and
    // the knight keeps his own coordinates.
    EXPECT_EQ(there->ghost(), ghost->pawn());
    EXPECT_FALSE(there->pawn() || ghost->id());
    EXPECT_EQ(knight.coordinates(), (BoardCoordinates{5, 5}));
    ghost->Destroy();
    run(0.1f);
    EXPECT_FALSE(there->ghost());

    auto record = *knight.ref();
    // Made from a record, a ghost bears that record's id; the one above, made without a record,
    // had none.
    EXPECT_EQ(knight.CreateGhost(record, there)->id(), id);
}

TEST_F(EntitiesTest, WhatSomebodyWearsIsInHisHandAndDissolvesWithHim) {
    auto id = add(Player::A, PawnType::Knight, {5, 5});
    begin();
    auto& knight = pawn(id);
    auto materialOf = [](Component& bearer) {
        return bearer.object().findBelow<tools::WeaponSkin>()->find<Renderer>()->sharedMaterial();
    };
    // A copy, so changing it leaves the match state alone; the ghost and the knight are both
    // dressed from it.
    auto record = *knight.ref();
    record.items = {{.type = items::NftType::KnightWeaponRare2, .matchItemId = "sword"}};
    // Equipment names an item by its matchItemId, so the item has to be in the record's list as
    // well.
    record.equipment.set(items::Category::Weapon, "sword");
    record.items.push_back({.type = items::NftType::KnightLegsEpic1, .matchItemId = "greaves"});
    record.equipment.set(items::Category::Legs, "greaves");
    auto* ghost = knight.CreateGhost(record, board->GetTile({6, 6}));
    knight.Setup(knight.tile(), record, false);
    run(0.1f);    // the plain swords are gone
    EXPECT_TRUE(materialOf(*ghost)->has("_Dissolve"));
    EXPECT_EQ(knight.object().findBelow<tools::WeaponSkin>()->find<Renderer>()->model(),
              &library().asset<Model>("Models/Arms/KnightWeaponRare2"));
    // Greaves move with his legs, on his copy too; a helmet leaves him the hat that he is known by.
    auto* own = knight.find<SkinnedRenderer>()->model();
    for (auto* one : {&knight.object(), &ghost->object()}) {
        auto* armor = one->findBelow<tools::Armor>();
        auto* greaves = armor->find<Renderer>()->model();
        ASSERT_TRUE(greaves);
        // The fourth component of a vertex's normal holds the index of the joint that moves it.
        // The first vertex of the greaves must follow the hips.
        EXPECT_EQ(greaves->skeleton->joints[std::size_t(greaves->vertices[0].normal[3])].name, "hips");
        armor->Wear(items::NftType::KnightHeadEpic1);
        EXPECT_EQ(armor->find<Renderer>()->model(), greaves);
        EXPECT_EQ(one->find<SkinnedRenderer>()->model(), own);
    }
    // These legs have no model, and the greaves worn before must not stay behind.
    knight.object().findBelow<tools::Armor>()->Wear(items::NftType::KnightLegsBroken1);
    EXPECT_FALSE(knight.object().findBelow<tools::Armor>()->find<Renderer>()->model());
    // The pointer is kept to show that the weapon gets another material while the knight dissolves
    // and the very same one back afterwards, not a copy.
    auto* shine = materialOf(knight);
    knight.find<Dissolve>()->Show().forget();
    run(0.5f);
    EXPECT_NE(materialOf(knight), shine);
    run(2);
    EXPECT_EQ(materialOf(knight), shine);
}

TEST_F(EntitiesTest, AClericHoldsTheMaceOrTheBookThatHeWears) {
    auto id = add(Player::A, PawnType::Cleric, {5, 5});
    begin();
    auto& cleric = pawn(id);
    auto* book = cleric.object().findBelow<tools::Weapon>();
    // What shows in the hand comes first, what flies second.
    auto held = [&] {
        return std::pair(book->skin()->find<Renderer>()->model(), book->missile()->findBelow<Renderer>()->model());
    };
    // Addresses are compared, so the weapon must use the library's own model. The explicit return
    // type makes both pairs hold the same pointer type.
    auto model = [](const char* name) -> const Model* {
        return &library().asset<Model>(std::string("Models/") + name);
    };
    book->ApplySkin(items::NftType::ClericWeaponRare1);
    EXPECT_EQ(held(), std::pair(model("book"), model("Arms/ClericWeaponRare1")));
    book->ApplySkin(items::NftType::ClericWeaponRare2);
    // One skin replaces the missile's model, the other the model in the hand. The second call must
    // also undo the first: the missile goes back from ClericWeaponRare1 to the plain mace.
    EXPECT_EQ(held(), std::pair(model("Arms/ClericWeaponRare2"), model("mace")));
}

TEST_F(EntitiesTest, AllBarsStayReadableWhileABlowIsPlanned) {
    const auto one = add(Player::B, PawnType::Knight, {7, 5}), other = add(Player::B, PawnType::Knight, {9, 5});
    add(Player::A, PawnType::Knight, {6, 5});
    begin();
    run(0.5f);
    // The blow is aimed at {7, 5}; the knight at {9, 5} has no part in it, and his bar must stay
    // just as readable.
    match->events().Actions.OnPlanned(std::make_shared<actions::AttackAction>(
        BoardCoordinates{6, 5}, BoardCoordinates{7, 5}, wire::TargetType::Pawn));
    run(0.5f);
    for (auto& id : {one, other}) {
        float seen = 1;
        // A group dims everything below it, so the opacities are multiplied all the way up: a bar
        // at 1 inside a group at 0.5 would be seen at 0.5.
        for (auto* part = &pawn(id).ui()->healthbar().object(); part; part = part->parent())
            if (auto* group = part->find<OpacityGroup>()) seen *= group->alpha();
        EXPECT_EQ(seen, 1);
    }
}

TEST_F(EntitiesTest, ABarStaysOnTheScreenWhereItsFeetDont) {
    const auto archer = add(Player::A, PawnType::Archer, {5, 6});
    begin();
    auto& pawn = *board->views().Pawns.Get(archer);
    auto* camera = Camera::main();
    const float end = float(application.get<Screen>().size.y);
    // Lowers the pitch by a quarter of a degree at a time until the archer's feet reach the lower
    // edge of the screen, where y is greatest.
    for (float pitch = 47.7f; camera->worldToScreen(pawn.transform().position()).y < end; pitch -= 0.25f)
        camera->transform().setLocalEuler({pitch, -90, 0});
    run(0.1f);
    const auto bar = pawn.ui()->healthbar().find<Rect>()->onScreen();
    // A bar without height would pass the next check while showing nothing.
    EXPECT_GT(bar.height, 0);
    EXPECT_LE(bar.y + bar.height, end);
}

TEST_F(EntitiesTest, AForecastLiesBelowTheFlamesLineAndOnTheScreen) {
    const auto upper = add(Player::B, PawnType::Knight, {7, 0}), lower = add(Player::B, PawnType::Knight, {7, 12});
    begin();
    const float height = float(application.get<Screen>().size.y);
    for (auto& id : {upper, lower}) {
        wire::AttackPreviewResponse preview;
        preview.attack.hits.push_back({.target = id});
        // The blow takes 30 and leaves 50: value is the loss and hitpoints what remains.
        preview.attack.hits[0].effects.push_back({.target = id, .value = 30, .hitpoints = 50});
        match->HandleAttackPreview(preview);
        run(0.3f);
        // The plate is measured only if the forecast is really shown, hence an assertion that ends
        // the test.
        ASSERT_EQ(pawn(id).ui()->foretold(), "30");
        const auto plate = pawn(id).ui()->findBelow<PawnForecast>()->find<Rect>()->onScreen();
        // The top 6 percent of the screen are kept free: at a height of 1000 pixels the plate has
        // to begin below 60.
        EXPECT_GT(plate.y, 0.06f * height);
        EXPECT_LT(plate.y + plate.height, height);
    }
}

TEST_F(EntitiesTest, ABarShowsWhatABlowWouldTake) {
    auto id = add(Player::B, PawnType::Knight, {7, 5}, 80);
    begin();
    auto& bar = pawn(id).ui()->healthbar();
    EXPECT_FLOAT_EQ(bar.shown(), 0.8f);
    wire::AttackPreviewResponse preview;
    preview.attack.hits.push_back({.target = id});
    preview.attack.hits[0].effects.push_back({.target = id, .value = 30, .hitpoints = 50});
    // The bar falls at once, from 80 of 100 to the 50 that the blow would leave. Cancelling brings
    // back 0.8, since a preview changes nothing but the display.
    match->HandleAttackPreview(preview);
    EXPECT_FLOAT_EQ(bar.shown(), 0.5f);
    auto attack =
        std::make_shared<actions::AttackAction>(BoardCoordinates{5, 5}, BoardCoordinates{7, 5}, wire::TargetType::Pawn);
    match->events().Actions.OnCanceled(attack);
    EXPECT_FLOAT_EQ(bar.shown(), 0.8f);
    // The second argument is what remains, so the bar ends at 20 of 100.
    pawn(id).damageable().Damage(60, 20);
    EXPECT_FLOAT_EQ(bar.shown(), 0.2f);
}

TEST_F(EntitiesTest, WhatFloatsAboveAPawnIsInNobodysWay) {
    auto id = add(Player::B, PawnType::Knight, {7, 5});
    begin();
    auto* fresh = Instantiate<Pawn>(library().get("Pawns/Mage"));    // is drawn before its first update
    EXPECT_LT(fresh->ui()->find<Rect>()->onScreen().width, 200);
    pawn(id).statusEffects().Set({{.type = wire::StatusEffectType::Burn, .duration = 2}});
    run(0.5f);
    auto& chips = *pawn(id).ui()->findBelow<StatusEffectController>();
    ASSERT_EQ(chips.object().children().size(), 1u);
    // Pointing at the middle of a chip must hit no widget, so that the pointer reaches what lies
    // behind it.
    EXPECT_FALSE(Interface::current().hit(chips.object().children()[0]->find<Rect>()->onScreen().middle()));
}

TEST_F(EntitiesTest, NumbersOfOneKindBecomeOne) {
    auto id = add(Player::A, PawnType::Knight, {5, 5});
    begin();
    auto& knight = pawn(id);
    auto count = [&] { return std::ssize(knight.object().findAllBelow<ActionText>()); };
    wire::Hit hit{.type = wire::HitType::Hit, .target = id};
    for (int value : {10, 12, 0, 8}) hit.effects.push_back({.target = id, .value = value});
    // Four effects of one hit, among them a 0, leave three texts after 0.6 seconds. Two such hits
    // handed over as a list leave a single one.
    knight.feedback()->Show(hit);
    run(0.6f);
    EXPECT_EQ(count(), 3);
    // The old texts must be gone before the next count, or they would be counted again.
    run(2);
    EXPECT_EQ(count(), 0);
    knight.feedback()->Show(std::vector{hit, hit});
    run(0.6f);
    EXPECT_EQ(count(), 1);
    run(2);
    knight.feedback()->Show(wire::Hit{.type = wire::HitType::Evasion, .target = id});
    // Counted without a step in between: the text for an evasion is there immediately.
    EXPECT_EQ(count(), 1);
}

TEST_F(EntitiesTest, WhoFelledAHeroCanBeReadAfterHeIsGone) {
    auto id = add(Player::A, PawnType::Knight, {5, 5});
    begin();
    auto& square = board->GetTile({5, 5})->object();
    auto count = [&] { return std::ssize(square.findAllBelow<ActionText>()); };
    // The text hangs on the square's object, not on the pawn's, so destroying the pawn in the next
    // line doesn't take it along.
    pawn(id).feedback()->ShowDefeat(PawnType::Mage, &square);
    Destroy(&pawn(id).object());
    run(2.5f);
    EXPECT_EQ(count(), 1);
    run(1.5f);
    EXPECT_EQ(count(), 0);
}

// ---- what else stands there --------------------------------------------------------------------------------------
TEST_F(EntitiesTest, ABrokenObstacleFreesItsSquare) {
    addObstacle({5, 5}, {.destructible = board::DestructibleObstacleBehaviour{2, 2}});
    addObstacle({5, 8}, {.destructible = board::DestructibleObstacleBehaviour{1, 1},
                         .explosive = board::ExplosiveObstacleBehaviour{board::ObstacleExplosiveType::Circle}});
    begin();
    for (auto at : {BoardCoordinates{5, 5}, BoardCoordinates{5, 8}}) {
        // A Ref, because the obstacle is destroyed below and must then test false.
        Ref<Obstacle> obstacle = board->GetTile(at)->obstacle();
        ASSERT_TRUE(obstacle);
        EXPECT_EQ(obstacle->destructible()->state(), ObstacleState::Intact);
        // Damage that leaves 0 marks the obstacle as destroyed at once, but the object goes only
        // after Destroy has run its course.
        obstacle->find<Damageable>()->Damage(2, 0);
        EXPECT_TRUE(obstacle->destructible()->destroyed());
        obstacle->destructible()->Destroy().forget();
        run(2);
        EXPECT_FALSE(obstacle || board->GetTile(at)->obstacle());
    }
}

TEST_F(EntitiesTest, APointStrikesInTimeAlsoWhenItsTargetIsGone) {
    context.layout.capturePoints.push_back({{}, {{7, 6}}, Player::A});
    auto id = add(Player::B, PawnType::Knight, {5, 5});
    begin();
    auto* point = board->views().CapturePoints.At({7, 6});
    // Two missiles are in the air when their target is destroyed. Both handles must still finish,
    // or whoever waits for a strike would wait forever.
    auto hit = point->LaunchMissileAt(&pawn(id)), lost = point->LaunchMissileAt(&pawn(id));
    run(0.5f);
    EXPECT_FALSE(hit.IsFinished());
    Destroy(&pawn(id).object());
    run(1.2f);
    EXPECT_TRUE(hit.IsFinished() && lost.IsFinished());

    int captures = 0;
    match->events().Gameplay.OnPointCaptured.add(match.get(), [&](auto&) { ++captures; });
    point->Capture(Player::A);
    point->Capture(Player::B);
    // The layout gave the point to Player::A, so capturing it for him again tells nothing; the
    // change to Player::B is the one that counts.
    EXPECT_EQ(captures, 1);
}

TEST_F(EntitiesTest, WhoIsChosenAndWhoIsAimedAtAreFilmedForWhoeverShowsThem) {
    const auto mage = add(Player::A, PawnType::Mage, {4, 6}), archer = add(Player::B, PawnType::Archer, {6, 6});
    begin();
    auto& studio = *Instantiate(library().get("Pawns/Portraits"));
    run(0.05f);
    // Gives the texture that a camera draws into, or null while the camera is switched off.
    auto filming = [&](const char* name) {
        auto* camera = studio.at(name)->find<Camera>();
        return camera->isActive() ? camera->target() : nullptr;
    };
    auto& events = match->events().Pawns;
    events.OnSelected(&pawn(mage));
    EXPECT_FALSE(filming("Selection Camera")) << "nobody would see it";
    // Each Portrait has a texture of its own, and the events from here on point the cameras at it.
    for (auto& id : {mage, archer}) pawn(id).object().add<Portrait>();
    events.OnSelected(&pawn(mage));
    events.OnTargeted(&pawn(archer));
    run(0.05f);
    EXPECT_EQ(filming("Selection Camera"), &pawn(mage).find<Portrait>()->texture());
    EXPECT_EQ(filming("Target Camera"), &pawn(archer).find<Portrait>()->texture());
    // Deselecting switches off one camera; the other goes on filming the target.
    events.OnDeselected(&pawn(mage));
    EXPECT_FALSE(filming("Selection Camera"));
    EXPECT_TRUE(filming("Target Camera"));
}

}
