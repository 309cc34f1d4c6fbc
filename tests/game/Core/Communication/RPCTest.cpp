/*
 * Checks how RPC turns raw answers into values, errors and further requests. AnsweringBackend
 * plays the server: it notes each request and then hands out prepared answers in order, or throws
 * a prepared exception. A test sets the answers, makes a call, reads the finished task through
 * valueOf or codeOf, and often compares payloads, which holds the text of every request since the
 * fixture was built. Where a call waits or goes on in the background, step moves the application's
 * time forward.
 */
#include "game/Core/Communication/RPC.h"
#include "engine/base/Application.h"
#include "engine/net/HttpClient.h"

#include <boost/json.hpp>
#include <gtest/gtest.h>

using namespace tindlewick;
using namespace tindlewick::communication;
using namespace tindlewick::wire;

namespace {

// Answers each call at once with what is next in the list; the last answer stays.
struct AnsweringBackend : IBackend {
    std::vector<std::pair<RpcCode, std::string>> sent;
    // Holds one default answer from the start. A test may replace the list but must not leave it
    // empty, since SendRequest takes the front without a check.
    std::vector<RpcResponse> answers{{}};
    std::exception_ptr failure;
    bool reconnecting = false;

    bool isReconnecting() const override { return reconnecting; }
    Task<> SendMatchState(std::string, RequestCode, MatchRequest) override { co_return; }
    Task<RpcResponse> SendRequest(RpcCode code, std::string data) override {
        // Noted before a prepared failure is thrown, so failed calls show up in the list as well.
        sent.push_back({code, data});
        if (failure) std::rethrow_exception(failure);
        auto answer = answers.front();
        if (answers.size() > 1) answers.erase(answers.begin());
        co_return answer;
    }
};

struct RPCTest : testing::Test {
    Application application;
    Entered entered{&application};
    Pin<AnsweringBackend> backend = Create<AnsweringBackend>();
    Pin<RPC> rpc = Create<RPC>(backend);

    RPCTest() {
        application.log().setSink([](const LogLine&) {});
    }
    void step(int milliseconds) {
        // Runs in steps of 10 milliseconds: 110 gives eleven steps, and a value between two steps
        // is rounded up, so 15 would give two.
        for (int passed = 0; passed < milliseconds; passed += 10) application.step(0.01);
    }
    template <class T> static const T& valueOf(const Task<T>& task) {
        // A call that still waits fails the test with a message of its own instead of being read
        // too early.
        if (!task.IsFinished()) throw std::logic_error("the call still waits");
        if (!task.outcome()->value) task.outcome()->raise();
        return *task.outcome()->value;
    }
    template <class T> static ErrorCode codeOf(const Task<T>& task) {
        task.outcome()->taken = true;
        try {
            // The task must have failed, because rethrow_exception may not be given a null
            // pointer. An exception other than RpcException is not caught here and fails the test.
            std::rethrow_exception(task.outcome()->error);
        } catch (const RpcException& error) { return error.code; }
    }
    std::vector<std::string> payloads() const {
        std::vector<std::string> all;
        for (auto& [code, data] : backend->sent) all.push_back(data);
        return all;
    }
};

TEST_F(RPCTest, FailuresKeepTheirKind) {
    backend->answers = {{"", RpcResponseCode::Error, ErrorCode::MaintenanceMode, "closed"}};
    EXPECT_EQ(codeOf(rpc->GetDust()), ErrorCode::MaintenanceMode);
    backend->answers = {{R"({"dust": {}})", RpcResponseCode::Error, ErrorCode::None, ""}};
    EXPECT_NO_THROW(valueOf(rpc->GetDust())) << "an error without a code is none";

    // Failures of the connection layer are translated for GetDust: a refusal by the server becomes
    // Generic whatever its own number, a lost connection becomes NetworkProblem.
    backend->failure = std::make_exception_ptr(net::ApiFailure(13, "refused"));
    EXPECT_EQ(codeOf(rpc->GetDust()), ErrorCode::Generic);
    backend->failure = std::make_exception_ptr(net::ConnectionFailure("lost"));
    EXPECT_EQ(codeOf(rpc->GetDust()), ErrorCode::NetworkProblem);
    // ClaimItems lets the lost connection through untranslated, so its callers have to catch
    // another type than those of GetDust.
    auto claim = rpc->ClaimItems("C", "1");
    EXPECT_THROW(valueOf(claim), net::ConnectionFailure);

    backend->failure = nullptr;
    backend->answers = {{"{", RpcResponseCode::Ok, ErrorCode::None, ""}};
    auto broken = rpc->GetDust();
    // Text that is not JSON comes out as JsonError, not as an RpcException with a code.
    EXPECT_THROW(valueOf(broken), JsonError);
}

TEST_F(RPCTest, MostCallsWaitForTheReconnect) {
    backend->reconnecting = true;
    backend->answers = {{"{}", RpcResponseCode::Ok, ErrorCode::None, ""}};
    // The caller's own profile waits for the reconnect while that of another user does not. In the
    // same way GetOutcomeItems waits with an item and finishes at once with an empty list.
    auto own = rpc->GetProfile(), other = rpc->GetProfile({"u"});
    auto empty = rpc->GetOutcomeItems({}), some = rpc->GetOutcomeItems({"A-1"});
    EXPECT_TRUE(other.IsFinished());
    EXPECT_TRUE(empty.IsFinished());
    step(60'000);
    EXPECT_FALSE(own.IsFinished()) << "for as long as it takes";
    backend->reconnecting = false;
    step(110);
    EXPECT_TRUE(own.IsFinished());
    EXPECT_TRUE(some.IsFinished());
}

TEST_F(RPCTest, ATransactionIsAskedForUntilItEnds) {
    // Merge finishes with the id from the first answer, and the asking goes on afterwards.
    // PendingTransaction leads to another request and TransactionFinished ends it, which makes
    // three requests in all. The last answer stays in the list, so one request too many would show
    // up as a fourth payload.
    backend->answers = {{R"({"transactionId": "t"})"},
                        {"", RpcResponseCode::PendingTransaction},
                        {"", RpcResponseCode::TransactionFinished}};
    EXPECT_EQ(valueOf(rpc->Merge("a", "b", "c")), "t");
    step(5000);
    EXPECT_EQ(payloads(), (std::vector<std::string>{R"({"nft1":"a","nft2":"b","nft3":"c"})", R"({"transactionId":"t"})",
                                                    R"({"transactionId":"t"})"}));
}

TEST_F(RPCTest, PagesFollowTheCursor) {
    // The cursor of one page goes into the request for the next, and an empty one ends the list: 2
    // + 1 = 3 achievements from two requests.
    backend->answers = {{R"({"achievements": [{"id": "1"}, {"id": "2"}], "cursor": "x"})"},
                        {R"({"achievements": [{"id": "3"}], "cursor": ""})"}};
    EXPECT_EQ(valueOf(rpc->ReadAchievements(2)).size(), 3);
    EXPECT_EQ(payloads(), (std::vector<std::string>{R"({"amount":2,"cursor":null})", R"({"amount":2,"cursor":"x"})"}));

    backend->answers = {{R"({"achievements": [{"id": "1"}], "cursor": "x"})"}, {"", RpcResponseCode::Now}};
    EXPECT_EQ(valueOf(rpc->ReadAchievements(2)).size(), 1) << "another kind of answer ends the list";
    // An error on a later page fails the whole call; the achievement already read is not returned.
    backend->answers = {{R"({"achievements": [{"id": "1"}], "cursor": "x"})"},
                        {"", RpcResponseCode::Error, ErrorCode::Generic}};
    EXPECT_EQ(codeOf(rpc->ReadAchievements(2)), ErrorCode::Generic);
}

TEST_F(RPCTest, PagesOfItemsFollowWhatCame) {
    auto kind = RpcResponseCode::ReadAllItem;
    // The offset counts the items that came, not pages times the limit: 0, then 2, then 2 + 1 = 3.
    // The empty third page ends the list. Where two pages name the same item's sockets, the later
    // page replaces the earlier.
    backend->answers = {{R"({"items": [{"nft": "a"}, {"nft": "b"}], "sockets": {"a": ["g"]}})", kind},
                        {R"({"items": [{"nft": "c"}], "sockets": {"a": ["h"]}, "socketedGems": [{"nft": "h"}]})", kind},
                        {R"({"items": []})", kind}};
    auto task = rpc->ReadAllItem({}, 2);
    auto& all = valueOf(task);
    EXPECT_EQ(all.items.size(), 3);
    EXPECT_EQ(*all.sockets.find("a"), std::vector<std::string>{"h"}) << "the list shifted between two pages";
    EXPECT_EQ(payloads(), (std::vector<std::string>{R"({"userId":null,"limit":2,"offset":0})",
                                                    R"({"userId":null,"limit":2,"offset":2})",
                                                    R"({"userId":null,"limit":2,"offset":3})"}));
    // An answer of a kind other than ReadAllItem ends the list as well, here before anything was
    // read.
    backend->answers = {{"", RpcResponseCode::Ok}};
    EXPECT_TRUE(valueOf(rpc->ReadAllItem({}, 2)).items.empty());
}

TEST_F(RPCTest, TheTowersListIsReadByPosition) {
    // Positions start at 1, so after two entries the next request starts at 1 + 2 = 3, and an
    // empty page ends the list.
    backend->answers = {{R"({"entries": [{}, {}]})"}, {R"({"entries": []})"}};
    EXPECT_EQ(valueOf(rpc->ReadBattleTowerLeaderboard(50)).size(), 2);
    EXPECT_EQ(payloads(), (std::vector<std::string>{R"({"from":1,"limit":50})", R"({"from":3,"limit":50})"}));
}

TEST_F(RPCTest, TransactionsAreListedInPackages) {
    // Four ids in packages of three make two requests. Both get the same answer with one
    // transaction, so the result holds two.
    backend->answers = {{R"({"transactions": [{"transactionId": "x"}]})"}};
    EXPECT_EQ(valueOf(rpc->ListTransactions({"1", "2", "3", "4"}, 3)).size(), 2);
    EXPECT_EQ(payloads(),
              (std::vector<std::string>{R"({"transactionIds":["1","2","3"]})", R"({"transactionIds":["4"]})"}));
    // Without ids one request still goes out, which is where the single transaction comes from.
    EXPECT_EQ(valueOf(rpc->ListTransactions({}, 3)).size(), 1);
}

TEST_F(RPCTest, LockedTokensChangeTheFunction) {
    // The answer carries both keys, so the result shows which one was read: the list of ids
    // without locked tokens, the single id with them.
    backend->answers = {{R"({"transactionId": "t", "transactionIds": ["u", "v"]})"}};
    EXPECT_EQ(valueOf(rpc->BuyAndOpenChest({}, "C", "1", 1)), (std::vector<std::string>{"u", "v"}));
    EXPECT_EQ(valueOf(rpc->BuyAndOpenChest({}, "C", "1", 1, {{}})), std::vector<std::string>{"t"});
    EXPECT_EQ(backend->sent[0].first, RpcCode::BuyAndOpenChest);
    EXPECT_EQ(backend->sent[1].first, RpcCode::BuyAndOpenChestLocked);
}

TEST_F(RPCTest, AMatchWithoutAResultStillRuns) {
    backend->answers = {{"", RpcResponseCode::Error, ErrorCode::Generic}};
    // GetMatchResult reads this error as "no result yet" and returns an empty value, whereas
    // GetRunningMatch passes the same error on.
    EXPECT_FALSE(valueOf(rpc->GetMatchResult("m")));
    EXPECT_EQ(codeOf(rpc->GetRunningMatch()), ErrorCode::Generic);
    // This answer is plain text and not JSON; an empty one means that no match runs.
    backend->answers = {{""}, {"m.node"}};
    EXPECT_FALSE(valueOf(rpc->GetRunningMatch()));
    EXPECT_EQ(valueOf(rpc->GetRunningMatch()), "m.node");
}

}
