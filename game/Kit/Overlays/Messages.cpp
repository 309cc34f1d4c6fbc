/*
 * Puts what the stores have to tell the player on the screen, with UIInstancer spawning the notice
 * or popup. Most calls start a task and return at once, while popups and rewards answer through a
 * promise. A failure that comes as an exception passes through ShowRefusal, which offers a guest
 * the linking of an account and otherwise lets tell pick a banner by the exception's type. Rewards
 * are gathered into a shared batch and queued.
 */
#include "game/Kit/Overlays/Messages.h"

#include "engine/net/HttpClient.h"
#include "game/Kit/Items/AddItemsController.h"
#include "game/Kit/Items/AddItemsFlight.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/Popovers/RewardPopovers.h"
#include "protocol/Backend.h"

namespace tindlewick::ui {

using player::PopupResult;

COMPONENT(MaintenanceNotice, Component)
COMPONENT(LinkOffer, Component)
COMPONENT(PendingPurchasePanel, Component)

void Messages::ShowErrorMessage(int errorCode) {
    // The number is cast unchecked, and the empty text leaves the error config only the code to
    // choose a message by.
    UIInstancer::Instance()->SpawnErrorMessage(wire::ErrorCode(errorCode), "").forget();
}

void Messages::ShowErrorMessage(std::exception_ptr error) { ShowRefusal(error).forget(); }

// An exception_ptr shows its type only when it is thrown again. It must not be null, since
// rethrowing a null one is undefined.
static bool isForGuests(std::exception_ptr failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const wire::RpcException& refusal) {
        return refusal.code == wire::ErrorCode::GuestNotAllowed;
    } catch (...) { return false; }
}
// What a function answers is meant for the player. All else that fails has words for developers: they are for the log.
static void tell(std::exception_ptr failure) {
    auto& instancer = *UIInstancer::Instance();
    try {
        std::rethrow_exception(failure);
    } catch (const wire::RpcException& refusal) {
        // A Generic refusal that wraps another failure is judged by that one, layer by layer,
        // until a layer has another code, another type or nothing inside.
        if (refusal.inner && refusal.code == wire::ErrorCode::Generic) return tell(refusal.inner);
        instancer.SpawnErrorMessage(refusal.code, refusal.what()).forget();
    } catch (const net::ConnectionFailure&) {
        instancer.SpawnErrorMessage(wire::ErrorCode::NetworkProblem, "").forget();
    } catch (const net::ApiFailure& refusal) {
        logFailure(failure);
        instancer.SpawnErrorMessage(wire::NakamaErrors(refusal.statusCode)).forget();
    } catch (...) {
        logFailure(failure);
        instancer.SpawnErrorMessage(wire::NakamaErrors::Unknown).forget();
    }
}
Task<bool> ShowRefusal(std::exception_ptr failure) {
    auto& instancer = *UIInstancer::Instance();
    // The popup needs the canvas to stand on. Without a canvas, or without a template for
    // LinkAccount, the guest's refusal is told like any other.
    if (isForGuests(failure) && instancer.TopLevelCanvas()) {
        if (instancer.TopLevelCanvas()->object().findBelow<LinkOffer>(false)) co_return false;    // he is asked already
        if (auto popup = co_await instancer.SpawnPopup(player::PopupType::LinkAccount)) {
            popup->find<LinkOffer>()->Require();
            co_return co_await popup->Show() == PopupResult::Yes;
        }
    }
    tell(failure);
    co_return false;
}

void Messages::ShowToast(std::string text, bool success) {
    // The lambda takes its values as parameters, not as captures: parameters live in the
    // coroutine's frame, while captures would die with the temporary lambda at the first
    // suspension.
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
    // Rewards that suit the flight need no closing by the player. The others open a view, and the
    // task lasts until its OnClose, which holds up the reveals queued behind it.
    if (items::AddItemsFlight::Suits(rewards)) {
        auto* canvas = UIInstancer::Instance()->TopLevelCanvas();
        if (!canvas) co_return;
        auto* flight = Instantiate<items::AddItemsFlight>(library().get("Rewards/AddItemsFlight"), &canvas->object());
        co_return co_await flight->Show(std::move(rewards));
    }
    auto view = co_await UIInstancer::Instance()->SpawnAddItemsView();
    if (!view) co_return;
    view->InitRewards(rewards);
    popovers::ExplainRewards(view->shown(), rewards);
    // The handler holds a copy of the promise, and resolving that copy is what wakes the wait
    // below.
    Promise<> closed;
    view->OnClose.add(view.get(), [closed] { closed.Resolve(); });
    co_await closed;
}
// One batch of rewards, shared by ShowRewards and the queued task. It is built from the rewards
// alone, so they must stay the first member; shown is filled in right afterwards.
struct Messages::Received {
    rewards::NotificationRewards rewards;
    Promise<> shown;
    bool isTaken = false;
};
static Task<> revealSoon(std::shared_ptr<Messages::Received> received) {
    constexpr float moment = 0.25f;
    co_await WaitFor::Seconds(moment);
    // From here on the batch is closed. With 0.25 s, rewards that come 0.1 s after the wait began
    // still join it, and those that come after 0.3 s start a new batch. Setting this after the
    // reveal would let rewards join that are never shown.
    received->isTaken = true;
    co_await reveal(received->rewards);
}
// What comes within a moment, or while something else is shown, is one show.
Promise<> Messages::ShowRewards(const rewards::NotificationRewards& rewards) {
    if (rewards.isEmpty()) return Promise<>::Resolved();
    // A batch that isn't taken yet takes the new rewards in, and its callers all get the same
    // promise.
    if (_received && !_received->isTaken) {
        _received->rewards.Add(rewards);
        return _received->shown;
    }
    _received = std::make_shared<Received>(rewards);
    // The task holds its own pointer to the batch, because _received moves on to a newer one while
    // this one may still be showing.
    _received->shown = ToPromise(_reveals.Enqueue([received = _received] { return revealSoon(received); }));
    return _received->shown;
}

// It is there at once: the next change of the payment may come in this frame.
void Messages::ShowPendingPayment(const wire::PendingPurchase& purchase) {
    auto panel = UIInstancer::Instance()->SpawnPendingTransaction();
    if (!panel) return;
    // The new panel is stored before the old one is told to leave. If none could be spawned, the
    // return above has left the old panel standing.
    if (auto before = std::exchange(_pendingPurchase, panel)) before->Leave();
    panel->Open(purchase);
}

}
