/*
 * Works out what a hero has and what comes next from his level and the tables of his definition.
 * Hero's methods pass through the definition without checking for null, so it must be linked
 * first; ApplyChanges keeps that link alive across updates.
 */
#include "protocol/Heroes.h"

#include <fmt/format.h>

namespace tindlewick::heroes {
namespace {

// The first entry above a level, from the lowest up.
template <class T> std::optional<std::pair<int, T>> next(const Map<std::int32_t, T>& byLevel, int level) {
    std::optional<std::pair<int, T>> found;
    // Looks at every entry, so it doesn't depend on the map's order. The bound is strict: an entry
    // at the current level is already reached.
    for (auto& [at, value] : byLevel)
        if (at > level && (!found || at < found->first)) found = {at, value};
    return found;
}

}

// An exact milestone wins. Otherwise level 15 between milestones 10 and 20 gives progress 0.5.
// Both loops rely on the milestones being listed in ascending order.
items::HeroAttributes HeroDefinition::GetAttributes(int level) const {
    if (auto* exact = mileStones.find(level)) return *exact;
    const std::pair<std::int32_t, items::HeroAttributes>*lower = nullptr, *upper = nullptr;
    for (auto& stone : mileStones)
        if (stone.first > level && !upper) upper = &stone;
    for (auto& stone : mileStones)
        if (!upper || stone.first < upper->first) lower = &stone;
    // Outside the milestones the nearest one applies unchanged; without any, the attributes are
    // default ones.
    if (!lower || !upper) return lower ? lower->second : upper ? upper->second : items::HeroAttributes{};
    float progress = float(level - lower->first) / float(upper->first - lower->first);
    return items::HeroAttributes::Lerp(lower->second, upper->second, progress);
}

std::vector<std::pair<int, SkillType>> HeroDefinition::skills() const {
    std::vector<std::pair<int, SkillType>> sorted(skill.begin(), skill.end());
    std::sort(sorted.begin(), sorted.end(), [](auto& a, auto& b) { return a.first < b.first; });
    return sorted;
}

std::vector<SkillType> Hero::unlockedSkills() const {
    std::vector<SkillType> unlocked;
    for (auto& [at, skill] : definition->skills())
        if (at <= level) unlocked.push_back(skill);
    return unlocked;
}

bool Hero::CurrentLevelFull() const {
    auto& steps = definition->levelExperienceSteps;
    // Past the end of the table a level counts as full, which also keeps the index in range.
    return level >= int(steps.size()) || exp >= float(steps[std::size_t(std::max(level, 0))]);
}

int Hero::GetLevelExperienceRequirement() const {
    // Throws std::out_of_range for a level past the table.
    return definition->levelExperienceSteps.at(std::size_t(std::max(level, 0)));
}

void Hero::ApplyChanges(const Hero& hero) {
    // Taken before the assignment, which would overwrite the definition with the answer's null.
    auto kept = hero.definition ? hero.definition : definition;
    *this = hero;
    definition = kept;
}

std::optional<std::pair<int, SkillType>> Hero::GetNextSkill() const { return next(definition->skill, level); }
std::optional<std::pair<int, LevelUpCost>> Hero::GetNextBreakthrough() const {
    return next(definition->levelUpCost, level);
}

std::string Hero::GetLevelText() const { return fmt::format("Lv. <color=#ffbb29>{}</color>", level); }

std::pair<SkillState, int> Hero::GetSkillState(SkillType skill) const {
    for (auto& [at, type] : definition->skills())
        if (type == skill) return {at <= level ? SkillState::Unlocked : SkillState::Locked, at};
    return {SkillState::None, -1};
}

}
