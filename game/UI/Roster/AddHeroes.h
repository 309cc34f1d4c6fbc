/*
 * Declares the two panels by which an army gets a new member: a popup that hires a mercenary, and
 * a panel that lets a free hero join. The second opens the first through OpenAddMercenary and
 * hears of the new mercenary by an event, so neither holds the other.
 */
#pragma once

#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Kit/Heroes/AddHeroesPanel.h"
#include "game/Kit/Heroes/HeroGrid.h"
#include "game/Kit/Heroes/PawnFilter.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Popups/Popup.h"
#include "game/Kit/SlideIns/SlideIn.h"

namespace tindlewick::roster {

using cards::HeroDisplay, heroes::Hero;

/// Offers one mercenary of each class. Its popup closes when he has come, or was refused.
class AddMercenaryController : public Component {
public:
    static Task<> Open();
    // Open calls it before the popup is shown, and it gives each card its hero.
    void Init();
    Task<> AddMercenary();

private:
    void Created() override;
    void HandleSelected(HeroDisplay heroDisplay);

    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Ref<loading::Loadable> _hireButton;
    Ref<ToggleGroup> _cards;
    // The key is the type for which Init asks a new hero to put on the card.
    Map<heroes::HeroType, Ref<cards::HeroDisplayController>> _mercenaries;
    FIELDS(_heroesSubsystem, _hireButton, _cards, _mercenaries)
    OPERATIONS(AddMercenary)
    heroes::HeroType _selected{};
};

/// Comes in from the free place of an army: who isn't in it yet, and can join.
class AddHeroesController : public cards::AddHeroesPanel {
public:
    // isCore picks the main army, else the reserve; cancelable only decides whether the cancel
    // button is there.
    void Init(bool isCore, bool cancelable) override;
    void InitHeroes(bool isCore);
    Task<> RecruitSelectedHero();
    Task<> OpenAddMercenary() { return AddMercenaryController::Open(); }

private:
    Task<> Start() override;
    void HandleHeroSelected(HeroDisplay heroDisplay);
    void HandleHeroDeselected(HeroDisplay) { showButton(false); }
    void HandleFilterChanged() { InitHeroes(_isCore); }
    void HandleMercenaryAdded(std::shared_ptr<Hero> hero);
    // Does nothing while a hero is joining, so neither a selection nor a filter can open the
    // button again.
    void showButton(bool isReady);

    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Ref<cards::HeroDisplayGridController> _heroDisplayGridController;
    Ref<loading::Loadable> _addLoadable;
    Ref<SceneObject> _cancelButton;
    Ref<cards::PawnFilter> _filter;
    Ref<SceneObject> _mainFull, _reserveFull;
    FIELDS(_heroesSubsystem, _armorySubsystem, _heroDisplayGridController, _addLoadable, _cancelButton, _filter,
           _mainFull, _reserveFull)
    OPERATIONS(RecruitSelectedHero, OpenAddMercenary)

    std::string _selectedHero;    // his id
    // The army of the last call; a changed filter and RecruitSelectedHero go by it.
    bool _isCore = true;
};

}
