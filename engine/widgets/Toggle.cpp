/*
 * Keeps on/off switches and the groups that let one of them be on at a time. A change goes through
 * set, which stores the value, redraws, and, when switched on, has the group switch the others
 * off. Enabling registers a toggle with its group and disabling removes it, so a group deals only
 * with those registered.
 */
#include "engine/widgets/Toggle.h"

namespace tindlewick {

COMPONENT(Toggle, Selectable)
COMPONENT(ToggleGroup, Component)

void Toggle::set(bool on, bool tells) {
    if (_isOn == on) return;
    _isOn = on;
    showState();
    // The group comes before the toggle's own event, so listeners find the others already off.
    // Switching off isn't reported to the group.
    if (on && _toggleGroup) _toggleGroup->NotifyToggleOn(*this, tells, tells);
    if (tells) onValueChanged(on);
}

void Toggle::showState() {
    auto* image = find<Image>();
    if (image && _hideImageOnHighlight) image->setAlpha(_isOn ? 0.f : 1.f);
    if (_highlightedImage) _highlightedImage->setAlpha(_isOn ? 1.f : 0.f);
    auto& sprite = _isDisabled ? _disabledSprite : _enabledSprite;
    if (image && sprite) image->setSprite(sprite);
}

void Toggle::setIsDisabled(bool disabled) {
    if (std::exchange(_isDisabled, disabled) != disabled) showState();
}
void Toggle::setEnabledSprite(Sprite sprite) {
    _enabledSprite = sprite;
    showState();
}
void Toggle::setDisabledSprite(Sprite sprite) {
    _disabledSprite = sprite;
    showState();
}

void Toggle::OnPointerClick(PointerEvent& event) {
    if (event.pointer < InputEvent::mouse || !isInteractable()) return;
    if (!_isOn || !_toggleGroup || _toggleGroup->allowToggleOff()) InternalToggle();
}

// Passing null only takes the toggle out of its remembered group, which Enabled later hands back
// in here.
void Toggle::setToggleGroup(ToggleGroup* group) {
    if (_toggleGroup) _toggleGroup->UnregisterToggle(*this);
    else _toggleGroup = group;
    if (!group || !isActive()) return;
    group->RegisterToggle(*this);
    // A toggle that arrives switched on wins over those already there.
    if (_isOn) group->NotifyToggleOn(*this, true, false);
}

// Without a group of its own it belongs to the one in which it stands.
void Toggle::Created() {
    if (!_toggleGroup) _toggleGroup = findAbove<ToggleGroup>();
}

void Toggle::Enabled() {
    setToggleGroup(_toggleGroup.get());
    showState();
}

void Toggle::Disabled() {
    setToggleGroup(nullptr);
    Selectable::Disabled();
}

void ToggleGroup::RegisterToggle(Toggle& toggle) {
    if (std::ranges::find(_toggles, &toggle) == _toggles.end()) _toggles.push_back(&toggle);
}
void ToggleGroup::UnregisterToggle(Toggle& toggle) { std::erase(_toggles, &toggle); }

void ToggleGroup::NotifyToggleOn(Toggle& toggle, bool sendCallback, bool sendChildChanged) {
    if (std::ranges::find(_toggles, &toggle) == _toggles.end()) return;
    // Goes over a copy, since callbacks may register or remove toggles meanwhile.
    for (auto& other : std::vector(_toggles))
        if (other && other != &toggle) sendCallback ? other->setIsOn(false) : other->SetIsOnWithoutNotify(false);
    if (sendChildChanged) OnChildChanged();
}

void ToggleGroup::Reset() {
    // Through set this also silences and switches off the others; if the first is already on,
    // nothing happens.
    if (!_toggles.empty() && _toggles[0]) _toggles[0]->SetIsOnWithoutNotify(true);
}

void ToggleGroup::TurnOff() {
    for (auto& toggle : std::vector(_toggles))
        if (toggle && toggle->isOn()) toggle->setIsOn(false);
}

int ToggleGroup::GetFirstOnIndex() const {
    for (std::size_t i = 0; i < _toggles.size(); ++i)
        if (_toggles[i] && _toggles[i]->isOn()) return int(i);
    return -1;
}

}
