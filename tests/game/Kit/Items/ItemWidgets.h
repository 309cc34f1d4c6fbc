/*
 * Gives widget tests the game's own assets and makes items and item views from its catalogue.
 * SetUp has to run first, because thing() asks ItemSubsystem for the type and view() wraps what
 * thing() returns.
 */
#pragma once

#include "game/Kit/Items/ItemEquipmentController.h"
#include "game/Kit/Items/ItemView.h"
#include "tests/engine/widgets/Widgets.h"

namespace tindlewick::items {

/// Widgets of the kit with the game's own catalogue.
struct ItemWidgetTest : WidgetTest {
    void SetUp() override {
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        library().single<communication::CommunicationSubsystem>().Setup();
        library().single<config::ConfigSubsystem>().Setup();
        library().single<ItemSubsystem>().Setup();
        library().single<settings::SettingsSubsystem>().Start();
    }
    static Item thing(NftType type, Level level, int quality = 100, std::string id = "") {
        auto known = library().single<ItemSubsystem>().GetItemTypeByIdentifier({type, level});
        // A type and level that the catalogue doesn't know still give an item, with a type built
        // from the two alone.
        return {known ? *known : ItemType::From(type, level), {.id = std::move(id), .quality = quality}};
    }
    static Pin<ItemView> view(NftType type, Level level, int quality = 100, std::string id = "") {
        return Create<ItemView>(thing(type, level, quality, std::move(id)));
    }
};

}
