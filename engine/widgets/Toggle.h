#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Image.h"

namespace tindlewick {

class ToggleGroup;

/// On or off. Setting the value that it has does nothing. A press can't switch off the last one of a group, unless the
/// group allows it; a disabled toggle ignores presses, but not the code.
class Toggle : public Selectable, public PointerClickHandler {
public:
    bool isOn() const { return _isOn; }
    void setIsOn(bool on) { set(on, true); }
    void SetIsOnWithoutNotify(bool on) { set(on, false); }
    void InternalToggle() { setIsOn(!_isOn); }
    bool isDisabled() const { return _isDisabled; }
    void setIsDisabled(bool disabled);
    void setEnabledSprite(Sprite sprite);
    void setDisabledSprite(Sprite sprite);
    void OverrideHighlightedImage(Image* image) { _highlightedImage = image; }

    /// Remembered once: a toggle that is given another group reports there, but comes back to its first.
    ToggleGroup* toggleGroup() const { return _toggleGroup.get(); }
    void setToggleGroup(ToggleGroup* group);

    Event<bool> onValueChanged;

    bool isChosen() const override { return _isOn; }
    bool isInteractable() const override { return !_isDisabled && Selectable::isInteractable(); }
    void OnPointerClick(PointerEvent& event) override;

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void set(bool on, bool tells);
    void showState();

    bool _isOn = false, _isDisabled = false;
    bool _hideImageOnHighlight = false;
    Maybe<Image> _highlightedImage;    // shown while it is on
    Maybe<ToggleGroup> _toggleGroup;
    Sprite _enabledSprite, _disabledSprite;
    FIELDS(_isOn, _isDisabled, _hideImageOnHighlight, _highlightedImage, _toggleGroup, _enabledSprite, _disabledSprite,
           onValueChanged)
};

/// At most one of its toggles is on.
class ToggleGroup final : public Component {
public:
    static constexpr std::string_view companion = "Rect";

    void RegisterToggle(Toggle& toggle);
    void UnregisterToggle(Toggle& toggle);
    void ClearToggles() { _toggles.clear(); }
    void Reset();    ///< to the first one, silently
    void TurnOff();
    void NotifyToggleOn(Toggle& toggle, bool sendCallback, bool sendChildChanged);
    bool AnyTogglesOn() const { return GetFirstOnIndex() >= 0; }
    int GetFirstOnIndex() const;
    bool allowToggleOff() const { return _allowToggleOff; }
    Event<> OnChildChanged;

private:
    bool _allowToggleOff = false;
    FIELDS(_allowToggleOff)
    std::vector<Ref<Toggle>> _toggles;
};

}
