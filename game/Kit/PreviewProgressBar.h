#pragma once

#include "engine/widgets/Bar.h"

namespace tindlewick::kit {

/// A bar that runs to a value, and shows by a paler one behind it where a change would lead: experience, levels,
/// quests. Kit/ProgressBar; Bar is its simpler kin that burns down.
class PreviewProgressBar : public Component {
public:
    // Each settles when the bar is there, at once when it is already. What still ran is ended first.
    Promise<> SetValue(float value, bool instant = false);    ///< both
    Promise<> SetOnlyValue(float value, bool instant = false);
    Promise<> SetPreviewValue(float value, bool instant = false);
    void SetMinValue(float value);
    void SetMaxValue(float value);
    float Value() const { return _value; }
    float PreviewValue() const { return _previewValue; }
    float MaxValue() const { return _maxValue; }

private:
    void Created() override { show(); }
    Promise<> run(float PreviewProgressBar::* bar, const Ref<Image>& image, float value, bool animated, float duration,
                  Ease ease);
    void show();

    Ref<Image> _slider;    // fills in the direction of its template
    Maybe<Image> _previewSlider;
    float _value = 0, _previewValue = 0, _minValue = 0, _maxValue = 1;
    bool _animateSlider = true, _animatePreviewSlider = true;
    float _animationDuration = 0.4f, _previewAnimationDuration = 0.4f;
    Ease _animationEase = Ease::OutQuint, _previewAnimationEase = Ease::OutQuint;
    FIELDS(_slider, _previewSlider, _value, _previewValue, _minValue, _maxValue, _animateSlider, _animatePreviewSlider,
           _animationDuration, _previewAnimationDuration, _animationEase, _previewAnimationEase)
};

}
