#pragma once

#include "engine/graphics/Pixels.h"
#include "engine/graphics/Program.h"

namespace tindlewick::graphics {

/// The connection to OpenGL ES 3.0, and the screen on which every frame ends: here a picture of its own, without a
/// display; engine/window has the one with a window. It belongs to the application, which makes it at the first
/// `get<Device>()`, and must be there before anything of this folder is made.
///
/// When Moment::Drawing begins, the screen is black and takes what is drawn. Who draws into a target of its own calls
/// begin() to come back.
class Device {
public:
    explicit Device(glm::ivec2 size = {1280, 720});
    virtual ~Device();
    Device(const Device&) = delete;

    virtual glm::ivec2 size() const { return _size; }    ///< of the screen, in pixels; a window's changes
    void begin() const;                                  ///< what is drawn next lands on the screen
    Pixels read() const;                                 ///< what is on the screen

    /// All that was made with the drawing context is gone, as when a phone took it away. Whoever draws keeps things of
    /// type ContextBound, and makes them anew when they are no longer bound.
    virtual void renew();

    /// Around Application::step, by whoever runs the frames.
    void startFrame() const;
    virtual void show() {}
    bool isWatched = true;    ///< else nothing is drawn, but the game goes on

protected:
    struct Window {};
    explicit Device(Window) {}    ///< the window brings its own context and screen

private:
    void connect();
    void disconnect();

    const glm::ivec2 _size{0};
    void *_display = nullptr, *_context = nullptr;
    GLuint _screen = 0, _colour = 0;
};

}
