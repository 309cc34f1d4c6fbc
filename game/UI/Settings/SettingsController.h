#pragma once

#include "engine/widgets/Dropdown.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Toggle.h"
#include "game/Core/Settings/SettingsSubsystem.h"
#include "game/Kit/SlideIns/SlideIn.h"
#include "game/Kit/Switch.h"

// The settings panel. Each control reads the record, writes every change back through the service, and shows what it
// then says: two controls of one setting stay in step.
namespace tindlewick::settings {

class SettingsController : public Component {
public:
    Event<> OnClose;
    Task<> Close();
    void OpenPrivacyPolicy();

private:
    Task<> Start() override;
    Ref<slideins::SlideIn> _slideIn;
    std::string _privacyPolicyUrl;
    FIELDS(_slideIn, _privacyPolicyUrl)
    OPERATIONS(Close, OpenPrivacyPolicy)
};

class SettingsControl : public Component {
protected:
    Task<> Start() override;
    virtual void HandleSettingsChanged() = 0;
    Asset<SettingsSubsystem> _settingsSubsystem;
    FIELDS(_settingsSubsystem)
};

class AudioSlider : public SettingsControl {
    Task<> Start() override;
    void HandleSettingsChanged() override;
    Ref<Slider> _slider;
    Asset<AudioMixerGroup> _group;
    FIELDS(_slider, _group)
};

class QualitySlider : public SettingsControl {
    Task<> Start() override;
    void HandleSettingsChanged() override;
    Ref<Slider> _slider;
    std::vector<Ref<Text>> _names;    // of the steps: the chosen one is lit
    FIELDS(_slider, _names)
};

class ItemQualityToggle : public SettingsControl {
    Task<> Start() override;
    void HandleSettingsChanged() override;
    Ref<Switch> _switch;
    FIELDS(_switch)
};

class LocaleToggle : public SettingsControl {
    Task<> Start() override;
    void HandleSettingsChanged() override;
    Ref<Toggle> _toggle;
    Asset<Locale> _locale;
    FIELDS(_toggle, _locale)
};

/// Every language, for who can't read the one that the device speaks.
class LocalizationLocaleSelection : public SettingsControl {
    Task<> Start() override;
    void HandleSettingsChanged() override;
    void SetLocale(int index);
    Ref<Dropdown> _dropdown;
    FIELDS(_dropdown)
};

class NotificationSwitch : public SettingsControl {
    Task<> Start() override;
    void HandleSettingsChanged() override;
    void HandleValueChanged(bool on);
    Ref<Switch> _switch;
    bool _isMaster = false;                             // for all kinds at once
    std::vector<LocalNotificationType> _hiddenTypes;    // that have no switch of their own
    LocalNotificationType _type = LocalNotificationType::UnclaimedQuests;
    FIELDS(_switch, _isMaster, _hiddenTypes, _type)
};

}
