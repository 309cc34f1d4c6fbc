#pragma once

#include "engine/localization/LocalizationSettings.h"
#include "engine/widgets/LocalizedSprite.h"
#include "engine/widgets/Toggle.h"
#include "game/Kit/Animations.h"

namespace tindlewick::kit {

/// A star that grows in with a burst of sparks.
class StarToggle : public Component {
public:
    void Activate();
    void Clear();
    Task<> AnimateIn();
    void AnimateOut();
    void Burst() { burst().forget(); }
    float spawnDelay() const { return _starGrowAnimation.delay; }

private:
    void Created() override { _originScale = transform().localScale(); }
    Task<> burst();
    Maybe<Image> _highlightedImage;
    Ref<SceneObject> _burstParticle;
    Ref<Toggle> _toggle;
    AnimationSettingsFloat _starGrowAnimation;
    FIELDS(_highlightedImage, _burstParticle, _toggle, _starGrowAnimation)
    vec3 _originScale{1};
};

/// Gives a toggle the pictures of its states in the player's language.
class ToggleLocalizer : public Component {
    Task<> Start() override;
    void Enabled() override { HandleLocaleChanged(nullptr); }
    void HandleLocaleChanged(Ref<localization::Locale>);
    localization::LocalizedSprite _enabledSprite, _disabledSprite;
    FIELDS(_enabledSprite, _disabledSprite)
};

}
