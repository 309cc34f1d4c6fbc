#pragma once

#include "engine/widgets/Widget.h"

namespace tindlewick::shared {

/// Sparks that fly from the middle of a widget when it is switched on, and fall: for stars, rewards and victories.
/// Switched off and on again, they fly again.
class SparkBurst : public Widget {
public:
    void draw(Painter& painter, const Area& box) override;
    bool isFlying() const { return _age < _lifetime; }

private:
    void Enabled() override;
    void LateUpdate() override;

    int _count = 28;
    float _lifetime = 0.9f, _speed = 620, _gravity = 900, _sparkSize = 16;    // in units and seconds
    Color _color, _to;                                                   // while they burn and as they go out
    FIELDS(_count, _lifetime, _speed, _gravity, _sparkSize, _color, _to)

    struct Spark {
        vec2 speed;
        float size, life;
    };
    std::vector<Spark> _sparks;
    float _age = 0;
    Random _random;    // of its own: sparks must not change the dice
};

}
