/*
 * Answers which environment, server, version and platform this build has. The environment decides
 * which ConnectionConfig is in use; the platform is asked of the application each time.
 */
#include "game/Core/Config/ProjectConfig.h"
#include "engine/base/Enums.h"
#include "engine/net/HttpClient.h"

#include <regex>

namespace tindlewick::config {

DATA_ASSET(ProjectConfig, SingleAsset)

Environment ProjectConfig::environment() const {
    return _environmentOverride == Environment::None ? Environment::Production : _environmentOverride;
}

std::string ProjectConfig::environmentString() const {
    std::string name(nameOf(environment()));
    for (auto& c : name) c = char(std::tolower(c));
    return name;
}

// Null when the environment has no entry, so callers have to check.
ConnectionConfig* ProjectConfig::connection() const {
    auto* found = _connectionConfigurations.find(environment());
    return found ? found->get() : nullptr;
}

void ProjectConfig::ChangeEnvironment(Environment environment) {
    // Set before the event, so that listeners who ask for environment() or connection() get the
    // new one.
    _environmentOverride = environment;
    OnEnvironmentChanged(environment);
}

void ProjectConfig::UseServer(const std::string& address, const std::string& serverKey, const std::string& httpKey) {
    auto endpoint = net::Endpoint::parse(address);
    // Every environment gets the same endpoint, so a later ChangeEnvironment still leads to the
    // given server.
    for (auto& [environment, connection] : _connectionConfigurations)
        connection->UseOnly({"given", endpoint.scheme, endpoint.host, endpoint.port}, serverKey, httpKey);
}

wire::Version ProjectConfig::Version() { return ReadVersion(Application::current().settings().version); }

// Also reads "1.4.*", and servers know the versions that it made of less regular texts.
wire::Version ProjectConfig::ReadVersion(const std::string& text) {
    // The separators are optional and can be any character.
    static const std::regex pattern(R"(^(\d+).?(\d+).?(\*|\d+))");
    std::smatch match;
    std::vector<int> numbers;
    std::regex_search(text, match, pattern);
    // The first group is the whole match. For "1.4.2" its dots keep it out, which leaves 1, 4, 2;
    // "1.4.*" gives 1, 4. A text without separators passes whole as well: "123" gives 123, 1, 2,
    // 3. Ten digits or more are skipped, as they could overflow an int, and a text that doesn't
    // match gives no numbers.
    for (auto& group : match)
        if (auto digits = group.str(); digits.find_first_not_of("0123456789") == digits.npos && digits.size() < 10)
            numbers.push_back(std::stoi(digits));
    return wire::Version(numbers);
}

bool ProjectConfig::isAndroid() const { return Application::current().platform().kind() == Platform::Kind::Android; }
bool ProjectConfig::isIOS() const { return Application::current().platform().kind() == Platform::Kind::Ios; }
bool ProjectConfig::isDesktop() const { return !isAndroid() && !isIOS(); }

Vendor ProjectConfig::vendor() const {
    // An Android app that came from elsewhere has no vendor.
    if (isAndroid() && Application::current().platform().installer() == "com.android.vending")
        return Vendor::GooglePlay;
    return isIOS() ? Vendor::AppStore : Vendor::None;
}

}
