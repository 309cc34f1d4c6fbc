/*
 * Tunes the numbers by which the computer plays by letting variants of them play each other.
 * knobsOf() lists each number with its step and bounds; improve() pushes them all up or down at
 * random, lets threads play the matches and then shifts each number toward the variants that led.
 * The random choices are drawn before the threads start, so which thread plays which pair doesn't
 * matter. toText() writes finished values as JSON with one group to a line.
 */
#include "tools/simulation/Contest.h"

#include "engine/base/Json.h"

#include <atomic>
#include <thread>

namespace tindlewick::simulation {
using gameplay::ai::Parameters;

namespace {

/// One value that may change, within what keeps its sense.
struct Knob {
    // Points into the parameters that knobsOf() was given, so a knob serves only as long as they
    // stay in place.
    float* value;
    float step, min, max;

    void turn(float by) const { *value = std::clamp(*value + by * step, min, max); }
};

// The order must be the same on every call, since improve() matches a pair's directions to the
// knobs by index alone.
std::vector<Knob> knobsOf(Parameters& all) {
    auto& [selection, heatmap, thresholds, multipliers, rewards, punishments, foresight] = all;
    std::vector<Knob> knobs{
        {&heatmap.dangerZoneBaseValue, 0.2f, 0, 5},
        {&heatmap.dangerZoneFalloff, 0.08f, 0.3f, 0.97f},
        {&heatmap.safeZoneBaseValue, 0.2f, -5, -0.1f},    // friends attract each other
        {&heatmap.safeZoneFalloff, 0.08f, 0.3f, 0.97f},
        {&thresholds.pushBonus, 0.5f, 0.5f, 6},
        {&thresholds.badAction, 0.1f, -1, 2},
        {&multipliers.move, 0.1f, 0.1f, 3},
        {&multipliers.push, 0.3f, 0.1f, 6},
        {&multipliers.pushBonus, 0.5f, 0, 10},
        {&multipliers.dangerAwareness, 0.1f, 0, 3},
        {&multipliers.wounds, 0.3f, 0.1f, 5},
        {&multipliers.damage, 0.4f, 0.1f, 8},
        {&multipliers.heal, 0.3f, 0, 8},
        {&multipliers.targetHpStrength, 0.1f, -0.9f, 0.9f},
        {&multipliers.targetAtkStrength, 0.1f, -0.9f, 0.9f},
        {&multipliers.targetDefStrength, 0.1f, -0.9f, 0.9f},
        {&punishments.friendlyFire, 0.5f, 0, 10},
        {&punishments.leavePlayerCapturePoint, 0.4f, 0, 12},
        {&punishments.desertion, 2, 0, 60},
        {&punishments.vanguard, 0.6f, 0, 12},
        {&punishments.alignment, 0.3f, 0, 12},
        {&punishments.exposure, 1, 5, 20},    // who walks into a crowd alone looks foolish even where it pays
        {&rewards.felling, 2, 0, 60},
        {&rewards.teamwork, 1.5f, 0, 60},
        {&rewards.reclaim, 0.6f, 0, 12},
        {&rewards.pursuit, 0.8f, 0, 12},
        {&rewards.siege, 0.6f, 0, 12},
        {&rewards.rotation, 0.6f, 0, 12},
        {&rewards.rescue, 1, 2, 60},
    };
    for (auto* reward : {&rewards.kill, &rewards.attack, &rewards.heal, &rewards.nearDeathAttack,
                         &rewards.killCapturePoint, &rewards.attackCapturePoint})    // points come first, whatever wins
        knobs.push_back({reward, 0.4f, 0, 12});
    knobs.push_back({&rewards.capturePlayerCapturePoint, 0.3f, -2, 6});
    for (auto& [skill, reward] : Map(rewards.skills)) knobs.push_back({&rewards.skills.slot(skill), 0.3f, -2, 6});
    return knobs;
}

}

// Each pair of opponents differs from the present values in all of them at once, one as far up as the other down. Who
// wins draws the values a little to his side; over thousands of matches what doesn't matter cancels out.
Parameters Contest::improve(Parameters values) const {
    constexpr int pairs = 48;
    Random random(seed);
    for (int round = 0; round < rounds; ++round) {
        struct Pair {
            std::vector<float> ways;
            std::uint64_t match;
            // From -2 to 2: matches won by the variant turned up, less those won by the one turned
            // down.
            int lead = 0;
        };
        std::vector<Pair> all(pairs);
        for (auto& pair : all) {
            for ([[maybe_unused]] auto& knob : knobsOf(values)) pair.ways.push_back(random.range(0, 2) ? 1.f : -1.f);
            pair.match = random.next();
        }
        auto turned = [&](const Pair& pair, float by) {
            // The knobs are made anew from the copy; those of the original would turn the shared
            // values.
            auto changed = values;
            auto knobs = knobsOf(changed);
            for (std::size_t i = 0; i < knobs.size(); ++i) knobs[i].turn(pair.ways[i] * by);
            return changed;
        };
        std::atomic<std::size_t> next = 0;
        auto work = [&] {
            // Each index goes to exactly one thread, so the leads need no lock.
            for (std::size_t i; (i = next++) < all.size();) {
                auto up = turned(all[i], 1), down = turned(all[i], -1);
                auto by = [](const Parameters& parameters) {
                    return [&parameters](auto& rules, auto& state, Random& dice) {
                        return chooseNext(rules, state, parameters, dice);
                    };
                };
                // Both variants play the same match once from each side. If A wins whoever plays
                // it, the two results cancel to 0.
                for (auto side : {Player::A, Player::B}) {
                    bool isUp = side == Player::A;
                    Simulation match{.ground = ground, .a = by(isUp ? up : down), .b = by(isUp ? down : up)};
                    match.leaning.isEqual = true;
                    auto winner = match.play(all[i].match).end.winner;
                    if (winner != Player::None) all[i].lead += winner == side ? 1 : -1;
                }
            }
        };
        {
            // The threads join at the end of this block, before any lead is read. At least one is
            // needed, or no match is played.
            std::vector<std::jthread> workers;
            for (unsigned i = 0; i < threads; ++i) workers.emplace_back(work);
        }
        // Falls from 0.03 to about 0.013 over 100 rounds, so that early rounds move far and late
        // ones settle. A sum of 10 in the first round turns a knob by 0.3 of its step.
        float pace = 0.03f / std::sqrt(1 + 4 * float(round) / float(rounds));    // in steps, for each match's lead
        auto knobs = knobsOf(values);
        for (std::size_t i = 0; i < knobs.size(); ++i) {
            float sum = 0;
            for (auto& pair : all) sum += pair.ways[i] * float(pair.lead);
            knobs[i].turn(sum * pace);
        }
    }
    for (auto& knob : knobsOf(values)) *knob.value = std::round(*knob.value * 100) / 100;
    return values;
}

// Breaks lines only in the two outer levels: each set of values opens its own block, each group in
// it takes one line, and what is deeper stays on that line. It goes by single letters and doesn't
// know strings, so none may hold brackets, commas or colons.
std::string toText(const std::vector<gameplay::ai::Parameters>& strengths) {
    std::string text;
    int depth = 0;
    for (char letter : toJson(strengths)) {
        if (letter == '}' || letter == ']') --depth;
        bool isOuter = depth < 2;
        if ((letter == '}' || letter == ']') && isOuter) text += '\n' + std::string(std::size_t(depth) * 2, ' ');
        text += letter;
        if (letter == ':') text += ' ';
        if (letter == '{' || letter == '[') ++depth, isOuter = depth <= 2;
        else if (letter == ',') isOuter = depth <= 2;
        else continue;
        if (isOuter) text += '\n' + std::string(std::size_t(depth) * 2, ' ');
        else if (letter == ',') text += ' ';
    }
    return text + '\n';
}

}
