/*
 * Turns the army in the store into cards in two grids, keeps track of the chosen one, and writes a
 * dragged order back. Refresh reads the pawns, sorts, filters and splits them; Init then fills the
 * grids and collects their cards into `_heroes`. First and All look only there, so Collect has to
 * follow a change of the cards or their order. A choice runs through Activate and the card to
 * HandleHeroSelected, which keeps it in `_selected` for the next rebuild. Dragging goes the other
 * way, from the order in the scene to the store.
 */
#include "game/UI/Armory/ArmoryArmyController.h"

#include "engine/base/Enums.h"
#include "engine/base/Json.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Interface.h"
#include "engine/widgets/Layout.h"
#include "game/Kit/Heroes/AddHeroesPanel.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Armory/ArmoryController.h"
#include "game/UI/Armory/ArmoryPawnDisplay.h"
#include "game/UI/Armory/DragElement.h"

namespace tindlewick::armory {

COMPONENT(ArmoryArmyController, Component)

using cards::HeroDisplay, kit::SortDirection, kit::SortKey;

static bool isPlace(const ArmoryArmyController::Card& card) { return card.heroDisplay().IsEmpty(); }
static bool shows(const ArmoryArmyController::Card& card, const ArmoryPawn& pawn) {
    return !isPlace(card) && card.heroDisplay().armoryPawn->id == pawn.id;
}

void ArmoryArmyController::Created() {
    // The grids get the same column count with which InitializeGrid works out whether the free
    // place stands alone in its row.
    for (auto& container : {_coreHeroesContainer, Ref<SceneObject>(_supportHeroesContainer.get())})
        if (auto* grid = container ? container->find<Grid>() : nullptr) grid->setColumns(cells().columns);
}

const ArmoryArmyController::Cells& ArmoryArmyController::cells() const {
    return Interface::current().screen().isTouch ? _touch : _desktop;
}

void ArmoryArmyController::Enabled() {
    _listening.on(_armorySubsystem->OnPawnRecruited, this, &ArmoryArmyController::HandlePawnRecruited);
    _listening.on(_armorySubsystem->OnPawnChanged, this, &ArmoryArmyController::HandlePawnChanged);
    _listening.on(_armorySubsystem->OnPawnResigned, this, &ArmoryArmyController::HandlePawnResigned);
    _listening.on(_armorySubsystem->OnPawnsSaved, this, &ArmoryArmyController::HandlePawnsSaved);
    _listening.on(_armorySubsystem->OnValidate, this, &ArmoryArmyController::HandleValidate);
    _listening.atEnd(_heroSubsystem->OnHeroRenamed.add(this, [this](auto&) { Refresh(_selected.armoryPawn); }));
    if (_filter) {
        // Reset before anybody listens, so that it can't set off a rebuild through
        // HandleFilterChanged.
        _filter->Reset();
        _listening.on(_filter->OnChanged, this, &ArmoryArmyController::HandleFilterChanged);
    }
    if (_sortButtonGroup) _listening.on(_sortButtonGroup->onSort, this, &ArmoryArmyController::HandleSort);
}

void ArmoryArmyController::Disabled() {
    CloseAddHero();
    _listening.end();
}

// ---- how the player wants it sorted
std::string ArmoryArmyController::SortPreference() const {
    // Each mode has a key, and so an order, of its own. The enumerator's name is part of the key:
    // renaming it loses what players have stored.
    return fmt::format("SORT_ARMORY_{}", nameOf(_armorySubsystem->GetMode()));
}

std::optional<kit::SortModeDefinition> ArmoryArmyController::StoredSort() const {
    std::optional<kit::SortModeDefinition> sort;
    // `sort` is assigned only when parsing succeeds; otherwise it stays empty and Refresh takes
    // the default order.
    if (auto stored = _profileSubsystem->prefs().TryGetString(SortPreference()))
        guarded([&] { sort = fromJson<kit::SortModeDefinition>(*stored); });
    return sort;
}

void ArmoryArmyController::StoreSort(kit::SortModeDefinition sort) {
    _profileSubsystem->prefs().SetString(SortPreference(), toJson(sort)).forget();
}

void ArmoryArmyController::HandleSort(SortKey key, SortDirection direction) {
    // Stored first, because Refresh takes the order from the preference.
    StoreSort({key, direction});
    Refresh(_selected.armoryPawn);
}

// ---- the cards
void ArmoryArmyController::Refresh(const Pawn& pawn) {
    auto pawns = _armorySubsystem->pawns();
    const auto sort = StoredSort().value_or(kit::SortModeDefinition());    // of the army that the mode says now
    pawns = _armorySubsystem->SortPawns(std::move(pawns), sort.sortKey, sort.direction);
    if (_sortButtonGroup) _sortButtonGroup->Init(sort.sortKey, sort.direction);
    if (_filter) std::erase_if(pawns, [this](auto& pawn) { return !_filter->Include(pawn); });
    // Stable, so both parts keep the sorted order: A and C of the main army with B and D of the
    // reserve, sorted A B C D, become A C and B D. The returned range begins at the first of the
    // reserve.
    auto support = std::ranges::stable_partition(pawns, &ArmoryPawn::isCore);
    Init({pawns.begin(), support.begin()}, {support.begin(), support.end()});
    // Without a pawn nobody is chosen here; callers that need a choice call ActivateFirst
    // afterwards.
    if (pawn && !_readOnly) ActivateCard(pawn);
}

void ArmoryArmyController::Refresh(const heroes::Hero& hero, ArmoryType armoryType) {
    auto* pawn = _armorySubsystem->GetArmoryPawnByHeroId(hero.id, armoryType);
    Refresh(pawn ? Pawn(*pawn) : std::nullopt);
}

void ArmoryArmyController::Init(const std::vector<ArmoryPawn>& corePawns, const std::vector<ArmoryPawn>& supportPawns) {
    InitializeGrid(*_coreHeroesContainer, corePawns, true);
    if (_supportHeroesContainer) InitializeGrid(*_supportHeroesContainer, supportPawns, false);
    Collect();
    OnInitialized();
}

ArmoryArmyController::Card& ArmoryArmyController::MakeCard(SceneObject& container) {
    auto* card = Instantiate<Card>(*_heroPrefab, &container);
    card->OnSelected.add(this, &ArmoryArmyController::HandleHeroSelected);
    card->OnEmptySelected.add(this, &ArmoryArmyController::StartAddHero);
    card->OnDragEnd.add(this, &ArmoryArmyController::HandleDragEnd);
    return *card;
}

void ArmoryArmyController::Show(Card& card, const ArmoryPawn& pawn) {
    const bool isDraggable = !_readOnly && !wire::IsEmptyArmoryPawn(pawn);
    card.Init(pawn, {.dragEnabled = isDraggable, .readOnly = _readOnly});
    if (auto* drag = card.find<DragElement>()) drag->SetEnabled(isDraggable);
    // Cards are reused, so the mark must be set or taken away each time: the card of the chosen
    // pawn may show another one now.
    if (isDraggable && _selected.armoryPawn && _selected.armoryPawn->id == pawn.id) card.Select(false);
    else card.Deselect();
}

// Cards stay as far as they are needed: a list that is made anew flickers.
void ArmoryArmyController::InitializeGrid(SceneObject& container, const std::vector<ArmoryPawn>& pawns, bool isCore) {
    // Two rows fill the list where it is tall.
    constexpr float between = 16, tallest = 414;
    const auto* list = container.findAbove<ScrollView>();
    // Half of the list's height without the gap, within bounds. With a card height of 288, a list
    // of 700 gives 342, one of 500 gives 288 and one of 1000 gives 414. The upper bound is never
    // below the lower one, which std::clamp requires.
    const float high = std::clamp(list ? (list->find<Rect>()->height() - between) / 2 : 0, cells().cardHeight,
                                  std::max(tallest, cells().cardHeight));
    std::vector<Card*> cards;
    Card* place = nullptr;
    for (auto& child : container.children()) {
        auto* card = child->find<Card>();
        // The free place is found even when inactive, as it is while its part is full. An inactive
        // pawn card is already on its way out and must not be used again.
        if (card && isPlace(*card)) place = card;
        else if (card && child->isActiveSelf()) cards.push_back(card);
    }
    // Runs over the longer of both: three cards for five pawns are kept and two made, five cards
    // for three pawns lose the last two.
    for (std::size_t i = 0; i < std::max(pawns.size(), cards.size()); ++i) {
        if (i >= pawns.size()) {
            cards[i]->object().setActive(false);    // it is still there until the end of the frame
            Destroy(&cards[i]->object());
            continue;
        }
        if (i >= cards.size()) cards.push_back(&MakeCard(container));
        cards[i]->DeactivateNotification();
        cards[i]->find<Rect>()->setHeight(high);
        Show(*cards[i], pawns[i]);
        cards[i]->object().setSiblingIndex(int(i));
    }
    if (_readOnly) return;

    // The free place holds an empty pawn whose `isCore` tells StartAddHero which part the new hero
    // is for.
    if (!place) Show(*(place = &MakeCard(container)), {.isCore = isCore});
    place->object().setActive(isCore ? !_armorySubsystem->IsCoreFull() : !_armorySubsystem->IsSupportFull());
    place->object().setSiblingIndex(int(container.children().size()) - 1);
    // With four columns, eight pawns leave the place a row for itself, and it gets the lower
    // height; after nine it shares a row and is as high as its neighbours. In an empty part it
    // keeps the full height.
    const bool isAlone = !pawns.empty() && pawns.size() % std::size_t(cells().columns) == 0;
    place->find<Rect>()->setHeight(isAlone ? cells().lonePlaceHeight : high);
}

void ArmoryArmyController::Collect() {
    _heroes.clear();
    for (auto* container : {_coreHeroesContainer.get(), _supportHeroesContainer.get()})
        if (container)
            for (auto& child : container->children())
                if (auto* card = child->find<Card>(); card && child->isActiveSelf()) _heroes.push_back(card);
}

// ---- which one is chosen
void ArmoryArmyController::ActivateFirst() {
    // Somebody visible comes first, then somebody in a hidden part. The free place is taken only
    // when the army itself is empty, not when the filter hides everybody.
    auto* card = First([](auto& card) { return !isPlace(card) && card.object().isActive(); });
    if (!card) card = First(std::not_fn(isPlace));
    if (card) Activate(*card);
    else if (_armorySubsystem->pawns().empty() && !_heroes.empty()) Activate(*_heroes[0]);
}

void ArmoryArmyController::ActivateCard(const Pawn& pawn) {
    if (_readOnly || !pawn) return;
    auto* card = First([&](auto& card) { return shows(card, *pawn); });
    card ? Activate(*card) : ActivateFirst();
}

// Whoever is chosen anew is seen. Who only moves to the other part leaves the player where he is.
void ArmoryArmyController::ShowPartOf(const Card& card) {
    if (!_tabs || isPlace(card) || (_selected.armoryPawn && shows(card, *_selected.armoryPawn))) return;
    const auto tab = card.findAbove<ArmoryGridContainer>()->IsCore() ? ArmoryTab::Main : ArmoryTab::Reserve;
    if (tab != _tabs->GetCurrentKey()) _tabs->ChangeTo(tab);
}

void ArmoryArmyController::Activate(Card& card) {
    // Must come before the selection, since it compares the card with `_selected`, which is
    // overwritten there.
    ShowPartOf(card);
    // A hero's card that is already marked goes straight to the handler, so that the pawn display
    // and the listeners get its present data.
    if (card.isSelected() && !isPlace(card)) HandleHeroSelected(card.heroDisplay());
    else card.Select(true);
}

void ArmoryArmyController::HandleHeroSelected(const HeroDisplay& display) {
    CloseAddHero();
    _selected = display;
    if (_pawnDisplay) _pawnDisplay->Select(display);
    OnSelected(display);
}

void ArmoryArmyController::HandleFilterChanged() {
    Refresh();
    ActivateFirst();
}

// ---- carrying cards. Those that the filter hides keep their places in the whole army.
Task<> ArmoryArmyController::HandleDragEnd(HeroDisplay display) {
    co_await scope.join();
    // Sends the free places behind cards that were dropped after them, before the new order is
    // collected.
    for (auto& place : All(isPlace)) place->object().setSiblingIndex(1000);
    Collect();
    // Noted before the wait below, during which the grids may be rebuilt. The army itself is read
    // only after it, so changes made meanwhile aren't overwritten.
    std::vector<std::pair<Guid, bool>> shown;
    for (auto* card : All(std::not_fn(isPlace)))
        shown.emplace_back(card->heroDisplay().armoryPawn->id, card->findAbove<ArmoryGridContainer>()->IsCore());
    ActivateCard(display.armoryPawn);

    auto turn = co_await _armorySubsystem->MyTurn();
    auto army = _armorySubsystem->pawns();
    std::vector<ArmoryPawn> moved;
    for (auto& [id, isCore] : shown) {
        auto pawn = std::ranges::find(army, id, &ArmoryPawn::id);
        if (pawn == army.end()) continue;    // it has gone meanwhile
        moved.push_back(*pawn);
        moved.back().isCore = isCore;
    }
    // Shown pawns are dealt in their new order into the slots that shown pawns held. If the army
    // is A B C D, B is hidden and the cards say D A C, the result is D B A C. `moved` has one
    // entry for each such slot, because who has gone is missing from both.
    auto next = moved.begin();
    for (auto& pawn : army)
        if (std::ranges::count(shown, pawn.id, &std::pair<Guid, bool>::first)) pawn = *next++;
    // If saving fails, the cards go back to the store's order and the stored sort stays as it was.
    if (!co_await _armorySubsystem->SavePawns(std::move(army))) co_return Refresh(_selected.armoryPawn);
    if (_sortButtonGroup) _sortButtonGroup->Clear();
    StoreSort({SortKey::Custom, SortDirection::Descending});
}

// ---- what the store tells
void ArmoryArmyController::HandlePawnRecruited(const ArmoryPawn& pawn) { Refresh(pawn); }
void ArmoryArmyController::HandlePawnChanged(const ArmoryPawn& pawn) { Refresh(pawn); }
void ArmoryArmyController::HandlePawnResigned(const ArmoryPawn&) {
    // The chosen pawn may be the one who left, so the choice starts again from the first.
    Refresh();
    ActivateFirst();
}

// In the order that was saved, whatever it was sorted by before.
void ArmoryArmyController::HandlePawnsSaved() {
    // Doesn't use Refresh, which would apply the stored sort: after a drag, that becomes Custom
    // only when SavePawns has returned.
    auto pawns = _armorySubsystem->pawns();
    if (_filter) std::erase_if(pawns, [this](auto& pawn) { return !_filter->Include(pawn); });
    auto support = std::ranges::stable_partition(pawns, &ArmoryPawn::isCore);
    Init({pawns.begin(), support.begin()}, {support.begin(), support.end()});
    ActivateCard(_selected.armoryPawn);
}

// After a lost answer the store has read the army anew, and it may be another one.
void ArmoryArmyController::HandleValidate() {
    if (_heroes.empty()) return;
    auto cards = All(std::not_fn(isPlace));
    // Whole pawns are compared, so a changed one counts as not shown. Those the filter hides count
    // as shown, or they would force a rebuild each time.
    auto isShown = [&](const ArmoryPawn& pawn) {
        return (_filter && !_filter->Include(pawn))
               || std::ranges::any_of(cards, [&](auto* card) { return card->heroDisplay().armoryPawn == pawn; });
    };
    // The other direction: a card whose pawn the store no longer has in this form.
    auto isHeld = [&](Card* card) {
        return std::ranges::count(_armorySubsystem->pawns(), *card->heroDisplay().armoryPawn);
    };
    if (!std::ranges::all_of(_armorySubsystem->pawns(), isShown) || !std::ranges::all_of(cards, isHeld))
        Refresh(_selected.armoryPawn);
}

// ---- somebody new
Task<> ArmoryArmyController::StartAddHero(HeroDisplay display) {
    co_await scope.join();
    CloseAddHero();
    auto slideIn =
        co_await ui::UIInstancer::Instance()->SpawnSlider(ui::SliderType::AddHero, &findAbove<Canvas>()->object());
    auto* panel = slideIn ? slideIn->find<cards::AddHeroesPanel>() : nullptr;
    if (!panel) co_return HandleAddHeroCancel();
    _addHeroes = slideIn;
    slideIn->onCanceled.add(this, &ArmoryArmyController::HandleAddHeroCancel);
    panel->Init(display.armoryPawn->isCore, !All(std::not_fn(isPlace)).empty());
    slideIn->Show();
}

// Back to whoever was chosen before.
void ArmoryArmyController::HandleAddHeroCancel() {
    // Emptied first, because choosing a card leads to CloseAddHero, which would otherwise hide the
    // panel that is being cancelled.
    _addHeroes = {};
    if (_selected.armoryPawn) ActivateCard(_selected.armoryPawn);
    else ActivateFirst();
}

void ArmoryArmyController::CloseAddHero() {
    // The member is empty before Hide runs, so a call that comes back here, or a second one, finds
    // nothing to close.
    if (auto panel = std::exchange(_addHeroes, {})) panel->Hide(false, true);
}

}
