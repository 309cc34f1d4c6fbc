/*
 * A layer that fades in by itself whenever it is enabled; both public fades share one helper and
 * start from a fixed alpha, not the current one.
 */
#pragma once

#include "engine/widgets/Widget.h"

namespace tindlewick::kit {

/// The dimming layer behind a popup.
class BackgroundBlockerController : public Component {
public:
    Promise<bool> FadeInBackground(bool instant) { return fade(0, 1, instant); }
    Promise<bool> FadeOutBackground(bool instant) { return fade(1, 0, instant); }

private:
    void Enabled() override { FadeInBackground(false); }
    Promise<bool> fade(float from, float to, bool instant);
    Ref<OpacityGroup> _opacityGroup;
    float _fadeDuration = 1;
    FIELDS(_opacityGroup, _fadeDuration)
};

}
