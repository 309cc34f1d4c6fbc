/*
 * Checks how rewards are made readable for the player. The static readers of RewardsSubsystem take
 * a reward's type and its data text and are checked with a table, without an Application.
 * NotificationRewards::From turns what has been received into groups of entries and is given an
 * ItemSubsystem, so its test enters an Application first.
 */
#include "game/Core/Rewards/RewardsSubsystem.h"

#include <gtest/gtest.h>

namespace tindlewick::rewards {
namespace {

using wire::RewardType;

TEST(RewardData, SaysWhatIsPromised) {
    using enum items::Rarity;
    using Item = wire::NFTRewardType;
    using Booster = wire::BoosterType;
    struct Case {
        RewardType type;
        const char* data;
        items::Rarity rarity;
        Item item;
        Booster booster;
    };
    // A rarity may come as a number or a name, so 3 gives Epic and "Rare" gives Rare; fields such
    // as more are passed over. Unreadable text does not throw here: the chest row falls back to
    // Common and is still Item::Item, which its type alone decides.
    const Case cases[] = {
        {RewardType::Dust, "", Common, Item::None, Booster::None},
        {RewardType::Dust, R"({"rarity":3,"more":[1]})", Epic, Item::None, Booster::None},
        {RewardType::Virtual, R"({"rarity":"Rare","slot":"Head"})", Rare, Item::Item, Booster::None},
        {RewardType::Chest, "not even JSON", Common, Item::Item, Booster::None},
        {RewardType::NFT, R"({"rewardType":"Gem"})", Common, Item::Gem, Booster::None},
        {RewardType::NFT, "", Common, Item::None, Booster::None},
        {RewardType::Booster, R"({"type":"SeasonPassXp"})", Common, Item::None, Booster::SeasonPassXp}};
    for (auto& it : cases) {
        SCOPED_TRACE(fmt::format("{} {}", int(it.type), it.data));
        EXPECT_EQ(RewardsSubsystem::GetRarity(it.type, it.data), it.rarity);
        EXPECT_EQ(RewardsSubsystem::GetNFTRewardType(it.type, it.data), it.item);
        EXPECT_EQ(RewardsSubsystem::GetBoosterType(it.type, it.data), it.booster);
    }
    // Unlike the three readers above, this one passes the failure on to its caller.
    EXPECT_ANY_THROW(RewardsSubsystem::GetChestRewardData("{"));
}

TEST(NotificationRewards, ShowsAllThatWasGivenAndNothingElse) {
    Application application({});
    Entered here(&application);
    auto items = Create<items::ItemSubsystem>();
    EXPECT_FALSE(NotificationRewards::From({}, *items));

    wire::ReceivedReward reward;
    reward.transactionIds = {"one"};
    // A transaction id alone is enough for a result, though an empty one.
    EXPECT_TRUE(NotificationRewards::From(reward, *items)->isEmpty());

    for (int unread : {30, 20}) {
        auto& chest = reward.pendingChests.emplace_back();
        chest.nftType = items::NftType::MiscChestSftBasic;
        chest.estimatedItems = unread;
    }
    // An amount of zero makes no entry, so only the 25 of Epic are shown.
    reward.dust.set(items::Rarity::Rare, 0);
    reward.dust.set(items::Rarity::Epic, 25);
    reward.items.push_back({items::NftType::KnightWeaponRare1, items::Level::One, 7});    // the catalogue is empty
    reward.runestones = 50;
    reward.energies.push_back({assets::EnergyType::Stamina, 3});
    auto shown = *NotificationRewards::From(reward, *items);
    ASSERT_EQ(shown.chests.size(), 1u) << "all chests of one reward stand together";
    EXPECT_EQ(shown.chests[0].amount, 10);
    ASSERT_EQ(shown.dusts.size(), 1u);
    EXPECT_EQ(shown.dusts[0].amount, 25);
    EXPECT_TRUE(shown.items.empty());
    ASSERT_EQ(shown.miscRewards.size(), 2u);
    EXPECT_EQ(shown.miscRewards[0].rewardType, RewardType::Runestones);
    EXPECT_EQ(shown.miscRewards[1].energyType, assets::EnergyType::Stamina);
}

}
}
