#include "engine/services/CloudServices.h"
#include "engine/services/StoreReview.h"
#include "game/Core/Services/AdsSubsystem.h"
#include "game/Core/Services/AnalyticsSubsystem.h"
#include "game/Core/Services/CrashlyticsSubsystem.h"
#include "game/Core/Services/StoresSubsystem.h"
#include "game/Core/Subsystem/InitializationSubsystem.h"

#include <gmock/gmock.h>

namespace tindlewick {

using testing::Contains, testing::ElementsAre;
using Lines = std::vector<std::string>;

struct Phone : Platform {
    Kind kind() const override { return Kind::Android; }
};
struct Cloud : services::CloudServices {
    Promise<std::string> check;
    bool isOffered() const override { return true; }
    Promise<std::string> checkDependencies() override { return check; }
};
template <class Service> struct Analytics : Service {
    Lines told;
    bool isOffered() const override { return true; }
    void logEvent(const std::string& name, const services::EventParameters& parameters) override {
        auto line = name;
        for (auto& [key, value] : parameters)
            std::visit([&](auto& value) { line += fmt::format(" {}={}", key, value); }, value);
        told.push_back(line);
    }
    void setUserProperty(const std::string& name, const std::string& value) override {
        told.push_back(name + ":" + value);
    }
    void setUserId(const std::string& id) override { told.push_back("id " + id); }
};
struct Crashes : services::Crashlytics {
    Lines told;
    void send(const services::CrashReport& report) override {
        told.push_back(report.message);
        throw std::runtime_error("no network");
    }
};

class ClientServicesTest : public testing::Test {
protected:
    ClientServicesTest() {
        application.set<services::CloudServices>(cloud);
        application.set<services::FirebaseAnalytics>(google);
        application.set<services::Crashlytics>(crashes);
        application.log().setSink([this](auto& line) { logged.push_back(line.text); });
    }
    void answer(const std::string& fault) {
        cloud->check.Resolve(fault);
        application.step(0.2);
        application.step(0.2);
    }
    Lines logged;
    std::shared_ptr<Cloud> cloud = std::make_shared<Cloud>();
    std::shared_ptr<Analytics<services::FirebaseAnalytics>> google =
        std::make_shared<Analytics<services::FirebaseAnalytics>>();
    std::shared_ptr<Analytics<services::Amplitude>> amplitude = std::make_shared<Analytics<services::Amplitude>>();
    std::shared_ptr<Crashes> crashes = std::make_shared<Crashes>();
    Application application{{.platform = std::make_shared<Phone>()}};
};

TEST_F(ClientServicesTest, WhatIsReportedTooEarlyArrivesInOrderOnceTheServiceIsReady) {
    library().single<subsystem::InitializationSubsystem>().Setup();
    library().single<analytics::AnalyticsSubsystem>().Setup();
    analytics::SetUserProperty("quality", "Low");
    for (int i = 0; i < 31; ++i) analytics::LogEvent("event", {{"number", i}});
    answer("");
    ASSERT_EQ(google->told.size(), 32u);
    EXPECT_EQ(google->told[0], "app_open");
    EXPECT_EQ(google->told[1], "quality:Low");
    EXPECT_EQ(google->told[2], "event number=0");
    EXPECT_EQ(google->told.back(), "event number=29");    // as much as is kept
}

TEST_F(ClientServicesTest, WithoutCloudServicesTheOtherAnalyticsStillHear) {
    application.set<services::Amplitude>(amplitude);
    library().single<subsystem::InitializationSubsystem>().Setup();
    library().single<analytics::AnalyticsSubsystem>().Setup();
    answer("missing");
    analytics::LogEvent("twice", {{"a", 1}, {"a", 2}});
    EXPECT_THAT(logged, Contains("two parameters of an event are named 'a'"));
    library().single<communication::CommunicationSubsystem>().nakama().OnDisconnect(true);
    application.step(2);
    library().single<communication::CommunicationSubsystem>().nakama().OnReconnect();
    EXPECT_THAT(amplitude->told, ElementsAre("quality:High", "disconnect manual=True", "reconnect duration=2"));
    application.shutDown();
    EXPECT_EQ(amplitude->told.back(), "app_close duration=2.4");
    EXPECT_TRUE(google->told.empty());
}

TEST_F(ClientServicesTest, PurchasesAtATestServerAreNoMoney) {
    application.set<services::Amplitude>(amplitude);
    library().single<analytics::AnalyticsSubsystem>().Setup();
    auto& project = library().single<config::ProjectConfig>();
    project.ChangeEnvironment(config::Environment::Staging);
    analytics::LogEvent("purchase");
    project.ChangeEnvironment(config::Environment::Production);
    analytics::LogEvent("begin_checkout");
    EXPECT_THAT(amplitude->told, ElementsAre("begin_checkout"));
}

TEST_F(ClientServicesTest, EveryFaultInTheLogIsReportedOnceEvenWhenReportingFails) {
    library().single<subsystem::InitializationSubsystem>().Setup();
    library().single<crashes::CrashlyticsSubsystem>().Setup();
    answer("");
    logInformation("fine");
    logWarning("odd");
    logError("broken");
    application.reportLowMemory();
    for (int i = 0; i < 3; ++i) application.step(0.1);
    EXPECT_THAT(crashes->told, testing::UnorderedElementsAre("broken", "Received lowMemory warning"));
}

struct Mediation : services::Ads {
    int shown = 0;
    bool isOffered() const override { return true; }
    bool isReady(services::AdType) const override { return true; }
    void show(services::AdType) override { ++shown; }
};

TEST_F(ClientServicesTest, OnlyAnAdvertisementWatchedToItsEndIsRewarded) {
    application.set<services::Amplitude>(amplitude);
    library().single<analytics::AnalyticsSubsystem>().Setup();
    library().single<config::ConfigSubsystem>().Setup();
    auto& ads = library().single<ads::AdsSubsystem>();
    ads.Setup();
    EXPECT_FALSE(ads.CheckAdAvailable(ads::AdType::Rewarded, ads::AdLocation::Lootdrop));    // none on this device

    auto mediation = std::make_shared<Mediation>();
    application.set<services::Ads>(mediation);
    ads.Setup();
    auto show = [&] { return ads.ShowAd(ads::AdType::Rewarded, ads::AdLocation::Lootdrop); };
    auto closed = show();
    EXPECT_FALSE(show().Result());    // one at a time
    mediation->OnRewardedClosed();
    EXPECT_FALSE(closed.Result());

    auto watched = show();
    mediation->OnRewardedImpression({.revenue = 0.5, .network = "Net"});
    mediation->OnRewardedCompleted();
    mediation->OnRewardedClosed();
    EXPECT_TRUE(watched.Result());
    EXPECT_EQ(mediation->shown, 2);
    EXPECT_EQ(amplitude->told.back(),
              "ad_custom_paid type=Interstitial value=0.5 currency=USD precision=Undisclosed location=Lootdrop eCPM=0 "
              "creative_id=n/a impression_depth=0 ltv=0 network=Net");
}

TEST_F(ClientServicesTest, AStoreThatRefusesAReviewDisturbsNobody) {
    struct Review : services::StoreReview {
        bool launched = false;
        bool isOffered() const override { return true; }
        Promise<std::string> requestFlow() override {
            Promise<std::string> flow;
            flow.Reject(std::runtime_error("PlayStoreNotFound"));
            return flow;
        }
        Promise<> launchFlow(const std::string&) override {
            launched = true;
            return Promise<>::Resolved();
        }
    };
    auto review = std::make_shared<Review>();
    application.set<services::StoreReview>(review);
    auto& stores = library().single<stores::StoresSubsystem>();
    stores.Setup();
    auto asking = stores.RequestReview();
    application.step(0.1);
    EXPECT_TRUE(asking.IsFinished());
    EXPECT_FALSE(review->launched);
    EXPECT_THAT(logged, ElementsAre("PlayStoreNotFound"));
}

}
