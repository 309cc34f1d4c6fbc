#pragma once

#include "engine/graphics/Pixels.h"

#include <GLES3/gl3.h>

#include <string>
#include <vector>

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

    /// Around Application::step, by whoever runs the frames.
    void startFrame() const;
    virtual void show() {}

protected:
    struct Window {};
    explicit Device(Window) {}    ///< the window brings its own context and screen

private:
    const glm::ivec2 _size{0};
    void *_display = nullptr, *_context = nullptr;
    GLuint _screen = 0, _colour = 0;
};

/// Both stages of one file below shaders/. The same file gives several programs by its defines.
class Program {
public:
    Program(const std::string& name, const std::vector<std::string>& defines = {});
    ~Program() { glDeleteProgram(_program); }
    Program(const Program&) = delete;

    void use() const { glUseProgram(_program); }
    void set(const char* name, glm::vec2 value) const {
        glUniform2f(glGetUniformLocation(_program, name), value.x, value.y);
    }

    /// The texture unit that each sampler reads, whatever the program.
    enum Unit { matrices, palette, shadows, picture, soft };

private:
    GLuint _program;
};

/// A picture that can be drawn into and read afterwards.
class Target {
public:
    Target(glm::ivec2 size, GLenum format, int samples = 1);
    ~Target();
    Target(const Target&) = delete;

    void begin() const;    ///< what is drawn next lands here
    void resolveInto(const Target& other) const;
    void read(Program::Unit unit) const;    ///< the samplers of this unit see it

    const glm::ivec2 size;

private:
    GLuint _frame = 0, _texture = 0, _colour = 0, _depth = 0;
};

}
