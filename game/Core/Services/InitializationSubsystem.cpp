/*
 * Checks at Setup whether the Firebase services can be used and publishes the outcome as a status
 * shared through the application. Other subsystems wait on that status, so it has to reach
 * Available or Unavailable.
 */
#include "game/Core/Services/InitializationSubsystem.h"

#include "engine/services/CloudServices.h"

namespace tindlewick::subsystem {

DATA_ASSET(InitializationSubsystem, ScriptableObjectSubsystem)

namespace {
struct Firebase {
    FirebaseStatus status = FirebaseStatus::Uninitialized;
};
FirebaseStatus& status() { return Application::current().get<Firebase>().status; }
}

FirebaseStatus InitializationSubsystem::FirebaseAppStatus() { return status(); }

void InitializationSubsystem::Setup() {
    ScriptableObjectSubsystem::Setup();
    SetupFirebase().forget();
}

Task<> InitializationSubsystem::SetupFirebase() {
    status() = FirebaseStatus::Initializing;
    auto& cloud = Application::current().get<services::CloudServices>();
    // Assumed until the check succeeds, so a missing service, a reported fault or an exception
    // still ends the others' waiting.
    auto result = FirebaseStatus::Unavailable;
    try {
        if (cloud.isOffered()) {
            auto fault = co_await cloud.checkDependencies();
            if (fault.empty()) result = FirebaseStatus::Available;
            else logError("Could not resolve all Firebase dependencies: {}", fault);
        }
    } catch (...) { logFailure(std::current_exception()); }
    status() = result;
}

}
