#pragma once

#include "protocol/Items.h"

namespace tindlewick::items {

/// A number of somebody that gets better.
struct Better {
    Attribute attribute{};
    AttributeValue before, after;
};

/// Whom things make stronger. They know nobody who could wear them: whoever keeps the armies answers.
struct Beneficiary {
    struct Gain {
        std::string hero;
        int power = 0;                 ///< how much more he has
        std::vector<Better> better;    ///< by them, the greatest change first
    };
    explicit Beneficiary(Application&) {}
    /// Each who would be better off with some of them, the greatest gain in power first.
    std::function<std::vector<Gain>(const std::vector<Item>&)> of = [](auto&) { return std::vector<Gain>(); };
    std::function<void(const std::vector<Item>&)> wear = [](auto&) {};    ///< they put them on
};

}
