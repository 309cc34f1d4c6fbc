/*
 * Declares the typed events for what the server sends unasked, together with calls that list and
 * delete stored notifications. Private handlers receive the backend's raw events and raise the
 * public ones; a promise per waiting caller links transaction updates to those who asked for them.
 */
#pragma once

#include "game/Core/Communication/Remote/NakamaFeature.h"
#include "protocol/Notifications.h"

namespace tindlewick::communication {

// One page, already filtered, so its length says nothing about whether more follow.
struct NotificationList {
    std::vector<wire::Notification> notifications;
    std::string cacheableCursor;    ///< where the next page starts
};

/// What the server tells by itself, as typed events, and the notifications that it keeps for the player.
class Notifications : public NakamaFeature {
public:
    Notifications(Pin<NakamaBackend> backend, Ref<NakamaCommunicator> communicator);
    // Ends the subscriptions only: promises that are still open stay unresolved, they aren't
    // failed.
    void Dispose() { _listening.end(); }

    // An empty cursor is the default and belongs to the first page; after that, pass the one from
    // the last list.
    Task<NotificationList> ListNotifications(int limit, std::string cacheableCursor = {});
    Task<> DeleteNotifications(std::vector<std::string> notificationIds);

    /// How that transaction ended, also when it failed. After a reconnect it is asked for.
    Promise<wire::TransactionUpdate> AwaitTransactionNotification(std::string transactionId);

    Event<wire::ReadOfferResponse> OnOfferCreated, OnOfferUpdated;
    Event<wire::MessageNotification> OnMessage, OnMessageSent;
    Event<wire::ItemNotification> OnItemReceived, OnItemLost;
    Event<wire::ItemsNotification> OnItemsUpdated;
    Event<wire::DiscordNotification> OnDiscordLinked;
    Event<wire::BalanceUpdateNotification> OnBalanceUpdated;
    Event<wire::PurchaseUpdateNotification> OnPurchaseUpdated;
    // Raised for each live update, also while the transaction is still running.
    Event<wire::TransactionUpdate> OnTransactionUpdate;
    Event<wire::Notification> OnNotification;
    Event<wire::MaintenanceNotification> OnMaintenanceChange;
    // Signals without data: listeners have to fetch what has changed.
    Event<> OnDayChange, OnSeasonChange;
    Event<wire::BattleTowerPositionUpdateNotification> OnBattleTowerPositionUpdate;
    Event<Map<items::Rarity, BigInteger>> OnDustUpdate;
    Event<wire::NakamaItem> OnAccountLinkReward;
    Event<wire::RewardReceivedNotification> OnRewardsReceived;
    Event<int> OnVipXpReceived;
    Event<wire::AchievementProgressNotification> OnAchievementProgress;

private:
    // Returns a task because signing out waits for the connection to close.
    Task<> HandleNotification(net::ServerNotification notification);
    Task<> HandleStreamState(net::StreamData state);
    void HandleDataStream(const wire::StreamData& data);
    Task<> HandleReconnect();
    void HandleTransactionUpdate(wire::TransactionUpdate update);

    // Transaction id and promise. A list and not a map, since several callers may wait for one id.
    std::vector<std::pair<std::string, Promise<wire::TransactionUpdate>>> _transactionPromises;
    // Also holds the subscription to OnTransactionUpdate, an event of this object itself.
    Scope _listening;
    Latest _asking;
};

}
