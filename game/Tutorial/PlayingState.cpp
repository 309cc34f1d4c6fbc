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

void PlayingState::Leave(State* next) {
    Lesson::Leave(next);
    if (_ghost) _ghost->Destroy();
}

// ---- whom and where ------------------------------------------------------------------------------------------------
Ref<Pawn> PlayingState::nearest(wire::Player player, PawnType type, std::size_t index) const {
    const auto all = _boardQueryService->FindClosestPawnsTo(centre(), player, type);
    if (all.size() <= index) throw std::logic_error(fmt::format("a lesson needs {} {}s", index + 1, nameOf(type)));
    return all[index];
}

board::Path PlayingState::wayTo(const Pawn& pawn, BoardCoordinates end) const {
    auto path = board::Pathfinding(match()).Path(pawn.coordinates(), end);
    if (!path.destination()) throw std::logic_error("a lesson has no way to " + end.ToString());
    return path;
}

std::vector<board::Path> PlayingState::waysTo(const Pawn& pawn, const std::vector<BoardCoordinates>& squares) const {
    const int steps =
        std::min(pawn.attributes().range(), match().stamina() / _configSubsystem->gameplay().staminaConstants.moveCost);
    auto ways = board::Pathfinding(match()).Paths(pawn.coordinates(), squares);
    std::erase_if(ways,
                  [=](auto& way) { return !way.destination() || way.steps.empty() || int(way.steps.size()) > steps; });
    return ways;
}

// The first one is what the hand proposes: it is always there.
std::vector<board::Path> PlayingState::waysBeside(const Pawn& knight) const {
    const auto c = centre();
    std::vector ways{wayTo(knight, c.AddColumns(-1))};
    std::ranges::copy(waysTo(knight, {c.AddRows(-1).AddColumns(-1)}), std::back_inserter(ways));
    return ways;
}

std::vector<board::Path> PlayingState::waysBehind(const Pawn& archer) const {
    const auto c = centre();
    std::vector ways{wayTo(archer, c.AddRows(-1).AddColumns(2))};
    std::ranges::copy(waysTo(archer, {c.AddRows(-1).AddColumns(1), c.AddRows(-2).AddColumns(1)}),
                      std::back_inserter(ways));
    return ways;
}

// Between all others and the flames, where nobody is in the way of the next turn.
std::vector<board::Path> PlayingState::waysForward(const Pawn& pawn) const {
    const auto c = centre();
    std::vector<BoardCoordinates> squares;
    for (auto& tile : board()->tiles())
        if (tile && tile->coordinates().row < c.row - 1
            && tile->coordinates().Distance(c) < pawn.coordinates().Distance(c))
            squares.push_back(tile->coordinates());
    auto ways = waysTo(pawn, squares);
    stableSort(ways, [=](auto& a, auto& b) { return a.destination()->Distance(c) < b.destination()->Distance(c); });
    return ways;
}

std::vector<board::Path> PlayingState::waysToShoot(const Pawn& archer) const {
    auto ways =
        waysTo(archer, board::attackSpace(archer.type()).GetCoordinates(centre(), _boardQueryService->Obstacles()));
    stableSort(ways, [](auto& a, auto& b) { return a.steps.size() < b.steps.size(); });
    return ways;
}

std::vector<Ref<Pawn>> PlayingState::captors() const {
    constexpr int steps = 4;    // that leave enough for the cleric
    std::vector<Ref<Pawn>> captors;
    for (auto type : {PawnType::Archer, PawnType::Knight, PawnType::Mage})
        for (auto& pawn : _boardQueryService->FindClosestPawnsTo(centre(), match().player(), type))
            if (!pawn->inactive()
                && int(wayTo(*pawn, centre()).steps.size()) <= std::min(steps, pawn->attributes().range()))
                captors.push_back(pawn);
    if (captors.empty()) throw std::logic_error("a lesson needs somebody who can take the flame");
    return captors;
}

static std::vector<Substitution> stepsOf(const Pawn& pawn) {
    return {{"{steps}", std::to_string(pawn.attributes().range()), {}}};
}

// ---- the three turns -----------------------------------------------------------------------------------------------
Task<> PlayingState::FirstPlayerTurn() {
    co_await inState.join();
    const auto c = centre();
    const auto moveCost = std::to_string(_configSubsystem->gameplay().staminaConstants.moveCost);
    const auto own = match().player();

    auto knight = nearest(own, PawnType::Knight);
    co_await SelectPawn(knight);
    co_await ShowSquare(knight->coordinates(), say(_book->selectedPawn, stepsOf(*knight)), false);
    auto& display = this->display().selectedPawn();
    co_await Until([&] { return display.isVisible(); });
    co_await Explain(
        display.find<Rect>(),
        {.speech = say(_book->selectedPawnDisplay, {{"{hp}", hud::grouped(knight->attributes().hitpoints()), {}}}),
         .offset = {0.5f, 0}});
    // Whoever knows why doesn't feel tricked by what comes of it.
    co_await ShowSquare(c, say(_book->whyWait), true);
    auto move = co_await PlanMove(knight, waysBeside(*knight), sayOf(_book->planAction, ActionType::Move));
    co_await ShowStamina(say(_book->moveStamina, {{"{cost}", moveCost, {}}}), false);
    co_await ExecAction(knight, move, true);

    std::vector followers{nearest(own, PawnType::Archer), nearest(own, PawnType::Mage)};
    const auto arrived = followers;
    for (auto speech = say(_book->followKnight); !followers.empty(); speech = {}) {
        const auto pawn = co_await SelectOneOf(followers, speech);
        std::erase(followers, pawn);
        co_await MoveTo(pawn,
                        pawn->type() == PawnType::Mage ? std::vector{wayTo(*pawn, c.AddRows(-1))} : waysBehind(*pawn),
                        true, sayOf(_book->follow, pawn->type(), stepsOf(*pawn)));
    }

    co_await SpendRest({knight, arrived[0], arrived[1]});
    co_await ShowStamina(say(_book->staminaEmpty), true);
    co_await EndTurn(say(_book->firstEndTurn));
    co_await WaitForTurnNotice();
}

// What isn't used is lost: nobody is made to end his turn with it.
Task<> PlayingState::SpendRest(std::vector<Ref<Pawn>> arrived) {
    co_await inState.join();
    std::vector<Ref<Pawn>> others;
    for (auto type : {PawnType::Archer, PawnType::Knight, PawnType::Mage, PawnType::Cleric})
        for (auto& pawn : _boardQueryService->FindClosestPawnsTo(centre(), match().player(), type))
            if (!std::ranges::count(arrived, pawn) && !waysForward(*pawn).empty()) others.push_back(pawn);
    if (others.empty()) co_return;
    const auto pawn =
        co_await SelectOneOf(others, say(_book->restOfStamina, {{"{rest}", std::to_string(match().stamina()), {}}}));
    co_await MoveTo(pawn, waysForward(*pawn), true, say(_book->anywhere));
}

Task<> PlayingState::FirstOpponentTurn() {
    co_await inState.join();
    const auto c = centre();
    const auto own = match().player(), other = match().opponent();
    auto knight = nearest(other, PawnType::Knight);
    auto mage = nearest(own, PawnType::Mage);
    co_await OpponentMoves(knight, wayTo(*knight, c));
    co_await ShowSquare(c, say(_book->opponentCapturesPoint), true);
    co_await OpponentAttacks(knight, mage);

    auto archer = nearest(other, PawnType::Archer);
    auto target = nearest(own, PawnType::Knight);
    co_await OpponentMoves(archer, _boardQueryService->FindPathTo(ActionType::Attack, *archer, target->coordinates()));
    co_await OpponentAttacks(archer, target);
    auto cleric = nearest(other, PawnType::Cleric);
    co_await OpponentMoves(cleric, wayTo(*cleric, c.AddRows(1)));
    co_await ShowCommanderHit(own, match().EndTurn(), say(_book->ownCommanderHit));
}

Task<> PlayingState::SecondPlayerTurn() {
    co_await inState.join();
    const auto c = centre();
    const auto own = match().player();
    const auto& stamina = _configSubsystem->gameplay().staminaConstants;
    Ref<Pawn> target = board()->views().Pawns.At(c);
    if (!target) throw std::logic_error("a lesson needs somebody on the centre point");

    const auto knight = nearest(own, PawnType::Knight), archer = nearest(own, PawnType::Archer, 1),
               mage = nearest(own, PawnType::Mage);
    const int extra = match().stamina() - stamina.pointsPerTurn;    // more than any other match gives
    std::vector strikers{knight, archer};
    for (auto speech = say(_book->strikeBack, {{"{extra}", std::to_string(extra), {}}}); !strikers.empty();
         speech = say(_book->nextStriker)) {
        const auto striker = co_await SelectOneOf(strikers, speech);
        std::erase(strikers, striker);
        co_await (striker == knight ? StrikeWith(knight, target) : ShootWith(archer, target));
        co_await ShowSquare(striker->coordinates(), say(_book->hardActions), true);
    }
    co_await BeamWith(mage);
    co_await ShowSquare(c, say(_book->allFallen), true);

    const auto captor = co_await SelectOneOf(captors(), say(_book->takeFlame));
    co_await MoveTo(captor, wayTo(*captor, c), true);
    co_await ShowSquare(c, say(_book->capturePoint), true);

    co_await HealEither(mage, knight);

    co_await ShowCommanderHit(match().opponent(), EndTurn(say(_book->secondEndTurn)), say(_book->opponentCommanderHit));
}

Task<> PlayingState::StrikeWith(Ref<Pawn> knight, Ref<Pawn> target) {
    co_await inState.join();
    foretell(target);
    auto blow = std::make_shared<AttackAction>(knight->coordinates(), target->coordinates(), TargetType::Pawn);
    co_await PlanAction(knight, blow);
    const int cost = _configSubsystem->gameplay().staminaConstants.attackCost;
    match().CustomAttackResponseBuilder = [this, cost, pawn = target](Guid attacker, Guid target) {
        if (pawn) pawn->EstimatedIncomingDamageCalculator = {};
        return wire::AttackResponse{.attack = scriptedBlow(attacker, *match().state().GetPawn(target)),
                                    .inactive = true,
                                    .stamina = match().stamina() - cost};
    };
    co_await ExecAction(knight, blow, true, say(_book->attackStamina, {{"{cost}", std::to_string(cost), {}}}));
    match().CustomAttackResponseBuilder = {};
}

Task<> PlayingState::ShootWith(Ref<Pawn> archer, Ref<Pawn> target) {
    co_await inState.join();
    const auto c = target->coordinates();
    if (!board::attackSpace(archer->type()).IsValid(archer->coordinates(), c))
        co_await MoveTo(archer, waysToShoot(*archer), false, say(_book->approach));
    co_await SelectSkill(archer, SkillType::StunShot);
    auto shot = std::make_shared<SkillAction>(archer->coordinates(), c, SkillType::StunShot,
                                              skills::EffectFlags(SkillType::StunShot));
    foretell(target);
    auto* appearance = _skillsConfig->GetAppearance(SkillType::StunShot);
    co_await PlanAction(archer, shot,
                        sayOf(_book->planAction, ActionType::Skill,
                              {{"{skillColor}", ToHexRGB(appearance ? appearance->color : Color{1, 1, 1, 1}), {}}}));
    match().CustomExecSkillResponseBuilder = [this, pawn = target](Guid executor, BoardCoordinates square,
                                                                   SkillType skill) {
        if (pawn) pawn->EstimatedIncomingDamageCalculator = {};
        return stunShot(executor, square, skill);
    };
    co_await ExecAction(archer, shot, true);
    match().CustomExecSkillResponseBuilder = {};
}

// Whichever of the two he aims at, the one on the flame falls.
Task<> PlayingState::BeamWith(Ref<Pawn> mage) {
    co_await inState.join();
    const auto c = centre();
    co_await SelectPawn(mage, say(_book->strengths));
    const float share = _configSubsystem->gameplay().damageConstants.GetMageDistanceModifier(1);
    const auto aim = co_await ClickOnOneOf(
        {c.AddRows(1), c}, say(_book->beam, {{"{share}", std::to_string(int(std::lround(share * 100))), {}}}));
    if (!mage || !mage->selected()) co_return;
    auto beam = std::make_shared<AttackAction>(mage->coordinates(), aim, TargetType::Pawn);
    plan(*mage, beam);
    co_await ExecAction(mage, beam, true);
}

// Both are right, so nobody is told whom to take.
Task<> PlayingState::HealEither(Ref<Pawn> one, Ref<Pawn> other) {
    co_await inState.join();
    auto cleric = nearest(match().player(), PawnType::Cleric);
    const auto at = one->coordinates(), also = other->coordinates();
    auto& space = board::healSpace(cleric->type());
    co_await SelectPawn(cleric);
    co_await ShowSquare(cleric->coordinates(), say(_book->selectedCleric), true);
    if (!space.IsValid(cleric->coordinates(), at) || !space.IsValid(cleric->coordinates(), also)) {
        auto wayBesideBoth = [&](bool isSeen) {
            return _boardQueryService->FindPathTo(ActionType::Heal, *cleric, at, [&](auto& path) {
                auto end = path.destination();
                return end && space.IsValid(*end, also) && (!isSeen || _boardQueryService->IsSeen(*end));
            });
        };
        auto way = wayBesideBoth(true);
        co_await MoveTo(cleric, way.destination() ? way : wayBesideBoth(false), false);
    }
    const auto chosen = co_await ChooseSquare(at, also, say(_book->healEither));
    if (!cleric || !cleric->selected()) co_return;
    auto heal = std::make_shared<HealAction>(cleric->coordinates(), chosen);
    if (auto* healed = board()->views().Pawns.At(chosen)) healed->Target().forget();
    _actionService->Plan(heal);
    co_await ExecAction(cleric, heal, true);
    auto* healed = board()->views().Pawns.At(chosen);
    co_await ShowSquare(chosen, healed ? sayOf(_book->healed, healed->type()) : Speech(), true);
}

// Until it is struck.
void PlayingState::foretell(Ref<Pawn> target) {
    if (target)
        target->EstimatedIncomingDamageCalculator = [](const entities::Attributes& attributes) {
            return scriptedDamage(attributes.maxHitpoints());
        };
}

// ---- what the player does ------------------------------------------------------------------------------------------
Task<> PlayingState::SelectPawn(Ref<Pawn> pawn, std::optional<Speech> speech) {
    co_await inState.join();
    if (!pawn || pawn->selected()) co_return;
    co_await SelectOneOf({pawn}, speech ? *speech : sayOf(_book->selectPawn, pawn->type(), stepsOf(*pawn)));
}

Task<Ref<Pawn>> PlayingState::SelectOneOf(std::vector<Ref<Pawn>> pawns, Speech speech) {
    co_await inState.join();
    std::vector<BoardCoordinates> squares;
    for (auto& pawn : pawns) squares.push_back(pawn->coordinates());
    Scope choosing;    // whoever isn't meant says why
    choosing.atEnd(_boardQueryService->OnPawnClicked([squares](const Pawn& other) {
        if (!other.isPlayerOwned() || other.commander() || !other.feedback()
            || std::ranges::count(squares, other.coordinates()))
            return;
        other.feedback()->Say(localization::translated(other.inactive() ? "Board/Struck" : "Tutorial/NotYet"));
    }));
    const auto chosen = co_await ClickOnOneOf(squares, std::move(speech));
    const Ref<Pawn> pawn = board()->views().Pawns.At(chosen);
    select(*pawn);
    co_return pawn;
}

void PlayingState::select(Pawn& pawn) {
    pawn.Select();
    _actionService->Plan(std::make_shared<MoveAction>(pawn.coordinates()));    // lights what it reaches
}

Task<> PlayingState::PlanAction(Ref<Pawn> pawn, ActionPtr action, std::optional<Speech> speech) {
    co_await inState.join();
    if (!pawn || !pawn->selected()) co_return;
    auto clicked = _boardQueryService->WaitForCoordinateClick(*action->target, inState);
    if (!speech) speech = sayOf(_book->planAction, action->type);
    co_await ClickOnSquare(*action->target, *speech, clicked);
    if (pawn) plan(*pawn, action);
}

void PlayingState::plan(Pawn& pawn, ActionPtr action) {
    auto& tile = *board()->GetTile(*action->target);
    if (_ghost) _ghost->Destroy();
    if (action->type == ActionType::Move) _ghost = pawn.CreateGhost(&tile);
    else if (tile.pawn()) tile.pawn()->Target().forget();
    _actionService->Plan(action);
}

Task<> PlayingState::ExecAction(Ref<Pawn> pawn, ActionPtr action, bool deselectAfter, std::optional<Speech> speech) {
    co_await inState.join();
    if (!pawn || !pawn->selected() || _actionService->planned() != action) co_return;
    auto& plan = display().turn().plan();
    co_await Until([&] { return plan.action() == action || _actionService->planned() != action; }, 0);
    if (Ref<Button> button = plan.action() == action ? &plan.button() : nullptr) {
        blocker().ClickThroughMode = ClickThrough::All;
        blocker().Allow({&button->object()});
        const auto pressed = blocker().WaitForClickOn({&button->object()});
        // As in every match, a second press on the square does it, too.
        const auto again = _boardQueryService->WaitForCoordinateClick(*action->target, inState);
        guide().HasAnswer = [again] { return again.IsFinished(); };
        co_await guide().ChangeType(GuideType::Click, true);
        if (!speech) speech = sayOf(_book->execAction, action->type);
        co_await All({guide().PointAt(button->find<Rect>(), speech->position, _book->pointerSeconds), guide().Show()});
        if (!pressed.IsFinished() && !again.IsFinished()) co_await guide().ShowPopover(*speech);
        co_await Race({pressed, again});
        blocker().Disallow({&button->object()});
        guide().HasAnswer = {};
    }
    if (_ghost) _ghost->Destroy();
    if (pawn->selectedSkill() != SkillType::None) match().events().Pawns.OnSkillDeselected(pawn, pawn->selectedSkill());
    co_await All({guide().Hide(), ToPromise(_actionService->Execute(action))});
    if (deselectAfter) deselect();
    else if (pawn) _actionService->Plan(std::make_shared<MoveAction>(pawn->coordinates()));
}

Task<std::shared_ptr<MoveAction>> PlayingState::PlanMove(Ref<Pawn> pawn, std::vector<board::Path> ways, Speech speech) {
    co_await inState.join();
    std::vector<BoardCoordinates> ends;
    for (auto& way : ways)
        if (auto end = way.destination()) ends.push_back(*end);
    if (ends.empty() || !pawn || !pawn->selected()) co_return nullptr;
    const auto end = co_await ClickOnOneOf(ends, std::move(speech));
    if (!pawn) co_return nullptr;
    auto move = std::make_shared<MoveAction>(*std::ranges::find(ways, end, &board::Path::destination));
    plan(*pawn, move);
    co_return move;
}

Task<> PlayingState::MoveTo(Ref<Pawn> pawn, std::vector<board::Path> ways, bool deselectAfter,
                            std::optional<Speech> speech) {
    co_await inState.join();
    auto move = co_await PlanMove(pawn, std::move(ways), speech ? *speech : sayOf(_book->planAction, ActionType::Move));
    if (move) co_await ExecAction(pawn, move, deselectAfter);
}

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
    co_await Until([&] { return display.isVisible(); });
    auto* skills = display.findBelow<hud::PawnSkills>();
    co_await Explain(skills->find<Rect>(), {.speech = say(_book->skills), .offset = {0, 0.5f}, .keepsDark = true});
    Ref<hud::PawnSkill> button = skills->GetSkill(skill);
    if (!button) co_return co_await Lighten();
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
    auto played = match().events().Commands.WaitForCommandExecuted([=](auto& command) { return isMeant(*command); });
    co_await request;
    co_await played;
}

template <class Response> static auto by(const Guid& pawn) {
    return [=](const commands::ICommand& command) {
        return dynamic_cast<const commands::Command<Response>*>(&command) && command.Instigator() == pawn;
    };
}

Task<> PlayingState::OpponentMoves(Ref<Pawn> pawn, board::Path path) {
    co_await inState.join();
    if (!path.steps.empty())
        co_await WaitForCommand(match().Move(pawn->id(), path), by<wire::MovePawnResponse>(pawn->id()));
}
Task<> PlayingState::OpponentAttacks(Ref<Pawn> pawn, Ref<Pawn> target) {
    return WaitForCommand(match().Attack(pawn->id(), target->id(), TargetType::Pawn),
                          by<wire::AttackResponse>(pawn->id()));
}

// ---- what the script answers ---------------------------------------------------------------------------------------
wire::Attack PlayingState::scriptedBlow(Guid attacker, const match::ServerPawn& target) const {
    const int all = target.attributes.maxHitpoints(), damage = scriptedDamage(all);
    return gameplay::AttackBuilder::From(attacker)
        .Hit(target.id, TargetType::Pawn)
        .Type(wire::HitType::Hit)
        .WithEffect(wire::HitEffectType::Damage)
        .Source(attacker, wire::HitEffectSourceType::Pawn)
        .Target(target.id, TargetType::Pawn)
        .Value(damage)
        .Hitpoints(std::clamp(target.attributes.hitpoints() - damage, 0, all))
        .Return()
        .Return()
        .Build();
}

wire::ExecSkillResponse PlayingState::stunShot(Guid executor, BoardCoordinates square, SkillType skill) {
    const auto target = match().state().GetPawnAt(square);
    const auto& constants = _configSubsystem->gameplay().skillConstants;
    const auto* turns = constants.GetStatusEffects(skill).find(StatusEffectType::Stun);
    const int rest = constants.GetCooldown(skill);
    wire::ExecSkillResponse response{.executer = executor,
                                     .target = square,
                                     .skill = skill,
                                     .attack = scriptedBlow(executor, *target),
                                     .inactive = true,
                                     .range = match().state().GetPawn(executor)->attributes.range(),
                                     .stamina = match().stamina() - constants.GetSkillStaminaCost(skill)};
    response.statusEffects.set(target->id, {{.id = Guid::random(Application::current().random()),
                                             .type = StatusEffectType::Stun,
                                             .duration = turns ? *turns : 1}});
    response.skillStates.set(executor, {{skill, rest, rest}});
    return response;
}

}
