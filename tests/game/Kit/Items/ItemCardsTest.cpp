/*
 * Checks how item cards present an item view and where their clicks lead. A test makes a view,
 * hands it to a card through Init and reads which named parts of the card are active. Later
 * changes to the view's fields reach the card's looks through FireItemUpdated, and clicks on the
 * card come back as events of the view. Smaller widgets for values, stars, quality and rarity are
 * checked in the same way.
 */
#include "tests/game/Kit/Items/ItemWidgets.h"

namespace tindlewick::items {

struct ItemCardsTest : ItemWidgetTest {
    // The expected number comes from the item subsystem, so the tests hold even if the item's
    // attack is balanced anew.
    static std::string attackOf(const ItemView& view) {
        return std::to_string(library().single<ItemSubsystem>().GetAttributeStack(view.item)->numbers().attack);
    }
    // Returns the active parts in the order asked, with a space after them; an empty string means
    // that none is seen.
    std::string shown(std::initializer_list<const char*> parts) {    // those that can be seen
        std::string all;
        for (auto* part : parts)
            if (at(std::string("Card/") + part).isActive()) all += std::string(part) + " ";
        return all;
    }
    // This is a setting of the whole library and not of one card, so cards already shown react to
    // it too.
    static void wantAllDetails(bool on) {
        library().single<settings::SettingsSubsystem>().SetQualityInPercentEnabled(on);
    }
};

TEST_F(ItemCardsTest, ACardFollowsItsView) {
    show("Card: !Kit/ItemCard {}");
    auto item = view(NftType::ArcherWeaponEpic1, Level::Three);
    auto& card = find<ItemController>("Card");
    card.FireItemClicked();    // an empty one takes no taps
    card.Init(item);
    EXPECT_EQ(card.GetItemName(), "Feather bow");
    EXPECT_EQ(find<Text>("Card/Signs/ItemLevel").text(), "III");
    auto state = [&] {
        return shown({"Icon", "Signs/ItemLevel", "Class", "Signs/Count", "Check", "GoldSparkle", "Close", "Equipped",
                      "Pending", "Action"});
    };
    EXPECT_EQ(state(), "Icon Signs/ItemLevel ");

    // As a group the card swaps its level for the count. The fields alone change nothing on screen
    // until FireItemUpdated.
    item->isGroup = item->showItemCount = true, item->itemCount = 3;
    item->FireItemUpdated();
    EXPECT_EQ(state(), "Icon Signs/Count ");
    EXPECT_EQ(find<Text>("Card/Signs/Count").text(), "x3");
    item->itemCount = 1;
    item->FireItemUpdated();
    EXPECT_EQ(state(), "Icon ") << "one is not counted";

    item->showItemCount = false, item->closable = item->checkable = true, item->equipState = EquipState::Equipped;
    // An action without any content is enough to bring up its button.
    item->action.emplace();
    item->FireItemUpdated();
    EXPECT_EQ(state(), "Icon Check Close Equipped Action ");
    // Pending takes away Close and Action, though closable and action are still set; Check and
    // Equipped remain.
    item->pending = true;
    item->FireItemUpdated();
    EXPECT_EQ(state(), "Icon Check Equipped Pending ");

    card.Init(view(NftType::KnightFeetBroken1, Level::One, 255));
    EXPECT_EQ(state(), "Icon GoldSparkle ") << "what is common tells no level; what is perfect is golden";
    // A Rare gem shows its level, whereas the chest below, at Level::None, has none to show.
    auto gem = view(NftType::GemAttackRare, Level::Two);
    card.Init(gem);
    EXPECT_EQ(state(), "Icon Signs/ItemLevel ") << "gems have levels";
    card.Init(view(NftType::MiscChestEpic, Level::None));
    EXPECT_EQ(state(), "Icon ");
}

TEST_F(ItemCardsTest, WhatIsMissingKeepsItsColoursWhatCannotBeUsedLosesThem) {
    show("Card: !Kit/EquipmentCard {}");
    auto& picture = find<Image>("Card/Icon");
    struct Case {
        // A pointer to a member lets one loop set a different flag of the view in each case.
        bool ItemView::* flag;
        bool isPictureGrey;
        float alpha;
    };
    // A missing item keeps its picture in colour at half opacity; a disabled or pending one has a
    // grey picture at full opacity. The card around it is grey in all three cases.
    for (auto [flag, isPictureGrey, alpha] :
         {Case{&ItemView::isMissing, false, 0.5f}, {&ItemView::disabled, true, 1}, {&ItemView::pending, true, 1}}) {
        auto bow = view(NftType::ArcherWeaponEpic1, Level::Three);
        (*bow).*flag = true;
        find<ItemEquipmentController>("Card").Init(bow);
        EXPECT_TRUE(find<Image>("Card").isGrey());
        EXPECT_EQ(picture.isGrey(), isPictureGrey);
        EXPECT_EQ(picture.color().a, alpha);
    }
}

TEST_F(ItemCardsTest, WhatStaysWithItsPlayerHasAnotherFrame) {
    show("Card: !Kit/EquipmentCard {}");
    auto frameOf = [&](bool isBound) {
        auto bow = view(NftType::ArcherWeaponEpic1, Level::Three, 100, "bow-1");
        // The two bows differ in this field alone, so a different edge can come from nothing else.
        bow->item.nftItem.nonNft = isBound;
        find<ItemEquipmentController>("Card").Init(bow);
        return find<Image>("Card/Edge").sprite();
    };
    EXPECT_NE(frameOf(true), frameOf(false));
}

TEST_F(ItemCardsTest, WhoeverOwnsEquipmentSeesHowStrongItIsAndAllElseIfHeWants) {
    show("Card: !Kit/EquipmentCard {}");
    auto& card = find<ItemEquipmentController>("Card");
    auto state = [&] { return shown({"Signs/Quality", "Values/Power", "Class"}); };
    auto bow = view(NftType::ArcherWeaponEpic1, Level::Three);
    card.Init(bow);
    EXPECT_EQ(state(), "Values/Power ");

    wantAllDetails(true);
    // The card was not initialised again: it hears of the changed setting by itself.
    EXPECT_EQ(state(), "Signs/Quality Values/Power Class ");
    EXPECT_EQ(find<Text>("Card/Signs/Quality").text(), "39.8%");
    wantAllDetails(false);
    EXPECT_EQ(state(), "Values/Power ");

    // The view can ask for quality on its own while the setting is off; the class stays hidden
    // then.
    bow->showQualityInPercent = true;
    card.Init(bow);
    EXPECT_EQ(state(), "Signs/Quality Values/Power ") << "where it decides";
    // Without its nftItem the view describes a kind and not an owned piece, so even the power
    // goes.
    bow->item.nftItem = {};
    card.Init(bow);
    EXPECT_EQ(state(), "") << "a mere kind has no quality";
}

TEST_F(ItemCardsTest, AnOffersGemsLieInItsSockets) {
    show("Card: !Kit/EquipmentCard {}");
    auto bow = view(NftType::ArcherWeaponEpic1, Level::Three);
    bow->offer.emplace();
    // The offered item has the same identifier as the bow, but brings its own sockets and gems.
    bow->offer->nftItem.identifier = bow->item.itemType.identifier;
    bow->offer->sockets = {"gem-1", ""};
    // The socket names its gem by id, and this list says what kind of gem that is.
    bow->offer->socketedGems = {{.id = "gem-1", .identifier = {NftType::GemAttackRare, Level::One}}};
    bow->showEquipmentSocketLock = true;
    wantAllDetails(true);
    find<ItemEquipmentController>("Card").Init(bow);
    // Two sockets make First and Second visible and leave Third hidden; only First has a gem to
    // picture.
    EXPECT_EQ(shown({"Sockets/First", "Sockets/Second", "Sockets/Third", "Values/SocketLock"}),
              "Sockets/First Sockets/Second Values/SocketLock ");
    EXPECT_TRUE(find<Image>("Card/Sockets/First/Gem").sprite());
    EXPECT_FALSE(find<Image>("Card/Sockets/Second/Gem").sprite());
}

TEST_F(ItemCardsTest, ACardThatGrowsTwiceEndsAtItsOwnSize) {
    show("Card: !Kit/ItemCard {scale: 0.8}");
    auto& card = find<ItemController>("Card");
    card.Init(view(NftType::ArcherWeaponEpic1, Level::Three));
    card.AnimateShow().forget();
    run(0.1f);
    card.Init(view(NftType::ArcherWeaponEpic1, Level::Two));
    // The second animation starts while the first is still growing. Taking the size of that moment
    // as its goal would leave the card smaller than its own 0.8.
    card.AnimateShow().forget();
    run(0.4f);
    EXPECT_FLOAT_EQ(card.transform().localScale().x, 0.8f);
}

TEST_F(ItemCardsTest, AClickGoesWhereTheItemsStateLeadsIt) {
    show("Card: !Kit/ItemCard {}");
    std::string told;
    auto item = view(NftType::ArcherWeaponEpic1, Level::Three);
    // The listeners sit on the view, so the card has to pass its clicks on to the item it shows.
    item->OnItemClicked.add(root, [&](Ref<ItemView>) { told += "clicked "; });
    item->OnItemEquippedClicked.add(root, [&](Ref<ItemView>) { told += "equipped "; });
    find<ItemController>("Card").Init(item);
    run(0.05f);
    click("Card");
    // No update is fired here: the click reads the state from the item itself and already counts
    // as equipped.
    item->equipState = EquipState::Equipped;
    click("Card");
    // Now the update is needed, since the Equipped mark must be visible before it can be clicked.
    item->FireItemUpdated();
    click("Card/Equipped");
    run(0.4f);    // its lock shakes first
    // A pending item swallows the click, so told ends with three words after four clicks.
    item->pending = true;
    click("Card");
    run(0.05f);
    EXPECT_EQ(told, "clicked equipped equipped ");
    EXPECT_FALSE(find<Toggle>("Card").isOn()) << "its screen decides what is selected";
}

TEST_F(ItemCardsTest, WhatIsWornShowsAFaceAndWhatIsOutOfReachALock) {
    show("Card: !Kit/ItemCard {}");
    auto item = view(NftType::ArcherWeaponEpic1, Level::Three);
    const auto face = Sprite::named("visored-helm");
    // A wearer's face is shown whether or not the state is Equipped. Without a face, Equipped
    // shows the lock, and ReadyToUnlock shows Open even when there is a face.
    const std::tuple<EquipState, Sprite, std::string> cases[] = {
        {EquipState::NotEquipped, {}, ""},          {EquipState::Equipped, {}, "Locked "},
        {EquipState::Equipped, face, "Face "},      {EquipState::NotEquipped, face, "Face "},
        {EquipState::ReadyToUnlock, face, "Open "},
    };
    for (auto& [state, wearer, marks] : cases) {
        item->equipState = state, item->wearer = wearer;
        // One card serves all the cases, so Init must also clear the mark of the case before.
        find<ItemController>("Card").Init(item);
        std::string seen;
        for (auto* mark : {"Face", "Locked", "Open"})
            if (find<Image>(fmt::format("Card/Equipped/{}", mark)).object().isActive())
                seen += fmt::format("{} ", mark);
        EXPECT_EQ(seen, marks);
    }
}

TEST_F(ItemCardsTest, WhatWouldHelpSomebodyIsMarkedUntilItIsWorn) {
    show("Card: !Kit/ItemCard {}");
    auto item = view(NftType::ArcherWeaponEpic1, Level::Three);
    item->isBetter = true;
    find<ItemController>("Card").Init(item);
    EXPECT_EQ(shown({"Better", "Equipped"}), "Better ");
    // isBetter stays true, yet the wearer's mark takes its place.
    item->wearer = Sprite::named("visored-helm");
    item->FireItemUpdated();
    EXPECT_EQ(shown({"Better", "Equipped"}), "Equipped ");
}

TEST_F(ItemCardsTest, NumbersStandBesideTheCard) {
    show("Own: !Kit/ItemValue {}\nStars: !Kit/Stars+QualityContainer {stars: .}");
    auto item = view(NftType::ArcherWeaponEpic1, Level::Three);
    auto& value = find<AttributeContainer>("Own");
    value.Init(*item, Attribute::Attack);
    EXPECT_EQ(find<Text>("Own/ValueText").text(), attackOf(*item));
    // Without an attribute the same widget shows the item's quality.
    value.Init(*item);
    EXPECT_EQ(find<Text>("Own/ValueText").text(), "39.8%");

    auto& stars = find<QualityContainer>("Stars");
    // Ten points of quality make half a star and the rest is dropped: 9.99 gives 0, 29 gives 1, 35
    // gives 1.5 and 100 gives 5.
    for (auto [quality, shown] : {std::pair(9.99f, 0.f), {10.f, 0.5f}, {29.f, 1.f}, {35.f, 1.5f}, {100.f, 5.f}}) {
        stars.Init(quality);
        EXPECT_EQ(find<kit::Stars>("Stars").value(), shown) << quality;
    }
}

TEST_F(ItemCardsTest, MarksTellQualityAndRarity) {
    show("Quality: !Kit/QualityIcon {}\nSlot: !Kit/ItemIndicator {}");
    auto shownAt = [&](const char* path) {
        std::string name;
        // The sprite prints its name into the string, so icons can be compared as text.
        find<Image>(path).sprite().print(name);
        return name;
    };
    // A negative quality gets the icon "none" and no rank.
    for (auto [quality, icon] : {std::pair(75.f, "rank-2"), {95.f, "rank-3"}, {-1.f, "none"}}) {
        find<QualityIcon>("Quality").Init(quality);
        EXPECT_EQ(shownAt("Quality"), icon) << quality;
    }
    auto& slot = find<ItemIndicator>("Slot");
    // The second argument decides about the glow, the rarity about the colour.
    slot.Init(Rarity::Epic, true);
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
    // The row's text contains marks, so the number is looked for between ">" and "<". That also
    // keeps a longer number from matching by a part of it.
    EXPECT_NE(value("Both/Attribute").find(">" + attackOf(*item) + "<"), std::string::npos) << value("Both/Attribute");
    EXPECT_NE(value("Both/Quality").find(">39.8%<"), std::string::npos) << value("Both/Quality");
    EXPECT_TRUE(at("Both/Card/Signs/ItemLevel").isActive());
}

}
