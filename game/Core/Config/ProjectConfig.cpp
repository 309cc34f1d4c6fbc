#include "game/Core/Config/ProjectConfig.h"

#include "engine/base/Enums.h"

#include <regex>

namespace tindlewick::config {

DATA_ASSET(ProjectConfig, SingleAsset)

Environment ProjectConfig::environment() const {
    return _environmentOverride == Environment::None ? Environment::Production : _environmentOverride;
}

std::string ProjectConfig::EnvironmentString() const {
    std::string text(nameOf(environment()));
    if (!text.empty()) text[0] = char(text[0] | 0x20);
    return text;
}

void ProjectConfig::ChangeEnvironment(Environment environment) {
    _environmentOverride = environment;
    OnEnvironmentChanged(environment);
}

wire::Version readVersion(const std::string& text) {
    static const std::regex pattern(R"(^(\d+).?(\d+).?(\*|\d+))");
    std::smatch match;
    std::vector<int> numbers;
    if (std::regex_search(text, match, pattern))
        for (std::size_t i = 1; i < match.size(); ++i)
            if (match[i].length() < 10 && match[i] != "*") numbers.push_back(std::stoi(match[i]));
    return wire::Version(numbers);
}
wire::Version ProjectConfig::version() { return readVersion(Application::current().settings().version); }

bool ProjectConfig::IsAndroid() { return Application::current().platform().kind() == Platform::Kind::Android; }
bool ProjectConfig::IsIOS() { return Application::current().platform().kind() == Platform::Kind::Ios; }
bool ProjectConfig::IsDesktop() { return Application::current().platform().kind() == Platform::Kind::Desktop; }

Vendor ProjectConfig::vendor() {
    if (IsAndroid() && Application::current().platform().installer() == "com.android.vending")
        return Vendor::GooglePlay;
    return IsIOS() ? Vendor::AppStore : Vendor::None;
}

}
