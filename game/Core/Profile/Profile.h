#pragma once

#include "engine/base/Clock.h"
#include "protocol/Profile.h"

namespace tindlewick::profile {

ENUM(ProfileData, std::int32_t, Full = 0, Short)

/// The client's picture of one account: all of the player's own, or the little that is known of another one. Copies
/// share their user values: what one sets, all see.
struct Profile {
    ProfileData type{};
    std::string userId, userName = "Default", wallet, email;
    wire::Rank maxRank{}, currentRank{};
    int currentPlace = 0;    ///< in the ranking; 0: none
    int currentPrestige = 0, rankingStars = 0;
    std::string referrer;
    UtcTime memberSince{};
    Map<wire::AccountType, bool> linkedAccounts;
    BigInteger claimableTokens;
    bool claimedGems = false, needsWhitelistAuthentication = false;
    BigInteger tokenBalance;    ///< -1 where it isn't known, as are the other balances
    int premiumBalance = 0, runestoneBalance = 0, rankedMatchesPlayed = 0, cashGamesRemaining = 0, energyRemaining = 0;
    std::string refId;
    std::vector<wire::SftBalance> lockedTokenBalance;
    BigInteger pointBalance;
    bool maintenance = false;
    wire::WalletType walletType{};
    std::string discordId;
    bool discordVerified = false;
    std::shared_ptr<wire::UserValues> userValues = std::make_shared<wire::UserValues>();
    int acceptedPolicyVersion = 0;
    UtcTime seasonReset{}, lastSeasonReset{};
    wire::SeasonRewards unclaimedSeasonRewards;
    std::optional<wire::Rank> lastSeasonRank;
    std::vector<wire::RefWithRank> referees;
    std::optional<wire::RefRewardResponse> refRewards;
    int matchesPlayed = 0;
    wire::Rank maxRankSeason{};
    bool vpnBanned = false;
    std::optional<UtcTime> surrenderCooldown;    ///< its end
    wire::SurrenderCooldownType surrenderCooldownType{};
    wire::CommanderType commanderType{};
    std::string commanderPetItemId;
    int availableXPMatches = 0;
    Map<wire::BoosterType, wire::Booster> boosters;
    std::vector<wire::UnlockableFeature> unlockedFeatures;
    bool claimedTutorialCompletion = false;
    std::optional<wire::Revenge> revenge;

    static Profile From(const wire::GetProfileResponse& response, std::vector<wire::RefWithRank> referees,
                        std::optional<wire::RefRewardResponse> refRewards);
    static Profile From(const wire::GetProfileShortResponse& response);

    BigInteger totalLockedTokenBalance() const;
    BigInteger totalTokenBalance() const { return tokenBalance + totalLockedTokenBalance(); }
    bool IsMemberSinceLessThan(std::chrono::milliseconds span) const;
    bool IsMemberSinceMoreThan(std::chrono::milliseconds span) const { return !IsMemberSinceLessThan(span); }
    std::string GetReflink() const;
    bool IsGuest() const;    ///< nothing but the device is linked
};

}
