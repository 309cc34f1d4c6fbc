#pragma once

#include "engine/widgets/Widget.h"

namespace tindlewick::kit {

/// Sparks that fly from the middle of a widget when it is switched on, and fall: for stars, rewards and victories.
/// Switched off and on again, they fly again. With `loops` they keep coming, each in its own time: what is golden
/// twinkles.
class SparkBurst : public Widget {
public:
    void draw(Painter& painter, const Area& box) override;
    void Play();    ///< from the beginning
    bool isFlying() const { return _loops || _age < _lifetime; }
    void setColor(Color color, Color to) { _color = color, _to = to; }
    vec2 box() const { return _box; }
    void setBox(vec2 size) { _box = size; }

private:
    struct Spark {
        vec2 from, speed;
        float size, life, age;
    };
    void Enabled() override;
    void LateUpdate() override;
    Spark spark();
    void drawSpark(Painter& painter, vec2 at, const Spark& spark) const;

    int _count = 28;
    float _lifetime = 0.9f, _speed = 620, _gravity = 900, _sparkSize = 16;    // in units and seconds
    vec2 _box{0};                                                             // in which they begin
    bool _loops = false;
    Color _color, _to;    // while they burn and as they go out
    FIELDS(_count, _lifetime, _speed, _gravity, _sparkSize, _box, _loops, _color, _to)
    OPERATIONS(Play)

    std::vector<Spark> _sparks;
    float _age = 0;
    Random _random;    // of its own: sparks must not change the dice
};

/// Lets sparks begin all over a widget, whatever size the layout gives it.
class UIParticleSystemSizer : public Component {
public:
    SparkBurst* particleSystem() const { return _particleSystem ? _particleSystem.get() : find<SparkBurst>(); }
    void Resize();

private:
    Task<> Start() override;
    void LateUpdate() override;
    Maybe<Rect> _rect;
    vec2 _padding{0};
    Maybe<SparkBurst> _particleSystem;    // none: the one beside it
    FIELDS(_rect, _padding, _particleSystem)
    vec2 _size{0};
};

}
