/*
 * Runs the dimming layer's fades on one opacity group.
 */
#include "game/Kit/BackgroundBlockerController.h"

namespace tindlewick::kit {

COMPONENT(BackgroundBlockerController, Component)

Promise<bool> BackgroundBlockerController::fade(float from, float to, bool instant) {
    // A fade still running would write the same alpha.
    killTweens(_opacityGroup.get());
    _opacityGroup->setAlpha(from);
    return _opacityGroup->tweenAlpha(to, instant ? 0 : _fadeDuration).ToPromise();
}

}
