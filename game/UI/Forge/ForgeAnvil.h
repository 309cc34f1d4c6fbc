#pragma once

#include "engine/widgets/Image.h"
#include "game/Core/Audio/SoundEffect.h"

namespace tindlewick::forge {

/// What shines below whatever is worked on, and flares up when that is done.
class ForgeAnvil : public Component {
public:
    Task<> Bring(Ref<Rect> thing, Ref<Rect> socket);    ///< what it looks like flies there
    void Strike(Rect& socket);

private:
    void Created() override;
    Ref<Image> _glow;
    Asset<SceneObject> _sparks;
    Asset<audio::SoundEffect> _bringSound, _strikeSound;
    FIELDS(_glow, _sparks, _bringSound, _strikeSound)
    float _rest = 1;    // how much it glows in between
};

}
