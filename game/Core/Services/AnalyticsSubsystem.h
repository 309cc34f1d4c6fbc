/*
 * Declares the reporting subsystem and the small types it works with. Callers report through the
 * AnalyticsSink overrides or through the money methods, which end in LogEvent. From there the
 * private helpers take a Provider that picks both the service and its cache, so one service may be
 * ready while the other still waits. ClearCache empties the caches once Firebase has settled.
 */
#pragma once

#include "engine/services/AnalyticsClient.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Player/AnalyticsNames.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Core/Settings/SettingsSubsystem.h"

namespace tindlewick::analytics {

// The values index _caches, so they have to stay 0 and 1, and a third provider needs a larger
// array.
ENUM(Provider, std::int32_t, Google = 0, Amplitude)

struct ReportedItem {
    // Its enumerator's name becomes the item id in the reports.
    items::NftType type{};
    // Resolved in _locale and not in the player's language, so that an item has one name in the
    // reports.
    LocalizedString name;
};

/// Hands all that the game reports to two services outside, and keeps the first of it until they are ready. Adds what
/// concerns the application itself: pauses, its end, logouts and lost connections.
class AnalyticsSubsystem : public ScriptableObjectSubsystem, public AnalyticsSink {
public:
    void LogEvent(const std::string& eventName, const std::vector<Param>& params) override;
    void SetUserProperty(const std::string& propertyName, const std::string& propertyValue) override;
    void SetUserId(const std::string& id) override;

    // Money is told only while the cloud services are there.
    void LogEarnVirtualCurrencyEvent(const BigInteger& amount, std::vector<Param> additionalParams = {});
    // The int amount is premium currency and is reported as it is; the BigInteger overloads take
    // token amounts, which shown() scales first.
    void LogSpendVirtualCurrencyEvent(int amount, const std::string& name, std::vector<Param> additionalParams = {});
    void LogSpendVirtualCurrencyEvent(const BigInteger& amount, const ReportedItem& item,
                                      std::vector<Param> additionalParams = {});
    void LogOfferCreatedEvent(const BigInteger& amount, const ReportedItem& item,
                              std::vector<Param> additionalParams = {});
    void LogViewItemEvent(const ReportedItem& item, std::vector<Param> additionalParams = {});
    const localization::Locale* locale() const { return _locale.get(); }    ///< in which items are named there

    void ClearCache();    ///< tells both what was kept for them

    void Setup() override;
    void Start() override { HandleSettingsChanged(); }    // they have been read by now
    void OnApplicationStateChanged(bool paused) override;
    void Dispose() override;

private:
    // What waits for one service. Properties hold one value per name, events keep the order in
    // which they came.
    struct Cache {
        Map<std::string, std::string> properties;
        std::vector<std::pair<std::string, std::vector<Param>>> events;
    };
    Task<> InitGoogle();
    void InitAmplitude();
    services::AnalyticsClient* client(Provider provider) const;    // none: not ready
    void report(Provider provider, const std::string& eventName, const std::vector<Param>& params);
    void setProperty(Provider provider, const std::string& name, const std::string& value);
    void clearCache(Provider provider);
    void LogMoney(const std::string& eventName, std::vector<Param> params, const std::vector<Param>& additionalParams);
    double shown(const BigInteger& tokens) const;
    std::vector<Param> soldFor(const BigInteger& amount, const ReportedItem& item) const;
    std::string nameOf(const ReportedItem& item) const { return item.name.GetValue(_locale.get()); }
    bool IsEventBlacklisted(const std::string& eventName) const;
    void HandleApplicationQuitting();
    void HandleUserLoggedIn();
    void HandleUserLoggedOut();
    void HandleDisconnect(bool manual);
    void HandleReconnect();
    void HandleSettingsChanged();

    Asset<config::ProjectConfig> _projectConfig;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<settings::SettingsSubsystem> _settingsSubsystem;
    Asset<events::EventHub> _eventHub;
    // Counted for each provider by itself; properties don't count.
    std::int32_t _maxEventsCache = 30;
    Asset<localization::Locale> _locale;
    std::string _amplitudeApiKey;
    FIELDS(_projectConfig, _configSubsystem, _communicationSubsystem, _profileSubsystem, _settingsSubsystem, _eventHub,
           _maxEventsCache, _locale, _amplitudeApiKey)

    Cache _caches[2];
    // Not owned: the application holds the service. Null until InitAmplitude has started it, and
    // it stays null where Amplitude isn't offered.
    services::AnalyticsClient* _amplitude = nullptr;
    double _activeStartTime = 0, _pauseStartTime = 0, _disconnectStartTime = 0;    // on the steady clock
    // Stays true after the first Setup, as Dispose doesn't take the shutdown handler back.
    bool _hearsTheEnd = false;
    // Holds the subscriptions made in Setup; Dispose and the next Setup end them.
    Scope _listening;
    Latest _starting;
};

}
