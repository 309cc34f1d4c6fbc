/*
 * Ties a store of player data to the sign-in and to the order of the server's answers. Setup,
 * Dispose and a login end the work under way, outdate the answers still awaited and empty the
 * store. Changes that fail or cross something newer lead to KeepUp, which repeats Refresh with
 * growing pauses until it succeeds.
 */
#include "game/Core/Communication/PlayerStore.h"

#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::communication {

DATA_ASSET(PlayerStore, ScriptableObjectSubsystem)

void PlayerStore::Setup() {
    ScriptableObjectSubsystem::Setup();
    _listening.end();
    // Not everybody who leaves says so: the title forgets a session, and another device may end it.
    _listening.on(_eventHub->OnUserLoggedIn, this, &PlayerStore::Forget);
    _listening.on(_eventHub->OnUserLoggedOut, this, &PlayerStore::HandleUserLoggedOut);
    Forget();
}

void PlayerStore::Dispose() {
    ScriptableObjectSubsystem::Dispose();
    _listening.end();
    Forget();
}

void PlayerStore::Forget() {
    _signedIn.end();
    _answers.change();
    CleanUp();
}

void PlayerStore::Told(int asked) {
    // An answer asked for as 3 while 4 is held has crossed something newer, so a reading is
    // started. The change afterwards also outdates readings that were asked for before this answer
    // came.
    if (!_answers.isNews(asked)) KeepUp().forget();
    _answers.change();
}

Task<> PlayerStore::Refresh() {
    co_await _signedIn.join();
    co_await Read();
    TellLoaded();
}

Task<> PlayerStore::KeepUp() {
    co_await _signedIn.join();
    co_await _keepingUp.newest();
    co_await NextFrame();    // much is told at once
    for (GrowingPause pause;; co_await pause.next()) {
        try {
            co_return co_await Refresh();
        } catch (const std::exception&) { logFailure(std::current_exception()); }
    }
}

void PlayerStore::KeepUpAfter(std::exception_ptr failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const wire::RpcException& refusal) {
        // RPC::Ask keeps the transport's exception inside the one it throws; a plain refusal by
        // the server has none.
        if (refusal.inner || _answers.isBehind()) KeepUp().forget();    // it may be the reading that was refused
    } catch (...) { KeepUp().forget(); }
}

void PlayerStore::ShowFailure(std::exception_ptr failure) {
    player::playerMessages().ShowErrorMessage(failure);
    KeepUpAfter(failure);
}

void PlayerStore::Follow(wire::RewardSourceType source) {
    _listening.atEnd(
        server().OnRewardsReceived.add(this, [this, source](const wire::RewardReceivedNotification& notification) {
            if (notification.sourceType == source && !_working) KeepUp().forget();
        }));
}

}
