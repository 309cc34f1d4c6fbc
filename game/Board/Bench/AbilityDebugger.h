#pragma once

#include "engine/graphics/Mood.h"
#include "game/Board/Bench/AbilityCase.h"
#include "game/Core/Input/InputSubsystem.h"
#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick {
class Button;
class Text;
}

namespace tindlewick::bench {

/// Plays a case on a board of its own, as often as one likes: ./play --bench. The cases lie in assets/Bench.
class AbilityDebugger : public Component {
public:
    Task<> Debug(Ref<AbilityCase> ability, bool isMirrored = false);    ///< from the beginning, to its end
    Task<> Setup(Ref<AbilityCase> ability, bool isMirrored = false);
    void Reset();         ///< nobody stands there any more
    void LookCloser();    ///< or from where players look

private:
    Task<> Start() override;
    void List();
    void Mirror();

    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<input::InputSubsystem> _input;
    Asset<SceneObject> _arena, _entry;
    Asset<Mood> _closeMood;
    Maybe<SceneObject> _list;
    Maybe<Text> _messages;
    FIELDS(_matchSubsystem, _input, _arena, _entry, _closeMood, _list, _messages)
    OPERATIONS(LookCloser, Mirror, Reset)

    Latest _running;
    Ref<SceneObject> _shown;
    Ref<AbilityCase> _case;
    bool _isMirrored = false, _isClose = false;
};

}
