/*
 * Turns an applier's images grey or back, then hands the same call to the appliers below.
 */
#include "game/Kit/GrayScaleApplier.h"

namespace tindlewick::kit {

COMPONENT(GrayScaleApplier, Component)

void GrayScaleApplier::Activate() {
    for (auto& image : _imageEffects) image->setGrey(true);
    // Were this applier among those found, calling it again would recurse without end.
    for (auto* other : object().findAllBelow<GrayScaleApplier>(false))
        if (other != this) other->Activate();
    _isGrey = true;
}

void GrayScaleApplier::Deactivate() {
    if (!_isGrey || _imageEffects.empty()) return;
    for (auto& image : _imageEffects) image->setGrey(false);
    for (auto* other : object().findAllBelow<GrayScaleApplier>(false))
        if (other != this) other->Deactivate();
    _isGrey = false;
}

}
