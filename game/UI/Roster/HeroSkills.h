#pragma once

#include "game/Kit/Heroes/SkillCards.h"
#include "game/Kit/TabController.h"

namespace tindlewick::roster {

using heroes::Hero;

ENUM(SkillTab, std::int32_t, None = 0, Skill1, Skill2, Skill3)

/// Shows the skills of a hero in the order in which he learns them.
void ShowSkills(const Hero& hero, const std::vector<Ref<cards::HeroSkillDisplay>>& tiles);

/// One of the skills that can be read about: it grows while it is.
class HeroSkillController : public Component {
public:
    void Select() { scaleTo(_scaleAnimation.targetValue); }
    void Deselect() { scaleTo(1); }
    cards::HeroSkillDisplay& Skill() const { return *find<cards::HeroSkillDisplay>(); }

private:
    void scaleTo(float scale);
    kit::AnimationSettingsFloat _scaleAnimation;
    FIELDS(_scaleAnimation)
};

class HeroSkillTabController : public kit::TabController<SkillTab> {
public:
    void ChangeTo(SkillTab tab) override;
};

/// What a hero can do, or will be able to. Names of effects in the text explain themselves.
class HeroSkillDetailsController : public Component {
public:
    void Init(const Hero& hero, SkillTab skillTab);
    void Open(SkillTab skillTab) { _heroSkillTabController->ChangeTo(skillTab); }

private:
    void Created() override;
    void HandleTabChanged(SkillTab skillTab);

    std::vector<Ref<HeroSkillController>> _heroSkills;
    Ref<HeroSkillTabController> _heroSkillTabController;
    Ref<cards::PawnSkillDescription> _description;
    FIELDS(_heroSkills, _heroSkillTabController, _description)
};

}
