#include "engine/net/GameServerClient.h"

#include "engine/base/Json.h"
#include "engine/net/GameServerMessages.h"
#include "engine/net/Network.h"

#include <sstream>

namespace tindlewick::net {
namespace {

struct Claims {
    std::string uid, usn;
    Map<std::string, std::string> vrs;
    std::int64_t exp = 0;
    FIELDS(uid, usn, vrs, exp)
};
struct SessionTokens {
    bool created = false;
    std::string token, refreshToken;
    FIELDS(created, token, refreshToken)
};
struct Failure {
    std::int32_t code = 0;
    std::string message;
    FIELDS(code, message)
};
struct FunctionAnswer {
    std::string payload;
    FIELDS(payload)
};

std::string basic(const std::string& user) {
    std::string out = "Basic ";
    Bytes{user + ":"}.print(out);
    return out;
}
std::string bearer(const SessionRef& session) {
    if (!session) throw ApiFailure(16, "nobody is signed in");
    return "Bearer " + session->authToken;
}
SessionRef sessionOf(const std::string& answer) {
    auto tokens = readRecord<SessionTokens>(answer);
    auto session = std::make_shared<Session>(*Session::Restore(tokens.token, tokens.refreshToken));
    session->created = tokens.created;
    return session;
}

// What the server answers without a body of its own comes from something in between.
int codeOf(int httpStatus) {
    switch (httpStatus) {
    case 400: return 3;
    case 401: return 16;
    case 403: return 7;
    case 404: return 5;
    case 429: return 8;
    case 502:
    case 503:
    case 504: return 14;
    default: return httpStatus < 500 ? 9 : 13;
    }
}

std::optional<std::chrono::sys_seconds> readDate(const std::string& text) {
    std::tm date{};
    std::istringstream in(text);
    in.imbue(std::locale::classic());
    in >> std::get_time(&date, "%a, %d %b %Y %H:%M:%S");
    if (in.fail()) return {};
    using namespace std::chrono;
    return sys_days(year(date.tm_year + 1900) / (date.tm_mon + 1) / date.tm_mday) + hours(date.tm_hour)
           + minutes(date.tm_min) + seconds(date.tm_sec);
}

std::string query(std::initializer_list<std::pair<std::string_view, std::string>> values) {
    std::string out;
    for (auto& [name, value] : values)
        if (!value.empty()) out += fmt::format("{}{}={}", out.empty() ? '?' : '&', name, percentEncoded(value));
    return out;
}

}

static Claims claimsOf(const std::string& token) {
    auto start = token.find('.'), end = token.rfind('.');
    if (start == token.npos || start == end) throw std::invalid_argument("this text is no session token");
    auto middle = token.substr(start + 1, end - start - 1);
    std::ranges::replace(middle, '-', '+');
    std::ranges::replace(middle, '_', '/');
    middle.resize((middle.size() + 3) / 4 * 4, '=');
    Bytes text;
    if (!Bytes::parse(middle, text)) throw std::invalid_argument("this text is no session token");
    return readRecord<Claims>(text.data);
}

SessionRef Session::Restore(std::string authToken, std::string refreshToken) {
    auto claims = claimsOf(authToken);
    auto session = std::make_shared<Session>();
    try {
        session->refreshExpireTime = claimsOf(refreshToken).exp;
    } catch (const std::exception&) {}    // it is for the server alone to read
    session->authToken = std::move(authToken);
    session->refreshToken = std::move(refreshToken);
    session->userId = claims.uid;
    session->username = claims.usn;
    session->variables = claims.vrs;
    session->expireTime = claims.exp;
    return session;
}

Credential Credential::Device(std::string id) { return {"device", {{"id", std::move(id)}}}; }
Credential Credential::Email(std::string email, std::string password) {
    return {"email", {{"email", std::move(email)}, {"password", std::move(password)}}};
}
Credential Credential::Google(std::string token) { return {"google", {{"token", std::move(token)}}}; }
Credential Credential::Facebook(std::string token) { return {"facebook", {{"token", std::move(token)}}}; }
Credential Credential::Apple(std::string token) { return {"apple", {{"token", std::move(token)}}}; }
Credential Credential::GameCenter(GameCenterIdentity identity) {
    return {"gamecenter",
            {{"player_id", std::move(identity.playerId)},
             {"bundle_id", std::move(identity.bundleId)},
             {"timestamp_seconds", std::move(identity.timestamp)},
             {"salt", std::move(identity.salt)},
             {"signature", std::move(identity.signature)},
             {"public_key_url", std::move(identity.publicKeyUrl)}}};
}

GameServerClient::GameServerClient(Endpoint endpoint, std::string serverKey)
    : _endpoint(std::move(endpoint)), _serverKey(std::move(serverKey)) {}

HttpRequest GameServerClient::request(std::string method, std::string path, std::string authorization) const {
    HttpRequest request{.method = std::move(method), .url = _endpoint.url() + path};
    request.headers.set("Content-Type", "application/json");
    if (!authorization.empty()) request.headers.set("Authorization", std::move(authorization));
    return request;
}

Task<std::string> GameServerClient::Send(HttpRequest request) {
    auto answer = co_await sendHttp(std::move(request));
    if (auto date = readDate(answer.date)) {
        auto here = Application::current().clock().utcNow();
        _serverAhead = std::chrono::duration<double>(*date - here).count();
    }
    if (answer.succeeded()) co_return std::move(answer.body);
    Failure failure;
    try {
        failure = readRecord<Failure>(answer.body);
    } catch (const FormatError&) {}
    if (!failure.code) failure.code = codeOf(answer.status);
    if (failure.message.empty()) failure.message = fmt::format("the server answered with status {}", answer.status);
    throw ApiFailure(failure.code, failure.message);
}

Task<SessionRef> GameServerClient::Authenticate(Credential credential, bool create, TextMap variables,
                                                std::string username) {
    auto path = "/v2/account/authenticate/" + credential.kind
                + query({{"create", create ? "true" : "false"},
                         {"username", username},
                         {"sync", credential.kind == "facebook" ? "true" : ""}});
    auto call = request("POST", path, basic(_serverKey));
    call.body = toJson(credential.fields);
    call.body.back() = ',';
    call.body += "\"vars\":" + toJson(variables) + "}";
    co_return sessionOf(co_await Send(std::move(call)));
}

Task<SessionRef> GameServerClient::RefreshSession(SessionRef session, TextMap variables) {
    if (!session) throw ApiFailure(16, "nobody is signed in");
    auto call = request("POST", "/v2/account/session/refresh", basic(_serverKey));
    call.body = fmt::format(R"({{"token":{},"vars":{}}})", toJson(session->refreshToken), toJson(variables));
    co_return sessionOf(co_await Send(std::move(call)));
}

Task<> GameServerClient::Link(SessionRef session, Credential credential) {
    auto sync = query({{"sync", credential.kind == "facebook" ? "true" : ""}});
    auto call = request("POST", "/v2/account/link/" + credential.kind + sync, bearer(session));
    call.body = toJson(credential.fields);
    co_await Send(std::move(call));
}
Task<> GameServerClient::Unlink(SessionRef session, Credential credential) {
    auto call = request("POST", "/v2/account/unlink/" + credential.kind, bearer(session));
    call.body = toJson(credential.fields);
    co_await Send(std::move(call));
}

Task<> GameServerClient::UpdateAccount(SessionRef session, AccountChange change) {
    TextMap fields;
    auto add = [&](const char* name, const std::optional<std::string>& value) {
        if (value) fields.set(name, *value);
    };
    add("username", change.username);
    add("display_name", change.displayName);
    add("avatar_url", change.avatarUrl);
    add("lang_tag", change.langTag);
    add("location", change.location);
    add("timezone", change.timezone);
    auto call = request("PUT", "/v2/account", bearer(session));
    call.body = toJson(fields);
    co_await Send(std::move(call));
}

Task<FunctionResult> GameServerClient::CallFunction(SessionRef session, std::string name, std::string payload) {
    auto call = request("POST", "/v2/rpc/" + percentEncoded(name), bearer(session));
    call.body = toJson(payload);    // one JSON text that holds the payload
    auto answer = co_await Send(std::move(call));
    co_return FunctionResult{name, readRecord<FunctionAnswer>(answer).payload};
}
Task<FunctionResult> GameServerClient::CallFunctionByKey(std::string httpKey, std::string name, std::string payload) {
    auto call = request("POST", "/v2/rpc/" + percentEncoded(name) + query({{"http_key", httpKey}}), {});
    call.body = toJson(payload);
    auto answer = co_await Send(std::move(call));
    co_return FunctionResult{name, readRecord<FunctionAnswer>(answer).payload};
}

Task<NotificationPage> GameServerClient::ListNotifications(SessionRef session, int limit, std::string cacheableCursor) {
    auto path = "/v2/notification" + query({{"limit", std::to_string(limit)}, {"cacheable_cursor", cacheableCursor}});
    co_return readRecord<NotificationPage>(co_await Send(request("GET", path, bearer(session))));
}
Task<> GameServerClient::DeleteNotifications(SessionRef session, std::vector<std::string> ids) {
    std::string path = "/v2/notification";
    for (auto& id : ids) path += fmt::format("{}ids={}", &id == &ids[0] ? '?' : '&', percentEncoded(id));
    co_await Send(request("DELETE", path, bearer(session)));
}

Task<LeaderboardPage> GameServerClient::ListLeaderboardRecords(SessionRef session, std::string leaderboardId,
                                                               std::vector<std::string> ownerIds, int limit,
                                                               std::string cursor) {
    auto path = "/v2/leaderboard/" + percentEncoded(leaderboardId)
                + query({{"limit", std::to_string(limit)}, {"cursor", cursor}});
    for (auto& id : ownerIds) path += "&owner_ids=" + percentEncoded(id);
    co_return readRecord<LeaderboardPage>(co_await Send(request("GET", path, bearer(session))));
}
Task<LeaderboardPage> GameServerClient::ListLeaderboardRecordsAroundOwner(SessionRef session, std::string leaderboardId,
                                                                          std::string ownerId, int limit) {
    auto path = "/v2/leaderboard/" + percentEncoded(leaderboardId) + "/owner/" + percentEncoded(ownerId)
                + query({{"limit", std::to_string(limit)}});
    co_return readRecord<LeaderboardPage>(co_await Send(request("GET", path, bearer(session))));
}

UtcTime GameServerClient::serverTime() const {
    return Application::current().clock().utcNow() + std::chrono::milliseconds(std::int64_t(_serverAhead * 1000));
}
bool GameServerClient::HasExpired(const Session& session, int margin) const {
    auto now = std::chrono::floor<std::chrono::seconds>(serverTime()).time_since_epoch().count();
    return now + margin >= session.expireTime;
}

}
