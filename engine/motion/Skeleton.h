#pragma once

#include "engine/scene/Library.h"

namespace tindlewick {

/// Shift, turn and size of a joint against its parent.
struct JointPose {
    vec3 shift{0};
    quat turn{1, 0, 0, 0};
    vec3 size{1};
    glm::mat4 matrix() const;
};

struct Joint {
    std::string name;
    int parent = -1;    ///< always an earlier one
    JointPose rest;
    glm::mat4 unbind{1};          ///< from the model at rest into the joint
    glm::mat3x4 unbindRows{1};    ///< the same, as a shader wants it
};

/// Moves of one figure, by joint. Its moments call the operation of that name on the components beside the animator.
class AnimationClip : public Object {
public:
    template <class T> struct Keys {
        std::vector<float> seconds;
        std::vector<T> values;
        T at(float second) const;    ///< needs values
    };
    struct Track {    // an empty list leaves the joint as it rests
        int joint = 0;
        Keys<vec3> shift, size;
        Keys<quat> turn;
    };
    struct Moment {
        float seconds = 0;
        std::string receiver;    // "PawnAction"
    };

    std::string name;    ///< "Attack.Melee"
    float length = 0;    ///< seconds
    bool loop = false;
    std::vector<Track> tracks;
    std::vector<Moment> moments;    ///< in their order

    /// The way of the whole figure, if the clip goes somewhere; others stay about their place, whatever their root
    /// does.
    const Keys<vec3>* travel() const;
};

/// What a model's file says about its motion, turned into the left-handed space of the world; never changed afterwards.
/// An asset by the model's path, as "Models/knight"; "Models/knight/Attack.Melee" is a clip of it.
class Skeleton : public Object {
public:
    std::vector<Joint> joints;
    std::vector<Pin<AnimationClip>> clips;

    int joint(std::string_view name) const;    ///< -1: none
    AnimationClip* clip(std::string_view name) const;
};

/// How a figure stands at one moment. Nothing here allocates once its skeleton was seen.
class Pose {
public:
    std::vector<JointPose> joints;

    void rest(const Skeleton& skeleton);
    void sample(const Skeleton& skeleton, const AnimationClip& clip, float seconds);
    void blend(const Pose& other, float share);    ///< 0 stays, 1 is the other
    /// From each joint into the world. One of them may be shaped anew about its place, with all that hangs on it.
    void place(const Skeleton& skeleton, const glm::mat4& model, std::vector<glm::mat4>& result, int shaped = -1,
               const glm::mat3& shape = glm::mat3(1)) const;
};

}
