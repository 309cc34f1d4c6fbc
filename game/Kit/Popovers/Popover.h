#pragma once

#include "engine/widgets/Text.h"
#include "game/Core/Input/InputSubsystem.h"

namespace tindlewick::popovers {

/// On which side of the pressed place a popover opens.
ENUM(PopoverPosition, std::int32_t, Top = 0, Left, Right, Bottom)

/// A bubble that explains what was pressed, until the next click anywhere. It stays on the screen, and opens below a
/// place that has no room above it. Places are pixels of the window, as Rect::toScreen gives them.
class Bubble : public Component {
public:
    /// For a widget that wants it elsewhere than the template does; before its Init.
    void OverridePopover(std::optional<float> offsetX, std::optional<float> offsetY);
    Task<> Close();

protected:
    Bubble() = default;
    Task<> ShowAt(vec2 position);

private:
    void Created() override { _opacityGroup->setAlpha(0); }
    void Enabled() override;
    void Disabled() override;
    void Place(vec2 position, PopoverPosition side);
    void KeepOnScreen(vec2 position);

    Asset<input::InputSubsystem> _inputSubsystem;
    Ref<OpacityGroup> _opacityGroup;
    Maybe<Rect> _beak, _upperBeak;    // at its edges, pointing at the place
    PopoverPosition _spawnPosition = PopoverPosition::Right;
    float _positionXOffset = 0, _positionYOffset = 0;    // away from the place
    float _fadeDuration = 0.2f;
    bool _staysWhenTouched = false;    // something in it can be pressed
    FIELDS(_inputSubsystem, _opacityGroup, _beak, _upperBeak, _spawnPosition, _positionXOffset, _positionYOffset,
           _fadeDuration, _staysWhenTouched)
    void HandleClickOrTap();
    void Dismiss() { Close().forget(); }
    Scope _listening{scope};
};

/// One with a title and a text.
class Popover : public Bubble {
public:
    void Init(const std::string& title, const std::string& text, vec2 position);

private:
    Ref<Text> _title, _text;
    FIELDS(_title, _text)
};

}
