/*
 * Shows what heroes have gained. GrowthList builds a row for each fitting, and the row counts its
 * numbers up. For skills, Add is called hero by hero on the same lessons, so that heroes with the
 * same skill share an entry; Celebrate then spawns the popup, fills it and waits for it.
 */
#include "game/Kit/Heroes/Growth.h"

#include <fmt/ranges.h>

#include "game/Kit/Items/Attributes.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "protocol/Faces.h"

namespace tindlewick::cards {

COMPONENT(GrowthRow, Component)
COMPONENT(GrowthList, Component)
COMPONENT(LearntSkill, Component)
COMPONENT(LearntSkills, Component)

void GrowthRow::Init(armory::Fitting fitting, int level) {
    _fitting = std::move(fitting);
    if (_levelText) {
        SetActiveSafe(&_levelText->object(), level > 0);
        _levelText->SetSubstitution("{level}", std::to_string(level));
    }
    auto& pawn = _fitting.pawn;
    auto* look = _pawnConfig->GetAppearance(pawn.type);
    if (look) _icon->setSprite(look->icon);
    if (auto hero = _heroesSubsystem->GetHeroById(pawn.heroId)) _name->setText(_heroesSubsystem->GetHeroName(*hero));
    else if (look) _name->SetRef(look->name);
    Show(0);
    // Getter and setter share this float on the heap because both outlive Init. The tween drives
    // it from 0 to 1, and each step writes the gains again from the stored fitting.
    auto share = std::make_shared<float>(0.f);
    tweenTo([share] { return *share; }, [this, share](float now) { *share = now, Show(now); }, 1.f, _duration)
        .target(&object())
        .ease(Ease::OutCubic);
}

void GrowthRow::Show(float share) {
    _gains->setText(items::Told(_fitting.Gains(), share, *_attributesConfig, std::size_t(_most), _between));
}

void GrowthList::Show(const std::vector<armory::Fitting>& grown, const std::vector<int>& levels) {
    // The children are copied into a list of their own first, as destroying rows may change what
    // is being walked.
    const auto old = object().children();
    for (auto& row : std::vector<Ref<SceneObject>>(old.begin(), old.end())) Destroy(row);
    // Levels may be fewer than rows: a row without one gets 0, which hides its level text.
    for (std::size_t i = 0; i < grown.size(); ++i)
        Instantiate(*_row, &object())->find<GrowthRow>()->Init(grown[i], i < levels.size() ? levels[i] : 0);
}

// ---- skills -------------------------------------------------------------------------------------------------------
void LearntSkill::Init(wire::SkillType skill, const std::string& heroes, int face) {
    _skill->Init(skill, face);
    _skill->SetState(heroes::SkillState::Unlocked, 0);
    _text->Show(skill);
    _heroes->setText(heroes);
}

void LearntSkills::Add(Lessons& lessons, const heroes::Hero& hero, int levelBefore) {
    if (!hero.definition) return;
    for (auto& [level, skill] : hero.definition->skills()) {
        // A rise from level 3 to 5 brings the skills of levels 4 and 5, but not that of 3.
        if (level <= levelBefore || level > hero.level) continue;
        auto lesson = std::ranges::find(lessons, skill, &Lesson::skill);
        if (lesson == lessons.end()) lesson = lessons.insert(lessons.end(), {skill, heroes::faceOf(hero.id)});
        lesson->heroes.push_back(library().single<heroes::HeroesSubsystem>().GetHeroName(hero));
    }
}

Task<> LearntSkills::Celebrate(Lessons lessons) {
    if (lessons.empty()) co_return;
    auto& popup = ui::UIInstancer::Instance()->SpawnPopup(library().get("Heroes/NewSkills"));
    popup.findBelow<LearntSkills>()->Show(lessons);
    co_await popup.Show();
}

void LearntSkills::Show(const Lessons& lessons) {
    // The panel only grows: at a width of 250 with cells of 100, two skills leave it alone and
    // three make it 300.
    _panel->setWidth(std::max(_panel->width(), _cellWidth * float(lessons.size())));
    for (auto& [skill, face, heroes] : lessons)
        Instantiate(*_cell, &object())
            ->find<LearntSkill>()
            ->Init(skill, fmt::format("{}", fmt::join(heroes, ", ")), face);
}

}
