/*
 * Sends one command to the local game server over HTTP and prints its answer. `run` sorts the
 * arguments and decides by the list of controls: a control goes to its own path with its fields,
 * anything else is wrapped in a Call and run as a server function in a user's name. Where a user
 * is needed and none is named, the one signed in under the profile is read from its saved session.
 * Errors travel as exceptions up to `main`, which prints them and returns 1; wrong usage returns
 * 2.
 */
#include "engine/base/Json.h"
#include "engine/net/GameServerClient.h"
#include "game/Core/Communication/Crypto.h"
#include "game/Core/Config/ProjectConfig.h"
#include "protocol/Backend.h"
#include "server/local/LocalServer.h"

#include <thread>

using namespace tindlewick;

namespace {

// Printed when the arguments don't fit. The controls told here must be kept in step with the list
// below, by which they are recognized.
constexpr auto usage = R"(tools/call FUNCTION [JSON] [--profile NAME | --user NAME]
  calls a function of the server as the player of a game on this machine, which goes on meanwhile, or as any user
tools/call CONTROL [JSON] [--profile NAME | --user NAME]
  notify {"code", "content", "stored"}    stream {"code", "content"} to everybody
  fault {"function", "kind": "fail", "delay", "drop-before", "drop-after" or "cut", "code", "seconds"} of the next call
  advance {"seconds"}    disconnect    expire    outfit {"kind": "fresh" or "rich"}
  rivals {"strength": 0 to 2, or -1 for what their rank gives}    reset    calls
)";
// A name that isn't in this list is taken for a function of the server, so a new control does
// nothing under its own path until it is added here.
constexpr std::string_view controls[] = {"notify", "stream", "fault",  "advance", "disconnect",
                                         "expire", "outfit", "rivals", "reset",   "calls"};

// The body of a call. `payload` is JSON kept as text inside the JSON of the call, not an object
// nested in it.
struct Call {
    std::string user, name, payload;
    FIELDS(user, name, payload)
};

/// The player that last signed in under a profile.
std::string playerOf(const std::filesystem::path& folder) {
    // Opened on the profile's own folder, so that the preferences read below are those the game
    // has saved there.
    Application application({.dataFolder = folder});
    Entered here(&application);
    library().setSource(std::make_shared<FolderSource>("assets"));
    auto* connection = library().single<config::ProjectConfig>().connection();
    auto token = application.prefs().text(connection->sessionKey());
    if (token.empty()) throw std::runtime_error("nobody has signed in under this profile; name somebody by --user");
    // The token is stored encrypted; decrypted, it yields a session that names its user. The name
    // is returned as a string of its own and outlives this application.
    return net::Session::Restore(communication::Crypto::Decrypt(token), {})->userId;
}

// Returns the body of a successful answer and throws in all other cases, so callers needn't look
// at a status.
std::string ask(const server::LocalServer& server, const std::string& path, std::string body) {
    Application application;
    Entered here(&application);
    net::HttpRequest request{.method = "POST", .url = server.address().url + path, .body = std::move(body)};
    request.headers.set("Authorization", "Bearer " + server.controlKey());
    auto answer = net::sendHttp(std::move(request));
    while (!answer.IsFinished()) {
        // The answer arrives only while the application is stepped. A step of 0 lets no game time
        // pass.
        application.step(0);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    auto& outcome = answer.outcome();
    // Two kinds of failure: a request that got no answer raises its own error here, while an
    // answer that reports a failure has its body thrown as the message below.
    if (outcome->status != Outcome::Resolved) outcome->raise();
    if (!outcome->value->succeeded()) throw std::runtime_error(outcome->value->body);
    return outcome->value->body;
}

int run(int count, char** arguments) {
    std::vector<std::string> given;
    std::string user;
    auto folder = server::gamesFolder();
    auto profile = folder;
    // Options may stand before, between or after the other arguments. `++i` takes the option's
    // value along, so an option at the very end finds none and shows the usage. If an option is
    // repeated, the last one counts.
    for (int i = 1; i < count; ++i) {
        std::string argument = arguments[i];
        bool named = argument == "--profile" || argument == "--user";
        if (!named) given.push_back(std::move(argument));
        else if (++i == count) return fmt::print(stderr, "{}", usage), 2;
        else if (argument == "--user") user = arguments[i];
        else profile = folder / "profiles" / arguments[i];
    }
    if (given.empty() || given.size() > 2) return fmt::print(stderr, "{}", usage), 2;
    auto& name = given[0];
    auto payload = given.size() > 1 ? given[1] : "{}";

    // Made only after the arguments have been found good, so wrong usage never gets as far as the
    // server.
    server::LocalServer server(folder / "server");
    bool isControl = std::ranges::find(controls, name) != std::end(controls);
    if (!isControl) {
        // A user given by name wins; the profile is opened only when there is none.
        if (user.empty()) user = playerOf(profile);
        auto response = fromJson<wire::RpcResponse>(ask(server, "/control/call", toJson(Call{user, name, payload})));
        if (response.isError())
            throw std::runtime_error(fmt::format("refused with {}: {}", int(response.errorCode), response.statusText));
        fmt::print("{}\n", response.data);
        return 0;
    }
    // The values stay raw JSON, so they are passed on without this tool knowing their types.
    auto fields = fromJson<Map<std::string, RawJson>>(payload);
    bool concernsSomebody = name == "notify" || name == "disconnect" || name == "expire" || name == "outfit";
    // A "user" within the JSON comes before --user, and that before the profile. toJson adds the
    // quotes that a raw value needs: u1 becomes "u1".
    if (concernsSomebody && !fields.contains("user"))
        fields.set("user", {toJson(user.empty() ? playerOf(profile) : user)});
    fmt::print("{}\n", ask(server, "/control/" + name, toJson(fields)));
    return 0;
}

}

int main(int count, char** arguments) {
    try {
        return run(count, arguments);
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
