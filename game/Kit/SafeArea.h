#pragma once

#include "engine/base/Screen.h"
#include "engine/widgets/Rect.h"

namespace tindlewick::kit {

ENUM(Device, std::int32_t, None = 0, iPhoneX, iPhoneXsMax, LandscapeLeftPixel3XL, LandscapeRightPixel3XL)

/// Keeps the anchors of its rectangle where nothing covers the screen: no notch, no rounded corner, no gesture bar.
/// Overlays can fill what is left at the sides. It looks every frame and works only when something changed.
class SafeArea : public Component {
public:
    static constexpr std::string_view companion = "Rect";

private:
    Task<> Start() override;
    void LateUpdate() override { Refresh(); }
    void Refresh();
    vec4 area(const Screen& screen) const;    // x, y from below, width, height in pixels
    void Apply(vec4 area, vec2 size);

    bool _conformX = true, _conformY = true;
    bool _placeOverlaysInNonSafeAreas = false;
    Maybe<Rect> _topOverlay, _rightOverlay, _bottomOverlay, _leftOverlay;
    bool _simulate = false;    // on a desktop too, so that a designer sees it
    Device _simulationDevice = Device::None;
    FIELDS(_conformX, _conformY, _placeOverlaysInNonSafeAreas, _topOverlay, _rightOverlay, _bottomOverlay, _leftOverlay,
           _simulate, _simulationDevice)

    std::optional<Screen> _seen;
};

/// A panel that may lie at the right edge of the screen. Where a notch takes something of it there, the panel is as
/// much wider, and its Content keeps clear.
class EdgePanel : public Component {
public:
    static constexpr std::string_view companion = "Rect";

private:
    void Created() override { Refresh(); }
    void LateUpdate() override { Refresh(); }
    void Refresh();
    Ref<Rect> _content;
    FIELDS(_content)
    float _taken = 0;
};

}
