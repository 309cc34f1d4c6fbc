/*
 * Keeps the player's chests, from closed stacks through openings that wait for their transaction
 * to finished ones whose items are still to be seen. OpenChests adds pending openings, FinishChest
 * moves them to the finished list, and ReportRead takes them out once read. Closed stacks live in
 * _chests and are mirrored in _things. Answers from the server may cross with local changes, so
 * _chestAnswers judges whether balances are still news, _unbooked names transactions still to be
 * taken off the stacks, and _readChests keeps seen openings from coming back.
 */
#include "game/Core/Items/ItemSubsystem.h"
#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::items {

using wire::PendingChest;

namespace {

constexpr int chestsPerPage = 10, chestsATransaction = 10;

auto find(std::vector<PendingChest>& chests, const std::string& transactionId) {
    return std::ranges::find(chests, transactionId, &PendingChest::transactionId);
}
bool isRead(const PendingChest& chest) { return chest.itemsRead >= int(chest.items.size()); }

}

// ---- closed ones -------------------------------------------------------------------------------------------------

Task<ItemSubsystem::Balances> ItemSubsystem::AskForChests() {
    co_await _signedIn.join();
    // Noted before the request goes out: a transaction that enters _unbooked during the wait isn't
    // in booked, so Store leaves it for SpendChests.
    Balances balances{.asked = _chestAnswers.ask(), .booked = _unbooked};
    balances.chests = co_await rpc().GetChests();
    co_return balances;
}
void ItemSubsystem::Store(Balances balances) {
    // An answer that is no news is dropped whole; clearing _unbooked with it would lose deductions
    // that are still to be made.
    if (!_chestAnswers.isNews(balances.asked)) return;
    for (auto& transaction : balances.booked) _unbooked.erase(transaction);
    StoreChests(std::move(balances.chests));
}

Task<> ItemSubsystem::RefreshChests(bool fireItemsUpdated) {
    co_await _signedIn.join();
    Store(co_await AskForChests());
    if (fireItemsUpdated) FireItemsUpdated();
}

// Closed ones and those that open, at once: one without the other would show a chest twice, or not at all.
Task<> ItemSubsystem::ReadChests() {
    co_await _signedIn.join();
    auto balances = co_await AskForChests();
    auto openings = co_await AskForOpenings();
    Store(std::move(balances));
    StoreOpenings(std::move(openings));
}

void ItemSubsystem::StoreChests(std::vector<wire::SftBalance> balances) {
    // The old tokens have to leave _things before _chests is replaced, because they are read from
    // it.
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

// What a transaction took from the stacks is gone before the new balances are here.
void ItemSubsystem::SpendChests(const std::string& transactionId) {
    if (!_unbooked.contains(transactionId)) return;
    // Works on a copy, because StoreChests still needs the old _chests to clear _things, and
    // because nothing may change if no stack matches.
    auto chests = _chests;
    for (auto& chest : chests) {
        int spent = _pendingItems.waitsFor(chest.token, transactionId);
        for (auto& opening : _chestTransactions.pendingChestTransactions)
            if (opening.transactionId == transactionId && opening.nftId == chest.token)
                spent += opening.GetChests(true);
        if (!spent) continue;
        // The balance stops at zero: 3 in the stack and 5 spent leave 0. Erasing the id then makes
        // a second call for this transaction do nothing.
        chest.balance -= std::min(chest.balance, BigInteger(spent));
        _unbooked.erase(transactionId);
    }
    // Still listed means that no stack was touched; the id stays for a later call or for fresh
    // balances.
    if (_unbooked.contains(transactionId)) return;
    _chestAnswers.change();
    StoreChests(std::move(chests));
}

// One transaction opens up to ten of them.
Task<> ItemSubsystem::OpenChests(NFTItem stack, int amount) {
    co_await _signedIn.join();
    auto* data = GetChestData(stack.identifier.type);
    const int itemAmount = data ? data->itemAmount : 0;
    std::vector<std::string> transactions;
    try {
        transactions = co_await rpc().OpenChest(stack.collection, stack.nonce, amount);
    } catch (const std::exception&) {
        KeepUpAfter(std::current_exception());
        throw;
    }
    // With 23 chests of 4 items each, three transactions get 10, 10 and 3 chests, and so estimates
    // of 40, 40 and 12 items.
    for (int left = amount; auto& transaction : transactions) {
        const int opened = std::min(left, chestsATransaction);
        left -= opened;
        AddPendingChest({.nftId = stack.id,
                         .transactionId = transaction,
                         .nftType = stack.identifier.type,
                         .estimatedItems = opened * itemAmount,
                         .packageSize = itemAmount});
    }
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
    // The chest stays in the list, so the same one comes back until its itemsRead reaches the end.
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
        // An empty id can't tell two openings apart, so those are let in even if one like it is
        // there.
        if (isKnown && !chest.transactionId.empty()) continue;
        pending.push_back(std::move(chest));
        // It may be open before the answer that names it is here.
        const auto id = pending.back().transactionId;
        if (!expect(id) && !id.empty()) {
            // Has to precede FinishChest: the chests of this opening are counted while it is still
            // pending, and FinishChest erases it. That is also why id is a copy.
            SpendChests(id);
            FinishChest(*_notificationSubsystem->GetTransaction(id));
        }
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
    // Both lists are emptied first, or the duplicate checks would keep the old entries and skip
    // the fresh ones; before holds on to the reading progress.
    auto before = std::exchange(_chestTransactions, {});
    std::vector<PendingChest> pending, finished;
    for (auto& chest : openings) {
        auto known = find(before.finishedChestTransactions, chest.transactionId);
        // If 5 items are read here and the server knows of 3, the 5 stay and are reported again.
        const bool isAhead =
            known != before.finishedChestTransactions.end() && chest.finished && known->itemsRead > chest.itemsRead;
        if (isAhead) chest.itemsRead = known->itemsRead;
        (chest.finished ? finished : pending).push_back(chest);
        if (isAhead) KeepReporting(chest.transactionId).forget();
    }
    AddPendingChestTransactions(std::move(pending));
    AddFinishedChests(std::move(finished));
}

Task<std::vector<PendingChest>> ItemSubsystem::AskForOpenings() {
    return Newest([this] { return rpc().GetPendingChests(chestsPerPage); });
}

bool ItemSubsystem::FinishChest(const wire::NakamaTransaction& transaction) {
    _answers.change();
    auto& pending = _chestTransactions.pendingChestTransactions;
    const auto opening = find(pending, transaction.transactionId);
    if (opening == pending.end()) {
        const bool isHeld = find(_chestTransactions.finishedChestTransactions, transaction.transactionId)
                            != _chestTransactions.finishedChestTransactions.end();
        // True means that there is nothing left to do for the transaction. One that is neither
        // held nor read nor failed gives false, as no opening here belongs to it.
        return isHeld || _readChests.contains(transaction.transactionId)
               || transaction.status == wire::TransactionStatus::Error;
    }
    // Moved out first, as erase shifts the later entries over its place.
    auto chest = std::move(*opening);
    pending.erase(opening);
    if (transaction.status == wire::TransactionStatus::Finished && !transaction.result.empty())
        chest.items = fromJson<wire::OpenChestResponse>(transaction.result).items;
    if (chest.items.empty()) return OnChestTransactionUpdated(), true;    // nothing to see
    chest.finished = true;
    chest.estimatedItems = int(chest.items.size());
    AddFinishedChests({std::move(chest)});
    return true;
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
        // Reached only once the report has gone through. The id is kept because a list asked for
        // earlier may still name the opening, and both Add methods then skip it.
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
        // Searched anew each round, since the list may change during the pause: a retry sends the
        // newest progress, and a chest gone from the list ends the loop.
        auto held = find(finished, transactionId);
        if (held == finished.end()) co_return;
        try {
            co_return co_await ReportRead(*held);
        } catch (const std::exception&) { logFailure(std::current_exception()); }
    }
}

void ItemSubsystem::HideUnreadItems() {
    _chestItems.clear();
    // With 5 items and itemsRead at 2, the last three go into _chestItems; drop needs a count that
    // isn't negative, hence the max.
    for (auto& chest : _chestTransactions.finishedChestTransactions)
        for (auto& item : chest.items | std::views::drop(std::max(chest.itemsRead, 0))) _chestItems.insert(item.nft);
}

}
