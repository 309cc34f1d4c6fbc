/*
 * Turns the command line into a Start object and loads the first scene. read() looks each flag up
 * in a table and hands its value to that flag's function, which notes it in the object. Scenes are
 * stored as functions and built only when those are called; of several scene flags, the last one
 * counts. An unknown flag, a missing value or a bad profile name throws std::invalid_argument.
 */
#include "game/Main/Start.h"

#include "engine/base/Enums.h"
#include "engine/net/HttpClient.h"
#include "engine/scene/Library.h"
#include "engine/scene/SceneLoading.h"
#include "game/Core/Match/MatchSubsystem.h"

#include <algorithm>
#include <fmt/format.h>
#include <stdexcept>

namespace tindlewick {

void Start::boot() {
    library().get("Scenes/Boot");    // a fault in it ends the game here, or there would be an empty window
    LoadScene("Boot").forget();
}

// The string goes unused, but the functions in the table share one signature.
static void showKit(Start& start, std::string) {
    start.scene = [] { Instantiate(library().get("Kit/Showcase")); };
}

static void showStage(Start& start, std::string) {
    start.scene = [] { Instantiate(library().get("Stage/Watched")); };
}

static void showBench(Start& start, std::string) {
    start.scene = [] { Instantiate(library().get("Stage/Bench")); };
}

static void playHere(Start& start, std::string settings) {
    // The settings are copied into the function, because it outlives this call.
    start.scene = [settings] {
        for (auto* service : {"Start/Levels", "Start/Project"})
            Application::current().get<Scenes>().keep(*Instantiate(library().get(service)));
        auto& prepared = library().asset<match::LocalMatchSettings>("Match/" + settings);
        auto* match = library().single<match::MatchSubsystem>().NewMatch(prepared);
        // An arena name that matches no Level falls back on Vedurev.
        const auto arena = fromName<scenes::Level>(match->layout().arena);
        scenes::LevelController::Instance()->Load(arena.value_or(scenes::Level::Vedurev), true);
    };
}

static void setProfile(Start& start, std::string name) {
    // std::isalnum is undefined for negative values other than EOF, hence the unsigned char.
    auto plain = [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_'; };    // it names a folder
    // all_of holds for an empty name, so that case is asked for separately. "guest-2" passes,
    // "a/b" doesn't.
    if (name.empty() || !std::ranges::all_of(name, plain))
        throw std::invalid_argument(fmt::format("a profile's name has letters, digits, - and _ only, not '{}'", name));
    start.profile = std::move(name);
}

static void setServer(Start& start, std::string url) {
    net::Endpoint::parse(url);    // tells at once what is wrong with it
    start.server = std::move(url);
}

static void setLauncher(Start& start, std::string program) { start.launcher = std::move(program); }

static void showFrameRate(Start& start, std::string) { start.showsFrameRate = true; }

struct Flag {
    std::string_view name, value, help;    // no value: it stands alone
    void (*apply)(Start&, std::string value);
};
static constexpr Flag flags[] = {
    {"--profile", "NAME", "prefs and a device id of its own, so that two games run beside each other", setProfile},
    {"--server", "URL", "another game server; its keys stand in keys.json beside the game's data", setServer},
    {"--launcher", "PROGRAM", "what started the game, and brings its next version", setLauncher},
    {"--match", "SETTINGS", "at once into a match without a server: Computer, or Local for two at one device",
     playHere},
    {"--stage", "", "a match in its middle: drag and zoom, and click a figure to see its next move", showStage},
    {"--bench", "", "every ability and skill, to be tried and tried again", showBench},
    {"--kit", "", "every part of the interface, to be pressed", showKit},
    {"--fps", "", "how many frames a second it draws, and how long the computer thinks", showFrameRate},
};

// Name and value together are padded to 24 characters to line up the help texts; a longer pair
// would push its own out of the column.
static std::string help() {
    std::string text = "./play [FLAG…]";
    for (auto& flag : flags)
        text += fmt::format("\n    {:<24}{}", fmt::format("{} {}", flag.name, flag.value), flag.help);
    return text;
}

Start Start::read(std::span<char*> arguments) {
    Start start;
    // Counts from 0, so the program's own name must not be among the arguments.
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        auto* flag = std::ranges::find(flags, std::string_view(arguments[i]), &Flag::name);
        if (flag == std::end(flags)) throw std::invalid_argument(help());
        // ++i steps on to the value: with --profile guest --fps, i goes from 0 to 1, and the loop
        // finds --fps at 2. The value is taken as it stands, even if it is itself the name of a
        // flag.
        if (!flag->value.empty() && ++i == arguments.size())
            throw std::invalid_argument(fmt::format("{} needs {}", flag->name, flag->value));
        flag->apply(start, flag->value.empty() ? "" : arguments[i]);
    }
    return start;
}

}
