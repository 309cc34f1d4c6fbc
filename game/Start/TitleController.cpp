/*
 * Does the work with which the scenes before the hub begin: the title drops items and match, the
 * commander's scene lays the backdrop of the hour, and two small components show why a sign-in
 * stopped and fade the music.
 */
#include "game/Start/TitleController.h"

#include "engine/base/Enums.h"
#include "game/Core/Audio/AudioController.h"
#include "game/Core/Scenes/LevelController.h"
#include "game/Start/AutoLoginHandler.h"

namespace tindlewick::scenes {

COMPONENT(TitleController, SceneController)
COMPONENT(AfterSignupController, SceneController)
COMPONENT(StopReason, Component)
COMPONENT(LevelMusic, Component)

Task<> TitleController::Load() {
    _itemSubsystem->ResetDataLoaded();
    _matchSubsystem->Cleanup();
    co_return;
}

Task<> AfterSignupController::Load() {
    // False first, so that a second load isn't taken for finished. At an hour without an entry it
    // still turns true, only without a backdrop.
    _isLoaded = false;
    if (auto* daytime = ofThisHour(_daytimeConfig)) co_await LevelController::Instance()->LoadAdditive(daytime->level);
    _isLoaded = true;
}

Task<> StopReason::Start() {
    auto* login = AutoLoginHandler::Instance();
    // Without a handler this counts as None, and the text is hidden.
    auto stop = login ? login->TakeStop() : LoginStop::None;
    SetActiveSafe(&_reason->object(), stop != LoginStop::None);
    if (stop != LoginStop::None) _reason->setText(localization::translated(fmt::format("Login/{}", nameOf(stop))));
    co_return;
}

Task<> LevelMusic::Start() {
    LevelController::Instance()->OnSwitchLevel.add(
        this, [](std::optional<Level>, Level) { audio::AudioController::FadeOutBackground(); });
    co_return;
}

}
