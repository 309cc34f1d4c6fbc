#pragma once

#include "protocol/Items.h"

namespace tindlewick::items {

/// A number of somebody that gets better.
struct Better {
    Attribute attribute{};
    AttributeValue before, after;
};

/// Whom a thing makes stronger. Things know nobody who could wear them: whoever keeps the armies answers.
struct Beneficiary {
    struct Gain {
        std::string hero;
        int power = 0;                 ///< how much more he has
        std::vector<Better> better;    ///< by it, the greatest change first
    };
    explicit Beneficiary(Application&) {}
    std::function<std::optional<Gain>(const Item&)> of = [](auto&) { return std::nullopt; };    ///< none: nobody
    std::function<void(const Item&)> wear = [](auto&) {};                                       ///< he puts it on
};

}
