/*
 * Runs two panels: one where a mercenary is hired, one where a free hero joins the main army or
 * the reserve. Both keep the player's choice and open their button by it. They meet through the
 * heroes subsystem: when it announces a new mercenary, the joining panel lists, selects and
 * scrolls to him. That panel closes when the armory subsystem reports a recruited pawn.
 */
#include "game/UI/Roster/AddHeroes.h"

#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Roster/HeroOrder.h"

namespace tindlewick::roster {

COMPONENT(AddMercenaryController, Component)
COMPONENT(AddHeroesController, cards::AddHeroesPanel)

// ---- hiring -------------------------------------------------------------------------------------------------------
Task<> AddMercenaryController::Open() {
    auto popup = co_await ui::UIInstancer::Instance()->SpawnPopup(ui::PopupType::AddMercenary);
    if (!popup) co_return;
    // The cards are filled before the popup shows them.
    popup->find<AddMercenaryController>()->Init();
    popup->Show();
}

void AddMercenaryController::Created() {
    for (auto& [type, card] : _mercenaries) {
        card->OnSelected.add(this, &AddMercenaryController::HandleSelected);
        card->AddTo(*_cards);
    }
}

void AddMercenaryController::Init() {
    for (auto& [type, card] : _mercenaries)
        card->Init(
            {.hero = _heroesSubsystem->GetNewHero(type), .settings = cards::HeroDisplaySettings{.readOnly = false}});
    // As long as nobody is chosen the button stays off; HandleSelected turns it on.
    _hireButton->find<Button>()->setInteractable(_selected != heroes::HeroType::None);
}

void AddMercenaryController::HandleSelected(HeroDisplay heroDisplay) {
    _selected = heroDisplay.hero->heroType;
    // Another card can be chosen while a hiring is still running; the button must not open then
    // for a second one.
    _hireButton->find<Button>()->setInteractable(!_hireButton->isLoading());
}

Task<> AddMercenaryController::AddMercenary() {
    co_await scope.join();
    // Lives to the end of the method, so the button is held until the answer is there.
    auto hiring = _hireButton->Hold();
    co_await _heroesSubsystem->CreateMercenary(_selected);
    find<popups::Popup>()->Yes();
}

// ---- joining an army ----------------------------------------------------------------------------------------------
Task<> AddHeroesController::Start() {
    _armorySubsystem->OnPawnRecruited.add(this, [this](auto&) { find<slideins::SlideIn>()->Close(); });
    _heroesSubsystem->OnMercenaryAdded.add(this, &AddHeroesController::HandleMercenaryAdded);
    _heroDisplayGridController->OnSelected.add(this, &AddHeroesController::HandleHeroSelected);
    _heroDisplayGridController->OnDeselected.add(this, &AddHeroesController::HandleHeroDeselected);
    // Reset comes before the subscription, so it doesn't build the list by way of
    // HandleFilterChanged.
    _filter->Reset();
    _filter->OnChanged.add(this, &AddHeroesController::HandleFilterChanged);
    return {};
}

void AddHeroesController::Init(bool isCore, bool cancelable) {
    InitHeroes(isCore);
    _cancelButton->setActive(cancelable);
    // Only the note for the army in question can show: a full reserve says nothing while the main
    // army is being filled.
    _mainFull->setActive(isCore && _armorySubsystem->IsCoreFull());
    _reserveFull->setActive(!isCore && _armorySubsystem->IsSupportFull());
}

// Lists the heroes who pass the filter and whose id no pawn carries, in the order of SortHeroes.
// The choice is remembered by id, so after a new filter the button is on only if that hero is
// still among them.
void AddHeroesController::InitHeroes(bool isCore) {
    _isCore = isCore;
    Heroes free;
    for (auto& hero : _heroesSubsystem->GetHeroes())
        if (_filter->Include(hero->type)
            && !std::ranges::count(_armorySubsystem->pawns(), hero->id, &wire::ArmoryPawn::heroId))
            free.push_back(hero);
    std::vector<HeroDisplay> shown;
    for (auto& hero : SortHeroes(std::move(free))) shown.push_back({.hero = *hero});
    // Looked up before the list is moved into the grid, since its content can't be relied on
    // afterwards.
    const bool isThere = std::ranges::any_of(shown, [&](auto& one) { return one.hero->id == _selectedHero; });
    _heroDisplayGridController->Initialize(std::move(shown));
    showButton(isThere);
}

void AddHeroesController::showButton(bool isReady) {
    if (!_addLoadable->isLoading()) _addLoadable->find<Button>()->setInteractable(isReady);
}

void AddHeroesController::HandleHeroSelected(HeroDisplay heroDisplay) {
    _selectedHero = heroDisplay.hero->id;
    showButton(true);
}

Task<> AddHeroesController::RecruitSelectedHero() {
    co_await scope.join();
    auto hero = _heroesSubsystem->GetHeroById(_selectedHero);
    // The id may be empty or belong to nobody any more; then the button isn't held and nothing is
    // sent.
    if (!hero) co_return;
    auto joining = _addLoadable->Hold();
    co_await _armorySubsystem->RecruitHero(*hero, _isCore);
}

void AddHeroesController::HandleMercenaryAdded(std::shared_ptr<Hero> hero) {
    // The list is built anew first, since he has to be in the grid before he can be selected and
    // scrolled to.
    Init(_isCore, true);
    _heroDisplayGridController->Select(*hero);
    _heroDisplayGridController->ScrollTo(*hero, 0.35f, Ease::OutQuint).forget();
}

}
