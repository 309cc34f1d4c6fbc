/*
 * Turns a click on a sort button into one onSort of its group. The button raises onClick, on which
 * the group switches off the one that was active, then lights itself, turns its direction round
 * and raises OnSort, from which the group takes key and direction. Init sets the same state
 * without calling Sort.
 */
#include "game/Kit/SortButtons.h"

namespace tindlewick::kit {

COMPONENT(SortButton, Component)
COMPONENT(SortButtonGroup, Component)

void SortButton::Created() {
    for (auto& [key, label] : _sortDisplays) SetActiveSafe(label, key == _sortKey);
}

void SortButton::showDirection(bool active) {
    SetActiveSafe(_directionIndicatorAsc, active && _direction == SortDirection::Ascending);
    SetActiveSafe(_directionIndicatorDesc, active && _direction == SortDirection::Descending);
}

void SortButton::Init(SortKey key, SortDirection direction) {
    _sortKey = key;
    _direction = direction;
    showDirection(true);
}

void SortButton::SetActive(bool active) {
    _active = active;
    _toggle->setIsOn(active);
    // The next click therefore starts with Descending, since Sort turns the direction round before
    // it tells anyone.
    if (!active) _direction = SortDirection::Ascending;
    showDirection(active);
}

void SortButton::Sort() {
    _direction = _direction == SortDirection::Ascending ? SortDirection::Descending : SortDirection::Ascending;
    showDirection(true);
    OnSort(_sortKey, _direction);
}

void SortButton::Click() {
    // Has to come before Sort: HandleSort overwrites _currentSortKey, by which HandleChildClick
    // finds the button to switch off.
    onClick(_sortKey);
    SetActive(true);
    Sort();
}

void SortButtonGroup::Created() {
    for (auto& button : _sortButtons) {
        button->onClick.add(this, &SortButtonGroup::HandleChildClick);
        button->OnSort.add(this, &SortButtonGroup::HandleSort);
    }
}

void SortButtonGroup::HandleSort(SortKey key, SortDirection direction) {
    _currentSortKey = key;
    _currentDirection = direction;
    onSort(key, direction);
}

void SortButtonGroup::HandleChildClick(SortKey key) {
    // The same button again must stay active. Switched off, it would fall back to Ascending, and
    // each further click would give Descending.
    if (key == _currentSortKey || _currentSortKey == SortKey::None) return;
    for (auto& button : _sortButtons)
        if (button->sortKey() == _currentSortKey) return button->SetActive(false);
}

void SortButtonGroup::Init(SortKey sortKey, SortDirection sortDirection) {
    for (auto& button : _sortButtons) {
        bool isChosen = button->sortKey() == sortKey;
        button->Init(button->sortKey(), isChosen ? sortDirection : SortDirection::Ascending);
        // Takes the arrow that Init has just shown off the buttons that weren't chosen.
        button->SetActive(isChosen);
    }
    _currentSortKey = sortKey;
    _currentDirection = sortDirection;
}

void SortButtonGroup::Clear() {
    Disable();
    _currentDirection = SortDirection::Descending;
}

void SortButtonGroup::Disable() {
    for (auto& button : _sortButtons) button->SetActive(false);
    _currentSortKey = SortKey::None;
}

}
