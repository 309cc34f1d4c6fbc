/*
 * Draws one picture of the world with OpenGL. draw() picks surfaces of the right size, sends the
 * frame's uniforms, numbers and instances, then runs shadow map, solids, sky, marks and glows,
 * resolves the samples and may blur the distance; show() afterwards lays the result over whatever
 * is being drawn into. Meshes share one vertex and one index buffer, filled on first use and
 * packed anew when they run out of room. The flag _light, settled at the start of draw(), picks
 * between two builds of the sky, glow, fire and last programs and has to stay as it is until
 * show().
 */
#include "engine/graphics/WorldPainter.h"

#include "engine/graphics/Shader.h"
#include "engine/graphics/Texture.h"

#include <glm/gtc/matrix_transform.hpp>

namespace tindlewick::graphics {

// Texels to a row of the numbers texture, four floats each: number 200 lies in row 1, column 8.
constexpr int numbersWide = 192;                    // as in Instance.glsl
// Row 0 stays white, since upload() puts strip i into row i + 1; so 127 strips have room.
constexpr int stripWide = 256, stripCount = 128;    // as in Instance.glsl
// Height of the shadow map over its width: a side of 1792 gives 1280 rows.
constexpr float shadowShape = 1280 / 1792.f;

/// The uniform block of Frame.glsl.
struct FrameBlock {
    // Built from mat4 and vec4 alone, whose sizes are multiples of 16 bytes, so std140 adds no
    // gaps either. setFrame() fills the block by position: a new member must go into both lists at
    // the same place.
    glm::mat4 view, unview, sunView, sunTilt;
    // Fourth components often carry a number of their own, such as the time beside eye, the flames
    // beside sun and the rim beside front.
    vec4 eye, right, up, middle, towardsSun, sun, sky, ground, front, fog, fogByPlace, fogByEye, horizon, haze, zenith,
        leaves, blur, pixels, shade;
    vec4 lampCount, lampPlaces[4], lamps[4];
};

// Needs a current context. Vertex layouts are set once here and kept by the vertex arrays, so
// later draws just refill the buffers; the layout of the solids is left to grow().
WorldPainter::WorldPainter() {
    for (auto* buffer : {&_frame, &_instances, &_sparks, &_discs, &_fires, &_vertices, &_indices})
        glGenBuffers(1, buffer);
    glGenVertexArrays(1, &_solidArray);
    glGenVertexArrays(1, &_sparkArray);
    glBindVertexArray(_sparkArray);
    // glVertexAttribPointer() records the buffer bound at that moment, so this has to come before
    // the loop.
    glBindBuffer(GL_ARRAY_BUFFER, _sparks);
    for (auto [i, length, offset] :
         {std::tuple(0, 3, offsetof(Spark, position)), std::tuple(1, 4, offsetof(Spark, light)),
          std::tuple(2, 2, offsetof(Spark, round))}) {
        glEnableVertexAttribArray(GLuint(i));
        glVertexAttribPointer(GLuint(i), length, GL_FLOAT, false, sizeof(Spark), reinterpret_cast<void*>(offset));
    }
    // Lays a struct out as count attributes of four floats, 16 bytes apart. Disc and Blaze must
    // therefore be whole multiples of 16 bytes, or the stride would miss the next element.
    auto fours = [](GLuint& array, GLuint buffer, GLuint count) {    // one for each shape
        glGenVertexArrays(1, &array);
        glBindVertexArray(array);
        glBindBuffer(GL_ARRAY_BUFFER, buffer);
        for (GLuint i = 0; i < count; ++i) {
            glEnableVertexAttribArray(i);
            glVertexAttribPointer(i, 4, GL_FLOAT, false, GLsizei(count * 16),
                                  reinterpret_cast<void*>(std::size_t(i) * 16));
            // The attributes advance once per instance, so none of them tells the four corners of
            // a strip apart; that is left to the vertex number.
            glVertexAttribDivisor(i, 1);
        }
    };
    fours(_discArray, _discs, sizeof(Disc) / 16);
    fours(_fireArray, _fires, sizeof(Blaze) / 16);
    glBindVertexArray(0);

    GLint most = 1;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    _samples = std::min(4, most);
    auto* extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
    // A null answer counts as no extensions, which turns light pictures off instead of reading
    // through the pointer.
    std::string_view has = extensions ? extensions : "";
    // draw() renders light pictures into GL_RGBA16F, a format that needs one of these extensions
    // to be drawn into on OpenGL ES 3.
    _canDrawLight =
        has.find("GL_EXT_color_buffer_float") != has.npos || has.find("GL_EXT_color_buffer_half_float") != has.npos;
    // Index 1 of each pair is built with LIGHT, so the draws can index with _light itself.
    for (int light : {0, 1}) {
        auto with = [&](std::vector<std::string> defines) {
            if (light) defines.push_back("LIGHT");
            return defines;
        };
        _sky[light] = std::make_unique<Program>("Backdrop", with({}));
        _last[light] = std::make_unique<Program>("Last", with({}));
        _glow[light] = std::make_unique<Program>("Spark", with({}));
        _glowDisc[light] = std::make_unique<Program>("Spark", with({"DISC"}));
        _cover[light] = std::make_unique<Program>("Spark", with({"COVER"}));
        _coverDisc[light] = std::make_unique<Program>("Spark", with({"COVER", "DISC"}));
        _fire[light] = std::make_unique<Program>("Fire", with({}));
    }
    _soften = std::make_unique<Program>("Soften");
    // There are no meshes yet, so this only allocates room for 65536 vertices and 131072 indices
    // and sets the layout of the solids.
    grow(1 << 16, 1 << 17);

    // Where a material has no texture, it reads white.
    auto make = [](GLuint& name, int unit, glm::ivec2 size) {
        glGenTextures(1, &name);
        glActiveTexture(GL_TEXTURE0 + GLenum(unit));
        glBindTexture(GL_TEXTURE_2D, name);
        std::vector<std::uint8_t> white(std::size_t(size.x * size.y * 4), 255);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, size.x, size.y, 0, GL_RGBA, GL_UNSIGNED_BYTE, white.data());
        // There are no smaller levels, and the default minifying filter asks for them; without
        // this the texture would be incomplete and could not be sampled properly.
        for (auto filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
            glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
        for (auto side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, side, GL_CLAMP_TO_EDGE);
    };
    make(_white, Program::material, {1, 1});
    // All rows start white, so a strip that has not been sent yet reads white as well.
    make(_strips, Program::strips, {stripWide, stripCount});
}

WorldPainter::~WorldPainter() {
    // Names belong to the context that made them; under another one the same numbers could stand
    // for foreign objects.
    if (!_context.isBound()) return;
    for (auto buffer : {_frame, _instances, _sparks, _discs, _fires, _vertices, _indices}) glDeleteBuffers(1, &buffer);
    for (auto array : {_solidArray, _sparkArray, _discArray, _fireArray}) glDeleteVertexArrays(1, &array);
    // Names not made yet are 0, which glDeleteTextures() ignores: _numbers waits for the first
    // upload and _palette for the first model that brings one.
    for (auto texture : {_numbers, _palette, _strips, _white}) glDeleteTextures(1, &texture);
    for (auto& [texture, picture] : _pictures) glDeleteTextures(1, &picture.name);
}

// ---- meshes and pictures -------------------------------------------------------------------------------------------
void WorldPainter::grow(std::size_t vertices, std::size_t indices) {
    // Also drops an entry that meshOf() has just added and not filled in, so its reference must
    // not be used after growing.
    std::erase_if(_meshes, [](auto& mesh) { return !mesh.second.model; });
    _vertexCount = _indexCount = 0;
    // Summed here just to find the room needed, then counted again by put() below. The room grows
    // by half until it is enough: 65536, 98304, 147456 vertices.
    for (auto& [model, mesh] : _meshes) _vertexCount += mesh.vertices, _indexCount += mesh.indices;
    while (_vertexRoom < _vertexCount + vertices) _vertexRoom = std::max<std::size_t>(1 << 16, _vertexRoom * 3 / 2);
    while (_indexRoom < _indexCount + indices) _indexRoom = std::max<std::size_t>(1 << 17, _indexRoom * 3 / 2);

    // The binding of the index buffer is part of the vertex array, so the array has to be bound
    // first.
    glBindVertexArray(_solidArray);
    glBindBuffer(GL_ARRAY_BUFFER, _vertices);
    // New storage drops the old content, which is why each mesh is put again further down.
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(_vertexRoom * sizeof(Vertex)), nullptr, GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(_indexRoom * 4), nullptr, GL_STATIC_DRAW);
    auto at = [](std::size_t offset) { return reinterpret_cast<void*>(offset); };
    for (GLuint i = 0; i < 4; ++i) glEnableVertexAttribArray(i);
    glVertexAttribPointer(0, 3, GL_FLOAT, false, sizeof(Vertex), at(offsetof(Vertex, position)));
    // Signed bytes arrive in the shader as -1 to 1, the tint's unsigned ones as 0 to 1.
    glVertexAttribPointer(1, 4, GL_BYTE, true, sizeof(Vertex), at(offsetof(Vertex, normal)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, true, sizeof(Vertex), at(offsetof(Vertex, tint)));
    // Attribute 3 advances per instance. Its pointer is set in drawBatches(), as each batch starts
    // at another instance.
    glVertexAttribDivisor(3, 1);

    _vertexCount = _indexCount = 0;
    for (auto& [model, mesh] : _meshes) {
        // The place must be set before put(), which writes there and moves both counts on to the
        // next free place.
        mesh.firstVertex = std::uint32_t(_vertexCount), mesh.firstIndex = std::uint32_t(_indexCount);
        put(mesh);
    }
}

// Copies a model to the place already noted in its mesh. It checks no room; meshOf() and grow()
// see to that beforehand.
void WorldPainter::put(const Mesh& mesh) {
    auto& model = *mesh.model;
    std::vector<std::uint32_t> indices(model.indices);
    // The draw call takes no base vertex, so the indices are moved instead: index 5 of a mesh
    // whose first vertex is 1000 becomes 1005.
    for (auto& index : indices) index += mesh.firstVertex;
    glBindVertexArray(_solidArray);
    glBindBuffer(GL_ARRAY_BUFFER, _vertices);
    glBufferSubData(GL_ARRAY_BUFFER, GLintptr(mesh.firstVertex * sizeof(Vertex)),
                    GLsizeiptr(model.vertices.size() * sizeof(Vertex)), model.vertices.data());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
    glBufferSubData(GL_ELEMENT_ARRAY_BUFFER, GLintptr(mesh.firstIndex) * 4, GLsizeiptr(indices.size() * 4),
                    indices.data());
    _vertexCount += mesh.vertices, _indexCount += mesh.indices;
    if (_palette || model.palette.empty()) return;

    // One palette serves all models: the first that has one sets it, and those of later models are
    // not read. It must hold 32 by 32 texels of four bytes.
    glGenTextures(1, &_palette);
    glActiveTexture(GL_TEXTURE0 + Program::palette);
    glBindTexture(GL_TEXTURE_2D, _palette);
    // Stored as sRGB, so sampling gives linear colours, as linear() does for those in setFrame().
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_SRGB8_ALPHA8, 32, 32);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 32, 32, GL_RGBA, GL_UNSIGNED_BYTE, model.palette.data());
    // Without blending between texels, neighbouring colours of the palette cannot bleed into each
    // other.
    for (auto filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, filter, GL_NEAREST);
}

// Gives the place of a model in the shared buffers and uploads it on first use. The places hold
// until the next grow().
const WorldPainter::Mesh& WorldPainter::meshOf(const Model& model) {
    auto& mesh = _meshes[&model];
    // A model that is gone leaves its entry with an empty Ref, so a new model at the same address
    // is uploaded afresh.
    if (mesh.model) return mesh;
    const auto vertices = std::uint32_t(model.vertices.size()), indices = std::uint32_t(model.indices.size());
    mesh = {};
    if (_vertexCount + vertices > _vertexRoom || _indexCount + indices > _indexRoom) {
        // The entry is still empty, so grow() erases it and the reference dangles. The second call
        // adds it again and finds enough room, so it goes no deeper.
        grow(vertices, indices);
        return meshOf(model);    // the list of meshes is another one now
    }
    mesh = {&model, std::uint32_t(_vertexCount), vertices, std::uint32_t(_indexCount), indices};
    put(mesh);
    return mesh;
}

// Puts a texture on a unit, sending its pixels only when they are new or have changed.
void WorldPainter::bind(const Texture* texture, int unit) {
    if (!texture) {
        glActiveTexture(GL_TEXTURE0 + GLenum(unit));
        glBindTexture(GL_TEXTURE_2D, _white);
        return;
    }
    auto& picture = _pictures[texture];
    // Either a new entry or one whose texture is gone while another took its address; the old name
    // is freed and everything starts over.
    if (!picture.texture) {
        glDeleteTextures(1, &picture.name);
        picture = {};
        picture.texture = texture;
    }
    // A texture that a camera draws into is read from its target; its own pixels and version play
    // no part.
    if (picture.target) return picture.target->read(unit);
    glActiveTexture(GL_TEXTURE0 + GLenum(unit));
    if (picture.name && picture.version == texture->version()) {
        glBindTexture(GL_TEXTURE_2D, picture.name);
        return;
    }
    if (!picture.name) glGenTextures(1, &picture.name);
    // Filter and wrapping are read along with the pixels, thus only when a new version is sent.
    picture.version = texture->version();
    glBindTexture(GL_TEXTURE_2D, picture.name);
    auto& pixels = texture->pixels();
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, pixels.size.x, pixels.size.y, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 pixels.rgba.data());
    for (auto filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, filter, texture->smooth ? GL_LINEAR : GL_NEAREST);
    for (auto side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, side, texture->repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
}

// Finds or builds the program for a shader, its keywords and the form bits, each bit adding one
// define. References stay valid as more are added, since a std::map does not move its elements.
const Program& WorldPainter::programOf(const Batch& batch, int form) {
    auto& program = _programs[{batch.shader, batch.keywords, form}];
    if (program) return *program;
    std::vector<std::string> defines;
    if (form & Form::shadow) defines.push_back("SHADOW");
    if (form & Form::light) defines.push_back("LIGHT");
    if (form & Form::round) defines.push_back("ROUND");
    if (form & Form::outline) defines.push_back("OUTLINE");
    // When the shader fails to build, the plain Solid shader with the same defines is kept under
    // this key, so the failure is not repeated for each batch.
    if (!guarded([&] { program = std::make_unique<Program>(*batch.shader, batch.keywords, defines); }))
        program = std::make_unique<Program>(library().asset<Shader>("Shaders/Solid"), 0, defines);
    return *program;
}

// ---- one picture ---------------------------------------------------------------------------------------------------
/// The long side of the map lies along the rows of the board.
static glm::mat4 sunViewOf(const MoodValues& mood) {
    const auto along = glm::normalize(mood.sunTravels);
    // The z axis less its part along the light, so right is square to it. The sun must not travel
    // along z itself, which would leave nothing to normalize.
    const auto right = glm::normalize(vec3(0, 0, 1) - along * along.z), up = glm::cross(along, right);
    // The box that the map covers: with shadowed at 28 it is 28 wide, 20 high and 42 deep.
    const auto size = vec3(1, shadowShape, 1.5f) * mood.shadowed;
    // glm takes columns, so the rows are written as columns and transposed. Dividing by the size
    // brings the box to -0.5 to 0.5 on each axis.
    const auto turn = glm::transpose(
        glm::mat4(vec4(right / size.x, 0), vec4(up / size.y, 0), vec4(along / size.z, 0), vec4(0, 0, 0, 1)));
    // Read from right to left: the middle goes to the origin, is turned and scaled, then moved by
    // half, so that shadowMiddle ends at 0.5 on each axis and the box fills 0 to 1.
    return glm::translate(glm::mat4(1), vec3(0.5f)) * turn * glm::translate(glm::mat4(1), -mood.shadowMiddle);
}

void WorldPainter::setFrame(const View& view, const DrawList& list, const Order& order) {
    auto& mood = view.mood;
    auto light = [](Color color, float strength = 1) { return vec4(linear(color) * strength, 1); };
    const auto sunView = sunViewOf(mood);
    // Looking along +z gives right as +x and, further down, up as +y. Looking straight up or down
    // would leave nothing to normalize.
    const auto right = glm::normalize(glm::cross(vec3(0, 1, 0), view.forward));
    // Reads the size of _now.samples, so takeSurfaces() must have run. The truth values beside
    // blur become 1 or 0.
    FrameBlock block{view.sight,
                     glm::inverse(view.sight),
                     sunView,
                     glm::transpose(glm::inverse(sunView)),
                     vec4(view.eye, view.time),
                     vec4(right, 0),
                     vec4(glm::cross(view.forward, right), 0),
                     vec4(mood.middle, 1),
                     vec4(-glm::normalize(mood.sunTravels), 0),
                     vec4(linear(mood.sunColor) * mood.sun, mood.flames),
                     light(mood.sky, mood.fill),
                     light(mood.ground, mood.fill),
                     vec4(linear(mood.front), mood.rim),
                     light(mood.fog),
                     vec4(mood.fogByPlace, 0),
                     vec4(mood.fogByEye, 0),
                     light(mood.horizon),
                     light(mood.haze),
                     light(mood.zenith),
                     vec4(linear(mood.leaves), mood.leaves.a),
                     vec4(mood.blur.x, mood.blur.y, mood.blur.z > 0, order.covers),
                     vec4(_now.samples->size, 0, 0),
                     view.shade,
                     {},
                     {},
                     {}};
    // Copied because sorting changes the order and the list is const.
    _lamps = list.lamps;
    const auto count = std::min<std::size_t>(4, _lamps.size());
    // Only the first four need to be in order. A lamp counts by its summed colour over one plus
    // its distance: (3, 3, 3) at 8 scores 9 / 9 = 1 and goes before (1, 1, 1) at 3 with 3 / 4.
    std::ranges::partial_sort(_lamps, _lamps.begin() + std::ptrdiff_t(count), std::greater{}, [&](auto& lamp) {
        return glm::dot(lamp.second, vec3(1)) / (1 + glm::distance(lamp.first, mood.shadowMiddle));
    });
    block.lampCount = vec4(float(count));
    for (std::size_t i = 0; i < count; ++i)
        block.lampPlaces[i] = vec4(_lamps[i].first, 1), block.lamps[i] = vec4(_lamps[i].second, 1);
    // This binds the buffer to the general uniform target too, which is where the next call
    // writes.
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, _frame);
    glBufferData(GL_UNIFORM_BUFFER, sizeof block, &block, GL_STREAM_DRAW);
}

void WorldPainter::upload(const DrawList& list) {
    glActiveTexture(GL_TEXTURE0 + Program::numbers);
    // Rounded up: 200 numbers need (200 + 191) / 192 = 2 rows.
    const int rows = int(list.numbers.size() + numbersWide - 1) / numbersWide;
    // Storage made by glTexStorage2D() cannot change its size, so a larger list needs a new
    // texture. It gets half as many rows again to spare: 40 rows make 60.
    if (rows > _numberRows || !_numbers) {
        glDeleteTextures(1, &_numbers);
        glGenTextures(1, &_numbers);
        _numberRows = std::max(32, rows + rows / 2);
        glBindTexture(GL_TEXTURE_2D, _numbers);
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA32F, numbersWide, _numberRows);
        for (auto filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
            glTexParameteri(GL_TEXTURE_2D, filter, GL_NEAREST);
    }
    glBindTexture(GL_TEXTURE_2D, _numbers);
    // An upload is a rectangle, so a last row that is not full goes by itself; 200 numbers are one
    // whole row and 8 more. Sending it as a full row would read past the end of the list.
    const int whole = int(list.numbers.size()) / numbersWide, rest = int(list.numbers.size()) % numbersWide;
    if (whole) glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, numbersWide, whole, GL_RGBA, GL_FLOAT, list.numbers.data());
    if (rest)
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, whole, rest, 1, GL_RGBA, GL_FLOAT,
                        list.numbers.data() + whole * numbersWide);
    // New places hold a null pointer and so match no strip, while the rows already sent are
    // remembered.
    _stripsShown.resize(list.strips.size());
    for (std::size_t i = 0; i < std::min<std::size_t>(list.strips.size(), stripCount - 1); ++i) {
        auto* strip = list.strips[i].get();
        if (!strip || strip->pixels().rgba.empty() || _stripsShown[i] == std::pair(strip, strip->version())) continue;
        _stripsShown[i] = {strip, strip->version()};
        std::uint8_t row[stripWide * 4];
        // Takes the first row of pixels and stretches or thins it to 256 by picking: in a strip 64
        // wide, x = 255 reads pixel 255 * 64 / 256 = 63.
        for (int x = 0; x < stripWide; ++x)
            std::copy_n(strip->pixels().rgba.data() + std::size_t(x * strip->size().x / stripWide) * 4, 4, row + x * 4);
        glActiveTexture(GL_TEXTURE0 + Program::strips);
        glBindTexture(GL_TEXTURE_2D, _strips);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, int(i) + 1, stripWide, 1, GL_RGBA, GL_UNSIGNED_BYTE, row);
    }
    glBindBuffer(GL_ARRAY_BUFFER, _instances);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(list.instances.size() * sizeof(Instance)), list.instances.data(),
                 GL_STREAM_DRAW);
}

// Draws each batch with one instanced call. The batches point into the instances sent by upload(),
// which must have run for the same list.
void WorldPainter::drawBatches(const std::vector<Batch>& batches, int form) {
    const Program* used = nullptr;
    for (auto& batch : batches) meshOf(*batch.model);    // before the buffers are bound: one may grow
    glBindVertexArray(_solidArray);
    glBindBuffer(GL_ARRAY_BUFFER, _instances);
    for (auto& batch : batches) {
        if (form & Form::outline && batch.model->skeleton->joints.empty()) continue;    // what figures hold has none
        auto& program = programOf(batch, form);
        // Changes the program only when it differs from that of the batch before.
        if (&program != std::exchange(used, &program)) program.use();
        for (std::size_t i = 0; i < batch.textures.size(); ++i) bind(batch.textures[i], Program::material + int(i));
        // The draw call has no first instance either, so the pointer is moved to where the batch
        // begins. This needs _instances bound, not _vertices as put() leaves it.
        glVertexAttribIPointer(3, 4, GL_UNSIGNED_SHORT, sizeof(Instance),
                               reinterpret_cast<void*>(std::size_t(batch.first) * sizeof(Instance)));
        // Looked up again here, after the loop above has brought in all models, because growing
        // moves the earlier ones.
        auto& mesh = _meshes.find(batch.model)->second;
        auto first = (std::size_t(mesh.firstIndex) + std::size_t(batch.firstIndex)) * 4;
        glDrawElementsInstanced(GL_TRIANGLES, batch.indexCount, GL_UNSIGNED_INT, reinterpret_cast<void*>(first),
                                batch.count);
        // A batch of 36 indices drawn 10 times counts as one call and 120 triangles.
        ++_costs.calls;
        (form == Form::shadow ? _costs.shades : _costs.triangles) += batch.indexCount / 3 * batch.count;
    }
}

// Sends a list as new storage and leaves its vertex array bound for the draw that follows.
static void fill(GLuint array, GLuint buffer, const auto& list) {
    glBindVertexArray(array);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(list.size() * sizeof list[0]), list.data(), GL_STREAM_DRAW);
}

void WorldPainter::drawFires(const std::vector<Blaze>& fires) {
    if (fires.empty()) return;
    fill(_fireArray, _fires, fires);
    _fire[_light]->use();
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(fires.size()));
    ++_costs.calls, _costs.triangles += int(fires.size()) * 2;
}

// Corners come three to a triangle; a disc is one instance of a strip with four corners, thus two
// triangles. The caller sets the blending beforehand.
void WorldPainter::drawSparks(const Sparks& sparks, const Program& corners, const Program& discs) {
    if (!sparks.corners.empty()) {
        fill(_sparkArray, _sparks, sparks.corners);
        corners.use();
        glDrawArrays(GL_TRIANGLES, 0, GLsizei(sparks.corners.size()));
        ++_costs.calls, _costs.triangles += int(sparks.corners.size()) / 3;
    }
    if (!sparks.discs.empty()) {
        fill(_discArray, _discs, sparks.discs);
        discs.use();
        glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(sparks.discs.size()));
        ++_costs.calls, _costs.triangles += int(sparks.discs.size()) * 2;
    }
}

// Binds no vertex array: the sky uses the one that is still bound from the solids, while
// softenDistance() and show() bind one themselves.
void WorldPainter::drawFull(const Program& program) const {
    program.use();
    glDrawArrays(GL_TRIANGLES, 0, 3);
    ++_costs.calls, ++_costs.triangles;
}

// Makes _now a set of surfaces with this size and format: the current one, one set aside before,
// or a new one. Cameras of different sizes can so take turns without new textures for each
// picture.
void WorldPainter::takeSurfaces(glm::ivec2 size, GLenum format) {
    auto fits = [&](const Surfaces& one) { return one.samples && one.samples->size == size && one.format == format; };
    if (!fits(_now)) {
        if (_now.samples) _others.push_back(std::exchange(_now, {}));
        if (auto kept = std::ranges::find_if(_others, fits); kept != _others.end()) {
            _now = std::move(*kept);
            _others.erase(kept);
        }
    }
    constexpr int longEnough = 8;
    // Each picture ages the sets lying aside; one is freed at the ninth picture in a row that does
    // not use it.
    std::erase_if(_others, [](auto& other) { return ++other.idle > longEnough; });
    _now.idle = 0;
    if (!_now.samples) {
        _now.samples = std::make_unique<Target>(size, format, _samples);
        _now.result = std::make_unique<Target>(size, format);
        _now.format = format;
    }
    // Only light pictures get the half-size surfaces, at least one pixel each way. show() takes
    // their absence as a sign to read the sharp result twice.
    if (_light && !_now.half[0])
        for (auto& half : _now.half) half = std::make_unique<Target>(glm::max(glm::ivec2(1), size / 2), format);
}

/// Figures are small there, and melt into whoever stands behind them.
static bool isFromAfar(const View& view) { return view.sky && glm::distance(view.eye, view.mood.middle) > 20; }

void WorldPainter::draw(const View& view, const DrawList& list, const Order& order) {
    // show() adds its own call later, so the numbers are complete only after it.
    _costs.calls = _costs.triangles = _costs.shades = 0;
    // Must be settled first, for takeSurfaces() reads it and the format depends on it.
    _light = _canDrawLight && view.mood.floats && view.sky && order.covers;
    const int form = (_light ? Form::light : 0) | (order.shadowSide ? 0 : Form::round);
    // A picture of 1920 by 1080 at a scale of 0.75 is drawn at 1440 by 810.
    takeSurfaces(glm::max(glm::ivec2(1), glm::ivec2(vec2(order.size) * order.scale)), _light ? GL_RGBA16F : GL_RGBA8);
    const glm::ivec2 shadows(order.shadowSide, int(float(order.shadowSide) * shadowShape));
    // The shadow map belongs to the surfaces in _now, so they have to be chosen before it.
    if (shadows.x && (!_now.shadows || _now.shadows->size != shadows))
        _now.shadows = std::make_unique<Target>(shadows, GL_DEPTH_COMPONENT16);
    if (!shadows.x) _now.shadows.reset();

    setFrame(view, list, order);
    upload(list);
    pass("upload");

    // All the state is set anew, since the last picture ended with the depth test and culling off.
    glDisable(GL_BLEND), glDisable(GL_STENCIL_TEST), glDisable(GL_SCISSOR_TEST);
    glEnable(GL_DEPTH_TEST), glDepthFunc(GL_LEQUAL), glDepthMask(true), glColorMask(true, true, true, true);
    glEnable(GL_CULL_FACE), glCullFace(GL_BACK), glFrontFace(GL_CCW);
    if (_now.shadows) drawShadows(list);
    // Comes after the shadows, which are drawn into a target of their own.
    _now.samples->begin();
    drawSolids(view, list, form);
    // Depth is still tested but no longer written, so blended things hide behind solids and not
    // behind one another.
    glEnable(GL_BLEND), glDepthMask(false);
    drawMarks(view, list, form);
    drawGlows(list);

    // The depth mask goes back on because a later glClear() of the depth obeys it.
    glDisable(GL_BLEND), glDisable(GL_DEPTH_TEST), glDepthMask(true);
    _now.samples->resolveInto(*_now.result);
    pass("resolve");
    // A blur of 24 gives a stride of 24 / 2400 * 0.5 = 0.005, which is 9.6 pixels of a picture
    // 1920 wide.
    if (_light && view.mood.blur.z > 0) softenDistance(view.mood.blur.z / 2400 * 0.5f);
}

void WorldPainter::drawShadows(const DrawList& list) {
    _now.shadows->begin();
    // Clears before the scissor is on, as clearing obeys it; the rim must hold the far depth too.
    glClear(GL_DEPTH_BUFFER_BIT);
    const auto inside = _now.shadows->size - 2;    // the empty rim lights all outside
    glEnable(GL_SCISSOR_TEST), glScissor(1, 1, inside.x, inside.y);
    drawBatches(list.shadows, Form::shadow);
    // Left on, it would cut off the targets drawn after this one.
    glDisable(GL_SCISSOR_TEST);
    pass("shadows");
    _now.shadows->read(Program::shadows);
}

void WorldPainter::drawSolids(const View& view, const DrawList& list, int form) {
    auto& clear = view.clearColor;
    // Colours are kept multiplied by their alpha, which is what the later blending with GL_ONE
    // expects.
    glClearColor(clear.r * clear.a, clear.g * clear.a, clear.b * clear.a, clear.a);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    drawBatches(list.solids, form);
    if (isFromAfar(view)) drawBatches(list.solids, form | Form::outline);
    pass("solids");
    glDisable(GL_CULL_FACE);
    if (!view.sky) return;
    // With GL_LEQUAL in force, a sky at the farthest depth passes just where no solid was drawn.
    drawFull(*_sky[_light]);
    pass("sky");
}

// From here on all is blended. The alpha of a picture of light says how much the distance softens a pixel; else it is
// its cover.
void WorldPainter::drawMarks(const View& view, const DrawList& list, int form) {
    // For light pictures the alpha below is kept as it is. Otherwise cover adds up: 0.5 over 0.5
    // gives 0.5 + 0.5 * 0.5 = 0.75.
    glBlendFuncSeparate(GL_ONE, GL_ONE_MINUS_SRC_ALPHA, _light ? GL_ZERO : GL_ONE,
                        _light ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
    drawBatches(list.grounds, form);
    if (!list.ghosts.empty()) {    // their depth first: one sees through them, not into them
        glEnable(GL_CULL_FACE), glDepthMask(true), glColorMask(false, false, false, false);
        drawBatches(list.ghosts, form);
        glColorMask(true, true, true, true);
        // The same triangles reach the same depth again, so GL_LEQUAL lets the nearest surface
        // through and drops those behind it. Both rounds count in the costs.
        drawBatches(list.ghosts, form);
        if (isFromAfar(view)) drawBatches(list.ghosts, form | Form::outline);
        glDisable(GL_CULL_FACE), glDepthMask(false);
    }
    pass("marks");
}

void WorldPainter::drawGlows(const DrawList& list) {
    // Puffs and fires lower the softening of what they cover in a light picture: 0.8 behind a puff
    // of 0.5 becomes 0.4.
    glBlendFuncSeparate(GL_ONE, GL_ONE_MINUS_SRC_ALPHA, _light ? GL_ZERO : GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    drawSparks(list.puffs, *_cover[_light], *_coverDisc[_light]);
    drawFires(list.fires);
    // Light is simply added where the surface holds floats. With eight bits, 0.6 over 0.5 gives
    // 0.6 + 0.5 * 0.4 = 0.8, so it nears white without being cut off.
    glBlendFuncSeparate(GL_ONE, _light ? GL_ONE : GL_ONE_MINUS_SRC_COLOR, _light ? GL_ZERO : GL_ONE,
                        GL_ONE_MINUS_SRC_ALPHA);
    drawSparks(list.sparks, *_glow[_light], *_glowDisc[_light]);
    pass("glows");
}

/// Across, then down; a stride is a share of the picture's width.
void WorldPainter::softenDistance(float stride) {
    const vec2 size(_now.result->size);
    glBindVertexArray(_sparkArray);
    _now.result->read(Program::picture);
    _soften->use();
    _soften->set("stride", {stride, 0});
    _now.half[0]->begin();
    drawFull(*_soften);
    // A surface cannot be read while it is drawn into, so the second round reads the first half
    // and writes the other.
    _now.half[0]->read(Program::picture);
    // Turned from a share of the width into one of the height, so both rounds reach equally far:
    // 0.005 at 1920 by 1080 becomes about 0.0089, again 9.6 pixels.
    _soften->set("stride", {0, stride * size.x / size.y});
    _now.half[1]->begin();
    drawFull(*_soften);
    pass("distance");
}

// Shows the picture of the latest draw(), using its _light and _now; another draw() in between
// would replace it.
void WorldPainter::show() const {
    glBindVertexArray(_sparkArray);
    _now.result->read(Program::picture);
    (_now.half[1] ? _now.half[1] : _now.result)->read(Program::soft);
    glEnable(GL_BLEND), glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    drawFull(*_last[_light]);
    glDisable(GL_BLEND);
    // Unbound so that vertex state set elsewhere does not end up in the painter's own array.
    glBindVertexArray(0);
    pass("last");
}

// ---- cameras that draw into a texture ------------------------------------------------------------------------------
void WorldPainter::showOn(const Texture& texture) {
    auto& picture = _pictures[&texture];
    // A first use, a texture that is gone or a changed size all need a new target. Pixels sent
    // earlier by bind() are dropped, for the target stands in for them from now on.
    if (!picture.texture || !picture.target || picture.target->size != texture.size()) {
        if (picture.name) glDeleteTextures(1, &picture.name);
        picture = {};
        picture.texture = &texture;
        picture.target = std::make_unique<Target>(texture.size(), GL_RGBA8);
    }
    picture.target->begin();
    // show() blends over what is there, so the target starts out empty and transparent.
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    show();
}

// The name lasts until showOn() makes another target, so ask for it again after a change of size.
GLuint WorldPainter::nameOf(const Texture& texture) const {
    auto found = _pictures.find(&texture);
    return found == _pictures.end() || !found->second.texture || !found->second.target ? 0
                                                                                       : found->second.target->name();
}

std::vector<std::uint8_t> WorldPainter::pixels(const Texture& texture) {
    const auto row = std::size_t(texture.size().x) * 4;
    // Starts as zeros, which is what the caller gets when no camera has drawn into the texture.
    std::vector<std::uint8_t> result(row * std::size_t(texture.size().y));
    auto found = _pictures.find(&texture);
    if (found == _pictures.end() || !found->second.target) return result;
    found->second.target->begin();
    glReadPixels(0, 0, texture.size().x, texture.size().y, GL_RGBA, GL_UNSIGNED_BYTE, result.data());
    // glReadPixels() gives the lowest row first, so rows are swapped from the outside in; of three
    // rows the middle one stays.
    for (std::size_t top = 0, bottom = result.size() - row; top < bottom; top += row, bottom -= row)
        std::swap_ranges(result.begin() + std::ptrdiff_t(top), result.begin() + std::ptrdiff_t(top + row),
                         result.begin() + std::ptrdiff_t(bottom));
    return result;
}

WorldPainter::Costs WorldPainter::costs() const {
    // Works on a copy, so that asking twice does not add the bytes twice.
    auto costs = _costs;
    costs.buffers = _vertexRoom * sizeof(Vertex) + _indexRoom * 4;
    // Each texel is four floats, 16 bytes: 32 rows take 32 * 192 * 16 = 98304. The palette, the
    // strips and the white texture are not counted.
    costs.textures = std::size_t(_numberRows) * numbersWide * 16;
    for (auto& [texture, picture] : _pictures)
        costs.textures += picture.target ? picture.target->bytes()
                                         : std::size_t(texture->size().x) * std::size_t(texture->size().y) * 4;
    auto add = [&](const Surfaces& surfaces) {
        for (auto* target :
             {&surfaces.shadows, &surfaces.samples, &surfaces.result, &surfaces.half[0], &surfaces.half[1]})
            if (*target) costs.targets += (*target)->bytes();
    };
    add(_now);
    for (auto& other : _others) add(other);
    return costs;
}

}
