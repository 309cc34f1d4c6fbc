/*
 * Closes a season for each account that is no rival and has earned season XP. What the pass still
 * owes is granted first, since that is judged by the XP, the premium mark and the claims which
 * endSeason wipes afterwards. Then the old rank's rewards are laid up, the stars fall and the new
 * rank is read from them. Rewards are granted on the way, so the caller has to be inside a
 * World::change.
 */
#include "server/Seasons.h"

#include "server/Catalogue.h"
#include "server/Rewards.h"

namespace tindlewick::server {
namespace {

// Chests of a type already waiting are added to its entry, so rewards of several seasons pile up
// without a second entry for that type.
void addTo(wire::SeasonRewards& waiting, const wire::SeasonRewards& more) {
    waiting.gems += more.gems;
    for (auto& chest : more.chests) {
        auto same = std::ranges::find(waiting.chests, chest.nftType, &wire::ChestReward::nftType);
        if (same == waiting.chests.end()) waiting.chests.push_back(chest);
        else same->amount += chest.amount;
    }
}

// Nobody loses what he has earned because he looked a day too late.
void giveRestOfPass(World& world, const std::string& userId) {
    auto& account = world.account(userId);
    std::vector<wire::RewardDefinition> rest;
    int number = 0;
    for (auto& level : world.catalogue().rewards.season) {
        ++number;
        // The first level out of reach ends the walk, so the catalogue has to list levels by
        // rising XP.
        if (account.seasonXp < level.xp) break;
        for (bool premium : {false, true}) {
            auto& reward = premium ? level.premium : level.free;
            if (reward.type != wire::RewardType::None && (!premium || account.seasonPremium)
                && !isClaimed(account, slotName(number, premium)))
                rest.push_back(reward.definition());
        }
    }
    if (!rest.empty()) grant(world, userId, rest, wire::RewardSourceType::Seasonpass);
}

}

std::string slotName(int level, bool premium) {
    return fmt::format("season-{}-{}", level, premium ? "premium" : "free");
}

wire::Rank rankOf(const World& world, std::int32_t stars) {
    // The highest rank reached wins in whatever order the ranks come; with too few stars for any
    // it stays PeasantI.
    auto reached = wire::Rank::PeasantI;
    for (auto& [rank, information] : world.catalogue().server.rankInformation)
        if (stars >= information.minStars) reached = std::max(reached, rank);
    return reached;
}

void endSeason(World& world) {
    constexpr int starsOfARank = 12, kept = 8;    // nobody falls below the last of the peasants
    auto tookPart = [](auto&, auto& account) { return !account.isRival && account.seasonXp > 0; };
    for (auto& id : world.accounts.ids(tookPart)) {
        giveRestOfPass(world, id);
        auto& account = world.accounts.change(id);
        auto& profile = account.profile;
        if (auto* rank = world.catalogue().server.rankInformation.find(profile.currentRank)) {
            addTo(profile.unclaimedSeasonRewards, rank->seasonRewards);
            // From a rank that begins at 30 stars one falls to 18, from one at 12 to 8. Who has 8
            // or fewer keeps them.
            if (profile.rankingStars > kept) profile.rankingStars = std::max(kept, rank->minStars - starsOfARank);
        }
        profile.lastSeasonRank = profile.currentRank;
        profile.currentRank = profile.maxRankSeason = rankOf(world, profile.rankingStars);
        account.seasonXp = 0;
        account.seasonPremium = false;
        // The names are gathered first, so that claimed isn't changed while it is walked. Left in
        // place, they would make the same slots of the next season count as taken.
        std::vector<std::string> old;
        for (auto& [name, time] : account.claimed)
            if (name.starts_with("season-")) old.push_back(name);
        for (auto& name : old) account.claimed.erase(name);
    }
}

}
