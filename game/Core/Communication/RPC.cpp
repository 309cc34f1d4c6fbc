/*
 * Gives the server's calls typed methods: a request is written as JSON, sent under its RpcCode,
 * and the reply is read into a result type. Most calls go through Ask, which can wait for a
 * reconnect and translates transport failures, and then Send, which turns error replies into
 * exceptions. Read, ReadPages and Transact build on Send and parse what it lets through.
 * TransactAndPoll and Claim also start ProcessTransaction in the background, so their callers have
 * an id before the transaction has ended. The object keeps no state between calls here; paging
 * positions live in the coroutine that reads the pages.
 */
#include "game/Core/Communication/RPC.h"
#include "engine/base/Application.h"
#include "engine/net/HttpClient.h"
#include "game/Core/Communication/Crypto.h"
#include "game/Core/Communication/DeviceIdUtil.h"
#include "game/Core/Communication/LongAnswers.h"
#include "game/Core/Config/ProjectConfig.h"

namespace tindlewick::communication {

using namespace wire;

namespace {

// The payload of calls without parameters is an empty JSON object, not an empty text.
const string none = "{}";
constexpr int pollInterval = 1000;    // milliseconds

// Moves the entries over. For the first page the two lists trade buffers, which leaves the source
// empty, so a caller must read the page's size before he calls this.
template <class T> void append(vector<T>& to, vector<T>& from) {
    if (to.empty()) return to.swap(from);
    std::move(from.begin(), from.end(), std::back_inserter(to));
}

// A list that shifts between two pages tells an item twice: the later entry holds.
void merge(Sockets& to, Sockets& from) {
    for (auto& [item, gems] : from) to.set(item, std::move(gems));
}

// An empty text counts as absent, so a server may end a paged reading with either.
bool isMissing(const std::optional<string>& text) { return !text || text->empty(); }

}

// ---- the frame of every call -------------------------------------------------------------------------------------
Task<RpcResponse> RPC::Ask(RpcCode code, string payload, When when, Lost lost) {
    // An error reply is returned here like any other reply; only a call that got no reply throws.
    // GetMatchResult relies on this to look at the error itself.
    try {
        // The wait comes before the request only. With When::AtOnce the request is handed to the
        // backend even while it reconnects.
        if (when == When::AfterReconnect) co_await While([this] { return backend().isReconnecting(); });
        co_return co_await backend().SendRequest(code, std::move(payload));
    } catch (const net::ApiFailure& failure) {
        // This is translated whatever the caller chose for lost connections, since Lost concerns
        // only the connection failures and cancellations below.
        throw RpcException(failure.what(), ErrorCode::Generic, std::current_exception());
    } catch (const net::ConnectionFailure& failure) {
        // Lost::AsItIs leaves the caller the transport's own exception type. Otherwise he gets
        // NetworkProblem with the cause inside, by which PlayerStore::KeepUpAfter knows that the
        // answer may have been lost after the work was done.
        if (lost == Lost::AsItIs) throw;
        throw RpcException(failure.what(), ErrorCode::NetworkProblem, std::current_exception());
    } catch (const Ended&) {    // whoever called doesn't exist any more
        // As an RpcException it would look like a refusal, and NakamaCommunicator::HandleOnConnect
        // would ask again on behalf of an attempt that is over.
        throw;
    } catch (const Cancelled& failure) {
        if (lost == Lost::AsItIs) throw;
        throw RpcException(failure.what(), ErrorCode::NetworkProblem, std::current_exception());
    }
}

// What returns from here is no error, so callers need to look only at the kind and the data of the
// reply.
Task<RpcResponse> RPC::Send(RpcCode code, string payload, When when, Lost lost) {
    auto reply = co_await Ask(code, std::move(payload), when, lost);
    if (reply.isError()) throw RpcException::From(reply);
    co_return reply;
}

// Parses the data as R without a look at dataType. Methods whose reply may be of another kind,
// such as DustItems, use Send and check the kind before they parse.
template <class R> Task<R> RPC::Read(RpcCode code, string payload, When when, Lost lost) {
    auto reply = co_await Send(code, std::move(payload), when, lost);
    co_return fromJson<R>(reply.data);
}

// Follows the server's cursor from page to page. The first request carries none; if the replies
// bring the cursors a, then b, then none, three requests are sent: without a cursor, with a and
// with b. The member pointer says which list of the page is collected, and the compiler takes the
// page type from it.
template <class Page, class T>
Task<vector<T>> RPC::ReadPages(RpcCode code, int amount, When when, RpcResponseCode kind, vector<T> Page::* entries) {
    vector<T> all;
    std::optional<string> cursor;
    do {
        auto reply = co_await Send(code, toJson(ReadAllRequest{amount, cursor}), when);
        // A reply of another kind ends the reading without an exception. On the first page that
        // gives an empty list; later on, the pages read so far are returned.
        if (reply.dataType != kind) break;
        // Only one of the two branches runs, so the text is moved away after isLong has looked at
        // it, and the reply isn't used again in this round.
        auto page = isLong(reply.data) ? co_await readAside<Page>(std::move(reply.data)) : fromJson<Page>(reply.data);
        append(all, page.*entries);
        cursor = page.cursor;
        // The wait for a reconnect belongs to the first page; the later ones follow without it.
        when = When::AtOnce;
    } while (!isMissing(cursor));
    co_return all;
}

// Returns the id of a transaction that the server has accepted but not necessarily finished.
// Nothing here drives it on; a caller who wants that uses TransactAndPoll.
Task<string> RPC::Transact(RpcCode code, string payload, When when, Lost lost) {
    co_return (co_await Read<PendingTransactionResponse>(code, std::move(payload), when, lost)).transactionId;
}

// Once the request is accepted, the outcome of the transaction no longer reaches the caller
// through this task: he gets the id, and the polling runs on without him.
Task<string> RPC::TransactAndPoll(RpcCode code, string payload, Lost lost) {
    auto id = co_await Transact(code, std::move(payload), When::AfterReconnect, lost);
    // The poll takes its own copy of the id, because it goes on after this coroutine has returned
    // and its variables are gone.
    ProcessTransaction(id).forget();
    co_return id;
}

// The server goes on with a transaction when it is asked. How it ends is told by a notification.
Task<> RPC::ProcessTransaction(string transactionId) {
    // Pauses first, then asks, until the reply is an error or says that the transaction has
    // finished. If the third request brings the end, three pauses of 1000 ms have passed, so the
    // poll lasted at least three seconds.
    RpcResponse reply;
    do {
        co_await Delay(pollInterval);
        // Goes straight to the backend, so that an error reply ends the loop quietly where Send
        // would throw. An exception from the backend ends the poll as well, as nothing catches it
        // here.
        reply = co_await backend().SendRequest(RpcCode::ProcessTransaction, toJson(TransactionRequest{transactionId}));
    } while (!reply.isError() && reply.dataType != RpcResponseCode::TransactionFinished);
}

// ---- the session -------------------------------------------------------------------------------------------------
string platformName() {
    switch (Application::current().platform().kind()) {
    case Platform::Kind::Android: return "android";
    case Platform::Kind::Ios: return "ios";
    // Every kind other than the two above is reported as desktop; a new one needs its own case if
    // the server is to tell it apart.
    default: return "desktop";
    }
}

Task<> RPC::InitSession() {
    // The reconnect is waited out here and not through When::AfterReconnect, so that the ten
    // milliseconds lie between its end and the request. HandleOnConnect calls this again after a
    // refusal, so each attempt goes through both waits.
    co_await While([this] { return backend().isReconnecting(); });
    co_await Delay(10);
    co_await Send(RpcCode::InitSession,
                  toJson(InitSessionRequest{config::ProjectConfig::Version().ToString(), platformName()}),
                  When::AtOnce);
}
Task<UtcTime> RPC::Now() {
    auto now = co_await Read<NowResponse>(RpcCode::Now, none, When::AtOnce);
    // The timestamp is taken as milliseconds since the epoch of UtcTime: 1500 gives a time one and
    // a half seconds after it.
    co_return UtcTime(std::chrono::milliseconds(now.timestamp));
}
Task<CheckVersionV2Response> RPC::CheckVersionV2() {
    // Read's task is handed on without a coroutine of this method's own. That works because Read
    // takes the payload by value: the request is already text when this method returns, and no
    // local has to outlive it. The other methods that return a task directly depend on the same
    // thing.
    return Read<CheckVersionV2Response>(RpcCode::CheckVersionV2,
                                        toJson(CheckVersionV2Request{config::ProjectConfig::Version(), platformName()}),
                                        When::AtOnce);
}
Task<> RPC::CheckVersion() {
    // There is no result to look at: a version that the server answers with an error reaches the
    // caller as an RpcException.
    co_await Send(RpcCode::CheckVersion, toJson(config::ProjectConfig::Version()), When::AtOnce);
}
Task<CheckDeviceResponse> RPC::CheckDeviceId(string deviceId) {
    return Read<CheckDeviceResponse>(RpcCode::CheckDeviceId, toJson(CheckDeviceIdRequest{deviceId}), When::AtOnce);
}
// Bypasses Ask and Send: it doesn't wait for a reconnect, an error reply is dropped without
// notice, and a transport failure keeps its own type.
Task<> RPC::Debug(string payload) { co_await backend().SendRequest(RpcCode::Debug, std::move(payload)); }

// ---- the profile and the account ---------------------------------------------------------------------------------
Task<GetProfileResponse> RPC::GetProfile(GetProfileRequest request) {
    // Without a user id the request waits for a reconnect; with one it goes out at once. An empty
    // id is treated like an absent one in this choice, but the request is sent as it was given.
    return Read<GetProfileResponse>(RpcCode::GetProfile, toJson(request),
                                    isMissing(request.userId) ? When::AfterReconnect : When::AtOnce);
}
Task<> RPC::AcceptPolicies() { co_await Send(RpcCode::AcceptPolicies, none, When::AfterReconnect); }
Task<> RPC::SetCommander(CommanderType type, std::optional<string> petItem) {
    co_await Send(RpcCode::SetCommander, toJson(SetCommanderRequest{type, petItem}), When::AfterReconnect);
}
Task<> RPC::SetUserValues(UserValues values) {
    co_await Send(RpcCode::SetUserValues, toJson(values), When::AfterReconnect);
}
Task<> RPC::ChangeUsername(string newUsername) {
    constexpr auto space = " \t\r\n\v\f";
    // Cuts the end first, then the start: in " Ann " the last other character is at 3, so all from
    // 4 goes, and then the one character before position 1. For a name of blanks alone the search
    // gives npos, and adding 1 wraps it to 0, so the whole text is erased and an empty name is
    // sent. Only these six ASCII characters are cut, and blanks inside the name stay.
    newUsername.erase(newUsername.find_last_not_of(space) + 1);
    newUsername.erase(0, newUsername.find_first_not_of(space));
    co_await Send(RpcCode::ChangeUsername, toJson(ChangeUsernameRequest{newUsername}), When::AfterReconnect);
}
Task<> RPC::ChangeEmail(string email) {
    co_await Send(RpcCode::ChangeEmail, toJson(ChangeEmailRequest{email}), When::AfterReconnect);
}
Task<> RPC::ChangePassword(string password) {
    co_await Send(RpcCode::ChangePassword, toJson(ChangePasswordRequest{password}), When::AfterReconnect);
}
Task<> RPC::ForgotPassword(string email) {
    co_await Send(RpcCode::ForgotPassword, toJson(ForgotPasswordRequest{email}), When::AtOnce);
}
Task<> RPC::DeleteAccount() { co_await Send(RpcCode::DeleteAccount, none, When::AfterReconnect); }
Task<> RPC::RetireAccount(string newAccountId) {
    co_await Send(RpcCode::RetireAccount, toJson(RetireAccountRequest{newAccountId}), When::AfterReconnect);
}
Task<string> RPC::GetAuthToken(string state) {
    co_return (
        co_await Read<GetAuthTokenResponse>(RpcCode::GetAuthToken, toJson(GetAuthTokenRequest{state}), When::AtOnce))
        .token;
}
Task<> RPC::SavePushNotificationsToken(string token) {
    co_await Send(RpcCode::SavePushNotificationToken,
                  toJson(SavePushNotificationTokenRequest{GetUniqueDeviceId(), token}), When::AtOnce);
}
Task<string> RPC::ExportSeedPhrase() {
    // The wait comes before the key is made, and the request itself then goes out at once. Each
    // call makes a new key pair and sends only the public half; the private half stays in this
    // coroutine, which needs it to decrypt the reply.
    co_await While([this] { return backend().isReconnecting(); });
    auto key = co_await background([] { return RsaKey::Generate(); });    // it would cost a visible pause
    auto reply = co_await Read<ExportSeedPhraseResponse>(
        RpcCode::ExportSeedPhrase, toJson(ExportSeedPhraseRequest{key.ExportPublicKeyToPEMFormat()}), When::AtOnce);
    co_return key.Decrypt(reply.words);
}

// ---- referrals and codes -----------------------------------------------------------------------------------------
Task<> RPC::SetReferrer(string referrer) {
    co_await Send(RpcCode::SetReferrer, toJson(SetReferrerRequest{referrer}), When::AfterReconnect);
}
Task<vector<RefWithRank>> RPC::GetReferees() {
    return Read<vector<RefWithRank>>(RpcCode::GetReferees, none, When::AfterReconnect);
}
Task<RefRewardResponse> RPC::GetRefRewards() {
    return Read<RefRewardResponse>(RpcCode::GetRefRewards, none, When::AfterReconnect);
}
Task<GetPendingChestsResponse> RPC::ClaimRefRewards() {
    // The reply has the page type of GetPendingChests, but only one request is sent. If it carries
    // a cursor, that goes to the caller with the rest and isn't followed here.
    return Read<GetPendingChestsResponse>(RpcCode::ClaimRefRewards, none, When::AfterReconnect);
}
Task<> RPC::EnterPromoCode(string code) {
    co_await Send(RpcCode::EnterPromoCode, toJson(CodeRequest{code}), When::AfterReconnect);
}
Task<> RPC::SubmitCouponCode(string code) {
    co_await Send(RpcCode::SubmitCouponCode, toJson(CodeRequest{code}), When::AfterReconnect);
}
Task<string> RPC::GenerateDiscordLink() {
    // The data of this reply is the result itself and isn't parsed as JSON, so Read can't be used.
    co_return (co_await Send(RpcCode::GenerateDiscordLinkUrl, none, When::AfterReconnect)).data;
}
Task<> RPC::VerifyDiscord() { co_await Send(RpcCode::VerifyDiscordMember, none, When::AfterReconnect); }

// ---- configurations ----------------------------------------------------------------------------------------------
Task<GetServerConfigurationResponse> RPC::GetServerConfiguration() {
    return Read<GetServerConfigurationResponse>(RpcCode::GetServerConfiguration, none, When::AtOnce);
}
Task<GetGameplayConfigurationResponse> RPC::GetGameplayConfiguration() {
    return Read<GetGameplayConfigurationResponse>(RpcCode::GetGameplayConfiguration, none, When::AtOnce);
}
Task<GetBattleTowerConfigResponse> RPC::GetBattleTowerConfig() {
    return Read<GetBattleTowerConfigResponse>(RpcCode::GetBattleTowerConfiguration, none, When::AtOnce);
}

// ---- assets, energy, advertisements ------------------------------------------------------------------------------
Task<vector<assets::NakamaAsset>> RPC::AssetsReadAll() {
    co_return (co_await Read<AssetsReadAllResponse>(RpcCode::AssetsReadAll, none, When::AtOnce)).assets;
}
Task<> RPC::AssetsUseConsumable(string id, int amount) {
    // The amount travels as text, so 3 is sent as "3", while the energy calls below send theirs as
    // a number.
    co_await Send(RpcCode::AssetsUseConsumable, toJson(AssetsUseConsumableRequest{id, std::to_string(amount)}),
                  When::AtOnce);
}
Task<> RPC::AssetsClaimEnergy(assets::EnergyType energyType, string id) {
    co_await Send(RpcCode::AssetsClaimEnergy, toJson(AssetsClaimEnergyRequest{energyType, id}), When::AtOnce);
}
Task<> RPC::AssetsBuyEnergy(assets::EnergyType type, int amount, int price) {
    co_await Send(RpcCode::AssetsBuyEnergy, toJson(AssetsBuyEnergyRequest{type, amount, price}), When::AtOnce);
}
Task<EnergyInfoResponse> RPC::GetEnergyInfo(assets::EnergyType energyType) {
    return Read<EnergyInfoResponse>(RpcCode::AssetsGetEnergyInfo, toJson(EnergyInfoRequest{energyType}), When::AtOnce);
}
Task<ClaimResponse> RPC::ClaimMatchZelt(string matchId) {
    return Read<ClaimResponse>(RpcCode::ClaimMatchZelt, toJson(MatchIdRequest{matchId}), When::AtOnce);
}
Task<AdGetRewardsResponse> RPC::AdGetRewards() {
    return Read<AdGetRewardsResponse>(RpcCode::AdGetRewards, none, When::AtOnce);
}
Task<ReceivedReward> RPC::AdClaimExtraLootdrop(string matchId) {
    co_return (co_await Read<AdClaimExtraLootdropResponse>(RpcCode::AdClaimExtraLootdrop,
                                                           toJson(MatchIdRequest{matchId}), When::AtOnce))
        .rewards;
}
Task<ClaimRewardsResponse> RPC::AdClaimReward(AdClaimRewardType type) {
    return Read<ClaimRewardsResponse>(RpcCode::AdClaimReward, toJson(AdClaimRewardRequest{type}), When::AtOnce);
}
Task<GetWinTokenEstimationResponse> RPC::EstimateWinTokens() {
    return Read<GetWinTokenEstimationResponse>(RpcCode::GetWinTokenEstimation, none, When::AfterReconnect);
}

// ---- the shop ----------------------------------------------------------------------------------------------------
Task<vector<iap::Product>> RPC::GetShopProducts() {
    co_return (co_await Read<GetProductsResponse>(RpcCode::GetShopProducts, none, When::AtOnce)).products;
}
Task<GetPriceResponse> RPC::GetTokenPrice() { return Read<GetPriceResponse>(RpcCode::GetPrice, none, When::AtOnce); }
Task<vector<Country>> RPC::GetCountries() {
    co_return (co_await Read<GetCountriesResponse>(RpcCode::GetCountries, none, When::AtOnce)).countries;
}
Task<PurchaseUpdateNotification> RPC::GetPurchaseStatus(string purchaseId) {
    return Read<PurchaseUpdateNotification>(RpcCode::GetPurchaseStatus, toJson(PurchaseRequest{purchaseId}),
                                            When::AtOnce);
}
Task<PendingPurchase> RPC::GetPurchase(string purchaseId) {
    return Read<PendingPurchase>(RpcCode::GetPurchase, toJson(PurchaseRequest{purchaseId}), When::AtOnce);
}
Task<GetProvidersResponse> RPC::GetPurchaseProviders() {
    return Read<GetProvidersResponse>(RpcCode::GetPurchaseProviders, none, When::AtOnce);
}
Task<CreatePurchaseResponse> RPC::ConfirmPurchasePremiumCurrency(string purchaseId) {
    return Read<CreatePurchaseResponse>(RpcCode::ConfirmPurchasePremiumCurrency, toJson(PurchaseRequest{purchaseId}),
                                        When::AtOnce);
}
Task<CreatePurchaseResponse> RPC::CreatePurchase(string type, iap::ProductType productType, string goodsId, int amount,
                                                 Map<string, string> metadata) {
    return Read<CreatePurchaseResponse>(RpcCode::CreatePurchase,
                                        toJson(CreatePurchaseRequest{type, productType, goodsId, amount, metadata}),
                                        When::AtOnce);
}

// ---- items -------------------------------------------------------------------------------------------------------
Task<RPC::AllItems> RPC::ReadAllItem(std::optional<string> userId, int amount) {
    // Pages by offset, where ReadPages follows a cursor. With 250 items and an amount of 100 the
    // offsets are 0, 100, 200 and 250, and the fourth page, being empty, ends the loop. The offset
    // grows by what came and not by the amount asked for, so a page shorter than asked for leaves
    // no gap.
    AllItems all;
    auto when = When::AfterReconnect;
    for (int offset = 0;;) {
        // The exchange passes AfterReconnect to the first request and leaves AtOnce for the ones
        // that follow.
        auto reply = co_await Send(RpcCode::ReadAllItem, toJson(ReadAllItemRequest{userId, amount, offset}),
                                   std::exchange(when, When::AtOnce));
        // Another kind of reply to the first request gives an empty result. Later replies aren't
        // checked, and are parsed as pages whatever their kind.
        if (offset == 0 && reply.dataType != RpcResponseCode::ReadAllItem) break;
        auto page = fromJson<ReadAllItemResponse>(reply.data);
        // The size and the test for the last page have to come before append. It swaps the first
        // page's items out, after which the page would look empty and the loop would end with the
        // rest unread.
        offset += int(page.items.size());
        bool isLast = page.items.empty();
        append(all.items, page.items);
        merge(all.sockets, page.sockets);
        append(all.socketedGems, page.socketedGems);
        // Leaves only after the merging, so that sockets and gems which come with an empty last
        // page are still taken over.
        if (isLast) break;
    }
    co_return all;
}
Task<vector<NakamaItemType>> RPC::ReadAllItemTypes(int packageSize) {
    // Item types have a reply kind of their own. If the kind given here didn't match the server's,
    // ReadPages would return an empty list and no error.
    return ReadPages(RpcCode::ReadAllItemType, packageSize, When::AtOnce, RpcResponseCode::ReadAllItemType,
                     &ReadAllItemTypeResponse::itemTypes);
}

// ---- chests ------------------------------------------------------------------------------------------------------
Task<vector<SftBalance>> RPC::GetChests() {
    co_return (co_await Read<GetChestsResponse>(RpcCode::GetChests, none, When::AfterReconnect)).chests;
}
Task<vector<PendingChest>> RPC::GetPendingChests(int packageSize) {
    // These pages are recognised by the general kind Ok, unlike those of the item types.
    return ReadPages(RpcCode::GetPendingChests, packageSize, When::AfterReconnect, RpcResponseCode::Ok,
                     &GetPendingChestsResponse::pendingChests);
}
Task<string> RPC::BuyChest(NftType chest, string collection, string nonce, int amount,
                           vector<Transfer> lockedTransfers) {
    // Without locked transfers the plain request is sent; a single one is enough to choose the
    // other code, whose payload wraps the same request. Both ways are polled and give one id.
    BuyChestRequest request{chest, collection, nonce, amount};
    if (lockedTransfers.empty()) return TransactAndPoll(RpcCode::BuyChest, toJson(request));
    return TransactAndPoll(RpcCode::BuyChestLocked, toJson(BuyChestLockedRequest{request, lockedTransfers}));
}
Task<vector<string>> RPC::BuyAndOpenChest(NftType chest, string collection, string nonce, int amount,
                                          vector<Transfer> lockedTransfers) {
    BuyChestRequest request{chest, collection, nonce, amount};
    // The locked variant is answered with one transaction and the plain one with a list, so the
    // single id is wrapped and the caller gets a list either way. Unlike in BuyChest, no polling
    // is started for these ids.
    if (!lockedTransfers.empty()) {
        auto id = co_await Transact(RpcCode::BuyAndOpenChestLocked,
                                    toJson(BuyChestLockedRequest{request, lockedTransfers}), When::AfterReconnect);
        co_return vector<string>{id};
    }
    auto reply =
        co_await Read<PendingTransactionsResponse>(RpcCode::BuyAndOpenChest, toJson(request), When::AfterReconnect);
    co_return reply.transactionIds;
}
Task<vector<string>> RPC::OpenChest(string collection, string nonce, int amount) {
    auto reply = co_await Read<PendingTransactionsResponse>(
        RpcCode::OpenChest, toJson(OpenChestRequest{collection, nonce, amount}), When::AfterReconnect);
    co_return reply.transactionIds;
}
Task<> RPC::UpdatePendingChest(PendingChest chest) {
    // The caller gets a lost connection in the transport's own exception type and has to catch
    // that too. A refusal by the server still arrives as an RpcException.
    co_await Send(RpcCode::UpdatePendingChest, toJson(UpdatePendingChestRequest{chest}), When::AfterReconnect,
                  Lost::AsItIs);
}

// ---- merging, dust, claims ---------------------------------------------------------------------------------------
Task<string> RPC::Merge(string nft1, string nft2, string nft3) {
    return TransactAndPoll(RpcCode::Merge, toJson(MergeRequest{nft1, nft2, nft3}));
}
Task<string> RPC::MultiMerge(vector<std::array<string, 3>> mergeEntries) {
    NftsRequest request;
    // The triples are laid end to end: {a, b, c} and {d, e, f} become a, b, c, d, e, f. Only the
    // position tells which three belong together, so the order must be kept.
    for (auto& entry : mergeEntries) request.nfts.insert(request.nfts.end(), entry.begin(), entry.end());
    return TransactAndPoll(RpcCode::MultiMerge, toJson(request));
}
Task<string> RPC::DustItems(vector<string> nfts) {
    auto reply = co_await Send(RpcCode::DustItems, toJson(NftsRequest{nfts}), When::AtOnce);
    // An Ok reply isn't read for a transaction id; any other kind that isn't an error is taken to
    // be a pending transaction. No polling is started here in either case.
    if (reply.dataType == RpcResponseCode::Ok) co_return "";
    co_return fromJson<PendingTransactionResponse>(reply.data).transactionId;
}
Task<DustSystem> RPC::GetDust() {
    co_return (co_await Read<GetDustResponse>(RpcCode::GetDust, none, When::AtOnce)).dust;
}
// Returns the server's whole answer and starts the polling itself, which TransactAndPoll can't do
// as it keeps only the id. ClaimMatchZelt and ClaimBattleTowerRewards give the same type of answer
// but start no polling.
Task<ClaimResponse> RPC::Claim() {
    auto claim = co_await Read<ClaimResponse>(RpcCode::Claim, none, When::AfterReconnect);
    ProcessTransaction(claim.transactionId).forget();
    co_return claim;
}
Task<GetClaimableItemsResponse> RPC::GetClaimableItems(string userId) {
    return Read<GetClaimableItemsResponse>(RpcCode::GetClaimableItems, toJson(GetClaimableItemsRequest{userId}),
                                           When::AfterReconnect, Lost::AsItIs);
}
Task<string> RPC::ClaimItems(string collection, string nonce) {
    // Lost::AsItIs holds for the claiming request only; the polling that follows is never awaited
    // by the caller.
    return TransactAndPoll(RpcCode::ClaimItems, toJson(ClaimItemsRequest{collection, nonce}), Lost::AsItIs);
}
Task<vector<NakamaTransaction>> RPC::ListTransactions(vector<string> transactionIds, int packageSize) {
    vector<NakamaTransaction> all;
    auto when = When::AfterReconnect;
    // The ids were passed by value and live in this coroutine, so the iterators stay valid while
    // it waits for a reply.
    auto next = transactionIds.begin();
    // The test comes at the end, so an empty list still costs one request, with no ids in it,
    // before the loop stops.
    do {
        // Takes as many ids as fit but never goes past the end: 250 ids with a size of 100 are
        // asked for as 100, 100 and 50. A size of 0 or less is raised to 1, because otherwise the
        // position wouldn't advance and the loop wouldn't end.
        auto end = next + std::min<std::ptrdiff_t>(std::max(packageSize, 1), transactionIds.end() - next);
        auto page = co_await Read<TransactionListResponse>(
            RpcCode::ListTransactions, toJson(TransactionListRequest{{next, end}}), std::exchange(when, When::AtOnce));
        append(all, page.transactions);
        next = end;
    } while (next != transactionIds.end());
    co_return all;
}
Task<string> RPC::BuyNft(NftType chest) { return TransactAndPoll(RpcCode::BuyNft, toJson(BuyNftRequest{chest})); }

// ---- the marketplace ---------------------------------------------------------------------------------------------
Task<RPC::AllOffers> RPC::ReadAllOffer(int packageSize) {
    // ReadPages collects one list only, and these pages also bring sockets and gems, so the cursor
    // is followed here by hand.
    AllOffers all;
    std::optional<string> cursor;
    // The cursor is missing before the first page as well as after the last; isFirst tells the two
    // apart and lets the first request through.
    for (bool isFirst = true; isFirst || !isMissing(cursor); isFirst = false) {
        auto reply = co_await Send(RpcCode::ReadAllOffer, toJson(ReadAllRequest{packageSize, cursor}), When::AtOnce);
        // As in ReadAllItem, only the first reply is checked for its kind, and another kind gives
        // an empty result.
        if (isFirst && reply.dataType != RpcResponseCode::ReadAllOffer) break;
        auto page = fromJson<ReadAllOfferResponse>(reply.data);
        append(all.offers, page.offers);
        merge(all.sockets, page.sockets);
        append(all.socketedGems, page.socketedGems);
        cursor = page.cursor;
    }
    co_return all;
}
Task<Offer> RPC::ReadOffer(string offerId) {
    co_return (co_await Read<ReadOfferResponse>(RpcCode::ReadOffer, toJson(IdRequest{offerId}), When::AtOnce)).offer;
}
Task<string> RPC::CreateOffer(string collection, string nonce, string price) {
    return TransactAndPoll(RpcCode::CreateOfferUser, toJson(CreateOfferUserRequest{collection, nonce, price}));
}
Task<string> RPC::CancelOffer(string offerId) {
    // Cancelling and buying share one code and differ in the action. Cancelling has no price, so
    // that field is left empty.
    return TransactAndPoll(RpcCode::UpdateOfferUser,
                           toJson(UpdateOfferUserRequest{offerId, UpdateOfferUserAction::Cancel, {}}));
}
Task<string> RPC::BuyOffer(string offerId, BigInteger price) {
    // The price goes as text, because a BigInteger can have more digits than a JSON number is sure
    // to keep.
    return TransactAndPoll(RpcCode::UpdateOfferUser,
                           toJson(UpdateOfferUserRequest{offerId, UpdateOfferUserAction::Buy, price.text()}));
}

// ---- the forge and gems ------------------------------------------------------------------------------------------
Task<GetOutcomeItemsResponse> RPC::GetOutcomeItems(vector<string> nftIds) {
    // An empty selection is sent to the server all the same, just without waiting for a reconnect.
    // ExecuteTradeUp makes the same choice, so the preview and the trade-up behave alike.
    return Read<GetOutcomeItemsResponse>(RpcCode::TradeupPreview, toJson(NftsRequest{nftIds}),
                                         nftIds.empty() ? When::AtOnce : When::AfterReconnect);
}
Task<ExecuteTradeUpResponse> RPC::ExecuteTradeUp(vector<string> nftIds) {
    return Read<ExecuteTradeUpResponse>(RpcCode::TradeUpExecute, toJson(NftsRequest{nftIds}),
                                        nftIds.empty() ? When::AtOnce : When::AfterReconnect);
}
Task<GemConversionRateResponse> RPC::GetGemConversionRate() {
    return Read<GemConversionRateResponse>(RpcCode::GetGemConversionRate, none, When::AtOnce);
}
Task<ClaimGemsResponse> RPC::ClaimGems(string walletAddress) {
    return Read<ClaimGemsResponse>(RpcCode::ClaimGems, toJson(ClaimGemsRequest{walletAddress}), When::AfterReconnect);
}
Task<string> RPC::MintGem(items::GemAttribute gemAttribute, items::Rarity rarity, int amount) {
    // This and the gem and socket calls down to CreateSocket neither wait for a reconnect nor
    // start ProcessTransaction. The id they return is all the caller gets to follow the
    // transaction by.
    return Transact(RpcCode::MintGem, toJson(MintGemRequest{gemAttribute, rarity, amount}), When::AtOnce);
}
Task<string> RPC::MergeGems(vector<string> nfts) {
    return Transact(RpcCode::MergeGems, toJson(NftsRequest{nfts}), When::AtOnce);
}
Task<string> RPC::SocketGem(string nft, string gem, int socket) {
    return Transact(RpcCode::SocketGem, toJson(SocketGemRequest{nft, gem, socket}), When::AtOnce);
}
Task<string> RPC::SocketAll(string nft, string gem1, string gem2) {
    return Transact(RpcCode::SocketAll, toJson(SocketAllRequest{nft, gem1, gem2}), When::AtOnce);
}
Task<string> RPC::UnsocketGem(string nft, int socket) {
    return Transact(RpcCode::UnsocketGem, toJson(UnsocketGemRequest{nft, socket}), When::AtOnce);
}
Task<string> RPC::CreateSocket(string nft) {
    return Transact(RpcCode::CreateSocket, toJson(CreateSocketRequest{nft}), When::AtOnce);
}

// ---- heroes ------------------------------------------------------------------------------------------------------
Task<vector<heroes::HeroDefinition>> RPC::ReadAllHeroDefinitions() {
    auto reply = co_await Send(RpcCode::ReadHeroDefinitions, none, When::AtOnce);
    // Without this check another kind of reply would be parsed as definitions. The caller gets an
    // empty list for it, while an error reply has already thrown in Send.
    if (reply.dataType != RpcResponseCode::Ok) co_return vector<heroes::HeroDefinition>{};
    co_return fromJson<ReadAllHeroDefinitionsResponse>(reply.data).definitions;
}
Task<vector<heroes::Hero>> RPC::ReadAllHeroes(int amount) {
    vector<heroes::Hero> all;
    auto when = When::AfterReconnect;
    for (;;) {
        // The number of heroes collected so far is the next offset: 120 heroes with an amount of
        // 50 are asked for at 0, 50, 100 and 120. Dropping duplicates while collecting would make
        // the offset lag behind, and heroes would be read again.
        auto reply = co_await Send(RpcCode::ReadNftHeroes, toJson(ReadAllItemRequest{"", amount, int(all.size())}),
                                   std::exchange(when, When::AtOnce));
        // An empty collection means that this is the first page, because an empty page ends the
        // loop further down.
        if (all.empty() && reply.dataType != RpcResponseCode::Ok) break;
        auto page = fromJson<ReadAllHeroResponse>(reply.data);
        if (page.heroes.empty()) break;
        append(all, page.heroes);
    }
    co_return all;
}
Task<vector<heroes::Hero>> RPC::ReadAllMercenarys(int packageSize) {
    // The page type is the one ReadAllHeroes uses, but here the cursor leads on and not an offset.
    return ReadPages(RpcCode::ReadMercenarys, packageSize, When::AtOnce, RpcResponseCode::Ok,
                     &ReadAllHeroResponse::heroes);
}
Task<LevelUpHeroResponse> RPC::LevelUpHero(string heroId) {
    return Read<LevelUpHeroResponse>(RpcCode::LevelUpHero, toJson(HeroRequest{heroId}), When::AfterReconnect);
}
Task<heroes::Hero> RPC::RenameHero(string heroId, string newName) {
    co_return (co_await Read<ReadHeroResponse>(RpcCode::RenameHero, toJson(RenameHeroRequest{heroId, newName}),
                                               When::AfterReconnect))
        .hero;
}
Task<ResetHeroResponse> RPC::ResetHero(string heroId, bool dryRun) {
    // The code is the same for both, so the payload alone tells the server whether the reset is
    // only tried out. Swapping the two request types would turn a trial into a real reset.
    return Read<ResetHeroResponse>(RpcCode::ResetHero,
                                   dryRun ? toJson(ResetHeroRequest{heroId}) : toJson(HeroRequest{heroId}),
                                   When::AfterReconnect);
}
Task<heroes::Hero> RPC::ApplyRunestones(string heroId, int runestones) {
    co_return (co_await Read<ReadHeroResponse>(
                   RpcCode::ApplyRunestones, toJson(ApplyRunestonesRequest{heroId, runestones}), When::AfterReconnect))
        .hero;
}
Task<heroes::Hero> RPC::RecruitMercenary(heroes::HeroType heroType) {
    co_return (co_await Read<ReadHeroResponse>(RpcCode::RecruitMercenary, toJson(RecruitMercenaryRequest{heroType}),
                                               When::AfterReconnect))
        .hero;
}
Task<> RPC::DismissMercenary(string heroId) {
    co_await Send(RpcCode::DismissMercenary, toJson(HeroRequest{heroId}), When::AfterReconnect);
}

// ---- armories ----------------------------------------------------------------------------------------------------
Task<ReadAllPawnsResponse> RPC::ReadAllArmoryPawns(ArmoryType armoryType) {
    return Read<ReadAllPawnsResponse>(RpcCode::ReadAllPawns, toJson(ArmoryRequest{armoryType}), When::AfterReconnect);
}
Task<SaveArmoryPawnResponse> RPC::SaveArmoryPawn(ArmoryPawn pawn, ArmoryType armoryType) {
    return Read<SaveArmoryPawnResponse>(RpcCode::SavePawn, toJson(SaveArmoryPawnRequest{pawn, armoryType}),
                                        When::AfterReconnect);
}
Task<SaveArmoryPawnResponse> RPC::SavePawns(vector<ArmoryPawn> pawns, ArmoryType armoryType) {
    return Read<SaveArmoryPawnResponse>(RpcCode::SavePawns, toJson(SaveArmoryPawnsRequest{pawns, armoryType}),
                                        When::AfterReconnect);
}
Task<DeleteArmoryPawnResponse> RPC::DeleteArmoryPawn(ArmoryPawn pawn, ArmoryType armoryType) {
    // Only the id of the pawn is sent; its other fields don't matter here, even if they were
    // changed since it was read.
    return Read<DeleteArmoryPawnResponse>(RpcCode::DeletePawn, toJson(DeleteArmoryPawnRequest{pawn.id, armoryType}),
                                          When::AfterReconnect);
}
Task<vector<ArmoryMessage>> RPC::CopyArmory(ArmoryType fromType, ArmoryType toType, bool checkErrors) {
    // Of the reply only the errors are kept. A copy the server refuses altogether isn't among
    // them: that throws, as in every call through Read.
    co_return (co_await Read<SaveArmoryPawnResponse>(
                   RpcCode::CopyArmory, toJson(CopyArmoryRequest{fromType, toType, checkErrors}), When::AtOnce))
        .errors;
}

// ---- quests and achievements -------------------------------------------------------------------------------------
Task<ReadAllQuestsResponse> RPC::ReadAllQuest() {
    return Read<ReadAllQuestsResponse>(RpcCode::ReadAllQuests, none, When::AtOnce);
}
Task<> RPC::CompleteQuest(string id, QuestType type) {
    co_await Send(RpcCode::CompleteQuest, toJson(CompleteQuestRequest{id, type}), When::AfterReconnect);
}
Task<RerollQuestResponse> RPC::RerollQuest(QuestInterval interval, QuestGroup group) {
    return Read<RerollQuestResponse>(RpcCode::RerollQuest, toJson(RerollQuestRequest{interval, group}),
                                     When::AfterReconnect);
}
Task<vector<achievements::Achievement>> RPC::ReadAchievements(int packageSize) {
    return ReadPages(RpcCode::ReadAchievements, packageSize, When::AtOnce, RpcResponseCode::Ok,
                     &ReadAchievementsResponse::achievements);
}
Task<> RPC::ClaimAchievement(achievements::Achievement achievement) {
    // The server gets just the type and the id, so the caller's progress or rewards in the
    // achievement have no influence on the request.
    co_await Send(RpcCode::ClaimAchievementReward, toJson(ClaimAchievementRequest{achievement.type, achievement.id}),
                  When::AtOnce);
}

// ---- seasons, streaks, VIP ---------------------------------------------------------------------------------------
Task<seasons::BackendSeasonPass> RPC::GetSeasonPass() {
    return Read<seasons::BackendSeasonPass>(RpcCode::GetSeasonPass, none, When::AfterReconnect);
}
Task<ClaimRewardsResponse> RPC::ClaimSeasonPassRewards(int level, bool premium) {
    return Read<ClaimRewardsResponse>(RpcCode::ClaimSeasonPassRewards,
                                      toJson(ClaimSeasonPassRewardsRequest{level, premium}), When::AfterReconnect);
}
Task<GetPendingChestsResponse> RPC::ClaimSeasonRewards() {
    // This is one request, not a paged reading, though the reply is of the page type that
    // GetPendingChests collects from.
    return Read<GetPendingChestsResponse>(RpcCode::ClaimSeasonRewards, none, When::AfterReconnect);
}
Task<GetDailyLoginRewardsResponse> RPC::GetDailyLoginRewards() {
    return Read<GetDailyLoginRewardsResponse>(RpcCode::GetDailyLoginRewards, none, When::AfterReconnect);
}
Task<ClaimRewardsResponse> RPC::ClaimDailyLoginRewards(bool lateLogin) {
    return Read<ClaimRewardsResponse>(RpcCode::ClaimDailyLoginReward, toJson(ClaimDailyLoginRewardRequest{lateLogin}),
                                      When::AfterReconnect);
}
Task<GetBeginnersTrialRewardsResponse> RPC::GetBeginnersTrialRewards() {
    return Read<GetBeginnersTrialRewardsResponse>(RpcCode::GetBeginnersTrialRewards, none, When::AfterReconnect);
}
Task<ClaimRewardsResponse> RPC::ClaimBeginnersTrialRewards(int index) {
    return Read<ClaimRewardsResponse>(RpcCode::ClaimBeginnersTrialReward,
                                      toJson(ClaimBeginnersTrialRewardRequest{index}), When::AfterReconnect);
}
Task<GetVipSystemResponse> RPC::GetVipSystem() {
    return Read<GetVipSystemResponse>(RpcCode::GetVipSystem, none, When::AtOnce);
}
Task<> RPC::ClaimVipLevelRewards(int level) {
    co_await Send(RpcCode::ClaimVipLevelRewards, toJson(ClaimVipLevelRewardsRequest{level}), When::AtOnce);
}
Task<GetBoostersResponse> RPC::GetBoosters() {
    return Read<GetBoostersResponse>(RpcCode::GetBoosters, none, When::AfterReconnect);
}

// ---- matches -----------------------------------------------------------------------------------------------------
Task<std::optional<string>> RPC::GetRunningMatch() {
    auto id = (co_await Send(RpcCode::GetRunningMatch, none, When::AfterReconnect)).data;
    // The data is the bare id and not JSON. An empty one means that there is no match, and becomes
    // nullopt so that callers needn't test the text.
    co_return id.empty() ? std::nullopt : std::optional(id);
}
Task<std::optional<MatchResultResponse>> RPC::GetMatchResult(string matchId) {
    // Uses Ask and not Send, since an error reply is an expected answer here and becomes nullopt.
    // A lost connection still throws, so the caller can tell that there is no result from not
    // having been able to ask.
    auto reply = co_await Ask(RpcCode::GetMatchResult, toJson(MatchIdRequest{matchId}), When::AfterReconnect);
    if (reply.isError()) co_return std::nullopt;
    co_return fromJson<MatchResultResponse>(reply.data);
}
Task<TutorialMatchResultResponse> RPC::GetTutorialMatchResult(bool didWin, bool skipped) {
    // The request goes out under ClaimTutorialCompletion and reports how the tutorial ended, so
    // this is more than a query and shouldn't be repeated like one.
    return Read<TutorialMatchResultResponse>(RpcCode::ClaimTutorialCompletion,
                                             toJson(ClaimTutorialCompletionRequest{didWin, skipped}),
                                             When::AfterReconnect);
}
Task<> RPC::GetGameHistory() {
    // The request bypasses Ask, so the wait for a reconnect has to be written out. The reply is
    // dropped, even when it is an error.
    co_await While([this] { return backend().isReconnecting(); });
    co_await backend().SendRequest(RpcCode::GetGameHistory, none);
}

// ---- the battle tower --------------------------------------------------------------------------------------------
Task<GetBattleTowerProfileResponse> RPC::GetBattleTowerProfile(GetBattleTowerProfileRequest request) {
    // Chooses between waiting and sending at once by the user id, in the same way as GetProfile.
    return Read<GetBattleTowerProfileResponse>(RpcCode::GetBattleTowerProfile, toJson(request),
                                               isMissing(request.userId) ? When::AfterReconnect : When::AtOnce);
}
Task<> RPC::RegisterBattleTower() { co_await Send(RpcCode::RegisterBattleTower, none, When::AtOnce); }
Task<> RPC::BuyBattleTowerAttempt() { co_await Send(RpcCode::BuyBattleTowerAttempt, none, When::AtOnce); }
Task<vector<BattleTowerLeaderboardEntry>> RPC::ReadBattleTowerLeaderboard(int packageSize) {
    vector<BattleTowerLeaderboardEntry> all;
    for (;;) {
        // Asks by rank, which starts at 1: with full pages of 50 the requests begin at 1, 51 and
        // 101. The count is widened to 64 bits before the addition, as the field also has to hold
        // the time that GetBattleTowerHistory sends.
        auto reply =
            co_await Send(RpcCode::ReadBattleTowerLeaderboard,
                          toJson(BattleTowerPageRequest{std::int64_t(all.size()) + 1, packageSize}), When::AtOnce);
        // The kind is checked on every page, so another kind later on ends the reading and keeps
        // the entries collected so far.
        if (reply.dataType != RpcResponseCode::Ok) break;
        auto page = fromJson<BattleTowerLeaderboardResponse>(reply.data);
        if (page.entries.empty()) break;
        append(all, page.entries);
    }
    co_return all;
}
Task<vector<BattleTowerLeaderboardEntry>> RPC::GetBattleTowerChallengableUsers() {
    co_return (
        co_await Read<BattleTowerChallengersResponse>(RpcCode::GetBattleTowerChallengableUsers, none, When::AtOnce))
        .enemies;
}
Task<> RPC::RerollBattleTowerChallenge() { co_await Send(RpcCode::RerollBattleTowerChallengers, none, When::AtOnce); }
Task<ClaimResponse> RPC::ClaimBattleTowerRewards() {
    return Read<ClaimResponse>(RpcCode::ClaimBattleTowerRewards, none, When::AtOnce);
}
Task<vector<BattleTowerHistoryEntry>> RPC::GetBattleTowerHistory(int limit, std::optional<UtcTime> from) {
    // The same request field that carries a rank for the leaderboard carries a time here. It is
    // the raw count of UtcTime's ticks, so another resolution of that type would change what the
    // server receives. Without a start the device's current time is used.
    auto time = from.value_or(Application::current().clock().utcNow()).time_since_epoch().count();
    co_return (co_await Read<BattleTowerHistoryResponse>(RpcCode::GetBattleTowerHistory,
                                                         toJson(BattleTowerPageRequest{time, limit}), When::AtOnce))
        .entries;
}

}
