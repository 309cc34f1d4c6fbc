#pragma once

#include <string>
#include <string_view>

namespace tindlewick {

/// What the device offers. This one is a desktop without a window, for tests and tools; the window has its own.
class Platform {
public:
    enum class Kind { Desktop, Android, Ios };
    virtual ~Platform() = default;

    virtual Kind kind() const { return Kind::Desktop; }
    virtual std::string deviceId() const { return "n/a"; }
    virtual std::string installer() const { return {}; }    ///< the package that installed the app, if one tells
    virtual std::string clipboard() const { return _clipboard; }
    virtual void setClipboard(std::string text) { _clipboard = std::move(text); }
    /// http and https pages only, as one argument. False when it can't be opened.
    virtual bool openPage(const std::string& /*address*/) { return false; }
    virtual void keepAwake(bool /*awake*/) {}
    virtual void setTyping(bool /*typing*/) {}    ///< shows the on-screen keyboard and starts composition
    virtual void hideCursor(bool /*hidden*/) {}

private:
    std::string _clipboard;
};

}
