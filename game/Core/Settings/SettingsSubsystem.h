#pragma once

#include "engine/audio/AudioMixer.h"
#include "engine/graphics/World.h"
#include "engine/localization/LocalizationSettings.h"
#include "engine/scene/Subsystem.h"

namespace tindlewick::settings {

using localization::Locale;

/// What the device may remind the player of while the game is closed.
ENUM(LocalNotificationType, std::int32_t, UnclaimedQuests = 100, Comeback7d, Comeback30d, QuestsRefreshed, SeasonEnded,
     UnfinishedQuests)

struct AudioGroup {
    std::string name;
    float volume = 1;    ///< 0 to 1
    FIELDS((name, as("Name")), (volume, as("Volume")))
};

/// All that the player sets, as it is stored.
class Settings {
public:
    bool Valid() const { return _audioGroups.has_value(); }
    Map<std::string, AudioGroup> Audio() const;    ///< by name; the last of two counts
    bool ShowQualityInPercent() const { return _showQualityInPercent; }
    bool ShowBloodEffects() const { return _showBloodEffects; }
    Quality quality() const { return _quality; }
    void setQuality(Quality quality) { _quality = quality; }

    void SetNotificationEnabled(LocalNotificationType type, bool enabled) { _notificationsEnabled.set(type, enabled); }
    void SetQualityInPercentEnabled(bool enabled) { _showQualityInPercent = enabled; }
    void SetAudioGroupVolume(const std::string& name, float volume);
    bool IsAudioGroupEnabled(const AudioMixerGroup& mixerGroup) const;
    bool IsNotificationTypeEnabled(LocalNotificationType type) const;    ///< one that was never set is

private:
    std::optional<std::vector<AudioGroup>> _audioGroups;
    Map<LocalNotificationType, bool> _notificationsEnabled;
    bool _showQualityInPercent = false;
    Quality _quality = Quality::High;
    bool _showBloodEffects = false;
    bool _valid = true;    // only written, for who reads the text
    FIELDS((_audioGroups, as("_audioGroups")), (_notificationsEnabled, as("_notificationsEnabled")),
           (_showQualityInPercent, as("_showQualityInPercent")), (_quality, as("_quality")),
           (_showBloodEffects, as("_showBloodEffects")), (_valid, as("Valid")))
};

/// Applies what the player sets, at once and with every start, and keeps it on the device.
class SettingsSubsystem : public ScriptableObjectSubsystem {
public:
    const settings::Settings& settings() const { return _settings ? *_settings : _defaults; }
    Event<> OnSettingsChanged;

    void SetLocale(Locale& locale, bool persist);
    void SetVolume(const AudioMixerGroup& mixerGroup, float volume, bool persist);
    void SetQuality(Quality quality, bool persist);
    void SetNotificationEnabled(LocalNotificationType type, bool enabled);
    void SetNotificationsEnabled(const std::vector<std::pair<LocalNotificationType, bool>>& values, bool omitEvent);
    void SetQualityInPercentEnabled(bool enabled);
    static std::string GroupVolumeParameter(const AudioMixerGroup& mixerGroup) { return mixerGroup.name() + "Volume"; }

    void Start() override;
    void OnApplicationLowMemory() override;
    void Dispose() override;

private:
    void Load();
    void Save();
    void keep(bool persist);

    settings::Settings _defaults;
    Asset<AudioMixer> _audioMixer;
    FIELDS(_defaults, _audioMixer)

    std::optional<settings::Settings> _settings;
};

/// The player's language, or else the device's. The service does it when it starts; the very first screen is earlier.
void SpeakChosenLanguage();

/// Casts shadows only at the qualities that a designer chose.
class DynamicShadowCaster : public Component {
    Task<> Start() override;
    void Apply();
    Asset<SettingsSubsystem> _settingsSubsystem;
    std::vector<Ref<Renderer>> _renderers;
    Map<Quality, bool> _flags{{Quality::High, true}, {Quality::Medium, false}, {Quality::Low, false}};
    FIELDS(_settingsSubsystem, _renderers, _flags)
};

}
