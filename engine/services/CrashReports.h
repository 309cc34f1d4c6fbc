#pragma once

#include <string>

namespace tindlewick::services {

struct CrashReport {
    std::string message, trace;
};

/// A service outside that gathers faults. This one is a device without it.
class CrashReports {
public:
    virtual ~CrashReports() = default;
    virtual bool isOffered() const { return false; }
    virtual void start(const std::string& /*address*/, bool /*uncaughtAreFatal*/) {}
    virtual void send(const CrashReport&) {}
    virtual void send(const std::string& /*message*/) {}
    virtual void setUserId(const std::string& /*id*/) {}
    virtual void setKey(const std::string& /*key*/, const std::string& /*value*/) {}
};

class Crashlytics : public CrashReports {};    ///< on phones, one of the cloud services
class Backtrace : public CrashReports {};      ///< on desktops

}
