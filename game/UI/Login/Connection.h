#pragma once

#include "engine/widgets/Canvas.h"
#include "engine/widgets/Dropdown.h"
#include "engine/widgets/Image.h"
#include "game/Core/Config/ProjectConfig.h"

namespace tindlewick::login {

/// A dot whose colour tells how quickly the game server answers.
class Ping : public Component {
    Task<> Start() override;
    void LateUpdate() override;
    void HandleEnvironmentChanged();
    Task<> Measure();
    void FadeTo(Color color) { _dot->tweenColor(color, _colorFadeDuration).ease(_colorFadeEasing); }
    Color ColorFor(int milliseconds) const;

    Asset<config::ProjectConfig> _projectConfig;
    Ref<Image> _dot;
    float _startPingUpdateDelay = 1, _pingInterval = 10, _pingTimeout = 2;    // seconds
    Color _defaultColor{1, 0, 0, 1};                                          // slow, or no answer
    Map<int, Color> _thresholdColors{
        {100, {0, 1, 0, 1}}, {200, {1, 235 / 255.f, 4 / 255.f, 1}}, {300, {1, 0.5f, 0, 1}}};    // below so many ms
    float _colorFadeDuration = 0.25f;
    Ease _colorFadeEasing = Ease::Linear;
    FIELDS(_projectConfig, _dot, _startPingUpdateDelay, _pingInterval, _pingTimeout, _defaultColor, _thresholdColors,
           _colorFadeDuration, _colorFadeEasing)

    float _timer = 0;
};

/// Writes which build this is into the label beside it.
class Version : public Component {
    void Created() override;
    Asset<config::ProjectConfig> _projectConfig;
    FIELDS(_projectConfig)
};

/// Tells which server environment the game talks to. Who clicks on it often enough may choose another one.
class ConnectionSwitcher : public Component {
public:
    void HandleTextClick();
    void HandleStart();    ///< the player begins: too late to choose

private:
    Task<> Start() override;
    void FillOptions();
    void HandleDropdownChanged(int index);
    void HandleEnvironmentChanged(config::Environment environment);
    std::string NameOf(config::Environment environment) const;

    Asset<config::ProjectConfig> _projectConfig;
    Ref<OpacityGroup> _dropdownGroup, _textGroup;
    Ref<Dropdown> _dropdown;
    Ref<StringLocalizationEvent> _text;
    Map<config::Environment, std::string> _optionNames;
    LocalizedString _connectionText;
    int _clickCounterThreshold = 20;
    float _groupFadeDuration = 0.25f;
    Ease _groupFadeEase = Ease::Linear;
    FIELDS(_projectConfig, _dropdownGroup, _textGroup, _dropdown, _text, _optionNames, _connectionText,
           _clickCounterThreshold, _groupFadeDuration, _groupFadeEase)
    OPERATIONS(HandleTextClick, HandleStart)

    int _clickCounter = 0;
    bool _started = false, _debug = false;
};

}
