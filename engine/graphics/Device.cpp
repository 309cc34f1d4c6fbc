#include "engine/graphics/Device.h"

#define EGL_NO_X11    // its headers have macros such as None
#include <EGL/egl.h>
#include <EGL/eglext.h>

#include <stdexcept>

namespace tindlewick::graphics {

Device::Device(glm::ivec2 size) : _size(size) { connect(); }
Device::~Device() { disconnect(); }
void Device::renew() {
    disconnect();
    connect();
}

void Device::connect() {
    _display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    if (!eglInitialize(_display, nullptr, nullptr))
        throw std::runtime_error("no OpenGL: EGL's surfaceless platform does not start");
    const EGLint wanted[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_SURFACE_TYPE, EGL_PBUFFER_BIT,
                             EGL_NONE};    // the default asks for a window
    const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
    EGLConfig config = nullptr;
    EGLint found = 0;
    eglChooseConfig(_display, wanted, &config, 1, &found);
    _context = eglCreateContext(_display, config, EGL_NO_CONTEXT, version);
    if (!_context || !eglMakeCurrent(_display, EGL_NO_SURFACE, EGL_NO_SURFACE, _context))
        throw std::runtime_error("no OpenGL ES 3.0 context");
    ++ContextBound::current;

    glGenRenderbuffers(1, &_colour);
    glBindRenderbuffer(GL_RENDERBUFFER, _colour);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, _size.x, _size.y);
    glGenFramebuffers(1, &_screen);
    glBindFramebuffer(GL_FRAMEBUFFER, _screen);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, _colour);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw std::runtime_error(fmt::format("no screen of {} x {} pixels", _size.x, _size.y));
    startFrame();
}

void Device::disconnect() {
    if (!_context) return;
    ++ContextBound::current;
    eglMakeCurrent(_display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    eglDestroyContext(_display, _context);
    eglTerminate(_display);
}

void Device::begin() const {
    auto pixels = size();
    glBindFramebuffer(GL_FRAMEBUFFER, _screen);
    glViewport(0, 0, pixels.x, pixels.y);
}

void Device::startFrame() const {
    begin();
    glDisable(GL_SCISSOR_TEST);
    glColorMask(true, true, true, true);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

Pixels Device::read() const {
    Pixels pixels{size()};
    const auto row = std::size_t(pixels.size.x) * 4;
    std::vector<std::uint8_t> upwards(row * pixels.size.y);    // OpenGL's first row is the lowest
    begin();
    glReadPixels(0, 0, pixels.size.x, pixels.size.y, GL_RGBA, GL_UNSIGNED_BYTE, upwards.data());
    for (auto end = upwards.size(); end > 0; end -= row)
        pixels.rgba.insert(pixels.rgba.end(), upwards.begin() + (end - row), upwards.begin() + end);
    for (std::size_t alpha = 3; alpha < pixels.rgba.size(); alpha += 4)
        pixels.rgba[alpha] = 255;    // as a screen shows it
    return pixels;
}

}
