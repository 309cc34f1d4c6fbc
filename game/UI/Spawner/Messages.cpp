/*
 * Passes what the game has to say on to the UIInstancer, which makes the banner, toast, popup or
 * panel. Most calls start a task and forget it, so the caller goes on at once; ShowPopup and
 * ShowRewards return a promise for those who want to wait.
 */
#include "game/UI/Spawner/Messages.h"

#include "engine/net/HttpClient.h"
#include "game/Core/Communication/Types/Backend.h"
#include "game/UI/Items/AddItemsController.h"
#include "game/UI/Spawner/UIInstancer.h"

namespace tindlewick::ui {

using player::PopupResult;

COMPONENT(MaintenanceNotice, Component)
COMPONENT(PendingPurchasePanel, Component)

void Messages::ShowErrorMessage(int errorCode) {
    UIInstancer::Instance()->SpawnErrorMessage(wire::ErrorCode(errorCode), "").forget();
}

// Rethrows the error to sort it by its type, so it must not be null. The handlers are tried in
// order, and the general one has to stay last. Something that is no std::exception passes through
// to the caller.
void Messages::ShowErrorMessage(std::exception_ptr error) {
    auto& instancer = *UIInstancer::Instance();
    try {
        std::rethrow_exception(error);
    } catch (const wire::RpcException& refusal) {
        instancer.SpawnErrorMessage(refusal.code, refusal.what()).forget();
    } catch (const net::ConnectionFailure&) {
        instancer.SpawnErrorMessage(wire::ErrorCode::NetworkProblem, "").forget();
    } catch (const std::exception& failure) { instancer.SpawnErrorMessage(failure.what()).forget(); }
}

void Messages::ShowToast(std::string text, bool success) {
    // The values are parameters and not captures: the coroutine's frame keeps its parameters,
    // whereas captures would die with the temporary lambda at the first suspension.
    [](std::string text, bool success) -> Task<> {
        if (auto toast = co_await UIInstancer::Instance()->SpawnToast()) toast->Init(text, success);
    }(std::move(text), success)
                                              .forget();
}

Promise<PopupResult> Messages::ShowPopup(player::PopupType type) {
    return ToPromise(UIInstancer::Instance()->ShowPopup(type));
}

void Messages::ShowMaintenanceNotice(UtcTime start) {
    [](UtcTime start) -> Task<> {
        auto popup = co_await UIInstancer::Instance()->SpawnPopup(player::PopupType::MaintenanceNotice);
        if (popup) popup->find<MaintenanceNotice>()->Open(start);
    }(start)
                             .forget();
}

void Messages::SpawnDisconnect() {
    [](int) -> Task<> {
        if (auto overlay = co_await UIInstancer::Instance()->SpawnDisconnect()) overlay->SetIsReconnecting(false);
    }(0)
                   .forget();
}

void Messages::AddVipXP(int addedXp) { UIInstancer::Instance()->AddVipXP(addedXp).forget(); }

static Task<> reveal(rewards::NotificationRewards rewards) {
    auto view = co_await UIInstancer::Instance()->SpawnAddItemsView();
    // Ends as if the view had been closed, so that nobody waits for a view that isn't there.
    if (!view) co_return;
    view->InitRewards(rewards);
    Promise<> closed;
    view->OnClose.add(view.get(), [closed] { closed.Resolve(); });
    co_await closed;
}
Promise<> Messages::ShowRewards(const rewards::NotificationRewards& rewards) {
    if (rewards.isEmpty()) return Promise<>::Resolved();
    // Captured by value, since the caller's reference may be gone by the time this reveal has its
    // turn.
    return ToPromise(_reveals.Enqueue([rewards] { return reveal(rewards); }));
}

// It is there at once: the next change of the payment may come in this frame.
void Messages::ShowPendingPayment(const wire::PendingPurchase& purchase) {
    auto panel = UIInstancer::Instance()->SpawnPendingTransaction();
    if (!panel) return;
    // The new panel takes the member's place before the old one is told to leave. If none could be
    // made, the old one stays.
    if (auto before = std::exchange(_pendingPurchase, panel)) before->Leave();
    panel->Open(purchase);
}

}
