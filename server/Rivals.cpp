#include "server/Rivals.h"

namespace tindlewick::server {
namespace {
constexpr int highest = 7;
}

// The first rival is there to be beaten, the second looks like the player's equal, and from the third on he plays
// better.
float Challenge::share() const {
    constexpr float first[] = {0.915f, 0.975f}, most = 1.1f, step = 0.025f;
    return level < 2 ? first[std::max(level, 0)] : std::min(1 + step * float(std::max(level - equal, 0)), most);
}

float Challenge::strength() const { return std::clamp(float(level - 1), 0.f, 2.f); }

Challenge Challenge::after(wire::MatchResultType result) const {
    int change = result == wire::MatchResultType::Win ? 1 : result == wire::MatchResultType::Lose ? -2 : 0;
    return {std::clamp(level + change, 0, highest)};
}

void matchTo(std::vector<wire::GameplayPawn>& army, const std::vector<wire::GameplayPawn>& players, float share,
             std::int32_t mostPower) {
    constexpr float least = 0.7f, most = 1.1f;    // of what his heroes have
    using Pawn = wire::GameplayPawn;
    for (auto number : {&Pawn::ancientPower, &Pawn::hitpoints, &Pawn::maxHitpoints, &Pawn::attack, &Pawn::defense}) {
        auto sum = [&](auto& pawns) {
            float total = 0;
            for (auto& pawn : pawns) total += pawn.isCore ? float(pawn.*number) : 0;
            return total;
        };
        const float own = sum(army);
        if (own <= 0) continue;
        float factor = std::clamp(share * sum(players) / own, least, most);
        if (number == &Pawn::ancientPower) factor = std::min(factor, float(mostPower) / own);
        float rest = 0;    // of rounding, which would add up
        for (auto& pawn : army) {
            const float exact = float(pawn.*number) * factor + rest;
            pawn.*number = int(std::lround(exact));
            rest = exact - float(pawn.*number);
        }
    }
}

}
