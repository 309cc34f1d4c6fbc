#pragma once

#include "engine/base/MinMax.h"
#include "protocol/Items.h"

#include <set>

namespace tindlewick::items {

/// What a list of items is narrowed by. A group in which nothing is chosen narrows nothing.
class Filter {
public:
    explicit Filter(bool includeBroken);
    Filter Copy() const { return *this; }    ///< the same choices, any quality, nobody listening

    Filter& UpdateRarities(Rarity rarity, bool value);
    Filter& UpdateCategories(Category category, bool value);    ///< with Miscellaneous go chests and pets
    Filter& UpdateLevels(Level level, bool value);
    Filter& UpdateTypes(PawnType type, bool value);
    Filter& UpdateNftType(NftType type, bool value) { return UpdateNftTypes({type}, value); }
    Filter& UpdateNftTypes(const std::vector<NftType>& types, bool value);
    Filter& UpdateQuality(int min, int max);    ///< whole percent, 1 to 100
    Filter& UpdateQuality(MinMax minMax);
    void setIsOwned(bool value) { _isOwned = value, OnUpdate(); }
    void setIsEquipped(bool value) { _isEquipped = value, OnUpdate(); }

    const std::vector<Rarity>& Rarities() const { return _rarities.values; }
    const std::vector<Category>& Categories() const { return _categories.values; }
    const std::vector<Level>& Levels() const { return _levels.values; }
    const std::vector<PawnType>& PawnTypes() const { return _pawnTypes.values; }
    const std::set<NftType>& NftTypes() const { return _nftTypes; }    ///< none: all
    MinMax Quality() const { return _quality; }
    bool IsOwned() const { return _isOwned; }          ///< only kinds of which the player has something
    bool IsEquipped() const { return _isEquipped; }    ///< only what a pawn wears

    bool GetValue(Rarity value) const { return _rarities.isOn(value); }
    bool GetValue(Category value) const { return _categories.isOn(value); }
    bool GetValue(Level value) const { return _levels.isOn(value); }
    bool GetValue(PawnType value) const { return _pawnTypes.isOn(value); }

    /// By level, rarity, category, class and code. What the player has and wears only the store knows.
    bool matches(const ItemType& type) const;

    Event<> OnUpdate;

private:
    Filter(const Filter& other);

    template <class T> struct Choices {
        Map<T, bool> choices;
        std::vector<T> values;    // those that are on; all, if none is
        std::uint32_t bits = 0;

        void add(const std::vector<T>& all);
        void set(T value, bool isOn);
        bool isOn(T value) const {
            auto* found = choices.find(value);
            return found && *found;
        }
        bool contains(T value) const { return std::uint32_t(value) < 32 && bits >> std::uint32_t(value) & 1; }
    };

    Choices<Rarity> _rarities;
    Choices<Category> _categories;
    Choices<Level> _levels;
    Choices<PawnType> _pawnTypes;
    std::set<NftType> _nftTypes;
    MinMax _quality{1, 100};
    bool _isOwned = false, _isEquipped = false;
};

}
