#pragma once

#include "game/Core/Input/InputSubsystem.h"
#include "game/Core/Items/ItemSubsystem.h"
#include "game/Kit/Overlays/MainMenuFunctions.h"
#include "game/Kit/Stages/Turntable.h"
#include "game/UI/Chests/ClaimableChest.h"
#include "game/UI/Chests/ClaimableItem.h"

namespace tindlewick::chests {

/// Carries a camera along its track, always towards the same point, and lets it tremble.
class CameraRig : public Component {
public:
    float position = 0;    ///< on the track, 0 to 1
    float amplitude = 0, frequency = 0;
    vec3 target{0};    ///< where it looks

private:
    void LateUpdate() override;
    Ref<Camera> _camera;
    std::vector<vec3> _track;
    FIELDS(_camera, _track, target)
};

/// What the player can do on the stage at the moment.
enum class Phase { Watching, Opening, Turning };

/// The stage on which chests are opened: one falls, waits for a tap, bursts, and what was in it comes down as cards
/// that the player turns. Whoever only looks at a chest sees it fall.
class ClaimChestSequenceController : public mainmenu::ClaimChestSequence {
public:
    void Activate() override;
    void Deactivate() override;
    void Preview(items::NftType type) override;
    void FillScreen();    ///< instead of a StageView's place

    /// Plays one chest's worth of an opening that has finished, and tells what was in it. Nothing on a dark stage.
    Task<std::vector<items::Item>> Animate(wire::PendingChest chest);
    Task<> ResetAnimation();

    const std::vector<Ref<ClaimableItem>>& Items() const { return _items; }
    Phase phase() const { return _phase; }
    int turned() const;    ///< of its cards
    Event<> OnProgress;    ///< another phase, or one more card

    vec3 ComputeItemPosition(int index, int amount) const;
    std::vector<std::pair<vec3, vec3>> ComputePaths() const;    ///< from above the picture to the circle

private:
    using Sound = Asset<audio::SoundEffectDefinition>;
    void Created() override;
    Task<> Start() override;
    bool isActive() const { return find<stages::Turntable>()->shown(); }
    Task<> fallSilently(items::NftType type);
    void showChest(items::NftType type);
    void setPhase(Phase phase);
    void HandleClickOrTap();
    void HandleChestOpenStart();
    Task<> HandleChestOpenImpact();
    Task<> Shake(float strength);
    Task<> InstantiateItems(std::vector<items::Item> items);
    Task<> FlyIn(vec3 from, vec3 to, items::Item item);
    Task<> InstantiateItem(vec3 position, items::Item item);
    void destroyItems();
    Color lightOf(const items::Item& item) const;

    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<input::InputSubsystem> _inputSubsystem;
    Map<items::NftType, Asset<SceneObject>> _chests;
    Sound _instantiateItemSoundEffect, _destroyItemsSoundEffect, _orbSoundEffect;
    Ref<CameraRig> _rig;
    float _cameraMoveInTarget = 1, _cameraMoveInDuration = 0.5f, _cameraMoveOutTarget = 1,
          _cameraMoveOutDuration = 0.5f;
    Ease _cameraMoveInEasing = Ease::Linear, _cameraMoveOutEasing = Ease::Linear;
    float _camShakeDuration = 0.25f, _camShakeStrength = 1, _camShakeIntensity = 1,
          _landingShare = 0.5f;    // of it, as the chest comes down
    float _previewAngle = 10;      // of the camera, where it shows the chest in a panel …
    vec3 _previewTarget{0};        // … and looks there
    Asset<SceneObject> _claimableItemTemplate, _itemOrbTemplate;
    float _itemCirclePlaneOffset = 2, _itemCircleStartAngleDegrees = 0, _itemCircleRadius = 0.75f;
    vec2 _itemCircleShape{1}, _itemCircleMiddle{0};    // how wide and high it is, and beside the middle of the picture
    vec2 _itemOrbOffscreenOffset{0.1f};
    float _itemOrbMoveDuration = 0.75f, _itemOrbDestroyDelay = 0.3f, _itemOrbGap = 0, _bestGap = 0.25f;
    Ease _itemOrbMoveEasing = Ease::Linear;
    Map<items::Rarity, Color> _rarityLights;
    Color _goldLight;
    Map<int, int> _paths;    // from a place above the picture to one of the circle, in the order of their cards
    effects::VisualEffectDefinition _itemSpawnEffect;
    int _itemAmount = 5;
    FIELDS(_itemSubsystem, _inputSubsystem, _chests, _instantiateItemSoundEffect, _destroyItemsSoundEffect,
           _orbSoundEffect, _rig, _cameraMoveInTarget, _cameraMoveInDuration, _cameraMoveOutTarget,
           _cameraMoveOutDuration, _cameraMoveInEasing, _cameraMoveOutEasing, _camShakeDuration, _camShakeStrength,
           _camShakeIntensity, _landingShare, _previewAngle, _previewTarget, _claimableItemTemplate, _itemOrbTemplate,
           _itemCirclePlaneOffset, _itemCircleStartAngleDegrees, _itemCircleRadius, _itemCircleShape, _itemCircleMiddle,
           _itemOrbOffscreenOffset, _itemOrbMoveDuration, _itemOrbDestroyDelay, _itemOrbGap, _bestGap,
           _itemOrbMoveEasing, _rarityLights, _goldLight, _paths, _itemSpawnEffect, _itemAmount)

    stages::Turntable& turntable() const { return *find<stages::Turntable>(); }
    std::vector<Ref<ClaimableItem>> _items;
    Ref<BasicClaimableChest> _chest;
    items::NftType _chestType{};
    Phase _phase = Phase::Watching;
    float _angle = 0;
    vec3 _target{0};
    Promise<> _tapped;
    Latest _playing;
};

}
