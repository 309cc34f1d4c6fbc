/*
 * Runs a scripted match lesson: a turn of the player, one of the opponent, and a second of the
 * player. A turn works out which pawns may act and hands them to LetOneOf, which lets the player
 * pick one and runs a coroutine for him, such as MoveTo or StrikeWith. That coroutine builds
 * actions for Act, where Choose takes the square and Confirm the final press. A press on another
 * candidate travels back up as a thrown Instead, and LetOneOf starts over with that pawn. The
 * candidates still open, the test for an ended turn and the ghost are members shared along this
 * path, so they must be set before the waits that read them.
 */
#include "game/Tutorial/PlayingState.h"

#include "engine/base/Collections.h"
#include "engine/base/Colors.h"
#include "engine/base/Enums.h"
#include "engine/widgets/Interface.h"
#include "game/Board/Aiming.h"
#include "game/Board/Entities/Commander.h"
#include "game/Board/Entities/Ghost.h"
#include "game/Board/Entities/Obstacle.h"
#include "game/Board/Entities/Overhead/ActionText.h"
#include "game/Board/Pathfinding.h"
#include "game/Kit/Sides/Amounts.h"
#include "rules/HitBuilder.h"
#include "rules/Reach.h"

namespace tindlewick::tutorial {

DATA_ASSET(PlayingState, Lesson)

using namespace actions;
using wire::SkillType, wire::StatusEffectType, wire::TargetType;

// The turns build on each other: the first brings the pawns to their posts, the opponent then
// steps onto the centre point and wounds two of them, and the last turn needs both that occupant
// and those wounds.
Task<> PlayingState::Teach() {
    co_await inState.join();
    _inputSubsystem->SetGameplayInputActive(true);
    co_await WaitForTurnNotice();
    co_await ShowWholeBoard();
    co_await FirstPlayerTurn();
    co_await FirstOpponentTurn();
    co_await SecondPlayerTurn();
    co_await Lighten();
    co_await WaitFor::Frames(1);
}

// The lesson may be left while a move is planned but not yet carried out, so the ghost has to go
// here as well.
void PlayingState::Leave(State* next) {
    Lesson::Leave(next);
    clearPlan();
}

// ---- whom and where ------------------------------------------------------------------------------------------------
Ref<Pawn> PlayingState::nearest(wire::Player player, PawnType type, std::size_t index) const {
    // The index counts from 0, so index 1 needs at least two pawns of the type. Too few of them
    // throw, which is why callers use the result without a null check.
    const auto all = _boardQueryService->FindClosestPawnsTo(centre(), player, type);
    if (all.size() <= index) throw std::logic_error(fmt::format("a lesson needs {} {}s", index + 1, nameOf(type)));
    return all[index];
}

// Throws when the square can't be reached, so callers may use the destination unchecked. Neither
// range nor stamina is looked at here; waysTo does that.
board::Path PlayingState::wayTo(const Pawn& pawn, BoardCoordinates end) const {
    auto path = board::Pathfinding(match()).Path(pawn.coordinates(), end);
    if (!path.destination()) throw std::logic_error("a lesson has no way to " + end.ToString());
    return path;
}

// Keeps the ways the pawn can walk now. With a range of 5, 9 stamina and a move cost of 2, the
// limit is min(5, 9 / 2) = 4 steps. The square he already stands on gives no steps and is dropped
// too, so a returned way has a destination and at least one step.
std::vector<board::Path> PlayingState::waysTo(const Pawn& pawn, const std::vector<BoardCoordinates>& squares) const {
    const int steps =
        std::min(pawn.attributes().range(), match().stamina() / _configSubsystem->gameplay().staminaConstants.moveCost);
    auto ways = board::Pathfinding(match()).Paths(pawn.coordinates(), squares);
    std::erase_if(ways,
                  [=](auto& way) { return !way.destination() || way.steps.empty() || int(way.steps.size()) > steps; });
    return ways;
}

// The first one is what the hand proposes: it is always there. The mage stands before C, wherever his beam reaches it.
std::vector<board::Path> PlayingState::waysToPost(const Pawn& pawn) const {
    // The order of the squares matters, as the first becomes the proposal. With the centre point
    // at row 5, column 5, a knight gets row 5, column 4 and then row 4, column 4; a mage gets rows
    // 4 and 3 of column 5, from where his beam runs along the column.
    const auto c = centre();
    std::vector<BoardCoordinates> squares;
    if (pawn.type() == PawnType::Knight) squares = {c.AddColumns(-1), c.AddRows(-1).AddColumns(-1)};
    else if (pawn.type() == PawnType::Mage) squares = {c.AddRows(-1), c.AddRows(-2)};
    else squares = {c.AddRows(-1).AddColumns(2), c.AddRows(-1).AddColumns(1), c.AddRows(-2).AddColumns(1)};
    // The proposal goes through wayTo, which throws if there is no way but doesn't check steps or
    // stamina. It is then taken off the list, so that waysTo can't add it a second time.
    std::vector ways{wayTo(pawn, squares[0])};
    squares.erase(squares.begin());
    std::ranges::copy(waysTo(pawn, squares), std::back_inserter(ways));
    return ways;
}

// Between all others and the flames, where nobody is in the way of the next turn: neither on a flame nor in the beam.
std::vector<board::Path> PlayingState::waysForward(const Pawn& pawn) const {
    const auto c = centre();
    std::vector<BoardCoordinates> squares;
    // The board may have empty entries, hence the null test. The distance must shrink: a pawn 4
    // away is offered squares at 3 or less, so somebody with nothing nearer gets an empty list,
    // and SpendRest leaves him out.
    for (auto& tile : board()->tiles())
        if (tile && tile->coordinates().row < c.row && tile->coordinates().column != c.column
            && tile->coordinates().Distance(c) < pawn.coordinates().Distance(c))
            squares.push_back(tile->coordinates());
    auto ways = waysTo(pawn, squares);
    // Nearest to the centre point first. The destinations can be dereferenced because waysTo has
    // dropped the ways without one.
    stableSort(ways, [=](auto& a, auto& b) { return a.destination()->Distance(c) < b.destination()->Distance(c); });
    return ways;
}

std::vector<board::Path> PlayingState::waysToShoot(const Pawn& archer) const {
    // The attack space is laid around the centre point, not around the archer, to find the squares
    // he could shoot from. It therefore fits a target that stands on that point, as the one in
    // SecondPlayerTurn does.
    auto ways =
        waysTo(archer, board::attackSpace(archer.type()).GetCoordinates(centre(), _boardQueryService->Obstacles()));
    stableSort(ways, [](auto& a, auto& b) { return a.steps.size() < b.steps.size(); });
    return ways;
}

// Beside both of them he can still choose. A square that nobody hides is easier to press.
std::vector<board::Path> PlayingState::waysToHeal(const Pawn& cleric, const std::vector<Ref<Pawn>>& wounded) const {
    auto& space = board::healSpace(cleric.type());
    std::vector<BoardCoordinates> squares;
    // The healing spaces of two wounded pawns can overlap; the count keeps a shared square from
    // being listed twice.
    for (auto& pawn : wounded)
        for (auto square : space.GetCoordinates(pawn->coordinates(), _boardQueryService->Obstacles()))
            if (!std::ranges::count(squares, square)) squares.push_back(square);
    auto ways = waysTo(cleric, squares);
    // Ranks compare from left to right: first how many of the wounded are out of reach, then
    // whether the square is hidden, then the steps. With two wounded, a hidden square 3 steps away
    // that reaches both has (0, true, 3) and comes before a visible one 1 step away that reaches
    // one, (1, false, 1).
    stableSort(ways, [&](auto& a, auto& b) {
        auto rank = [&](const board::Path& way) {
            const auto end = *way.destination();
            const auto others =
                std::ranges::count_if(wounded, [&](auto& pawn) { return !space.IsValid(end, pawn->coordinates()); });
            return std::tuple(others, !_boardQueryService->IsSeen(end), way.steps.size());
        };
        return rank(a) < rank(b);
    });
    return ways;
}

// No way at all gives the largest number there is, so the comparison in canTakeFlame fails without
// a test of its own.
std::size_t PlayingState::stepsToFlame(const Pawn& pawn) const {
    const auto path = board::Pathfinding(match()).Path(pawn.coordinates(), centre(), {centre()});
    return path.destination() ? path.steps.size() : std::numeric_limits<std::size_t>::max();
}

// Whoever has struck this turn is inactive and drops out. The limit is the smaller of 4 and his
// range: with a range of 3 he may be 3 steps away, with a range of 6 still just 4.
static bool canTakeFlame(const Pawn& pawn, std::size_t steps) {
    constexpr std::size_t most = 4;    // that leave enough for the cleric
    return !pawn.inactive() && steps <= std::min(most, std::size_t(pawn.attributes().range()));
}

// Picks the archers who may shoot without spoiling the next step. A shot leaves an archer
// inactive, so somebody else must remain who can take the flame, and the knight and the mage don't
// count, since they strike as well. If the nearer of two archers is the one pawn left for the
// flame, he is kept back and the farther one shoots.
std::vector<Ref<Pawn>> PlayingState::shooters() const {
    auto archers = _boardQueryService->FindClosestPawnsTo(centre(), match().player(), PawnType::Archer);
    if (archers.size() < 2) throw std::logic_error("a lesson needs two archers");
    std::swap(archers[0], archers[1]);    // the nearer one is proposed for the flame
    const auto able = captors();
    const std::vector strikers{nearest(match().player(), PawnType::Knight), nearest(match().player(), PawnType::Mage)};
    auto isOfUse = [&](const Ref<Pawn>& archer) {
        // From where he stands now, or from a square he can still walk to.
        const bool canShoot = board::attackSpace(PawnType::Archer).IsValid(archer->coordinates(), centre())
                              || !waysToShoot(*archer).empty();
        return canShoot && std::ranges::any_of(able, [&](auto& other) {
                   return other != archer && !std::ranges::count(strikers, other);
               });
    };
    auto shooters = archers;
    std::erase_if(shooters, [&](auto& archer) { return !isOfUse(archer); });
    // When nobody passes the test, the farther of the two nearest archers is taken all the same,
    // so SecondPlayerTurn has an archer among its strikers in either case.
    return shooters.empty() ? std::vector{archers[0]} : shooters;
}

// The order sets the proposal: archers before knights before mages, and the nearest first within a
// type. The result depends on the moment: shooters asks before the blows, SecondPlayerTurn again
// after them, when those who struck are inactive and no longer listed. An empty result throws
// instead of leaving the player with nobody to press.
std::vector<Ref<Pawn>> PlayingState::captors() const {
    std::vector<Ref<Pawn>> captors;
    for (auto type : {PawnType::Archer, PawnType::Knight, PawnType::Mage})
        for (auto& pawn : _boardQueryService->FindClosestPawnsTo(centre(), match().player(), type))
            if (canTakeFlame(*pawn, stepsToFlame(*pawn))) captors.push_back(pawn);
    if (captors.empty()) throw std::logic_error("a lesson needs somebody who can take the flame");
    return captors;
}

static std::vector<Substitution> stepsOf(const Pawn& pawn) {
    return {{"{steps}", std::to_string(pawn.attributes().range()), {}}};
}

// ---- the three turns -----------------------------------------------------------------------------------------------
Task<> PlayingState::FirstPlayerTurn() {
    co_await inState.join();
    const auto own = match().player();
    // One pawn of each type, picked before anybody walks. The list must not be worked out again
    // inside the loop, as the walking changes who is nearest.
    std::vector walkers{nearest(own, PawnType::Knight), nearest(own, PawnType::Archer), nearest(own, PawnType::Mage)};
    const auto arrived = walkers;
    // The three may go in whatever order the player likes. LetOneOf returns the one who has moved,
    // and he is erased, so the loop ends after three moves. The first speech names the knight, the
    // later ones are neutral.
    for (auto speech = sayOf(_book->selectPawn, PawnType::Knight); !walkers.empty(); speech = say(_book->nextWalker))
        std::erase(walkers, co_await LetOneOf(walkers, speech, [this](Ref<Pawn> pawn) {
                       return MoveTo(pawn, waysToPost(*pawn), true, sayOf(_book->post, pawn->type(), stepsOf(*pawn)));
                   }));
    // SpendRest leaves the end turn button open. The turn count from before it tells whether the
    // player has pressed it there; if so, the explanation of the button would come too late and is
    // skipped.
    const int turn = match().turns();
    co_await SpendRest(arrived);
    if (match().turns() == turn) {
        co_await ShowStamina(say(_book->staminaEmpty), true);
        co_await EndTurn(say(_book->firstEndTurn));
    }
    co_await WaitForTurnNotice();
}

// What isn't used is lost: nobody is made to end his turn with it.
Task<> PlayingState::SpendRest(std::vector<Ref<Pawn>> arrived) {
    // Offers one more move to somebody who hasn't walked yet, clerics included. With nobody who
    // can get closer, it returns without a word.
    co_await inState.join();
    std::vector<Ref<Pawn>> others;
    for (auto type : {PawnType::Archer, PawnType::Knight, PawnType::Mage, PawnType::Cleric})
        for (auto& pawn : _boardQueryService->FindClosestPawnsTo(centre(), match().player(), type))
            if (!std::ranges::count(arrived, pawn) && !waysForward(*pawn).empty()) others.push_back(pawn);
    if (others.empty()) co_return;
    const auto speech = say(_book->restOfStamina, {{"{rest}", std::to_string(match().stamina()), {}}});
    auto come = [this](Ref<Pawn> pawn) { return MoveTo(pawn, waysForward(*pawn), true, {}); };
    Scope choosing;    // a flame is lit for him, too
    // The flames are not among the squares of waysForward, so a press on one would go unanswered.
    // While this choice is open, the selected pawn says why he doesn't go there.
    choosing.atEnd(_boardQueryService->OnSquareClicked([this](const board::Tile& tile) {
        const auto isThere = [&](auto& point) { return point.coordinates() == tile.coordinates(); };
        const auto& selected = board()->selectedPawn;
        if (selected && selected->feedback() && std::ranges::any_of(match().layout().capturePoints, isThere))
            selected->feedback()->Say(localization::translated("Tutorial/NotAlone"));
    }));
    // The last argument lets the player end his turn instead. LetOneOf then returns null, which
    // needs no handling here, because FirstPlayerTurn compares the turn count.
    co_await LetOneOf(others, speech, come, true);
}

Task<> PlayingState::FirstOpponentTurn() {
    co_await inState.join();
    const auto c = centre();
    const auto own = match().player(), other = match().opponent();
    auto knight = nearest(other, PawnType::Knight);
    auto close = nearest(own, PawnType::Mage), farther = nearest(own, PawnType::Knight);
    // The knight will strike from the centre point, so his victim must be in reach from there. The
    // mage is tried first; if he isn't in reach, the two swap, and the archer gets the mage. Both
    // end up wounded, which the healing in the next turn relies on.
    if (!board::attackSpace(PawnType::Knight).IsValid(c, close->coordinates())) std::swap(close, farther);
    co_await OpponentMoves(knight, wayTo(*knight, c));
    co_await ShowSquare(c, say(_book->opponentCapturesPoint), true);
    co_await OpponentAttacks(knight, close);

    auto archer = nearest(other, PawnType::Archer);
    co_await OpponentMoves(archer, _boardQueryService->FindPathTo(ActionType::Attack, *archer, farther->coordinates()));
    co_await OpponentAttacks(archer, farther);
    auto cleric = nearest(other, PawnType::Cleric);
    // The square behind the centre point, seen from the player. BeamWith later offers it as a
    // target, so that the beam runs through both opponents.
    co_await OpponentMoves(cleric, wayTo(*cleric, c.AddRows(1)));
    // The task for the end of the turn is handed over and not awaited here, so that
    // ShowCommanderHit can start to listen for the hit first.
    co_await ShowCommanderHit(own, match().EndTurn(), say(_book->ownCommanderHit));
}

Task<> PlayingState::SecondPlayerTurn() {
    co_await inState.join();
    const auto c = centre();
    const auto own = match().player();
    // This is the knight whom FirstOpponentTurn moved there. StrikeWith, ShootWith and BeamWith
    // all count on him.
    Ref<Pawn> target = board()->views().Pawns.At(c);
    if (!target) throw std::logic_error("a lesson needs somebody on the centre point");

    const auto knight = nearest(own, PawnType::Knight), mage = nearest(own, PawnType::Mage);
    std::vector strikers{knight};
    std::ranges::copy(shooters(), std::back_inserter(strikers));
    strikers.push_back(mage);
    // Knight and mage are told apart by identity; whoever else is in the list is an archer.
    // BeamWith takes no target, since it works from the centre point.
    auto strike = [=, this](Ref<Pawn> pawn) {
        return pawn == knight ? StrikeWith(pawn, target) : pawn == mage ? BeamWith(pawn) : ShootWith(pawn, target);
    };
    // With 14 stamina and 10 points per turn, the speech names 4.
    const int extra =    // more than any other match gives
        match().stamina() - _configSubsystem->gameplay().staminaConstants.pointsPerTurn;
    auto speech = say(_book->strikeBack, {{"{extra}", std::to_string(extra), {}}});
    const auto isArcher = [](auto& pawn) { return pawn->type() == PawnType::Archer; };
    // Three blows, one for each type. If the mage starts, the second blow is limited to archers
    // and the knight is left for the third. If an archer starts, none is left at the second blow,
    // so knight and mage are both offered.
    for (int blow = 1; !strikers.empty(); ++blow) {
        // The third blow fells him, and nobody would see him stunned: the archer comes before it.
        const bool isArchersTurn = blow == 2 && std::ranges::any_of(strikers, isArcher);
        if (isArchersTurn) speech = say(_book->stunNext);
        auto meant = strikers;
        if (isArchersTurn) std::erase_if(meant, std::not_fn(isArcher));
        const auto striker = co_await LetOneOf(meant, speech, strike);
        // Erased by type and not by pawn: when two archers were offered, the shot of one takes the
        // other off the list, too.
        std::erase_if(strikers, [&](auto& other) { return other->type() == striker->type(); });
        // Looks at what is left after this blow, so the last striker gets the other speech. At the
        // second blow the line for the archer may replace it again.
        speech = say(strikers.size() > 1 ? _book->nextStriker : _book->strengths);
    }

    // The way is worked out when the pawn is picked, not earlier, because the centre point has to
    // be free by then.
    auto take = [this](Ref<Pawn> pawn) {
        return MoveTo(pawn, {wayTo(*pawn, centre())}, true, sayOf(_book->planAction, ActionType::Move));
    };
    co_await LetOneOf(captors(), say(_book->takeFlame), take);
    co_await ShowSquare(c, say(_book->capturePoint), true);

    // The two whom the opponent struck in his turn. A cleric without a walkable square near either
    // of them isn't offered, and if no cleric is left the lesson ends without healing.
    const std::vector wounded{mage, knight};
    auto clerics = _boardQueryService->FindClosestPawnsTo(c, own, PawnType::Cleric);
    std::erase_if(clerics, [&](auto& cleric) { return waysToHeal(*cleric, wounded).empty(); });
    auto heal = [=, this](Ref<Pawn> cleric) { return HealWith(cleric, wounded); };
    if (!clerics.empty()) co_await LetOneOf(clerics, sayOf(_book->selectPawn, PawnType::Cleric), heal);
}

Task<> PlayingState::StrikeWith(Ref<Pawn> knight, Ref<Pawn> target) {
    co_await inState.join();
    Scope aiming;
    foretell(target, aiming);
    const int cost = _configSubsystem->gameplay().staminaConstants.attackCost;
    // The match asks this builder when the attack is executed, so it must be set before Act. It
    // makes the damage the scripted one, marks the knight as inactive and takes the cost off the
    // stamina.
    match().CustomAttackResponseBuilder = [this, cost](Guid attacker, Guid target) {
        return wire::AttackResponse{.attack = scriptedBlow(attacker, *match().state().GetPawn(target)),
                                    .inactive = true,
                                    .stamina = match().stamina() - cost};
    };
    // Runs when the coroutine is left, also when Instead is thrown out of Act because the player
    // picks another pawn. Otherwise the scripted answer would still be in place for that pawn's
    // attack. The match may be gone by then, hence the check.
    aiming.atEnd([match = Ref<match::TutorialMatch>(&match())] {
        if (match) match->CustomAttackResponseBuilder = {};
    });
    co_await Act(knight,
                 {std::make_shared<AttackAction>(knight->coordinates(), target->coordinates(), TargetType::Pawn)}, true,
                 sayOf(_book->planAction, ActionType::Attack),
                 say(_book->attackStamina, {{"{cost}", std::to_string(cost), {}}}));
}

Task<> PlayingState::ShootWith(Ref<Pawn> archer, Ref<Pawn> target) {
    co_await inState.join();
    const auto c = target->coordinates();
    // An archer already in reach doesn't walk. After a walk he stays selected (the false), because
    // SelectSkill and Act return without doing anything for a pawn who isn't.
    if (!board::attackSpace(archer->type()).IsValid(archer->coordinates(), c))
        co_await MoveTo(archer, waysToShoot(*archer), false, say(_book->approach));
    co_await SelectSkill(archer, SkillType::StunShot);
    Scope aiming;
    // Set after the walk, so that the foretold damage shows while he aims and not while he looks
    // for a square.
    foretell(target, aiming);
    match().CustomExecSkillResponseBuilder = [this](Guid executor, BoardCoordinates square, SkillType skill) {
        return stunShot(executor, square, skill);
    };
    aiming.atEnd([match = Ref<match::TutorialMatch>(&match())] {
        if (match) match->CustomExecSkillResponseBuilder = {};
    });
    // A skill without an appearance gets white in the text.
    auto* appearance = _skillsConfig->GetAppearance(SkillType::StunShot);
    co_await Act(archer,
                 {std::make_shared<SkillAction>(archer->coordinates(), c, SkillType::StunShot,
                                                skills::EffectFlags(SkillType::StunShot))},
                 true,
                 sayOf(_book->planAction, ActionType::Skill,
                       {{"{skillColor}", ToHexRGB(appearance ? appearance->color : Color{1, 1, 1, 1}), {}}}),
                 sayOf(_book->execAction, ActionType::Skill));
}

// Whichever of the two he aims at, the one on the flame is struck.
Task<> PlayingState::BeamWith(Ref<Pawn> mage) {
    co_await inState.join();
    const auto c = centre(), from = mage->coordinates();
    // The share of the damage at distance 1, shown in percent: 0.5 becomes 50. It is rounded and
    // not cut off, so a product of 74.9999 still reads 75.
    const float share = _configSubsystem->gameplay().damageConstants.GetMageDistanceModifier(1);
    // The farther square comes first, which makes it the proposal. Unlike the other two strikes,
    // this one sets no response builder and foretells nothing.
    co_await Act(mage,
                 {std::make_shared<AttackAction>(from, c.AddRows(1), TargetType::Pawn),
                  std::make_shared<AttackAction>(from, c, TargetType::Pawn)},
                 true, say(_book->beam, {{"{share}", std::to_string(int(std::lround(share * 100))), {}}}),
                 sayOf(_book->execAction, ActionType::Attack));
}

// All of them are right, so nobody is told whom to take.
Task<> PlayingState::HealWith(Ref<Pawn> cleric, std::vector<Ref<Pawn>> wounded) {
    co_await inState.join();
    // Worked out anew at each call from where the cleric stands, so it can be asked before the
    // walk and again after it.
    auto reached = [&] {
        std::vector<ActionPtr> heals;
        for (auto& pawn : wounded)
            if (board::healSpace(cleric->type()).IsValid(cleric->coordinates(), pawn->coordinates()))
                heals.push_back(std::make_shared<HealAction>(cleric->coordinates(), pawn->coordinates()));
        return heals;
    };
    if (reached().empty())
        co_await MoveTo(cleric, waysToHeal(*cleric, wounded), false, sayOf(_book->planAction, ActionType::Move));
    // He was left selected by the walk, which Act requires. If he still reaches nobody, the list
    // is empty and Act returns at once.
    if (cleric) co_await Act(cleric, reached(), true, say(_book->heal), sayOf(_book->execAction, ActionType::Heal));
}

// Shows the same scriptedDamage that scriptedBlow deals, so the preview and the blow agree. The
// caller's scope takes it back when the aiming ends, however it ends.
void PlayingState::foretell(Ref<Pawn> target, Scope& aiming) {
    target->EstimatedIncomingDamageCalculator = [](const entities::Attributes& attributes) {
        return scriptedDamage(attributes.maxHitpoints());
    };
    aiming.atEnd([=] {
        if (target) target->EstimatedIncomingDamageCalculator = {};
    });
}

// ---- what the player does ------------------------------------------------------------------------------------------
Task<Ref<Pawn>> PlayingState::LetOneOf(std::vector<Ref<Pawn>> pawns, Speech speech,
                                       std::function<Task<>(Ref<Pawn>)> act, bool orEndTurn) {
    // Lets the player pick one of the pawns and runs act for him, until an act comes to its end
    // or, with orEndTurn, the turn is over. Returns the pawn who acted, or null if the turn ended
    // first. Pawns are known by their squares here, so they must not move between the call and the
    // choice.
    co_await inState.join();
    std::vector<BoardCoordinates> squares;
    for (auto& pawn : pawns) squares.push_back(pawn->coordinates());
    Scope choosing;    // whoever isn't meant says why
    // Opponents, commanders and the candidates themselves stay silent. Of the others, one who has
    // already acted gives a different reason from one whose time hasn't come.
    choosing.atEnd(_boardQueryService->OnPawnClicked([squares](const Pawn& other) {
        if (!other.isPlayerOwned() || other.commander() || !other.feedback()
            || std::ranges::count(squares, other.coordinates()))
            return;
        other.feedback()->Say(localization::translated(other.inactive() ? "Board/Struck" : "Tutorial/NotYet"));
    }));
    // Choose reads this member too, so what an earlier call left in it must go first.
    _hasEndedTurn = {};
    if (orEndTurn) {
        // The turn count is copied now; the test becomes true as soon as the match has moved on
        // from it.
        _hasEndedTurn = [this, turn = match().turns()] { return match().turns() != turn; };
        const TutorialClickBlocker::Objects button{&display().turn().button().object()};
        blocker().Allow(button);
        choosing.atEnd([button, blocker = Ref<TutorialClickBlocker>(&blocker())] {
            if (blocker) blocker->Disallow(button);
        });
    }

    // Nobody is chosen yet, so there is nobody to change over to.
    _others.clear();
    auto chosen = co_await ClickOnOneOf(squares, std::move(speech), _hasEndedTurn);
    while (chosen) {
        const Ref<Pawn> pawn = board()->views().Pawns.At(*chosen);
        select(*pawn);
        // While one acts, the squares of the rest stay open. With candidates on A, B and C and A
        // chosen, B and C are kept; a press on B throws Instead with B, and the next round keeps A
        // and C.
        _others = squares;
        std::erase(_others, *chosen);
        try {
            co_await act(pawn);
            _others.clear();
            // Reached when act has run through. An Instead without a square means that the turn
            // has ended: the loop stops, and null is returned below.
            co_return pawn;
        } catch (const Instead& instead) { chosen = instead.pawn; }
    }
    deselect();
    co_return nullptr;
}

// May be called with no ghost there; the pointer is reset, so a second call does nothing.
void PlayingState::clearPlan() {
    if (_ghost) _ghost->Destroy();
    _ghost = nullptr;
}

void PlayingState::select(Pawn& pawn) {
    clearPlan();
    // The skill of the pawn selected before is put away first, while the board still knows him;
    // Select comes after that.
    if (auto& before = board()->selectedPawn; before && before->selectedSkill() != SkillType::None)
        match().events().Pawns.OnSkillDeselected(before, before->selectedSkill());
    pawn.Select();
    _actionService->Plan(std::make_shared<MoveAction>(pawn.coordinates()));    // lights what it reaches
}

// Shows what would happen without doing it: a ghost on the square for a move, a marked target for
// the rest. The action must have a target on an existing tile. The former ghost goes first, so
// there is one at most.
void PlayingState::plan(Pawn& pawn, ActionPtr action) {
    clearPlan();
    auto& tile = *board()->GetTile(*action->target);
    if (action->type == ActionType::Move) _ghost = pawn.CreateGhost(&tile);
    else if (tile.pawn()) tile.pawn()->Target().forget();
    _actionService->Plan(action);
}

// Besides the squares meant, those of the other candidates can be pressed. Such a press, or the
// end of the turn with no square at all, leaves by way of Instead, so a normal return is one of
// the given squares.
Task<BoardCoordinates> PlayingState::Choose(std::vector<BoardCoordinates> squares, Speech speech) {
    co_await inState.join();
    auto all = squares;
    std::ranges::copy(_others, std::back_inserter(all));
    const auto chosen = co_await ClickOnOneOf(all, std::move(speech), _hasEndedTurn);
    if (!chosen || !std::ranges::count(squares, *chosen)) throw Instead{chosen};
    co_return *chosen;
}

// Takes the player from the choice of a square to the executed action. It returns quietly if there
// is nothing to do or the pawn isn't selected, so callers can't take its return as proof that
// something was done.
Task<> PlayingState::Act(Ref<Pawn> pawn, std::vector<ActionPtr> actions, bool deselectAfter, Speech plan, Speech exec) {
    co_await inState.join();
    if (actions.empty() || !pawn || !pawn->selected()) co_return;
    std::vector<BoardCoordinates> squares;
    for (auto& action : actions) squares.push_back(*action->target);
    ActionPtr action;
    // Choosing and confirming go round until the same square comes back. He presses A, A is
    // planned, and Confirm returns B: now B is planned and has to be confirmed. If Confirm returns
    // B again, the loop ends with B. The first test lets the loop run once before there is an
    // action.
    for (auto chosen = co_await Choose(squares, std::move(plan)); !action || chosen != *action->target;) {
        // The find can't miss, because Choose and Confirm return squares taken from these actions.
        // If two actions shared a square, the first would win.
        action = *std::ranges::find(actions, chosen, [](auto& one) { return *one->target; });
        if (!pawn) co_return;
        this->plan(*pawn, action);
        chosen = co_await Confirm(action, squares, exec);
    }
    // Something else may have been planned during the wait. An action that is no longer the
    // planned one must not be executed.
    if (!pawn || _actionService->planned() != action) co_return;
    clearPlan();
    if (pawn->selectedSkill() != SkillType::None) match().events().Pawns.OnSkillDeselected(pawn, pawn->selectedSkill());
    co_await ToPromise(_actionService->Execute(action));
    // Without deselecting, his reach is planned anew from the square where he stands now, ready
    // for the next step of the lesson.
    if (deselectAfter) deselect();
    else if (pawn) _actionService->Plan(std::make_shared<MoveAction>(pawn->coordinates()));
}

// As in every match, a second press on the square does it, too.
Task<BoardCoordinates> PlayingState::Confirm(ActionPtr action, std::vector<BoardCoordinates> squares, Speech speech) {
    co_await inState.join();
    auto& plan = display().turn().plan();
    // The button follows the plan with some delay. Waiting for this very action keeps a press from
    // counting for the one before; the second half ends the wait if the plan has changed
    // meanwhile.
    co_await Until([&] { return plan.action() == action || _actionService->planned() != action; }, 0);
    // Returning the action's own square ends the loop in Act, whose look at the planned action
    // then stops it from being executed.
    if (plan.action() != action) co_return *action->target;
    const Ref<Button> button = &plan.button();
    std::vector all{*action->target};
    std::ranges::copy(squares, std::back_inserter(all));
    std::ranges::copy(_others, std::back_inserter(all));
    auto chosen = std::make_shared<std::optional<BoardCoordinates>>();
    // The choice is shared with the waiting task, which fills it in. It holds a square once tapped
    // is finished, and is read further down just in that case.
    const auto tapped = _boardQueryService->WaitForChoice(all, chosen, inState);
    const Held pressed(blocker().AllowAndWaitForClickOn({&button->object()}));
    auto isOver = [&] { return pressed.IsFinished() || tapped.IsFinished(); };
    // Lets the guide know that a square has been pressed already, so that it needn't go on.
    guide().HasAnswer = [tapped] { return tapped.IsFinished(); };
    co_await guide().ChangeType(GuideType::Click, true);
    co_await All({guide().PointAt(button->find<Rect>(), speech.position, _book->pointerSeconds), guide().Show()});
    // The player may have been quicker than the pointer; then there is nothing left to explain.
    if (!isOver()) co_await guide().ShowPopover(std::move(speech));
    co_await Race({pressed, tapped});
    guide().HasAnswer = {};
    co_await guide().Hide();
    // The button goes first: if it was pressed, the choice may still be empty and must not be
    // read.
    if (pressed.IsFinished()) co_return *action->target;
    // The square belongs to another candidate, so LetOneOf has to change over to him.
    if (!std::ranges::count(squares, **chosen)) throw Instead{*chosen};
    co_return **chosen;
}

Task<> PlayingState::MoveTo(Ref<Pawn> pawn, std::vector<board::Path> ways, bool deselectAfter, Speech plan) {
    co_await inState.join();
    std::vector<ActionPtr> moves;
    // Ways without a destination are passed over. If none is left, Act gets an empty list and
    // returns without moving him.
    for (auto& way : ways)
        if (way.destination()) moves.push_back(std::make_shared<MoveAction>(way));
    const auto cost = std::to_string(_configSubsystem->gameplay().staminaConstants.moveCost);
    co_await Act(pawn, std::move(moves), deselectAfter, std::move(plan),
                 say(_book->moveStamina, {{"{cost}", cost, {}}}));
}

// Planning a Noop replaces whatever was planned, which Confirm notices while it waits for the
// button.
void PlayingState::deselect() {
    auto& board = *this->board();
    if (board.selectedPawn) board.selectedPawn->Deselect();
    if (board.targetedPawn) board.targetedPawn->Untarget();
    _actionService->Plan(std::make_shared<NoopAction>());
}

Task<> PlayingState::SelectSkill(Ref<Pawn> pawn, SkillType skill) {
    co_await inState.join();
    if (!pawn || !pawn->selected()) co_return;
    auto& display = this->display().selectedPawn();
    // The panel follows the selection and may not be there yet.
    co_await Until([&] { return display.isVisible(); });
    auto* skills = display.findBelow<hud::PawnSkills>();
    co_await Explain(skills->find<Rect>(), {.speech = say(_book->skills), .offset = {0, 0.5f}, .keepsDark = true});
    Ref<hud::PawnSkill> button = skills->GetSkill(skill);
    // The explanation above keeps the board dark, so this early way out has to lighten it.
    if (!button) co_return co_await Lighten();
    // A click can leave the skill unselected, so it is asked for again until it is. The loop also
    // ends when the pawn is gone or can't use the skill, as the player would otherwise be stuck.
    while (pawn && pawn->CanExecSKill(skill) && pawn->selectedSkill() != skill) {
        co_await ClickOn(button->find<Rect>(), {.speech = say(_book->selectSkill)});
        co_await WaitFor::Frames(2);
    }
}

// ---- what is explained ---------------------------------------------------------------------------------------------
Task<> PlayingState::ShowStamina(Speech speech, bool keepsDark) {
    return Explain(display().turn().stamina().find<Rect>(),
                   {.speech = std::move(speech),
                    .offset = {0, 2.2f},
                    .frame = {.pixelsPerUnit = 0.5f, .padding = {0.025f, 0.01f, 0.025f, 0.01f}},
                    .keepsDark = keepsDark});
}

// What the flames do comes with the change of the turn, so it is listened for before that.
Task<> PlayingState::ShowCommanderHit(wire::Player player, Task<> turnEnds, Speech speech) {
    co_await inState.join();
    auto* commander = board()->views().Pawns.Commander(player);
    // The square is noted before the turn changes and serves both the view and the speech
    // afterwards.
    const auto square = commander->coordinates();
    auto hit = commander->attributes().WaitForHitpointsUpdated();
    co_await turnEnds;
    co_await WaitForTurnNotice();
    co_await BringIntoSight(square);
    co_await hit;
    co_await Delay(_book->hitDelay);
    co_await ShowSquare(square, std::move(speech), true);
}

// ---- what the opponent does ----------------------------------------------------------------------------------------
Task<> PlayingState::WaitForCommand(Task<> request, std::function<bool(const commands::ICommand&)> isMeant) {
    co_await inState.join();
    // Listening starts before the request is awaited, since the command may be played before the
    // request returns. Commands that don't match are passed over.
    auto played = match().events().Commands.WaitForCommandExecuted([=](auto& command) { return isMeant(*command); });
    co_await request;
    co_await played;
}

// Matches a command by the type of its response and by the pawn behind it. The id is captured by
// value, because the function outlives the reference it came from.
template <class Response> static auto by(const Guid& pawn) {
    return [=](const commands::ICommand& command) {
        return dynamic_cast<const commands::Command<Response>*>(&command) && command.Instigator() == pawn;
    };
}

Task<> PlayingState::OpponentMoves(Ref<Pawn> pawn, board::Path path) {
    co_await inState.join();
    // A pawn who is already there sends no request; waiting for its command would not end.
    if (!path.steps.empty())
        co_await WaitForCommand(match().Move(pawn->id(), path), by<wire::MovePawnResponse>(pawn->id()));
}
Task<> PlayingState::OpponentAttacks(Ref<Pawn> pawn, Ref<Pawn> target) {
    return WaitForCommand(match().Attack(pawn->id(), target->id(), TargetType::Pawn),
                          by<wire::AttackResponse>(pawn->id()));
}

// ---- what the script answers ---------------------------------------------------------------------------------------
wire::Attack PlayingState::scriptedBlow(Guid attacker, const match::ServerPawn& target) const {
    // With 100 hitpoints at most, 30 left and a damage of 40, 30 - 40 is clamped to 0 and the blow
    // is a kill; with 70 left, 30 remain and it is a hit. The value stays 40 in both cases, even
    // where it is more than he had.
    const int all = target.attributes.maxHitpoints(), damage = scriptedDamage(all);
    const int left = std::clamp(target.attributes.hitpoints() - damage, 0, all);
    return gameplay::AttackBuilder::From(attacker)
        .Hit(target.id, TargetType::Pawn)
        .Type(left > 0 ? wire::HitType::Hit : wire::HitType::Kill)
        .WithEffect(wire::HitEffectType::Damage)
        .Source(attacker, wire::HitEffectSourceType::Pawn)
        .Target(target.id, TargetType::Pawn)
        .Value(damage)
        .Hitpoints(left)
        .Return()
        .Return()
        .Build();
}

// Answers the skill in place of the match, with the same blow the knight deals. A pawn must stand
// on the square and the executor must be in the state, as neither is checked.
wire::ExecSkillResponse PlayingState::stunShot(Guid executor, BoardCoordinates square, SkillType skill) {
    const auto target = match().state().GetPawnAt(square);
    const auto& constants = _configSubsystem->gameplay().skillConstants;
    // Null if the skill's settings name no duration for the stun; it then lasts 1 turn.
    const auto* turns = constants.GetStatusEffects(skill).find(StatusEffectType::Stun);
    const int rest = constants.GetCooldown(skill);
    wire::ExecSkillResponse response{.executer = executor,
                                     .target = square,
                                     .skill = skill,
                                     .attack = scriptedBlow(executor, *target),
                                     .inactive = true,
                                     .range = match().state().GetPawn(executor)->attributes.range(),
                                     .stamina = match().stamina() - constants.GetSkillStaminaCost(skill)};
    // Somebody who has been felled gets no status effect.
    if (response.attack->hits[0].type != wire::HitType::Kill)
        response.statusEffects.set(target->id, {{.id = Guid::random(Application::current().random()),
                                                 .type = StatusEffectType::Stun,
                                                 .duration = turns ? *turns : 1}});
    // The cooldown is entered twice, so the skill starts with its full waiting time.
    response.skillStates.set(executor, {{skill, rest, rest}});
    return response;
}

}
