/*
 * Keeps the player's notifications and the transactions behind them, and tells listeners when one
 * is new or changes. Both are loaded after a login and then kept up by what the server sends.
 * Updates run through HandleOnTransactionUpdate, whether they were pushed or fetched by
 * AskForMissed, so events and toasts come out the same way. WaitForTx builds on those events, with
 * Expect asking the server if an update stays away. Cleanup empties everything and raises _login,
 * by which answers to an earlier login are recognised and dropped.
 */
#include "game/Core/Notifications/NotificationSubsystem.h"

#include "game/Core/Communication/MessageTexts.h"
#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::notifications {

DATA_ASSET(NotificationSubsystem, ScriptableObjectSubsystem)

using wire::NakamaTransactionType, wire::NotificationType, wire::TransactionStatus;

namespace {
// The patience is how long Expect waits for the server to speak first, before it has the
// transaction asked for.
constexpr int firstPage = 5, transactionsPerRequest = 3, patience = 5000;

// An error is an end as well: whoever waits gets it as a status, not as an exception.
bool hasEnded(TransactionStatus status) {
    return status == TransactionStatus::Finished || status == TransactionStatus::Error;
}
}

void NotificationSubsystem::Setup() {
    ScriptableObjectSubsystem::Setup();
    Cleanup();
    auto& server = _communicationSubsystem->nakama().notifications();
    // The old subscriptions go first, so that a second Setup doesn't have each event handled
    // twice.
    _listening.end();
    _listening.on(server.OnTransactionUpdate, this, &NotificationSubsystem::HandleOnTransactionUpdate);
    _listening.on(server.OnNotification, this, &NotificationSubsystem::HandleOnNotification);
    _listening.on(_eventHub->OnUserLoggedIn, this, &NotificationSubsystem::HandleUserLoggedIn);
    _listening.on(_communicationSubsystem->nakama().OnReconnect, this, &NotificationSubsystem::AskForMissed);
}

void NotificationSubsystem::Dispose() {
    ScriptableObjectSubsystem::Dispose();
    Cleanup();
    _listening.end();
}

void NotificationSubsystem::Cleanup() {
    // Loads that are still under way hold the old number and compare it after their wait, so their
    // results don't reach the lists emptied here.
    ++_login;
    _asking.end();
    _awaited.clear();
    _transactions.clear();
    _notifications.clear();
    _readableCursor.clear();
}

// ---- what is known -----------------------------------------------------------------------------------------------

std::vector<wire::Notification> NotificationSubsystem::Notifications() const {
    // Sorts a copy, newest first, and equal dates keep their order. The stored list stays in the
    // order in which the entries came in.
    auto all = _notifications;
    std::ranges::stable_sort(all, std::greater(), &wire::Notification::creationDate);
    return all;
}

std::vector<wire::NakamaTransaction> NotificationSubsystem::Transactions() const {
    std::vector<wire::NakamaTransaction> all;
    for (auto& [id, transaction] : _transactions) all.push_back(transaction);
    std::ranges::stable_sort(all, std::greater(), &wire::NakamaTransaction::creationDate);
    return all;
}

// Null for an unknown id. The pointer leads into the stored transactions, so use it before they
// change.
const wire::NakamaTransaction* NotificationSubsystem::GetTransaction(const std::string& transactionId) const {
    return _transactions.find(transactionId);
}

const wire::Notification* NotificationSubsystem::GetNotificationByTransactionId(const std::string& id) const {
    auto found = std::ranges::find(_notifications, id, &wire::Notification::transactionId);
    return found == _notifications.end() ? nullptr : &*found;
}

// ---- loading -----------------------------------------------------------------------------------------------------

Task<> NotificationSubsystem::HandleUserLoggedIn() {
    Cleanup();
    co_await LoadMore(firstPage);
}

Task<std::vector<wire::Notification>> NotificationSubsystem::LoadMore(int limit) {
    auto login = _login;
    auto page = co_await _communicationSubsystem->nakama().notifications().ListNotifications(limit, _readableCursor);
    // After another login or a cleanup the page belongs to the past: it is dropped, and the new
    // cursor stays untouched.
    if (login != _login) co_return {};
    _notifications.insert(_notifications.end(), page.notifications.begin(), page.notifications.end());
    // The next call goes on from here, so pages follow one another without the caller keeping
    // count.
    _readableCursor = page.cacheableCursor;
    co_await FetchTransactionsForNotifications(page.notifications);
    co_return page.notifications;
}

// The list is taken by value because it must last through the wait. A failure is only logged: the
// notifications stay, just without their transactions.
Task<> NotificationSubsystem::FetchTransactionsForNotifications(std::vector<wire::Notification> list) {
    std::vector<std::string> ids;
    for (auto& notification : list)
        if (!notification.transactionId.empty()) ids.push_back(notification.transactionId);
    auto& clock = Application::current().clock();
    auto start = clock.steadySeconds();
    auto login = _login;
    try {
        auto transactions =
            co_await _communicationSubsystem->nakama().rpc().ListTransactions(ids, transactionsPerRequest);
        logInformation("Fetch Transactions for Notifications {}ms", int((clock.steadySeconds() - start) * 1000));
        if (login != _login) co_return;
        for (auto& transaction : transactions) _transactions.set(transaction.transactionId, transaction);
    } catch (...) { logFailure(std::current_exception()); }
}

// Without a connection nobody told how they went on.
Task<> NotificationSubsystem::AskForMissed() {
    co_await _asking.newest();
    for (communication::GrowingPause pause;; co_await pause.next()) {
        // Collected anew for each attempt, so what has ended during the pause is no longer asked
        // for. It holds the ids that Expect waits for and the known transactions that haven't
        // ended.
        auto ids = _awaited;
        for (auto& [id, transaction] : _transactions)
            if (!hasEnded(transaction.status)) ids.push_back(id);
        if (ids.empty()) co_return;
        try {
            // Only unknown transactions and those with another status are passed on, so listeners
            // don't hear the same thing again. One successful answer ends the loop, even if some
            // transactions are still running.
            for (auto& transaction :
                 co_await _communicationSubsystem->nakama().rpc().ListTransactions(ids, transactionsPerRequest))
                if (auto* known = GetTransaction(transaction.transactionId);
                    !known || known->status != transaction.status)
                    HandleOnTransactionUpdate({transaction});
            co_return;
        } catch (const wire::RpcException&) { logFailure(std::current_exception()); }
    }
}

// ---- what the server tells by itself -----------------------------------------------------------------------------

void NotificationSubsystem::HandleOnNotification(const wire::Notification& notification) {
    _notifications.push_back(notification);
    OnNotificationReceived(notification);
}

void NotificationSubsystem::HandleOnTransactionUpdate(const wire::TransactionUpdate& updateTransaction) {
    auto& transaction = updateTransaction.transaction;
    // It has been heard of now, so Expect needn't ask for it when its patience runs out.
    std::erase(_awaited, transaction.transactionId);
    auto* known = GetTransaction(transaction.transactionId);
    if (known && hasEnded(known->status) && !hasEnded(transaction.status)) return;    // a late answer
    // Noted before the entry is set, since afterwards every transaction would look known and none
    // would be announced as created.
    const bool isKnown = known;
    _transactions.set(transaction.transactionId, transaction);
    (isKnown ? OnTransactionUpdate : OnTransactionCreate)(transaction);
    ShowOutcome(transaction);
}

void NotificationSubsystem::ShowOutcome(const wire::NakamaTransaction& transaction) {
    // The text depends on the notification's type, so a transaction without a notification shows
    // nothing.
    auto* notification = GetNotificationByTransactionId(transaction.transactionId);
    if (!notification || notification->type == NotificationType::None
        || notification->type == NotificationType::SeasonPassClaimMint)
        return;
    // Intermediate states stay silent, as do these two types even when they end.
    if (!hasEnded(transaction.status) || transaction.type == NakamaTransactionType::ClaimUser
        || transaction.type == NakamaTransactionType::BurnZELT)
        return;
    // Who has opened a chest is about to see what is in it.
    if (notification->type == NotificationType::OpenChest && transaction.status == TransactionStatus::Finished) return;
    auto& texts = library().single<config::NotificationLocalizationConfig>();
    player::playerMessages().ShowToast(texts.GetMessage(notification->type, transaction.status),
                                       transaction.status == TransactionStatus::Finished);
}

Task<TransactionStatus> NotificationSubsystem::WaitForTx(std::string transactionId) {
    // Events tell only of changes to come, so a transaction that has already ended must be
    // answered from the store.
    if (auto* known = GetTransaction(transactionId); known && hasEnded(known->status)) co_return known->status;
    Promise<TransactionStatus> ended;
    // The subscriptions last as long as this scope, and are given up when the wait is over.
    Scope listening;
    for (auto* event : {&OnTransactionUpdate, &OnTransactionCreate})    // it may be over when it is first heard of
        listening.atEnd(event->add(this, [=](const wire::NakamaTransaction& transaction) mutable {
            if (transaction.transactionId == transactionId && hasEnded(transaction.status))
                ended.Resolve(transaction.status);
        }));
    // Begun only after the listeners are in place, so that an answer it brings about finds them.
    Expect(transactionId).forget();
    co_return co_await ended;
}

Task<> NotificationSubsystem::Expect(std::string transactionId) {
    co_await _listening.join();
    // A known transaction needs no entry, because AskForMissed collects those that haven't ended
    // by itself. An id that is already awaited isn't added twice.
    if (transactionId.empty() || GetTransaction(transactionId) || std::ranges::count(_awaited, transactionId))
        co_return;
    _awaited.push_back(transactionId);
    co_await Delay(patience);
    // Still listed means that no update has come in the meantime, as each one that arrives strikes
    // its id from the list.
    if (std::ranges::count(_awaited, transactionId)) AskForMissed().forget();
}

}
