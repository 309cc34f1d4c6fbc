/*
 * Follows asset popups to the screens they lead to and checks what an asset grid lists. The
 * fixture registers four bare screens and a top level, under which popups are instantiated,
 * initialised and shown. A table then pairs asset types with the buttons offered and the screens
 * reached by Use and Get.
 */
#include "game/Kit/Assets/AssetController.h"

#include "game/Core/Communication/ConfigSubsystem.h"
#include "tests/engine/widgets/Widgets.h"

namespace tindlewick::assets {

struct AssetsTest : WidgetTest {
    std::string opened;
    AssetsTest() {
        for (auto* name : {"Shop", "Forge", "Heroes", "Inventory"})
            files.push_back({fmt::format("Functions/{}.yaml", name), "!Node+MainMenuFunctionController\n"});
        show("Top: !Kit/TopLevel");
        library().single<ui::UIInstancer>().Setup();
    }
    ViewAssetPopupController& view(AssetType type, bool readOnly = false) {
        auto* popup = Instantiate(library().get("Popups/ViewAsset"), &at("Top"));
        auto* controller = popup->find<ViewAssetPopupController>();
        // Init comes before Show, so the popup has its type and buttons by the time it is seen.
        controller->Init(type, readOnly);
        popup->find<popups::Popup>()->Show();
        run(0.3f);
        return *controller;
    }
    std::string buttons(ViewAssetPopupController& popup) {
        std::string shown;
        // Names come in this fixed order with a space after them, so "Get Use " also says that
        // Close is hidden.
        for (auto* button : {"Get", "Use", "Close"})
            if (popup.object().at(std::string("PopupContainer/Content/Buttons/") + button)->isActive())
                shown += std::string(button) + " ";
        return shown;
    }
};

TEST_F(AssetsTest, APopupLeadsToWhereAStockIsSpentAndFound) {
    // A second word in use or get is the tab: "Shop Chests" is the Shop screen with the tab
    // Chests. Null stands for a type whose popup leads nowhere.
    struct {
        AssetType type;
        const char *buttons, *use, *get;
    } cases[] = {{AssetType::Runestones, "Get Use ", "Heroes", "Shop"},
                 {AssetType::DustRare, "Get Use ", "Forge", "Inventory"},
                 {AssetType::ZELT, "Get Use ", "Shop Chests", "Shop Gold"},
                 {AssetType::XPGames, "Close ", nullptr, nullptr}};
    for (auto& one : cases) {
        SCOPED_TRACE(int(one.type));
        auto follow = [&](bool use) {
            auto& popup = view(one.type);
            // A Ref turns false once its popup is destroyed, which the plain reference cannot
            // tell.
            Ref<ViewAssetPopupController> watched = &popup;
            EXPECT_EQ(buttons(popup), one.buttons);
            (use ? popup.Use() : popup.Get()).forget();
            run(4);
            EXPECT_FALSE(watched) << "it goes when the screen is there";
            auto* screen = at("Top").findBelow<mainmenu::MainMenuFunctionController>();
            if (!screen) return std::string("nothing");
            auto* tab = screen->metaData().find("tab");
            auto name = screen->object().name() + (tab ? " " + *tab : "");
            // The 7 characters of "(Clone)" are cut out of the instance's name, so "Shop(Clone)
            // Gold" becomes "Shop Gold".
            name.erase(name.find("(Clone)"), 7);
            // The screen has to go before the next popup is followed, or findBelow could return
            // this one again.
            Destroy(&screen->object());
            run(0.1f);
            return name;
        };
        if (one.use) {
            EXPECT_EQ(follow(true), one.use);
            EXPECT_EQ(follow(false), one.get);
        } else EXPECT_EQ(buttons(view(one.type)), one.buttons);
    }
    EXPECT_EQ(buttons(view(AssetType::Runestones, true)), "Close ") << "only to be looked at";
}

TEST_F(AssetsTest, AListLeavesOutWhatHasNoLook) {
    show("List: !Kit/AssetGrid {size: 900 600}");
    std::vector<Pin<PlayerAsset>> all;
    for (auto type : {AssetType::Stamina, AssetType::None, AssetType::Runestones})
        all.push_back(Create<PlayerAsset>(NakamaAsset{.type = type, .amount = 1500}));
    Ref<PlayerAsset> clicked;
    // The entry of type None gets no card, so all[2] stands second in the list and is reached as
    // Item1.
    all[2]->OnAssetClicked.add(root, [&](Ref<PlayerAsset> asset) { clicked = asset; });
    auto& list = find<AssetGridController>("List");
    list.Initialize(all);
    run(0.02f);
    EXPECT_EQ(list.Count(), 2);
    EXPECT_EQ(find<Text>("List/Content/Item1/Place/Card/Amount").text(), "x1,500");
    click("List/Content/Item1/Place/Card");
    EXPECT_EQ(clicked, Ref(all[2]));
}

}
