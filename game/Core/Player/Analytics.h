#pragma once

#include "engine/base/Application.h"

#include <variant>

namespace tindlewick::analytics {

/// A named value of an event. Flags are reported as text or as 1 and 0: write which.
struct Param {
    std::string name;
    std::variant<std::string, std::int64_t, double> value;
    Param(std::string name, std::string value) : name(std::move(name)), value(std::move(value)) {}
    Param(std::string name, const char* value) : name(std::move(name)), value(std::string(value)) {}
    Param(std::string name, std::string_view value) : name(std::move(name)), value(std::string(value)) {}
    Param(std::string name, std::integral auto value) : name(std::move(name)), value(std::int64_t(value)) {}
    Param(std::string name, std::floating_point auto value) : name(std::move(name)), value(double(value)) {}
    Param(std::string name, bool value) = delete;
    friend bool operator==(const Param&, const Param&) = default;
};

/// Where events go; this one keeps none. The analytics subsystem and the tests have their own.
class AnalyticsSink {
public:
    virtual ~AnalyticsSink() = default;
    virtual void LogEvent(const std::string& /*name*/, const std::vector<Param>& /*params*/) {}
    virtual void SetUserProperty(const std::string& /*name*/, const std::string& /*value*/) {}
    virtual void SetUserId(const std::string& /*id*/) {}
};

inline void LogEvent(const std::string& name, const std::vector<Param>& params = {}) {
    Application::current().get<AnalyticsSink>().LogEvent(name, params);
}
inline void SetUserProperty(const std::string& name, const std::string& value) {
    Application::current().get<AnalyticsSink>().SetUserProperty(name, value);
}
inline void SetUserId(const std::string& id) { Application::current().get<AnalyticsSink>().SetUserId(id); }

}
