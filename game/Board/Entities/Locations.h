#pragma once

#include "engine/scene/Component.h"

namespace tindlewick::entities {

ENUM(StaticLocation, std::int32_t, Overhead = 0, Head, Neck, Chest, Stomach, Hip, Knees, Feet)
ENUM(RiggedLocation, std::int32_t,
     Head = 0, Neck, Chest, RightShoulder, RightHand, LeftShoulder, LeftHand, Stomach, Hip, RightKnee, LeftKnee,
     RightFoot, LeftFoot)
ENUM(LocationType, std::int32_t, Static = 0, Rigged)

/// Names a point of a figure in a template: {type: Rigged, rigged: LeftHand}.
struct Location {
    LocationType type{};
    RiggedLocation rigged{};
    StaticLocation static_{};
    FIELDS(type, rigged, static_)
};

/// Where effects, texts and missiles attach to a figure: fixed places around it, and points that move with a joint. The
/// model knows them; a point's object is made when somebody first asks for it.
class Locations : public Component {
public:
    SceneObject* Get(StaticLocation location);    ///< none for a model that lacks it
    SceneObject* Get(RiggedLocation location);
    SceneObject* Get(const Location& location) {
        return location.type == LocationType::Rigged ? Get(location.rigged) : Get(location.static_);
    }
    void Clear();    ///< destroys whatever is attached to the points

private:
    void Created() override;
    SceneObject* point(const std::string& name);
    std::vector<Ref<SceneObject>> _points;
};

}
