#pragma once

#include "engine/widgets/Image.h"
#include "game/Kit/Sides/MatchWidget.h"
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
    FIELDS(_commanderConfig, _picture)
};

}
