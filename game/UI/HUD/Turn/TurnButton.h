#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Core/Input/InputSubsystem.h"
#include "game/Core/Match/Match.h"
#include "game/Kit/Sides/MatchWidget.h"

namespace tindlewick::hud {

/// Of the button's plate and face, and of what fills them while it waits for the second press. The highlighted ones
/// belong to the pulse that warns of the time.
struct TurnButtonColors {
    Color background, backgroundHighlight, backgroundFill, backgroundFillHighlight;
    Color foreground, foregroundHighlight, foregroundFill, foregroundFillHighlight;
    Color text, filledText;    ///< plain, and on what fills
    FIELDS(background, backgroundHighlight, backgroundFill, backgroundFillHighlight, foreground, foregroundHighlight,
           foregroundFill, foregroundFillHighlight, text, filledText)
};

/// Ends the turn in two presses: the first arms it, a tap anywhere else disarms it again. One is enough once nothing
/// else is left to do, except right after a deed that was set going at the same place.
class TurnButton : public MatchWidget {
public:
    void SetEnabled(bool value);
    void Press() { press().forget(); }
    void StartPulse();    ///< time runs out
    void StopPulse(bool instant);
    void StartGlow(bool withHighlight);    ///< nothing else is left to do
    void StopGlow(bool instant);
    bool isEnabled() const { return _isEnabled; }
    bool isArmed() const { return _needsConformation; }
    bool isHighlighted() const { return _isHighlighted; }
    bool isGlowing() const { return _isGlowing; }
    const LocalizedString& GetText() const;
    const TurnButtonColors& GetColors() const;
    Event<> onClicked;
    std::function<bool()> isAsking;    ///< whether something may have been forgotten; always, unless it says no

private:
    Task<> Start() override;
    void Follow(match::EventBus& events) override;
    Task<> restyle();
    Task<> press();
    Task<> pulse();
    Task<> glow();
    void HandleClickOrTap();
    bool isUnderPointer() const;
    void StartConformation();
    void StopConformation();
    void ResetFills();
    Tween scaleTo(float scale, float seconds);
    Tween Colorize(const TurnButtonColors& colors, float seconds, Ease easing, bool highlight);
    std::array<Image*, 4> fills() const;

    Asset<input::InputSubsystem> _inputSubsystem;
    Ref<Image> _glow, _background, _backgroundFillLeft, _backgroundFillRight;
    Ref<Image> _foreground, _foregroundFillLeft, _foregroundFillRight;
    Ref<Image> _disabledPlate;    // over all of them: whatever can't be pressed looks like this
    Ref<Text> _text;
    Map<wire::MatchPhase, TurnButtonColors> _phaseColors;
    TurnButtonColors _playerDisabledColors, _opponentDisabledColors;
    std::optional<TurnButtonColors> _glowingColors;    // in place of its phase's
    float _defaultScale = 1, _disabledScale = 0.9f, _conformationScale = 1.1f;
    float _fillDuration = 0.25f, _scaleDuration = 0.25f;
    float _secondThought = 0.25f;     // until it can be confirmed: nobody does so by a double tap
    float _whileMoreIsLeft = 0.5f;    // the same, since the last press, while somebody could still do something
    float _afterDeed = 1.1f;          // until one press is enough
    float _glowTargetAlpha = 0.5f, _glowDuration = 0.25f;
    float _highlightScale = 1.1f, _highlightDuration = 0;
    float _highlightShakeStrength = 2.5f, _highlightShakeDuration = 0.5f;
    float _highlightColorizationDuration = 0.25f, _highlightColorRetentionDelay = 0.6f;
    float _defaultColorizationDuration = 0.25f, _defaultColorRetentionDelay = 0.1f;
    Ease _fillEasing = Ease::Linear, _scaleEasing = Ease::Linear, _glowEasing = Ease::Linear,
         _highlightEasing = Ease::Linear, _highlightColorizationEasing = Ease::Linear,
         _defaultColorizationEasing = Ease::Linear;
    LocalizedString _opponentTurnText, _confirmationText, _endSummoningText, _endTurnText;
    FIELDS(_inputSubsystem, _glow, _background, _backgroundFillLeft, _backgroundFillRight, _foreground,
           _foregroundFillLeft, _foregroundFillRight, _disabledPlate, _text, _phaseColors, _playerDisabledColors,
           _opponentDisabledColors, _glowingColors, _defaultScale, _disabledScale, _conformationScale, _fillDuration,
           _scaleDuration, _secondThought, _whileMoreIsLeft, _afterDeed, _glowTargetAlpha, _glowDuration,
           _highlightScale, _highlightDuration, _highlightShakeStrength, _highlightShakeDuration,
           _highlightColorizationDuration, _highlightColorRetentionDelay, _defaultColorizationDuration,
           _defaultColorRetentionDelay, _fillEasing, _scaleEasing, _glowEasing, _highlightEasing,
           _highlightColorizationEasing, _defaultColorizationEasing, _opponentTurnText, _confirmationText,
           _endSummoningText, _endTurnText, onClicked)
    OPERATIONS(Press)

    bool _isEnabled = false, _needsConformation = false, _isHighlighted = false, _isGlowing = false;
    double _armedAt = 0, _doneAt = -100;
    Busy _sending;
    Latest _restyling, _pulsing, _breathing;
};

/// Grows twice and comes back, to draw the eye.
Task<> Bounce(Ref<SceneObject> object, float to, float rest, float seconds, Ease easing);

}
