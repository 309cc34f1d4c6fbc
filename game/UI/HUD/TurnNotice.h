#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Core/Audio/AudioController.h"
#include "game/Core/Input/InputSubsystem.h"
#include "game/Kit/Sides/MatchWidget.h"

namespace tindlewick::hud {

/// Announces whose turn it is, and passes by itself. While pawns are placed a tap ends it sooner, and its title stays
/// above as a heading. In a lesson it never waits, and tells each side's placing once.
class TurnNotice : public MatchWidget {
public:
    void Init();
    void Show() { find<OpacityGroup>()->setAlpha(1); }
    void Hide() { find<OpacityGroup>()->setAlpha(0); }
    Task<> Summoning();
    Task<> Turn();
    Event<> OnSummoningNoticeCompleted, OnTurnNoticeCompleted;

private:
    void Created() override;
    void Follow(match::EventBus& events) override;
    Task<> HandleGhostsChanged();
    void sayPlacing();
    bool isTurnKnown() const;    ///< the player saw it before the connection was lost
    void resetSummoning();
    void resetTurn();
    Task<> clearHeading();
    void finishSummoning();
    void say(Text& label, const LocalizedString& own, const LocalizedString& opponent) const;

    Asset<input::InputSubsystem> _inputSubsystem;
    Ref<OpacityGroup> _summonCanvasGroup, _turnCanvasGroup;
    Ref<OpacityGroup> _key;    // to the colours on the board, while somebody is seen on a square
    Ref<Image> _background, _headingPlate, _turnTextBackdrop;
    Ref<Text> _summonText, _subText, _turnText;
    Ref<Rect> _turnTextContainer;
    Asset<audio::SoundEffect> _summonSound, _turnSound, _opponentTurnSound;
    Color _playerMainTextColor, _opponentMainTextColor, _playerTurnBackdropColor{1, 1, 1, 1},
        _opponentTurnBackdropColor{1, 1, 1, 1};
    LocalizedString _playerSummonText, _playerSummonAgainText, _playerSummonedText, _playerChosenText, _playerClickText,
        _playerReleaseText, _opponentSummonText, _playerTurnText, _opponentTurnText, _tabToContinueText,
        _clickToContinueText;
    float _patience = 3, _stillFrameDuration = 1, _backgroundFadeTarget = 0.95f, _backgroundFadeInDuration = 0.25f,
          _backgroundFadeOutDuration = 0.15f;
    float _mainTextSummoningScale = 1, _mainTextTurnScale = 1, _mainTextTopCenterScale = 0.75f,
          _mainTextTopCenterOffset = 0, _mainTextScaleDownDuration = 0.15f, _mainTextScaleUpDuration = 0.25f,
          _mainTextMoveDuration = 0.25f, _mainTextFadeOutDuration = 0.15f;
    float _mainTextScaleUpStartBackgroundFadeDurationPercentage = 0.5f,
          _subTextFadeInStartMainTextScaleUpDurationPercentage = 0.5f, _subTextFadeInDuration = 0.25f,
          _subTextFadeOutDuration = 0.15f;
    FIELDS(_inputSubsystem, _summonCanvasGroup, _turnCanvasGroup, _key, _background, _headingPlate, _turnTextBackdrop,
           _summonText, _subText, _turnText, _turnTextContainer, _summonSound, _turnSound, _opponentTurnSound,
           _playerMainTextColor, _opponentMainTextColor, _playerTurnBackdropColor, _opponentTurnBackdropColor,
           _playerSummonText, _playerSummonAgainText, _playerSummonedText, _playerChosenText, _playerClickText,
           _playerReleaseText, _opponentSummonText, _playerTurnText, _opponentTurnText, _tabToContinueText,
           _clickToContinueText, _patience, _stillFrameDuration, _backgroundFadeTarget, _backgroundFadeInDuration,
           _backgroundFadeOutDuration, _mainTextSummoningScale, _mainTextTurnScale, _mainTextTopCenterScale,
           _mainTextTopCenterOffset, _mainTextScaleDownDuration, _mainTextScaleUpDuration, _mainTextMoveDuration,
           _mainTextFadeOutDuration, _mainTextScaleUpStartBackgroundFadeDurationPercentage,
           _subTextFadeInStartMainTextScaleUpDurationPercentage, _subTextFadeInDuration, _subTextFadeOutDuration)

    vec2 _mainTextDefaultAnchoredPosition{0};
    bool _isPointed = false;                      // the chosen one can be seen on a square
    bool _isHeading = false;                      // the title of placing stays above
    std::optional<wire::GameplayPawn> _chosen;    // in the list, to be placed
};

}
