#include "tools/simulation/Simulation.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "rules/Combat.h"
#include "server/Armies.h"
#include "server/Catalogue.h"
#include "server/NewPlayers.h"
#include "server/Rivals.h"
#include "server/rooms/Deeds.h"

#include <set>

namespace tindlewick::simulation {
using board::BoardCoordinates;
using rules::MatchState, rules::PawnState, rules::FuncResult, rules::LegalAction;
using wire::RequestCode;

Ground Ground::load() {
    Ground ground;
    // Chance equips a world's players. Several worlds make up for it, and the same ones each time: a seed is one match.
    for (int day = 0; day < worlds; ++day) {
        server::World world({.clock = std::make_shared<SteppedClock>(
                                 UtcTime{std::chrono::milliseconds{86'400'000LL * (20'000 + day)}})});
        auto& assets = world.settings().assets;
        auto commander = readRecord<wire::GameplayPawn>(assets / "Match/Commander.json");
        world.accounts.each([&](auto& id, auto& account) {
            auto army = armyOf(world, id, wire::ArmoryType::Ranked);
            for (auto& pawn : army) {    // a match gives them ids of its own, and never looks at what they wear
                pawn.id = {};
                pawn.items.clear();
            }
            ground.armies.push_back({account.profile.currentRank, army, commander});
            if (account.profile.currentRank != wire::Rank::PeasantI) return;
            ground.firstRivals.push_back({account.profile.currentRank, std::move(army), commander});
        });
        for (int i = 0; i < 4; ++i) {
            auto id = createAccount(world, fmt::format("newcomer{}", i), world.catalogue().players.fresh);
            ground.newcomers.push_back({{}, armyOf(world, id, wire::ArmoryType::Ranked), commander});
        }
        if (day) continue;
        ground.gameplay = world.catalogue().gameplay;
        ground.boards = board::loadBoards(assets);
        ground.strengths = readRecord<std::vector<gameplay::ai::Parameters>>(assets / "Match/Strengths.json");
    }
    std::ranges::stable_sort(ground.armies, {}, &rules::Army::rank);
    return ground;
}

std::vector<gameplay::ai::Choice> chooseByChance(const rules::Rules& rules, const MatchState& state, Random& random) {
    auto actions = legalActions(rules, state);
    std::vector<std::pair<RequestCode, std::vector<std::size_t>>> kinds;
    for (std::size_t i = 0; i < actions.size(); ++i) {
        auto kind = std::ranges::find(kinds, actions[i].code, [](auto& kind) { return kind.first; });
        if (kind == kinds.end()) kind = kinds.insert(kinds.end(), {actions[i].code, {}});
        kind->second.push_back(i);
    }
    // A choice is made before the time for it is up.
    if (kinds.size() > 1 && kinds[0].first != RequestCode::MovePawn)
        std::erase_if(kinds, [](auto& kind) { return kind.first == RequestCode::EndTurn; });
    auto& kind = kinds[std::size_t(random.range(0, int(kinds.size())))].second;
    auto& action = actions[kind[std::size_t(random.range(0, int(kind.size())))]];
    return {{action.code, action.request(state)}};
}

namespace {
struct Flames {
    std::vector<board::DistanceField> fields;
    Flames(const MatchState& state, std::span<const BoardCoordinates> flames) {
        std::vector<BoardCoordinates> blocked;
        for (auto& obstacle : state.obstacles) blocked.push_back(obstacle.coordinates);
        for (auto flame : flames) fields.emplace_back(state.layout->boardSize.AddRows(2), blocked, flame);
    }
    int steps(BoardCoordinates from) const {
        int fewest = INT32_MAX;
        for (auto& field : fields)
            if (int steps = field.steps(from); steps >= 0) fewest = std::min(fewest, steps);
        return fewest;
    }
};

/// Those that a side doesn't hold once its turn has ended, and how many more the other then has.
std::pair<std::vector<BoardCoordinates>, int> flamesToWin(const MatchState& state, Player side) {
    std::pair<std::vector<BoardCoordinates>, int> result;
    for (auto& point : state.capturePoints)
        if (auto at = rules::square(point)) {
            auto* pawn = state.pawnAt(*at);
            auto holder = pawn ? pawn->player() : point.capturedBy;
            if (holder != side) result.first.push_back(*at);
            if (holder != Player::None) result.second += holder == side ? -1 : 1;
        }
    return result;
}

bool isOnFlame(const MatchState& state, BoardCoordinates square) {
    return std::ranges::any_of(state.capturePoints, [&](auto& point) { return rules::square(point) == square; });
}
}

std::vector<gameplay::ai::Choice> chooseAsNewcomer(const rules::Rules& rules, const MatchState& state, Random& random) {
    if (state.phase != wire::MatchPhase::Playing) return gameplay::ai::chooseNext(rules, state, {}, random);
    auto actions = legalActions(rules, state);
    auto side = state.currentPlayer;
    Flames flames(state, flamesToWin(state, side).first);
    const LegalAction* best = nullptr;
    float most = 0;
    for (auto& action : actions) {
        auto* pawn = state.pawn(action.actor);
        if (!pawn) continue;
        float worth = random.value();
        auto* target = state.pawnAt(action.square);    // things are left alone
        if (action.code == RequestCode::AttackPawn && target) worth += 100 - float(target->hitpoints) / 1000;
        else if (action.code == RequestCode::ExecSkill && target) worth += 99;
        else if (action.code == RequestCode::MovePawn && !isOnFlame(state, pawn->coordinates)) {
            int steps = pawn->coordinates.Distance(action.square), cost = rules.gameplay.staminaConstants.attackCost;
            bool strikes = canAct(*pawn) && state.staminaPoints - steps >= cost
                           && std::ranges::any_of(attackTargets(state, *pawn, action.square),
                                                  [](auto& target) { return target.pawn != nullptr; });
            int nearer = flames.steps(pawn->coordinates) - flames.steps(action.square);
            if (flames.steps(action.square) == 0) worth += float(150 - steps);
            else if (strikes) worth += float(50 - steps);
            else if (nearer > 0) worth += float(nearer);
            else continue;
        } else continue;
        if (worth > most) most = worth, best = &action;
    }
    if (!best) return {{RequestCode::EndTurn}};
    return {{best->code, best->request(state)}};
}

Chances Chances::of(const rules::Rules& rules, const MatchState& state) {
    Chances chances;
    const auto side = state.currentPlayer;
    auto& costs = rules.gameplay.staminaConstants;
    auto look = [&](const PawnState& pawn, BoardCoordinates from, int stamina) {
        if (stamina < costs.attackCost || !canAct(pawn)) return;
        for (auto& target : attackTargets(state, pawn, from)) {
            chances.kill |= target.pawn && estimatedDamage(rules, pawn, *target.pawn).amount >= target.pawn->hitpoints;
            chances.siege |= target.pawn && isOnFlame(state, target.coordinates);
        }
        for (auto& target : healTargets(state, pawn, from))
            chances.heal |= target.pawn->hitpoints * 2 <= target.pawn->ref->maxHitpoints;
    };
    for (auto& pawn : state.pawns)
        if (pawn->player() == side && !pawn->isCommander()) look(*pawn, pawn->coordinates, state.staminaPoints);
    const auto open = flamesToWin(state, side).first;
    for (auto& action : legalActions(rules, state)) {
        if (action.code != RequestCode::MovePawn) continue;
        auto& pawn = *state.pawn(action.actor);
        look(pawn, action.square, state.staminaPoints - pawn.coordinates.Distance(action.square) * costs.moveCost);
        chances.flame |= std::ranges::find(open, action.square) != open.end() && !isOnFlame(state, pawn.coordinates);
    }
    return chances;
}

namespace {
bool isAstray(const MatchState& state, const PawnState& pawn) {
    constexpr int far = 4, near = 6;
    if (pawn.isCommander()) return false;
    int friends = 0, opponents = 0;
    for (auto& other : state.pawns) {
        if (other->isCommander() || other->id == pawn.id) continue;
        int distance = pawn.coordinates.Distance(other->coordinates);
        if (other->player() == pawn.player()) friends += distance < far;
        else opponents += distance <= near;
    }
    return !friends && opponents > 1;
}
}

void Endings::count(const rules::Rules& rules, const MatchState& before, const Chances& chances,
                    const MatchState& after) {
    const auto side = before.currentPlayer;
    auto others = [&](const MatchState& state) {
        return std::ranges::count_if(state.pawns, [&](auto& pawn) { return pawn->player() != side; });
    };
    kills.add(chances.kill, others(after) < others(before));
    mercies += Chances::of(rules, after).kill;
    sieges.add(chances.siege, std::ranges::any_of(before.pawns, [&](auto& pawn) {
                   auto* now = after.pawn(pawn->id);
                   return pawn->player() != side && isOnFlame(before, pawn->coordinates)
                          && (!now || now->hitpoints < pawn->hitpoints);
               }));
    strayed +=
        std::ranges::any_of(after.pawns, [&](auto& pawn) { return pawn->player() == side && isAstray(after, *pawn); });
    for (auto& pawn : before.pawns)
        if (pawn->player() != side && !after.pawn(pawn->id)) felled.add(true, isAstray(before, *pawn));
    bool isSomebodyIdle = false;
    for (auto& pawn : after.pawns) {
        if (pawn->player() != side || pawn->isCommander()) continue;
        auto* then = before.pawn(pawn->id);
        bool rested =
            then && then->coordinates == pawn->coordinates && canAct(*pawn) && !isOnFlame(after, pawn->coordinates);
        rests.add(then && !isOnFlame(after, pawn->coordinates), rested);
        auto& turns = restful[pawn->id];
        isSomebodyIdle |= (turns = rested ? turns + 1 : 0) > 2;
    }
    idle += isSomebodyIdle;
    heals.add(chances.heal, std::ranges::any_of(after.pawns, [&](auto& pawn) {
                  auto* then = before.pawn(pawn->id);
                  return pawn->player() == side && then && then->hitpoints < pawn->hitpoints;
              }));
    const bool won = flamesToWin(after, side).first.size() < flamesToWin(before, side).first.size();
    flames.add(chances.flame, won);
    if (std::ranges::count_if(before.pawns, [&](auto& pawn) { return pawn->player() == side; }) < 4)
        lastFlames.add(chances.flame, won);    // one is the commander
    for (auto& pawn : after.pawns)
        if (auto* then = before.pawn(pawn->id); then && pawn->player() == side && isOnFlame(after, pawn->coordinates)
                                                && !isOnFlame(before, then->coordinates))
            arrived.push_back(pawn->id);
    for (auto& pawn : before.pawns)
        if (pawn->player() == side && isOnFlame(before, pawn->coordinates)) {
            auto* now = after.pawnAt(pawn->coordinates);
            bool isOpen = std::ranges::any_of(after.pawns, [&](auto& other) {
                return other->player() != side && !other->isCommander()
                       && other->coordinates.Distance(pawn->coordinates) <= other->ref->maxRange;
            });
            posts.add(true, isOpen && !won && (!now || now->player() != side) && others(after) == others(before));
        }
}

void Endings::countArrivals(const MatchState& after) {
    for (auto& id : std::exchange(arrived, {})) arrivals.add(true, !after.pawn(id));
}

void Endings::countBlow(const MatchState& state, const wire::AttackRequest& blow) {
    auto *attacker = state.pawn(blow.attacker), *target = state.pawn(blow.target);
    if (!attacker || !target) return;
    auto share = [](const PawnState& pawn) { return float(pawn.hitpoints) / float(pawn.ref->maxHitpoints); };
    int choice = 0;
    bool isWorse = false;
    for (auto& other : attackTargets(state, *attacker, attacker->coordinates))
        if (other.pawn && !other.pawn->isCommander()) ++choice, isWorse |= share(*other.pawn) < share(*target);
    blows.add(choice > 1, isWorse);
}

void Endings::count(const rules::Rules& rules, const MatchState& state) {
    ++turns;
    auto [open, behind] = flamesToWin(state, state.currentPlayer);
    Flames flames(state, open);
    bool strikes = false, approaches = false;
    for (auto& action : legalActions(rules, state)) {
        strikes |= action.code == RequestCode::AttackPawn && action.targetType == wire::TargetType::Pawn
                   && state.pawn(action.target)->player() != state.currentPlayer;
        if (behind <= 0 || action.code != RequestCode::MovePawn) continue;
        auto from = state.pawn(action.actor)->coordinates;
        approaches |= !isOnFlame(state, from) && flames.steps(action.square) < flames.steps(from);
    }
    spared += strikes;
    tired += !strikes && std::ranges::any_of(state.pawns, [&](auto& pawn) {
        return pawn->player() == state.currentPlayer && !pawn->isCommander() && canAct(*pawn)
               && std::ranges::any_of(attackTargets(state, *pawn, pawn->coordinates),
                                      [](auto& target) { return target.pawn != nullptr; });
    });
    stoodBack += approaches;
}

// ---- what must always hold ---------------------------------------------------------------------------------------
std::string faultOf(const MatchState& state) {
    auto fault = [](const PawnState& pawn, std::string what) { return fmt::format("{}: {}", pawn.ref->name, what); };
    std::set<std::pair<int, int>> taken;
    for (auto& obstacle : state.obstacles) {
        taken.insert({obstacle.coordinates.row, obstacle.coordinates.column});
        if (auto& left = obstacle.behaviours.destructible; left && left->destroyed()) return "a broken obstacle stands";
    }
    for (auto* pawns : {&state.pawns, &state.ghosts})
        for (auto& pawn : *pawns) {
            if (pawn->hitpoints < 1 || pawn->hitpoints > pawn->ref->maxHitpoints)
                return fault(*pawn, fmt::format("{} of {} hitpoints", pawn->hitpoints, pawn->ref->maxHitpoints));
            if (pawn->range < 0 || pawn->range > pawn->ref->maxRange) return fault(*pawn, "impossible range");
            if (!pawn->isCommander() && !state.onBoard(pawn->coordinates)) return fault(*pawn, "off the board");
            if (!taken.insert({pawn->coordinates.row, pawn->coordinates.column}).second)
                return fault(*pawn, "shares its square " + pawn->coordinates.ToString());
            std::set<wire::StatusEffectType> types;
            for (auto& effect : pawn->statusEffects) {
                if (effect.duration < 1 || effect.duration > effect.maxDuration)
                    return fault(*pawn, "an effect past its end");
                if (effect.type != wire::StatusEffectType::Burn && !types.insert(effect.type).second)
                    return fault(*pawn, "the same effect twice");
            }
            for (auto& skill : pawn->skillStates)
                if (skill.cooldown < 0 || skill.cooldown > skill.maxCooldown)
                    return fault(*pawn, "impossible cooldown");
        }
    for (auto& [side, player] : state.players) {
        std::set<Guid> ids;
        if (player.pickingSlots.size() != 8) return "a side has not eight slots";
        for (auto& slot : player.pickingSlots)
            if (slot.id && (!player.armoryPawn(slot.id) || !ids.insert(slot.id).second))
                return "a slot holds a wrong pawn";
    }
    if (state.staminaPoints < 0) return "stamina below 0";
    return {};
}

// ---- playing -----------------------------------------------------------------------------------------------------
namespace {
/// One pawn of each class, out of any army, for both sides of a match: nobody's are better.
using Cast = std::array<const wire::GameplayPawn*, 4>;
Cast cast(std::span<const rules::Army> armies, Random& dice) {
    Cast all{};
    for (int type = 0; type < 4; ++type) {
        std::vector<const wire::GameplayPawn*> some;
        for (auto& army : armies)
            for (auto& pawn : army.armory)
                if (int(pawn.type) == type) some.push_back(&pawn);
        all[std::size_t(type)] = some.at(std::size_t(dice.range(0, int(some.size()))));
    }
    return all;
}

rules::Army arranged(const rules::Army& from, const Cast& cast, const std::array<int, 4>& counts) {
    rules::Army army{from.rank, {}, from.commander};
    for (std::size_t type = 0; type < 4; ++type)
        army.armory.insert(army.armory.end(), std::size_t(counts[type]), *cast[type]);
    return army;
}
}

const board::DrawnBoard& begin(const Ground& ground, std::uint64_t seed, Random& dice, rules::Match& match,
                               Leaning leaning) {
    auto& board = ground.boards[seed % ground.boards.size()];
    auto first = seed / 2 % 2 ? Player::A : Player::B;
    std::span armies = ground.armies;
    if (leaning.ranks == Ranks::First) {
        auto any = [&](auto& some) { return some[std::size_t(dice.range(0, int(some.size())))]; };
        auto newcomer = any(ground.newcomers), rival = any(ground.firstRivals);
        bool isA = leaning.side == Player::A;
        const server::Challenge challenge{leaning.challenge};
        server::matchTo(rival.armory, newcomer.armory, challenge.share());
        match.Init(beginMatch(match.rules(), board.layout, isA ? newcomer : rival, isA ? rival : newcomer,
                              challenge.rivalBegins() ? wire::Opponent(leaning.side) : first));
        return board;
    }
    if (leaning.ranks != Ranks::All)
        armies = armies.subspan(armies.size() * std::size_t(int(leaning.ranks) - 1) / 3, armies.size() / 3);
    if (leaning.isEqual) {
        auto army = arranged(armies.front(), cast(armies, dice), {2, 2, 2, 2});
        match.Init(beginMatch(match.rules(), board.layout, army, army, first));
        return board;
    }
    if (leaning.side != Player::None) {
        auto type = std::size_t(leaning.type);
        std::array counts{1, 1, 1, 1};
        counts[type] = 4;
        counts[(type + 1 + std::size_t(dice.range(0, 3))) % 4] = 2;    // eight in all
        auto all = cast(armies, dice);
        auto side = [&](Player side) {
            return arranged(armies.front(), all, leaning.side == side ? counts : std::array{2, 2, 2, 2});
        };
        match.Init(beginMatch(match.rules(), board.layout, side(Player::A), side(Player::B), first));
        return board;
    }
    // Two of about the same rank.
    constexpr int apart = 6 * Ground::worlds;
    int one = dice.range(0, int(armies.size())), near = std::min(one + apart, int(armies.size()));
    int other = dice.range(std::max(0, near - 2 * apart), near);
    match.Init(beginMatch(match.rules(), board.layout, armies[std::size_t(one)], armies[std::size_t(other)], first));
    return board;
}

template <class Next> Outcome Simulation::run(std::uint64_t seed, Leaning leaning, Next next) const {
    Random dice(seed);
    rules::Match match(ground.gameplay, dice);
    Outcome outcome{.recording = {seed, leaning, {}}, .board = begin(ground, seed, dice, match, leaning).name};
    if (client) client->begin(match.state());
    server::Deeds deeds;
    std::optional<std::pair<MatchState, Chances>> turn;    // as it began
    auto ahead = Player::None;

    while (auto request = next(match, outcome)) {
        if (!turn && match.state().phase == wire::MatchPhase::Playing)
            turn.emplace(match.state(), Chances::of(match.rules(), match.state()));
        outcome.recording.requests.push_back(*request);
        auto payload = wire::readMatchRequest(request->code, request->payload);
        auto side = match.state().currentPlayer;
        if (request->code == RequestCode::EndTurn && match.state().phase == wire::MatchPhase::Playing) {
            auto& endings = outcome.endings[side == Player::B];
            endings.count(match.rules(), match.state());
            endings.count(match.rules(), turn->first, turn->second, match.state());
            outcome.endings[side == Player::A].countArrivals(match.state());
            turn.reset();
        }
        if (auto* blow = std::get_if<wire::AttackRequest>(&payload))
            outcome.endings[side == Player::B].countBlow(match.state(), *blow);
        auto result = match.Handle(request->code, payload);
        if (watch) watch(match, *request);
        if (!result.isOk()) {
            outcome.fault = fmt::format("refused a legal {}: {}", enumeratorsOf<RequestCode>().name(int(request->code)),
                                        result.error->message);
            break;
        }
        if (match.state().phase == wire::MatchPhase::Playing && request->code != RequestCode::EndTurn)
            ++outcome.actions;
        if (request->code == RequestCode::AttackPawn && !outcome.firstBlow)
            outcome.firstBlow = match.state().turns - outcome.turns;
        if (match.state().phase != wire::MatchPhase::Playing) outcome.turns = match.state().turns;    // of preparing
        if (auto* skill = std::get_if<wire::ExecSkillRequest>(&payload))
            ++outcome.skills[side == Player::B].slot(skill->skill);
        if (outcome.fault = faultOf(match.state()); !outcome.fault.empty()) break;
        if (client) {
            client->hear(result);
            if (outcome.fault = client->differenceTo(match.state()); !outcome.fault.empty()) break;
        }
        auto *a = match.state().commander(Player::A), *b = match.state().commander(Player::B);
        if (a && b && a->hitpoints != b->hitpoints) {
            auto now = a->hitpoints > b->hitpoints ? Player::A : Player::B;
            outcome.swings += ahead != Player::None && ahead != now;
            ahead = now;
        }
        for (auto& response : result.responses)
            if (!std::holds_alternative<wire::MatchResultResponse>(response.data))
                deeds.follow(match.state(), response);
        if (auto* end = std::get_if<wire::MatchResultResponse>(&result.responses.back().data)) {
            outcome.end = {end->winningPlayer, end->reason};
            if (auto* commander = match.state().commander(outcome.end.winner))
                outcome.winnersLoss = commander->ref->maxHitpoints - commander->hitpoints;
            outcome.turns = match.state().turns;
            auto course = match.course();    // nobody looked at a clock
            course.seconds = outcome.minutes() * 60;
            outcome.booked = deeds.outcome(rules::MatchResultService::Create(match.rules(), course, outcome.end));
            break;
        }
        if (outcome.recording.requests.size() > 5000) outcome.fault = "it never ends";
        if (!outcome.fault.empty()) break;
    }

    outcome.turns = match.state().turns;
    for (auto& [side, player] : match.state().players)
        for (auto& slot : player.pickingSlots)
            if (auto* pawn = player.armoryPawn(slot.id)) ++outcome.picked[side == Player::B][int(pawn->type)];
    return outcome;
}

namespace {
/// What nobody may ask: it must be refused and leave no trace.
std::string tryNonsense(rules::Match& match, Random& random) {
    auto& state = match.state();
    auto pawn = [&] { return state.pawns[std::size_t(random.range(0, int(state.pawns.size())))]->id; };
    board::BoardCoordinates far{random.range(-3, 20), INT32_MIN + random.range(0, 20)};
    const std::pair<RequestCode, wire::MatchRequest> all[] = {
        {RequestCode::MovePawn, wire::MovePawnRequest{pawn(), {far}}},
        {RequestCode::MovePawn, wire::MovePawnRequest{pawn(), {}}},
        {RequestCode::AttackPawn, wire::AttackRequest{pawn(), Guid{}, wire::TargetType::Pawn}},
        {RequestCode::ExecSkill, wire::ExecSkillRequest{pawn(), far, SkillType(random.range(0, 400))}},
        {RequestCode::Pick, wire::PickingRequest{pawn()}},
        {RequestCode::MultiPick, wire::MultiPickingRequest{{pawn(), pawn()}}},
        {RequestCode::PlaceGhost, wire::PlaceGhostRequest{pawn(), far}},
        {RequestCode::AttackPawn, {}},
        {RequestCode::Debug, {}}};
    auto& [code, message] = all[random.range(0, int(std::size(all)))];
    auto before = match.save();
    if (match.Handle(code, message).isOk()) return fmt::format("accepted {} {}", int(code), toText(message));
    return match.save() == before ? "" : fmt::format("a refusal of {} changed the match", int(code));
}
}

Outcome Simulation::play(std::uint64_t seed) const {
    Random chance(~seed);
    std::vector<gameplay::ai::Choice> plan;
    return run(seed, leaning, [&](rules::Match& match, Outcome& outcome) -> std::optional<Request> {
        if (chance.range(0, 40) == 0) outcome.fault = tryNonsense(match, chance);
        if (!outcome.fault.empty()) return {};
        if (plan.empty())
            plan = (match.state().currentPlayer == Player::A ? a : b)(match.rules(), match.state(), chance);
        auto [code, message] = std::move(plan.front());
        plan.erase(plan.begin());
        if (auto error = refusal(match.rules(), match.state(), code, message)) {
            outcome.fault = "not allowed, but chosen: " + error->message;
            return {};
        }
        return Request{code, toText(message)};
    });
}

Outcome Simulation::replay(const Recording& recording) const {
    std::size_t at = 0;
    return run(recording.seed, recording.leaning, [&](rules::Match&, Outcome&) -> std::optional<Request> {
        return at < recording.requests.size() ? std::optional(recording.requests[at++]) : std::nullopt;
    });
}

std::string draw(const MatchState& state) {
    auto size = state.layout->boardSize;
    std::vector<std::string> rows(std::size_t(size.row + 2), std::string(std::size_t(size.column), '.'));
    auto put = [&](board::BoardCoordinates c, char letter) {
        rows[std::size_t(c.row)][std::size_t(c.column)] = letter;
    };
    for (auto& point : state.capturePoints)
        if (auto c = rules::square(point)) put(*c, "*ab"[int(point.capturedBy)]);
    for (auto& obstacle : state.obstacles)
        put(obstacle.coordinates, obstacle.behaviours.explosive ? 'o' : obstacle.behaviours.destructible ? '+' : '#');
    for (auto* pawns : {&state.ghosts, &state.pawns})
        for (auto& pawn : *pawns) {
            char letter = "kxmcq?"[int(pawn->type())];
            put(pawn->coordinates, pawn->player() == Player::B ? char(std::toupper(letter)) : letter);
        }
    std::string text;
    for (auto& row : rows) text += row + '\n';
    return text;
}

std::string tell(const MatchState& before, const MatchState& after, const Request& request) {
    auto name = [](const PawnState& pawn) {
        char letter = "kxmcq?"[int(pawn.type())];
        return fmt::format("{}{}", pawn.player() == Player::B ? char(std::toupper(letter)) : letter,
                           pawn.coordinates.ToString());
    };
    auto text =
        fmt::format("  {} ({} left):", enumeratorsOf<RequestCode>().name(int(request.code)), after.staminaPoints);
    for (auto& pawn : before.pawns) {
        auto* then = after.pawn(pawn->id);
        if (!then) text += fmt::format(" {} falls", name(*pawn));
        else if (then->coordinates != pawn->coordinates)
            text += fmt::format(" {} to {}", name(*pawn), then->coordinates.ToString());
        else if (then->hitpoints != pawn->hitpoints)
            text += fmt::format(" {} {} -> {}", name(*pawn), pawn->hitpoints, then->hitpoints);
        if (then && !canAct(*then) && canAct(*pawn)) text += fmt::format(" by {}", name(*pawn));
    }
    return text + '\n';
}

}
