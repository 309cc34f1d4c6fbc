#pragma once

#include "engine/widgets/Text.h"
#include "game/Kit/Animations.h"
#include "game/Kit/PreviewProgressBar.h"

namespace tindlewick::journal {

/// One step of several: a candle that is lit when it is done, and its share of the wick below.
class ProgressElement : public Component {
public:
    void Init(bool completed, int index);
    Task<> Complete();
    bool isCompleted() const { return _isCompleted; }

private:
    Ref<kit::PreviewProgressBar> _progressSlider;
    Maybe<Text> _indexText;
    Ref<Image> _targetImage;
    Maybe<Rect> _flame;
    Sprite _openSprite, _claimableBackgroundSprite;
    kit::AnimationSettings _fillAnimationSettings;
    FIELDS(_progressSlider, _indexText, _targetImage, _flame, _openSprite, _claimableBackgroundSprite,
           _fillAnimationSettings)
    bool _isCompleted = false;
};

}
