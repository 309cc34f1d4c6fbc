#pragma once

#include "tools/simulation/Simulation.h"

namespace tindlewick::simulation {

struct Share {
    int won = 0, of = 0;
    void add(bool win) { won += win, ++of; }
    std::string text() const;
};

/// What many matches tell about the balance, and about how well both players play.
void report(const std::vector<Outcome>& outcomes);

}
