#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Core/Appearances/AttributesConfig.h"
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Kit/Heroes/AppearanceConfigs.h"
#include "game/Kit/Heroes/SkillCards.h"

namespace tindlewick::cards {

/// A hero and what has got better about him. The numbers count up.
class GrowthRow : public Component {
public:
    void Init(armory::Fitting fitting, int level = 0);    ///< a level that he has just reached

private:
    void Show(float share);
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<DisplayPawnConfig> _pawnConfig;
    Asset<appearances::AttributesConfig> _attributesConfig;
    Ref<Image> _icon;
    Ref<Text> _name, _gains;
    Maybe<Text> _levelText;
    float _duration = 0.9f;
    int _most = 2;    // gains that are told
    std::string _between = "    ";
    FIELDS(_heroesSubsystem, _pawnConfig, _attributesConfig, _icon, _name, _gains, _levelText, _duration, _most,
           _between)
    armory::Fitting _fitting;
};

/// All who have just become stronger, each with what is better about him.
class GrowthList : public Component {
public:
    void Show(const std::vector<armory::Fitting>& grown, const std::vector<int>& levels = {});

private:
    Asset<SceneObject> _row;
    FIELDS(_row)
};

/// A new skill, and who has it.
class LearntSkill : public Component {
public:
    void Init(wire::SkillType skill, const std::string& heroes, int face);

private:
    Ref<HeroSkillDisplay> _skill;
    Ref<SkillText> _text;
    Ref<Text> _heroes;
    FIELDS(_skill, _text, _heroes)
};

/// What heroes have learnt by their new levels: each skill once.
class LearntSkills : public Component {
public:
    struct Lesson {
        wire::SkillType skill;
        int face = 0;    ///< of the first who learnt it
        std::vector<std::string> heroes;
    };
    using Lessons = std::vector<Lesson>;
    static void Add(Lessons& lessons, const heroes::Hero& hero, int levelBefore);
    static Task<> Celebrate(Lessons lessons);    ///< until the player has seen them; nothing where there are none

private:
    void Show(const Lessons& lessons);
    Asset<SceneObject> _cell;
    Ref<Rect> _panel;    // as wide as it must be
    float _cellWidth = 0;
    FIELDS(_cell, _panel, _cellWidth)
};

}
