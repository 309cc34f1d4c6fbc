#pragma once

#include "engine/base/Platform.h"
#include "engine/graphics/Device.h"

#include <filesystem>

struct SDL_Window;

namespace tindlewick {

class Application;

/// The game's window, and what the device behind it offers. `run` gives an application its frames and events until
/// somebody quits; a minimised game is paused.
class Window : public Platform {
public:
    /// Games that keep their data apart have device ids of their own. Throws where there is no display.
    Window(const std::string& title, const graphics::Pixels& icon, std::filesystem::path dataFolder);
    ~Window() override;

    std::shared_ptr<graphics::Device> device() const;    ///< draws into it
    void run(Application& application);
    void setFullScreen(bool full);    ///< F11 and Alt+Enter switch it too
    bool isFullScreen() const;

    static std::string culture();    ///< that the device's owner has chosen: "de-DE"

    std::string deviceId() const override;
    std::string clipboard() const override;
    void setClipboard(std::string text) override;
    bool openPage(const std::string& address) override;
    void keepAwake(bool awake) override;
    void setTyping(bool typing) override;
    void hideCursor(bool hidden) override;

private:
    SDL_Window* _window = nullptr;
    std::filesystem::path _dataFolder;
};

}
