#pragma once

#include "game/Core/Match/MatchSubsystem.h"
#include "game/Kit/Tutorial/Tutorial.h"

namespace tindlewick::tutorial {

/// What several lessons show about the turn: they need the match's display and a layer for lessons.
class GuideService : public SingleAsset {
public:
    /// Explains what is framed beside a part of it, until the player has read it.
    Task<> Show(Ref<Rect> framed, Ref<Rect> guideTarget, Speech speech, vec2 guideOffset, bool hideAfter);
    Task<> ShowTurn(Ref<Rect> guideTarget, Speech speech, vec2 guideOffset = vec2(0), bool hideAfter = true);
    /// Leads through both presses that end the turn; nothing else can be pressed meanwhile.
    Task<> ClickEndTurn(Speech speech, bool moveCutout);

private:
    Asset<match::MatchSubsystem> _matchSubsystem;
    FIELDS(_matchSubsystem)
};

}
