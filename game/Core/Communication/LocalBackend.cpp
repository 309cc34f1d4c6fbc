/*
 * Answers match requests by running the rules in the same process. Results of Handle and those
 * that the match reports through OnEvent both go through SendResponse, which turns them into the
 * messages a Gameplay listens for. StartMatch notes who runs, and EndMatch compares against it.
 */
#include "game/Core/Communication/LocalBackend.h"

#include "engine/base/Enums.h"
#include "engine/base/Log.h"

namespace tindlewick::communication {

LocalBackend::LocalBackend(const wire::GetGameplayConfigurationResponse& gameplay, Random& random)
    : _match(gameplay, random) {
    _match.OnEvent = [this](auto& result) { SendResponse(result); };
}

void LocalBackend::StartMatch(Ref<Object> match, rules::MatchState state) {
    _running = match;
    _match.Init(std::move(state));
}
void LocalBackend::EndMatch(Ref<Object> match) {
    if (_running == match) _match.End();
}

Task<> LocalBackend::SendMatchState(std::string, wire::RequestCode code, wire::MatchRequest state) {
    SendResponse(_match.Handle(code, state));
    co_return;
}

Task<wire::RpcResponse> LocalBackend::SendRequest(wire::RpcCode code, std::string) {
    auto message = fmt::format("Unknown RPC request code '{}', unable to handle request", nameOf(code));
    logError("{}", message);
    throw wire::RpcException(message, wire::ErrorCode::Generic);
    // This makes the function a coroutine, so the exception goes into the task instead of straight
    // out of the call.
    co_return {};
}

void LocalBackend::SendResponse(const rules::FuncResult& result) const {
    // Whoever hears the first may ask for more: by then all of these have been written.
    std::vector<wire::ApiResponse> responses;
    // The error goes out before the result's other responses.
    if (result.error) responses.push_back({.statusCode = result.error->code, .statusText = result.error->message});
    for (auto& response : result.responses) responses.push_back({.data = response.json(), .dataType = response.code()});
    for (auto& response : responses) OnMatchStateResponse(response);
}

}
