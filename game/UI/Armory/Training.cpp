/*
 * Decides which heroes can rise a level without a breakthrough, foretells how many matches lead to
 * the next skill, and trains all who are ready. HeroTraining shows its button while Learned finds
 * somebody, and TrainAll goes through that same list one hero at a time. What each has gained is
 * gathered as it happens, and told at the end by Show and by the celebration of learnt skills.
 */
#include "game/UI/Armory/Training.h"

#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::armory {

COMPONENT(HeroTraining, Component)

bool CanLevelUp(const heroes::Hero& hero) {
    if (!hero.definition || hero.isMaxLevel() || !hero.CurrentLevelFull()) return false;
    const auto breakthrough = hero.GetNextBreakthrough();
    // A breakthrough blocks only the very next level: at level 9 one at 10 says no, while one at
    // 11 still lets the hero reach 10.
    return !breakthrough || breakthrough->first != hero.level + 1;
}

std::optional<NextLesson> NextLesson::Of(const std::shared_ptr<heroes::Hero>& hero, float experience) {
    if (!hero || !hero->definition || hero->isMaxLevel() || experience <= 0) return {};
    const auto skill = hero->GetNextSkill();
    const auto breakthrough = hero->GetNextBreakthrough();
    // A breakthrough at or before the skill's level bars the way, since matches alone don't pass
    // it: with a skill at 10, one at 8 or 10 gives no lesson, one at 12 does.
    if (!skill || (breakthrough && breakthrough->first <= skill->first)) return {};
    NextLesson lesson{hero, skill->second};
    auto learned = float(hero->exp);
    for (int level = hero->level; level < skill->first; ++level) {    // a full level takes no more
        const auto full = float(hero->definition->levelExperienceSteps.at(std::size_t(level)));
        // The steps are read as running totals, as learned is never reset, and what exceeds a step
        // is lost. From level 3 with 50 learnt, a skill at 5, steps of 100 and 150 and 40 a match:
        // 90, 100, then 140, 150, so 4 matches and not 3.
        for (; learned < full; learned = std::min(learned + experience, full)) ++lesson.matches;
    }
    return lesson;
}
std::string SkillWithSign(wire::SkillType skill) {
    auto* look = library().single<appearances::SkillsConfig>().GetAppearance(skill);
    if (!look) return "";
    std::string icon;
    look->icon.print(icon);
    return fmt::format("<sprite={}> {}", icon, look->name.GetValue());
}
void NextLesson::Choose(std::optional<NextLesson>& soonest, std::optional<NextLesson> other) {
    // On a tie the earlier one stays.
    if (other && other->matches > 0 && (!soonest || other->matches < soonest->matches)) soonest = std::move(other);
}

void HeroTraining::Created() {
    if (!_button) return;
    for (auto* event :
         {&_heroesSubsystem->OnHeroLevelUp, &_heroesSubsystem->OnRunestonesApplied, &_heroesSubsystem->OnHeroUpdate})
        event->add(this, [this](auto&) { Init(); });
    Init();
}
void HeroTraining::Init() { SetActiveSafe(_button.get(), !Learned().empty()); }

std::vector<std::shared_ptr<heroes::Hero>> HeroTraining::Learned() const {
    std::vector<std::shared_ptr<heroes::Hero>> learned;
    std::ranges::copy_if(_heroesSubsystem->GetHeroes(), std::back_inserter(learned),
                         [](auto& hero) { return CanLevelUp(*hero); });
    return learned;
}

/// With what he wears, as his panel shows it.
ArmoryPawn HeroTraining::pawnOf(const heroes::Hero& hero) const {
    auto* pawn = _armorySubsystem->GetArmoryPawnByHeroId(hero.id, ArmoryType::Ranked);
    return pawn ? *pawn : ArmoryPawn{.heroId = hero.id, .type = hero.type};
}

Task<> HeroTraining::TrainAll() {
    co_await scope.join();
    auto training = _training.take();
    if (!training) co_return;
    std::vector<Fitting> grown;
    std::vector<int> levels;
    cards::LearntSkills::Lessons learnt;
    // The list shares ownership of its heroes, so they outlive the awaits below. Progress is seen
    // only through hero->level, which LevelUpHero has to change on this same object.
    for (auto& hero : Learned()) {
        const auto pawn = pawnOf(*hero);
        const auto before = _armorySubsystem->attributesOf(pawn);
        const int level = hero->level;
        while (CanLevelUp(*hero)) {
            const int reached = hero->level;
            co_await _heroesSubsystem->LevelUpHero(hero->id);    // a refusal is shown
            // Without this a refused level would be asked for again without end.
            if (hero->level == reached) break;
        }
        // A hero who gained nothing ends the whole run, not just his own turn; those before him
        // are still told of.
        if (hero->level == level) break;
        // Both measurements use the same pawn, taken before training. grown and levels are filled
        // together, so an index means the same hero in both.
        grown.push_back({.pawn = pawn, .before = before, .after = _armorySubsystem->attributesOf(pawn)});
        levels.push_back(hero->level);
        cards::LearntSkills::Add(learnt, *hero, level);
        OnTrained(grown.back(), hero->level);
        if (_pause > 0) co_await Delay(_pause);
    }
    if (!grown.empty() && _growthPopup) co_await Show(grown, levels);
    co_await cards::LearntSkills::Celebrate(learnt);
}

// What hardly matters is said in passing.
static bool isSmall(const std::vector<Fitting>& grown) {
    constexpr int worthAFanfare = 2;
    int power = 0;
    for (auto& fitting : grown)
        power += fitting.after.GetAttributeValue(items::Attribute::AncientPower).whole
                 - fitting.before.GetAttributeValue(items::Attribute::AncientPower).whole;
    return power < worthAFanfare;
}

Task<> HeroTraining::Show(std::vector<Fitting> grown, std::vector<int> levels) {
    // The toast is only for callers who pass no levels: TrainAll has one for each hero, and so
    // gets the popup however small the gain.
    if (levels.empty() && isSmall(grown))
        co_return player::playerMessages().ShowToast(localization::translated("MainMenu/Stronger"));
    auto& popup = ui::UIInstancer::Instance()->SpawnPopup(*_growthPopup);
    popup.findBelow<cards::GrowthList>()->Show(grown, levels);
    co_await popup.Show();
}

}
