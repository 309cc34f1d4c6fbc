#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Text.h"

namespace tindlewick::tutorial {

/// Where the speech stands, seen from the pointer; or at an edge of the screen, where it hides nothing of the board.
ENUM(Position, std::int32_t, TopLeft = 0, TopCenter, TopRight, MiddleLeft, MiddleRight, BottomLeft, BottomCenter,
     BottomRight, LeftEdge, RightEdge)

/// A named place in a text, written with its braces: "{amount}".
struct Substitution {
    std::string key, value;
    LocalizedString localized;    ///< in place of the value, in the language of the moment
    std::string Apply(std::string text) const;
    void Apply(StringLocalizationEvent& label) const;
};

struct Speech {
    std::string content;                        ///< shown when there is no localized one
    LocalizedString localized;                  ///< follows the language
    std::vector<Substitution> substitutions;    ///< filled in one after the other
    Position position = Position::TopCenter;
    vec2 offset{0};             ///< in sizes of the popover, at most two
    bool showButton = false;    ///< waits until it is pressed
    std::string Content() const;
};

/// Explains a step beside the pointer. With a button it holds the lesson until the player has read it; without one,
/// clicks go through it.
class TutorialPopover : public Component {
public:
    bool IsVisible() const { return _isVisible; }
    Task<> Show(Speech speech, bool instant = false);    ///< until it stands there, or its button was pressed
    Task<> Hide(bool instant = false);                   ///< whoever waits for the button goes on
    void Click();
    Task<> Beckon();    ///< with its button
    void SetPosition(Position position, vec2 offset = vec2(0)) { place(position, offset).forget(); }
    void Follow() { put(); }    ///< the pointer, when the window has another shape

private:
    bool isAtEdge() const { return _position == Position::LeftEdge || _position == Position::RightEdge; }
    void putAtEdge();
    Tween scaleTo(float scale, bool instant);
    Task<> place(Position position, vec2 offset);
    void put();
    void keepOnScreen();
    void takeTouch(bool takes);

    Maybe<Rect> _saveZone;    // how far it keeps from the pointer
    Maybe<Rect> _beak;        // at its edge, towards the pointer
    Maybe<Rect> _teacher;
    Ref<OpacityGroup> _group, _buttonGroup;
    Ref<Text> _content;
    Ref<Button> _button;
    float _fadeDuration = 0.5f, _buttonFadeDuration = 0.5f, _edge = 40;
    float _width = 1040, _smallWidth = 1040;                        // the small one has no button
    float _edgeWidth = 560, _belowLeft = 244, _belowRight = 352;    // of what lies in the corners above the edges
    vec2 _teacherSize{0}, _smallTeacherSize{0};
    Ease _fadeEasing = Ease::Linear, _buttonFadeEasing = Ease::Linear;
    FIELDS(_saveZone, _beak, _teacher, _group, _buttonGroup, _content, _button, _fadeDuration, _buttonFadeDuration,
           _edge, _width, _smallWidth, _edgeWidth, _belowLeft, _belowRight, _teacherSize, _smallTeacherSize,
           _fadeEasing, _buttonFadeEasing)
    OPERATIONS(Click)

    std::optional<Promise<>> _clickPromise;
    Latest _placing;
    bool _isVisible = false;
    Position _position = Position::TopCenter;
    vec2 _offset{0};
};

}
