/*
 * Puts a button into a busy state and back, and separately runs a row of pulsing dots. StartLoad
 * and EndLoad swap the two contents and lock the button; the end comes from a caller, from the
 * planned timeout or from the handle that Hold gives. The dots run in one endless task, which is
 * ended when their component is disabled.
 */
#include "game/Kit/Loading/Loadable.h"

#include "engine/motion/Ease.h"

namespace tindlewick::loading {

COMPONENT(Loadable, Component)
COMPONENT(LoadingAnimation, Component)

void Loadable::StartLoad(bool autoEnd) {
    if (_button) {
        // Only from the idle state: a second start would read the pinned size as the original one,
        // and EndLoad couldn't give the old one back.
        if (!_isLoading) _smallest = _button->rect().smallest();
        _button->rect().setSmallest(_button->rect().size());    // dots take less room than words
        _button->setInteractable(false);
        _button->setBusy(true);
    }
    if (_wayOut) _wayOut->setInteractable(false);
    _isLoading = true;
    SetActiveSafe(_overrideComponent, false);
    SetActiveSafe(_loadComponent, true);
    // Only this busy state: the next one has its own time.
    if (int load = ++_loads; autoEnd)
        PlanAction(
            this,
            [this, load] {
                // If load 1 has ended and load 2 has begun, _loads is 2 and the timer of load 1
                // does nothing.
                if (load == _loads && _isLoading) EndLoad(false, true);
            },
            _maxLoadingTime);
    onStartLoad();
}

void Loadable::EndLoad(bool withInvoke, bool buttonInteractable) {
    if (_button && _isLoading) _button->rect().setSmallest(_smallest);
    if (_wayOut && _isLoading) _wayOut->setInteractable(true);
    _isLoading = false;
    SetActiveSafe(_overrideComponent, true);
    SetActiveSafe(_loadComponent, false);
    if (_button) _button->setInteractable(buttonInteractable), _button->setBusy(false);
    if (withInvoke) onEndLoad();
}

std::shared_ptr<void> Loadable::Hold() {
    StartLoad(false);
    // The pointer owns nothing; its deleter ends the busy state, unless the component is gone by
    // then.
    return {static_cast<void*>(this), [held = Ref(this)](void*) {
                if (held) held->EndLoad(false, true);
            }};
}

void LoadingAnimation::Show() {
    if (!_loadingDot.empty()) pulse().forget();
}

void LoadingAnimation::Disabled() { _pulse.end(); }

// One after the other is large for a while, and shrinks until its turn comes again. Dots may pulse for long, so their
// frames take no memory.
Task<> LoadingAnimation::pulse() {
    co_await scope.join();
    co_await _pulse.newest();
    constexpr float small = 0.2f;
    const auto count = _loadingDot.size();
    for (;; _loadingCount = (_loadingCount + 1) % count) {
        float time = 0;
        do {
            for (std::size_t i = 0; i < count; ++i) {
                // With 3 dots and _loadingCount 1, dot 1 gets 0 and stays large, dot 0 gets 1 and
                // starts to shrink, dot 2 gets 2 and is 0.2 s further.
                const auto turns = float((_loadingCount + count - i) % count);    // since its own
                const float shrinking = turns > 0 ? (turns - 1) * _dotAnimDistanceTime + time : 0;
                const float share = eased(Ease::InSine, std::min(shrinking / _dotAnimTime, 1.f));
                if (_loadingDot[i]) _loadingDot[i]->transform().setLocalScale(vec3(1 - (1 - small) * share));
            }
            co_await WaitFor::Frames(1);
            time += Application::current().deltaTime();
        } while (time < _dotAnimDistanceTime);
    }
}

}
