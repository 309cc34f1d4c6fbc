/*
 * Lets a list be sorted by pressing one of several buttons. A button holds a key and a direction;
 * its group listens to the buttons, remembers the pair that counts and passes it on through
 * onSort. A screen calls Init for the order it starts with and hears of later ones by the event.
 */
#pragma once

#include "engine/widgets/Toggle.h"
#include "game/Core/Player/Sorting.h"

namespace tindlewick::kit {

using player::SortDirection, player::SortKey, player::SortModeDefinition;

/// Sorts by its key; pressed again, the other way round.
class SortButton : public Component {
public:
    void Init(SortKey key, SortDirection direction);
    // With false the direction goes back to Ascending as well.
    void SetActive(bool active);
    void Click();
    void Sort();
    SortKey sortKey() const { return _sortKey; }
    SortDirection sortDirection() const { return _direction; }
    Event<SortKey> onClick;
    Event<SortKey, SortDirection> OnSort;

private:
    void Created() override;
    void showDirection(bool active);

    Ref<Toggle> _toggle;
    Maybe<SceneObject> _directionIndicatorAsc, _directionIndicatorDesc;    // none: it has only one order
    SortKey _sortKey = SortKey::None;
    Map<SortKey, Ref<SceneObject>> _sortDisplays;
    FIELDS(onClick, _toggle, _directionIndicatorAsc, _directionIndicatorDesc, _sortKey, _sortDisplays)
    OPERATIONS(Click)

    SortDirection _direction = SortDirection::Ascending;
    bool _active = false;
};

/// Keeps one of its buttons active, and tells the screen how to sort.
class SortButtonGroup : public Component {
public:
    void Init(SortKey sortKey, SortDirection sortDirection);
    // Like Disable, but sortDirection() answers Descending afterwards.
    void Clear();
    // Leaves no button active and the key at None; the direction stays what it was.
    void Disable();
    SortKey sortKey() const { return _currentSortKey; }
    SortDirection sortDirection() const { return _currentDirection; }
    Event<SortKey, SortDirection> onSort;

private:
    void Created() override;
    void HandleChildClick(SortKey key);
    void HandleSort(SortKey key, SortDirection direction);

    // Each key should belong to one button: the search for the one to switch off ends at the first
    // match.
    std::vector<Ref<SortButton>> _sortButtons;
    FIELDS(onSort, _sortButtons)

    SortKey _currentSortKey = SortKey::None;
    SortDirection _currentDirection = SortDirection::Ascending;
};

}
