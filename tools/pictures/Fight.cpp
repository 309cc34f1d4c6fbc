/*
 * Plays out what happens in a match: summoning, walking, blows, status effects, explosions and a
 * whole staged battle. Each picture starts with sampleMatch, places or hides what stands on its
 * board, and often aims the camera with film. Most then build the answer a server would send and
 * hand it to one of the match's Handle methods, so that the game itself animates it; others act on
 * the pawns or obstacles directly. Calls to pass give each step time to play before the next.
 */
#include "tools/pictures/MatchScene.h"
#include "tools/pictures/Picture.h"

#include "engine/base/Enums.h"
#include "engine/graphics/VirtualCamera.h"
#include "game/Board/Entities/CapturePoint.h"
#include "game/Board/Entities/Destructible.h"
#include "game/Board/Entities/Obstacle.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Core/Audio/AudioController.h"
#include "rules/HitBuilder.h"

// What happens on the board. Abilities are tried in Bench.cpp.
namespace tindlewick::pictures {
namespace {

using board::BoardCoordinates;
using entities::Pawn;
using wire::HitEffectSourceType, wire::HitEffectType, wire::HitType, wire::PawnType, wire::Player, wire::TargetType;

// The battle below fills this by position, so the order of the fields matters: {Cleric, 1,
// HitType::Heal, 140} is a heal of 140, while {Archer} alone is a plain hit of 214.
struct Blow {
    PawnType attacker;
    int distance = 1;
    HitType type = HitType::Hit;
    int damage = 214;
    bool critical = false;
};

// Takes the first pawn of that player and type and puts it straight onto the tile, without a move
// being handed to the match.
Pawn& bring(Player player, PawnType type, BoardCoordinates to) {
    auto& board = sampleBoard();
    auto* pawn = board.views().Pawns.First(player, type);
    pawn->Reposition(board.GetTile(to));
    return *pawn;
}

// Looks at the middle between two places, from 9 along x and 4.6 above, so a line along z lies
// across the picture. The angle widens with the distance: 13 for places 1 apart, 13 + 2.4 * 3 =
// 20.2 for places 4 apart.
void film(vec3 from, vec3 to) {
    Ref<Camera> camera = library().single<match::MatchSubsystem>().gameplay().Cameras.Camera;
    // The brain steers this camera from the virtual ones, so it is switched off before place and
    // angle are set by hand.
    camera->find<CameraBrain>()->setEnabled(false);
    const vec3 middle = (from + to) * 0.5f + vec3(0, 0.75f, 0), eye = middle + vec3(9, 4.6f, 0);
    camera->transform().setPosition(eye);
    camera->transform().setRotation(lookRotation(middle - eye));
    camera->setAngle(13 + 2.4f * (glm::distance(from, to) - 1));
}

/// Nobody else is there, nothing stands in the way.
void clear(const Pawn& attacker, const Pawn& target) {
    for (auto* other : sampleBoard().views().Pawns.All())
        if (other != &attacker && other != &target) other->object().setActive(false);
    for (auto* obstacle : sampleBoard().views().Obstacles.All()) obstacle->object().setActive(false);
    // Reads where the two stand now, so both have to be in place before this is called.
    film(attacker.transform().position(), target.transform().position());
}

// Builds the answer to an attack as if the rules had decided it. The hitpoints left are worked out
// here from what the target shows: 1000 and a blow of 214 leave 786, a blow larger than what is
// left gives 0, and a heal adds. A miss carries no effect, so the number is not used then.
void strike(match::Match& match, const Pawn& attacker, const Pawn& target, const Blow& blow) {
    bool heals = blow.type == HitType::Heal;
    int left = heals ? target.attributes().hitpoints() + blow.damage
                     : std::max(0, target.attributes().hitpoints() - blow.damage);
    auto hit = gameplay::HitBuilder::Target(target.id(), TargetType::Pawn);
    hit.Type(blow.type).Critical(blow.critical);
    if (blow.type != HitType::Miss)
        hit.WithEffect(heals ? HitEffectType::Heal : HitEffectType::Damage)
            .Source(attacker.id(), HitEffectSourceType::Pawn)
            .Target(target.id(), TargetType::Pawn)
            .Value(blow.damage)
            .Hitpoints(left)
            .Return();
    match.HandleAttack(gameplay::AttackBuilder::From(attacker.id()).Hit(hit.Build()).Build(5, true));
}

}

static const Picture summon("summon", [] {
    auto& match = sampleMatch();
    wire::SummonResponse answer;
    for (auto& pawn : match.state().Pawns()) {
        if (pawn->type == PawnType::Commander) continue;
        // The data is copied into the answer before the pawn's object is destroyed. Commanders are
        // passed over, so they stay on the board while the others arrive again.
        answer.pawns.push_back(*pawn->ref);
        Destroy(&sampleBoard().views().Pawns.Get(pawn->id)->object());
    }
    // The board is seen without them for half a second before they are summoned.
    pass(0.5);
    match.HandleSummon(answer);
});
PICTURE(skills) {
    auto& match = sampleMatch();
    auto* archer = sampleBoard().views().Pawns.First(Player::A, PawnType::Archer);
    // The archer is selected first and given time, as the skill is then picked for the selected
    // pawn.
    archer->Select();
    pass(0.8);
    match.events().Pawns.OnSkillSelected(archer, wire::SkillType::HighShot);
    pass(0.8);
}
PICTURE(ghosts) {
    auto& match = sampleMatch();
    wire::MultiGhostPlacedResponse answer;
    // One ghost for each of the first four pawn types, copied from player A's pawn of that type,
    // who must therefore have one of each.
    for (int i = 0; i < 4; ++i) {
        auto pawn = *match.state().GetPawn(sampleBoard().views().Pawns.First(Player::A, PawnType(i))->id())->ref;
        // A new id, or the ghost would share that of the pawn it was copied from.
        pawn.id = Guid::random(Application::current().random());
        // The slot and the item added next carry the same id, "worn", which ties them together.
        pawn.equipment.set(items::Category::Weapon, "worn");
        pawn.items.push_back(
            {.type = items::NftType(int(items::NftType::KnightWeaponRare1) + (i << 24)), .matchItemId = "worn"});
        answer.ghosts.push_back(pawn.WithCoordinates({4 + i, 8}));
    }
    // Everything is hidden before the ghosts are placed, so they cannot be caught by it. The
    // camera then spans {4, 8} to {7, 8}, the first and last of their tiles.
    for (auto* pawn : sampleBoard().views().Pawns.All()) pawn->object().setActive(false);
    for (auto* obstacle : sampleBoard().views().Obstacles.All()) obstacle->object().setActive(false);
    film(sampleBoard().GetTile({4, 8})->transform().position(), sampleBoard().GetTile({7, 8})->transform().position());
    match.HandleMultiGhostPlaced(answer);
    pass(1);
}
PICTURE(afflicted) {
    sampleMatch();
    auto pawns = sampleBoard().views().Pawns.For(Player::A);
    std::erase_if(pawns, [](auto* pawn) { return pawn->type() == PawnType::Commander; });
    // Without commanders, player A needs at least six pawns here. They stand side by side from {4,
    // 8} to {9, 8}, and i + 1 gives them the status effects 1 to 6, leaving out 0.
    for (int i = 0; i < 6; ++i) {
        auto& pawn = *pawns[std::size_t(i)];
        pawn.Reposition(sampleBoard().GetTile({4 + i, 8}));
        pawn.statusEffects().Set(
            {{Guid::random(Application::current().random()), wire::StatusEffectType(i + 1), 3, 2}});
    }
    // Works only after the effects are set: whoever has none is hidden, which covers the opponents
    // and the commanders as well.
    for (auto* other : sampleBoard().views().Pawns.All())
        if (other->statusEffects().effects().empty()) other->object().setActive(false);
    for (auto* obstacle : sampleBoard().views().Obstacles.All()) obstacle->object().setActive(false);
    film(pawns[0]->transform().position(), pawns[5]->transform().position());
    pass(2);
}
/// tools/shot walk Mage out.png --seconds 3.2,3.3,3.4
static const Picture walk("walk",
                          [](const std::string& who) {
                              auto type = fromName<PawnType>(who);
                              // Checked before the match is set up, so a wrong name fails at once.
                              if (!type) throw std::invalid_argument("a Knight, Archer, Mage or Cleric can walk");
                              auto& match = sampleMatch();
                              auto& walker = bring(Player::A, *type, {5, 8});
                              // The knight stands off the path. He is there for the camera, which
                              // is aimed between {5, 8} and {9, 9} and so has room for the walk.
                              clear(walker, bring(Player::B, PawnType::Knight, {9, 9}));
                              pass(2.5);
                              // The start has to be the tile the walker was brought to; five steps
                              // then lead to {8, 10}.
                              match.HandleMove({.mover = walker.id(),
                                                .from = {5, 8},
                                                .steps = {{6, 8}, {7, 8}, {8, 8}, {8, 9}, {8, 10}}});
                              pass(0.2);
                          },
                          {1280, 720});
/// For --seconds 2.8,3,3.3,3.6,4,6
static void destroy(const char* layout, bool explodes) {
    sampleMatch(layout);
    auto obstacles = sampleBoard().views().Obstacles.All();
    // The first obstacle that can be destroyed, explodes or not as asked, and stands beyond column
    // 5. The result is used unchecked, so the layout must contain such an obstacle.
    auto* chosen = *std::ranges::find_if(obstacles, [&](auto* obstacle) {
        return obstacle->destructible() && bool(obstacle->explosive()) == explodes
               && obstacle->coordinates().column > 5;
    });
    // The second place is 1 away, which gives film its narrowest angle used here, 13.
    film(chosen->transform().position(), chosen->transform().position() + vec3(0, 0, 1));
    pass(2.5);
    chosen->find<entities::Damageable>()->Damage(9, 0);
    chosen->destructible()->Destroy().forget();
}
static const Picture wreckage("wreckage", [] { destroy("Meadow", false); });
static const Picture blast("blast", [] { destroy("PowderYard", true); });
/// A minute with a bit of everything. To hear it: tools/shot battle out.png 64x36 --sound battle.wav
PICTURE(battle) {
    auto& match = sampleMatch();
    Ref<Camera> camera = library().single<match::MatchSubsystem>().gameplay().Cameras.Camera;
    camera->setEnabled(false);    // nobody looks until it is over
    auto pawn = [&](Player player, PawnType type) -> Pawn& { return *sampleBoard().views().Pawns.First(player, type); };
    auto turn = [&](Player player) {
        match.HandleTurnChanged({.player = player, .phase = wire::MatchPhase::Playing, .time = 60, .stamina = 8});
        pass(3);
    };
    // The walk starts from wherever the pawn stands by now, so the steps must begin next to that
    // tile.
    auto go = [&](Player player, PawnType type, std::vector<BoardCoordinates> steps) {
        auto& walker = pawn(player, type);
        walker.Select();
        pass(0.7);
        match.HandleMove({.mover = walker.id(), .from = walker.coordinates(), .steps = std::move(steps)});
        pass(3);
    };
    // The target's side follows from the blow: a heal stays with the player's own pawns, anything
    // else goes to the other side. For a strike by B, heals and player == A are both false, thus
    // equal, and A's pawn is hit.
    auto hit = [&](Player player, Blow blow, PawnType whom, double seconds = 3.2) {
        bool heals = blow.type == HitType::Heal;
        auto& attacker = pawn(player, blow.attacker);
        attacker.Select();
        pass(0.6);
        strike(match, attacker, pawn(heals == (player == Player::A) ? Player::A : Player::B, whom), blow);
        pass(seconds);
    };
    audio::AudioController::Play(&library().asset<AudioClip>("Sounds/Clips/music-playing"),
                                 &library().asset<AudioMixerGroup>("Sounds/Mixer/Music"), 0.75f, true);
    using enum PawnType;
    // The waits from here on add up to about a minute: 9 seconds for three turns, 7.4 for two
    // walks, 31.2 for eight blows and 11 for the countdown, 58.6 in all.
    turn(Player::A);
    go(Player::A, Archer, {{6, 7}, {6, 8}});
    hit(Player::A, {Archer}, Mage);
    hit(Player::A, {Mage}, Archer);
    hit(Player::A, {Cleric, 1, HitType::Heal, 140}, Knight);
    turn(Player::B);
    go(Player::B, Knight, {{7, 8}, {7, 7}});
    hit(Player::B, {Knight, 1, HitType::Hit, 320, true}, Knight);
    hit(Player::B, {Archer, 3, HitType::Miss}, Mage);
    turn(Player::A);
    hit(Player::A, {Knight}, Knight);
    hit(Player::A, {Cleric}, Cleric);
    hit(Player::A, {Archer, 1, HitType::Kill, 2000}, Mage, 4);
    // Eleven updates, one a second, for the player whose turn it is: 10 left is tick 50, 0 left is
    // tick 60.
    for (int left = 10; left >= 0; --left) {
        match.HandleTimerUpdate({.tick = 60 - left, .timer = left, .player = Player::A});
        pass(1);
    }
    // Needed again now, since the picture is taken through this camera.
    camera->setEnabled(true);
}

}
