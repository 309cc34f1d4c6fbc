/*
 * Puts an invented match, half played, on a board in the active scene, so that pictures can show
 * it at rest. A context with fixed pawns is made first, the match is initialised from it, the
 * board is generated from the match's layout, and the figures are spawned from the match's own
 * state. All of it works on the current application, its active scene and its clock, so the order
 * of these steps matters.
 */
#include "tools/pictures/MatchScene.h"

#include "engine/scene/Scenes.h"
#include "game/Board/Arena/CameraController.h"
#include "game/Board/Spawners.h"
#include "game/Core/Communication/ConfigSubsystem.h"
#include "game/Core/Match/MatchFactory.h"
#include "protocol/Faces.h"
#include "rules/boards/EditorLayout.h"

namespace tindlewick::pictures {

using wire::PawnType, wire::Player;

namespace {

// The health is a percentage of 1200 hitpoints: 82 becomes 82 * 12 = 984.
wire::GameplayPawn pawnAt(Player player, PawnType type, board::BoardCoordinates at, int health) {
    wire::GameplayPawn pawn;
    pawn.id = Guid::random(Application::current().random());
    pawn.type = type, pawn.player = player, pawn.coordinates = at;
    pawn.maxHitpoints = 1200, pawn.hitpoints = health * 12;
    pawn.range = pawn.maxRange = 4;
    pawn.heroId = pawn.id.text();
    // Commanders get no skills. The others get three numbered from their type, and the second
    // value of their states runs 0, 2, 0.
    for (int i = 0; i < 3 && type != PawnType::Commander; ++i) {
        pawn.skills.push_back(wire::SkillType(int(type) * 100 + i));
        pawn.skillStates.push_back({pawn.skills.back(), i % 2 * 2, 3});
    }
    return pawn;
}

// Side A is on turn whichever player is asked for, so Player::B gives a match that waits for the
// other side. The layout needs at least three capture points, as 1 and 2 are written to, and room
// at the fixed coordinates below.
match::MatchContext contextOf(const std::string& layout, Player player) {
    using enum PawnType;
    match::MatchContext context;
    context.phase = wire::MatchPhase::Playing;
    context.player = player, context.activePlayer = Player::A;
    context.turnTime = 60, context.stamina = 8;
    context.layout = library().asset<board::EditorLayout>("Layouts/" + layout).toLayout();
    context.layout.capturePoints[1].capturedBy = Player::A;
    context.layout.capturePoints[2].capturedBy = Player::B;
    context.commanders.set(Player::A, {wire::CommanderType::Rorevo, {}});
    context.commanders.set(Player::B, {wire::CommanderType::Zevid, {}});
    context.pawns = {pawnAt(Player::A, Commander, {0, 6}, 82), pawnAt(Player::B, Commander, {14, 6}, 59),
                     pawnAt(Player::A, Cleric, {2, 2}, 100),   pawnAt(Player::A, Knight, {6, 2}, 70),
                     pawnAt(Player::A, Mage, {4, 5}, 100),     pawnAt(Player::A, Knight, {7, 6}, 45),
                     pawnAt(Player::A, Cleric, {3, 7}, 100),   pawnAt(Player::A, Archer, {5, 7}, 75),
                     pawnAt(Player::A, Archer, {3, 11}, 100),  pawnAt(Player::A, Mage, {4, 9}, 90),
                     pawnAt(Player::B, Archer, {9, 1}, 100),   pawnAt(Player::B, Mage, {11, 2}, 30),
                     pawnAt(Player::B, Mage, {9, 4}, 100),     pawnAt(Player::B, Archer, {11, 5}, 100),
                     pawnAt(Player::B, Knight, {7, 9}, 31),    pawnAt(Player::B, Cleric, {11, 8}, 100),
                     pawnAt(Player::B, Knight, {8, 11}, 85),   pawnAt(Player::B, Archer, {12, 10}, 100)};
    std::map<std::pair<Player, PawnType>, heroes::Likenesses> likenesses;
    // A hero id begins as the pawn's random id and grows by '+' until its group, the pawns of the
    // same side and type, finds it the rarest. It is added only then, so that the later ones are
    // measured against it. The pawn's own id stays as it is.
    for (auto& pawn : context.pawns) {
        auto& others = likenesses[{pawn.player, pawn.type}];
        while (!others.isRarest(pawn.heroId)) pawn.heroId += '+';
        others.add(pawn.heroId);
    }
    return context;
}

}

board::Board& sampleBoard() { return *Application::current().get<Scenes>().active().find<board::Board>(); }

// A begun step counts as a whole one: 0.01 seconds still runs one step of 1/60, while zero or less
// runs none.
void pass(double seconds) {
    for (auto& app = Application::current(); seconds > 0; seconds -= 1 / 60.) app.step(1 / 60.);
}

match::Match& sampleMatch(const std::string& layout, Player player) {
    library().single<config::ConfigSubsystem>().Setup();
    auto& subsystem = library().single<match::MatchSubsystem>();
    auto match = Create<match::Match>(match::MatchType::AI, "sample", match::Profiles(),
                                      library().single<match::MatchFactory>());
    subsystem.Run(match);
    match->Initialize(contextOf(layout, player));

    auto& scenes = Application::current().get<Scenes>();
    auto scene = library().take("Scenes/Vedurev");
    // They are switched off while the scene is still apart from the active one, before it is
    // filled in there.
    for (auto* name : {"Course", "Controller", "HeadUpDisplay"})
        scene->child(name)->setActive(false);    // nothing happens by itself
    scenes.fill(scenes.active(), *scene);
    // The board is found in the active scene, so this has to follow the filling.
    auto& board = sampleBoard();
    board.Generate(match->layout());
    for (auto& pawn : match->state().Pawns()) {
        if (pawn->type != PawnType::Commander) board.spawners().Pawns.Spawn(*pawn->ref);
        else board.spawners().Commanders.Spawn(*pawn->ref, match->GetPlayerInfo(pawn->player)->commander);
    }
    // The cut is not waited for; the steps of pass() below give it its frames before the match
    // starts.
    Ref<scenes::CameraController> cameras = subsystem.gameplay().CameraController;
    cameras->CutTo(cameras->MovableCam()).forget();
    pass(0.2);    // everybody has heard of the match
    match->Start();
    return *match;
}

}
