/*
 * A data file is written, then cut short by a kill, damaged or filled with old records, and opened
 * again to see what survived. A DataFile hands over what it read through takeDocuments and tells
 * of damage through fault. The tests close one before they open the next, by means of inner
 * blocks, temporaries or a process that has ended. Each test has a random folder of its own, which
 * the fixture removes even if an ASSERT returns early.
 */
#include "engine/base/Files.h"
#include "engine/base/Guid.h"
#include "server/Functions.h"
#include "server/Store.h"

#include <csignal>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

namespace tindlewick::server {
namespace {

struct DataFileTest : testing::Test {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / Guid::random().text();
    std::filesystem::path file = folder / "world.data";
    ~DataFileTest() override { std::filesystem::remove_all(folder); }
};

struct Purse {
    std::int32_t coins = 0, turn = 0;
    FIELDS(coins, turn)
};
// Members are made in the order in which they stand: the store needs the file and the table needs
// the store, so the order must stay.
struct Purses {
    DataFile file;
    Store store{file};
    Table<Purse> all{store, "purses"};
    explicit Purses(const std::filesystem::path& path) : file(path) { all.load(file.takeDocuments()); }

    // What one purse loses the other gains, and both turns rise before the single commit. A write
    // that survived in part would show as a sum other than 0 or as unequal turns.
    void move(int coins) {
        all.change("a").coins -= coins;
        all.change("b").coins += coins;
        for (auto* owner : {"a", "b"}) ++all.change(owner).turn;
        store.commit();
    }
    void rewrite() {
        DataFile::Documents documents;
        all.write(documents);
        file.rewrite(documents);
    }
};

// Another process writes, tells each write and is killed while it goes on.
TEST_F(DataFileTest, AServerKilledAtAnyMomentKeepsWhatItAnswered) {
    for (int told = 0; told < 1000;) {
        int pipe[2];
        ASSERT_EQ(::pipe(pipe), 0);
        auto child = ::fork();
        if (child == 0) {
            ::close(pipe[0]);
            Purses purses(file);
            for (int i = 1;; ++i) {
                // Moves 0 to 6 coins; at 7 it moves none, but the turns rise all the same.
                purses.move(i % 7);
                auto turn = purses.all.find("a")->turn;
                // The turn is told after its commit, so a told turn has to be in the file. _exit
                // leaves without the cleanup of the test program that was copied by the fork.
                if (::write(pipe[1], &turn, sizeof turn) != sizeof turn) ::_exit(1);
                if (i % 20 == 0) purses.rewrite();
            }
        }
        ::close(pipe[1]);
        // The kill comes 5 to 44 turns later: at 0 told it waits for turn 5, at 35 for turn 75.
        // Reading goes on until the pipe is drained, so told ends as the last answer sent. The
        // pipe ends at all because the parent has closed its own writing side.
        for (int turn = 0, wanted = told + 5 + told % 40; ::read(pipe[0], &turn, sizeof turn) == sizeof turn;
             told = turn)
            if (turn == wanted) ::kill(child, SIGKILL);
        ::close(pipe[0]);
        ::waitpid(child, nullptr, 0);

        Purses after(file);
        EXPECT_EQ(after.file.fault(), "");
        auto &a = *after.all.find("a"), &b = *after.all.find("b");
        ASSERT_GE(a.turn, told);
        ASSERT_LE(a.turn, told + 1) << "one write may have come before its answer";
        ASSERT_EQ(a.turn, b.turn);
        ASSERT_EQ(a.coins + b.coins, 0);
        // The next round counts on from what the file holds, including a write that was never
        // answered.
        told = a.turn;
    }
}

TEST_F(DataFileTest, DamageCostsOnlyWhatItHit) {
    {
        DataFile data(file);
        data.write({{"kept/1", "1"}});
        data.write({{"lost/1", "2"}});
        data.write({{"kept/2", "3"}});
    }
    auto damaged = readFile(file);
    // A letter changes and the length doesn't, so the second of the three writes is spoilt and its
    // neighbours stay whole.
    damaged[damaged.find("lost")] = 'L';
    writeFile(file, damaged);
    {
        DataFile data(file);
        EXPECT_NE(data.fault(), "");
        auto documents = data.takeDocuments();
        EXPECT_EQ(documents.size(), 2u);
        EXPECT_TRUE(documents.contains("kept/1") && documents.contains("kept/2"));
        EXPECT_EQ(readFile(file.string() + ".damaged"), damaged);
    }
    // The first opening left a whole file behind, so the second one finds no fault.
    EXPECT_EQ(DataFile(file).fault(), "");
}

TEST_F(DataFileTest, WhatEarlierBuildsWroteIsWhole) {
    writeFile(file, "\nblock b60afbcd1120f40c 9\nkept/1 1\n");
    DataFile data(file);
    EXPECT_EQ(data.fault(), "");
    EXPECT_TRUE(data.takeDocuments().contains("kept/1"));
}

// The oldest accounts know nothing of what was added since, and still of things that are gone.
TEST_F(DataFileTest, AnOlderBuildsFileIsRead) {
    // The temporary is gone at the end of the statement, before World opens the same file. Ben's
    // profile is a string where an object belongs, so his account is left out and a copy of the
    // file is kept.
    DataFile(file).write(
        {{"settings/server", R"({"tokenSecret": "s", "gone": 1})"},
         {"accounts/ann", R"({"profile": {"userId": "ann", "userName": "Ann", "premiumBalance": 7, )"
                          R"("lockedBalance": [{"collection": "chest-basic", "nonce": "1", "balance": "3"}]}})"},
         {"belongings/ann", R"({"items": [{"nft": "A-1", "type": 268435456, "level": 1, "nonNft": true}, )"
                            R"({"nft": "A-2", "type": 1, "nonNft": true}]})"},
         {"accounts/ben", R"({"profile": "unreadable"})"}});
    World world({.dataFile = file});
    EXPECT_TRUE(std::filesystem::exists(file.string() + ".damaged"));
    EXPECT_FALSE(world.accounts.find("ben"));
    EXPECT_EQ(world.account("ann").profile.premiumBalance, 7);
    // The old lockedBalance has become a chest, with its balance read from a string, and the list
    // in the profile is empty.
    EXPECT_EQ(world.account("ann").chests.at(0).balance, BigInteger(3));
    EXPECT_TRUE(world.account("ann").profile.lockedBalance.empty());
    EXPECT_EQ(world.account("ann").profile.wallet.size(), 62u);
    auto& items = world.belongings.find("ann")->items;
    // Both items were stored with nonNft set; loading takes it from the first and leaves it on the
    // second.
    EXPECT_FALSE(items.at(0).nonNft);
    EXPECT_TRUE(items.at(1).nonNft) << "everybody starts with it";
    Functions functions;
    // The functions may answer an old account and empty arguments as they like, as long as none of
    // them throws.
    for (auto& name : functions.names()) EXPECT_NO_THROW(functions.call(world, name, "ann", "{}")) << name;
}

}
}
