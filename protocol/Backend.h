#pragma once

#include "engine/base/Json.h"
#include "engine/base/Waits.h"
#include "protocol/MatchRequests.h"

// How the client speaks with whoever decides: the game server, or the rules engine on the device.
namespace tindlewick::wire {

/// The answer of a server function.
struct RpcResponse {
    std::string data;    ///< the result as JSON text
    RpcResponseCode dataType{};
    ErrorCode errorCode{};
    std::string statusText;
    FIELDS((data, as("Data")), (dataType, as("DataType")), (errorCode, as("ErrorCode")), (statusText, as("StatusText")))

    bool isError() const { return dataType == RpcResponseCode::Error && errorCode != ErrorCode::None; }
};

/// One message of a match.
struct ApiResponse {
    std::string data;    ///< the record as JSON text, or why something was refused
    ResponseCode dataType{};
    ErrorCode statusCode{};    ///< negative for a refusal
    std::string statusText;
};

/// Every failed call of a server function, whatever made it fail.
class RpcException : public std::runtime_error {
public:
    RpcException(const std::string& message, ErrorCode code, std::exception_ptr inner = {})
        : runtime_error(message), code(code), inner(inner) {}
    static RpcException From(const RpcResponse& response) { return {response.statusText, response.errorCode}; }

    const ErrorCode code;
    const std::exception_ptr inner;    ///< the failure of the connection that caused it, if one did
};

class IBackend : public Object {
public:
    /// While it is, calls of server functions wait.
    virtual bool isReconnecting() const { return false; }

    /// One request of a match. The answers come by the event; those of the rules engine before this returns.
    virtual Task<> SendMatchState(std::string matchId, RequestCode code, MatchRequest state = {}) = 0;
    Event<ApiResponse> OnMatchStateResponse;

    /// Calls a server function once, with a JSON text.
    virtual Task<RpcResponse> SendRequest(RpcCode code, std::string data) = 0;
};

}
