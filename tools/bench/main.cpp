// Measures by hand what tests can't: every line as a ratio against plain code in the same run.
#include "tools/bench/Bench.h"

#include "engine/scene/Library.h"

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
    bool good = true;
    for (auto& [name, most, run] : all()) {
        if (count > 1 && name.find(arguments[1]) == name.npos) continue;
        const double ratio = run();
        good &= ratio <= most;
        fmt::print("{:6.2f}  at most {:<5} {}{}\n", ratio, most, name, ratio <= most ? "" : "   <-- over");
    }
    return good ? 0 : 1;
}
