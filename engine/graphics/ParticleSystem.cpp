#include "engine/graphics/ParticleSystem.h"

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

/// Ages all effects of an application in Moment::Particles, whether or not somebody looks.
class Particles {
public:
    explicit Particles(Application& application) {
        application.addPass(Moment::Particles, [&application] {
            for (auto& effect : application.get<World>().effects) {
                if (!effect || !effect->isActive()) continue;
                if (auto* system = dynamic_cast<ParticleSystem*>(effect.get())) system->step(application.deltaTime());
                else if (auto* trail = dynamic_cast<Trail*>(effect.get())) trail->advance();
            }
        });
    }
};

// ---- particles
// -------------------------------------------------------------------------------------------------------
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
    Application::current().get<Particles>();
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
    _seconds = 0, _owed = 0, _emitting = _beginning = true, _paused = false;
    _chance = std::uint32_t(Application::current().frame()) * 2654435761u ^ std::uint32_t(_particles.size() + 77);
}
void ParticleSystem::Stop() { _emitting = false; }
void ParticleSystem::Clear() {
    _emitting = false;
    _particles.clear();
}

void ParticleSystem::emit(int count, float spreadOver) {
    Chance chance{_chance};
    const auto& matrix = transform().matrix();
    const bool local = space == ParticleSpace::Local;
    for (int i = 0; i < count; ++i) {
        Particle particle{};
        auto at =
            vec3(chance(-1, 1), chance(-1, 1), chance(-1, 1)) * box + chance.way() * (radius * std::cbrt(chance()));
        vec3 way;
        if (spread >= 180) way = chance.way();
        else {
            const float off = glm::radians(spread) * std::sqrt(chance()), about = chance(0, glm::two_pi<float>());
            way = {std::sin(off) * std::cos(about), std::sin(off) * std::sin(about), std::cos(off)};
        }
        if (!local) at = vec3(matrix * vec4(at, 1)), way = glm::mat3(matrix) * way;
        particle.speed = way * chance.of(speed);
        particle.age = chance(0, spreadOver);
        particle.at = at + particle.speed * particle.age;
        particle.life = std::max(0.001f, chance.of(lifetime));
        particle.size = chance.of(size);
        particle.turn = form == ParticleForm::Ray    // all around, and no two on each other
                            ? (float(i) + chance(-0.25f, 0.25f)) * glm::two_pi<float>() / float(count)
                            : chance(0, glm::two_pi<float>());
        particle.color = startColors.keys.empty() ? mix(startColor, startColorTo.value_or(startColor), chance())
                                                  : startColors.at(chance());
        particle.light = linear(particle.color);
        _particles.push_back(particle);
    }
}

void ParticleSystem::step(float seconds) {
    if (_paused) return;
    const float slower = std::exp(-drag * seconds), turn = swirl * glm::two_pi<float>() * seconds;
    const auto fall = gravity * seconds;
    const float c = std::cos(turn), s = std::sin(turn), lowest = floor;
    const bool swirls = swirl != 0;
    const auto middle = space == ParticleSpace::Local ? vec3(0) : transform().position();
    for (auto& particle : _particles) {
        particle.age += seconds;
        particle.speed = particle.speed * slower + fall;
        particle.at += particle.speed * seconds;
        if (particle.at.y < lowest) particle.at.y = lowest, particle.speed = vec3(0);
        else if (particle.speed != vec3(0)) particle.turn += 5 * seconds;
        if (!swirls) continue;
        const auto off = particle.at - middle;
        particle.at = middle + vec3(c * off.x - s * off.z, off.y, s * off.x + c * off.z);
    }
    std::erase_if(_particles, [](auto& particle) { return particle.age >= particle.life; });
    if (!_emitting) return;

    if (std::exchange(_beginning, false)) {
        emit(burst, 0);
        if (warm && loops)
            for (float passed = 0; passed < lifetime.high; passed += 0.1f) step(0.1f);
    }
    _seconds += seconds, _owed += rate * seconds;
    if (const int due = int(_owed)) emit(due, seconds), _owed -= float(due);
    if (_seconds < duration) return;
    if (!loops) _emitting = false;
    else _seconds -= duration, emit(burst, 0);
}

void ParticleSystem::list(DrawList& list, const Sight& sight) {
    const auto& matrix = transform().matrix();
    const bool local = space == ParticleSpace::Local;
    const float scale = glm::length(vec3(matrix[1]));
    const bool fades = !colors.keys.empty(), grows = !sizes.keys.empty();
    for (auto& particle : _particles) {
        const float share = particle.age / particle.life;
        const auto color = fades ? colors.at(share) * particle.color : particle.color;
        const float radius = particle.size * scale * (grows ? sizes.at(share) : 1);
        if (radius <= 0 || color.a <= 0) continue;
        const auto at = local ? vec3(matrix * vec4(particle.at, 1)) : particle.at;
        const auto speed = local ? glm::mat3(matrix) * particle.speed : particle.speed;
        const auto full = (fades ? linear(color) : particle.light) * brightness, light = full * color.a;
        switch (form) {
        case ParticleForm::Glow: list.sparks.glow(at, radius, light); break;
        case ParticleForm::Ember: list.sparks.glow(at, radius, light, true); break;
        case ParticleForm::Puff: list.puffs.discs.emplace_back(at, radius, vec4(full, color.a)); break;
        case ParticleForm::Wave:
            list.sparks.disc(at, vec3(matrix[0]) * (radius / scale), vec3(matrix[2]) * (radius / scale),
                             vec4(light, 0));
            break;
        case ParticleForm::Spark: {
            const float fast = glm::length(speed);
            const auto flight = fast > 1e-4f ? speed / fast : sight.up;
            list.sparks.streak(sight, at, flight * (radius * (3 + fast)), radius * 0.6f, vec4(light, 1),
                               vec4(light * 0.1f, 1));
            break;
        }
        case ParticleForm::Ray: {
            const auto from = at + glm::normalize(sight.eye - at) * (0.5f * radius);    // not cut by whom it struck
            const auto out = sight.right * std::cos(particle.turn) + sight.up * std::sin(particle.turn);
            const auto side =
                (sight.up * std::cos(particle.turn) - sight.right * std::sin(particle.turn)) * 0.0275f * scale;
            list.sparks.corners.insert(list.sparks.corners.end(), {{from - side, vec4(light, 1), {}},
                                                                   {from + side, vec4(light, 1), {}},
                                                                   {from + out * radius, vec4(0), {}}});
            break;
        }
        case ParticleForm::Model: {
            if (_piece < 0) break;
            const auto axis = glm::normalize(vec3(std::sin(particle.life * 50), 1, std::cos(particle.life * 70)));
            const auto turned = glm::mat4_cast(glm::angleAxis(particle.turn, axis));
            Application::current().get<World>().addPiece(
                _piece, glm::scale(glm::translate(glm::mat4(1), at) * turned, vec3(radius)));
            break;
        }
        }
        if (trail <= 0) continue;
        const float fast = glm::length(speed);
        if (fast < 1e-4f) continue;
        const Sparks::Knot knots[] = {{at - speed * std::min(trail, particle.age), radius * 0.2f, vec4(0)},
                                      {at, radius * 0.5f, vec4(light, 0)}};
        list.sparks.ribbon(sight, knots, true);
    }
}

// ---- trails and lines
// --------------------------------------------------------------------------------------------------
void Trail::Enabled() {
    Effect::Enabled();
    Application::current().get<Particles>();
    _knots.clear();
}
void Trail::setEmitting(bool emitting) {
    if (emitting && !_emitting) _knots.clear();    // no band from where it ended
    _emitting = emitting;
}

void Trail::advance() {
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
    for (auto& knot : _knots) {
        const float share = std::min(1.f, float(now - knot.time) / seconds);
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
