#pragma once

#include "game/Core/Profile/ProfileSubsystem.h"
#include "protocol/Level.h"

namespace tindlewick::scenes {

/// Why the player has to do something before the game begins.
ENUM(LoginStop, std::int32_t, None = 0, OldVersion, NoConnection, LinkedAccount, Maintenance, Banned)

/// Signs the player in by itself when the game starts: with the session of the last time, else by this device.
class AutoLoginHandler : public Component {
public:
    static AutoLoginHandler* Instance();

    /// True when it has loaded the next level itself.
    Task<bool> TryLogin();
    /// Why the last one gave no player; told once.
    LoginStop TakeStop() { return std::exchange(_stop, LoginStop::None); }

    struct Settings {
        config::Environment environmentOverride{};    // none: that of the build
        bool enableAutoLogin = true, skipVersionCheck = false, skipMaintenanceCheck = false;
        bool simulateExpiredSession = false, simulateNewDevice = false, simulateVpnBan = false;
        bool simulateMaintenance = false, simulatePolicyMismatch = false, simulateMatch = false,
             simulateVersionMismatch = false;
        FIELDS(environmentOverride, enableAutoLogin, skipVersionCheck, skipMaintenanceCheck, simulateExpiredSession,
               simulateNewDevice, simulateVpnBan, simulateMaintenance, simulatePolicyMismatch, simulateMatch,
               simulateVersionMismatch)
    };

private:
    void Created() override;
    Task<> AcceptPolicies(bool isSignedIn);
    Task<bool> CheckVersion();
    Task<> CompareVersions();
    Task<bool> RestoreSession();
    Task<bool> TryDevice();
    Task<bool> LoginDevice(bool createAccount);
    Task<bool> HandleLogin();
    bool stopped(LoginStop why);
    communication::NakamaCommunicator& nakama() const { return _communicationSubsystem->nakama(); }

    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<events::EventHub> _eventHub;
    Asset<config::ProjectConfig> _projectConfig;
    Settings _settings;
    FIELDS(_communicationSubsystem, _profileSubsystem, _eventHub, _projectConfig, _settings)

    LoginStop _stop{};
};

}
