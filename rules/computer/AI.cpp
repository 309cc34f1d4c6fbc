/*
 * Picks the next request for the computer's side: an automatic pick or placement before play
 * starts, then a scored move, strike, heal or skill, or the end of the turn. An AI object belongs
 * to one match state: its constructor measures paths, threats and capture points there, and the
 * later methods read these results without updating them. Compute gathers candidates pawn by pawn,
 * each scored as it is made, adds the reward for joint kills, drops the weak ones and draws among
 * the rest. A weight of 0 in the parameters also skips the preparation behind it, so scoring code
 * has to test that weight before it uses the prepared fields.
 */
#include "rules/computer/AI.h"

#include "rules/Choices.h"
#include "rules/Combat.h"
#include "rules/Paths.h"
#include "rules/Reach.h"
#include "rules/computer/Foresight.h"
#include "rules/skills/Skill.h"

namespace tindlewick::gameplay::ai {
using rules::MatchState, wire::MatchPhase, wire::Player, wire::RequestCode;

namespace {

// Capped because the result multiplies a whole attack score: an accuracy of 1.2 would otherwise
// make a strike worth more than a certain hit.
float hitChance(const PawnState& attacker) { return std::min(attacker.ref->accuracy, 1.f); }
// Feeds the sum of the opponents' attack in ScoreAttackAction. A pawn with critical 0 adds nothing
// to it, and a sum of 0 makes that modifier neutral.
int normalizedAttack(const PawnState& pawn) {
    return items::wholeDown(pawn.ref->critical * hitChance(pawn) * float(pawn.ref->attack));
}
/// A heal is one, too.
AIAction attackOn(const rules::Target& target, const PawnState& actor, bool isTold) {
    // The target's id and type go along with its square, and joinForces later looks the pawn up by
    // that id. Stamina is not set here.
    return {.action = {.code = RequestCode::AttackPawn,
                       .actor = actor.id,
                       .square = target.coordinates,
                       .target = target.id,
                       .targetType = target.type},
            .score = Score(isTold)};
}
// Player::None is tested first, so that a point nobody holds never counts as the opponent's.
float byHolder(Player holder, Player mover, float neutral, float own, float opponents) {
    return holder == Player::None ? neutral : holder == mover ? own : opponents;
}

}

// Works on a copy, so that one move can be paired with many strikes in turn. Only the other's main
// action is taken over; a sub-action of its own would be lost.
AIAction AIAction::WithSubAction(const AIAction& other) const {
    auto both = *this;
    both.subAction = other.action;
    both.stamina += other.stamina;
    both.score.Combine(other.score, "Added sub-score");
    return both;
}

// ---- what it sees ------------------------------------------------------------------------------------------------
AI::AI(const rules::Rules& rules, const MatchState& state, const Parameters& parameters, Random& random, bool isTold)
    : _rules{rules.gameplay, random},
      _state(state),
      _parameters(parameters),
      _isTold(isTold),
      _heatmap(state.layout->boardSize.row + 2, state.layout->boardSize.column) {
    // Pointers into the state, so it has to outlive this object. The opponent's commander is among
    // them, which is why the methods below leave him out for themselves wherever he should not
    // count.
    for (auto& pawn : state.pawns)
        if (pawn->player() != player()) _opponentPawns.push_back(&*pawn);
    // There may be no commander; Square::Invalid then stands in for his place.
    auto* commander = state.commander(wire::Opponent(player()));
    _opponentCommander = commander ? commander->coordinates : Square::Invalid;
    for (auto& obstacle : state.obstacles) _obstacles.push_back(obstacle.coordinates);
    // Scoring multiplies each sample by this weight, so at 0 the layers would be built for
    // nothing.
    if (parameters.multipliers.dangerAwareness != 0) GenerateHeatmap();
    // Has to come before findRunner: it sets _isBehind, which is tested here and again inside
    // isNeededAt.
    findGoals();
    if (_isBehind && parameters.rewards.reclaim != 0) findRunner();
    auto& punishments = parameters.punishments;
    // Each of these four weights leads to wayOf, directly or through costToStrike. Whoever adds
    // another reward that asks for ways has to add its weight here, or _ways stays empty and wayOf
    // reads past its end.
    if (punishments.sacrifice != 0 || punishments.alignment != 0 || punishments.exposure != 0
        || parameters.rewards.rescue != 0) {
        _ways.reserve(state.pawns.size());
        // One field for each pawn, in the order of state.pawns, since wayOf finds it by position.
        // It spans the full maxRange and not what is left of it, as the question is what a pawn
        // could do with a fresh turn. Commanders get a range of 0.
        for (auto& pawn : state.pawns)
            _ways.emplace_back(state.layout->boardSize.AddRows(2), obstructions(state, *pawn), pawn->coordinates,
                               pawn->isCommander() ? 0 : pawn->ref->maxRange);
    }
    // Both searches take their fields from _ways, and findLineStrikers keeps pointers into it.
    // They have to follow the loop above, and _ways must not grow afterwards.
    if (punishments.alignment != 0) findLineStrikers();
    if (punishments.exposure != 0) findStrikers();
}

// One layer for each pawn but the commanders, filed under the pawn's id, which ScoreMoveAction
// hands to Sample for the mover. Obstacles shape the covered squares; other pawns do not.
void AI::GenerateHeatmap() {
    auto& tuning = _parameters.heatmap;
    for (auto& pawn : _state.pawns) {
        if (pawn->isCommander()) continue;
        bool own = pawn->player() == player();
        _heatmap.AddLayer(pawn->id, board::attackSpace(pawn->type()).GetCoordinates(pawn->coordinates, _obstacles),
                          own ? tuning.safeZoneBaseValue : tuning.dangerZoneBaseValue,
                          own ? tuning.safeZoneFalloff : tuning.dangerZoneFalloff);
    }
}

// One field for each goal answers for every pawn and every square it could go to. Pawns block no way here: they move
// on, and a side whose own front row stands in a gap would see no way at all.
void AI::findGoals() {
    // The field is measured from the goal outwards, so a single one gives the steps from wherever
    // a pawn stands.
    auto add = [&](Square goal) { _goals.emplace_back(_state.layout->boardSize.AddRows(2), _obstacles, goal); };
    // Points held by this side less those held by the other. A pawn standing on a point outweighs
    // whoever captured it. With one own pawn on a point and two points captured by the opponent,
    // lead is 1 - 2 = -1, and the side is behind.
    int lead = 0;
    for (auto& point : _state.capturePoints) {
        auto at = rules::square(point);
        if (!at) continue;
        auto* pawn = _state.pawnAt(*at);    // an opponent's is to be driven away
        auto holder = pawn ? pawn->player() : point.capturedBy;
        if (holder != Player::None) lead += holder == player() ? 1 : -1;
        // A point drops out once it is captured by this side or has an own pawn on it, so the
        // others do not crowd towards it.
        if (point.capturedBy != player() && (!pawn || pawn->player() != player())) add(*at);
    }
    _isBehind = lead < 0;
    auto* own = _state.commander(player());
    // Pressed means behind with a commander who has already lost hitpoints. From then on
    // sacrifices go unpunished, and Advance no longer shuns crowded squares.
    _isPressed = _isBehind && own && own->hitpoints < own->ref->maxHitpoints;
}

// Whoever is there soonest, rather one who has nobody to strike. On his way he gets nearer, so that he stays the one.
void AI::findRunner() {
    constexpr int blow = 3;    // the steps that one is worth
    int fewest = INT32_MAX;
    for (auto& point : _state.capturePoints) {
        auto at = rules::square(point);
        // Only empty points that are not this side's count; one with a pawn on it, from either
        // side, needs no runner.
        if (!at || point.capturedBy == player() || _state.pawnAt(*at)) continue;
        board::DistanceField way(_state.layout->boardSize.AddRows(2), _obstacles, *at);
        for (auto& pawn : _state.pawns) {
            if (pawn->player() != player() || pawn->isCommander() || isNeededAt(pawn->coordinates)) continue;
            int steps = way.steps(pawn->coordinates);
            if (steps < 0) continue;
            // Full range and the right to act mean that he has done nothing yet this turn. Once he
            // has set out the surcharge falls away, which helps to keep him the runner when the
            // next AI is built.
            const bool isFresh = pawn->range == pawn->ref->maxRange && canAct(*pawn);
            // A pawn 4 steps away with somebody to strike counts as 7, and so loses to an idle one
            // 6 steps away.
            if (isFresh && !attackTargets(_state, *pawn, pawn->coordinates).empty()) steps += blow;
            // The field is copied, as `way` ends with this round of the loop. _runner and _run are
            // set together, so whoever matches _runner may read _run. On a tie the first one found
            // stays.
            if (steps < fewest) fewest = steps, _runner = &*pawn, _run = way;
        }
    }
}

// With no goal in reach the answer is 0, not a huge number: the push in ScoreMoveAction is a
// difference of two such answers and comes to nothing when both are 0.
int AI::stepsToGoal(Square from) const {
    int fewest = INT32_MAX;
    for (auto& goal : _goals)
        if (int steps = goal.steps(from); steps >= 0) fewest = std::min(fewest, steps);
    return fewest == INT32_MAX ? 0 : fewest;
}

// Counted straight across the board, not along a path. INT32_MAX means that the opponent has
// nobody but perhaps his commander.
int AI::stepsToFight(Square from) const {
    int fewest = INT32_MAX;
    for (auto* pawn : _opponentPawns)
        if (!pawn->isCommander()) fewest = std::min(fewest, from.Distance(pawn->coordinates));
    return fewest;
}

// Pawns are told apart by address, so the argument has to be the state's own object and not a
// copy.
bool AI::isLast(const PawnState& pawn) const {
    return std::ranges::none_of(_state.pawns, [&](auto& other) {
        return other->player() == pawn.player() && !other->isCommander() && &*other != &pawn;
    });
}

// True only if he would be strictly nearer to the fight than each friend, and within 5 squares of
// it. At distance 4 with friends at 5 and 6 he is in front; a friend at 4 already ends that. With
// no friends left there is no front, and the answer is false.
bool AI::isInFront(const PawnState& pawn, Square square) const {
    constexpr int near = 5;
    const int own = stepsToFight(square);
    bool isAccompanied = false;
    for (auto& other : _state.pawns)
        if (other->player() == player() && !other->isCommander() && &*other != &pawn) {
            if (stepsToFight(other->coordinates) <= own) return false;
            isAccompanied = true;
        }
    return isAccompanied && own <= near;
}

// Off a capture point the answer is false. On one it is true as long as the point is not captured
// by this side, or when desertion carries no punishment. A captured point needs its pawn while the
// side is not behind; when behind, just if an opponent's maxRange spans the straight distance to
// it.
bool AI::isNeededAt(Square square) const {
    auto* point = capturePointAt(square);
    if (!point || point->capturedBy != player() || _parameters.punishments.desertion == 0) return point;
    return !_isBehind || std::ranges::any_of(_opponentPawns, [&](auto* pawn) {
        return !pawn->isCommander() && pawn->coordinates.Distance(square) <= pawn->ref->maxRange;
    });
}

// A point without a square yields an empty optional, which equals no square, so it is never found.
const board::CapturePoint* AI::capturePointAt(Square square) const {
    auto found =
        std::ranges::find_if(_state.capturePoints, [&](auto& point) { return rules::square(point) == square; });
    return found == _state.capturePoints.end() ? nullptr : &*found;
}

// The least stamina a strike on the square would take, or nothing if it is out of reach. Whether
// the side has that much is left to the caller. With a move cost of 1 and an attack cost of 2, a
// strike from 3 steps away costs 5.
std::optional<int> AI::costToStrike(const PawnState& attacker, Square square) const {
    auto& costs = _rules.gameplay.staminaConstants;
    auto& space = board::attackSpace(attacker.type());
    auto& way = wayOf(attacker);
    if (space.IsValid(attacker.coordinates, square, _obstacles)) return costs.attackCost;
    // The first square that fits is the cheapest, because the nearest come first. The target's own
    // square is left out, as the attacker cannot stand where the target is.
    for (auto from : way.reached())    // nearest first
        if (from != square && space.IsValid(from, square, _obstacles))
            return way.steps(from) * costs.moveCost + costs.attackCost;
    return {};
}

// Only for pawns of this state, by address, and only once _ways is filled. A copied pawn would not
// be found, and the index would lie past the end.
const board::DistanceField& AI::wayOf(const PawnState& pawn) const {
    auto index = std::ranges::find_if(_state.pawns, [&](auto& one) { return &*one == &pawn; });
    return _ways[std::size_t(index - _state.pawns.begin())];
}

// Collects the opponents whose blow can go through one pawn into the next: mages by their normal
// attack, archers while ShootThrough has a cooldown of 0 or 1.
void AI::findLineStrikers() {
    for (auto* pawn : _opponentPawns) {
        const bool shootsThrough =
            pawn->type() == PawnType::Archer && std::ranges::any_of(pawn->skillStates, [](auto& skill) {
                return skill.type == SkillType::ShootThrough && skill.cooldown < 2;
            });
        if (shootsThrough) _lineStrikers.push_back({&board::skillSpace(SkillType::ShootThrough), &wayOf(*pawn)});
        if (pawn->type() == PawnType::Mage) _lineStrikers.push_back({&board::attackSpace(pawn->type()), &wayOf(*pawn)});
    }
}

// Asked for every turn: what stands in between would cost more to look at than it changes.
void AI::findStrikers() {
    const auto size = _state.layout->boardSize.AddRows(2);
    // One counter for each square of the board with its two added rows, indexed row by row.
    // exposureAt has to use the same column count to find its square.
    _strikers.assign(std::size_t(size.row * size.column), 0);
    std::vector<char> isReached;
    for (auto* pawn : _opponentPawns) {
        if (pawn->isCommander()) continue;
        // Marks are kept apart for each opponent, so that one who can strike a square from five
        // places still counts once.
        isReached.assign(_strikers.size(), false);
        // Taken around the origin, the squares serve as offsets that can be laid over any place he
        // reaches. No obstacles are passed, in keeping with the note above.
        const auto shape = board::attackSpace(pawn->type()).GetCoordinates({});
        auto strikeFrom = [&](Square from) {
            for (auto offset : shape)
                if (auto at = from + offset;
                    at.row >= 0 && at.row < size.row && at.column >= 0 && at.column < size.column)
                    isReached[std::size_t(GetIndexFromCoordinates(at, size.column))] = true;
        };
        // He may also strike without moving, so his present square is added by hand to those he
        // can walk to.
        strikeFrom(pawn->coordinates);
        for (auto from : wayOf(*pawn).reached()) strikeFrom(from);
        for (std::size_t i = 0; i < isReached.size(); ++i) _strikers[i] += isReached[i];
    }
}

// How many opponents too many could strike here. One is accepted, and each friend within 3 squares
// makes up for another: 4 strikers with one of two friends near give 4 - 1 - 1 = 2. Needs
// _strikers, which is filled only when the exposure weight is not 0, and a square on the field.
int AI::exposureAt(const PawnState& pawn, Square square) const {
    constexpr int near = 3;
    int more = _strikers[std::size_t(GetIndexFromCoordinates(square, _state.layout->boardSize.column))] - 1;
    if (more < 1) return 0;
    int friends = 0;
    for (auto& other : _state.pawns)
        if (other->player() == player() && !other->isCommander() && &*other != &pawn)
            more -= other->coordinates.Distance(square) <= near, ++friends;
    return friends > 1 ? std::max(more, 0) : 0;    // the last two go where they must
}

// Counts opponents who stand where a knight could strike from this square while the pawn's own
// attack does not cover them: they are upon him, and he cannot answer.
int AI::helplessAt(const PawnState& pawn, Square square) const {
    auto &beside = board::attackSpace(PawnType::Knight), &reach = board::attackSpace(pawn.type());
    return int(std::ranges::count_if(_opponentPawns, [&](auto* other) {
        return !other->isCommander() && beside.IsValid(square, other->coordinates)
               && !reach.IsValid(square, other->coordinates);
    }));
}

// He would stand in their line, on the side of the nearer one.
bool AI::isStruckThrough(Square nearer, Square farther) const {
    constexpr int longest = 4;
    // One step from the farther pawn towards the nearer and beyond. For (2,3) and (2,5) it is
    // (0,-1), so the loop tries (2,2) and (2,1), at distances 3 and 4, and stops at distance 5.
    // The two squares must differ: a step of (0,0) would keep the loop in place.
    const Square step{(nearer.row > farther.row) - (nearer.row < farther.row),
                      (nearer.column > farther.column) - (nearer.column < farther.column)};
    for (auto from = nearer + step; from.Distance(farther) <= longest; from = from + step)
        for (auto& [space, way] : _lineStrikers)
            if (way->steps(from) >= 0 && space->IsValid(from, farther, _obstacles)) return true;
    return false;
}

int AI::friendsInLine(const PawnState& pawn, Square square) const {
    constexpr int longest = 3;    // between the two
    int caught = 0;
    for (auto& other : _state.pawns) {
        if (other->player() != player() || other->isCommander() || &*other == &pawn) continue;
        const auto at = other->coordinates;
        // Only pawns in the same row or column within 3 squares are looked at, which also keeps
        // the costly search along the line rare.
        if ((at.row != square.row && at.column != square.column) || at.Distance(square) > longest) continue;
        // Either of the two may be the nearer one, so both directions are tried. The `||` makes a
        // friend count once even if both are open.
        caught += isStruckThrough(square, at) || isStruckThrough(at, square);
    }
    return caught;
}

// An estimate of the opponent's next turn: the hardest blows first, one for each pawn, as far as a
// turn's stamina goes. With 10 hitpoints, 6 stamina and blows of 7 for 4, 5 for 3 and 4 for 2, the
// first leaves 3 and 2 stamina, the second is too dear, and the third kills.
bool AI::isDoomedAt(const PawnState& pawn, Square square) const {
    std::vector<std::pair<int, int>> blows;    // what they do, and cost
    for (auto* other : _opponentPawns)
        if (!other->isCommander())
            if (auto cost = costToStrike(*other, square)) blows.emplace_back(damageTo(*other, pawn), *cost);
    std::ranges::sort(blows, std::greater{});
    int stamina = _rules.gameplay.staminaConstants.pointsPerTurn, left = pawn.hitpoints;
    for (auto [damage, cost] : blows)
        if (cost <= stamina) stamina -= cost, left -= damage;
    return left < 1;
}

// True if a single blow would kill him now and the heal lifts him above the worst of these. With 4
// of 10 hitpoints, a heal of 5 saves him from a blow of 6 but not from one of 9. Blows are taken
// one by one and not added up, and hitpoints above the maximum do not count.
bool AI::saves(int heal, const PawnState& pawn) const {
    int worst = 0;
    for (auto* other : _opponentPawns) {
        if (other->isCommander()) continue;
        const int damage = damageTo(*other, pawn);
        if (damage >= pawn.hitpoints && damage > worst && costToStrike(*other, pawn.coordinates)) worst = damage;
    }
    return worst > 0 && worst < std::min(pawn.hitpoints + heal, pawn.ref->maxHitpoints);
}

// Company is whoever could strike an opponent on that square with a fresh turn, however far off he
// stands. With fewer than two friends left nobody counts as alone.
bool AI::isAloneAt(const PawnState& pawn, Square square) const {
    constexpr int company = 2;
    int friends = 0, near = 0;
    for (auto& other : _state.pawns)
        if (other->player() == player() && !other->isCommander() && &*other != &pawn)
            ++friends, near += costToStrike(*other, square).has_value();
    return friends >= company && near < company;    // the last two go where they must
}

int AI::damageTo(const PawnState& attacker, const PawnState& target, int distance) const {
    return estimatedDamage(_rules, attacker, target, distance).amount;
}

// ---- what could be done ------------------------------------------------------------------------------------------
std::optional<AIAction> AI::Compute() {
    std::vector<AIAction> actions;
    for (auto& pawn : _state.pawns)
        if (pawn->player() == player() && !pawn->isCommander() && !pawn->inactive())
            std::ranges::move(ComputeActions(*pawn), std::back_inserter(actions));
    // Before the cut and the threshold, so that a joint kill can lift a strike that would be too
    // weak by itself.
    if (_parameters.rewards.teamwork != 0) joinForces(actions);
    // The list is sorted within each pawn, not as a whole, so the cut takes from the end, where
    // the pawns that come last in the state are.
    actions.resize(std::min(actions.size(), std::size_t(_parameters.selection.amount)));
    auto isBad = [&](auto& one) { return one.score.Value() <= _parameters.thresholds.badAction; };
    // All bad is also true of an empty list; approach then finds nothing, and the turn ends. A
    // score equal to the threshold counts as bad.
    if (_isBehind && std::ranges::all_of(actions, isBad)) return approach(actions);
    std::erase_if(actions, isBad);
    return Select(std::move(actions));
}

// Everybody who can strike somebody this turn counts once, with his cheapest way there.
void AI::joinForces(std::vector<AIAction>& actions) const {
    struct Blow {
        const PawnState *target, *actor;
        int damage, stamina;
    };
    // The strike may be the action itself or follow a move. Heals carry the same request code, so
    // targets of the own side are sorted out here; skills do not take part.
    auto targetOf = [&](const AIAction& one) {
        auto& blow = one.subAction ? *one.subAction : one.action;
        auto* target = blow.code == RequestCode::AttackPawn ? _state.pawn(blow.target) : nullptr;
        return target && target->player() != player() ? target : nullptr;
    };
    std::vector<Blow> blows;
    for (auto& one : actions)
        if (auto* target = targetOf(one)) {
            auto* actor = _state.pawn(one.action.actor);
            auto known =
                std::ranges::find_if(blows, [&](auto& blow) { return blow.target == target && blow.actor == actor; });
            // The damage is the same from wherever he strikes, so only the lower stamina is kept.
            // Without this, a pawn with several ways to a target would be counted as several
            // attackers.
            if (known == blows.end()) blows.push_back({target, actor, damageTo(*actor, *target), one.stamina});
            else known->stamina = std::min(known->stamina, one.stamina);
        }
    std::ranges::sort(blows, std::greater{}, &Blow::damage);
    std::vector<const PawnState*> doomed;
    for (auto* target : _opponentPawns) {
        // Each target is tried with all the stamina that is left, as if the side went for it
        // alone. 9 hitpoints and 6 stamina against blows of 5 for 2 and 4 for 3 leave 0 hitpoints,
        // so the target is doomed.
        int stamina = _state.staminaPoints, left = target->hitpoints;
        for (auto& blow : blows)
            if (blow.target == target && blow.stamina <= stamina && left > 0)
                stamina -= blow.stamina, left -= blow.damage;
        if (left < 1) doomed.push_back(target);
    }
    for (auto& one : actions)
        if (auto* target = targetOf(one); target && std::ranges::find(doomed, target) != doomed.end())
            one.score.Increase(_parameters.rewards.teamwork, "Teamwork Reward");
}

// While flames burn its commander, a side that waits for a better moment only loses.
std::optional<AIAction> AI::approach(const std::vector<AIAction>& actions) const {
    // Scores play no part here: among plain moves the one that ends nearest to a goal wins,
    // provided it gets its pawn nearer than he was and he is not needed where he stands. Moves
    // with a strike have been judged bad already and are passed over.
    const AIAction* best = nullptr;
    int fewest = INT32_MAX;
    for (auto& one : actions) {
        if (one.action.code != RequestCode::MovePawn || one.subAction) continue;
        auto from = _state.pawn(one.action.actor)->coordinates;
        int left = stepsToGoal(one.action.square);
        if (left < std::min(fewest, stepsToGoal(from)) && !isNeededAt(from)) best = &one, fewest = left;
    }
    return best ? std::optional(*best) : std::nullopt;
}

// Finds a walk for an idle pawn. A side that is behind tries the open capture points first.
// Failing that, opponents count as destinations too, and whoever is within 2 steps of either stays
// where he is.
std::optional<LegalAction> AI::Advance(std::span<const Guid> staying) const {
    if (_isBehind && !_goals.empty())
        if (auto walk = advanceTo(_goals, 0, staying)) return walk;
    auto ways = _goals;
    for (auto* other : _opponentPawns)
        if (!other->isCommander())
            ways.emplace_back(_state.layout->boardSize.AddRows(2), _obstacles, other->coordinates);
    constexpr int near = 2;
    return advanceTo(ways, near, staying);
}

std::optional<LegalAction> AI::advanceTo(std::span<const board::DistanceField> ways, int near,
                                         std::span<const Guid> staying) const {
    constexpr int crowd = 4;    // the steps that he spares for each opponent too many
    // INT32_MAX marks a place from which no destination can be reached; such a pawn is not taken
    // up among the idle.
    auto stepsLeft = [&](Square from) {
        int fewest = INT32_MAX;
        for (auto& way : ways)
            if (int steps = way.steps(from); steps >= 0) fewest = std::min(fewest, steps);
        return fewest;
    };
    struct Idle {
        bool isDue;
        int steps;
        const PawnState* pawn;
    };
    std::vector<Idle> idle;
    // Idle are those who have not moved or acted, hold no capture point and are not in `staying`,
    // which lets the caller keep chosen pawns in place.
    for (auto& pawn : _state.pawns)
        if (pawn->player() == player() && !pawn->isCommander() && canMove(*pawn) && canAct(*pawn)
            && pawn->range == pawn->ref->maxRange && !capturePointAt(pawn->coordinates)
            && std::ranges::find(staying, pawn->id) == staying.end())
            if (int steps = stepsLeft(pawn->coordinates); steps > near && steps != INT32_MAX)
                idle.push_back({isDue(_state, *pawn), steps, &*pawn});
    // Pawns whose turn it is come first, then the ones farthest behind; equals keep the order of
    // the state.
    std::ranges::stable_sort(idle, std::greater{}, [](auto& one) { return std::pair(one.isDue, one.steps); });
    // At least 1, because the stamina is divided by it below.
    const int moveCost = std::max(_rules.gameplay.staminaConstants.moveCost, 1);
    for (auto [isDue, steps, pawn] : idle) {
        // Here other pawns do block the way, unlike in the fields of the destinations: this is the
        // stretch he has to walk now, with the range and stamina he has left.
        board::DistanceField field(_state.layout->boardSize.AddRows(2), obstructions(_state, *pawn), pawn->coordinates,
                                   std::min(pawn->range, _state.staminaPoints / moveCost));
        std::optional<Square> best;
        int least = steps;
        for (auto at : field.reached()) {
            const int left = stepsLeft(at);
            // From 8 steps away, a square with 5 left and one opponent too many costs 5 + 4 = 9
            // and is refused, while a quiet one with 6 left is taken. The test for an empty
            // _strikers has to come first, since exposureAt indexes it.
            const int cost = left + (_strikers.empty() || _isPressed ? 0 : crowd * exposureAt(*pawn, at));
            if (left < steps && cost < least) best = at, least = cost;
        }
        // One walk for each call. If this pawn finds no better square, the next idle one is tried.
        if (best) return LegalAction{.code = RequestCode::MovePawn, .actor = pawn->id, .square = *best};
    }
    return {};
}

std::vector<AIAction> AI::ComputeActions(const PawnState& pawn) const {
    auto actions = ComputeAttackActions(pawn, pawn.coordinates);
    for (auto more : {ComputeHealActions(pawn, pawn.coordinates), ComputeSkillActions(pawn), ComputeMoveActions(pawn)})
        std::ranges::move(more, std::back_inserter(actions));
    // Added before the sort, so that it also changes the order within the pawn and with it what
    // survives the cut in Compute.
    if (_parameters.rewards.rotation != 0 && isDue(_state, pawn))
        for (auto& one : actions)
            if (isOfUse(one, pawn)) one.score.Increase(_parameters.rewards.rotation, "Rotation Reward");
    // Stable, so that equal scores keep the order in which they were gathered: strikes, heals,
    // skills, moves.
    std::ranges::stable_sort(actions, std::greater{}, [](auto& one) { return one.score.Value(); });
    return actions;
}

// Pawns take turns by their picking slot, each due every third turn if he has not moved yet. Slot
// 1 is due when the side's turns are 2, 5 and so on, as 1 + 2 is divisible by 3; slots 0 and 3
// come up together.
bool isDue(const MatchState& state, const PawnState& pawn) {
    constexpr int turns = 3;
    auto& side = state.player(pawn.player());
    auto slot = std::ranges::find(side.pickingSlots, pawn.id, [](auto& slot) { return slot.id; });
    return pawn.range == pawn.ref->maxRange && (slot - side.pickingSlots.begin() + side.turns) % turns == 0;
}

// Keeps the rotation reward from being earned by idle steps. Strikes and heals on the spot count,
// and so do moves with one of these behind them, unless they leave a capture point; skills do not.
// A bare move counts only from more than 3 squares away and if it brings him nearer to the fight.
bool AI::isOfUse(const AIAction& one, const PawnState& pawn) const {
    if (one.action.code == RequestCode::AttackPawn) return true;
    if (one.action.code != RequestCode::MovePawn || capturePointAt(pawn.coordinates)) return false;
    if (one.subAction) return true;
    constexpr int near = 3;    // whoever has come that far waits for his chance
    int steps = stepsToFight(pawn.coordinates);
    return steps > near && stepsToFight(one.action.square) < steps;
}

std::vector<AIAction> AI::ComputeMoveActions(const PawnState& mover) const {
    std::vector<AIAction> actions;
    if (!canMove(mover)) return actions;
    auto& costs = _rules.gameplay.staminaConstants;
    // A move cost of 0 cannot be divided by and sets no limit, so the range alone decides.
    int reach = costs.moveCost > 0 ? std::min(mover.range, _state.staminaPoints / costs.moveCost) : mover.range;
    board::DistanceField field(_state.layout->boardSize.AddRows(2), obstructions(_state, mover), mover.coordinates,
                               reach);
    for (auto square : field.reached()) {
        int steps = field.steps(square), left = _state.staminaPoints - steps * costs.moveCost;
        AIAction move{.action = {.code = RequestCode::MovePawn, .actor = mover.id, .square = square},
                      .score = Score(_isTold)};
        move.stamina = steps * costs.moveCost;
        ScoreMoveAction(move, mover, move.stamina);
        // ComputeAttackActions compares the cost with the stamina before the walk, so what is left
        // after it has to be checked here; the same goes for heals.
        if (left >= costs.attackCost)
            for (auto& attack : ComputeAttackActions(mover, square)) { actions.push_back(move.WithSubAction(attack)); }
        if (left >= costs.healCost)
            for (auto& heal : ComputeHealActions(mover, square)) actions.push_back(move.WithSubAction(heal));
        const float vanguard = _parameters.punishments.vanguard;    // a mage goes before the others only to strike
        // Must stay below the two loops: the pairs have copied the score by then, so the
        // punishment falls on the bare move alone. Clerics get theirs in ScoreMoveAction, where it
        // carries over into the pairs.
        if (vanguard != 0 && mover.type() == PawnType::Mage && !capturePointAt(square) && isInFront(mover, square))
            move.score.Decrease(vanguard, "Vanguard Punishment");
        actions.push_back(std::move(move));
    }
    return actions;
}

// `origin` may be a square the attacker has yet to walk to. Targets and score are worked out as if
// he stood there, although the state still has him at his old place.
std::vector<AIAction> AI::ComputeAttackActions(const PawnState& attacker, Square origin) const {
    std::vector<AIAction> actions;
    if (_state.staminaPoints < _rules.gameplay.staminaConstants.attackCost || !canAct(attacker)) return actions;
    for (auto& target : attackTargets(_state, attacker, origin)) {
        // Some targets are no pawns; without hitpoints to weigh they are not scored as strikes.
        if (!target.pawn) continue;
        actions.push_back(attackOn(target, attacker, _isTold));
        actions.back().stamina = _rules.gameplay.staminaConstants.attackCost;
        ScoreAttackAction(actions.back(), attacker, *target.pawn, origin);
    }
    return actions;
}

std::vector<AIAction> AI::ComputeHealActions(const PawnState& healer, Square origin) const {
    std::vector<AIAction> actions;
    if (_state.staminaPoints < _rules.gameplay.staminaConstants.healCost || !canAct(healer)) return actions;
    for (auto& target : healTargets(_state, healer, origin)) {
        actions.push_back(attackOn(target, healer, _isTold));
        ScoreHealAction(actions.back(), healer, *target.pawn);
    }
    return actions;
}

std::vector<AIAction> AI::ComputeSkillActions(const PawnState& pawn) const {
    std::vector<AIAction> actions;
    if (!canAct(pawn)) return actions;
    for (auto& skill : pawn.skillStates) {
        // The test for a reward is also what allows ScoreSkillAction to use the result of find
        // without looking.
        if (!skill.canUse() || !_parameters.rewards.skills.contains(skill.type)
            || _state.staminaPoints < _rules.gameplay.skillConstants.GetSkillStaminaCost(skill.type))
            continue;
        for (auto square : skillTargets(_state, pawn, skill.type)) {
            AIAction action{
                .action = {.code = RequestCode::ExecSkill, .actor = pawn.id, .square = square, .skill = skill.type},
                .score = Score(_isTold)};
            ScoreSkillAction(action, pawn);
            // Aiming at an obstacle is worth only what the blast does to pawns, so it is dropped
            // when that comes to nothing or does harm.
            const bool isForNothing = _state.obstacleAt(square) && action.score.Value() <= 0;
            if (!isForNothing) actions.push_back(std::move(action));
        }
    }
    return actions;
}

// Both numbers are drawn for each action even if they change nothing, so the count of draws
// depends on the number of actions alone. On a tie the earlier action wins.
std::optional<AIAction> AI::Select(std::vector<AIAction> actions) const {
    if (actions.empty()) return {};
    auto draw = [&](MinMax range) { return range.random(_rules.random); };
    for (auto& action : actions) {
        float bonus = draw(_parameters.selection.randomBonus), factor = draw(_parameters.selection.randomness);
        action.score.Increase(bonus, "Random Bonus", bonus != 0).Multiply(factor, "Random Multiplier");
    }
    return std::ranges::max(actions, {}, [](auto& one) { return one.score.Value(); });
}

// ---- what it is worth --------------------------------------------------------------------------------------------
void AI::ScoreAttackAction(AIAction& candidate, const PawnState& attacker, const PawnState& target,
                           Square origin) const {
    auto& multipliers = _parameters.multipliers;
    auto& rewards = _parameters.rewards;
    auto& punishments = _parameters.punishments;
    float critical = attacker.ref->critical, crit = _rules.gameplay.damageConstants.crit;
    // Capped at what the pawn has left, so a critical blow earns nothing for overkill.
    auto criticalDamage = [&](int estimate, const PawnState& pawn) {
        return std::min(crit * float(estimate), float(pawn.hitpoints));
    };
    int estimate = damageTo(attacker, target);
    float most = criticalDamage(estimate, target);
    bool isKill = target.hitpoints - estimate < 1, isCriticalKill = float(target.hitpoints) - most <= 0;

    // With 10 of 10 hitpoints an estimate of 3 gives 7 / 10 = 0 and so u = 1, while an estimate of
    // 0 gives u = 0. The next line has the slope: from 8 of 10 hitpoints a critical blow of 6
    // leaves 2, and v is 0.8.
    float u = float(1 - (target.hitpoints - estimate) / target.ref->maxHitpoints);    // whole numbers: a step, no slope
    float v = 1 - (float(target.hitpoints) - most) / float(target.ref->maxHitpoints);
    float nearDeath = rewards.nearDeathAttack * u, criticalNearDeath = v * rewards.nearDeathAttack * critical;
    float targetReward = rewards.AttackTarget(target.type());
    // This is about the attacker's place: striking from a capture point pays, and a kill from
    // there is paid by its own rate instead. The siege reward below is for a target on one.
    if (capturePointAt(origin)) targetReward += isKill ? rewards.killCapturePoint : rewards.attackCapturePoint;
    // Measured against the hitpoints the target has left, so the same blow is worth more on a
    // weakened pawn: 3 damage is half of 6, but a quarter of 12.
    float damage = multipliers.damage * float(estimate) / float(target.hitpoints);
    float criticalBonus = most * critical * multipliers.damage / float(target.hitpoints);

    float friendlyFire = 0;
    // Everybody else on the struck squares. A friend costs the punishment whoever the attacker is;
    // further opponents add to the reward only for a mage, whose damage is estimated by their
    // distance from the target.
    for (auto square : board::attackSpace(attacker.type()).GetTargetCoordinates(origin, target.coordinates)) {
        auto* pawn = _state.pawnAt(square);
        if (!pawn || pawn == &target || pawn == &attacker) continue;
        if (pawn->player() == player()) friendlyFire += punishments.friendlyFire;
        else if (attacker.type() == PawnType::Mage) {
            int splash = damageTo(attacker, *pawn, target.coordinates.Distance(pawn->coordinates));
            targetReward += rewards.AttackTarget(pawn->type());
            damage += multipliers.damage * float(splash) / float(pawn->hitpoints);
            criticalBonus += criticalDamage(splash, *pawn) * critical * multipliers.damage / float(pawn->hitpoints);
            nearDeath += rewards.nearDeathAttack * u;
            criticalNearDeath += v * rewards.nearDeathAttack * critical;
        }
    }

    float hitpoints = 0, attack = 0, defense = 0, count = float(_opponentPawns.size());
    for (auto* pawn : _opponentPawns) {
        hitpoints += float(pawn->hitpoints);
        attack += float(normalizedAttack(*pawn));
        defense += float(pawn->ref->defense);
    }
    // Compares the target with the average opponent, who gives a factor of 1. With 3 opponents and
    // a sum of 30, a target with 15 is 1.5 times the average, and a multiplier of 0.4 makes the
    // factor 1.2. A sum of 0 has no average and stays neutral.
    auto strength = [&](float multiplier, float own, float total) {
        return total == 0 ? 1 : multiplier * (own / total * count - 1) + 1;
    };
    float commanderReward = rewards.TargetCommanderDistance(target.coordinates.Distance(_opponentCommander));
    // 0 at the greatest row distance, one more than the board's rows, and below 0 for anything
    // nearer: 8 rows and a distance of 2 give -7. A negative multiplier therefore rewards strikes
    // close to the commander.
    float discrete = multipliers.targetCommanderDistance
                     * float(target.coordinates.RowDistance(_opponentCommander) - _state.layout->boardSize.row - 1);

    // The order matters. What comes before the multipliers is scaled by the hit chance and the
    // strength modifiers; the siege, pursuit, felling and last stand rewards follow them and count
    // in full.
    candidate.score.Increase(damage, "Damage Increase")
        .Increase(criticalBonus, "Critical Damage Increase", critical > 0)
        .Increase(nearDeath, "Near Death Attack Reward", nearDeath != 0)
        .Increase(criticalNearDeath, "Critical Near Death Attack Reward", criticalNearDeath != 0)
        .Increase(rewards.attack, "Attack Reward")
        .Increase(rewards.kill, "Kill Reward", isKill)
        .Increase(rewards.kill * critical, "Critical Kill Reward", isCriticalKill)
        .Increase(targetReward, "Attack Target Reward", targetReward != 0)
        .Increase(commanderReward, "Commander Distance Reward", commanderReward != 0)
        .Increase(discrete, "Commander Discrete Distance Reward", discrete != 0)
        .Decrease(friendlyFire, "Friendly Fire Punishment", friendlyFire != 0)
        .Multiply(hitChance(attacker), "Hit Chance Multiplier")
        .Multiply(strength(multipliers.targetHpStrength, float(target.hitpoints), hitpoints),
                  "Target HP Strength Modifier")
        .Multiply(strength(multipliers.targetAtkStrength, float(target.ref->attack), attack),
                  "Target ATK Strength Modifier")
        .Multiply(strength(multipliers.targetDefStrength, float(target.ref->defense), defense),
                  "Target DEF Strength Modifier")
        .Increase(rewards.siege, "Siege Reward", rewards.siege != 0 && capturePointAt(target.coordinates))
        .Increase(rewards.pursuit * (1 - float(target.hitpoints) / float(target.ref->maxHitpoints)), "Pursuit Reward",
                  rewards.pursuit != 0)
        .Increase(rewards.felling, "Felling Reward", isKill && rewards.felling != 0)
        .Increase(rewards.lastStand, "Last Stand Reward", rewards.lastStand != 0 && isLast(attacker));
}

// Divided by the hitpoints the target has left, so the weakest gain most: a heal of 5 counts as 1
// at 5 hitpoints and as 0.5 at 10. The rescue weight is tested before saves is called, because
// saves needs the ways that such a weight has prepared.
void AI::ScoreHealAction(AIAction& candidate, const PawnState& healer, const PawnState& target) const {
    auto heal = float(estimatedHeal(_rules, healer, target));
    float critical = healer.ref->critical, multiplier = _parameters.multipliers.heal / float(target.hitpoints);
    float most = std::min(_rules.gameplay.healConstants.crit * heal, float(target.ref->maxHitpoints));
    candidate.score.Increase(heal * multiplier, "Heal Increase")
        .Increase(most * critical * multiplier, "Critical Heal Increase", critical > 0)
        .Increase(_parameters.rewards.heal, "Heal Reward")
        .Increase(_parameters.rewards.rescue, "Rescue Reward",
                  _parameters.rewards.rescue != 0 && saves(int(heal), target));
}

// Nothing off a capture point. The desertion punishment comes on top only for a captured point
// that isNeededAt still wants held, so a side that is behind can release a guard nobody threatens.
float AI::costToLeave(Square square) const {
    auto& punishments = _parameters.punishments;
    auto* point = capturePointAt(square);
    if (!point) return 0;
    return byHolder(point->capturedBy, player(), punishments.leaveNeutralCapturePoint,
                    punishments.leavePlayerCapturePoint, punishments.leaveOpponentCapturePoint)
           + (point->capturedBy == player() && isNeededAt(square) ? punishments.desertion : 0);
}

void AI::ScoreMoveAction(AIAction& candidate, const PawnState& mover, int stamina) const {
    auto& thresholds = _parameters.thresholds;
    auto& multipliers = _parameters.multipliers;
    auto& rewards = _parameters.rewards;
    auto& punishments = _parameters.punishments;
    auto from = mover.coordinates, to = candidate.action.square;
    float missing = 1 - float(mover.hitpoints) / float(mover.ref->maxHitpoints);
    // Only the change counts, so a pawn already in danger is not punished for staying in as much
    // of it, and less of it is a gain. Wounds enlarge it: a rise of 3 at half hitpoints, with both
    // multipliers at 1, becomes 3 * 1.5 = 4.5.
    float danger = (_heatmap.Sample(to, mover.id) - _heatmap.Sample(from, mover.id)) * multipliers.dangerAwareness
                   * (1 + multipliers.wounds * missing);

    int left = stepsToGoal(to);
    float push = multipliers.push * float(stepsToGoal(from) - left);
    // The last steps weigh more, and only when they lead towards the goal. With a threshold of 4
    // and a multiplier of 8, 2 steps left give (8 - 2) / 4 = 1.5, and 4 steps left give 1.
    if (push > 0 && thresholds.pushBonus >= float(left))
        push *= (multipliers.pushBonus - float(left)) / thresholds.pushBonus;

    float capture = 0, leave = costToLeave(from);
    if (auto* point = capturePointAt(to))
        capture = byHolder(point->capturedBy, player(), rewards.captureNeutralCapturePoint,
                           rewards.capturePlayerCapturePoint, rewards.captureOpponentCapturePoint);

    // Stepping onto a capture point where no company could strike back and the opponent could kill
    // him in one turn. The weight is tested first, since both checks need the ways.
    const bool isSacrifice = punishments.sacrifice != 0 && !_isPressed && capturePointAt(to) && isAloneAt(mover, to)
                             && isDoomedAt(mover, to);

    float alignment = punishments.alignment;
    // The difference again: stepping out of a shared line makes this negative, and the decrease
    // below turns into a gain. Exposure, in contrast, is taken at the new square alone.
    if (alignment != 0) alignment *= float(friendsInLine(mover, to) - friendsInLine(mover, from));

    const float exposure = punishments.exposure != 0 ? punishments.exposure * float(exposureAt(mover, to)) : 0;

    float helplessness = punishments.helplessness;
    if (helplessness != 0) helplessness *= float(helplessAt(mover, to) - helplessAt(mover, from));

    // Only for the runner, by the steps he saves towards his point; steps away from it cost him as
    // much.
    float reclaim = &mover == _runner ? rewards.reclaim * float(_run->steps(from) - _run->steps(to)) : 0;

    const bool isVanguard = punishments.vanguard != 0 && mover.type() == PawnType::Cleric && isInFront(mover, to);

    // The move multiplier comes last and scales all of this, the stamina cost included. A strike
    // or heal added later by WithSubAction is not touched by it.
    candidate.score.Decrease(danger, "Danger Awareness", danger != 0)
        .Decrease(punishments.vanguard, "Vanguard Punishment", isVanguard)
        .Decrease(helplessness, "Helplessness Punishment", helplessness != 0)
        .Decrease(exposure, "Exposure Punishment", exposure != 0)
        .Decrease(alignment, "Alignment Punishment", alignment != 0)
        .Decrease(punishments.sacrifice, "Sacrifice Punishment", isSacrifice)
        .Decrease(float(stamina), "Stamina Cost")
        .Increase(capture, "Capture Capture Point Reward", capture != 0)
        .Decrease(leave, "Leave Capture Point Punishment", leave != 0)
        .Increase(push, "Push Reward", push != 0)
        .Increase(reclaim, "Reclaim Reward", reclaim != 0)
        .Multiply(multipliers.move, "Move Multiplier");
}

void AI::ScoreSkillAction(AIAction& candidate, const PawnState& pawn) const {
    auto type = candidate.action.skill;
    // Preview gets a copy, so that trying a skill leaves the match alone. Target and pawn are
    // looked up in that copy, because `pawn` itself belongs to _state.
    auto copy = _state;
    auto target = rules::Target::From(candidate.action.square, copy);
    auto attack = rules::SkillsService::find(type)->Preview(_rules, copy, *copy.pawn(pawn.id), target);

    float reward = *_parameters.rewards.skills.find(type);
    // The reward is paid for each opponent caught, and each friend takes one away: two opponents
    // and one friend give it once, and more friends than opponents turn it into a loss. Commanders
    // do not count.
    if (type == SkillType::Frostnova) {
        int caught = 0;
        for (auto square : board::skillSpace(type).GetTargetCoordinates(pawn.coordinates, pawn.coordinates))
            if (auto* other = _state.pawnAt(square); other && !other->isCommander())
                caught += other->player() == player() ? -1 : 1;
        reward *= float(caught);
    }
    bool isAimedAtThing = _state.obstacleAt(candidate.action.square);    // worth what its blast does, and no more
    candidate.score.Increase(reward, "Skill Reward", !isAimedAtThing);
    if (attack) ScoreHits(candidate.score, *attack);
    // A charge at the neighbouring square leaves him where he is, so only a longer one gives up
    // his capture point.
    const bool leaves = type == SkillType::Charge && pawn.coordinates.Distance(candidate.action.square) > 1;
    if (float cost = leaves ? costToLeave(pawn.coordinates) : 0)
        candidate.score.Decrease(cost, "Leave Capture Point Punishment");
}

void AI::ScoreHits(Score& score, const wire::Attack& attack) const {
    auto& multipliers = _parameters.multipliers;
    auto& rewards = _parameters.rewards;
    for (auto& hit : attack.hits)
        for (auto& effect : hit.effects) {
            // Before the target is looked up: an effect on something that is no pawn can still set
            // off an attack of its own, whose hits have to count.
            if (effect.attack) ScoreHits(score, *effect.attack);
            auto* hurt = _state.pawn(effect.target);
            if (!hurt) continue;
            bool own = hurt->player() == player(), heals = effect.type == wire::HitEffectType::Heal;
            // No more than the whole of what the pawn has left. A heal is measured the same way
            // and counts against the side when it goes to an opponent; harm to a friend costs a
            // fixed amount, however small it is.
            float share = std::min(1.f, float(effect.value) / float(hurt->hitpoints));
            if (heals) score.Increase((own ? 1.f : -1.f) * multipliers.heal * share, "Heal Increase");
            else if (own) score.Decrease(_parameters.punishments.friendlyFire, "Friendly Fire Punishment");
            else
                score.Increase(multipliers.damage * share, "Damage Increase")
                    .Increase(rewards.attack + rewards.nearDeathAttack, "Attack Reward")
                    .Increase(rewards.kill, "Kill Reward", effect.hitpoints < 1);
        }
}

// Mixes two neighbouring strengths over the turns. 1.5 gives level 1 in turn 0 and level 2 in turn
// 1, as 2 * 0.5 reaches the next whole number, and so on in alternation. Values below 0 count as
// 0, those beyond the last level give the last one, and `strengths` must not be empty.
Parameters parametersOf(std::span<const Parameters> strengths, float strength, int turn) {
    const float below = std::floor(std::max(strength, 0.f)), share = std::max(strength, 0.f) - below;
    const bool isHigher = std::floor(float(turn + 1) * share) > std::floor(float(turn) * share);    // evenly
    return strengths[std::min(std::size_t(below) + isHigher, strengths.size() - 1)];
}

// ---- a whole match -----------------------------------------------------------------------------------------------
std::vector<Choice> chooseNext(const rules::Rules& rules, const MatchState& state, const Parameters& parameters,
                               Random& random, const std::function<void(const Heatmap&)>& look) {
    // With nothing to pick or place, control falls through to the test for Playing below, and the
    // turn ends.
    if (state.phase == MatchPhase::Picking)
        if (auto picks = rules::autoPick(state, state.currentPlayer); !picks.ids.empty())
            return {{RequestCode::MultiPick, std::move(picks)}};
    // The lowest bit is set so that the seed is never 0.
    if (state.phase == MatchPhase::Placing)
        if (auto placements = rules::autoPlace(state, {}, rules::Formation::Together, std::uint32_t(random.next() | 1));
            !placements.placements.empty())
            return {{RequestCode::MultiPlaceGhost, std::move(placements)}};
    if (state.phase != MatchPhase::Playing) return {{RequestCode::EndTurn}};
    if (parameters.foresight.turns > 0) {
        // With foresight the choice is left to bestTurn; this AI is built only to show its
        // heatmap, and only if somebody looks.
        if (look) look(AI(rules, state, parameters, random).heatmap());
        return bestTurn(rules, state, parameters, random);
    }
    AI ai(rules, state, parameters, random);
    if (look) look(ai.heatmap());
    auto chosen = ai.Compute();
    if (!chosen) return {{RequestCode::EndTurn}};
    // The move goes first, as the strike or heal was scored from the square it leads to. Both
    // requests are made from the state before the move.
    std::vector<Choice> choices{{chosen->action.code, chosen->action.request(state)}};
    if (chosen->subAction) choices.push_back({chosen->subAction->code, chosen->subAction->request(state)});
    return choices;
}

}
