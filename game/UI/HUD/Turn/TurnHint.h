#pragma once

#include "engine/widgets/Text.h"
#include "game/Core/Appearances/Appearances.h"
#include "game/Core/Communication/ConfigSubsystem.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Kit/Sides/MatchWidget.h"

namespace tindlewick::entities {
class Pawn;
}

namespace tindlewick::hud {

class TurnButton;

/// What the player can do next in his turn.
ENUM(TurnStep, std::int32_t, None = 0, Choose, OneLeft, SomeLeft, Strike, StrikeSome, Heal, Move, Aim, ConfirmMove,
     ConfirmApproach, ConfirmAttack, ConfirmHeal, ConfirmSkill, End, ConfirmEnd, StepLeft, StepsLeft,
     Win, Lose, LoseSoon, Fallen, Hurt, Barrels, Fell, TakeFlame, LeavesFlame,
     // said once, where it matters first
     Bonus, HiddenSquares, KnightReach, ClericReach, FriendsBlock)

/// Says in one quiet line what matters most. Whoever has done a few things is only told what comes next when he
/// hesitates; what decides the match he always hears.
class TurnHint : public MatchWidget {
public:
    TurnStep step() const { return _advice.step; }

private:
    void Follow(match::EventBus& events) override;
    void Update() override;
    struct Advice {
        TurnStep step = TurnStep::None;
        std::string name, other;    // who does it, and to whom
        int amount = 0;
        friend bool operator==(const Advice&, const Advice&) = default;
    };
    const TurnButton* button() const;    // that ends the turn
    void tell(Advice advice);
    Advice next() const;
    Advice ofLosses() const;                   // in the other side's turn
    Advice ofEnding() const;                   // what the flames do to a commander who has little left
    Advice ofDanger() const;                   // the same, while there is time to walk to a flame
    std::pair<bool, int> burnsLeft() const;    // of the own commander, or else of the other, until he falls
    Advice ofBoard() const;                    // what the player hasn't read yet of all that is there …
    Advice ofChosen() const;                   // … and of the one he has chosen
    bool isNews(TurnStep step) const;
    Advice ofPlan() const;
    Advice ofFelling() const;
    Advice ofFlames() const;
    Advice nextOfChosen() const;
    Advice nextOf(entities::Pawn& pawn) const;    // whom he could meet from where he stands
    Advice nextOfAll() const;
    std::vector<entities::Pawn*> fighters() const;    // of his own, who can still do something
    bool isWeighty() const;
    void show(bool shown);

    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<Text> _text;
    Maybe<OpacityGroup> _instead;    // is there while nothing is said
    Map<TurnStep, LocalizedString> _texts;
    LocalizedString _tapAgain, _clickAgain;
    LocalizedString _both, _andMore;    // who fell: {name} and {other}, or {amount} more
    Asset<appearances::StatusEffectsConfig> _statusEffectsConfig;
    int _lessons = 5;                                      // things done until the player knows how
    static constexpr std::size_t _lettersOfLosses = 44;    // names and numbers that fit into the line
    float _patience = 12;                                  // seconds without a change
    float _fadeDuration = 0.2f, _readingTime = 4;
    FIELDS(_configSubsystem, _profileSubsystem, _text, _instead, _texts, _tapAgain, _clickAgain, _both, _andMore,
           _statusEffectsConfig, _lessons, _patience, _fadeDuration, _readingTime)

    Advice _advice;
    int _done = 0;
    bool _isFollowing = false, _isShown = false;
    bool _hasChosen = false, _areLossesRead = false;    // in this turn
    double _lookedAt = 0, _changedAt = 0, _since = 0;
    std::pair<bool, bool> _buttonState;    // when it was last looked at: enabled, and armed
};

}
