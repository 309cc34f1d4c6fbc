/*
 * Works out what a player's VIP experience brings: bonus numbers, unlocked functions, and a
 * refusal for what is still locked. The level is looked up from the experience at each question,
 * so what addVipXp() adds counts from the next one on. Bonuses and functions both rest on that
 * lookup.
 */
#include "server/Vip.h"

namespace tindlewick::server {

const AuthoredVipLevel& vipLevel(const World& world, const Account& account) {
    auto& levels = world.catalogue().rewards.vip;
    // The last level within reach wins, so the table must rise and can't be empty. With thresholds
    // 0, 100 and 300, 150 points give the second.
    auto* reached = &levels.front();
    for (auto& level : levels)
        if (account.vipXp >= level.xp) reached = &level;
    return *reached;
}

std::int32_t vipBonus(const World& world, const Account& account, wire::VipFeatureType feature) {
    for (auto& one : vipLevel(world, account).features)
        if (one.type == feature && !one.intMetaData.empty()) return one.intMetaData.begin()->second;
    return 0;
}

std::vector<wire::UnlockableFeature> unlockedFeatures(const World& world, const Account& account) {
    std::vector<wire::UnlockableFeature> unlocked;
    // A function that both the level and the account unlock is listed once.
    auto add = [&](std::string_view identifier) {
        if (!identifier.empty()
            && std::ranges::find(unlocked, identifier, &wire::UnlockableFeature::identifier) == unlocked.end())
            unlocked.push_back({wire::UnlockableFeatureType::Function, std::string(identifier)});
    };
    for (auto& feature : vipLevel(world, account).features)
        add(wire::GetFeatureIdentifierFromVipFeatureType(feature.type));
    for (auto& identifier : account.unlocked) add(identifier);
    return unlocked;
}

void requireFeature(const World& world, const Account& account, wire::VipFeatureType feature) {
    // A feature without an identifier is refused to everybody, since empty ones are not listed.
    const auto name = wire::GetFeatureIdentifierFromVipFeatureType(feature);
    if (std::ranges::none_of(unlockedFeatures(world, account), [&](auto& one) { return one.identifier == name; }))
        throw Refusal(wire::ErrorCode::Generic, "A higher VIP level opens this");
}

void addVipXp(World& world, const std::string& userId, std::int32_t amount, wire::RewardSourceType source,
              const std::string& sourceId) {
    if (amount <= 0) return;
    world.accounts.change(userId).vipXp += amount;
    world.notify(userId, wire::NotificationCode::VipXpReceived,
                 wire::VipXpReceivedNotification{source, sourceId, amount});
}

}
