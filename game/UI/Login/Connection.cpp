/*
 * Feeds three small displays from the project configuration: a dot coloured by the server's answer
 * time, a label with the build, and an environment label that can give way to a dropdown. A choice
 * in the dropdown goes to ChangeEnvironment; the dot and the label learn of it through
 * OnEnvironmentChanged, not from the dropdown itself.
 */
#include "game/UI/Login/Connection.h"

#include "engine/base/Enums.h"

namespace tindlewick::login {

COMPONENT(Ping, Component)
COMPONENT(Version, Component)
COMPONENT(ConnectionSwitcher, Component)

using config::Environment;

// ---- the dot
Task<> Ping::Start() {
    co_await scope.join();
    _projectConfig->OnEnvironmentChanged.add(this, [this](Environment) { HandleEnvironmentChanged(); });
    FadeTo(ColorFor(0));
    co_await Delay(int(_startPingUpdateDelay * 1000));
    Measure().forget();
}

void Ping::LateUpdate() {
    _timer += Application::current().deltaTime();
    // The interval, 10 s by default, is longer than the 2 s timeout, so one timed measurement ends
    // before the next begins.
    if (_timer < _pingInterval) return;
    _timer = 0;
    Measure().forget();
}

void Ping::HandleEnvironmentChanged() {
    _timer = 0;
    Measure().forget();
}

Task<> Ping::Measure() {
    co_await scope.join();
    // Starts from the colour for no answer, so a missing connection, a failed ping and a timeout
    // all end there without a branch of their own.
    auto color = _defaultColor;
    if (auto* connection = _projectConfig->connection()) {
        auto ping = connection->GetPing();
        auto ended = All({ping});    // a failure too
        co_await Race({ended, Delay(int(_pingTimeout * 1000))});
        if (ping.IsFinished() && ping.outcome()->status == Outcome::Resolved) color = ColorFor(co_await ping);
    }
    FadeTo(color);
}

Color Ping::ColorFor(int milliseconds) const {
    // The first threshold above the time wins, so the entries have to come in rising order. With
    // the defaults, 150 ms fails 100 and takes the colour of 200; 300 ms is below none and gets
    // the default.
    for (auto& [threshold, color] : _thresholdColors)
        if (milliseconds < threshold) return color;
    return _defaultColor;
}

// ---- the build
void Version::Created() {
    // Empty parts leave out their punctuation too: version 1.4, hash abc and build 77 give
    // "1.4.abc (77)", without a hash "1.4 (77)".
    auto text = Application::current().settings().version;
    if (auto& hash = _projectConfig->buildHash(); !hash.empty()) text += "." + hash;
    if (auto& build = _projectConfig->buildVersion(); !build.empty()) text += " (" + build + ")";
    find<Text>()->setText(text);
}

// ---- the environment
Task<> ConnectionSwitcher::Start() {
    _projectConfig->ChangeEnvironment(Environment::Production);
    FillOptions();
    HandleEnvironmentChanged(_projectConfig->environment());
    _projectConfig->OnEnvironmentChanged.add(this, &ConnectionSwitcher::HandleEnvironmentChanged);
    _dropdown->onValueChanged.add(this, &ConnectionSwitcher::HandleDropdownChanged);
    co_return;
}

std::string ConnectionSwitcher::NameOf(Environment environment) const {
    auto* name = _optionNames.find(environment);
    return name ? *name : "Unknown";
}

void ConnectionSwitcher::FillOptions() {
    std::vector<std::string> names;
    int selected = -1;
    for (auto environment : ToList<Environment>()) {
        if (environment == Environment::None || (!_debug && environment != Environment::Production)) continue;
        // Taken before the push, the size is the index this name will get. It stays -1 if the
        // current environment is not listed.
        if (environment == _projectConfig->environment()) selected = int(names.size());
        names.push_back(NameOf(environment));
    }
    _dropdown->setOptions(std::move(names));
    _dropdown->setValueSilently(selected);
}

void ConnectionSwitcher::HandleDropdownChanged(int index) {
    auto& name = _dropdown->options()[std::size_t(index)];
    // Hidden environments shift the indices, so an option is traced back by its name; names in
    // _optionNames must therefore differ.
    auto found = std::ranges::find_if(_optionNames, [&](auto& option) { return option.second == name; });
    _projectConfig->ChangeEnvironment(found != _optionNames.end() ? found->first : Environment::None);
}

void ConnectionSwitcher::HandleEnvironmentChanged(Environment environment) {
    _text->SetSubstitution("{env}", NameOf(environment));
    _text->SetRef(_connectionText);
}

void ConnectionSwitcher::HandleTextClick() {
    _textGroup->setAlpha(0.5f);    // it has been felt
    _textGroup->tweenAlpha(1, _groupFadeDuration);
    if (_started || _debug) return;
    ++_clickCounter;
    logInformation("{} more click until connection selection mode", _clickCounterThreshold - _clickCounter);
    if (_clickCounter < _clickCounterThreshold) return;
    // Has to be set before FillOptions, which otherwise lists Production alone.
    _debug = true;
    FillOptions();
    SetActiveSafe(&_textGroup->object(), false);
    SetActiveSafe(&_dropdownGroup->object(), true);
}

void ConnectionSwitcher::HandleStart() {
    _started = true;
    // An active label means that the dropdown was never opened, so there is nothing to swap back.
    if (_textGroup->object().isActive()) return;
    SetActiveSafe(&_dropdownGroup->object(), false);
    SetActiveSafe(&_textGroup->object(), true);
    _textGroup->setAlpha(0);
    _textGroup->tweenAlpha(1, _groupFadeDuration).ease(_groupFadeEase);
}

}
