#pragma once

#include "engine/base/AsyncTaskQueue.h"
#include "game/Kit/Popups/Popup.h"

namespace tindlewick::ui {

/// Tells how far a payment has come.
class PendingPurchasePanel : public Component {
public:
    virtual void Open(const wire::PendingPurchase& purchase) = 0;
    virtual void Leave() = 0;
};

/// What stores want to say to the player, said by the spawner.
class Messages : public player::PlayerMessages {
public:
    void ShowErrorMessage(int errorCode) override;
    void ShowErrorMessage(std::exception_ptr error) override;
    void ShowToast(std::string text, bool success) override;
    Promise<player::PopupResult> ShowPopup(player::PopupType type) override;
    void ShowMaintenanceNotice(UtcTime start) override;
    void SpawnDisconnect() override;
    Promise<> ShowRewards(const rewards::NotificationRewards& rewards) override;
    void AddVipXP(int addedXp) override;
    void ShowPendingPayment(const wire::PendingPurchase& purchase) override;
    struct Received;

private:
    AsyncTaskQueue _reveals;
    std::shared_ptr<Received> _received;           // the newest, to which others may still come
    Ref<PendingPurchasePanel> _pendingPurchase;    // the newest: one payment is on its way at a time
};

/// What the popup with ways to sign in has beside it.
class LinkOffer : public Component {
public:
    virtual void Require() = 0;    ///< something waits until there is one: then it closes with Yes
};
/// Tells why something was refused. A guest is offered what he lacks: true when he has linked an account then.
Task<bool> ShowRefusal(std::exception_ptr failure);

/// What the popup of a planned maintenance has beside it: when it begins.
class MaintenanceNotice : public Component {
public:
    virtual Promise<player::PopupResult> Open(UtcTime start) = 0;
};

}
