/*
 * Walks through the profile page and its popups as a visitor who presses buttons by name and types
 * into fields, and compares the outcome with the profile that the subsystem holds. The fixture
 * gives each test a server and a visitor with the page already open. Calls can be spoiled to see
 * that a refusal changes nothing, and await lets the game run until a condition holds. The two
 * tests at the end need no fixture: one outlives a game to look at the device's clipboard, the
 * other checks the ranking against a table of cases.
 */
#include "engine/services/SignIn.h"
#include "game/Core/Items/ItemSubsystem.h"
#include "game/Kit/Items/AddItemsController.h"
#include "game/Kit/Popups/Confirmations.h"
#include "game/UI/Greetings/Wallet.h"
#include "game/UI/Login/AccountPopups.h"
#include "game/UI/Profile/Notifications.h"
#include "game/UI/Profile/ProfileController.h"
#include "game/UI/Profile/PromoCode.h"
#include "game/UI/Profile/Ranking.h"
#include "tests/online/Visitor.h"

namespace tindlewick::online {
namespace {

/// Somebody is signed in on the device itself.
struct KnownDevice : services::GoogleSignIn {
    bool isOffered() const override { return true; }
    // The promise is resolved from the start, so a press on Google needs no dialog of the device.
    Promise<std::string> signIn() override { return Promise<std::string>::Resolved("the token of ann"); }
};

// The loaded level alone isn't enough, as another load may still be under way.
bool isAtTheTitle() {
    auto* levels = scenes::LevelController::Instance();
    return levels->LoadedLevel() == scenes::Level::Title && !levels->IsLoading();
}

// The server is declared before ann because she is built with it and has to be gone before it is.
struct ProfileTest : testing::Test {
    server::RunningServer server;
    Visitor ann{server, "rich"};

    void SetUp() override { ann.open(ui::MainMenuFunction::Profile); }
    // Gives a reference into the subsystem, so a test that compares with an earlier state must
    // keep a copy, as const auto does.
    const profile::Profile& own() { return ann.game.single<profile::ProfileSubsystem>().profile(); }
    void fail(const char* function, const char* kind) { ann.game.spoil(function, kind); }
    // Goes by the name of the object and fills every field that bears it; a name that fits none
    // changes nothing. The short wait lets the buttons that depend on the text follow.
    void type(const char* field, const std::string& text) {
        Entered here(&ann.game.application);
        for (auto* one : ann.all<InputField>())
            if (one->object().name() == field) one->setText(text);
        ann.wait(0.1);
    }
};

TEST_F(ProfileTest, ACommanderIsLookedAtFirstAndOnlyThenSaved) {
    const auto before = own().commanderType;
    for (int i = 0; i < 4; ++i) ann.press("Next");    // all of them, and back to one's own
    EXPECT_EQ(own().commanderType, before);
    // The call goes wrong in two ways, and after either the saved commander must still be the old
    // one.
    for (auto* kind : {"fail", "drop-before"}) {
        ann.press("Previous");
        fail("SetCommander", kind);
        ann.press("Choose");
        ann.game.await([&] { return !ann.isBusy(); });
        EXPECT_EQ(own().commanderType, before) << kind;
        ann.wait(4);    // his own stands there again
    }
    ann.press("Next");
    ann.press("Choose");
    ann.game.await([&] { return own().commanderType != before; });

    ann.press("Add");
    ann.wait(1);
    ann.press("Equip");
    ann.game.await([&] { return !own().commanderPetItemId.empty(); });
}

TEST_F(ProfileTest, ACodeIsTakenOnceHoweverItIsTyped) {
    const auto runestones = own().runestoneBalance;
    ann.press("Account");
    ann.press("Promo");
    // Blanks alone count as no code, so the button can't be pressed.
    type("Code", "  ");
    EXPECT_FALSE(ann.find<profile::EnterPromoCodePopupController>()
                     ->findBelow<loading::Loadable>()
                     ->find<Selectable>()
                     ->isInteractable());
    type("Code", "  goldenwick ");
    ann.press("Redeem");
    // The popup may go with nothing in its place or give way to another one; both end the wait.
    ann.game.await([&] { return !ann.openPopup() || !ann.find<profile::EnterPromoCodePopupController>(); });
    // Waits for exactly 10 more, from 50 to 60 for example, so the blanks around the code did no
    // harm.
    ann.game.await([&] { return own().runestoneBalance == runestones + 10; });
}

TEST_F(ProfileTest, AnAccountGoesOnlyWhenItsNameIsTyped) {
    const auto user = own().userId;
    ann.press("Account");
    ann.press("Delete");
    EXPECT_FALSE(ann.find<popups::ConfirmDeleteAccountController>()->findBelow<kit::ButtonController>()->isEnabled());
    type("ConfirmationInput", own().userName);
    // The right name frees the button, but a refusal must still leave the account as it was.
    fail("DeleteAccount", "fail");
    ann.press("ConfirmButton");
    ann.wait(2);
    EXPECT_EQ(own().userId, user);

    ann.press("Delete");
    type("ConfirmationInput", own().userName);
    ann.press("ConfirmButton");
    ann.game.await(isAtTheTitle);
}

TEST_F(ProfileTest, MaintenanceLeadsBackToTheTitle) {
    ann.game.control("stream", R"({"code": 3, "content": {"maintenance": true}})");
    // The popup has to be open and not just present, since its button is pressed next.
    ann.game.await([&] { return std::ranges::any_of(ann.all<popups::Popup>(), &popups::Popup::isOpen); });
    ann.press("Okay");
    ann.game.await(isAtTheTitle);
}

TEST_F(ProfileTest, AWayToSignInIsTakenAwayOnlyWhenItIsSaidAndNeverTheLast) {
    ann.press("Account");
    ann.game.application.set<services::GoogleSignIn>(std::make_shared<KnownDevice>());
    auto refresh = [&] { ann.game.run([&] { return ann.game.single<profile::ProfileSubsystem>().RefreshProfile(); }); };
    // find may give null for a kind that isn't listed, and a listed one may still be false.
    auto isLinked = [&] {
        auto* google = own().linkedAccounts.find(wire::AccountType::Google);
        return google && *google;
    };
    refresh();
    // The second round links again what the first has unlinked, and so shows that the present
    // can't be earned twice.
    for (int times = 0; times < 2; ++times) {
        ann.press("Google");
        ann.game.await(isLinked);
        ann.wait(2);
        auto presents = ann.all<items::AddItemsController>();
        EXPECT_EQ(presents.size(), times ? 0u : 1u);    // for the first one, once
        for (auto* present : presents) present->Close();
        ann.press("Linked");
        ann.press("Cancel");
        ann.wait(0.5);
        EXPECT_TRUE(isLinked());
        ann.press("Linked");
        ann.press("Unlink");
        ann.game.await([&] { return !isLinked(); });
    }
    ann.press("Google");
    ann.game.await(isLinked);
    // Takes the device away by a direct call that bypasses the page, which leaves Google as the
    // last way to sign in. The refresh afterwards lets the client know.
    ann.game.run([&] {
        auto device = net::Credential::Device(communication::GetUniqueDeviceId());
        return ann.game.communication->nakama().account().Unlink(std::move(device));
    });
    refresh();
    ann.press("Linked");
    ann.wait(1);
    EXPECT_FALSE(ann.openPopup());
    EXPECT_TRUE(isLinked());
}

TEST_F(ProfileTest, WhoForgetsHisPasswordReadsInHisLanguageThatNoMailComes) {
    Entered here(&ann.game.application);
    auto& languages = localization::LocalizationSettings::Instance();
    languages.setSelectedLocale(*languages.findLocale("de"));
    player::playerMessages().ShowPopup(player::PopupType::ResetPassword);
    ann.wait(1);
    type("Email", "ann@example.com");
    ann.press("Send");
    ann.game.await([&] {
        return std::ranges::any_of(
            ann.all<Text>(), [](auto* text) { return text->text() == "Dieser Server verschickt keine E-Mails."; });
    });
}

TEST_F(ProfileTest, TheWordsOfAWalletAreNowhereButInTheirOpenPopup) {
    std::string log;
    // Gathers the log from here on, before the words are first asked for, so that the last check
    // covers all of it.
    ann.game.application.log().setSink([&](const LogLine& line) { log += line.text; });
    ann.game.application.set<services::GoogleSignIn>(std::make_shared<KnownDevice>());
    auto isShown = [&](const std::string& words) {
        return std::ranges::any_of(ann.all<Text>(), [&](auto* text) { return text->text() == words; });
    };
    ann.press("Account");
    ann.press("Export");
    type("Name", own().userName);
    ann.press("Toggle");
    ann.press("Reveal");    // a guest is offered what he lacks first
    ann.game.await([&] { return ann.find<login::LinkAccountsPopupController>(); });
    ann.wait(1);
    ann.press("Google");
    ann.game.await([&] { return ann.find<items::AddItemsController>(); });
    ann.wait(1);
    ann.find<items::AddItemsController>()->Close();
    // Asked for a second time, because the first press led to linking an account instead.
    ann.press("Reveal");
    ann.press("Copy");
    const auto words = ann.game.browser->clipboard();
    // Twelve words have eleven blanks between them. This also keeps the checks below from
    // searching for an empty text, which would be found anywhere.
    ASSERT_GE(std::ranges::count(words, ' '), 11) << words;
    EXPECT_FALSE(isShown(words));
    ann.press("Show");
    EXPECT_TRUE(isShown(words));
    ann.press("Hide");
    EXPECT_FALSE(isShown(words));
    // Shown once more so that Close has to take the words away by itself, without Hide before it.
    ann.press("Show");
    ann.press("Close");
    ann.wait(1);
    EXPECT_FALSE(isShown(words));
    EXPECT_EQ(log.find(words), log.npos);
}

TEST(Wallet, LeavesTheClipboardWhenTheGameEnds) {
    server::RunningServer server;
    // Holds a share in the device, so its clipboard can still be read after the block has ended
    // the game.
    std::shared_ptr<Platform> device;
    {
        Visitor ann(server);
        device = ann.game.browser;
        Entered here(&ann.game.application);
        greetings::CopySecret("twelve words");
    }
    EXPECT_EQ(device->clipboard(), "");
}

TEST(Ranking, ShowsFiveAroundThePlayerAsFarAsThereAreAny) {
    // Rank 9 of 20 has two neighbours on either side, 7 to 11. At the ends the window shifts and
    // stays five wide: rank 1 gets 1 to 5 and rank 20 gets 16 to 20. Three players give all three,
    // and 21, who isn't among the 20, gives an empty list.
    const struct {
        int players, own;
        std::vector<std::int64_t> shown;
    } cases[] = {{20, 1, {1, 2, 3, 4, 5}},       {20, 2, {1, 2, 3, 4, 5}}, {20, 9, {7, 8, 9, 10, 11}},
                 {20, 20, {16, 17, 18, 19, 20}}, {3, 3, {1, 2, 3}},        {20, 21, {}}};
    for (auto& it : cases) {
        std::vector<net::LeaderboardRecord> records;
        for (int rank = 1; rank <= it.players; ++rank)
            records.push_back({.ownerId = std::to_string(rank), .username = "an earlier name", .rank = rank});
        std::vector<std::int64_t> shown;
        // The player has to be found by ownerId, as the username is the same in every record.
        for (auto& record : ranking::RankingController::BuildPlayerRankItems(records, std::to_string(it.own)))
            shown.push_back(record.rank);
        EXPECT_EQ(shown, it.shown) << it.own << " of " << it.players;
    }
}

}
}
