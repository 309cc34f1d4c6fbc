#pragma once

#include "engine/widgets/Image.h"
#include "game/Board/Entities/Overhead/Overhead.h"

namespace tindlewick::entities {

class Destructible;

/// What floats over an obstacle that can be broken: a pill for each of its points.
class ObstacleOverheadController : public OverheadController {
public:
    void Init(Destructible& destructible);
    void Hide();    ///< for good

private:
    Task<> Start() override;
    void Refresh();
    void setAimedAt(bool isAimedAt);
    void HandleAttackPreview(const wire::Attack& attack);
    void HandleHitpointsUpdated(int previous, int updated);
    void Blink(Image& pill, bool active);

    Ref<Fading> _pills;
    Asset<SceneObject> _pillTemplate;
    float _blinkAlphaTarget = 0.25f, _blinkDuration = 0.5f, _emptyDuration = 0.4f;
    FIELDS(_pills, _pillTemplate, _blinkAlphaTarget, _blinkDuration, _emptyDuration)

    Ref<Destructible> _destructible;
    std::vector<Ref<Image>> _fillings;    // the first stands for the last point left
    bool _isHidden = false, _isAimedAt = false;
};

}
