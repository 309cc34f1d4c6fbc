#pragma once
// A map that keeps the order of insertion. Long ones carry an index, so that finding stays quick.
#include <cstddef>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <utility>
#include <vector>

namespace tindlewick {

template <class K, class V> class Map {
public:
    using Entry = std::pair<K, V>;
    Map() = default;
    Map(std::initializer_list<Entry> entries) {
        for (auto& e : entries) set(e.first, e.second);
    }

    // No operator[] that inserts: entries move when the map grows, and `map[b] = map[a]` would read freed memory.
    void set(const K& key, V value) { slot(key) = std::move(value); }
    V& slot(const K& key) {
        if (auto* found = find(key)) return *found;
        _entries.emplace_back(key, V{});
        if (_entries.size() > 16) indexLast();
        return _entries.back().second;
    }
    V* find(const K& key) { return const_cast<V*>(std::as_const(*this).find(key)); }
    const V* find(const K& key) const {
        if (_slots.empty()) {
            for (auto& e : _entries)
                if (e.first == key) return &e.second;
            return nullptr;
        }
        for (auto slot = hash(key); _slots[slot]; slot = (slot + 1) & (_slots.size() - 1))
            if (auto& e = _entries[_slots[slot] - 1]; e.first == key) return &e.second;
        return nullptr;
    }
    bool erase(const K& key) {
        for (auto e = _entries.begin(); e != _entries.end(); ++e)
            if (e->first == key) {
                _entries.erase(e);
                _slots.clear();
                if (_entries.size() > 16) index();
                return true;
            }
        return false;
    }
    bool contains(const K& key) const { return find(key); }
    std::size_t size() const { return _entries.size(); }
    bool empty() const { return _entries.empty(); }
    void clear() {
        _entries.clear();
        _slots.clear();
    }
    auto begin() { return _entries.begin(); }
    auto end() { return _entries.end(); }
    auto begin() const { return _entries.begin(); }
    auto end() const { return _entries.end(); }
    bool operator==(const Map& other) const { return _entries == other._entries; }

private:
    std::size_t hash(const K& key) const {
        return std::hash<K>{}(key) * 0x9E3779B97F4A7C15ull >> 20 & (_slots.size() - 1);
    }
    void put(std::size_t entry) {
        auto slot = hash(_entries[entry].first);
        while (_slots[slot]) slot = (slot + 1) & (_slots.size() - 1);
        _slots[slot] = std::uint32_t(entry + 1);
    }
    void index() {
        std::size_t size = 64;
        while (size < _entries.size() * 3) size *= 2;
        _slots.assign(size, 0);
        for (std::size_t i = 0; i < _entries.size(); ++i) put(i);
    }
    void indexLast() {
        if (_slots.size() < _entries.size() * 2) index();
        else put(_entries.size() - 1);
    }

    std::vector<Entry> _entries;
    std::vector<std::uint32_t> _slots;    // 1 + entry, by hash; empty for a short map
};

}    // namespace tindlewick
