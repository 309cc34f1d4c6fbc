/*
 * Keeps an item's card together with the burst that surrounds its turning. An owner places the
 * card, calls Setup and then Appear; after that the hover tasks and Reveal react to whoever points
 * at it or picks it, and Disappear ends it. The tasks share the resting pose, the item and four
 * flags. Members named in FIELDS are used by the methods but not assigned by them, while those
 * below the list are the card's running state.
 */
#pragma once

#include "engine/graphics/ParticleSystem.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Image.h"
#include "game/Board/Effects/VisualEffect.h"
#include "game/Core/Audio/SoundEffect.h"
#include "game/Kit/Items/ItemEquipmentController.h"
#include "game/UI/Chests/Pace.h"
#include "game/UI/Chests/StageLight.h"

namespace tindlewick::chests {

using items::Rarity;

/// A finger can't point at a card before it touches it: there the glow tells at once what lies under it.
bool IsMobile();

/// What bursts around a card that turns, in the colours of its rarity.
class ClaimableItemRevealEffect : public Component {
public:
    // Called by Reveal on the instance it has just spawned; a rarity missing from one of the maps
    // leaves that system's colours unchanged.
    void Colorize(Rarity rarity);

private:
    Ref<ParticleSystem> _main, _spikes, _glow;
    Map<Rarity, Gradient> _mainRarityGradients, _spikesRarityGradients, _glowRarityGradients;
    FIELDS(_main, _spikes, _glow, _mainRarityGradients, _spikesRarityGradients, _glowRarityGradients)
};

/// An item that has come out of a chest: a card with two faces that stands in space, face down until somebody turns it.
class ClaimableItem : public Component {
public:
    void Setup(items::Item item);
    const items::Item& item() const { return _item; }
    bool IsRevealed() const { return _isRevealed; }    ///< or just about to be
    // True once the turn has ended, so later than IsRevealed.
    bool IsFaceUp() const { return _isFaceUp; }
    bool IsHovering() const { return _isHovering; }
    Event<> OnRevealed;

    Task<> Appear();
    // Does nothing until Appear has finished growing the card, nor while it is hovering already.
    Task<> StartHover();
    Task<> StopHover();
    // Turns the card once; a further call returns at once, even while the first is still turning
    // it.
    Task<> Reveal();
    Task<> Disappear();

    static Pin<items::ItemView> GetItemView(items::Item item);

private:
    using Sound = Asset<audio::SoundEffectDefinition>;
    using Effect = effects::VisualEffectDefinition;

    void Created() override;
    void LateUpdate() override;
    Rarity rarity() const { return GetRarity(_item.itemType.identifier.type); }
    bool isGold() const { return _item.nftItem.isGold(); }
    // Decides on the larger swell, the held and flaring stage light, and the special burst.
    bool isPrecious() const { return isGold() || rarity() == Rarity::Legendary; }
    void Colorize(Rarity rarity);
    // Restarts the glow in both cases; false brings back the lifetime saved in Created.
    void SteadyGlow(bool active);
    void showRest();
    void showSide();
    // Stops whatever tween runs on the card before it starts the new one.
    Tween moveTo(vec3 place);

    Ref<Canvas> _backCanvas, _frontCanvas;
    Ref<OpacityGroup> _backCanvasGroup, _frontCanvasGroup;
    Ref<SceneObject> _tradableEdge;    // on the back of what can be sold
    Ref<items::ItemEquipmentController> _frontItem;
    Ref<Image> _flash;
    Ref<ParticleSystem> _glowParticleSystem, _glowSparksParticleSystem;
    Gradient _goldGlowSparksGradient;
    Map<Rarity, Gradient> _rarityGlowGradients, _rarityGlowSparksGradients;
    // The final scale is also the base on which the swell of the turn is multiplied.
    float _appearFinalScale = 1, _appearDuration = 0.5f, _appearCanvasFadeDuration = 0.25f;
    Ease _appearEasing = Ease::Linear, _appearCanvasFadeEasing = Ease::Linear;
    float _hoverOffset = 0.1f, _hoverInOutDuration = 0.25f;
    Ease _hoverInOutEasing = Ease::Linear;
    // The delay counts from the start of the turn: 0.1 of 0.25 lets the burst begin before the
    // card stands edge-on, if the easing is linear.
    float _revealDuration = 0.25f, _revealEffectScale = 0.75f, _revealEffectOffset = 0.1f, _revealEffectDelay = 0.1f;
    Ease _revealEasing = Ease::Linear;
    float _revealSwell = 0.12f, _preciousSwell = 0.3f;    // how much larger it gets while it turns
    Effect _revealEffect, _preciousRevealEffect, _disappearVisualEffect;
    // The percentage is a share from 0 to 1 of the duration, not of a hundred.
    float _disappearEffectScale = 0.5f, _disappearEffectTimePercentage = 0.5f, _disappearDuration = 0.25f;
    Ease _disappearEasing = Ease::Linear, _disappearCanvasFadeEasing = Ease::Linear;
    Sound _turnSound, _goldSound;
    // A rarity without an entry, or with an empty one, turns without this sound.
    Map<Rarity, Sound> _raritySounds;
    FIELDS(_backCanvas, _frontCanvas, _backCanvasGroup, _frontCanvasGroup, _tradableEdge, _frontItem, _flash,
           _glowParticleSystem, _glowSparksParticleSystem, _goldGlowSparksGradient, _rarityGlowGradients,
           _rarityGlowSparksGradients, _appearFinalScale, _appearDuration, _appearCanvasFadeDuration, _appearEasing,
           _appearCanvasFadeEasing, _hoverOffset, _hoverInOutDuration, _hoverInOutEasing, _revealDuration,
           _revealEffectScale, _revealEffectOffset, _revealEffectDelay, _revealEasing, _revealSwell, _preciousSwell,
           _revealEffect, _preciousRevealEffect, _disappearVisualEffect, _disappearEffectScale,
           _disappearEffectTimePercentage, _disappearDuration, _disappearEasing, _disappearCanvasFadeEasing, _turnSound,
           _goldSound, _raritySounds)

    items::Item _item;
    Ref<Pace> _pace;
    Ref<StageLight> _light;
    // The resting pose, taken in Setup; hovering returns to it and the half turn starts from it.
    vec3 _initialPosition{0};
    quat _initialRotation{1, 0, 0, 0};
    Range _initialGlowLifetime;
    // _isRevealed is set when the turn is asked for, _isFaceUp when it is done.
    bool _isRevealed = false, _isFaceUp = false, _isHovering = false, _didAppear = false;
};

}
