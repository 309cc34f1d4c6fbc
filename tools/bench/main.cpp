// Measures by hand what tests can't: every line as a ratio against plain code in the same run.
#include "tools/bench/Bench.h"

#include "engine/scene/Library.h"

#include <csignal>
#include <malloc.h>
#include <poll.h>
#include <sys/wait.h>
#include <unistd.h>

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

/// Tells a line after each try, the best so far: a slow one may be stopped before its last.
template <class F> void measureEach(const Entry& entry, F tell) {
    try {
        double ratio = std::numeric_limits<double>::max();
        for (int tries = 0; tries < 3 && ratio > entry.most; ++tries) {    // neighbours can disturb a whole run
            ratio = std::min(ratio, entry.run());
            tell(fmt::format("{:6.2f}  at most {:<5} {}{}\n", ratio, entry.most, entry.name,
                             ratio <= entry.most ? "" : "   <-- over"));
        }
    } catch (const std::exception& error) {
        tell(fmt::format("     -  at most {:<5} {}   <-- {}\n", entry.most, entry.name, error.what()));
    }
}

/// In a process of its own: a line that crashes or gets stuck doesn't take the others with it.
static std::string measuredApart(const Entry& entry) {
    using std::chrono::steady_clock;
    constexpr std::chrono::seconds longest(120);
    int pipe[2];
    if (::pipe(pipe) != 0) throw std::runtime_error("there is no pipe for a line's figure");
    const auto child = ::fork();
    if (child == 0) {
        ::close(pipe[0]);
        measureEach(entry, [&](const std::string& line) {
            if (::write(pipe[1], line.data(), line.size()) != ssize_t(line.size())) ::_exit(1);
        });
        ::_exit(0);
    }
    ::close(pipe[1]);
    std::string told;
    bool hasEnded = false;
    for (const auto end = steady_clock::now() + longest; !hasEnded;) {
        const auto left = std::chrono::duration_cast<std::chrono::milliseconds>(end - steady_clock::now()).count();
        pollfd answer{pipe[0], POLLIN, 0};
        if (left <= 0 || ::poll(&answer, 1, int(left)) <= 0) break;
        char part[1000];
        const auto size = ::read(pipe[0], part, sizeof part);
        if (size > 0) told.append(part, std::size_t(size));
        else hasEnded = true;
    }
    if (!hasEnded) ::kill(child, SIGKILL);
    ::close(pipe[0]);
    ::waitpid(child, nullptr, 0);
    if (!told.empty()) {
        told.pop_back();
        return told.substr(told.rfind('\n') + 1);
    }
    return fmt::format("     -  at most {:<5} {}   <-- {}", entry.most, entry.name,
                       hasEnded ? "crashed" : fmt::format("took more than {} seconds", longest.count()));
}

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
    for (auto& entry : all()) {
        if (count > 1 && entry.name.find(arguments[1]) == entry.name.npos) continue;
        const auto line = measuredApart(entry);
        good &= line.find("   <-- ") == line.npos;
        fmt::print("{}\n", line);
        std::fflush(stdout);
    }
    return good ? 0 : 1;
}
