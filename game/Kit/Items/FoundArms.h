#pragma once

#include "engine/widgets/CameraView.h"
#include "protocol/Items.h"

namespace tindlewick::items {

/// A weapon that was won, as it is instead of as its picture: it hangs in the air and turns, lit by what it rose from.
class FoundArms : public CameraView {
public:
    bool Show(const ItemType& type, Color light);    ///< false for what nobody holds in his hand
    void Clear();

private:
    void Update() override;
    void Destroyed() override { Clear(); }

    Asset<SceneObject> _stage;
    float _degreesPerSecond = 34;
    float _startDegrees = -30;    // from where it shows its broad side
    FIELDS(_stage, _degreesPerSecond, _startDegrees)
    Ref<SceneObject> _shown;
    double _since = 0;
};

}
