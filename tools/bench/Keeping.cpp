// What it costs that the server keeps what it answered.
#include "tools/bench/Bench.h"

#include "engine/base/Guid.h"
#include "server/NewPlayers.h"

#include <fcntl.h>
#include <unistd.h>

namespace tindlewick::bench {
namespace {

// Gives each benchmark a directory with a random name and removes it with all its files at the
// end. Declare it before whatever opens files in it: then those are closed before the directory
// goes.
struct Folder {
    std::filesystem::path path = std::filesystem::temp_directory_path() / Guid::random().text();
    Folder() { std::filesystem::create_directories(path); }
    ~Folder() { std::filesystem::remove_all(path); }
    server::WorldSettings settings() const { return {.dataFile = path / "world.db"}; }
};

}

BENCH("what a call changes, kept as one transaction, by appending the same bytes to a plain file", 3) {
    Folder folder;
    server::World world(folder.settings());
    std::string id;
    world.change([&] { id = server::createAccount(world, "Mirabel", world.catalogue().players.fresh); });
    // Somebody who opened a chest: the account and all that belongs to it.
    server::Documents changed{{"accounts/" + id, toJson(world.account(id))},
                              {"belongings/" + id, toJson(*world.belongings.find(id))}};
    // A second database beside the world's own, so that only the two documents are written to it
    // and the world's file stays out of the measurement.
    server::Database database(folder.path / "other.db");
    const int plain = ::open((folder.path / "plain").c_str(), O_WRONLY | O_CREAT | O_APPEND, 0600);
    int turn = 0;
    // Puts a new letter at every 64th byte and leaves the length alone, so both sides write the
    // same number of bytes. Counting begins with 'b' and comes to 'a' at 26. Position 0 is changed
    // too, so the texts are no longer JSON afterwards.
    auto vary = [&] {    // what stays the same wouldn't be written
        for (auto& [key, json] : changed)
            for (std::size_t i = 0; i < json.size(); i += 64) json[i] = char('a' + ++turn % 26);
    };
    // The name needs its namespace here, because the variable being declared already hides the
    // function in its own initializer. The result is kept in a variable so that the file can be
    // closed before returning.
    const double ratio = bench::ratio<WallClock>([&] { database.write(changed); },
                                                 [&] {
                                                     for (auto& [key, json] : changed)
                                                         if (::write(plain, json.data(), json.size()) < 0) std::abort();
                                                 },
                                                 vary);
    ::close(plain);
    return ratio;
}

BENCH("a world of 10,000 players is loaded, by parsing its documents", 1.5) {
    Folder folder;
    {
        // The inner scope closes the world before its file is opened again below, by the database
        // and then by each measured load.
        server::World world(folder.settings());
        world.change([&] {
            for (int i = 0; i < 10'000; ++i)
                server::createAccount(world, fmt::format("Player{}", i), world.catalogue().players.fresh);
        });
    }
    server::Documents documents;
    server::Database(folder.path / "world.db").each([&](auto key, auto json) { documents.emplace_back(key, json); });
    // Of two threads that work at the same time, the longer one: so long a start takes when processors are free.
    auto seconds = [](auto&& work) {
        using AllThreads = WorkClock<CLOCK_PROCESS_CPUTIME_ID>;
        // Takes the work of this thread and of the whole process; the difference is what other
        // threads did. With 0.3 s of its own and 0.5 s in all, the others did 0.2 s, and 0.3 is
        // returned. The result lives until after the clocks are read, so its destruction isn't
        // counted.
        const auto start = WorkClock<>::now();
        const auto startOfAll = AllThreads::now();
        const auto result = work();    // it isn't tidied up yet
        const std::chrono::duration<double> own = WorkClock<>::now() - start, all = AllThreads::now() - startOfAll;
        return std::max(own, all - own).count();
    };
    double load = 1e9, parse = 1e9;
    // Loading and parsing take turns, so that a busy moment of the machine is less likely to hit
    // just one of them, and the least of four runs counts for each.
    for (int i = 0; i < 4; ++i) {
        load = std::min(load, seconds([&] { return std::make_unique<server::World>(folder.settings()); }));
        // Only accounts and belongings are parsed; documents with other keys are passed over. The
        // lists are returned so that freeing them falls outside the time, as it does for the
        // world.
        parse = std::min(parse, seconds([&] {
                             std::pair<std::vector<server::Account>, std::vector<server::Belongings>> all;
                             for (auto& [key, json] : documents)
                                 if (key.starts_with("accounts/")) all.first.push_back(fromJson<server::Account>(json));
                                 else if (key.starts_with("belongings/"))
                                     all.second.push_back(fromJson<server::Belongings>(json));
                             return all;
                         }));
    }
    return load / parse;
}

}
