/*
 * Puts a button into a busy state and back, and animates the dots shown meanwhile. StartLoad locks
 * the button at its current size and swaps the normal content for the loading one; EndLoad undoes
 * both. Calls are not counted, so one EndLoad ends the state however many StartLoads came before.
 */
#include "game/UI/Loading/Loadable.h"

#include "engine/motion/TransformTweens.h"

namespace tindlewick::loading {

COMPONENT(Loadable, Component)
COMPONENT(LoadingAnimation, Component)

void Loadable::StartLoad(bool autoEnd) {
    if (_button) {
        // Saved only on the first start; a second one would save the size fixed just below.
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
                if (load == _loads && _isLoading) EndLoad(false, true);
            },
            _maxLoadingTime);
    onStartLoad();
}

void Loadable::EndLoad(bool withInvoke, bool buttonInteractable) {
    // EndLoad also comes without a StartLoad, when there is no saved _smallest to restore.
    if (_button && _isLoading) _button->rect().setSmallest(_smallest);
    if (_wayOut && _isLoading) _wayOut->setInteractable(true);
    _isLoading = false;
    SetActiveSafe(_overrideComponent, true);
    SetActiveSafe(_loadComponent, false);
    if (_button) _button->setInteractable(buttonInteractable), _button->setBusy(false);
    if (withInvoke) onEndLoad();
}

// The busy state lasts until the last copy of the returned pointer is gone; the Ref is checked, as
// the Loadable may go first.
std::shared_ptr<void> Loadable::Hold() {
    StartLoad(false);
    return {static_cast<void*>(this), [held = Ref(this)](void*) {
                if (held) held->EndLoad(false, true);
            }};
}

static constexpr float small = 0.2f;

static void shrink(Rect& dot, float seconds) {
    tweenLocalScale(dot.transform(), vec3(small), seconds).ease(Ease::InSine);
}

void LoadingAnimation::Show() {
    for (std::size_t i = 0; i < _loadingDot.size(); ++i) {
        float share = float(i) / float(_loadingDot.size());
        auto& dot = *_loadingDot[i];
        killTweens(&dot.object());
        // With three dots the scales start at 0.2, 0.47 and 0.73 and shrink over 0, 1/3 and 2/3 of
        // _dotAnimTime, as if the wave were already running.
        dot.transform().setLocalScale(vec3((1 - small) * share + small));
        shrink(dot, _dotAnimTime / float(_loadingDot.size()) * float(i));
    }
    // pulse takes a remainder by the number of dots, so it must not run with none.
    if (!_loadingDot.empty()) pulse().forget();
}

void LoadingAnimation::Disabled() {
    _pulse.end();
    for (auto& dot : _loadingDot)
        if (dot) killTweens(&dot->object());
}

Task<> LoadingAnimation::pulse() {
    co_await scope.join();
    co_await _pulse.newest();
    for (;;) {
        auto dot = _loadingDot[_loadingCount % _loadingDot.size()];
        killTweens(&dot->object());
        dot->transform().setLocalScale(vec3(1));
        co_await Delay(int(_dotAnimDistanceTime * 1000));
        shrink(*dot, _dotAnimTime);
        _loadingCount = (_loadingCount + 1) % _loadingDot.size();
    }
}

}
