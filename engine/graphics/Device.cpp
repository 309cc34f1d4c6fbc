#include "engine/graphics/Device.h"

#include "engine/scene/Library.h"

#define EGL_NO_X11    // its headers have macros such as None
#include <EGL/egl.h>
#include <EGL/eglext.h>

#include <stdexcept>

namespace tindlewick::graphics {

Device::Device(glm::ivec2 size) : _size(size) {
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

    glGenRenderbuffers(1, &_colour);
    glBindRenderbuffer(GL_RENDERBUFFER, _colour);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, size.x, size.y);
    glGenFramebuffers(1, &_screen);
    glBindFramebuffer(GL_FRAMEBUFFER, _screen);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, _colour);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw std::runtime_error(fmt::format("no screen of {} x {} pixels", size.x, size.y));
    startFrame();
}

Device::~Device() {
    if (!_context) return;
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

static std::string textOf(const std::string& file) {
    auto& source = library().source();
    auto text = source ? source->read("Shaders/" + file) : std::nullopt;
    if (!text) throw std::runtime_error("assets/Shaders/" + file + " is missing");
    return *text;
}

Program::Program(const std::string& name, const std::vector<std::string>& defines) : _program(glCreateProgram()) {
    for (auto [stage, stageName] : {std::pair(GL_VERTEX_SHADER, "VERTEX"), std::pair(GL_FRAGMENT_SHADER, "FRAGMENT")}) {
        std::string text = "#version 300 es\nprecision highp float;\n#define " + std::string(stageName) + "\n";
        for (auto& define : defines) text += "#define " + define + "\n";
        text += textOf("frame.glsl") + "#line 1\n" + textOf(name + ".glsl");
        const char* source = text.c_str();
        GLuint shader = glCreateShader(stage);
        glShaderSource(shader, 1, &source, nullptr);
        glCompileShader(shader);
        glAttachShader(_program, shader);
        GLint good;
        glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
        if (!good) {
            char says[2000];
            glGetShaderInfoLog(shader, sizeof says, nullptr, says);
            throw std::runtime_error("assets/Shaders/" + name + ".glsl: " + says);
        }
        glDeleteShader(shader);
    }
    glLinkProgram(_program);
    GLint good;
    glGetProgramiv(_program, GL_LINK_STATUS, &good);
    if (!good) {
        char says[2000];
        glGetProgramInfoLog(_program, sizeof says, nullptr, says);
        throw std::runtime_error("assets/Shaders/" + name + ".glsl: " + says);
    }

    use();
    const char* samplers[] = {"matrices", "palette", "shadows", "picture", "soft"};
    for (int unit = 0; unit < 5; ++unit) glUniform1i(glGetUniformLocation(_program, samplers[unit]), unit);
    if (auto block = glGetUniformBlockIndex(_program, "Frame"); block != GL_INVALID_INDEX)
        glUniformBlockBinding(_program, block, 0);
}

Target::Target(glm::ivec2 size, GLenum format, int samples) : size(size) {
    const bool shadow = format == GL_DEPTH_COMPONENT16;
    glGenFramebuffers(1, &_frame);
    glBindFramebuffer(GL_FRAMEBUFFER, _frame);
    if (samples > 1) {
        glGenRenderbuffers(1, &_colour);
        glBindRenderbuffer(GL_RENDERBUFFER, _colour);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, size.x, size.y);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, _colour);
        glGenRenderbuffers(1, &_depth);
        glBindRenderbuffer(GL_RENDERBUFFER, _depth);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH_COMPONENT24, size.x, size.y);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, _depth);
    } else {
        glGenTextures(1, &_texture);
        read(Program::picture);    // any other unit would lose what it shows
        glTexStorage2D(GL_TEXTURE_2D, 1, format, size.x, size.y);
        for (auto side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, side, GL_CLAMP_TO_EDGE);
        for (auto filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
            glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
        if (shadow) glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        glFramebufferTexture2D(GL_FRAMEBUFFER, shadow ? GL_DEPTH_ATTACHMENT : GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D,
                               _texture, 0);
    }
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw std::runtime_error("this device cannot draw into format " + std::to_string(format));
}

Target::~Target() {
    glDeleteFramebuffers(1, &_frame);
    glDeleteTextures(1, &_texture);
    glDeleteRenderbuffers(1, &_colour);
    glDeleteRenderbuffers(1, &_depth);
}

void Target::begin() const {
    glBindFramebuffer(GL_FRAMEBUFFER, _frame);
    glViewport(0, 0, size.x, size.y);
}

void Target::resolveInto(const Target& other) const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, other._frame);
    glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, size.x, size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    const GLenum done[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_ATTACHMENT};
    glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, 2, done);    // a phone then never writes the samples to memory
}

void Target::read(Program::Unit unit) const {
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, _texture);
}

}
