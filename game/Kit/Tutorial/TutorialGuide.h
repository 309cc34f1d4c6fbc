#pragma once

#include "engine/widgets/Image.h"
#include "game/Kit/Tutorial/TutorialPopover.h"

namespace tindlewick::tutorial {

/// A hand asks the player to click, an eye to look: then what it says has a button.
ENUM(GuideType, std::int32_t, Click = 0, Show)

/// Points at what a step is about, and carries the text that explains it. Places are pixels of the window.
class TutorialGuide : public Component {
public:
    bool IsVisible = false;
    bool IsPulsing = false;             ///< by itself, while it is visible and stands still
    bool IsHandAbove = false;           ///< of the place where it points, if there is room
    std::function<bool()> HasAnswer;    ///< where it points at what isn't on the interface: whether that was pressed
    bool IsMoving() const { return bool(_moving); }
    vec2 StartingPosition{0};
    GuideType CurrentType() const { return _type; }

    Task<> Show(bool instant = false);
    Task<> Hide(bool instant = false, bool resetPopover = true);
    Task<> ChangeType(GuideType type, bool instant = false);

    /// False when it is on its way to another place: that goes on. What names a place is asked again when the window
    /// gets another shape.
    using Place = std::function<vec2()>;
    Task<bool> MoveTo(Place place, std::optional<float> duration = {}, std::optional<Ease> easing = {});
    Task<bool> MoveTo(vec2 screenPosition, std::optional<float> duration = {}, std::optional<Ease> easing = {}) {
        return MoveTo(Place([=] { return screenPosition; }), duration, easing);
    }
    /// From its middle; the offset is measured in sizes of the element, at most two.
    Task<bool> MoveTo(Ref<Rect> element, vec2 offset = vec2(0), std::optional<float> duration = {},
                      std::optional<Ease> easing = {});
    /// Beside what is to be pressed: the ring lies on its edge, and the hand covers none of its words. What is said
    /// about it follows there.
    Task<bool> PointAt(Ref<Rect> element, Position speech, std::optional<float> duration = {});
    Task<> Pulse();
    /// Whoever presses elsewhere is shown, and told in a word, where it goes on.
    Task<> Beckon();
    void Follow();    ///< to where its place is now

    Task<> ShowPopover(Speech speech);    ///< with a button when it is an eye; then until that is pressed
    Task<> HidePopover();

private:
    void Created() override;
    Task<> Start() override;
    void LateUpdate() override;
    void showType();
    void turnHand();    ///< to the side where the screen has room for it
    Task<> fadeRipple(Ref<SceneObject> ripple);
    Image& active() const { return _type == GuideType::Show ? *_eye : *_hand; }
    Rect& rect() const { return *find<Rect>(); }

    Ref<OpacityGroup> _group;
    Ref<Image> _hand, _eye;
    Maybe<Rect> _side;            // of the spot; the hand lies on it
    Maybe<OpacityGroup> _call;    // what it says then, on the other side of the spot
    Ref<TutorialPopover> _popover;
    Ref<OpacityGroup> _ripple;    // hidden; each pulse spreads a copy of it
    GuideType _type = GuideType::Click;
    bool _hideOnStart = false, _pulseOnStart = true;
    float _pulseInterval = 1, _pulseScale = 0.8f, _pulseDuration = 0.25f, _rippleDuration = 0.6f, _rippleSize = 2;
    float _handReach = 116;    // from the spot to its far edge
    float _inside = 10;        // of what it lies beside
    float _callDistance = 44, _callDuration = 1.2f;
    float _defaultMoveDuration = 0.5f, _fadeDuration = 0.5f;
    Ease _pulseStartEasing = Ease::Linear, _pulseEndEasing = Ease::Linear, _defaultMoveEasing = Ease::Linear,
         _fadeEasing = Ease::Linear;
    FIELDS(_group, _hand, _eye, _side, _call, _popover, _ripple, _type, _hideOnStart, _pulseOnStart, _pulseInterval,
           _pulseScale, _pulseDuration, _rippleDuration, _rippleSize, _handReach, _inside, _callDistance, _callDuration,
           _defaultMoveDuration, _fadeDuration, _pulseStartEasing, _pulseEndEasing, _defaultMoveEasing, _fadeEasing)

    Place _place;
    Busy _moving, _changing, _calling;
    bool _isHandLeft = false;
    float _timer = 0;
};

}
