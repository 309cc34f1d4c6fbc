/*
 * Plays a match from its seed to its end, one request after another, and gathers what is to be
 * told of it. The loop in run asks a callable for the next request; play gets it from the two
 * choosers, replay from a recording. What needs the state as it was is counted before the rules
 * handle the request, the rest after. The loop stops at a fault, at the match's result, or when no
 * request comes.
 */
#include "tools/simulation/Simulation.h"

#include "engine/base/Json.h"
#include "server/rooms/Deeds.h"
#include "tools/simulation/Faults.h"

#include <ctime>

namespace tindlewick::simulation {
using board::BoardCoordinates;
using rules::MatchState, rules::PawnState, rules::LegalAction;
using wire::RequestCode;

/// None for a barrel: its blast may reach somebody.
static const PawnState* whoStrikesThing(const MatchState& state, const wire::MatchRequest& request) {
    // Null if no such obstacle stands there or it explodes; requests that are neither a blow nor a
    // skill have no striker either.
    auto striker = [&](auto* obstacle, const Guid& id) {
        return obstacle && !obstacle->behaviours.explosive ? state.pawn(id) : nullptr;
    };
    if (auto* blow = std::get_if<wire::AttackRequest>(&request))
        return striker(state.obstacle(blow->target), blow->attacker);
    if (auto* skill = std::get_if<wire::ExecSkillRequest>(&request))
        return striker(state.obstacleAt(skill->target), skill->executor);
    return nullptr;
}

/// Of this thread, in milliseconds: others may be busy too.
static double processorTime() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

// The callable sees the match and the outcome: it stops the run by returning nothing, and may
// leave a fault in the outcome first.
template <class Next> Outcome Simulation::run(std::uint64_t seed, Leaning leaning, Next next) const {
    Random dice(seed);
    rules::Match match(ground.gameplay, dice);
    Outcome outcome{.recording = {seed, leaning, {}}, .board = begin(ground, seed, dice, match, leaning).name};
    if (client) client->begin(match.state());
    server::Deeds deeds;
    std::optional<std::pair<MatchState, Chances>> turn;    // as it began
    auto ahead = Player::None;

    while (auto request = next(match, outcome)) {
        if (match.state().phase == wire::MatchPhase::Playing && outcome.begins == Player::None)
            outcome.begins = match.state().currentPlayer;
        // Filled with the first request of a turn in play and emptied with EndTurn, so every
        // EndTurn counted below finds it set.
        if (!turn && match.state().phase == wire::MatchPhase::Playing)
            turn.emplace(match.state(), Chances::of(match.rules(), match.state()));
        // Before it is handled, so that a request that breaks a rule is the last one recorded and
        // a replay gets to it.
        outcome.recording.requests.push_back(*request);
        auto payload = wire::readMatchRequest(request->code, request->payload);
        // Kept from before, as handling EndTurn may hand the turn to the other player; the skills
        // below still count for who used them.
        auto side = match.state().currentPlayer;
        if (request->code == RequestCode::EndTurn && match.state().phase == wire::MatchPhase::Playing) {
            // False is index 0, side A, and true is 1, side B; comparing with Player::A therefore
            // picks the opponent of the side that ends its turn.
            auto& endings = outcome.endings[side == Player::B];
            endings.count(match.rules(), match.state());
            endings.count(match.rules(), turn->first, turn->second, match.state());
            outcome.endings[side == Player::A].countArrivals(match.state());
            outcome.follies[side == Player::B].count(match.rules(), turn->first, match.state());
            outcome.follies[side == Player::A].countLosses(match.state());
            turn.reset();
        }
        if (auto* blow = std::get_if<wire::AttackRequest>(&payload)) {
            outcome.endings[side == Player::B].countBlow(match.state(), *blow);
            outcome.follies[side == Player::B].strikes(blow->target);
        }
        if (auto* striker = whoStrikesThing(match.state(), payload))
            outcome.follies[side == Player::B].strikesThing(striker->id);
        auto result = match.Handle(request->code, payload);
        if (watch) watch(match, *request);
        if (!result.isOk()) {
            outcome.fault = fmt::format("refused a legal {}: {}", enumeratorsOf<RequestCode>().name(int(request->code)),
                                        result.error->message);
            break;
        }
        if (match.state().phase == wire::MatchPhase::Playing && request->code != RequestCode::EndTurn)
            ++outcome.actions;
        // During play, outcome.turns still holds the turns of preparing: with 2 of those, a blow
        // in turn 5 gives 3. This must come before the next line, where a blow that ends the match
        // would overwrite them.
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
        for (auto [commander, isBurned] : {std::pair(a, &outcome.isBurned[0]), {b, &outcome.isBurned[1]}})
            *isBurned |= !commander || !commander->fullHealth();
        // Equal commanders leave the lead where it was: from 900:1000 over 900:900 to 900:850 is
        // one swing, and the first lead is none.
        if (a && b && a->hitpoints != b->hitpoints) {
            auto now = a->hitpoints > b->hitpoints ? Player::A : Player::B;
            outcome.swings += ahead != Player::None && ahead != now;
            ahead = now;
        }
        if (a && b && request->code == RequestCode::EndTurn && match.state().phase == wire::MatchPhase::Playing)
            outcome.leads.push_back(a->hitpoints - b->hitpoints);
        for (auto& response : result.responses)
            if (!std::holds_alternative<wire::MatchResultResponse>(response.data))
                deeds.follow(match.state(), response);
        if (auto* end = std::get_if<wire::MatchResultResponse>(&result.responses.back().data)) {
            outcome.end = {end->winningPlayer, end->reason};
            if (auto* commander = match.state().commander(outcome.end.winner))
                outcome.winnersLoss = commander->ref->maxHitpoints - commander->hitpoints;
            outcome.turns = match.state().turns;
            auto course = match.course();    // nobody looked at a clock
            // Needs the turns set above: 20 turns and 60 actions make 390 seconds.
            course.seconds = outcome.minutes() * 60;
            outcome.booked = deeds.outcome(rules::MatchResultService::Create(match.rules(), course, outcome.end));
            break;
        }
        if (outcome.recording.requests.size() > 5000) outcome.fault = "it never ends";
        if (!outcome.fault.empty()) break;
    }

    outcome.turns = match.state().turns;
    for (auto& pawn : match.state().fallen) outcome.lost[pawn->player() == wire::Player::B] += !pawn->isCommander();
    for (auto& [side, player] : match.state().players)
        for (auto& slot : player.pickingSlots)
            if (auto* pawn = player.armoryPawn(slot.id)) ++outcome.picked[side == Player::B][int(pawn->type)];
    return outcome;
}

Outcome Simulation::play(std::uint64_t seed) const {
    // A stream apart from the dice of run: what the choosers draw doesn't shift them, so a replay,
    // which asks no chooser, rolls the same.
    Random chance(~seed);
    std::vector<gameplay::ai::Choice> plan;
    return run(seed, leaning, [&](rules::Match& match, Outcome& outcome) -> std::optional<Request> {
        if (chance.range(0, 40) == 0) outcome.fault = tryNonsense(match, chance);
        if (!outcome.fault.empty()) return {};
        // A chooser may plan several requests ahead, and must return at least one; it is asked
        // again when they are used up.
        if (plan.empty()) {
            const auto side = match.state().currentPlayer;
            const double begun = processorTime();
            plan = (side == Player::A ? a : b)(match.rules(), match.state(), chance);
            outcome.thought[side == Player::B] += processorTime() - begun;
        }
        auto [code, message] = std::move(plan.front());
        plan.erase(plan.begin());
        // The earlier steps of a plan have changed the state since it was made, so each is tested
        // just before it is played.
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

}
