/*
 * Turns owned items into the records a match carries and back again, reads the equipment out of a
 * pawn, and compares an offer's attributes with and without gems. The fixture points the library
 * at the real assets folder and then sets up communication, config and items, so the expected
 * values depend on those assets. Tests get their items from the subsystem through owned() or
 * NFTToItem().
 */
#include "game/Core/Items/MatchItems.h"

#include <gtest/gtest.h>

namespace tindlewick::items {
namespace {

struct MatchItemsTest : testing::Test {
    Application application;
    Entered here{&application};
    ItemSubsystem* items = nullptr;

    MatchItemsTest() {
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        library().single<communication::CommunicationSubsystem>().Setup();
        library().single<config::ConfigSubsystem>().Setup();
        items = &library().single<ItemSubsystem>();
        items->Setup();
    }
    // The nonce goes in as text, while the match item holds it as a number, hence the 7 that the
    // first test expects from "7".
    Item owned(NftType type, Level level, std::string nonce = "7") {
        return *items->NFTToItem(
            {.id = "sword", .nonce = std::move(nonce), .identifier = {type, level}, .quality = 255});
    }
};

TEST_F(MatchItemsTest, ARankLimitsTheLevelAtWhichAnItemCounts) {
    // The rank is a ceiling and raises nothing: Five under SquireII counts as Two, while One under
    // Grandmaster stays One.
    for (auto [level, rank, counts] : {std::tuple(Level::Five, wire::Rank::SquireII, Level::Two),
                                       {Level::One, wire::Rank::Grandmaster, Level::One},
                                       {Level::Five, wire::Rank::Grandmaster, Level::Five}}) {
        auto carried = MatchItemFrom(owned(NftType::KnightWeaponRare1, level), rank, *items);
        EXPECT_EQ(carried.effectiveLevel, counts);
        EXPECT_EQ(carried.level, level);
        EXPECT_EQ(carried.nonce, 7);
        EXPECT_GT(carried.attack, 0);
        // The way back uses the effective level, so the Five of the first row returns as a Two. Id
        // and quality survive the round trip.
        auto back = ToItem(carried, *items);
        ASSERT_TRUE(back);
        EXPECT_EQ(back->itemType.identifier.level, counts);
        EXPECT_EQ(back->nftItem.id, "sword");
        EXPECT_EQ(back->nftItem.quality, 255);
    }
    // A nonce that is not a number to its end becomes 0, not the 12 it starts with.
    EXPECT_EQ(MatchItemFrom(owned(NftType::KnightWeaponRare1, Level::One, "12abc"), {}, *items).nonce, 0);
}

TEST_F(MatchItemsTest, APawnTellsItsItemsAndTheGemsInThem) {
    wire::GameplayPawn pawn{.hitpoints = 120};
    // The third type is unknown to the subsystem and is left out without an error, so two of the
    // three items arrive.
    pawn.items = {{.nft = "bow", .type = NftType::ArcherWeaponEpic1, .effectiveLevel = Level::Three},
                  {.nft = "boots", .type = NftType::ArcherFeetRare1, .effectiveLevel = Level::One},
                  {.nft = "unheard of", .type = NftType(0x7fffffff), .effectiveLevel = Level::One}};
    pawn.gems = {{.nft = "ruby", .type = NftType::GemAttackEpic, .level = Level::Two}};
    // "lost" names no gem in pawn.gems and is passed over. The ruby therefore moves up to index 0
    // of the bow, and the boots, left with nothing, get no entry.
    pawn.sockets.set("bow", {"lost", "ruby"});
    pawn.sockets.set("boots", {"lost"});

    auto equipment = GetEquipment(pawn, *items);
    EXPECT_EQ(equipment.attributes.hitpoints(), 120);
    ASSERT_EQ(equipment.items.size(), 2u);
    EXPECT_EQ(equipment.items[0].itemType.category, Category::Weapon);
    ASSERT_EQ(equipment.gems.size(), 1u) << "an item without gems has no entry";
    auto& gem = equipment.gems.find("bow")->at(0);
    EXPECT_EQ(gem.nftItem.id, "ruby");
    EXPECT_EQ(items->GetGemData(gem.itemType.identifier)->attribute, GemAttribute::Attack);
}

TEST_F(MatchItemsTest, GemsOfAnOfferRaiseWhatItIsWorth) {
    Offer offer;
    offer.nftItem = owned(NftType::KnightWeaponRare1, Level::Three).nftItem;
    // Taken before the gem goes in, so the gem alone accounts for the difference to the second
    // reading.
    auto plain = items->GetAttributeStack(offer)->numbers();
    offer.sockets = {"ruby", ""};
    offer.socketedGems = {{.id = "ruby", .identifier = {NftType::GemAttackLegendary, Level::Five}}};
    auto raised = items->GetAttributeStack(offer)->numbers();
    EXPECT_GT(raised.attack, plain.attack);
    EXPECT_GT(raised.ancientPower, plain.ancientPower);
    EXPECT_FALSE(items->GetAttributeStack(*items->NFTToItem({.identifier = {NftType::PetDoz, Level::None}})));
}

}
}
