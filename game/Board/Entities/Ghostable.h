#pragma once

#include "engine/graphics/Renderer.h"
#include "engine/motion/Tween.h"

namespace tindlewick::entities {

/// Turns a figure into a see-through one, or makes such a copy of it.
class Ghostable : public Component {
public:
    Ghostable& Create();    ///< a ghost beside this one; nothing of it shows before it fades in
    void Apply(float dissolve);
    void ShowOpponent() { SetColors(_opponentColor1, _opponentColor2); }
    void SetColors(Color color1, Color color2);    ///< in place of the own side's
    void StandFirm(bool firm);                     ///< seen as it will be, on its square for now
    bool standsFirm() const { return _isFirm; }
    Promise<> FadeIn();
    Promise<> FadeOut();

private:
    void SetDissolveValue(float value);
    float dissolveValue() const;
    Promise<> FadeTo(float value, float seconds, Ease ease);

    Asset<Material> _material;
    float _fadeInDuration = 0.5f, _fadeOutDuration = 0.3f;
    Ease _fadeInEase = Ease::OutSine, _fadeOutEase = Ease::InSine;
    Color _opponentColor1, _opponentColor2;
    float _presence = 0.88f, _solidity = 0.66f;    // of one who isn't there yet
    FIELDS(_material, _opponentColor1, _opponentColor2, _fadeInDuration, _fadeInEase, _fadeOutDuration, _fadeOutEase,
           _presence, _solidity)

    std::vector<Ref<Renderer>> _renderers;
    bool _isFirm = false;
    Tween _fade;
};

}
