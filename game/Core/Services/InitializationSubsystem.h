#pragma once

#include "engine/scene/Subsystem.h"

namespace tindlewick::subsystem {

ENUM(FirebaseStatus, std::int32_t, Uninitialized = 0, Initializing, Available, Unavailable)

/// Prepares the phone's cloud services when the game starts. Whoever uses them waits until the status is Available or
/// Unavailable.
class InitializationSubsystem : public ScriptableObjectSubsystem {
public:
    static FirebaseStatus FirebaseAppStatus();
    static bool IsFirebaseAvailable() { return FirebaseAppStatus() == FirebaseStatus::Available; }

    void Setup() override;

private:
    Task<> SetupFirebase();
};

}
