#pragma once

#include "game/Kit/Shine.h"
#include "game/Kit/Standing/Ranks.h"
#include "protocol/MatchResponses.h"

namespace tindlewick::results {

/// What a match brought in all, on one line: each gain lands after the one before. Whoever has lost sees what remains.
class MatchGains : public Component {
public:
    void Show(const wire::PlayerMatchResult& own);    ///< again when more of it is known

private:
    void add(kit::Arrival& gain, bool isThere);

    Ref<kit::Arrival> _coins, _season, _experience, _find;
    Ref<standing::TokenText> _coinAmount;
    Ref<Text> _seasonAmount, _experienceAmount;
    float _delay = 1.1f, _gap = 0.28f;    // seconds
    FIELDS(_coins, _season, _experience, _find, _coinAmount, _seasonAmount, _experienceAmount, _delay, _gap)
    int _shown = 0;
};

}
