/*
 * Fills a grid with cards of the player's heroes, sorted and filtered, and opens the page of
 * whoever is selected. The screen controller fills the list for the first time in its Start. From
 * then on, sorting, hiring, dismissing and coming back rebuild it through Init, while the two
 * filters go straight to InitHeroes with a shorter list. A press travels from the grid to
 * HandleHeroClicked, whose OnHeroClicked and OnBack events tell the screen which way to run its
 * transition.
 */
#include "game/UI/Roster/HeroesController.h"

#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Roster/AddHeroes.h"

namespace tindlewick::roster {

COMPONENT(HeroesContentController, Component)
COMPONENT(HeroesController, Component)

void HeroesContentController::Created() {
    using Self = HeroesContentController;
    _heroGrid->OnSelected.add(this, &Self::HandleHeroClicked);
    _heroGrid->OnEmptySelected.add(this, &Self::HandleEmptyHeroClicked);
    _sortButtonGroup->onSort.add(this, &Self::HandleSort);
    for (auto& filter : {_used, _levelUp}) filter->onValueChanged.add(this, [this](bool) { Filter(); });

    auto& heroes = *_heroesSubsystem;
    heroes.OnMercenaryAdded.add(this, &Self::HandleMercenaryAdded);
    // A dismissed hero's card has to go, so the list is built anew; the changes below renew a
    // single card and leave the order as it is.
    heroes.OnDismissMercenary.add(this, [this](auto&) { Init(); });
    for (auto* event : {&heroes.OnRunestonesApplied, &heroes.OnHeroRenamed, &heroes.OnHeroLevelUp,
                        &heroes.OnHeroBreakthrough, &heroes.OnHeroUpdate})
        event->add(this, &Self::HandleHeroChanged);
}

// The list stays where it was scrolled to when somebody comes back from a hero.
void HeroesContentController::Enabled() {
    const auto order = StoredHeroOrder().value_or(SortModeDefinition{SortKey::Custom});    // as they joined
    _sortButtonGroup->Init(order.sortKey, order.direction);
    // The first time, the list is left to HeroesController::Start. Later the offset must be read
    // before Clear and set after Init, once there are cards to scroll over again.
    if (!std::exchange(_isShown, true)) return;
    auto& list = *_heroGrid->findBelow<ScrollView>();
    const auto offset = list.offset();
    _heroGrid->Clear();
    Init();
    list.setOffset(offset);
}

// ---- the list -----------------------------------------------------------------------------------------------------
void HeroesContentController::Init() {
    // Without notifying, or resetting the toggles would run Filter and build the list an extra
    // time.
    for (auto& filter : {_used, _levelUp}) filter->SetIsOnWithoutNotify(false);
    InitHeroes(_heroesSubsystem->GetHeroes());
}

void HeroesContentController::InitHeroes(Heroes heroes) {
    // Counted over everybody and not over the list handed in, so a filter doesn't change the
    // number.
    const auto ready = std::ranges::count_if(_heroesSubsystem->GetHeroes(), [](auto& hero) { return canRise(*hero); });
    SetActiveSafe(_ready, ready > 0);
    _ready->findBelow<Text>()->setText(std::to_string(ready));
    const cards::HeroDisplaySettings cardSettings{.readOnly = false};
    std::vector<HeroDisplay> shown;
    auto isFresh = [](auto& hero) { return hero->level == 1 && hero->exp == 0; };
    // Read before the list is moved into SortHeroes. If everybody shown is at level 1 without
    // experience, nobody is marked as new, since the mark would set no one apart.
    const bool hasVeterans = !std::ranges::all_of(heroes, isFresh);
    const auto toDress = _armorySubsystem->HeroesToDress();
    for (auto& hero : SortHeroes(std::move(heroes))) {
        HeroDisplay display{.hero = *hero, .settings = cardSettings};
        display.settings->isNew = hasVeterans && isFresh(hero);
        display.settings->isIdle = !display.settings->isNew && !_heroesSubsystem->HeroIsUsed(hero->id);
        display.settings->hasBetterGear = !display.settings->isNew && toDress.contains(hero->id);
        if (auto* pawn = _armorySubsystem->GetArmoryPawnByHeroId(hero->id)) display.armoryPawn = *pawn;
        shown.push_back(std::move(display));
    }
    shown.push_back({.settings = cardSettings});    // the place to hire one
    _heroGrid->Initialize(std::move(shown));
}

void HeroesContentController::Filter() {
    Heroes wanted;
    for (auto& hero : _heroesSubsystem->GetHeroes())
        if ((!_used->isOn() || _heroesSubsystem->HeroIsUsed(hero->id)) && (!_levelUp->isOn() || canRise(*hero)))
            wanted.push_back(hero);
    InitHeroes(std::move(wanted));
}

void HeroesContentController::HandleSort(SortKey sortKey, SortDirection sortDirection) {
    // Stored before Init, because SortHeroes is handed the list but no order.
    StoreHeroOrder({sortKey, sortDirection});
    _heroGrid->Clear();
    Init();
}

// ---- what is pressed ----------------------------------------------------------------------------------------------
Task<> HeroesContentController::HandleHeroClicked(HeroDisplay heroDisplay) {
    co_await scope.join();
    // A second press while a page is still opening ends here, before the controls are sent away
    // once more.
    auto opening = _opening.take();
    if (!opening) co_return;
    OnHeroClicked();
    try {
        co_await ui::UIInstancer::Instance()->SpawnMainMenuSubFunction(ui::MainMenuFunction::HeroDetail,
                                                                       {{"hero", heroDisplay.hero->id}});
    } catch (const std::exception&) {
        // The controls had already made room for the page, so they are called back before the
        // error goes on to the caller.
        OnBack();
        _heroGrid->Deselect();
        throw;
    }
    _heroGrid->Deselect();
}

Task<> HeroesContentController::HandleEmptyHeroClicked() {
    co_await scope.join();
    co_await AddMercenaryController::Open();
    _heroGrid->Deselect();
}

// Whoever was hired is looked at.
void HeroesContentController::HandleMercenaryAdded(std::shared_ptr<Hero> hero) {
    // Init comes first: it drops the filters, so the new hero has a card that can be selected. Out
    // of sight nobody is selected, as that would open a page.
    Init();
    if (object().isActive()) _heroGrid->Select(*hero);
}

// ---- the screen ---------------------------------------------------------------------------------------------------
void HeroesController::Created() {
    auto* function = find<mainmenu::MainMenuFunctionController>();
    if (function) function->OnMetaDataSet.add(this, [this] { ShowWanted().forget(); });
}

// Whoever leads here may have somebody in mind.
Task<> HeroesController::ShowWanted() {
    co_await scope.join();
    auto* wanted = find<mainmenu::MainMenuFunctionController>()->metaData().find("hero");
    const auto hero = wanted ? _heroesSubsystem->GetHeroById(*wanted) : nullptr;
    // No "hero" in the metadata, or an id that belongs to nobody, leaves the plain list.
    if (!hero) co_return;
    while (!isStarted()) co_await WaitFor::Frames(1);
    _heroesContentController->Open(*hero);
}

Task<> HeroesController::Start() {
    _transition->PrepareTransition();
    // The list is filled and the two events are connected before the screen counts as started;
    // ShowWanted waits for that, as it needs both the card and the transition.
    _heroesContentController->Init();
    _heroesContentController->OnHeroClicked.add(this, [this] { _transition->StartTransition(true); });
    _heroesContentController->OnBack.add(this, [this] { _transition->StartTransition(false); });
    _transition->StartTransition(false);
    return {};
}

void HeroesController::Enabled() {
    // On first showing, Start runs this transition itself, after PrepareTransition.
    if (isStarted()) _transition->StartTransition(false);
}

}
