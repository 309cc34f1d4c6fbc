#pragma once

#include "engine/widgets/Image.h"
#include "game/Core/Appearances/ItemsConfig.h"
#include "game/Core/Audio/SoundEffect.h"

namespace tindlewick::forge {

/// On it lies whatever is worked on. It shines below that, and flares up when the work is done.
class ForgeAnvil : public Component {
public:
    void Lay(const std::optional<items::Item>& thing);        ///< without one, its place glows
    void Suggest(const std::optional<items::Item>& thing);    ///< it is only seen faintly there
    Task<> Bring(Ref<Rect> thing, Ref<Rect> place);           ///< what it looks like flies there
    void Strike(Rect& place);
    void Celebrate();    ///< what lies there is better now
    void SetWorking(bool isWorking) { SetActiveSafe(_work, isWorking); }
    Rect& thing() const { return *_thing->find<Rect>(); }

private:
    void Created() override;
    void Link(vec2 thing);
    Asset<appearances::ItemsConfig> _itemsConfig;
    Ref<Image> _glow, _thing, _light;    // the last shines as rare as the thing is
    Ref<Image> _blade;                   // what is long lies there
    Ref<SceneObject> _shadow, _firelight, _work, _deed;
    std::vector<Ref<Rect>> _links;           // from the thing to what belongs to it
    vec2 _linked{0}, _linkedLong{0};         // where they begin, hidden by whatever lies there
    Map<items::Category, float> _lowered;    // so that it stands on the anvil
    Asset<SceneObject> _sparks;
    Asset<audio::SoundEffect> _bringSound, _strikeSound, _deedSound;
    FIELDS(_itemsConfig, _glow, _thing, _blade, _light, _shadow, _firelight, _work, _deed, _links, _linked, _linkedLong,
           _lowered, _sparks, _bringSound, _strikeSound, _deedSound)
    float _rest = 1;    // how much it glows in between
    vec2 _place{0};
};

}
