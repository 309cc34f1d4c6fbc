#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Core/Communication/MessageTexts.h"
#include "game/Core/Notifications/NotificationSubsystem.h"
#include "game/Kit/SlideIns/SlideIn.h"

// What the server works on for the player, and what has become of it.
namespace tindlewick::notifications {

/// A sign for how a transaction stands, in a ring that fills while it runs.
class NotificationStatusController : public Component {
public:
    void Init(wire::TransactionStatus status, float progress);

private:
    Ref<Image> _statusImage, _circleImage;
    Map<wire::TransactionStatus, Sprite> _statusConfig;
    Map<wire::TransactionStatus, Color> _colors;
    FIELDS(_statusImage, _circleImage, _statusConfig, _colors)
};

class NotificationController : public Component {
public:
    void Init(const wire::Notification& notification, const wire::NakamaTransaction& transaction);
    void UpdateTransaction(const wire::NakamaTransaction& transaction);
    static float GetTransactionProgress(const wire::NakamaTransaction& transaction);

private:
    Ref<NotificationStatusController> _statusController;
    Ref<Text> _transactionText, _dateText;
    Asset<config::NotificationLocalizationConfig> _notificationLocalizationConfig;
    FIELDS(_statusController, _transactionText, _dateText, _notificationLocalizationConfig)
    wire::NotificationType _type{};
};

/// The panel with all of them. It opens itself, and is gone when it has closed.
class NotificationsController : public Component {
public:
    Task<> Close();

private:
    Task<> Start() override;
    void Add(const wire::Notification& notification, bool isNew);
    void HandleOnTransaction(const wire::NakamaTransaction& transaction);

    Asset<NotificationSubsystem> _notificationSubsystem;
    Ref<slideins::SlideIn> _slideIn;
    Ref<SceneObject> _transactionContainer, _nothing;
    Asset<SceneObject> _notificationPrefab;
    FIELDS(_notificationSubsystem, _slideIn, _transactionContainer, _nothing, _notificationPrefab)
    OPERATIONS(Close)
    Map<std::string, Ref<NotificationController>> _notifications;    // by transaction
    Busy _closing;
};

}
