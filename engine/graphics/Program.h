#pragma once

#include <GLES3/gl3.h>

#include <cstdint>
#include <glm/glm.hpp>
#include <string>
#include <vector>

namespace tindlewick {

class Shader;

namespace graphics {

/// Names that the drawing context gave die with it: whoever keeps some asks this before giving them back.
class ContextBound {
public:
    bool isBound() const { return _context == current; }
    static thread_local std::uint32_t current;    ///< the device counts its contexts here

private:
    std::uint32_t _context = current;
};

/// Both stages of one file below assets/Shaders. The same file gives several programs by its defines. A fault in it is
/// told by file and line.
class Program {
public:
    explicit Program(const std::string& name, const std::vector<std::string>& defines = {});
    /// For a material: its values and keywords are there by their names.
    Program(const Shader& shader, std::uint32_t keywords, const std::vector<std::string>& defines);
    ~Program();
    Program(const Program&) = delete;

    void use() const { glUseProgram(_program); }
    void set(const char* name, glm::vec2 value) const {
        glUniform2f(glGetUniformLocation(_program, name), value.x, value.y);
    }

    /// The texture unit that each sampler reads, whatever the program; the textures of materials follow.
    enum Unit { numbers, palette, shadows, picture, soft, strips, material };

private:
    void build(const std::string& name, const std::string& own, const std::string& before);

    GLuint _program = 0;
    ContextBound _context;
};

/// A picture that can be drawn into and read afterwards.
class Target {
public:
    Target(glm::ivec2 size, GLenum format, int samples = 1);
    ~Target();
    Target(const Target&) = delete;

    void begin() const;    ///< what is drawn next lands here
    void resolveInto(const Target& other) const;
    void read(int unit) const;    ///< the samplers of this unit see it
    GLuint name() const { return _texture; }
    std::size_t bytes() const;

    const glm::ivec2 size;

private:
    const GLenum _format;
    const int _samples;
    GLuint _frame = 0, _texture = 0, _colour = 0, _depth = 0;
    ContextBound _context;
};

}
}
