/*
 * Describes one ability as data, and turns it into a match to begin with and the answer that match
 * then receives. Validate checks that the parts fit together. ToContext sets up layout, pawns and
 * commanders and remembers whether the case is mirrored; Play then looks the participants up by
 * their squares in the running match and hands it the matching response. Because placeOf reads the
 * remembered flag, ToContext has to come before Play and reach, and the match must have been made
 * from the same context.
 */
#include "game/Board/Bench/AbilityCase.h"

#include "engine/base/Enums.h"
#include "engine/base/Random.h"
#include "engine/base/Values.h"
#include "game/Core/Match/MatchContext.h"
#include "protocol/Faces.h"
#include "rules/boards/EditorLayout.h"

namespace tindlewick::bench {

using wire::PawnType, wire::Player, wire::TargetType;

DATA_ASSET(AbilityCase, DataAsset)

bool Square::parse(std::string_view text, Square& square) {
    float both[2];
    // On failure the square keeps what it had. The numbers are read as floats and cut to whole
    // ones.
    if (!parseNumbers(text, both, 2)) return false;
    square.at = {int(both[0]), int(both[1])};
    return true;
}
void Square::print(std::string& out) const { out += fmt::format("{} {}", at.row, at.column); }

static std::vector<wire::StatusEffect> toList(const Map<wire::StatusEffectType, int>& turns) {
    std::vector<wire::StatusEffect> list;
    for (auto& [type, left] : turns)
        list.push_back({Guid::random(Application::current().random()), type, left, left, true, true});
    return list;
}

/// Whoever is tried is somebody, as in a match.
struct Person {
    const char* name;
    int face;
};
static Person personOf(PawnType type, Player player) {
    const bool isOwn = player == Player::A;
    switch (type) {
    case PawnType::Knight: return isOwn ? Person{"Halo", 4} : Person{"Brandt", 2};
    case PawnType::Archer: return isOwn ? Person{"Shimmer", 6} : Person{"Sable", 1};
    case PawnType::Mage: return isOwn ? Person{"Fuse", 6} : Person{"Osric", 0};
    case PawnType::Cleric: return isOwn ? Person{"Blaze", 1} : Person{"Mirren", 3};
    default: return {"", 0};
    }
}

wire::GameplayPawn PawnDefinition::ToGameplayPawn() const {
    wire::GameplayPawn pawn;
    if (definition) {
        // A copy, so that setting the type and repairing the entry leave the asset as it is.
        auto entry = *definition;
        entry.type = type;
        entry.Repair();
        pawn = entry.ToGameplayPawn(player, wire::Rank::Grandmaster, library().single<config::ConfigSubsystem>(),
                                    library().single<items::ItemSubsystem>());
    } else {
        pawn.id = Guid::random(Application::current().random());
        pawn.type = type, pawn.player = player, pawn.name = personOf(type, player).name;
        pawn.hitpoints = pawn.maxHitpoints = 600;
        pawn.range = pawn.maxRange = 4;
    }
    pawn.heroId = pawn.id.text();
    // The face follows from the hero id, so suffixes -0, -1 and so on are tried until one yields
    // the wanted face. It must be a face that faceOf can return, or the loop wouldn't end. Pawns
    // from an armory entry keep their plain id.
    for (int i = 0; !definition && heroes::faceOf(pawn.heroId) != personOf(type, player).face; ++i)
        pawn.heroId = fmt::format("{}-{}", pawn.id.text(), i);
    // As written in the case; ToContext replaces it with the mirrored place where needed.
    pawn.coordinates = at.at;
    // The maximum stays: a start of 200 leaves a pawn without an entry at 200 of 600.
    pawn.hitpoints = startHitpoints.value_or(pawn.hitpoints);
    pawn.statusEffects = toList(statusEffects);
    return pawn;
}

// ---- is it one? -----------------------------------------------------------------------------------------------------
PawnType AbilityCase::executorType() const {
    // A skill's number carries its pawn type in the hundreds: 203 / 100 gives type 2. For other
    // actions the executor's own type is returned, so the comparison in Validate can't fail.
    return _action == CaseAction::Skill ? PawnType(int(_skill) / 100) : _executor.type;
}

std::vector<std::string> AbilityCase::Validate() const {
    std::vector<std::string> faults;
    if (_action == CaseAction::Skill && _skill == wire::SkillType::None) return {"No skill named"};
    if (_executor.type != executorType())
        faults.push_back(
            fmt::format("Executor has type '{}' but should have '{}'", nameOf(_executor.type), nameOf(executorType())));
    // What follows pairs targets with hits by square, which has no meaning without hits or when
    // the hits go to obstacles.
    if (_hits.empty() || !_hasPawnTargets) return faults;
    if (_targets.empty()) faults.push_back("No targets defined");
    // With hits but no targets this is reported along with the message above.
    if (_targets.size() < _hits.size()) faults.push_back("Not enough targets defined for the hits");
    if (_targets.size() > _hits.size()) faults.push_back("Too many targets defined for the hits");
    for (auto& target : _targets) {
        const auto place = target.at.at.ToString();
        const auto hits = std::ranges::count_if(_hits, [&](auto& hit) { return hit.target.at == target.at.at; });
        if (hits > 1)
            faults.push_back(fmt::format("For target at {} there are too many ({}) hits defined", place, hits));
        if (hits == 0) faults.push_back(fmt::format("For target at {} there are no hits defined", place));
        // Unless it misses, a hit needs at least one effect without a square of its own, as that
        // is the kind which falls on the hit's target. A hit whose sole effect names another
        // square is reported.
        for (auto& hit : _hits)
            if (hit.target.at == target.at.at && hit.type != wire::HitType::Miss
                && std::ranges::none_of(hit.effects, [](auto& effect) { return !effect.target.IsValid(); }))
                faults.push_back(fmt::format("For target at {} there are no hit effects defined", place));
    }
    return faults;
}

// ---- the match ------------------------------------------------------------------------------------------------------
BoardCoordinates AbilityCase::placeOf(Square square) const {
    // Turns the board by half around its middle square, row 7 and column 6: 6 8 becomes 8 4, and a
    // second turn leads back. The thrones at 0 6 and 14 6 change places.
    return _isMirrored ? BoardCoordinates{14 - square.at.row, 12 - square.at.column} : square.at;
}

std::pair<BoardCoordinates, BoardCoordinates> AbilityCase::reach() const {
    // The first that exists wins: the square aimed at, the first target, the end of the path, and
    // at last the executor itself, in which case both ends are equal.
    const auto to = _target.IsValid()   ? _target
                    : !_targets.empty() ? _targets[0].at
                    : _path.empty()     ? _executor.at
                                        : _path.back();
    return {placeOf(_executor.at), placeOf(to)};
}

match::MatchContext AbilityCase::ToContext(bool isMirrored) const {
    // Kept for placeOf, and so for every later lookup by square, until the next call.
    _isMirrored = isMirrored;
    match::MatchContext context;
    context.phase = wire::MatchPhase::Playing;
    // The device stays on side A; mirroring changes who acts.
    context.player = Player::A, context.activePlayer = isMirrored ? Player::B : Player::A;
    context.turnTime = 60, context.stamina = 10;
    context.layout = library().asset<board::EditorLayout>("Layouts/" + _layout).toLayout();
    for (auto& point : context.layout.capturePoints)    // flames of the other side strike a commander
        if (_action == CaseAction::CommanderHit) point.capturedBy = isMirrored ? Player::A : Player::B;
    context.commanders.set(Player::A, {wire::CommanderType::Rorevo, {}});
    context.commanders.set(Player::B, {wire::CommanderType::Zevid, {}});
    auto add = [&](const PawnDefinition& definition) {
        auto pawn = definition.ToGameplayPawn();
        pawn.coordinates = placeOf(definition.at);
        if (isMirrored) pawn.player = definition.player == Player::A ? Player::B : Player::A;
        // The pawn's own list is passed on instead of a new one from toList, so both places hold
        // the same effect ids.
        context.effects.set(pawn.id, pawn.statusEffects);
        context.pawns.push_back(pawn);
    };
    add(_executor);
    for (auto& target : _targets) add(target);
    for (auto player : {Player::A, Player::B}) {
        // Already a place on the board, so it doesn't go through placeOf: side A has row 0 in
        // mirrored cases too. A throne that the case has filled is left alone, which lets a case
        // bring its own commander.
        const BoardCoordinates throne{player == Player::A ? 0 : 14, 6};
        if (std::ranges::none_of(context.pawns, [&](auto& pawn) { return pawn.coordinates == throne; }))
            context.pawns.push_back(PawnDefinition{PawnType::Commander, player, {throne}}.ToGameplayPawn());
    }
    return context;
}

// ---- the answer -----------------------------------------------------------------------------------------------------
AbilityCase::Found AbilityCase::find(match::Match& match, Square square) const {
    const auto place = placeOf(square);
    // A pawn comes before an obstacle on the same square.
    if (auto pawn = match.state().GetPawnAt(place)) return {pawn->id, TargetType::Pawn, pawn->attributes.hitpoints()};
    if (auto obstacle = match.state().GetObstacleAt(place))
        return {obstacle->id, TargetType::Obstacle,
                obstacle->behaviours.destructible ? obstacle->behaviours.destructible->hitpoints : 1};
    // Names the square as the case has it, not the mirrored one, so that it can be found in the
    // asset.
    throw std::invalid_argument(fmt::format("{}: nobody stands on {}", path(), square.at.ToString()));
}

std::vector<wire::Hit> AbilityCase::BuildHits(match::Match& match) const {
    // Hitpoints by id, carried across all the hits, since the match itself doesn't change while
    // the answer is built. Two blows of 250 on a pawn with 600 leave 350 and then 100; a third of
    // 200 leaves 0, not -100.
    Map<Guid, int> left;
    std::vector<wire::Hit> hits;
    for (auto& definition : _hits) {
        auto target = find(match, definition.target);
        // The reference holds until the next emplace_back, which comes after the inner loop is
        // done with it.
        auto& hit = hits.emplace_back();
        hit.type = definition.type, hit.critical = definition.critical;
        hit.target = target.id, hit.targetType = target.type;
        for (auto& one : definition.effects) {
            auto whom = one.target.IsValid() ? find(match, one.target) : target;
            if (!left.find(whom.id)) left.set(whom.id, whom.hitpoints);
            auto& hitpoints = *left.find(whom.id);
            // Whatever isn't a heal is subtracted, so an effect that costs no hitpoints needs a
            // value of 0.
            hitpoints = std::max(0, hitpoints + (one.type == wire::HitEffectType::Heal ? one.value : -one.value));
            hit.effects.push_back({.type = one.type,
                                   .sourceType = one.sourceType,
                                   .source = find(match, _executor.at).id,
                                   .targetType = whom.type,
                                   .target = whom.id,
                                   .value = one.value,
                                   .hitpoints = hitpoints,
                                   .statusEffect = one.statusEffect,
                                   .attribute = one.attribute});
        }
    }
    return hits;
}

wire::StatusEffects AbilityCase::BuildStatusEffects(match::Match& match) const {
    wire::StatusEffects effects;
    for (auto& held : _statusEffects) effects.set(find(match, held.at).id, toList(held.effects));
    return effects;
}

void AbilityCase::Play(match::Match& match) const {
    // Throws if nobody stands on the executor's square, so a case whose executor has walked away
    // needs a new match before it is played again.
    const auto executor = find(match, _executor.at).id;
    // Some effects reach a match as part of a turn change. This one passes the turn to the other
    // player and carries the payload as its single action.
    auto change = [&](auto payload) {
        match.HandleTurnChanged({.player = match.activePlayer() == Player::A ? Player::B : Player::A,
                                 .phase = wire::MatchPhase::Playing,
                                 .time = 60,
                                 .stamina = 10,
                                 .actions = {wire::TurnChangeAction::From(true, std::move(payload))}});
    };
    switch (_action) {
    case CaseAction::Skill: {
        wire::ExecSkillResponse answer{.executer = executor, .target = reach().second, .skill = _skill};
        // A skill tells just where the executor ends up, so the last square is enough; a move
        // below lists its steps.
        if (!_path.empty()) answer.destinations.set(executor, placeOf(_path.back()));
        if (!_hits.empty()) answer.attack = wire::Attack{executor, BuildHits(match)};
        answer.statusEffects = BuildStatusEffects(match);
        answer.inactive = true, answer.stamina = 6;
        return match.HandleSkill(answer);
    }
    case CaseAction::Attack:
        return match.HandleAttack({.attack = {executor, BuildHits(match)},
                                   .statusEffects = BuildStatusEffects(match),
                                   .inactive = true,
                                   .stamina = 6});
    case CaseAction::Move: {
        wire::MovePawnResponse answer{.mover = executor, .from = placeOf(_executor.at)};
        for (auto& step : _path) answer.steps.push_back(placeOf(step));
        return match.HandleMove(answer);
    }
    case CaseAction::SelfHeal:
        // Sends the new total and the amount: someone at 200 with a heal of 150 gets 350 and 150.
        return change(wire::SelfHealPayload{{{executor, find(match, _executor.at).hitpoints + _heal, _heal}}});
    case CaseAction::PassiveHit: return change(wire::PassiveHitPayload{BuildHits(match)});
    case CaseAction::CommanderHit: {
        auto hits = BuildHits(match);
        // Uses the first effect of the first hit. A case without one throws at the checked at()
        // calls, which braces evaluate before the unchecked accesses to their right.
        wire::CommanderHitPayload payload{
            hits.at(0).target, hits[0].effects.at(0).value, hits[0].effects[0].hitpoints, {}};
        // Names each point by the first square of its zone, so a zone must not be empty.
        for (auto& point : match.state().CapturePoints()) payload.capturePoints.push_back(point.zone[0]);
        return change(payload);
    }
    }
}

}
