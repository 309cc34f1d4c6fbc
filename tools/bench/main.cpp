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

static std::string measured(const Entry& entry) {
    try {
        double ratio = entry.run();
        for (int again = 0; again < 2 && ratio > entry.most; ++again)    // neighbours can disturb a whole run
            ratio = std::min(ratio, entry.run());
        return fmt::format("{:6.2f}  at most {:<5} {}{}", ratio, entry.most, entry.name,
                           ratio <= entry.most ? "" : "   <-- over");
    } catch (const std::exception& error) {
        return fmt::format("     -  at most {:<5} {}   <-- {}", entry.most, entry.name, error.what());
    }
}

/// In a process of its own: a line that crashes or gets stuck doesn't take the others with it.
static std::string measuredApart(const Entry& entry) {
    constexpr int longest = 120;    // seconds
    int pipe[2];
    if (::pipe(pipe) != 0) throw std::runtime_error("there is no pipe for a line's figure");
    const auto child = ::fork();
    if (child == 0) {
        const auto line = measured(entry);
        ::_exit(::write(pipe[1], line.data(), line.size()) != ssize_t(line.size()));
    }
    ::close(pipe[1]);
    pollfd answer{pipe[0], POLLIN, 0};
    const bool isOver = ::poll(&answer, 1, longest * 1000) > 0;
    if (!isOver) ::kill(child, SIGKILL);
    char line[1000];
    const auto size = ::read(pipe[0], line, sizeof line);
    ::close(pipe[0]);
    ::waitpid(child, nullptr, 0);
    if (size > 0) return {line, std::size_t(size)};
    return fmt::format("     -  at most {:<5} {}   <-- {}", entry.most, entry.name,
                       isOver ? "crashed" : fmt::format("took more than {} seconds", longest));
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
