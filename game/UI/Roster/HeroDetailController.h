/*
 * Declares the detail screen of a hero and the tabs that divide it. The controller holds one
 * shared hero and hands him to the stage and to the controllers of the pages, which draw their own
 * parts. Its show methods are graded by how much they redraw: showHero takes stage and pages,
 * showPages the pages alone, and the smaller ones a single text or sign. Tabs are changed through
 * the tab controller, whose event comes back to HandleDetailTabChanged.
 */
#pragma once

#include "game/Kit/FadeTransition.h"
#include "game/Kit/Stages/HeroEnvironmentDisplay.h"
#include "game/UI/Roster/HeroFormation.h"
#include "game/UI/Roster/HeroReset.h"
#include "game/UI/Roster/HeroStats.h"

namespace tindlewick::roster {

// Counted on from 0, so Skills is 1, Formations 2 and Recycle 3; a new name in between would move
// those after it.
ENUM(HeroDetailTab, std::int32_t, Overview = 0, Skills, Formations, Recycle)

class HeroDetailTabController : public kit::TabController<HeroDetailTab> {
public:
    void ChangeTo(HeroDetailTab tab) override;
};

/// One hero, on his stage: what he is worth, what he can do, where he fights, and the way back to the beginning.
/// Whoever opens it names him as "hero".
class HeroDetailController : public Component {
public:
    // A null hero hides the content. Any skillTab but None opens the Skills tab, None the
    // overview.
    void Init(std::shared_ptr<Hero> hero, SkillTab skillTab);
    // Empty if the opener named nobody.
    std::string GetHeroId() const;
    Task<> ChangeName();
    Task<> Close();
    void ShowNextReady();    ///< the next one who can rise, in the order of the list

private:
    void Created() override;
    Task<> Start() override;
    void Enabled() override;
    void HandleDetailTabChanged(HeroDetailTab tab);
    void HandleSkillClicked(SkillTab skillTab);
    void HandleHeroLevelUp(std::shared_ptr<Hero> hero);
    void HandleHeroUpdate(std::shared_ptr<Hero> hero);
    // False as long as there is no hero, so events that come before the first one do nothing.
    bool isShown(const std::string& heroId) const { return _hero && _hero->id == heroId; }
    void showHero(SkillTab skillTab);
    void showPages(SkillTab skillTab);
    void showName();
    void showLevel();
    void showBadge();
    void showNextReady();
    // Goes once round the sorted list, beginning behind the shown hero; null if nobody else is
    // ready.
    std::shared_ptr<Hero> nextReady() const;

    Asset<cards::HeroesConfig> _heroConfig;
    Asset<cards::DisplayPawnConfig> _pawnConfig;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<stages::MainMenuSubsystem> _mainMenuSubsystem;
    Ref<HeroSkillDetailsController> _heroSkillDetailsController;
    Ref<HeroStatsDetailController> _heroStatsDetailController;
    Ref<HeroResetController> _heroResetController;
    Ref<stages::HeroEnvironmentDisplay> _heroEnvironmentDisplay;
    Ref<SceneObject> _contentContainer;
    Ref<HeroFormationDisplay> _rankedFormationDisplay, _battleTowerFormationDisplay;
    Map<HeroDetailTab, Ref<SceneObject>> _heroDetailTabs;
    Ref<HeroDetailTabController> _heroDetailTabController;
    Ref<Rect> _panel;
    // Taken from the height of the parent to get the bottom margin of _panel.
    Map<HeroDetailTab, float> _panelHeights;    // where it ends with what it says; else it goes down to the edge
    Ref<Image> _classIcon;
    Ref<Text> _heroLevelText, _heroNameText, _className, _typeLabelText;
    Ref<SceneObject> _nextReady;
    Ref<Image> _nextPortrait;
    Ref<kit::FadeTransition> _transition;
    Ref<SceneObject> _armoryNotificationBadge;
    Asset<SceneObject> _renamePopup;
    FIELDS(_heroConfig, _pawnConfig, _armorySubsystem, _heroesSubsystem, _mainMenuSubsystem,
           _heroSkillDetailsController, _heroStatsDetailController, _heroResetController, _heroEnvironmentDisplay,
           _contentContainer, _rankedFormationDisplay, _battleTowerFormationDisplay, _heroDetailTabs,
           _heroDetailTabController, _panel, _panelHeights, _classIcon, _heroLevelText, _heroNameText, _className,
           _typeLabelText, _nextReady, _nextPortrait, _transition, _armoryNotificationBadge, _renamePopup)
    OPERATIONS(ChangeName, Close, ShowNextReady)

    std::shared_ptr<Hero> _hero;
    // Each lets one run through at a time: a second press while the first is under way returns
    // without doing anything.
    Busy _closing, _renaming;
};

}
