/*
 * Turns the bytes of a GLB into a Model. tinygltf parses the file, then one Reader fills the
 * model: palette and joints first, because the walk through the nodes and the search for flames
 * look things up in them, then meshes, glows and spots, and last the clips. Whatever is read
 * passes through turned() on its way if mirroring changes it. Faults are thrown as exceptions and
 * leave readModel() with the path in front; equal corners are merged only when all of them have
 * their final values.
 */
#include "engine/base/Colors.h"
#include "engine/motion/Model.h"

#include <glm/gtc/matrix_transform.hpp>
#include <tiny_gltf.h>

#include <charconv>
#include <cstring>

namespace tindlewick {
namespace {

// Files are right-handed. Negating x mirrors the world and its picture alike, so triangles keep their order.
vec3 turned(vec3 v) { return {-v.x, v.y, v.z}; }
// Mirroring x keeps a turn about the x axis and reverses those about y and z.
quat turned(quat q) { return {q.w, q.x, -q.y, -q.z}; }
// The right mirror takes a point back into the space of the file, m moves it there, and the left
// one returns it.
glm::mat4 turned(glm::mat4 m) {
    const auto mirror = glm::scale(glm::mat4(1), vec3(-1, 1, 1));
    return mirror * m * mirror;
}

Color colorOf(const std::string& name) {
    // The colour of a glow stands in its name: "glow-spirit", "glow-C8C8C8.001"; all others are fire.
    std::string_view said = name;
    // Without a dot, find() gives npos, and the length is still so large that substr() takes all
    // the rest.
    said = said.starts_with("glow-") ? said.substr(5, said.find('.') - 5) : "fire";
    std::uint32_t hex = 0xFFB347;
    if (said == "spirit") hex = 0x7CC4FF;
    else if (said != "fire") std::from_chars(said.data(), said.data() + said.size(), hex, 16);
    return {float(hex >> 16 & 255) / 255, float(hex >> 8 & 255) / 255, float(hex & 255) / 255, 1};
}

// From linear light to the sRGB curve: 0.5 becomes 0.735 and is stored as 188. The clamp comes
// before the cast, as a byte can't hold more than 255.
std::uint8_t shownAs(float c) {
    c = c < 0.0031308f ? c * 12.92f : 1.055f * std::pow(c, 1 / 2.4f) - 0.055f;
    return std::uint8_t(std::lround(255 * std::clamp(c, 0.f, 1.f)));
}

constexpr int colours = 32, rows = 32, people = 8;    // of the palette: across, down, and rows of a side

// Works on one model and one file, both held by reference, so they must outlive it. read() is the
// only way in and is meant for an empty model.
class Reader {
public:
    Reader(Model& model, const tinygltf::Model& file) : _model(model), _file(file) {}
    void read();

private:
    template <class T> std::vector<T> values(int accessor) const;
    // Indices come from the file and may be anything. A reference that is left out is -1 in
    // tinygltf and ends here as well, as an error that says what is missing.
    template <class T, class List> const T& at(const List& list, int index, const char* what) const {
        if (index < 0 || std::size_t(index) >= list.size())
            throw std::runtime_error(fmt::format("{} {} is missing", what, index));
        return list[std::size_t(index)];
    }
    const tinygltf::Node& node(int index) const { return at<tinygltf::Node>(_file.nodes, index, "node"); }
    static JointPose restOf(const tinygltf::Node& node);
    void readJoints();
    void visit(int index, int joint, glm::mat4 place, int depth);
    void addPart(const tinygltf::Node& node, const glm::mat4& still);
    void readClip(const tinygltf::Animation& from);
    void readPalette();
    void findFlames();

    Model& _model;
    const tinygltf::Model& _file;
    std::map<int, int> _jointOf;    // by node
};

// Copies the values of one accessor out of its buffer. T must have exactly the layout of the file,
// since the bytes are taken over without conversion.
template <class T> std::vector<T> Reader::values(int accessor) const {
    auto& from = at<tinygltf::Accessor>(_file.accessors, accessor, "accessor");
    auto& view = at<tinygltf::BufferView>(_file.bufferViews, from.bufferView, "buffer view");
    auto& data = at<tinygltf::Buffer>(_file.buffers, view.buffer, "buffer").data;
    // Interleaved values have a larger stride than T and are refused, so one copy of the whole
    // block is enough.
    if (from.ByteStride(view) != sizeof(T))
        throw std::runtime_error(fmt::format("values of {} bytes where {} are read", from.ByteStride(view), sizeof(T)));
    auto start = view.byteOffset + from.byteOffset;
    // start is tested first, because the subtraction would wrap below zero. Dividing the room
    // instead of multiplying the count can't overflow.
    if (start > data.size() || from.count > (data.size() - start) / sizeof(T))
        throw std::runtime_error(fmt::format("accessor {} ends behind its buffer", accessor));
    std::vector<T> result(from.count);
    std::memcpy(static_cast<void*>(result.data()), data.data() + start, from.count * sizeof(T));
    return result;
}

// What the node leaves out keeps the default of JointPose. Only separate translation, rotation and
// scale are read, not a node's matrix.
JointPose Reader::restOf(const tinygltf::Node& node) {
    JointPose p;
    if (auto& t = node.translation; t.size() == 3) p.shift = turned(vec3(t[0], t[1], t[2]));
    // The file puts w last, the constructor of quat takes it first.
    if (auto& r = node.rotation; r.size() == 4)
        p.turn = turned(quat(float(r[3]), float(r[0]), float(r[1]), float(r[2])));
    // Scaling along the axes is the same in a mirror, so it isn't turned.
    if (auto& s = node.scale; s.size() == 3) p.size = {s[0], s[1], s[2]};
    return p;
}

void Reader::read() {
    // The first material speaks for the whole model.
    if (!_file.materials.empty()) {
        _model.isFigure = _file.materials[0].name == "figure";
        _model.isMark = _file.materials[0].alphaMode == "BLEND";
    }
    if (_model.isFigure) readPalette();
    if (!_file.skins.empty()) readJoints();
    // tinygltf gives -1 when the file names no default scene; the first one is taken then.
    for (int root : at<tinygltf::Scene>(_file.scenes, std::max(0, _file.defaultScene), "scene").nodes)
        visit(root, -1, glm::mat4(1), 0);
    if (_model.parts.empty()) throw std::runtime_error("it has no mesh");
    findFlames();
    for (auto& clip : _file.animations) readClip(clip);
}

// Joints keep the order of the skin, which is that of the vertices; a parent comes before its children.
void Reader::readJoints() {
    // These matrices lead from the space of the model into that of each joint, in the order of the
    // skin. at() below throws if there are fewer of them than joints.
    auto unbind = values<glm::mat4>(_file.skins[0].inverseBindMatrices);
    for (int index : _file.skins[0].joints) {
        auto joint = _jointOf.size();
        _jointOf[index] = int(joint);
        auto own = turned(unbind.at(joint));
        // The last member holds the upper three rows of the same matrix, one in each column. The
        // fourth row is 0, 0, 0, 1 for such a matrix and needs no room.
        _model.skeleton->joints.push_back(
            {node(index).name, -1, restOf(node(index)), own, glm::mat3x4(glm::transpose(own))});
    }
    // Parents can be set only now that every joint has its number. Only direct children count: a
    // joint below a node that is no joint stays a root.
    for (auto [index, joint] : _jointOf)
        for (int child : node(index).children)
            if (auto found = _jointOf.find(child); found != _jointOf.end()) {
                // Pose::place() goes through the joints once and needs the parent's result by
                // then.
                if (found->second <= joint) throw std::runtime_error("a joint comes before its parent");
                _model.skeleton->joints[std::size_t(found->second)].parent = joint;
            }
}

// Walks down the nodes. place is the way from the nearest joint above, or from the model if there
// is none, and joint is that joint or -1. Both are passed by value, so siblings don't disturb each
// other.
void Reader::visit(int index, int joint, glm::mat4 place, int depth) {
    // A node that is its own descendant would otherwise recurse without end.
    if (depth > 100) throw std::runtime_error("its nodes run in a circle");
    auto& here = node(index);
    place *= restOf(here).matrix();
    // The order of the tests matters: a joint is nothing else, and what hangs below it starts from
    // its own space. A skinned mesh ignores the place of its node, because its joints place it.
    // Whatever is neither joint, mesh nor glow becomes a spot under its name.
    if (auto found = _jointOf.find(index); found != _jointOf.end()) joint = found->second, place = glm::mat4(1);
    else if (here.mesh >= 0) addPart(here, here.skin >= 0 ? glm::mat4(1) : place);
    else if (const bool flat = here.name == "pool"; flat || here.name.starts_with("glow"))
        _model.glows.push_back({{joint, place}, linear(colorOf(here.name)), flat});
    else _model.spots.set(here.name, {joint, place});
    for (int child : here.children) visit(child, joint, place, depth + 1);
}

// Appends the first primitive of a mesh to the shared lists of the model, as one part. still moves
// its corners into place for good.
void Reader::addPart(const tinygltf::Node& node, const glm::mat4& still) {
    auto& primitives = at<tinygltf::Mesh>(_file.meshes, node.mesh, "mesh").primitives;
    auto& mesh = at<tinygltf::Primitive>(primitives, 0, "primitive");
    // A missing attribute gives -1. For positions and normals values() then throws; colours,
    // swatches and joints are tested for it and may be absent.
    auto attribute = [&](const char* name) {
        auto found = mesh.attributes.find(name);
        return found == mesh.attributes.end() ? -1 : found->second;
    };
    auto positions = values<vec3>(attribute("POSITION"));
    auto normals = values<vec3>(attribute("NORMAL"));
    auto colors = attribute("COLOR_0") < 0 ? std::vector<vec4>() : values<vec4>(attribute("COLOR_0"));
    auto swatches = attribute("TEXCOORD_0") < 0 ? std::vector<vec2>() : values<vec2>(attribute("TEXCOORD_0"));
    auto joints = attribute("JOINTS_0") < 0 ? std::vector<glm::u8vec4>() : values<glm::u8vec4>(attribute("JOINTS_0"));
    // A mesh needs either colours or swatches: with neither, the size compared is 0 and doesn't
    // match. Missing joints are let through by comparing the positions with themselves.
    for (auto size : {normals.size(), colors.empty() ? swatches.size() : colors.size(),
                      joints.empty() ? positions.size() : joints.size()})
        if (size != positions.size())
            throw std::runtime_error(fmt::format("the corners of '{}' lack something", node.name));

    const auto base = _model.vertices.size();
    ModelPart part{node.name, int(_model.indices.size()), 0};
    for (std::size_t i = 0; i < positions.size(); ++i) {
        Vertex v{vec3(still * vec4(turned(positions[i]), 1))};
        // still may scale, so the length is brought back to 1 before it is spread over -127 to
        // 127.
        const auto n = glm::normalize(glm::mat3(still) * turned(normals[i]));
        for (int k = 0; k < 3; ++k) v.normal[k] = std::int8_t(std::lround(n[k] * 127));
        // A corner follows one joint, the first of the four in the file. A number past the end
        // becomes the last joint: with 20 joints, 25 turns into 19.
        if (!joints.empty())
            v.normal[3] = std::int8_t(std::min<std::size_t>(joints[i].x, _model.skeleton->joints.size() - 1));
        if (!colors.empty()) {
            for (int k = 0; k < 3; ++k) v.tint[k] = shownAs(colors[i][k]);
            // The fourth value is no colour and is stored without the curve.
            v.tint[3] = std::uint8_t(std::lround(255 * std::clamp(colors[i].a, 0.f, 1.f)));
        } else {
            // One coordinate carries two things. An x of 0.14 times 32 is 4.48: column 4, and the
            // 0.48 left over is stored as 122 in the last tint. A y of 0.3 gives row 9, which is
            // row 1 of its side.
            v.tint[0] = std::uint8_t(swatches[i].x * colours);
            v.tint[1] = std::uint8_t(int(swatches[i].y * rows)
                                     % people);    // every figure starts from the rows of the first side
            v.tint[3] = std::uint8_t(255 * glm::fract(swatches[i].x * colours));
        }
        part.low = glm::min(part.low, v.position), part.high = glm::max(part.high, v.position);
        _model.vertices.push_back(v);
    }
    // Indices must be 16 bits wide in the file. They count from the mesh's own first corner, so
    // base is added to point into the list of all corners.
    for (auto index : values<std::uint16_t>(mesh.indices)) {
        if (index >= positions.size())
            throw std::runtime_error(fmt::format("a triangle of '{}' has no corner {}", node.name, index));
        _model.indices.push_back(std::uint32_t(base + index));
    }
    part.count = int(_model.indices.size()) - part.first;
    _model.low = glm::min(_model.low, part.low), _model.high = glm::max(_model.high, part.high);
    _model.parts.push_back(part);
}

// Length, looping and events come from the extras of the animation, the movement from its
// channels. Joints must have been read before, as channels name nodes.
void Reader::readClip(const tinygltf::Animation& from) {
    auto made = Create<AnimationClip>();
    auto& clip = *made;
    clip.name = from.name;
    clip.length = float(from.extras.Get("seconds").GetNumberAsDouble());
    clip.loop = from.extras.Get("loop").GetNumberAsInt() != 0;
    // Each name holds a list of times: "step" with 0.2 and 0.7 makes two moments.
    if (auto& events = from.extras.Get("events"); events.IsObject())
        for (auto& name : events.Keys())
            for (std::size_t i = 0; i < events.Get(name).ArrayLen(); ++i)
                clip.moments.push_back({float(events.Get(name).Get(int(i)).GetNumberAsDouble()), name});
    // Moments at the same second are ordered by name, so their order doesn't depend on the file.
    std::ranges::sort(clip.moments, {},
                      [](auto& moment) { return std::pair(moment.seconds, std::string_view(moment.receiver)); });

    // Up to three channels of a joint gather in one track. The map also sorts the tracks by joint,
    // and AnimationClip::travel() relies on that when it looks for joint 0 in the first.
    std::map<int, AnimationClip::Track> tracks;
    for (auto& channel : from.channels) {
        auto found = _jointOf.find(channel.target_node);
        if (found == _jointOf.end()) throw std::runtime_error(fmt::format("'{}' moves what is no joint", from.name));
        auto& track = tracks[found->second];
        track.joint = found->second;
        auto& sampler = at<tinygltf::AnimationSampler>(from.samplers, channel.sampler, "sampler");
        auto fill = [&](auto& keys, auto list) {
            keys.seconds = values<float>(sampler.input);
            keys.values = std::move(list);
            // This also refuses cubic splines, which have three values for each key.
            if (keys.seconds.size() != keys.values.size())
                throw std::runtime_error(fmt::format("'{}' has more keys than values", from.name));
        };
        // Any path but rotation and translation is read as size.
        if (channel.target_path == "rotation") {
            std::vector<quat> turns;
            for (auto& q : values<vec4>(sampler.output)) turns.push_back(turned(quat(q.w, q.x, q.y, q.z)));
            fill(track.turn, std::move(turns));
        } else if (channel.target_path == "translation") {
            auto shifts = values<vec3>(sampler.output);
            for (auto& shift : shifts) shift = turned(shift);
            fill(track.shift, std::move(shifts));
        } else fill(track.size, values<vec3>(sampler.output));
    }
    for (auto& [joint, track] : tracks) clip.tracks.push_back(std::move(track));
    _model.skeleton->clips.push_back(std::move(made));
}

/// Flames are the bodies that shine and end in a point. Their corners learn how high above its foot they are: the tips
/// sway, lanterns and eyes don't.
void Reader::findFlames() {
    auto& vertices = _model.vertices;
    // A figure's corner asks the palette for the alpha of its swatch; other models have the mark
    // in the corner itself.
    auto shines = [&](const Vertex& v) {
        return _model.isFigure ? _model.palette[std::size_t(v.tint[1] * colours + v.tint[0]) * 4 + 3] == 0
                               : v.tint[3] == 0;
    };
    // Corners at one place may be separate because their normals differ. Rounded to 1/2000 they
    // meet under the same key and share a root, so a body isn't torn along its edges.
    std::map<std::array<int, 3>, std::size_t> byPlace;
    std::vector<std::size_t> root(vertices.size());
    for (std::size_t i = 0; i < vertices.size(); ++i) {
        auto at = glm::ivec3(glm::round(vertices[i].position * 2000.f));
        root[i] = byPlace.try_emplace({at.x, at.y, at.z}, i).first->second;
    }
    // Finds the corner that stands for the whole body, and shortens the chain on the way so that
    // later searches are quick.
    auto find = [&](std::size_t i) {
        while (root[i] != i) i = root[i] = root[root[i]];
        return i;
    };
    // Joining the first corner with the two others joins the whole triangle, but only where both
    // ends shine.
    for (std::size_t i = 0; i + 2 < _model.indices.size(); i += 3)
        for (int k : {1, 2})
            if (auto a = _model.indices[i], b = _model.indices[i + std::size_t(k)];
                shines(vertices[a]) && shines(vertices[b]))
                root[find(a)] = find(b);

    struct Body {
        vec3 low{1e9f}, high{-1e9f};
    };
    std::map<std::size_t, Body> bodies;
    for (std::size_t i = 0; i < vertices.size(); ++i)
        if (shines(vertices[i])) {
            auto& body = bodies[find(i)];
            body.low = glm::min(body.low, vertices[i].position), body.high = glm::max(body.high, vertices[i].position);
        }
    // Measures how far the top 2% of the body reach from its middle; a pointed body has little
    // there.
    for (auto& [first, body] : bodies) {
        const auto size = body.high - body.low;
        float top = 0;    // how wide it still is at its upper end
        for (std::size_t i = 0; i < vertices.size(); ++i)
            if (shines(vertices[i]) && find(i) == first && vertices[i].position.y > body.high.y - 0.02f * size.y) {
                const auto off = vertices[i].position - (body.low + body.high) * 0.5f;
                top = std::max({top, std::abs(off.x), std::abs(off.z)});
            }
        // A body 0.1 wide must be at least 0.13 high, with a tip that reaches no further than 0.02
        // from the middle. An upright box of that width reaches 0.05 and is left alone.
        if (size.x < 0.01f || size.z < 0.01f || size.y < 1.3f * size.x || top > 0.2f * size.x) continue;
        for (std::size_t i = 0; i < vertices.size(); ++i)
            if (shines(vertices[i]) && find(i) == first) {
                // A corner 0.1 above the foot gets 25, and from half a unit on all get 127.
                // Figures need the fourth normal for the joint, so theirs goes doubled into the
                // third tint, which swatches leave free.
                auto height = std::min(127l, std::lround((vertices[i].position.y - body.low.y) * 254));
                if (_model.isFigure) vertices[i].tint[2] = std::uint8_t(2 * height);
                else vertices[i].normal[3] = std::int8_t(height);
            }
    }
}

/// One swatch a pixel, sides and people down, alpha 0 where a colour shines by itself.
void Reader::readPalette() {
    // Both pictures must have four by four pixels for each swatch and four bytes for each pixel.
    auto image = [&](const char* name) {
        for (auto& one : _file.images)
            if (one.name == name && one.width == 4 * colours && one.height == 4 * rows && one.component == 4)
                return one.image.data();
        throw std::runtime_error(fmt::format("a figure without the picture '{}'", name));
    };
    const unsigned char *base = image("palette"), *glow = image("glow");
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < colours; ++column) {
            const int at = ((row * 4 + 2) * 4 * colours + column * 4 + 2) * 4;
            // Any red in the second picture makes the swatch shine, and its colour then comes from
            // there.
            const bool shines = glow[at] > 0;
            for (int k = 0; k < 3; ++k) _model.palette.push_back((shines ? glow : base)[at + k]);
            _model.palette.push_back(shines ? 0 : 255);
        }
}

}

Pin<Model> readModel(const std::string& path, const std::string& bytes) {
    tinygltf::Model file;
    std::string error, warning;
    auto* data = reinterpret_cast<const unsigned char*>(bytes.data());
    if (!tinygltf::TinyGLTF().LoadBinaryFromMemory(&file, &error, &warning, data, unsigned(bytes.size())))
        throw std::runtime_error(fmt::format("{}: {}", path, error.substr(0, error.find('\n'))));
    auto model = Create<Model>();
    // The Reader doesn't know the path, so it is added here. The half-filled model is dropped with
    // the exception.
    try {
        Reader(*model, file).read();
    } catch (const std::exception& fault) { throw std::runtime_error(fmt::format("{}: {}", path, fault.what())); }
    model->pack();    // the looks of a figure share most of its body
    return model;
}

}
