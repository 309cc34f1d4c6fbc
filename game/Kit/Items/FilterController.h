#pragma once

#include "engine/widgets/Slider.h"
#include "engine/widgets/Text.h"
#include "engine/widgets/Toggle.h"
#include "game/Core/Items/Filter.h"
#include "game/Kit/NotificationIndicator.h"
#include "game/Kit/SlideIns/SlideIn.h"

// What a list of items is narrowed by, as toggles. A panel has those that its template names.
namespace tindlewick::items {

int CountChoices(const Filter& filter);
inline bool IsNarrow(const Filter& filter) { return CountChoices(filter); }    ///< whether anything is chosen in it

/// Edits a filter that its screen keeps.
class FilterController : public Component {
public:
    void Init(Filter& filter);              ///< it must live until the next one, or as long as the panel
    void Open(Filter* filter = nullptr);    ///< with the one it has, or with another
    void Close();
    bool isOpen() const { return _isOpen; }
    Event<> onFilterChanged;    ///< by its player, once for every press

private:
    void Created() override;
    template <class T> void listen(const Map<T, Ref<Toggle>>& toggles, Filter& (Filter::*update)(T, bool));
    template <class T> void show(const Map<T, Ref<Toggle>>& toggles);
    void FilterQuality(float min, float max);
    Task<> UpdateQuality(int min, int max);
    void showCount();

    Maybe<slideins::SlideIn> _slideIn;
    Map<Rarity, Ref<Toggle>> _rarityToggles;
    Map<PawnType, Ref<Toggle>> _typeToggles;
    Map<Category, Ref<Toggle>> _categoryToggles;
    Map<Level, Ref<Toggle>> _levelToggles;
    Maybe<RangeSlider> _filterQualitySlider;
    Maybe<Text> _qualityText;
    Maybe<Toggle> _onlyEquippedToggle, _onlyOwnedToggle;
    Maybe<kit::NotificationIndicator> _count;    // on the button that opens it: how much is chosen
    FIELDS(onFilterChanged, _slideIn, _rarityToggles, _typeToggles, _categoryToggles, _levelToggles,
           _filterQualitySlider, _qualityText, _onlyEquippedToggle, _onlyOwnedToggle, _count)
    OPERATIONS(Close)

    Filter* _filter = nullptr;
    Latest _qualityUpdate;
    bool _isOpen = false;
};

/// Has a filter of its own and tells its screen of every change.
class FilterbarController : public Component {
public:
    void Toggle() { _filterController->isOpen() ? Close() : Open(); }
    void Open() { _filterController->Open(); }
    void Close() { _filterController->Close(); }
    void Reset();    ///< nothing is chosen any more
    items::Filter& Filter() { return _filter; }
    Event<> OnFilterUpdate;

private:
    void Created() override;
    Ref<FilterController> _filterController;
    FIELDS(_filterController)
    OPERATIONS(Toggle, Open, Close, Reset)
    items::Filter _filter{false};
};

}
