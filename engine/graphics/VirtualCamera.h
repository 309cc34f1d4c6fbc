#pragma once

#include "engine/graphics/Camera.h"

namespace tindlewick {

ENUM(BlendStyle, std::int32_t, Cut = 0, EaseInOut, EaseIn, EaseOut, HardIn, HardOut, Linear, Custom)

/// How the picture goes over from one virtual camera to the next.
struct CameraBlend {
    BlendStyle style = BlendStyle::EaseInOut;
    float seconds = 2;
    Curve curve;    ///< of a custom one: the share over 0 to 1
    FIELDS(style, seconds, curve)
    float shareAt(float seconds) const;
};

/// A place to film from. Of the active ones that with the highest priority is shown, of equals the newest.
class VirtualCamera : public Component {
public:
    int priority = 0;
    float angle = 13.1f;
    Asset<Mood> mood;
    FIELDS(priority, angle, mood)

private:
    friend class CameraBrain;
    friend class Brains;
    void Enabled() override;
    std::int64_t _since = 0;
};

/// Keeps a virtual camera inside a box.
class CameraConfiner : public Component {
public:
    Bounds bounds;
    FIELDS(bounds)

private:
    void LateUpdate() override;
};

/// Moves the camera on its object to the virtual camera of the moment, after all late updates.
class CameraBrain : public Component {
public:
    VirtualCamera* active() const { return _active.get(); }
    bool IsBlending() const { return _blending; }
    CameraBlend defaultBlend;
    FIELDS(defaultBlend)
    vec3 shake{0};           ///< how far the picture trembles off its place: to the right, up, forward
    float outOfFocus = 0;    ///< all of it: pixels of a picture 2400 wide

private:
    friend class Brains;
    struct View {
        vec3 position{0};
        quat rotation{1, 0, 0, 0};
        float angle = 0;
        MoodValues mood;
    };
    void Enabled() override;
    void follow();
    static View viewOf(const VirtualCamera& camera);

    Ref<VirtualCamera> _active, _before;
    CameraBlend _blend;
    View _from, _shown;    // where the blend began, and what the camera shows
    float _seconds = 0;
    bool _blending = false, _shownOnce = false;
};

}
