/*
 * Puts a filter's values onto toggles and a quality slider, and writes the player's presses back
 * into it. The panel keeps a mere pointer to the filter, so Init has to come before a press has
 * any effect. Loading sets the toggles without notice, while a press changes the filter first and
 * then fires onFilterChanged. Quality goes through a delayed task instead. The bar owns a filter,
 * hands it to the panel and passes the panel's event on to its screen.
 */
#include "game/Kit/Items/FilterController.h"

#include "engine/base/Enums.h"
#include "engine/base/Percent.h"

namespace tindlewick::items {

COMPONENT(FilterController, Component)
COMPONENT(FilterbarController, Component)

int CountChoices(const Filter& filter) {
    auto count = [&](auto values) {
        return int(std::ranges::count_if(values, [&](auto value) { return filter.GetValue(value); }));
    };
    const auto isOn = [&](Category category) { return filter.GetValue(category); };
    // Chests and Pets that are on together with Miscellaneous don't count for themselves: with all
    // three on, the categories give 3 - 2 = 1. Without Miscellaneous each of them counts.
    const int alongWithOthers = isOn(Category::Miscellaneous) ? isOn(Category::Chests) + isOn(Category::Pets) : 0;
    // The NFT types count as one however many there are, and so does a quality other than 1 to
    // 100.
    return count(ToList<Rarity>()) + count(ToList<Category>()) - alongWithOthers + count(ToList<Level>())
           + count(ToList<PawnType>()) + !filter.NftTypes().empty() + !(filter.Quality() == MinMax(1, 100))
           + filter.IsOwned() + filter.IsEquipped();
}

// ---- the panel ---------------------------------------------------------------------------------------------------
template <class T>
void FilterController::listen(const Map<T, Ref<Toggle>>& toggles, Filter& (Filter::*update)(T, bool)) {
    for (auto& [key, toggle] : toggles)
        if (toggle)
            toggle->onValueChanged.add(this, [this, update, key = key](bool isOn) {
                // A toggle can be pressed before Init has given a filter.
                if (!_filter) return;
                (_filter->*update)(key, isOn);
                onFilterChanged();
            });
}

void FilterController::Created() {
    listen(_rarityToggles, &Filter::UpdateRarities);
    listen(_typeToggles, &Filter::UpdateTypes);
    listen(_categoryToggles, &Filter::UpdateCategories);
    listen(_levelToggles, &Filter::UpdateLevels);
    auto listenTo = [this](const Ref<Toggle>& toggle, void (Filter::*set)(bool)) {
        if (!toggle) return;
        toggle->onValueChanged.add(this, [this, set](bool isOn) {
            if (!_filter) return;
            (_filter->*set)(isOn);
            onFilterChanged();
        });
    };
    listenTo(_onlyEquippedToggle, &Filter::setIsEquipped);
    listenTo(_onlyOwnedToggle, &Filter::setIsOwned);
    if (_filterQualitySlider) _filterQualitySlider->onValueChanged.add(this, &FilterController::FilterQuality);
}

void FilterController::showCount() {
    if (!_count || !_filter) return;
    const int count = CountChoices(*_filter);
    SetActiveSafe(&_count->object(), count > 0);
    _count->Init(count);
}

template <class T> void FilterController::show(const Map<T, Ref<Toggle>>& toggles) {
    for (auto& [key, toggle] : toggles)
        if (toggle) toggle->SetIsOnWithoutNotify(_filter->GetValue(key));
}

void FilterController::Init(Filter& filter) {
    _qualityUpdate.end();    // it was meant for the last one
    _filter = &filter;
    // Taking the listener off first keeps a second Init with the same filter from adding it twice.
    filter.OnUpdate.remove(this, &FilterController::showCount);
    filter.OnUpdate.add(this, &FilterController::showCount);
    showCount();
    show(_rarityToggles);
    show(_typeToggles);
    show(_categoryToggles);
    show(_levelToggles);
    if (_onlyEquippedToggle) _onlyEquippedToggle->SetIsOnWithoutNotify(filter.IsEquipped());
    if (_onlyOwnedToggle) _onlyOwnedToggle->SetIsOnWithoutNotify(filter.IsOwned());
    if (!_filterQualitySlider) return;
    auto quality = filter.Quality().Clamp(1, 100);
    _filterQualitySlider->setRange(1, 100);
    _filterQualitySlider->setValues(quality.min, quality.max);
    // Called by hand to fill in the text; where the range already equals the filter's, it starts
    // no update.
    FilterQuality(quality.min, quality.max);
}

void FilterController::Open(Filter* filter) {
    if (filter) Init(*filter);
    // Without a slide-in _isOpen stays false; with one, a second Open doesn't show it again.
    if (_slideIn && !std::exchange(_isOpen, true)) _slideIn->Show();
}

void FilterController::Close() {
    if (_slideIn && std::exchange(_isOpen, false)) _slideIn->Hide(false, false);
}

void FilterController::FilterQuality(float min, float max) {
    // Fractions are cut off, so 12.7 to 80.2 is shown and kept as 12 to 80. A range that is back
    // at the filter's own ends the update that was still waiting.
    int low = int(min), high = int(max);
    if (_qualityText) _qualityText->setText(percent(fmt::format("{}–{}", low, high)));
    if (_filter && !(_filter->Quality() == MinMax(float(low), float(high)))) UpdateQuality(low, high).forget();
    else _qualityUpdate.end();
}

// A list that is built anew at every step would stop the finger.
Task<> FilterController::UpdateQuality(int min, int max) {
    co_await scope.join();
    co_await _qualityUpdate.newest();
    co_await Delay(250);
    // The filter is changed first, so that listeners of onFilterChanged find the new range in it.
    _filter->UpdateQuality(min, max);
    onFilterChanged();
}

// ---- the bar -----------------------------------------------------------------------------------------------------
void FilterbarController::Created() {
    _filterController->Init(_filter);
    _filterController->onFilterChanged.add(this, [this] { OnFilterUpdate(); });
}

void FilterbarController::Reset() {
    auto clear = [this]<class T>(items::Filter& (items::Filter::*update)(T, bool)) {
        for (auto value : ToList<T>())
            if (_filter.GetValue(value)) (_filter.*update)(value, false);
    };
    clear(&items::Filter::UpdateRarities);
    clear(&items::Filter::UpdateCategories);
    clear(&items::Filter::UpdateLevels);
    clear(&items::Filter::UpdateTypes);
    _filter.UpdateQuality(1, 100);
    _filter.setIsOwned(false);
    _filter.setIsEquipped(false);
    // Sets the toggles without notice and ends a quality update still waiting, which would
    // otherwise bring its old range back. As no toggle reports anything, the screen is told by
    // hand below, once for the whole reset.
    _filterController->Init(_filter);
    OnFilterUpdate();
}

}
