#pragma once

#include "engine/graphics/Camera.h"
#include "game/Core/Input/InputSubsystem.h"

namespace tindlewick::stage {

/// Looks around in a scene without a match: the hand moves the camera over the board, and a figure that is clicked
/// plays its next clip.
class Onlooker : public Component {
private:
    Task<> Start() override;
    void Update() override;
    void HandleClick(input::ClickOrTouchContext click);

    Asset<input::InputSubsystem> _input;
    Ref<Camera> _camera;
    Bounds _room;    // of the camera
    Map<input::PanMode, float> _panSpeeds;
    Map<input::ZoomMode, float> _zoomSpeeds;
    FIELDS(_input, _camera, _room, _panSpeeds, _zoomSpeeds)
};

}
