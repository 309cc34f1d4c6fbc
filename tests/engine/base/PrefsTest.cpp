/*
 * Checks that preferences reach the disk at the right moments and survive damage and failed
 * writes. The tests write through one object and read through a new one on the same file, so that
 * values still held in memory can't pass for saved ones.
 */
#include "Flows.h"

#include "engine/base/Files.h"

namespace tindlewick {

struct PrefsTest : testing::Test {
    // Process id and test name keep tests that run at the same time out of each other's folders.
    std::filesystem::path folder =
        std::filesystem::temp_directory_path()
        / fmt::format("prefs-{}-{}", getpid(), testing::UnitTest::GetInstance()->current_test_info()->name());
    std::filesystem::path file = folder / "prefs.json";
    void TearDown() override { std::filesystem::remove_all(folder); }
};

TEST_F(PrefsTest, ThePlayersSettingsOutliveTheGame) {
    {
        Application application({.dataFolder = folder});
        application.prefs().setText("settings", "{\"a\":\"é\\n\"}");
        application.prefs().setText("gone", "x");
        application.prefs().remove("gone");
    }
    // Nothing called save(), so the first application must have written by the time its scope
    // ended.
    Application application({.dataFolder = folder});
    EXPECT_EQ(application.prefs().text("settings"), "{\"a\":\"é\\n\"}");
    EXPECT_FALSE(application.prefs().has("gone"));
    EXPECT_EQ(application.prefs().text("gone"), "");
}

TEST_F(PrefsTest, APhoneMayEndAGameThatItDoesNotShow) {
    Application application({.dataFolder = folder});
    application.prefs().setText("a", "1");
    application.setPaused(true);
    // Read while the application still lives: pausing alone has to write the file.
    EXPECT_EQ(Prefs(file).text("a"), "1");
}

TEST_F(PrefsTest, DamagedOnesAreKeptBesideNewOnes) {
    int cases = 0;
    for (std::string text : {"", "{\"a\":\"b", "\xff\xfe{\0}", "[[[[", "{\"a\":{\"b\":1}}", "{} {}"}) {
        writeFile(file, text);
        {
            Prefs prefs(file);
            EXPECT_NE(prefs.fault(), "") << text;
            EXPECT_FALSE(prefs.has("a"));
            prefs.setText("fresh", std::to_string(++cases));
        }
        EXPECT_EQ(readFile(folder / "prefs.json.damaged"), text);
        EXPECT_EQ(Prefs(file).text("fresh"), std::to_string(cases));
    }
}

TEST_F(PrefsTest, AFailedWriteLeavesTheOldOnes) {
    Prefs prefs(file);
    prefs.setText("a", "1");
    prefs.save();
    // A directory under this name makes the next save fail. The value 2 stays pending, and the
    // last save() writes it without another setText.
    std::filesystem::create_directory(folder / "prefs.json.new");
    prefs.setText("a", "2");
    prefs.save();
    EXPECT_EQ(Prefs(file).text("a"), "1");
    std::filesystem::remove(folder / "prefs.json.new");
    prefs.save();
    EXPECT_EQ(Prefs(file).text("a"), "2");
}

}
