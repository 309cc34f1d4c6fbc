#pragma once

#include "engine/graphics/Material.h"
#include "engine/widgets/Widget.h"

namespace tindlewick::kit {

/// The light behind something that the player has won: it breaks out when it is switched on, its rays turn, and embers
/// rise from it, all in the colour of what it is for.
class Shine : public Widget {
public:
    void draw(Painter& painter, const Area& box) override;
    Color color() const { return _color; }
    void setColor(Color color) { _color = color; }
    void Flare() { _flare = 1; }    ///< brighter for a moment, as when something lands in it

private:
    void Enabled() override { _age = 0; }
    void LateUpdate() override;
    void drawEmbers(Painter& painter, const Area& box) const;

    Color _color;
    Asset<Material> _rays;
    float _delay = 0, _opening = 0.45f;    // seconds
    int _embers = 18;
    FIELDS(_color, _rays, _delay, _opening, _embers)
    OPERATIONS(Flare)
    float _age = 0, _flare = 0;
};

/// What rains when there is something to celebrate: a volley from both lower corners, then petals that keep falling and
/// turn in the air, and embers among them. None of them disturbs what is to be read.
class Petals : public Widget {
public:
    void draw(Painter& painter, const Area& box) override;

private:
    void Enabled() override { _age = 0; }
    void LateUpdate() override;

    std::vector<Color> _colors;
    int _count = 70;
    float _delay = 0, _size = 22;
    bool _hasVolley = true;
    Maybe<SceneObject> _spared;    // they fade before they reach it
    FIELDS(_colors, _count, _delay, _size, _hasVolley, _spared)
    float _age = 0;
};

/// A light that grows and goes out, each time it is switched on or told to.
class Flash : public Component {
public:
    void Play();

private:
    void Enabled() override { Play(); }
    float _duration = 0.6f;
    FIELDS(_duration)
    OPERATIONS(Play)
};

/// Comes in with weight: from far too large, or from nothing, until it hits its place. What hangs on that moment is
/// bound to `onLanded`. Switched off and on again, it comes again; a hurried screen lets it land at once.
class Arrival : public Component {
public:
    void Arrive(float delay);
    bool hasLanded() const { return _hasLanded; }
    Event<> onLanded;

private:
    void Enabled() override;
    void Disabled() override;
    float _delay = 0, _duration = 0.24f, _from = 2.4f;
    Ease _easing = Ease::InCubic;
    bool _byItself = true;
    Maybe<SceneObject> _shaken;    // what trembles when it lands
    float _strength = 12;
    FIELDS(onLanded, _delay, _duration, _from, _easing, _byItself, _shaken, _strength)
    bool _hasLanded = false;
    std::optional<vec3> _size;
};

/// A flag in the wind, or a lamp on its chain: swings about its pivot.
class Swinging : public Component {
    void Update() override;
    float _degrees = 1.6f, _seconds = 3.4f, _phase = 0;
    FIELDS(_degrees, _seconds, _phase)
};

}
