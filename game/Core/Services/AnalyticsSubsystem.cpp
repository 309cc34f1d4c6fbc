/*
 * Passes the game's events, user properties and user id on to Firebase Analytics and Amplitude.
 * LogEvent and SetUserProperty go through a helper once per service, which speaks to the service
 * if client() returns it and otherwise keeps the report in that service's cache. Setup starts
 * Amplitude at once, while Google waits until Firebase has settled; after that wait ClearCache
 * replays or drops both caches. The money events are built on LogEvent, and the handlers at the
 * end turn pauses, logouts, lost connections and settings into reports.
 */
#include "game/Core/Services/AnalyticsSubsystem.h"

#include "engine/base/Enums.h"
#include "engine/base/Numbers.h"
#include "game/Core/Services/InitializationSubsystem.h"

#include <cmath>

namespace tindlewick::analytics {

DATA_ASSET(AnalyticsSubsystem, ScriptableObjectSubsystem)

using subsystem::FirebaseStatus, subsystem::InitializationSubsystem;

namespace {
double now() { return Application::current().clock().steadySeconds(); }

services::EventParameters ordered(const std::vector<Param>& params) {
    services::EventParameters all;
    for (auto& [name, value] : params) all.emplace_back(name, value);
    return all;
}

// Compares a parameter with those before it, so the second of two equal names throws. report calls
// this inside guarded and after Google's turn, so a repeated name costs the event at Amplitude but
// not at Google.
services::EventParameters byName(const std::vector<Param>& params) {
    auto all = ordered(params);
    for (auto param = all.begin(); param != all.end(); ++param)
        if (std::any_of(all.begin(), param, [&](auto& other) { return other.first == param->first; }))
            throw std::invalid_argument(fmt::format("two parameters of an event are named '{}'", param->first));
    return all;
}
}

void AnalyticsSubsystem::Setup() {
    ScriptableObjectSubsystem::Setup();
    auto& application = Application::current();
    // The aliasing constructor with an empty owner gives a pointer that never deletes this object,
    // so the sink must not be used after the subsystem is gone.
    application.set<AnalyticsSink>(std::shared_ptr<AnalyticsSink>(std::shared_ptr<void>(), this));    // the library's
    _activeStartTime = now();
    // exchange returns the old flag, so the shutdown handler is registered once even if Setup runs
    // again.
    if (!std::exchange(_hearsTheEnd, true)) application.atShutDown([this] { HandleApplicationQuitting(); });

    auto& server = _communicationSubsystem->nakama();
    _listening.end();
    _listening.on(_eventHub->OnUserLoggedIn, this, &AnalyticsSubsystem::HandleUserLoggedIn);
    _listening.on(_eventHub->OnUserLoggedOut, this, &AnalyticsSubsystem::HandleUserLoggedOut);
    _listening.on(server.OnDisconnect, this, &AnalyticsSubsystem::HandleDisconnect);
    _listening.on(server.OnReconnect, this, &AnalyticsSubsystem::HandleReconnect);
    _listening.on(_settingsSubsystem->OnSettingsChanged, this, &AnalyticsSubsystem::HandleSettingsChanged);

    InitAmplitude();
    InitGoogle().forget();
}

void AnalyticsSubsystem::Dispose() {
    ScriptableObjectSubsystem::Dispose();
    _listening.end();
    _starting.end();
}

void AnalyticsSubsystem::InitAmplitude() {
    auto& amplitude = Application::current().get<services::Amplitude>();
    if (!amplitude.isOffered()) return;
    amplitude.start(_amplitudeApiKey);
    // Set after start, because client() takes a non-null pointer to mean that Amplitude can
    // receive reports.
    _amplitude = &amplitude;
}

Task<> AnalyticsSubsystem::InitGoogle() {
    co_await _starting.newest();
    // Unavailable is numbered above Available, so a failed preparation ends the wait too; client()
    // then returns null for Google.
    co_await Until([] { return InitializationSubsystem::FirebaseAppStatus() >= FirebaseStatus::Available; });
    if (auto* google = client(Provider::Google)) {
        google->start({});
        google->logEvent("app_open", {});
    }
    // Runs whether or not Google came, since Amplitude's early reports wait for it as well.
    // app_open has already gone out by now and so precedes the kept events.
    ClearCache();
}

services::AnalyticsClient* AnalyticsSubsystem::client(Provider provider) const {
    if (provider == Provider::Amplitude) return _amplitude;
    if (!InitializationSubsystem::IsFirebaseAvailable()) return nullptr;
    return &Application::current().get<services::FirebaseAnalytics>();
}

// ---- events, properties, the player ------------------------------------------------------------------------------

/// Purchases of a server for trials would count as money.
bool AnalyticsSubsystem::IsEventBlacklisted(const std::string& eventName) const {
    // None is treated like Production: both let purchase events through, and any other environment
    // holds back just these two.
    auto environment = _projectConfig->environment();
    return environment != config::Environment::Production && environment != config::Environment::None
           && (eventName == EventBeginCheckout || eventName == EventPurchase);
}

void AnalyticsSubsystem::LogEvent(const std::string& eventName, const std::vector<Param>& params) {
    if (IsEventBlacklisted(eventName)) return;
    report(Provider::Google, eventName, params);
    report(Provider::Amplitude, eventName, params);
}

// With the default limit of 30, the first 30 events are kept for a service that isn't ready and
// the 31st is dropped, so the cache holds the beginning and not the latest events.
void AnalyticsSubsystem::report(Provider provider, const std::string& eventName, const std::vector<Param>& params) {
    if (auto* service = client(provider))
        guarded([&] { service->logEvent(eventName, provider == Provider::Google ? ordered(params) : byName(params)); });
    else if (auto& events = _caches[int(provider)].events; int(events.size()) < _maxEventsCache)
        events.emplace_back(eventName, params);
}

void AnalyticsSubsystem::SetUserProperty(const std::string& propertyName, const std::string& propertyValue) {
    setProperty(Provider::Google, propertyName, propertyValue);
    setProperty(Provider::Amplitude, propertyName, propertyValue);
}

void AnalyticsSubsystem::setProperty(Provider provider, const std::string& name, const std::string& value) {
    if (auto* service = client(provider)) guarded([&] { service->setUserProperty(name, value); });
    else _caches[int(provider)].properties.set(name, value);
}

void AnalyticsSubsystem::SetUserId(const std::string& id) {
    for (auto provider : {Provider::Google, Provider::Amplitude})
        if (auto* service = client(provider)) guarded([&] { service->setUserId(id); });
}

void AnalyticsSubsystem::ClearCache() {
    clearCache(Provider::Google);
    clearCache(Provider::Amplitude);
}

void AnalyticsSubsystem::clearCache(Provider provider) {
    // Taken out first, so the loops read a local copy and not the member that report and
    // setProperty write to.
    auto cache = std::exchange(_caches[int(provider)], {});
    if (!client(provider)) return;    // it won't come in this run
    // Properties go first, so that the kept events reach a service that already knows them.
    for (auto& [name, value] : cache.properties) setProperty(provider, name, value);
    for (auto& [name, params] : cache.events) report(provider, name, params);
}

// ---- money -------------------------------------------------------------------------------------------------------

void AnalyticsSubsystem::LogMoney(const std::string& eventName, std::vector<Param> params,
                                  const std::vector<Param>& additionalParams) {
    // An addition that repeats a name from params makes byName refuse the event for Amplitude.
    params.insert(params.end(), additionalParams.begin(), additionalParams.end());
    LogEvent(eventName, params);
}

/// As far as the player sees them.
double AnalyticsSubsystem::shown(const BigInteger& tokens) const {
    auto& server = _configSubsystem->server();
    // With 6 decimal places of which 2 are displayed, an amount of 1230000 is divided by 10^4 to
    // 123 and then by 10^2 to 1.23. min keeps the first exponent from going below zero when more
    // places are displayed than the token has.
    auto digits = std::min(server.tokenDecimalPlacesDisplay, server.tokenDecimalPlaces);
    return DivideByDecimals(tokens, server.tokenDecimalPlaces - digits).approximate() / std::pow(10.0, digits);
}

void AnalyticsSubsystem::LogEarnVirtualCurrencyEvent(const BigInteger& amount, std::vector<Param> additionalParams) {
    // Returning here skips the cache as well: an amount earned before Firebase is available is
    // reported to neither service, not even later.
    if (!InitializationSubsystem::IsFirebaseAvailable()) return;
    LogMoney(EventEarnVirtualCurrency, {{ParameterVirtualCurrencyName, "ZELT"}, {ParameterValue, shown(amount)}},
             additionalParams);
}

void AnalyticsSubsystem::LogSpendVirtualCurrencyEvent(int amount, const std::string& name,
                                                      std::vector<Param> additionalParams) {
    if (!InitializationSubsystem::IsFirebaseAvailable()) return;
    LogMoney(EventSpendVirtualCurrency,
             {{ParameterVirtualCurrencyName, "PremiumCurrency"}, {ParameterValue, amount}, {ParameterItemName, name}},
             additionalParams);
}

// Shared by the spend and offer events, so both describe an item alike. The id is the name of the
// item's type, not of the single item. The free nameOf needs its namespace because the member of
// the same name hides it.
std::vector<Param> AnalyticsSubsystem::soldFor(const BigInteger& amount, const ReportedItem& item) const {
    return {{ParameterVirtualCurrencyName, "ZELT"},
            {ParameterValue, shown(amount)},
            {ParameterItemId, std::string(tindlewick::nameOf(item.type))},
            {ParameterItemName, nameOf(item)}};
}
void AnalyticsSubsystem::LogSpendVirtualCurrencyEvent(const BigInteger& amount, const ReportedItem& item,
                                                      std::vector<Param> additionalParams) {
    if (!InitializationSubsystem::IsFirebaseAvailable()) return;
    LogMoney(EventSpendVirtualCurrency, soldFor(amount, item), additionalParams);
}
void AnalyticsSubsystem::LogOfferCreatedEvent(const BigInteger& amount, const ReportedItem& item,
                                              std::vector<Param> additionalParams) {
    if (!InitializationSubsystem::IsFirebaseAvailable()) return;
    LogMoney(EventOfferCreated, soldFor(amount, item), additionalParams);
}
void AnalyticsSubsystem::LogViewItemEvent(const ReportedItem& item, std::vector<Param> additionalParams) {
    if (!InitializationSubsystem::IsFirebaseAvailable()) return;
    LogMoney(EventViewItem,
             {{ParameterItemId, std::string(tindlewick::nameOf(item.type))}, {ParameterItemName, nameOf(item)}},
             additionalParams);
}

// ---- the application's own life ----------------------------------------------------------------------------------

void AnalyticsSubsystem::OnApplicationStateChanged(bool paused) {
    // Each branch stamps its own moment and measures from the other's: active since 10 and paused
    // at 70 reports 60 seconds, resumed at 100 reports 30. Setup sets the first active start.
    if (paused) {
        _pauseStartTime = now();
        LogEvent(EventAppPause, {{ParameterActiveDuration, _pauseStartTime - _activeStartTime}});
    } else {
        _activeStartTime = now();
        LogEvent(EventAppResume, {{ParameterPauseDuration, _activeStartTime - _pauseStartTime}});
    }
}

void AnalyticsSubsystem::HandleApplicationQuitting() { LogEvent(EventAppClose, {{ParameterDuration, now()}}); }
void AnalyticsSubsystem::HandleUserLoggedIn() { SetUserId(_profileSubsystem->profile().userId); }
void AnalyticsSubsystem::HandleUserLoggedOut() { LogEvent(EventLogout, {}); }

void AnalyticsSubsystem::HandleDisconnect(bool manual) {
    _disconnectStartTime = now();
    LogEvent(EventDisconnect, {{"manual", manual ? "True" : "False"}});
}

void AnalyticsSubsystem::HandleReconnect() {
    LogEvent(EventReconnect, {{ParameterDuration, now() - _disconnectStartTime}});
}

// Reports the quality by its enumerator's name, so renaming a Quality value also changes what the
// services receive.
void AnalyticsSubsystem::HandleSettingsChanged() {
    SetUserProperty("quality",
                    std::string(enumeratorsOf<Quality>().name(int(_settingsSubsystem->settings().quality()))));
}

}
