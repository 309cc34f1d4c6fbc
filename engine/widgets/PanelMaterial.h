#pragma once

#include "engine/widgets/Sprite.h"

namespace tindlewick {

/// What panels are made of: it takes the place of the theme's colours `panel` and `panelFoot`, and its grain lies over
/// them, as a picture that can be laid side by side.
struct PanelMaterial {
    Color above, below;
    Sprite grain;
    FIELDS(above, below, grain)
};

/// For all plates that are drawn after this in the same frame.
void setPanelMaterial(const PanelMaterial& material);

}
