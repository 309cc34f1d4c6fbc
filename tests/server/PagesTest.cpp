/*
 * Drives the server's web pages, sign-in and functions by direct calls, with no sockets or second
 * thread. Each test has a world of its own holding one account, and mails land in a vector instead
 * of being sent. A test asks for something, cuts the page's path out of the last mail or the
 * returned address, and visits it by GET or POST. What happened is judged by the page's text, by
 * which password still signs in, or by the state of the world.
 */
#include "engine/net/HttpClient.h"
#include "server/Discord.h"
#include "server/Functions.h"
#include "server/Passwords.h"
#include "server/SignIn.h"

#include <gmock/gmock.h>

namespace tindlewick::server {
namespace {

struct PagesTest : testing::Test {
    World world{{}};
    std::vector<Mail> mails;
    // Has to stand after world, because this initialiser already signs in there.
    std::string ann =
        signIn(world, "email", {{"email", "Ann@example.com"}, {"password", "forgotten"}}, true, "").userId;

    PagesTest() {
        world.address = "https://play.example";
        world.sendMail = [this](Mail mail) { mails.push_back(std::move(mail)); };
    }
    std::string mailedPage() {
        auto& text = mails.back().text;
        auto start = text.find(world.address) + world.address.size();
        return text.substr(start, text.find('\n', start) - start);
    }
    std::string visit(const std::string& path, const std::string& sent = "") {
        return passwordPage(world, {.method = sent.empty() ? "GET" : "POST", .path = path, .body = sent}).body;
    }
    bool opens(const std::string& password) {
        try {
            return signIn(world, "email", {{"email", "ann@example.com"}, {"password", password}}, false, "").userId
                   == ann;
        } catch (const net::ApiFailure&) { return false; }
    }
};

TEST_F(PagesTest, AForgottenPasswordIsSetOnceOnASecretPage) {
    askForPassword(world, "ANN@example.com");
    ASSERT_EQ(mails.size(), 1u);
    EXPECT_EQ(mails[0].to, "ANN@example.com");
    auto page = mailedPage();
    EXPECT_THAT(visit(page), testing::HasSubstr("Ann@example.com"));
    // Neither refused attempt may use up the page, since the same one must still set the password
    // below.
    EXPECT_THAT(visit(page, "password=short&again=short"), testing::HasSubstr("at least eight"));
    EXPECT_THAT(visit(page, "password=remembered&again=remembred"), testing::HasSubstr("the same"));
    EXPECT_TRUE(opens("forgotten")) << "until a new one is set";
    // In a form + is a space and %2B a plus, so the new password is "re membered+". Undecoded or
    // decoded twice, it would fail the next sign-in.
    EXPECT_THAT(visit(page, "password=re+membered%2B&again=re+membered%2B"), testing::HasSubstr("is set"));
    EXPECT_TRUE(opens("re membered+"));
    EXPECT_FALSE(opens("forgotten"));
    EXPECT_THAT(visit(page, "password=stolen+again&again=stolen+again"), testing::HasSubstr("has been used"));
    EXPECT_TRUE(opens("re membered+"));
}

// An unknown address brings no mail and no error, so the asker can't tell it from a known one.
TEST_F(PagesTest, NobodyLearnsWhoPlaysNorFillsAMailbox) {
    askForPassword(world, "bob@example.com");
    EXPECT_TRUE(mails.empty());
    askForPassword(world, "ann@example.com");
    askForPassword(world, "ann@example.com");
    EXPECT_EQ(mails.size(), 1u);
    auto page = mailedPage();
    // One second past the 1800 of half an hour.
    world.moveClock(1801);
    EXPECT_THAT(visit(page), testing::HasSubstr("older than half an hour"));

    world.sendMail = nullptr;
    for (auto* address : {"ann@example.com", "bob@example.com"}) EXPECT_THROW(askForPassword(world, address), Refusal);
}

TEST_F(PagesTest, WhoHasLinkedAndJoinedOnThePageOfTheChatIsVerified) {
    auto visit = [&](const std::string& sent = "", std::string cookie = "",
                     std::string path = "/content/pages/discord-en") {
        return discordPage(world,
                           {.method = sent.empty() ? "GET" : "POST", .path = path, .body = sent, .cookie = cookie});
    };
    // Asking is also an act here: each call runs the verification first and then reads the flag.
    auto verified = [&] {
        world.change([&] { verifyDiscord(world, ann); });
        return world.account(ann).profile.discordVerified;
    };
    EXPECT_THAT(visit().body, testing::HasSubstr("Open this page from the game"));
    auto address = discordAddress(world, ann).substr(world.address.size());
    // The cookie carries who was linked over to the plain path, where the joining counts.
    auto kept = visit("", "", address).cookie;
    visit("do=join", "", address);
    EXPECT_FALSE(verified()) << "nobody joins without an account";
    visit("do=link", "", address);
    EXPECT_FALSE(verified());
    visit("do=join", kept);
    EXPECT_TRUE(verified());
}

TEST_F(PagesTest, DozComesOnceToWhoCallsHimWithEnoughPoints) {
    Functions functions;
    auto call = [&] { functions.call(world, "SetUserValues", ann, R"({"bools":{"CLAIMED_DOZ":true}})"); };
    auto companions = [&] {
        return std::ranges::count_if(world.belongings.find(ann)->items, [&](auto& item) {
            return item.type == items::NftType::PetDoz && world.catalogue().find(item.type, item.level);
        });
    };
    call();
    EXPECT_EQ(companions(), 0) << "too few points";
    // Exactly the threshold, so the balance that just suffices is covered.
    world.change([&] { world.accounts.change(ann).profile.pointBalance = wire::POINTS_FOR_DOZ; });
    functions.call(world, "InitSession", ann, "{}");
    EXPECT_EQ(companions(), 1) << "he had called in vain";
    call();
    EXPECT_EQ(companions(), 1);
}

}
}
