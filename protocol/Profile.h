/*
 * Holds the requests and answers for version checks, sessions, profiles, credentials, referrals
 * and matches, as plain records without logic. GetProfileShortResponse is the part of an account
 * that others may see; GetProfileResponse derives from it and adds balances, settings and limits
 * of the player's own account. Members travel under their own names unless as() gives another, and
 * those texts must keep their exact spelling and capitals. Times come in seconds in some members
 * and in milliseconds in others, so look at the member's note before comparing or converting.
 */
#pragma once

#include "protocol/Configuration.h"
#include "protocol/Rewards.h"

// A player's account as the server knows it, and the calls of the account and the session.
namespace tindlewick::wire {

ENUM(AccountType, std::int32_t, Facebook = 0, Apple, GameCenter, Google, Email, Device)
ENUM(WalletType, std::int32_t, PrivateKey = 0, SeedPhrase)
ENUM(SurrenderCooldownType, std::int32_t, None = 0, Surrender, Afk)
ENUM(UnlockableFeatureType, std::int32_t, None = 0, ShopItem, Function)
ENUM(VersionOutcome, std::int32_t, None = 0, Update, ForceUpdate, Proceed, ChangeEnvironment)

// ---- the session -------------------------------------------------------------------------------------------------
struct CheckVersionV2Request {
    Version version;
    std::string platform;
    FIELDS(version, platform)
};
struct CheckVersionV2Response {
    VersionOutcome outcome{};
    std::string outcomeArg;    ///< where to change to, for instance
    // The outcome travels as its name, such as ForceUpdate, so renaming an entry of VersionOutcome
    // changes the exchange.
    FIELDS((outcome, byName), outcomeArg)
};
struct NowResponse {
    std::int64_t timestamp = 0;    ///< milliseconds since 1970
    FIELDS(timestamp)
};
struct InitSessionRequest {
    // Plain text here, unlike the Version object in CheckVersionV2Request.
    std::string version, platform;
    FIELDS(version, platform)
};
struct CheckDeviceIdRequest {
    std::string deviceId;
    FIELDS(deviceId)
};
struct CheckDeviceResponse {
    bool hasUnlinkedAccount = false, hasLinkedAccounts = false;
    // Kinds of account only; the answer carries no names or ids of the accounts themselves.
    std::vector<AccountType> accountTypes;
    FIELDS(hasUnlinkedAccount, hasLinkedAccounts, accountTypes)
};

// ---- the profile -------------------------------------------------------------------------------------------------
struct GetProfileRequest {
    std::optional<std::string> userId;    ///< none: one's own
    FIELDS(userId)
};

/// What others may see.
struct GetProfileShortResponse {
    std::int32_t ranking = 0, rankingStars = 0;
    Rank maxRank{}, currentRank{};
    std::string userId, displayName, username, avatarUrl, timezone, location;
    std::int64_t created = 0, modified = 0;             ///< seconds since 1970
    std::optional<std::int32_t> currentRankPosition;    ///< none: unplaced
    bool claimedGems = false;
    Rank maxRankSeason{};
    CommanderType commanderType{};
    std::optional<std::string> commanderPet;    ///< the item's id
    // Three members differ from their wire names only by a capital: userName, timeZone and the
    // like have to match exactly. The list is taken over by GetProfileResponse through FIELDS_OF.
    FIELDS(ranking, rankingStars, maxRank, currentRank, userId, displayName, (username, as("userName")), avatarUrl,
           (timezone, as("timeZone")), location, created, modified, currentRankPosition, claimedGems, maxRankSeason,
           commanderType, commanderPet)
};

struct UnlockableFeature {
    UnlockableFeatureType type{};
    std::string identifier;
    // The type travels as its name, such as Function, and the identifier is what the constants
    // below are compared with.
    FIELDS((type, byName), identifier)
};
// The functions that a player can unlock, by their identifiers.
inline constexpr std::string_view UNLOCKABLE_FEATURE_WALLETEXPORT = "WalletExport";
inline constexpr std::string_view UNLOCKABLE_FEATURE_EMOJIS = "Emojis";
inline constexpr std::string_view UNLOCKABLE_FEATURE_MULTIMERGE = "MultiMerge";
inline constexpr std::string_view UNLOCKABLE_FEATURE_REMOVEADS = "RemoveAds";

/// What the client keeps with the account; always written whole.
/// So many points bring Doz to who calls him, which the game notes as a value of his.
inline constexpr std::int32_t POINTS_FOR_DOZ = 7000;
// A key for UserValues, so changing the text would make players who already have the entry look as
// if they did not.
inline constexpr const char* CLAIMED_DOZ = "CLAIMED_DOZ";

// Keeps one map for each type of value, so the same key may stand in several without a clash, and
// a reader must know which map a key belongs to. Since the record is written whole, start a change
// from the complete current values; a record with just the changed key would drop the others.
struct UserValues {
    /// Names the newest sign-in, for a device whose connection was lost before it.
    static constexpr const char* lastSignIn = "LastSignIn";

    Map<std::string, std::int32_t> ints;
    Map<std::string, bool> bools;
    Map<std::string, std::string> strings;
    Map<std::string, float> floats;
    FIELDS(ints, bools, strings, floats)
};

/// Who has beaten the player in a ranked match, and waits for him.
struct Revenge {
    std::string rival;
    CommanderType commander{};
    bool isFree = false;    ///< the match costs no energy
    FIELDS(rival, commander, isFree)
};

// Adds to the public part what concerns the player's own account. An empty optional, such as
// revenge or lastSeasonRank, means there is nothing to show, which differs from a value of 0.
struct GetProfileResponse : GetProfileShortResponse {
    BigInteger claimedTokens, claimableTokens;
    std::string referrer;
    Map<AccountType, bool> linkedAccounts;
    std::string wallet, email, egldBalance;
    BigInteger tokenBalance;
    std::int32_t premiumBalance = 0;
    std::vector<SftBalance> lockedBalance;
    std::int64_t pointBalance = 0;
    bool needsWhitelistAuthentication = false, maintenance = false;
    WalletType walletType{};
    SeasonRewards unclaimedSeasonRewards;
    std::optional<Rank> lastSeasonRank;
    // Seconds, while surrenderCooldown below counts milliseconds: the same moment is 1700000000
    // here and 1700000000000 there, so multiply by 1000 before comparing the two.
    std::int64_t seasonResetTime = 0, lastSeasonResetTime = 0;    ///< seconds since 1970
    std::string discordId;
    std::int32_t acceptedPoliciesVersion = 0;
    bool discordVerified = false;
    UserValues userValues;
    std::int32_t matchesPlayed = 0;
    bool vpnBanned = false;
    std::int64_t surrenderCooldown = 0;    ///< its end, milliseconds since 1970; 0: none
    SurrenderCooldownType surrenderCooldownType{};
    std::vector<UnlockableFeature> unlockedFeatures;
    std::string refId;
    std::int32_t runestoneBalance = 0;
    bool claimedTutorialCompletion = false;
    std::int32_t availableXPMatches = 0, rankedMatchesPlayed = 0, cashGamesRemaining = 0, energyRemaining = 0;
    std::optional<Revenge> revenge;
    // Naming the base class brings its fields into the record as well. Some wire names begin with
    // a capital, such as RankedMatchesPlayed, while matchesPlayed keeps its own name.
    FIELDS_OF(GetProfileShortResponse, claimedTokens, claimableTokens, referrer, linkedAccounts, wallet, email,
              egldBalance, tokenBalance, premiumBalance, lockedBalance, pointBalance, needsWhitelistAuthentication,
              maintenance, walletType, unclaimedSeasonRewards, lastSeasonRank, seasonResetTime, lastSeasonResetTime,
              discordId, acceptedPoliciesVersion, discordVerified, userValues, matchesPlayed, vpnBanned,
              surrenderCooldown, (surrenderCooldownType, as("SurrenderCooldownType")), unlockedFeatures, refId,
              (runestoneBalance, as("runestones")), claimedTutorialCompletion, availableXPMatches,
              (rankedMatchesPlayed, as("RankedMatchesPlayed")), (cashGamesRemaining, as("CashGamesRemaining")),
              energyRemaining, revenge)
};

struct SetCommanderRequest {
    CommanderType type{};
    // Optional like commanderPet in the profile, so a commander can be set without naming a pet.
    std::optional<std::string> pet;
    FIELDS(type, pet)
};
struct ChangeUsernameRequest {
    std::string username;
    FIELDS(username)
};
struct ChangeEmailRequest {
    std::string newEmail;
    FIELDS(newEmail)
};
struct ChangePasswordRequest {
    std::string newPassword;
    FIELDS(newPassword)
};
struct ForgotPasswordRequest {
    std::string email;
    FIELDS(email)
};
struct RetireAccountRequest {
    std::string newAccountId;
    FIELDS(newAccountId)
};
struct GetAuthTokenRequest {
    std::string state;
    FIELDS(state)
};
struct GetAuthTokenResponse {
    std::string token;
    // Travels as "authToken"; the shorter name exists in the code only.
    FIELDS((token, as("authToken")))
};
struct SavePushNotificationTokenRequest {
    std::string deviceId, token;
    FIELDS(deviceId, token)
};
struct ExportSeedPhraseRequest {
    // The public half of a key pair. The caller has to keep the private half until the answer is
    // there, since the phrase comes back encrypted for it.
    std::string pubKey;    ///< PEM
    FIELDS(pubKey)
};
struct ExportSeedPhraseResponse {
    // Undo the Base64 first, then decrypt; the result is the secret itself, so keep it out of logs
    // and stored values.
    std::string words;    ///< Base64 of the phrase, encrypted for that key
    FIELDS(words)
};

// ---- referrals, codes, messages ----------------------------------------------------------------------------------
struct SetReferrerRequest {
    std::string userName;
    FIELDS(userName)
};
struct RefRewardResponse {
    // Travels as "refPoints", and as a BigInteger it is not bound to the range of amount beside
    // it.
    BigInteger points;
    std::int32_t amount = 0;
    FIELDS((points, as("refPoints")), amount)
};
struct RefWithRank {
    Rank rank{};
    std::string referrer, referee;
    FIELDS(rank, referrer, referee)
};
struct CodeRequest {    ///< of a promotion or a coupon
    std::string code;
    FIELDS(code)
};
struct SendMessageRequest {
    std::string receiver, message;
    FIELDS(receiver, message)
};

// ---- matches -----------------------------------------------------------------------------------------------------
struct MatchIdRequest {
    std::string matchId;
    FIELDS(matchId)
};
struct ClaimTutorialCompletionRequest {
    // Two separate flags, so a lost tutorial and a skipped one can be told apart; both start as
    // false.
    bool didWin = false, skipped = false;
    FIELDS(didWin, skipped)
};
struct GetWinTokenEstimationResponse {
    // A BigInteger like the token balances of the profile, so do not narrow it to a built-in
    // integer.
    BigInteger tokens;
    FIELDS(tokens)
};

}
