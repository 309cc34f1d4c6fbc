/*
 * Shows one hero on his stage and keeps the pages around him up to date. The hero named in the
 * meta data goes through Init; showHero sets the stage, showPages fills the pages, and the event
 * of the tab controller switches between them. Events that name a hero are checked with isShown,
 * and what they redraw depends on what happened. The methods share _hero, which is null as long as
 * none was found. Closing fades out, gives back the stage and leaves the function.
 */
#include "game/UI/Roster/HeroDetailController.h"

#include "engine/localization/LocalizationSettings.h"
#include "engine/motion/TransformTweens.h"
#include "game/UI/Armory/PawnPopups.h"
#include "game/UI/Roster/HeroOrder.h"
#include "protocol/Faces.h"

namespace tindlewick::roster {

COMPONENT(kit::TabController<HeroDetailTab>, Component)
COMPONENT(HeroDetailTabController, kit::TabController<HeroDetailTab>)
COMPONENT(HeroDetailController, Component)

void HeroDetailTabController::ChangeTo(HeroDetailTab tab) {
    MoveToKeyTransform(tab);
    // The event reaches HandleDetailTabChanged, which swaps the pages and sizes the panel.
    FireChangeKey(tab);
}

void HeroDetailController::Created() {
    using Self = HeroDetailController;
    _heroDetailTabController->OnKeyChange.add(this, &Self::HandleDetailTabChanged);
    _heroStatsDetailController->OnSkillClicked.add(this, &Self::HandleSkillClicked);
    find<mainmenu::MainMenuFunctionController>()->OnMetaDataSet.add(
        this, [this] { Init(_heroesSubsystem->GetHeroById(GetHeroId()), SkillTab::None); });

    _heroesSubsystem->OnHeroLevelUp.add(this, &Self::HandleHeroLevelUp);
    _heroesSubsystem->OnHeroBreakthrough.add(this, &Self::HandleHeroLevelUp);
    _heroesSubsystem->OnHeroUpdate.add(this, &Self::HandleHeroUpdate);
    _heroesSubsystem->OnDismissMercenary.add(this, [this](const std::string& heroId) {
        if (isShown(heroId)) Close().forget();
    });
    // A new language concerns the texts of the pages, so the stage is left as it is.
    localization::LocalizationSettings::Instance().OnLocaleChanged.add(this, [this](Ref<localization::Locale>) {
        if (_hero) showPages(SkillTab::None);
    });
    _armorySubsystem->OnPawnChanged.add(this, [this](auto&) { showBadge(); });
    _armorySubsystem->OnValidate.add(this, [this] { showBadge(); });
}

Task<> HeroDetailController::Start() {
    // Init may have brought a hero already, and his content must stay; only without one it is
    // hidden.
    if (!_hero) _contentContainer->setActive(false);
    return {};
}

// Another screen may have had the stages meanwhile, and may have changed his army.
void HeroDetailController::Enabled() {
    if (!_hero) return;
    _heroEnvironmentDisplay->Init(*_hero);
    showBadge();
}

std::string HeroDetailController::GetHeroId() const {
    auto* id = find<mainmenu::MainMenuFunctionController>()->metaData().find("hero");
    return id ? *id : "";
}

void HeroDetailController::Init(std::shared_ptr<Hero> hero, SkillTab skillTab) {
    _hero = std::move(hero);
    _contentContainer->setActive(bool(_hero));
    // Without a hero only the content is hidden; stage, pages and tab stay untouched.
    if (!_hero) return;
    // Prepared before the hero is swapped and started once stage, pages and tab are set, so no
    // half-filled screen is faded in.
    _transition->PrepareTransition();
    showHero(skillTab);
    _heroDetailTabController->ChangeTo(skillTab == SkillTab::None ? HeroDetailTab::Overview : HeroDetailTab::Skills);
    _transition->StartTransition(false);
}

void HeroDetailController::showHero(SkillTab skillTab) {
    _heroEnvironmentDisplay->Init(*_hero);
    showPages(skillTab);
}

void HeroDetailController::showPages(SkillTab skillTab) {
    _heroStatsDetailController->Init(_hero);
    // Runs on by itself, so the other pages don't wait for it.
    _heroResetController->Init(_hero).forget();
    _heroSkillDetailsController->Init(*_hero, skillTab);
    _rankedFormationDisplay->Init(*_hero);
    _battleTowerFormationDisplay->Init(*_hero);
    if (auto* look = _pawnConfig->GetAppearance(_hero->type)) _classIcon->setSprite(look->icon);
    if (auto* look = _heroConfig->GetAppearance(_hero->heroType)) _className->SetRef(look->name);
    _typeLabelText->setText(_heroConfig->GetLabel(!_heroesSubsystem->IsMercenary(_hero->heroType)));
    showName();
    showLevel();
    showBadge();
    showNextReady();
}

void HeroDetailController::showName() { _heroNameText->setText(_heroesSubsystem->GetHeroName(*_hero)); }
void HeroDetailController::showLevel() { _heroLevelText->SetSubstitution("{level}", std::to_string(_hero->level)); }

// Lights when HeroesToDress names him or one of his armies has errors. The armory events call this
// also while there is no hero, and the badge is off then.
void HeroDetailController::showBadge() {
    _armoryNotificationBadge->setActive(
        _hero
        && (_armorySubsystem->HeroesToDress().contains(_hero->id)
            || std::ranges::any_of(_armorySubsystem->GetArmoryTypesByHero(_hero->id),
                                   [this](wire::ArmoryType type) { return _armorySubsystem->HasErrors(type); })));
}

// ---- who else can rise --------------------------------------------------------------------------------------------
std::shared_ptr<Hero> HeroDetailController::nextReady() const {
    auto heroes = SortHeroes(_heroesSubsystem->GetHeroes());
    // Turning the list puts the shown hero in front, so the search begins behind him and wraps
    // round: with C shown, A, B, C, D become C, D, A, B, and D is asked first. If he isn't in the
    // list, nothing turns and the search begins at the top. Heroes are compared by pointer, not by
    // id.
    std::ranges::rotate(heroes, std::ranges::find(heroes, _hero));
    auto next = std::ranges::find_if(heroes, [this](auto& hero) {
        return hero != _hero && hero->definition && !hero->isMaxLevel() && hero->CurrentLevelFull();
    });
    return next != heroes.end() ? *next : nullptr;
}

void HeroDetailController::showNextReady() {
    const auto next = nextReady();
    _nextReady->setActive(bool(next));
    if (next) _nextPortrait->setSprite(entities::portraitOf(next->type, heroes::faceOf(next->id), true));
}

void HeroDetailController::ShowNextReady() {
    // Looked up anew, as the heroes may have changed since the portrait was drawn, and nobody may
    // be left.
    auto next = nextReady();
    if (!next) return;
    // The meta data still names the hero the screen was opened with, so from here on _hero tells
    // who is shown, not GetHeroId.
    _hero = std::move(next);
    showHero(SkillTab::None);
    _heroDetailTabController->ChangeTo(HeroDetailTab::Overview);
}

// ---- tabs ---------------------------------------------------------------------------------------------------------
void HeroDetailController::HandleDetailTabChanged(HeroDetailTab tab) {
    for (auto& [key, page] : _heroDetailTabs) page->setActive(key == tab);
    auto margin = _panel->margin();
    auto* height = _panelHeights.find(tab);
    // With 900 above and a height of 600 for the tab, the bottom margin is 300. A tab without an
    // entry gets 0 and reaches the edge, and so does one whose height is more than there is.
    margin.bottom = height ? std::max(0.f, _panel->above()->height() - *height) : 0;
    _panel->setMargin(margin);
}

void HeroDetailController::HandleSkillClicked(SkillTab skillTab) {
    // The tab comes first, so its page is active when the skill is opened on it.
    _heroDetailTabController->ChangeTo(HeroDetailTab::Skills);
    _heroSkillDetailsController->Open(skillTab);
}

// ---- what happens to him ------------------------------------------------------------------------------------------
void HeroDetailController::HandleHeroLevelUp(std::shared_ptr<Hero> hero) {
    if (!isShown(hero->id)) return;
    showLevel();
    showNextReady();
    _heroSkillDetailsController->Init(*hero, SkillTab::None);
    auto& number = _heroLevelText->transform();
    // Another level within 0.25 s must not meet the old tween; the number starts again from 1.3.
    killTweens(&number.object());
    number.setLocalScale(vec3(1.3f));
    tweenLocalScale(number, vec3(1), 0.25f).ease(Ease::OutBack);
}

void HeroDetailController::HandleHeroUpdate(std::shared_ptr<Hero> hero) {
    // An update may touch his look as well as his values, so stage and pages are both done again.
    // The open tab stays.
    if (isShown(hero->id)) showHero(SkillTab::None);
}

Task<> HeroDetailController::ChangeName() {
    co_await scope.join();
    auto renaming = _renaming.take();
    // Held here because _hero may change while the popup is open; the new name still goes to the
    // hero it was meant for.
    auto hero = _hero;
    if (!hero || !renaming) co_return;
    const auto name = _heroesSubsystem->GetHeroName(*hero);
    auto& popup = ui::UIInstancer::Instance()->SpawnPopup(*_renamePopup);
    const auto newName = co_await popup.find<armory::ArmoryRenamePawnPopup>()->Show(name);
    if (newName == name) co_return;
    // Shown before the server has answered; if it refuses, showName below puts the old name back.
    _heroNameText->setText(newName);
    // Cancelled is caught first and passed on, so a task that was ended isn't told to the player
    // as an error.
    try {
        co_await _heroesSubsystem->Rename(hero->id, newName);
    } catch (const Cancelled&) { throw; } catch (const std::exception&) {
        player::playerMessages().ShowErrorMessage(std::current_exception());
    }
    showName();    // as the server has it
}

// The stage is given back before the hub takes it, and stays loaded for the next hero.
Task<> HeroDetailController::Close() {
    co_await scope.join();
    auto closing = _closing.take();
    if (!closing) co_return;
    // The fade has to end before the preview stops, or the hero would vanish in plain sight.
    co_await _transition->StartTransition(true);
    if (auto* stage = _mainMenuSubsystem->HeroPreview()) stage->StopPreview();
    ui::UIInstancer::Instance()->LeaveFunction(&object(), {scenes::Level::HeroPreview});
    // This promise is never resolved, so closing isn't given back while the task lasts, and
    // another press on the way out does nothing.
    co_await Promise<>();    // until it is gone
}

}
