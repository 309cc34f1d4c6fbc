/*
 * Hands the match subsystem the arena's camera and decides which virtual camera the brain shows.
 * Created fills in what others read; Start waits for a match before it listens for turns. From
 * then on a turn change in a local match cuts to the movable camera of the side now shown. Cuts
 * and blends run through one coroutine, which lends the brain a blend, raises the wanted camera's
 * priority and puts the blend back.
 */
#include "game/Board/Arena/CameraController.h"

#include "game/Board/Board.h"
#include "game/Core/Input/CameraInputProvider.h"

namespace tindlewick::scenes {

COMPONENT(CameraController, Component)

void CameraController::Created() {
    _matchSubsystem->SetCameraController(this);
    _matchSubsystem->SetCamera(_brain->find<Camera>());
    _defaultBlendCache = _brain->defaultBlend;
    // Captures the subsystem, not this controller, and looks up board and camera at each call.
    // Without either of them the answer is an empty optional.
    Application::current().get<input::BoardSight>().look =
        [match = _matchSubsystem]() -> std::optional<input::BoardSight::Sight> {
        Ref<board::Board> board = match->gameplay().Board;
        Ref<Camera> camera = match->gameplay().Cameras.Camera;
        if (!board || !camera) return {};
        auto& place = camera->transform();
        return input::BoardSight::Sight{board->transform().position().y, place.position(), place.forward(),
                                        camera->fieldOfView(), camera->aspect()};
    };
}

Task<> CameraController::Start() {
    co_await scope.join();
    co_await Until([this] { return _matchSubsystem->match(); });
    _matchSubsystem->match()->events().Gameplay.OnTurnChanged.add(this, &CameraController::HandleTurnChanged);
}

/// Two who share a device see the board from their own side in turn.
void CameraController::HandleTurnChanged() {
    if (auto* match = _matchSubsystem->match(); match && match->type() == match::MatchType::Local)
        CutTo(MovableCam()).forget();
}

VirtualCamera* CameraController::MovableCam() const {
    auto* match = _matchSubsystem->match();
    auto player = match ? match->player() : wire::Player::None;
    return player == wire::Player::A   ? _playerAMovableCam.get()
           : player == wire::Player::B ? _playerBMovableCam.get()
                                       : nullptr;
}
VirtualCamera* CameraController::TransitionCam() const {
    auto* movable = MovableCam();
    return !movable                        ? nullptr
           : movable == _playerAMovableCam ? _playerATransitionCam.get()
                                           : _playerBTransitionCam.get();
}

Task<> CameraController::BlendTo(Ref<VirtualCamera> camera, float duration, std::optional<BlendStyle> style) {
    return BlendTo(camera, CameraBlend{style.value_or(_brain->defaultBlend.style), duration});
}

Task<> CameraController::BlendTo(Ref<VirtualCamera> camera, CameraBlend blend) {
    co_await scope.join();
    if (!camera || _brain->active() == camera) co_return;
    // Puts the blend back on every way out, also when the coroutine is destroyed while it waits.
    // It restores the value cached in Created, not the one found here, so a blend begun during
    // another doesn't make the other's settings permanent.
    struct Restore {
        Ref<CameraBrain> brain;
        CameraBlend blend;
        ~Restore() {
            if (brain) brain->defaultBlend = blend;
        }
    } restore{_brain, _defaultBlendCache};
    _brain->defaultBlend = blend;
    co_await WaitFor::Frames(1);
    // The shown camera may still hold INT32_MAX from an earlier blend. Lowered first, it can't tie
    // with the new one.
    if (auto* shown = _brain->active()) shown->priority = 0;
    camera->priority = INT32_MAX;
    co_await WaitFor::Frames(1);
    co_await While([this] { return _brain->IsBlending(); }, 0);
}

}
