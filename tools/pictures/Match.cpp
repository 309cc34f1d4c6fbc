// The screens of a match, phase by phase.
#include "tools/pictures/Films.h"
#include "tools/pictures/Picture.h"
#include "tools/pictures/StagedMatch.h"

#include "engine/base/Enums.h"
#include "engine/base/InputEvents.h"
#include "engine/graphics/World.h"
#include "game/Board/Arena/CameraController.h"
#include "game/Board/Entities/Ghost.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Board/RendererController.h"
#include "game/Board/Spawners.h"
#include "game/Core/Armory/HeroesSubsystem.h"
#include "game/Core/Match/PawnDeeds.h"
#include "game/Flow/Clicks.h"
#include "game/Kit/Platforms.h"
#include "game/UI/HUD/HeadUpDisplay.h"
#include "game/UI/MatchResult/MatchResultBattleLoot.h"
#include "game/UI/MatchResult/MatchResultExperience.h"
#include "game/UI/MatchResult/MatchResultRankedRankUp.h"
#include "game/UI/MatchResult/MatchSummaryController.h"
#include "game/UI/Picking/PickingPhase.h"

namespace tindlewick::pictures {
namespace {

// Registers still pictures and films of a match, each built by driving a staged match by hand.
// begin() sets the state, fills the scene and spawns a view for each pawn in the state; a picture
// then feeds events, turns and previews to the match and lets time pass with wait(), since tasks
// that were started with forget() go on only as the application steps. State and views are
// separate, so put() and wound() change both. scene() looks up the board, the HUD and the camera
// controller anew at each call, so it has to follow the filling of the scene in begin().
struct Scene {
    Ref<board::Board> Board;
    Ref<hud::HeadUpDisplay> HUD;
    Ref<scenes::CameraController> CameraController;
};
// Needs the gameplay parts that the match subsystem knows. They are fetched at each call instead
// of being kept, so nothing here holds on to the parts of an earlier scene.
Scene scene() {
    auto parts = library().single<match::MatchSubsystem>().gameplay();
    return {parts.Board, parts.HUD, parts.CameraController};
}

/// The world isn't drawn meanwhile.
void wait(double seconds) {
    // A reference to the world's own list, so emptying it takes the cameras away for real and they
    // must be put back after each step.
    auto& cameras = Application::current().get<World>().cameras;
    for (; seconds > 0; seconds -= 0.05) {
        // Cameras are missing only while more than 0.6 seconds remain. Of wait(2.5), about 38
        // steps go by unseen and the last 12 or so are drawn, so whatever depends on drawing can
        // catch up before the picture. A wait of 0.6 or less hides nothing.
        auto hidden = seconds > 0.6 ? std::exchange(cameras, {}) : std::vector<Ref<Camera>>{};
        Application::current().step(0.05);
        // Inserted, not assigned: a camera that joined the list during the step stays in it,
        // behind the earlier ones.
        cameras.insert(cameras.begin(), hidden.begin(), hidden.end());
    }
}

// Only queues the press and its release; the steps of the next wait() deal with them.
void tap() {    // as by a finger, which leaves no pointer behind
    for (auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp})
        Application::current().get<InputEvents>().add({.kind = kind, .pointer = 0, .position = {5, 400}});
}

// Gives each hero type the same steps of experience: 31 entries, 0, 100, 200 and so on up to 3000.
// begin() does this before anything is spawned, so views can already ask for levels.
void teachLevels() {
    std::vector<heroes::HeroDefinition> kinds;
    for (auto type : ToList<heroes::HeroType>()) {
        auto& kind = kinds.emplace_back();
        kind.heroType = type;
        for (int level = 0; level <= 30; ++level) kind.levelExperienceSteps.push_back(level * 100);
    }
    library().single<heroes::HeroesSubsystem>().SetDefinitions(kinds);
}

/// The scene of a match in which nothing has happened yet.
StagedMatch& begin(MatchPhase phase) {
    // The match comes before the arena, so that what wakes in the scene finds a match in place.
    auto& match = StagedMatch::Begin(phase);
    teachLevels();
    auto& scenes = Application::current().get<Scenes>();
    auto arena = library().take("Scenes/Vedurev");
    // Switched off while the arena is still outside the active scene, so these two don't start
    // running beside the staged match.
    for (auto* name : {"Course", "Controller"}) arena->child(name)->setActive(false);
    scenes.fill(scenes.active(), *arena);
    // Has to precede the loop over the state's pawns, which gives a view to whatever stands in the
    // state by then.
    if (phase == MatchPhase::Playing) match.summon(8);

    auto& board = *scene().Board;
    // Tiles come before pawns: put() and the spawned views refer to squares of this layout.
    board.Generate(match.layout());
    for (auto& pawn : match.state().Pawns())
        if (pawn->type != PawnType::Commander) board.spawners().Pawns.Spawn(match::recordOf(*pawn));
        else board.spawners().Commanders.Spawn(match::recordOf(*pawn), match.GetPlayerInfo(pawn->player)->commander);
    // What the cut leaves for later frames is done in the wait below.
    scene().CameraController->CutTo(scene().CameraController->MovableCam()).forget();
    wait(0.2);    // everybody has heard of the match
    return match;
}

// Goes from a place in the player's armory to the id, and from the id to the view. The pawn must
// have been spawned already, because the view that is found is used at once.
entities::Pawn& pawn(StagedMatch& match, Player player, std::size_t number) {
    return *scene().Board->views().Pawns.Get(match.armory(player)[number].id);
}

// Moves the pawn in the state and then its view, so that rules which read the state and what is
// seen on the board agree about the square.
void put(StagedMatch& match, entities::Pawn& pawn, board::BoardCoordinates square) {
    match.state().Reposition(pawn.id(), square, 5);
    pawn.Reposition(scene().Board->GetTile(square));
}

// Sets the hitpoints to this number, and doesn't subtract it. State and view both get it, as in
// put().
void wound(StagedMatch& match, entities::Pawn& pawn, int hitpoints) {
    match.state().SetHitpoints(pawn.id(), wire::TargetType::Pawn, hitpoints);
    pawn.attributes().setHitpoints(hitpoints);
}

}

PICTURE(versus) {
    begin(MatchPhase::Preparation);
    // The introduction isn't awaited; it plays during the wait, and the picture catches it 2.5
    // seconds in.
    scene().HUD->Introduce().forget();
    wait(2.5);
}

PICTURE(meeting) {
    begin(MatchPhase::Playing);
    Instantiate(library().get("HUD/BattlePreview"));
    wait(1.8);
}

PICTURE(picking) {
    auto& match = begin(MatchPhase::Picking);
    match.Start();
    scene().HUD->BeginPicking().forget();
    wait(0.2);
    match.pick(2, 2, 3, 2);
    // The first choice is told before the turn changes, and the second one after it, with a pause
    // between them so that the HUD shows them one after the other.
    match.turn(MatchPhase::Picking, true);
    wait(0.3);
    match.pick(3, 2, 2, 2);
    match.tellTime(23);
    wait(1.5);
}

// Runs the same course as the picture of picking, then opens the preview of a slot.
static const Picture preview("picking-preview", [] {
    auto& match = begin(MatchPhase::Picking);
    match.Start();
    scene().HUD->BeginPicking().forget();
    wait(0.2);
    match.pick(2, 2, 3, 2);
    match.turn(MatchPhase::Picking, true);
    wait(0.3);
    match.pick(3, 2, 2, 2);
    wait(1.5);
    auto* slots = scene().HUD->picking()->object().findAllBelow<picking::PickingSlots>()[1];
    // Calls the handler of the long click directly, so no finger has to be held down. It is the
    // second slot of the second group found below the picking page; both indices count from 0.
    slots->OnLongClick(slots->slots()[1]);
    wait(1);
});

PICTURE(summoning) {
    auto& match = begin(MatchPhase::Placing);
    // The choices are made before Start(), so the match opens with its armories already filled.
    match.pick(8, 8, 0);
    match.Start();
    wait(1.2);
}

PICTURE(placing) {
    auto& match = begin(MatchPhase::Placing);
    match.pick(8, 8, 0);
    match.Start();
    match.turn(MatchPhase::Placing, true, 3);
    wait(1.2);
    tap();
    wait(0.8);
    match.place(1, true);
    // This ghost stands for the first pawn of the armory, while the list entry taken below is the
    // second, so one placed and one held pawn are seen together.
    scene().Board->spawners().Ghosts.Spawn(match.armory(Player::A)[0].WithCoordinates({2, 4}));
    wait(0.4);
    auto* next = scene().HUD->armory().list().GetPlacables()[1];
    next->Select(true);
    // Selecting the entry doesn't go through a pointer here, so the events that a drag would
    // bring, the plan and the pointing, are raised by hand.
    match.events().Actions.OnPlanned(std::make_shared<actions::PlaceAction>(*next->gameplayPawn()));
    auto* shadow = scene().Board->spawners().Ghosts.SpawnShadow(next->gameplayPawn()->WithCoordinates({3, 8}));
    // The shadow is set right onto its tile, on the same square {3, 8} that the renderer is told
    // about in the next line.
    shadow->transform().setPosition(scene().Board->GetTile({3, 8})->transform().position());
    scene().Board->find<board::RendererController>()->RenderHeld(shadow->pawn(), {3, 8});
    match.events().Placing.OnPointed(true);
    match.tellTime(41);
    wait(1);
}

PICTURE(turn) {
    auto& match = begin(MatchPhase::Playing);
    match.Start();
    wait(0.6);
}

PICTURE(rival) {
    auto& match = begin(MatchPhase::Playing);
    match.Start();
    wait(2);
    // Two seconds pass in the first turn before false hands the turn to the opponent, so the
    // picture shows the change and not the start.
    match.turn(MatchPhase::Playing, false);
    wait(0.6);
}

PICTURE(headup) {
    auto& match = begin(MatchPhase::Playing);
    match.Start();
    wait(2);
    tap();
    match.tellTime(18);
    auto& foe = pawn(match, Player::B, 0);
    put(match, foe, {7, 9});    // two squares off, as a bow reaches
    put(match, pawn(match, Player::A, 6), {5, 11});
    put(match, pawn(match, Player::B, 5), {9, 11});
    put(match, pawn(match, Player::B, 4), {7, 3});    // and a fight elsewhere
    // Side, place in the armory, and the hitpoints that remain.
    for (auto [side, number, hitpoints] : {std::tuple(Player::A, 4, 210),
                                           {Player::A, 2, 480},
                                           {Player::B, 4, 330},
                                           {Player::B, 3, 250},
                                           {Player::B, 6, 520}})
        wound(match, pawn(match, side, std::size_t(number)), hitpoints);
    using enum wire::StatusEffectType;
    pawn(match, Player::A, 0)
        .statusEffects()
        .Set({{.id = {{1}}, .type = Defiance, .duration = 2, .canMove = true, .canPerformAction = true}});
    // This is the same pawn as foe, so the target of the blow also carries an effect.
    pawn(match, Player::B, 0).statusEffects().Set({{.id = {{2}}, .type = Stun, .duration = 1}});
    // Selection comes before targeting, with steps between them, so the target is taken while an
    // attacker is already chosen.
    pawn(match, Player::A, 0).Select();
    wait(0.3);
    pawn(match, Player::B, 0).Target().forget();
    wait(0.2);
    auto attacker = match.armory(Player::A)[0].id, target = match.armory(Player::B)[0].id;
    wire::Hit hit{.type = wire::HitType::Hit, .target = target, .targetType = wire::TargetType::Pawn};
    hit.effects = {{.source = attacker, .targetType = wire::TargetType::Pawn, .target = target, .value = 216}};
    match.events().Actions.OnPlanned(std::make_shared<actions::AttackAction>(
        pawn(match, Player::A, 0).coordinates(), foe.coordinates(), wire::TargetType::Pawn));
    // The preview is made up here and handed over as if it had been answered: one attacker, one
    // hit, 216 on the target. It follows the plan that it belongs to.
    match.HandleAttackPreview({{attacker, {hit}}});
    wait(1);
}

/// A match in which all of both sides stand where they are wanted, and are hurt.
template <class F> StagedMatch& gather(F placeOf) {
    // Hitpoints rise with the number, 150 + 37 * i, so pawn 0 has 150, pawn 3 has 261 and pawn 7
    // has 409, and the bars all differ within a side. placeOf must give sixteen different squares
    // for i from 0 to 7 and both players.
    auto& match = begin(MatchPhase::Playing);
    match.Start();
    wait(2);
    tap();
    for (int i = 0; i < 8; ++i)
        for (auto player : {Player::A, Player::B}) {
            auto& hero = pawn(match, player, std::size_t(i));
            put(match, hero, placeOf(player, i));
            wound(match, hero, 150 + 37 * i);
        }
    return match;
}

/// As close as heroes can stand, and all of them hurt: one side in a column, the other in a block.
PICTURE(crowd) {
    // Player A fills {4, 2} to {4, 9}. Player B fills two by four squares: i = 5 gives {10 + 1, 4
    // + 2}, which is {11, 6}.
    auto& match = gather([](Player player, int i) {
        return player == Player::A ? board::BoardCoordinates{4, 2 + i} : board::BoardCoordinates{10 + i % 2, 4 + i / 2};
    });
    // One pawn with a single effect and one with two, to compare how they fit into the crowd.
    pawn(match, Player::A, 1).statusEffects().Set({{.id = {{1}}, .type = wire::StatusEffectType::Stun, .duration = 1}});
    pawn(match, Player::A, 3)
        .statusEffects()
        .Set({{.id = {{2}}, .type = wire::StatusEffectType::Defiance, .duration = 2},
              {.id = {{3}}, .type = wire::StatusEffectType::Stun, .duration = 1}});
    wait(1);
}

/// Friends and foes in one heap, and one of them is chosen.
PICTURE(scrum) {
    auto& match = gather([](Player player, int i) {
        // Makes a chessboard of the sides. For i = 0, A stands on {5, 5} and B on {4, 5}; for i =
        // 4 it is reversed, A on {4, 6} and B on {5, 6}. So no two pawns share a square, and
        // neighbours along a row or column are foes.
        const bool isOdd = (player == Player::A) == (i < 4);
        return board::BoardCoordinates{4 + 2 * (i % 4) + isOdd, 5 + i / 4};
    });
    pawn(match, Player::A, 2).Select();
    wait(1);
}

/// What one of the player's eight could do: "reach 3".
static const Picture reach("reach",
                           [](const std::string& number) {
                               auto& match = begin(MatchPhase::Playing);
                               match.Start();
                               wait(2);
                               // The number counts from 0, so 0 to 7 are meant; text that is no
                               // number makes stoul throw.
                               pawn(match, Player::A, std::stoul(number)).Select();
                               wait(0.5);
                           },
                           {1280, 720});

/// A blow that meets a friend too: everybody says what it costs them.
PICTURE(forecast) {
    auto& match = begin(MatchPhase::Playing);
    match.Start();
    wait(2);
    tap();
    match.state().CapturePoint({7, 6}, Player::B);
    auto &own = pawn(match, Player::A, 3), &friend_ = pawn(match, Player::A, 0), &foe = pawn(match, Player::B, 0);
    own.Select();
    wait(0.3);
    // The skill is announced before the action that uses it is planned; both take the first of the
    // pawn's skills.
    match.events().Pawns.OnSkillSelected(&own, own.skills().skillSet()[0]);
    wait(0.3);
    auto action =
        std::make_shared<actions::SkillAction>(own.coordinates(), foe.coordinates(), own.skills().skillSet()[0], 4);
    match.events().Actions.OnPlanned(action);
    foe.Target().forget();
    wait(0.3);
    // One attack gathers both hits, so friend and foe get their forecasts from the same preview.
    wire::Attack attack{.attacker = own.id()};
    for (auto [target, value] : {std::pair(&friend_, 188), std::pair(&foe, 700)}) {
        wire::Hit hit{.type = wire::HitType::Hit, .target = target->id(), .targetType = wire::TargetType::Pawn};
        // What remains is worked out from the hitpoints the view shows now, so the forecast fits
        // the bar: a friend with 500 would be left with 312 after 188.
        hit.effects = {{.source = own.id(),
                        .targetType = wire::TargetType::Pawn,
                        .target = target->id(),
                        .value = value,
                        .hitpoints = target->attributes().hitpoints() - value}};
        attack.hits.push_back(hit);
    }
    match.HandleAttackPreview({attack});
    // One more of the player's own is shown inactive, beside those that can still act.
    pawn(match, Player::A, 5).setInactive(true);
    wait(1);
}

/// The opponent's pawns arrive: for --seconds 0.1,0.3,0.6,1,1.5
PICTURE(summoned) {
    auto& match = begin(MatchPhase::Placing);
    match.pick(8, 8, 0);
    match.Start();
    match.turn(MatchPhase::Placing, false, 4);
    wait(2);
    tap();
    wait(1);
    // Nothing waits after this, so the seconds asked for are counted from the arrival itself.
    match.HandleSummon({staged::lineUp(match.armory(Player::B), 4)});
}

/// What players show each other, how one gives up, and why a blow is refused.
PICTURE(faces) {
    auto& match = begin(MatchPhase::Playing);
    match.Start();
    wait(3);
    auto &own = scene().HUD->player().emote(), &opponents = scene().HUD->opponent().emote();
    // The cast makes this the Show() of hud::Panel, which opens the display itself, before any
    // emote is played in it.
    for (auto* display : {&own, &opponents}) static_cast<hud::Panel*>(display)->Show(true).forget();
    auto* commander = scene().Board->views().Pawns.Commander(Player::A);
    commander->Select();
    // Giving up is planned as an action on the commander's own square, so the commander is
    // selected first.
    match.events().Actions.OnPlanned(std::make_shared<actions::SurrenderAction>(commander->coordinates()));
    wait(0.6);
    own.Play(match::Emote::EmojiBigSmile);
    opponents.Play(match::Emote::EmojiAngry);
    auto& foe = pawn(match, Player::B, 3);
    library().single<flow::ClickService>().Explain(flow::Refusal::Far, foe);
    wait(0.5);
}

PICTURE(emotes) {
    auto& match = begin(MatchPhase::Playing);
    match.Start();
    wait(3);
    static_cast<hud::Panel&>(scene().HUD->player().emote()).Show(true).forget();
    auto* wheel = Instantiate<hud::EmoteSelectionPopup>(library().get("HUD/EmoteSelection"));
    wheel->Show(match::EmoteCategory::Emoji).forget();
    wait(1.5);
}

PICTURE(equipment) {
    auto& match = begin(MatchPhase::Playing);
    match.Start();
    wait(2);
    pawn(match, Player::A, 0).Select();
    wait(0.5);
    auto& hero = scene().HUD->selectedPawn().hero();
    // Passes the hero to its own click handler, as a click would. The pawn was selected half a
    // second earlier, so the panel has a hero to open.
    hero.OnHeroClicked(&hero);
    wait(0.5);
}

/// One of the player's own has felled three.
static void win() {
    auto& match = begin(MatchPhase::Playing);
    const auto hero = match.armory(Player::A)[2].id;
    for (std::size_t i = 0; i < 3; ++i) {
        const auto foe = match.armory(Player::B)[i].id;
        wire::Hit hit{.type = wire::HitType::Hit, .target = foe, .targetType = wire::TargetType::Pawn};
        hit.effects = {{.source = hero, .targetType = wire::TargetType::Pawn, .target = foe, .value = 216}};
        // The blows go to the count of deeds alone, three foes for the same hero, and before
        // end(), so that they are there when the result is put together.
        Application::current().get<match::PawnDeeds>().Count(match, {hero, {hit}});
    }
    match.end(Player::A, 2);
}
// Sixty steps of 0.05 make 3 seconds, as in the picture of defeat, but wait(3) would hide the
// cameras for the first 2.4 of them.
PICTURE(victory) {
    win();
    // What swings and falls in the arena would stay where it is while nobody looks.
    for (int i = 0; i < 60; ++i) Application::current().step(0.05);
}
PICTURE(defeat) {
    begin(MatchPhase::Playing).end(Player::B, 1);
    wait(3);
}

// From their first moment, for --seconds 0.2,0.6,1,1.5
static const Picture won("victory-film", win);
static const Picture lost("defeat-film", [] { begin(MatchPhase::Playing).end(Player::B, 1); });
// The introduction is started and left at its beginning, unlike in the still picture, which waits.
static const Picture clash("versus-film", [] {
    begin(MatchPhase::Preparation);
    scene().HUD->Introduce().forget();
});

/// From the banner to one of the pages.
template <class Page> Page& turnTo(int stars = 2, double seconds = 5) {
    // Ends a new match, passes the banner with a tap, and then continues through the pages of the
    // summary until the wanted one is active. seconds is how long that page then runs before the
    // caller goes on.
    begin(MatchPhase::Playing).end(Player::A, stars);
    wait(3);
    tap();
    auto* summary = Application::current().get<kit::TopLevel>().canvas->findBelow<results::MatchSummaryController>();
    auto& page = *summary->findBelow<Page>();
    // Nothing else ends this loop, so Page must be one that this result leads to.
    while (!page.isActive()) {
        // Searched afresh in each round, because another page may have become active during the
        // half second.
        for (auto* one : summary->object().findAllBelow<results::MatchResultContent>())
            if (one->isActive()) one->Continue();
        wait(0.5);
    }
    wait(seconds);
    return page;
}
PICTURE(experience) { turnTo<results::MatchResultExperience>(); }
PICTURE(earned) { turnTo<results::MatchResultBattleLoot>(); }
PICTURE(found) {
    // One second on the page, then the gold is skipped, and three more seconds let what follows it
    // appear.
    turnTo<results::MatchResultBattleLoot>(2, 1).SkipGoldRewards();
    wait(3);
}
PICTURE(offered) {
    // Comes before the match ends, so the offer stands by the time the page of loot is built.
    offerFilms();
    turnTo<results::MatchResultBattleLoot>(2, 1).SkipGoldRewards();
    wait(3);
}
PICTURE(details) {
    turnTo<results::MatchResultBattleLoot>().OpenRewardDetails();
    wait(2);
}
PICTURE(rankup) {
    // Here 5 is the number of stars, not the seconds. With the default 5 seconds and these 9, the
    // page has run for 14, against 2.5 in the picture of ranking.
    turnTo<results::MatchResultRankedRanking>(5);
    wait(9);
}
PICTURE(ranking) { turnTo<results::MatchResultRankedRanking>(5, 2.5); }

}
