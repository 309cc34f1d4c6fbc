#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Kit/Sides/MatchWidget.h"

namespace tindlewick::hud {

ENUM(TurnTimerMode, std::int32_t, TwoColors = 0, Gradient)

/// The gauge on the turn display: it empties as the turn runs out and refills at every turn change.
/// The match tells the time once a second; in between the gauge moves by itself.
class TurnTimer : public MatchWidget {
public:
    void ResetTimer(float share) { refill(share).forget(); }
    void FadeToWarningColor() { warn().forget(); }
    void StartBackgroundPulse();
    void StopBackgroundPulse();
    bool isHighlighted() const { return _isHighlighted; }
    float normalizedTime() const;    ///< what is left of the turn, 0 to 1

private:
    void Follow(match::EventBus& events) override;
    void LateUpdate() override;
    void HandleTimerUpdate(int time, int tick);
    void HandleTurnChanged();
    void tellSeconds(int left);
    Task<> refill(float share);
    Task<> warn();
    Task<> pulse();
    Task<> calm();

    Ref<Image> _background, _timer;
    Maybe<Text> _seconds;    // in a warning colour when few are left
    int _fewSeconds = 20;
    TurnTimerMode _mode = TurnTimerMode::TwoColors;
    Color _neutralPlayerColor, _neutralOpponentColor, _warningColor;
    float _colorFadeDuration = 1;
    Ease _colorFadeEasing = Ease::Linear;
    Gradient _gradient;
    float _resetTimerDuration = 0.25f;
    Ease _resetTimerEasing = Ease::Linear;
    Color _highlightBackgroundColor;
    Ease _highlightBackgroundEasing = Ease::Linear;
    FIELDS(_background, _timer, _seconds, _fewSeconds, _mode, _neutralPlayerColor, _neutralOpponentColor, _warningColor,
           _colorFadeDuration, _colorFadeEasing, _gradient, _resetTimerDuration, _resetTimerEasing,
           _highlightBackgroundColor, _highlightBackgroundEasing)

    int _time = 0;
    float _from = 0, _way = 1;    // to where it stands at the next second
    Color _fromColor;
    Latest _reset;
    Busy _resetting;
    bool _isHighlighted = false;
    Color _defaultBackgroundColor;
};

}
