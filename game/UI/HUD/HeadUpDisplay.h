#pragma once

#include "engine/widgets/Layout.h"
#include "game/UI/HUD/Armory/ArmoryDisplay.h"
#include "game/UI/HUD/GuideDisplay.h"
#include "game/UI/HUD/Pawns/PawnDisplay.h"
#include "game/UI/HUD/Players/FlameBalance.h"
#include "game/UI/HUD/Players/PlayerDisplay.h"
#include "game/UI/HUD/Turn/TurnDisplay.h"
#include "game/UI/HUD/TurnNotice.h"

namespace tindlewick::picking {
class PickingPhase;
}
namespace tindlewick::results {
class MatchSummaryController;
}

namespace tindlewick::hud {

/// What the player sees around the board. It brings and hides its panels as the match goes on; the course of the match
/// asks it for the picking screen. Reach it by MatchSubsystem::gameplay().HUD.
class HeadUpDisplay : public MatchWidget {
public:
    Task<> Introduce();                                     ///< both commanders, until the match has begun
    Task<> BeginPicking();                                  ///< or brings the picking screen up to date
    Task<> EndPicking(int countdown);                       ///< seconds that the screen counts before it goes
    Task<> WaitForTurnNotice();                             ///< until none is shown
    int announcedTurn() const { return _announcedTurn; }    ///< the last one whose notice has gone
    void OpenSettings();
    void Surrender();    ///< asks first

    picking::PickingPhase* picking() const { return _picking.get(); }
    TurnNotice& notice() const { return *_turnNotice; }
    ArmoryDisplay& armory() const { return *_armoryDisplay; }
    TurnDisplay& turn() const { return *_turnDisplay; }
    PlayerDisplay& player() const { return *_leftPlayerDisplay; }
    PlayerDisplay& opponent() const { return *_rightPlayerDisplay; }
    PawnDisplay& selectedPawn() const { return *_leftPawnDisplay; }
    PawnDisplay& targetedPawn() const { return *_rightPawnDisplay; }

    Event<> OnTurnNoticeShown, OnTurnNoticeHidden, OnSettingsOpened, OnSettingsClosed;

private:
    Task<> Start() override;
    void Follow(match::EventBus& events) override;
    void LateUpdate() override;
    void makeRoom();
    Task<> HandleTurnChanged();
    Task<> announce();
    void showPlacing();
    Task<> leave();    ///< the screen, all at once
    Task<> show(Ref<PawnDisplay> display, Ref<entities::Pawn> pawn);
    Task<> hide(Ref<entities::Pawn> pawn);    ///< wherever that pawn is shown
    Task<> HandlePawnSelected(Ref<entities::Pawn> pawn);
    Task<> HandlePawnTargeted(Ref<entities::Pawn> pawn);
    Task<> HandlePawnDeselected(Ref<entities::Pawn> pawn);
    Task<> HandlePawnUntargeted(Ref<entities::Pawn> pawn);
    Task<> HandleMatchEnded(wire::MatchResultResponse response);
    Task<> HandleResultUpdated(wire::MatchResultResponse response);

    Asset<input::InputSubsystem> _inputSubsystem;
    Ref<PlayerDisplay> _leftPlayerDisplay, _rightPlayerDisplay;
    Ref<ArmoryDisplay> _armoryDisplay;
    Ref<PawnDisplay> _leftPawnDisplay, _rightPawnDisplay;
    Ref<TurnDisplay> _turnDisplay;
    Ref<TurnNotice> _turnNotice;
    Ref<Panel> _settings;
    Ref<Grid> _buttons;    // at the edge
    Ref<SceneObject> _opponentsUnits;
    float _lowScreen = 1180;
    vec2 _belowOpponent{0}, _besideOpponent{0};
    float _lastFall = 1.2f;    // seconds in which the last one is seen to fall
    Ref<FlameBalance> _flames;
    Ref<GuideDisplay> _guideDisplay;
    Asset<SceneObject> _versusPrefab, _settingsPrefab, _pickingPhasePrefab, _matchResultPrefab;
    FIELDS(_inputSubsystem, _leftPlayerDisplay, _rightPlayerDisplay, _armoryDisplay, _leftPawnDisplay,
           _rightPawnDisplay, _turnDisplay, _turnNotice, _settings, _buttons, _opponentsUnits, _lowScreen,
           _belowOpponent, _besideOpponent, _lastFall, _flames, _guideDisplay, _versusPrefab, _settingsPrefab,
           _pickingPhasePrefab, _matchResultPrefab)
    OPERATIONS(OpenSettings, Surrender)

    Ref<picking::PickingPhase> _picking;
    Ref<results::MatchSummaryController> _matchResultController;
    bool _matchEndedHandled = false, _isLow = false;
    Latest _notice;
    Busy _noticing;
    int _announcedTurn = -1;
    std::optional<Ref<match::Match>> _followed;
};

}
