#pragma once

#include "game/Core/Communication/Gameplay.h"
#include "protocol/Armories.h"
#include "protocol/Assets.h"
#include "protocol/BattleTower.h"
#include "protocol/HeroCalls.h"
#include "protocol/Items.h"
#include "protocol/Notifications.h"
#include "protocol/Profile.h"
#include "protocol/Quests.h"
#include "protocol/RecurringRewards.h"
#include "protocol/SeasonPass.h"
#include "protocol/Vip.h"

namespace tindlewick::communication {

using items::NftType;
using std::string, std::vector;

/// The functions of the game server. Each call is sent once and fails with RpcException: the server's own code, -1 when
/// the server refused the call itself, -21 when no answer came. While the backend reconnects most calls wait, as long
/// as it takes; the others are marked with "at once".
class RPC : public CommFeature {
public:
    using CommFeature::CommFeature;

    // ---- the session (all but the first at once)
    Task<> InitSession();
    Task<UtcTime> Now();
    Task<wire::CheckVersionV2Response> CheckVersionV2();
    Task<> CheckVersion();
    Task<wire::CheckDeviceResponse> CheckDeviceId(string deviceId);
    Task<> Debug(string payload);

    // ---- the profile and the account
    Task<wire::GetProfileResponse> GetProfile(wire::GetProfileRequest request = {});    ///< of others at once
    Task<> AcceptPolicies();
    Task<> SetCommander(wire::CommanderType type, std::optional<string> petItem);
    Task<> SetUserValues(wire::UserValues values);
    Task<> ChangeUsername(string newUsername);
    Task<> ChangeEmail(string email);
    Task<> ChangePassword(string password);
    Task<> ForgotPassword(string email);    ///< at once
    Task<> DeleteAccount();
    Task<> RetireAccount(string newAccountId);
    Task<string> GetAuthToken(string state);            ///< at once
    Task<> SavePushNotificationsToken(string token);    ///< at once
    Task<string> ExportSeedPhrase();                    ///< encrypted on its way, for this call alone

    // ---- referrals and codes
    Task<> SetReferrer(string referrer);
    Task<vector<wire::RefWithRank>> GetReferees();
    Task<wire::RefRewardResponse> GetRefRewards();
    Task<wire::GetPendingChestsResponse> ClaimRefRewards();
    Task<> EnterPromoCode(string code);
    Task<> SubmitCouponCode(string code);
    Task<string> GenerateDiscordLink();
    Task<> VerifyDiscord();

    // ---- configurations (at once)
    Task<wire::GetServerConfigurationResponse> GetServerConfiguration();
    Task<wire::GetGameplayConfigurationResponse> GetGameplayConfiguration();
    Task<wire::GetBattleTowerConfigResponse> GetBattleTowerConfig();

    // ---- assets, energy, advertisements (all but the last at once)
    Task<vector<assets::NakamaAsset>> AssetsReadAll();
    Task<> AssetsUseConsumable(string id, int amount);
    Task<> AssetsClaimEnergy(assets::EnergyType energyType, string id);
    Task<> AssetsBuyEnergy(assets::EnergyType type, int amount, int price);
    Task<wire::EnergyInfoResponse> GetEnergyInfo(assets::EnergyType energyType);
    Task<wire::ClaimResponse> ClaimMatchZelt(string matchId);
    Task<wire::AdGetRewardsResponse> AdGetRewards();
    Task<wire::ReceivedReward> AdClaimExtraLootdrop(string matchId);
    Task<wire::ClaimRewardsResponse> AdClaimReward(wire::AdClaimRewardType type);
    Task<wire::GetWinTokenEstimationResponse> EstimateWinTokens();

    // ---- the shop (at once)
    Task<vector<iap::Product>> GetShopProducts();
    Task<wire::GetPriceResponse> GetTokenPrice();
    Task<vector<wire::Country>> GetCountries();
    Task<wire::PurchaseUpdateNotification> GetPurchaseStatus(string purchaseId);
    Task<wire::PendingPurchase> GetPurchase(string purchaseId);
    Task<wire::GetProvidersResponse> GetPurchaseProviders();
    Task<wire::CreatePurchaseResponse> ConfirmPurchasePremiumCurrency(string purchaseId);
    Task<wire::CreatePurchaseResponse> CreatePurchase(string type, iap::ProductType productType, string goodsId,
                                                      int amount, Map<string, string> metadata = {});

    // ---- items
    struct AllItems {
        vector<wire::NakamaItem> items;
        wire::Sockets sockets;
        vector<wire::NakamaItem> socketedGems;
    };
    Task<AllItems> ReadAllItem(std::optional<string> userId, int amount);
    Task<vector<wire::NakamaItemType>> ReadAllItemTypes(int packageSize);    ///< at once

    // ---- chests. Whatever starts a transaction returns its id at once; how it ends is told by a notification.
    Task<vector<wire::SftBalance>> GetChests();
    Task<vector<wire::PendingChest>> GetPendingChests(int packageSize);
    Task<string> BuyChest(NftType chest, string collection, string nonce, int amount,
                          vector<wire::Transfer> lockedTransfers = {});
    Task<vector<string>> BuyAndOpenChest(NftType chest, string collection, string nonce, int amount,
                                         vector<wire::Transfer> lockedTransfers = {});
    Task<vector<string>> OpenChest(string collection, string nonce, int amount);
    Task<> UpdatePendingChest(wire::PendingChest chest);

    // ---- merging, dust, claims
    Task<string> Merge(string nft1, string nft2, string nft3);
    Task<string> MultiMerge(vector<std::array<string, 3>> mergeEntries);
    Task<string> DustItems(vector<string> nfts);    ///< at once; "" when it is already done
    Task<wire::DustSystem> GetDust();               ///< at once
    Task<wire::ClaimResponse> Claim();
    Task<wire::GetClaimableItemsResponse> GetClaimableItems(string userId);
    Task<string> ClaimItems(string collection, string nonce);
    Task<vector<wire::NakamaTransaction>> ListTransactions(vector<string> transactionIds, int packageSize);
    Task<string> BuyNft(NftType chest);

    // ---- the marketplace
    struct AllOffers {
        vector<wire::Offer> offers;
        wire::Sockets sockets;
        vector<wire::NakamaItem> socketedGems;
    };
    Task<AllOffers> ReadAllOffer(int packageSize);    ///< at once
    Task<wire::Offer> ReadOffer(string offerId);      ///< at once
    Task<string> CreateOffer(string collection, string nonce, string price);
    Task<string> CancelOffer(string offerId);
    Task<string> BuyOffer(string offerId, BigInteger price);

    // ---- the forge and gems (the gems at once)
    Task<wire::GetOutcomeItemsResponse> GetOutcomeItems(vector<string> nftIds);
    Task<wire::ExecuteTradeUpResponse> ExecuteTradeUp(vector<string> nftIds);
    Task<wire::GemConversionRateResponse> GetGemConversionRate();    ///< at once
    Task<wire::ClaimGemsResponse> ClaimGems(string walletAddress);
    Task<string> MintGem(items::GemAttribute gemAttribute, items::Rarity rarity, int amount);
    Task<string> MergeGems(vector<string> nfts);
    Task<string> SocketGem(string nft, string gem, int socket);
    Task<string> SocketAll(string nft, string gem1, string gem2);
    Task<string> UnsocketGem(string nft, int socket);
    Task<string> CreateSocket(string nft);

    // ---- heroes
    Task<vector<heroes::HeroDefinition>> ReadAllHeroDefinitions();    ///< at once
    Task<vector<heroes::Hero>> ReadAllHeroes(int amount);
    Task<vector<heroes::Hero>> ReadAllMercenarys(int packageSize);    ///< at once
    Task<wire::LevelUpHeroResponse> LevelUpHero(string heroId);
    Task<heroes::Hero> RenameHero(string heroId, string newName);
    Task<wire::ResetHeroResponse> ResetHero(string heroId, bool dryRun);
    Task<heroes::Hero> ApplyRunestones(string heroId, int runestones);
    Task<heroes::Hero> RecruitMercenary(heroes::HeroType heroType);
    Task<> DismissMercenary(string heroId);

    // ---- armories
    Task<wire::ReadAllPawnsResponse> ReadAllArmoryPawns(wire::ArmoryType armoryType);
    Task<wire::SaveArmoryPawnResponse> SaveArmoryPawn(wire::ArmoryPawn pawn, wire::ArmoryType armoryType);
    Task<wire::SaveArmoryPawnResponse> SavePawns(vector<wire::ArmoryPawn> pawns, wire::ArmoryType armoryType);
    Task<wire::DeleteArmoryPawnResponse> DeleteArmoryPawn(wire::ArmoryPawn pawn, wire::ArmoryType armoryType);
    Task<vector<wire::ArmoryMessage>> CopyArmory(wire::ArmoryType fromType, wire::ArmoryType toType,
                                                 bool checkErrors);    ///< at once

    // ---- quests and achievements
    Task<wire::ReadAllQuestsResponse> ReadAllQuest();    ///< at once
    Task<> CompleteQuest(string id, wire::QuestType type);
    Task<wire::RerollQuestResponse> RerollQuest(wire::QuestInterval interval, wire::QuestGroup group);
    Task<vector<achievements::Achievement>> ReadAchievements(int packageSize);    ///< at once
    Task<> ClaimAchievement(achievements::Achievement achievement);               ///< at once

    // ---- seasons, streaks, VIP
    Task<seasons::BackendSeasonPass> GetSeasonPass();
    Task<wire::ClaimRewardsResponse> ClaimSeasonPassRewards(int level, bool premium);
    Task<wire::GetPendingChestsResponse> ClaimSeasonRewards();
    Task<wire::GetDailyLoginRewardsResponse> GetDailyLoginRewards();
    Task<wire::ClaimRewardsResponse> ClaimDailyLoginRewards(bool lateLogin);
    Task<wire::GetBeginnersTrialRewardsResponse> GetBeginnersTrialRewards();
    Task<wire::ClaimRewardsResponse> ClaimBeginnersTrialRewards(int index);
    Task<wire::GetVipSystemResponse> GetVipSystem();    ///< at once
    Task<> ClaimVipLevelRewards(int level);             ///< at once
    Task<wire::GetBoostersResponse> GetBoosters();

    // ---- matches
    Task<std::optional<string>> GetRunningMatch();                                    ///< none: no match runs
    Task<std::optional<wire::MatchResultResponse>> GetMatchResult(string matchId);    ///< none: it still runs
    Task<wire::TutorialMatchResultResponse> GetTutorialMatchResult(bool didWin, bool skipped);
    Task<> GetGameHistory();

    // ---- the battle tower (at once, but one's own profile)
    Task<wire::GetBattleTowerProfileResponse> GetBattleTowerProfile(wire::GetBattleTowerProfileRequest request = {});
    Task<> RegisterBattleTower();
    Task<> BuyBattleTowerAttempt();
    Task<vector<wire::BattleTowerLeaderboardEntry>> ReadBattleTowerLeaderboard(int packageSize);
    Task<vector<wire::BattleTowerLeaderboardEntry>> GetBattleTowerChallengableUsers();
    Task<> RerollBattleTowerChallenge();
    Task<wire::ClaimResponse> ClaimBattleTowerRewards();
    Task<vector<wire::BattleTowerHistoryEntry>> GetBattleTowerHistory(int limit, std::optional<UtcTime> from = {});

private:
    enum class When { AfterReconnect, AtOnce };
    enum class Lost { Told, AsItIs };    // what a lost connection fails with: RpcException, or its own failure

    Task<wire::RpcResponse> Ask(wire::RpcCode code, string payload, When when, Lost lost = Lost::Told);
    Task<wire::RpcResponse> Send(wire::RpcCode code, string payload, When when, Lost lost = Lost::Told);
    template <class R> Task<R> Read(wire::RpcCode code, string payload, When when, Lost lost = Lost::Told);
    template <class Page, class T> Task<vector<T>> ReadPages(wire::RpcCode code, int amount, When when,
                                                             wire::RpcResponseCode kind, vector<T> Page::* entries);
    Task<string> Transact(wire::RpcCode code, string payload, When when, Lost lost = Lost::Told);
    Task<string> TransactAndPoll(wire::RpcCode code, string payload, Lost lost = Lost::Told);
    Task<> ProcessTransaction(string transactionId);
};

string platformName();

}
