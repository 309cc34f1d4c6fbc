#include "engine/base/MinMax.h"

#include "engine/base/Numbers.h"

namespace tindlewick {

bool MinMax::parse(std::string_view text, MinMax& range) {
    float values[2];
    if (parseNumbers(text, values, 1)) values[1] = values[0];
    else if (!parseNumbers(text, values, 2)) return false;
    range = {values[0], values[1]};
    return true;
}
void MinMax::print(std::string& out) const {
    float values[] = {min, max};
    printNumbers(values, 2, out);
}

int MinMax::randomInt(Random& source) const { return toInteger(std::floor(random(source))); }
MinMax MinMax::Clamp(float lowest, float highest) const {
    auto clamp = [&](float value) { return std::min(std::max(value, lowest), highest); };
    return {clamp(min), clamp(max)};
}

}
