/*
 * Lists the player's transactions as rows and keeps their text and status sign current. On start
 * the panel adds rows for what the subsystem already holds, slides in and then subscribes to news.
 * A new notification adds a row at the top, and a transaction update goes to the row found under
 * its id in the map that both paths share. The row turns the status into text and passes it, with
 * an estimated progress, to its sign.
 */
#include "game/UI/Profile/Notifications.h"

#include "engine/base/TimeOfDay.h"

namespace tindlewick::notifications {

COMPONENT(NotificationStatusController, Component)
COMPONENT(NotificationController, Component)
COMPONENT(NotificationsController, Component)

using wire::TransactionStatus;

void NotificationStatusController::Init(TransactionStatus status, float progress) {
    auto* sprite = _statusConfig.find(status);
    // A status without a configured sprite leaves the sign and the ring as they were.
    if (!sprite) return;
    _statusImage->setSprite(*sprite);
    if (auto* color = _colors.find(status)) _statusImage->setColor(*color);
    SetActiveSafe(&_circleImage->object(),
                  status == TransactionStatus::Started || status == TransactionStatus::InProgress);
    _circleImage->setFillAmount(progress);
}

// Estimates progress from the number of steps and whether the last one is in progress: one step
// gives 0.25, or 0.5 while it runs, two give 0.6 or 0.75, and three or more give 0.9 either way.
// With no step yet it is 0.1.
float NotificationController::GetTransactionProgress(const wire::NakamaTransaction& transaction) {
    auto& steps = transaction.steps;
    if (steps.empty()) return 0.1f;
    const bool runs = steps.back().status == TransactionStatus::InProgress;
    return steps.size() == 1 ? (runs ? 0.5f : 0.25f) : steps.size() == 2 ? (runs ? 0.75f : 0.6f) : 0.9f;
}

void NotificationController::Init(const wire::Notification& notification, const wire::NakamaTransaction& transaction) {
    _type = notification.type;
    const auto when = localTime(notification.creationDate.time);
    _dateText->setText(culture().shortDate(when) + ", " + shortTime(culture(), when));
    UpdateTransaction(transaction);
}

// Its text follows too: "is being bought" beside a tick would be wrong.
void NotificationController::UpdateTransaction(const wire::NakamaTransaction& transaction) {
    _transactionText->setText(_notificationLocalizationConfig->GetMessage(_type, transaction.status));
    _statusController->Init(transaction.status, GetTransactionProgress(transaction));
}

Task<> NotificationsController::Start() {
    for (auto& notification : _notificationSubsystem->Notifications()) Add(notification, false);
    _slideIn->Show();
    _notificationSubsystem->OnTransactionUpdate.add(this, &NotificationsController::HandleOnTransaction);
    _notificationSubsystem->OnNotificationReceived.add(
        this, [this](const wire::Notification& notification) { Add(notification, true); });
    return {};
}

void NotificationsController::Add(const wire::Notification& notification, bool isNew) {
    auto* transaction = _notificationSubsystem->GetTransaction(notification.transactionId);
    // A row takes its text and sign from the transaction, so without one there is no row. A second
    // notification for the same transaction is dropped.
    if (!transaction || _notifications.contains(notification.transactionId)) return;
    auto* row = Instantiate<NotificationController>(*_notificationPrefab, _transactionContainer.get());
    if (isNew) row->object().setSiblingIndex(0);    // the newest first, as the others
    row->Init(notification, *transaction);
    _notifications.set(notification.transactionId, row);
    SetActiveSafe(_nothing, false);
}

void NotificationsController::HandleOnTransaction(const wire::NakamaTransaction& transaction) {
    if (auto* row = _notifications.find(transaction.transactionId)) (*row)->UpdateTransaction(transaction);
}

Task<> NotificationsController::Close() {
    co_await scope.join();
    auto closing = _closing.take();
    // A second call while the panel is closing gets nothing from take and ends here.
    if (!closing) co_return;
    co_await _slideIn->Hide(false, false);
    Destroy(&object());
}

}
