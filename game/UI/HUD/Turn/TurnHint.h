#pragma once

#include "engine/widgets/Text.h"
#include "game/Kit/Sides/MatchWidget.h"

namespace tindlewick::hud {

/// What the player can do next in his turn.
ENUM(TurnStep, std::int32_t, None = 0, Choose, ActOrStrike, Move, Strike, Aim, ConfirmMove, ConfirmAttack, ConfirmHeal,
     ConfirmSkill, End, ConfirmEnd)

/// Says in one quiet line what comes next. Whoever has done a few things is only told when he hesitates.
class TurnHint : public MatchWidget {
public:
    TurnStep step() const { return _step; }

private:
    void Follow(match::EventBus& events) override;
    void Update() override;
    TurnStep next() const;
    void show(bool shown);

    Ref<Text> _text;
    Map<TurnStep, LocalizedString> _texts;
    int _lessons = 5;        // things done until the player knows how
    float _patience = 12;    // seconds without a change
    float _fadeDuration = 0.2f;
    FIELDS(_text, _texts, _lessons, _patience, _fadeDuration)

    TurnStep _step = TurnStep::None;
    int _done = 0;
    bool _isFollowing = false, _isShown = false;
    double _lookedAt = 0, _since = 0;
};

}
