/*
 * Checks how rewards are shown, from a single card through boxes and the view for new items to
 * sockets and chests. The tests fill a controller with Init, step the time and read texts,
 * positions and active nodes from the scene. Timing matters in many of them, as cards land in
 * turn, the view closes after a delay and a chest takes a while to open.
 */
#include "game/Core/Items/Beneficiary.h"
#include "game/Kit/Items/AddItemsController.h"
#include "game/Kit/Items/Helps.h"
#include "game/Kit/Items/ItemSocketController.h"
#include "game/Kit/Items/OpenChestController.h"
#include "tests/game/Kit/Items/ItemWidgets.h"

namespace tindlewick::items {

using wire::RewardType;
using RewardsTest = ItemWidgetTest;

TEST_F(RewardsTest, EachKindTellsWhatAndHowMuch) {
    show("Reward: !Kit/Reward {}");
    auto& reward = find<RewardController>("Reward");
    // "shown" is the text in the card's corner, and empty means that the label is hidden, as it is
    // for most amounts of 1. A booster shows its duration there instead: 5400000 ms are 5400 s, so
    // "1h 30m".
    struct {
        RewardType type;
        const char* data;
        int amount;
        const char *shown, *name;
    } cases[] = {{RewardType::PremiumCurrency, "", 1250, "x1,250", "Crystals"},
                 {RewardType::PremiumCurrency, "", 1, "", "Crystals"},
                 {RewardType::ArmorySlot, "", 2, "x2", "Place in your army"},
                 {RewardType::Consumable, "", 3, "x3", "Gift"},
                 {RewardType::Dust, R"({"rarity": 3})", 15, "x15", "Epic dust"},
                 {RewardType::Energy, R"({"type": 5})", 5, "x5", "Energy"},
                 {RewardType::Booster, R"({"type": "ZELT", "duration": 5400000})", 1, "1h 30m", "More coins"},
                 {RewardType::Chest, R"({"nftType": 2684354563})", 1, "", "Moonlit chest"},
                 {RewardType::NFT, R"({"rewardType": "Gem"})", 2, "x2", "Gem"},
                 {RewardType::NFT, R"({"rewardType": "Item", "rarity": 3, "slot": "Weapon", "class": "Archer"})", 1, "",
                  "Feather bow"},
                 {RewardType::Virtual, R"({"rarity": "Rare"})", 1, "", "Rare item"}};
    for (auto& one : cases) {
        SCOPED_TRACE(fmt::format("{} {}", one.name, one.amount));
        // One card goes through all the cases, so anything left over from the case before would
        // show up in the next.
        reward.Init(one.type, one.data, one.amount);
        auto& amount = find<Text>("Reward/Place/Card/Picture/Amount");
        // A hidden label counts as empty, whatever text it still holds.
        EXPECT_EQ(amount.object().isActive() ? amount.text() : "", one.shown);
        EXPECT_EQ(find<Text>("Reward/RewardName").text(), one.name);
        // The two differ only if exactly one of them is active, so a card never shows both
        // pictures or neither.
        EXPECT_NE(at("Reward/Place/Card/Picture/Misc").isActive(), at("Reward/Place/Card/Picture/Item").isActive());
    }
    // A type outside the known ones is refused with an exception, not shown as an empty card.
    EXPECT_THROW(reward.Init(RewardType(17), "", 1), std::out_of_range);

    // A fresh Init, so that what follows doesn't depend on the state the refused one left behind.
    reward.Init(RewardType::Dust, R"({"rarity": 3})", 15);
    reward.LayBare();    // no card is there whose corner could hold the amount
    EXPECT_EQ(find<Text>("Reward/RewardName").text(), "Epic dust x15");
    EXPECT_FALSE(at("Reward/Place/Card/Picture/Amount").isActive());
}

TEST_F(RewardsTest, ABoxHasAsManyAsThereAre) {
    show("Box: !Kit/RewardRow {}");
    auto& box = find<RewardBox>("Box");
    std::vector<wire::RewardDefinition> rewards(12, {RewardType::Runestones, 4, ""});
    box.Init(rewards);
    EXPECT_EQ(box.Rewards().size(), 12u);
    rewards.resize(2);
    box.Init(rewards);
    EXPECT_EQ(box.Rewards().size(), 2u);
    // Going from 12 rewards to 2 leaves the third node in place but switched off. Rewards() counts
    // only those in use, so it may be shorter than the list of children.
    EXPECT_FALSE(at("Box").children()[2]->isActive());
    // The type is spelled out because Init also takes NotificationRewards, and bare braces could
    // mean either.
    box.Init(std::vector<wire::RewardDefinition>());
    EXPECT_FALSE(at("Box").isActive());
}

TEST_F(RewardsTest, WhoeverGainsPutsHisFindOnWithOnePress) {
    auto& beneficiary = Application::current().get<Beneficiary>();
    std::vector<Item> worn;
    // Stands in for the army: a mage's weapon helps Lumen, an archer's helps Wren, and a knight's
    // helps nobody.
    beneficiary.of = [](const std::vector<Item>& things) {
        std::vector<Beneficiary::Gain> gains;
        for (auto& thing : things) {
            if (thing.itemType.identifier.type == NftType::MageWeaponEpic1)
                gains.push_back({"Lumen", 8, {{Attribute::Attack, {24, 0}, {42, 0}}}});
            if (thing.itemType.identifier.type == NftType::ArcherWeaponEpic1)
                gains.push_back({"Wren", 3, {{Attribute::Hitpoints, {300, 0}, {310, 0}}}});
        }
        return gains;
    };
    // Only notes what would be put on, so that the press can be checked without an army.
    beneficiary.wear = [&](const std::vector<Item>& things) { worn = things; };
    show("View: !Rewards/AddItems {}");
    auto& view = find<AddItemsController>("View");
    auto& button = at("View/SafeArea/Panel/Buttons/Wear");
    const auto knights = thing(NftType::KnightWeaponEpic1, Level::Two),
               archers = thing(NftType::ArcherWeaponEpic1, Level::Two),
               mages = thing(NftType::MageWeaponEpic1, Level::Two);
    view.Init({knights});
    EXPECT_FALSE(button.isActive());
    // One gain among two things is enough for the button. Its text changes once two of them help
    // somebody.
    view.Init({knights, mages});
    ASSERT_TRUE(button.isActive());
    EXPECT_EQ(button.findBelow<Text>()->text(), "Claim and equip");
    view.Init({mages, archers});
    EXPECT_EQ(button.findBelow<Text>()->text(), "Put it all on");

    bool isClosed = false;
    view.OnClose.add(&view, [&] { isClosed = true; });
    button.find<Button>()->onClick();
    EXPECT_EQ(worn.size(), 2u);
    // Steps of a thirtieth of a second: 30 frames are one second, and the 40 after them bring it
    // to about 2.3 s. The view must close between the two.
    auto pass = [&](int frames) {
        while (frames--) application.step(1 / 30.);
    };
    pass(30);
    EXPECT_FALSE(isClosed) << "nobody sees what they have gained";
    const auto told = button.at("Growth")->find<Text>()->text();
    // The values after the change are looked for, attack 24 to 42 and hitpoints 300 to 310. Both
    // gains have to appear in the one text.
    EXPECT_NE(told.find("42"), told.npos) << told;
    EXPECT_NE(told.find("310"), told.npos) << told;
    pass(40);
    EXPECT_TRUE(isClosed);
}

TEST_F(RewardsTest, OneThingIsShownLargeManyInAGrid) {
    show("View: !Rewards/AddItems {}");
    auto& view = find<AddItemsController>("View");
    // Looks at the single place only: "many" means no more than that this place is off.
    auto state = [&] { return at("View/SafeArea/Panel/Single").isActive() ? "one" : "many"; };
    view.Init({thing(NftType::ArcherWeaponEpic1, Level::Two)});
    EXPECT_STREQ(state(), "one");
    // Two chests and four dusts make two cards, not six: an amount belongs to its card. The chests
    // come first.
    view.InitRewards(
        {.chests = {{ItemType::From(NftType::MiscChestEpic, Level::One), 2}}, .dusts = {{Rarity::Rare, 4}}});
    EXPECT_STREQ(state(), "many");
    auto& box = *view.findBelow<ScrollView>()->findBelow<RewardBox>();
    ASSERT_EQ(box.Rewards().size(), 2u);
    EXPECT_EQ(box.Rewards()[0]->GetRewardType(), RewardType::Chest);

    int closed = 0;
    view.OnClose.add(root, [&] { ++closed; });
    view.Close();
    // One short step is enough for the close to be reported, and it is reported exactly once.
    application.step(0.01);
    EXPECT_EQ(closed, 1);
}

TEST_F(RewardsTest, TheBestIsSeenThoughItsPageWasHiddenWhenItWasTold) {
    show("Page: !Rect {active: false, Loot: !Grid+RewardBox {container: ., template: Kit/Reward, presentsBest: true}}");
    auto& box = find<RewardBox>("Page/Loot");
    // The box is filled while its page is inactive. What Init couldn't show then has to be made up
    // for when the page is switched on.
    box.Init(rewards::NotificationRewards{.items = {thing(NftType::KnightWeaponRare3, Level::One)}});
    at("Page").setActive(true);
    auto& picture = *box.Rewards()[0]->object().at("Place/Card/Picture/Free")->find<Image>();
    EXPECT_TRUE(picture.isActive());
    EXPECT_TRUE(picture.sprite());
    EXPECT_FALSE(box.Rewards()[0]->object().findBelow<Helps>()->isActive()) << "nobody gains by it";
}

TEST_F(RewardsTest, RowsOfRewardsAreEquallyLongInTheMiddleAndWholeWhereTheScreenHasRoom) {
    show("View: !Rewards/AddItems {}");
    auto& view = find<AddItemsController>("View");
    auto& scroll = *view.findBelow<ScrollView>();
    // The expected rows follow from six cards to a row, rounded up: 7 need 2, 13 need 3 and 30
    // need 5. The first pair is written out to give the list its element type.
    for (auto [count, rows] : {std::pair(2, 1), {6, 1}, {7, 2}, {8, 2}, {13, 3}, {30, 5}}) {
        SCOPED_TRACE(count);
        view.Init(std::vector(std::size_t(count), thing(NftType::ArcherWeaponEpic1, Level::Two)));
        run(0.4f);
        // The key is the exact height on the screen, so cards of one row that were even slightly
        // out of line would count as several rows.
        std::map<float, std::vector<Area>> places;    // by row
        for (auto& reward : scroll.findBelow<RewardBox>()->Rewards()) {
            auto place = reward->find<Rect>()->onScreen();
            places[place.y].push_back(place);
        }
        EXPECT_EQ(int(places.size()), rows);
        const auto seen = scroll.find<Rect>()->onScreen();
        for (auto& [y, row] : places) {
            std::ranges::sort(row, {}, &Area::x);    // the best stands in the middle, wherever it comes in the list
            // Takes the middle between the left edge of the first card and the right edge of the
            // last. It holds for each row, also for one that isn't full.
            EXPECT_NEAR((row.front().x + row.back().x + row.back().width) / 2, seen.middle().x, 1.5f);
            // Up to two rows have to fit without scrolling, names included. Longer lists may run
            // out below.
            if (rows <= 2) EXPECT_LE(row[0].y + row[0].height, seen.y + seen.height + 0.5f) << "its name is cut off";
        }
        const auto button = at("View/SafeArea/Panel/Buttons").find<Rect>()->onScreen();
        // However many rows there are, the buttons stay on the screen, so it is the list that has
        // to give way.
        EXPECT_LE(button.y + button.height, float(application.get<Screen>().size.y));
    }
}

TEST_F(RewardsTest, ThingsLandOneAfterTheOtherAndATapLetsThemLandAtOnce) {
    show("View: !Rewards/AddItems {}");
    auto& view = find<AddItemsController>("View");
    auto& landing = find<RewardShow>("View/Show");
    // Counts a card from the moment its scale leaves 0, so one that is still growing is included.
    auto landed = [&] {
        return std::ranges::count_if(view.shown().Rewards(), [](auto& reward) {
            return reward->object().at("Place")->transform().localScale().x > 0;
        });
    };
    const std::vector things(9, thing(NftType::ArcherWeaponEpic1, Level::Two));
    view.Init(things);
    run(0.1f);
    EXPECT_EQ(landed(), 0);
    // After 0.8 s in all, some cards have landed but not all nine, which shows that they come in
    // turn.
    run(0.7f);
    EXPECT_GT(landed(), 0);
    EXPECT_LT(landed(), 9);
    run(3);
    EXPECT_EQ(landed(), 9);
    EXPECT_TRUE(landing.hasLanded());

    // Filling the view again starts the landing over. Only 0.2 s pass this time, far less than the
    // nine need by themselves, so it must be the tap that brings them all.
    view.Init(things);
    run(0.1f);
    click("View/SafeArea/Panel/Many");
    run(0.1f);
    EXPECT_EQ(landed(), 9);
}

TEST_F(RewardsTest, ASocketShowsWhatCanBeDoneWithIt) {
    show("Socket: !Kit/ItemSocket {}");
    auto& socket = find<ItemSocketController>("Socket");
    std::string told;
    socket.onClearClick.add(root, [&](Ref<ItemSocketController>) { told += "clear "; });
    // Lists the active parts in a fixed order, so each comparison also proves that no other part
    // is shown.
    auto state = [&] {
        std::string all;
        for (auto* part : {"Lock", "Clear", "Select", "Unlock", "Pending"})
            if (at(std::string("Socket/") + part).isActive()) all += std::string(part) + " ";
        return all;
    };
    EXPECT_EQ(state(), "Select ");
    // A weapon is turned down quietly: no exception, and the socket stays empty.
    socket.SetGem(thing(NftType::ArcherWeaponEpic1, Level::One));
    EXPECT_FALSE(socket.gem()) << "only gems fit";
    socket.SetGem(thing(NftType::GemAttackRare, Level::One));
    EXPECT_EQ(state(), "Clear ");
    click("Socket/Clear");
    socket.setPending(true);
    EXPECT_EQ(state(), "Pending ");
    socket.setPending(false);
    // The argument says whether Unlock() may open the socket. With false neither the Unlock part
    // nor the call is of use, with true both are.
    socket.Lock(false);
    EXPECT_EQ(state(), "Lock ");
    // Offered while the socket is locked. The last state is "Select" and not "Clear", so this gem
    // wasn't kept.
    socket.SetGem(thing(NftType::GemAttackRare, Level::One));
    socket.Unlock();
    EXPECT_TRUE(socket.IsLocked());
    socket.Lock(true);
    EXPECT_EQ(state(), "Lock Unlock ");
    socket.Unlock();
    EXPECT_EQ(state(), "Select ");
    // Only the click reports a clear. Neither locking nor setting a gem does.
    EXPECT_EQ(told, "clear ");
}

TEST_F(RewardsTest, AChestOpensByOneTap) {
    show("Panel: !Rewards/OpenChest {}");
    auto& panel = find<OpenChestController>("Panel");
    panel.Init(NftType::MiscChestEpic,
               {{.id = "bow-1", .identifier = {NftType::ArcherWeaponEpic1, Level::Two}, .quality = 90}});
    // Becomes empty when the panel is destroyed. After that the plain reference must not be used
    // any more, so this is the one to ask at the end.
    Ref<OpenChestController> watched = &panel;
    run(0.1f);
    click("Panel/Chest");
    run(1.8f);
    EXPECT_TRUE(at("Panel/Chest/OpenChestImage").isActive());
    run(1.2f);
    // The view with the contents appears below the panel by itself, about 3 s after the tap.
    auto* view = panel.findBelow<AddItemsController>();
    ASSERT_TRUE(view);
    view->Close();
    // Closing the view takes the whole panel along, so neither may be touched from here on.
    run(0.05f);
    EXPECT_FALSE(watched) << "it goes with what was in it";
}

}
