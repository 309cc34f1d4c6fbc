/*
 * Sets up, starts and disposes of both communicators, and estimates the server's time between
 * questions. The estimate adds the steady time passed since the last answer to the time it gave.
 */
#include "game/Core/Communication/CommunicationSubsystem.h"

namespace tindlewick::communication {

DATA_ASSET(CommunicationSubsystem, ScriptableObjectSubsystem)

void CommunicationSubsystem::Setup() {
    ScriptableObjectSubsystem::Setup();
    _nakama->Setup();
    _local->Setup();
}

Task<> CommunicationSubsystem::Initialize() {
    // Keeps a second call from subscribing twice. The new subscriptions precede the connecting, so
    // that an OnConnect raised during it is heard.
    _listening.end();
    _listening.on(_nakama->OnConnect, this, &CommunicationSubsystem::RefetchServerTime);
    _listening.on(_nakama->notifications().OnDayChange, this, &CommunicationSubsystem::RefetchServerTime);
    co_await _nakama->Initialize();
    co_await _local->Initialize();
}

void CommunicationSubsystem::Update() { _local->Update(); }

void CommunicationSubsystem::OnApplicationStateChanged(bool paused) {
    if (!paused && _nakama->isSignedIn()) RefetchServerTime().forget();
}

void CommunicationSubsystem::Dispose() {
    ScriptableObjectSubsystem::Dispose();
    // Ended before the communicators are disposed of, so that their events no longer arrive here.
    _listening.end();
    _nakama->Dispose();
    _local->Dispose();
}

// The server read its clock about halfway between question and answer.
Task<> CommunicationSubsystem::RefetchServerTime() {
    auto& clock = Application::current().clock();
    double start = clock.steadySeconds();
    auto now = co_await _nakama->rpc().Now();
    // Both values are set after the answer, so a failed call leaves the old pair intact. Asked at
    // 100.0 and answered at 100.4, the time belongs to 100.2; at 105.2 the estimate is 5000 ms
    // later.
    _lastServerTime = now;
    _fetchedAt = (start + clock.steadySeconds()) / 2;
}

UtcTime CommunicationSubsystem::GetServerTimeCached() const {
    auto& clock = Application::current().clock();
    // Until the first answer the device's own clock has to do.
    if (!_lastServerTime) return clock.utcNow();
    return *_lastServerTime + std::chrono::milliseconds(std::int64_t((clock.steadySeconds() - _fetchedAt) * 1000));
}

}
