/*
 * Compares the JSON that the client sends and reads with samples written out by hand, going
 * through the real RPC calls. For each sample the nested backend is given an answer, the call
 * runs, and the first request it made is compared with the expected text. Where a record type is
 * named, the answer is also read into it and written again, which must lose or add nothing. Names
 * in angle brackets inside the texts are replaced by shared shapes before use. Records that have
 * no call go through the same round trip alone.
 */
#include "engine/base/Application.h"
#include "game/Core/Communication/RPC.h"
#include "protocol/Armories.h"
#include "protocol/BattleTower.h"
#include "protocol/Formations.h"
#include "protocol/HeroCalls.h"
#include "protocol/Quests.h"
#include "protocol/RecurringRewards.h"
#include "protocol/SeasonPass.h"
#include "protocol/Vip.h"

#include <boost/json.hpp>
#include <gtest/gtest.h>

// One request and one answer of every function, typed by hand. Client and server share the records, so a wrong key
// would pass every other test and fail only against the real server.

using namespace tindlewick;
using namespace tindlewick::communication;
using namespace tindlewick::wire;

namespace {

struct SamplesTest : testing::Test {
    struct Backend : IBackend {
        // The first request since sample last cleared it; an empty text means that none has come
        // yet.
        std::pair<RpcCode, std::string> sent;
        RpcResponse answer;
        Task<> SendMatchState(std::string, RequestCode, MatchRequest) override { co_return; }
        Task<RpcResponse> SendRequest(RpcCode code, std::string data) override {
            // Later requests are ignored until the pair is cleared. Without this a call that reads
            // several pages would leave its last request here, and the comparison with the
            // expected first one would fail.
            if (sent.second.empty()) sent = {code, data};    // of a list, the first page
            // Copied out before the data is changed below: the first request gets the sample
            // itself, and the ones after it get the text in last, with the same kind and error
            // code.
            auto own = answer;
            answer.data = last;
            co_return own;
        }
        // The text for every request after the first. With "{}" a list call finds neither entries
        // nor a cursor on its second page and so comes to an end.
        std::string last;
    };
    Application application;
    // The application has to be entered before the backend and RPC are created, and members are
    // built in the order written.
    Entered entered{&application};
    Pin<Backend> backend = Create<Backend>();
    Pin<RPC> rpc = Create<RPC>(backend);

    static std::string filled(std::string text) {    // the shapes that many answers hold
        // The order matters, because the names are replaced in a single pass from top to bottom. A
        // shape that holds another must stand above it: <Claims> brings in <Chest>, which brings
        // in <Item>, and both come later in the list. Were <Item> placed above <Chest>, its name
        // would stay in the text and the JSON could not be parsed.
        const std::pair<std::string, std::string> shapes[] = {
            {"<Claims>",
             R"({"nonNfts": [<Item>], "pendingChests": [<Chest>], "transactionIds": ["t"], "dust": {"Epic": 2},
                             "boosters": [<BoosterReward>], "seasonpassXp": 9})"},
            {"<Received>",
             R"({"dust": {"Rare": 3}, "minted": [<Minted>], "boosters": [<BoosterReward>], "seasonpassXp": 4,
                 "seasonPassPremium": true, "armorySlots": 1, "pendingChests": [<Chest>], "mintedVirtualItems": [<Item>],
                 "transactionIds": ["t"], "premiumCurrency": 5, "runestones": 6,
                 "consumables": [{"identifier": "c", "type": 4, "rewards": [<Reward>], "amount": 2}],
                 "energy": [{"type": 5, "amount": 3}]})"},
            {"<Chest>",
             R"({"NFTId": "C-1", "transactionId": "t", "type": 2684354561, "items": [<Item>], "finished": true,
                            "estimatedItems": 5, "itemsRead": 1, "packageSize": 4, "nonNft": true})"},
            {"<Item>", R"({"nft": "A-1", "token": "A", "nonce": 1, "owner": "o", "type": 268435456, "level": 2,
                           "quality": 200, "nonNft": true})"},
            {"<Sft>", R"({"collection": "C", "nonce": "1", "token": "C-01", "balance": "12345678901234567890"})"},
            {"<Minted>", R"({"nftType": 1, "level": 1, "quality": 77})"},
            {"<BoosterReward>", R"({"type": "ZELT", "duration": 3600000, "value": 0.5})"},
            {"<Reward>", R"({"type": 3, "amount": 7, "rewardData": "{\"rarity\":2}"})"},
            {"<Hero>",
             R"({"id": "h", "nftId": "H-1", "level": 3, "exp": 12.5, "type": 1, "name": "Aldo", "heroType": 2})"},
            {"<Pawn>", R"({"guid": "11111111-1111-1111-1111-111111111111", "heroId": "h", "type": "Hunter",
                           "equipment": {"Weapon": "A-1", "Head": "+"}, "isCore": true})"},
            {"<Message>", R"({"code": 2, "pawn": "p", "slot": 1, "messageType": 1})"},
            {"<Quest>", R"({"type": 2, "interval": 1, "id": "q", "completion": 2, "maxCompletion": 5, "timeLimit": 99,
                            "points": 10, "group": 54, "completed": true})"},
            {"<Purchase>",
             R"({"type": "Stripe", "status": "Started", "purchaseId": "p", "data": "{\"url\":\"https://x\"}"})"},
            {"<Attributes>", R"({"ancientPower": 1, "attack": 2, "defense": 3, "hitpoints": 4, "selfHeal": 5,
                                 "lifesteal": 0.25, "evasion": 0.5, "accuracy": 0.75, "critical": 0.125})"},
            {"<Metadata>", R"("stringMetadata": {"s": "t"}, "intMetadata": {"i": 1}, "floatMetadata": {"f": 0.5})"},
            {"<TowerEntry>", R"({"userId": "u", "position": 3, "username": "Bo", "ancientPower": 400, "rankingStars": 2,
                                 "generated": true, "wins": 4, "defends": 5, "createTime": "2026-12-31T14:30:00.000Z",
                                 "updateTime": "2026-12-31T14:31:00.000Z", "rank": 4, "subRank": 2, "commanderType": 1})"},
        };
        // After a replacement the search goes on at the same place, so inserted text is searched
        // too. A shape that held its own name would therefore never come to an end.
        for (auto& [name, shape] : shapes)
            for (auto at = text.find(name); at != text.npos; at = text.find(name, at))
                text.replace(at, name.size(), shape);
        return text;
    }

    /// The record reads the whole text: written again it is the same.
    template <class Record> static void same(Record record, std::string text) {
        // Filled once and then used on both sides, for reading and for the comparison.
        text = filled(text);
        // The parameter just tells the compiler which record is meant, so callers can pass an
        // empty one; its content is overwritten here.
        record = fromJson<Record>(text);
        // Both sides are parsed before they are compared, so spacing and the order of keys do not
        // count, while a key that only one side has fails the test. Numbers keep their kind: for
        // boost::json 2 and 2.0 are different values.
        EXPECT_EQ(boost::json::parse(toJson(record)), boost::json::parse(text));
    }

    /// The call sends just this, and the record reads the whole answer: written again it is the same.
    template <class Record = boost::json::value, class F>
    void sample(RpcCode code, std::string request, std::string answer, F call,
                RpcResponseCode kind = RpcResponseCode::Ok, std::string last = "{}") {
        // All samples share the checks below, so without the name of the function a failure would
        // not tell which sample it belongs to.
        SCOPED_TRACE(enumeratorsOf<RpcCode>().name(int(code)));
        // Has to happen before the answer is handed to the backend, as the call would otherwise
        // read the bare names.
        answer = filled(answer);
        // Without this the backend would still hold the request of the sample before and ignore
        // the new one.
        backend->sent = {};
        // Set anew for each sample, because the backend overwrites the data of its answer after
        // the first request.
        backend->answer = {answer, kind, ErrorCode::None, ""};
        backend->last = last;
        // Nothing here moves the application's time. A call that needs it must run the steps
        // inside the function passed in, as later does in TheSession.
        auto task = call();
        EXPECT_EQ(backend->sent.first, code);
        // An empty text is not JSON, so a call that sent nothing at all makes the parser throw
        // here. For the same reason a function without arguments has to send "{}".
        EXPECT_EQ(boost::json::parse(backend->sent.second), boost::json::parse(filled(request)));
        EXPECT_TRUE(task.IsFinished());
        // A failed task counts as finished too, so the outcome is checked separately. The value
        // that the call returns is not compared with anything.
        EXPECT_EQ(task.outcome()->status, Outcome::Resolved);
        // Without a named record the answer is not read back. That is needed for answers that are
        // empty or plain text, which the parser would refuse, such as the node name from
        // GetRunningMatch.
        if constexpr (!std::is_same_v<Record, boost::json::value>)
            EXPECT_EQ(boost::json::parse(toJson(fromJson<Record>(answer))), boost::json::parse(answer));
    }
};

// The calls around the start of a session, along with the background request that follows a
// transaction.
TEST_F(SamplesTest, TheSession) {
    auto later = [&](auto task) {
        // 110 steps of 0.01 seconds run the application for 1.1 seconds before the task is handed
        // back to sample for its checks.
        for (int i = 0; i < 110; ++i) application.step(0.01);
        return task;
    };
    sample(RpcCode::InitSession, R"({"version": "1.0.0", "platform": "desktop"})", "",
           [&] { return later(rpc->InitSession()); });
    // The text is sent just as the caller gives it, without being wrapped in a record.
    sample(RpcCode::Debug, R"({"any": "text"})", "", [&] { return rpc->Debug(R"({"any": "text"})"); });
    constexpr auto transaction = R"({"transactionId": "t"})";
    // Merge is called outside sample, so its answer has to be set by hand. Its own request is
    // recorded first and then cleared when sample starts, which leaves room for the request under
    // test.
    backend->answer = {transaction};
    auto merge = rpc->Merge("a", "b", "c");
    // Nothing calls ProcessTransaction directly: the request comes up while later runs the
    // application, as a follow-up to the merge above. The kind TransactionFinished ends the
    // asking.
    sample(
        RpcCode::ProcessTransaction, transaction, "", [&] { return later(merge); },
        RpcResponseCode::TransactionFinished);
    // The same version travels in two forms: InitSession sends it as the text "1.0.0", the version
    // checks as three numbers whose keys begin with a capital.
    sample(RpcCode::CheckVersion, R"({"Major": 1, "Minor": 0, "Patch": 0})", "", [&] { return rpc->CheckVersion(); });
    sample<CheckVersionV2Response>(
        RpcCode::CheckVersionV2, R"({"version": {"Major": 1, "Minor": 0, "Patch": 0}, "platform": "desktop"})",
        R"({"outcome": "ChangeEnvironment", "outcomeArg": "staging"})", [&] { return rpc->CheckVersionV2(); });
    sample<NowResponse>(RpcCode::Now, "{}", R"({"timestamp": 86400000})", [&] { return rpc->Now(); });
    sample<CheckDeviceResponse>(RpcCode::CheckDeviceId, R"({"deviceId": "d"})",
                                R"({"hasUnlinkedAccount": true, "hasLinkedAccounts": true, "accountTypes": [3, 4]})",
                                [&] { return rpc->CheckDeviceId("d"); });
}

TEST_F(SamplesTest, TheProfileAndTheAccount) {
    // Token amounts travel as text and must come back digit for digit: 99999999999999999999 is
    // more than an unsigned 64-bit number can hold. The premium balance is a plain number. The
    // capitals are part of the check too, as in SurrenderCooldownType beside surrenderCooldown and
    // RankedMatchesPlayed beside matchesPlayed.
    sample<GetProfileResponse>(RpcCode::GetProfile, R"({"userId": "u"})", R"({
        "ranking": 1500, "rankingStars": 3, "maxRank": 7, "currentRank": 6, "userId": "u", "displayName": "Ada",
        "userName": "ada", "avatarUrl": "a", "timeZone": "UTC", "location": "l", "created": 1, "modified": 2,
        "currentRankPosition": 12, "claimedGems": true, "maxRankSeason": 5, "commanderType": 2, "commanderPet": "P-1",
        "claimedTokens": "1", "claimableTokens": "2", "referrer": "r", "linkedAccounts": {"Email": true}, "wallet": "w",
        "email": "e", "egldBalance": "3", "tokenBalance": "99999999999999999999", "premiumBalance": 4,
        "lockedBalance": [<Sft>], "pointBalance": 5, "needsWhitelistAuthentication": true, "maintenance": true,
        "walletType": 1, "unclaimedSeasonRewards": {"chests": [{"collection": "C", "nonce": "1", "nftType": 2684354561,
        "amount": 2}], "gems": 3}, "lastSeasonRank": 4, "seasonResetTime": 6, "lastSeasonResetTime": 7, "discordId": "d",
        "acceptedPoliciesVersion": 8, "discordVerified": true, "userValues": {"ints": {"i": 1}, "bools": {"b": true},
        "strings": {"s": "t"}, "floats": {"f": 0.5}}, "matchesPlayed": 9, "vpnBanned": true, "surrenderCooldown": 10,
        "SurrenderCooldownType": 2, "unlockedFeatures": [{"type": "Function", "identifier": "Emojis"}], "refId": "x",
        "runestones": 11, "claimedTutorialCompletion": true, "availableXPMatches": 12, "RankedMatchesPlayed": 13,
        "CashGamesRemaining": 14, "energyRemaining": 15,
        "revenge": {"rival": "Ben", "commander": 2, "isFree": true}})",
                               [&] { return rpc->GetProfile({"u"}); });
    sample(RpcCode::AcceptPolicies, "{}", "", [&] { return rpc->AcceptPolicies(); });
    // A missing pet is sent as null and not left out.
    sample(RpcCode::SetCommander, R"({"type": 3, "pet": null})", "",
           [&] { return rpc->SetCommander(CommanderType::Viraz, {}); });
    // The three groups that the caller leaves empty are sent along as empty objects.
    sample(RpcCode::SetUserValues, R"({"ints": {}, "bools": {"b": true}, "strings": {}, "floats": {}})", "",
           [&] { return rpc->SetUserValues({.bools = {{"b", true}}}); });
    // The name is trimmed at both ends, a tab included, while the space inside it stays.
    sample(RpcCode::ChangeUsername, R"({"username": "Ada B"})", "", [&] { return rpc->ChangeUsername(" Ada B\t"); });
    sample(RpcCode::ChangeEmail, R"({"newEmail": "a@b"})", "", [&] { return rpc->ChangeEmail("a@b"); });
    sample(RpcCode::ChangePassword, R"({"newPassword": "secret"})", "", [&] { return rpc->ChangePassword("secret"); });
    sample(RpcCode::ForgotPassword, R"({"email": "a@b"})", "", [&] { return rpc->ForgotPassword("a@b"); });
    // Its key is a new one each time.
    EXPECT_EQ(toJson(ExportSeedPhraseRequest{"k"}), R"({"pubKey":"k"})");
    EXPECT_EQ(fromJson<ExportSeedPhraseResponse>(R"({"words": "w"})").words, "w");
    sample(RpcCode::DeleteAccount, "{}", "", [&] { return rpc->DeleteAccount(); });
    sample(RpcCode::RetireAccount, R"({"newAccountId": "u"})", "", [&] { return rpc->RetireAccount("u"); });
    sample<GetAuthTokenResponse>(RpcCode::GetAuthToken, R"({"state": "s"})", R"({"authToken": "t"})",
                                 [&] { return rpc->GetAuthToken("s"); });
    // The device id is not an argument of the call below. This preference fixes it, so that the
    // request can be compared with a known text.
    application.prefs().setText("uniqueDeviceIdOverride", "d");
    sample(RpcCode::SavePushNotificationToken, R"({"deviceId": "d", "token": "t"})", "",
           [&] { return rpc->SavePushNotificationsToken("t"); });
}

// Codes and referrals are mostly short requests whose answers are empty or small.
TEST_F(SamplesTest, ReferralsAndCodes) {
    // The key is userName here, whereas ChangeUsername sends username.
    sample(RpcCode::SetReferrer, R"({"userName": "Bo"})", "", [&] { return rpc->SetReferrer("Bo"); });
    // The answer is a bare list and not an object with a list inside, so the record is the vector
    // itself.
    sample<std::vector<RefWithRank>>(RpcCode::GetReferees, "{}", R"([{"rank": 3, "referrer": "Ada", "referee": "Bo"}])",
                                     [&] { return rpc->GetReferees(); });
    sample<RefRewardResponse>(RpcCode::GetRefRewards, "{}", R"({"refPoints": "7", "amount": 2})",
                              [&] { return rpc->GetRefRewards(); });
    // The null cursor must be written back as null. GetPendingChests uses the same record with an
    // empty text for the cursor, so the record has to keep the two apart.
    sample<GetPendingChestsResponse>(RpcCode::ClaimRefRewards, "{}", R"({"pendingChests": [<Chest>], "cursor": null})",
                                     [&] { return rpc->ClaimRefRewards(); });
    sample(RpcCode::EnterPromoCode, R"({"code": "c"})", "", [&] { return rpc->EnterPromoCode("c"); });
    sample(RpcCode::SubmitCouponCode, R"({"code": "c"})", "", [&] { return rpc->SubmitCouponCode("c"); });
    // The answer is a bare address rather than JSON, hence no record is named.
    sample(RpcCode::GenerateDiscordLinkUrl, "{}", "https://x/%7BENV%7D", [&] { return rpc->GenerateDiscordLink(); });
    sample(RpcCode::VerifyDiscordMember, "{}", "", [&] { return rpc->VerifyDiscord(); });
}

TEST_F(SamplesTest, TheConfigurations) {
    // Many of the maps have names of enumerators as keys, such as "KingI", "Rare" or "One". The
    // prices for sockets are nested twice, first by rarity and then by a number written as text:
    // "Rare", then "1", gives "100". The empty list of chests in the season rewards must come back
    // as an empty list and not disappear.
    sample<GetServerConfigurationResponse>(RpcCode::GetServerConfiguration, "{}", R"({
        "version": {"Major": 1, "Minor": 2, "Patch": 3}, "mockBrisgal": true,
        "rankInformation": {"KingI": {"tokenPercentage": 0.5, "tokenCap": "5", "maxAncientPower": 900, "minStars": 40,
            "maxItemLevel": 4, "seasonRewards": {"chests": [], "gems": 2}, "minAncientPower": 700}},
        "rankRefRewards": {"KingI": [{"collection": "C", "nonce": "1", "nftType": 2684354561, "amount": 1}]},
        "minOfferPrice": "10", "tokenDecimalPlaces": 18, "tokenDecimalPlacesDisplay": 2, "currentPolicyVersion": 3,
        "ChestVersion": "NFT", "devnetAlphaClosed": true, "refPointsPerChest": "20", "refPointsPercentage": 0.25,
        "refMaxChests": 4, "refPointsForSettingReferrer": "30", "minTokensToClaim": "40",
        "dustSettings": {"dustMultiplierPerLevel": {"One": 1, "Two": 3}, "dustPerItem": 1, "dustPerNonNftItem": 2,
            "dustPerGem": 3, "costPerGemMint": 4, "costPerGemMintRandom": 5, "costPerGemMerge": 6, "costPerSocket": 7,
            "costPerSocketing": 8, "costPerUnsocketing": 9, "costPerSocketZELT": {"Rare": {"1": "100", "2": "200"}},
            "maxAmountOfGemsMint": 10, "maxAmountOfGemsMerge": 11, "maxAmountOfItemDust": 12},
        "seasonPassStartTime": 5, "disabledAdLocations": ["Lootdrop"],
        "itemCalculationConstants": {"rarityApDistribution": {"Rare": 0.5}, "attackCategoryDistribution": {"Weapon": 0.5},
            "defenseCategoryDistribution": {"Head": 0.5}, "hitpointsCategoryDistribution": {"Chest": 0.5},
            "attributeGemApDistribution": {"Attack": 0.5}, "levelApDistribution": {"One": 0.5},
            "levelAttackDistribution": {"Two": 0.5}, "levelDefenseDistribution": {"Three": 0.5},
            "levelHitpointDistribution": {"Four": 0.5}, "nonNftBonusAp": 0.25, "nftBonusAttributesAttack": 0.5,
            "nftBonusAttributesDefense": 0.75, "nftBonusAttributesHp": 1.5},
        "runestoneXpAmount": 50, "lateTokenShare": 0.25})",
                                           [&] { return rpc->GetServerConfiguration(); });
    // Maps with numbers as keys have them as text in JSON, as in the capture point damage, where
    // "2" gives 25. The fractions used here, such as 0.25 or 10.5, are sums of powers of two, so
    // float and double both hold them exactly; a value like 0.1 could come back changed. The
    // metadata shape is a run of members without braces and has to stand inside an object.
    sample<GetGameplayConfigurationResponse>(RpcCode::GetGameplayConfiguration, "{}", R"({
        "boardSize": {"row": 13, "column": 12}, "kingAppearsKills": 1, "kingAppearsTurns": 2, "timePerTurn": 60,
        "damageConstants": {"base": 5, "multiplier": 10.5, "crit": 1.5, "random": {"min": 0.5, "max": 1.5},
            "mageDistanceModifier": {"1": 0.5, "2": 0.25}},
        "healConstants": {"base": 6, "multiplier": 11.5, "crit": 2.5, "random": {"min": 0.5, "max": 1.5}},
        "qualityRanges": {"Attack": {"min": 0.5, "max": 1.5}}, "minAncientPowerSubtrahend": 3,
        "pawnsInFormationToIgnoreMinAp": 4, "maxPawnsInFormation": 8, "maxRowsFormation": 5, "maxColumnsFormation": 6,
        "minPawnsInArmory": 7, "maxPawnsInArmory": 16,
        "scoringConstants": {
            "gameResult": {"winModifier": 1.5, "loseModifier": 0.5, "drawModifier": 0.75, "surrenderModifierSelf": 0.25,
                "surrenderModifierOpponent": 1.25},
            "ancientPower": {"ancientPowerModifierSelf": 0.5, "ancientPowerModifierOpponent": 1.5,
                "minAncientPowerSubtrahend": 1, "maxAncientPowerSubtrahend": 2},
            "time": {"minPlayTime": 3, "maxPlayTime": 4, "surrenderTimeBonus": 5},
            "attacks": {"scorePerAction": 7, "maxScoreForActions": 30, "scorePerCommanderAttack": 8},
            "kills": {"scorePerApKill": 9},
            "overall": {"minScore": 10, "scoreForFullRewards": 11, "surrenderMinScore": 12, "surrenderScoreBonus": 13}},
        "staminaConstants": {"pointsPerTurn": 5, "bonusPoints": 1, "moveCost": 1, "attackCost": 2, "healCost": 3},
        "statusEffectConstants": {"definitions": {"Burn": {"type": 3, <Metadata>}}},
        "skillConstants": {"definitions": {"Blink": {"type": 202, "friendlyFire": true, "initialCooldown": 1, "cooldown": 3,
            "staminaCost": 2, "hardAction": true, "statusEffects": {"Stun": 2}, <Metadata>}}},
        "explosions": {"explosionDamagePercent": 0.5}, "capturePointDamage": {"1": 10, "2": 25},
        "qualityQuestRequirement": 0.5})",
                                             [&] { return rpc->GetGameplayConfiguration(); });
    // The brackets lie inside the rank they belong to, and the ranks are found by name. Whole
    // numbers such as the defence multiplier 2 must be written again without a fraction, since the
    // comparison tells 2 from 2.0.
    sample<GetBattleTowerConfigResponse>(RpcCode::GetBattleTowerConfiguration, "{}", R"({
        "rankedPositions": 100, "battleTowerBotHitpointMultiplier": 1.5, "battleTowerBotDefenseMultiplier": 2,
        "battleTowerBotAttackMultiplier": 3,
        "ranks": {"Gold": {"brackets": [{"subRank": 1, "earnRatePerDay": 20, "earnLimit": 40}]}}, "rewardStartDate": 1,
        "softLaunchStartDate": 2, "softLaunchEndDate": 3, "launchStartDate": 4, "maxRank": 5})",
                                         [&] { return rpc->GetBattleTowerConfig(); });
}

// Energy types are sent by name in these calls, as "Stamina" or "CashGames", not by number.
TEST_F(SamplesTest, AssetsAndEnergy) {
    using assets::EnergyType;
    // The two kinds of type differ: that of the asset is a number, that inside its energy metadata
    // a name. Assets, Max and UseAbstractPrice begin with a capital, unlike the keys around them.
    sample<AssetsReadAllResponse>(RpcCode::AssetsReadAll, "{}", R"({"Assets": [
        {"identifier": "a", "type": 2, "category": 3, "amount": 1.5, "energyMetadata": {"type": "Stamina",
         "refreshRateInMs": 60000, "Max": 10, "lastRefresh": 5, "energyAtRefresh": 2.5, "costs": {"ranked": 1}},
         "consumableMetadata": {"rewards": [<Reward>]},
         "currencyMetadata": {"decimals": 18, "displayDecimals": 2, "rawAmount": "150"}, "UseAbstractPrice": true}]})",
                                  [&] { return rpc->AssetsReadAll(); });
    // The amount is passed as a number and sent as text, so 3 becomes "3". AssetsBuyEnergy below
    // sends its amount and price as numbers.
    sample(RpcCode::AssetsUseConsumable, R"({"id": "c", "amount": "3"})", "",
           [&] { return rpc->AssetsUseConsumable("c", 3); });
    sample(RpcCode::AssetsClaimEnergy, R"({"type": "Stamina", "id": "e"})", "",
           [&] { return rpc->AssetsClaimEnergy(EnergyType::Stamina, "e"); });
    sample(RpcCode::AssetsBuyEnergy, R"({"type": "CashGames", "amount": 1, "price": 20})", "",
           [&] { return rpc->AssetsBuyEnergy(EnergyType::CashGames, 1, 20); });
    // Claimed and claimable energy share one form but are separate lists, and each entry has its
    // own time for the next reset. Prices and amounts are whole numbers here, while the current
    // energy can be a fraction such as 1.5.
    sample<EnergyInfoResponse>(RpcCode::AssetsGetEnergyInfo, R"({"type": "Stamina"})", R"({
        "claimedEnergy": [{"id": "f", "amount": 1, "timeframe": "Day", "time": "t", "type": "Free", "nextReset": 2}],
        "claimableEnergy": [{"id": "g", "amount": 3, "timeframe": "Hour", "time": "t", "type": "Ad", "nextReset": 4}],
        "priceConfig": {"energyAmount": 5, "basePrice": 6, "timeframe": "Week", "explicitPrices": [7, 8],
            "maxPurchasesPerTimeframe": 9, "nextReset": 10}, "price": 11,
        "calculatedEnergy": {"refreshRate": 12, "max": 13, "current": 1.5, "lastRefresh": 14, "energyAtRefresh": 2.5,
            "boughtEnergy": 15}})",
                               [&] { return rpc->GetEnergyInfo(EnergyType::Stamina); });
    sample<ClaimResponse>(RpcCode::ClaimMatchZelt, R"({"matchId": "m"})", R"({"tokens": "5", "transactionId": "t"})",
                          [&] { return rpc->ClaimMatchZelt("m"); });
    // The ads are found by name, and the name is repeated inside each entry. Whether one can be
    // claimed is told by a name as well, not by true or false. The shape for the received rewards
    // is a whole object, so it stands where a value belongs, without braces around it.
    sample<AdGetRewardsResponse>(RpcCode::AdGetRewards, "{}", R"({"ads": {"DailyBooster": {"type": "DailyBooster",
        "rewards": [], "timeFrame": "Day", "claimable": "Claimable", "claimedRewards": <Received>, "time": 1,
        "nextReset": 2}}})",
                                 [&] { return rpc->AdGetRewards(); });
    sample<AdClaimExtraLootdropResponse>(RpcCode::AdClaimExtraLootdrop, R"({"matchId": "m"})",
                                         R"({"rewards": <Received>})", [&] { return rpc->AdClaimExtraLootdrop("m"); });
    // The whole answer is one shape. This sample checks it against its record; the other calls
    // that return the same claims further down leave the record out.
    sample<ClaimRewardsResponse>(RpcCode::AdClaimReward, R"({"identifier": "DailyBooster"})", "<Claims>",
                                 [&] { return rpc->AdClaimReward(AdClaimRewardType::DailyBooster); });
    sample<GetWinTokenEstimationResponse>(RpcCode::GetWinTokenEstimation, "{}", R"({"tokens": "5"})",
                                          [&] { return rpc->EstimateWinTokens(); });
}

TEST_F(SamplesTest, TheShop) {
    // The same price appears as the text "4.99" and as the number 4.99, and each must keep its
    // form. Discounts and provider prices are maps with the name of the provider as key. They are
    // independent of each other, so a variant holds both.
    sample<GetProductsResponse>(RpcCode::GetShopProducts, "{}", R"({"products": [{"type": 1, "variants": [{
        "identifier": "v", "price": {"type": "USD", "amount": "4.99", "usdAmount": 4.99, "premiumAmount": 1,
            "tokenAmount": "5"}, "paymentOptions": 6, "discounts": {"Stripe": {"from": 1, "to": 2, "amount": 0.25}},
        "providerPrices": {"Stripe": {"priceType": 1, "basePrice": "4.99", "discount": "0.25", "discountedPrice": "3.75",
            "priceValid": 3, "discountValid": 4, "valid": 5, "discountedPriceUsd": "3.75"}},
        "iapProductIdentifier": "i", "remaining": 1, "max": 2, "maxAmountPerPurchase": 3, "rewards": [<Reward>],
        "unlockIdentifier": "x", "vipXpModifier": 1.5}]}]})",
                                [&] { return rpc->GetShopProducts(); });
    // The price of the token is text, the time next to it a number.
    sample<GetPriceResponse>(RpcCode::GetPrice, "{}", R"({"price": "0.5", "valid": 7})",
                             [&] { return rpc->GetTokenPrice(); });
    sample<GetCountriesResponse>(RpcCode::GetCountries, "{}", R"({"countries": [{"code": "DE", "name": "Germany"}]})",
                                 [&] { return rpc->GetCountries(); });
    sample<PurchaseUpdateNotification>(RpcCode::GetPurchaseStatus, R"({"purchaseId": "p"})",
                                       R"({"purchaseId": "p", "status": "Finished", "transactions": ["t"]})",
                                       [&] { return rpc->GetPurchaseStatus("p"); });
    // The data inside the purchase is itself JSON, but packed into a string. It is compared as
    // text, so there, unlike elsewhere, spacing and the order of keys do count.
    sample<PendingPurchase>(
        RpcCode::GetPurchase, R"({"purchaseId": "p"})",
        R"({"createPurchaseResponse": <Purchase>, "productIdentifier": {"type": 2, "identifier": "v"},
                                "amount": 3})",
        [&] { return rpc->GetPurchase("p"); });
    sample<GetProvidersResponse>(RpcCode::GetPurchaseProviders, "{}", R"({"providers": [{"type": 3,
        "fees": {"fixed": "0.3", "percentage": "0.02"}, "enabled": true, "minPrice": "1", "sortOrder": 2,
        "paymentOption": 2, "requireVersionCheck": true}]})",
                                 [&] { return rpc->GetPurchaseProviders(); });
    // Confirming gives the same answer as creating a purchase, so both samples use one shape and
    // one record.
    sample<CreatePurchaseResponse>(RpcCode::ConfirmPurchasePremiumCurrency, R"({"purchaseId": "p"})", "<Purchase>",
                                   [&] { return rpc->ConfirmPurchasePremiumCurrency("p"); });
    // The provider goes out by name and the type of product as a number, 1 for Chests. The caller
    // gives no metadata, yet the key is sent with an empty object.
    sample<CreatePurchaseResponse>(
        RpcCode::CreatePurchase, R"({"type": "Stripe", "productType": 1, "goodsId": "v", "amount": 2, "metadata": {}})",
        "<Purchase>", [&] { return rpc->CreatePurchase("Stripe", iap::ProductType::Chests, "v", 2); });
}

// Buying and opening chests, changing items and claiming them. Many of these calls answer with a
// transaction id, or with a list of ids, so the two texts below are shared.
TEST_F(SamplesTest, ItemsAndChests) {
    constexpr auto transaction = R"({"transactionId": "t"})";
    constexpr auto transactions = R"({"transactionIds": ["t", "u"]})";
    // Written as 2684354561 in the requests below. That is more than 2147483647, the largest
    // signed 32-bit number, so the type must not pass through one on its way to the text.
    auto uncommon = items::NftType::MiscChestUncommon;
    // One item comes back, so the call asks for a second page starting at offset 1. The backend
    // keeps the first request, with offset 0, and answers the second with "{}", which holds no
    // items and ends the list. The kind has to be ReadAllItem, as the call reads no items from an
    // answer of another kind.
    sample<ReadAllItemResponse>(
        RpcCode::ReadAllItem, R"({"userId": "u", "limit": 800, "offset": 0})",
        R"({"items": [<Item>], "sockets": {"A-1": ["G-1"]}, "socketedGems": [<Item>], "userId": "u"})",
        [&] { return rpc->ReadAllItem("u", 800); }, RpcResponseCode::ReadAllItem);
    // The cursor is an empty text, so one page is enough. An item type carries the data of
    // equipment, chest, pet and gem side by side, and even the empty pet data must be written
    // again. Note the spelling: lifeSteal here, but lifesteal in the attributes of heroes.
    sample<ReadAllItemTypeResponse>(
        RpcCode::ReadAllItemType, R"({"amount": 500, "cursor": null})", R"({"itemTypes": [{
        "nftType": 268435456, "level": 1, "category": "Weapon", "pawnType": "Hunter", "rarity": 1,
        "equipmentData": {"ancientPower": 1, "initiative": 2, "attack": 3, "defense": 4, "hitpoints": 5, "selfHeal": 6,
            "lifeSteal": 0.5, "doubleStrike": 7, "evasion": 0.25, "accuracy": 0.75, "critical": 0.125, "sockets": ["a"]},
        "chestData": {"collection": "C", "nonce": "1", "itemAmount": 5, "price": "10", "rarities": [0.5], "slots": [0.25],
            "classes": [0.75]}, "petData": {}, "gemData": {"Attribute": "Attack", "Boost": 0.5}}], "cursor": ""})",
        [&] { return rpc->ReadAllItemTypes(500); }, RpcResponseCode::ReadAllItemType);
    sample<GetChestsResponse>(RpcCode::GetChests, "{}", R"({"chests": [<Sft>]})", [&] { return rpc->GetChests(); });
    // The number passed in is the size of a page and is sent as the amount; the first page has a
    // null cursor.
    sample<GetPendingChestsResponse>(RpcCode::GetPendingChests, R"({"amount": 10, "cursor": null})",
                                     R"({"pendingChests": [<Chest>], "cursor": ""})",
                                     [&] { return rpc->GetPendingChests(10); });
    sample<PendingTransactionResponse>(RpcCode::BuyChest,
                                       R"({"chest": 2684354561, "collection": "C", "nonce": "1", "amount": 2})",
                                       transaction, [&] { return rpc->BuyChest(uncommon, "C", "1", 2); });
    // Passing locked tokens switches to the other function. Inside a transfer the nonce is a
    // number and the balance text, so 4 becomes "4", while the nonce of the chest itself is text.
    sample<PendingTransactionResponse>(
        RpcCode::BuyChestLocked, R"({"chest": 2684354561, "collection": "C", "nonce": "1", "amount": 2,
                                     "transfers": [{"tokenIdentifier": "Z", "nonce": 3, "balance": "4"}]})",
        transaction, [&] { return rpc->BuyChest(uncommon, "C", "1", 2, {{"Z", 3, 4}}); });
    // Without locked tokens the call reads a list of ids, with them a single id, so the two
    // samples need different answers.
    sample(RpcCode::BuyAndOpenChest, R"({"chest": 2684354561, "collection": "C", "nonce": "1", "amount": 2})",
           transactions, [&] { return rpc->BuyAndOpenChest(uncommon, "C", "1", 2); });
    sample(RpcCode::BuyAndOpenChestLocked, R"({"chest": 2684354561, "collection": "C", "nonce": "1", "amount": 2,
                                               "transfers": [{"tokenIdentifier": "Z", "nonce": 3, "balance": "4"}]})",
           transaction, [&] { return rpc->BuyAndOpenChest(uncommon, "C", "1", 2, {{"Z", 3, 4}}); });
    sample<PendingTransactionsResponse>(RpcCode::OpenChest, R"({"collection": "C", "nonce": "1", "amount": 2})",
                                        transactions, [&] { return rpc->OpenChest("C", "1", 2); });
    // The request is filled in the same way as the answer. Both the chest passed in and the
    // expected text come from one shape, so this also shows that a chest read from the server is
    // sent back unchanged.
    sample(RpcCode::UpdatePendingChest, R"({"chest": <Chest>})", "",
           [&] { return rpc->UpdatePendingChest(fromJson<PendingChest>(filled("<Chest>"))); });

    sample(RpcCode::Merge, R"({"nft1": "a", "nft2": "b", "nft3": "c"})", transaction,
           [&] { return rpc->Merge("a", "b", "c"); });
    // The groups of three are sent as one flat list of six, so just the order tells which items
    // belong together.
    sample(RpcCode::MultiMerge, R"({"nfts": ["a", "b", "c", "d", "e", "f"]})", transaction,
           [&] { return rpc->MultiMerge({{"a", "b", "c"}, {"d", "e", "f"}}); });
    // The kind is PendingTransaction here instead of Ok, and the call must resolve all the same.
    sample(
        RpcCode::DustItems, R"({"nfts": ["a"]})", transaction, [&] { return rpc->DustItems({"a"}); },
        RpcResponseCode::PendingTransaction);
    // The amounts of dust are text in each of the four maps, while the dust inside claims and
    // received rewards is given in numbers.
    sample<GetDustResponse>(RpcCode::GetDust, "{}", R"({"dust": {"used": {"Rare": "1"}, "extra": {"Rare": "2"},
        "blockchain": {"Rare": "3"}, "available": {"Rare": "4"}}})",
                            [&] { return rpc->GetDust(); });
    sample<ClaimResponse>(RpcCode::Claim, "{}", R"({"tokens": "5", "transactionId": "t"})",
                          [&] { return rpc->Claim(); });
    sample<GetClaimableItemsResponse>(RpcCode::GetClaimableItems, R"({"userId": "u"})", R"({"nft": 2, "sft": [<Sft>]})",
                                      [&] { return rpc->GetClaimableItems("u"); });
    sample(RpcCode::ClaimItems, R"({"collection": "C", "nonce": "1"})", transaction,
           [&] { return rpc->ClaimItems("C", "1"); });
    // The second argument is the number of ids per request, so a single id gives a single request.
    // The steps are listed inside their transaction, each with its own hash and status.
    sample<TransactionListResponse>(RpcCode::ListTransactions, R"({"transactionIds": ["t"]})", R"({"transactions": [{
        "transactionId": "t", "type": 4, "inputState": "i", "creationDate": 1, "status": 2, "steps": [{"hash": "h", "type": 2,
        "outputState": "o", "status": 1, "creationDate": 3}], "result": "r"}]})",
                                    [&] { return rpc->ListTransactions({"t"}, 3); });
    sample(RpcCode::BuyNft, R"({"type": 2684354561})", transaction, [&] { return rpc->BuyNft(uncommon); });
}

TEST_F(SamplesTest, TheMarketplace) {
    constexpr auto transaction = R"({"transactionId": "t"})";
    // One offer is shared by the list and the single reading. It is turned into a std::string
    // where it is used, since two plain character arrays cannot be joined with a plus.
    constexpr auto offer = R"({"id": 5, "nftIdentifier": "A", "nonce": 1, "type": 268435456, "level": 2,
        "payIdentifier": "Z", "price": "100", "seller": "s", "buyer": "b", "status": 1, "quality": 200})";
    // Sockets are a map here, with the item as key, because the list covers many offers.
    sample<ReadAllOfferResponse>(
        RpcCode::ReadAllOffer, R"({"amount": 500, "cursor": null})",
        R"({"offers": [)" + std::string(offer)
            + R"(], "sockets": {"A-1": ["G-1"]}, "socketedGems": [<Item>], "cursor": ""})",
        [&] { return rpc->ReadAllOffer(500); }, RpcResponseCode::ReadAllOffer);
    // The id is sent as text although the offer itself has it as the number 5. The sockets belong
    // to one item, so they are a plain list.
    sample<ReadOfferResponse>(RpcCode::ReadOffer, R"({"id": "5"})",
                              R"({"offer": )" + std::string(offer)
                                  + R"(, "sockets": ["G-1"], "socketedGems": [<Item>]})",
                              [&] { return rpc->ReadOffer("5"); });
    // The caller gives this price as text, and it goes out as it is.
    sample(RpcCode::CreateOfferUser, R"({"collection": "A", "nonce": "1", "price": "100"})", transaction,
           [&] { return rpc->CreateOffer("A", "1", "100"); });
    // Cancelling and buying use one function and differ in the action: 0 cancels and has a null
    // price, 1 buys and has the price as text, made from the number 100.
    sample(RpcCode::UpdateOfferUser, R"({"id": "5", "action": 0, "price": null})", transaction,
           [&] { return rpc->CancelOffer("5"); });
    sample(RpcCode::UpdateOfferUser, R"({"id": "5", "action": 1, "price": "100"})", transaction,
           [&] { return rpc->BuyOffer("5", 100); });
}

// Trading up items, and gems with their sockets. The preview and the trade itself send the same
// request to different functions.
TEST_F(SamplesTest, TheForge) {
    constexpr auto transaction = R"({"transactionId": "t"})";
    // The sample needs at least one item, because with an empty list the call finishes even during
    // a reconnect and has nothing to preview.
    sample<GetOutcomeItemsResponse>(
        RpcCode::TradeupPreview, R"({"nfts": ["a"]})",
        R"({"minQuality": 1, "maxQuality": 2, "outputItems": [{"type": 268435456, "chance": 0.5, "level": 1}]})",
        [&] { return rpc->GetOutcomeItems({"a"}); });
    sample<ExecuteTradeUpResponse>(RpcCode::TradeUpExecute, R"({"nfts": ["a"]})",
                                   R"({"transactionId": "t", "item": <Minted>})",
                                   [&] { return rpc->ExecuteTradeUp({"a"}); });
    // The raw exchange rate stands beside the readable one, and both are text, as are the totals.
    sample<GemConversionRateResponse>(RpcCode::GetGemConversionRate, "{}", R"({"totalTokens": "1", "totalPoints": "2",
        "tokens": "3", "exchangeRate": "0.5", "exchangeRateRaw": "5"})",
                                      [&] { return rpc->GetGemConversionRate(); });
    sample<ClaimGemsResponse>(RpcCode::ClaimGems, R"({"wallet": "w"})", R"({"tokens": "5", "transactionId": "t"})",
                              [&] { return rpc->ClaimGems("w"); });
    // Attribute and rarity are sent as numbers, which both happen to be 3 here, so this sample
    // would not notice if the two were swapped.
    sample(RpcCode::MintGem, R"({"attribute": 3, "rarity": 3, "amount": 2})", transaction,
           [&] { return rpc->MintGem(items::GemAttribute::Attack, items::Rarity::Epic, 2); });
    sample(RpcCode::MergeGems, R"({"nfts": ["a", "b"]})", transaction, [&] { return rpc->MergeGems({"a", "b"}); });
    // The number of the socket is sent as given, without a shift by one.
    sample(RpcCode::SocketGem, R"({"nft": "a", "gem": "g", "socket": 2})", transaction,
           [&] { return rpc->SocketGem("a", "g", 2); });
    sample(RpcCode::SocketAll, R"({"nft": "a", "gem1": "g", "gem2": "h"})", transaction,
           [&] { return rpc->SocketAll("a", "g", "h"); });
    sample(RpcCode::UnsocketGem, R"({"nft": "a", "socket": 1})", transaction, [&] { return rpc->UnsocketGem("a", 1); });
    sample(RpcCode::CreateSocket, R"({"nft": "a"})", transaction, [&] { return rpc->CreateSocket("a"); });
}

TEST_F(SamplesTest, HeroesAndArmories) {
    using heroes::HeroType;
    // Levels are keys and so have to be text: level "10" costs "5" zelt, two rare dust, three
    // premium currency and four runestones. The experience steps are a plain list.
    sample<ReadAllHeroDefinitionsResponse>(RpcCode::ReadHeroDefinitions, "{}", R"({"definitions": [{"heroType": 2,
        "class": 1, "rarity": 3, "mileStones": {"1": <Attributes>}, "levelExperienceSteps": [0, 100],
        "levelUpCost": {"10": {"zelt": "5", "dust": {"Rare": 2}, "premiumCurrency": 3, "runestones": 4}},
        "skill": {"1": 100}}]})",
                                           [&] { return rpc->ReadAllHeroDefinitions(); });
    // Both kinds of hero come in the same answer. Its cursor key begins with a capital, unlike
    // that of the other lists in these samples.
    constexpr auto heroes = R"({"heroes": [<Hero>], "Cursor": ""})";
    // Heroes are read by offset and mercenaries by cursor, so the two requests differ although the
    // answers are alike. The user is an empty text here, where ReadAllItem sends null if none is
    // given.
    sample<ReadAllHeroResponse>(RpcCode::ReadNftHeroes, R"({"userId": "", "limit": 50, "offset": 0})", heroes,
                                [&] { return rpc->ReadAllHeroes(50); });
    sample<ReadAllHeroResponse>(RpcCode::ReadMercenarys, R"({"amount": 50, "cursor": null})", heroes,
                                [&] { return rpc->ReadAllMercenarys(50); });
    sample<LevelUpHeroResponse>(RpcCode::LevelUpHero, R"({"heroId": "h"})", R"({"hero": <Hero>, "transactionId": "t"})",
                                [&] { return rpc->LevelUpHero("h"); });
    constexpr auto hero = R"({"hero": <Hero>})";
    sample<ReadHeroResponse>(RpcCode::RenameHero, R"({"heroId": "h", "newName": "Aldo"})", hero,
                             [&] { return rpc->RenameHero("h", "Aldo"); });
    constexpr auto reset = R"({"hero": <Hero>, "rewards": [<Reward>]})";
    // For a real reset the dryRun key is left out altogether, not sent as false.
    sample<ResetHeroResponse>(RpcCode::ResetHero, R"({"heroId": "h"})", reset,
                              [&] { return rpc->ResetHero("h", false); });
    // The flag is sent as the text "True" and not as a JSON boolean. Both forms give the same
    // answer, the hero with the rewards.
    sample<ResetHeroResponse>(RpcCode::ResetHero, R"({"heroId": "h", "dryRun": "True"})", reset,
                              [&] { return rpc->ResetHero("h", true); });
    sample(RpcCode::ApplyRunestones, R"({"heroId": "h", "runestones": 5})", hero,
           [&] { return rpc->ApplyRunestones("h", 5); });
    // The type of hero goes out as a number, 3 for MercenaryMage.
    sample(RpcCode::RecruitMercenary, R"({"heroType": 3})", hero,
           [&] { return rpc->RecruitMercenary(HeroType::MercenaryMage); });
    sample(RpcCode::DismissMercenary, R"({"heroId": "h"})", "", [&] { return rpc->DismissMercenary("h"); });

    // The pawn passed to the calls and the one expected in the requests come from one shape, so
    // what was read from an armory must be sent back with the same keys, guid and equipment
    // included.
    auto pawn = fromJson<ArmoryPawn>(filled("<Pawn>"));
    constexpr auto errors = R"({"errors": [<Message>]})";
    // The kind of armory is sent by name in this call and in those that follow. Errors come along
    // with the pawns instead of failing the call.
    sample<ReadAllPawnsResponse>(RpcCode::ReadAllPawns, R"({"armoryType": "BattleTowerDefense"})",
                                 R"({"pawns": [<Pawn>], "errors": [<Message>], "extraSupport": 2})",
                                 [&] { return rpc->ReadAllArmoryPawns(ArmoryType::BattleTowerDefense); });
    sample<SaveArmoryPawnResponse>(RpcCode::SavePawn, R"({"pawn": <Pawn>, "armoryType": "Ranked"})", errors,
                                   [&] { return rpc->SaveArmoryPawn(pawn, ArmoryType::Ranked); });
    sample(RpcCode::SavePawns, R"({"pawns": [<Pawn>], "armoryType": "Ranked"})", errors,
           [&] { return rpc->SavePawns({pawn}, ArmoryType::Ranked); });
    // The call takes the whole pawn but sends just its guid, under the key id.
    sample(RpcCode::DeletePawn, R"({"id": "11111111-1111-1111-1111-111111111111", "armoryType": "Ranked"})", errors,
           [&] { return rpc->DeleteArmoryPawn(pawn, ArmoryType::Ranked); });
    sample(RpcCode::CopyArmory, R"({"fromType": "Ranked", "toType": "BattleTowerAttack", "checkErrors": true})", errors,
           [&] { return rpc->CopyArmory(ArmoryType::Ranked, ArmoryType::BattleTowerAttack, true); });
}

// Types of quests and achievements go out as a number in one call and as a name in another, so
// these requests cannot be guessed from each other.
TEST_F(SamplesTest, QuestsAndAchievements) {
    sample<ReadAllQuestsResponse>(RpcCode::ReadAllQuests, "{}",
                                  R"({"quests": [<Quest>], "dailyRerolled": true, "weeklyRerolled": true})",
                                  [&] { return rpc->ReadAllQuest(); });
    sample(RpcCode::CompleteQuest, R"({"id": "q", "type": 2})", "",
           [&] { return rpc->CompleteQuest("q", QuestType::LeaderboardDaily); });
    // Within this one request the interval is a number, 1 for Weekly, and the group a name. In the
    // quest that comes back the group is a number as well.
    sample<RerollQuestResponse>(RpcCode::RerollQuest, R"({"interval": 1, "group": "MatchesWonWeekly"})",
                                R"({"quest": <Quest>})",
                                [&] { return rpc->RerollQuest(QuestInterval::Weekly, QuestGroup::MatchesWonWeekly); });
    // The empty cursor ends the list after one page, so 200 is just the size that is asked for.
    sample<ReadAchievementsResponse>(RpcCode::ReadAchievements, R"({"amount": 200, "cursor": null})",
                                     R"({"achievements": [{
        "id": "a", "type": 2, "category": 1, "descriptionId": "d", "hiddenDescriptionId": "e", "titleId": "t",
        "hiddenTitleId": "u", "progress": 3, "threshold": 4, "rewards": [<Reward>], "completionPercentage": 0.5,
        "completionDate": 5, "claimedDate": 6}], "cursor": ""})",
                                     [&] { return rpc->ReadAchievements(200); });
    // The call takes an achievement as it was read and sends two of its fields. The type is a name
    // here but a number in the list above.
    sample(RpcCode::ClaimAchievementReward, R"({"type": "MatchesWon", "id": "a"})", "",
           [&] { return rpc->ClaimAchievement({.id = "a", .type = achievements::AchievementGroup::MatchesWon}); });
}

TEST_F(SamplesTest, SeasonsStreaksAndVip) {
    // The text lacks its opening brace, which the surrounding text supplies, and brings its
    // closing one. That way the free and the premium slot can share it.
    constexpr auto slot = R"("type": 3, "amount": 7, "rewardData": "", "level": 1, "state": 2, "premium": true})";
    sample<seasons::BackendSeasonPass>(RpcCode::GetSeasonPass, "{}",
                                       R"({"levels": [{"freeSlot": {)" + std::string(slot) + R"(, "premiumSlot": {)"
                                           + slot + R"(, "level": 1, "xp": 100}], "xp": 5, "purchasedPremium": true})",
                                       [&] { return rpc->GetSeasonPass(); });
    // The claims were already compared with their record in AdClaimReward, so this sample checks
    // the request and that the answer can be read.
    sample(RpcCode::ClaimSeasonPassRewards, R"({"level": 12, "premium": true})", "<Claims>",
           [&] { return rpc->ClaimSeasonPassRewards(12, true); });
    sample(RpcCode::ClaimSeasonRewards, "{}", R"({"pendingChests": []})", [&] { return rpc->ClaimSeasonRewards(); });
    // The number of the day has a capital in its key inside the list, next to currentDay outside
    // it.
    sample<GetDailyLoginRewardsResponse>(RpcCode::GetDailyLoginRewards, "{}", R"({"isClaimable": true,
        "dailyLoginRewards": [{"type": 3, "amount": 7, "rewardData": "", "state": 1, "Day": 2}], "nextReset": 1,
        "currentDay": 2, "dailyLoginPremiumClaimCost": 3})",
                                         [&] { return rpc->GetDailyLoginRewards(); });
    // False is sent explicitly here, unlike the dryRun flag of ResetHero.
    sample(RpcCode::ClaimDailyLoginReward, R"({"claimWithPremium": false})", "<Claims>",
           [&] { return rpc->ClaimDailyLoginRewards(false); });
    // The claimed entries hold both the reward as it was offered and what was received for it, so
    // the large shape stands inside a list entry.
    sample<GetBeginnersTrialRewardsResponse>(RpcCode::GetBeginnersTrialRewards, "{}", R"({
        "beginnersTrial": [{"state": 1, "reward": <Reward>, "requiredMatchesPlayed": 3}],
        "claimed": [{"type": 3, "amount": 7, "rewardData": "", "claimDate": 1, "claimedRewardData": <Received>,
            "rewardIndex": 2}]})",
                                             [&] { return rpc->GetBeginnersTrialRewards(); });
    // The index 0 names the first reward and must be sent; leaving out a zero would fail here.
    sample(RpcCode::ClaimBeginnersTrialReward, R"({"rewardIndex": 0})", "<Claims>",
           [&] { return rpc->ClaimBeginnersTrialRewards(0); });
    // The metadata members follow the other members of the feature after a comma, within its
    // braces. Modifiers for a provider have its name as key.
    sample<GetVipSystemResponse>(RpcCode::GetVipSystem, "{}", R"({"config": {"purchaseXpModifier": 1.5,
        "purchaseProviderXpModifier": {"Stripe": 1.25}, "vipLevels": [{"level": 1, "xp": 100, "rewards": [<Reward>],
        "state": 1, "features": [{"type": 4, "status": 1, "localizationId": "l", <Metadata>}]}],
        "dailyQuestCompleteXp": 1, "weeklyQuestCompleteXp": 2, "marketplaceXpModifier": 0.5, "vipXpPurchaseMultiple": 3},
        "xp": 4, "vipLevel": 5})",
                                 [&] { return rpc->GetVipSystem(); });
    sample(RpcCode::ClaimVipLevelRewards, R"({"level": 2})", "", [&] { return rpc->ClaimVipLevelRewards(2); });
    // Here a running booster has a duration with a fraction, 1.5, and its start and end. The
    // booster given as a reward has just type, duration and value.
    sample<GetBoostersResponse>(RpcCode::GetBoosters, "{}", R"({"Boosters": {"ZELT": {"type": "ZELT", "duration": 1.5,
        "value": 0.5, "id": "b", "start": 1, "end": 2}}})",
                                [&] { return rpc->GetBoosters(); });
}

// Results of matches, followed by the battle tower with its profile, its lists and its claims.
TEST_F(SamplesTest, MatchesAndTheTower) {
    // The score of the second player has empty lists, which must be written again as empty lists.
    // The loot of a player uses the same shape as the rewards in the ads and notifications.
    sample<MatchResultResponse>(RpcCode::GetMatchResult, R"({"matchId": "m"})", R"({"matchId": "m", "playerResults": [{
        "tokenIncrease": "5", "rankingChange": 1, "currentRankPosition": 2, "starChange": 3, "player": 1, "seasonPassXp": 4,
        "lootDrop": <Received>, "boosters": {"ZELT": {"type": "ZELT", "duration": 1.5, "value": 0.5, "id": "b", "start": 1,
        "end": 2}}, "heroXpChange": [{"heroId": "h", "xp": 5, "used": true}]}], "reason": 3, "winningPlayer": 2,
        "playerAScoreFinal": 100, "rewardMultiplierA": 1.5, "scorePlayerA": {"actions": [{"type": 2, "score": 50}],
        "modifiers": [{"modifier": 0.5, "type": 1, "rewardType": 1}]}, "playerBScoreFinal": 90, "rewardMultiplierB": 0.5,
        "scorePlayerB": {"actions": [], "modifiers": []}})",
                                [&] { return rpc->GetMatchResult("m"); });
    // Both flags are sent, the false one too. The function asked for is named after claiming,
    // although the call is named after getting the result.
    sample<TutorialMatchResultResponse>(RpcCode::ClaimTutorialCompletion, R"({"didWin": true, "skipped": false})",
                                        R"({"lootDrop": <Received>, "tokens": "5", "stars": 1, "seasonPassXp": 2})",
                                        [&] { return rpc->GetTutorialMatchResult(true, false); });
    // The answer is the bare name of the node and not JSON, so it cannot be read back into a
    // record.
    sample(RpcCode::GetRunningMatch, "{}", "m.node", [&] { return rpc->GetRunningMatch(); });
    sample(RpcCode::GetGameHistory, "{}", "", [&] { return rpc->GetGameHistory(); });

    // The call is made without a user, which is sent as null. Rerolls, attempts and earnings can
    // be fractions such as 1.5, while their maximum is a whole number.
    sample<GetBattleTowerProfileResponse>(RpcCode::GetBattleTowerProfile, R"({"userId": null})",
                                          R"({"position": 1, "rank": 6,
        "subRank": 2, "rerolls": 1.5, "rerollStart": 3, "rerollRefreshRate": 4, "maxRerolls": 5, "attempts": 2.5,
        "attemptStart": 6, "attemptRefreshRate": 7, "maxAttempts": 8, "buyAttemptPrice": 9, "claimable": 3.5,
        "earnRatePerDay": 10, "earnLimit": 11, "earnStart": 12, "savedEarnings": 4.5, "registered": true,
        "betterThanPercentage": 0.5})",
                                          [&] { return rpc->GetBattleTowerProfile(); });
    sample(RpcCode::RegisterBattleTower, "{}", "", [&] { return rpc->RegisterBattleTower(); });
    sample(RpcCode::BuyBattleTowerAttempt, "{}", "", [&] { return rpc->BuyBattleTowerAttempt(); });
    sample(RpcCode::RerollBattleTowerChallengers, "{}", "", [&] { return rpc->RerollBattleTowerChallenge(); });
    // One entry comes back, so the call goes on from position 2 and gets "{}", which ends the
    // list. The backend has kept the first request, from position 1. The times in an entry are
    // text and must be written again in the same form, with three digits of milliseconds and a Z.
    sample<BattleTowerLeaderboardResponse>(RpcCode::ReadBattleTowerLeaderboard, R"({"from": 1, "limit": 50})",
                                           R"({"entries": [<TowerEntry>]})",
                                           [&] { return rpc->ReadBattleTowerLeaderboard(50); });
    sample<BattleTowerChallengersResponse>(RpcCode::GetBattleTowerChallengableUsers, "{}",
                                           R"({"enemies": [<TowerEntry>]})",
                                           [&] { return rpc->GetBattleTowerChallengableUsers(); });
    sample(RpcCode::ClaimBattleTowerRewards, "{}", R"({"tokens": "5", "transactionId": "t"})",
           [&] { return rpc->ClaimBattleTowerRewards(); });
    // The caller gives the size of the page first and the time second. The time is sent in
    // milliseconds: 24 hours * 3600 * 1000 = 86400000. The entries that come back have their times
    // as text instead.
    sample<BattleTowerHistoryResponse>(RpcCode::GetBattleTowerHistory, R"({"from": 86400000, "limit": 20})",
                                       R"({"entries": [{
        "userId": "u", "matchId": "m", "opponent": "o", "opponentName": "Bo", "type": 1, "result": 2, "tokenRewards": "5",
        "createTime": "2026-12-31T14:30:00.000Z", "opponentRank": 4, "opponentSubRank": 2, "commanderType": 3}]})",
                                       [&] { return rpc->GetBattleTowerHistory(20, UtcTime(std::chrono::hours(24))); });
}

/// What the server tells by itself has no function to be asked for.
TEST_F(SamplesTest, Notifications) {
    // The payload is plain text to this record; what it holds is not looked into.
    same(StreamData{}, R"({"code": 1, "payload": "p"})");
    // A single item has its sockets as a list, while the record for several items below has a map
    // with the item as key.
    same(ItemNotification{}, R"({"item": <Item>, "sockets": ["s"], "socketedGems": [<Item>]})");
    same(ItemsNotification{}, R"({"items": [{"type": 1, "item": <Item>}], "sockets": {"A-1": ["G-1"]},
                                  "socketedGems": [<Item>]})");
    same(Notification{}, R"({"type": 5, "transactionId": "t", "payload": "p"})");
    same(MaintenanceNotification{}, R"({"maintenance": true, "start": 1})");
    same(DiscordNotification{}, R"({"isLinked": true, "isVerified": true, "claimTransactionId": "c",
                                    "itemsTransactionIds": ["t"]})");
    same(BalanceUpdateNotification{}, R"({"balance": "5"})");
    // Amounts of dust are text in this update, whereas the rewards received below have them as
    // numbers.
    same(DustUpdateNotification{}, R"({"dust": {"Rare": "5"}})");
    same(AccountLinkRewardNotification{}, R"({"code": 13, "item": <Item>})");
    same(RewardReceivedNotification{}, R"({"source": 2, "sourceId": "s", "rewards": <Received>})");
    same(VipXpReceivedNotification{}, R"({"source": 2, "sourceId": "s", "xp": 5})");
    same(AchievementProgressNotification{}, R"({"type": 2, "id": "a", "oldScore": 1, "score": 2, "unlocked": true})");
    // An entry holds just the user and the position, far less than an entry of the leaderboard.
    same(BattleTowerPositionUpdateNotification{}, R"({"entries": [{"userId": "u", "position": 3}]})");
}

// These records are read and written without a call, as no function of RPC in these samples uses
// them.
TEST_F(SamplesTest, WhatTheClientDoesNotAskFor) {
    // Empty equipment slots are sent as empty text and must come back so, not be dropped. The
    // entry stands on its own because it is also read alone at the end of this test.
    const std::string entry = R"({"order": 1, "coordinates": {"row": 2, "column": 3}, "type": "Priest", "weapon": "A-1",
                                  "head": "", "chest": "", "legs": "", "feet": ""})";
    // Left without its outer braces, so that each use can add keys of its own: the list of errors
    // when reading, the ignoreErrors flag when updating.
    const std::string formation =
        R"("id": "f", "name": "n", "formation": [)" + entry + R"(], "commander": {"type": 1, "pet": null})";
    same(ReadAllFormationResponse{}, R"({"formations": [{)" + formation + R"(, "errorMessages": [<Message>]}]})");
    same(UpdateFormationRequest{}, "{" + formation + R"(, "ignoreErrors": true})");
    // The pawns are a map with the guid as key, so each guid must be written back as the same
    // text.
    same(SummonPawnRequest{}, R"({"pawns": {"11111111-1111-1111-1111-111111111111": {"row": 2, "column": 3}}})");
    same(SelectFormationRequest{}, R"({"id": "f"})");
    same(BuyChestResponse{}, R"({"item": <Item>})");
    same(OpenChestResponse{}, R"({"items": [<Item>]})");

    // The entry has order 1, and WithOrder returns one with order 3. A-1 is found because it is
    // the weapon, while A-2 is in none of the slots.
    auto pawn = fromJson<FormationEntry>(entry);
    EXPECT_EQ(pawn.WithOrder(3).order, 3);
    EXPECT_TRUE(pawn.HasItemEquipped("A-1"));
    EXPECT_FALSE(pawn.HasItemEquipped("A-2"));
}

}
