#pragma once

#include "engine/widgets/Widget.h"
#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick::board {
class Board;
}

namespace tindlewick::hud {

/// A part of a screen that follows the running match. It listens to that match's own events, so a later match never
/// reaches it, and what it subscribed ends with it.
class MatchWidget : public Component {
protected:
    /// The one that runs. A flow that is still waiting when it has gone ends here.
    match::Match& match() const { return *Ref<match::Match>(_matchSubsystem->match()); }
    match::Gameplay gameplay() const { return _matchSubsystem->gameplay(); }
    board::Board* board() const;

    /// Once there is a match: the place to subscribe and to show how things stand.
    virtual void Follow(match::EventBus& /*events*/) {}
    Task<> Start() override;

    Asset<match::MatchSubsystem> _matchSubsystem;
    FIELDS(_matchSubsystem)
};

/// Something of the head-up display that comes and goes. Of two calls the later one decides, whatever the first one
/// still had to do.
class Panel : public MatchWidget {
public:
    bool isVisible() const { return _isVisible; }
    Task<> Show(bool instant) { return move(true, instant); }
    Task<> Hide(bool instant) { return move(false, instant); }

protected:
    void Created() override;
    Rect& rect() const { return *find<Rect>(); }
    virtual vec2 away() const { return {0, 0}; }    ///< from where it rests to where it hides; it fades besides

private:
    Task<> move(bool visible, bool instant);

    float _showDuration = 0.35f, _hideDuration = 0.2f;
    Ease _showEasing = Ease::OutCubic, _hideEasing = Ease::InCubic;
    FIELDS(_showDuration, _showEasing, _hideDuration, _hideEasing)

    vec2 _defaultAnchoredPosition{0};
    bool _isVisible = false;
    int _moves = 0;
};

}
