/*
 * Records the interface as a list of quads and draws them all at the end of the frame. A frame
 * goes begin, drawing calls, end. Each call turns its box into pixels, packs what the shader needs
 * into four vectors, and adds a quad with the turn, alpha and grey of the group on top of the
 * stack. A new run starts wherever the clip, the picture or the material changes, and end makes
 * one instanced draw call of each run that has quads. No depth is tested, so what is added later
 * covers what came before; enter and leave, clip and unclip must come in pairs.
 */
#include "engine/widgets/Painter.h"

#include "engine/base/Application.h"
#include "engine/base/Log.h"
#include "engine/graphics/Material.h"

#include <cstddef>

namespace tindlewick {
namespace {

// The corners need no buffer: gl_VertexID 0 to 3 gives (-1,-1), (1,-1), (-1,1), (1,1), times half
// the box. Colours are multiplied by their alpha here, which the blending in end relies on.
// Pictures take their radius from mode.w, as their form is full with the clip box. For a material
// the turn is undone before the place is measured, so its shares run along the box even in a
// turned group.
constexpr const char* vertexShader = R"(layout(location = 0) in vec4 turn;
layout(location = 1) in vec4 box;
layout(location = 2) in vec4 map;
layout(location = 3) in vec4 form;
layout(location = 4) in vec4 from;
layout(location = 5) in vec4 to;
layout(location = 6) in vec4 mode;
uniform mat4 toScreen;
uniform vec4 image;
uniform vec2 group;
out vec2 at, place;
flat out vec2 size;
flat out vec4 map_, form_, from_, to_;
flat out float scale, alpha, grey, radius;
flat out int kind;

void main() {
    kind = int(mode.x);
    alpha = mode.y / 255.;
    grey = mode.z;
    radius = kind == 5 ? mode.w : form.x;
    mat2 turned = mat2(turn);
    scale = sqrt(abs(determinant(turned)));
    size = box.zw;
    // shadows and soft edges reach beyond their box
    float beyond = kind == 2 ? form.y * 3. + 1. : kind == 4 || kind == 5 ? 0. : .5;
    at = (vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2. - 1.) * (size + beyond);
    map_ = map;
    form_ = form;
    from_ = vec4(from.rgb * from.a, from.a);
    to_ = vec4(to.rgb * to.a, to.a);
    vec2 pixel = box.xy + turned * at;
#ifdef MATERIAL
    place = (inverse(turned) * (pixel - group) - image.xy) / image.zw;
#endif
    gl_Position = toScreen * vec4(pixel, 0, 1);
})";

// The numbers of kind are the order of the enum Kind in the header. cover measures the distance to
// the rounded edge in pixels of the screen: half a pixel inside gives 1, on the edge 0.5, half a
// pixel outside 0. A shadow finds its box again by undoing the shift in form.z and the growth in
// form.w. A sweep with share 0 needs the step at its end, or the soft edge would leave a thin line
// upwards.
constexpr const char* fragmentShader = R"(
in vec2 at, place;                   // in pixels from the middle of the box; as shares of the whole image
flat in vec2 size;                   // half the box
flat in vec4 map_, form_, from_, to_;
flat in float scale, alpha, grey, radius;
flat in int kind;
uniform sampler2D glyphs, picture;
out vec4 color;

float cover(vec2 p, vec2 half_, float radius) {
    vec2 q = abs(p) - half_ + radius;
    float outside = min(max(q.x, q.y), 0.) + length(max(q, 0.)) - radius;
    return clamp(.5 - outside * scale, 0., 1.);
}

vec2 bell(vec2 x) {                  // integral of the bell curve
    vec2 s = sign(x), a = abs(x);
    x = 1. + (.278393 + (.230389 + .078108 * a * a) * a) * a;
    x *= x;
    return s - s / (x * x);
}

// A rounded box blurred by a bell curve: exact across, four steps down.
float blurred(vec2 p, vec2 half_, float radius, float sigma) {
    if (sigma < .3)
        return cover(p, half_, radius);
    float low = p.y - half_.y, high = p.y + half_.y;
    float start = clamp(-3. * sigma, low, high), end = clamp(3. * sigma, low, high);
    float step_ = (end - start) / 4., y = start + step_ * .5, sum = 0.;
    for (int i = 0; i < 4; ++i, y += step_) {
        float delta = min(half_.y - radius - abs(p.y - y), 0.);
        float across = half_.x - radius + sqrt(max(0., radius * radius - delta * delta));
        vec2 integral = .5 + .5 * bell((p.x + vec2(-across, across)) * (.70710678 / sigma));
        sum += (integral.y - integral.x) * exp(-y * y / (2. * sigma * sigma)) / (2.50662827 * sigma) * step_;
    }
    return sum;
}

void main() {
    float blur = form_.y;
    if (kind <= 1) {
        float t = kind == 0 ? dot(vec3(at, 1), map_.xyz) : length(at - map_.xy) * map_.z + map_.w;
        color = mix(from_, to_, clamp(t, 0., 1.)) * cover(at, size, radius);
    } else if (kind == 2) {
        // not under the box itself: a plate that fades would show it
        bool hidden = cover(at + vec2(0, form_.z), size - form_.w, max(radius - form_.w, 0.)) == 1.;
        color = hidden ? vec4(0) : from_ * blurred(at, size, radius, blur);
    } else if (kind == 3) {
        color = from_ * cover(at, size, radius) * (1. - blurred(at - vec2(0, form_.z), size - form_.w, max(radius - form_.w, 0.), blur));
    } else if (kind == 4) {
        vec2 texel = map_.xy + (at / size * .5 + .5) * map_.zw;
        color = mix(from_, to_, at.y / size.y * .5 + .5);
        float ink = texture(glyphs, texel / vec2(textureSize(glyphs, 0))).r;
        // light on dark looks thinner than dark on light
        color *= ink + .24 * dot(color.rgb, vec3(.3, .6, .1)) * ink * (1. - ink);
    } else if (kind == 5) {
        vec2 texel = map_.xy + (at / size * .5 + .5) * map_.zw;
        color = textureLod(picture, texel, to_.r * 8.) * from_ * cover(at - form_.xy, form_.zw, radius);
    } else {
        float turn = fract(atan(at.x, -at.y) / 6.2831853);
        float edge = length(at) * 6.2831853 * scale;      // one pixel soft, at whatever distance
        color = from_ * cover(at, size, radius) * clamp((map_.x - turn) * edge + .5, 0., 1.) * step(1e-5, map_.x);
    }
    if (kind <= 2) {                 // a long dark gradient has few steps: noise below one of them hides the bands
        float noise = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(.06711056, .00583715)))) - .5;
        color.rgb += noise / 255. * color.a;
    }
#ifdef MATERIAL
    color = shade(color, place);
#endif
    color *= alpha;
    color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(.15, .52, .05))), grey);
})";

// The version line must come first in a shader, so the defines in `before` go between it and the
// source. A fault is thrown with the log as its text, cut to fit 1024 bytes; drawingOf catches it.
GLuint compile(GLenum kind, const std::string& before, const char* source) {
    GLuint shader = glCreateShader(kind);
    const char* texts[] = {"#version 300 es\nprecision highp float;\n", before.c_str(), source};
    glShaderSource(shader, 3, texts, nullptr);
    glCompileShader(shader);
    GLint good;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (!good) {
        char log[1024];
        glGetShaderInfoLog(shader, sizeof log, nullptr, log);
        throw std::runtime_error(log);
    }
    return shader;
}

// Adding a half rounds to the nearest byte: 0.5 becomes 128. The clamp comes first since a float
// outside the range of a byte cannot be converted; brightness above 1 is lost.
std::array<std::uint8_t, 4> bytesOf(Color color) {
    auto byte = [](float share) { return std::uint8_t(std::clamp(share, 0.f, 1.f) * 255 + 0.5f); };
    return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}

}

// The values of a material stand in one array; its text goes before the main part, with lines of its own count.
Painter::Drawing Painter::make(const Material* material) const {
    // Stays empty without a material, which leaves MATERIAL undefined and so the call of shade out
    // of the plain program.
    std::string own;
    if (material) {
        auto& shader = material->shader();
        // At least one row, as GLSL allows no array of size zero.
        own = fmt::format("#define MATERIAL\nuniform vec4 values[{}];\nuniform float seconds;\n",
                          std::max(1, shader.rows));
        // Bit i of the keywords switches on the keyword at index i: 5, binary 101, defines the
        // first and the third.
        for (std::size_t i = 0; i < shader.keywords.size(); ++i)
            if (material->keywords() >> i & 1) own += "#define " + shader.keywords[i] + "\n";
        // Each property becomes a macro for its place in the array: a colour in row 2 reads
        // values[2], a number in row 2, channel 1 reads values[2][1]. Textures get none.
        for (auto& property : shader.properties)
            if (property.kind != Shader::Kind::Texture)
                own += fmt::format("#define {} values[{}]{}\n", property.name, property.row,
                                   property.kind == Shader::Kind::Color ? "" : fmt::format("[{}]", property.channel));
        // Restarts the count of lines, so that a fault in the log names the line in the material's
        // own text.
        own += "#line 1\n" + shader.text + "\n";
    }
    Drawing drawing{glCreateProgram()};
    for (GLuint shader : {compile(GL_VERTEX_SHADER, material ? "#define MATERIAL\n" : "", vertexShader),
                          compile(GL_FRAGMENT_SHADER, own, fragmentShader)}) {
        glAttachShader(drawing.program, shader);
        // Only marks the shader: it lives on while it is attached and goes with the program.
        glDeleteShader(shader);
    }
    glLinkProgram(drawing.program);
    // glUniform1i writes to the program in use. The two texture units are set once here, since a
    // program keeps its uniforms.
    glUseProgram(drawing.program);
    auto find = [&](const char* name) { return glGetUniformLocation(drawing.program, name); };
    glUniform1i(find("glyphs"), GlyphStore::unit);
    glUniform1i(find("picture"), PictureStore::unit);
    // A uniform that the program lacks or does not use is found at -1, and OpenGL ignores what is
    // written there. So end may set the values of a material even when a plain program stands in
    // for it.
    drawing.toScreen = find("toScreen"), drawing.values = find("values"), drawing.image = find("image");
    drawing.group = find("group"), drawing.seconds = find("seconds");
    return drawing;
}

// A shader with a fault shows the image without it, and tells once.
const Painter::Drawing& Painter::drawingOf(const Material* material) {
    // Materials with the same shader and keywords share one program; what differs between them is
    // set for each run in end. The plain program has the key of null and 0.
    std::pair key{material ? &material->shader() : nullptr, material ? material->keywords() : 0};
    if (auto known = _drawings.find(key); known != _drawings.end()) return known->second;
    try {
        // The right side runs first, so a throw from make leaves no entry behind.
        return _drawings[key] = make(material);
    } catch (const std::runtime_error& fault) {
        // Without the plain program there is nothing to fall back on, so its fault goes on to the
        // caller, out of the constructor too.
        if (!material) throw;
        std::string_view first = fault.what();    // the others follow from it
        logError("assets/{}.glsl: {}", material->shader().name, first.substr(0, first.find('\n')));
        // Kept under the key of the faulty shader, so the next call finds it and neither compiles
        // nor logs again. It is a program of its own, not a second mention of the plain one,
        // because the destructor deletes the program of each entry.
        return _drawings[key] = make(nullptr);
    }
}

// The plain program is built at once, so that a fault in it shows here and not in the middle of a
// frame.
Painter::Painter() {
    drawingOf(nullptr);
    glGenVertexArrays(1, &_array);
    glGenBuffers(1, &_buffer);
    glBindVertexArray(_array);
    for (GLuint i = 0; i < 7; ++i) {
        glEnableVertexAttribArray(i);
        // Moves on by one Quad for each instance instead of each corner. This is kept in the
        // vertex array; the pointers themselves change with each run and are set in end.
        glVertexAttribDivisor(i, 1);
    }
    glBindVertexArray(0);
}

Painter::~Painter() {
    // With the context gone its objects are gone too, and the same numbers might name others in a
    // new one.
    if (!isBound()) return;
    glDeleteBuffers(1, &_buffer);
    glDeleteVertexArrays(1, &_array);
    for (auto& [key, drawing] : _drawings) glDeleteProgram(drawing.program);
}

// Quads recorded before this still hold their old coordinates in the stores, so the whole frame
// has to be recorded again from begin.
void Painter::forgetPictures() {
    if (_glyphs.isFull()) _glyphs.clear();
    if (_pictures.isFull()) _pictures.clear();
}

// Empties the lists but leaves one group, one clip of the whole target and one open run, on which
// the other methods rely when they read the back of each list.
void Painter::begin(glm::ivec2 size, float unit, const glm::mat4* world) {
    _size = size;
    _unit = unit;
    float across = 2 / float(size.x), down = -2 / float(size.y);
    // Pixels, y down, to the range from -1 to 1, y up: in a target 800 wide x = 0 goes to -1, 400
    // to 0 and 800 to 1, while y = 0 goes to 1. The matrix is written column by column.
    _toScreen = world ? *world : glm::mat4(across, 0, 0, 0, 0, down, 0, 0, 0, 0, 1, 0, -1, 1, 0, 1);
    _quads.clear();
    _runs.clear();
    _groups.assign(1, {});
    _clips.assign(1, {0, 0, size.x, size.y});
    startRun(_pictures.texture(), _clips[0]);
}

int Painter::end() {
    // Letters and icons ask for their masks while the frame is recorded, so the upload has to come
    // before the first draw.
    _glyphs.upload();
    glViewport(0, 0, _size.x, _size.y);
    glEnable(GL_BLEND);
    glEnable(GL_SCISSOR_TEST);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    // One for the source, not its alpha: the shader has multiplied the colours already.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glActiveTexture(GL_TEXTURE0 + GlyphStore::unit);
    glBindTexture(GL_TEXTURE_2D, _glyphs.texture());
    glActiveTexture(GL_TEXTURE0 + PictureStore::unit);
    glBindVertexArray(_array);
    glBindBuffer(GL_ARRAY_BUFFER, _buffer);
    // One upload for the whole frame; the runs read their parts of it by offset.
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(_quads.size() * sizeof(Quad)), _quads.data(), GL_STREAM_DRAW);

    // The last run is still open, as no other has followed to close it. After this, each run
    // reaches from the end of the one before to its own: ends 5, 5, 9 draw quads 0 to 4 and 5 to
    // 8, and skip the empty run.
    _runs.back().end = _quads.size();
    std::size_t start = 0;
    int calls = 0;
    const Drawing* last = nullptr;
    for (const auto& run : _runs) {
        if (run.end == start) continue;
        auto& drawing = drawingOf(run.material);
        // Addresses in a map stay when entries are added, so they tell whether the program
        // changes. A program made just now has a new address, and is therefore put in use with its
        // matrix here.
        if (std::exchange(last, &drawing) != &drawing) {
            glUseProgram(drawing.program);
            glUniformMatrix4fv(drawing.toScreen, 1, false, &_toScreen[0][0]);
        }
        // Set for each run and not just for a new program, as two materials may share one program
        // with different values.
        if (run.material) {
            auto values = run.material->values();
            glUniform4fv(drawing.values, GLsizei(values.size()), reinterpret_cast<const float*>(values.data()));
            glUniform4fv(drawing.image, 1, run.image.data());
            glUniform2f(drawing.group, run.group.x, run.group.y);
            // Wrapped while still in the precision of fmod, since a float that counts for long
            // loses the fine steps an animation needs. It starts again from 0 each hour.
            glUniform1f(drawing.seconds, float(std::fmod(Application::current().time(), 3600)));
        }
        // OpenGL ES 3.0 cannot start at a later instance, so the pointers move to the first quad
        // of the run instead. Colours are scaled to 0 to 1; mode is not, as the shader wants the
        // kind and the radius as whole numbers.
        auto field = [&](GLuint i, GLenum type, std::size_t offset) {
            glVertexAttribPointer(i, 4, type, i == 4 || i == 5, sizeof(Quad),
                                  reinterpret_cast<void*>(start * sizeof(Quad) + offset));
        };
        field(0, GL_FLOAT, offsetof(Quad, turn));
        field(1, GL_FLOAT, offsetof(Quad, box));
        field(2, GL_FLOAT, offsetof(Quad, map));
        field(3, GL_FLOAT, offsetof(Quad, form));
        field(4, GL_UNSIGNED_BYTE, offsetof(Quad, from));
        field(5, GL_UNSIGNED_BYTE, offsetof(Quad, to));
        field(6, GL_UNSIGNED_BYTE, offsetof(Quad, mode));
        // OpenGL counts from the lower edge: in a target 600 high, a clip at 100 from above and 50
        // high starts at 450.
        glScissor(run.clip[0], _size.y - run.clip[1] - run.clip[3], run.clip[2], run.clip[3]);
        // Goes to the picture unit, which was made active last, above the loop.
        glBindTexture(GL_TEXTURE_2D, run.picture);
        glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(run.end - start));
        start = run.end;
        ++calls;
    }
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_BLEND);
    glBindVertexArray(0);
    return calls;
}

// Works out the whole state of the inner group from the one around it, so that add need not walk
// up the stack. The place is rounded in pixels before it is turned: 3 units at 1.5 pixels each are
// 4.5 and become 5. It has to use the outer turn, so it comes before the turn is changed.
void Painter::enter(const Group& group) {
    auto inner = _groups.back();
    auto [a, b, c, d] = inner.turn;
    float left = std::round(group.place.x * _unit), top = std::round(group.place.y * _unit);
    inner.place += vec2(a * left + c * top, b * left + d * top);
    if (group.degrees != 0 || group.scale != vec2(1)) {
        float cosine = std::cos(glm::radians(group.degrees)), sine = std::sin(glm::radians(group.degrees));
        // (e, f) is where across leads, (g, h) where down leads. As y goes down, 90 degrees sends
        // across to (0, 1), which is clockwise on the screen. The outer turn is then applied to
        // both.
        float e = cosine * group.scale.x, f = sine * group.scale.x, g = -sine * group.scale.y,
              h = cosine * group.scale.y;
        inner.turn = {a * e + c * f, b * e + d * f, a * g + c * h, b * g + d * h};
    }
    // Opacities multiply: half within half gives 128, then 64. A very small one rounds to 0, and
    // then isHidden is true. Grey, once on, stays on for all groups within.
    inner.alpha = std::uint8_t(std::lround(float(inner.alpha) * std::clamp(group.alpha, 0.f, 1.f)));
    inner.grey |= std::uint8_t(group.grey);
    _groups.push_back(inner);
}

// Groups already entered and quads already added stay where they are, since each holds its full
// place. Each call rounds for itself: ten shifts of 0.3 pixels move nothing, one of 3 pixels moves
// 3.
void Painter::shift(vec2 by) {
    auto& group = _groups.back();
    auto [a, b, c, d] = group.turn;
    float left = std::round(by.x * _unit), top = std::round(by.y * _unit);
    group.place += vec2(a * left + c * top, b * left + d * top);
}

void Painter::startRun(Run run) {
    if (!_runs.empty()) {
        _runs.back().end = _quads.size();
        // Drops the run before if it got no quads, so a clip followed at once by a material leaves
        // one run. Neighbours that are alike are not joined: a clip and unclip with nothing
        // between still cost a draw call if quads stand on both sides.
        if (_runs.size() > 1 ? _runs[_runs.size() - 2].end == _quads.size() : _quads.empty()) _runs.pop_back();
    }
    _runs.push_back(run);
}

void Painter::startRun(GLuint picture, const Clip& clip) {
    // Starts from a copy of the last run, so that a material goes on through changes of clip and
    // picture.
    auto run = _runs.empty() ? Run{} : _runs.back();
    run.picture = picture, run.clip = clip;
    startRun(run);
}

void Painter::setMaterial(const Material* material, const Area& box) {
    auto run = _runs.back();
    auto pixels = place(box, 0, 0).box;
    // Only the place of the group is kept; the shader takes the turn from each quad. So the shares
    // fit quads that have the same turn as the group at this call.
    run.material = material, run.group = _groups.back().place;
    // At least one pixel, as the shader divides by the size, and the call that ends a material
    // comes with an empty box.
    run.image = {pixels.x, pixels.y, std::max(1.f, pixels.width), std::max(1.f, pixels.height)};
    startRun(run);
}

// Upright boxes only: of a turned group the box around it.
void Painter::clip(const Area& box) {
    // All four corners are needed, since in a turned group any of them may be the outermost.
    const auto& [turn, place, ink, alpha, grey] = _groups.back();
    auto corner = [&](float x, float y) {
        return place + vec2(turn[0] * x + turn[2] * y, turn[1] * x + turn[3] * y) * _unit;
    };
    auto a = corner(box.x, box.y), b = corner(box.x + box.width, box.y + box.height);
    auto c = corner(box.x, box.y + box.height), d = corner(box.x + box.width, box.y);
    auto least = glm::min(glm::min(a, b), glm::min(c, d)), most = glm::max(glm::max(a, b), glm::max(c, d));
    auto [x, y, width, height] = _clips.back();
    // Cut to the clip around it. The right edge is held at or beyond the left, so a box from 120
    // to 150 in a clip from 0 to 100 gives 100 and 100: width 0, not a negative one, which
    // glScissor refuses.
    int left = std::clamp(int(std::lround(least.x)), x, x + width);
    int top = std::clamp(int(std::lround(least.y)), y, y + height);
    int right = std::clamp(int(std::lround(most.x)), left, x + width);
    int bottom = std::clamp(int(std::lround(most.y)), top, y + height);
    _clips.push_back({left, top, right - left, bottom - top});
    startRun(_runs.back().picture, _clips.back());
}

void Painter::unclip() {
    // Needs a clip before it: the first entry belongs to begin and has to stay.
    _clips.pop_back();
    startRun(_runs.back().picture, _clips.back());
}

// Compares the upright box around the turned one: a square with half sides of 10, turned by 45
// degrees, reaches 14.1 each way. So near a corner it may call something visible that is not, but
// not the reverse. Touching is not outside. Shadows reach beyond their box, so the caller has to
// count them in.
bool Painter::isOutside(const Area& box) const {
    const auto& group = _groups.back();
    auto [a, b, c, d] = group.turn;
    vec2 half = vec2(box.width, box.height) * (_unit / 2);
    vec2 middle = box.middle() * _unit;
    vec2 at = group.place + vec2(a * middle.x + c * middle.y, b * middle.x + d * middle.y);
    vec2 reach{std::abs(a) * half.x + std::abs(c) * half.y, std::abs(b) * half.x + std::abs(d) * half.y};
    auto [x, y, width, height] = _clips.back();
    return at.x + reach.x < float(x) || at.y + reach.y < float(y) || at.x - reach.x > float(x + width)
           || at.y - reach.y > float(y + height);
}

float Painter::thickness(float units) const {
    // At 2 pixels per unit 0.2 becomes 1 and -3 becomes -6; zero stays zero, so no growth remains
    // no growth.
    return units == 0 ? 0 : std::copysign(std::max(1.f, std::abs(units) * _unit), units);
}

Painter::Placed Painter::place(const Area& box, float radius, float grow) const {
    // Rounds both edges and not the width, so that neighbours meet without a gap: at 1.5 pixels
    // per unit, boxes from 0 to 3 and 3 to 6 become 0 to 5 and 5 to 9.
    float left = std::round(box.x * _unit), top = std::round(box.y * _unit), more = thickness(grow);
    Area pixels =
        Area{left, top, std::round((box.x + box.width) * _unit) - left, std::round((box.y + box.height) * _unit) - top}
            .grown(more);
    // The radius grows with the box, which keeps the two edges of a ring parallel. It is capped at
    // half the shorter side, where the box becomes a pill, and cannot fall below 0 when the box
    // shrinks.
    return {pixels, std::max(0.f, std::min({radius * _unit + more, pixels.width / 2, pixels.height / 2}))};
}

void Painter::add(Kind kind, const Area& pixels, std::array<float, 4> map, std::array<float, 4> form, Color from,
                  Color to, std::uint8_t radius) {
    // Callers that intersect boxes rely on this: boxes that do not meet give a negative size and
    // are dropped here.
    if (pixels.width <= 0 || pixels.height <= 0) return;
    const auto& group = _groups.back();
    auto middle = pixels.middle();
    auto [a, b, c, d] = group.turn;
    _quads.push_back({group.turn,
                      {group.place.x + a * middle.x + c * middle.y, group.place.y + b * middle.x + d * middle.y,
                       pixels.width / 2, pixels.height / 2},
                      map,
                      form,
                      bytesOf(from),
                      bytesOf(to),
                      {kind, group.alpha, group.grey, radius}});
}

void Painter::ring(const Area& box, float radius, Color color, float width) {
    // Grows the box by the width, and the shader cuts the inside out again: 10 by 10 with width 1
    // at one pixel per unit is 12 by 12 without its middle. No blur keeps both edges sharp.
    auto [pixels, round] = place(box, radius, width);
    add(Inner, pixels, {}, {round, 0, 0, thickness(width)}, color, color);
}

void Painter::shape(const Area& box, float radius, const Fill& fill) {
    auto [pixels, round] = place(box, radius, 0);
    // Divides below, so start and end have to differ.
    float w = pixels.width, h = pixels.height, length = fill.end - fill.start;
    if (fill.way == FillWay::Round) {
        float x = (fill.middle.x - 0.5f) * w, y = (fill.middle.y - 0.5f) * h;
        float corner = std::hypot(std::abs(x) + w / 2, std::abs(y) + h / 2);
        // The shader takes the distance times the third number plus the fourth. From 0.25 to 0.75,
        // halfway to the farthest corner gives 1 - 0.5 = 0.5, the even mix; the middle gives -0.5
        // and is clamped to the first colour.
        add(Radial, pixels, {x, y, 1 / (corner * length), -fill.start / length}, {round}, fill.from, fill.to);
    } else {
        bool down = fill.way == FillWay::Down;
        // Measured from the middle of the box, hence the 0.5: at width 200 from 0 to 1, the left
        // edge gives -100 / 200 + 0.5 = 0 and the right edge 1.
        add(Linear, pixels, {down ? 0 : 1 / (w * length), down ? 1 / (h * length) : 0, (0.5f - fill.start) / length},
            {round}, fill.from, fill.to);
    }
}

void Painter::sweep(const Area& box, float radius, Color color, float share) {
    auto [pixels, round] = place(box, radius, 0);
    add(Sweep, pixels, {share}, {round}, color, color);
}

void Painter::shadow(const Area& box, float radius, Color color, float blur, float down, float grow) {
    auto [pixels, round] = place(box, radius, grow);
    // The same shift goes into form, where the shader uses it to leave out what lies under the
    // box. The two must stay equal, or the hole would slip away from the box.
    pixels.y += down * _unit;
    add(Shadow, pixels, {}, {round, blur * _unit / 2, down * _unit, thickness(grow)}, color, color);
}

void Painter::inner(const Area& box, float radius, Color color, float blur, float down, float width) {
    auto [pixels, round] = place(box, radius, 0);
    // What is drawn is the box without a hole that is moved down and made smaller by width. With
    // no blur, no width and a down of 1, just a line along the upper edge is left.
    add(Inner, pixels, {}, {round, blur * _unit / 2, thickness(down), thickness(width)}, color, color);
}

void Painter::addPicture(const Area& clip, float radius, const PictureStore::Place& from, const Area& place,
                         Color tint) {
    // Other kinds do not read the picture, so shapes and letters go on in the same run.
    if (_runs.back().picture != from.texture) startRun(from.texture, _clips.back());
    auto [cut, round] = this->place(clip, radius, 0);
    auto [whole, unused] = this->place(place, 0, 0);
    float left = std::max(cut.x, whole.x), top = std::max(cut.y, whole.y);
    Area pixels{left, top, std::min(cut.x + cut.width, whole.x + whole.width) - left,
                std::min(cut.y + cut.height, whole.y + whole.height) - top};
    // If the place has no width or height this is no usable number, but then the visible part is
    // empty too and add drops it.
    float across = from.width / whole.width, down = from.height / whole.height;
    auto offset = cut.middle() - pixels.middle();
    // Shows the part of the place that lies in the clip: 50 to 150 of a place from 0 to 200 reads
    // from 0.25 on, half the width. The corners are rounded on the clip box, not on the part,
    // hence its offset and half size in form. The detail travels as a share of 8 in a colour byte,
    // and the radius in whole pixels up to 255.
    add(Image, pixels,
        {from.x + (pixels.x - whole.x) * across, from.y + (pixels.y - whole.y) * down, pixels.width * across,
         pixels.height * down},
        {offset.x, offset.y, cut.width / 2, cut.height / 2}, tint, {from.detail / 8, 0, 0, 1},
        std::uint8_t(std::min(255.f, std::round(round))));
}

// In a group that makes it larger, what is drawn is read larger: in steps, or what grows would need another one in each
// frame.
float Painter::detail(float most) const {
    const auto& turn = _groups.back().turn;
    const float scale = std::min(std::hypot(turn[0], turn[1]), most);
    // Steps of the square root of 2, rounded up: 1.2 gives 1.41 and 3 gives 4. Below 1.1 nothing
    // is read larger.
    return scale < 1.1f ? 1 : std::exp2(std::ceil(2 * std::log2(scale)) / 2);
}

void Painter::picture(const Area& clip, float radius, const std::string& path, const Area& place, Color tint) {
    addPicture(clip, radius, _pictures.place(path, place.width * detail(2) * _unit), place, tint);
}

void Painter::texture(const Area& clip, float radius, GLuint texture, const Area& place, Color tint) {
    addPicture(clip, radius, {texture, 0, 0, 1, 1, 0}, place, tint);
}
void Painter::drawing(const Area& box, GLuint texture) {
    // Starts at the far edge and reads backwards, which turns the picture upright.
    addPicture(box, 0, {texture, 0, 1, 1, -1, 0}, box, {1, 1, 1, 1});
}

// Letters that are large already stay as they are: a title that grows would fill the store.
float Painter::detailOfMask(float pixels) const {
    constexpr float large = 48;
    return pixels > large ? 1 : detail(4);
}

void Painter::addMask(const GlyphStore::Mask& mask, float x, float y, Color color, float detail) {
    // The mask has detail times the pixels of the group, so its place and size are divided, while
    // the part to read stays in pixels of the store.
    add(Mask,
        {(x + float(mask.left)) / detail, (y - float(mask.top)) / detail, float(mask.width) / detail,
         float(mask.height) / detail},
        {float(mask.x), float(mask.y), float(mask.width), float(mask.height)}, {}, color, color);
}

void Painter::icon(const Glyph& icon, vec2 corner, float size, Color color, const Area* part, float shade) {
    const float detail = detailOfMask(size * _unit);
    float left = std::round(corner.x * _unit) * detail, pixels = size * _unit;
    const auto& mask = _glyphs.mask(icon, pixels * detail, left, shade * _unit * detail);
    // The glyph stands on the lower edge of the icon's box. Corner and size are rounded before
    // they are enlarged, so the icon keeps its pixel at any detail.
    float top = (std::round(corner.y * _unit) + std::round(pixels)) * detail;
    if (!part) return addMask(mask, left, top, color, detail);
    auto cut = place(*part, 0, 0).box;
    Area whole{(left + float(mask.left)) / detail, (top - float(mask.top)) / detail, float(mask.width) / detail,
               float(mask.height) / detail};
    float x = std::max(cut.x, whole.x), y = std::max(cut.y, whole.y);
    Area shown{x, y, std::min(cut.x + cut.width, whole.x + whole.width) - x,
               std::min(cut.y + cut.height, whole.y + whole.height) - y};
    // Each pixel cut away skips detail pixels of the mask: 5 hidden at the left with a detail of 2
    // start the reading 10 further on.
    add(Mask, shown,
        {float(mask.x) + (x - whole.x) * detail, float(mask.y) + (y - whole.y) * detail, shown.width * detail,
         shown.height * detail},
        {}, color, color);
}

void Painter::letter(const Glyph& glyph, float size, vec2 baseline, Color color, float shade) {
    const float detail = detailOfMask(size * _unit);
    float pixels = size * _unit * detail, pen = baseline.x * _unit * detail + glyph.x * pixels;
    const auto& mask = _glyphs.mask(glyph, pixels, pen, shade * _unit * detail);
    // The height is rounded to a pixel of the enlarged mask, so the rows of the mask fall on whole
    // pixels there.
    addMask(mask, pen, std::round(baseline.y * _unit * detail - glyph.y * pixels), color, detail);
}

void Painter::frame(const Area& box, const Glyph& slices, const Glyph& bead, Color above, Color below) {
    auto [pixels, round] = place(box, 0, 0);
    float pen = 0;
    const auto& mask = _glyphs.mask(slices, 96 * _unit, pen);
    float slice = std::round(32 * _unit), rest = float(mask.width) - slice;
    const std::array<float, 3> from{0, slice, rest};
    // In a box narrower than two slices the middle column gets a negative width and is dropped by
    // add, and the corners overlap: 50 wide with slices of 32 gives 0, 32, 18, 50.
    const std::array<float, 4> x{0, slice, pixels.width - slice, pixels.width},
        y{0, slice, pixels.height - slice, pixels.height};
    const std::array<Color, 4> tint{above, mix(above, below, 0.667f), below, below};

    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            if (row == 1 && column == 1) continue;
            // Corners are shown as they are; the edges between them stretch a single row or column
            // of the mask, so they have no pattern along their length.
            add(Mask, {pixels.x + x[column], pixels.y + y[row], x[column + 1] - x[column], y[row + 1] - y[row]},
                {float(mask.x) + from[column], float(mask.y) + from[row], column == 1 ? 1 : slice,
                 row == 1 ? 1 : slice},
                {}, tint[row], tint[row + 1]);
        }
    // Added after the slices, so the beads lie on top of the corners.
    for (float left : {0.f, box.width - 8})
        for (float top : {0.f, box.height - 8}) icon(bead, {box.x + left, box.y + top}, 8, above);
}

}
