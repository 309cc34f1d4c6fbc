#pragma once

#include "engine/base/Type.h"

#include <exception>
#include <fmt/format.h>
#include <functional>
#include <string>

namespace tindlewick {

ENUM(LogLevel, std::int32_t, Error = 0, Assert = 1, Warning = 2, Log = 3, Exception = 4)

struct LogLine {
    LogLevel level = LogLevel::Log;
    std::string text;
    std::string trace;    ///< where it came from, for exceptions
};

/// Where an application's lines go: standard error, unless a test or a file takes them. Usable from any thread.
class Log {
public:
    using Sink = std::function<void(const LogLine&)>;
    void setSink(Sink sink) { _sink = std::move(sink); }
    void write(const LogLine& line) const;

private:
    Sink _sink;
};

void writeLog(LogLevel level, std::string text, std::string trace = {});
void logFailure(std::exception_ptr error, std::string trace = {});
std::string describe(std::exception_ptr error);

template <class... A> void logInformation(fmt::format_string<A...> text, A&&... a) {
    writeLog(LogLevel::Log, fmt::format(text, std::forward<A>(a)...));
}
template <class... A> void logWarning(fmt::format_string<A...> text, A&&... a) {
    writeLog(LogLevel::Warning, fmt::format(text, std::forward<A>(a)...));
}
template <class... A> void logError(fmt::format_string<A...> text, A&&... a) {
    writeLog(LogLevel::Error, fmt::format(text, std::forward<A>(a)...));
}

/// "[Shop]", before a line of the shop's.
struct LogAssistant {
    static std::string Prefix(std::string_view subSystem) { return fmt::format("[{}]", subSystem); }
    template <class T>
        requires(!std::convertible_to<const T&, std::string_view>)
    static std::string Prefix(const T&) {
        return Prefix(typeName<T>());
    }
};

/// Runs something whose failure must not stop the rest; the failure is logged.
template <class F> bool guarded(F&& work) {
    try {
        work();
        return true;
    } catch (...) {
        logFailure(std::current_exception());
        return false;
    }
}

}
