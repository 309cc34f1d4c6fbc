/*
 * Moves one side's camera within the confiner's box, by hand or on behalf of other code. Each
 * frame Update turns input into pans and zooms, which end in Translate; LateUpdate then follows a
 * target or lets the lean fade. Move, Zoom and CenterOn tween the position instead and switch the
 * hand off through CanMove and CanZoom meanwhile, while Follow keeps it off until it is called
 * without a target. Start must have seen a match and recorded the resting position, rotation and
 * angle before the per-frame work begins.
 */
#include "game/Board/Arena/MovableCamera.h"

#include "engine/base/Screen.h"
#include "engine/motion/TransformTweens.h"
#include "game/Board/Effects/Feedbacks.h"

namespace tindlewick::scenes {

COMPONENT(MovableCamera, Component)

using input::PanMode;

static vec3 normalized(vec3 way) {
    const float length = glm::length(way);
    return length > 1e-5f ? way / length : vec3(0);
}

Task<> MovableCamera::Start() {
    co_await scope.join();
    co_await Until([this] { return _matchSubsystem->match(); });
    if (isShown()) _matchSubsystem->SetMovableCamera(this);
    _matchSubsystem->match()->events().Gameplay.OnTurnChanged.add(this, &MovableCamera::HandleTurnChanged);
    _defaultPosition = transform().position();
    _originalRotation = transform().rotation();
    // Read before widen(0), which may overwrite the lens's angle and which returns to this value
    // outside the placing phase.
    _angle = find<VirtualCamera>()->angle;
    widen(0);
    _matchSubsystem->match()->events().Gameplay.OnPhaseChanged.add(this, [this](auto) {
        // The lens and the move back take the same time, so both end together.
        widen(_widening);
        if (isShown() && CanNavigate()) Move(_defaultPosition, {}, _widening).forget();    // all of the board again
    });
    // Set last: Update and LateUpdate wait for it, so neither turns the camera towards a rotation
    // that hasn't been read yet.
    _isReady = true;
}

void MovableCamera::widen(float seconds) {
    auto* lens = find<VirtualCamera>();
    const vec2 screen = Application::current().get<Screen>().size;
    // Needs a match. With the default fields, a placing phase on 1920 x 1080 gives 14.2, since
    // 1920 is less than 2 x 1080; 2400 x 1080 gives 13.1.
    const float wanted = !_matchSubsystem->match()->isInPlacingPhase() ? _angle
                         : screen.x < _longScreen * screen.y           ? _placingAngle
                                                                       : _longPlacingAngle;
    if (seconds <= 0) return void(lens->angle = wanted);
    tweenTo([lens] { return lens->angle; }, [lens](float now) { lens->angle = now; }, wanted, seconds)
        .ease(Ease::InOutSine)
        .target(lens);
}

void MovableCamera::HandleTurnChanged() {
    if (isShown() && _matchSubsystem->match()->type() == match::MatchType::Local)
        _matchSubsystem->SetMovableCamera(this);
}

bool MovableCamera::isShown() const {
    auto* match = _matchSubsystem->match();
    return match && match->player() == _player;
}

float MovableCamera::ZoomPercentage() const {
    auto& box = _confiner->bounds;
    // In a box from y 4 to y 12, a height of 10 gives |10 - 12| / 8 = 0.25. heightOf is the
    // inverse: 0.25 leads back to 10.
    return std::abs(transform().position().y - box.high().y) / box.size().y;
}

float MovableCamera::heightOf(float zoom) const {
    auto& box = _confiner->bounds;
    return std::lerp(box.high().y, box.low().y, std::clamp(zoom, 0.f, 1.f));
}

// ---- by hand --------------------------------------------------------------------------------------------------------
void MovableCamera::Update() {
    if (!_isReady || !isShown() || !_input->Running()) return;
    auto values = _input->Camera().GetValues(transform());
    Pan(values.Pan);
    Zoom(values.Zoom);
}

void MovableCamera::Pan(const input::PanInput& pan) {
    auto* speed = _panSpeeds.find(pan.Mode);
    auto* curve = _panSpeedCurves.find(pan.Mode);
    // A mode without a speed or a curve doesn't pan at all, while one without an entry for its
    // direction pans the normal way.
    if (!CanMove || !pan.IsValid() || pan.Direction.y != 0 || !speed || !curve) return;
    auto* directions = _panDirections.find(pan.Mode);
    auto way = pan.Direction;
    // Comes after the checks, so that a rejected pan leaves the feedback alone, and before the
    // position is read below, since it may change it.
    takeOver();
    if (directions && *directions == PanDirection::Inverted) way = -way;
    if (directions && *directions == PanDirection::InvertedX) way.x = -way.x;
    way *= *speed * curve->at(1 - ZoomPercentage());
    // For the keyboard the way so far is a speed, so the frame's time turns it into a distance. In
    // other modes it is already the distance for this frame.
    if (pan.Mode == PanMode::Keyboard) way *= Application::current().deltaTime();
    Translate(transform().position() + way);
}

void MovableCamera::Zoom(const input::ZoomInput& zoom) {
    auto* speed = _zoomSpeeds.find(zoom.Mode);
    if (!CanZoom || !zoom.IsValid() || !speed) return;
    takeOver();
    // In a long frame one turn of the wheel would lead out of the box, and so nowhere.
    const float seconds = std::min(Application::current().deltaTime(), 0.05f);
    Translate(transform().position() + transform().forward() * (zoom.Value * *speed * seconds));
}

// What a blow made the picture do stays as the hand finds it.
void MovableCamera::takeOver() {
    if (Ref<Feedbacks> feedbacks = _matchSubsystem->gameplay().Feedbacks)
        if (auto way = feedbacks->Settle(); way != vec3(0))
            transform().setPosition(_confiner->bounds.clamp(transform().position() + way));
}

void MovableCamera::Translate(vec3 destination) {
    auto& box = _confiner->bounds;
    // A step past the top or bottom is dropped whole. Were its height merely clamped, zooming at
    // the limit would go on sliding the camera sideways. Beyond the other sides a step is clamped.
    if (destination.y > box.high().y || destination.y < box.low().y) return;
    const auto before = transform().position(), after = box.clamp(destination);
    transform().setPosition(after);
    if (!_enableLeaning) return;
    const auto way = normalized(after - before);
    // The larger of the two horizontal parts picks the axis. A camera stopped by the box has a
    // zero way, hence no lean, and turns back to its original rotation.
    const auto lean = std::abs(way.x) < std::abs(way.z) ? vec3(0, 0, -_horizontalLeaningStrength * way.z)
                                                        : vec3(_verticalLeaningStrength * way.x, 0, 0);
    transform().setRotation(glm::slerp(transform().rotation(), _originalRotation * fromEuler(lean),
                                       std::min(1.f, Application::current().deltaTime() * _leanDampingSpeed)));
}

void MovableCamera::LateUpdate() {
    if (!_isReady || !isShown()) return;
    if (_followTarget) {
        if (!CanMove && !CanZoom) Translate(Centred(*_followTarget, {}));
    } else if (_enableLeaning)
        transform().setRotation(glm::slerp(transform().rotation(), _originalRotation,
                                           std::min(1.f, Application::current().deltaTime() * _leanDampingSpeed)));
}

// ---- by others ------------------------------------------------------------------------------------------------------
/// From where its middle shows the target.
vec3 MovableCamera::Centred(const SceneObject& target, std::optional<float> zoom) const {
    const auto at = target.transform().position(), forward = transform().forward();
    const float height = zoom ? heightOf(*zoom) : transform().position().y;
    const float pitch = glm::radians(transform().localEuler().x);
    // Steps back along the ground from the target until the line of sight meets it: 10 above it at
    // a pitch of 45 degrees means 10 back, at 60 degrees about 5.8. A pitch of 0 has no such
    // place.
    const auto place = at - normalized(vec3(forward.x, 0, forward.z)) * ((height - at.y) / std::tan(pitch));
    return {place.x, height, place.z};
}

Task<> MovableCamera::Move(vec3 position, std::optional<float> zoom, std::optional<float> duration,
                           std::optional<Ease> easing) {
    co_await scope.join();
    if (_followTarget) co_return;
    if (zoom) position.y = heightOf(*zoom);
    // Gives the hand back when the move ends or is cancelled, but only if it was free at the
    // start. A move begun during another therefore doesn't release the first one's hold. It must
    // be made before navigation is switched off below.
    struct Hold {
        Ref<MovableCamera> camera;
        ~Hold() {
            if (camera) camera->setCanNavigate(true);
        }
    } hold{CanNavigate() ? Ref(this) : Ref<MovableCamera>()};
    setCanNavigate(false);
    // Clamped here because the tween doesn't go through Translate.
    co_await tweenPosition(transform(), _confiner->bounds.clamp(position), duration.value_or(_moveDuration))
        .ease(easing.value_or(_moveEasing));
}

Task<> MovableCamera::Zoom(float value, std::optional<float> duration, std::optional<Ease> easing) {
    return Move(transform().position(), value, duration.value_or(_zoomDuration), easing.value_or(_zoomEasing));
}

Task<> MovableCamera::CenterOn(Ref<SceneObject> target, std::optional<float> zoom, std::optional<float> duration,
                               std::optional<Ease> easing) {
    if (_followTarget || !target) co_return;
    // The target's place is taken once, so a target that walks on isn't tracked; Follow does that.
    // Centred gets the same zoom as Move, as the distance back depends on the final height.
    co_await Move(Centred(*target, zoom), zoom, duration, easing);
}

void MovableCamera::Follow(Ref<SceneObject> target) {
    _followTarget = target;
    setCanNavigate(!target);
}

}
