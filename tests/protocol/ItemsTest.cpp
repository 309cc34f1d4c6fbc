/*
 * Checks that item codes decode into pawn type, category, rarity and level, that a lookup by those
 * traits finds the code again, and that offers, pending chests and received rewards derive their
 * values correctly. The tests fill their own records and share no state, so their order doesn't
 * matter.
 */
#include "protocol/Items.h"
#include "protocol/Rewards.h"

#include <gtest/gtest.h>

using namespace tindlewick;
using namespace tindlewick::items;

namespace {

TEST(ItemType, ComesFromTheCode) {
    struct Case {
        NftType type;
        PawnType pawnType;
        Category category;
        Rarity rarity;
        Level level;
    } cases[] = {
        {NftType(0x31400000), PawnType::Archer, Category::Legs, Rarity::Epic, Level::Three},
        {NftType(0x00100001), PawnType::Knight, Category::Chest, Rarity::Common, Level::None},
        {NftType::ClericHeadLegendary1, PawnType::Cleric, Category::Head, Rarity::Legendary, Level::Three},
        {NftType::GemDefenseRare, PawnType::Mage, Category::Weapon, Rarity::Common, Level::None},
        {NftType::GemQualityLegendary, PawnType::None, Category::Weapon, Rarity::Common, Level::None},
        {NftType::PetDoz, PawnType::Knight, Category::Weapon, Rarity::Common, Level::None},
    };
    // Level Three is passed in each round, so a None in the table means the code overrules the
    // argument. A gem's own rarity doesn't show either: GemDefenseRare decodes as Common.
    for (auto& c : cases)
        EXPECT_EQ(ItemType::From(c.type, Level::Three), (ItemType{{c.type, c.level}, c.rarity, c.category, c.pawnType}))
            << std::hex << unsigned(c.type);
    // The pet codes end at 0xB0000010; the next one up must no longer count as a pet.
    EXPECT_EQ(ToPet(NftType(0xB0000004)), Pet::Zuver);
    EXPECT_EQ(ToPet(NftType(0xB0000010)), Pet::Roviz);
    EXPECT_FALSE(IsPet(NftType(0xB0000011)));
}

TEST(ItemType, IsFoundByWhatItIs) {
    EXPECT_EQ(GetItemType(PawnType::Knight, Category::Weapon, Rarity::Uncommon).identifier,
              (ItemTypeIdentifier{NftType(0x10000000), Level::One}));
    EXPECT_EQ(GetItemType(PawnType::Archer, Category::Chest, Rarity::Rare).identifier.type, NftType(0x21100000));
    EXPECT_EQ(GetItemType(PawnType::Knight, Category::Weapon, Rarity::Common).identifier,
              (ItemTypeIdentifier{NftType::KnightWeaponBroken1, Level::None}));
    EXPECT_THROW(GetItemType(PawnType::Commander, Category::Weapon, Rarity::Common), std::invalid_argument);
}

TEST(Offer, KeepsAnyPriceAndSurvivesABadOne) {
    wire::Offer offer{.nftIdentifier = "ABC", .nonce = 7, .price = "123456789012345678901234567890"};
    EXPECT_EQ(Offer::From(offer, {}, {}).price.text(), offer.price);
    EXPECT_EQ(Offer::From(offer, {}, {}).nftItem.id, "ABC-7");
    // Text that is no number becomes a price of 0; nothing is thrown.
    offer.price = "much";
    EXPECT_EQ(Offer::From(offer, {}, {}).price, 0);
}

TEST(PendingChest, CountsItsPackages) {
    wire::PendingChest chest{
        .items = std::vector<wire::NakamaItem>(7), .finished = true, .estimatedItems = 11, .itemsRead = 5};
    EXPECT_EQ(chest.GetChests(true), 1);
    EXPECT_EQ(chest.GetChests(false), 2);
    // Seven items are at hand and eleven are estimated, so the count rises from 2 to 3 while the
    // chest is unfinished.
    chest.finished = false;
    EXPECT_EQ(chest.GetChests(false), 3);
    // A package size of zero must not end in a division; the count falls back to one.
    chest.packageSize = 0;
    EXPECT_EQ(chest.GetChests(false), 1);
}

TEST(ReceivedReward, AddsUp) {
    wire::ReceivedReward sum{.dust = {{Rarity::Rare, 2}, {Rarity::Epic, 1}}};
    sum.Add({.dust = {{Rarity::Rare, 3}}, .seasonPassPremium = true, .transactionIds = {"t"}});
    // This reward carries neither dust nor a season pass: Rare stays at 2 + 3, Epic keeps its 1,
    // and the flag set before must not be cleared.
    sum.Add({.transactionIds = {"u"}, .runestones = 4});
    EXPECT_EQ(sum.dust, (Map<Rarity, std::int32_t>{{Rarity::Rare, 5}, {Rarity::Epic, 1}}));
    EXPECT_EQ(sum.transactionIds, (std::vector<std::string>{"t", "u"}));
    EXPECT_TRUE(sum.seasonPassPremium);
    sum.Clear();
    EXPECT_TRUE(sum.IsEmpty());
}

}
