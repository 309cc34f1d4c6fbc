/*
 * Keeps place, turn and size relative to the parent and works out the world matrix only when
 * somebody asks. Setters go through touch(), which marks this transform and those below it stale;
 * matrix() rebuilds from the topmost stale one down and clears the marks. World-space setters
 * first convert into the parent's space.
 */
#include "engine/scene/Transform.h"

#include "engine/base/Four.h"
#include "engine/scene/SceneObject.h"

namespace tindlewick {

quat fromEuler(vec3 degrees) {
    auto half = glm::radians(degrees) * 0.5f;
    quat x(std::cos(half.x), std::sin(half.x), 0, 0), y(std::cos(half.y), 0, std::sin(half.y), 0),
        z(std::cos(half.z), 0, 0, std::sin(half.z));
    return y * x * z;
}

vec3 toEuler(quat rotation) {
    auto m = glm::mat3_cast(glm::normalize(rotation));
    // Rounding can push this entry just past 1, where asin would give NaN.
    float sine = std::clamp(-m[2][1], -1.f, 1.f);
    vec3 angles{std::asin(sine), 0, 0};
    // Within about a quarter degree of straight up or down, both pairs below shrink towards zero;
    // z then stays 0 and y takes the whole turn.
    if (std::abs(sine) < 0.99999f) {
        angles.y = std::atan2(m[2][0], m[2][2]);
        angles.z = std::atan2(m[0][1], m[1][1]);
    } else angles.y = std::atan2(-m[0][2], m[0][0]);    // looking straight up or down, only one of the two turns shows
    return glm::degrees(angles);
}

quat lookRotation(vec3 forward, vec3 up) {
    float length = glm::length(forward);
    if (length < 1e-6f) return quat(1, 0, 0, 0);
    forward /= length;
    auto right = glm::cross(up, forward);
    // `up` may have any length, so the test for parallel scales with it. The substitute keeps
    // right at +x: forward (0, 1, 0) gives (0, 0, -1) x (0, 1, 0) = (1, 0, 0).
    if (glm::length(right) < 1e-5f * std::max(1.f, glm::length(up)))
        right = glm::cross(vec3(0, 0, forward.y < 0 ? 1 : -1), forward);
    // Still zero when forward and `up` both lie along z, since the substitute does too.
    if (glm::length(right) < 1e-5f) right = vec3(1, 0, 0);
    right = glm::normalize(right);
    return glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward));
}

Transform* Transform::parent() const { return _object.parent() ? &_object.parent()->transform() : nullptr; }

// A place that is stale already has told its children.
void Transform::touch() {
    ++_version;
    if (_watch) *_watch = 1;
    if (std::exchange(_stale, true)) return;
    for (auto& child : _object.children()) child->transform().touch();
}

const glm::mat4& Transform::matrix() const {
    if (!_stale) return _matrix;
    const auto turned = glm::mat3_cast(_rotation);
    const vec3 sides[] = {turned[0] * _scale.x, turned[1] * _scale.y, turned[2] * _scale.z};
    if (auto* above = parent()) {    // half of a whole product would be by zero or one
        auto& over = above->matrix();
        auto placed = [&](vec3 way) { return four(over[0]) * way.x + four(over[1]) * way.y + four(over[2]) * way.z; };
        for (int i = 0; i < 3; ++i) four(_matrix[i]) = placed(sides[i]);
        // A parent at x = 10 with size 2 puts a child at local x = 1 to 2 * 1 + 10 = 12.
        four(_matrix[3]) = placed(_position) + four(over[3]);
    } else _matrix = {vec4(sides[0], 0), vec4(sides[1], 0), vec4(sides[2], 0), vec4(_position, 1)};
    _stale = false;
    return _matrix;
}

void Transform::setMatrix(const glm::mat4& matrix) {
    glm::mat3 local(matrix);
    _position = vec3(matrix[3]);
    if (auto* above = parent()) {
        const auto back = glm::inverse(glm::mat3(above->matrix()));
        local = back * local;
        _position = back * (_position - vec3(above->matrix()[3]));
    }
    _scale = {glm::length(local[0]), glm::length(local[1]), glm::length(local[2])};
    // A side of almost no length has no direction to recover, so the old rotation stays.
    if (_scale.x > 1e-6f && _scale.y > 1e-6f && _scale.z > 1e-6f)
        _rotation =
            glm::quat_cast(glm::mat3(local[0] * (1 / _scale.x), local[1] * (1 / _scale.y), local[2] * (1 / _scale.z)));
    // Must come before the mark is cleared: touch() makes this one stale along with its children,
    // but the given matrix is already the answer here.
    touch();
    _matrix = matrix, _stale = false;
}

quat Transform::rotation() const {
    auto* above = parent();
    return above ? above->rotation() * _rotation : _rotation;
}

vec3 Transform::scale() const {
    auto& m = matrix();
    return {glm::length(vec3(m[0])), glm::length(vec3(m[1])), glm::length(vec3(m[2]))};
}

void Transform::setPosition(vec3 position) {
    auto* above = parent();
    setLocalPosition(above ? above->toLocal(position) : position);
}

TransformSnapshot TransformSnapshot::World(const Transform& transform) {
    return {Space::World, transform.position(), transform.rotation(), transform.localScale()};
}
TransformSnapshot TransformSnapshot::Local(const Transform& transform) {
    return {Space::Self, transform.localPosition(), transform.localRotation(), transform.localScale()};
}
// A world snapshot goes through the present parent, so place and turn survive a change of parent;
// the size is local.
void TransformSnapshot::Apply(Transform& transform) const {
    if (space == Space::World) {
        transform.setPosition(position);
        transform.setRotation(rotation);
    } else {
        transform.setLocalPosition(position);
        transform.setLocalRotation(rotation);
    }
    transform.setLocalScale(scale);
}

void Transform::setRotation(quat rotation) {
    auto* above = parent();
    setLocalRotation(above ? glm::inverse(above->rotation()) * rotation : rotation);
}

}
