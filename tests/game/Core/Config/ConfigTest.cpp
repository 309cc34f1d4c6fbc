/*
 * Checks what the configuration answers about environment, version, store and pawn attributes, and
 * which addresses may be opened. The fixture puts a Phone in the place of the platform: a test
 * sets its device and store beforehand and reads its pages afterwards. Configurations come from
 * library(), and a text source can stand in for the asset files. gtest builds the fixture anew for
 * each test, so no opened page carries over.
 */
#include "game/Core/Config/GameConfig.h"
#include "game/Core/Config/GameServerAddress.h"
#include "game/Core/Config/ProjectConfig.h"

#include <gtest/gtest.h>

namespace tindlewick::config {

struct ConfigTest : testing::Test {
    struct Phone : Platform {
        Kind device = Kind::Desktop;
        std::string store;
        std::vector<std::string> pages;
        Kind kind() const override { return device; }
        std::string installer() const override { return store; }
        bool openPage(const std::string& address) override { return pages.push_back(address), true; }
    };
    // Declared before application, whose initializer uses it. It is shared, so a test can still
    // change the phone that the application holds.
    std::shared_ptr<Phone> phone = std::make_shared<Phone>();
    Application application{{.platform = phone}};
};

TEST_F(ConfigTest, WithoutAnOverrideTheGameTalksToProduction) {
    auto& config = library().single<ProjectConfig>();
    EXPECT_EQ(config.environmentString(), "production");
    // Asked with true it says Staging, although the string above says production.
    EXPECT_EQ(config.GetBuildEnvironment(true), Environment::Staging);
    Environment heard{};
    config.OnEnvironmentChanged.add(&config, [&](Environment environment) { heard = environment; });
    config.ChangeEnvironment(Environment::Testing);
    EXPECT_EQ(heard, Environment::Testing);
    EXPECT_EQ(config.environmentString(), "testing");
    EXPECT_EQ(config.GetBuildEnvironment(false), Environment::Testing);
}

TEST_F(ConfigTest, AVersionIsUpToThreeNumbers) {
    // A star counts as 0, what follows the digits is dropped (30-beta gives 30), and text without
    // a number gives 0.0.0.
    for (auto [text, version] : std::initializer_list<std::pair<const char*, wire::Version>>{
             {"1.4.2", {1, 4, 2}}, {"2.0.*", {2, 0, 0}}, {"10.20.30-beta", {10, 20, 30}}, {"dev", {0, 0, 0}}})
        EXPECT_EQ(ProjectConfig::ReadVersion(text), version) << text;
}

TEST_F(ConfigTest, TheStoreIsKnownByWhoInstalledTheApp) {
    using Kind = Platform::Kind;
    struct Case {
        Kind device;
        const char* installer;
        Vendor vendor;
    };
    // The installer matters on Android alone: the same name on a desktop gives None.
    for (auto [device, installer, vendor] :
         std::initializer_list<Case>{{Kind::Android, "com.android.vending", Vendor::GooglePlay},
                                     {Kind::Android, "", Vendor::None},
                                     {Kind::Ios, "", Vendor::AppStore},
                                     {Kind::Desktop, "com.android.vending", Vendor::None}}) {
        phone->device = device;
        phone->store = installer;
        EXPECT_EQ(library().single<ProjectConfig>().vendor(), vendor);
    }
}

TEST_F(ConfigTest, OnlyWebPagesAreOpened) {
    application.get<GameServerFinder>().contentUrl = "https://content.example";
    // Of nine addresses three are opened. A path gets contentUrl in front and the language behind;
    // a leading space is enough to be refused.
    for (auto* address : {"https://a.example/b?c=d", "http://127.0.0.1:7350/page", "/terms", "file:///etc/hosts",
                          "javascript:alert(1)", "another-app://buy", "a.example", "", " https://a.example"})
        OpenPage(address);
    EXPECT_EQ(phone->pages, (std::vector<std::string>{"https://a.example/b?c=d", "http://127.0.0.1:7350/page",
                                                      "https://content.example/terms-en"}));
}

TEST_F(ConfigTest, PawnsGetCopiesOfTheirAttributes) {
    // The text names no Mage and no timer threshold, hence the null and the default of 15 below.
    library().setSource(std::make_shared<TextSource>(std::vector<std::pair<std::string, std::string>>{
        {"Match/GameConfig.yaml",
         "!GameConfig\npawnAttributes:\n  Archer: {maxHitpoints: 30, hitpoints: 30, typeModifiers: {Mage: 1.5}}\n"}}));
    auto& config = library().single<GameConfig>();
    auto archer = config.GetPawnAttributes(items::PawnType::Archer);
    ASSERT_TRUE(archer);
    // The 3 goes into the copy, so asking again still gives 30.
    archer->setHitpoints(3);
    EXPECT_EQ(config.GetPawnAttributes(items::PawnType::Archer)->hitpoints(), 30);
    EXPECT_EQ(archer->GetTypeModifier(items::PawnType::Mage), 1.5f);
    EXPECT_FALSE(config.GetPawnAttributes(items::PawnType::Mage));
    EXPECT_EQ(config.TimerWarningThreshold(), 15);
}

}
