/*
 * Shows a line of text on a canvas of its own, built when first wanted and afterwards only
 * switched on and off. The frame rate counter settles at its start whether it shows, then supplies
 * text and colour each frame.
 */
#include "engine/widgets/ImTextRenderer.h"

#include "engine/widgets/Canvas.h"

namespace tindlewick {

COMPONENT(ImTextRenderer, Component)
COMPONENT(FPS, ImTextRenderer)

void ImTextRenderer::LateUpdate() {
    const bool isShown = ShouldDisplay();
    if (isShown && !_line) {
        _canvas = newObject("Developers");
        _canvas->add<Canvas>().setOrder(10'000);
        _line = &newObject("Line", _canvas.get())->add<Text>();
        _line->setFontSize(float(_fontSize));
        auto& rect = _line->rect();
        // Anchors count from below, _screenY from above: 0.25 becomes 0.75.
        vec2 at(_screenX, 1 - _screenY);
        rect.setAnchor({at, at});
        rect.setPivot(shareOf(_anchor));
    }
    SetActiveSafe(_canvas, isShown);
    if (!isShown) return;
    _line->setText(GetText());
    _line->setColor(GetColor());
}
void ImTextRenderer::Disabled() { SetActiveSafe(_canvas, false); }
void ImTextRenderer::Destroyed() { Destroy(_canvas); }

Task<> FPS::Start() {
#ifdef DEVELOPMENT_BUILD
    constexpr int build = int(Display::DevelopmentBuild) | int(Display::ProductionBuild);
#else
    constexpr int build = int(Display::ProductionBuild);
#endif
    _shouldDisplay = int(_display) & build;
    return {};
}

// A running mean that goes a tenth of the way each frame: 20 ms followed by a frame of 30 ms gives
// 21 ms.
void FPS::Update() { _deltaTime += (Application::current().deltaTime() - _deltaTime) * 0.1f; }

std::string FPS::GetText() {
    _fps = 1 / _deltaTime;
    return fmt::format("{:.0f} FPS ({:.1f} ms)", _fps, _deltaTime * 1000);
}

Color FPS::GetColor() { return _fps < 29 ? Color{1, 0, 0} : _fps < 60 ? Color{0, 1, 0} : Color{0, 1, 1}; }

}
