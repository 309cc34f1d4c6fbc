#pragma once

#include "protocol/Items.h"

namespace tindlewick::items {

/// Whom a thing makes stronger. Things know nobody who could wear them: whoever keeps the armies answers.
struct Beneficiary {
    struct Gain {
        std::string hero;
        int power = 0;    ///< how much more he has
    };
    explicit Beneficiary(Application&) {}
    std::function<std::optional<Gain>(const Item&)> of = [](auto&) { return std::nullopt; };    ///< none: nobody
    std::function<void(const Item&)> wear = [](auto&) {};                                       ///< he puts it on
};

}
