#pragma once

#include "engine/graphics/VirtualCamera.h"
#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick::scenes {

/// Chooses which of the board's cameras is shown. Each side has two: one that its player moves, and a far one from
/// which the match begins.
class CameraController : public Component {
public:
    VirtualCamera* MovableCam() const;    ///< of the side that this device shows
    VirtualCamera* TransitionCam() const;
    Task<> CutTo(Ref<VirtualCamera> camera) { return BlendTo(camera, 0.f); }
    Task<> BlendTo(Ref<VirtualCamera> camera, float duration, std::optional<BlendStyle> style = {});
    Task<> BlendTo(Ref<VirtualCamera> camera, CameraBlend blend);    ///< ends when the blend is over

private:
    void Created() override;
    Task<> Start() override;
    void HandleTurnChanged();

    Asset<match::MatchSubsystem> _matchSubsystem;
    Ref<VirtualCamera> _playerAMovableCam, _playerBMovableCam, _playerATransitionCam, _playerBTransitionCam;
    Ref<CameraBrain> _brain;
    FIELDS(_matchSubsystem, _playerAMovableCam, _playerBMovableCam, _playerATransitionCam, _playerBTransitionCam,
           _brain)

    CameraBlend _defaultBlendCache;
};

}
