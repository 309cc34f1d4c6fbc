/*
 * Finds heroes in a scrolling list by their id, chooses one of them and scrolls to him. Two
 * lookups work side by side: indexOf searches the entries of the whole list, while GetDisplay
 * searches the cards, which exist only for rows in or near sight. Select and ScrollTo ask for the
 * card first and fall back on the index when the card is missing or doesn't settle the matter.
 */
#include "game/Kit/Heroes/HeroGrid.h"

namespace tindlewick::cards {

COMPONENT(HeroElement, Component)
COMPONENT(HeroDisplayGridController::Grid, kit::PooledScrollRectController)
COMPONENT(HeroDisplayGridController::Choice, HeroDisplayGridController::Grid)
COMPONENT(HeroDisplayGridController, HeroDisplayGridController::Choice)

using heroes::Hero, wire::ArmoryPawn;

// Absent settings count as default ones, so a display without settings equals one whose three
// marks stand at their defaults. Heroes are compared by their fields only if both displays have
// one.
bool operator==(const HeroDisplay& a, const HeroDisplay& b) {
    auto look = [](const Hero& hero) {
        return std::tie(hero.id, hero.heroType, hero.level, hero.exp, hero.name, hero.definition);
    };
    auto marks = [](const HeroDisplay& one) {
        const auto settings = one.settings.value_or(HeroDisplaySettings());
        // A tuple of copies, not a tie: settings is local to the lambda, and references to it
        // would dangle once the lambda returns.
        return std::tuple(settings.isNew, settings.isIdle, settings.hasBetterGear);
    };
    return marks(a) == marks(b) && bool(a.hero) == bool(b.hero) && (!a.hero || look(*a.hero) == look(*b.hero))
           && a.armoryPawn == b.armoryPawn;
}

void HeroDisplayGridController::Renew(const Hero& hero) {
    const int index = indexOf(hero.id);
    if (index < 0) return;
    // Only the hero is replaced. The settings and the pawn of the entry stay as they are.
    data()[std::size_t(index)].hero = hero;
    refresh();
}

void HeroDisplayGridController::Clear() {
    Grid::Clear();
    _selected.clear();
}

// ---- who is chosen ------------------------------------------------------------------------------------------------
void HeroDisplayGridController::Select(const Hero& hero) {
    if (auto* card = GetDisplay(hero)) return card->Select(true);
    const int index = indexOf(hero.id);
    // Leaves before Deselect, so asking for a hero who isn't in the list keeps the present choice.
    if (index < 0) return;
    Deselect();
    choose(entries()[std::size_t(index)]);
}
// Looks among the cards only: a pawn without a card leaves the choice unchanged.
void HeroDisplayGridController::Select(const ArmoryPawn& pawn) {
    if (auto* card = GetDisplay(pawn)) card->Select(true);
}
void HeroDisplayGridController::Deselect() {
    Choice::Deselect();
    _selected.clear();
}

// ---- where they are -----------------------------------------------------------------------------------------------
int HeroDisplayGridController::indexOf(const std::string& heroId) const {
    auto found = std::ranges::find(entries(), heroId, HeroElement::idOf);
    // Entries without a hero have an empty id as well, so an empty heroId would match the first of
    // them. It gives -1 instead.
    return found != entries().end() && !heroId.empty() ? int(found - entries().begin()) : -1;
}

HeroDisplayController* HeroDisplayGridController::GetDisplay(const Hero& hero) const {
    return cardOf([&](auto& card) { return HeroElement::idOf(card.heroDisplay()) == hero.id; });
}
HeroDisplayController* HeroDisplayGridController::GetDisplay(const ArmoryPawn& pawn) const {
    return cardOf([&](auto& card) {
        auto& shown = card.heroDisplay().armoryPawn;
        return shown && shown->id == pawn.id;
    });
}

std::optional<glm::ivec2> HeroDisplayGridController::GetGridPosition(const Hero& hero) const {
    const int index = indexOf(hero.id);
    return index < 0 ? std::nullopt : std::optional(Grid::GetGridPosition(index));
}

// Two rows more than can be seen have cards.
Task<> HeroDisplayGridController::ScrollTo(Hero hero, float duration, Ease ease) {
    const auto list = viewport().find<Rect>()->onScreen();
    auto* card = GetDisplay(hero);
    const auto place = card ? card->find<Rect>()->onScreen() : Area();
    // Having a card isn't enough, since some cards lie beyond the edge. The whole height must fit:
    // in a list from 100 to 500, a card at 450 that is 120 high ends at 570 and is scrolled to.
    if (card && place.y >= list.y && place.y + place.height <= list.y + list.height) co_return;
    if (const int index = indexOf(hero.id); index >= 0) co_await ScrollToIndex(index, duration, ease);
}

}
