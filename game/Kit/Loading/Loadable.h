#pragma once

#include "engine/widgets/Button.h"

namespace tindlewick::loading {

/// The busy state of a button: its content gives way to a waiting one. What sends something derives from it.
class Loadable : public Component {
public:
    void StartLoad(bool autoEnd);    ///< autoEnd: over after MaxLoadingTime, whatever happens
    void EndLoad(bool withInvoke, bool buttonInteractable);
    bool isLoading() const { return _isLoading; }
    /// Until what it gives is gone: a flow keeps it, and however that ends, the button can be pressed again.
    [[nodiscard]] std::shared_ptr<void> Hold();
    Event<> onStartLoad, onEndLoad;

protected:
    void Created() override { _button = find<Selectable>(); }
    int minLoadingTime() const { return _minLoadingTime; }
    int maxLoadingTime() const { return _maxLoadingTime; }

private:
    Ref<SceneObject> _loadComponent, _overrideComponent;
    int _minLoadingTime = 2000, _maxLoadingTime = 10000;    // milliseconds
    Maybe<Selectable> _wayOut;                              // closed while it's busy
    FIELDS(_loadComponent, _overrideComponent, _minLoadingTime, _maxLoadingTime, _wayOut, onStartLoad, onEndLoad)
    OPERATIONS(StartLoad)

    Ref<Selectable> _button;
    vec2 _smallest{0};
    bool _isLoading = false;
    int _loads = 0;
};

/// Dots that light up one after the other, as long as it is active.
class LoadingAnimation : public Component {
public:
    void Show();

private:
    void Enabled() override { Show(); }
    void Disabled() override;
    Task<> pulse();

    std::vector<Ref<Rect>> _loadingDot;
    float _dotAnimTime = 1, _dotAnimDistanceTime = 0.2f;
    FIELDS(_loadingDot, _dotAnimTime, _dotAnimDistanceTime)

    std::size_t _loadingCount = 0;
    Latest _pulse;
};

}
