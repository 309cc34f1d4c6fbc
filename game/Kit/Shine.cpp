/*
 * Draws and moves the effects of a celebration: light with embers, falling petals, a flash, an
 * object that lands, and a swing. Shine and Petals keep no state for single pieces: draw() works
 * out each position afresh from the age and from luck(), which gives a piece the same numbers
 * every frame. Flash and Arrival run on tweens and end the old ones before they start anew.
 */
#include "game/Kit/Shine.h"

#include "engine/motion/TransformTweens.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Painter.h"

namespace tindlewick::kit {

COMPONENT(Shine, Widget)
COMPONENT(Petals, Widget)
COMPONENT(Flash, Component)
COMPONENT(Arrival, Component)
COMPONENT(Swinging, Component)

static constexpr float turn = 6.2831853f;

// The same for the same piece in every frame, so that nobody has to remember it.
static float luck(int piece, int trait) {
    // The fraction of a large, steep sine looks random yet depends on nothing but the two numbers.
    // The result lies from 0 up to 1.
    const float wild = std::sin(float(piece) * 127.1f + float(trait) * 311.7f) * 43758.5453f;
    return wild - std::floor(wild);
}

// ---- light --------------------------------------------------------------------------------------------------------
void Shine::LateUpdate() {
    const float seconds = Application::current().deltaTime();
    _age += seconds;
    // A flare of 1 is gone after 1 / 1.8, about 0.56 seconds.
    _flare = std::max(0.f, _flare - seconds * 1.8f);
}

void Shine::draw(Painter& painter, const Area& box) {
    const float open = eased(Ease::OutCubic, std::clamp((_age - _delay) / std::max(_opening, 0.01f), 0.f, 1.f));
    if (open <= 0) return;
    const float breath = 1 + 0.03f * std::sin(_age * 1.9f) + 0.22f * _flare;
    // The origin moves to the middle of the box, which is why the area below begins at minus half
    // its size.
    painter.enter(Painter::Group{.place = box.middle(), .scale = vec2(open * breath), .alpha = open});
    const Area lit{-box.width / 2, -box.height / 2, box.width, box.height};
    if (_rays) {
        painter.setMaterial(_rays.get(), lit);
        painter.shape(lit, 0, mix(_color, Color{1, 1, 1, _color.a}, _flare * 0.5f));
        // Taken off again before the embers, which are plain shapes.
        painter.setMaterial(nullptr);
    }
    drawEmbers(painter, lit);
    painter.leave();
}

void Shine::drawEmbers(Painter& painter, const Area& box) const {
    const auto bright = mix(_color, Color{1, 1, 1, 1}, 0.55f);
    for (int i = 0; i < _embers; ++i) {
        // A life lasts 1.8 to 3.4 seconds. The whole part of the age counts the flights an ember
        // has made, the fraction tells how far the present one has come.
        const float life = 1.8f + 1.6f * luck(i, 1), age = _age / life + luck(i, 2), share = age - std::floor(age);
        // Each flight has a number of its own, so an ember sets out in a new direction every time.
        const int flight = int(age) * 31 + i;
        const float angle = luck(flight, 3) * turn, far = 0.1f + 0.2f * luck(flight, 4);
        const float sway = std::sin(share * 5 + luck(flight, 5) * turn) * 0.02f;
        const vec2 at(box.width * (std::cos(angle) * far * (1 + share * 0.5f) + sway),
                      box.height * (std::sin(angle) * far * 0.8f - share * 0.22f));
        // The half sine is 0 at both ends of a flight and 1 in its middle, so the jump to the next
        // start is not seen.
        const float size = (3 + 6 * luck(flight, 6)) * (1 - share * 0.6f), alpha = std::sin(share * turn / 2);
        painter.shape({at.x - 3 * size, at.y - 3 * size, 6 * size, 6 * size}, 3 * size,
                      {_color.withAlpha(0.4f * alpha), _color.withAlpha(0), FillWay::Round, 0, 0.707f});
        painter.shape({at.x - size / 2, at.y - size / 2, size, size}, size / 2, bright.withAlpha(alpha));
    }
}

// ---- petals -------------------------------------------------------------------------------------------------------
void Petals::LateUpdate() { _age += Application::current().deltaTime(); }

void Petals::draw(Painter& painter, const Area& box) {
    const float now = _age - _delay;
    if (now <= 0 || _colors.empty()) return;
    // With nothing to spare, the negative half size makes every distance huge, and all pieces are
    // drawn in full.
    vec2 middle(0), half(-1e6f);
    if (_spared) {
        const auto all = rect().onScreen(), spared = _spared->find<Rect>()->onScreen();
        // The spared rectangle is measured on the screen, so it is converted to the units of the
        // box. The lower bound of 1 prevents a division by zero.
        const vec2 unit = vec2(box.width, box.height) / glm::max(vec2(all.width, all.height), vec2(1));
        middle = vec2(box.x, box.y) + (spared.middle() - vec2(all.x, all.y)) * unit;
        half = vec2(spared.width, spared.height) * unit * 0.5f;
    }
    for (int i = 0; i < _count; ++i) {
        // Those of the volley come first. Each begins anew above the screen when it has left it below.
        const bool isShot = _hasVolley && i % 3 != 2;
        // The height cancels out, so a fall takes about 5.2 to 9.2 seconds in a box of any size.
        const float speed = box.height * (0.13f + 0.1f * luck(i, 1)), falling = box.height * 1.2f / speed;
        // The volley leaves within a quarter of a second, while the others are spread over a whole
        // fall so that they don't come as one row.
        float since = now - luck(i, 2) * (isShot ? 0.25f : falling);
        if (since < 0) continue;
        vec2 at;
        const float sway = box.width * 0.02f * std::sin(now * (0.9f + luck(i, 3)) + luck(i, 4) * turn);
        const float side = i % 2 ? 1.f : -1.f;
        const vec2 from(box.width * (0.5f + side * 0.54f), box.height * 0.95f);
        const float strength = 0.55f + 0.75f * luck(i, 5), drag = 1.7f;
        const vec2 push(-side * box.width * (0.12f + 0.5f * luck(i, 6)), -box.height * strength);
        // Drag lets the push run out: about 82 % of the way is done after one second. The steady
        // fall is added from half a second on.
        const float flown = 1 - std::exp(-drag * since);
        at = from + push * flown + vec2(sway * flown, speed * std::max(0.f, since - 0.5f));
        if (!isShot || at.y > box.height * 1.1f) {
            // The whole part numbers the fall and so picks a new column, the fraction places the
            // piece between 0.08 above the top and 0.07 below the bottom.
            const float again = since / falling + luck(i, 7) * (isShot ? 1 : 0);
            const int fall = int(again) * 17 + i;
            at = {box.width * luck(fall, 8) + sway, box.height * (1.15f * (again - std::floor(again)) - 0.08f)};
        }
        at += vec2(box.x, box.y);
        const float far = glm::length(glm::max(glm::abs(at - middle) - half, vec2(0)));
        // Distance counts from the edge of the spared rectangle and is 0 inside it. With a size of
        // 22, a piece is invisible up to 33 and full from 99 on.
        const float seen = std::clamp(far / (3 * _size) - 0.5f, 0.f, 1.f);
        if (seen <= 0) continue;
        const float size = _size * (0.55f + 0.7f * luck(i, 9)), spin = now * (1.4f + 2.2f * luck(i, 10)) + float(i);
        const auto color = _colors[std::size_t(i) % _colors.size()].withAlpha(seen);
        if (i % 5 == 4) {    // an ember
            const float glow = 0.75f + 0.25f * std::sin(now * 7 + float(i));
            painter.shape(
                {at.x - size, at.y - size, 2 * size, 2 * size}, size,
                {Color{1, 0.69f, 0.27f, 0.5f * glow * seen}, Color{1, 0.6f, 0.2f, 0}, FillWay::Round, 0, 0.707f});
            painter.shape({at.x - size / 6, at.y - size / 6, size / 3, size / 3}, size / 6,
                          Color{1, 0.95f, 0.8f, glow * seen});
            continue;
        }
        // It turns over in the air: thin at its edge, and darker from behind.
        const float over = std::cos(spin);
        painter.enter(Painter::Group{.place = at,
                                     .scale = {1, std::max(std::abs(over), 0.12f)},
                                     .degrees = 360 * luck(i, 11) + 50 * std::sin(spin * 0.6f)});
        painter.shape({-size / 2, -size * 0.3f, size, size * 0.6f}, size * 0.28f,
                      over > 0 ? color : mix(color, Color{0, 0, 0, color.a}, 0.3f));
        painter.leave();
    }
}

void Flash::Play() {
    // Switching it on calls Enabled(), which comes back here with the object active.
    if (!isActive()) return object().setActive(true);
    killTweens(&object());
    transform().setLocalScale(vec3(0.3f));
    tweenLocalScale(transform(), vec3(1.4f), _duration).ease(Ease::OutCubic);
    auto* image = find<Image>();
    killTweens(image);
    image->setAlpha(1);
    image->tweenAlpha(0, _duration);
}

// ---- weight -------------------------------------------------------------------------------------------------------
void Arrival::Enabled() {
    // The resting scale is taken once, before anything shrinks the object. Taken later, it could
    // be a size from the middle of a tween.
    if (!_size) _size = transform().localScale();
    if (_byItself) Arrive(_delay);
}
void Arrival::Disabled() {
    killTweens(this);
    if (_size) transform().setLocalScale(*_size);
}

void Arrival::Arrive(float delay) {
    if (!_size) _size = transform().localScale();
    killTweens(this);
    _hasLanded = false;
    // Zero scale keeps the object out of sight while the delay runs.
    transform().setLocalScale(vec3(0));
    tweenShare([] {},
               [this](float share) {
                   // The scale goes from _from times the resting size to exactly that size. The
                   // opacity is full at a share of 0.625, well before the landing.
                   transform().setLocalScale(*_size * between(_from, 1, share));
                   if (auto* group = find<OpacityGroup>()) group->setAlpha(std::clamp(share * 1.6f, 0.f, 1.f));
               },
               _duration)
        .ease(_easing)
        .delay(delay)
        .target(this)
        .onComplete([this] {
            // Set before onLanded is raised, so that its listeners already find hasLanded() true.
            _hasLanded = true;
            if (_shaken)
                shakePosition(_shaken->transform(), 0.35f, {.strength = {_strength, _strength, 0}, .vibrato = 24});
            onLanded();
        });
}

// ---- wind ---------------------------------------------------------------------------------------------------------
void Swinging::Update() {
    const float now = float(Application::current().time()) / std::max(_seconds, 0.1f) * turn + _phase;
    // The second wave is 1.7 times as fast, which keeps the swing from looking like a pendulum.
    // Together they stay within 1.35 times _degrees.
    transform().setLocalEuler({0, 0, _degrees * (std::sin(now) + 0.35f * std::sin(now * 1.7f + 1))});
}

}
