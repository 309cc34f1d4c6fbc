/*
 * Buys through the shop's dialogs on a running server and compares the player's balances with the
 * prices. Buyer opens a dialog, presses its buttons and clears away what comes up afterwards;
 * payments in dollars go by way of a page, which answerPage() answers in place of the customer.
 * The balances are read before a purchase and awaited afterwards, as the server's answer takes
 * some steps of the game to arrive. One test needs no server and looks only at how a price is
 * split among locked tokens.
 */
#include "engine/services/Ads.h"
#include "game/Core/Purchases/PurchaseSubsystem.h"
#include "game/Core/Services/AdsSubsystem.h"
#include "game/Core/VIP/VIPSubsystem.h"
#include "game/UI/Shop/ConfirmDialogs.h"
#include "game/UI/Shop/Paying.h"
#include "tests/online/Visitor.h"

#include <gmock/gmock.h>

namespace tindlewick::online {
namespace {

using iap::PaymentOptions, iap::ProductIdentifier, iap::ProductType, ui::MainMenuFunction;

class Buyer : public Visitor {
public:
    using Visitor::Visitor;
    iap::PurchaseSubsystem& purchases() { return game.single<iap::PurchaseSubsystem>(); }
    const profile::Profile& profile() { return game.single<profile::ProfileSubsystem>().profile(); }
    std::vector<std::string>& pages() { return game.browser->pages; }

    // Opens the dialog directly and not through a tab, so products can be tried whether or not a
    // tab shows them. The 0.8 gives it time to come up before a button is pressed.
    void offer(const ProductIdentifier& product) {
        Entered here(&game.application);
        shop::OpenConfirm({product, purchases().GetProductVariantAppearanceByIdentifier(product)}).forget();
        wait(0.8);
    }
    bool shows(std::string_view text) {
        return std::ranges::any_of(all<Text>(),
                                   [&](auto* label) { return label->text().find(text) != std::string::npos; });
    }
    /// What lies over the screen now and then: what was received, how a payment has ended.
    void clear() {
        Entered here(&game.application);
        wait(0.6);
        // Up to nine of each kind are put away, one for each turn. The search starts afresh after
        // a press, because pressing may remove the objects that the list still points to; with
        // nothing to press, the turns pass without effect.
        for (std::string_view name : {"Take", "Dismiss"})
            for (int i = 0; i < 9; ++i)
                for (auto* one : all<Selectable>())
                    if (one->object().name() == name && canPress(*one)) {
                        press(*one);
                        break;
                    }
    }
};

// ---- everything, in every way ------------------------------------------------------------------------------------
TEST(Shop, SellsEverythingInEveryWayThatItOffers) {
    server::RunningServer server;
    Buyer ann(server, "rich");
    int delivered = 0, bought = 0;
    auto listener = Create<Object>();
    // Counts only rewards that come from a purchase, so gifts from other sources cannot pass for a
    // delivery.
    ann.game.communication->nakama().notifications().OnRewardsReceived.add(
        listener.get(), [&](const wire::RewardReceivedNotification& notification) {
            delivered += notification.sourceType == wire::RewardSourceType::Purchase;
        });

    for (auto& [_, type] : enumeratorsOf<ProductType>().declared) {
        for (auto& variant : ann.purchases().GetProductVariantsByProductType(ProductType(type))) {
            if (!variant.unlockIdentifier.empty()) continue;    // sold on the page of the VIP levels
            for (auto way : iap::ToList(variant.paymentOptions)) {
                SCOPED_TRACE(fmt::format("{} {}", variant.identifier, int(way)));
                const ProductIdentifier product{ProductType(type), variant.identifier};
                // Read again for each way to pay, as the purchases before may have used up a
                // limited stock; a max of 0 skips the check.
                const auto now = ann.purchases().GetProductVariantByIdentifier(product);
                if (now->max > 0 && now->remaining < 1) continue;    // another one had it in it
                const auto crystals = ann.profile().premiumBalance;
                const auto tokens = ann.profile().totalTokenBalance();
                const int vipXp = ann.game.single<vip::VIPSubsystem>().CurrentXP();
                delivered = 0;
                ann.offer(product);
                if (way == PaymentOptions::USD) {
                    const auto pages = ann.pages().size();
                    ann.press("Card");
                    ann.game.await([&] { return ann.pages().size() == pages + 1; });
                    // Pays the same page twice; the VIP XP awaited below must still be that of one
                    // purchase.
                    for (int twice = 0; twice < 2; ++twice) answerPage(ann.pages().back(), "do=pay");
                    ann.game.await([&] { return ann.shows("Paid. Everything is yours now."); });
                } else {
                    const bool isForZelt = way == PaymentOptions::Token;
                    ann.press(isForZelt ? "ZeltButton" : "PremiumButton");
                    ann.press("Buy");
                    BigInteger price;
                    ASSERT_TRUE(BigInteger::parse(variant.price.tokenAmount, price));
                    if (isForZelt) ann.game.await([&] { return ann.profile().totalTokenBalance() == tokens - price; });
                    else
                        ann.game.await(
                            [&] { return ann.profile().premiumBalance == crystals - variant.price.premiumAmount; });
                }
                ann.clear();
                // Paying in ZELT is also counted by the dollar price. For crystals no XP is looked
                // at here.
                if (way != PaymentOptions::PremiumCurrency)
                    ann.game.await([&] {
                        return ann.game.single<vip::VIPSubsystem>().CurrentXP()
                               == vipXp + shop::VipXpOf(variant.price.usdAmount, variant);
                    });
                if (way != PaymentOptions::Token) EXPECT_GT(delivered, 0);
                EXPECT_FALSE(ann.openPopup());
                ++bought;
                if (HasFailure()) return;
            }
        }
    }
    // Without this, empty lists from the server would let the loops pass with nothing bought.
    EXPECT_GT(bought, 25);
}

// ---- payments that outlive the game ------------------------------------------------------------------------------
TEST(Shop, APaymentIsRememberedAndDeliveredOnceWheneverTheGameEnds) {
    const ProductIdentifier crystals{ProductType::PremiumCurrency, "premium_small"};
    int opened = 0;
    // The game ends after so many steps, counted from the press on Card. The small numbers lie
    // close together, so that the end falls at different points while the payment is being set up.
    for (int steps : {0, 1, 2, 3, 4, 6, 10, 50}) {
        for (std::string answer : {"do=pay", "do=cancel", ""}) {
            SCOPED_TRACE(fmt::format("ended after {} steps, then '{}'", steps, answer));
            server::RunningServer server;
            std::string page;
            int before = 0;
            {
                Buyer ann(server);
                before = ann.profile().premiumBalance;
                ann.offer(crystals);
                Entered here(&ann.game.application);
                // Clicked straight on the button, so that only the steps counted below run after
                // it.
                for (auto* button : ann.all<Button>())
                    if (auto* label = button->findBelow<Text>(); label && label->text() == "Card") button->Click();
                for (int i = 0; i < steps; ++i) ann.game.step();
                if (!ann.pages().empty()) page = ann.pages().back();
            }
            // Answered while no game is running: the first has ended with its block, and the next
            // has not begun.
            if (!page.empty() && !answer.empty()) answerPage(page, answer);

            Buyer again(server, "");
            again.wait(1.5);
            if (page.empty()) {
                EXPECT_EQ(again.profile().premiumBalance, before);
                continue;    // nothing was opened, so nothing can have been paid
            }
            ++opened;
            // A page was opened, so the payment has to be remembered, whether it has been answered
            // or not.
            ASSERT_TRUE(again.purchases().GetPendingPayment());
            if (answer.empty()) {
                EXPECT_EQ(again.profile().premiumBalance, before);
                again.press("View");
                again.game.await([&] { return !again.pages().empty(); });
                answerPage(again.pages().back(), "do=pay");
            }
            // Covers the unanswered page too, since that one has just been paid after View.
            const bool isPaid = answer != "do=cancel";
            again.game.await([&] { return again.shows(isPaid ? "Paid. Everything" : "Nothing was paid"); });
            // Leaves time for a second delivery, which would show in the balance as 1000 more in
            // place of 500.
            again.wait(1);
            EXPECT_EQ(again.profile().premiumBalance, before + (isPaid ? 500 : 0));
            again.clear();
            EXPECT_FALSE(again.purchases().GetPendingPayment());
        }
    }
    // At least four runs must have got as far as a page, or the test would have shown little.
    EXPECT_GT(opened, 3);
}

TEST(Shop, ALostAnswerIsNoSecondPurchase) {
    const ProductIdentifier chest{ProductType::Chests, "chest_basic"};
    for (std::string kind : {"drop-before", "drop-after"}) {
        // Locked tokens pay first. Once they are gone, it is a plain purchase for ZELT.
        for (std::string function : {"BuyAndOpenChestLocked", "BuyAndOpenChest", "ConfirmPurchasePremiumCurrency"}) {
            SCOPED_TRACE(kind + " of " + function);
            const bool isForZelt = function.starts_with("Buy");
            server::RunningServer server;
            Buyer ann(server, "rich");
            auto buy = [&] {
                ann.press(isForZelt ? "ZeltButton" : "PremiumButton");
                ann.press("Buy");
                ann.game.await([&] { return !ann.isBusy(); });
                ann.wait(1);
            };
            // Uses up the locked tokens by an undisturbed purchase, so the next one takes the
            // plain function; the check below makes sure that they are gone.
            if (function == "BuyAndOpenChest") {
                ann.offer(chest);
                buy();
                ann.clear();
            }
            EXPECT_EQ(ann.profile().lockedTokenBalance.empty(), function == "BuyAndOpenChest");
            const auto variant = ann.purchases().GetProductVariantByIdentifier(chest);
            BigInteger price;
            ASSERT_TRUE(BigInteger::parse(variant->price.tokenAmount, price));
            const auto tokens = ann.profile().totalTokenBalance();
            const int crystals = ann.profile().premiumBalance;
            auto isBoughtOnce = [&] {
                return isForZelt ? ann.profile().totalTokenBalance() == tokens - price
                                 : ann.profile().premiumBalance == crystals - variant->price.premiumAmount;
            };
            ann.offer(chest);
            ann.game.spoil(function, kind);
            buy();
            // Here the request was lost before the server acted, so the price is still there and
            // the second press makes the first purchase. With drop-after the server has sold
            // already and one press must do. Crystals need no second press in either case.
            if (isForZelt && kind == "drop-before") {
                EXPECT_EQ(ann.profile().totalTokenBalance(), tokens);
                buy();    // the dialog still offers it
            }
            EXPECT_TRUE(isBoughtOnce());
            ann.clear();
            EXPECT_FALSE(ann.openPopup());
        }
    }
}

/// No tab opens it today; a server that sells chests in other ways needs it.
TEST(Shop, TheDialogForChestsSellsAsManyAsWantedOpenOrClosed) {
    const ProductIdentifier chest{ProductType::Chests, "chest_basic"};
    server::RunningServer server;
    Buyer ann(server, "rich");
    const auto variant = ann.purchases().GetProductVariantByIdentifier(chest);
    BigInteger price;
    ASSERT_TRUE(BigInteger::parse(variant->price.tokenAmount, price));
    // Finished and pending ones are added up, since an opening may pass from one list to the other
    // between two counts.
    auto openings = [&] {
        auto& chests = ann.game.single<items::ItemSubsystem>().GetChestTransactions();
        return chests.pendingChestTransactions.size() + chests.finishedChestTransactions.size();
    };
    for (bool keepsClosed : {false, true}) {
        SCOPED_TRACE(keepsClosed);
        const auto before = openings();
        const auto tokens = ann.profile().totalTokenBalance();
        auto slideIn =
            ann.game.run([] { return ui::UIInstancer::Instance()->SpawnSlider(ui::SliderType::ConfirmBuyChests); });
        {
            Entered here(&ann.game.application);
            slideIn->find<shop::ShopConfirmBuyController>()->Init(
                {chest, ann.purchases().GetProductVariantAppearanceByIdentifier(chest)});
            slideIn->Show();
        }
        ann.wait(0.8);
        ann.press("More");
        ann.press("More");
        if (keepsClosed) ann.press("Toggle");
        ann.press("Coins");
        ann.press("Buy");
        // The dialog starts at one, and More pressed twice makes three.
        ann.game.await([&] { return ann.profile().totalTokenBalance() == tokens - price * BigInteger(3); });
        ann.wait(1);
        EXPECT_FALSE(slideIn) << "it closes by itself";
        // Three chests opened together are one transaction; chests kept closed make none.
        EXPECT_EQ(openings(), before + (keepsClosed ? 0 : 1));
        ann.clear();
    }
}

// ---- what is missing, and the way to it --------------------------------------------------------------------------
TEST(Shop, TooFewCrystalsLeadToMoreAndBack) {
    server::RunningServer server;
    Buyer ann(server);
    ann.open(MainMenuFunction::Shop, {{"tab", "Pets"}});
    ann.press("ShopButton");
    ann.press("PremiumButton");
    ann.press("Get crystals");
    ann.wait(2.5);
    EXPECT_TRUE(ann.shows("$4.99"));
    EXPECT_FALSE(ann.openPopup());
    ann.press("Back");
    ann.wait(1);
    EXPECT_TRUE(ann.shows("Zaze"));
    // Still the 50 of the beginning: the way there and back has cost nothing.
    EXPECT_EQ(ann.profile().premiumBalance, 50);
}

TEST(Shop, APriceThatIsPressedIsTheOneThatIsPaid) {
    server::RunningServer server;
    Buyer ann(server, "rich");
    ann.open(MainMenuFunction::Shop, {{"tab", "Chests"}});
    for (auto& [price, isForZelt] : {std::pair("Zelt", true), std::pair("Premium", false)}) {
        ann.press(price);
        ann.wait(1);
        auto isOffered = [&](std::string_view way) {
            return std::ranges::any_of(ann.all<Button>(), [&](auto* one) { return one->object().name() == way; });
        };
        // The dialog offers only the way whose price was pressed, so the two answers change places
        // between the rounds.
        EXPECT_EQ(isOffered("ZeltButton"), isForZelt);
        EXPECT_EQ(isOffered("PremiumButton"), !isForZelt);
        ann.press("Cancel");
    }
}

/// Shows each advertisement to its end, or breaks it off.
struct ShortAds : services::Ads {
    bool isOffered() const override { return true; }
    bool isReady(services::AdType) const override { return true; }
    void show(services::AdType) override {
        // An advertisement that is broken off tells only of its closing; a watched one tells of
        // its completion first.
        if (isWatched) OnRewardedCompleted();
        OnRewardedClosed();
    }
    bool isWatched = false;
};

TEST(Shop, TheGiftOfTheDayIsEarnedByAnAdvertisementThatWasWatched) {
    server::RunningServer server;
    Buyer ann(server);
    auto ads = std::make_shared<ShortAds>();
    {
        Entered here(&ann.game.application);
        // Put in before Setup(), so that the subsystem can find these advertisements when it is
        // called.
        ann.game.application.set<services::Ads>(ads);
        library().single<ads::AdsSubsystem>().Setup();
    }
    ann.open(MainMenuFunction::Shop);
    ann.press("Claim");
    ann.press("Watch");
    // Breaking off leaves the dialog open, so the same button can be pressed again once isWatched
    // has been set.
    EXPECT_TRUE(ann.openPopup()) << "one may try again";
    ads->isWatched = true;
    ann.press("Watch");
    ann.game.await([&] { return ann.shows("Found in the embers"); });
    ann.clear();
    EXPECT_TRUE(ann.shows("Next gift in"));
}

TEST(Shop, LockedTokensPayFirstTheNewestBeforeTheOthers) {
    profile::Profile profile;
    using Paid = std::vector<std::pair<std::string, BigInteger>>;
    auto pay = [&](int price) {
        Paid paid;
        for (auto& transfer : shop::GetLockedTransfers(profile, price))
            paid.emplace_back(transfer.tokenIdentifier, transfer.balance);
        return paid;
    };
    // With no locked tokens there is no transfer at all, not even one for the whole price.
    EXPECT_EQ(pay(40), Paid{});
    profile.lockedTokenBalance = {{"old", "1", "", 5}, {"spent", "2", "", 0}, {"new", "3", "", 30}};
    EXPECT_EQ(pay(20), (Paid{{"new", 20}}));
    // Goes from the end of the list: 30 of new, nothing from spent as its balance is 0, then all 5
    // of old, and the missing 5 as ZELT. For 20 the newest alone was enough.
    EXPECT_EQ(pay(40), (Paid{{"new", 30}, {"old", 5}, {"ZELT", 5}}));
}

// ---- gems into ZELT -----------------------------------------------------------------------------------------------
TEST(Shop, GemsGoOnceIntoAWalletThatIsReallyThePlayersOwn) {
    server::RunningServer server;
    Buyer ann(server, "rich");
    // The letters leave out 1, b, i and o. The loop fills the wallet up to 62 characters.
    const std::string letters = "023456789acdefghjklmnpqrstuvwxyz";
    std::string wallet = "erd1";
    while (wallet.size() < 62) wallet += letters[wallet.size() % letters.size()];
    {
        Entered here(&ann.game.application);
        ui::UIInstancer::Instance()->ShowPopup(player::PopupType::ZeltExchange).forget();
    }
    ann.wait(1);
    auto enter = [&](const std::string& text) {
        ann.game.application.platform().setClipboard(text);
        ann.press("Paste");
        ann.press("Exchange");
    };
    // One character too many, the first one missing, a B that is not among the letters though the
    // length of 62 is right, and the wallet that the profile already has. None of them may be
    // taken, and the dialog has to stay open for the right one.
    for (auto& wrong : {wallet + "q", wallet.substr(1), "erd1B" + wallet.substr(5), ann.profile().wallet}) enter(wrong);
    ann.wait(2);
    EXPECT_FALSE(ann.profile().claimedGems);
    enter(wallet);
    ann.game.await([&] { return ann.profile().claimedGems; });
    ann.wait(2);
    EXPECT_FALSE(ann.openPopup());
}

}
}
