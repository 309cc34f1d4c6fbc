/*
 * Plays a login in the browser from both ends. Desktop keeps the address of the login page, begin
 * reads the parameters out of it, and comeBack fetches the redirect address as the browser would,
 * while Authority stands in for the provider's token endpoint. A test calls begin before comeBack,
 * because that fills in the redirect address and the state which the answer must carry.
 */
#include "game/Core/Services/OAuthManager.h"

#include "tests/game/Core/Services/Authority.h"

#include <gmock/gmock.h>

namespace tindlewick::oauth {

using net::resultOf;

struct Desktop : Platform {
    bool openPage(const std::string& address) override {
        page = address;
        return true;
    }
    std::string page;
};

struct OAuthManagerTest : testing::Test {
    std::shared_ptr<Desktop> desktop = std::make_shared<Desktop>();
    // Members are built in the order they are declared, so desktop has to stand above the
    // application that takes it as its platform.
    Application application{{.platform = desktop}};
    Authority authority;
    std::string log;
    // Reads the endpoint of authority, which therefore has to be declared earlier.
    OAuthConfig config{.authUri = "https://sign.in/page",
                       .clientId = "us",
                       .tokenUri = authority.peer.endpoint.url() + "/token",
                       .scopes = {"openid", "email"},
                       .port = 0};
    // Belongs to the latest login: a second begin overwrites it, and comeBack then answers the
    // second one.
    Parameters asked;

    OAuthManagerTest() {
        application.log().setSink([this](const LogLine& line) { log += line.text + "\n"; });
    }
    Task<std::string> begin() {
        auto login = OAuthManager::Instance().Login(config);
        // Login must have opened the page before it returns, since no step is made in between.
        asked = read(desktop->page.substr(desktop->page.find('?') + 1));
        // Passes on the challenge that the page was asked with; with another one the exchange for
        // a token fails.
        authority.challenge = asked["code_challenge"];
        return login;
    }
    /// As the browser does when the provider leads it back.
    std::string comeBack(const std::string& query) {
        auto page = resultOf(application, net::getPage(asked["redirect_uri"] + "?" + query)).body;
        // Steps of zero seconds let the login work on the answer without bringing its time limit
        // nearer, and the pauses give the network real time.
        for (int i = 0; i < 20; ++i) {
            application.step(0);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return page;
    }
};

TEST_F(OAuthManagerTest, OnlyTheAnswerToItsOwnQuestionGivesAToken) {
    auto login = begin();
    EXPECT_TRUE(desktop->page.starts_with("https://sign.in/page?response_type=code&client_id=us&redirect_uri=http%3A"));
    EXPECT_EQ(asked["scope"], "openid email");
    EXPECT_EQ(asked["code_challenge_method"], "S256");
    EXPECT_GE(asked["state"].size(), 43u);
    // A wrong state still gets the friendly page, but the login goes on waiting, as it does after
    // a visit without parameters.
    EXPECT_THAT(comeBack("code=a-foreign-code&state=guessed"), testing::HasSubstr("return to the app"));
    comeBack("");
    EXPECT_FALSE(login.IsFinished());
    comeBack("code=the-code&state=" + asked["state"]);
    EXPECT_EQ(resultOf(application, login), "the-token");
    for (auto secret : {"the-code", "the-token", asked["state"].c_str()})
        EXPECT_THAT(log, testing::Not(testing::HasSubstr(secret)));
}

TEST_F(OAuthManagerTest, WhoCantProveTheQuestionGetsNoToken) {
    auto login = begin();
    // Has to come after begin, which sets the right challenge.
    authority.challenge = "of somebody else";
    comeBack("code=the-code&state=" + asked["state"]);
    EXPECT_THROW(resultOf(application, login), net::ApiFailure);
}

TEST_F(OAuthManagerTest, ItEndsWhenThePlayerRefusesOrAsksAnew) {
    auto first = begin();
    // Asking anew cancels the first login, and the refusal below carries the state of the second.
    auto second = begin();
    EXPECT_THROW(resultOf(application, first), Cancelled);
    comeBack("error=access_denied&state=" + asked["state"]);
    EXPECT_THROW(resultOf(application, second), Cancelled);
    EXPECT_THAT(log, testing::HasSubstr("[Oauth]: Response -> error: access_denied"));
}

TEST_F(OAuthManagerTest, APageThatIsNeverAnsweredIsGivenUp) {
    auto login = begin();
    // After 299 seconds the login still waits, after 302 it is cancelled, so the limit lies
    // between the two.
    for (int second = 0; second < 299; ++second) application.step(1);
    EXPECT_FALSE(login.IsFinished());
    for (int second = 0; second < 3; ++second) application.step(1);
    EXPECT_THROW(resultOf(application, login), Cancelled);
}

TEST_F(OAuthManagerTest, AProviderMayGiveTheTokenAtOnce) {
    config.responseType = "id_token";
    auto login = begin();
    EXPECT_EQ(asked["code_challenge"], "");
    // A browser keeps what follows "#" to itself, so the first visit gets a script that moves it
    // into the query, and the second visit brings the token.
    EXPECT_THAT(comeBack(""), testing::HasSubstr(R"(replace("/#", "?"))"));    // it came behind a "#"
    comeBack("id_token=at-once&state=" + asked["state"]);
    EXPECT_EQ(resultOf(application, login), "at-once");
}

}
