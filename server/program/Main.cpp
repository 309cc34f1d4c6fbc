/*
 * Runs the game's server as a program: it reads the command line, takes further settings from the
 * data folder if there is one, and serves. The settings have to be complete before the server is
 * made, since they are moved into it; from then on the port and the control key are asked of the
 * server. The exit code is 2 for a wrong command line and 1 for an exception.
 */
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "server/GameServer.h"
#include "server/local/LocalServer.h"
#include "server/rooms/Rooms.h"

using namespace tindlewick;
using namespace tindlewick::server;

/// What stands in settings.json beside the data. Without it players reach only their own machine's server, and it sends
/// no mails.
struct AuthoredSettings {
    std::string address;
    MailSettings mail;
    FIELDS(address, mail)
};

constexpr auto usage = "tindlewick-server [--data FOLDER] [--port N] [--control-key KEY] [--while-needed]\n"
                       "Serves the game on this machine. Without a data folder the world ends with the server.\n";

int main(int count, char** arguments) {
    GameServerSettings settings;
    settings.refreshLength = 60 * 86400;    // who comes back after weeks needn't sign in again
    std::filesystem::path data;
    bool whileNeeded = false;
    for (int i = 1; i < count; ++i) {
        std::string_view name = arguments[i];
        if (name == "--while-needed") whileNeeded = true;
        else if (i + 1 == count) return fmt::print(stderr, "{}", usage), 2;
        else if (name == "--data") data = arguments[++i];
        else if (name == "--control-key") settings.controlKey = arguments[++i];
        else if (name == "--port") settings.port = std::atoi(arguments[++i]);
        else return fmt::print(stderr, "{}", usage), 2;
    }

    std::unique_ptr<Presence> presence;
    try {
        settings.makeRoom = matchRooms(settings.world.assets);
        // Without a folder there is no presence either, and --while-needed changes nothing.
        if (!data.empty()) {
            presence = std::make_unique<Presence>(data);
            settings.world.dataFile = data / "world.db";
            settings.publishedContent = data / "content";
            if (auto file = data / "settings.json"; std::filesystem::exists(file)) {
                auto authored = readRecord<AuthoredSettings>(file);
                settings.address = authored.address, settings.mail = authored.mail;
            }
        }
        GameServer server(std::move(settings));
        fmt::print("The game's server listens on port {}\n", server.port());
        // Output into a pipe is held back in blocks; without this, whoever waits there for the
        // port wouldn't see it yet.
        std::fflush(stdout);
        if (presence) presence->tell(server.port(), server.controlKey());
        if (whileNeeded && presence) {
            int idle = 0;    // a game that is started again within three seconds finds it
            // Counts the calls in a row that find nobody playing: the third ends the loop, a
            // player before that sets it back to 0.
            server.runWhile([&] { return (idle = presence->isAnybodyPlaying() ? 0 : idle + 1) < 3; });
        }
        server.stopOnSignals();
        server.run();
    } catch (const std::exception& error) {
        fmt::print(stderr, "The game's server ends: {}\n", error.what());
        return 1;
    }
}
