#pragma once

#include "engine/graphics/World.h"

namespace tindlewick {

/// The way that its object went, as a band of light that fades behind it.
class Trail : public Effect {
public:
    void setEmitting(bool emitting);    ///< what is there still fades
    void Clear() { _knots.clear(); }

    float seconds = 0.25f;    ///< until the end has faded
    float width = 0.25f;      ///< half of it, at the head
    Curve widths;             ///< from head to end, a factor
    Gradient colors;          ///< from head to end
    float brightness = 1.6f;
    float step = 0.03f;    ///< how far it goes before it leaves another knot
    FIELDS(_emitting, seconds, width, widths, colors, brightness, step)

    void list(graphics::DrawList& list, const graphics::Sight& sight) override;

private:
    void Enabled() override;
    void advance(float) override;
    bool _emitting = true;
    struct Knot {
        vec3 at;
        double time;
    };
    std::vector<Knot> _knots;    // the newest last
    std::vector<graphics::Sparks::Knot> _band;
};

/// A band through given points: a bowstring, a beam.
class Line : public Effect {
public:
    std::vector<vec3> points;
    bool isLocal = true;    ///< they are places on its object
    float width = 0.01f;    ///< half of it
    Color color{1, 1, 1, 1};
    float brightness = 0;    ///< 0: a thing that hides what lies behind; else a light
    FIELDS(points, isLocal, width, color, brightness)

    void list(graphics::DrawList& list, const graphics::Sight& sight) override;

private:
    std::vector<graphics::Sparks::Knot> _band;
};

}
