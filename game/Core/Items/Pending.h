/*
 * Maps each waiting thing to the transactions it waits for. Transactions enter through add and
 * leave through end, which strikes one from all things at once, while remove and clear forget
 * things whatever they wait for. A thing whose last transaction ends loses its entry, so empty()
 * need only look at the map.
 */
#pragma once

#include <algorithm>
#include <string>
#include <unordered_map>
#include <vector>

namespace tindlewick::items {

/// What waits for the server to end a transaction. A thing can wait for several.
template <class Id> class Pending {
public:
    // Adding the same transaction twice counts once.
    void add(const Id& id, const std::string& transactionId) {
        auto& waiting = _transactions[id];
        if (std::ranges::find(waiting, transactionId) == waiting.end()) waiting.push_back(transactionId);
    }
    void remove(const Id& id) { _transactions.erase(id); }
    void end(const std::string& transactionId) {
        for (auto entry = _transactions.begin(); entry != _transactions.end();) {
            std::erase(entry->second, transactionId);
            // erase returns the following entry, so the loop steps on by itself only when the
            // entry stays. If one thing waits for t1 and t2 and another for t1, ending t1 leaves
            // the first with t2 and drops the second.
            entry = entry->second.empty() ? _transactions.erase(entry) : std::next(entry);
        }
    }
    void clear() { _transactions.clear(); }

    int count(const Id& id) const {
        // Looked up with find, as operator[] would create an empty entry.
        auto found = _transactions.find(id);
        return found == _transactions.end() ? 0 : int(found->second.size());
    }
    bool waitsFor(const Id& id, const std::string& transactionId) const {
        auto found = _transactions.find(id);
        return found != _transactions.end() && std::ranges::count(found->second, transactionId);
    }
    bool empty() const { return _transactions.empty(); }
    void collect(std::vector<std::string>& transactionIds) const {    ///< each once
        for (auto& [id, waiting] : _transactions)
            for (auto& transaction : waiting)
                if (std::ranges::find(transactionIds, transaction) == transactionIds.end())
                    transactionIds.push_back(transaction);
    }

private:
    std::unordered_map<Id, std::vector<std::string>> _transactions;
};

}
