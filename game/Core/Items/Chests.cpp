#include "game/Core/Items/ItemSubsystem.h"
#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::items {

using wire::PendingChest;

namespace {

constexpr int chestsPerPage = 10;

auto find(std::vector<PendingChest>& chests, const std::string& transactionId) {
    return std::ranges::find(chests, transactionId, &PendingChest::transactionId);
}
bool isRead(const PendingChest& chest) { return chest.itemsRead >= int(chest.items.size()); }

}

// ---- closed ones -------------------------------------------------------------------------------------------------

Task<> ItemSubsystem::RefreshChests(bool fireItemsUpdated) {
    co_await _signedIn.join();
    const int asked = _chestAnswers.ask();
    auto balances = co_await rpc().GetChests();
    if (_chestAnswers.isNews(asked)) StoreChests(std::move(balances));
    if (fireItemsUpdated) FireItemsUpdated();
}

void ItemSubsystem::StoreChests(std::vector<wire::SftBalance> balances) {
    for (auto& chest : _chests) _things.erase(chest.token);
    _chests = std::move(balances);
    for (auto& chest : _chests) {
        auto thing = NFTItem::From(chest, chestOf(chest));
        _things.put(thing.id, thing.identifier, thing);
    }
}

NftType ItemSubsystem::chestOf(const wire::SftBalance& balance) const {
    for (auto& chest : _catalogue.chests)
        if (chest.collection == balance.collection && chest.nonce == balance.nonce) return chest.type;
    return NftType::MiscChestSftBasic;
}

// ---- those that open ---------------------------------------------------------------------------------------------

ChestTransactions ItemSubsystem::GetChestTransactions(NftType type) const {
    auto ofType = [&](const std::vector<PendingChest>& chests) {
        std::vector<PendingChest> found;
        std::ranges::copy_if(chests, std::back_inserter(found), [&](auto& chest) { return chest.nftType == type; });
        return found;
    };
    return {ofType(_chestTransactions.pendingChestTransactions), ofType(_chestTransactions.finishedChestTransactions)};
}

std::optional<PendingChest> ItemSubsystem::GetNextChest() const {
    for (auto& chest : _chestTransactions.finishedChestTransactions)
        if (!isRead(chest)) return chest;
    return {};
}

void ItemSubsystem::AddPendingChest(PendingChest pendingChest) {
    _answers.change();
    AddPendingChestTransactions({std::move(pendingChest)});
    FireItemsUpdated();
}

void ItemSubsystem::AddPendingChestTransactions(std::vector<PendingChest> pendingChests) {
    auto& pending = _chestTransactions.pendingChestTransactions;
    for (auto& chest : pendingChests) {
        const bool isKnown = _readChests.contains(chest.transactionId)
                             || find(pending, chest.transactionId) != pending.end()
                             || find(_chestTransactions.finishedChestTransactions, chest.transactionId)
                                    != _chestTransactions.finishedChestTransactions.end();
        if (isKnown && !chest.transactionId.empty()) continue;
        pending.push_back(std::move(chest));
        // It may be open before the answer that names it is here.
        const auto id = pending.back().transactionId;
        if (!expect(id) && !id.empty()) FinishChest(*_notificationSubsystem->GetTransaction(id));
    }
    OnChestTransactionUpdated();
}

void ItemSubsystem::AddFinishedChests(std::vector<PendingChest> pendingChests) {
    auto& finished = _chestTransactions.finishedChestTransactions;
    for (auto& chest : pendingChests)
        if (!_readChests.contains(chest.transactionId) && find(finished, chest.transactionId) == finished.end())
            finished.push_back(std::move(chest));
    HideUnreadItems();
    OnChestTransactionUpdated();
}

void ItemSubsystem::RemovePendingChests(bool withInvoke) {
    _chestTransactions.pendingChestTransactions.clear();
    if (withInvoke) OnChestTransactionUpdated();
}

void ItemSubsystem::StoreOpenings(std::vector<PendingChest> openings) {
    auto before = std::exchange(_chestTransactions, {});
    std::vector<PendingChest> pending, finished;
    for (auto& chest : openings) {
        auto known = find(before.finishedChestTransactions, chest.transactionId);
        const bool isAhead =
            known != before.finishedChestTransactions.end() && chest.finished && known->itemsRead > chest.itemsRead;
        if (isAhead) chest.itemsRead = known->itemsRead;
        (chest.finished ? finished : pending).push_back(chest);
        if (isAhead) KeepReporting(chest.transactionId).forget();
    }
    AddPendingChestTransactions(std::move(pending));
    AddFinishedChests(std::move(finished));
}

Task<> ItemSubsystem::RefreshOpenings() {
    co_await _signedIn.join();
    StoreOpenings(co_await Newest([this] { return rpc().GetPendingChests(chestsPerPage); }));
}

Task<> ItemSubsystem::AskWhichOpened() {
    co_await _signedIn.join();
    try {
        co_await RefreshOpenings();
    } catch (const wire::RpcException&) { KeepUp().forget(); }
}

void ItemSubsystem::FinishChest(const wire::NakamaTransaction& transaction) {
    using enum wire::TransactionStatus;
    if (transaction.status != Finished && transaction.status != Error) return;
    _answers.change();
    auto& pending = _chestTransactions.pendingChestTransactions;
    PendingChest chest{.transactionId = transaction.transactionId, .nftType = NftType::MiscChestBroken};
    if (auto opening = find(pending, transaction.transactionId); opening != pending.end()) {
        chest.nftType = opening->nftType, chest.packageSize = opening->packageSize;
        pending.erase(opening);
        OnChestTransactionUpdated();
    } else if (transaction.status == Finished && !_readChests.contains(transaction.transactionId))
        AskWhichOpened().forget();    // nobody told us: the answer is late, or another device opens
    if (transaction.status == Error) return;
    if (!transaction.result.empty()) chest.items = fromJson<wire::OpenChestResponse>(transaction.result).items;
    if (chest.items.empty()) return;    // nothing to see
    chest.finished = true;
    chest.estimatedItems = int(chest.items.size());
    AddFinishedChests({std::move(chest)});
}

Task<> ItemSubsystem::UpdatePendingChest(PendingChest chest) {
    co_await _signedIn.join();
    auto& finished = _chestTransactions.finishedChestTransactions;
    if (auto held = find(finished, chest.transactionId); held != finished.end())
        held->itemsRead = std::max(held->itemsRead, chest.itemsRead);
    HideUnreadItems();
    try {
        co_await ReportRead(chest);
    } catch (const std::exception&) {
        player::playerMessages().ShowErrorMessage(std::current_exception());
        KeepReporting(chest.transactionId).forget();
    }
}

Task<> ItemSubsystem::ReportRead(PendingChest chest) {
    co_await _signedIn.join();
    co_await rpc().UpdatePendingChest(chest);
    _answers.change();
    if (isRead(chest)) {
        _readChests.insert(chest.transactionId);
        std::erase_if(_chestTransactions.finishedChestTransactions,
                      [&](auto& held) { return held.transactionId == chest.transactionId; });
        HideUnreadItems();
    }
    OnChestTransactionUpdated();
}

// What the player has seen isn't shown again because the server had other worries.
Task<> ItemSubsystem::KeepReporting(std::string transactionId) {
    co_await _signedIn.join();
    for (communication::GrowingPause pause;;) {
        co_await pause.next();
        auto& finished = _chestTransactions.finishedChestTransactions;
        auto held = find(finished, transactionId);
        if (held == finished.end()) co_return;
        try {
            co_return co_await ReportRead(*held);
        } catch (const std::exception&) { logFailure(std::current_exception()); }
    }
}

void ItemSubsystem::HideUnreadItems() {
    _chestItems.clear();
    for (auto& chest : _chestTransactions.finishedChestTransactions)
        for (auto& item : chest.items | std::views::drop(std::max(chest.itemsRead, 0))) _chestItems.insert(item.nft);
}

}
