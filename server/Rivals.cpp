#include "server/Rivals.h"

namespace tindlewick::server {
namespace {
constexpr int highest = 11;
}

// The second rival is as strong as the first, but may begin.
float Challenge::share() const {
    constexpr float first = 0.895f, most = 1.1f;
    return std::min(first + (1 - first) * float(std::max(level - 1, 0)) / (equal - 1), most);
}

float Challenge::strength() const { return level < equal ? 0 : float(level - equal) / 4; }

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
