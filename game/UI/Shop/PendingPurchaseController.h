#pragma once

#include "game/Core/Notifications/NotificationSubsystem.h"
#include "game/Core/Purchases/PurchaseSubsystem.h"
#include "game/Kit/Overlays/Messages.h"
#include "game/Kit/SlideIns/SlideIn.h"

namespace tindlewick::shop {

/// Tells over every screen how far the payment has come that was begun on a page, and leads there again. It stays until
/// the player has seen how it ended.
class PendingPurchaseController : public ui::PendingPurchasePanel {
public:
    void Open(const wire::PendingPurchase& pendingPurchase) override;
    void Leave() override { find<slideins::SlideIn>()->Hide(false, true); }
    void SetStatus(wire::PurchaseStatus status);
    Task<> UpdateStatus(wire::PurchaseUpdateNotification notification);
    Task<> ViewPurchase();
    Task<> DismissPurchase();

private:
    void Created() override;

    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<notifications::NotificationSubsystem> _notificationSubsystem;
    Asset<iap::PurchaseSubsystem> _purchaseSubsystem;
    Asset<events::EventHub> _eventHub;
    Ref<Image> _productImage;
    Ref<Text> _productName;
    Ref<SceneObject> _successContainer, _errorContainer, _pendingContainer;
    FIELDS(_communicationSubsystem, _notificationSubsystem, _purchaseSubsystem, _eventHub, _productImage, _productName,
           _successContainer, _errorContainer, _pendingContainer)
    OPERATIONS(ViewPurchase, DismissPurchase)

    wire::PendingPurchase _purchase;
    Busy _viewing;
};

}
