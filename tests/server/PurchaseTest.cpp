/*
 * Buys things from a running server and checks what reaches the player. CreatePurchase answers
 * with an id and with data, from which the address of a checkout page is made; posting do=pay or
 * do=cancel there settles the purchase, while one paid in crystals is settled by a confirming
 * call. The outcome is read back through further calls and, in one test, through the notifications
 * gathered in told. Crystal balances are compared with the one before, so no test relies on what a
 * newcomer starts with.
 */
#include "protocol/SeasonPass.h"
#include "tests/server/Players.h"

namespace tindlewick::server {
namespace {

using wire::PurchaseStatus;

// The server stands before ann because she connects to it, and so she is also destroyed before it
// stops.
struct PurchaseTest : testing::Test {
    RunningServer server;
    Player ann{server, "device-of-ann"};
    std::vector<PurchaseStatus> told;

    PurchaseTest() {
        ann.connect();
        ann.socket->OnNotification.add(ann.socket.get(), [this](const net::ServerNotification& it) {
            if (it.code == std::int32_t(wire::NotificationCode::PurchaseUpdate))
                told.push_back(fromJson<wire::PurchaseUpdateNotification>(it.content).status);
        });
    }
    // Gives the raw response, so that a test can look at a refusal instead of getting an
    // exception.
    wire::RpcResponse create(const char* provider, iap::ProductType type, const char* goods, int amount = 1,
                             Map<std::string, std::string> details = {}) {
        return ann.call("CreatePurchase", toJson(wire::CreatePurchaseRequest{provider, type, goods, amount, details}));
    }
    // Sends an email and a country with every purchase, because XMoneyCrypto is refused without
    // details.
    wire::CreatePurchaseResponse created(const char* provider, iap::ProductType type, const char* goods) {
        return fromJson<wire::CreatePurchaseResponse>(
            create(provider, type, goods, 1, {{"email", "ann@example.com"}, {"country", "DE"}}).data);
    }
    net::HttpAnswer visit(const wire::CreatePurchaseResponse& purchase, const char* method = "GET",
                          const char* body = "") {
        return ann.run([&] {
            return net::sendHttp(
                {.method = method, .url = wire::GetTargetUrl(purchase.GetData(), "", "local"), .body = body});
        });
    }
    PurchaseStatus status(const wire::CreatePurchaseResponse& purchase) {
        return ann
            .get<wire::PurchaseUpdateNotification>("GetPurchaseStatus",
                                                   toJson(wire::PurchaseRequest{purchase.purchaseId}))
            .status;
    }
    int crystals() { return ann.get<wire::GetProfileResponse>("GetProfile").premiumBalance; }
    // Asks the shop anew each time, so remaining is current. A blank variant means that nothing
    // matched both type and identifier.
    iap::ProductVariant variant(iap::ProductType type, const std::string& identifier) {
        for (auto& product : ann.get<wire::GetProductsResponse>("GetShopProducts").products)
            for (auto& variant : product.variants)
                if (product.type == type && variant.identifier == identifier) return variant;
        return {};
    }
};

TEST_F(PurchaseTest, ACheckoutIsPaidByItsButtonAndOnce) {
    auto before = crystals();
    auto purchase = created("Stripe", iap::ProductType::PremiumCurrency, "premium_medium");
    auto page = visit(purchase).body;
    EXPECT_NE(page.find("$9.99"), page.npos);
    EXPECT_NE(page.find("1,100 crystals"), page.npos);
    EXPECT_NE(page.find("no money is taken"), page.npos);
    EXPECT_EQ(crystals(), before) << "looking at it buys nothing";
    // Only the first of these three may count: the second payment must not deliver again, and the
    // late cancel must not undo it.
    visit(purchase, "POST", "do=pay");
    visit(purchase, "POST", "do=pay");
    visit(purchase, "POST", "do=cancel");
    EXPECT_EQ(crystals(), before + 1100);
    EXPECT_EQ(status(purchase), PurchaseStatus::Finished);
    EXPECT_EQ(ann.get<wire::GetVipSystemResponse>("GetVipSystem").xp, 200);
    // The notification comes on its own and not as an answer to a call, so the player steps until
    // it is there. The comparison of the whole list then also shows that it wasn't told twice.
    ann.stepUntil([&] { return !told.empty(); });
    EXPECT_EQ(told, std::vector{PurchaseStatus::Finished});

    auto forged = purchase;
    // Changes two characters just before the last three, so the data in the address is no longer
    // what the server gave out.
    forged.data = forged.data.replace(forged.data.size() - 5, 2, "zz");
    EXPECT_EQ(visit(forged).status, 404);
}

TEST_F(PurchaseTest, WhatIsntPaidIsntDelivered) {
    auto before = crystals();
    auto cancelled = created("XMoneyCrypto", iap::ProductType::PremiumCurrency, "premium_small");
    visit(cancelled, "POST", "do=cancel");
    // A cancelled purchase is final, so paying afterwards must not revive it.
    visit(cancelled, "POST", "do=pay");
    EXPECT_EQ(status(cancelled), PurchaseStatus::PaymentFailed);
    auto forgotten = created("Stripe", iap::ProductType::PremiumCurrency, "premium_small");
    // Moves the server's clock by half an hour, after which the open page no longer takes the
    // payment.
    ann.control("advance", R"({"seconds":1800})");
    visit(forgotten, "POST", "do=pay");
    EXPECT_EQ(status(forgotten), PurchaseStatus::Timeout);
    EXPECT_EQ(crystals(), before);
}

TEST_F(PurchaseTest, CrystalsAreTakenOnceForOnePurchase) {
    ann.control("outfit", fmt::format(R"({{"user":"{}","kind":"rich"}})", ann.id()));
    auto before = crystals();
    auto purchase = created("PremiumCurrency", iap::ProductType::Runestones, "runestones_10");
    // std::get throws if the data is of another kind, so this line also checks what sort of
    // purchase was started.
    auto price = std::get<wire::CreatePurchasePremiumCurrencyStartedData>(purchase.GetData()).price;
    EXPECT_EQ(std::to_string(price), variant(iap::ProductType::Runestones, "runestones_10")
                                         .priceData.find(wire::ProviderType::PremiumCurrency)
                                         ->discountedPrice);
    // Creating the purchase only names the price; the crystals go when it is confirmed.
    EXPECT_EQ(crystals(), before);
    auto confirm = [&] {
        return ann.call("ConfirmPurchasePremiumCurrency", toJson(wire::PurchaseRequest{purchase.purchaseId})).data;
    };
    auto first = confirm();
    EXPECT_EQ(fromJson<wire::CreatePurchaseResponse>(first).status, PurchaseStatus::Finished);
    // A repeated confirmation gives the same data as the first and takes nothing more.
    EXPECT_EQ(confirm(), first);
    EXPECT_EQ(crystals(), before - price);
}

TEST_F(PurchaseTest, WhatIsntOfferedIsRefused) {
    using enum iap::ProductType;
    EXPECT_TRUE(create("Stripe", Runestones, "runestones_10").isError()) << "not for money";
    EXPECT_TRUE(create("XMoneyFiat", PremiumCurrency, "premium_small").isError()) << "not enabled";
    EXPECT_TRUE(create("XMoneyCrypto", PremiumCurrency, "premium_small").isError()) << "no details";
    EXPECT_TRUE(create("Stripe", PremiumCurrency, "premium_small", 3).isError()) << "too many at once";
    EXPECT_TRUE(create("Stripe", Bundle, "premium_small").isError()) << "not of that type";
    EXPECT_TRUE(create("PremiumCurrency", Vip, "vip-3-offer-1").isError()) << "VIP level";

    // Two pages are open for something that one can have once.
    EXPECT_EQ(variant(BattlePass, "season_pass").remaining, 1);
    // Both are created while one is left, so creating reserves nothing. The first payment takes
    // it, and the second fails when it is made.
    auto first = created("Stripe", BattlePass, "season_pass"), second = created("Stripe", BattlePass, "season_pass");
    visit(first, "POST", "do=pay");
    visit(second, "POST", "do=pay");
    EXPECT_EQ(status(second), PurchaseStatus::PaymentFailed);
    EXPECT_EQ(variant(BattlePass, "season_pass").remaining, 0);
    EXPECT_TRUE(ann.get<seasons::BackendSeasonPass>("GetSeasonPass").purchasedPremium);
}

}
}
