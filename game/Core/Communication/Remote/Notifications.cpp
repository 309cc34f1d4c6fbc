/*
 * Turns what the server sends unasked into typed events, and settles the promises of those who
 * wait for a transaction. The backend's notifications and stream states are sorted by their code,
 * read from JSON and raised. Transaction updates also come back to this class through its own
 * event, where an ended one resolves the promises that wait for its id. Updates can be missed
 * while the line is down, so HandleReconnect asks the server for the transactions that are still
 * waited for.
 */
#include "game/Core/Communication/Remote/Notifications.h"
#include "game/Core/Communication/NakamaCommunicator.h"
#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::communication {

using namespace wire;

namespace {

Notification readNotification(const net::ServerNotification& envelope) {
    // The content is read first, because id and creation date come from the envelope and have to
    // stay on top of it.
    auto notification = fromJson<Notification>(envelope.content);
    DateTime::parse(envelope.createTime, notification.creationDate);
    notification.notificationId = envelope.id;
    return notification;
}

// Relies on the order of the enum: whatever stands at Finished or behind it counts as an end.
bool hasEnded(const NakamaTransaction& transaction) { return transaction.status >= TransactionStatus::Finished; }

}

Notifications::Notifications(Pin<NakamaBackend> backend_, Ref<NakamaCommunicator> communicator)
    : NakamaFeature(std::move(backend_), communicator) {
    _listening.on(backend().OnNotification, this, &Notifications::HandleNotification);
    _listening.on(backend().OnStreamState, this, &Notifications::HandleStreamState);
    _listening.on(backend().OnReconnect, this, &Notifications::HandleReconnect);
    // Listens to its own event, so that raising it serves outside listeners and waiting promises
    // alike. After Dispose a live update no longer resolves a promise.
    _listening.on(OnTransactionUpdate, this, &Notifications::HandleTransactionUpdate);
}

// Each of these is a flow of its own: one that can't be read is logged and costs no other.
Task<> Notifications::HandleNotification(net::ServerNotification notification) {
    // Refers to the parameter, which is taken by value and so outlives the wait below.
    auto& content = notification.content;
    switch (NotificationCode(notification.code)) {
    case NotificationCode::MultiDeviceLogout:
        // The backend has handled this notice a frame earlier. If it cleared the session, the
        // sign-out is settled and the player is told; if the session is still there, its reconnect
        // has yet to find out.
        if (backend().session()) break;    // it asks who came last
        co_await backend().Disconnect();
        player::playerMessages().SpawnDisconnect();
        break;
    // Known codes that raise nothing. They are listed so that they don't end in the exception for
    // unknown ones.
    case NotificationCode::ContactJoinedGame:
    case NotificationCode::GroupJoinRequest:
    case NotificationCode::GroupJoinAccept:
    case NotificationCode::UserFriendRequestAccepted:
    case NotificationCode::UserFriendRequest:
    case NotificationCode::UserChatRequest:
    case NotificationCode::None: break;
    case NotificationCode::Message: OnMessage(fromJson<MessageNotification>(content)); break;
    case NotificationCode::SentMessage: OnMessageSent(fromJson<MessageNotification>(content)); break;
    case NotificationCode::ItemReceived: OnItemReceived(fromJson<ItemNotification>(content)); break;
    case NotificationCode::ItemLost: OnItemLost(fromJson<ItemNotification>(content)); break;
    case NotificationCode::TransactionUpdate: OnTransactionUpdate(fromJson<TransactionUpdate>(content)); break;
    // Takes the whole envelope, since the content alone lacks the id that DeleteNotifications
    // needs.
    case NotificationCode::Notification: OnNotification(readNotification(notification)); break;
    // The data stream can raise the same event, so listeners may hear of one change twice.
    case NotificationCode::Maintenance: OnMaintenanceChange(fromJson<MaintenanceNotification>(content)); break;
    case NotificationCode::ItemUpdates: OnItemsUpdated(fromJson<ItemsNotification>(content)); break;
    case NotificationCode::DiscordLinked: OnDiscordLinked(fromJson<DiscordNotification>(content)); break;
    case NotificationCode::BalanceUpdate: OnBalanceUpdated(fromJson<BalanceUpdateNotification>(content)); break;
    case NotificationCode::PurchaseUpdate: OnPurchaseUpdated(fromJson<PurchaseUpdateNotification>(content)); break;
    case NotificationCode::DustUpdate: OnDustUpdate(fromJson<DustUpdateNotification>(content).dust); break;
    case NotificationCode::AccountLinkReward:
        OnAccountLinkReward(fromJson<AccountLinkRewardNotification>(content).item);
        break;
    case NotificationCode::RewardReceived: OnRewardsReceived(fromJson<RewardReceivedNotification>(content)); break;
    case NotificationCode::VipXpReceived: OnVipXpReceived(fromJson<VipXpReceivedNotification>(content).xp); break;
    case NotificationCode::AchievementProgress:
        OnAchievementProgress(fromJson<AchievementProgressNotification>(content));
        break;
    default: throw std::out_of_range("Unknown notification cannot be handled");
    }
}

Task<> Notifications::HandleStreamState(net::StreamData state) {
    auto mode = StreamMode(state.stream.mode);
    // Only this mode carries something to read. Other modes within the known range are passed over
    // in silence, and a number outside it throws.
    if (mode == StreamMode::Data) HandleDataStream(fromJson<StreamData>(state.data));
    else if (mode < StreamMode::Notifications || mode > StreamMode::AuthoritativeMatch)
        throw std::out_of_range("Unknown stream mode cannot be handled");
    // Makes this a coroutine, so an exception from above ends up in the task and not with whoever
    // raised the event.
    co_return;
}

void Notifications::HandleDataStream(const StreamData& data) {
    switch (data.code) {
    case StreamDataCode::OfferCreated: return OnOfferCreated(fromJson<ReadOfferResponse>(data.payload));
    case StreamDataCode::OfferUpdated: return OnOfferUpdated(fromJson<ReadOfferResponse>(data.payload));
    case StreamDataCode::Maintenance: return OnMaintenanceChange(fromJson<MaintenanceNotification>(data.payload));
    case StreamDataCode::DayChange: return OnDayChange();
    case StreamDataCode::SeasonChange: return OnSeasonChange();
    case StreamDataCode::BattleTowerPositionUpdate:
        return OnBattleTowerPositionUpdate(fromJson<BattleTowerPositionUpdateNotification>(data.payload));
    case StreamDataCode::None: throw std::out_of_range("Data stream cannot be handled");
    }
    // Reached by a number that has no case above.
    throw std::out_of_range("Unknown data stream cannot be handled");
}

Task<NotificationList> Notifications::ListNotifications(int limit, std::string cacheableCursor) {
    // The arguments are copied into the call, because it may run again with a renewed session.
    auto page = co_await backend().WithSession([this, limit, cacheableCursor](net::SessionRef session) {
        return backend().client().ListNotifications(session, limit, cacheableCursor);
    });
    NotificationList list{{}, page.cacheableCursor};
    // Other codes are dropped after the page was fetched, so a page can be shorter than the limit:
    // of 20 envelopes with 5 of this code, 5 are returned. Even an empty list doesn't mean the
    // end; the cursor is handed on as the server gave it.
    for (auto& notification : page.notifications)
        if (NotificationCode(notification.code) == NotificationCode::Notification)
            list.notifications.push_back(readNotification(notification));
    co_return list;
}

Task<> Notifications::DeleteNotifications(std::vector<std::string> notificationIds) {
    return backend().WithSession([this, notificationIds](net::SessionRef session) {
        return backend().client().DeleteNotifications(session, notificationIds);
    });
}

// ---- waiting for a transaction -----------------------------------------------------------------------------------
Promise<TransactionUpdate> Notifications::AwaitTransactionNotification(std::string transactionId) {
    // The list and the caller share one promise. The same id may be waited for several times, and
    // each entry is resolved. An end that was reported before this call isn't remembered here;
    // only a reconnect would bring it.
    Promise<TransactionUpdate> promise;
    _transactionPromises.push_back({std::move(transactionId), promise});
    return promise;
}

void Notifications::HandleTransactionUpdate(TransactionUpdate update) {
    // An update about a transaction that is still running leaves its entries waiting.
    if (!hasEnded(update.transaction)) return;
    std::vector<Promise<TransactionUpdate>> ended;    // who waits may begin to wait for the next one
    std::erase_if(_transactionPromises, [&](auto& waiting) {
        if (waiting.first != update.transaction.transactionId) return false;
        ended.push_back(waiting.second);
        return true;
    });
    // By now the entries are out of the list, so a continuation may call
    // AwaitTransactionNotification without disturbing the loop that erases.
    for (auto& promise : ended) promise.Resolve(update);
}

Task<> Notifications::HandleReconnect() {
    co_await _asking.newest();
    logInformation("Handling reconnect in Notification feature");
    // Goes on with growing pauses until an answer comes, nobody waits any more or the session is
    // gone.
    for (GrowingPause pause; backend().session(); co_await pause.next()) {
        std::vector<std::string> ids;
        // Gathered anew in each round: during the pause a live update may have settled some, and
        // others may have been added.
        for (auto& waiting : _transactionPromises) ids.push_back(waiting.first);
        if (ids.empty()) co_return;
        try {
            // Calls the handler directly, so OnTransactionUpdate isn't raised for these. A
            // transaction that is still running stays in the list, and its end has to come as a
            // live update or after the next reconnect.
            for (auto& transaction : co_await communicator().rpc().ListTransactions(ids, 3))
                HandleTransactionUpdate({transaction});
            co_return;
        } catch (const RpcException&) { logFailure(std::current_exception()); }
    }
}

}
