/*
 * Fills a hero's level bar and animates the experience that is added to it. Init takes both ends
 * of the current level from the definition's steps and sets the bar at once. AddEXP and HeroUpdate
 * then tween from the value shown to the new one, and each step of the tween goes through show,
 * which updates the bar and the text and raises OnExpChanged. The ends of the level change only in
 * Init, so a hero who has reached another level needs a new Init.
 */
#include "game/Kit/Heroes/HeroLevelController.h"

#include "engine/base/Culture.h"
#include "engine/widgets/Theme.h"

namespace tindlewick::cards {

COMPONENT(HeroAddedExperienceText, Component)
COMPONENT(HeroLevelController, Component)

// ---- what was added -----------------------------------------------------------------------------------------------
void HeroAddedExperienceText::Created() {
    // The resting place is read before any animation moves the text. Each run of AnimateIn ends
    // there.
    _startY = find<Rect>()->at().y;
    object().setActive(false);
}

void HeroAddedExperienceText::SetAmount(int amount) {
    _amountText->SetSubstitution("{amount}", culture().format(amount, "N0"));
}

Task<> HeroAddedExperienceText::AnimateIn() {
    co_await scope.join();
    auto& rect = *find<Rect>();
    const float seconds = _animationSettings.duration;
    object().setActive(true);
    // An earlier run could still be moving the same text, and both would set its position.
    killTweens(this);
    // With a resting place of 40 and a height of 20 the text starts at 10 and travels to 40.
    rect.setAtY(_startY - rect.height() - 10);
    _amountText->setAlpha(0);
    tweenTo([&rect] { return rect.at().y; }, [&rect](float y) { rect.setAtY(y); }, _startY, seconds)
        .target(this)
        .ease(_animationSettings.easing);
    // Only the fade is awaited, as it takes twice as long as the movement. With 0.3 seconds set,
    // the text arrives after 0.3, is opaque after 0.6 and, unless it stays, is gone after 0.9.
    co_await _amountText->tweenAlpha(1, 2 * seconds);
    if (_stays) co_return;
    co_await _amountText->tweenAlpha(0, seconds);
    object().setActive(false);
}

// ---- the bar ------------------------------------------------------------------------------------------------------
void HeroLevelController::Init(const heroes::Hero& hero, bool disabled) {
    _hero = hero, _before.reset();
    auto level = std::to_string(hero.level);
    _levelText->SetSubstitution("{level}", disabled ? "<color=dim>" + level + "</color>" : level);
    _levelText->setColor(disabled ? std::optional(Theme::current().color("dim")) : std::nullopt);
    // A tween left from the previous hero would go on calling show with his experience.
    killTweens(this);
    if (_slider) SetActiveSafe(&_slider->object(), bool(hero.definition));
    if (_experienceText) SetActiveSafe(&_experienceText->object(), bool(hero.definition));
    if (!hero.definition) return;
    auto stepOf = [&steps = hero.definition->levelExperienceSteps](int level) {
        // Levels outside the table take its nearest step, so the last level starts and ends at the
        // same value.
        return steps.empty() ? 0.f : float(steps[std::size_t(std::clamp(level, 0, int(steps.size()) - 1))]);
    };
    // With steps 0, 100 and 250, level 2 runs from 100 to 250. Level 3 gets 250 for both ends,
    // which show draws as a full bar.
    _start = stepOf(hero.level - 1), _end = stepOf(hero.level);
    show(hero.exp);
}

void HeroLevelController::show(float experience) {
    _value = std::min(experience, _end);
    const float share = _end > _start ? std::clamp((_value - _start) / (_end - _start), 0.f, 1.f) : 1;
    // In a level from 100 to 250, 175 experience gives a share of 0.5. Once _before is set, the
    // bar itself stays there and only the planned part moves.
    if (_slider) _slider->setValue(_before.value_or(share)), _slider->setPlanned(_before ? share : 0);
    auto number = [](float value) { return culture().format(int(value), "N0"); };
    if (_experienceText)
        _experienceText->setText(_hero.isMaxLevel()   ? _maxLevelText.GetValue()
                                 : CurrentLevelFull() ? _levelUpText.GetValue()
                                                      : number(experience - _start) + "/" + number(_end - _start));
    OnExpChanged();
}

Task<> HeroLevelController::moveTo(float experience) {
    killTweens(this);
    // Fractions between two steps are floored, so the count passes through whole points.
    co_await tweenTo([this] { return _value; }, [this](float now) { show(std::floor(now)); }, experience,
                     _sliderAnimationSettings.duration)
        .target(this)
        .ease(_sliderAnimationSettings.easing);
}

Task<> HeroLevelController::AddEXP(int exp) {
    co_await scope.join();
    if (_addedExpText) {
        _addedExpText->SetAmount(exp);
        // Not awaited, so the text rises while the bar moves.
        _addedExpText->AnimateIn().forget();
    }
    // Only the first gain after Init is noted. Later ones extend the planned part from the same
    // place.
    if (_slider && !_before) _before = _slider->value();
    // Adds to the hero's total and not to the value shown, which may still be on its way: 30 and
    // 30 on top of 175 lead to 235 even if the second call comes early.
    _hero.exp += float(exp);
    co_await moveTo(_hero.exp);
}

Task<> HeroLevelController::HeroUpdate(const heroes::Hero& hero) {
    _hero = hero;
    return moveTo(hero.exp);
}

}
