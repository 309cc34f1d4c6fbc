/*
 * Opens, fills and empties gem sockets, merges things, mints gems and turns things into dust by
 * asking the server, and answers what is in the sockets and how much dust there is. An action gets
 * its transaction id through Ask, and where it uses up or changes things it then marks them as
 * pending. The socket maps are only read here; they change when the server tells of the items. The
 * dust balance is likewise replaced by what the server sends, not reduced when something is asked
 * for.
 */
#include "engine/base/Enums.h"
#include "game/Core/Items/ItemSubsystem.h"
#include "game/Core/Items/NotificationRewards.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Player/AnalyticsNames.h"
#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::items {

using TransactionId = ItemSubsystem::TransactionId;
using std::string, std::vector;

namespace {

// Bounds UnlockSocket and is also the number of gems that SocketGems needs.
constexpr int mostSockets = 2;

analytics::Param named(const char* name, auto value) { return {name, nameOf(value)}; }
void report(const char* event, const Item& item, vector<analytics::Param> more) {
    vector params{named("item_type", item.itemType.identifier.type),
                  named("item_level", item.itemType.identifier.level)};
    std::ranges::move(more, std::back_inserter(params));
    analytics::LogEvent(event, params);
}

}

// ---- sockets -----------------------------------------------------------------------------------------------------

const vector<string>& ItemSubsystem::socketsOf(const string& id) const {
    // Handed out by reference for unknown ids, so it has to outlive the call.
    static const vector<string> none;
    auto found = _sockets.find(id);
    return found == _sockets.end() ? none : found->second;
}

bool ItemSubsystem::HasSockets(const string& id) const { return !socketsOf(id).empty(); }
// A thing may have sockets and no gems: an entry without an id is an open socket that holds
// nothing.
bool ItemSubsystem::HasSocketedGems(const string& id) const {
    return std::ranges::any_of(socketsOf(id), [](auto& gem) { return !gem.empty(); });
}

// Gems in sockets are kept apart from loose things: Apply takes a gem out of _things when it puts
// it into _socketedGems. Gives nullopt too if the catalogue doesn't know the gem's type.
std::optional<Item> ItemSubsystem::GetSocketedGem(const string& id) const {
    auto found = _socketedGems.find(id);
    return found == _socketedGems.end() ? std::nullopt : NFTToItem(found->second);
}
vector<std::optional<Item>> ItemSubsystem::GetSocketedGems(const Item& item) const {
    vector<std::optional<Item>> gems;
    // One entry for each socket, in socket order. A socket without a known gem gives nullopt
    // instead of being skipped, so index 1 is still the second socket.
    for (auto& id : socketsOf(item.nftItem.id)) gems.push_back(GetSocketedGem(id));
    return gems;
}
vector<std::optional<Item>> ItemSubsystem::GetSocketedGemsByEquipmentId(const string& id) const {
    auto item = GetItemByNFTId(id);
    return item ? GetSocketedGems(*item) : vector<std::optional<Item>>{};
}
vector<GemAttributes> ItemSubsystem::GetGemAttributes(const Item& item) const {
    vector<GemAttributes> attributes;
    // Here the gaps are dropped, so the result may be shorter than the list of sockets and its
    // positions say nothing about them.
    for (auto& gem : GetSocketedGems(item))
        if (auto data = gem ? GetGemData(gem->itemType.identifier) : std::nullopt) attributes.push_back(*data);
    return attributes;
}

// ---- what the server does with them ------------------------------------------------------------------------------

std::optional<Item> ItemSubsystem::freeItem(const string& nftId, bool isGem) const {
    auto item = GetItemByNFTId(nftId);
    // TypeIsEquipment has a second parameter; the lambda leaves it at its default, so that it can
    // stand beside TypeIsGem in the conditional.
    const bool fits = item && (isGem ? TypeIsGem : [](NftType type) {
                          return TypeIsEquipment(type);
                      })(item->itemType.identifier.type);
    return fits ? item : std::nullopt;
}

// Ids are taken by value here and in the other coroutines: the frame keeps its own copies, while a
// reference could dangle once the caller has gone on during a wait.
Task<TransactionId> ItemSubsystem::UnlockSocket(string itemId) {
    auto item = freeItem(itemId, false);
    // Counted before the wait, as an update may change the sockets meanwhile. A thing with one
    // socket passes, since 1 < 2, and reports socket 2; one with two is turned down without asking
    // the server.
    const int sockets = int(socketsOf(itemId).size());
    if (!item || sockets >= mostSockets) co_return std::nullopt;
    auto transaction = co_await Ask(rpc().CreateSocket(itemId));
    // Only the answer brings the transaction id to mark with. If the request fails, Ask throws and
    // nothing is marked or reported.
    AddPendingItems({itemId}, transaction, true);
    report(analytics::EventUnlockSocket, *item, {{"socket", sockets + 1}});
    co_return transaction;
}

Task<TransactionId> ItemSubsystem::SocketGem(string itemId, string gemId) {
    auto item = freeItem(itemId, false), gem = freeItem(gemId, true);
    // This refers into _sockets, where an item update may erase the entry, so it mustn't be used
    // after the wait. The socket number is worked out beforehand.
    auto& sockets = socketsOf(itemId);
    // Sockets are numbered from 1. If find reaches the end, the number is one past the last
    // socket: with two full ones it is 3, and 3 > 2 ends the call below.
    const auto socket = std::ranges::find(sockets, "") - sockets.begin() + 1;
    if (!item || !gem || socket > std::ssize(sockets)) co_return std::nullopt;
    auto transaction = co_await Ask(rpc().SocketGem(itemId, gemId, int(socket)));
    AddPendingItems({itemId, gemId}, transaction, true);
    report(analytics::EventSocketGem, *item,
           {named("gem_type", gem->itemType.identifier.type),
            named("gem_level", gem->itemType.identifier.level),
            {"socket", socket}});
    co_return transaction;
}

Task<TransactionId> ItemSubsystem::SocketGems(string itemId, vector<string> gemIds) {
    // Too few ids are the caller's mistake and throw, while an id that can't be used gives
    // nullopt. The check also makes gemIds[1] valid below; ids after the second are ignored.
    if (gemIds.size() < mostSockets) throw std::out_of_range("Both sockets are filled at once: that takes two gems");
    auto item = freeItem(itemId, false), gem1 = freeItem(gemIds[0], true), gem2 = freeItem(gemIds[1], true);
    if (!item || !gem1 || !gem2) co_return std::nullopt;
    auto transaction = co_await Ask(rpc().SocketAll(itemId, gemIds[0], gemIds[1]));
    AddPendingItems({itemId, gemIds[0], gemIds[1]}, transaction, true);
    report(analytics::EventSocketGems, *item,
           {named("gem1_type", gem1->itemType.identifier.type), named("gem1_level", gem1->itemType.identifier.level),
            named("gem2_type", gem2->itemType.identifier.type), named("gem2_level", gem2->itemType.identifier.level)});
    co_return transaction;
}

Task<TransactionId> ItemSubsystem::UnsocketGem(string itemId, string gemId) {
    // The gem sits in a socket, so it is looked up among the socketed gems and not with freeItem.
    auto item = freeItem(itemId, false), gem = GetSocketedGem(gemId);
    auto& sockets = socketsOf(itemId);
    // The server is told the number and not the gem: for a gem in the second socket that is 1 + 1
    // = 2.
    const auto socket = std::ranges::find(sockets, gemId) - sockets.begin() + 1;
    if (!item || !gem || socket > std::ssize(sockets)) co_return std::nullopt;
    auto transaction = co_await Ask(rpc().UnsocketGem(itemId, int(socket)));
    AddPendingItems({itemId, gemId}, transaction, true);
    report(analytics::EventUnsocketGem, *item,
           {named("gem_type", gem->itemType.identifier.type),
            named("gem_level", gem->itemType.identifier.level),
            {"socket", socket}});
    co_return transaction;
}

Task<TransactionId> ItemSubsystem::MergeGems(vector<string> gemIds) {
    auto transaction = co_await Ask(rpc().MergeGems(gemIds));
    AddPendingItems(gemIds, transaction, true);
    co_return transaction;
}

Task<TransactionId> ItemSubsystem::CreateGem(ItemType type, int amount) {
    // Looked up only for its attribute. The level of the type isn't sent along.
    auto gem = GetGemData(type.identifier);
    if (!gem) co_return std::nullopt;
    co_return co_await CreateGem(gem->attribute, type.rarity, amount);
}
Task<TransactionId> ItemSubsystem::CreateGem(GemAttribute attribute, Rarity rarity, int amount) {
    // Widened before multiplying, since the product may not fit an int: 50,000 gems at 50,000 dust
    // make 2,500,000,000.
    const auto cost = std::int64_t(amount) * _configSubsystem->server().dustSettings.costPerGemMint;
    if (GetAvailableDust(rarity) < cost) co_return std::nullopt;
    co_return co_await Ask(rpc().MintGem(attribute, rarity, amount));
}

// How many gems of this type can be made now. Level one takes only dust; a higher level takes dust
// and three gems of the level below for each. With 10 such gems, 120 dust and a cost of 50 it is
// min(10 / 3, 120 / 50) = min(3, 2) = 2.
int ItemSubsystem::GetForgeableGemsAmount(const ItemType& type) const {
    auto [nftType, level] = type.identifier;
    if (!TypeIsGem(nftType)) return 0;
    auto& costs = _configSubsystem->server().dustSettings;
    const int cost = level == Level::One ? costs.costPerGemMint : costs.costPerGemMerge;
    // A cost of zero or less gives 0 and avoids dividing by zero.
    const int byDust = cost > 0 ? GetAvailableDust(type.rarity) / cost : 0;
    if (level <= Level::One) return byDust;
    // Gems that are pending or still in a chest can't be used, so they aren't counted.
    auto below = GetNFTItemsByIdentifier({nftType, Level(int(level) - 1)}, false, false);
    return std::min(int(below.size()) / 3, byDust);
}

void ItemSubsystem::AddPendingGemMint(vector<string> txIds, ItemType type, int amount) {
    ShowNewGems(std::move(txIds), type, amount).forget();
}
Task<> ItemSubsystem::ShowNewGems(vector<string> txIds, ItemType type, int amount) {
    co_await _signedIn.join();
    // Waits for one after the other. A single error ends it without showing anything, as the
    // message names the whole amount.
    for (auto& id : txIds)
        if (co_await _notificationSubsystem->WaitForTx(id) == wire::TransactionStatus::Error) co_return;
    player::playerMessages().ShowRewards({.chests = {{type, amount}}});
}

// ---- merging -----------------------------------------------------------------------------------------------------

Task<TransactionId> ItemSubsystem::Merge(string first, string second, string third) {
    auto transaction = co_await Ask(rpc().Merge(first, second, third));
    AddPendingItems({first, second, third}, transaction, true);
    co_return transaction;
}

Task<TransactionId> ItemSubsystem::MultiMerge(vector<std::array<string, 3>> triples) {
    auto transaction = co_await Ask(rpc().MultiMerge(triples));
    vector<string> ids;
    for (auto& triple : triples) ids.insert(ids.end(), triple.begin(), triple.end());
    // Marks the things as a multi merge too, which holds back OnItemsUpdated until it is through.
    AddMultiMergePendingItems(ids, transaction);
    co_return transaction;
}

// ---- dust --------------------------------------------------------------------------------------------------------

int ItemSubsystem::GetAvailableDust(Rarity rarity) const {
    auto* dust = _availableDust.find(rarity);
    return dust ? *dust : 0;
}

ItemSubsystem::Dust ItemSubsystem::GetItemDustValue(const Item& item) const {
    auto& settings = _configSubsystem->server().dustSettings;
    auto* multiplier = settings.dustMultiplierPerLevel.find(item.itemType.identifier.level);
    // Being a gem is tested first, so a gem that is no NFT still counts with dustPerGem. A base of
    // 10 with a multiplier of 3 gives 30; a level without a multiplier counts as 1.
    const int base = TypeIsGem(item.itemType.identifier.type) ? settings.dustPerGem
                     : item.nftItem.nonNft                    ? settings.dustPerNonNftItem
                                                              : settings.dustPerItem;
    return {{item.itemType.rarity, base * (multiplier ? *multiplier : 1)}};
}
ItemSubsystem::Dust ItemSubsystem::GetItemDustValue(const vector<Item>& items) const {
    Dust sum;
    for (auto& item : items)
        for (auto& [rarity, dust] : GetItemDustValue(item)) sum.slot(rarity) += dust;
    return sum;
}

Task<TransactionId> ItemSubsystem::DustItems(vector<string> ids) {
    auto transaction = co_await Ask(rpc().DustItems(ids));
    // Without a transaction nothing is marked, and no update is fired either.
    if (!transaction.empty()) AddPendingItems(ids, transaction, true);
    co_return transaction;
}

void ItemSubsystem::HandleDustUpdate(const Map<Rarity, BigInteger>& update) {
    // Tells a running load that its own answer about dust may be older than this one; ReadOnce
    // then doesn't store it.
    if (auto loading = _heard.lock()) ++loading->dust;
    // A copy, because StoreDust clears the map before filling it.
    const auto before = _availableDust;
    StoreDust(update);
    for (auto& [rarity, dust] : _availableDust) {
        auto* old = before.find(rarity);
        // A rarity that had no balance before isn't logged: a first balance is not something just
        // earned.
        if (!old || *old == dust) continue;
        auto name = fmt::format("{}_dust", nameOf(rarity));
        std::ranges::transform(name, name.begin(), [](unsigned char c) { return char(std::tolower(c)); });
        analytics::LogEvent(
            dust < *old ? analytics::EventSpendVirtualCurrency : analytics::EventEarnVirtualCurrency,
            {{analytics::ParameterVirtualCurrencyName, name}, {analytics::ParameterValue, dust - *old}});
    }
    OnDustUpdated();
}

void ItemSubsystem::StoreDust(const Map<Rarity, BigInteger>& balances) {
    // A rarity that the server leaves out is gone afterwards and reads as 0.
    _availableDust.clear();
    constexpr std::int64_t most = std::numeric_limits<int>::max();
    // Cut off before narrowing to int: a balance of 3,000,000,000 becomes 2,147,483,647 instead of
    // wrapping.
    for (auto& [rarity, dust] : balances) _availableDust.set(rarity, int(std::min(dust.clamped(), most)));
}

}
