/*
 * Prints either a component's template or ring positions for named nodes to standard output, and
 * falls back to a usage text on standard error with exit status 2 when the arguments fit neither.
 */
#include "engine/scene/Skeleton.h"

#include <fmt/format.h>

#include <cmath>
#include <numbers>
#include <span>

using namespace tindlewick;

// Places for nodes of one size, evenly around what lies in their middle, with a little air between them.
static int printAround(float width, float height, std::span<char*> nodes) {
    constexpr float air = 1.1f, turn = 2 * std::numbers::pi_v<float>;
    const float radius = std::hypot(width, height) / 2 * float(nodes.size()) / turn * air;
    for (std::size_t i = 0; i < nodes.size(); ++i) {
        // Dividing by the count, not count - 1, keeps the last node off the first: four nodes get
        // 0, 90, 180 and 270 degrees.
        const float angle = turn * float(i) / float(nodes.size());
        fmt::print("{}: {{at: {:.0f} {:.0f}}}\n", nodes[i], radius * std::cos(angle), radius * std::sin(angle));
    }
    return 0;
}

int main(int count, char** arguments) {
    float width = 0, height = 0;
    // The count test comes first so that both arguments exist and at least one node follows. A
    // malformed size such as "40" falls through to the usage text.
    if (count > 3 && std::string_view(arguments[1]) == "around"
        && std::sscanf(arguments[2], "%fx%f", &width, &height) == 2)
        return printAround(width, height, {arguments + 3, std::size_t(count - 3)});

    Application application;
    // Null covers a wrong argument count too, so one check below handles both.
    auto* type = count == 2 ? findObjectInfo(arguments[1]) : nullptr;
    if (type && type->is(infoOf<Component>()) && !type->isAbstract()) {
        fmt::print("{}", skeletonOf(*type));
        return 0;
    }
    fmt::print(stderr, "skeleton COMPONENT: prints a template for it.\n"
                       "skeleton around WIDTHxHEIGHT NODE NODE …: prints places in a ring for nodes of that size.\n"
                       "Components:\n");
    // Same filter as above, so abstract components are not offered.
    for (auto* one : allObjectInfos())
        if (one->is(infoOf<Component>()) && !one->isAbstract()) fmt::print(stderr, "    {}\n", one->name);
    return 2;
}
