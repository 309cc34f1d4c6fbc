#pragma once

#include "engine/widgets/Text.h"

namespace tindlewick {

/// A line for developers, over everything else on the screen.
class ImTextRenderer : public Component {
protected:
    virtual bool ShouldDisplay() = 0;
    virtual std::string GetText() = 0;
    virtual Color GetColor() = 0;    ///< asked after the text

    void LateUpdate() override;
    void Disabled() override;
    void Destroyed() override;

private:
    int _fontSize = 32;
    Align _anchor = Align::TopLeft;            // which corner or side of the line lies there
    float _screenX = 0.5f, _screenY = 0.5f;    // from the left and from above, as shares of the screen
    FIELDS(_fontSize, _anchor, _screenX, _screenY)

    Ref<SceneObject> _canvas;
    Ref<Text> _line;
};

/// The kinds of build in which the frame rate shows. That of a finished game includes all others.
ENUM(FPSDisplay, std::int32_t, None = 0, DevelopmentBuild = 2, ProductionBuild = 4)

/// How many frames a second, and how long one takes.
class FPS : public ImTextRenderer {
public:
    using Display = FPSDisplay;

private:
    Task<> Start() override;
    void Update() override;
    bool ShouldDisplay() override { return _shouldDisplay; }
    std::string GetText() override;
    Color GetColor() override;

    Display _display = Display::None;
    FIELDS(_display)

    float _deltaTime = 0, _fps = 0;
    bool _shouldDisplay = false;
};

}
