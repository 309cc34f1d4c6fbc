/*
 * Picks the virtual camera to show and takes the real camera there, at once or by a blend. Virtual
 * cameras and brains enter the lists of the application's Brains object when they are enabled, and
 * its pass at Moment::Cameras lets each active brain follow the best active camera. A brain keeps
 * what it showed last, so that a blend can begin there even when it breaks off another. The result
 * goes to its own transform and, if there is one, to the Camera beside it.
 */
#include "engine/graphics/VirtualCamera.h"

#include "engine/motion/Ease.h"

namespace tindlewick {

COMPONENT(VirtualCamera, Component)
COMPONENT(CameraConfiner, Component)
COMPONENT(CameraBrain, Component)

float CameraBlend::shareAt(float passed) const {
    // Lengths of zero or less end here, before the division. A linear blend of 2 seconds gives
    // 0.25 after 0.5, and 1 from 2 on.
    if (style == BlendStyle::Cut || seconds <= 0 || passed >= seconds) return 1;
    const float share = std::max(0.f, passed / seconds);
    switch (style) {
    case BlendStyle::EaseIn: return eased(Ease::OutSine, share);
    case BlendStyle::EaseOut: return eased(Ease::InSine, share);
    case BlendStyle::HardIn: return eased(Ease::InCubic, share);
    case BlendStyle::HardOut: return eased(Ease::OutCubic, share);
    case BlendStyle::Linear: return share;
    case BlendStyle::Custom: return curve.keys.empty() ? share : curve.at(share);
    default: return eased(Ease::InOutSine, share);
    }
}

/// The virtual cameras and the brains of an application. The brains think last, when every camera stands.
class Brains {
public:
    explicit Brains(Application& application) {
        application.addPass(Moment::Cameras, [this] {
            std::erase_if(brains, [](auto& brain) { return !brain; });
            std::erase_if(cameras, [](auto& camera) { return !camera; });
            for (std::size_t i = 0; i < brains.size(); ++i)    // following may add some
                if (Ref brain = brains[i]; brain && brain->isActive()) guarded([&] { brain->follow(); });
        });
    }
    // Pairs compare by priority first, and by _since only where that is equal: (10, 3) loses to
    // (10, 5), and both lose to (11, 1). Null when no camera is active.
    VirtualCamera* best() const {
        VirtualCamera* best = nullptr;
        for (auto& camera : cameras)
            if (camera && camera->isActive()
                && (!best || std::pair(camera->priority, camera->_since) > std::pair(best->priority, best->_since)))
                best = camera.get();
        return best;
    }
    std::vector<Ref<CameraBrain>> brains;
    std::vector<Ref<VirtualCamera>> cameras;
    std::int64_t enabled = 0;
};
static Brains& all() { return Application::current().get<Brains>(); }

// Every enabling takes a higher number, so a camera switched off and on again wins among equals.
// It stays listed while it is off, hence the search before it is entered.
void VirtualCamera::Enabled() {
    _since = ++all().enabled;
    if (std::ranges::find(all().cameras, Ref<VirtualCamera>(this)) == all().cameras.end())
        all().cameras.push_back(this);
}

void CameraConfiner::LateUpdate() {
    const auto at = transform().position(), inside = bounds.clamp(at);
    if (inside != at && !bounds.isEmpty()) transform().setPosition(inside);
}

void CameraBrain::Enabled() {
    if (std::ranges::find(all().brains, Ref<CameraBrain>(this)) == all().brains.end()) all().brains.push_back(this);
}

CameraBrain::View CameraBrain::viewOf(const VirtualCamera& camera) {
    auto& place = camera.transform();
    return {place.position(), place.rotation(), camera.angle, camera.mood ? camera.mood->values : MoodValues()};
}

void CameraBrain::follow() {
    auto* next = all().best();
    if (!next) return;
    if (_active != next) {
        // From the picture of the moment: the camera before may be gone, or itself only half arrived.
        _before = _blending ? nullptr : _active;
        _from = _shown;
        // The first view of all is a cut, as there is no picture yet to come from.
        _blend = _shownOnce ? defaultBlend : CameraBlend{BlendStyle::Cut, 0};
        _active = next;
        _seconds = 0;
        _blending = _blend.style != BlendStyle::Cut && _blend.seconds > 0;
    } else _seconds += Application::current().deltaTime();

    auto to = viewOf(*next);
    if (_blending) {
        // A camera that was fully shown may go on moving, so its view is read anew; after a
        // broken-off blend _before is null and _from stays frozen.
        if (_before) _from = viewOf(*_before);
        const float share = _blend.shareAt(_seconds);
        // Ended only after the share was taken: the last frame still mixes, with a share of 1.
        _blending = _seconds < _blend.seconds;
        const bool sameMood = _before && _before->mood == next->mood;
        to.position = glm::mix(_from.position, to.position, share);
        to.rotation = glm::slerp(_from.rotation, to.rotation, share);
        to.angle = glm::mix(_from.angle, to.angle, share);
        if (!sameMood) to.mood = mix(_from.mood, to.mood, std::clamp(share, 0.f, 1.f));
    }
    // Kept without the shake, or the next blend would start from a trembling place.
    _shown = to, _shownOnce = true;
    transform().setPosition(to.position + to.rotation * shake);
    transform().setRotation(to.rotation);
    if (auto* camera = find<Camera>()) {
        camera->setAngle(to.angle);
        if (next->mood || _blending) camera->blended = to.mood;
        if (outOfFocus > 0 && camera->blended)
            camera->blended->blur = {0, 1, outOfFocus}, camera->blended->floats = true;
    }
}

}
