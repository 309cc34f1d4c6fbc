#pragma once

#include "engine/motion/Tween.h"
#include "engine/widgets/Text.h"
#include "engine/widgets/Toggle.h"
#include "game/Kit/Animations.h"

namespace tindlewick::kit {

ENUM(TabDirection, std::int32_t, Vertical = 0, Horizontal)

/// Tabs keyed by an enumeration: a flame walks to the chosen one. The nodes of TabElements are named like its members.
///
///     class ChestTabs : public TabController<ChestTab> {…};
///     COMPONENT(TabController<ChestTab>, Component)
///     COMPONENT(ChestTabs, TabController<ChestTab>)
template <class TKey> class TabController : public Component {
public:
    TKey GetCurrentKey() const { return _currentKey; }
    virtual void ChangeTo(TKey) {}
    Event<TKey> onKeyChanged, OnKeyChange;

protected:
    TabController() = default;
    /// A tab that is pressed leads to its key.
    Task<> Start() override {
        for (auto& [key, element] : _tabElements) {
            auto* toggle = element ? element->template find<Toggle>() : nullptr;
            if (!toggle) continue;
            if (toggle->isOn()) MoveToKeyTransform(key), killTweens(_tabHandle.get(), true);
            toggle->onValueChanged.add(this, [this, key = key](bool on) {
                if (!on || key == _currentKey) return;
                MoveToKeyTransform(key);
                FireChangeKey(key);
            });
        }
        return {};
    }
    virtual void MoveToKeyTransform(TKey key) {
        _currentKey = key;
        auto* element = _tabElements.find(key);
        if (!element || !*element) return;
        if (auto* toggle = (*element)->template find<Toggle>()) toggle->setIsOn(true);
        for (auto& [other, tab] : _tabElements)    // their group doesn't know them while they are hidden
            if (auto* toggle = other != key && tab ? tab->template find<Toggle>() : nullptr) toggle->setIsOn(false);
        if (!_tabHandle) return;
        int axis = _tabDirection == TabDirection::Vertical;
        (void)(*element)->size();    // laid out, so that its place is right
        auto* handle = _tabHandle.get();
        killTweens(handle);
        // From where it hangs: the tabs may get more room meanwhile.
        const float way = handle->above()->transform().toLocal((*element)->transform().position())[axis]
                          - handle->transform().localPosition()[axis];
        tweenTo([handle, axis] { return handle->at()[axis]; },
                [handle, axis](float now) {
                    auto at = handle->at();
                    at[axis] = now;
                    handle->setAt(at);
                },
                handle->at()[axis] + way, _animationDuration)
            .target(handle)
            .ease(_animationEase);
    }
    virtual void FireChangeKey(TKey key) {
        OnKeyChange(key);
        onKeyChanged(key);
    }

private:
    Maybe<Rect> _tabHandle;
    Map<TKey, Ref<Rect>> _tabElements;
    TabDirection _tabDirection = TabDirection::Horizontal;
    float _animationDuration = 0.3f;
    Ease _animationEase = Ease::OutQuint;
    FIELDS(onKeyChanged, _tabHandle, _tabElements, _tabDirection, _animationDuration, _animationEase)
    TKey _currentKey{};
};

/// The look of one tab: its words, and a glow while it is on.
class TabButton : public Component {
public:
    void OnClick();

private:
    Task<> Start() override;
    void HandleValueChanged(bool on);

    Ref<Text> _text;
    Ref<Toggle> _toggle;
    Maybe<OpacityGroup> _glow;
    Color _defaultTextColor, _focusTextColor, _disabledColor;
    AnimationSettingsFloat _selectedAnimation;
    FIELDS(_text, _toggle, _glow, _defaultTextColor, _focusTextColor, _disabledColor, _selectedAnimation)
    OPERATIONS(OnClick)
};

}
