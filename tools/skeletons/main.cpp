#include "engine/scene/Skeleton.h"

#include <fmt/format.h>

using namespace tindlewick;

int main(int count, char** arguments) {
    Application application;
    auto* type = count == 2 ? findObjectInfo(arguments[1]) : nullptr;
    if (type && type->is(infoOf<Component>()) && !type->isAbstract()) {
        fmt::print("{}", skeletonOf(*type));
        return 0;
    }
    fmt::print(stderr, "skeleton COMPONENT: prints a template for it. There are:\n");
    for (auto* one : allObjectInfos())
        if (one->is(infoOf<Component>()) && !one->isAbstract()) fmt::print(stderr, "    {}\n", one->name);
    return 2;
}
