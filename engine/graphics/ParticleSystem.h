#pragma once

#include "engine/graphics/World.h"

namespace tindlewick {

ENUM(ParticleForm, std::int32_t, Glow = 0, Spark, Puff, Wave, Ray, Ember, Model, Ring, Beam, Stain, Fire)
ENUM(ParticleSpace, std::int32_t, World = 0, Local)

/// "1" or "0.5 2": a number, or one drawn from a range for each particle.
struct Range {
    float low = 0, high = 0;
    static bool parse(std::string_view text, Range& range);
    void print(std::string& out) const;
};

/// Many small lights, puffs or pieces that begin at its object and age. It plays when its object is activated, ends by
/// itself unless it loops, and is playing until its last particle is gone.
///
///     !ParticleSystem
///     form: Spark
///     burst: 70
///     lifetime: 0.2 0.5
///     speed: 1 3
///     colors: 0 fff3ce, 0.4 ffb347, 1 ffb34700
class ParticleSystem : public Effect {
public:
    void Play();
    void Stop();     ///< no new ones; those that fly end as they would
    void Clear();    ///< none at all
    void Pause() { _paused = true; }
    void Resume() { _paused = false; }
    /// What its particles are born with: a colour, one of a gradient, or something between two of either.
    void SetMainStartColor(Color color) { SetMainStartColor(color, color); }
    void SetMainStartColor(Color min, Color max);
    void SetMainStartColor(const Gradient& gradient) { SetMainStartColor(gradient, {}); }
    void SetMainStartColor(const Gradient& min, const Gradient& max);
    bool isPlaying() const { return _emitting || !_particles.empty(); }
    int count() const { return int(_particles.size()); }

    // ---- when
    float delay = 0;       ///< before its first round
    float duration = 1;    ///< of one round of emission
    bool loops = false;
    bool playsAtOnce = true;
    bool warm = false;    ///< a loop that begins as if it had played for long
    int burst = 0;        ///< at the beginning of each round
    float rate = 0;       ///< a second
    Range lifetime{1, 1};

    // ---- where and how fast; forward is the object's own
    vec3 box{0};         ///< half the size of where they begin
    float radius = 0;    ///< of a ball where they begin
    float circle = 0;    ///< of a circle around where it looks, on which they begin side by side
    Range speed{0, 0};
    float spread = 180;    ///< degrees off forward; 180: to all sides
    vec3 gravity{0};
    float drag = 0;         ///< share of the speed lost in a second
    float floor = -1000;    ///< of the world: nothing falls below it, and what lies there stays
    float swirl = 0;        ///< turns about the upright axis in a second
    ParticleSpace space = ParticleSpace::World;

    // ---- how they look
    ParticleForm form = ParticleForm::Glow;
    Range size{0.1f, 0.1f};
    Curve sizes;        ///< over its life, a factor
    Gradient colors;    ///< over its life; its alpha dims what adds light
    Color startColor{1, 1, 1, 1};
    std::optional<Color> startColorTo;    ///< each particle somewhere between the two
    Gradient startColors;                 ///< instead of them: drawn from it …
    Gradient startColorsTo;               ///< … or somewhere between the two
    float brightness = 1;
    float trail = 0;        ///< seconds that each particle's own trail lasts
    Asset<Model> model;     ///< of pieces that fly …
    bool stands = false;    ///< … or that stand upright, and lean away from the middle
    float spin = 0;         ///< of rings: turns in a second
    float behind = 0;       ///< of fire: how far beyond its place, so that it hides nobody who stands there

    // ---- rings and stains lie across where their object looks, beams go there
    float thickness = 0.3f;    ///< of a ring, a share of its radius
    int sides = 0;             ///< 3 and more: with corners
    float arc = 360;           ///< less: a blade's way, swept in its first half; below 0: the other way round
    float length = 1;          ///< of a beam
    bool covers = false;       ///< they hide what lies behind, as painted; else they are light
    FIELDS(delay, duration, loops, playsAtOnce, warm, burst, rate, lifetime, box, radius, circle, speed, spread,
           gravity, drag, floor, swirl, space, form, size, sizes, colors, startColor, startColorTo, startColors,
           startColorsTo, brightness, trail, model, stands, spin, behind, thickness, sides, arc, length, covers)
    OPERATIONS(Play, Stop, Clear)

    void list(graphics::DrawList& list, const graphics::Sight& sight) override;

private:
    struct Particle {    // what each frame changes …
        vec4 at;         // the last: the share of its life that has passed,
        vec4 speed;      // and that passes in a second
    };
    struct Look {    // … and what it was born with, at the same place of its list
        vec4 light;
        float size, turn;
    };
    struct Painter;
    void Enabled() override;
    void Disabled() override;
    void advance(float seconds) override;
    void emit(int count, float spread);
    vec4 lightOf(Color color) const;
    bool isCover() const {
        return covers || form == ParticleForm::Puff || form == ParticleForm::Stain || form == ParticleForm::Fire;
    }

    std::vector<Particle> _particles;
    std::vector<Look> _looks;
    int _piece = -1;              // of the world, where models fly
    std::uint32_t _chance = 1;    // its own numbers: the game's are drawn for the rules
    float _seconds = 0, _owed = 0;
    bool _emitting = false, _beginning = false, _paused = false;
};

}
