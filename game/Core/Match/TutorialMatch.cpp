/*
 * Runs a tutorial match either from its own answers or through a channel, whichever is there when
 * a request comes. Requests check that the match is open, and picking and placing check the phase
 * too. Without a channel the Local methods read the mirror in state(), build the response that a
 * Match handler takes, and hand it to Answer, which calls that handler later. Ending a turn also
 * works out who goes on, in which phase and with what stamina. Planned commands come in by event
 * and feed _course, from which GetActions reads what scores.
 */
#include "game/Core/Match/TutorialMatch.h"

#include "game/Core/Match/LocalMatch.h"
#include "game/Core/Match/MatchFactory.h"
#include "rules/HitBuilder.h"
#include "rules/Reach.h"

namespace tindlewick::match {

using gameplay::AttackBuilder, wire::HitEffectSourceType, wire::HitEffectType, wire::HitType, wire::PawnType,
    wire::TargetType;

namespace {

// Counts the slots that hold a pawn, locked or not. A slot that is locked but empty doesn't count,
// so locking at the end of a turn leaves the number as it was.
int picked(const std::vector<wire::PickingSlot>& slots) {
    return int(std::ranges::count_if(slots, [](auto& slot) { return bool(slot.id); }));
}

// Keeps the order of the skills and gives each its own entry with both numbers at zero. An empty
// list gives an empty one.
std::vector<wire::SkillState> freshStates(const std::vector<wire::SkillType>& skills) {
    std::vector<wire::SkillState> states;
    for (auto skill : skills) states.push_back({skill, 0, 0});
    return states;
}

}

TutorialMatch::TutorialMatch(Profiles profiles, MatchFactory& tools)
    : Match(MatchType::Tutorial, "Tutorial Match", std::move(profiles), tools),
      _startTime(Application::current().clock().utcNow()) {
    // Both lambdas hold a bare pointer to the match, so neither may be called once it is gone.
    events().Commands.OnCommandPlanned.add(&events(), [this](auto& command) { HandleCommandPlanned(command); });
    events().Actions.OnPlanned.add(&events(), [this](const actions::ActionPtr& action) { Foresee(*action); });
}

const wire::GetGameplayConfigurationResponse& TutorialMatch::gameplay() const { return tools().config->gameplay(); }
// Measured from the constructor and not from Start, and by the clock alone, so the time spent in a
// pause counts too.
std::chrono::milliseconds TutorialMatch::Duration() const {
    return Application::current().clock().utcNow() - _startTime;
}

// Null means that the side has no player info or that its armory lacks the id. The pointer leads
// into the armory itself, so it mustn't be kept beyond a change of that list.
const wire::GameplayPawn* TutorialMatch::armoryPawn(Player side, const Guid& id) {
    auto* info = GetPlayerInfo(side);
    if (!info) return nullptr;
    auto found = std::ranges::find(info->armory, id, &wire::GameplayPawn::id);
    return found == info->armory.end() ? nullptr : &*found;
}

// ---- its course ---------------------------------------------------------------------------------------------------
void TutorialMatch::Start() {
    // Copies, not references: HandleCommandPlanned still needs a commander's data after it has
    // left the board. Clearing first keeps a second start from listing them twice.
    _commanders.clear();
    for (auto& pawn : state().Pawns())
        if (pawn->type == PawnType::Commander) _commanders.push_back(*pawn->ref);
    // Without a channel the base starts the match. With one, the local communicator gets the
    // configuration and the present state instead, and the base's Start isn't called from here.
    if (!channel()) return Match::Start();
    tools().communication->local().StartMatch(this, gameplay(), ruledStateOf(*this), false);
}

void TutorialMatch::Pause() {
    // The match stops before the communicator does, and Resume goes the other way round, so the
    // match is marked as paused for the whole time that the communicator rests.
    setPaused(true);
    if (channel()) tools().communication->local().PauseMatch();
}
void TutorialMatch::Resume() {
    if (channel()) tools().communication->local().ResumeMatch();
    setPaused(false);
}

// The communicator hears of the end only after the base is through with it. Dispose tells it
// again, so a match that ends and is then disposed calls EndMatch twice.
Task<> TutorialMatch::End(wire::MatchResultResponse result, bool force) {
    co_await Match::End(std::move(result), force);
    tools().communication->local().EndMatch(this);
}
void TutorialMatch::Dispose() {
    Match::Dispose();
    tools().communication->local().EndMatch(this);
}

// ---- what scores --------------------------------------------------------------------------------------------------
std::vector<wire::MatchAction> TutorialMatch::GetActions(Player player) const {
    // None has no side in the course, so it is answered here before the course is asked.
    return player == Player::None ? std::vector<wire::MatchAction>{} : _course.of(player).actions;
}

void TutorialMatch::HandleCommandPlanned(Ref<commands::ICommand> command) {
    // Whoever falls has left the mirror by now.
    auto whoIs = [this](const Guid& id) -> const wire::GameplayPawn* {
        // Both armories come first, then the commanders saved by Start. An id found in neither
        // gives null, which is passed on to the course.
        for (auto side : {Player::A, Player::B})
            if (auto* pawn = armoryPawn(side, id)) return pawn;
        auto commander = std::ranges::find(_commanders, id, &wire::GameplayPawn::id);
        return commander == _commanders.end() ? nullptr : &*commander;
    };
    // The type of the payload decides: attacks and hits on a commander go to the course, while
    // other commands match neither cast and score nothing.
    if (auto* attack = dynamic_cast<commands::Command<wire::AttackResponse>*>(command.get()))
        _course.score(gameplay(), attack->Metadata().attack, whoIs);
    if (auto* hit = dynamic_cast<commands::Command<wire::CommanderHitPayload>*>(command.get()))
        _course.score(gameplay(), hit->Metadata(), whoIs);
}

// ---- what is asked ------------------------------------------------------------------------------------------------
// The script acts for both sides, so nobody asks whose turn it is.
Task<> TutorialMatch::Pick(std::vector<Guid> ids) {
    // A request at the wrong time is dropped without an error. With a channel the task lasts until
    // the channel is done; the local branch only sets the answer going, so the mirror may not have
    // changed yet when the task ends.
    if (!isOpen() || !isInPickingPhase()) co_return;
    if (channel()) co_await channel()->Pick(id(), std::move(ids));
    else LocalPick(ids);
}
Task<> TutorialMatch::Unpick(Guid pawn) {
    if (!isOpen() || !isInPickingPhase()) co_return;
    if (channel()) co_await channel()->Unpick(id(), pawn);
    else LocalUnpick(pawn);
}
Task<> TutorialMatch::PlaceGhosts(Map<Guid, BoardCoordinates> placements) {
    if (!isOpen() || !isInPlacingPhase()) co_return;
    if (channel()) co_await channel()->PlaceGhosts(id(), std::move(placements));
    else LocalPlaceGhost(placements);
}
// Without a channel, a pawn that has no ghost gets no answer at all.
Task<> TutorialMatch::RemoveGhost(Guid pawn) {
    if (!isOpen() || !isInPlacingPhase()) co_return;
    if (channel()) co_await channel()->RemoveGhost(id(), pawn);
    else if (auto ghost = state().GetGhost(pawn))
        Answer(&Match::HandleGhostRemoved, wire::GhostRemovedResponse{recordOf(*ghost)}).forget();
}
Task<> TutorialMatch::Move(Guid mover, board::Path path) {
    if (!isOpen()) co_return;
    if (channel()) co_await channel()->Move(id(), mover, std::move(path.steps));
    else LocalMove(mover, path);
}
// The channel goes first, then the script's builder, then the plain answer. The builder gets the
// ids even if the mirror doesn't know them, but LocalAttack uses both pawns unchecked, so they are
// looked up before it is called. The target type matters to the channel alone.
Task<> TutorialMatch::Attack(Guid attacker, Guid target, TargetType targetType) {
    if (!isOpen()) co_return;
    if (channel()) co_await channel()->Attack(id(), attacker, target, targetType);
    else if (CustomAttackResponseBuilder)
        Answer(&Match::HandleAttack, CustomAttackResponseBuilder(attacker, target)).forget();
    else if (state().GetPawn(attacker) && state().GetPawn(target))
        Answer(&Match::HandleAttack, LocalAttack(attacker, target)).forget();
}
// A heal travels as an attack on a pawn, both over the channel and in the local answer, which goes
// to HandleAttack. The hit inside it says that it heals.
Task<> TutorialMatch::Heal(Guid healer, Guid target) {
    if (!isOpen()) co_return;
    if (channel()) co_await channel()->Attack(id(), healer, target, TargetType::Pawn);
    else if (CustomHealResponseBuilder)
        Answer(&Match::HandleAttack, CustomHealResponseBuilder(healer, target)).forget();
    else if (state().GetPawn(healer) && state().GetPawn(target))
        Answer(&Match::HandleAttack, LocalHeal(healer, target)).forget();
}
// A skill has no plain answer to fall back on: without a channel or a builder the request is only
// logged, and the match stays as it is.
Task<> TutorialMatch::ExecSkill(Guid executor, BoardCoordinates target, wire::SkillType skill) {
    if (!isOpen()) co_return;
    if (channel()) co_await channel()->ExecSkill(id(), executor, target, skill);
    else if (CustomExecSkillResponseBuilder)
        Answer(&Match::HandleSkill, CustomExecSkillResponseBuilder(executor, target, skill)).forget();
    else logError("Local skill execution not implemented. Please use the 'CustomExecSkillResponseBuilder' property.");
}
// Here the local branch is awaited, unlike in the other requests, so the turn has changed by the
// time the task ends.
Task<> TutorialMatch::EndTurn() {
    if (!isOpen()) co_return;
    if (channel()) co_await channel()->EndTurn(id());
    else co_await LocalEndTurn();
}

void TutorialMatch::Foresee(const actions::Action& action) {
    if (channel()) return;
    wire::Attack attack;
    // The action names squares, not ids, so the pawns are looked up as they stand now. Nothing is
    // spent or changed by this, since the Local methods only work out a response.
    const auto pawn = state().GetPawnAt(action.origin);
    const auto target = action.target ? state().GetPawnAt(*action.target) : nullptr;
    if (pawn && target && action.type == actions::ActionType::Attack) attack = LocalAttack(pawn->id, target->id).attack;
    if (pawn && target && action.type == actions::ActionType::Heal) attack = LocalHeal(pawn->id, target->id).attack;
    // Sent in any case: for another kind of action, or when either square is empty, the preview
    // carries an empty attack.
    HandleAttackPreview({attack});
}

// ---- what it answers itself ---------------------------------------------------------------------------------------
template <class R> Task<> TutorialMatch::Answer(void (Match::*entry)(const R&), R response) {
    // The response is a parameter by value, so it lives in the coroutine through both waits even
    // when the caller forgets the task. Whatever has to be read from the mirror before the change
    // must be in it already.
    co_await course.join();
    co_await Delay(50);
    (this->*entry)(response);
}

void TutorialMatch::LocalPick(const std::vector<Guid>& ids) {
    // This is a copy, so giving up halfway leaves the real slots untouched.
    auto slots = slotsOf(activePlayer());
    for (auto& pawn : ids) {
        // Each pawn takes the first slot that is open and empty, and the next search sees it as
        // filled. With two open slots, two ids fill them in order; a third finds none, and nothing
        // is sent.
        auto open = std::ranges::find_if(slots, [](auto& slot) { return !slot.locked && !slot.id; });
        if (open == slots.end() || !armoryPawn(activePlayer(), pawn)) return;    // all of them, or none
        *open = wire::PickingSlot::AsPicked(pawn);
    }
    // The response holds the slots of both sides, those of the opponent just as they are.
    wire::PickingResponse response;
    response.slots.set(activePlayer(), std::move(slots));
    response.slots.set(wire::Opponent(activePlayer()), slotsOf(wire::Opponent(activePlayer())));
    Answer(&Match::HandlePicking, std::move(response)).forget();
}

void TutorialMatch::LocalUnpick(Guid pawn) {
    auto slots = slotsOf(activePlayer());
    // Slots are locked when their turn ends, so only a pick of the present turn can be taken back.
    auto picked = std::ranges::find_if(slots, [&](auto& slot) { return !slot.locked && slot.id == pawn; });
    if (picked == slots.end() || !armoryPawn(activePlayer(), pawn)) return;
    *picked = wire::PickingSlot::AsEmpty();
    wire::PickingResponse response;
    response.slots.set(activePlayer(), std::move(slots));
    response.slots.set(wire::Opponent(activePlayer()), slotsOf(wire::Opponent(activePlayer())));
    Answer(&Match::HandlePicking, std::move(response)).forget();
}

void TutorialMatch::LocalPlaceGhost(const Map<Guid, BoardCoordinates>& placements) {
    std::vector<wire::GameplayPawn> ghosts;
    for (auto& [pawn, square] : placements) {
        // A pawn that already stands on the board is passed over, while one that isn't in the
        // active player's armory drops the whole request.
        if (state().GetPawn(pawn)) continue;
        auto* own = armoryPawn(activePlayer(), pawn);
        if (!own) return;
        ghosts.push_back(own->WithCoordinates(square));
        ghosts.back().skillStates = freshStates(own->skills);
    }
    // A single ghost and a group have different responses and handlers. If no pawn was left to
    // place, nothing is sent.
    if (ghosts.size() == 1) Answer(&Match::HandleGhostPlaced, wire::GhostPlacedResponse{ghosts[0]}).forget();
    else if (!ghosts.empty())
        Answer(&Match::HandleMultiGhostPlaced, wire::MultiGhostPlacedResponse{std::move(ghosts)}).forget();
}

void TutorialMatch::LocalMove(Guid mover, const board::Path& path) {
    auto pawn = state().GetPawn(mover);
    if (!pawn) return;
    int steps = int(path.steps.size());
    // Each step costs stamina and range. Three steps at a cost of 2, with 10 stamina and a range
    // of 4, leave 4 stamina and a range of 1.
    auto response =
        gameplay::MoveBuilder::From(mover)
            .Path(path.steps)
            .Response(stamina() - steps * gameplay().staminaConstants.moveCost, pawn->attributes.range() - steps);
    // Taken before the answer waits, while the mirror still has the pawn on its old square.
    response.from = pawn->coordinates;
    Answer(&Match::HandleMove, std::move(response)).forget();
}

wire::AttackResponse TutorialMatch::LocalAttack(Guid attackerId, Guid targetId) const {
    auto& mirror = const_cast<TutorialMatch*>(this)->state();
    auto attacker = mirror.GetPawn(attackerId), target = mirror.GetPawn(targetId);
    auto attack = AttackBuilder::From(attackerId);
    // The attacker's type decides which squares are struck around the target. Every pawn on them
    // gets its own hit, whichever side it is on, and empty squares are skipped.
    for (auto square :
         board::attackSpace(attacker->type).GetTargetCoordinates(attacker->coordinates, target->coordinates)) {
        auto pawn = mirror.GetPawnAt(square);
        if (!pawn) continue;
        // The distance from the struck square to the target goes into the estimate, so it is 0 for
        // the target itself.
        int damage = items::ComputeEstimatedDamage(attacker->attributes, pawn->attributes, pawn->type,
                                                   gameplay().damageConstants, square.Distance(target->coordinates))
                         .damage;
        // Reaching zero is enough to kill: 5 hitpoints less 5 damage leave 0, which is below 1,
        // while 4 damage leave 1 and make a plain hit.
        int left = pawn->attributes.hitpoints() - damage;
        attack.Hit(pawn->id, TargetType::Pawn)
            .Type(left < 1 ? HitType::Kill : HitType::Hit)
            .WithEffect(HitEffectType::Damage)
            .Source(attackerId, HitEffectSourceType::Pawn)
            .Target(pawn->id, TargetType::Pawn)
            .Value(damage)
            .Hitpoints(left)
            .Return()
            .Return();
    }
    return attack.Build(stamina() - gameplay().staminaConstants.attackCost, true);
}

wire::AttackResponse TutorialMatch::LocalHeal(Guid healerId, Guid targetId) const {
    auto& mirror = const_cast<TutorialMatch*>(this)->state();
    auto healer = mirror.GetPawn(healerId), target = mirror.GetPawn(targetId);
    int heal = items::ComputeEstimatedHeal(healer->attributes, target->attributes, gameplay().healConstants).heal;
    // The hitpoints are capped but the value isn't: a heal of 5 on a pawn with 8 of 10 reports a
    // value of 5 and 10 hitpoints.
    return AttackBuilder::From(healerId)
        .Hit(targetId, TargetType::Pawn)
        .Type(HitType::Heal)
        .WithEffect(HitEffectType::Heal)
        .Source(healerId, HitEffectSourceType::Pawn)
        .Target(targetId, TargetType::Pawn)
        .Value(heal)
        .Hitpoints(std::clamp(target->attributes.hitpoints() + heal, 0, target->attributes.maxHitpoints()))
        .Return()
        .Return()
        .Build(stamina() - gameplay().staminaConstants.healCost, true);
}

Task<> TutorialMatch::LocalEndTurn() {
    // The active player and the phase are read only after this wait, as they may be others by
    // then.
    co_await course.join();
    auto current = activePlayer(), opponent = wire::Opponent(current);
    int formation = gameplay().maxPawnsInFormation;
    // Starts from the same player and the same phase; the branches below change just what differs.
    wire::TurnChangedResponse changed{.player = current, .phase = phase(), .time = gameplay().timePerTurn};

    if (isInPickingPhase()) {
        auto slots = slotsOf(current), others = slotsOf(opponent);
        // With a formation of 4, picks of 2 and 0 pass the turn on, while 2 and 2 make 4 and leave
        // it with the same side.
        if (picked(slots) + picked(others) != formation)
            changed.player = opponent;    // who picks in the middle goes on
        // What was picked is now fixed. The side that goes on then gets its first empty slots
        // opened, up to four: of six empty ones, two stay locked.
        for (auto& slot : slots) slot.locked = true;
        int unlocked = 0;
        for (auto& slot : changed.player == current ? slots : others)
            if (slot.locked && !slot.id && unlocked < 4) slot.locked = false, ++unlocked;
        // Once both sides are full, whoever made the last pick also begins placing, which
        // overrules the change of player above. A formation of 4 allows 2 summonings a turn.
        if (picked(slots) == std::ssize(slots) && picked(others) == std::ssize(others)) {
            changed.phase = MatchPhase::Placing;
            changed.player = current;
            changed.summonings = formation / 2;
        }
        wire::PickingResponse picking;
        picking.slots.set(current, std::move(slots));
        picking.slots.set(opponent, std::move(others));
        // Called directly and given a frame, so the slots are dealt with before the turn change is
        // sent.
        HandlePicking(picking);
        co_await WaitFor::Frames(1);
    } else if (isInPlacingPhase()) {
        // Ghosts become pawns only now, at the end of the turn, each with fresh skill states.
        if (auto ghosts = state().Ghosts(); !ghosts.empty()) {
            wire::SummonResponse summoned;
            for (auto& ghost : ghosts) {
                summoned.pawns.push_back(recordOf(*ghost));
                summoned.pawns.back().skillStates = freshStates(ghost->skills);
            }
            HandleSummon(summoned);
            co_await WaitFor::Frames(1);
        }
        // Read after the summoning, so that the new pawns count. Commanders are left out, as they
        // don't belong to the formation.
        auto pawns = state().Pawns();
        auto placed = std::ranges::count_if(pawns, [](auto& pawn) { return pawn->type != PawnType::Commander; });
        // With a formation of 4, the turn passes on at 2 placed pawns, stays at 4, passes on at 6,
        // and at 8 the fight begins with the current player.
        if (placed == 2 * formation) {
            changed.phase = MatchPhase::Playing;
            changed.stamina = staminaFor(current);
        } else {
            if (placed != formation) changed.player = opponent;
            changed.summonings = formation / 2;
        }
    } else if (isInPlayingPhase()) {
        changed.actions = ComputeTurnChangeActions();
        // Counted before the stamina is worked out: staminaFor tells the second side's first turn
        // by the other side having finished one.
        ++_turns.slot(current);
        changed.stamina = staminaFor(opponent);
        changed.player = opponent;
    }

    // In all phases the effects and skill states go out as the mirror has them; nothing is counted
    // down here.
    for (auto& pawn : state().Pawns()) {
        changed.statusEffects.set(pawn->id, pawn->statusEffects);
        changed.skillStates.set(pawn->id, pawn->skillStates);
    }
    co_await Answer(&Match::HandleTurnChanged, std::move(changed));
}

int TutorialMatch::staminaFor(Player player) const {
    auto* played = _turns.find(player);
    // The number of finished turns is also the index of the next one. Authored values {3, 5} give
    // 3, then 5, and from the third turn on the configuration decides.
    const auto turn = std::size_t(played ? *played : 0);
    if (auto* authored = StaminaOfTurns.find(player); authored && turn < authored->size()) return (*authored)[turn];
    auto& stamina = gameplay().staminaConstants;
    // A side that hasn't finished a turn yet, while the other has, is second and gets the bonus
    // once. With 5 points and a bonus of 1 it begins with 6, the first side with 5.
    const bool isSecond = turn == 0 && std::ranges::any_of(_turns, [](auto& side) { return side.second > 0; });
    return stamina.pointsPerTurn + (isSecond ? stamina.bonusPoints : 0);
}

// The answer itself changes the mirror: one that is dropped in a pause has changed nothing.
std::vector<wire::TurnChangeAction> TutorialMatch::ComputeTurnChangeActions() {
    wire::PointCapturePayload captured;
    auto points = state().CapturePoints();
    for (auto& point : points) {
        auto square = point.coordinates();
        auto pawn = square ? state().GetPawnAt(*square) : nullptr;
        // A point that nobody stands on keeps its owner, and a pawn on a point of its own side
        // captures nothing new.
        if (!pawn || pawn->player == point.capturedBy) continue;
        point.capturedBy = pawn->player;
        captured.captures.push_back({pawn->id, *square, pawn->player});
    }
    std::vector<wire::TurnChangeAction> actions;
    if (!captured.captures.empty()) actions.push_back(wire::TurnChangeAction::From(false, std::move(captured)));

    // Counts with the captures just made. If A holds 3 points and B 1, the lead is 2 and the
    // damage is the entry for exactly 2; an even count or a lead without an entry hurts nobody.
    auto held = [&](Player side) { return int(std::ranges::count(points, side, &ServerCapturePoint::capturedBy)); };
    int lead = held(Player::A) - held(Player::B);
    auto leader = lead > 0 ? Player::A : Player::B;
    auto* damage = gameplay().capturePointDamage.find(std::abs(lead));
    if (!lead || !damage) return actions;
    for (auto& commander : state().Pawns()) {
        if (commander->type != PawnType::Commander || commander->player == leader) continue;
        wire::CommanderHitPayload hit{
            commander->id, *damage, std::max(0, commander->attributes.hitpoints() - *damage), {}};
        // Only as many points are named as the lead is wide: with 3 against 1, the first two of
        // the leader that have a square.
        for (auto& point : points)
            if (point.capturedBy == leader && point.coordinates() && int(hit.capturePoints.size()) < std::abs(lead))
                hit.capturePoints.push_back(*point.coordinates());
        actions.push_back(wire::TurnChangeAction::From(false, std::move(hit)));
        break;
    }
    return actions;
}

}
