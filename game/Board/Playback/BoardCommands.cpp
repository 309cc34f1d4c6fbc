/*
 * Checks the match's answers against the board and plays them there. Init notes whom a command
 * concerns, Fits asks whether the board is in a state that the answer can follow, and
 * Implementation shows it, often through an ability asset. Both the board and its figures can go
 * during a wait, so the code fetches or tests them again after it. Numbers such as stamina and
 * hitpoints come from the answer and aren't worked out here.
 */
#include "game/Board/Playback/BoardCommands.h"

#include "game/Board/Effects/Feedbacks.h"
#include "game/Board/Entities/CapturePoint.h"
#include "game/Board/Entities/Dissolve.h"
#include "game/Board/Entities/Ghost.h"
#include "game/Board/Entities/Obstacle.h"
#include "game/Board/Entities/Overhead/ActionText.h"
#include "game/Board/Entities/StatusVisuals.h"
#include "game/Board/Spawners.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Player/AnalyticsNames.h"
#include "rules/HitBuilder.h"

namespace tindlewick::commands {

using entities::Ghost;

DATA_ASSET(PlaceGhostCommand, Command<wire::GhostPlacedResponse>)
DATA_ASSET(MultiPlaceGhostCommand, Command<wire::MultiGhostPlacedResponse>)
DATA_ASSET(RemoveGhostCommand, Command<wire::GhostRemovedResponse>)
DATA_ASSET(SummonCommand, Command<wire::SummonResponse>)
DATA_ASSET(MoveCommand, Command<wire::MovePawnResponse>)
DATA_ASSET(AttackCommand, Command<wire::AttackResponse>)
DATA_ASSET(ExecSkillCommand, Command<wire::ExecSkillResponse>)
DATA_ASSET(SelfHealCommand, Command<wire::Healing>)
DATA_ASSET(CapturePointCommand, Command<wire::PointCapture>)
DATA_ASSET(PassiveHitCommand, Command<wire::Hit>)
DATA_ASSET(CommanderHitCommand, Command<wire::CommanderHitPayload>)

namespace {

std::vector<Guid> idsOf(const std::vector<wire::GameplayPawn>& pawns) {
    std::vector<Guid> ids;
    for (auto& pawn : pawns) ids.push_back(pawn.id);
    return ids;
}
board::Coordinates squaresOf(const std::vector<wire::GameplayPawn>& pawns) {
    board::Coordinates squares;
    for (auto& pawn : pawns) squares.push_back(pawn.coordinates);
    return squares;
}

bool standsOn(const Board& board, const Guid& pawn) { return board.views().Pawns.Get(pawn); }

// The ghost must exist when this is called. It leaves its tile before it fades, so the square is
// free for a pawn while the ghost can still be seen.
Task<> vanish(Ref<Ghost> ghost, bool atOnce = false) {
    if (auto* tile = ghost->tile()) tile->RemoveOccupant(&ghost->object());
    if (!atOnce) co_await ghost->FadeOut();
    if (ghost) ghost->Destroy();
}

}

template <class Answer> bool BoardCommand<Answer>::IsValid() {
    auto board = this->board();
    // Where not even a commander stands the board is still growing, and will read from the match what this would show.
    if (!board || board->views().Pawns.All().empty()) return false;
    bool fits = Fits(*board);
    // Only a board that has pawns and still doesn't fit is reported as inconsistent; the empty one
    // above is passed over in silence.
    if (!fits && match()) match()->events().Errors.OnInconsistentStateError();
    return fits;
}

// ---- placing --------------------------------------------------------------------------------------------------------
bool PlaceGhostCommand::Fits(const Board& board) const {
    return !board.views().Ghosts.At(Metadata().ghost.coordinates);
}
Task<> PlaceGhostCommand::Implementation() {
    auto* ghost = board()->spawners().Ghosts.Spawn(Metadata().ghost);
    if (_sound && ghost) _sound->Play(ghost->transform().position());
    if (ghost && match()) match()->events().Ghosts.OnPlaced(ghost);
    co_return;
}

void MultiPlaceGhostCommand::Init() { _involved = idsOf(Metadata().ghosts); }
// One taken square is enough to refuse the whole group.
bool MultiPlaceGhostCommand::Fits(const Board& board) const {
    return std::ranges::none_of(squaresOf(Metadata().ghosts),
                                [&](auto& square) { return board.views().Ghosts.At(square); });
}
Task<> MultiPlaceGhostCommand::Implementation() {
    std::vector<AnyRef> placed;
    for (auto* ghost : board()->spawners().Ghosts.Spawn(Metadata().ghosts)) placed.emplace_back(ghost);
    if (match()) match()->events().Ghosts.OnMultiPlaced(placed);
    co_return;
}

// The square and the id must both agree, so a different ghost that stands there by now isn't
// removed in its place.
bool RemoveGhostCommand::Fits(const Board& board) const {
    auto* ghost = board.views().Ghosts.At(Metadata().ghost.coordinates);
    return ghost && ghost->id() == Metadata().ghost.id;
}
Task<> RemoveGhostCommand::Implementation() {
    Ref<Ghost> ghost = board()->views().Ghosts.Get(Metadata().ghost.id);
    // Listeners are told while the ghost still stands on its tile. The command itself doesn't wait
    // for the fading.
    if (match()) match()->events().Ghosts.OnRemoved(ghost);
    vanish(ghost).forget();
    co_return;
}

void SummonCommand::Init() { _involved = idsOf(Metadata().pawns); }
// Only pawns are in the way here; ghosts on these squares are expected.
bool SummonCommand::Fits(const Board& board) const {
    return board.views().Pawns.At(squaresOf(Metadata().pawns)).empty();
}
// One after the other they are set down where their ghosts stand. Nobody has seen those of the other side yet.
Task<> SummonCommand::Implementation() {
    // Squares without a ghost get one first, marked as not standing firm. That mark tells the
    // second loop which ghosts were there before the command and which have just been made.
    std::vector<IPromise> ghosts;
    for (auto& entry : Metadata().pawns)
        if (!board()->views().Ghosts.At(entry.coordinates))
            if (auto* ghost = board()->spawners().Ghosts.Spawn(entry)) {
                ghost->find<entities::Ghostable>()->StandFirm(false);
                ghosts.emplace_back(ghost->FadeIn());
            }
    // All the new ghosts fade in together, and a fade that never ends holds the summoning up for
    // one second at most.
    if (!ghosts.empty()) co_await abilities::AtMost(1, All(ghosts));

    std::vector<AnyRef> summoned;
    std::vector<IPromise> arrivals;
    for (auto& entry : Metadata().pawns) {
        // The delay at the end of each round may outlive the board.
        if (!board()) co_return;
        Ref<Ghost> ghost = board()->views().Ghosts.At(entry.coordinates);
        auto* pawn = board()->spawners().Pawns.Spawn(entry);
        if (!pawn) continue;
        summoned.emplace_back(pawn);
        const bool isSeen = ghost && ghost->find<entities::Ghostable>()->standsFirm();    // he only has to wake up
        if (!isSeen) arrivals.emplace_back(pawn->find<entities::Dissolve>()->Show());
        // The arrival is collected and not awaited, so the arrivals overlap. With an _interval of
        // 0.2 three pawns start at 0, 0.2 and 0.4 seconds.
        arrivals.emplace_back(SetDown(pawn));
        // A ghost that stood firm is replaced by its pawn at once; one made above fades out while
        // the pawn appears.
        if (ghost) vanish(ghost, isSeen).forget();
        co_await Delay(int(_interval * 1000));
    }
    // Sent when the last pawn has been set down and its interval is over, though arrivals may
    // still be playing.
    if (match()) match()->events().Gameplay.OnSummoned(summoned);
    co_await abilities::AtMost(2, All(arrivals));
}

// Without a controller or a clip of that name the pawn simply stands there, with no landing effect
// and no sounds. The caller limits the wait for the clip.
Task<> SummonCommand::SetDown(Ref<Pawn> pawn) {
    auto* controller = pawn->find<animations::AnimationController>();
    auto clip = controller ? pawn->find<Animator>()->skeleton().clip("Summoned") : nullptr;
    if (!clip) co_return;
    auto arrival = controller->Play(Pin<const AnimationClip>(clip), 1, 0);
    // _landing counts from the start of the clip and _lighting from the landing: with 0.5 and 0.3
    // the flame is heard after 0.8 seconds.
    co_await Delay(int(_landing * 1000));
    if (pawn) {
        // The place is kept, so the flame's sound needs no pawn any more.
        const auto place = pawn->transform().position();
        auto effect = _landingEffect;
        effect.SetPosition(place).SetRotation(lookRotation(vec3(0, 1, 0))).Instantiate();
        if (_landingSound) _landingSound->Play(place);
        co_await Delay(int(_lighting * 1000));
        if (_flameSound) _flameSound->Play(place);
    }
    co_await arrival;
}

// ---- a turn ---------------------------------------------------------------------------------------------------------
void MoveCommand::Init() { _instigator = Metadata().mover, _involved = {_instigator}; }
bool MoveCommand::Fits(const Board& board) const {
    // Somebody whom the match already sees elsewhere is about to leave.
    auto isInTheWay = [](Pawn* pawn) {
        auto server = pawn->server();
        return server && server->coordinates == pawn->coordinates();
    };
    // A pawn drawn on a step blocks the way only if the match has it on that same square. One
    // drawn on a step while the match has it two squares further on doesn't.
    return standsOn(board, Metadata().mover)
           && std::ranges::none_of(board.views().Pawns.At(Metadata().steps), isInTheWay);
}
Task<> MoveCommand::Implementation() {
    auto* mover = board()->views().Pawns.Get(Metadata().mover);
    // Stamina and range change before the pawn sets off, the status effects only after the ability
    // has ended.
    showStamina(mover->player(), Metadata().stamina);
    mover->attributes().setRange(Metadata().range);
    co_await _ability->Exec(Metadata(), board());
    if (auto board = this->board()) abilities::ApplyStatusEffects(Metadata().statusEffects, *board);
}

// The attacker and everybody he hits are noted, so that other commands can ask by id whether a
// figure is still meant, as Implementation does below.
void AttackCommand::Init() {
    _instigator = Metadata().attack.attacker;
    _involved = {_instigator};
    for (auto& hit : Metadata().attack.hits) _involved.push_back(hit.target);
}
// Targets that are neither pawn nor obstacle count as present, and so does an empty list.
static bool areThere(const std::vector<wire::Hit>& hits, const Board& board) {
    auto isThere = [&](const wire::Hit& hit) {
        return hit.targetType == wire::TargetType::Obstacle ? bool(board.views().Obstacles.Get(hit.target))
               : hit.targetType == wire::TargetType::Pawn   ? standsOn(board, hit.target)
                                                            : true;
    };
    return std::ranges::all_of(hits, isThere);
}
bool AttackCommand::Fits(const Board& board) const {
    return standsOn(board, _instigator) && areThere(Metadata().attack.hits, board);
}

// For a cleric the last hit decides: a list that ends with Heal plays the healing, any other list,
// even an empty one, the attack. A type without a case plays nothing, but its stamina and status
// effects are still shown.
abilities::Ability<wire::AttackResponse>* AttackCommand::abilityOf(const Pawn& attacker) const {
    auto& hits = Metadata().attack.hits;
    switch (attacker.type()) {
    case wire::PawnType::Knight: return _knightAttackAbility.get();
    case wire::PawnType::Archer: return _archerAttackAbility.get();
    case wire::PawnType::Mage: return _mageAttackAbility.get();
    case wire::PawnType::Cleric:
        if (!hits.empty() && hits.back().type == wire::HitType::Heal) return _clericHealAbility.get();
        return _clericAttackAbility.get();
    default: return nullptr;
    }
}

Task<> AttackCommand::Implementation() {
    // The marked figures are remembered before the ability plays, since by its end the mark may be
    // on somebody else. Only the marks found here are taken off.
    auto views = board()->views();
    Ref<Pawn> attacker = views.Pawns.Get(_instigator), targetedPawn = views.Pawns.Targeted();
    Ref<entities::Obstacle> targetedObstacle = views.Obstacles.Targeted();
    showStamina(attacker->player(), Metadata().stamina);
    attacker->setInactive(Metadata().inactive);

    if (auto* ability = abilityOf(*attacker)) co_await ability->Exec(Metadata(), board());

    if (auto board = this->board()) abilities::ApplyStatusEffects(Metadata().statusEffects, *board);
    // Whom another blow still means keeps its mark.
    auto isMeant = [&](const Guid& id) {
        return _commandsSubsystem->HasByInvolvement(id, [](auto& command) {
            return dynamic_cast<const Command<wire::AttackResponse>*>(&command)
                   || dynamic_cast<const Command<wire::ExecSkillResponse>*>(&command);
        });
    };
    if (targetedObstacle && !isMeant(targetedObstacle->id())) targetedObstacle->Untarget();
    if (targetedPawn && !isMeant(targetedPawn->id())) targetedPawn->Untarget();
}

void ExecSkillCommand::Init() {
    _instigator = Metadata().executer;
    _involved = {_instigator};
    // A skill may come without an attack; then it concerns the executer alone.
    if (Metadata().attack)
        for (auto& hit : Metadata().attack->hits) _involved.push_back(hit.target);
}
bool ExecSkillCommand::Fits(const Board& board) const {
    return standsOn(board, _instigator) && (!Metadata().attack || areThere(Metadata().attack->hits, board));
}
Task<> ExecSkillCommand::Implementation() {
    auto& answer = Metadata();
    Ref<Pawn> executer = board()->views().Pawns.Get(_instigator);
    // These changes show before the skill plays, and they show even if _skills has no entry for
    // it.
    showStamina(executer->player(), answer.stamina);
    executer->attributes().setRange(answer.range);
    executer->setInactive(answer.inactive);
    board()->ShowSkillStates(answer.skillStates);
    if (auto* skill = _skills.find(answer.skill)) co_await (*skill)->Exec(answer, board());
    if (auto board = this->board()) abilities::ApplyStatusEffects(answer.statusEffects, *board);
}

// ---- the turn change ------------------------------------------------------------------------------------------------
bool SelfHealCommand::Fits(const Board& board) const {
    return standsOn(board, Metadata().target) || hasFallen(Metadata().target);
}
Task<> SelfHealCommand::Implementation() { return _ability->Exec(Metadata(), board()); }

// A pawn that still stands must belong to the side that captures; for one that is gone it is
// enough that it has fallen.
bool CapturePointCommand::Fits(const Board& board) const {
    auto* pawn = board.views().Pawns.Get(Metadata().pawn);
    return pawn ? pawn->player() == Metadata().capturedBy : hasFallen(Metadata().pawn);
}
Task<> CapturePointCommand::Implementation() {
    auto* point = board()->views().CapturePoints.At(Metadata().coordinates);
    // Without a point on that square nothing is captured and nothing is logged.
    if (!point) co_return;
    point->Capture(Metadata().capturedBy);
    bool isOwn = match() && match()->player() == Metadata().capturedBy;
    analytics::LogEvent(analytics::EventDominationPointCapture, {{"capturedBy", isOwn ? "player" : "opponent"}});
    co_return;
}

bool PassiveHitCommand::Fits(const Board& board) const {
    return standsOn(board, Metadata().target) || hasFallen(Metadata().target);
}
Task<> PassiveHitCommand::Implementation() {
    auto& hit = Metadata();
    Ref<Pawn> pawn = board()->views().Pawns.Get(hit.target);
    // Fits also lets fallen pawns through, and for them there is nothing to show.
    if (!pawn) co_return;
    for (auto& effect : hit.effects) {
        // Anything that isn't damage is treated as healing. The effect brings the hitpoints that
        // remain along with the amount.
        if (effect.type == wire::HitEffectType::Damage) pawn->damageable().Damage(effect.value, effect.hitpoints);
        else pawn->healable().Heal(effect.value, effect.hitpoints);
        if (auto* visuals = effect.statusEffect ? pawn->find<entities::StatusVisuals>() : nullptr)
            visuals->Flare(*effect.statusEffect);
        // The visual below belongs to self-healing; other effects end their round here.
        if (effect.attribute != items::Attribute::Selfheal) continue;
        auto shown = _selfHealVisualEffect;
        shown.SetParent(&pawn->object()).SetRotation(lookRotation(vec3(0, 1, 0))).SetScale(_selfHealVisualEffectScale);
        shown.Instantiate();
    }
    if (pawn->feedback()) pawn->feedback()->Show(hit);
    if (hit.type == wire::HitType::Hit) abilities::TriggerHit(*pawn);
    // The death plays on by itself, so the command doesn't wait for it. A hit of another type,
    // such as Heal, starts neither reaction.
    if (hit.type == wire::HitType::Kill) abilities::TriggerDeath(pawn).forget();
    co_return;
}

// Gives null when the id is neither side's commander, and Fits then refuses the command.
Ref<Pawn> CommanderHitCommand::commander(const Board& board) const {
    for (auto player : {wire::Player::A, wire::Player::B})
        if (auto* pawn = board.views().Pawns.Commander(player); pawn && pawn->id() == Metadata().target) return pawn;
    return nullptr;
}
bool CommanderHitCommand::Fits(const Board& board) const { return bool(commander(board)); }
Task<> CommanderHitCommand::Implementation() {
    auto& payload = Metadata();
    auto struck = commander(*board());
    // Without damage there are no missiles, no log entry and no reaction.
    if (payload.damage <= 0) co_return;

    // Those points of the board that the payload names; a named square without a point is left
    // out.
    std::vector<Ref<entities::CapturePoint>> points;
    for (auto* point : board()->views().CapturePoints.All())
        if (std::ranges::find(payload.capturePoints, point->coordinates()) != payload.capturePoints.end())
            points.emplace_back(point);
    if (!points.empty()) {
        // The damage is logged once for all points together, and the first of them tells whose
        // they are.
        bool isOwn = match() && match()->player() == points[0]->capturedBy();
        analytics::LogEvent(analytics::EventDominationPointDamage,
                            {{"damage", payload.damage}, {"capturedBy", isOwn ? "player" : "opponent"}});
    }

    std::vector<IPromise> missiles;
    // All missiles start together, and the damage waits until they have arrived or 5 seconds are
    // over.
    for (auto& point : points) missiles.emplace_back(point->LaunchMissileAt(struck));
    Ref<scenes::Feedbacks> feedbacks = matchSubsystem().gameplay().Feedbacks;
    if (feedbacks && !missiles.empty()) feedbacks->MissileLaunch();
    co_await abilities::AtMost(5, All(missiles));
    if (!struck) co_return;

    // The payload is no hit of its own, so one is built for the feedback. With 1 hitpoint left it
    // is a Hit, with 0 a Kill.
    auto hit = gameplay::HitBuilder::Target(payload.target, wire::TargetType::Pawn)
                   .Type(payload.hitpoints < 1 ? wire::HitType::Kill : wire::HitType::Hit)
                   .WithEffect(wire::HitEffectType::Damage)
                   .Target(payload.target, wire::TargetType::Pawn)
                   .Value(payload.damage)
                   .Hitpoints(payload.hitpoints)
                   .Return()
                   .Build();
    // The whole damage is taken at once, however many missiles flew: three missiles and a damage
    // of 3 make one call with 3.
    struck->damageable().Damage(payload.damage, payload.hitpoints);
    auto& reason = struck->isPlayerOwned() ? _playerStruck : _opponentStruck;
    // The text names a reason only if capture points took part; other damage shows without one.
    if (struck->feedback()) struck->feedback()->Show(hit, points.empty() ? "" : reason.GetValue());
    if (feedbacks) feedbacks->Hit(hit);
    // A commander who survives reacts and the command ends at once. A death is waited for, up to 4
    // seconds.
    if (payload.hitpoints > 0) co_return abilities::TriggerHit(*struck);
    co_await abilities::AtMost(4, abilities::TriggerDeath(struck));
}

}
