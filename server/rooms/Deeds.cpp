/*
 * Counts what each side does in a match and adds the counts to its result. Each answer is booked
 * by side under text keys, and a blow's hits are counted the same way whether it was struck
 * directly or by a skill. The state handed in must already hold the answer's effect, as the killed
 * are looked up among the fallen too.
 */
#include "server/rooms/Deeds.h"

#include "engine/base/Json.h"

namespace tindlewick::server {
namespace {

using rules::MatchState, rules::PawnState, wire::HitType;

const PawnState* pawnOf(const MatchState& state, const Guid& id) {
    if (auto* pawn = state.pawn(id)) return pawn;
    auto fallen = std::ranges::find_if(state.fallen, [&](auto& pawn) { return pawn->id == id; });
    return fallen == state.fallen.end() ? nullptr : &**fallen;
}

// The flag picks one of a type's two names; a kill is counted under each.
std::string nameOf(wire::PawnType type, bool inQuests) {
    return std::string(enumeratorsOf<wire::PawnType>().name(int(type), inQuests));
}

}

std::string Deeds::outcome(const wire::MatchResultResponse& end) const {
    auto text = toJson(end);
    // Takes off the closing brace so that the counts can stand beside the result's own fields; the
    // }} at the end of the format prints it again. So {"x":1} becomes
    // {"x":1,"countsA":…,"countsB":…}.
    text.pop_back();
    return fmt::format(R"({},"countsA":{},"countsB":{}}})", text, toJson(a), toJson(b));
}

void Deeds::countCritical(wire::Player side, bool isCritical) {
    if (side == wire::Player::None) return;
    auto& counts = side == wire::Player::A ? a : b;
    // Critical, critical, plain, critical leaves the run at 1 and the longest at 2. The run is
    // itself one of the counts, so it lasts through a save.
    auto run = isCritical ? counts.slot("CriticalsInARow") + 1 : 0;
    counts.set("CriticalsInARow", run);
    counts.set("LandConsecutiveCrits", std::max(counts.slot("LandConsecutiveCrits"), run));
}

void Deeds::attack(const MatchState& state, const wire::Attack& attack) {
    auto* attacker = pawnOf(state, attack.attacker);
    if (!attacker) return;
    for (auto& hit : attack.hits) {
        auto* target = pawnOf(state, hit.target);
        if (!target) continue;
        if (hit.type == HitType::Heal) add(attacker->player(), "PawnsHealed");
        else countCritical(attacker->player(), hit.critical);
        // Felling a pawn of one's own side is neither a kill nor a loss.
        if (hit.type != HitType::Kill || target->player() == attacker->player()) continue;
        add(target->player(), "PawnsLost");
        add(attacker->player(), "PawnsKilled");
        add(attacker->player(), "PawnsKilled" + nameOf(target->type(), false));
        add(attacker->player(), "Pawns" + nameOf(target->type(), true) + "Killed");
    }
}

void Deeds::follow(const MatchState& state, const rules::Response& response) {
    if (auto* it = std::get_if<wire::AttackResponse>(&response.data)) {
        auto* attacker = pawnOf(state, it->attack.attacker);
        if (!attacker) return;
        // The first hit decides for the whole blow; one without hits counts as an attack.
        bool heals = !it->attack.hits.empty() && it->attack.hits[0].type == HitType::Heal;
        if (!heals) add(attacker->player(), "Attack");
        add(attacker->player(), nameOf(attacker->type(), true) + (heals ? "Heal" : "Attack"));
        attack(state, it->attack);
    }
    if (auto* it = std::get_if<wire::ExecSkillResponse>(&response.data)) {
        auto* user = pawnOf(state, it->executer);
        if (!user) return;
        add(user->player(), "UseSkill");
        add(user->player(), "UseSkill" + nameOf(user->type(), false));
        // The skill's hits count, but it doesn't raise "Attack".
        if (it->attack) attack(state, *it->attack);
    }
    if (auto* it = std::get_if<wire::TurnChangedResponse>(&response.data))
        for (auto& action : it->actions)
            if (auto* hit = std::get_if<wire::CommanderHitPayload>(&action.data))
                if (auto* commander = pawnOf(state, hit->target)) {    // only flames can hurt one
                    add(wire::Opponent(commander->player()), "CommanderAttack");
                    add(wire::Opponent(commander->player()), "DominationPointDamage", hit->damage);
                }
}

}
