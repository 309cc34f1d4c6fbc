/*
 * Keeps the player's settings as JSON in the prefs and applies them to the audio mixer, the world
 * and the language. Start loads the record and applies it without storing it again. A setter that
 * persists applies the value, changes _settings and calls keep, which stores the text, puts off
 * the write to disk and raises OnSettingsChanged. DynamicShadowCaster follows that event to fit
 * its shadows to the quality.
 */
#include "game/Core/Settings/SettingsSubsystem.h"

#include "engine/base/Json.h"
#include "engine/scene/Catalog.h"

#include <cmath>

namespace tindlewick::settings {

DATA_ASSET(SettingsSubsystem, ScriptableObjectSubsystem)
COMPONENT(DynamicShadowCaster, Component)

static constexpr auto prefsKey = "settings", languageKey = "language";

static void speak(Locale& locale) {
    Application::current().setCulture(locale.culture());
    localization::LocalizationSettings::Instance().setSelectedLocale(locale);
}

// ---- the record
Map<std::string, AudioGroup> Settings::Audio() const {
    Map<std::string, AudioGroup> groups;
    if (_audioGroups)
        for (auto& group : *_audioGroups) groups.set(group.name, group);
    return groups;
}

void Settings::SetAudioGroupVolume(const std::string& name, float volume) {
    if (!_audioGroups) _audioGroups.emplace();
    // The old entry goes first, so a name stands in the list once at most.
    std::erase_if(*_audioGroups, [&](auto& group) { return group.name == name; });
    _audioGroups->push_back({name, volume});
}

bool Settings::IsAudioGroupEnabled(const AudioMixerGroup& mixerGroup) const {
    constexpr double silent = 0.0001;
    auto groups = Audio();
    auto* found = groups.find(mixerGroup.name());
    // A volume of 0.0001 is -80 decibels in SetVolume's formula, and from there down a group
    // counts as off. So does one that has no entry, whereas a notification type without an entry
    // counts as on.
    return found && double(found->volume) > silent;
}

bool Settings::IsNotificationTypeEnabled(LocalNotificationType type) const {
    auto* found = _notificationsEnabled.find(type);
    return !found || *found;
}

// ---- the service
void SpeakChosenLanguage() {
    auto& application = Application::current();
    auto& languages = localization::LocalizationSettings::Instance();
    auto chosen = application.prefs().text(languageKey);
    // Without a choice the first two letters of the culture decide, so "de-AT" looks for "de". If
    // no such locale is found, the selected one stays.
    auto* locale = languages.findLocale(chosen.empty() ? application.settings().culture.substr(0, 2) : chosen);
    speak(locale ? *locale : languages.selectedLocale());
}

void SettingsSubsystem::Start() {
    ScriptableObjectSubsystem::Start();
    Application::current().platform().keepAwake(true);
    Load();

    SpeakChosenLanguage();
    // The values come from the record just loaded, so persist is false: nothing is stored again
    // and no event is raised.
    for (auto& [name, group] : settings().Audio())
        if (auto groups = _audioMixer->FindMatchingGroups(name); !groups.empty())
            SetVolume(*groups[0], group.volume, false);
    SetQuality(settings().quality(), false);
}

void SettingsSubsystem::Load() {
    auto stored = Application::current().prefs().text(prefsKey);
    // The defaults stand first, and the stored text takes their place once it has been read in
    // full and found Valid.
    _settings = _defaults;
    if (!stored.empty())
        guarded([&] {
            if (auto read = fromJson<settings::Settings>(stored); read.Valid()) _settings = read;
        });
    Save();
}

void SettingsSubsystem::Save() {
    // This changes the text in the prefs; the write to disk is left to WriteLater.
    if (_settings) Application::current().prefs().setText(prefsKey, toJson(*_settings));
}

// A slider changes with every frame, and none of them should wait for the disk.
static Task<> WriteLater() {
    // A type of its own gives the application one shared Writing, so calls from any setter replace
    // each other's wait.
    struct Writing {
        Latest newest;
    };
    constexpr int untilItRests = 500;
    co_await Application::current().get<Writing>().newest.newest();
    // The write comes when the changes have rested: with changes at 0, 100 and 200 milliseconds
    // there is one write, at about 700.
    co_await Delay(untilItRests);
    Application::current().prefs().save();
}

void SettingsSubsystem::keep(bool persist) {
    // A change that isn't persisted raises no event either, so listeners such as
    // DynamicShadowCaster don't hear of it.
    if (!persist || !_settings) return;
    Save();
    WriteLater().forget();
    OnSettingsChanged();
}

void SettingsSubsystem::SetLocale(Locale& locale, bool persist) {
    speak(locale);
    // The language has a key of its own outside the record, which lets SpeakChosenLanguage read it
    // without loading the settings.
    if (persist) Application::current().prefs().setText(languageKey, locale.id());
    keep(persist);
}

void SettingsSubsystem::SetVolume(const AudioMixerGroup& mixerGroup, float volume, bool persist) {
    // Turns a linear volume into decibels: 1 gives 0, 0.5 about -6 and 0.1 gives -20. A finite
    // result needs a volume above 0.
    _audioMixer->SetFloat(GroupVolumeParameter(mixerGroup), 20 * std::log10(volume));
    if (persist && _settings) _settings->SetAudioGroupVolume(mixerGroup.name(), volume);
    keep(persist);
}

void SettingsSubsystem::SetQuality(Quality quality, bool persist) {
    Application::current().get<World>().quality = quality;
    if (persist && _settings) _settings->setQuality(quality);
    keep(persist);
}

void SettingsSubsystem::SetNotificationEnabled(LocalNotificationType type, bool enabled) {
    SetNotificationsEnabled({{type, enabled}}, false);
}
void SettingsSubsystem::SetNotificationsEnabled(const std::vector<std::pair<LocalNotificationType, bool>>& values,
                                                bool omitEvent) {
    for (auto& [type, enabled] : values) _settings->SetNotificationEnabled(type, enabled);
    // Leaving out the event also leaves out the delayed write to disk; the text in the prefs is up
    // to date either way.
    if (omitEvent) Save();
    else keep(true);
}
void SettingsSubsystem::SetQualityInPercentEnabled(bool enabled) {
    _settings->SetQualityInPercentEnabled(enabled);
    keep(true);
}

void SettingsSubsystem::OnApplicationLowMemory() {
    ScriptableObjectSubsystem::OnApplicationLowMemory();
    // Each warning goes one step down, from High to Medium and from anything else to Low. The
    // lower quality is persisted, so it also holds after a restart.
    SetQuality(settings().quality() == Quality::High ? Quality::Medium : Quality::Low, true);
    UnloadUnusedAssets();
}

void SettingsSubsystem::Dispose() {
    ScriptableObjectSubsystem::Dispose();
    Save();
}

// ---- shadows
Task<> DynamicShadowCaster::Start() {
    if (!_settingsSubsystem->Running()) co_return;
    // The event tells of later changes alone, so the present quality is applied once by hand.
    Apply();
    _settingsSubsystem->OnSettingsChanged.add(this, &DynamicShadowCaster::Apply);
}

void DynamicShadowCaster::Apply() {
    // A quality without an entry in _flags casts no shadows.
    auto* casts = _flags.find(_settingsSubsystem->settings().quality());
    for (auto& renderer : _renderers)
        if (renderer) renderer->setCastsShadow(casts && *casts);
}

}
