#pragma once

#include "engine/scene/Subsystem.h"
#include "game/Core/Communication/LocalCommunicator.h"
#include "game/Core/Communication/NakamaCommunicator.h"

namespace tindlewick::communication {

/// The client's way to the game server and to matches on the device, and the clock that follows the server.
class CommunicationSubsystem : public ScriptableObjectSubsystem {
public:
    NakamaCommunicator& nakama() const { return *_nakama; }
    LocalCommunicator& local() const { return *_local; }

    Task<> Initialize();    ///< before any login; may be called again
    UtcTime GetServerTimeCached() const;

    void Setup() override;
    void Update() override;
    void OnApplicationStateChanged(bool paused) override;
    void Dispose() override;

private:
    Task<> RefetchServerTime();

    Asset<NakamaCommunicator> _nakama;
    Asset<LocalCommunicator> _local;
    FIELDS(_nakama, _local)

    std::optional<UtcTime> _lastServerTime;
    double _fetchedAt = 0;    // on the steady clock
    Scope _listening;
};

}
