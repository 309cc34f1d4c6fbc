// Measures by hand what tests can't: every line as a ratio against plain code in the same run.
#include "tools/bench/Bench.h"

#include "engine/scene/Library.h"

#include <malloc.h>

namespace tindlewick::bench {

struct Entry {
    std::string_view name;
    double most;
    double (*run)();
};
static std::vector<Entry>& all() {
    static std::vector<Entry> entries;
    return entries;
}
Bench::Bench(std::string_view name, double most, double (*run)()) { all().push_back({name, most, run}); }

void openAssets() {
    library().setSource(std::make_shared<FolderSource>("assets"));
    auto& scenes = Application::current().get<Scenes>();
    scenes.setActive(scenes.create("Bench"));
}

}

int main(int count, char** arguments) {
    using namespace tindlewick::bench;
    // What the system takes to give memory and to take it back is not the game's work, and differs between machines.
    mallopt(M_MMAP_MAX, 0);
    mallopt(M_TRIM_THRESHOLD, std::numeric_limits<int>::max());
    std::freopen("/dev/null", "w", stderr);    // or the game's log stands between the figures
    bool good = true;
    for (auto& [name, most, run] : all()) {
        if (count > 1 && name.find(arguments[1]) == name.npos) continue;
        try {
            double ratio = run();
            for (int again = 0; again < 2 && ratio > most; ++again)    // neighbours can disturb a whole run
                ratio = std::min(ratio, run());
            good &= ratio <= most;
            fmt::print("{:6.2f}  at most {:<5} {}{}\n", ratio, most, name, ratio <= most ? "" : "   <-- over");
        } catch (const std::exception& error) {
            good = false;
            fmt::print("     -  at most {:<5} {}   <-- {}\n", most, name, error.what());
        }
        std::fflush(stdout);
    }
    return good ? 0 : 1;
}
