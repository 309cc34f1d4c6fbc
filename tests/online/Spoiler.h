/*
 * Damages a random share of answers in place. One in twenty of those is cut in half, one in twenty
 * becomes a web page, and the rest are parsed as JSON, changed at one spot and written back. The
 * spot is found by walking down from the root, one random child at a time. Each draw comes from
 * one generator, so the damage depends on the order of the answers too.
 */
#pragma once

#include "engine/base/Random.h"

#include <atomic>
#include <boost/json.hpp>
#include <memory>

namespace tindlewick::online {

/// Spoils a share of all answers: one value in each is missing, of another kind, or beyond all measure. The seed
/// decides which. It is called on the server's thread; copies go on together.
class Spoiler {
public:
    Spoiler(std::uint64_t seed, float share) : _shared(std::make_shared<Shared>(Random(seed), share)) {}
    void operator()(std::string& answer) {
        auto& chance = _shared->chance;
        // While it rests, or for an empty answer, nothing is drawn, so such answers leave the
        // sequence of the seed where it was.
        if (!_shared->isAwake || answer.empty() || chance.value() >= _shared->share) return;
        ++_shared->spoilt;
        const int kind = chance.range(0, 20);
        if (kind == 0) return answer.resize(answer.size() / 2);
        if (kind == 1) return void(answer = "<html>Welcome</html>");
        boost::system::error_code error;
        auto whole = boost::json::parse(answer, error);
        if (error) return;
        spoil(whole);
        answer = boost::json::serialize(whole);
    }
    void rest(bool rests) { _shared->isAwake = !rests; }
    int spoilt() const { return _shared->spoilt; }

private:
    struct Shared {
        Shared(Random chance, float share) : chance(chance), share(share) {}
        Random chance;
        float share;
        // Atomic, as a test may read the count and flip the switch while the server's thread is
        // answering.
        std::atomic<int> spoilt = 0;
        std::atomic<bool> isAwake = true;
    };

    // The deeper it lies, the more of it is left to be read.
    void spoil(boost::json::value& value) {
        auto& chance = _shared->chance;
        auto* object = value.if_object();
        auto* list = value.if_array();
        const auto size = object ? object->size() : list ? list->size() : 0;
        // A plain value or an empty list has nothing below it and is always replaced; anything
        // else is replaced whole one time in six. This is what ends the descent.
        if (!size || chance.range(0, 6) == 0) return replace(value);
        // The upper bound has to be exclusive: with three children it draws 0, 1 or 2.
        const auto at = std::size_t(chance.range(0, int(size)));
        const bool isLost = chance.range(0, 8) == 0;
        if (object) {
            auto entry = object->begin() + std::ptrdiff_t(at);
            if (isLost) object->erase(entry);
            else spoil(entry->value());
        } else if (isLost) list->erase(list->begin() + std::ptrdiff_t(at));
        else if (chance.range(0, 10) == 0) list->push_back(boost::json::value((*list)[at]));    // twice
        else spoil((*list)[at]);
    }
    void replace(boost::json::value& value) {
        const boost::json::value others[] = {nullptr,
                                             true,
                                             "",
                                             "nobody",
                                             "<size=900><b>{0}",
                                             boost::json::string(50'000, 'x'),
                                             0,
                                             -1,
                                             1'000'000'000'000'000,
                                             0.5,
                                             1e300,
                                             boost::json::object(),
                                             boost::json::array(),
                                             boost::json::array({1, 2})};
        value = others[_shared->chance.range(0, int(std::size(others)))];
    }

    std::shared_ptr<Shared> _shared;
};

}
