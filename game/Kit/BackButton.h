#pragma once

#include "engine/widgets/Button.h"
#include "game/Core/Input/Controls.h"

namespace tindlewick {

/// What lies over a screen without covering it, and closes by the same press: a bubble that explains something.
struct Overlaid {
    std::vector<Ref<Component>> shown;
};

/// Stands on the button that leads back: Escape, and the back button of a phone, press it too. What lies under a popup
/// or another screen is left alone, so one press is one step back. Each screen, panel and popup has one at most.
class BackButton : public Component {
private:
    void Created() override { _controls = std::make_unique<input::UIControls>(); }
    void Enabled() override;
    void Disabled() override { _listening.end(); }
    void HandleEscape();

    std::unique_ptr<input::UIControls> _controls;
    Scope _listening{scope};
};

}
