#include "tools/simulation/program/Report.h"

#include <fmt/printf.h>

namespace tindlewick::simulation {

std::string Share::text() const {
    return of ? fmt::format("{:5.1f} % of {}", 100.f * float(won) / float(of), of) : "-";
}

namespace {
/// The side that did more of something: how often it won.
void countMore(Share& share, const Outcome& outcome, int a, int b) {
    if (a == b || outcome.end.winner == Player::None) return;
    share.add((a > b ? Player::A : Player::B) == outcome.end.winner);
}
}

void report(const std::vector<Outcome>& outcomes) {
    Share sideA, firstPlayer, spared[2], tired[2], stoodBack[2], mercies[2], idle[2], strayed[2], felled[2], rests[2],
        kills[2], heals[2], flames[2], lastFlames[2], sieges[2], posts[2], arrivals[2], blows[2], casters[2], lines[2],
        lastWalks[2], swung, unhurt, close, turned;
    std::vector<int> losses[2];
    Map<std::string, Share> reasons;
    Map<PawnType, Share> classes;
    Map<SkillType, Share> skills;
    Map<std::string, std::vector<const Outcome*>> boards;
    for (std::size_t i = 0; i < outcomes.size(); ++i) {
        auto& outcome = outcomes[i];
        if (!outcome.fault.empty()) continue;
        if (outcome.end.winner != Player::None) {
            sideA.add(outcome.end.winner == Player::A);
            firstPlayer.add(outcome.end.winner == (i % 2 ? Player::B : Player::A));
            losses[outcome.end.winner != (i % 2 ? Player::B : Player::A)].push_back(outcome.winnersLoss);
            swung.add(outcome.swings > 0);
            unhurt.add(outcome.winnersLoss == 0);
            close.add(std::abs(outcome.middleLead()) <= 100);
            turned.add(outcome.middleLead() * (outcome.end.winner == Player::A ? 1 : -1) < 0);
        }
        for (std::size_t side = 0; side < 2; ++side) {
            auto& endings = outcome.endings[side];
            auto player = (i + side) % 2;
            const std::pair<Share*, int> turns[] = {{tired, endings.tired},         {spared, endings.spared},
                                                    {stoodBack, endings.stoodBack}, {mercies, endings.mercies},
                                                    {idle, endings.idle},           {strayed, endings.strayed}};
            for (auto [shares, won] : turns) shares[player].won += won, shares[player].of += endings.turns;
            const std::pair<Share*, Endings::Taken> chances[] = {
                {rests, endings.rests}, {sieges, endings.sieges},       {kills, endings.kills},
                {heals, endings.heals}, {flames, endings.flames},       {lastFlames, endings.lastFlames},
                {posts, endings.posts}, {arrivals, endings.arrivals},   {casters, endings.casters},
                {lines, endings.lines}, {lastWalks, endings.lastWalks}, {blows, endings.blows}};
            for (auto [shares, chance] : chances) shares[player].won += chance.taken, shares[player].of += chance.had;
            felled[1 - player].won += endings.felled.taken, felled[1 - player].of += endings.felled.had;
        }
        for (auto& reason : enumeratorsOf<wire::MatchResultReason>().declared)
            reasons.slot(std::string(reason.name)).add(int(outcome.end.reason) == reason.value);
        for (auto type : {PawnType::Knight, PawnType::Archer, PawnType::Mage, PawnType::Cleric})
            countMore(classes.slot(type), outcome, outcome.picked[0][int(type)], outcome.picked[1][int(type)]);
        for (auto& skill : enumeratorsOf<SkillType>().declared)
            if (auto type = SkillType(skill.value); type != SkillType::None) {
                auto used = [&](int side) {
                    return outcome.skills[side].contains(type) ? *outcome.skills[side].find(type) : 0;
                };
                countMore(skills.slot(type), outcome, used(0), used(1));
            }
        boards.slot(outcome.board).push_back(&outcome);
    }

    fmt::print("won by the first player {}\n", firstPlayer.text());
    fmt::print("won by side A          {}\n", sideA.text());
    fmt::print("\nturns ended                              first player     second player\n"
               "  with a blow still possible            {:16} {}\n  too tired for a blow                  {:16} {}\n"
               "  behind, and not as near as possible   {:16} {}\n  with somebody still to be felled      {:16} {}\n"
               "  with somebody idle for three          {:16} {}\n  with somebody far from his friends    {:16} {}\n"
               "  with two in line for a mage           {:16} {}\n"
               "walks of the last two for nothing       {:16} {}\n"
               "pawns felled far from their friends     {:16} {}\n"
               "pawns at rest, away from flames         {:16} {}\n"
               "pawns who left a flame for nothing      {:16} {}\n"
               "pawns felled as soon as on a flame      {:16} {}\n"
               "blows at whom was hurt less             {:16} {}\n",
               spared[0].text(), spared[1].text(), tired[0].text(), tired[1].text(), stoodBack[0].text(),
               stoodBack[1].text(), mercies[0].text(), mercies[1].text(), idle[0].text(), idle[1].text(),
               strayed[0].text(), strayed[1].text(), lines[0].text(), lines[1].text(), lastWalks[0].text(),
               lastWalks[1].text(), felled[0].text(), felled[1].text(), rests[0].text(), rests[1].text(),
               posts[0].text(), posts[1].text(), arrivals[0].text(), arrivals[1].text(), blows[0].text(),
               blows[1].text());
    fmt::print("\nfollies in a match                      first player     second player\n");
    auto tell = [&](const char* name, int first, int second) {
        auto each = [&](int count) { return double(count) / double(std::max<std::size_t>(outcomes.size(), 1)); };
        fmt::print("  {:37} {:<16.2f} {:.2f}\n", name, each(first), each(second));
    };
    for (std::size_t folly = 0; folly < std::size(Follies::names); ++folly) {
        int counts[2] = {};
        for (std::size_t i = 0; i < outcomes.size(); ++i)
            for (std::size_t side = 0; side < 2; ++side)
                counts[(i + side) % 2] += outcomes[i].follies[side].all()[folly];
        tell(Follies::names[folly], counts[0], counts[1]);
    }
    int unharmed[2] = {};
    for (std::size_t i = 0; i < outcomes.size(); ++i)
        for (std::size_t side = 0; side < 2; ++side) unharmed[(i + side) % 2] += !outcomes[i].isBurned[1 - side];
    tell("never burned the other's commander", unharmed[0], unharmed[1]);
    auto middle = [](std::vector<int>& values) {
        std::ranges::sort(values);
        return values.empty() ? 0 : values[values.size() / 2];
    };
    fmt::print("lost by the winner's commander          {:<16} {}\n", middle(losses[0]), middle(losses[1]));
    fmt::print("the lead changed in {}, the winner's commander was never hurt in {}\n", swung.text(), unhurt.text());
    fmt::print("in the middle they were within 100 points in {}, and who was behind won {}\n", close.text(),
               turned.text());
    fmt::print("\nchances taken                          first player     second player\n"
               "  to fell somebody                      {:16} {}\n  to heal who has lost half              {:16} {}\n"
               "  to hold one more flame                {:16} {}\n"
               "    with one or two pawns left          {:16} {}\n  to hurt somebody on a flame           {:16} {}\n"
               "  to hurt a mage or cleric              {:16} {}\n",
               kills[0].text(), kills[1].text(), heals[0].text(), heals[1].text(), flames[0].text(), flames[1].text(),
               lastFlames[0].text(), lastFlames[1].text(), sieges[0].text(), sieges[1].text(), casters[0].text(),
               casters[1].text());
    fmt::print("\nended by\n");
    for (auto& [name, share] : reasons)
        if (share.won) fmt::print("  {:20} {}\n", name, share.text());
    fmt::print("\nwon by the side with more of a class\n");
    for (auto& [type, share] : classes)
        fmt::print("  {:20} {}\n", enumeratorsOf<PawnType>().name(int(type)), share.text());
    fmt::print("\nwon by the side that used a skill more often\n");
    for (auto& [type, share] : skills)
        fmt::print("  {:20} {}\n", enumeratorsOf<SkillType>().name(int(type)), share.text());
    fmt::print("\nboard                  matches  turns  minutes  first blow  commander fell  won by who begins\n");
    auto show = [](std::string_view name, const std::vector<const Outcome*>& matches) {
        auto median = [&](auto value) {
            std::vector<float> values;
            for (auto* match : matches) values.push_back(value(*match));
            std::ranges::nth_element(values, values.begin() + std::ssize(values) / 2);
            return values[values.size() / 2];
        };
        auto slain = std::ranges::count_if(
            matches, [](auto* match) { return match->end.reason == wire::MatchResultReason::KingSlayed; });
        Share beginner;
        for (auto* match : matches)
            if (match->end.winner != Player::None) beginner.add(match->end.winner == match->begins);
        fmt::print("  {:20} {:7} {:6} {:8.1f} {:11} {:13.1f} %  {:>17}\n", name, matches.size(),
                   median([](auto& match) { return float(match.turns); }),
                   median([](auto& match) { return match.minutes(); }),
                   median([](auto& match) { return float(match.firstBlow); }),
                   100. * double(slain) / double(matches.size()), beginner.text());
    };
    std::vector<const Outcome*> all;
    for (auto& [name, matches] : boards) {
        show(name, matches);
        all.insert(all.end(), matches.begin(), matches.end());
    }
    if (!all.empty()) show("all", all);
}

}
