#pragma once

#include "game/Core/Communication/CommunicationSubsystem.h"
#include "game/Core/Events/EventHub.h"

namespace tindlewick::notifications {

/// What the server has told this player, newest first, and the transactions that it works on. A short toast tells when
/// one of them has ended.
class NotificationSubsystem : public ScriptableObjectSubsystem {
public:
    std::vector<wire::Notification> Notifications() const;
    std::vector<wire::NakamaTransaction> Transactions() const;
    const wire::NakamaTransaction* GetTransaction(const std::string& transactionId) const;
    const wire::Notification* GetNotificationByTransactionId(const std::string& transactionId) const;

    Task<std::vector<wire::Notification>> LoadMore(int limit);             ///< the next page
    Task<wire::TransactionStatus> WaitForTx(std::string transactionId);    ///< Finished or Error
    /// Somebody will want to hear of it. Should it have ended while the line was cut, the server is asked for it.
    Task<> Expect(std::string transactionId);

    Event<wire::NakamaTransaction> OnTransactionUpdate, OnTransactionCreate;    ///< the second for one not known before
    Event<wire::Notification> OnNotificationReceived;

    void Setup() override;
    void Dispose() override;

private:
    void Cleanup();
    Task<> FetchTransactionsForNotifications(std::vector<wire::Notification> list);
    Task<> HandleUserLoggedIn();
    Task<> AskForMissed();
    void HandleOnTransactionUpdate(const wire::TransactionUpdate& updateTransaction);
    void HandleOnNotification(const wire::Notification& notification);
    void ShowOutcome(const wire::NakamaTransaction& transaction);

    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<events::EventHub> _eventHub;
    FIELDS(_communicationSubsystem, _eventHub)

    Map<std::string, wire::NakamaTransaction> _transactions;
    std::vector<wire::Notification> _notifications;
    std::string _readableCursor;
    std::vector<std::string> _awaited;    // expected, but not heard of yet
    Scope _listening;
    Latest _asking;
    int _login = 0;    // answers for the player before are thrown away
};

}
