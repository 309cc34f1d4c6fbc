#pragma once

#include "engine/widgets/Image.h"
#include "game/Core/Audio/SoundEffect.h"
#include "game/Kit/Items/ItemPools.h"
#include "game/Kit/Presses.h"

namespace tindlewick::forge {

using items::Rarity;

/// Many things become one: one after the other flies from the same place along a spiral into the result, which climbs
/// from rarity to rarity. With the last one it has reached its own. Who is switched off before that says nothing.
class MergeSpiralEffect : public Component {
public:
    void StartAnimation(items::ItemViews itemsToMerge, Rarity rarity);
    Event<> OnMerged;
    Event<Ref<items::ItemEquipmentController>> OnItemHandled;

private:
    void Enabled() override;
    void Disabled() override;
    Task<> Launch(items::ItemViews itemsToMerge);
    Task<> Fly(std::size_t index);
    void RevealNext();
    vec2 placeOf(float way) const;    // way: 0 to 1, from the spiral's outer end to its middle

    Ref<Rect> _mergeTarget, _spawnOrigin;
    float _duration = 1.5f, _gap = 0.2f, _spiralRadius = 300;
    int _spiralTurns = 2;
    Asset<SceneObject> _equipmentTemplate;
    Ref<kit::Clickable> _itemClickable;
    Ref<items::ItemEquipmentController> _resultItemController;
    Map<Rarity, Ref<SceneObject>> _particles;    // below what shines as long as that rarity is the highest
    Ref<Image> _trail;                           // drawn by a shader that knows the same curve (see Shaders/Whirl)
    Asset<audio::SoundEffect> _flightSound;
    std::vector<Asset<audio::SoundEffect>> _arrivalSounds;    // from the first arrival to the last
    Map<Rarity, Asset<audio::SoundEffect>> _raritySounds;
    FIELDS(OnMerged, OnItemHandled, _mergeTarget, _spawnOrigin, _duration, _gap, _spiralRadius, _spiralTurns,
           _equipmentTemplate, _itemClickable, _resultItemController, _particles, _trail, _flightSound, _arrivalSounds,
           _raritySounds)

    std::vector<Rarity> _resultRarities;    // still to be revealed
    std::vector<Ref<items::ItemEquipmentController>> _itemEquipmentControllers;
    std::size_t _amount = 0;
    Rarity _currentRarity{}, _outcome{};
    Pin<Material> _curve;
    Latest _launching;
};

}
