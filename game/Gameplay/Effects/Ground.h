#pragma once

#include "engine/scene/Component.h"

namespace tindlewick::gameplay {

ENUM(GroundType, std::int32_t, None = 0, Concrete, Gravel, Wood, Grass)

/// Says what a surface is made of, to those who walk on it.
class Ground : public Component {
public:
    GroundType Value() const { return _value; }

private:
    GroundType _value = GroundType::None;
    FIELDS(_value)
};

}
