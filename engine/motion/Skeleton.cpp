/*
 * Samples clips into poses, blends poses and turns them into matrices. sample() starts from the
 * rest pose and overwrites what the clip has keys for, blend() mixes a second pose into the first,
 * and place() multiplies the joints down from their parents. Poses and joints are matched by
 * index, so all of them must belong to the same skeleton.
 */
#include "engine/motion/Skeleton.h"

namespace tindlewick {

namespace {

vec3 between(const vec3& a, const vec3& b, float share) { return a + (b - a) * share; }
quat between(const quat& a, const quat& b, float share) {
    // q and -q are the same turn; flipping one takes the shorter way round.
    return glm::normalize(a * (1 - share) + (glm::dot(a, b) < 0 ? -b : b) * share);
}

template <class T> void sampleKeys(const AnimationClip::Keys<T>& keys, float seconds, T& value) {
    // Without keys the value stays as it was, which in sample() is the rest pose.
    if (!keys.values.empty()) value = keys.at(seconds);
}

}

template <class T> T AnimationClip::Keys<T>::at(float second) const {
    // next is the first key after second. With keys at 0, 0.5 and 1, a second of 0.6 gives next 2
    // and a share of 0.1 / 0.5 = 0.2.
    auto next = std::size_t(std::ranges::upper_bound(seconds, second) - seconds.begin());
    // Before the first key and from the last one on, the nearest value holds. There must be at
    // least one.
    if (next == 0 || next == seconds.size()) return values[next ? next - 1 : 0];
    return between(values[next - 1], values[next], (second - seconds[next - 1]) / (seconds[next] - seconds[next - 1]));
}
template struct AnimationClip::Keys<vec3>;
template struct AnimationClip::Keys<quat>;

glm::mat4 JointPose::matrix() const {
    auto r = glm::mat3_cast(turn);
    return {vec4(r[0] * size.x, 0), vec4(r[1] * size.y, 0), vec4(r[2] * size.z, 0), vec4(shift, 1)};
}

const AnimationClip::Keys<vec3>* AnimationClip::travel() const {
    if (!loop || tracks.empty() || tracks[0].joint != 0) return nullptr;
    auto& shift = tracks[0].shift;
    if (shift.values.size() < 2) return nullptr;
    auto way = shift.values.back() - shift.values.front();
    // Only the way over the ground counts, and it must be longer than 0.1.
    return way.x * way.x + way.z * way.z > 0.01f ? &shift : nullptr;
}

int Skeleton::joint(std::string_view name) const {
    auto found = std::ranges::find(joints, name, &Joint::name);
    return found == joints.end() ? -1 : int(found - joints.begin());
}

AnimationClip* Skeleton::clip(std::string_view name) const {
    for (auto& clip : clips)
        if (clip->name == name) return clip.get();
    return nullptr;
}

void Pose::rest(const Skeleton& skeleton) {
    joints.resize(skeleton.joints.size());
    for (std::size_t i = 0; i < joints.size(); ++i) joints[i] = skeleton.joints[i].rest;
}

void Pose::sample(const Skeleton& skeleton, const AnimationClip& clip, float seconds) {
    rest(skeleton);
    // In a loop of 2 seconds, 5 becomes 1; other clips hold their end.
    seconds = clip.loop && clip.length > 0 ? std::fmod(seconds, clip.length) : std::min(seconds, clip.length);
    for (auto& track : clip.tracks) {
        auto& joint = joints[std::size_t(track.joint)];
        sampleKeys(track.shift, seconds, joint.shift);
        sampleKeys(track.turn, seconds, joint.turn);
        sampleKeys(track.size, seconds, joint.size);
    }
}

// A share of 0 keeps this pose, 1 gives the other, which must have at least as many joints.
void Pose::blend(const Pose& other, float share) {
    for (std::size_t i = 0; i < joints.size(); ++i) {
        auto& to = joints[i];
        auto& from = other.joints[i];
        to.shift = between(to.shift, from.shift, share);
        to.turn = between(to.turn, from.turn, share);
        to.size = between(to.size, from.size, share);
    }
}

void Pose::place(const Skeleton& skeleton, const glm::mat4& model, std::vector<glm::mat4>& result, int shaped,
                 const glm::mat3& shape) const {
    result.resize(joints.size());
    for (std::size_t i = 0; i < joints.size(); ++i) {
        int parent = skeleton.joints[i].parent;
        result[i] = (parent < 0 ? model : result[std::size_t(parent)]) * joints[i].matrix();
        // Shapes the axes but not the position of this joint. Joints below it are built on the
        // result and take the shape over; -1 matches none.
        if (int(i) == shaped)
            for (int axis = 0; axis < 3; ++axis) result[i][axis] = vec4(shape * vec3(result[i][axis]), 0);
    }
}

}
