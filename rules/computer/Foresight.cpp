/*
 * Plans what the side on turn does by playing several whole turns on copies of the match and
 * keeping the one with the highest worth. AI proposes the deeds; add() checks each one, carries it
 * out on Turn::after and notes it both as a deed and as a request. To leave out or change a deed,
 * without() and changed() replay the rest from the untouched _state, since later deeds depend on
 * earlier ones. weigh() lets the opponent answer on a further copy and rates what is left. The
 * result is the requests up to and including the first blow, or a whole peaceful turn closed by
 * EndTurn.
 */
#include "rules/computer/Foresight.h"

#include "rules/Combat.h"
#include "rules/Functions.h"
#include "rules/Paths.h"
#include "rules/Reach.h"
#include "rules/computer/Threats.h"

namespace tindlewick::gameplay::ai {
using rules::MatchState, wire::Player, wire::RequestCode;

namespace {

bool isWalk(const LegalAction& deed) { return deed.code == RequestCode::MovePawn; }

// A turn as it would go. add() keeps deeds, choices and after in step; worth and lost mean
// something only once weigh() has run.
struct Turn {
    std::vector<LegalAction> deeds;
    std::vector<Choice> choices;    ///< the same as requests
    std::size_t certain = 0;        ///< so many of them: the rest depends on the dice of a blow
    bool isOpen = false;            ///< there was one
    MatchState after;
    float worth = 0;
    std::vector<Guid> lost;    ///< who falls by the opponent's answer
};

class Foresight {
public:
    // Takes one number from the match's random to seed _dice; all the trying out then draws from
    // _dice.
    Foresight(const rules::Rules& rules, const MatchState& state, const Parameters& parameters, Random& random)
        : _rules{.gameplay = rules.gameplay, .random = _dice, .isCertain = true},
          _state(state),
          _parameters(parameters),
          _weights(parameters.foresight),
          _dice(random.next()) {
        constexpr float ofThoseBehind = 0.4f;
        const auto side = state.currentPlayer;
        auto held = [&](Player by) {
            return std::ranges::count(state.capturePoints, by, &board::CapturePoint::capturedBy);
        };
        // The share of hitpoints the commander has left, cut to 0.4 of it when the side holds
        // fewer points than its opponent. At 15 of 30 and behind, that is 0.5 * 0.4 = 0.2, so
        // danger counts for a fifth. Without a commander it stays 1.
        if (auto* commander = state.commander(side))
            _patience = float(commander->hitpoints) / float(commander->ref->maxHitpoints)
                        * (held(side) < held(wire::Opponent(side)) ? ofThoseBehind : 1);
        // The opponent is expected to strike without regard for his own pawns, so what would hold
        // him back is set to 0 and felling outweighs the rest.
        _answer = parameters;
        auto& cares = _answer.punishments;
        for (auto* care : {&cares.sacrifice, &cares.exposure, &cares.alignment}) *care = 0;
        _answer.rewards.rescue = 0;
        constexpr float hunt = 300;    // more than any flame is worth to him
        _answer.rewards.felling = _answer.rewards.teamwork = hunt;
        _answer.multipliers.dangerAwareness = 0;
        _advance = parameters;
        _advance.punishments.alignment = _advance.rewards.reclaim = _advance.multipliers.dangerAwareness = 0;
    }

    // Only a strictly higher worth replaces the best turn, so on a tie the earlier candidate
    // stays. The first one is played without added variety.
    std::vector<Choice> best() {
        auto best = think(0);
        weigh(best);
        for (int i = 1; i < _weights.turns; ++i)
            if (auto other = think(_weights.variety, i); !isSame(other, best))
                if (weigh(other); other.worth > best.worth) best = std::move(other);
        // The careful version may give up blows for safer places. It is secured again after
        // advance(), which may just have led somebody into danger, and has to win by its worth
        // like the others.
        if (_weights.caution > 0) {
            auto careful = best;
            secure(careful, true);
            advance(careful);
            secure(careful, true);
            if (!isSame(careful, best))
                if (weigh(careful); careful.worth > best.worth) best = std::move(careful);
        }
        best = direct(std::move(best));
        std::vector<Guid> staying;
        // Tries the turn without each walk that leads to no blow and either brings nobody nearer
        // or ends with the walker's fall. On equal worth the walk goes.
        for (std::size_t i = best.deeds.size(); i-- > 0;) {
            // The bound is checked again because without() can drop more than one deed, when later
            // ones relied on the walk that was left out.
            if (i >= best.deeds.size() || !isMereWalk(best, i)) continue;
            const auto walker = best.deeds[i].actor;
            const bool isLost = std::ranges::find(best.lost, walker) != best.lost.end();
            if (isNearer(best.deeds[i]) && !isLost) continue;
            auto other = without(best, i);
            if (weigh(other); other.worth < best.worth) continue;
            best = std::move(other);
            // Otherwise the advance() below could send him straight back to where he falls.
            if (isLost) staying.push_back(walker);
        }
        advance(best, staying);
        // What follows the first blow was planned on one outcome of it, so those requests are cut
        // and no EndTurn is sent.
        if (best.isOpen) {
            best = blowsFirst(std::move(best));
            best.choices.resize(best.certain);
        } else {
            // Without a blow the whole turn can be sent. EndTurn goes into choices alone, so from
            // here on they are one longer than deeds.
            approachFlames(best);
            best = direct(std::move(best));
            secure(best);
            best.choices.push_back({RequestCode::EndTurn});
        }
        return std::move(best.choices);
    }

private:
    /// While flames burn its commander, a side with nothing better to do gets nearer to them.
    void approachFlames(Turn& turn) {
        // With this threshold at its maximum, actions that would otherwise count as too poor are
        // accepted. Of each only the first part is added, not its subAction.
        auto parameters = _parameters;
        parameters.thresholds.badAction = std::numeric_limits<float>::max();
        while (turn.after.staminaPoints > 0 && !isOver(turn.after)) {
            auto way = AI(_rules, turn.after, parameters, _dice, false).Compute();
            if (!way || !add(turn, way->action)) return;
        }
    }

    /// Whoever walks twice goes there at once.
    Turn direct(Turn turn) {
        // Goes from the back so that a removal leaves the earlier indexes valid. A walk goes only
        // if exactly one deed is missing afterwards, which means that all the others still worked
        // without it.
        for (std::size_t i = turn.deeds.size(); i-- > 0;)
            if (isHalfWay(turn, i))
                if (auto other = without(turn, i); other.deeds.size() + 1 == turn.deeds.size()) {
                    // The pawns end up in the same places, so the worth is taken over instead of
                    // weighing again.
                    other.worth = turn.worth;
                    turn = std::move(other);
                }
        return turn;
    }

    /// Who only comes nearer waits until it is known what the first blow did, unless he stands in its way.
    Turn blowsFirst(Turn turn) {
        // Only walks before the first blow matter here, as the later ones are cut anyway. certain
        // shrinks with each removal, hence the second check. Walks onto flames stay, and so does a
        // walk without which another deed would be refused.
        for (std::size_t i = turn.certain; i-- > 0;)
            if (i < turn.certain && isMereWalk(turn, i) && !isFlame(turn.deeds[i].square))
                if (auto other = without(turn, i); other.deeds.size() + 1 == turn.deeds.size()) turn = std::move(other);
        return turn;
    }

    // A point without a square matches nothing.
    bool isFlame(board::BoardCoordinates square) const {
        return std::ranges::any_of(_state.capturePoints, [&](auto& point) { return rules::square(point) == square; });
    }

    // Order counts: the same deeds in another order make a different turn.
    static bool isSame(const Turn& a, const Turn& b) {
        return std::ranges::equal(a.deeds, b.deeds, [](auto& one, auto& other) {
            return one.code == other.code && one.actor == other.actor && one.square == other.square
                   && one.skill == other.skill;
        });
    }

    /// Every third takes flames at any price: chance alone would seldom find out whether that pays.
    Turn think(float variety, int index = 0) {
        // For index 2, 5, 8 and so on, taking points is worth four times as much, and secure() is
        // left out because it could lead the takers away again. The changes are made to a copy, so
        // weigh() rates these turns by the usual weights.
        auto parameters = _parameters;
        parameters.selection.randomBonus.max += variety;
        Turn turn{.after = _state};
        if (index % 3 == 2) {
            constexpr float price = 4;
            parameters.rewards.captureNeutralCapturePoint *= price;
            parameters.rewards.captureOpponentCapturePoint *= price;
        }
        play(turn, parameters);
        advance(turn);
        if (index % 3 != 2) secure(turn);
        return turn;
    }

    /// Where somebody ends his turn instead.
    struct Change {
        Guid walker;
        board::BoardCoordinates from, to;
        bool strikes;    ///< as he would have
        int stamina;     ///< more than before
    };

    /// Whoever would fall ends his turn elsewhere if he can strike as well from there; the careful rather don't strike.
    void secure(Turn& turn, bool isCareful = false) {
        // Heroes are dealt with one after another. Each new place and the stamina it takes are
        // noted at once, so the next hero sees squares and stamina as they would then be. If the
        // replay refuses any part, the turn stays as it was.
        if (_weights.caution <= 0 || isOver(turn.after)) return;
        Threats threats(_rules, turn.after, _state.currentPlayer);
        std::vector<Change> changes;
        int stamina = turn.after.staminaPoints;
        for (std::size_t i = 0; i < threats.heroes().size(); ++i)
            if (threats.dangerOf(i) > 0)
                if (auto change = saferPlace(turn, threats, i, stamina, isCareful)) {
                    threats.heroes()[i].at = change->to;
                    stamina -= change->stamina;
                    changes.push_back(*change);
                }
        if (!changes.empty())
            if (auto other = changed(turn, changes)) turn = std::move(*other);
    }

    // Looks for a place worth more than his present one. `then` is the pawn at the start of the
    // turn, `pawn` the same one at its end. Nobody is moved who couldn't move at the start or
    // whose last deed other than a walk was no attack.
    std::optional<Change> saferPlace(const Turn& turn, Threats& threats, std::size_t index, int stamina,
                                     bool isCareful) const {
        constexpr float perStriker = 0.02f, vanguard = 0.5f, least = 0.2f;
        auto& after = turn.after;
        auto& hero = threats.heroes()[index];
        auto& pawn = *hero.pawn;
        auto& then = *_state.pawn(pawn.id);
        const LegalAction* blow = nullptr;
        for (auto& deed : turn.deeds)
            if (deed.actor == pawn.id && !isWalk(deed)) blow = &deed;
        if (!canMove(then) || (blow && blow->code != RequestCode::AttackPawn)) return {};

        auto* target = blow ? after.pawn(blow->target) : nullptr;
        // What giving up the blow costs: nothing without a blow, otherwise the damage as a share
        // of the target's full hitpoints. 6 damage to somebody with 20 gives 0.3. A target that is
        // no longer in `after` was felled, which counts 2.
        const float harm =
            !blow ? 0
            : target
                ? std::min(1.f, float(estimatedDamage(_rules, then, *target).amount) / float(target->ref->maxHitpoints))
                : 2;    // he falls
        const bool isCaster = pawn.type() == PawnType::Mage || pawn.type() == PawnType::Cleric;
        int front = 0;    // the steps that the first of his friends has to go
        // For pawns other than mages and clerics front stays 0, so the vanguard deduction in
        // worth() never applies to them.
        for (auto& other : threats.heroes())
            if (int steps = stepsToFight(after, *other.pawn, other.at); isCaster && &other != &hero)
                front = front ? std::min(front, steps) : steps;
        // Moves the hero to the square before asking about danger, which is why his place has to
        // be put back after the search. A flame counts half where he is in danger.
        auto worth = [&](board::BoardCoordinates at) {
            hero.at = at;
            const int steps = stepsToFight(after, pawn, at);
            const float danger = _patience * threats.dangerOf(index);
            const float flame = isFlame(at) ? _weights.flame * (danger > 0 ? 0.5f : 1) : 0;
            return flame - danger - (steps < front ? vanguard : 0) - perStriker * float(threats.strikersAt(at))
                   - _weights.distance * float(steps);
        };
        // The new walk replaces the old one, so steps already taken can be spent anew. With a
        // moveCost of 1, a range that fell from 4 to 2 and 1 stamina left, he can go min(4, 1 + 2)
        // = 3 steps from his first square. That costs 1 more than before; staying there gives 2
        // back, as a negative amount. The minimum of 1 avoids a division by zero.
        const int moveCost = std::max(_rules.gameplay.staminaConstants.moveCost, 1), walked = then.range - pawn.range;
        board::DistanceField way(after.layout->boardSize.AddRows(2), obstructions(after, pawn), then.coordinates,
                                 std::min(then.range, stamina / moveCost + walked));
        auto squares = way.reached();
        // Not walking at all is a choice too; changed() then sends no walk for him.
        squares.push_back(then.coordinates);
        // A change has to gain more than 0.2, so that nobody is moved for a trifle. If it gives up
        // a blow, it has to make up for the harm as well.
        float most = worth(pawn.coordinates) + least;
        std::optional<Change> best;
        for (auto at : squares) {
            const bool isTaken =
                std::ranges::any_of(threats.heroes(), [&](auto& other) { return &other != &hero && other.at == at; });
            const bool strikes = blow && canStrike(after, pawn, at, *blow);
            // Unless careful, a pawn with a blow only considers squares from which the blow still
            // works.
            if (isTaken || (blow && !strikes && !isCareful)) continue;
            if (float value = worth(at) - (strikes ? 0 : harm); value > most)
                most = value,
                best = {pawn.id, then.coordinates, at, strikes, (std::max(way.steps(at), 0) - walked) * moveCost};
        }
        // Back to where he stands; the caller moves him if it accepts the change.
        hero.at = pawn.coordinates;
        return best;
    }

    // Replays the turn from the start with the new places. Who still strikes walks right before
    // his blow; who doesn't loses all his deeds and walks at the end. One refusal discards the
    // whole attempt.
    std::optional<Turn> changed(const Turn& turn, std::span<const Change> changes) {
        Turn other{.after = _state};
        auto walk = [&](const Change& change) {
            return change.from == change.to
                   || add(other, {.code = RequestCode::MovePawn, .actor = change.walker, .square = change.to});
        };
        for (auto& deed : turn.deeds) {
            auto change = std::ranges::find(changes, deed.actor, &Change::walker);
            const bool isKept = change == changes.end();
            if (!isKept && (isWalk(deed) || !change->strikes)) continue;
            if ((!isKept && !walk(*change)) || !add(other, deed)) return {};
        }
        for (auto& change : changes)    // once the others have made room
            if (!change.strikes && !walk(change)) return {};
        return other;
    }

    /// With nobody of his own side in the way of a blow that goes through several.
    static bool canStrike(const MatchState& state, const PawnState& pawn, board::BoardCoordinates from,
                          const LegalAction& blow) {
        std::vector<board::BoardCoordinates> things;
        for (auto& thing : state.obstacles) things.push_back(thing.coordinates);
        auto& space = board::attackSpace(pawn.type());
        return space.IsValid(from, blow.square, things)
               && std::ranges::none_of(space.GetTargetCoordinates(from, blow.square), [&](auto at) {
                      // The pawn himself doesn't count, because in this state he may still stand
                      // on his old square in the line of the blow.
                      auto* other = state.pawnAt(at);
                      return other && other->id != pawn.id && other->player() == pawn.player() && at != blow.square;
                  });
    }

    // Sends pawns nearer one walk at a time, looking at the match afresh after each, until stamina
    // runs out, nobody is left to send or a walk is refused.
    void advance(Turn& turn, std::span<const Guid> staying = {}) {
        while (turn.after.staminaPoints > 0 && !isOver(turn.after)) {
            auto walk = AI(_rules, turn.after, _advance, _dice, false).Advance(staying);
            if (!walk || !add(turn, *walk)) return;
        }
    }

    void play(Turn& turn, const Parameters& parameters) {
        constexpr std::size_t most = 30;
        // A limit against endless play. It is checked before an action and its follow-up, so 29
        // deeds can still become 31.
        while (turn.deeds.size() < most) {
            auto action = AI(_rules, turn.after, parameters, _dice, false).Compute();
            if (!action || !add(turn, action->action)) return;
            if (action->subAction && !add(turn, *action->subAction)) return;
        }
    }

    // The single way into a turn. On false neither deeds nor choices have grown, and callers treat
    // that as the end of their attempt or skip the deed.
    bool add(Turn& turn, const LegalAction& deed) {
        if (!turn.after.pawn(deed.actor)) return false;    // a blast felled him
        // The request is built before the deed is carried out, from the state in which the deed is
        // to happen.
        Choice choice{deed.code, deed.request(turn.after)};
        if (refusal(_rules, turn.after, choice.code, choice.request)
            || !rules::functionFor(choice.code)(_rules, turn.after, choice.request).isOk())
            return false;
        // Counted before isOpen changes, so the first blow itself is included: walk, walk, blow,
        // walk gives 3.
        turn.certain += !turn.isOpen;
        turn.isOpen |= !isWalk(deed);
        turn.deeds.push_back(deed);
        turn.choices.push_back(std::move(choice));
        return true;
    }

    // Deeds that no longer work drop out silently, so callers who need all the others compare the
    // sizes. The result has not been weighed: worth is 0 and lost is empty.
    Turn without(const Turn& turn, std::size_t left) {
        Turn other{.after = _state};
        for (std::size_t i = 0; i < turn.deeds.size(); ++i)
            if (i != left && other.after.pawn(turn.deeds[i].actor)) add(other, turn.deeds[i]);
        return other;
    }

    /// He walks on from there, as he could have at once.
    static bool isHalfWay(const Turn& turn, std::size_t index) {
        auto& walk = turn.deeds[index];
        auto next = std::find_if(turn.deeds.begin() + std::ptrdiff_t(index) + 1, turn.deeds.end(),
                                 [&](auto& later) { return later.actor == walk.actor; });
        return isWalk(walk) && next != turn.deeds.end() && isWalk(*next);
    }

    /// It leads to no blow: nothing follows, or only another walk that could have begun here.
    static bool isMereWalk(const Turn& turn, std::size_t index) {
        auto& walk = turn.deeds[index];
        auto next = std::find_if(turn.deeds.begin() + std::ptrdiff_t(index) + 1, turn.deeds.end(),
                                 [&](auto& later) { return later.actor == walk.actor; });
        return isWalk(walk) && (next == turn.deeds.end() || isWalk(*next));
    }

    bool isNearer(const LegalAction& walk) const { return isNearer(*_state.pawn(walk.actor), walk.square); }
    // Measured from where he stood when the turn began, not from an earlier walk in it.
    bool isNearer(const PawnState& pawn, board::BoardCoordinates to) const {
        return stepsToFight(_state, pawn, to) < stepsToFight(_state, pawn, pawn.coordinates);
    }

    /// Away from the flames, he has neither done anything nor come nearer.
    bool isResting(const PawnState& pawn, const MatchState& after) const {
        constexpr int near = 7;    // there he waits for others to come into his reach
        auto* then = after.pawn(pawn.id);
        return then && canAct(*then) && !isFlame(then->coordinates) && !isNearer(pawn, then->coordinates)
               && stepsToFight(after, *then, then->coordinates) > near;
    }

    // ---- what is left when the opponent has answered -------------------------------------------------------------
    void weigh(Turn& turn) {
        // Plays the opponent's turn on a copy, so turn.after stays as the side left it. Both turns
        // are ended, so that what the end of a turn brings is part of the result; if the first
        // ending decides the match, there is no answer.
        Turn answer{.after = turn.after};
        auto& state = answer.after;
        rules::EndTurn(_rules, state, {});
        if (!isOver(state)) {
            play(answer, _answer);
            rules::EndTurn(_rules, state, {});
        }
        const auto own = _state.currentPlayer;
        // Whoever was there before the answer and is missing after it has fallen.
        for (auto& pawn : turn.after.pawns)
            if (pawn->player() == own && !state.pawn(pawn->id)) turn.lost.push_back(pawn->id);
        float worth = worthOf(state, own) - worthOf(state, wire::Opponent(own));
        constexpr float match = 100;    // more than all else together
        // If both sides are beaten, the two cancel out.
        worth += match * float(isBeaten(state, wire::Opponent(own)) - isBeaten(state, own));
        // Only those count who were due and able to act when the turn began.
        worth -= _weights.rest * float(std::ranges::count_if(_state.pawns, [&](auto& pawn) {
                     return pawn->player() == own && !pawn->isCommander() && canAct(*pawn) && isDue(_state, *pawn)
                            && isResting(*pawn, turn.after);
                 }));
        for (std::size_t i = 0; i < turn.deeds.size(); ++i)
            if (isMereWalk(turn, i)) worth += isNearer(turn.deeds[i]) ? _weights.walk : -_weights.walk;
        // The answer above is just one of many possible ones. This deducts for the danger in the
        // position itself, less so the lower _patience is.
        if (_weights.caution > 0 && !isOver(turn.after))
            worth -= _weights.caution * _patience * Threats(_rules, turn.after, own).peril();
        turn.worth = worth;
    }

    float worthOf(const MatchState& state, Player side) const {
        constexpr float open = 0.4f;    // of what a flame is worth on which he still stands
        float worth = 0;
        for (auto& point : state.capturePoints)
            if (auto at = rules::square(point); at && point.capturedBy == side)
                worth += _weights.flame * (state.pawnAt(*at) ? 1 : open);
        for (auto& pawn : state.pawns) {
            if (pawn->player() != side) continue;
            const float health = float(pawn->hitpoints) / float(pawn->ref->maxHitpoints);
            // The logarithm makes each lost hitpoint dearer the fewer are left: falling from 100%
            // to 90% costs about 0.11, from 30% to 20% about 0.41, times the weight. The floor of
            // 0.01 avoids the logarithm of zero.
            if (pawn->isCommander()) worth += _weights.commander * std::log(std::max(health, 0.01f));
            else
                worth += _weights.hero + _weights.health * health
                         - _weights.distance * float(stepsToFight(state, *pawn, pawn->coordinates));
        }
        return worth;
    }

    // The distance to the nearest opponent other than the commander, or to the nearest point his
    // side doesn't hold. It takes no account of obstacles or pawns in between and is 0 when there
    // is nothing to go to.
    static int stepsToFight(const MatchState& state, const PawnState& pawn, board::BoardCoordinates from) {
        int fewest = INT16_MAX;
        for (auto& other : state.pawns)
            if (other->player() != pawn.player() && !other->isCommander())
                fewest = std::min(fewest, from.Distance(other->coordinates));
        for (auto& point : state.capturePoints)
            if (auto at = rules::square(point); at && point.capturedBy != pawn.player())
                fewest = std::min(fewest, from.Distance(*at));
        return fewest == INT16_MAX ? 0 : fewest;
    }

    // A side is also beaten when only its commander is left.
    static bool isBeaten(const MatchState& state, Player side) {
        auto* commander = state.commander(side);
        return !commander || commander->killed() || std::ranges::none_of(state.pawns, [&](auto& pawn) {
            return pawn->player() == side && !pawn->isCommander();
        });
    }
    static bool isOver(const MatchState& state) { return isBeaten(state, Player::A) || isBeaten(state, Player::B); }

    float _patience = 1;    ///< the less, the more flames burn his commander: then he takes risks
    rules::Rules _rules;
    // This and the two below refer to the caller's objects, which have to outlive the Foresight;
    // bestTurn() uses it up within one expression.
    const MatchState& _state;
    const Parameters& _parameters;
    const ForesightGroup& _weights;
    Parameters _answer;     ///< of an opponent who strikes what he can
    Parameters _advance;    ///< without what a mere walk doesn't ask for
    Random _dice;           // thinking must not change the match's luck
};

}

// Leaves the match as it is: the caller has to carry out the choices. After a turn cut at its
// first blow, he can ask again with the new state.
std::vector<Choice> bestTurn(const rules::Rules& rules, const MatchState& state, const Parameters& parameters,
                             Random& random) {
    return Foresight(rules, state, parameters, random).best();
}

}
