#pragma once

#include "engine/widgets/Text.h"
#include "game/Core/Scenes/SceneController.h"

namespace tindlewick::scenes {

class TitleController : public SceneController {};

/// Tells on the title why the automatic sign-in has stopped there.
class StopReason : public Component {
    Task<> Start() override;
    Ref<Text> _reason;
    FIELDS(_reason)
};

/// Lets the music fade when the level changes. It stands beside the level controller.
class LevelMusic : public Component {
    Task<> Start() override;
};

}
