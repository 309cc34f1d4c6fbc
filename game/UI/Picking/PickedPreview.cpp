/*
 * Fills a panel with one pawn's name, level, attributes, skills and equipment, then shows it.
 * Created connects the rows and skill tiles once, so that a press opens an explanation above them.
 * Show can then be called for one pawn after another: it overwrites the same controls and awaits
 * the panel's own showing last.
 */
#include "game/UI/Picking/PickedPreview.h"

#include "engine/base/Enums.h"
#include "game/Core/Armory/HeroesSubsystem.h"
#include "game/Core/Items/MatchItems.h"
#include "game/Core/Match/Match.h"

namespace tindlewick::picking {

COMPONENT(PickedPreview, hud::Panel)

static vec2 topOf(const Rect& rect) {
    const auto area = rect.onScreen();
    return {area.middle().x, area.y};
}

void PickedPreview::Created() {
    Panel::Created();
    _attributes->OnAttributeClicked.add(
        this, [](const Ref<items::AttributeController>& row) { cards::Explain(row->attribute(), topOf(row->rect())); });
    // The tile is captured by value because the handler runs long after this loop has ended.
    for (auto& tile : _skills)
        tile->OnClicked.add(this, [tile](wire::SkillType skill) { cards::Explain(skill, topOf(*tile->find<Rect>())); });
}

Task<> PickedPreview::Show(wire::GameplayPawn pawn) {
    auto* look = _pawnsConfig->GetAppearance(pawn.type);
    if (look) _class->setSprite(look->icon);
    // The pawn's own name comes first, then that of its hero type, then that of its pawn type;
    // with none of them the text stays as it was.
    if (!pawn.name.empty()) _name->setText(pawn.name);
    else if (auto* hero = _heroesConfig->GetAppearance(pawn.heroType)) _name->SetRef(hero->name);
    else if (look) _name->SetRef(look->name);
    _level->SetSubstitution("{level}", fmt::format("<color={}>{}</color>", ToHexRGB(_levelColor), pawn.level));
    _attributes->InitControls(items::PawnAttributes::From(pawn));

    std::vector<std::pair<int, wire::SkillType>> skills;
    if (auto kind = _heroesSubsystem->GetHeroDefinitionByType(pawn.heroType)) skills = kind->skills();
    // Without skills in a hero definition, the pawn's own are listed at level 0, and as they come
    // from the pawn they show as unlocked.
    if (skills.empty())
        for (auto skill : pawn.skills) skills.emplace_back(0, skill);
    for (std::size_t i = 0; i < _skills.size(); ++i) {
        _skills[i]->object().setActive(i < skills.size());
        if (i >= skills.size()) continue;
        const auto [level, skill] = skills[i];
        // The definition may list more than the pawn has: with four listed and two on the pawn,
        // two tiles are unlocked and two are locked with their level.
        const bool isLearned = std::ranges::count(pawn.skills, skill) > 0;
        _skills[i]->Init(skill);
        _skills[i]->SetState(isLearned ? heroes::SkillState::Unlocked : heroes::SkillState::Locked, level);
    }

    auto equipment = items::GetEquipment(pawn, *_itemSubsystem);
    for (auto& [category, card] : _equipment) {    // what it doesn't wear is shown as broken, as in the fight
        auto view = Create<items::ItemView>();
        auto worn = std::ranges::find(equipment.items, category, [](auto& item) { return item.itemType.category; });
        view->item = worn != equipment.items.end() ? *worn : _itemSubsystem->GetDefaultBrokenItem(pawn.type, category);
        // Gems are stored under the id of the item that holds them, so the item must be chosen
        // first.
        if (auto* gems = equipment.gems.find(view->item.nftItem.id)) view->gems.assign(gems->begin(), gems->end());
        card->Init(view);
    }
    co_await Panel::Show(false);
}

}
