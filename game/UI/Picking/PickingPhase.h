#pragma once

#include "game/Core/Audio/AudioController.h"
#include "game/Core/Input/InputSubsystem.h"
#include "game/Kit/FadeTransition.h"
#include "game/Kit/Sides/PlayerPortrait.h"
#include "game/UI/Picking/LayoutPreview.h"
#include "game/UI/Picking/PickedPreview.h"
#include "game/UI/Picking/PickingArmory.h"
#include "game/UI/Picking/PickingSlots.h"
#include "game/UI/Picking/PickingStatus.h"

namespace tindlewick::picking {

/// How much ancient power one side has picked, out of what its rank allows.
class AncientPowerPreview : public hud::MatchWidget {
public:
    std::string FormatText() const;

private:
    void Follow(match::EventBus& events) override;
    Ref<Text> _text;
    bool _isPlayer = true;
    Color _playerColor, _opponentColor;
    FIELDS(_text, _isPlayer, _playerColor, _opponentColor)
};

/// The screen on which both sides choose their squads in turn. It changes nothing by itself: a press asks the match,
/// and the answer fills the slots.
class PickingPhase : public hud::MatchWidget {
public:
    Task<> Show();
    Task<> Hide(int countdown);    ///< after that many seconds
    void Refresh();                ///< after a break: all of it
    PickingArmory& armory() const { return *_armory; }
    PickingStatus& status() const { return *_status; }

private:
    void Follow(match::EventBus& events) override;
    void LateUpdate() override;
    void Init();
    void showTurn();
    void HandlePickingUpdate();
    Task<> HandleTurnChanged();
    Task<> HandleArmoryHeroClicked(wire::GameplayPawn pawn);
    Task<> HandleSlotClicked(Ref<PickingSlot> slot);
    Task<> HandleSlotLongClicked(Ref<PickingSlot> slot);
    Task<> OpenPreview(Ref<PickingSlot> slot);
    bool isPreviewing() const { return _pickedPreview->isVisible() || _closingPreview; }
    Task<> HandleClickOrTap();

    Ref<hud::PlayerPortrait> _playerPortrait, _opponentPortrait;
    Ref<Rect> _field, _map;    // all that lies above the buttons, and in it where they will meet
    Ref<Text> _playerName, _opponentName;
    Ref<PickingSlots> _playerSlots, _opponentSlots;
    Ref<LayoutPreview> _layoutPreview;
    Ref<OpacityGroup> _ribbon;    // only the side on turn may use it
    Ref<PickingArmory> _armory;
    Ref<PickingStatus> _status;
    Asset<input::InputSubsystem> _inputSubsystem;
    Ref<PickedPreview> _pickedPreview;
    Asset<audio::SoundEffect> _pickSound, _unpickSound;
    Ref<kit::FadeTransition> _inTransition, _outTransition;
    float _previewCloseCooldown = 1;    // seconds
    FIELDS(_playerPortrait, _opponentPortrait, _field, _map, _playerName, _opponentName, _playerSlots, _opponentSlots,
           _layoutPreview, _ribbon, _armory, _status, _inputSubsystem, _pickedPreview, _pickSound, _unpickSound,
           _inTransition, _outTransition, _previewCloseCooldown)
    std::vector<Guid> _asked;    // picks on their way
    Ref<PickingSlot> _previewSlot;
    Busy _openingPreview, _closingPreview;
    double _lastPreviewOpenTime = -1e9;    // by a long press
};

}
