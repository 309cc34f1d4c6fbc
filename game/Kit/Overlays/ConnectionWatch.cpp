/*
 * Turns the server's connection events into one popup. A lost connection counts down _patience,
 * and a failed attempt is measured by its number of retries; both lead to Tell, which makes the
 * popup or updates the one that is there. Connecting again ends the countdown, and
 * HandleOnReconnect also destroys the popup.
 */
#include "game/Kit/Overlays/ConnectionWatch.h"

#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::ui {

COMPONENT(ConnectionWatch, Component)

void ConnectionWatch::Created() {
    auto& nakama = _communicationSubsystem->nakama();
    nakama.OnDisconnect.add(this, &ConnectionWatch::HandleDisconnect);
    nakama.OnConnect.add(this, [this] { _silence.end(); });
    nakama.OnFailedReconnect.add(this, &ConnectionWatch::HandleOnFailedReconnect);
    nakama.OnReconnect.add(this, &ConnectionWatch::HandleOnReconnect);
}

Task<> ConnectionWatch::HandleDisconnect(bool manualDisconnect) {
    co_await scope.join();
    // Comes before the test below, so that a manual disconnect also ends a countdown still
    // running.
    co_await _silence.newest();
    if (manualDisconnect) co_return;
    co_await Delay(_patience);
    if (!_disconnectPopup) co_await Tell(true);
}

Task<> ConnectionWatch::HandleOnFailedReconnect(int numberOfRetries, bool isReconnecting) {
    co_await scope.join();
    if (numberOfRetries >= _failedReconnectsBeforePopup) co_await Tell(isReconnecting);
}

Task<> ConnectionWatch::Tell(bool isReconnecting) {
    auto spawning = _spawning.take();
    // While another call is still making the popup, spawning is empty here, and this one makes no
    // second.
    if (!_disconnectPopup && spawning) {
        _disconnectPopup = co_await UIInstancer::Instance()->SpawnDisconnect();
        if (!_disconnectPopup) co_return;
        _disconnectPopup->OnRestartGame.add(this, [this] { _communicationSubsystem->nakama().StopReconnect(); });
    }
    if (_disconnectPopup) _disconnectPopup->SetIsReconnecting(isReconnecting);
}

Task<> ConnectionWatch::HandleOnReconnect() {
    co_await scope.join();
    _silence.end();
    while (_spawning) co_await WaitFor::Frames(1);    // an overlay that is just coming has to go too
    if (_disconnectPopup) Destroy(&_disconnectPopup->object());
}

}
