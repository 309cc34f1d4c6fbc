/*
 * Keeps the filters that are switched on, and decides which pawns pass them. Toggles and callers
 * both go through set, which updates the list and the toggle, then raises OnChanged and last
 * resolves those who wait. Reset goes around it and tells nobody.
 */
#include "game/Kit/Heroes/PawnFilter.h"

namespace tindlewick::cards {

COMPONENT(PawnFilter, Component)

using wire::PawnType;

Filter GetFilterFromPawnType(PawnType type) {
    // Shifts by the value of Knights, which is 2: a type of value 1 becomes 3, Archers. Both enums
    // must therefore keep their classes in the same order.
    return type >= PawnType::Knight && type <= PawnType::Cleric ? Filter(int(type) + int(Filter::Knights))
                                                                : Filter::None;
}

void PawnFilter::Created() {
    for (auto& [filter, toggle] : _toggles)
        toggle->onValueChanged.add(this, [this, filter = filter](bool on) { set(filter, on); });
}

Toggle* PawnFilter::GetToggle(Filter filter) const {
    auto* toggle = _toggles.find(filter);
    return toggle ? toggle->get() : nullptr;
}
void PawnFilter::show(Filter filter, bool value) const {
    // With a notification the toggle would call set again.
    if (auto* toggle = GetToggle(filter)) toggle->SetIsOnWithoutNotify(value);
}

void PawnFilter::set(Filter filter, bool value) {
    // Erasing first keeps each filter in the list at most once, which the size test in Include
    // relies on.
    std::erase(_filters, filter);
    if (value) _filters.push_back(filter);
    show(filter, value);
    OnChanged();
    // The list is swapped out first, so whoever waits again on being resolved joins the next round
    // and doesn't disturb this loop.
    for (auto& waiting : std::exchange(_waiting, {})) waiting.Resolve();
}

void PawnFilter::Add(PawnType type) { set(GetFilterFromPawnType(type), true); }

void PawnFilter::Reset() {
    for (auto filter : std::exchange(_filters, {})) show(filter, false);
}

bool PawnFilter::Include(const wire::GameplayPawn& pawn) const {
    if (!isOn()) return pawn.isCore;
    // Support alone names no class, so everyone passes, core pawns too. Knights alone lets core
    // knights pass, and Knights with Support those of the reserve as well.
    if (_filters.size() == 1 && IsEnabled(Filter::Support)) return true;
    return IsEnabled(pawn.type) && (pawn.isCore || IsEnabled(Filter::Support));
}

}
