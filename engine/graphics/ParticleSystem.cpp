#include "engine/graphics/ParticleSystem.h"

#include "engine/base/Four.h"
#include "engine/graphics/Trail.h"

#include <glm/gtc/constants.hpp>
#include <glm/gtc/matrix_transform.hpp>

namespace tindlewick {

using namespace graphics;

COMPONENT(ParticleSystem, Effect)
COMPONENT(Trail, Effect)
COMPONENT(Line, Effect)

bool Range::parse(std::string_view text, Range& range) {
    float both[2];
    if (parseNumbers(text, both, 2)) {
        range = {both[0], both[1]};
        return true;
    }
    return parseNumbers(text, &range.low, 1) && (range.high = range.low, true);
}
void Range::print(std::string& out) const { printNumbers(&low, low == high ? 1 : 2, out); }

// ---- particles -----------------------------------------------------------------------------------------------------
namespace {

struct Chance {
    std::uint32_t& state;
    float operator()(float low = 0, float high = 1) {
        state = state * 747796405u + 2891336453u;
        auto word = ((state >> ((state >> 28) + 4)) ^ state) * 277803737u;
        return low + (high - low) * float((word >> 22 ^ word) & 0xffffff) / float(0xffffff);
    }
    float of(const Range& range) { return (*this)(range.low, range.high); }
    vec3 way() {    // to all sides alike
        const float z = (*this)(-1, 1), a = (*this)(0, glm::two_pi<float>()), r = std::sqrt(1 - z * z);
        return {r * std::cos(a), z, r * std::sin(a)};
    }
};

}

void ParticleSystem::Enabled() {
    Effect::Enabled();
    if (form == ParticleForm::Model && model) _piece = Application::current().get<World>().holdPiece(*model);
    if (playsAtOnce) Play();
}
void ParticleSystem::Disabled() {
    Effect::Disabled();
    if (_piece >= 0) Application::current().get<World>().dropPiece(std::exchange(_piece, -1));
    Clear();
}

// Its first particles come with its next step: whoever made it may still put it in its place.
void ParticleSystem::Play() {
    _seconds = -delay, _owed = 0, _emitting = _beginning = true, _paused = false;
    _chance = std::uint32_t(Application::current().frame()) * 2654435761u ^ std::uint32_t(_particles.size() + 77);
}
void ParticleSystem::Stop() { _emitting = false; }
void ParticleSystem::Clear() {
    _emitting = false;
    _particles.clear(), _looks.clear();
}

void ParticleSystem::emit(int count, float spreadOver) {
    Chance chance{_chance};
    const auto& matrix = transform().matrix();
    const bool local = space == ParticleSpace::Local;
    for (int i = 0; i < count; ++i) {
        vec3 at(0), way;
        if (box != vec3(0)) at = vec3(chance(-1, 1), chance(-1, 1), chance(-1, 1)) * box;
        if (radius > 0) at += chance.way() * (radius * std::cbrt(chance()));
        if (circle > 0) {
            const float a = (float(i) + chance(-0.3f, 0.3f)) * glm::two_pi<float>() / float(count);
            at += vec3(std::cos(a), std::sin(a), 0) * circle;
        }
        if (spread >= 180) way = chance.way();
        else {
            const float off = glm::radians(spread) * std::sqrt(chance()), about = chance(0, glm::two_pi<float>());
            way = {std::sin(off) * std::cos(about), std::sin(off) * std::sin(about), std::cos(off)};
        }
        if (!local) at = vec3(matrix * vec4(at, 1)), way = glm::mat3(matrix) * way;
        way *= chance.of(speed);
        const float age = chance(0, spreadOver), life = std::max(0.001f, chance.of(lifetime));
        _particles.push_back({vec4(at + way * age, age / life), vec4(way, 1 / life)});
        const float wide = chance.of(size);
        const float turn = form == ParticleForm::Ray    // all around, and no two on each other
                               ? (float(i) + chance(-0.25f, 0.25f)) * glm::two_pi<float>() / float(count)
                               : chance(0, glm::two_pi<float>());
        const float from = chance();
        auto color =
            startColors.keys.empty() ? mix(startColor, startColorTo.value_or(startColor), from) : startColors.at(from);
        if (!startColorsTo.keys.empty()) color = mix(color, startColorsTo.at(from), chance());
        _looks.push_back({lightOf(color), wide, turn});
    }
}

/// As it is sent to the picture: what covers has its cover last, what adds light says there whether it stays sharp.
vec4 ParticleSystem::lightOf(Color color) const {
    const auto light = linear(color) * brightness;
    if (isCover()) return {light, color.a};
    const bool isSharp = form != ParticleForm::Glow && form != ParticleForm::Wave;
    return {light * color.a, isSharp};
}

void ParticleSystem::SetMainStartColor(Color min, Color max) {
    startColor = min, startColorTo = max;
    startColors = startColorsTo = {};
}
void ParticleSystem::SetMainStartColor(const Gradient& min, const Gradient& max) {
    startColors = min, startColorsTo = max;
}

void ParticleSystem::advance(float seconds) {
    if (_paused) return;
    const auto slower = vec4(vec3(std::exp(-drag * seconds)), 1), fall = vec4(gravity * seconds, 0);
    bool over = false;
    for (auto& [at, speed] : _particles) {
        four(speed) = four(speed) * four(slower) + four(fall);
        four(at) += four(speed) * seconds;
        over |= at.w >= 1;
    }
    if (floor > -1000)
        for (auto& particle : _particles)
            if (particle.at.y < floor) particle.at.y = floor, particle.speed = vec4(0, 0, 0, particle.speed.w);
    if (swirl != 0) {
        const float turn = swirl * glm::two_pi<float>() * seconds, c = std::cos(turn), s = std::sin(turn);
        const auto middle = space == ParticleSpace::Local ? vec3(0) : transform().position();
        for (auto& particle : _particles) {
            const auto off = vec3(particle.at) - middle;
            particle.at.x = middle.x + c * off.x - s * off.z;
            particle.at.z = middle.z + s * off.x + c * off.z;
        }
    }
    if (spin != 0)
        for (auto& look : _looks) look.turn += spin * glm::two_pi<float>() * seconds;
    if (form == ParticleForm::Model && !stands)
        for (std::size_t i = 0; i < _looks.size(); ++i)
            if (vec3(_particles[i].speed) != vec3(0)) _looks[i].turn += 5 * seconds;
    if (over) {
        std::size_t left = 0;
        for (std::size_t i = 0; i < _looks.size(); ++i)
            if (_particles[i].at.w < 1) _particles[left] = _particles[i], _looks[left++] = _looks[i];
        _particles.resize(left), _looks.resize(left);
    }
    if (!_emitting) return;
    if (_seconds < 0 && (_seconds += seconds) < 0) return;

    if (std::exchange(_beginning, false)) {
        emit(burst, 0);
        if (warm && loops)
            for (float passed = 0; passed < lifetime.high; passed += 0.1f) advance(0.1f);
    }
    _seconds += seconds, _owed += rate * seconds;
    if (const int due = int(_owed)) emit(due, seconds), _owed -= float(due);
    if (_seconds < duration) return;
    if (!loops) _emitting = false;
    else _seconds -= duration, emit(burst, 0);
}

static float between(float from, float to, float share) { return from + (to - from) * share; }

/// Upright, turned somehow, and leaning away from the middle the more the farther off it stands.
static glm::mat4 standing(vec3 off, float turn) {
    constexpr float lean = 0.9f;
    const vec3 out(off.x, 0, off.z);
    const float far = glm::length(out);
    auto upright = glm::angleAxis(turn, vec3(0, 1, 0));
    if (far > 1e-3f) upright = glm::angleAxis(std::min(0.7f, far * lean), vec3(out.z, 0, -out.x) / far) * upright;
    return glm::mat4_cast(upright);
}

// ---- how they are drawn
struct ParticleSystem::Painter {
    const ParticleSystem& it;
    DrawList& list;
    const Sight& sight;
    const glm::mat4& matrix = it.transform().matrix();
    const float scale = glm::length(vec3(matrix[1]));
    const bool isLocal = it.space == ParticleSpace::Local, covers = it.isCover();
    Sparks& shapes = covers ? list.puffs : list.sparks;

    template <class F> void each(F draw) const {
        const bool changes = !it.colors.keys.empty() || !it.sizes.keys.empty();
        const auto* look = it._looks.data();
        const auto* particle = it._particles.data();
        for (std::size_t i = 0, count = it._particles.size(); i < count; ++i, ++look, ++particle) {
            float radius = look->size * scale;
            auto light = look->light;
            if (changes) {
                const float share = particle->at.w;
                if (!it.sizes.keys.empty()) radius *= it.sizes.at(share);
                const auto color = it.colors.keys.empty() ? Color{1, 1, 1, 1} : it.colors.at(share);
                if (radius <= 0 || color.a <= 0) continue;
                light *= covers ? vec4(linear(color), color.a) : vec4(linear(color) * color.a, 1);
            }
            const vec3 at(particle->at);
            draw(i, isLocal ? vec3(matrix * vec4(at, 1)) : at, radius, light);
        }
    }
    vec3 speedOf(std::size_t i) const {
        const vec3 speed(it._particles[i].speed);
        return isLocal ? glm::mat3(matrix) * speed : speed;
    }
    /// What lies on the ground would be cut by it.
    vec3 lifted(vec3 at) const { return at + glm::normalize(sight.eye - at) * 0.07f; }

    void discs() const;
    void fires() const;
    void waves() const;
    void stains() const;
    void rings() const;
    void beams() const;
    void streaks() const;
    void rays() const;
    void models() const;
    void trails() const;
};

void ParticleSystem::list(DrawList& list, const Sight& sight) {
    using Way = void (Painter::*)() const;
    static constexpr Way ways[] = {&Painter::discs, &Painter::streaks, &Painter::discs,  &Painter::waves,
                                   &Painter::rays,  &Painter::discs,   &Painter::models, &Painter::rings,
                                   &Painter::beams, &Painter::stains,  &Painter::fires};    // in the order of the forms
    const Painter painter{*this, list, sight};
    (painter.*ways[int(form)])();
    if (trail > 0) painter.trails();
}

void ParticleSystem::Painter::discs() const {
    auto& discs = shapes.discs;
    const auto before = discs.size();
    discs.resize(before + it._particles.size());
    auto* disc = discs.data() + before;
    each([&](auto, vec3 at, float radius, vec4 light) { *disc++ = {at, radius, vec3(light), light.w}; });
    discs.resize(std::size_t(disc - discs.data()));
}

// All of them are one fire, and one with those that burn beside it. Only what burns around or behind somebody stays
// apart, as it is not in front of him.
void ParticleSystem::Painter::fires() const {
    constexpr float beside = 0.9f;
    const vec3 back = vec3(sight.forward.x, 0, sight.forward.z) * it.behind;    // none from above
    const vec3 middle = vec3(matrix[3]) + back;
    const float seconds = float(std::fmod(Application::current().time(), 1000));
    const auto onPlane = [&](vec3 v) { return vec2(glm::dot(v, sight.right), glm::dot(v, sight.up)); };
    const bool isAround = it.circle > 0, isApart = isAround || it.behind > 0;
    for (const bool isBehind : {true, false}) {
        if (isBehind && !isAround) continue;
        auto* last = list.fires.empty() ? nullptr : &list.fires.back();
        const bool joins = last && !isApart && last->count.z == 0
                           && std::size_t(last->first + 3 * last->count.x) == list.numbers.size()
                           && glm::distance(last->middle, middle) < beside;
        Blaze blaze =
            joins ? *last
                  : Blaze{middle, float(list.numbers.size()), vec4(vec2(1e9f), vec2(-1e9f)), vec4(0, 0, isApart, 0)};
        each([&](auto i, vec3 at, float radius, vec4 light) {
            at += back;
            const float deep = glm::dot(at - middle, sight.forward);
            if (isAround && (deep > 0) != isBehind) return;
            const float self = it._looks[i].turn, sway = self * 6.3f;
            const float length = radius * (3.2f + 1.2f * std::sin(self * 5));
            auto along = onPlane(glm::normalize(vec3(0, 1, 0) + speedOf(i) * 0.5f)) * length;
            const float seen = std::max(glm::length(along), radius);    // from its end it is as long as wide
            along = glm::normalize(along + vec2(0, 0.01f * radius));
            const auto foot = onPlane(at - blaze.middle) - along * (seen * 0.25f);
            const float bend = 0.3f * std::sin(sway * 2) + 0.2f * std::sin(seconds * 7 + sway)
                               + 0.08f * std::sin(seconds * 17 + sway * 3);
            list.numbers.insert(list.numbers.end(), {vec4(foot, along / seen), vec4(seen / radius, bend, 0, 0), light});
            const auto tip = foot + along * seen, wide = vec2(radius * 1.3f);
            blaze.span = vec4(glm::min(vec2(blaze.span), glm::min(foot, tip) - wide),
                              glm::max(vec2(blaze.span.z, blaze.span.w), glm::max(foot, tip) + wide));
            if (it.behind == 0)
                blaze.count.y = std::max(blaze.count.y, radius * 0.8f - glm::dot(at - blaze.middle, sight.forward));
            ++blaze.count.x;
        });
        if (joins) *last = blaze;
        else if (blaze.count.x > 0) list.fires.push_back(blaze);
    }
}

void ParticleSystem::Painter::waves() const {
    each([&](auto, vec3 at, float radius, vec4 light) {
        list.sparks.disc(at, vec3(matrix[0]) * (radius / scale), vec3(matrix[2]) * (radius / scale), light);
    });
}

void ParticleSystem::Painter::stains() const {
    each([&](auto, vec3 at, float radius, vec4 light) {
        list.puffs.disc(lifted(at), vec3(matrix[0]) * (radius / scale), vec3(matrix[1]) * (radius / scale), light);
    });
}

void ParticleSystem::Painter::rings() const {
    each([&](auto i, vec3 at, float radius, vec4 light) {
        Sparks::Arc shape{.at = lifted(at), .thickness = it.thickness, .sides = it.sides, .covers = covers};
        const auto right = vec3(matrix[0]) * (radius / scale), up = vec3(matrix[1]) * (radius / scale);
        if (it.arc >= 360) {
            const float c = std::cos(it._looks[i].turn), s = std::sin(it._looks[i].turn);
            shape.right = right * c + up * s, shape.up = up * c - right * s;
        } else {
            const float share = it._particles[i].at.w, half = glm::radians(it.arc) / 2;
            shape.right = right, shape.up = up;
            shape.from = between(-half, half, std::clamp(share * 1.8f - 0.8f, 0.f, 1.f));
            shape.to = between(-half, half, std::min(1.f, share * 2.2f));
        }
        shapes.arc(shape, light);
    });
}

void ParticleSystem::Painter::beams() const {
    each([&](auto, vec3 at, float radius, vec4 light) {
        const auto way = vec3(matrix[2]) * it.length;
        auto dimmed = [&](float by) { return covers ? vec4(vec3(light), light.a * by) : light * by; };
        const Sparks::Knot knots[] = {
            {at, radius, light}, {at + way * 0.5f, radius, dimmed(0.55f)}, {at + way, radius, dimmed(0)}};
        shapes.ribbon(sight, knots, true, covers);
    });
}

void ParticleSystem::Painter::streaks() const {
    each([&](auto i, vec3 at, float radius, vec4 light) {
        const auto speed = speedOf(i);
        const float fast = glm::length(speed);
        const auto flight = fast > 1e-4f ? speed / fast : sight.up;
        list.sparks.streak(sight, at, flight * (radius * (3 + 0.4f * fast)), radius * 0.6f, light,
                           vec4(vec3(light) * 0.1f, 1));
    });
}

void ParticleSystem::Painter::rays() const {
    each([&](auto i, vec3 at, float radius, vec4 light) {
        const float c = std::cos(it._looks[i].turn), s = std::sin(it._looks[i].turn);
        const auto from = at + glm::normalize(sight.eye - at) * (0.5f * radius);    // not cut by whom it struck
        const auto out = sight.right * c + sight.up * s;
        const auto side = (sight.up * c - sight.right * s) * 0.0275f * scale;
        list.sparks.corners.insert(
            list.sparks.corners.end(),
            {{from - side, light, {}}, {from + side, light, {}}, {from + out * radius, vec4(0), {}}});
    });
}

void ParticleSystem::Painter::models() const {
    if (it._piece < 0) return;
    auto& world = Application::current().get<World>();
    each([&](auto i, vec3 at, float radius, vec4) {
        const float life = 1 / it._particles[i].speed.w;
        const auto axis = glm::normalize(vec3(std::sin(life * 50), 1, std::cos(life * 70)));
        const auto turned = it.stands ? standing(at - vec3(matrix[3]), it._looks[i].turn)
                                      : glm::mat4_cast(glm::angleAxis(it._looks[i].turn, axis));
        world.addPiece(it._piece, glm::scale(glm::translate(glm::mat4(1), at) * turned, vec3(radius)));
    });
}

void ParticleSystem::Painter::trails() const {
    each([&](auto i, vec3 at, float radius, vec4 light) {
        const auto speed = speedOf(i);
        if (glm::length(speed) < 1e-4f) return;
        const Sparks::Knot knots[] = {
            {at - speed * std::min(it.trail, it._particles[i].at.w / it._particles[i].speed.w), radius * 0.2f, vec4(0)},
            {at, radius * 0.5f, vec4(vec3(light), 0)}};
        list.sparks.ribbon(sight, knots, true);
    });
}

// ---- trails and lines ----------------------------------------------------------------------------------------------
void Trail::Enabled() {
    Effect::Enabled();
    _knots.clear();
}
void Trail::setEmitting(bool emitting) {
    if (emitting && !_emitting) _knots.clear();    // no band from where it ended
    _emitting = emitting;
}

void Trail::advance(float) {
    const double now = Application::current().time();
    std::erase_if(_knots, [&](auto& knot) { return now - knot.time > double(seconds); });
    if (!_emitting) return;
    const auto at = transform().position();
    if (_knots.size() > 1 && glm::distance(_knots[_knots.size() - 2].at, at) < step) _knots.back() = {at, now};
    else _knots.push_back({at, now});
}

void Trail::list(DrawList& list, const Sight& sight) {
    if (_knots.size() < 2) return;
    const double now = Application::current().time();
    _band.clear();
    for (std::size_t i = 0; i < _knots.size(); ++i) {
        auto& knot = _knots[i];
        const float behind = 1 - float(i) / float(_knots.size() - 1);    // a young one tapers, too
        const float share = std::clamp(float(now - knot.time) / seconds, behind, 1.f);
        auto color = colors.keys.empty() ? Color{1, 1, 1, 1 - share} : colors.at(share);
        _band.push_back({knot.at, width * (widths.keys.empty() ? 1 - 0.75f * share : widths.at(share)),
                         vec4(linear(color) * (brightness * color.a), 0)});
    }
    list.sparks.ribbon(sight, _band, true);
}

void Line::list(DrawList& list, const Sight& sight) {
    _band.clear();
    const bool shines = brightness > 0;
    const auto light = shines ? vec4(linear(color) * (brightness * color.a), 0) : vec4(linear(color), color.a);
    for (auto& point : points) _band.push_back({isLocal ? transform().toWorld(point) : point, width, light});
    (shines ? list.sparks : list.puffs).ribbon(sight, _band, shines);
}

}
