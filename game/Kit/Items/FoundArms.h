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
    float _degrees = 58, _seconds = 7;    // to both sides: from its edge there is little to see
    float _thin = 0.42f, _thinTilt = -42, _thinSize = 1.18f,
          _thicker = 1.35f;    // narrower than that share of its length
    FIELDS(_stage, _degrees, _seconds, _thin, _thinTilt, _thinSize, _thicker)
    Ref<SceneObject> _shown;
    double _since = 0;
    float _broadSide = 0;    // so many degrees turn it to the camera
};

}
