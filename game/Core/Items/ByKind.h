#pragma once

#include "protocol/Items.h"

#include <list>
#include <unordered_map>

namespace tindlewick::items {

/// Things found by their id and by their kind; those of a kind in the order in which they came. One that changes costs
/// the same among fifty and among five thousand.
template <class Id, class T> class ByKind {
public:
    using List = std::list<T>;

    /// Takes the place of one with the same id.
    void put(Id id, ItemTypeIdentifier kind, T thing) {
        auto [place, isNew] = _places.try_emplace(std::move(id));
        if (!isNew) _kinds.find(place->second.kind)->erase(place->second.at);
        auto& list = _kinds.slot(kind);
        place->second = {kind, list.insert(list.end(), std::move(thing))};
    }
    bool erase(const Id& id) {
        auto found = _places.find(id);
        if (found == _places.end()) return false;
        _kinds.find(found->second.kind)->erase(found->second.at);
        _places.erase(found);
        return true;
    }
    void clear() { _places.clear(), _kinds.clear(); }

    const T* find(const Id& id) const {
        auto found = _places.find(id);
        return found == _places.end() ? nullptr : &*found->second.at;
    }
    const List& of(ItemTypeIdentifier kind) const {
        static const List none;
        auto* list = _kinds.find(kind);
        return list ? *list : none;
    }
    std::size_t size() const { return _places.size(); }
    /// Kind by kind, in the order in which the kinds came.
    template <class F> void each(F&& call) const {
        for (auto& [kind, list] : _kinds)
            for (auto& thing : list) call(thing);
    }

private:
    struct Place {
        ItemTypeIdentifier kind;
        typename List::iterator at;
    };
    std::unordered_map<Id, Place> _places;
    Map<ItemTypeIdentifier, List> _kinds;
};

}
