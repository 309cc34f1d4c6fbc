/*
 * Keeps a scrolling list of hero cards of which one can be chosen, and remembers the choice by
 * hero id, not by card. What a card reports goes through the Handle methods, which send it on, and
 * bind marks the card that later shows the chosen hero. GetDisplay and GetSelected see only active
 * cards, while indexOf searches all entries; Select and ScrollTo use the index for a hero without
 * a card.
 */
#include "game/UI/Heroes/HeroGrid.h"

namespace tindlewick::cards {

COMPONENT(HeroElement, Component)
COMPONENT(HeroDisplayGridController::Grid, grid::PooledScrollRectController)
COMPONENT(HeroDisplayGridController, HeroDisplayGridController::Grid)

using heroes::Hero, wire::ArmoryPawn;

static std::string idOf(const HeroDisplay& display) { return display.hero ? display.hero->id : ""; }

bool operator==(const HeroDisplay& a, const HeroDisplay& b) {
    auto look = [](const Hero& hero) {
        return std::tie(hero.id, hero.heroType, hero.level, hero.exp, hero.name, hero.definition);
    };
    // The first test makes sure that either both have a hero or neither does, so b.hero can be
    // read whenever a.hero is set.
    return bool(a.hero) == bool(b.hero) && (!a.hero || look(*a.hero) == look(*b.hero)) && a.armoryPawn == b.armoryPawn;
}

void HeroDisplayGridController::Created() {
    Grid::Created();
    OnElementCreated.add(this, [this](const Ref<HeroElement>& element) { setUp(element->Controller()); });
    OnDataAdded.add(this, [this](auto&) { showEmpty(); });
    OnDataRemoved.add(this, [this](auto&) { showEmpty(); });
}

void HeroDisplayGridController::Initialize(std::vector<HeroDisplay> heroes) {
    // _selected is left alone here, so a new list that still has the chosen hero shows him marked
    // again.
    Grid::Initialize(std::move(heroes));
    showEmpty();
}

void HeroDisplayGridController::showEmpty() {
    _viewport->setActive(Count() > 0);
    _empty->setActive(Count() == 0);
}

void HeroDisplayGridController::Renew(const Hero& hero) {
    const int index = indexOf(hero.id);
    if (index < 0) return;
    // Only the hero is replaced; the entry keeps its pawns and settings. One who isn't in the list
    // is ignored.
    data()[std::size_t(index)].hero = hero;
    refresh();
}

void HeroDisplayGridController::Clear() {
    Grid::Clear();
    _selected.clear();
}

// Cards come and go as the list is scrolled: their marks go with whom they show, and nobody hears of that.
void HeroDisplayGridController::bind(Rect& element, int index, bool isNew) {
    // The base fills the card first, as the mark depends on the hero it shows from now on.
    Grid::bind(element, index, isNew);
    auto& card = element.find<HeroElement>()->Controller();
    card.SelectSilently(!_selected.empty() && idOf(card.heroDisplay()) == _selected);
}

void HeroDisplayGridController::Return(HeroElement& element) {
    // Done silently, so that _selected outlives the card that showed him.
    element.Controller().SelectSilently(false);
    Grid::Return(element);
}

void HeroDisplayGridController::setUp(HeroDisplayController& card) {
    using Self = HeroDisplayGridController;
    auto listen = [this](auto& event, auto method) {
        // Removed first, so that a card set up more than once still calls each handler a single
        // time.
        event.remove(this, method);
        event.add(this, method);
    };
    listen(card.OnSelected, &Self::HandleSelected);
    listen(card.OnDeselected, &Self::HandleDeselected);
    listen(card.OnEmptySelected, &Self::HandleEmptySelected);
    listen(card.OnEmptyDeselected, &Self::HandleEmptyDeselected);
    card.AddTo(*_toggleGroup);
}

// ---- who is chosen ------------------------------------------------------------------------------------------------
void HeroDisplayGridController::HandleSelected(HeroDisplay display) {
    // Stored before the event goes out, so a listener that rebuilds the list finds the new choice
    // marked.
    _selected = idOf(display);
    OnSelected(display);
}
void HeroDisplayGridController::HandleEmptySelected(HeroDisplay) {
    _selected.clear();
    OnEmptySelected();
}
void HeroDisplayGridController::HandleEmptyDeselected(HeroDisplay) {
    _selected.clear();
    OnEmptyDeselected();
}

void HeroDisplayGridController::Select(const Hero& hero) {
    // A card in sight goes through its toggle, whose event leads to HandleSelected.
    if (auto* card = GetDisplay(hero)) return card->Select(true);
    const int index = indexOf(hero.id);
    if (index < 0) return;
    // Out of sight the same is done by hand. Deselect has to come first, since it empties
    // _selected, which HandleSelected then fills.
    Deselect();
    HandleSelected(entries()[std::size_t(index)]);
}
void HeroDisplayGridController::Select(const ArmoryPawn& pawn) {
    // A pawn without an active card is passed over; there is no search by index here.
    if (auto* card = GetDisplay(pawn)) card->Select(true);
}
void HeroDisplayGridController::Deselect() {
    for (auto* element : ActiveElements())
        if (element->Controller().isSelected()) element->Controller().Deselect();
    // The chosen one may have no card at the moment, so the loop alone would not forget him.
    _selected.clear();
}

// ---- where they are -----------------------------------------------------------------------------------------------
int HeroDisplayGridController::indexOf(const std::string& heroId) const {
    auto found = std::ranges::find(entries(), heroId, idOf);
    // An empty id finds nobody, even if an entry without a hero would match it.
    return found != entries().end() && !heroId.empty() ? int(found - entries().begin()) : -1;
}

template <class F> static HeroDisplayController* first(const HeroDisplayGridController& grid, F isWanted) {
    for (auto* element : grid.ActiveElements())
        if (isWanted(element->Controller())) return &element->Controller();
    return nullptr;
}
HeroDisplayController* HeroDisplayGridController::GetDisplay(const Hero& hero) const {
    return first(*this, [&](auto& card) { return idOf(card.heroDisplay()) == hero.id; });
}
HeroDisplayController* HeroDisplayGridController::GetDisplay(const ArmoryPawn& pawn) const {
    return first(*this, [&](auto& card) {
        auto& shown = card.heroDisplay().armoryPawn;
        // Compares pawn ids, so a card is found even when its pawn has no hero.
        return shown && shown->id == pawn.id;
    });
}
HeroDisplayController* HeroDisplayGridController::GetSelected() const {
    return first(*this, [](auto& card) { return card.isSelected(); });
}

std::optional<glm::ivec2> HeroDisplayGridController::GetGridPosition(const Hero& hero) const {
    const int index = indexOf(hero.id);
    return index < 0 ? std::nullopt : std::optional(Grid::GetGridPosition(index));
}

// Two rows more than can be seen have cards.
Task<> HeroDisplayGridController::ScrollTo(Hero hero, float duration, Ease ease) {
    // The hero is taken by value, so he is still there after the wait.
    const auto list = _viewport->find<Rect>()->onScreen();
    auto* card = GetDisplay(hero);
    const auto place = card ? card->find<Rect>()->onScreen() : Area();
    // Having a card is not enough, the whole of it must lie inside the list. In a list from 100 to
    // 500, a card at 450 with a height of 100 ends at 550, so it is scrolled to.
    if (card && place.y >= list.y && place.y + place.height <= list.y + list.height) co_return;
    if (const int index = indexOf(hero.id); index >= 0) co_await ScrollToIndex(index, duration, ease);
}

}
