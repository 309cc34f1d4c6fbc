#pragma once

#include "engine/widgets/Bar.h"
#include "engine/widgets/Text.h"
#include "game/Kit/Animations.h"
#include "protocol/Heroes.h"

namespace tindlewick::cards {

/// "+30 EXP" that rises out of a level bar, and fades unless it is to stay.
class HeroAddedExperienceText : public Component {
public:
    void SetAmount(int amount);
    Task<> AnimateIn();

private:
    void Created() override;
    Ref<Text> _amountText;
    kit::AnimationSettings _animationSettings{.duration = 0.3f, .easing = Ease::OutCubic};
    bool _stays = false;
    FIELDS(_amountText, _animationSettings, _stays)
    float _startY = 0;
};

/// How far a hero is on the way to its next level. Of a kind that the server doesn't know, only the level is told.
class HeroLevelController : public Component {
public:
    void Init(const heroes::Hero& hero, bool disabled);
    Task<> AddEXP(int exp);                         ///< ends when the bar has it
    Task<> HeroUpdate(const heroes::Hero& hero);    ///< moves on to what the hero has now
    void SetFull() { show(_end); }
    bool CurrentLevelFull() const { return _value >= _end; }
    float GetRemainingExperience() const { return _end - _value; }
    Event<> OnExpChanged;

private:
    void show(float experience);
    Task<> moveTo(float experience);

    Ref<Text> _levelText;
    Maybe<Text> _experienceText;
    Maybe<HeroAddedExperienceText> _addedExpText;
    Maybe<Bar> _slider;    // only where it says what it is: on a bare card it looks like health
    LocalizedString _levelUpText, _maxLevelText;
    kit::AnimationSettings _sliderAnimationSettings{.duration = 0.8f, .easing = Ease::OutCubic};
    FIELDS(_levelText, _experienceText, _addedExpText, _slider, _levelUpText, _maxLevelText, _sliderAnimationSettings)

    heroes::Hero _hero;
    std::optional<float> _before;    // where the bar stood when the hero learnt something: what is new shines behind it
    float _start = 0, _end = 0, _value = 0;    // experience, counted from the hero's first level
};

}
