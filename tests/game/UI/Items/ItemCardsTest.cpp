/*
 * Shows item cards and the smaller parts beside them from kit layouts, and checks what can be seen
 * on them. A test builds an ItemView by hand, gives it to a controller's Init, and reads texts,
 * sprites and active nodes by path. The view is the shared state: a card goes on following it
 * after Init, so later writes to its fields change the card's look or the way it takes a click.
 * Expected attack numbers are asked of ItemSubsystem instead of being written out here.
 */
#include "game/UI/Items/ItemAttributes.h"

#include "tests/engine/widgets/Widgets.h"

namespace tindlewick::items {

struct ItemCardsTest : WidgetTest {
    void SetUp() override {
        // The source comes first, so that whatever the two setups load is taken from the asset
        // folder.
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        library().single<config::ConfigSubsystem>().Setup();
        library().single<ItemSubsystem>().Setup();
    }
    // Quality is a raw number, not a per cent: the default 100 is displayed as 39.8%, and 255
    // counts as perfect.
    static Pin<ItemView> view(NftType type, Level level, int quality = 100) {
        auto view = Create<ItemView>();
        view->item.itemType = ItemType::From(type, level);
        view->item.nftItem.quality = quality;
        return view;
    }
    static std::string attackOf(const ItemView& view) {
        return std::to_string(library().single<ItemSubsystem>().GetAttributeStack(view.item)->numbers().attack);
    }
    // The names come back in the order asked for, each with a space after it, which is why the
    // expected strings end in a space.
    std::string shown(std::initializer_list<const char*> parts) {    // those that can be seen
        std::string all;
        for (auto* part : parts)
            if (at(std::string("Card/") + part).isActive()) all += std::string(part) + " ";
        return all;
    }
};

TEST_F(ItemCardsTest, ACardFollowsItsView) {
    show("Card: !Kit/ItemCard {}");
    auto item = view(NftType::ArcherWeaponEpic1, Level::Three);
    auto& card = find<ItemController>("Card");
    card.Init(item);
    run(0.05f);
    EXPECT_EQ(card.GetItemName(), "Bow");
    EXPECT_EQ(find<Text>("Card/Banner/ItemLevel").text(), "III");
    auto state = [&] { return shown({"Icon", "Banner", "Quality", "Count", "Check", "GoldSparkle"}); };
    EXPECT_EQ(state(), "Icon Banner Quality ");

    item->isGroup = item->showItemCount = true, item->itemCount = 3;
    // The fields are plain data, so the view has to announce the change before the next step is
    // expected to show it.
    item->FireItemUpdated();
    run(0.05f);
    EXPECT_EQ(state(), "Icon Count ");
    EXPECT_EQ(find<Text>("Card/Count").text(), "x3");

    card.Init(view(NftType::KnightFeetBroken1, Level::One, 255));
    run(0.05f);
    EXPECT_EQ(state(), "Icon Quality GoldSparkle ") << "what is common has no banner; what is perfect is golden";
}

TEST_F(ItemCardsTest, AClickGoesWhereTheItemsStateLeadsIt) {
    show("Card: !Kit/ItemCard {}");
    std::string told;
    auto item = view(NftType::ArcherWeaponEpic1, Level::Three);
    item->OnItemClicked.add(root, [&](Ref<ItemView>) { told += "clicked "; });
    item->OnItemEquippedClicked.add(root, [&](Ref<ItemView>) { told += "equipped "; });
    find<ItemController>("Card").Init(item);
    run(0.05f);
    click("Card");
    // No FireItemUpdated follows here: the state has to be read at the moment of the click. The
    // third click finds the item pending and must add nothing to told.
    item->equipState = EquipState::Equipped;
    click("Card");
    item->pending = true;
    click("Card");
    run(0.05f);
    EXPECT_EQ(told, "clicked equipped ");
    EXPECT_FALSE(find<Toggle>("Card").isOn()) << "its screen decides what is selected";
}

TEST_F(ItemCardsTest, NumbersStandBesideTheCard) {
    show("Own: !Kit/ItemValue {}\nStars: !Kit/Stars+QualityContainer {stars: .}");
    auto item = view(NftType::ArcherWeaponEpic1, Level::Three);
    auto& value = find<AttributeContainer>("Own");
    value.Init(*item, Attribute::Attack);
    EXPECT_EQ(find<Text>("Own/ValueText").text(), attackOf(*item));
    // Without an attribute the same container shows the item's quality.
    value.Init(*item);
    EXPECT_EQ(find<Text>("Own/ValueText").text(), "39.8%");

    auto& stars = find<QualityContainer>("Stars");
    // Every full 10 of quality gives half a star and the rest is dropped: 29 holds two tens, so 1
    // star, while 9.99 holds none.
    for (auto [quality, shown] : {std::pair(9.99f, 0.f), {10.f, 0.5f}, {29.f, 1.f}, {35.f, 1.5f}, {100.f, 5.f}}) {
        stars.Init(quality);
        EXPECT_EQ(find<shared::Stars>("Stars").value(), shown) << quality;
    }
}

TEST_F(ItemCardsTest, MarksTellQualityAndRarity) {
    show("Quality: !Kit/QualityIcon {}\nSlot: !Kit/ItemIndicator {}");
    auto shownAt = [&](const char* path) {
        std::string name;
        find<Image>(path).sprite().print(name);
        return name;
    };
    for (auto [quality, icon] : {std::pair(75.f, "rank-2"), {95.f, "rank-3"}, {-1.f, "none"}}) {
        find<QualityIcon>("Quality").Init(quality);
        EXPECT_EQ(shownAt("Quality"), icon) << quality;
    }
    auto& slot = find<ItemIndicator>("Slot");
    slot.Init(Rarity::Epic, true);
    // A copy, so the second Init cannot change it before the two colours are compared.
    auto epic = find<Image>("Slot/Indicator").color();
    EXPECT_TRUE(at("Slot/Glow").isActive());
    slot.Init(Rarity::Rare, false);
    EXPECT_NE(epic, find<Image>("Slot/Indicator").color());
    EXPECT_FALSE(at("Slot/Glow").isActive());
}

TEST_F(ItemCardsTest, ACardStandsWithItsAttributeAndQuality) {
    show("Both: !Kit/ItemWithAttribute {Attribute: {attribute: Attack}}");
    run(0.05f);
    EXPECT_FALSE(at("Both/Attribute").isActive()) << "an empty card has no numbers";
    auto item = view(NftType::ArcherWeaponEpic1, Level::Three);
    find<AttributeItemController>("Both").Init(item);
    run(0.05f);
    auto value = [&](const char* row) { return find<Text>(std::string(row) + "/ValueText").text(); };
    // The number sits inside markup; with the brackets around it, a longer number that merely
    // contains it does not match.
    EXPECT_NE(value("Both/Attribute").find(">" + attackOf(*item) + "<"), std::string::npos) << value("Both/Attribute");
    EXPECT_NE(value("Both/Quality").find(">39.8%<"), std::string::npos) << value("Both/Quality");
    EXPECT_TRUE(at("Both/Card/Banner").isActive());
}

}
