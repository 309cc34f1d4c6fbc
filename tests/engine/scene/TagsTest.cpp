/*
 * Checks that tags can be found through the store asset they name, by type, by a condition or by a
 * value. The stores and the tagged objects come from texts in memory; a tag is found once a frame
 * has run after Instantiate, and no longer once its destruction has been carried out.
 */
#include "engine/scene/Tags.h"

#include <gtest/gtest.h>

namespace tindlewick {

// Shop is zero and so the value of a tag whose file gives none, as with the root of Menu.
ENUM(Spot, std::int32_t, Shop = 0, Army)
class SpotStore : public TypedTagStore<Spot> {};
DATA_ASSET(SpotStore, DataAsset)
class SpotTag : public TypedTag<Spot, SpotStore> {
    // The files write these names without the underscore, as store and value.
    FIELDS(_store, _value)
};
COMPONENT(SpotTag, Component)

class Ground : public Tag {};
COMPONENT(Ground, Tag)
class Water : public Ground {};
COMPONENT(Water, Ground)

struct TagsTest : testing::Test {
    Application application;
    void files(std::vector<std::pair<std::string, std::string>> all) {
        library().setSource(std::make_shared<TextSource>(all));
    }
};

TEST_F(TagsTest, ATagIsFoundFromItsStartToItsEnd) {
    // The root names no store, so the first Ground found has to be Meadow. Pond is a Water and
    // counts as a Ground too, because Water derives from it.
    files({{"Grounds.yaml", "!GenericTagStore\n"},
           {"Map.yaml", "!Ground\nstore: none\nMeadow: !Ground {store: Grounds}\nPond: !Water {store: Grounds}\n"}});
    auto& grounds = library().asset<GenericTagStore>("Grounds");
    auto* map = Instantiate(library().get("Map"));
    EXPECT_FALSE(grounds.Has<Ground>());
    application.step(0.1);
    EXPECT_EQ(grounds.Get<Ground>()->object().name(), "Meadow");
    EXPECT_EQ(grounds.Get<Ground>([](Ground& one) { return one.object().name() == "Pond"; }), grounds.Get<Water>());
    // Being inactive does not take a tag out of its store; only destruction does.
    map->child("Pond")->setActive(false);
    EXPECT_TRUE(grounds.Has<Water>());
    Destroy(map->child("Pond"));
    application.step(0.1);
    EXPECT_FALSE(grounds.Has<Water>());
    EXPECT_TRUE(grounds.Has<Ground>());
}

TEST_F(TagsTest, ATypedTagIsFoundByItsValue) {
    files({{"Spots.yaml", "!SpotStore\n"},
           {"Menu.yaml", "!SpotTag\nstore: Spots\nArmy: !SpotTag {store: Spots, value: Army}\n"}});
    Instantiate(library().get("Menu"));
    application.step(0.1);
    // The inner lambda copies spot, since the parameter of the outer one is gone by the time the
    // store calls it.
    auto at = [](Spot spot) { return [spot](SpotTag& tag) { return tag.Value() == spot; }; };
    auto& spots = library().asset<SpotStore>("Spots");
    EXPECT_EQ(spots.Get<SpotTag>(at(Spot::Army))->object().name(), "Army");
    EXPECT_EQ(spots.Get<SpotTag>(at(Spot::Shop))->object().name(), "Menu(Clone)");
}

}
