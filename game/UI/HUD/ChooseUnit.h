#pragma once

#include "engine/base/Promise.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Image.h"
#include "game/Kit/Sides/MatchWidget.h"

namespace tindlewick::hud {

/// A wheel over the board with a button for each class. The first one pressed is the answer.
class ChooseUnitController : public MatchWidget {
public:
    Promise<wire::PawnType> Choice() const { return _promise; }
    /// On an arc around the top of a circle, the first at its left end.
    static std::vector<vec2> ComputePositions(float radius, int amount);

private:
    Task<> Start() override;
    void LateUpdate() override;
    void InstantiateButton(vec2 position, wire::PawnType type, const Sprite& icon);

    Ref<SceneObject> _buttonTemplate;
    Curve _zoomSizeCurve;
    vec3 _defaultScale{0.01f};
    Map<wire::PawnType, Sprite> _icons;
    float _radius = 1, _fadeDuration = 0.5f;
    Ease _fadeEasing = Ease::OutCubic;
    FIELDS(_buttonTemplate, _zoomSizeCurve, _defaultScale, _icons, _radius, _fadeDuration, _fadeEasing)
    Promise<wire::PawnType> _promise;
};

}
