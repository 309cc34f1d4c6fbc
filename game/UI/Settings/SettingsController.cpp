/*
 * Connects the widgets of the settings panel with the settings subsystem. A control's Start first
 * hooks up its widget, then calls SettingsControl::Start, which shows the current value and
 * subscribes to OnSettingsChanged. From then on input goes to the subsystem, and what it reports
 * comes back through HandleSettingsChanged. That way back uses silent setters, or compares first,
 * so that showing a value isn't taken for new input.
 */
#include "game/UI/Settings/SettingsController.h"

#include "engine/base/Enums.h"
#include "game/Core/Config/GameServerAddress.h"

namespace tindlewick::settings {

COMPONENT(SettingsController, Component)
COMPONENT(SettingsControl, Component)
COMPONENT(AudioSlider, SettingsControl)
COMPONENT(QualitySlider, SettingsControl)
COMPONENT(ItemQualityToggle, SettingsControl)
COMPONENT(LocaleToggle, SettingsControl)
COMPONENT(LocalizationLocaleSelection, SettingsControl)
COMPONENT(NotificationSwitch, SettingsControl)

Task<> SettingsController::Start() {
    _slideIn->Show();
    co_return;
}

Task<> SettingsController::Close() {
    // Listeners hear of the closing before the panel slides out; the object is destroyed only
    // after that.
    OnClose();
    co_await _slideIn->Hide(false, false);
    Destroy(&object());
}

void SettingsController::OpenPrivacyPolicy() { config::OpenPage(_privacyPolicyUrl); }

Task<> SettingsControl::Start() {
    // Calls the derived class's override, so whatever that needs, such as the options of a
    // dropdown, must be in place before this Start is called.
    HandleSettingsChanged();
    _settingsSubsystem->OnSettingsChanged.add(this, &SettingsControl::HandleSettingsChanged);
    co_return;
}

// ---- sound
Task<> AudioSlider::Start() {
    _slider->setValueSilently(0);
    _slider->onValueChanged.add(this, [this](float value) { _settingsSubsystem->SetVolume(*_group, value, true); });
    return SettingsControl::Start();
}
void AudioSlider::HandleSettingsChanged() {
    auto groups = _settingsSubsystem->settings().Audio();
    // A group without an entry leaves the slider as it is, which at first is the 0 from Start.
    if (auto* group = groups.find(_group->name())) _slider->setValueSilently(group->volume);
}

// ---- graphics
Task<> QualitySlider::Start() {
    _slider->onValueChanged.add(this, [this](float value) {
        // The slider's value is cut to a whole number, and one that names no Quality is dropped.
        if (InBounds<Quality>(int(value))) _settingsSubsystem->SetQuality(Quality(int(value)), true);
    });
    return SettingsControl::Start();
}
void QualitySlider::HandleSettingsChanged() {
    const int quality = int(_settingsSubsystem->settings().quality());
    _slider->setValueSilently(float(quality));
    // Every name is styled again, which also takes the mark off the step chosen before.
    for (int i = 0; i < int(_names.size()); ++i) _names[i]->setStyle(i == quality ? "ChosenStep" : "Label");
}

// ---- items
Task<> ItemQualityToggle::Start() {
    _switch->onValueChanged.add(this, [this](bool on) { _settingsSubsystem->SetQualityInPercentEnabled(on); });
    return SettingsControl::Start();
}
void ItemQualityToggle::HandleSettingsChanged() {
    if (bool on = _settingsSubsystem->settings().ShowQualityInPercent(); on != _switch->isOn()) _switch->SetState(on);
}

// ---- the language
Task<> LocaleToggle::Start() {
    _toggle->onValueChanged.add(this, [this](bool on) {
        // Only the toggle that goes on writes; the one that goes off in its favour must not set
        // its own language.
        if (on) _settingsSubsystem->SetLocale(*_locale, true);
    });
    return SettingsControl::Start();
}
void LocaleToggle::HandleSettingsChanged() {
    auto& languages = localization::LocalizationSettings::Instance();
    _toggle->SetIsOnWithoutNotify(&languages.selectedLocale() == _locale.get());
}

static const std::vector<Asset<Locale>>& locales() { return localization::LocalizationSettings::Instance().locales(); }

Task<> LocalizationLocaleSelection::Start() {
    std::vector<std::string> names;
    // The options follow the order of locales(), so an index in the dropdown is also an index
    // there; SetLocale and HandleSettingsChanged both rely on it.
    for (auto& locale : locales()) names.push_back(locale->name());
    _dropdown->setOptions(std::move(names));
    _dropdown->onValueChanged.add(this, &LocalizationLocaleSelection::SetLocale);
    return SettingsControl::Start();
}
void LocalizationLocaleSelection::HandleSettingsChanged() {
    auto& selected = localization::LocalizationSettings::Instance().selectedLocale();
    for (int i = 0; i < int(locales().size()); ++i)
        if (locales()[std::size_t(i)].get() == &selected) _dropdown->setValueSilently(i);
}
void LocalizationLocaleSelection::SetLocale(int index) {
    _settingsSubsystem->SetLocale(*locales()[std::size_t(index)], true);
}

// ---- reminders
Task<> NotificationSwitch::Start() {
    _switch->onValueChanged.add(this, &NotificationSwitch::HandleValueChanged);
    return SettingsControl::Start();
}

void NotificationSwitch::HandleSettingsChanged() {
    auto isEnabled = [this](auto type) { return _settingsSubsystem->settings().IsNotificationTypeEnabled(type); };
    // The master counts as on as soon as a single kind is enabled, even if all the others are off.
    const bool on = _isMaster ? std::ranges::any_of(ToList<LocalNotificationType>(), isEnabled) : isEnabled(_type);
    if (on && _isMaster) {
        std::vector<std::pair<LocalNotificationType, bool>> hidden;
        // Kinds without a switch of their own can't be turned on by hand, so they follow a master
        // that is on.
        for (auto type : _hiddenTypes) hidden.push_back({type, true});
        _settingsSubsystem->SetNotificationsEnabled(hidden, true);
    }
    // SetState is called only for a real difference, so a report that brings nothing new leaves
    // the switch alone.
    if (on != _switch->isOn()) _switch->SetState(on);
}

void NotificationSwitch::HandleValueChanged(bool on) {
    if (!_isMaster) return _settingsSubsystem->SetNotificationEnabled(_type, on);
    std::vector<std::pair<LocalNotificationType, bool>> all;
    // The master gives every kind the same value, hidden ones included, and hands them over in one
    // call; _type plays no part here.
    for (auto type : ToList<LocalNotificationType>()) all.push_back({type, on});
    _settingsSubsystem->SetNotificationsEnabled(all, false);
}

}
