/*
 * Follows the Firebase status through one dependency check whose answer the test itself gives. A
 * fake cloud hands out a promise that stays open, so the status can be read before Setup, while
 * the check is pending and once it is settled. A second test registers no cloud services at all
 * and expects Unavailable with nothing logged.
 */
#include "game/Core/Services/InitializationSubsystem.h"

#include "engine/services/CloudServices.h"

#include <gtest/gtest.h>

namespace tindlewick::subsystem {

struct Cloud : services::CloudServices {
    // Stays open until the test settles it, which holds the status at Initializing for as long as
    // the test wants to look.
    Promise<std::string> check;
    bool isOffered() const override { return true; }
    Promise<std::string> checkDependencies() override { return check; }
};

TEST(InitializationSubsystem, TellsOnceWhetherTheCloudServicesAreThere) {
    struct Case {
        std::function<void(Promise<std::string>)> answer;
        FirebaseStatus status;
        std::vector<std::string> logged;
    };
    // A rejected check ends as Unavailable like a named problem does, but its message is logged
    // alone, without the prefix.
    for (auto& [answer, status, expected] : std::vector<Case>{
             {[](auto check) { check.Resolve(""); }, FirebaseStatus::Available, {}},
             {[](auto check) { check.Resolve("UnavailableUpdating"); },
              FirebaseStatus::Unavailable,
              {"Could not resolve all Firebase dependencies: UnavailableUpdating"}},
             {[](auto check) { check.Reject(std::runtime_error("no network")); },
              FirebaseStatus::Unavailable,
              {"no network"}},
         }) {
        std::vector<std::string> logged;
        // Each case needs an application of its own: the status is read through a static method,
        // yet has to start at Uninitialized again.
        Application application;
        application.log().setSink([&](auto& line) { logged.push_back(line.text); });
        auto cloud = std::make_shared<Cloud>();
        application.set<services::CloudServices>(cloud);
        EXPECT_EQ(InitializationSubsystem::FirebaseAppStatus(), FirebaseStatus::Uninitialized);
        library().single<InitializationSubsystem>().Setup();
        EXPECT_EQ(InitializationSubsystem::FirebaseAppStatus(), FirebaseStatus::Initializing);
        // No step lies between this and the next expectation, so the status has to change as soon
        // as the promise is settled.
        answer(cloud->check);
        EXPECT_EQ(InitializationSubsystem::FirebaseAppStatus(), status);
        EXPECT_EQ(logged, expected);
    }
}

TEST(InitializationSubsystem, ADeviceWithoutThemIsNoError) {
    std::vector<std::string> logged;
    Application application;
    application.log().setSink([&](auto& line) { logged.push_back(line.text); });
    library().single<InitializationSubsystem>().Setup();
    EXPECT_EQ(InitializationSubsystem::FirebaseAppStatus(), FirebaseStatus::Unavailable);
    EXPECT_TRUE(logged.empty());
}

}
