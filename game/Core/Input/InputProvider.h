#pragma once

#include "game/Core/Input/Controls.h"

namespace tindlewick::input {

/// By it the camera tells the board that a press only moves the view.
struct InputState {
    bool IsCameraPanning = false, IsCameraZooming = false;
    bool IsCameraMoving() const { return IsCameraPanning || IsCameraZooming; }
};

/// Turns actions into what one part of the game asks for. The input subsystem sets it up and disposes it.
class InputProvider : public SingleAsset {
public:
    bool Enabled() const { return _enabled; }
    virtual void Setup(std::shared_ptr<InputState> state, std::shared_ptr<Controls> controls) {
        _enabled = true;
        _state = std::move(state);
        _controls = std::move(controls);
    }
    virtual void Dispose() { _enabled = false; }

protected:
    std::shared_ptr<InputState> _state;
    std::shared_ptr<Controls> _controls;

private:
    bool _enabled = false;
};

}
