/*
 * Works out how strong a computer's army is beside a player's and scales its pawns to fit.
 * Challenge reads a share of power and a playing strength from one table by level, and moves that
 * level after a match. Meeting bends the share by what both sides led when they last met, and
 * matchTo applies a share to the pawns in place.
 */
#include "server/Rivals.h"

namespace tindlewick::server {
namespace {
// None plays badly: the first have less to play with, and the last plays as well as he can.
struct Step {
    float share, strength;
};
constexpr Step steps[] = {{0.86f, 0},     {0.87f, 0},    {0.89f, 0}, {0.92f, 0},    {0.95f, 0},
                          {0.97f, 0.25f}, {0.98f, 0.5f}, {1, 1},     {1.02f, 1.5f}, {1.06f, 2}};
constexpr int highest = int(std::size(steps)) - 1;

const Step& stepOf(int level) { return steps[std::clamp(level, 0, highest)]; }
}

float Challenge::share() const { return stepOf(level).share; }
float Challenge::strength() const { return stepOf(level).strength; }

Challenge Challenge::after(wire::MatchResultType result, int lost) const {
    constexpr int heroes = 8, fall = 5;
    int change = 0;
    // Won without a loss the level rises by 8 / 2 + 1 = 5; with three heroes lost by 5 / 2 + 1 =
    // 3, and by 1 at the least.
    if (result == wire::MatchResultType::Win) change = std::max(heroes - lost, 0) / 2 + 1;
    if (result == wire::MatchResultType::Lose) change = -fall;
    // Level 0 belongs to a fresh Challenge alone: even a defeat at level 0 leads to 1.
    return {std::clamp(level + change, 1, highest)};
}

float Meeting::share(float wanted, std::int32_t now, bool isVictor) const {
    if (now <= 0 || rival <= 0) return wanted;
    const float before = float(rival) / float(now);
    // Led the rival 1.1 times as much and 0.9 is wanted, he gets 1.0; the minimum keeps him from
    // growing where more is wanted.
    if (isVictor) return std::min(before, (before + wanted) / 2);
    constexpr float leeway = 0.05f;    // who falls farther behind is no match any more
    // With own 1000, rival 900 and now 1200 this is (900 + 100) / 1200 = 0.83; wanted 0.95 lifts
    // it to 0.90.
    const float grown = (float(rival) + float(std::max(now - own, 0)) / 2) / float(now);
    return std::clamp(grown, wanted - leeway, wanted);
}

std::int32_t powerOfCore(const std::vector<wire::GameplayPawn>& army) {
    std::int32_t power = 0;
    for (auto& pawn : army) power += pawn.isCore ? pawn.ancientPower : 0;
    return power;
}

void matchTo(std::vector<wire::GameplayPawn>& army, const std::vector<wire::GameplayPawn>& players, float share,
             std::int32_t mostPower) {
    constexpr float least = 0.7f, most = 1.5f;    // of what his heroes have
    using Pawn = wire::GameplayPawn;
    for (auto number : {&Pawn::ancientPower, &Pawn::hitpoints, &Pawn::maxHitpoints, &Pawn::attack, &Pawn::defense}) {
        auto sum = [&](auto& pawns) {
            float total = 0;
            for (auto& pawn : pawns) total += pawn.isCore ? float(pawn.*number) : 0;
            return total;
        };
        const float own = sum(army);
        // A sum of zero can't be scaled, and would be divided by below.
        if (own <= 0) continue;
        float factor = std::clamp(share * sum(players) / own, least, most);
        // This comes after the clamp, so the limit holds even where it asks for less than the
        // least factor.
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
