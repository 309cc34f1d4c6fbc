/*
 * Checks that what the server stores outlives kills, a full disk and damaged files. Most tests
 * open a Database, or the small Purses table above one, write to it, disturb the files and open
 * them again to compare what comes back. Only one Database may have the file at a time, so each
 * test closes the first, or works on a copy, before it opens the next. The last two tests go
 * through a whole World instead and call its functions on what was rescued.
 */
#include "engine/base/Files.h"
#include "engine/base/Guid.h"
#include "engine/base/Random.h"
#include "server/Functions.h"
#include "server/SignIn.h"
#include "server/Store.h"

#include <csignal>
#include <gmock/gmock.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

namespace tindlewick::server {
namespace {

struct DatabaseTest : testing::Test {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / Guid::random().text();
    // Built from the folder, so it has to stay declared after it.
    std::filesystem::path file = folder / "world.db";
    ~DatabaseTest() override { std::filesystem::remove_all(folder); }

    // Opens the file anew, so no other Database may have it open at that moment. The order of the
    // documents is part of the result.
    Documents read() {
        Documents all;
        Database(file).each([&](auto key, auto json) { all.emplace_back(key, json); });
        return all;
    }
    // The fault is asked for only after every document was gone through, so that damage found
    // while reading counts too. Opening also repairs: a second call on the same file gives an
    // empty text.
    std::string faultOf() {
        Database data(file);
        data.each([](auto, auto) {});
        return data.fault();
    }
    /// As many files are kept aside.
    int kept() {
        int count = 0;
        for (auto& entry : std::filesystem::directory_iterator(folder))
            count += entry.path().filename().string().find("damaged") != std::string::npos;
        return count;
    }
};

struct Purse {
    std::int32_t coins = 0, turn = 0;
    std::string history;
    FIELDS(coins, turn, history)
};
// Each member is built from the one before it, so their order matters. The constructor hands every
// stored document to the table, which is how a reopened file gets its purses back.
struct Purses {
    Database file;
    Store store{file};
    Table<Purse> all{store, "purses"};
    explicit Purses(const std::filesystem::path& path) : file(path) {
        file.each([&](auto key, auto json) { all.load(key, json); });
    }
    // Both purses change in one commit: their coins add up to 0 and their turns are equal, unless
    // half a commit was stored. The history is as long as turn % 9000, so documents grow and then
    // shrink: turn 8999 writes 8999 dashes, turn 9000 none.
    void move(int coins) {
        all.change("a").coins -= coins;
        all.change("b").coins += coins;
        for (auto* owner : {"a", "b"})
            all.change(owner).history.assign(std::size_t(++all.change(owner).turn % 9000), '-');
        store.commit();
    }
};

// Another process writes, tells each write and is killed while it goes on.
TEST_F(DatabaseTest, AServerKilledAtAnyMomentKeepsWhatItAnswered) {
    // GoogleTest's seed is 0 unless the tests are shuffled, so a plain run starts from 1 and draws
    // the same numbers each time.
    Random random(std::uint64_t(testing::UnitTest::GetInstance()->random_seed()) + 1);
    for (int told = 0, kills = 0; kills < 10; ++kills) {
        int pipe[2];
        ASSERT_EQ(::pipe(pipe), 0);
        auto child = ::fork();
        if (child == 0) {
            ::close(pipe[0]);
            // Opened only after the fork, so the parent holds no database while the child writes.
            Purses purses(file);
            for (int i = 1;; ++i) {
                purses.move(i % 7);
                // Some kills can then fall into the making of a copy.
                if (i % 50 == 0) purses.file.keepCopy();
                // Told only after the commit has returned, so every number in the pipe stands for
                // a stored write.
                auto turn = purses.all.find("a")->turn;
                if (::write(pipe[1], &turn, sizeof turn) != sizeof turn) ::_exit(1);
            }
        }
        ::close(pipe[1]);
        // The read ends with 0 only when no write end is open, which is why the parent closed its
        // own. After the kill the loop goes on to empty the pipe: if 150 was wanted and the child
        // had got to 152, told becomes 152.
        for (int turn = 0, wanted = told + random.range(1, 300); ::read(pipe[0], &turn, sizeof turn) == sizeof turn;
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
        told = a.turn;
    }
}

// No file may grow for a while: what the system says then is what it says on a full disk.
TEST_F(DatabaseTest, AFullDiskRefusesTheCallAndHarmsNothing) {
    Purses purses(file);
    purses.move(1);
    rlimit before;
    ::getrlimit(RLIMIT_FSIZE, &before);
    // By default this signal ends the process. Ignored, it lets the write fail with an error
    // instead.
    auto ignored = std::signal(SIGXFSZ, SIG_IGN);
    // The move before the loop is the first one kept.
    int kept = 1, refused = 0;
    for (int room : {0, 100'000, 5'000'000}) {
        // The limit holds for each file by itself, so it is counted from the present size of the
        // log: no more room at all, then 100,000 bytes, then 5,000,000.
        const rlimit full{std::filesystem::file_size(file.string() + "-wal") + rlim_t(room), before.rlim_max};
        ::setrlimit(RLIMIT_FSIZE, &full);
        for (int i = 0; i < 1000; ++i) try {
                // The letter changes each time, so there are 100,000 new bytes to store with every
                // move.
                purses.all.change("big").history.assign(100'000, char('a' + i % 20));
                purses.move(1);
                ++kept;
            } catch (const std::runtime_error&) {
                // Without this the refused coins would stay in memory and be stored with the next
                // move that succeeds.
                purses.store.rollBack();
                ++refused;
            }
        ::setrlimit(RLIMIT_FSIZE, &before);
        purses.move(1);    // there is room again
        ++kept;
        // Each kept move adds one coin to b, so its coins count the kept moves.
        EXPECT_EQ(purses.all.find("b")->coins, kept);
    }
    std::signal(SIGXFSZ, ignored);
    EXPECT_GT(refused, 1000);
    const auto left = folder / "left.db";
    // The log is copied too, since what was committed last may be only there.
    std::filesystem::copy_file(file, left);    // as if it were killed now
    std::filesystem::copy_file(file.string() + "-wal", left.string() + "-wal");
    Purses after(left);
    EXPECT_EQ(after.file.fault(), "");
    EXPECT_EQ(after.all.find("b")->coins, kept);
}

TEST_F(DatabaseTest, OneServerHasTheFileAndNobodyElseReadsIt) {
    Database first(file);
    first.write({{"kept/1", "1"}});
    try {
        Database second(file);
        FAIL() << "two servers write one file";
    } catch (const std::runtime_error& error) {
        EXPECT_THAT(error.what(), testing::HasSubstr("another server uses it"));
    }
    // The copy must be as private as the file itself, so it has to exist before the folder is gone
    // through.
    first.keepCopy();
    for (auto& entry : std::filesystem::directory_iterator(folder)) {
        struct stat status;
        ASSERT_EQ(::stat(entry.path().c_str(), &status), 0);
        // These bits are the rights of group and others: 0600 leaves 0, 0644 would leave 044.
        EXPECT_EQ(status.st_mode & 077, 0u) << entry.path();
    }
}

TEST_F(DatabaseTest, DocumentsLoadInTheOrderInWhichTheyWereMade) {
    {
        Database data(file);
        data.write({{"b", "1"}, {"a", "2"}, {"d", "3"}});
        // An empty text deletes a document. A changed one keeps its place, as b does, while a is
        // deleted and made again and so comes last.
        data.write({{"c", "4"}, {"b", "5"}, {"a", ""}});
        data.write({{"a", "6"}});
    }
    EXPECT_EQ(read(), (Documents{{"b", "5"}, {"d", "3"}, {"c", "4"}, {"a", "6"}}));
}

TEST_F(DatabaseTest, DamageCostsOnlyWhatItHitAndWhatWasHitIsAsItWasAtTheLastStart) {
    // Overwrites as many bytes as the new text has, so nothing behind them moves. If the text
    // isn't found, replace throws.
    auto change = [&](std::string from, std::string to) {
        auto content = readFile(file);
        content.replace(content.find(from), to.size(), to);
        writeFile(file, content);
    };
    {
        Database data(file);
        data.write({{"kept/1", "1"}, {"older/1", "\"before\""}, {"gone/1", "2"}});
        data.keepCopy();
        data.write({{"older/1", "\"after\""}, {"lost/1", "\"new\""}, {"kept/2", "3"}, {"gone/1", ""}});
    }
    change("\"after", "\"After");
    change("\"new", "\"now");
    // older/1 falls back to the copy, lost/1 was never in it and is gone, and gone/1 stays
    // deleted.
    const Documents expected{{"kept/1", "1"}, {"older/1", "\"before\""}, {"kept/2", "3"}};
    EXPECT_NE(faultOf(), "");
    EXPECT_EQ(read(), expected);
    EXPECT_EQ(faultOf(), "");

    change("SQLite", "");
    // Now the whole beginning is unreadable and everything comes from the copy: gone/1 is back,
    // because it was deleted after the copy was made, and kept/2 is missing, because it was
    // written later.
    writeFile(file, std::string(5000, 'x') + readFile(file).substr(5000));
    EXPECT_NE(faultOf(), "");
    EXPECT_EQ(read(), (Documents{{"kept/1", "1"}, {"older/1", "\"before\""}, {"gone/1", "2"}}));
    EXPECT_EQ(kept(), 2) << "one doesn't replace the other";
}

// Whatever is hit, nobody loses more than that, and everybody can play.
TEST_F(DatabaseTest, AWorldGoesOnWhereverItsFileIsDamaged) {
    Functions functions;
    WorldSettings settings{.dataFile = file};
    std::string known;
    {
        World world(settings);
        known = signIn(world, "device", {{"id", "device-of-ann"}}, true, "Ann").userId;
        functions.call(world, "RegisterBattleTower", known, "{}");
    }
    // Opened and closed once more before both files are read. The rounds that keep the copy expect
    // Ann in it.
    World{settings};
    const auto whole = readFile(file), copy = readFile(file.string() + ".copy");
    Random random(std::uint64_t(testing::UnitTest::GetInstance()->random_seed()) + 1);
    for (int i = 0; i < 10; ++i) {
        auto damaged = whole;
        // Every third round hits the first 100 bytes, the others any place.
        const auto place = std::size_t(random.value() * float(i % 3 ? whole.size() : 100));    // its head is short
        const auto size = std::min(std::size_t(1) << random.range(0, 18), whole.size() - place);
        for (auto at = place; at < place + size; ++at) damaged[at] = char(random.range(0, 256));
        // Rounds 0 and 5 also cut the file off where the damage begins.
        if (i % 5 == 0) damaged.resize(place);
        writeFile(file, damaged);
        // Odd rounds have an empty copy, so Ann may be lost there and sign in as somebody new.
        writeFile(file.string() + ".copy", i % 2 ? "" : copy);
        SCOPED_TRACE(fmt::format("{} bytes from {}", size, place));
        // The second start opens what the first one made of the damaged file.
        for (int start = 0; start < 2; ++start) {
            World world(settings);
            auto ann = signIn(world, "device", {{"id", "device-of-ann"}}, true, "").userId;
            if (i % 2 == 0) ASSERT_EQ(ann, known);
            functions.call(world, "RegisterBattleTower", ann, "{}");
            // DeleteAccount is left out because the other calls need the account.
            for (auto& name : functions.names())
                if (name != "DeleteAccount") ASSERT_NO_THROW(functions.call(world, name, ann, "{}")) << name;
            int rivals = 0;
            world.accounts.each([&](auto&, auto& account) { rivals += account.isRival; });
            // Damage may neither lose rivals nor double them.
            ASSERT_EQ(rivals, world.catalogue().players.rivals.size());
        }
    }
}

// What the builds before the database kept is taken over once, with all of a damaged block that can be read.
TEST_F(DatabaseTest, AnOlderBuildsFileIsTakenOverAndKept) {
    const std::string older = R"(
block 0 1
settings/server {"tokenSecret": "s", "gone": 1}
accounts/ann {"profile": {"userId": "ann", "userName": "Ann", "premiumBalance": 7, "lockedBalance": [{"collection": "chest-basic", "nonce": "1", "balance": "3"}]}}
belongings/ann {"items": [{"nft": "A-1", "type": 268435456, "level": 1, "nonNft": true}, {"nft": "A-2", "type": 1, "nonNft": true}]}
accounts/ben {"profile": "unreadable"}
accounts/cut {"profile": {"userId": 
block b60afbcd1120f40c 9
kept/1 1

block b60afbcd1120f40c 900
accounts/ann )";
    // The old file is written before any database is opened, so the folder has to be made here.
    std::filesystem::create_directories(folder);
    writeFile(folder / "world.data", older);
    std::optional<World> world(std::in_place, WorldSettings{.dataFile = file});
    EXPECT_EQ(readFile(folder / "world.data"), older);
    EXPECT_EQ(kept(), 1) << "what couldn't be read";
    EXPECT_FALSE(world->accounts.find("ben"));
    EXPECT_EQ(world->account("ann").profile.premiumBalance, 7);
    // The locked balance of the old profile has become chests, and the next check sees that it
    // isn't kept twice.
    EXPECT_EQ(world->account("ann").chests.at(0).balance, BigInteger(3));
    EXPECT_TRUE(world->account("ann").profile.lockedBalance.empty());
    EXPECT_EQ(world->account("ann").profile.wallet.size(), 62u);
    auto& items = world->belongings.find("ann")->items;
    EXPECT_FALSE(items.at(0).nonNft);
    EXPECT_TRUE(items.at(1).nonNft) << "everybody starts with it";
    Functions functions;
    for (auto& name : functions.names())
        if (name != "DeleteAccount") EXPECT_NO_THROW(functions.call(*world, name, "ann", "{}")) << name;

    world->change([&] { world->accounts.change("ann").profile.premiumBalance = 8; });
    // Closes the file before it is opened again. Were the old file read a second time, the balance
    // would be 7 again.
    world.reset();
    world.emplace(WorldSettings{.dataFile = file});
    EXPECT_EQ(world->account("ann").profile.premiumBalance, 8) << "once";
}

}
}
