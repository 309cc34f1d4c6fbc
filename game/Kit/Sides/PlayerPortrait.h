#pragma once

#include "engine/widgets/Image.h"
#include "game/Kit/Sides/MatchWidget.h"
#include "game/Kit/Standing/PortraitLight.h"
#include "protocol/Protocol.h"

namespace tindlewick::standing {
class CommanderConfig;
}

namespace tindlewick::hud {

/// The commander of one side.
class PlayerPortrait : public MatchWidget {
public:
    void Init(wire::Player player);

private:
    Task<> Start() override { return {}; }
    Asset<standing::CommanderConfig> _commanderConfig;
    Ref<Image> _picture;
    Maybe<standing::PortraitLight> _light;    // of a picture that is shown whole
    FIELDS(_commanderConfig, _picture, _light)
};

}
