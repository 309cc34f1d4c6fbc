#pragma once

#include "engine/scene/Catalog.h"
#include "engine/widgets/Rect.h"
#include "protocol/Profile.h"

namespace tindlewick::standing {

/// Lies over a commander's portrait: what burns there shines on who carries it.
class PortraitLight : public Component {
public:
    static constexpr std::string_view companion = "Rect";
    void Init(wire::CommanderType type);

private:
    Asset<SceneObject> _flame;
    Map<wire::CommanderType, std::vector<vec3>> _flames;    // across, up and how wide they shine, as shares of it
    FIELDS(_flame, _flames)
    std::vector<Ref<Rect>> _lights;
};

}
