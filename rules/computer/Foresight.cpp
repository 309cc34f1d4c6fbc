#include "rules/computer/Foresight.h"

#include "rules/Functions.h"

namespace tindlewick::gameplay::ai {
using rules::MatchState, wire::Player, wire::RequestCode;

namespace {

bool isWalk(const LegalAction& deed) { return deed.code == RequestCode::MovePawn; }

struct Turn {
    std::vector<LegalAction> deeds;
    std::vector<Choice> choices;    ///< the same as requests
    std::size_t certain = 0;        ///< so many of them: the rest depends on the dice of a blow
    bool isOpen = false;            ///< there was one
    MatchState after;
    float worth = 0;
};

class Foresight {
public:
    Foresight(const rules::Rules& rules, const MatchState& state, const Parameters& parameters, Random& random)
        : _rules{.gameplay = rules.gameplay, .random = _dice, .isCertain = true},
          _state(state),
          _parameters(parameters),
          _weights(parameters.foresight),
          _dice(random.next()) {
        _answer = parameters;
        auto& cares = _answer.punishments;
        for (auto* care : {&cares.sacrifice, &cares.exposure, &cares.alignment}) *care = 0;
        _answer.rewards.rescue = 0;
        _answer.multipliers.dangerAwareness = 0;
    }

    std::vector<Choice> best() {
        auto best = think(0);
        for (int i = 1; i < _weights.turns; ++i)
            if (auto other = think(_weights.variety); other.worth > best.worth) best = std::move(other);
        for (std::size_t i = best.deeds.size(); i-- > 0;)
            if (i < best.deeds.size() && isMereWalk(best, i))
                if (auto other = without(best, i); other.worth >= best.worth) best = std::move(other);

        best.choices.resize(best.certain);
        if (best.choices.empty()) best.choices = wayToFlame();
        if (best.choices.empty()) best.choices.push_back({RequestCode::EndTurn});
        return std::move(best.choices);
    }

private:
    /// While flames burn its commander, a side with nothing better to do gets nearer to them.
    std::vector<Choice> wayToFlame() {
        auto parameters = _parameters;
        parameters.thresholds.badAction = std::numeric_limits<float>::max();
        auto way = AI(_rules, _state, parameters, _dice).Compute();
        return way ? std::vector<Choice>{{way->action.code, way->action.request(_state)}} : std::vector<Choice>{};
    }

    Turn think(float variety) {
        auto parameters = _parameters;
        parameters.selection.randomBonus.max += variety;
        Turn turn{.after = _state};
        play(turn, parameters);
        turn.worth = worthOf(turn);
        return turn;
    }

    void play(Turn& turn, const Parameters& parameters) {
        constexpr std::size_t most = 30;
        while (turn.deeds.size() < most) {
            auto action = AI(_rules, turn.after, parameters, _dice).Compute();
            if (!action || !add(turn, action->action)) return;
            if (action->subAction && !add(turn, *action->subAction)) return;
        }
    }

    bool add(Turn& turn, const LegalAction& deed) {
        Choice choice{deed.code, deed.request(turn.after)};
        if (refusal(_rules, turn.after, choice.code, choice.request)
            || !rules::functionFor(choice.code)(_rules, turn.after, choice.request).isOk())
            return false;
        turn.certain += !turn.isOpen;
        turn.isOpen |= !isWalk(deed);
        turn.deeds.push_back(deed);
        turn.choices.push_back(std::move(choice));
        return true;
    }

    Turn without(const Turn& turn, std::size_t left) {
        Turn other{.after = _state};
        for (std::size_t i = 0; i < turn.deeds.size(); ++i)
            if (i != left && other.after.pawn(turn.deeds[i].actor)) add(other, turn.deeds[i]);
        other.worth = worthOf(other);
        return other;
    }

    /// It leads to no blow: nothing follows, or only another walk that could have begun here.
    static bool isMereWalk(const Turn& turn, std::size_t index) {
        auto& walk = turn.deeds[index];
        auto next = std::find_if(turn.deeds.begin() + std::ptrdiff_t(index) + 1, turn.deeds.end(),
                                 [&](auto& later) { return later.actor == walk.actor; });
        return isWalk(walk) && (next == turn.deeds.end() || isWalk(*next));
    }

    // ---- what is left when the opponent has answered -------------------------------------------------------------
    float worthOf(const Turn& turn) {
        Turn answer{.after = turn.after};
        auto& state = answer.after;
        rules::EndTurn(_rules, state, {});
        if (!isOver(state)) {
            play(answer, _answer);
            rules::EndTurn(_rules, state, {});
        }
        const auto own = _state.currentPlayer;
        float worth = worthOf(state, own) - worthOf(state, wire::Opponent(own));
        for (std::size_t i = 0; i < turn.deeds.size(); ++i)
            if (isMereWalk(turn, i)) worth -= _weights.walk;
        return worth;
    }

    float worthOf(const MatchState& state, Player side) const {
        float worth =
            _weights.flame * float(std::ranges::count(state.capturePoints, side, &board::CapturePoint::capturedBy));
        for (auto& pawn : state.pawns) {
            if (pawn->player() != side) continue;
            const float health = float(pawn->hitpoints) / float(pawn->ref->maxHitpoints);
            if (pawn->isCommander()) worth += _weights.commander * health;
            else
                worth +=
                    _weights.hero + _weights.health * health - _weights.distance * float(stepsToFight(state, *pawn));
        }
        return worth;
    }

    static int stepsToFight(const MatchState& state, const PawnState& pawn) {
        int fewest = INT16_MAX;
        for (auto& other : state.pawns)
            if (other->player() != pawn.player() && !other->isCommander())
                fewest = std::min(fewest, pawn.coordinates.Distance(other->coordinates));
        for (auto& point : state.capturePoints)
            if (auto at = rules::square(point); at && point.capturedBy != pawn.player())
                fewest = std::min(fewest, pawn.coordinates.Distance(*at));
        return fewest == INT16_MAX ? 0 : fewest;
    }

    static bool isOver(const MatchState& state) {
        auto isBeaten = [&](Player side) {
            auto* commander = state.commander(side);
            return !commander || commander->killed() || std::ranges::none_of(state.pawns, [&](auto& pawn) {
                return pawn->player() == side && !pawn->isCommander();
            });
        };
        return isBeaten(Player::A) || isBeaten(Player::B);
    }

    rules::Rules _rules;
    const MatchState& _state;
    const Parameters& _parameters;
    const ForesightGroup& _weights;
    Parameters _answer;    ///< of an opponent who strikes what he can
    Random _dice;          // thinking must not change the match's luck
};

}

std::vector<Choice> bestTurn(const rules::Rules& rules, const MatchState& state, const Parameters& parameters,
                             Random& random) {
    return Foresight(rules, state, parameters, random).best();
}

}
