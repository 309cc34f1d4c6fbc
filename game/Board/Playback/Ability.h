#pragma once

#include "engine/motion/Ease.h"
#include "engine/scene/Library.h"
#include "game/Board/Entities/Animations/AnimationController.h"
#include "game/Board/Playback/Hits.h"

namespace tindlewick::match {
class MatchSubsystem;
}

// How the board shows what the match has decided. One asset for each ability holds its timing and its effects; a run
// keeps all that it needs in itself, so several can play at once. No clip, effect or sound is waited for without limit.
namespace tindlewick::abilities {

template <class Answer> class Ability : public SingleAsset {
public:
    virtual Task<> Exec(Answer answer, Ref<board::Board> board) = 0;
};

/// How somebody turns, in seconds.
struct Turning {
    float duration = 0.22f;
    Ease easing = Ease::Linear;
    FIELDS(duration, easing)
};

/// Turns while it takes a stance. It ends with both.
Task<> Turn(Ref<Pawn> pawn, animations::Stance stance, quat rotation, Turning turning);
Task<> TurnTo(Ref<Pawn> pawn, vec3 place, Turning turning);    ///< ready for action
/// At rest, as it stood when it came. Nobody has to wait for it.
Task<> TurnBack(Ref<Pawn> pawn, Turning turning);

/// Waits for what may never come, a missing clip say, no longer than that.
Task<> AtMost(float seconds, IPromise awaited);

}
