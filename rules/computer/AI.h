#pragma once

#include "rules/CoordinateSpace.h"
#include "rules/LegalActions.h"
#include "rules/Paths.h"
#include "rules/computer/Heatmap.h"
#include "rules/computer/Parameters.h"
#include "rules/computer/Score.h"

// How the computer plays a side. It reads the state of a match and needs no board, so the server's rooms, a match on
// the device and simulations share it.
namespace tindlewick::gameplay::ai {

using rules::LegalAction, rules::PawnState;

struct AIAction {
    LegalAction action;
    std::optional<LegalAction> subAction{};    ///< from where the action leads: a move's blow
    Score score{};
    int stamina = 0;    ///< that steps and blows cost

    AIAction WithSubAction(const AIAction& other) const;
};

/// Nobody remembers who stood idle. By turns, everybody is asked whether he has something to do.
bool isDue(const rules::MatchState& state, const PawnState& pawn);

/// One look at a match for the side on turn, which is being played.
class AI {
public:
    /// Scores that nobody reads need no history.
    AI(const rules::Rules& rules, const rules::MatchState& state, const Parameters& parameters, Random& random,
       bool isTold = true);

    /// None when nothing is worth doing.
    std::optional<AIAction> Compute();
    /// Somebody who has done nothing comes nearer to an opponent or a flame, the farthest first, but for these.
    std::optional<LegalAction> Advance(std::span<const Guid> staying = {}) const;
    /// What a pawn could do, best first.
    std::vector<AIAction> ComputeActions(const PawnState& pawn) const;
    const Heatmap& heatmap() const { return _heatmap; }

private:
    using Square = board::BoardCoordinates;

    void GenerateHeatmap();
    void findGoals();
    void findRunner();
    /// … if he has more steps to go than these.
    std::optional<LegalAction> advanceTo(std::span<const board::DistanceField> ways, int near,
                                         std::span<const Guid> staying) const;
    std::vector<AIAction> ComputeMoveActions(const PawnState& mover) const;
    std::vector<AIAction> ComputeAttackActions(const PawnState& attacker, Square origin) const;
    std::vector<AIAction> ComputeHealActions(const PawnState& healer, Square origin) const;
    std::vector<AIAction> ComputeSkillActions(const PawnState& pawn) const;
    bool isOfUse(const AIAction& action, const PawnState& pawn) const;    ///< to a side whose pawn is due
    void ScoreMoveAction(AIAction& candidate, const PawnState& mover, int stamina) const;
    void ScoreAttackAction(AIAction& candidate, const PawnState& attacker, const PawnState& target,
                           Square origin) const;
    void ScoreHealAction(AIAction& candidate, const PawnState& healer, const PawnState& target) const;
    void ScoreSkillAction(AIAction& candidate, const PawnState& pawn) const;
    void ScoreHits(Score& score, const wire::Attack& attack) const;    ///< and what they set off
    std::optional<AIAction> Select(std::vector<AIAction> actions) const;
    void joinForces(std::vector<AIAction>& actions) const;    ///< against whom several can fell this turn
    std::optional<AIAction> approach(const std::vector<AIAction>& actions) const;

    int damageTo(const PawnState& attacker, const PawnState& target, int distance = 0) const;
    int stepsToGoal(Square from) const;     ///< 0 when there is none to reach
    int stepsToFight(Square from) const;    ///< to the nearest opponent
    /// Whoever stands on this point has to stay. A side that is behind spares him where no opponent can come next turn.
    bool isNeededAt(Square square) const;
    const board::CapturePoint* capturePointAt(Square square) const;
    const board::DistanceField& wayOf(const PawnState& pawn) const;    ///< in his next turn
    /// The stamina with which a pawn can strike somebody there in the next turn of his side; none if he can't.
    std::optional<int> costToStrike(const PawnState& attacker, Square square) const;
    bool isDoomedAt(const PawnState& pawn, Square square) const;    ///< opponents can fell him there next turn
    bool saves(int heal, const PawnState& pawn) const;              ///< from the worst blow of the next turn
    bool isAloneAt(const PawnState& pawn, Square square) const;     ///< hardly a friend can strike back there
    bool isLast(const PawnState& pawn) const;                       ///< of his side
    bool isInFront(const PawnState& pawn, Square square) const;     ///< nearer to opponents than all his friends
    /// How many friends opponents can catch next turn by a blow that goes through both.
    int friendsInLine(const PawnState& pawn, Square square) const;
    bool isStruckThrough(Square nearer, Square farther) const;
    void findLineStrikers();
    void findStrikers();
    /// How many more opponents can strike him there next turn than he and the friends near him are.
    int exposureAt(const PawnState& pawn, Square square) const;
    /// Opponents beside him whom he can't strike from there.
    int helplessAt(const PawnState& pawn, Square square) const;
    float costToLeave(Square square) const;
    wire::Player player() const { return _state.currentPlayer; }

    rules::Rules _rules;    // with dice of its own: thinking must not change the match's luck
    const rules::MatchState& _state;
    const Parameters& _parameters;
    const bool _isTold;
    std::vector<const PawnState*> _opponentPawns;
    Square _opponentCommander;
    Heatmap _heatmap;
    std::vector<Square> _obstacles;
    std::vector<board::DistanceField> _goals;
    const PawnState* _runner = nullptr;    ///< who goes for a free point, if this side sends somebody
    std::optional<board::DistanceField> _run;
    std::vector<board::DistanceField> _ways;    ///< of each pawn in his next turn, if this side asks for them
    /// Opponents whose blow goes through several: where it reaches, and where they can be for it.
    std::vector<std::pair<const board::CoordinateSpace*, const board::DistanceField*>> _lineStrikers;
    std::vector<int> _strikers;    ///< how many opponents can strike each square in their next turn
    bool _isBehind = false;        ///< in points
    bool _isPressed = false;       ///< the commander pays for it already: somebody has to go, company or not
};

/// How the computer plays a turn. Between two strengths, the first of which is 0, it plays some turns as the one and
/// some as the other.
Parameters parametersOf(std::span<const Parameters> strengths, float strength, int turn);

/// Something to ask of a match.
struct Choice {
    wire::RequestCode code{};
    wire::MatchRequest request{};
};
/// What the side on turn does next in any phase: one thing, or one and its follow-up. It ends its turn when nothing
/// more is worth doing. Developers may look at what it fears.
std::vector<Choice> chooseNext(const rules::Rules& rules, const rules::MatchState& state, const Parameters& parameters,
                               Random& random, const std::function<void(const Heatmap&)>& look = {});

}
