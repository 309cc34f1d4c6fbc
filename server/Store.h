#pragma once

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Map.h"
#include "server/Database.h"

namespace tindlewick::server {

/// What a call changes becomes one write, or nothing at all when the call fails.
class Store {
public:
    explicit Store(Database& file) : _file(file) {}

    void commit() {
        Documents documents;
        if (_file.isKept())
            for (auto& [key, change] : _changes) documents.emplace_back(key, change.text());
        _file.write(documents);
        _changes.clear();
    }
    void rollBack() {
        for (auto& [key, change] : _changes) change.undo();
        _changes.clear();
    }

private:
    template <class T> friend class Table;
    struct Change {
        std::function<std::string()> text;
        std::function<void()> undo;
    };
    Database& _file;
    Map<std::string, Change> _changes;    // in their order: what is made first is loaded first
};

/// Documents of one kind by id, in the order in which they were made.
template <class T> class Table {
public:
    Table(Store& store, std::string name) : _store(store), _name(std::move(name)) {}

    const T* find(const std::string& id) const {
        auto* found = _entries.find(id);
        return found && *found ? found->get() : nullptr;
    }
    /// To be changed: made if there is none yet. The reference holds until the entry is removed.
    T& change(const std::string& id) {
        auto& entry = _entries.slot(id);
        remember(id, entry);
        if (!entry) entry = std::make_unique<T>();
        return *entry;
    }
    void remove(const std::string& id) {
        auto& entry = _entries.slot(id);
        remember(id, entry);
        entry = nullptr;
    }
    void clear() {
        for (auto& id : ids([](auto&, auto&) { return true; })) remove(id);
    }
    template <class F> void each(F visit) const {
        for (auto& [id, entry] : _entries)
            if (entry) visit(id, std::as_const(*entry));
    }
    /// Those of which isMeant(id, entry) is true: to change the table while one goes through them.
    template <class F> std::vector<std::string> ids(F isMeant) const {
        std::vector<std::string> found;
        each([&](auto& id, auto& entry) {
            if (isMeant(id, entry)) found.push_back(id);
        });
        return found;
    }

    /// Of documents of other kinds nothing is taken. False: this one can't be read.
    bool load(std::string_view key, std::string_view json) {
        if (!key.starts_with(_name) || key[_name.size()] != '/') return true;
        try {
            _entries.set(std::string(key.substr(_name.size() + 1)), std::make_unique<T>(fromJson<T>(json)));
            return true;
        } catch (const JsonError& error) {
            logError("The server can't read {} any more: {}", key, error.what());
            return false;
        }
    }

private:
    void remember(const std::string& id, const std::unique_ptr<T>& entry) {
        auto key = _name + "/" + id;
        if (_store._changes.contains(key)) return;
        std::shared_ptr<T> before = entry ? std::make_shared<T>(*entry) : nullptr;
        _store._changes.set(key, {[this, id] {
                                      auto* now = find(id);
                                      return now ? toJson(*now) : std::string();
                                  },
                                  [this, id, before] {
                                      auto& entry = _entries.slot(id);
                                      if (before && entry) *entry = std::move(*before);
                                      else entry = before ? std::make_unique<T>(*before) : nullptr;
                                  }});
    }

    Store& _store;
    std::string _name;
    Map<std::string, std::unique_ptr<T>> _entries;
};

}
