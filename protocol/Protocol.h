/*
 * Fixes the numbers and words by which client, server and rules engine understand each other, and
 * declares a few functions that reason about them. Enumerators without a value of their own count
 * up from the one before, so one inserted in the middle shifts all that follow; a new one belongs
 * at the end. ENUM_WIRE also takes a list of words in the order of the enumerators, and these may
 * differ: Archer is "Hunter", Cleric is "Priest" and Commander is "King". The functions rely on
 * how ranks, skills and error codes are numbered, so a change to those enums has to be checked
 * against them.
 */
#pragma once

#include "engine/base/Type.h"

#include <vector>

// The vocabulary that client, server and rules engine share. The numbers travel, gaps included.
namespace tindlewick::wire {

/// What a client asks of a match.
ENUM(RequestCode, std::int32_t,
     Debug = 0, SelectFormation, EndTurn, MovePawn, AttackPawn, Surrender, Resume, GetMatchInfo, PlaceGhost,
     RemoveGhost, SignalReady, ExecSkill, PreviewAttack, Pick, Unpick, MultiPick, MultiPlaceGhost)

/// What a match tells its clients; a refusal comes as the negative ErrorCode.
ENUM(ResponseCode, std::int32_t,
     None = 0, MatchResult, Formation, TimerUpdate, TurnChanged, ListFormation, AttackPawn, MovePawn, KingAppears,
     MatchStart, MatchResume, AIParams, MatchInfo, GhostPlaced, GhostRemoved, SummonPawns, ExecSkill, PreviewAttack,
     Picking, MultiGhostPlaced)

/// The server may send others: they are kept as numbers.
ENUM(ErrorCode, std::int32_t,
     None = 0, Generic = -1, OldVersionMajor = -2, OldVersionMinor = -3, OldVersionPatch = -4, NoUser = -5,
     MailAlreadyRegistered = -6, UserNotFound = -7, AlreadyRef = -8, AlreadyMoved = -9, NoPawn = -10,
     NotYourPawn = -11, InvalidMovement = -12, NotYourTurn = -13, AlreadySelectedFormation = -14,
     NotEnoughRange = -15, InvalidFormation = -16, InvalidItem = -17, InvalidKey = -18, SameUserNotAllowed = -19,
     MaintenanceMode = -20, NetworkProblem = -21, GuestNotAllowed = -22)

/// The status codes with which the server refuses a sign-in, or a call itself.
ENUM(NakamaErrors, std::int32_t,
     Ok = 0, Cancelled, Unknown, InvalidArgument, DeadlineExceeded, NotFound, AlreadyExists, PermissionDenied,
     ResourceExhausted, FailedPrecondition, Aborted, OutOfRange, Unimplemented, Internal, Unavailable, DataLoss,
     Unauthenticated)

/// The functions of the server, called by these names.
ENUM(RpcCode, std::int32_t,
     Debug = 0, CheckVersion, CheckVersionV2, Now, GetProfile, RetireAccount, SetCommander, AcceptPolicies,
     GetGameHistory, ResumeMatch, SendMessage, Claim, GetClaimableItems, ClaimItems, ClaimSeasonRewards,
     ExportSeedPhrase, SetUserValues, DeleteAccount, GetGemConversionRate, GetBoosters, ClaimGems, SetAuthToken,
     GetAuthToken, ForgotPassword, ChangePassword, ChangeEmail, VerifyEmail, CheckDeviceId,
     SavePushNotificationToken, ChangeUsername, SetReferrer, GetReferees, ClaimRefRewards, GetRefRewards,
     UpdateFormation, ReadAllFormation, CreateItemType, ReadAllItemType, UpdateItemType, CreateItem, ReadItem,
     ReadAllItem, UpdateItem, DeleteItem, LevelUpHero, ReadHeroDefinitions, ReadNftHeroes, ReadMercenarys,
     RecruitMercenary, ResetHero, ApplyRunestones, DismissMercenary, RenameHero, CreateOffer, CreateOfferUser,
     ReadAllOffer, ReadOffer, UpdateOffer, UpdateOfferUser, Merge, MultiMerge, OpenChest, BuyChest,
     BuyAndOpenChest, BuyChestLocked, BuyAndOpenChestLocked, GetDailyLoginRewards, ClaimDailyLoginReward,
     GetPendingChests, UpdatePendingChest, GetChests, InitSession, GetServerConfiguration,
     GetGameplayConfiguration, GetWinTokenEstimation, ProcessTransaction, ResumeTransaction, TransactionUpdate,
     ListTransactions, SubmitCouponCode, CompleteQuest, ReadAllQuests, RerollQuest, GetSeasonPass,
     ClaimSeasonPassRewards, GetMatchResult, GetRunningMatch, ClaimTutorialCompletion, VerifyDiscordMember,
     LinkDiscord, GenerateDiscordLinkUrl, CreatePurchase, GetShopProducts, GetPrice, BuyNft, GetCountries,
     GetPurchaseStatus, GetPurchase, GetPurchaseProviders, ConfirmPurchasePremiumCurrency, UnsocketGem, SocketGem,
     GetDust, CreateSocket, DustItems, MintGem, MergeGems, SocketAll, ReadAllPawns, DeletePawn, SavePawn,
     SavePawns, CopyArmory, GetBeginnersTrialRewards, ClaimBeginnersTrialReward, GetVipSystem,
     ClaimVipLevelRewards, GetBattleTowerConfiguration, ReadBattleTowerLeaderboard, ClaimBattleTowerRewards,
     GetBattleTowerChallengableUsers, RerollBattleTowerChallengers, GetBattleTowerHistory, BuyBattleTowerAttempt,
     GetBattleTowerProfile, RegisterBattleTower, EnterPromoCode, ReadAchievements, ClaimAchievementReward,
     TradeupPreview, TradeUpExecute, AssetsReadAll, AssetsUseConsumable, AssetsClaimEnergy, AssetsBuyEnergy,
     AssetsGetEnergyInfo, ClaimMatchZelt, AdGetRewards, AdClaimExtraLootdrop, AdClaimReward)

/// What kind of answer a function gave.
ENUM(RpcResponseCode, std::int32_t,
     Ok = 0, Error, GetRefs, ListFormation, ReadItem, ReadAllItem, ReadItemType, ReadAllItemType, Claim, GetProfile,
     ReadOffer, ReadAllOffer, OpenChest, BuyChest, GetServerConfiguration, GetWinTokenEstimation,
     PendingTransaction, RefRewards, TransactionFinished, ExportSeedPhrase, GetProfileShort,
     GetGameplayConfiguration, Now)

ENUM(MatchPhase, std::int32_t, Picking = 0, Playing, Preparation, Placing)
ENUM(Player, std::int32_t, None = 0, A, B)
ENUM_WIRE(PawnType, std::int32_t, "Knight Hunter Mage Priest King None", Knight = 0, Archer, Mage, Cleric, Commander, None)
ENUM(TargetType, std::int32_t, None = 0, Pawn, Obstacle)
ENUM(HitType, std::int32_t, None = 0, Hit, Kill, Miss, Evasion, Heal)
ENUM(StatusEffectType, std::int32_t, None = 0, Stun, Defiance, Burn, Freeze, Sleep, Curse)
ENUM(SkillType, std::int32_t,
     None = -1, Charge = 0, MightySlash, ProtectingShield, StunShot = 100, ShootThrough, HighShot, Fireball = 200,
     Frostnova, Blink, HealingNova = 300, Cleanse, Curse)
ENUM(TurnChangeActionType, std::int32_t, SelfHeal = 0, StaminaIncrease, PointCapture, PassiveHit, CommanderHit)
ENUM(MatchResultReason, std::int32_t,
     KingSlayed = 0, LastKnightKilled, TurnsWithoutFight, Surrender, Disconnect, NoFormationSelected, UserNotJoined,
     IdleTurns)
ENUM_WIRE(GameMode, std::int32_t, "ranked unranked duel closed-alpha battle-tower training",
     Ranked = 0, Unranked, Duel, ClosedAlpha, BattleTower, Training)
ENUM(GameResult, std::int32_t, Win = 0, Lose, Draw)
ENUM(MatchResultType, std::int32_t, Win = 0, Lose, Draw)
ENUM(CommanderType, std::int32_t, None = 0, Ruvor, Rorevo, Viraz, Zevid)
ENUM(Rank, std::int32_t,
     None = -1, PeasantI = 0, PeasantII, PeasantIII, SquireI, SquireII, SquireIII, KnightI, KnightII, KnightIII, LordI,
     LordII, LordIII, KingI, KingII, KingIII, Grandmaster)
ENUM(MainRank, std::int32_t, None = 0, Peasant, Squire, Knight, Lord, King, Grandmaster)
ENUM(SubRank, std::int32_t, None = 0, I, II, III)
ENUM(Leaderboard, std::int32_t, Ranking = 0)
ENUM(TransactionStatus, std::int32_t, Started = 0, InProgress, Finished, Error)

/// Refusals that a match screen answers itself; all others are unknown errors to it.
bool IsGameplayError(ErrorCode code);
/// The match ended by an action on the board, which is still to be seen.
bool NeedsActionAwait(MatchResultReason reason);

// A knight beats an archer, an archer a mage, a mage a knight; the others stand outside.
PawnType StrongAgainst(PawnType type);
// Returns the type that beats the given one, the reverse of StrongAgainst: a knight is strong
// against an archer, and WeakAgainst for an archer gives the knight. Cleric, Commander and None
// give None in both directions, so for them the way back is lost.
PawnType WeakAgainst(PawnType type);

// Swaps A and B. None stays None, so a caller without a player gets no opponent instead of a wrong
// one.
Player Opponent(Player player);
// Divides the number by three and adds one, because MainRank keeps 0 for None: LordII is 10, 10 /
// 3 is 3, and 4 is Lord. Numbers outside the known ranks give None. This has to be tested first,
// since -1 / 3 is 0 and Rank::None would otherwise become Peasant.
MainRank GetMainRank(Rank rank);
// The step within the main rank, from the remainder: LordII is 10, 10 % 3 + 1 is 2, so II.
// Grandmaster has no steps and counts as III, the highest. A number outside the known ranks gives
// None.
SubRank GetSubRank(Rank rank);
// Runs upwards from PeasantI and includes the current rank itself: PeasantIII gives three entries.
// Rank::None gives an empty list.
std::vector<Rank> Completed(Rank current);
// The ranks still ahead, upwards from the one after the current. Together with Completed it covers
// each of the 16 ranks exactly once. Grandmaster leaves an empty list, Rank::None all 16.
std::vector<Rank> Uncompleted(Rank current);
// True if the skill lies in the block of three that belongs to the type, as StunShot to HighShot,
// 100 to 102, do for Archer. Commander and PawnType::None own no block and SkillType::None lies
// below all of them, so these give false.
bool IsFor(SkillType skill, PawnType type);

}
