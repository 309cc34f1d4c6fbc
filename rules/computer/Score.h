#pragma once

#include "engine/base/Type.h"

#include <string_view>

namespace tindlewick::gameplay::ai {

/// What a candidate is worth, and how that came about. Messages are literals.
class Score {
public:
    struct Entry {
        enum class ChangeType { Multiply, Increase, Decrease } type;
        float value, score;    ///< what it was changed by, and what it was then
        std::string_view message;
    };

    Score() = default;
    /// One without a history costs a fraction: whole turns are weighed by thousands of them.
    explicit Score(bool isTold) : _isTold(isTold) {}

    float Value() const { return _value; }
    const std::vector<Entry>& History() const { return _history; }

    Score& Increase(float value, std::string_view message, bool applies = true) {
        return change(Entry::ChangeType::Increase, _value + value, value, message, applies);
    }
    Score& Decrease(float value, std::string_view message, bool applies = true) {
        return change(Entry::ChangeType::Decrease, _value - value, value, message, applies);
    }
    Score& Multiply(float value, std::string_view message, bool applies = true) {
        return change(Entry::ChangeType::Multiply, _value * value, value, message, applies);
    }
    Score& Combine(const Score& other, std::string_view message) { return Increase(other._value, message); }

private:
    Score& change(Entry::ChangeType type, float result, float value, std::string_view message, bool applies) {
        if (!applies) return *this;
        _value = result;
        if (!_isTold) return *this;
        if (_history.empty()) _history.reserve(16);    // as many as most have: there are hundreds of scores
        _history.push_back({type, value, result, message});
        return *this;
    }

    float _value = 0;
    bool _isTold = true;
    std::vector<Entry> _history;
};

}
