/*
 * Turns the server's profile responses into a Profile and answers a few questions about it. Both
 * From() start with fromShared(), which fills what the two responses have in common; the full one
 * adds the player's own fields, the short one marks what isn't known. From then on the methods
 * only read the fields, and two of them also need the server's clock or the public address.
 */
#include "game/Core/Profile/Profile.h"
#include "engine/base/Application.h"
#include "engine/net/HttpClient.h"
#include "game/Core/Communication/CommunicationSubsystem.h"
#include "game/Core/Config/GameServerAddress.h"
#include "game/Core/Player/Constants.h"

namespace tindlewick::profile {
namespace {

// Counts from the Unix epoch, so 0 gives Constants::UNIX_TIME and not an empty value.
UtcTime fromSeconds(std::int64_t seconds) { return UtcTime(std::chrono::seconds(seconds)); }

// A field set here reaches both kinds of profile. The type stays Full unless the caller changes
// it.
Profile fromShared(const wire::GetProfileShortResponse& response) {
    Profile profile;
    profile.userId = response.userId;
    profile.userName = response.username;
    profile.memberSince = fromSeconds(response.created);
    profile.maxRank = response.maxRank;
    profile.currentRank = response.currentRank;
    profile.rankingStars = response.rankingStars;
    profile.currentPrestige = response.ranking;
    profile.currentPlace = response.currentRankPosition.value_or(0);
    return profile;
}

}

Profile Profile::From(const wire::GetProfileResponse& response, std::vector<wire::RefWithRank> referees,
                      std::optional<wire::RefRewardResponse> refRewards) {
    auto profile = fromShared(response);
    profile.wallet = response.wallet;
    profile.email = response.email;
    profile.referrer = response.referrer;
    profile.linkedAccounts = response.linkedAccounts;
    profile.claimableTokens = response.claimableTokens;
    profile.claimedGems = response.claimedGems;
    profile.needsWhitelistAuthentication = response.needsWhitelistAuthentication;
    profile.tokenBalance = response.tokenBalance;
    profile.premiumBalance = response.premiumBalance;
    profile.runestoneBalance = response.runestoneBalance;
    profile.rankedMatchesPlayed = response.rankedMatchesPlayed;
    profile.cashGamesRemaining = response.cashGamesRemaining;
    profile.energyRemaining = response.energyRemaining;
    profile.refId = response.refId;
    profile.lockedTokenBalance = response.lockedBalance;
    profile.pointBalance = response.pointBalance;
    profile.maintenance = response.maintenance;
    profile.walletType = response.walletType;
    profile.discordId = response.discordId;
    profile.discordVerified = response.discordVerified;
    // Each response gets a store of its own, so copies of the profile before keep theirs
    // unchanged. ProfilePrefs::PutInto() later lays the values set on this device over it.
    profile.userValues = std::make_shared<wire::UserValues>(response.userValues);
    profile.acceptedPolicyVersion = response.acceptedPoliciesVersion;
    profile.seasonReset = fromSeconds(response.seasonResetTime);
    profile.lastSeasonReset = fromSeconds(response.lastSeasonResetTime);
    profile.unclaimedSeasonRewards = response.unclaimedSeasonRewards;
    profile.lastSeasonRank = response.lastSeasonRank;
    profile.referees = std::move(referees);
    profile.refRewards = std::move(refRewards);
    profile.matchesPlayed = response.matchesPlayed;
    profile.maxRankSeason = response.maxRankSeason;
    profile.vpnBanned = response.vpnBanned;
    // This one comes in milliseconds, unlike the season times. 0 leaves the optional empty;
    // converted, it would be a cooldown that ended at the epoch.
    if (response.surrenderCooldown)
        profile.surrenderCooldown = UtcTime(std::chrono::milliseconds(response.surrenderCooldown));
    profile.surrenderCooldownType = response.surrenderCooldownType;
    profile.commanderType = response.commanderType;
    profile.commanderPetItemId = response.commanderPet.value_or("");
    profile.availableXPMatches = response.availableXPMatches;
    profile.unlockedFeatures = response.unlockedFeatures;
    profile.claimedTutorialCompletion = response.claimedTutorialCompletion;
    profile.revenge = response.revenge;
    return profile;
}

Profile Profile::From(const wire::GetProfileShortResponse& response) {
    auto profile = fromShared(response);
    profile.type = ProfileData::Short;
    // lockedTokenBalance stays empty here, so totalTokenBalance() gives -1 + 0 = -1 and still
    // reads as unknown.
    profile.tokenBalance = profile.claimableTokens = profile.pointBalance = -1;
    profile.walletType = wire::WalletType::SeedPhrase;
    profile.acceptedPolicyVersion = -1;
    profile.cashGamesRemaining = 15;
    return profile;
}

BigInteger Profile::totalLockedTokenBalance() const {
    BigInteger total;
    for (auto& locked : lockedTokenBalance) total += locked.balance;
    return total;
}

// The bound itself counts as less: with a span of 24 hours, a member since exactly 24 hours gets
// true here and false from IsMemberSinceMoreThan().
bool Profile::IsMemberSinceLessThan(std::chrono::milliseconds span) const {
    // By the server's clock, which has noted it: a device's may be wrong by hours.
    return library().single<communication::CommunicationSubsystem>().GetServerTimeCached() - memberSince <= span;
}

// Only refId is encoded, so that the prefix keeps its own ? and = signs. A short profile has no
// refId, and its link ends with the prefix.
std::string Profile::GetReflink() const {
    return config::PublicAddress(Constants::REFLINK_PREFIX) + net::percentEncoded(refId);
}

// An account that is listed with false doesn't count as linked. An empty list makes a guest too,
// so a short profile, whose list isn't filled, answers true whoever it belongs to.
bool Profile::IsGuest() const {
    return std::none_of(linkedAccounts.begin(), linkedAccounts.end(),
                        [](auto& account) { return account.second && account.first != wire::AccountType::Device; });
}

}
