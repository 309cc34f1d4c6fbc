#pragma once

#include "engine/base/Clock.h"
#include "engine/base/Values.h"

#include <optional>

namespace tindlewick::services {

struct LocalNotice {
    std::string channel, title, text, smallIcon;
    LocalTime fireTime{};
    std::optional<std::chrono::seconds> repeatInterval;
    Color color;
};

/// Notices that the device shows by itself while the game is closed. This one is a device without them.
class LocalNotices {
public:
    virtual ~LocalNotices() = default;
    virtual bool isOffered() const { return false; }
    virtual void registerChannel(const std::string& /*id*/, const std::string& /*name*/,
                                 const std::string& /*description*/) {}    ///< of high importance
    virtual void send(const LocalNotice&, std::optional<int> /*id*/) {}    ///< replaces the one with that id
    virtual void cancel(int /*id*/) {}
};

}
