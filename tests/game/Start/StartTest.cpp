/*
 * Plays the start of the game and what follows it as a player meets it: terms, sign-in, lost
 * connections, settings, accounts and matches. Tests act through Game and wait for texts, levels,
 * log lines or events instead of sleeping. Trouble comes from outside the game: a separate Player
 * sends control commands to the server, the server is stopped, or other asset texts are laid over
 * the real ones. Two Games in turn with one data folder are two starts of the same installation,
 * while a Game without a folder is asked for the terms again.
 */
#include "tests/game/Start/Games.h"

#include "engine/base/Files.h"
#include "engine/base/InputEvents.h"
#include "engine/services/LocalNotices.h"
#include "engine/services/StoreReview.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Toggle.h"
#include "game/Core/Config/Launcher.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Core/Notifications/NotificationSubsystem.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Core/Settings/SettingsSubsystem.h"
#include "tests/game/Core/Services/Authority.h"

#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

namespace tindlewick::start {
namespace {

using scenes::Level;
using Names = std::vector<std::string>;

/// One that stops and comes back with the same players at the same place.
struct MortalServer {
    explicit MortalServer(const std::filesystem::path& folder)
        : settings(server::RunningServer::settings(folder / "world.data")), running(std::in_place, settings) {
        // Keeps the port that the first run got, so that a later Start listens where the game
        // already looks for it.
        settings.port = (*running)->port();
    }
    void Stop() { running.reset(); }
    void Start() { running.emplace(settings); }
    // Declared before running, which is built from it. The world file named in it carries the
    // players from one run to the next.
    server::GameServerSettings settings;
    std::optional<server::RunningServer> running;
};

struct StartTest : testing::Test {
    // The reference points into the subsystem of this game, so it must not outlive the Game; the
    // callers that need a name for longer copy it.
    static const profile::Profile& profileOf(Game& game) {
        Entered here(&game.application);
        return library().single<profile::ProfileSubsystem>().profile();
    }
    std::filesystem::path folder = std::filesystem::temp_directory_path() / Guid::random().text();
    ~StartTest() override { std::filesystem::remove_all(folder); }
    server::RunningServer server;
};

TEST_F(StartTest, ANewPlayerAcceptsTheTermsOnceAndLandsInTheHub) {
    {
        Game game(Game::at(server), folder);
        game.press("Terms of service");
        // The whole list is compared, so the page must have been opened exactly once and in
        // English.
        EXPECT_EQ(game.device->pages, Names{fmt::format("http://127.0.0.1:{}/content/pages/terms-en", server->port())});
        game.press("Accept");
        game.waitFor(Level::MainMenu);
        EXPECT_TRUE(game.shows("Play"));
        EXPECT_TRUE(game.shows("Peasant I"));
        EXPECT_EQ(game.events->names,
                  (Names{"AutoLoginStarted", "ShowInitialPolicies", "open_AcceptTermsAndPolicies_popup", "close_popup",
                         "policies_accepted", "SessionEmptyOrExpired", "CheckingDevice", "NewDeviceLogin",
                         "AutoLoginSuccess", "MainMenu_level_start"}));
    }
    // The first Game has ended with its block, so this one finds the folder as a real restart
    // would. Nobody presses "Accept" here: if the terms came up again, the wait would run out.
    Game again(Game::at(server), folder);
    again.waitFor(Level::MainMenu);
    EXPECT_EQ(again.events->names,
              (Names{"AutoLoginStarted", "SessionRestored", "AutoLoginSuccess", "MainMenu_level_start"}));
}

TEST_F(StartTest, AnOutdatedGameIsToldHowToUpdate) {
    Game game(Game::at(server), {}, {}, nullptr, "0.9.0");
    game.press("Accept");
    game.waitFor(Level::Title);
    EXPECT_TRUE(game.shows("out of date"));
    int launched = 0;
    // Replaced before "Start" is pressed, so the test counts the launches instead of really
    // starting a launcher.
    game.application.get<config::Launcher>().start = [&] { ++launched; };
    game.press("Start");
    game.press("Close game");
    EXPECT_TRUE(game.application.isQuitting());
    // Quitting alone would leave the player without a game; the launcher has to be started too,
    // and only once.
    EXPECT_EQ(launched, 1);
}

TEST_F(StartTest, WithoutAServerTheGameKeepsTrying) {
    int tries = 0;
    Game game([&] {
        // The first two tries are rejected and the third gets the address, hence the 3 at the end.
        // No button asks for another try: the game makes them itself.
        if (++tries > 2) return Game::at(server)();
        return Promise<config::GameServerAddress>::Rejected(std::make_exception_ptr(std::runtime_error("none")));
    });
    game.waitFor("The game's own server won't start");
    game.press("Accept");
    game.waitFor(Level::MainMenu);
    EXPECT_EQ(tries, 3);
}

TEST_F(StartTest, WhoSignsInElsewhereIsToldAndMayComeBack) {
    // Both have the default device id and so are the same player. Only the Game whose method is
    // called plays frames, so the phone stands still while the desktop signs in.
    Game phone(Game::at(server)), desktop(Game::at(server));
    phone.press("Accept");
    phone.waitFor(Level::MainMenu);
    desktop.press("Accept");
    desktop.waitFor(Level::MainMenu);
    phone.waitFor("You were signed out");
    phone.press("Back to title");
    phone.waitFor(Level::Title);
    phone.press("Start");
    phone.waitFor(Level::MainMenu);
    // The phone's return is now the newer sign-in, so this time it is the desktop that is out.
    desktop.waitFor("You were signed out");
}

// A phone that sleeps hears nothing of it; when it wakes up it must not throw out who plays on at the desktop.
TEST_F(StartTest, WhoseLineWasDownDuringTheNewerSignInStaysOutToo) {
    server::Player controls(server, "control-device-1");
    Game phone(Game::at(server)), desktop(Game::at(server));
    phone.press("Accept");
    phone.waitFor(Level::MainMenu);
    auto *older = &phone, *newer = &desktop;
    // The two swap roles after each round. The desktop's first sign-in needs "Accept"; after that
    // the phone, and then the desktop again, come back from the title with "Start".
    for (auto* way : {"Accept", "Start", "Start"}) {
        older->waitForFlows();
        // Cuts the line of the older one before the other signs in, so it can't hear of that by
        // message and has to find out when it reconnects.
        controls.control("disconnect", fmt::format(R"({{"user":"{}"}})", profileOf(*older).userId));
        newer->press(way);
        newer->waitFor(Level::MainMenu);
        newer->waitForFlows();
        older->waitFor("You were signed out");
        older->press("Back to title");
        older->waitFor(Level::Title);
        // Gives the newer one time to notice if the other's waking up had thrown it out; checking
        // at once would prove nothing.
        newer->waitForFlows();
        EXPECT_FALSE(newer->shows("You were signed out")) << way;
        std::swap(older, newer);
    }
}

TEST_F(StartTest, AConnectionComesBackAlsoWhenNobodyTellsWhoSignedInLast) {
    server::Player controls(server, "control-device-1");
    for (auto* kind : {"fail", "silence", "nonsense"}) {
        Game game(Game::at(server));
        game.press("Accept");
        game.waitFor(Level::MainMenu);
        game.waitForFlows();
        // The fault has to be in place before the line is cut, or the reconnect might get through
        // before it. With -1 it lasts until "mend".
        controls.control("fault", fmt::format(R"({{"function":"GetProfile","kind":"{}","times":-1}})", kind));
        controls.control("disconnect", fmt::format(R"({{"user":"{}"}})", profileOf(game).userId));
        game.stepUntil([&] {
            Entered here(&game.application);
            // An hour covers any reconnect of this test, since stepUntil gives up after 900
            // seconds of game time.
            return library().single<communication::CommunicationSubsystem>().nakama().HadReconnectSinceLessThan(
                std::chrono::hours(1));
        });
        // The server is shared by all three rounds, so the next game would otherwise start with
        // this fault still in force.
        controls.control("mend");
    }
}

TEST_F(StartTest, ALostConnectionIsShownAndTheHubGoesOnWhenItIsBack) {
    // Hides the server of the fixture, which can't be stopped and started again.
    MortalServer server(folder);
    Game game(Game::at(*server.running));
    game.press("Accept");
    game.waitFor(Level::MainMenu);
    server.Stop();
    game.waitFor("Connection lost");
    server.Start();
    // Nothing is pressed in between: the message has to go away by itself once the server answers.
    game.stepUntil([&] { return !game.shows("Connection lost"); });
}

/// Takes every connection, and never says a word.
struct MuteServer {
    // accept is never called. The system itself completes connections to a listening socket, so
    // the other side gets connected and then waits for an answer that never comes.
    int socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    explicit MuteServer(int port) {
        // The stopped server has just used this port, and its old connections may still linger
        // there; without this option bind could fail.
        const int yes = 1;
        ::setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        sockaddr_in place{.sin_family = AF_INET,
                          .sin_port = htons(std::uint16_t(port)),
                          .sin_addr = {htonl(INADDR_LOOPBACK)},
                          .sin_zero = {}};
        // listen is only tried after bind has worked. Throwing ends the test at once, instead of
        // letting it go on against a port where nobody listens.
        if (::bind(socket, reinterpret_cast<sockaddr*>(&place), sizeof place) || ::listen(socket, 16))
            throw std::system_error(errno, std::generic_category());
    }
    ~MuteServer() { ::close(socket); }
};

TEST_F(StartTest, AServerThatHangsIsMentionedLongBeforeItIsGivenUp) {
    MortalServer server(folder);
    Game game(Game::at(*server.running));
    game.press("Accept");
    game.waitFor(Level::MainMenu);
    server.Stop();
    // Takes over the port only after Stop has freed it. The game sees a server that connects but
    // doesn't answer, not one that refuses.
    std::optional<MuteServer> mute(server.settings.port);
    // Game time, not real time: frames are played faster than the clock runs, so a busy machine
    // doesn't spoil the limit of 10 seconds.
    const double before = game.application.time();
    game.waitFor("Connection lost");
    EXPECT_LT(game.application.time() - before, 10);
    // The port has to be free again before the real server can start on it.
    mute.reset();
    server.Start();
    game.stepUntil([&] { return !game.shows("Connection lost"); });
}

TEST_F(StartTest, AMatchThatOnlySeemsToRunLeadsToTheHub) {
    Game game(Game::at(server), {}, {{"Start/Login.yaml", "!AutoLoginHandler {settings: {simulateMatch: true}}\n"}});
    game.press("Accept");
    game.waitFor(Level::MainMenu);
    // The hub alone would not show that the match was looked for at all; the log line proves that
    // the failed attempt took place.
    EXPECT_THAT(game.log, testing::Contains("Error during match fetch in auto login"));
}

TEST_F(StartTest, WhatTheLastMatchGaveIsShownOnce) {
    Game game(Game::at(server));
    game.press("Accept");
    game.waitFor(Level::MainMenu);
    Entered here(&game.application);
    // Put in by hand, as if a match had just ended, so that no match has to be played.
    library().single<match::MatchSubsystem>().AddLootDrop(
        {.dust = {{items::Rarity::Uncommon, 5}, {items::Rarity::Rare, 15}}});
    // Loads the hub again although it is already there, because the loot is shown on entering it.
    auto enter = [&] {
        scenes::LevelController::Instance()->Load(Level::MainMenu, true);
        game.waitFor(Level::MainMenu);
    };
    enter();
    game.waitFor("Rare dust");
    game.waitForFlows();    // it flies to its balance
    enter();
    game.waitForFlows();
    // The second visit must find nothing left to show: the first one used the loot up.
    EXPECT_FALSE(game.shows("Rare dust"));
}

TEST_F(StartTest, WhatCantBeKeptIsTold) {
    // A plain file stands where the data folder would need a parent folder, so nothing can be
    // created below it.
    writeFile(folder / "file", "");
    Game game(Game::at(server), folder / "file" / "below");
    game.press("Accept");
    game.waitFor("can't be saved");
}

TEST_F(StartTest, TheFirstPictureSpeaksThePlayersLanguage) {
    // The first round sees the default language and stores "de" in the folder; the second starts
    // from that folder and must speak German from its first picture on.
    for (auto status : {"Initializing...", "Das Spiel startet..."}) {
        // This promise never settles, so the game stays at the picture that waits for the server's
        // address.
        Game game([] { return Promise<config::GameServerAddress>(); }, folder);
        game.waitFor(status);
        game.application.prefs().setText("language", "de");
    }
}

TEST_F(StartTest, WithoutABrowserThePlayerReadsTheAddress) {
    Game game(Game::at(server));
    // openPage now answers false, and the game has to show the address on the screen instead.
    game.device->hasBrowser = false;
    game.press("Terms of service");
    game.waitFor("/pages/terms-en");
}

TEST_F(StartTest, TheTitleSaysWhyTheSignInStoppedThereAndLeadsOn) {
    for (auto [why, text] : {std::pair("simulateVersionMismatch", "out of date"),
                             {"simulateMaintenance", "down for maintenance"},
                             {"simulateVpnBan", "VPN"}}) {
        SCOPED_TRACE(why);
        // Doubled braces come out of fmt as single ones: for "simulateVpnBan" the text is
        // "!AutoLoginHandler {settings: {simulateVpnBan: true}}". The setting stops only the
        // automatic sign-in, so "Start" gets through afterwards.
        Game game(Game::at(server), {},
                  {{"Start/Login.yaml", fmt::format("!AutoLoginHandler {{settings: {{{}: true}}}}\n", why)}});
        game.press("Accept");
        game.waitFor(Level::Title);
        EXPECT_TRUE(game.shows(text));
        game.press("Start");
        game.waitFor(Level::MainMenu);
    }
}

TEST_F(StartTest, NewTermsAreAcceptedByTheServerToo) {
    // This Player lives only for the one command; the fault stays with the server after it is
    // gone.
    server::Player(server, "control-device-1").control("fault", R"({"function":"AcceptPolicies","kind":"fail"})");
    Game game(Game::at(server), {},
              {{"Start/Login.yaml", "!AutoLoginHandler {settings: {simulatePolicyMismatch: true}}\n"}});
    game.press("Accept");
    // The first popup belongs to every new installation, the second to the newer terms. Waiting
    // for the second keeps the next "Accept" from coming too early.
    game.stepUntil([&] { return std::ranges::count(game.log, "  open_AcceptTermsAndPolicies_popup") == 2; });
    game.press("Accept");
    game.waitFor("The server has a problem");
    // The failed answer must leave the popup usable. The fault is used up by now, so the same
    // button leads on.
    game.press("Accept");
    game.waitFor(Level::MainMenu);
}

TEST_F(StartTest, SettingsHoldAtOnceAndInLaterStarts) {
    // Run on the game in which the settings were changed and on a later start, so both have to
    // pass the same checks.
    auto expectThem = [](Game& game) {
        Entered here(&game.application);
        auto kept = library().single<settings::SettingsSubsystem>().settings().Audio();
        EXPECT_FLOAT_EQ(kept.find("Music")->volume, 0.25f);
        EXPECT_EQ(game.application.get<World>().quality, Quality::Low);
        EXPECT_TRUE(game.shows("Spielen"));
    };
    {
        Game game(Game::at(server), folder);
        game.press("Accept");
        game.waitFor(Level::MainMenu);
        game.pressNode("Settings");
        // Waits until the page shows the current language, so that the changes below don't meet a
        // page that is still filling itself.
        game.stepUntil([&] { return game.widget<Toggle>("English").isOn(); });
        Entered here(&game.application);
        game.widget<Slider>("Music").setValue(0.25f);
        game.widget<Slider>("Quality").setValue(0);
        game.widget<Toggle>("German").setIsOn(true);
        // "Play" has to become "Spielen" on the open screen, without a new start.
        game.waitFor("Spielen");
        expectThem(game);
    }
    Game later(Game::at(server), folder);
    later.waitFor(Level::MainMenu);
    expectThem(later);
}

TEST_F(StartTest, AFormNeedsNoMouse) {
    using Kind = InputEvent::Kind;
    constexpr int tab = 43, enter = 40, escape = 41;
    Game game(Game::at(server));
    game.press("Accept");
    game.waitFor(Level::MainMenu);
    auto openPopups = [&] { return std::ranges::count(game.all<popups::Popup>(), true, &popups::Popup::isOpen); };
    // Presses "E-mail" again on each frame until a press leaves exactly one popup open.
    auto openForm = [&] { game.stepUntil([&] { return game.pressIfThere("E-mail") && openPopups() == 1; }); };
    auto give = [&](std::initializer_list<std::variant<int, const char*>> typed) {    // all in one frame
        // The events are only queued here and no frame is played between them, so the form has to
        // keep their order: the text after the tab belongs in the second field, although both
        // arrive together.
        auto& events = game.application.get<InputEvents>();
        for (auto& each : typed)
            if (auto* key = std::get_if<int>(&each)) events.add({.kind = Kind::KeyDown, .key = *key});
            else events.add({.kind = Kind::Text, .text = std::get<const char*>(each)});
    };
    // The button that opens the player's own page carries the player's name as its label.
    game.press(profileOf(game).userName);
    game.turnTo("Account");
    openForm();
    // First the way out: escape alone has to close the form, which must then open again as usual.
    give({escape});
    game.stepUntil([&] { return openPopups() == 0; });
    openForm();
    give({"mirabel@example.org", tab, "a long password", enter});
    game.waitFor("You can now sign in with it anywhere.");
}

TEST_F(StartTest, ALoadThatTakesTooLongCanBeLeft) {
    MortalServer server(folder);
    Game game(Game::at(*server.running));
    game.press("Accept");
    // The server has to go down after the load began and before it ends, so this waits for the log
    // line and not for a level.
    game.stepUntil([&] { return std::ranges::find(game.log, "MainMenuLoader started") != game.log.end(); });
    server.Stop();
    game.press("Back to title");
    game.waitFor(Level::Title);
    // Back before "Start" is pressed, since the new sign-in needs it.
    server.Start();
    game.press("Start");
    game.waitFor(Level::MainMenu);
}

TEST_F(StartTest, ADamagedSessionIsReplaced) {
    {
        Game game(Game::at(server), folder);
        game.press("Accept");
        game.waitFor(Level::MainMenu);
        // Overwrites the kept session with a text that can't be read as one. The next start has to
        // drop it and sign in by device.
        game.application.prefs().setText("session", "no session at all");
    }
    Game again(Game::at(server), folder);
    again.waitFor(Level::MainMenu);
    // The device is already known to the server, so the player gets the old account back and not a
    // new one.
    EXPECT_THAT(again.events->names, testing::Contains("ExistingDeviceLogin"));
}

TEST_F(StartTest, AClockTenYearsOffKeepsNobodyOut) {
    using namespace std::chrono_literals;
    // The offsets count -87600 and 87600 hours. The number also names the data folder, so neither
    // round finds the session of the other.
    for (auto off : {-3650 * 24h, 3650 * 24h}) {
        SCOPED_TRACE(off.count());
        auto clock = std::make_shared<SteppedClock>(SteppedClock().utcNow() + off);
        Game game(Game::at(server), folder / std::to_string(off.count()), {}, clock);
        game.press("Accept");
        game.waitFor(Level::MainMenu);
        // Nor does it end the session of who is in.
        server::Player controls(server, "control-device-1");
        controls.control("disconnect", fmt::format(R"({{"user":"{}"}})", profileOf(game).userId));
        // The first line comes from the sign-in and the second from the load after the cut. A
        // session taken for expired would not get there without help.
        game.stepUntil([&] { return std::ranges::count(game.log, "MainMenuLoader finished") == 2; });
    }
}

TEST_F(StartTest, NothingIsLeftOfTheScenesThatWereLeft) {
    Game game(Game::at(server));
    game.press("Accept");
    game.waitFor(Level::MainMenu);
    auto objectsAfter = [&](int rounds) {
        for (int i = 0; i < rounds; ++i)
            for (auto level : {Level::Title, Level::MainMenu}) {
                Entered here(&game.application);
                scenes::LevelController::Instance()->Load(level, true);
                game.waitFor(level);
            }
        game.waitForFlows();
        // Counts the objects of the whole process, which is why this test keeps only one Game
        // alive.
        return Object::count();
    };
    // Two rounds first, so that whatever is made once and kept is already there. After that, a
    // single object left behind per round would add 8 to the count.
    const int before = objectsAfter(2);
    EXPECT_EQ(objectsAfter(8), before);
}

TEST_F(StartTest, AReviewIsAskedForOnceAfterAWin) {
    struct Review : services::StoreReview {
        int asked = 0;
        bool isOffered() const override { return true; }
        Promise<std::string> requestFlow() override {
            ++asked;
            // Only counts, then lets the base class answer, so the game goes on as it would
            // without the test.
            return StoreReview::requestFlow();
        }
    };
    auto review = std::make_shared<Review>();
    Game game(Game::at(server));
    game.application.set<services::StoreReview>(review);
    game.press("Accept");
    game.waitFor(Level::MainMenu);
    server::Player(server, "control-device-1")
        .control("outfit", fmt::format(R"({{"user":"{}","kind":"rich"}})", profileOf(game).userId));
    game.waitFor("25,000");    // of gems: the open hub hears of them

    Entered here(&game.application);
    int entries = 0;
    // Counts how often the loading screen has gone, which tells one entry into the hub from the
    // next even though the level stays the same.
    scenes::LevelController::Instance()->OnHideLoadingScreen.add(scenes::LevelController::Instance(),
                                                                 [&](auto&) { ++entries; });
    // Set by hand in place of a won match. The first entry asks for the review and the second must
    // not ask again, so asked is 1 both times.
    library().single<match::MatchSubsystem>().matchWon = true;
    for (int entry = 1; entry <= 2; ++entry) {
        scenes::LevelController::Instance()->Load(Level::MainMenu, true);
        game.stepUntil([&] { return entries == entry; });
        EXPECT_EQ(review->asked, 1);
    }
}

TEST_F(StartTest, TheDeviceRemindsOfQuestsThatAreStillOpen) {
    struct Notices : services::LocalNotices {
        std::set<int> planned;
        bool isOffered() const override { return true; }
        // The ids are all that is kept, so each notice has to come with one.
        void send(const services::LocalNotice&, std::optional<int> id) override { planned.insert(*id); }
        void cancel(int id) override { planned.erase(id); }
    };
    Game game(Game::at(server));
    auto notices = std::make_shared<Notices>();
    game.application.set<services::LocalNotices>(notices);
    game.press("Accept");
    game.waitFor(Level::MainMenu);
    // The whole set is compared: a missing reminder fails the test just as one that was planned
    // and not cancelled again.
    EXPECT_EQ(notices->planned, (std::set{101, 102, 104, 105, 106}));
}

TEST_F(StartTest, APlayerChoosesAName) {
    Game ann(Game::at(server)), ben(Game::at(server));
    // Ben keeps the default id, so the server sees two players and their names can collide.
    ann.device->id = "device-of-ann";
    for (auto* game : {&ann, &ben}) {
        game->press("Accept");
        game->waitFor(Level::MainMenu);
    }
    auto nameOf = [](Game& game) { return profileOf(game).userName; };
    ann.press(nameOf(ann));
    ann.waitFor("Your deeds since");
    ann.pressNode("Rename");
    for (auto [name, answer] : {std::pair("", "Please enter a name."),
                                {"Mirabel of the Long Wick", "too long"},
                                {nameOf(ben).c_str(), "already"}}) {
        SCOPED_TRACE(name);
        ann.type("Username", name);
        ann.pressNode("Save");
        ann.waitFor(answer);
    }
    ann.type("Username", "Mirabel");
    ann.pressNode("Save");
    // Waits for the profile, which changes only after the request has gone through; the screen is
    // checked after that.
    ann.stepUntil([&] { return nameOf(ann) == "Mirabel"; });
    EXPECT_TRUE(ann.shows("Mirabel"));
}

TEST_F(StartTest, WhoHasAnEmailAddressSignsInWithIt) {
    {
        Game game(Game::at(server));
        game.press("Accept");
        game.waitFor(Level::MainMenu);
        Entered here(&game.application);
        auto& account = library().single<communication::CommunicationSubsystem>().nakama().account();
        auto linking = account.Link(net::Credential::Email("mirabel@example.org", "a long password"));
        // IsFinished tells only that the linking is over. Whether it worked shows below, when the
        // device is found to belong to an account.
        game.stepUntil([&] { return linking.IsFinished(); });
    }
    // Without a data folder nothing is remembered here, but the device id is the same, so the
    // server knows that this device is linked.
    Game game(Game::at(server));
    game.press("Accept");
    game.waitFor(Level::Title);
    EXPECT_TRUE(game.shows("belongs to an account"));
    game.press("Start");
    game.waitFor("Sign in by e-mail");
    EXPECT_FALSE(game.shows("Sign in with Google")) << "it has no client id";
    EXPECT_FALSE(game.shows("New game")) << "this device's army is the linked one";
    game.press("Sign in by e-mail");
    game.type("Email", "mirabel");
    game.type("Password", "a wrong password");
    game.press("Sign in");
    game.waitFor("Please enter your e-mail address.");
    game.type("Email", "mirabel@example.org");
    // Only the address was corrected. The password typed before must still be in its field, so the
    // answer is now about the password.
    game.press("Sign in");
    game.waitFor("Wrong e-mail address or password.");
    game.type("Password", "a long password");
    game.press("Sign in");
    game.waitFor(Level::MainMenu);
}

TEST_F(StartTest, AnAccountFromElsewhereOpensTheGameThroughTheBrowser) {
    {
        Game game(Game::at(server));
        game.press("Accept");
        game.waitFor(Level::MainMenu);
        Entered here(&game.application);
        auto& account = library().single<communication::CommunicationSubsystem>().nakama().account();
        // Links the account first, so that the browser sign-in below finds an existing one.
        auto linking = account.Link(net::Credential::Google("the-token"));
        game.stepUntil([&] { return linking.IsFinished(); });
    }
    oauth::Authority authority;
    // This configuration gives Google a client id, without which the button would not be offered,
    // and sends the request for the token to the local authority.
    Game game(Game::at(server), {},
              {{"Login/SocialSubsystem.yaml",
                fmt::format("!SocialSubsystem\noAuthConfigs: {{Google: {{authUri: 'https://sign.in/', tokenUri: '{}', "
                            "clientId: us, port: 0}}}}\n",
                            authority.peer.endpoint.url())}});
    game.press("Accept");
    game.waitFor(Level::Title);
    game.press("Start");
    game.press("Sign in with Google");
    game.waitFor("Continue in your browser.");
    // The device only records the page and opens nothing, so the test reads what the game asked
    // for from the part after the question mark.
    auto asked = oauth::read(game.device->pages.back().substr(game.device->pages.back().find('?') + 1));
    // The challenge belongs to the code that is handed out below; the authority needs it to match
    // the game's later request with this sign-in.
    authority.challenge = asked["code_challenge"];
    Entered here(&game.application);
    // Plays the browser that comes back from the sign-in page. The state has to return unchanged,
    // since it ties the answer to the question, and the game handles the call in the frames that
    // follow.
    net::getPage(asked["redirect_uri"] + "?code=the-code&state=" + asked["state"]).forget();
    game.waitFor(Level::MainMenu);
}

TEST_F(StartTest, AnArmyIsFoundAgainOnAnotherDevice) {
    auto nameOf = [](Game& game) { return profileOf(game).userName; };
    std::string name;
    // The first device links its army to the address, and the second finds it by the same address.
    // The labels are pressed one after the other.
    const std::pair<const char*, std::vector<const char*>> devices[] = {
        {"device-of-ann", {"E-mail"}}, {"another-device", {"I already have an army", "Sign in by e-mail"}}};
    for (auto& [device, ways] : devices) {
        SCOPED_TRACE(device);
        Game game(Game::at(server));
        game.device->id = device;
        game.press("Accept");
        game.waitFor(Level::MainMenu);
        game.press(nameOf(game));
        game.turnTo("Account");
        for (auto* way : ways) game.press(way);
        game.type("Email", "ann@example.org");
        game.type("Password", "a long password");
        game.press("Continue");
        // Empty only in the first round, which remembers the name. The second starts as a new
        // player and has to end up with that name.
        if (name.empty()) {
            game.waitFor("You can now sign in with it anywhere.");
            game.waitFor("You can sign in with your e-mail");
            name = nameOf(game);
        } else game.stepUntil([&] { return nameOf(game) == name; });
    }
    Game later(Game::at(server));
    // The switch must be known to the server as well: this device now counts as linked, although
    // it began with an army of its own.
    later.device->id = "another-device";
    later.press("Accept");
    later.waitFor("belongs to an account");
}

// The old army is given up by then: only the other one is left to come back to, with its own news.
TEST_F(StartTest, ASwitchThatBreaksOffStillEndsInTheOtherArmy) {
    auto nameOf = [](Game& game) { return profileOf(game).userName; };
    server::Player controls(server, "control-device-1");
    std::string name;
    {
        Game ann(Game::at(server));
        ann.press("Accept");
        ann.waitFor(Level::MainMenu);
        name = nameOf(ann);
        Entered here(&ann.application);
        auto& account = library().single<communication::CommunicationSubsystem>().nakama().account();
        auto linking = account.Link(net::Credential::Email("ann@example.org", "a long password"));
        ann.stepUntil([&] { return linking.IsFinished(); });
    }
    Game game(Game::at(server));
    game.device->id = "another-device";
    game.press("Accept");
    game.waitFor(Level::MainMenu);
    // News for the army that is about to be given up. It is stored at the server, so it would
    // still be there if the old army were asked for again.
    controls.control(
        "notify", fmt::format(R"({{"user":"{}","code":{},"content":{{"type":0,"transactionId":"old"}},"stored":true}})",
                              profileOf(game).userId, int(wire::NotificationCode::Notification)));
    game.press(nameOf(game));
    game.turnTo("Account");
    game.press("I already have an army");
    game.press("Sign in by e-mail");
    game.type("Email", "ann@example.org");
    game.type("Password", "a long password");
    // Set only once the form is filled in: the connection of the old army is already open, and the
    // one for the other army is what fails.
    controls.control("fault", R"({"function":"/ws","kind":"fail","times":-1})");
    game.press("Continue");
    game.waitFor(Level::Title);
    controls.control("mend");
    game.press("Start");
    game.waitFor(Level::MainMenu);
    // The name shows which army came back, for both would have reached the hub.
    EXPECT_EQ(nameOf(game), name);
    Entered here(&game.application);
    EXPECT_TRUE(library().single<notifications::NotificationSubsystem>().Notifications().empty());
}

TEST_F(StartTest, PlayFindsAnOpponentAndCancelGivesUp) {
    Game game(Game::at(server));
    game.press("Accept");
    game.waitFor(Level::MainMenu);
    // The return type keeps this a reference to the subsystem; plain auto would try to copy it.
    // The application is entered only for the lookup.
    auto& matches = [&]() -> auto& {
        Entered here(&game.application);
        return library().single<match::MatchSubsystem>();
    }();
    game.press("Play");
    game.press("Cancel");
    game.press("Play");
    // One event per search: the cancelled one and this one. Moving the clock before the second has
    // begun would not help it.
    game.stepUntil([&] { return std::ranges::count(game.events->names, "start_match_search") == 2; });
    server::Player controls(server, "control-device-1");
    // Moves the server's clock instead of waiting a minute for an opponent.
    controls.control("advance", R"({"seconds":60})");
    game.stepUntil([&] { return matches.isPlaying(); });
}

TEST_F(StartTest, WhoeverGaveUpAMatchWaitsForTheNext) {
    Game game(Game::at(server));
    game.press("Accept");
    game.waitFor(Level::MainMenu);
    Entered here(&game.application);
    auto& matches = library().single<match::MatchSubsystem>();
    server::Player controls(server, "control-device-1");
    game.press("Play");
    game.stepUntil([&] { return std::ranges::count(game.events->names, "start_match_search") == 1; });
    controls.control("advance", R"({"seconds":11})");
    game.stepUntil([&] { return matches.isPlaying(); });
    matches.match()->Surrender().forget();
    // The surrender is only sent above; the level may be left once the match itself says that it
    // is over.
    game.stepUntil([&] { return matches.match()->ended(); });
    scenes::LevelController::Instance()->Load(Level::MainMenu, true);
    game.waitFor("You gave up a match.");
    // Compares whole texts, because shows would also find the word inside a longer one.
    EXPECT_FALSE(std::ranges::count(game.texts(), "Play")) << "nothing but the button says only this";
    // The time passes at the server only, so the profile is fetched again for the game to learn
    // that the wait is over.
    controls.control("advance", R"({"seconds":180})");
    library().single<profile::ProfileSubsystem>().RefreshProfile().forget();
    game.waitFor("Play");
}

TEST_F(StartTest, ADamagedInstallationIsNamed) {
    // The unknown name stands on the second line of the text, and the message has to point to just
    // that file and line.
    Game game(Game::at(server), {}, {{"Start/Project.yaml", "!ProjectContext\nsubsystems: [Nonsense]\n"}});
    game.waitFor("Start/Project.yaml:2");
}

}
}
