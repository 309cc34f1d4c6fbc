/*
 * Builds shader programs out of text and makes the targets they draw into. Defines, the shared
 * frame text and the program's own text are joined for each stage, with includes expanded on the
 * way, then compiled and linked; a compile fault is led back to the line it came from. Programs
 * and targets keep names of the drawing context and delete them only while that context is the
 * current one.
 */
#include "engine/graphics/Program.h"

#include "engine/graphics/Shader.h"

#include <regex>

namespace tindlewick::graphics {

thread_local std::uint32_t ContextBound::current = 0;

static std::string textOf(const std::string& file) {
    auto& source = library().source();
    auto text = source ? source->read("Shaders/" + file) : std::nullopt;
    if (!text) throw std::runtime_error("assets/Shaders/" + file + " is missing");
    return *text;
}

namespace {

/// A program's text, and where each of its lines comes from: drivers don't agree on what #line says.
struct Text {
    std::string all;
    // Line n of all comes from places[n - 1], so whatever adds to one must add to the other.
    std::vector<std::string> places;

    void add(const std::string& file, const std::string& text) {
        int number = 0;
        for (std::size_t at = 0, end; at < text.size(); at = end + 1) {
            // Without a further line break find gives npos, and min makes the end of the text of
            // it.
            end = std::min(text.size(), text.find('\n', at));
            auto line = text.substr(at, end - at);
            ++number;
            if (line.starts_with("#include \"")) {
                auto included = line.substr(10, line.rfind('"') - 10);
                add(included, textOf(included));
                // The include line itself leaves no line behind, but number has counted it, so the
                // lines after it keep their numbers.
                continue;
            }
            places.push_back(fmt::format("assets/Shaders/{}:{}", file, number));
            all += line.starts_with("#pragma ") ? "\n" : line + "\n";
        }
    }
};

}

Program::Program(const std::string& name, const std::vector<std::string>& defines) {
    std::string before;
    for (auto& define : defines) before += "#define " + define + "\n";
    build(name + ".glsl", textOf(name + ".glsl"), before);
}

Program::Program(const Shader& shader, std::uint32_t keywords, const std::vector<std::string>& defines) {
    std::string before;
    for (auto& define : defines) before += "#define " + define + "\n";
    // Bit i switches keyword i on: 5 defines the first and the third.
    for (std::size_t i = 0; i < shader.keywords.size(); ++i)
        if (keywords >> i & 1) before += "#define " + shader.keywords[i] + "\n";
    // Textures become samplers, unless they are strips; all else becomes a macro that reads the
    // material's numbers. Row 2 and channel 1 give "numberAt(block + 2)[1]", while a colour takes
    // its whole row.
    for (auto& property : shader.properties)
        if (property.kind == Shader::Kind::Texture && !property.strip)
            before += fmt::format("uniform sampler2D {};\n", property.name);
        else
            before += fmt::format("#define {} numberAt(block + {}){}\n", property.name, property.row,
                                  property.kind == Shader::Kind::Color ? "" : fmt::format("[{}]", property.channel));
    before += "#include \"Instance.glsl\"\n";
    // "Group/Name" gives "Name.glsl"; without a slash npos + 1 is 0 and the whole name stays.
    auto name = shader.name.substr(shader.name.find('/') + 1) + ".glsl";
    build(name, shader.text, before);
    // This has to follow build, which links the program and leaves it in use, as glUniform1i
    // needs. A sampler that the shader doesn't use has location -1, which is ignored.
    for (auto& property : shader.properties)
        if (property.kind == Shader::Kind::Texture && !property.strip)
            glUniform1i(glGetUniformLocation(_program, property.name.c_str()), Unit::material + property.texture);
}

Program::~Program() {
    if (_context.isBound()) glDeleteProgram(_program);
}

// Both stages get the same text but for one define, VERTEX or FRAGMENT, by which a file tells its
// halves apart. The version has to be the very first line.
void Program::build(const std::string& name, const std::string& own, const std::string& before) {
    _program = glCreateProgram();
    for (auto [stage, stageName] : {std::pair(GL_VERTEX_SHADER, "VERTEX"), std::pair(GL_FRAGMENT_SHADER, "FRAGMENT")}) {
        Text text;
        text.add("",
                 fmt::format("#version 300 es\nprecision highp float;\nprecision highp int;\n#define {}\n", stageName));
        text.add("", before);
        text.add("Frame.glsl", textOf("Frame.glsl"));
        text.add(name, own);
        const char* source = text.all.c_str();
        GLuint shader = glCreateShader(stage);
        glShaderSource(shader, 1, &source, nullptr);
        glCompileShader(shader);
        glAttachShader(_program, shader);
        // An attached shader is only marked for deletion and lives as long as the program holds
        // it, so its status and log can still be read below.
        glDeleteShader(shader);
        GLint good = 0;
        glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
        if (good) continue;
        char says[2000] = "";
        glGetShaderInfoLog(shader, sizeof says, nullptr, says);
        std::string fault = says;
        fault = fault.substr(0, fault.find('\n'));
        std::smatch place;
        // Finds the line in forms such as "0:57: " or "0:57(12): ". For 57 the place is
        // places[56], and what follows the match is kept as the message.
        if (std::regex_search(fault, place, std::regex(R"(\d+:(\d+)(\(\d+\))?:? *)")))
            if (auto line = std::stoul(place[1]); line > 0 && line <= text.places.size())
                fault = fmt::format("{}: {}", text.places[line - 1], place.suffix().str());
        // A constructor that throws gets no destructor call, so the program is deleted here.
        glDeleteProgram(std::exchange(_program, 0));
        throw std::runtime_error(fault);
    }
    glLinkProgram(_program);
    GLint good = 0;
    glGetProgramiv(_program, GL_LINK_STATUS, &good);
    if (!good) {
        char says[2000] = "";
        glGetProgramInfoLog(_program, sizeof says, nullptr, says);
        glDeleteProgram(std::exchange(_program, 0));
        throw std::runtime_error(fmt::format("assets/Shaders/{}: {}", name, says));
    }

    use();
    // In the order of Program::Unit, one name for each unit before material.
    const char* samplers[] = {"numbers", "palette", "shadows", "picture", "soft", "strips"};
    for (int unit = 0; unit < Unit::material; ++unit) glUniform1i(glGetUniformLocation(_program, samplers[unit]), unit);
    if (auto block = glGetUniformBlockIndex(_program, "Frame"); block != GL_INVALID_INDEX)
        glUniformBlockBinding(_program, block, 0);
}

// ---- targets -------------------------------------------------------------------------------------------------------
static std::size_t bytesOf(GLenum format) { return format == GL_RGBA16F ? 8 : format == GL_DEPTH_COMPONENT16 ? 2 : 4; }

// With several samples, colour and depth are renderbuffers, which no sampler can read: resolveInto
// has to copy them out. With one sample there is a single texture, either colour without depth or,
// for shadows, depth without colour. The new frame stays bound, but the viewport is not set until
// begin.
Target::Target(glm::ivec2 size, GLenum format, int samples) : size(size), _format(format), _samples(samples) {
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
        // A shadow sampler then gets the result of comparing depths instead of the depth itself.
        if (shadow) glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        glFramebufferTexture2D(GL_FRAMEBUFFER, shadow ? GL_DEPTH_ATTACHMENT : GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D,
                               _texture, 0);
    }
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw std::runtime_error(fmt::format("this device cannot draw into format {:#x}", format));
}

// Names that were never made are 0, which these calls ignore, so both kinds of target end here.
Target::~Target() {
    if (!_context.isBound()) return;
    glDeleteFramebuffers(1, &_frame);
    glDeleteTextures(1, &_texture);
    glDeleteRenderbuffers(1, &_colour);
    glDeleteRenderbuffers(1, &_depth);
}

std::size_t Target::bytes() const {
    const auto pixels = std::size_t(size.x) * std::size_t(size.y);
    // The 4 is the depth beside each colour sample: 100 by 100 in GL_RGBA16F with 4 samples gives
    // 10000 * 4 * 12 = 480000 bytes.
    return _samples > 1 ? pixels * std::size_t(_samples) * (bytesOf(_format) + 4) : pixels * bytesOf(_format);
}

void Target::begin() const {
    glBindFramebuffer(GL_FRAMEBUFFER, _frame);
    glViewport(0, 0, size.x, size.y);
}

// Both need the same size and format, as samples can't be scaled or converted on the way. Only
// colour is copied, and the samples are undefined afterwards, so draw anew before resolving again.
void Target::resolveInto(const Target& other) const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, other._frame);
    glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, size.x, size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    const GLenum done[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_ATTACHMENT};
    glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, 2, done);    // a phone then never writes the samples to memory
}

// The unit stays the active one. A target with several samples has no texture, so this would leave
// the unit empty.
void Target::read(int unit) const {
    glActiveTexture(GL_TEXTURE0 + GLenum(unit));
    glBindTexture(GL_TEXTURE_2D, _texture);
}

}
