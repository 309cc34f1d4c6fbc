/*
 * Runs matches through LocalBackend without a server and reads its answers as plain numbers. A
 * listener on OnMatchStateResponse collects the answers; send and tick each act on the backend
 * once and return the codes heard since the last reading. The rules, the random source and the
 * state come from the MatchTest fixture. The owner given to StartMatch and EndMatch tells one
 * match from another.
 */
#include "game/Core/Communication/LocalBackend.h"

#include "engine/base/Application.h"
#include "engine/base/Json.h"
#include "tests/rules/MatchFixture.h"

namespace tindlewick::communication {
using testing::ElementsAre;
using wire::RequestCode, wire::ResponseCode;

struct LocalBackendTest : rules::MatchTest {
    Application application;
    Entered entered{&application};
    Pin<LocalBackend> backend = Create<LocalBackend>(gameplay, random);
    struct Listener : Object {
        std::vector<wire::ApiResponse> heard;
        void Hear(wire::ApiResponse response) { heard.push_back(response); }
        std::vector<int> codes() {
            std::vector<int> codes;
            // An error wins over the type: an answer with status -1 is listed as -1, one with
            // status 0 by its data type.
            for (auto& response : heard)
                codes.push_back(int(response.statusCode) ? int(response.statusCode) : int(response.dataType));
            // Emptied so that the next reading holds just what came after this one.
            heard.clear();
            return codes;
        }
    };
    Pin<Listener> listener = Create<Listener>(), first = Create<Listener>(), second = Create<Listener>();
    LocalBackendTest() { backend->OnMatchStateResponse.add(listener.get(), &Listener::Hear); }
    std::vector<int> send(RequestCode code, wire::MatchRequest message = {}) {
        backend->SendMatchState("", code, message).forget();
        return listener->codes();
    }
    std::vector<int> tick(float seconds) {
        backend->Tick(seconds);
        return listener->codes();
    }
};

TEST_F(LocalBackendTest, AnswersBeforeTheCallReturns) {
    // No match has been started, so the request is refused.
    EXPECT_THAT(send(RequestCode::EndTurn), ElementsAre(-1));
    state.phase = rules::MatchPhase::Picking;
    backend->StartMatch(first.get(), state);
    EXPECT_THAT(send(RequestCode::EndTurn), ElementsAre(int(ResponseCode::TurnChanged), int(ResponseCode::Picking)));
    EXPECT_THAT(send(RequestCode::GetMatchInfo), ElementsAre(-1));
    backend->PauseMatch();
    EXPECT_THAT(send(RequestCode::EndTurn), ElementsAre(-1));
    // While paused, five seconds pass without a timer update; after ResumeMatch the same request
    // works again.
    EXPECT_THAT(tick(5), ElementsAre());
    backend->ResumeMatch();
    EXPECT_EQ(send(RequestCode::EndTurn).at(0), int(ResponseCode::TurnChanged));
}

TEST_F(LocalBackendTest, KeepsTheTimeOfTheTurns) {
    gameplay.timePerTurn = 2;
    backend->StartMatch(first.get(), state);
    int update = int(ResponseCode::TimerUpdate), change = int(ResponseCode::TurnChanged);
    // Time adds up over the frames. Half a second tells nothing, 0.5 + 2 = 2.5 seconds tell one
    // update, and a frame of no length tells the second, which uses up the two seconds of the turn
    // and changes it.
    EXPECT_THAT(tick(0.5f), ElementsAre());
    EXPECT_THAT(tick(2), ElementsAre(update)) << "a long frame counts one second";
    EXPECT_THAT(tick(0), ElementsAre(update, change)) << "and the next the one left over";
    EXPECT_EQ(backend->match().timer().timer, 2);
}

TEST_F(LocalBackendTest, ALateEndLeavesTheNextMatchAlone) {
    backend->StartMatch(first.get(), state);
    backend->StartMatch(second.get(), state);
    EXPECT_EQ(tick(1).size(), 1u) << "one timer, not two";
    // The first owner's match was already replaced by the second, so its late end must not stop
    // the one now running.
    backend->EndMatch(first.get());
    EXPECT_TRUE(backend->match().isRunning());
    backend->EndMatch(second.get());
    EXPECT_THAT(tick(1), ElementsAre());
}

TEST_F(LocalBackendTest, KnowsNoServerFunctions) {
    auto answer = backend->SendRequest(wire::RpcCode::GetProfile, "{}");
    // The failure is in the task as soon as the call returns, so it can be read without running
    // the application.
    ASSERT_TRUE(answer.IsFinished());
    try {
        std::rethrow_exception(answer.outcome()->error);
    } catch (const wire::RpcException& error) { EXPECT_EQ(error.code, wire::ErrorCode::Generic); }
}

}
