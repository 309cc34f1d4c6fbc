/*
 * Replaces the lights on a portrait with those of the given commander type; a type without flames
 * gets none.
 */
#include "game/Kit/Standing/PortraitLight.h"

namespace tindlewick::standing {

COMPONENT(PortraitLight, Component)

void PortraitLight::Init(wire::CommanderType type) {
    for (auto& light : std::exchange(_lights, {})) Destroy(&light->object());
    auto* flames = _flames.find(type);
    if (!flames) return;
    for (auto& flame : *flames) {
        auto& light = *Instantiate<Rect>(*_flame, &object());
        light.setAnchor({vec2(flame), vec2(flame)});
        // On a portrait 200 wide, a z of 0.3 gives a light 60 by 60.
        light.setSize(vec2(flame.z * find<Rect>()->width()));
        _lights.push_back(&light);
    }
}

}
