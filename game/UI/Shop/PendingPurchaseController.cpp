/*
 * Follows one purchase in a panel that slides in, from the moment it is opened until it is
 * dismissed or the player logs out. Open keeps a copy of the purchase, and updates count only when
 * they carry its id. Every change of state goes through SetStatus, which shows one of three
 * containers. An update first waits for the transactions still running, so the final status
 * appears after them.
 */
#include "game/UI/Shop/PendingPurchaseController.h"

#include "game/Core/Config/GameServerAddress.h"
#include "game/UI/Shop/Prices.h"

namespace tindlewick::shop {

COMPONENT(PendingPurchaseController, ui::PendingPurchasePanel)

using wire::PurchaseStatus, wire::TransactionStatus;

void PendingPurchaseController::Created() {
    _purchaseSubsystem->OnPurchaseUpdate.add(this, &PendingPurchaseController::UpdateStatus);
    // The panel belongs to one account, so it goes with its whole object at logout.
    _eventHub->OnUserLoggedOut.add(this, [this](auto&...) { Destroy(&object()); });
}

// What can't be shown whole can still be followed and dismissed.
void PendingPurchaseController::Open(const wire::PendingPurchase& pendingPurchase) {
    _purchase = pendingPurchase;
    guarded([&] {
        auto& product = _purchase.productIdentifier;
        const ShopVariant variant{product, _purchaseSubsystem->GetProductVariantAppearanceByIdentifier(product)};
        ShowPicture(*_productImage, variant);
        _productName->setText(TitleOf(variant));
    });
    SetStatus(_purchase.purchase.status);
    auto* slideIn = find<slideins::SlideIn>();
    slideIn->Hide(true, false);
    slideIn->Show();
}

void PendingPurchaseController::SetStatus(PurchaseStatus status) {
    using enum PurchaseStatus;
    // Relies on the order of the enum: a status after PaymentFailed leaves the containers as they
    // are.
    if (status > PaymentFailed) return;
    const bool isWaiting = status == Initiated || status == Created || status == Started || status == Processing;
    SetActiveSafe(_pendingContainer, isWaiting);
    SetActiveSafe(_successContainer, status == Finished);
    // What is neither waiting nor finished counts as an error, so a new value placed before
    // PaymentFailed would land here.
    SetActiveSafe(_errorContainer, !isWaiting && status != Finished);
}

// Takes the notification by value, because it is read again after waits that can outlast the
// caller's object.
Task<> PendingPurchaseController::UpdateStatus(wire::PurchaseUpdateNotification notification) {
    co_await scope.join();
    if (notification.purchaseId != _purchase.purchase.purchaseId) co_return;
    // What has ended by now tells nothing more.
    std::vector<Task<TransactionStatus>> running;
    for (auto& transaction :
         co_await _communicationSubsystem->nakama().rpc().ListTransactions(notification.transactions, 3))
        if (transaction.status == TransactionStatus::Started || transaction.status == TransactionStatus::InProgress)
            running.push_back(_notificationSubsystem->WaitForTx(transaction.transactionId));
    // Shown as processing meanwhile, even if the notification already says Finished. With nothing
    // running, its status shows at once.
    if (!running.empty()) SetStatus(PurchaseStatus::Processing);
    for (auto& transaction : running) co_await std::move(transaction);
    SetStatus(notification.status);
}

Task<> PendingPurchaseController::ViewPurchase() {
    co_await scope.join();
    // The local holds the claim until the coroutine ends, by an error as well; a second press in
    // between gets none and returns.
    auto viewing = _viewing.take();
    if (!viewing) co_return;
    try {
        if (auto page = co_await _purchaseSubsystem->GetPaymentPage(_purchase.purchase.purchaseId); !page.empty())
            config::OpenPage(page);
    } catch (const std::exception&) { player::playerMessages().ShowErrorMessage(std::current_exception()); }
}

Task<> PendingPurchaseController::DismissPurchase() {
    co_await scope.join();
    // The panel leaves first and doesn't wait for the record to be removed.
    Leave();

    // It may show another one than what is kept: a purchase that ended after its record was gone.
    auto kept = _purchaseSubsystem->GetPendingPayment();
    if (kept && kept->purchase.purchaseId == _purchase.purchase.purchaseId)
        co_await _purchaseSubsystem->RemovePendingPayment();
}

}
