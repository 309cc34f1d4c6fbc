/*
 * Forwards faults from the log and low-memory warnings to a crash reporting service, Backtrace on
 * desktop and Crashlytics elsewhere. Setup subscribes to profile and settings changes at once,
 * while StartReporting hooks up the log only after the service has been started. Reports go
 * through Send, which asks client() for the service and drops the report if there is none.
 */
#include "game/Core/Services/CrashlyticsSubsystem.h"

#include "engine/base/Enums.h"
#include "game/Core/Services/InitializationSubsystem.h"

namespace tindlewick::crashes {

DATA_ASSET(CrashlyticsSubsystem, ScriptableObjectSubsystem)

using subsystem::FirebaseStatus, subsystem::InitializationSubsystem;

void CrashlyticsSubsystem::Setup() {
    ScriptableObjectSubsystem::Setup();
    _listening.end();
    _listening.on(_eventHub->OnProfileRefreshed, this, &CrashlyticsSubsystem::HandleProfileRefreshed);
    _listening.on(_settingsSubsystem->OnSettingsChanged, this, &CrashlyticsSubsystem::HandleSettingsChanged);
    StartReporting().forget();
}

Task<> CrashlyticsSubsystem::StartReporting() {
    co_await _starting.newest();
    auto& application = Application::current();
    if (application.platform().kind() == Platform::Kind::Desktop) {
        auto& backtrace = application.get<services::Backtrace>();
        // Leaving early means the log isn't listened to, so no reports are built for a service
        // that isn't there.
        if (!backtrace.isOffered()) co_return;
        backtrace.start(_backtraceAddress, _reportUncaughtExceptionsAsFatal);
        _backtraceClient = &backtrace;
    } else {
        // Ends for Unavailable as well, which is why the availability is checked right after.
        co_await Until([] { return InitializationSubsystem::FirebaseAppStatus() >= FirebaseStatus::Available; });
        if (!InitializationSubsystem::IsFirebaseAvailable()) co_return;
        application.get<services::Crashlytics>().start({}, _reportUncaughtExceptionsAsFatal);
    }
    _listening.on(application.OnLog, this, &CrashlyticsSubsystem::HandleEngineLogs);
    _listening.on(application.OnLowMemory, this, &CrashlyticsSubsystem::HandleLowMemory);
}

services::CrashReports* CrashlyticsSubsystem::client() const {
    // Set only on desktop, so elsewhere the choice falls to Crashlytics.
    if (_backtraceClient) return _backtraceClient;
    if (!InitializationSubsystem::IsFirebaseAvailable()) return nullptr;
    return &Application::current().get<services::Crashlytics>();
}

// A report that fails stays unsaid: a line about it in the log would be the next report.
void CrashlyticsSubsystem::Send(const services::CrashReport& report) try {
    if (auto* service = client()) service->send(report);
} catch (const std::exception&) {}
void CrashlyticsSubsystem::Send(const std::string& message) try {
    if (auto* service = client()) service->send(message);
} catch (const std::exception&) {}

void CrashlyticsSubsystem::HandleEngineLogs(const LogLine& line) {
    // Any level other than Log and Warning counts as a fault, so a level added later would be sent
    // too.
    if (line.level != LogLevel::Log && line.level != LogLevel::Warning)
        Send(services::CrashReport{line.text, line.trace});
}

void CrashlyticsSubsystem::HandleLowMemory() { Send(services::CrashReport{"Received lowMemory warning", {}}); }

void CrashlyticsSubsystem::HandleProfileRefreshed() {
    // The user id goes to Crashlytics alone. Before Firebase is available nothing is set, and the
    // next refresh tries again.
    if (InitializationSubsystem::IsFirebaseAvailable())
        Application::current().get<services::Crashlytics>().setUserId(_profileSubsystem->profile().userId);
}

void CrashlyticsSubsystem::HandleSettingsChanged() {
    if (InitializationSubsystem::IsFirebaseAvailable())
        Application::current().get<services::Crashlytics>().setKey(
            "quality", std::string(nameOf(_settingsSubsystem->settings().quality())));
}

}
