#include "game/Start/TitleController.h"

#include "game/Core/Audio/AudioController.h"
#include "game/Core/Scenes/LevelController.h"

namespace tindlewick::scenes {

COMPONENT(TitleController, SceneController)
COMPONENT(LevelMusic, Component)

Task<> LevelMusic::Start() {
    LevelController::Instance()->OnSwitchLevel.add(
        this, [](std::optional<Level>, Level) { audio::AudioController::FadeOutBackground(); });
    co_return;
}

}
