#pragma once

#include "engine/services/CrashReports.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Core/Settings/SettingsSubsystem.h"

namespace tindlewick::crashes {

/// Sends every fault in the log to a service outside, so that it is known before a player tells of it.
class CrashlyticsSubsystem : public ScriptableObjectSubsystem {
public:
    void Send(const services::CrashReport& report);
    void Send(const std::string& message);

    void Setup() override;

private:
    Task<> StartReporting();
    services::CrashReports* client() const;
    void HandleEngineLogs(const LogLine& line);
    void HandleLowMemory();
    void HandleProfileRefreshed();
    void HandleSettingsChanged();

    Asset<events::EventHub> _eventHub;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<settings::SettingsSubsystem> _settingsSubsystem;
    std::string _backtraceAddress;
    bool _reportUncaughtExceptionsAsFatal = false;
    FIELDS(_eventHub, _profileSubsystem, _settingsSubsystem, _backtraceAddress, _reportUncaughtExceptionsAsFatal)

    services::CrashReports* _backtraceClient = nullptr;
    Scope _listening;
    Latest _starting;
};

}
