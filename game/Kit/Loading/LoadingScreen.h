#pragma once

#include "engine/widgets/Text.h"
#include "game/Core/Scenes/LoadingCover.h"
#include "game/Core/Services/AdsSubsystem.h"

namespace tindlewick::loading {

/// Covers everything while a level loads, with a tip to read: long enough to read it.
class LoadingScreen : public scenes::LoadingCover {
public:
    Task<> Show() override;
    Task<> Hide() override;
    bool IsLoading() const override { return _isLoading; }
    void OfferReturn() override { SetActiveSafe(_returnOffer, true); }
    void ReturnToTitle();
    float TransitionDuration() const override { return _transitionDuration; }
    int MinimumLoadingDuration() const { return _minimumLoadingDuration; }

private:
    void Created() override;
    void Init();
    Tween fade(float to);

    Asset<ads::AdsSubsystem> _adsSubsystem;
    Ref<OpacityGroup> _opacityGroup;
    Ref<SceneObject> _returnOffer;
    LocalizedString _tipLabel;
    Ref<Text> _textComponent, _tipNumberComponent;
    std::vector<LocalizedString> _tips;
    float _transitionDuration = 0.5f;
    int _minimumLoadingDuration = 3000;    // milliseconds, from the start of the first fade to that of the last
    FIELDS(_adsSubsystem, _opacityGroup, _returnOffer, _tipLabel, _textComponent, _tipNumberComponent, _tips,
           _transitionDuration, _minimumLoadingDuration)
    OPERATIONS(ReturnToTitle)

    Latest _hiding;
    bool _isLoading = false;
    double _loadingStart = 0;
};

}
