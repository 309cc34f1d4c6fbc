#pragma once

#include "game/Core/Match/PawnDeeds.h"
#include "game/Kit/Shine.h"
#include "game/Kit/Standing/Ranks.h"

namespace tindlewick::results {

/// What a match brought in all, on one line: each gain lands after the one before. Whoever has lost sees what remains.
class MatchGains : public Component {
public:
    void Show(const wire::PlayerMatchResult& own);    ///< again when more of it is known
    void Honour(const wire::GameplayPawn& hero, const match::PawnDeeds::Deed& deed);    ///< who did most for it

private:
    void add(kit::Arrival& gain, bool isThere);

    Ref<kit::Arrival> _coins, _season, _experience, _hero;
    Ref<standing::TokenText> _coinAmount;
    Ref<Text> _seasonAmount, _experienceAmount, _heroName, _heroDeed;
    Ref<Image> _heroPicture;
    LocalizedString _felled, _healed, _struck;    // each names {amount}
    float _delay = 1.1f, _gap = 0.28f;            // seconds
    FIELDS(_coins, _season, _experience, _hero, _coinAmount, _seasonAmount, _experienceAmount, _heroName, _heroDeed,
           _heroPicture, _felled, _healed, _struck, _delay, _gap)
    int _shown = 0;
};

}
