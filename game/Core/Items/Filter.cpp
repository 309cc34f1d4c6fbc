/*
 * Keeps the choices by which lists of items are narrowed and tests item types against them. For
 * rarity, category, level and pawn type, Choices turns the switches into a bit mask, so that
 * matches() needs only a few bit tests. Each Update method changes its group first, then fires
 * OnUpdate and returns the filter for chaining.
 */
#include "game/Core/Items/Filter.h"

#include "engine/base/Enums.h"

namespace tindlewick::items {

template <class T> void Filter::Choices<T>::add(const std::vector<T>& all) {
    for (auto value : all) choices.set(value, false);
    // The value is off already; the call is made for its rebuild. Without it values and bits would
    // stay empty and a fresh group would match nothing.
    if (!all.empty()) set(all.front(), false);
}

// Rebuilds values and bits from scratch. With 0, 1 and 2 known and only 2 on, bits is 4; with none
// on it is 7. Values must stay below 32 to fit the mask.
template <class T> void Filter::Choices<T>::set(T value, bool isOn) {
    choices.set(value, isOn);
    const bool any = std::ranges::any_of(choices, &std::pair<T, bool>::second);
    values.clear(), bits = 0;
    for (auto& [choice, on] : choices)
        if (on || !any) values.push_back(choice), bits |= 1u << std::uint32_t(choice);
}

Filter::Filter(bool includeBroken) {
    auto rarities = ToList<Rarity>();
    // Common is then no choice at all, so even a filter without a chosen rarity turns it down.
    if (!includeBroken) std::erase(rarities, Rarity::Common);
    _rarities.add(rarities);
    _categories.add(ToList<Category>());
    _levels.add(ToList<Level>());
    _pawnTypes.add(ToList<PawnType>());
}

Filter::Filter(const Filter& other)
    : _rarities(other._rarities),
      _categories(other._categories),
      _levels(other._levels),
      _pawnTypes(other._pawnTypes),
      _nftTypes(other._nftTypes),
      _isOwned(other._isOwned),
      _isEquipped(other._isEquipped) {}

Filter& Filter::UpdateRarities(Rarity rarity, bool value) {
    _rarities.set(rarity, value);
    OnUpdate();
    return *this;
}

Filter& Filter::UpdateCategories(Category category, bool value) {
    _categories.set(category, value);
    // Listeners hear of this three times, first when chests have changed but pets haven't.
    if (category == Category::Miscellaneous)
        UpdateCategories(Category::Chests, value).UpdateCategories(Category::Pets, value);
    OnUpdate();
    return *this;
}

Filter& Filter::UpdateLevels(Level level, bool value) {
    _levels.set(level, value);
    OnUpdate();
    return *this;
}

Filter& Filter::UpdateTypes(PawnType type, bool value) {
    _pawnTypes.set(type, value);
    OnUpdate();
    return *this;
}

Filter& Filter::UpdateNftTypes(const std::vector<NftType>& types, bool value) {
    for (auto type : types)
        if (value) _nftTypes.insert(type);
        else _nftTypes.erase(type);
    OnUpdate();
    return *this;
}

Filter& Filter::UpdateQuality(int min, int max) {
    // An unchanged range tells nobody; the MinMax overload doesn't compare and always fires.
    if (_quality == MinMax(float(min), float(max))) return *this;
    // For example, 0 to 150 becomes 1 to 100.
    return UpdateQuality(MinMax(float(std::clamp(min, 1, 100)), float(std::clamp(max, 1, 100))));
}

Filter& Filter::UpdateQuality(MinMax minMax) {
    _quality = minMax;
    OnUpdate();
    return *this;
}

bool Filter::matches(const ItemType& type) const {
    return _levels.contains(type.identifier.level) && _rarities.contains(type.rarity)
           && _categories.contains(type.category) && _pawnTypes.contains(type.pawnType)
           && (_nftTypes.empty() || _nftTypes.contains(type.identifier.type));
}

}
