#pragma once

#include "game/Core/Audio/AudioController.h"
#include "game/Kit/Sequence.h"
#include "game/Kit/Standing/RankWay.h"
#include "game/UI/MatchResult/MatchGains.h"
#include "game/UI/MatchResult/MatchResultContent.h"
#include "game/UI/MatchResult/WayHome.h"

namespace tindlewick::results {

/// Why a match ended, as each side is told.
class MatchResultReasonLocalizationConfig : public SingleAsset {
public:
    std::string GetText(wire::MatchResultReason reason, wire::MatchResultType resultType) const;

private:
    using Texts = Map<wire::MatchResultReason, LocalizedString>;
    Texts _matchResultReasonsWin, _matchResultReasonsLose, _matchResultReasonsDraw;
    FIELDS(_matchResultReasonsWin, _matchResultReasonsLose, _matchResultReasonsDraw)
};

/// A picture with a variant for those who have won.
class MatchResultElement : public Component {
public:
    void Init(wire::MatchResultType result);

private:
    Sprite _winSprite, _loseSprite;
    FIELDS(_winSprite, _loseSprite)
};

/// The banner: the commander, the flags that unroll, and the outcome.
class MatchResultStep1Controller : public kit::UISequenceStep {
public:
    void Init(wire::MatchResultType result);
    void End() override;

private:
    Task<> Start() override;
    Ref<Rect> _commanderPortrait, _decoration, _resultPlate;
    std::vector<Ref<Rect>> _flags;
    Ref<SceneObject> _particles;
    Ref<kit::PulseAnimator> _pulseAnimator;
    kit::AnimationSettingsFloat _startupInAnimation, _startupOutAnimation, _decorationAnimation, _flagsAnimation;
    FIELDS(_commanderPortrait, _decoration, _resultPlate, _flags, _particles, _pulseAnimator, _startupInAnimation,
           _startupOutAnimation, _decorationAnimation, _flagsAnimation)
    bool _isWon = false;
};

/// The pages. They lead out of the result by themselves; a tap only hurries what moves.
class MatchResultStep2Controller : public kit::UISequenceStep {
public:
    void Init(const wire::MatchResultResponse& result) { _matchResultContentController->Init(result); }
    void HandleMatchResultUpdated(const wire::MatchResultResponse& result) {
        _matchResultContentController->HandleMatchResultUpdated(result);
    }
    void Show() override;
    void Skip() override { _matchResultContentController->Tap(); }
    void LeaveOut() { _matchResultContentController->LeaveOut(); }

private:
    Asset<match::MatchSubsystem> _matchSubsystem;
    Ref<MatchResultContentController> _matchResultContentController;
    FIELDS(_matchSubsystem, _matchResultContentController)
};

/// What stands over the board when a match has ended, up to the way back to the hub.
class MatchSummaryController : public hud::MatchWidget {
public:
    void Init(const wire::MatchResultResponse& matchResult);
    void FireMatchResultUpdated(const wire::MatchResultResponse& response);
    void GoHome();    ///< past all that only tells more
    Event<wire::MatchResultResponse> onMatchResultUpdated;

private:
    Task<> Start() override { return {}; }
    void showGains(const wire::PlayerMatchResult& own);
    void showPlayer(bool isWon);
    std::string reasonOf(const wire::MatchResultResponse& matchResult, wire::MatchResultType type) const;
    void showLesson(const wire::MatchResultResponse& matchResult);    ///< what would have helped
    Task<> addStars(int won);

    Asset<MatchResultReasonLocalizationConfig> _reasonConfig;
    Asset<standing::CommanderConfig> _commanderConfig;
    Asset<standing::RanksConfig> _ranksConfig;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Ref<MatchResultStep1Controller> _step1Controller;
    Ref<MatchResultStep2Controller> _step2Controller;
    Ref<kit::UISequence> _uiSequence;
    Ref<Text> _titleText, _titleReasonText, _rankText, _rankGoldMultiplier;
    Ref<SceneObject> _plainCoins;    // their name, where no rank adds to them
    Ref<Text> _lesson, _continueText;
    LocalizedString _lessonFlames, _lessonTogether, _lessonPower, _toTheHeroes, _toTheLoot;
    LocalizedString _close;
    float _muchPower = 0.1f;    // of an army's: so much more decides a match
    Ref<Image> _commanderImage, _commanderBackground;
    std::vector<Ref<Image>> _commanderFlags;
    Ref<standing::RankIcon> _rankIcon;
    Ref<standing::RankStarController> _rankStars;
    Ref<standing::RankWay> _way;
    Ref<MatchGains> _gains;
    Ref<WayHome> _wayHome;
    int _starDelay = 800;                // milliseconds
    Ref<SceneObject> _petals, _ashes;    // what falls after a victory, and after a defeat
    Asset<audio::SoundEffect> _winFanfare, _loseFanfare;
    LocalizedString _winHeaderText, _loseHeaderText, _drawHeaderText;
    LocalizedString _skippedHeaderText, _skippedText;    // of the lessons, which nobody has won
    Color _winColor, _loseColor;
    Color _loseTint;                           // over the commander and all that is his
    float _blur = 14, _blurDuration = 0.5f;    // of the battle behind it
    FIELDS(onMatchResultUpdated, _lesson, _continueText, _lessonFlames, _lessonTogether, _lessonPower, _toTheHeroes,
           _toTheLoot, _close, _muchPower, _reasonConfig, _commanderConfig, _ranksConfig, _configSubsystem,
           _step1Controller, _step2Controller, _uiSequence, _titleText, _titleReasonText, _rankText,
           _rankGoldMultiplier, _plainCoins, _wayHome, _commanderImage, _commanderBackground, _commanderFlags,
           _rankIcon, _rankStars, _way, _gains, _starDelay, _petals, _ashes, _winFanfare, _loseFanfare, _winHeaderText,
           _loseHeaderText, _drawHeaderText, _skippedHeaderText, _skippedText, _winColor, _loseColor, _loseTint, _blur,
           _blurDuration)
};

}
