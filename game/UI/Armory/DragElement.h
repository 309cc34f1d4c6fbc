#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/ScrollView.h"
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Audio/SoundEffect.h"
#include "game/Kit/Heroes/HeroDisplayController.h"
#include "game/Kit/Platforms.h"

// Cards of an army that can be carried from place to place. Below the army's controller lie drop zones; each holds one
// container of cards, which says whether it takes another one.
namespace tindlewick::armory {

/// The main army takes everybody: whether it is too large, the server tells.
class ArmoryDragParentCore : public kit::DragElementParentContainer {
public:
    bool IsAvailable() const override { return true; }
};

class ArmoryDragParentSupport : public kit::DragElementParentContainer {
public:
    bool IsAvailable() const override { return !_armorySubsystem->IsSupportFull(); }

private:
    Asset<ArmorySubsystem> _armorySubsystem;
    FIELDS(_armorySubsystem)
};

/// Says which part of the army the cards below it belong to.
class ArmoryGridContainer : public Component {
public:
    bool IsCore() const { return _isCore; }

private:
    bool _isCore = true;
    FIELDS(_isCore)
};

/// Where cards can be put down: as large as what it holds.
class DropZone : public Component {};

class ArmoryArmyController;
class ArmoryTabController;

/// On a card: held for a moment it lifts, and a picture of it follows the finger. The card itself fades and goes
/// ahead to where it would land. A short tap stays a tap, and a quick move scrolls the list.
class DragElement : public Component,
                    public PointerDownHandler,
                    public PointerMoveHandler,
                    public PointerUpHandler,
                    public BeginDragHandler,
                    public DragHandler,
                    public EndDragHandler {
public:
    void SetEnabled(bool isEnabled) { setEnabled(isEnabled); }
    bool isDragging() const { return _isDragging; }
    Event<> OnStartDrag, OnDrop;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerMove(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent&) override {}    // it was put down when the finger left the screen

private:
    void Created() override;
    void Update() override;
    void Disabled() override;
    void Lift();
    void Carry(vec2 position);
    void CarryTo(ArmoryArmyController& army, ArmoryTabController& tabs, vec2 position);
    void PutDown();
    void StopHolding();
    void Scroll();

    Ref<OpacityGroup> _canvasGroup;
    Maybe<Image> _loadingCircle;    // fills while the card is held
    Asset<audio::SoundEffect> _liftSound, _dropSound;
    float _scrollSpeed = 1, _holdDelay = 0.3f, _holdDuration = 0.3f;
    FIELDS(_canvasGroup, _loadingCircle, _liftSound, _dropSound, _scrollSpeed, _holdDelay, _holdDuration)

    Ref<ScrollView> _scrollRect;
    Ref<Rect> _draggedCopy;
    vec2 _initialPointerPosition{0}, _pointerPosition{0};
    double _holdStartTime = 0;
    bool _isHolding = false, _isDragging = false;
};

}
