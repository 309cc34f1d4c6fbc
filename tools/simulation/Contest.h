#pragma once

#include "tools/simulation/Simulation.h"

// The values by which the computer plays compete with each other: what wins more matches of equal armies stays.
namespace tindlewick::simulation {

struct Contest {
    const Ground& ground;
    std::uint64_t seed = 1;
    int rounds = 100;
    unsigned threads = 1;

    /// The same seed gives the same values, however many threads there are.
    gameplay::ai::Parameters improve(gameplay::ai::Parameters from) const;
};

/// For a file that people read and change too.
std::string toText(const std::vector<gameplay::ai::Parameters>& strengths);

}
