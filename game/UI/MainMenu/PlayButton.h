#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Image.h"
#include "game/Kit/Standing/Countdown.h"
#include "game/UI/MainMenu/IntervalRanks.h"

// What the hub shows of the search for a match.
namespace tindlewick::mainmenu {

/// Rises from behind the button while an opponent is looked for: how long already, and among which ranks.
class SearchMatchPlate : public Component {
public:
    Task<> Show();
    Task<> Hide();
    Event<> OnStartSearchAnimated, OnCancelSearchAnimationStarted;

private:
    void Created() override { object().setActive(false); }
    Task<> drop(Ref<OpacityGroup> text);

    Ref<OpacityGroup> _labelText, _timerText;
    float _searchMatchPlateTargetPositionY = 178, _searchMatchPlateOriginPositionY = 28;
    float _textAnimationOffsetY = -10, _animationDuration = 0.5f;
    FIELDS(OnStartSearchAnimated, OnCancelSearchAnimationStarted, _labelText, _timerText,
           _searchMatchPlateTargetPositionY, _searchMatchPlateOriginPositionY, _textAnimationOffsetY,
           _animationDuration)
    Latest _moving;
};

/// The great button with its two faces. It turns over when a search begins or ends, whoever began or ended it, and the
/// rods beside it give way.
class PlayButton : public Component {
public:
    void Init(bool searching);    ///< shows that face at once
    Task<> Turn(bool searching);
    Event<> OnAnimationEnded;

private:
    Task<> slide(float left, float right, Ease easing);
    void show();

    Ref<SceneObject> _playFace, _cancelFace;
    Ref<Rect> _leftEdge, _rightEdge;
    Ref<SearchMatchPlate> _searchMatchPlate;
    float _animationDuration = 0.2f, _edgeAnimationDuration = 1;
    float _leftEdgeOriginPositionX = 38, _leftEdgeTargetPositionX = -26, _rightEdgeOriginPositionX = -38,
          _rightEdgeTargetPositionX = 26;
    Ease _edgeEasingOut = Ease::OutExpo, _edgeEasingIn = Ease::InExpo;
    FIELDS(OnAnimationEnded, _playFace, _cancelFace, _leftEdge, _rightEdge, _searchMatchPlate, _animationDuration,
           _edgeAnimationDuration, _leftEdgeOriginPositionX, _leftEdgeTargetPositionX, _rightEdgeOriginPositionX,
           _rightEdgeTargetPositionX, _edgeEasingOut, _edgeEasingIn)
    bool _isSearching = false;
    Latest _turning;
};

/// Stands in the button's place while somebody who left a match has to wait.
class DisabledPlayButton : public Component {
public:
    void Init(UtcTime cooldown);

private:
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<standing::Countdown> _countdown;
    Ref<Text> _surrenderReason;
    Map<wire::SurrenderCooldownType, LocalizedString> _surrenderCooldownReasons;
    FIELDS(_profileSubsystem, _countdown, _surrenderReason, _surrenderCooldownReasons)
};

}
