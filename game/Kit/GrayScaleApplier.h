#pragma once

#include "engine/widgets/Image.h"

namespace tindlewick::kit {

/// Turns images grey and back, and with them those of all appliers below: for what can't be had.
class GrayScaleApplier : public Component {
public:
    void Activate();
    void Deactivate();    ///< nothing without images of its own that are grey: those below keep theirs
    bool isGrey() const { return _isGrey; }

private:
    std::vector<Ref<Image>> _imageEffects;
    FIELDS(_imageEffects)
    bool _isGrey = false;
};

}
