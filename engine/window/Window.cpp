/*
 * Opens the SDL window and drives the application from it. The constructor sets hints, starts SDL
 * and creates the window, in that order; device() then makes an OpenGL context on it, and run
 * loops until the application quits: it passes on events, measures the time gone by, steps the
 * application and shows the picture. The remaining methods answer the platform's questions through
 * SDL, except the device id, which is derived from a system file.
 */
#include "engine/window/Window.h"

#include "engine/base/Application.h"
#include "engine/base/Files.h"
#include "engine/window/Events.h"

#include <SDL2/SDL.h>
#include <openssl/sha.h>

#include <sstream>
#include <stdexcept>

namespace tindlewick {

namespace {

// Owns the OpenGL context but only borrows the window, so it has to be gone before Window's
// destructor runs.
class WindowDevice : public graphics::Device {
public:
    explicit WindowDevice(SDL_Window* window)
        : Device(Window{}), _window(window), _context(SDL_GL_CreateContext(window)) {
        if (!_context) throw std::runtime_error(std::string("no OpenGL ES 3.0: ") + SDL_GetError());
        // Asks that showing a picture wait for the screen; where that isn't granted, the delay at
        // the end of run's loop sets the pace.
        SDL_GL_SetSwapInterval(1);
    }
    ~WindowDevice() override { SDL_GL_DeleteContext(_context); }
    // Pixels, which on a dense display are more than the window's own units.
    glm::ivec2 size() const override {
        glm::ivec2 pixels;
        SDL_GL_GetDrawableSize(_window, &pixels.x, &pixels.y);
        return pixels;
    }
    void show() override { SDL_GL_SwapWindow(_window); }

private:
    SDL_Window* _window;
    SDL_GLContext _context;
};

}

Window::Window(const std::string& title, const graphics::Pixels& icon, std::filesystem::path dataFolder)
    : _dataFolder(std::move(dataFolder)) {
    // Hints go before SDL_Init, which already picks the video driver by them.
    SDL_SetHint(SDL_HINT_OPENGL_ES_DRIVER, "1");
    // SDL would otherwise hold the screen saver off from the start, and keepAwake would have
    // nothing to switch.
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    // Keeps a mouse click from arriving a second time as a touch.
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");    // with two games side by side, one click is enough
    // Wayland complains aloud about a missing folder before anybody knows whether it is needed.
    if (std::getenv("DISPLAY") && !std::getenv("XDG_RUNTIME_DIR")) SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11");
    // Where nothing else is there, SDL opens a window that nobody can see.
    const bool good = SDL_Init(SDL_INIT_VIDEO) == 0;
    // The driver's name is null when SDL failed to start, and a string_view can't be made from
    // null.
    const std::string_view driver = good ? SDL_GetCurrentVideoDriver() : "";
    if (!good || driver == "offscreen" || driver == "dummy") {
        // Copied before SDL_Quit, which may clear the message.
        std::string reason = good ? "no display answers" : SDL_GetError();
        SDL_Quit();
        throw std::runtime_error(fmt::format("no window: {}; tools/shot takes pictures without one", reason));
    }
    // SDL may start with text input on; here it waits for setTyping.
    SDL_StopTextInput();

    // These attributes count only for windows created after them.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);    // the world is drawn into targets of its own
    constexpr auto kind = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    _window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, 1280, 720, kind);
    if (!_window) {
        std::string reason = SDL_GetError();
        // A constructor that throws gets no destructor call, so SDL is shut down by hand.
        SDL_Quit();
        throw std::runtime_error(reason);
    }
    SDL_SetWindowMinimumSize(_window, 640, 360);
    // The surface borrows the icon's bytes without changing them, and SDL keeps its own copy for
    // the window, so the surface can be freed at once. A row is four bytes a pixel: 256 for an
    // icon 64 wide.
    auto* bytes = const_cast<std::uint8_t*>(icon.rgba.data());
    if (auto* surface = SDL_CreateRGBSurfaceWithFormatFrom(bytes, icon.size.x, icon.size.y, 32, icon.size.x * 4,
                                                           SDL_PIXELFORMAT_RGBA32)) {
        SDL_SetWindowIcon(_window, surface);
        SDL_FreeSurface(surface);
    }
}

Window::~Window() {
    SDL_DestroyWindow(_window);
    SDL_Quit();
}

// Every call creates a further context and makes it current; run uses the device that the
// application holds.
std::shared_ptr<graphics::Device> Window::device() const { return std::make_shared<WindowDevice>(_window); }

static bool isFinger(const SDL_Event& event) {
    return event.type == SDL_FINGERDOWN || event.type == SDL_FINGERUP || event.type == SDL_FINGERMOTION;
}

static bool switchesFullScreen(const SDL_Event& event) {
    // Without the check for repeats, holding F11 would flip the window back and forth.
    if (event.type != SDL_KEYDOWN || event.key.repeat) return false;
    auto& key = event.key.keysym;
    return key.scancode == SDL_SCANCODE_F11 || (key.scancode == SDL_SCANCODE_RETURN && (key.mod & KMOD_ALT));
}

static void follow(const SDL_Event& event, Application& application) {
    switch (event.type) {
    case SDL_QUIT: return application.quit();
    case SDL_APP_LOWMEMORY: return application.reportLowMemory();
    case SDL_APP_WILLENTERBACKGROUND: return application.setPaused(true);
    case SDL_APP_DIDENTERFOREGROUND: return application.setPaused(false);
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) application.setPaused(true);
        if (event.window.event == SDL_WINDOWEVENT_RESTORED) application.setPaused(false);
    }
}

void Window::run(Application& application) {
    using Clock = std::chrono::steady_clock;
    using Seconds = std::chrono::duration<double>;
    SDL_DisplayMode mode{};
    SDL_GetWindowDisplayMode(_window, &mode);
    // At 60 Hz this is 15 ms, at 144 Hz 6.25 ms. Being a little under a full frame, it adds no
    // delay where the screen already sets the pace. An unknown rate is 0 and counts as 60.
    const Seconds shortest{0.9 / std::max(mode.refresh_rate, 60)};    // where showing doesn't wait for the screen
    const Seconds longest{1};                                         // after the computer slept

    // A finger is either or: a computer's board knows the mouse alone, and a phone has none.
    const bool isPhone = application.platform().kind() != Platform::Kind::Desktop;
    // On a desktop SDL turns touches into mouse events, and the loop below drops the finger events
    // themselves, so that a touch doesn't count twice.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, isPhone ? "0" : "1");

    auto& device = application.get<graphics::Device>();
    auto& input = application.get<InputEvents>();
    EventReader reader;
    auto last = Clock::now();
    while (!application.isQuitting()) {
        glm::ivec2 size;
        SDL_GetWindowSize(_window, &size.x, &size.y);
        // Measured anew each round, as the window may be resized or moved to another display: 2560
        // pixels over 1280 units give 2. The lower bound of 1 avoids dividing by zero.
        const float scale = float(device.size().x) / float(std::max(size.x, 1));
        for (SDL_Event event; SDL_PollEvent(&event);) {
            follow(event, application);
            // The key that switches full screen ends here and doesn't reach the game.
            if (switchesFullScreen(event)) setFullScreen(!isFullScreen());
            else if (isFinger(event) && !isPhone) continue;
            else if (auto read = reader.read(event, size, scale)) input.add(std::move(*read));
        }

        const auto begin = Clock::now();
        // Exchanging the times lets each round begin where the last began, with no gap. An hour's
        // sleep counts as one second.
        const auto passed = std::min<Seconds>(begin - std::exchange(last, begin), longest);
        if (application.isPaused()) {
            application.step(passed.count());    // other threads' work still arrives
            // Sleeps up to 50 ms but wakes for an event, and with null leaves it in the queue for
            // the next round.
            SDL_WaitEventTimeout(nullptr, 50);
            continue;
        }
        device.startFrame();
        application.step(passed.count());
        device.show();
        // A frame done in 5 ms at 60 Hz sleeps for 10 more.
        if (Seconds spent = Clock::now() - begin; spent < shortest)
            SDL_Delay(std::uint32_t((shortest - spent).count() * 1000));
    }
}

void Window::setFullScreen(bool full) { SDL_SetWindowFullscreen(_window, full ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0); }
bool Window::isFullScreen() const { return SDL_GetWindowFlags(_window) & SDL_WINDOW_FULLSCREEN_DESKTOP; }

std::string Window::culture() {
    std::unique_ptr<SDL_Locale, decltype(&SDL_free)> preferred(SDL_GetPreferredLocales(), SDL_free);
    // The list ends with an entry without a language, so an empty one falls back here too.
    // Otherwise its first entry, the most preferred, counts; one without a country gives "de"
    // alone.
    if (!preferred || !preferred->language) return "en-US";
    return preferred->country ? fmt::format("{}-{}", preferred->language, preferred->country) : preferred->language;
}

// The same machine and data folder give the same id each time; changing the text that is hashed
// would give every player a new one.
std::string Window::deviceId() const {
    std::error_code missing;
    const std::filesystem::path file = "/etc/machine-id";
    if (!std::filesystem::is_regular_file(file, missing)) return Platform::deviceId();
    auto machine = readFile(file);
    if (machine.size() < 32) return Platform::deviceId();    // not set yet, as in a new container
    auto text = fmt::format("tindlewick\n{}\n{}", machine, _dataFolder.string());
    std::array<unsigned char, SHA256_DIGEST_LENGTH> hash;    // the machine's own id is nobody else's business
    SHA256(reinterpret_cast<const unsigned char*>(text.data()), text.size(), hash.data());
    // Half of the 32 bytes, written as 32 hex digits.
    return fmt::format("{:02x}", fmt::join(std::span(hash).first(16), ""));
}

std::string Window::clipboard() const {
    std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}
void Window::setClipboard(std::string text) { SDL_SetClipboardText(text.c_str()); }

// There SDL leaves it to xdg-open, and doesn't hear when there is none.
static bool lacksBrowser() {
    auto* path = std::getenv("PATH");
    if (std::string_view(SDL_GetPlatform()) != "Linux" || !path) return false;
    std::istringstream folders(path);
    for (std::string folder; std::getline(folders, folder, ':');)
        if (std::filesystem::exists(std::filesystem::path(folder) / "xdg-open")) return false;
    return true;
}

bool Window::openPage(const std::string& address) {
    // Other schemes, such as file:, are refused before the system is asked.
    if (!address.starts_with("https://") && !address.starts_with("http://")) return false;
    return !lacksBrowser() && SDL_OpenURL(address.c_str()) == 0;    // passes it on as one argument, through no shell
}

void Window::keepAwake(bool awake) { awake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }
void Window::setTyping(bool typing) { typing ? SDL_StartTextInput() : SDL_StopTextInput(); }
void Window::hideCursor(bool hidden) { SDL_ShowCursor(hidden ? SDL_DISABLE : SDL_ENABLE); }

}
