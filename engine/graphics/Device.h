// The connection to OpenGL ES 3.0, without a display, and the three things that are made on it.
// One Device belongs to the application; it must be there before anything here is made and outlive it.
#pragma once

#include <GLES3/gl3.h>
#include <glm/glm.hpp>

#include <string>
#include <vector>

namespace tindlewick::graphics {

class Device {
public:
    Device();
    ~Device();
    Device(const Device&) = delete;

private:
    void *_display, *_context;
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
