#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <variant>
#include <vector>

namespace tindlewick::services {

using EventParameters = std::vector<std::pair<std::string, std::variant<std::string, std::int64_t, double>>>;

/// A service outside that gathers what players do. This one is a device without it.
class AnalyticsClient {
public:
    virtual ~AnalyticsClient() = default;
    virtual bool isOffered() const { return false; }
    /// Begins to gather, in the data zone of the EU, with the starts and ends of each period of use.
    virtual void start(const std::string& /*apiKey*/) {}
    virtual void logEvent(const std::string& /*name*/, const EventParameters&) {}
    virtual void setUserProperty(const std::string& /*name*/, const std::string& /*value*/) {}
    virtual void setUserId(const std::string& /*id*/) {}
};

/// One of the phone's cloud services: it can be used once these are available.
class FirebaseAnalytics : public AnalyticsClient {};
class Amplitude : public AnalyticsClient {};

}
