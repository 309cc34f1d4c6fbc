/*
 * Loads the game's assets outside Texts/, then what is listed as a later reference, then a
 * skeleton of each component type that isn't abstract. Both tests give the library its source
 * before they ask it for anything. An exception is caught and noted for its own item, so the loop
 * goes on to the next.
 */
#include "engine/scene/Library.h"
#include "engine/scene/Skeleton.h"

#include <gtest/gtest.h>

namespace tindlewick {

// A designer's slip shows here, by file and line, and not when a player opens the screen.
TEST(AllAssets, CanBeLoadedAndNameWhatThereIs) {
    Application application;
    library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
    auto paths = library().paths();
    // Without files the loops below would pass and check nothing.
    ASSERT_FALSE(paths.empty()) << "run it in the top folder";
    for (auto& path : paths) {
        if (path.starts_with("Texts/")) continue;    // read by its owner
        try {
            library().any(path);
        } catch (const std::exception& error) { ADD_FAILURE() << error.what(); }
    }
    // Runs over a copy, so loading can't disturb the loop if it changes the list.
    for (auto& reference : std::vector(library().laterReferences)) {
        auto* type = findObjectInfo(reference.type);
        try {
            if (!type) throw AuthoringError(fmt::format("{} is no described type", reference.type));
            library().load(*type, reference.path);
        } catch (const std::exception& error) { ADD_FAILURE() << reference.place << ": " << error.what(); }
    }
}

TEST(AllAssets, EveryComponentHasASkeletonThatLoads) {
    for (auto* type : allObjectInfos()) {
        if (!type->is(infoOf<Component>()) || type->isAbstract()) continue;
        Application application;
        auto text = skeletonOf(*type);
        // No folder stands behind this text, so a skeleton has to load by itself.
        library().setSource(
            std::make_shared<TextSource>(std::vector<std::pair<std::string, std::string>>{{"Skeleton.yaml", text}}));
        try {
            library().get("Skeleton");
        } catch (const std::exception& error) { ADD_FAILURE() << error.what() << "\n" << text; }
    }
}

}
