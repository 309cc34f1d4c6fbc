#pragma once

#include "game/UI/Chests/ClaimChestSequence.h"

namespace tindlewick::chests {

/// Lifts the card under the mouse and turns the one that is clicked. A finger does both in one tap, and a double tap
/// turns all that are left.
class ClaimChestInputController : public Component {
public:
    Task<> HandleClickOrTap();
    Task<> RevealAll();
    ClaimableItem* GetTapItem() const;    ///< the card under the pointer

private:
    Task<> Start() override;
    void Update() override;
    Task<> Tap(Ref<ClaimableItem> card);
    bool isSecondTap();

    Asset<input::InputSubsystem> _inputSubsystem;
    Ref<ClaimChestSequenceController> _sequenceController;
    float _afterStartHoverDelay = 0.05f, _afterRevealDelay = 0.1f, _afterStopHoverDelay = 0, _betweenRevealDelay = 0.1f;
    float _betweenTaps = 0.9f;
    FIELDS(_inputSubsystem, _sequenceController, _afterStartHoverDelay, _afterRevealDelay, _afterStopHoverDelay,
           _betweenRevealDelay, _betweenTaps)
    Ref<ClaimableItem> _hoveredItem;
    Busy _revealing;
    struct {
        vec2 place{0};
        double time = -1;
    } _tapped;
};

}
