/*
 * Fits rectangles to the part of the screen that a notch leaves free. SafeArea compares the screen
 * with the one it saw last, gets the free area in pixels from the real notch or a simulated
 * device, and turns it into anchors and overlay sizes. EdgePanel follows the right notch alone, by
 * widening itself and the margin of its content.
 */
#include "game/Kit/SafeArea.h"

#include "engine/widgets/Interface.h"

namespace tindlewick::kit {

COMPONENT(SafeArea, Component)
COMPONENT(EdgePanel, Component)

namespace {

struct KnownDevice {
    vec4 portrait, landscape;    // shares of the screen
};
KnownDevice known(Device device) {
    switch (device) {
    case Device::iPhoneX:
        // Each is x, y from below, width and height. Upright, this one begins 102 / 2436 or about
        // 4 % above the bottom and is about 90 % high.
        return {{0, 102 / 2436.f, 1, 2202 / 2436.f}, {132 / 2436.f, 63 / 1125.f, 2172 / 2436.f, 1062 / 1125.f}};
    case Device::iPhoneXsMax:
        return {{0, 102 / 2688.f, 1, 2454 / 2688.f}, {132 / 2688.f, 63 / 1242.f, 2424 / 2688.f, 1179 / 1242.f}};
    case Device::LandscapeLeftPixel3XL: return {{0, 0, 1, 2789 / 2960.f}, {0, 0, 2789 / 2960.f, 1}};
    case Device::LandscapeRightPixel3XL: return {{0, 0, 1, 2789 / 2960.f}, {171 / 2960.f, 0, 2789 / 2960.f, 1}};
    default: return {{0, 0, 1, 1}, {0, 0, 1, 1}};
    }
}

}

Task<> SafeArea::Start() {
    // Anchor and pivot lie on the same screen edge, so an overlay that is given a size later grows
    // inwards from there. All stay hidden until Apply() finds a strip to fill.
    auto hug = [](Maybe<Rect>& overlay, Anchors anchors, vec2 pivot) {
        if (!overlay) return;
        overlay->setAnchor(anchors);
        overlay->setPivot(pivot);
        SetActiveSafe(&overlay->object(), false);
    };
    hug(_topOverlay, {{0, 1}, {1, 1}}, {0.5f, 1});
    hug(_rightOverlay, {{1, 0}, {1, 1}}, {1, 0.5f});
    hug(_bottomOverlay, {{0, 0}, {1, 0}}, {0.5f, 0});
    hug(_leftOverlay, {{0, 0}, {0, 1}}, {0, 0.5f});
    Refresh();
    return {};
}

vec4 SafeArea::area(const Screen& screen) const {
    vec2 size = screen.size;
    if (_simulate && _simulationDevice != Device::None) {
        auto device = known(_simulationDevice);
        // A square screen is neither upright nor lying, and counts as wholly free.
        auto share = size.x < size.y ? device.portrait : size.x > size.y ? device.landscape : vec4(0, 0, 1, 1);
        return share * vec4(size, size);
    }
    auto& notch = screen.notch;
    return {notch.left, notch.bottom, size.x - float(notch.left + notch.right),
            size.y - float(notch.top + notch.bottom)};
}

void SafeArea::Refresh() {
    auto& application = Application::current();
    if (application.platform().kind() == Platform::Kind::Desktop && !_simulate) return;
    auto& screen = application.get<Screen>();
    // Called every frame, so an unchanged screen ends here before any layout is touched.
    if (_seen == screen) return;
    _seen = screen;
    Apply(area(screen), screen.size);
}

void SafeArea::Apply(vec4 area, vec2 size) {
    if (!_conformX) area.x = 0, area.z = size.x;
    if (!_conformY) area.y = 0, area.w = size.y;
    if (size.x < 1 || size.y < 1) return;
    // Pixels become shares: on 1000 by 2000 an area of 0, 100, 1000, 1800 gives anchors from 0,
    // 0.05 to 1, 0.95.
    Anchors anchors{vec2(area) / size, vec2(area.x + area.z, area.y + area.w) / size};
    // Written as a negation so that NaN is refused along with negative sides, and the old anchors
    // stay.
    for (float side : {anchors.least.x, anchors.least.y, anchors.most.x, anchors.most.y})
        if (!(side >= 0)) return;
    find<Rect>()->setAnchor(anchors);

    if (!_placeOverlaysInNonSafeAreas) return;
    float unit = Interface::current().unit();
    auto fill = [&](Maybe<Rect>& overlay, float pixels, bool isAcross) {
        if (!overlay) return;
        isAcross ? overlay->setWidth(pixels / unit) : overlay->setHeight(pixels / unit);
        SetActiveSafe(&overlay->object(), pixels > 0);
    };
    // What the area leaves over at the top, in the example 2000 - 100 - 1800 = 100 pixels. A strip
    // of zero hides its overlay.
    fill(_topOverlay, size.y - area.y - area.w, false);
    fill(_rightOverlay, size.x - area.x - area.z, true);
    fill(_bottomOverlay, area.y, false);
    fill(_leftOverlay, area.x, true);
}

void EdgePanel::Refresh() {
    const float taken = float(Application::current().get<Screen>().notch.right) / Interface::current().unit();
    // Only the difference from the last look is applied, so repeated calls add nothing. A notch
    // that goes from 0 to 40 units adds 40 to both width and margin, and its going takes 40 off
    // again.
    const float change = taken - std::exchange(_taken, taken);
    auto& panel = *find<Rect>();
    if (change == 0 || panel.anchor().least.x < 1) return;
    panel.setWidth(panel.width() + change);
    auto margin = _content->margin();
    margin.right += change;
    _content->setMargin(margin);
}

}
