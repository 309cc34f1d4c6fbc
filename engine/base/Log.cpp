#include "engine/base/Log.h"

#include "engine/base/Application.h"

namespace tindlewick {

void Log::write(const LogLine& line) const {
    if (_sink) return _sink(line);
    static constexpr std::string_view names[] = {"error", "assert", "warning", "", "exception"};
    auto name = std::size_t(line.level) < std::size(names) ? names[std::size_t(line.level)] : "";
    fmt::print(stderr, "{}{}{}{}\n", name, name.empty() ? "" : ": ", line.text, line.trace);
}

void writeLog(LogLevel level, std::string text, std::string trace) {
    LogLine line{level, std::move(text), std::move(trace)};
    if (!currentApplication) return Log().write(line);
    currentApplication->log().write(line);
    currentApplication->OnLog(line);
}

std::string describe(std::exception_ptr error) {
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& exception) { return exception.what(); } catch (...) {
        return "unknown failure";
    }
}

void logFailure(std::exception_ptr error, std::string trace) {
    writeLog(LogLevel::Exception, describe(error), std::move(trace));
}

}
