/*
 * Turns renderers, lamps and effects into the lists that one camera needs for drawing, anew at
 * each call of list(). Each renderer holds a slot whose place, radius and layer lie in parallel
 * arrays; transforms mark there that they moved, so slots at rest need no new sums. Blocks of 64
 * slots, then single slots, are sieved against the view, and what remains becomes items that name
 * their batch and are counted in it. Effects add to the same items and lists, and arrange() comes
 * last, because it turns those counts into ranges of instances.
 */
#include "engine/graphics/World.h"

#include "engine/base/Four.h"
#include "engine/graphics/Camera.h"

#include <cstring>
#include <glm/gtc/matrix_access.hpp>

namespace tindlewick {

using namespace graphics;

World::World(Application& application) {
    application.addPass(Moment::Particles, [this, &application] {
        // An index stays good if an effect, while it advances, enables another and the list moves
        // in memory.
        for (std::size_t i = 0; i < effects.size(); ++i)
            if (auto* effect = effects[i].get(); effect && effect->isActive()) effect->advance(application.deltaTime());
    });
}

// ---- who takes part ------------------------------------------------------------------------------------------------
void World::add(Renderer& renderer) {
    if (renderer._entry >= 0) return;
    // A slot left by remove() is used again, so the indices that other renderers keep never shift.
    auto free = std::ranges::find(_entries, nullptr, &Entry::renderer);
    const auto at = std::size_t(free - _entries.begin());
    if (free == _entries.end()) {
        _entries.emplace_back();
        for (auto* list : {&_x, &_y, &_z, &_radius}) list->push_back(0);
        _layers.push_back(0), _casts.push_back(0), _seen.push_back(0);
        _blocks.resize(_entries.size() / blockSize + 1);
        // Transforms hold bare pointers into _moved. When it grows into new memory they must all
        // be set again, except those that report elsewhere; the new slot has no transform yet and
        // gets its pointer below.
        const auto* before = _moved.data();
        _moved.push_back(0);
        if (_moved.data() != before)
            for (std::size_t i = 0; i + 1 < _entries.size(); ++i)
                if (_entries[i].renderer && _moved[i] != asked) _entries[i].transform->setWatch(&_moved[i]);
    }
    auto& entry = _entries[at];
    entry = {};
    entry.renderer = &renderer, entry.transform = &renderer.transform();
    entry.skinned = dynamic_cast<SkinnedRenderer*>(&renderer);
    // Scatters neighbouring slots over the whole 16 bits: slot 1 gets 40503, slot 2 gets 15470.
    entry.phase = std::uint16_t(at * 2654435761u >> 16);
    // A transform tells one watcher only. If it has one already, the slot is marked as asked and
    // its version is compared instead; otherwise it starts at 1, so that it is worked out at the
    // next listing.
    _moved[at] = entry.transform->isWatched() ? asked : 1;
    if (_moved[at] != asked) entry.transform->setWatch(&_moved[at]);
    renderer._entry = int(at);
    change(renderer);
}

// The mark goes to 0 even for an asked slot, so refreshBlock() never touches the transform of a
// free one. No layers and a hugely negative radius keep the slot out of the sieve and out of the
// size of its block.
void World::remove(Renderer& renderer) {
    if (renderer._entry < 0) return;
    const auto at = std::size_t(std::exchange(renderer._entry, -1));
    auto& entry = _entries[at];
    leaveBatch(entry);
    if (std::exchange(_moved[at], 0) != asked) entry.transform->setWatch(nullptr);
    entry.renderer = nullptr, entry.model = nullptr, entry.material = nullptr;
    _layers[at] = 0, _radius[at] = -1e9f;
}

// Leaving the batch makes refresh() ask for the bounds again and chooseBatch() choose anew. An
// asked slot must keep its mark, so its version is inverted instead: that can never equal the
// present one.
void World::change(Renderer& renderer) {
    if (renderer._entry < 0) return;
    const auto at = std::size_t(renderer._entry);
    leaveBatch(_entries[at]);
    if (_moved[at] == asked) _entries[at].version = ~_entries[at].transform->version();
    else _moved[at] = 1;
}

// ---- batches -------------------------------------------------------------------------------------------------------
const Material& World::plain(const Model* model) {
    const bool mark = model && model->isMark;
    auto& slot = mark ? _mark : _solid;
    if (!slot) slot = Create<Material>(library().asset<Shader>(mark ? "Shaders/Mark" : "Shaders/Solid"));
    return *slot;
}

// Finds the kind that draws the same indices with the same shader, keywords and textures, or opens
// one, and counts one user more. Each call must be paid back through leaveBatch() or dropPiece().
// Kinds without users keep their place until another takes it, because entries and items know them
// by index.
int World::kindOf(const Model& model, const std::string& partName, const Material& material) {
    auto* part = partName.empty() ? nullptr : model.part(partName);
    Batch batch{.model = &model,
                .firstIndex = part ? part->first : 0,
                .indexCount = part ? part->count : int(model.indices.size()),
                .shader = &material.shader(),
                .keywords = material.keywords()};
    // Strip textures stay out of the comparison, so things that differ only in those share a
    // batch; each finds its own through the number that putValues() writes.
    for (std::size_t i = 0; i < std::min(batch.textures.size(), material.textures().size()); ++i)
        if (auto* texture = material.textures()[i].get(); texture && !material.isStrip(i)) batch.textures[i] = texture;
    auto same = [&](const Kind& kind) {
        auto& other = kind.batch;
        return kind.users && other.model == batch.model && other.firstIndex == batch.firstIndex
               && other.shader == batch.shader && other.indexCount == batch.indexCount
               && other.keywords == batch.keywords && other.textures == batch.textures;
    };
    auto found = std::ranges::find_if(_kinds, same);
    if (found == _kinds.end()) {
        found = std::ranges::find(_kinds, 0, &Kind::users);
        if (found == _kinds.end()) found = _kinds.emplace(_kinds.end());
        *found = {batch, 0, batch.shader->queue};
    }
    ++found->users;
    return int(found - _kinds.begin());
}

/// False when there is nothing to draw.
bool World::chooseBatch(Entry& entry) {
    // The choice stands while the material keeps its form and both it and the model live, which
    // spares the search through parents and kinds.
    if (entry.batch >= 0 && entry.form == entry.material->form() && entry.material->alive() && entry.model->alive())
        return true;
    leaveBatch(entry);
    auto* model = entry.renderer->model();
    if (!model) return false;
    auto* material = entry.renderer->sharedMaterial();
    if (!material) material = &plain(model);
    entry.batch = kindOf(*model, entry.renderer->part(), *material);
    entry.model = Pin<const Model>(model);
    entry.material = Pin<const Material>(material);
    entry.form = material->form();
    entry.rows = model->isFigure ? Instance::palette : 0;
    if (entry.skinned && !model->skeleton->joints.empty()) entry.rows |= Instance::skinned;
    // Tools wear the colours of whoever holds them, and lie in the same light.
    for (auto* at = &entry.renderer->object(); at; at = at->parent())
        if (auto* figure = at->find<SkinnedRenderer>()) {
            // The nearest figure decides, looking upward from the object itself. A model that is a
            // figure takes the side times 8; of the rest, the figure's own renderer takes the side
            // as it is, and another one below it counts as worn.
            if (model->isFigure) entry.rows |= std::uint16_t(figure->side() * 8);
            else if (figure != entry.renderer) entry.rows |= Instance::worn;
            else entry.rows |= std::uint16_t(figure->side());
            break;
        }
    return true;
}

void World::leaveBatch(Entry& entry) {
    if (entry.batch >= 0) --_kinds[std::size_t(std::exchange(entry.batch, -1))].users;
}

// ---- each frame ----------------------------------------------------------------------------------------------------
void World::refresh(std::size_t at) {
    auto& entry = _entries[at];
    auto& matrix = entry.transform->matrix();
    entry.version = entry.transform->version();
    // Transposed, the first three columns are the rows of the matrix, each with its part of the
    // shift in w. The fourth row is dropped.
    entry.place = glm::mat3x4(glm::transpose(matrix));
    if (entry.batch < 0) entry.bounds = entry.renderer->localBounds();    // another mesh, perhaps
    const auto middle = vec3(matrix * vec4(entry.bounds.center, 1));
    // The longest axis counts, so that uneven scale cannot make the radius too small. Scaled by 1,
    // 2, 1, a mesh with extents of length 0.5 gets a radius of 1; a skinned one gets 1.4, as
    // joints can carry it past its own bounds.
    const float size =
        std::sqrt(std::max({glm::dot(vec3(matrix[0]), vec3(matrix[0])), glm::dot(vec3(matrix[1]), vec3(matrix[1])),
                            glm::dot(vec3(matrix[2]), vec3(matrix[2]))}));
    _x[at] = middle.x, _y[at] = middle.y, _z[at] = middle.z;
    _radius[at] =
        entry.bounds.isEmpty() ? -1e9f : glm::length(entry.bounds.extents) * size * (entry.skinned ? 1.4f : 1);
    _casts[at] = entry.renderer->castsShadow() && (entry.bounds.high().y > 0.01f || entry.skinned);
}

void World::refreshBlock(std::size_t first, std::size_t end) {
    static constexpr std::uint8_t still[blockSize]{};
    // Asked slots hold 2, so a block with one of them never passes as still and its versions are
    // compared at each listing.
    if (std::memcmp(&_moved[first], still, end - first) == 0) return;
    for (auto i = first; i < end; ++i) {
        if (!_moved[i] || (_moved[i] == asked && _entries[i].version == _entries[i].transform->version())) continue;
        refresh(i);
        _layers[i] = 1u << (_entries[i].transform->object().layer & 31);
        if (_moved[i] != asked) _moved[i] = 0;
    }
    // A box around all spheres, then a sphere around the box: radius 1 at x = 0 and at x = 10
    // gives the middle 5 and a radius of about 6.2. Empty slots have a negative radius and do not
    // count; a block of nothing else gets one too.
    vec3 low(1e9f), high(-1e9f);
    for (auto i = first; i < end; ++i)
        if (_radius[i] >= 0) {
            const vec3 at(_x[i], _y[i], _z[i]);
            low = glm::min(low, at - _radius[i]), high = glm::max(high, at + _radius[i]);
        }
    _blocks[first / blockSize] = vec4((low + high) * 0.5f, low.x > high.x ? -1e9f : glm::length(high - low) * 0.5f);
}

/// What one camera may see, and whose shadow.
struct World::Sieve {
    vec4 sides[4];
    vec3 focus;
    float reach;
    std::uint32_t layers;

    Sieve(const View& view, Quality quality)
        : focus(view.mood.shadowMiddle),
          reach(quality == Quality::Low ? -1e9f : view.mood.shadowed * 0.8f),
          layers(view.layers) {
        for (int side = 0; side < 4; ++side) {
            // Row 3 minus and plus row 0, then row 1, gives the four side planes, facing inward.
            // Divided by the length of their normals they measure true distances, which can be set
            // against a radius. Near and far are not tested.
            sides[side] = glm::row(view.sight, 3) + glm::row(view.sight, side / 2) * (side % 2 ? 1.f : -1.f);
            sides[side] /= glm::length(vec3(sides[side]));
        }
    }
    /// Several at once: nothing in this loop may be looked up anew.
    void test(std::size_t first, std::size_t end, World& world) const {
        // Writes to seen are writes of bytes, which for all the compiler knows could change any
        // member. Local copies free it from reading them again at each step.
        const auto *x = world._x.data(), *y = world._y.data(), *z = world._z.data(), *radius = world._radius.data();
        const auto* casts = world._casts.data();
        const auto* layer = world._layers.data();
        auto* seen = world._seen.data();
        const auto own = *this;
        // A caster keeps both bits of the result (mask 3), the others only the first (mask 1), and
        // a slot on none of the view's layers loses both.
        for (auto i = first; i < end; ++i)
            seen[i] = std::uint8_t(own.test(x[i], y[i], z[i], radius[i]) & (casts[i] << 1 | 1)
                                   & -int((layer[i] & own.layers) != 0));
    }
    /// 1: in the picture; 2: its shadow may be.
    int test(float x, float y, float z, float radius) const {
        float nearest = 1e9f;
        for (auto& side : sides) nearest = std::min(nearest, side.x * x + side.y * y + side.z * z + side.w + radius);
        // Shadows are sought in a circle around the focus, whatever the height. The sign of far
        // needs its own test: it is negative at Low quality and for empty slots, and its square
        // would be huge and let everything pass.
        const float dx = x - focus.x, dz = z - focus.z, far = reach + radius;
        return int(nearest > 0) | int((dx * dx + dz * dz < far * far) & (far > 0)) << 1;
    }
};

// A place is three rows of numbers and is known by its first row divided by 3. Whatever else
// enters the list must therefore fill whole threes, or later places would be read askew.
std::uint16_t World::put(const glm::mat3x4& matrix) {
    auto at = _list.numbers.size() / 3;
    if (at > 65535) throw std::runtime_error("more than 65,535 moving things in one picture");
    for (int k = 0; k < 3; ++k) _list.numbers.push_back(matrix[k]);
    return std::uint16_t(at);
}

/// Its own place first, then its joints as the mesh needs them.
std::uint16_t World::putFigure(const Entry& entry, std::span<const glm::mat4> joints) {
    auto first = put(entry.place);
    auto& bones = entry.model->skeleton->joints;
    const auto at = _list.numbers.size();
    _list.numbers.resize(at + 3 * bones.size());
    auto* row = _list.numbers.data() + at;
    // A joint for which the animator gives nothing takes the place of the whole thing, which
    // leaves that part of the mesh at rest.
    for (std::size_t i = 0; i < bones.size(); ++i)
        if (i >= joints.size())
            for (int k = 0; k < 3; ++k) *row++ = entry.place[k];
        else {
            const auto& joint = joints[i];
            const auto& unbind = bones[i].unbindRows;
            // Row k of joint times unbind, four numbers at once. The last row of unbind counts as
            // 0, 0, 0, 1, so the shift of the joint is added by itself. Joints already stand in
            // the world, hence no entry.place here.
            for (int k = 0; k < 3; ++k)
                four(*row++) = four(unbind[0]) * joint[0][k] + four(unbind[1]) * joint[1][k]
                               + four(unbind[2]) * joint[2][k] + Four{0, 0, 0, joint[3][k]};
        }
    return first;
}

// Strips keep their number from one listing to the next, as list() does not clear them. A slot
// whose texture is gone is filled before the list grows. Numbers begin at 1: the third slot gives
// 3.
int World::stripOf(const Texture* texture) {
    if (!texture) return 0;    // white
    auto& strips = _list.strips;
    auto found = std::ranges::find(strips, texture, &Ref<const Texture>::get);
    if (found == strips.end()) found = std::ranges::find_if(strips, [](auto& strip) { return !strip; });
    if (found == strips.end()) found = strips.emplace(strips.end());
    *found = texture;
    return int(found - strips.begin()) + 1;
}

// Written once per listing, however many things share the material: listed remembers the last
// listing it went into. The room is rounded up to whole threes, so 4 rows take 6. Strip numbers go
// into the copy and leave the material's own values alone.
std::uint16_t World::putValues(const Material& material) {
    if (material.listed != _lists) {
        material.listed = _lists;
        material.listedAt = std::uint16_t(_list.numbers.size() / 3);
        const auto first = _list.numbers.size();
        _list.numbers.resize(first + (material.values().size() + 2) / 3 * 3);
        std::ranges::copy(material.values(), _list.numbers.begin() + std::ptrdiff_t(first));
        if (!material.textures().empty())
            for (auto& property : material.shader().properties)
                if (property.strip)
                    _list.numbers[first + std::size_t(property.row)][property.channel] =
                        float(stripOf(material.textures()[std::size_t(property.texture)].get()));
    }
    return material.listedAt;
}

/// Something half dissolved has half its lights.
static float thereOf(const Material& material) {
    auto& fades = material.shader().fades;
    return fades ? std::clamp(1 - material.getFloat(*fades), 0.f, 1.f) : 1;
}

/// Nearly a sine, of whole rounds.
static float wave(float at) {
    // Taking off the nearest whole number leaves -0.5 to 0.5. So 1.25 becomes 0.25, where the
    // curve has its top: 8 * 0.25 * 0.5 = 1.
    at -= float(int(at + (at < 0 ? -0.5f : 0.5f)));
    return 8 * at * (1 - 2 * std::abs(at));
}

void World::shine(const Entry& entry, std::span<const glm::mat4> joints, const View& view) {
    auto& glows = entry.model->glows;
    const float there = glows.empty() || !entry.renderer->isGlowing() ? 0 : thereOf(*entry.material);
    if (there <= 0) return;
    auto& tint = entry.material->shader().lights;
    const auto tinted = tint ? linear(entry.material->getColor(*tint)) : vec3(0);
    for (auto& [spot, own, flat] : glows) {
        const auto light = tint ? tinted : own;
        const auto joint = std::size_t(spot.joint);
        auto& whole = entry.transform->matrix();
        // Without a pose for the joint, the glow sits where the joint was bound: the inverse of
        // unbind, carried into the world.
        const auto frame = spot.joint < 0          ? whole
                           : joint < joints.size() ? joints[joint]
                                                   : whole * glm::inverse(entry.model->skeleton->joints[joint].unbind);
        const float radius = glm::length(vec3(frame * spot.place[1]));
        if (radius < 1e-4f) continue;
        const vec3 at(frame * spot.place[3]);
        // A flame never burns quite the same.
        const float burning =
            there
            * (1 + 0.07f * wave(view.time * 1.4f + float(entry.phase) * 0.01f) + 0.05f * wave(view.time * 3.7f + at.x));
        // The two waves move burning by at most 0.12 of there, up or down. The phase keeps equal
        // things out of step, and at.x the glows of a single thing. A pool takes no more than 0.22
        // of its light, however strong the mood's glow is.
        if (flat) _list.sparks.pool(at, radius, light * (std::min(0.22f, view.mood.glow) * burning));
        else _list.sparks.glow(at, radius * (0.5f + 0.5f * burning), light * (view.mood.glow * burning));
    }
}

void World::addShade(vec3 at, float size, const View&) {
    // -1: not looked for yet; -2: there is no such model, and it is not sought again; from 0 on:
    // its kind. The hold on it is never given back, so the kind cannot pass to something else.
    if (_shadeKind < 0) {
        if (_shadeKind < -1) return;
        auto& source = library().source();
        if (!source || !source->read("Models/Board/shade.glb")) {
            _shadeKind = -2;
            return;
        }
        _shadeKind = holdPiece(library().asset<Model>("Models/Board/shade"));
    }
    // Taken only here, because holdPiece() may move _kinds in memory.
    auto& kind = _kinds[std::size_t(_shadeKind)];
    ++kind.seen, kind.height = std::min(kind.height, at.y);
    const glm::mat3x4 place(vec4(size, 0, 0, at.x), vec4(0, size, 0, at.y), vec4(0, 0, size, at.z));
    _items.push_back({_shadeKind, 1, {put(place), 0, putValues(plain(kind.batch.model)), 0}});
}

// Works only while list() runs, thus from Effect::list(): items are cleared at its start and dealt
// out at its end. The piece must still be held. It is not sieved, and uses of 3 sends it both to
// the picture and to the shadows.
void World::addPiece(int piece, const glm::mat4& place) {
    auto& kind = _kinds[std::size_t(piece)];
    ++kind.seen, ++kind.shading;
    const std::uint16_t rows = kind.batch.model->isFigure ? Instance::palette : 0;
    _items.push_back(
        {piece, 3, {put(glm::mat3x4(glm::transpose(place))), rows, putValues(plain(kind.batch.model)), 0}});
}

void World::show(std::size_t at, const View& view) {
    auto& entry = _entries[at];
    if (!chooseBatch(entry)) return;
    // Good only until addShade(), which may move _kinds, and _items as well: neither kind nor item
    // may be read after it.
    auto& kind = _kinds[std::size_t(entry.batch)];
    const bool seen = _seen[at] & 1, shades = _seen[at] & 2 && kind.queue == Shader::Queue::Solid;
    if (!seen && !shades) return;
    std::span<const glm::mat4> joints;
    if (entry.skinned) {
        if (!entry.animator) entry.animator = entry.renderer->findAbove<Animator>();
        if (entry.animator) joints = entry.animator->joints();
    }
    const auto place = entry.rows & Instance::skinned ? putFigure(entry, joints) : put(entry.place);
    const auto values = putValues(*entry.material);
    auto& item = _items.emplace_back();    // written in its place: putting it together elsewhere takes longer
    item.kind = entry.batch, item.uses = std::uint8_t(seen | shades << 1);
    item.instance = {place, entry.rows, values, entry.phase};
    // The counts must match the uses of the item exactly, as arrange() gives out room by the
    // counts and fills it by the uses.
    kind.seen += seen, kind.shading += shades;
    kind.height = std::min(kind.height, _y[at]);
    if (!seen) return;
    shine(entry, joints, view);
    if (_casts[at] && kind.queue == Shader::Queue::Solid && !(entry.rows & Instance::worn)) {
        const vec3 foot(entry.place[0].w, entry.place[1].w + 0.005f, entry.place[2].w);
        const float size = glm::length(vec3(entry.transform->matrix()[1]));
        // A figure 1.8 high at scale 1 gets a spot of 0.99, less as it dissolves. Other things get
        // one only at Low quality, where the sieve finds no shadows: one with wide at 0.4 gets 2.
        if (entry.skinned) addShade(foot, 0.55f * size * entry.bounds.high().y * thereOf(*entry.material), view);
        else if (const float wide = size * std::min(entry.bounds.extents.x, entry.bounds.extents.z);
                 quality == Quality::Low && entry.bounds.high().y > 0.3f && wide < 1.2f && foot.y < 0.3f)
            addShade(foot, 5 * wide, view);    // not under islands, nor under what a hand holds
    }
}

// Gives back the same object each time, so a result holds only until the next call. The new number
// in _lists makes every material write its values again, since the old rows are cleared.
const DrawList& World::list(const View& view) {
    ++_lists;
    _list.numbers.clear(), _list.instances.clear(), _list.sparks.clear(), _list.puffs.clear(), _list.fires.clear();
    _list.lamps.clear();
    _items.clear();
    for (auto& kind : _kinds) kind.seen = kind.shading = 0, kind.height = 1e9f;

    const Sieve sieve(view, quality);
    for (std::size_t first = 0; first < _entries.size(); first += blockSize) {
        const auto end = std::min(first + blockSize, _entries.size());
        refreshBlock(first, end);
        auto& block = _blocks[first / blockSize];
        if (!sieve.test(block.x, block.y, block.z, block.w)) continue;
        sieve.test(first, end, *this);
        for (auto i = first; i < end; ++i)
            if (_seen[i]) show(i, view);
    }

    // The rows of the view's rotation, turned into columns, are the camera's right, up and forward
    // in the world.
    const auto turn = glm::transpose(glm::mat3(glm::lookAtLH(view.eye, view.eye + view.forward, vec3(0, 1, 0))));
    const Sight sight{view.eye, turn[0], turn[1], turn[2]};
    for (auto& lamp : lamps)
        if (lamp->isActive())
            _list.lamps.emplace_back(lamp->transform().position(),
                                     linear(lamp->color) * (lamp->strength * lamp->shining()));
    // Effects are chosen by layer alone, not by the sieve. None may be enabled or disabled while
    // they are listed, as that changes the vector under this loop.
    for (auto& effect : effects)
        if (effect->isActive() && view.layers >> (effect->object().layer & 31) & 1) effect->list(_list, sight);
    arrange();
    return _list;
}

/// Brings the instances of a batch side by side, without sorting them.
void World::arrange() {
    _list.solids.clear(), _list.shadows.clear(), _list.grounds.clear(), _list.ghosts.clear();
    int next = 0;
    for (auto& kind : _kinds) {
        if (!kind.users) continue;
        // With 3 seen and 2 shading in the first kind, its batches begin at 0 and 3, and the next
        // kind begins at 5. Each count then turns into the place of its next instance and moves on
        // as the items are dealt out below.
        auto add = [&](std::vector<Batch>& to, int& count) {
            if (!count) return;
            to.push_back(kind.batch);
            to.back().first = next, to.back().count = count, to.back().height = kind.height;
            next += std::exchange(count, next);    // from here on: where its next instance goes
        };
        add(kind.queue == Shader::Queue::Solid    ? _list.solids
            : kind.queue == Shader::Queue::Ground ? _list.grounds
                                                  : _list.ghosts,
            kind.seen);
        add(_list.shadows, kind.shading);
    }
    _list.instances.resize(std::size_t(next));
    for (auto& item : _items) {
        auto& kind = _kinds[std::size_t(item.kind)];
        if (item.uses & 1) _list.instances[std::size_t(kind.seen++)] = item.instance;
        if (item.uses & 2) _list.instances[std::size_t(kind.shading++)] = item.instance;
    }
    // Lowest first, so that higher ground comes later in the list. Only the batches change places;
    // first still points at their instances.
    std::ranges::sort(_list.grounds, {}, &Batch::height);
}

// ---- effects -------------------------------------------------------------------------------------------------------
COMPONENT(Effect, Component)

void Effect::Enabled() { Application::current().get<World>().effects.push_back(this); }
void Effect::Disabled() {
    std::erase_if(Application::current().get<World>().effects, [&](auto& effect) { return !effect || effect == this; });
}

}
