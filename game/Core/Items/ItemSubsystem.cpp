/*
 * Keeps the client's picture of the player's things in step with the server. A load reads
 * everything first and replaces the old state only at the end, then applies again what the server
 * has told in the meantime. Updates that arrive at other times go straight through Apply. Things
 * and offers used in a transaction are marked as pending until it is over or, for things, until an
 * update names them. Changes are announced through FireItemsUpdated, which stays quiet while a
 * multi merge is running.
 */
#include "game/Core/Items/ItemSubsystem.h"

#include "engine/base/PerfTimer.h"
#include "game/Core/Config/AuthoredRecord.h"
#include "game/Core/Items/NotificationRewards.h"
#include "game/Core/Player/PlayerMessages.h"
#include "protocol/ItemTables.h"

namespace tindlewick::items {

DATA_ASSET(ItemSubsystem, communication::PlayerStore)

using wire::NakamaTransactionType, wire::TransactionStatus, wire::UpdateType;

namespace {

// The first number also matters in ReadOnce, which takes a longer list to have come in several
// pages.
constexpr int thingsPerPage = 800, kindsPerPage = 500, transactionsPerPage = 3;

// An error ends a transaction just as success does: either way what it held is free again.
bool isOver(const wire::NakamaTransaction& transaction) {
    return transaction.status == TransactionStatus::Finished || transaction.status == TransactionStatus::Error;
}

// When one of these ends, FinishChest is asked to deal with the result.
bool opensChest(NakamaTransactionType type) {
    using enum NakamaTransactionType;
    return type == BuyAndOpenChest || type == OpenChest || type == ClaimItems || type == ClaimItemRewards
           || type == BuyAndOpenChestLocked;
}

}

void ItemSubsystem::Setup() {
    PlayerStore::Setup();
    // The authored types make lookups work before the first load, which replaces them if the
    // server sends its own.
    _catalogue = Catalogue(config::authored<ItemTables>("Configuration/Items").types());

    _listening.on(server().OnAccountLinkReward, this, &ItemSubsystem::HandleAccountLinkReward);
    _listening.on(server().OnItemReceived, this, &ItemSubsystem::HandleItemReceived);
    _listening.on(server().OnItemLost, this, &ItemSubsystem::HandleItemLost);
    _listening.on(server().OnItemsUpdated, this, &ItemSubsystem::HandleItemsUpdated);
    _listening.on(server().OnOfferCreated, this, &ItemSubsystem::HandleOfferUpdated);
    _listening.on(server().OnOfferUpdated, this, &ItemSubsystem::HandleOfferUpdated);
    _listening.on(server().OnDustUpdate, this, &ItemSubsystem::HandleDustUpdate);
    // One may be over when it is first heard of.
    _listening.on(_notificationSubsystem->OnTransactionUpdate, this, &ItemSubsystem::HandleOnTransactionUpdate);
    _listening.on(_notificationSubsystem->OnTransactionCreate, this, &ItemSubsystem::HandleOnTransactionUpdate);
    _listening.on(_communicationSubsystem->nakama().OnReconnect, this, &ItemSubsystem::ResetDataLoaded);
}

// The catalogue stays, as it describes kinds and not what this player has.
void ItemSubsystem::CleanUp() {
    ResetDataLoaded();
    _offersLoaded = false;
    _things.clear(), _sockets.clear(), _socketedGems.clear(), _availableDust.clear(), _offers.clear();
    _pendingItems.clear(), _multiMerges.clear(), _pendingOffers.clear();
    _chests.clear(), _chestTransactions = {}, _chestItems.clear(), _readChests.clear(), _unbooked.clear();
}

void ItemSubsystem::FireItemsUpdated() {
    // Otherwise listeners would see a multi merge half done. Whoever ends one has to release its
    // marks first and then call this, as HandleOnTransactionUpdate does.
    if (_multiMerges.empty()) OnItemsUpdated();
}

// ---- loading -----------------------------------------------------------------------------------------------------

ItemSubsystem::Catalogue::Catalogue(const std::vector<wire::NakamaItemType>& records) {
    for (auto& record : records) {
        auto type = ItemType::From(record);
        // The first record for an identifier wins. Later ones are skipped whole, so that types and
        // the maps agree.
        if (!byIdentifier.emplace(type.identifier, type).second) continue;
        types.push_back(type);
        if (record.equipmentData)
            attributes.emplace(type.identifier, ItemAttributes::From(type.identifier, *record.equipmentData));
        if (auto gem = GemAttributes::From(record)) gems.emplace(type.identifier, *gem);
        if (record.chestData) chests.emplace_back(record.nftType, *record.chestData);
    }
}

// Loads that overlap share one Heard. _heard doesn't own it: it goes away with the last load, and
// from then on the handlers have nothing to record into.
std::shared_ptr<ItemSubsystem::Heard> ItemSubsystem::listen() {
    auto heard = _heard.lock();
    if (!heard) _heard = heard = std::make_shared<Heard>();
    return heard;
}

Task<> ItemSubsystem::Read() {
    co_await _signedIn.join();
    for (int gaps = -1; gaps != _gaps;) {    // a connection that is lost meanwhile has missed something
        // Noted before reading. If _gaps goes from 0 to 1 during ReadOnce, 0 != 1 starts another
        // round; if it stays 0 the loop ends.
        gaps = _gaps;
        co_await ReadOnce();
    }
    // Reached only after a read without a gap; a read that throws leaves the flag alone.
    _dataLoaded = true;
}

void ItemSubsystem::TellLoaded() {
    LoadOffers().forget();
    OnDustUpdated();
    OnChestTransactionUpdated();
    FireItemsUpdated();
}

Task<> ItemSubsystem::ReadOnce() {
    co_await _signedIn.join();
    // Listening has to start before the first request, or an update that comes between the two
    // would be lost.
    auto heard = listen();
    const int gaps = _gaps, dustUpdates = heard->dust;
    auto dust = co_await rpc().GetDust();
    communication::RPC::AllItems owned;
    std::size_t changes;
    std::optional timer = PerfTimer::WithLog("ReadAllItem");
    do {    // a list that changes between two of its pages may have lost something there
        // Marks where this attempt starts. What was heard earlier is already in the list about to
        // be read; what comes later is applied on top of it. The list is read again only if
        // something came in and it has more than 800 things, since a single page can't be torn.
        changes = heard->items.size();
        owned = co_await rpc().ReadAllItem({}, thingsPerPage);
    } while (heard->items.size() != changes && owned.items.size() > thingsPerPage);
    timer.emplace(PerfTimer::WithLog("ReadAllItemTypes"));
    auto kinds = co_await rpc().ReadAllItemTypes(kindsPerPage);
    timer.emplace(PerfTimer::WithLog("Chests"));
    auto chests = co_await AskForChests();
    auto openings = co_await AskForOpenings();
    timer.reset();
    if (gaps != _gaps) co_return;    // another load may have read what this one has missed

    // Until here all is as it was: a load that fails takes nothing away.
    if (!kinds.empty()) _catalogue = Catalogue(kinds);
    // A dust update that came in during the load is newer than this answer and stays.
    if (heard->dust == dustUpdates) StoreDust(dust.available);
    _things.clear(), _sockets.clear(), _socketedGems.clear();
    for (auto& item : owned.items) {    // of thousands, no text is copied that can be taken
        // Worked out while the item is still whole, before its parts are moved away.
        const auto kind = ItemTypeIdentifier::From(item);
        NFTItem thing{item.nft,   std::move(item.collection), std::to_string(item.nonce), 1, kind, item.quality,
                      item.nonNft};
        // The id is moved out only now, since the thing above needed its own copy of it.
        _things.put(std::move(item.nft), kind, std::move(thing));
    }
    for (auto& [id, gems] : owned.sockets) _sockets.emplace(id, std::move(gems));
    for (auto& gem : owned.socketedGems) _socketedGems.emplace(gem.nft, NFTItem::From(gem));
    // With 3 updates heard and changes at 2, only the third is applied. This needs things and
    // sockets in place, because Apply changes both.
    for (auto& change : heard->items | std::views::drop(changes)) Apply(change);
    StoreChests(std::move(_chests)), Store(std::move(chests));
    StoreOpenings(std::move(openings));
    co_await EndForgottenTransactions();
}

// What ended while nobody could tell us isn't pending any more. The server forgets old ones.
Task<> ItemSubsystem::EndForgottenTransactions() {
    std::vector<std::string> ids;
    // Multi merges needn't be collected: their ids are in _pendingItems as well.
    _pendingItems.collect(ids), _pendingOffers.collect(ids);
    if (ids.empty()) co_return;
    auto known = co_await rpc().ListTransactions(ids, transactionsPerPage);
    for (auto& id : ids) {
        auto found = std::ranges::find(known, id, &wire::NakamaTransaction::transactionId);
        // One that the server doesn't list any more counts as over, or its things would stay
        // pending for good.
        if (found == known.end() || isOver(*found)) ReleaseTransaction(id);
    }
}

// ---- what the server tells about things --------------------------------------------------------------------------

void ItemSubsystem::HandleItemReceived(const wire::ItemNotification& notification) {
    auto& [item, sockets, gems] = notification;
    // Brought into the form of a larger update, so that both kinds take the same way through Apply
    // and are heard by a running load.
    wire::ItemsNotification change{.items = {{UpdateType::Received, item}}, .socketedGems = gems};
    if (!sockets.empty()) change.sockets.set(item.nft, sockets);
    HandleItemsUpdated(change);
}

void ItemSubsystem::HandleItemLost(const wire::ItemNotification& notification) {
    HandleItemsUpdated({.items = {{UpdateType::Lost, notification.item}}, .socketedGems = notification.socketedGems});
}

void ItemSubsystem::HandleItemsUpdated(const wire::ItemsNotification& notification) {
    // Recorded as well as applied: a running load will clear what is applied now and needs the
    // record to repeat it.
    if (auto loading = _heard.lock()) loading->items.push_back(notification);
    Apply(notification);
    FireItemsUpdated();
}

// A thing is in one place only: loose, in a socket, or gone.
void ItemSubsystem::Apply(const wire::ItemsNotification& notification) {
    // Forgets a thing wherever it is, with its pending marks and the gems in its sockets. Does no
    // harm for an id that isn't there.
    auto lose = [this](const std::string& id) {
        Release(id);
        _things.erase(id);
        _socketedGems.erase(id);
        if (auto sockets = _sockets.extract(id))
            for (auto& gem : sockets.mapped()) Release(gem), _socketedGems.erase(gem);
    };
    // Losses go first, so a thing that is named both as lost and as received is there in the end.
    for (auto& [type, item] : notification.items)
        if (type == UpdateType::Lost) lose(item.nft);
    for (auto& [type, item] : notification.items) {
        if (type != UpdateType::Received) continue;
        // Clears away the old copy and its sockets, so that nothing of them is left beside the new
        // one.
        lose(item.nft);
        _things.put(item.nft, ItemTypeIdentifier::From(item), NFTItem::From(item));
    }
    // Sockets wait for a pass of their own. If a sword and the gem in it are both received, the
    // gem is first put among the loose things and then moved into the socket here; in a single
    // pass it could end up loose again.
    for (auto& [type, item] : notification.items) {
        auto* sockets = type == UpdateType::Received ? notification.sockets.find(item.nft) : nullptr;
        if (!sockets) continue;
        _sockets[item.nft] = *sockets;
        for (auto& gem : notification.socketedGems)
            if (std::ranges::find(*sockets, gem.nft) != sockets->end()) {
                // Takes the gem from where it was before, or it would be in two places.
                lose(gem.nft);
                _socketedGems.emplace(gem.nft, NFTItem::From(gem));
            }
    }
}

// It isn't added here: the server tells of it like of any other.
void ItemSubsystem::HandleAccountLinkReward(const wire::NakamaItem& item) {
    if (auto reward = NFTToItem(NFTItem::From(item))) player::playerMessages().ShowRewards({.items = {*reward}});
}

// ---- what is pending ---------------------------------------------------------------------------------------------

bool ItemSubsystem::expect(const std::string& transactionId) const {
    _notificationSubsystem->Expect(transactionId).forget();
    auto* known = _notificationSubsystem->GetTransaction(transactionId);
    // False for a transaction without an id or one that is already over: its end won't come again,
    // so a mark would never be taken away.
    return !transactionId.empty() && !(known && isOver(*known));
}

// A transaction may be through before the answer that names it is here.
void ItemSubsystem::AddPendingItems(const std::vector<std::string>& nftIds, const std::string& transactionId,
                                    bool invokeUpdate) {
    if (expect(transactionId))
        for (auto& id : nftIds) _pendingItems.add(id, transactionId);
    // Fired even if nothing was marked, as the transaction may have been through already.
    if (invokeUpdate) FireItemsUpdated();
}

void ItemSubsystem::AddMultiMergePendingItems(const std::vector<std::string>& nftIds,
                                              const std::string& transactionId) {
    if (expect(transactionId))
        for (auto& id : nftIds) _multiMerges.add(id, transactionId);
    // The ordinary marks are needed too, since ItemIsPending looks only at those. No update is
    // asked for here; listeners hear of it when the merge is over.
    AddPendingItems(nftIds, transactionId, false);
}

void ItemSubsystem::AddPendingOffers(const std::vector<std::int64_t>& offerIds, const std::string& transactionId) {
    if (expect(transactionId))
        for (auto id : offerIds) _pendingOffers.add(id, transactionId);
    OnOffersUpdated();
}

bool ItemSubsystem::ItemIsPending(const std::string& nftId) const {
    // Chests being opened are kept in a list of their own, so both places have to be asked.
    return _pendingItems.count(nftId)
           || std::ranges::any_of(_chestTransactions.pendingChestTransactions,
                                  [&](auto& chest) { return chest.nftId == nftId; });
}

int ItemSubsystem::GetItemAmountPending(const std::string& nftId) const {
    // Each mark counts as one and a chest transaction as many as it still holds: 1 mark and a
    // transaction with 2 chests make 3.
    int pending = _pendingItems.count(nftId);
    for (auto& chest : _chestTransactions.pendingChestTransactions)
        if (chest.nftId == nftId) pending += chest.GetChests(true);
    return pending;
}

bool ItemSubsystem::OfferIsPending(std::int64_t offerId) const { return _pendingOffers.count(offerId); }

Task<std::string> ItemSubsystem::Ask(Task<std::string> request) {
    try {
        co_return co_await request;
    } catch (const std::exception&) {
        // The failure is passed on after this, so callers stop before they mark or report
        // anything.
        KeepUpAfter(std::current_exception());
        throw;
    }
}

// By thing here, by transaction below. Both must clear _multiMerges too: a mark left there would
// keep FireItemsUpdated silent.
void ItemSubsystem::Release(const std::string& nftId) { _pendingItems.remove(nftId), _multiMerges.remove(nftId); }
void ItemSubsystem::ReleaseTransaction(const std::string& transactionId) {
    _pendingItems.end(transactionId), _multiMerges.end(transactionId), _pendingOffers.end(transactionId);
}

Task<> ItemSubsystem::HandleOnTransactionUpdate(wire::NakamaTransaction transaction) {
    co_await _signedIn.join();
    if (!isOver(transaction)) co_return;
    const bool isFinished = transaction.status == TransactionStatus::Finished;
    if (isFinished) _unbooked.insert(transaction.transactionId);
    SpendChests(transaction.transactionId);
    ReleaseTransaction(transaction.transactionId);
    // FinishChest is called only for transactions that open chests. If it returns false, the
    // chests are read anew below instead of just refreshed.
    const bool isKnown = !opensChest(transaction.type) || FinishChest(transaction);

    auto* notification = _notificationSubsystem->GetNotificationByTransactionId(transaction.transactionId);
    if (isFinished && notification && notification->type == wire::NotificationType::SeasonRewardMint) {
        rewards::NotificationRewards rewards;
        // Items that the catalogue doesn't know are left out of the message.
        for (auto& item : fromJson<wire::OpenChestResponse>(transaction.result).items)
            if (auto known = NFTToItem(NFTItem::From(item))) rewards.items.push_back(std::move(*known));
        player::playerMessages().ShowRewards(rewards);
    }
    // A failed request mustn't keep the update below from being fired. KeepUp is started without
    // waiting, since co_await isn't allowed in a catch block.
    try {
        co_await (isKnown ? RefreshChests(false) : ReadChests());
    } catch (const wire::RpcException&) { KeepUp().forget(); }
    FireItemsUpdated();    // the rest has changed all the same
}

}
