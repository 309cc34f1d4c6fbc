/*
 * Fades the loading cover in with a random tip, and out again once its minimum time has passed.
 * Show notes the start, and Hide waits for what is left of that time before it fades. _isLoading
 * ties the two: Hide does nothing unless a Show came before.
 */
#include "game/Kit/Loading/LoadingScreen.h"

#include "game/Core/Scenes/LevelController.h"

namespace tindlewick::loading {

COMPONENT(LoadingScreen, scenes::LoadingCover)

void LoadingScreen::Created() { _opacityGroup->setAlpha(0); }

void LoadingScreen::Init() {
    if (_tips.empty()) return;
    int tip = Application::current().random().range(0, int(_tips.size()));
    _textComponent->SetRef(_tips[tip]);
    _tipNumberComponent->setText(fmt::format("{} {}", _tipLabel.GetValue(), tip + 1));
}

Tween LoadingScreen::fade(float to) {
    killTweens(_opacityGroup.get());
    return _opacityGroup->tweenAlpha(to, _transitionDuration);
}

Task<> LoadingScreen::Show() {
    _hiding.end();    // whoever shows it now will hide it too
    _isLoading = true;
    _loadingStart = Application::current().time();
    SetActiveSafe(_returnOffer, false);
    Init();
    _opacityGroup->setAlpha(0);
    OnShowFadeStarted();
    co_await fade(1);
    OnShowFadeEnded();
    // Hide clears _isLoading before its own wait, so one that came during this fade keeps the
    // banner away.
    if (_isLoading) _adsSubsystem->ShowBanner(ads::AdLocation::LoadingScreen);
}

void LoadingScreen::ReturnToTitle() {
    SetActiveSafe(_returnOffer, false);
    scenes::LevelController::Instance()->Load(scenes::Level::Title, true);
}

Task<> LoadingScreen::Hide() {
    if (!_isLoading) co_return;
    co_await _hiding.newest();
    _isLoading = false;
    // Seconds become milliseconds: hidden after 1.2 s, 3000 - 1200 leaves 1800 ms to wait.
    double missing = _minimumLoadingDuration - (Application::current().time() - _loadingStart) * 1000;
    if (missing > 0) {
        logInformation("Loading screen minimum loading duration not reached, waiting for {}ms", missing);
        co_await Delay(int(missing));
    }
    _adsSubsystem->HideBanner();
    OnHideFadeStarted();
    co_await fade(0);
    OnHideFadeEnded();
}

}
