#pragma once

#include "engine/graphics/Mood.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/Shapes.h"

namespace tindlewick {

ENUM(CameraClear, std::int32_t, Sky = 0, Color, Nothing)

/// Draws what it sees: onto the screen, in the order of its depth, or into a texture. Places on the screen are in
/// pixels from the upper left corner, as those of the pointer.
class Camera : public Component {
public:
    static Camera* main();    ///< the first active one that draws onto the screen

    /// Upright, at 20:9 or what else `widest` says. Narrower screens keep the width and gain height.
    float angle() const { return _angle; }
    void setAngle(float degrees) { _angle = degrees; }
    float fieldOfView() const;    ///< upright, on the present screen, in degrees
    float aspect() const;         ///< width by height
    glm::ivec2 pixels() const;
    glm::mat4 view() const;    ///< from the world into the picture, -1 to 1, up is up

    vec3 worldToScreen(vec3 point) const;    ///< z: how far in front of it; behind it when negative
    Ray screenToRay(vec2 pixel) const;
    vec3 screenToWorld(vec2 pixel, float distance) const;    ///< in front of it

    Texture* target() const { return _target.get(); }
    void setTarget(Texture* target) { _target = target ? Pin<Texture>(target) : Pin<Texture>(); }

    std::uint32_t layers = ~0u;    ///< a bit for each that it sees
    int depth = 0;
    vec4 shade{0};    ///< how dark its picture gets to the left, above, to the right and below; flames stay bright
    CameraClear clear = CameraClear::Sky;
    Color clearColor{0, 0, 0, 0};
    Asset<Mood> mood;
    /// What it draws with, when that is no mood of a file: a blend between two.
    std::optional<MoodValues> blended;

private:
    void Enabled() override;
    void Disabled() override;
    float _angle = 13.1f, _widest = 20 / 9.f;
    FIELDS(_angle, _widest, layers, depth, shade, clear, clearColor, mood)

    Pin<Texture> _target;
};

}
