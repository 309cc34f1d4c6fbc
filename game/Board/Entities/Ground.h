#pragma once

#include "engine/scene/Tags.h"

namespace tindlewick::entities {

ENUM(GroundType, std::int32_t, None = 0, Concrete, Gravel, Wood, Grass)
class GroundStore : public TypedTagStore<GroundType> {};

/// Says of a collider what one walks on there.
class Ground : public TypedTag<GroundType, GroundStore> {
public:
    static constexpr int layer = 8;    ///< of such colliders: only steps look for them

    void setValue(GroundType value) { _value = value; }
    FIELDS(_store, _value)
};

}
