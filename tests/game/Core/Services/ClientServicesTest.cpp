/*
 * Runs the client's service subsystems against small recording implementations of the platform's
 * services. The fixture registers cloud services, Firebase analytics and crash reports; a test
 * adds what else it needs, such as Amplitude or advertisements, sets up the subsystems and then
 * plays the service's part by calling its callbacks. Cloud holds back its dependency check until
 * answer() settles it, and what is reported to Firebase waits for that. Log lines go to logged,
 * and the recorders keep what they are told as plain lines to compare.
 */
#include "engine/services/CloudServices.h"
#include "engine/services/StoreReview.h"
#include "game/Core/Notifications/NotificationSubsystem.h"
#include "game/Core/Player/PlayerMessages.h"
#include "game/Core/Services/AdsSubsystem.h"
#include "game/Core/Services/AnalyticsSubsystem.h"
#include "game/Core/Services/CrashlyticsSubsystem.h"
#include "game/Core/Services/InitializationSubsystem.h"
#include "game/Core/Services/LocalNotificationSubsystem.h"
#include "game/Core/Services/PushNotificationSubsystem.h"
#include "game/Core/Services/SocialSubsystem.h"
#include "game/Core/Services/StoresSubsystem.h"

#include <gmock/gmock.h>

namespace tindlewick {

using testing::Contains, testing::ElementsAre;
using Lines = std::vector<std::string>;

struct Phone : Platform {
    Kind kind() const override { return Kind::Android; }
    bool openPage(const std::string& address) override {
        page = address;
        return true;
    }
    std::string page;
};
struct Cloud : services::CloudServices {
    // checkDependencies hands out a copy of this promise, and resolving this one settles the copy
    // too.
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
        // Thrown after the message is noted, so told holds each attempt although none succeeds.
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
    // Settles the dependency check and lets two frames pass for the code that waits on it. These
    // 0.4 seconds count in the duration that app_close reports.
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
    std::shared_ptr<Phone> phone = std::make_shared<Phone>();
    // Declared last: it takes phone when it is made, and it is destroyed first, while logged, to
    // which its log sink writes, is still there.
    Application application{{.platform = phone}};
};

TEST_F(ClientServicesTest, WhatIsReportedTooEarlyArrivesInOrderOnceTheServiceIsReady) {
    library().single<subsystem::InitializationSubsystem>().Setup();
    library().single<analytics::AnalyticsSubsystem>().Setup();
    analytics::SetUserProperty("quality", "Low");
    for (int i = 0; i < 31; ++i) analytics::LogEvent("event", {{"number", i}});
    answer("");
    // Of 31 events the last, number 30, is dropped: app_open, the user property and events 0 to 29
    // make 32 lines. What came first is kept.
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
    library().single<analytics::AnalyticsSubsystem>().Start();
    answer("missing");
    // An event with two parameters of one name is logged as a fault and not sent; the list of what
    // Amplitude heard has no 'twice'.
    analytics::LogEvent("twice", {{"a", 1}, {"a", 2}});
    EXPECT_THAT(logged, Contains("two parameters of an event are named 'a'"));
    library().single<communication::CommunicationSubsystem>().nakama().OnDisconnect(true);
    application.step(2);
    library().single<communication::CommunicationSubsystem>().nakama().OnReconnect();
    EXPECT_THAT(amplitude->told, ElementsAre("quality:High", "disconnect manual=True", "reconnect duration=2"));
    application.shutDown();
    // The whole run counts: 0.2 and 0.2 in answer(), then 2 while disconnected.
    EXPECT_EQ(amplitude->told.back(), "app_close duration=2.4");
    EXPECT_TRUE(google->told.empty());
}

TEST_F(ClientServicesTest, ItemsHaveOneNameInAllReports) {
    library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
    application.set<services::Amplitude>(amplitude);
    library().single<subsystem::InitializationSubsystem>().Setup();
    auto& analytics = library().single<analytics::AnalyticsSubsystem>();
    analytics.Setup();
    answer("");
    auto& languages = localization::LocalizationSettings::Instance();
    languages.setSelectedLocale(*languages.findLocale("de"));
    analytics::ReportedItem bow{items::NftType::ArcherWeaponRare1};
    ASSERT_TRUE(LocalizedString::parse("Items/ArcherWeaponRare1", bow.name));
    ASSERT_EQ(bow.name.GetValue(), "Messingbogen");
    analytics.LogViewItemEvent(bow, {{"location", "marketplace"}});
    // The player sees Messingbogen, but the report has the English name, so one item is not split
    // into several by language.
    EXPECT_EQ(google->told.back(), "view_item item_id=ArcherWeaponRare1 item_name=Brass bow location=marketplace");
}

TEST_F(ClientServicesTest, PurchasesAtATestServerAreNoMoney) {
    application.set<services::Amplitude>(amplitude);
    library().single<analytics::AnalyticsSubsystem>().Setup();
    auto& project = library().single<config::ProjectConfig>();
    project.ChangeEnvironment(config::Environment::Staging);
    // Not reported, because the environment is Staging at the time of the call; the next event
    // comes after the switch to Production. Amplitude hears that one without answer(), as it does
    // not wait for the cloud check.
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
    // Each send throws. If such a failure were reported in turn, or a fault sent again, these
    // frames would add lines; the exact list allows one per fault, and none for the information
    // and the warning.
    for (int i = 0; i < 3; ++i) application.step(0.1);
    EXPECT_THAT(crashes->told, testing::UnorderedElementsAre("broken", "Received lowMemory warning"));
}

struct Mediation : services::Ads {
    int shown = 0;
    bool hasBanner = false;
    bool isOffered() const override { return true; }
    bool isReady(services::AdType) const override { return true; }
    // Showing only counts; the test itself then calls OnRewardedCompleted and OnRewardedClosed, as
    // a service would.
    void show(services::AdType) override { ++shown; }
    bool showBanner() override { return hasBanner = true; }
    void hideBanner() override { hasBanner = false; }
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
    // Setup runs again, since the first time no Ads service had been registered.
    ads.Setup();
    auto show = [&] { return ads.ShowAd(ads::AdType::Rewarded, ads::AdLocation::Lootdrop); };
    auto closed = show();
    // Refused at once while the first is open, and without reaching the service: three calls of
    // show() leave shown at 2.
    EXPECT_FALSE(show().Result());    // one at a time
    // Closed without OnRewardedCompleted before it, so there is no reward; below, completion comes
    // first and the result is true.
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

    ads.ShowBanner(ads::AdLocation::LoadingScreen);
    EXPECT_TRUE(mediation->hasBanner);
    // The impression is given a revenue only; the location in the report is that of the ShowBanner
    // call.
    mediation->OnBannerImpression({.revenue = 0.1});
    EXPECT_THAT(amplitude->told.back(), testing::HasSubstr("location=LoadingScreen"));
    ads.HideBanner();
    EXPECT_FALSE(mediation->hasBanner);
}

TEST_F(ClientServicesTest, AStoreThatRefusesAReviewDisturbsNobody) {
    struct Review : services::StoreReview {
        bool launched = false;
        bool isOffered() const override { return true; }
        Promise<std::string> requestFlow() override {
            Promise<std::string> flow;
            // The failure arrives through the promise, not as a throw from requestFlow.
            // RequestReview logs it, ends normally and does not get as far as launchFlow.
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

// Takes id by value, because the coroutine still needs it after waiting, when the caller's
// argument may be gone. The list behind ends has to live until then. A status other than Finished
// counts as failed.
static Task<> tellEnd(std::string id, Lines* ends) {
    auto status = co_await library().single<notifications::NotificationSubsystem>().WaitForTx(id);
    ends->push_back(id + (status == wire::TransactionStatus::Finished ? " finished" : " failed"));
}

TEST_F(ClientServicesTest, ATransactionIsAnsweredWhereverItEndsAndToldOnce) {
    struct Toasts : player::PlayerMessages {
        Lines texts;
        void ShowToast(std::string text, bool success) override { texts.push_back((success ? "+" : "-") + text); }
    };
    auto toasts = std::make_shared<Toasts>();
    application.set<player::PlayerMessages>(toasts);
    library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
    auto& server = library().single<communication::CommunicationSubsystem>().nakama();
    server.Setup();
    auto& notifications = library().single<notifications::NotificationSubsystem>();
    notifications.Setup();
    // Says Merge for each id, also for mint. The toast for mint still speaks of forging, so its
    // wording follows the notification and not the update.
    auto update = [&](const std::string& id, wire::TransactionStatus status) {
        server.notifications().OnTransactionUpdate(
            {{.transactionId = id, .type = wire::NakamaTransactionType::Merge, .status = status}});
    };
    server.notifications().OnNotification({.type = wire::NotificationType::Merge, .transactionId = "merge"});
    server.notifications().OnNotification({.type = wire::NotificationType::Mint, .transactionId = "mint"});

    Lines ends;
    auto merge = tellEnd("merge", &ends), mint = tellEnd("mint", &ends);
    update("merge", wire::TransactionStatus::InProgress);
    EXPECT_TRUE(ends.empty());
    // The waiting coroutine goes on inside this call, for no frame is stepped in this test;
    // InProgress before it left it waiting.
    update("merge", wire::TransactionStatus::Finished);
    update("mint", wire::TransactionStatus::Error);    // nobody had heard of it before
    update("unknown", wire::TransactionStatus::Finished);
    // Asked for after its end, the transaction is answered at once from what was remembered, and
    // no second toast appears.
    auto late = tellEnd("mint", &ends);
    EXPECT_THAT(ends, ElementsAre("merge finished", "mint failed", "mint failed"));
    EXPECT_THAT(toasts->texts, ElementsAre("+Items merged.", "-Couldn't forge the item."));
}

TEST_F(ClientServicesTest, ASignInInTheBrowserIsRememberedForFiveMinutes) {
    using social::Provider, social::Method;
    library().setSource(std::make_shared<TextSource>(std::vector<std::pair<std::string, std::string>>{
        {"Login/SocialSubsystem.yaml", "!SocialSubsystem\ngoogleOAuthParams: {authUri: 'https://sign.in/', clientId: "
                                       "us, scopes: [openid, email]}\n"}}));
    auto& social = library().single<social::SocialSubsystem>();
    social.Setup();
    EXPECT_TRUE(social.IsOffered(Provider::Google, Method::OAuth));
    EXPECT_FALSE(social.IsOffered(Provider::Apple, Method::OAuth));
    EXPECT_FALSE(social.IsOffered(Provider::Google, Method::Native));

    // A stored text that cannot be read counts as no request, and it does not hinder the login
    // that follows.
    application.prefs().setText("OAuthReqs", "{damaged");
    EXPECT_FALSE(social.HasResumableOAuthRequests());
    auto token = social.Login(Provider::Google, Method::OAuth);
    // The first part of state is matched by its shape alone; its end is ':production', with the
    // colon encoded as %3A.
    EXPECT_THAT(phone->page, testing::MatchesRegex(
                                 "https://sign.in/\\?client_id=us&response_type=&response_mode=fragment&scope=openid%"
                                 "20email&redirect_uri=http%3A%2F%2Flocalhost%3A3000&state=[0-9a-f-]{36}[3-7][0-9A-F]"
                                 "{23}%3Aproduction&nonce="));
    EXPECT_FALSE(token.IsFinished());

    // One second short of five minutes the request is still waited for. At exactly 300 resuming
    // finds nothing left to do, although HasResumableOAuthRequests still says true until then.
    application.clock().advance(299);
    auto resumed = social.ResumeOAuthRequests();
    EXPECT_FALSE(resumed.IsFinished());
    application.clock().advance(1);
    EXPECT_TRUE(social.HasResumableOAuthRequests());
    EXPECT_TRUE(social.ResumeOAuthRequests().IsFinished());    // with nothing
}

TEST_F(ClientServicesTest, RemindersFollowTheCalendarAndTheSettings) {
    using notifications::LocalNotificationDuration;
    auto at = [](int year, unsigned month, unsigned day, int hour, int minute, int second) {
        using namespace std::chrono;
        return LocalTime{local_days{std::chrono::year{year} / std::chrono::month{month} / std::chrono::day{day}}
                         + hours(hour) + minutes(minute) + seconds(second)};
    };
    // At 59 seconds past 18:00 on the last day of a year, 18:00 has just gone by: the next one is
    // tomorrow, in the new year. With only the minute given, the next full hour fits, 19:00 today.
    auto now = at(2026, 12, 31, 18, 0, 59);
    EXPECT_EQ((LocalNotificationDuration{.hour = 18, .minute = 0}.NextOccurrence(now)), at(2027, 1, 1, 18, 0, 0));
    EXPECT_EQ((LocalNotificationDuration{.minute = 0}.NextOccurrence(now)), at(2026, 12, 31, 19, 0, 0));
    // Fields below the smallest given one start at zero, so the time is midnight. 2027 has no 29
    // February, so the result lies in 2028; 30 February is in no year and throws.
    EXPECT_EQ((LocalNotificationDuration{.month = 2, .day = 29}.NextOccurrence(now)), at(2028, 2, 29, 0, 0, 0));
    EXPECT_THROW((LocalNotificationDuration{.month = 2, .day = 30}.NextOccurrence(now)), std::invalid_argument);
    // As a span, a month counts as 30 days: 30 + 2 = 32.
    EXPECT_EQ((LocalNotificationDuration{.month = 1, .day = 2}.ToTimeSpan()), std::chrono::days(32));

    struct Notices : services::LocalNotices {
        std::map<int, std::string> planned;
        bool isOffered() const override { return true; }
        // Each notice needs an id here, for it is the key by which cancel finds it. The map sorts
        // by id, which gives the list below its order.
        void send(const services::LocalNotice& notice, std::optional<int> id) override { planned[*id] = notice.title; }
        void cancel(int id) override { planned.erase(id); }
    };
    auto notices = std::make_shared<Notices>();
    application.set<services::LocalNotices>(notices);
    library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
    library().single<settings::SettingsSubsystem>().Start();
    library().single<notifications::LocalNotificationSubsystem>().Start();
    EXPECT_THAT(notices->planned,
                ElementsAre(testing::Pair(101, "Your army is getting restless"),
                            testing::Pair(102, "The board is still set"), testing::Pair(105, "New quests are here"),
                            testing::Pair(106, "The season is over")));
    // Takes effect at once, without another Start: 101 is cancelled and the other three stay
    // planned.
    library().single<settings::SettingsSubsystem>().SetNotificationEnabled(settings::LocalNotificationType::Comeback7d,
                                                                           false);
    EXPECT_FALSE(notices->planned.contains(101));
    EXPECT_EQ(notices->planned.size(), 3);
}

}
