/*
 * Lays a hero's skills out on tiles and lets one of them be read in detail. Init of the details
 * controller fills the tiles, then opens a tab; the tab controller fires the key it has moved to,
 * and HandleTabChanged enlarges the matching tile and fills the description. The tiles must be
 * filled first, because the description takes its skill type from them.
 */
#include "game/UI/Roster/HeroSkills.h"

#include "engine/motion/TransformTweens.h"
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Items/MatchItems.h"
#include "protocol/Faces.h"

namespace tindlewick::roster {

COMPONENT(HeroSkillController, Component)
COMPONENT(kit::TabController<SkillTab>, Component)
COMPONENT(HeroSkillTabController, kit::TabController<SkillTab>)
COMPONENT(HeroSkillDetailsController, Component)

/// His weapon is what one sees first.
static items::Rarity dressOf(const Hero& hero) {
    // Without a pawn, or without a weapon among his items, the result is Common.
    if (auto* pawn = library().single<armory::ArmorySubsystem>().GetArmoryPawnByHeroId(hero.id))
        for (auto& item : items::GetItems(*pawn, library().single<items::ItemSubsystem>()))
            if (item.itemType.category == items::Category::Weapon) return item.itemType.rarity;
    return items::Rarity::Common;
}

void ShowSkills(const Hero& hero, const std::vector<Ref<cards::HeroSkillDisplay>>& tiles) {
    const auto skills = hero.definition ? hero.definition->skills() : std::vector<std::pair<int, wire::SkillType>>();
    for (std::size_t i = 0; i < tiles.size(); ++i) {
        // Tiles beyond his skills are hidden; a hero without a definition has none, so all of them
        // go.
        SetActiveSafe(&tiles[i]->object(), i < skills.size());
        if (i >= skills.size()) continue;
        const auto skill = skills[i].second;
        const auto [state, level] = hero.GetSkillState(skill);
        tiles[i]->Init(skill, heroes::faceOf(hero.id), dressOf(hero));
        tiles[i]->SetState(state, level);
    }
}

void HeroSkillController::scaleTo(float scale) {
    // Ends a scaling still under way, so that a quick Select and Deselect do not pull at the same
    // transform.
    killTweens(this);
    tweenLocalScale(transform(), vec3(scale), _scaleAnimation.duration).ease(_scaleAnimation.easing).target(this);
}

void HeroSkillTabController::ChangeTo(SkillTab tab) {
    // None stands for no tile, so it opens the first skill.
    MoveToKeyTransform(tab == SkillTab::None ? SkillTab::Skill1 : tab);
    FireChangeKey(GetCurrentKey());
}

void HeroSkillDetailsController::Created() {
    _heroSkillTabController->OnKeyChange.add(this, &HeroSkillDetailsController::HandleTabChanged);
}

void HeroSkillDetailsController::Init(const Hero& hero, SkillTab skillTab) {
    std::vector<Ref<cards::HeroSkillDisplay>> tiles;
    for (auto& skill : _heroSkills) tiles.push_back(&skill->Skill());
    ShowSkills(hero, tiles);
    Open(skillTab);
}

void HeroSkillDetailsController::HandleTabChanged(SkillTab skillTab) {
    for (std::size_t i = 0; i < _heroSkills.size(); ++i) {
        auto& skill = *_heroSkills[i];
        // Tabs count from 1 because None is 0: Skill2 has the value 2 and selects index 1.
        if (int(skillTab) != int(i) + 1) skill.Deselect();
        else skill.Select(), _description->Init(skill.Skill().skillType());
    }
}

}
