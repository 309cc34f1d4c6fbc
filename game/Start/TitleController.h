#pragma once

#include "game/Core/Scenes/SceneController.h"

namespace tindlewick::scenes {

class TitleController : public SceneController {};

/// Lets the music fade when the level changes. It stands beside the level controller.
class LevelMusic : public Component {
    Task<> Start() override;
};

}
