// The whole game, played by a list of steps against a server of its own: every screen as a player comes to see it.
#include "tools/pictures/Films.h"
#include "tools/pictures/Follower.h"
#include "tools/pictures/Picture.h"
#include "tools/pictures/Pupil.h"

#include "engine/base/Enums.h"
#include "engine/base/Files.h"
#include "engine/base/InputEvents.h"
#include "engine/graphics/Camera.h"
#include "engine/net/HttpClient.h"
#include "engine/net/Network.h"
#include "engine/scene/SceneLoading.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/Interface.h"
#include "engine/widgets/Text.h"
#include "engine/widgets/TextFlow.h"
#include "game/Board/Board.h"
#include "game/Core/Achievements/AchievementsSubsystem.h"
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Config/GameServerAddress.h"
#include "game/Core/Items/NotificationRewards.h"
#include "game/Core/Match/CommandsSubsystem.h"
#include "game/Core/Match/LocalMatch.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Core/Player/Constants.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Core/Quests/QuestSubsystem.h"
#include "game/Core/Scenes/LevelController.h"
#include "game/Flow/ActionService.h"
#include "game/Flow/Clicks.h"
#include "game/Flow/MatchStates.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/Popups/Popup.h"
#include "game/UI/HUD/HeadUpDisplay.h"
#include "game/UI/MainMenu/GameModes.h"
#include "game/UI/MainMenu/HubMenu.h"
#include "server/GameServer.h"
#include "server/rooms/Rooms.h"
#include "tools/simulation/Telling.h"

#include <iostream>

namespace tindlewick::pictures {
namespace {

// Holds a server and drives the game against it within one process. The server runs on a thread of
// its own, while the game moves just when this class steps it: pass() lets time go by, stepUntil()
// waits for a condition, and take() turns one written step into calls of the methods below.
// Screens are handled as a player would, by pointer events at places that spotOf() and spotOn()
// find; what a player can't do goes to the server's control requests through control().
class Play {
public:
    /// By hand, the server's time goes with the game's: it stands while the player thinks. So it does on a day that was
    /// asked for. A newcomer is asked for his name first; everybody else has been in the hub before.
    explicit Play(bool isByHand, bool isNewcomer, UtcTime day = SteppedClock().utcNow())
        : _isByHand(isByHand), _server(settings(isByHand, isNewcomer, day)), _running([this] { _server.run(); }) {
        // A thread that can still be joined would end the process when its object is destroyed.
        // Once detached it goes on using _server, so a Play must live as long as the process, and
        // those below are made with new and kept.
        _running.detach();    // the process ends with the picture
        auto& application = Application::current();
        // This and the server's address have to be set before the Boot scene is loaded, as the
        // game starts from there.
        application.prefs().setText(Constants::POLICY_ACCEPTED_KEY, "true");
        // Plain log lines are dropped and graver ones go to stderr, so stdout is left to the
        // answers of the steps.
        application.log().setSink([](const LogLine& line) {
            if (line.level != LogLevel::Log) fmt::print(stderr, "{}\n", line.text);
        });
        application.get<config::GameServerFinder>().find = [port = _server.port()] {
            return Promise<config::GameServerAddress>::Resolved(config::GameServerAddress{
                fmt::format("http://127.0.0.1:{}", port), server::localServerKey, server::localHttpKey});
        };
        application.get<Scenes>().create("Start");
        LoadScene("Boot").forget();
        // Ready means three things: the level controller exists, its own object is no longer
        // shown, and the level is the one this kind of player begins with.
        stepUntil("the first screen", [&] {
            auto* levels = scenes::LevelController::Instance();
            return levels && !levels->object().isActive()
                   && levels->LoadedLevel() == (isNewcomer ? scenes::Level::AfterSignup : scenes::Level::MainMenu);
        });
        pass(0.5);
    }

    /// First "newcomer" for one who begins (by hand "newcomer -"), or "on 2025-12-24T10:00:00Z" for another day.
    /// "outfit rich", "open Inventory tab=Chests", "popup Surrender" or "popup Popups/ResetHero", "back" (the key that
    /// leads back), "found MageWeapon", "toast Saved", "error 5", "expel" (signed out from elsewhere), "press
    /// Chests", "try Chests" (if it can be pressed), "carry Mage", "drag 200 300 600 400", or "pull" and later "drop",
    /// "small" (tells all texts below 16 pixels; "small 18" those below 18), "type Name Mirabel", or only "type
    /// Mirabel" into the field that was tapped, "touch Chests" (a press from which a film shows what comes), "picture
    /// b.png" (one more), "point 620 500" (the mouse goes there), "deed KnightAttack 5", "energy Stamina 4" (what is
    /// left), "advance 3600", "wait 2", "films" (from then on advertisements can be watched), "learn 12" (the tutorial
    /// up to its twelfth step; "learn 12 /tmp/steps" keeps a picture of each), or any control of the server; without an
    /// object it is about this player. In a match: "square 3 6" taps there, "do 3 6 5 6" taps both and confirms,
    /// "confirm" what is planned, "turn" waits for the next own one, "fight" plays on to its end as the computer would
    /// ("fight 2": until two own turns are over), "board" tells all in letters; "match Local" begins one without a
    /// server.
    void take(std::string_view step) {
        // Split at the first space: "open Inventory tab=Chests" gives "open" and "Inventory
        // tab=Chests". Without a space the whole step is the verb and the rest is empty.
        const auto space = step.find(' ');
        const std::string verb(step.substr(0, space)), what(space == step.npos ? "" : step.substr(space + 1));
        if (verb == "wait") pass(std::stod(what));
        else if (verb == "press") press(what);
        else if (verb == "touch") touch(spotOf(what));
        else if (verb == "picture") TakeAside(what);
        else if (verb == "try") {
            // Unlike press, this looks once and doesn't wait, so a control that has yet to appear
            // is passed over.
            if (controlOf(what)) press(what);
        } else if (verb == "carry") carry(what);
        else if (verb == "tap") {
            std::istringstream numbers(what);
            // Numbers that are missing stay 0: "tap 620" means the point 620, 0.
            vec2 place{0};
            numbers >> place.x >> place.y;
            tap(place);
        } else if (verb == "point") {
            std::istringstream numbers(what);
            vec2 place{0};
            numbers >> place.x >> place.y;
            point(place, InputEvent::Kind::PointerMove);
        } else if (verb == "drag" || verb == "pull") {
            std::istringstream numbers(what);
            vec2 from{0}, to{0};
            numbers >> from.x >> from.y >> to.x >> to.y;
            drag(from, to);
            // drag() leaves the finger down. "pull" ends there, so that a picture can show the
            // thing in the air, until "drop" or the next touch lifts it.
            if (verb == "drag") letGo();
        } else if (verb == "drop") {
            letGo();
        } else if (verb == "square") {
            std::istringstream numbers(what);
            board::BoardCoordinates square;
            numbers >> square.row >> square.column;
            tap(spotOn(square));
        } else if (verb == "board") fmt::print("{}", toldMatch());
        else if (verb == "fight") fight(what.empty() ? 1000 : std::stoi(what));
        else if (verb == "confirm") confirm();
        else if (verb == "turn") awaitTurn();
        else if (verb == "match") {    // without a server: Local for two players, or Computer
            library().single<match::MatchSubsystem>().NewMatch(
                library().asset<match::LocalMatchSettings>("Match/" + what));
            scenes::LevelController::Instance()->Load(scenes::Level::Vedurev, true);
            pass(8);
        } else if (verb == "do") {    // from a square to another
            std::istringstream numbers(what);
            board::BoardCoordinates from, to;
            numbers >> from.row >> from.column >> to.row >> to.column;
            // The first tap chooses who acts and needs a moment to take effect before the second
            // one names the target. confirm() then throws if the two together planned nothing.
            tap(spotOn(from));
            pass(0.3);
            tap(spotOn(to));
            confirm();
        } else if (verb == "open") open(what);
        else if (verb == "popup") {
            auto* interface = ui::UIInstancer::Instance();
            // A known type is tried first, as in "Surrender"; anything else is taken as a path in
            // the library, as in "Popups/ResetHero".
            if (auto type = fromName<player::PopupType>(what)) interface->ShowPopup(*type).forget();
            else interface->SpawnPopup(library().get(what)).Show();
            pass(1);
        } else if (verb == "back") {
            // Down and up each get a frame of their own, like the pointer events of a tap.
            for (auto kind : {InputEvent::Kind::KeyDown, InputEvent::Kind::KeyUp}) {
                Application::current().get<InputEvents>().add({.kind = kind, .key = 41});
                pass(1 / 60.);
            }
            pass(0.7);
        } else if (verb == "toast" || verb == "error" || verb == "expel") {
            auto& messages = player::playerMessages();
            if (verb == "toast") messages.ShowToast(what);
            else if (verb == "error") messages.ShowErrorMessage(std::stoi(what));
            else messages.SpawnDisconnect();
            pass(0.7);
        } else if (verb == "found") {
            player::playerMessages().ShowRewards(
                {.items = {bestOf(what)},
                 .dusts = {{items::Rarity::Rare, 15}},
                 .miscRewards = {{.rewardType = wire::RewardType::PremiumCurrency, .amount = 20}}});
        } else if (verb == "type") {
            // The first word is a field's name just if such a field is there. "type Name Mirabel"
            // fills the field Name; if there is none, the whole "Name Mirabel" is typed into the
            // focused field.
            const auto end = what.find(' ');
            const auto fields = all<InputField>();
            auto isMeant = [&](auto* field) { return field->object().name() == what.substr(0, end); };
            if (end != what.npos && std::ranges::any_of(fields, isMeant))
                find<InputField>(what.substr(0, end)).setText(what.substr(end + 1));
            else if (std::ranges::any_of(fields, [](auto* field) { return field->isFocused(); }))
                Application::current().get<InputEvents>().add({.kind = InputEvent::Kind::Text, .text = what});
            else throw std::invalid_argument("tap the field first, or say which one is meant");
            pass(0.2);
        } else if (verb == "outfit") {
            // The order matters: the server changes the player and remembers it before the
            // connection is cut, so that the game finds the new state when it comes back.
            control("outfit", fmt::format(R"({{"user":"{}","kind":"{}"}})", user(), what));
            control("remember", fmt::format(R"({{"user":"{}"}})", user()));
            control("disconnect", fmt::format(R"({{"user":"{}"}})", user()));    // all is read anew
            // Eight rounds, each of which puts off one greeting or waits for the next to appear.
            for (int i = 0; i < 8; ++i)                                          // whoever comes back is greeted
                if (controlOf("Later")) press("Later");
                else pass(0.7);
        } else if (verb == "deed") {
            const auto end = what.find(' ');
            // The amount is 1 if none is given. "deed KnightAttack 5" sends the kind KnightAttack
            // and the amount 5.
            control("deed", fmt::format(R"({{"user":"{}","kind":"{}","amount":{}}})", user(), what.substr(0, end),
                                        end == what.npos ? "1" : what.substr(end + 1)));
            library().single<quests::QuestSubsystem>().KeepUp().forget();    // as the hub does after a match
            library().single<achievements::AchievementsSubsystem>().KeepUp().forget();
            pass(0.5);
        } else if (verb == "energy") {
            const auto end = what.find(' ');
            control(verb, fmt::format(R"({{"user":"{}","kind":"{}","amount":{}}})", user(), what.substr(0, end),
                                      what.substr(end + 1)));
            // The change was made on the server, so the game has to load its assets again before
            // it can show what is left.
            library().single<assets::AssetsSubsystem>().LoadData(false).forget();
            pass(0.5);
        } else if (verb == "learn") learn(what);
        else if (verb == "hub") arrive();
        else if (verb == "grow") grow();
        else if (verb == "small") tellSmall(what.empty() ? 16 : std::stof(what));
        else if (verb == "follow") follow(what);
        else if (verb == "films") offerFilms();
        else if (verb == "advance") control("advance", fmt::format(R"({{"seconds":{}}})", what));
        else control(verb, what.empty() ? fmt::format(R"({{"user":"{}"}})", user()) : what);
    }

    /// Steps as they come, each answered by the time that has passed or by what hindered it.
    void takeAll(std::istream& steps) {
        // The try lies inside the loop: a step that fails is answered with its reason and the next
        // one is still read. Each answer is flushed, so that whoever writes the steps can wait for
        // it.
        for (std::string step; std::getline(steps, step);) try {
                take(step);
                fmt::print("{:.1f} after {}\n", Application::current().time(), step), std::fflush(stdout);
            } catch (const std::exception& hindrance) {
                fmt::print("{}: {}\n", step, hindrance.what()), std::fflush(stdout);
            }
    }

private:
    /// The rarest that one of his heroes wears, of those whose name begins so. He hasn't put it on yet.
    items::Item bestOf(const std::string& name) {
        // Pairs compare by their first part and then by the second: a higher rarity wins whatever
        // the quality, and quality decides between equals. The comparison below is strict, so of
        // two alike the first is kept.
        auto& armies = library().single<armory::ArmorySubsystem>();
        const auto worthOf = [](auto& item) { return std::pair(item.itemType.rarity, item.nftItem.quality); };
        std::optional<items::Item> best;
        for (auto& item : library().single<items::ItemSubsystem>().GetItemsByNFTIds(armies.GetWornItems()))
            if (std::string(nameOf(item.itemType.identifier.type)).starts_with(name)
                && (!best || worthOf(*best) < worthOf(item)))
                best = item;
        if (!best) throw std::invalid_argument(fmt::format("nobody wears a '{}'; MageWeapon may be worn", name));
        // Taken off first, since the item is about to be shown as a find, with the heroes free to
        // put it on.
        armies.TakeOff(best->nftItem.id).forget();
        pass(1);
        return *best;
    }
    void learn(const std::string& what) {
        // An empty text leaves 1000 in place, which stands for the whole tutorial. "12 /tmp/steps"
        // sets both the number and the folder.
        std::istringstream words(what);
        int steps = 1000;
        std::string folder;
        words >> steps >> folder;
        auto& matches = library().single<match::MatchSubsystem>();
        const auto* match = matches.match();    // "press Start" may have begun it
        // A tutorial that is already running is continued; with no match, one that has ended or
        // one of another type, a new one begins.
        if (!match || match->ended() || match->type() != match::MatchType::Tutorial)
            mainmenu::StartTutorialMatch(matches);
        stepUntil("the tutorial", [] { return bool(library().single<match::MatchSubsystem>().gameplay().HUD); });
        Pupil pupil([this](double seconds) { pass(seconds); });
        for (int i = 1; i <= steps; ++i) {
            const auto place = pupil.next();
            if (!place) pass(3);    // the result comes, and the display leaves
            if (!folder.empty()) TakeAside(fmt::format("{}/{:02}.png", folder, i));
            // The last step is shown but not tapped: "learn 12" taps eleven times and stops before
            // the twelfth. Without a next place the tutorial is over, and its result is still
            // pictured before this leaves the loop.
            if (!place || i == steps) break;
            pupil.tap(*place);
        }
    }
    static server::GameServerSettings settings(bool isByHand, bool isNewcomer, UtcTime day) {
        server::GameServerSettings settings{.controlKey = "the control key of a picture",
                                            .makeRoom = server::matchRooms("assets"),
                                            .timePasses = !isByHand};
        settings.world.newcomersAreTaught = !isNewcomer;
        settings.world.seed = 7;    // all pictures show the same player
        // By hand the server's clock stands still by itself and moves when pass() tells it to;
        // otherwise it keeps the time it is given by default.
        if (isByHand) settings.world.clock = std::make_shared<SteppedClock>(day);
        return settings;
    }

    /// In the hub once more, as after a match.
    void arrive() {
        auto* levels = scenes::LevelController::Instance();
        levels->Load(scenes::Level::MainMenu, true);
        // The load needs a moment to begin. Asked at once, the condition below might still find
        // the old state and take it for the hub.
        pass(1);
        stepUntil("the hub", [&] { return !levels->IsLoading() && !levels->object().isActive(); });
        for (int i = 0; i < 6; ++i) {
            pass(0.5);
            if (controlOf("Later")) press("Later");
        }
    }
    /// One hero is ready for his next level.
    void grow() {
        auto& heroes = library().single<heroes::HeroesSubsystem>();
        for (auto& hero : heroes.GetHeroes()) {
            const auto breakthrough = hero->GetNextBreakthrough();
            // Passed over are heroes whose level is full and those whose next level is a
            // breakthrough: at level 9 with a breakthrough at 10, runestones are not what is
            // lacking. The first who remains gets 60, and the others stay as they are.
            if (hero->CurrentLevelFull() || (breakthrough && breakthrough->first == hero->level + 1)) continue;
            heroes.ApplyRunestones(hero->id, 60).forget();
            return pass(2);
        }
    }
    /// Where the guide of the hub leads, with a picture of each step.
    void follow(const std::string& folder) {
        // The follower's steps go through pass(), so the server's time keeps up with his taps.
        const Follower follower{Application::current(), [this](double seconds) { pass(seconds); }};
        stepUntil("a guide", [&] { return follower.layer(); });
        int steps = 0;
        follower.follow([] {},
                        [&] {
                            // This runs before each tap on what the guide shows. The two seconds
                            // let the hand or the text arrive, so the picture has the step as a
                            // player would see it.
                            pass(2);
                            TakeAside(fmt::format("{}/{:02}.png", folder, ++steps));
                        });
    }

    void pass(double seconds) {
        auto& application = Application::current();
        // Time goes in slices of at most 0.05 seconds: 0.12 becomes 0.05, 0.05 and 0.02. Long
        // waits thus still run many frames, and animations and timers don't leap.
        for (double left = seconds; left > 0; left -= 0.05) {
            while (application.get<net::Network>().isWaiting()) step(0);    // its time stands meanwhile
            // The game gets its slice after the network has stopped waiting. A slow answer
            // therefore costs real time but no game time, and pictures don't depend on the
            // machine's speed.
            step(std::min(left, 0.05));
            // By hand the slices are saved up and told to the server about five times per second
            // of game time, not one by one. The whole sum is sent and set to 0, so nothing is lost
            // when it exceeds 0.2.
            if (_isByHand && !_isTelling && (_untold += std::min(left, 0.05)) >= 0.2) {
                _isTelling = true;
                ask("advance", fmt::format(R"({{"seconds":{}}})", std::exchange(_untold, 0)));
                _isTelling = false;
            }
        }
    }
    static void step(double seconds) {
        Application::current().step(seconds);
        // Waiting is done by stepping again and again, so the server's thread is offered the
        // processor in between.
        std::this_thread::yield();
    }
    template <class F> void stepUntil(std::string_view what, F isDone) {
        // The condition is asked before any time passes, so one that already holds costs nothing.
        // The limit counts game seconds: 20 by hand and 60 otherwise.
        for (double waited = 0; !isDone(); waited += 1 / 30.) {
            if (waited > (_isByHand ? 20 : 60)) throw std::invalid_argument(fmt::format("{} never came", what));
            pass(1 / 30.);
        }
    }
    static std::string user() { return library().single<profile::ProfileSubsystem>().profile().userId; }
    void control(const std::string& name, std::string body) {
        // ask() returns as soon as the server has answered. The seconds after it are for what the
        // server sends to the game because of the request.
        ask(name, std::move(body));
        pass(1.5);    // until the game has heard of it
    }
    void ask(const std::string& name, std::string body) {
        net::HttpRequest request{.method = "POST",
                                 .url = fmt::format("http://127.0.0.1:{}/control/{}", _server.port(), name),
                                 .body = std::move(body)};
        request.headers.set("Authorization", "Bearer " + _server.controlKey());
        auto answer = net::sendHttp(std::move(request));
        while (!answer.IsFinished()) step(0);
        auto& outcome = answer.outcome();
        // Two kinds of failure: a request that got no answer raises its own error, while a refusal
        // becomes an exception with the server's words, which takeAll() prints.
        if (outcome->status != Outcome::Resolved) outcome->raise();
        if (!outcome->value->succeeded()) throw std::invalid_argument(outcome->value->body);
    }

    void open(const std::string& what) {
        mainmenu::MetaData metaData;
        std::istringstream words(what);
        std::string name;
        words >> name;
        // Each further word is a key and a value around the first '=': "tab=Chests" sets tab to
        // Chests. Values can't contain spaces.
        for (std::string word; words >> word;)
            metaData.set(word.substr(0, word.find('=')), word.substr(word.find('=') + 1));
        auto function = fromName<ui::MainMenuFunction>(name);
        if (!function) throw std::invalid_argument(fmt::format("no screen is named '{}'", name));
        auto* spawner = ui::UIInstancer::Instance();
        spawner->SpawnMainMenuFunction(*function, std::move(metaData)).forget();
        // The menu is spawned without waiting for it, so its arrival is seen by the current
        // function. The two seconds after that are for its contents.
        stepUntil(name, [&] { return spawner->GetCurrentMainMenuFunction() == *function; });
        pass(2);
    }

    template <class T> static std::vector<T*> all() {
        std::vector<T*> found;
        for (auto& scene : Application::current().get<Scenes>().loaded())
            for (auto& root : scene->roots())
                std::ranges::copy(root->findAllBelow<T>(false), std::back_inserter(found));
        return found;
    }
    template <class T> static T& find(const std::string& name) {
        for (auto* one : all<T>())
            if (one->object().name() == name) return *one;
        throw std::invalid_argument(fmt::format("there is no '{}'", name));
    }
    /// "Item0", or "Details/Item0" for the one that lies in such a node.
    static bool isNamed(const SceneObject& object, std::string_view name) {
        // Taken apart from the end: for "Details/Item0" the object must be Item0, and some object
        // above it must fit "Details". Others may lie between the two, and a longer path repeats
        // this upwards.
        const auto last = name.rfind('/');
        if (object.name() != name.substr(last + 1)) return false;
        if (last == name.npos) return true;
        for (auto* above = object.parent(); above; above = above->parent())
            if (isNamed(*above, name.substr(0, last))) return true;
        return false;
    }
    /// What bears this name or text, as a finger would: what is covered can't be pressed.
    void press(const std::string& name) {
        tap(spotOf(name));
        pass(0.7);
    }
    void tap(vec2 place) {
        touch(place);
        pass(0.3);
    }
    void touch(vec2 place) {
        // A finger still down from "pull" or "carry" is lifted first, or the press below would be
        // a second one without a release.
        letGo();
        using enum InputEvent::Kind;
        for (auto kind : {PointerMove, PointerDown, PointerUp}) point(place, kind);
    }
    /// What is planned, by the button over its target; until it has been played.
    void confirm() {
        pass(0.3);
        const auto planned = library().single<flow::ActionService>().planned();
        Ref<hud::HeadUpDisplay> display = library().single<match::MatchSubsystem>().gameplay().HUD;
        // The button belongs to the plan on display. If that is not the planned action, a tap
        // would confirm something else, so this stops instead.
        if (!planned || !display || display->turn().plan().action() != planned)
            throw std::invalid_argument("nothing is planned");
        tap(display->turn().plan().button().find<Rect>()->onScreen().middle());
        // The command needs a moment to start. Without it the wait below could find nothing
        // executing and end before anything was played.
        pass(0.2);
        stepUntil("an end of it", [] { return !library().single<commands::CommandsSubsystem>().IsExecuting(); });
        pass(0.2);
    }
    void fight(int turns) {
        // The using-declaration makes backend accessible under Line's name, while the pointer
        // taken from it still belongs to CommFeature and can therefore be applied to requests
        // below.
        struct Line : communication::CommFeature {
            using CommFeature::backend;
        };
        auto& requests = library().single<communication::CommunicationSubsystem>().nakama().gameplay();
        auto& matches = library().single<match::MatchSubsystem>();
        const auto strengths = readRecord<std::vector<gameplay::ai::Parameters>>("assets/Match/Strengths.json");
        // A fixed seed: from the same states the same choices follow.
        Random chance(1);
        const rules::Rules rules(library().single<config::ConfigSubsystem>().gameplay(), chance);
        // One look per second for at most an hour of game time. Rounds in which it is the rival's
        // turn, or a command is still being played, are skipped, so the next choice starts from a
        // settled state.
        for (double waited = 0; waited < 3600; waited += 1) {
            pass(1);
            auto* match = matches.match();
            if (!match || match->ended()) return pass(3);
            if (!match->started() || !match->isPlayerTurn() || match->state().ActivePlayer() != match->player()
                || library().single<commands::CommandsSubsystem>().IsExecuting())
                continue;
            // Asked just when the turn is his again. "fight 2" therefore ends two turns, lets the
            // rival answer and stops at the start of the third.
            if (turns == 0) return;
            // A choice may consist of several commands; they are sent in order, and the end of the
            // turn among them is counted.
            for (auto& choice : chooseNext(rules, match::ruledStateOf(*match), strengths.back(), chance)) {
                if (choice.code == wire::RequestCode::EndTurn) --turns;
                (requests.*&Line::backend)().SendMatchState(match->id(), choice.code, choice.request).forget();
            }
        }
    }
    /// Until it is this player's turn again, or the match is over; the notices are tapped away.
    void awaitTurn() {
        auto& matches = library().single<match::MatchSubsystem>();
        auto& flow = library().single<flow::GameplayStateMachine>();
        for (double waited = 0; waited < 90; waited += 0.5) {
            pass(0.5);
            auto* match = matches.match();
            if (!match || match->ended()) return;
            // The match and the flow of the screens can differ for a while, so both must say that
            // it is his turn before anything is tapped.
            if (match->isPlayerTurn() && match->state().ActivePlayer() == match->player()
                && flow.ActiveStateId() == match::GameplayStateId::PlayerTurn) {
                pass(0.8);
                // Near the upper edge, in the middle: at a width of 1280 this is the point 640,
                // 12.
                tap({float(Application::current().get<Screen>().size.x) / 2, 12});
                return pass(0.7);
            }
        }
    }
    /// Where a tap means this square of the board.
    static vec2 spotOn(board::BoardCoordinates square) {
        auto& board = *library().single<match::MatchSubsystem>().gameplay().Board.as<board::Board>();
        auto* tile = board.GetTile(square);
        if (!tile) throw std::invalid_argument("there is no such square");
        // Up to 15 points are tried, the middle of the ground first, then beside it, then the same
        // higher up. A square may be hidden by something before it, and still be met at its edge
        // or above.
        for (float up : {0.f, 0.6f, 1.f})
            for (vec2 aside : {vec2(0), vec2(-0.3f, 0), vec2(0.3f, 0), vec2(0, -0.35f), vec2(0, 0.35f)}) {
                auto place =
                    vec2(Camera::main()->worldToScreen(tile->transform().position() + vec3(aside.x, up, aside.y)));
                // The same question the game asks of a tap: the board's own answer if it has one,
                // else a ray. The point is taken if it means this square and no widget lies over
                // it.
                const Ref<board::Tile> meant = board.meantAt
                                                   ? board.meantAt(place)
                                                   : library()
                                                         .single<flow::RaycastService>()
                                                         .CastOnBoard(input::ClickOrTouchContext::Click(place))
                                                         .tile;
                if (meant && meant->coordinates() == square && !Interface::current().hit(place)) return place;
            }
        throw std::invalid_argument("no tap meets this square");
    }
    static std::string toldMatch() {
        auto* match = library().single<match::MatchSubsystem>().match();
        if (!match) return "no match\n";
        // The state the rules work with, as in fight(), so what is told is what the computer would
        // judge.
        const auto state = match::ruledStateOf(*match);
        auto text =
            fmt::format("{}\nturn {} of {}, {} {}, stamina {}, time {}\n", simulation::draw(state), match->turns(),
                        nameOf(match->activePlayer()), match->isPlayerTurn() ? "mine" : "theirs",
                        nameOf(match->phase()), match->stamina(), match->turnTime());
        for (auto& pawn : state.pawns) {
            text += fmt::format("{} {:9} {:2} {:2}  {:4}/{:4} range {}/{} ap {} level {}{}", nameOf(pawn->player()),
                                nameOf(pawn->type()), pawn->coordinates.row, pawn->coordinates.column, pawn->hitpoints,
                                pawn->ref->maxHitpoints, pawn->range, pawn->ref->maxRange, pawn->ref->ancientPower,
                                pawn->ref->level, pawn->inactive() ? " struck" : "");
            for (auto& skill : pawn->skillStates) text += fmt::format(" {}:{}", nameOf(skill.type), skill.cooldown);
            for (auto& effect : pawn->statusEffects) text += fmt::format(" *{}", nameOf(effect.type));
            text += "\n";
        }
        return text;
    }
    static void tellSmall(float least) {
        const glm::ivec2 screen = Application::current().get<Screen>().size;
        for (auto* text : all<Text>()) {
            // How many pixels one unit of the text's own space takes on the screen, with the scale
            // of all that lies above it.
            const float unit = glm::distance(text->rect().toScreen({0, 1}), text->rect().toScreen());
            const vec2 place = text->rect().onScreen().middle();
            const bool isSeen = place.x > 0 && place.y > 0 && place.x < float(screen.x) && place.y < float(screen.y);
            // At least 1, because the next line divides by it.
            const float lines = std::max<float>(1, float(text->flow().lines().size()));
            const float wide = text->flow().width() * text->fontSize() / lines, room = text->rect().box().width;
            // A text wider than its room is reckoned as shrunk, but not below 0.8. With font size
            // 20, width 250, room 200 and 0.9 pixels a unit this is 20 * 0.8 * 0.9 = 14.4, which
            // is told when the limit is 16.
            const float size = text->fontSize() * std::clamp(room / std::max(wide, 1.f), 0.8f, 1.f) * unit;
            // The 0.05 forgives rounding: 15.96 still passes for 16. Seen means that the middle of
            // the text is on the screen, so one that is cut off at the edge may count.
            if (isSeen && !text->text().empty() && size < least - 0.05f) {
                std::string path = text->object().name();
                auto* above = text->object().parent();
                // Up to four names of what lies above, enough to tell apart texts with the same
                // name.
                for (int i = 0; i < 4 && above; ++i, above = above->parent()) path = above->name() + "/" + path;
                fmt::print("{:4.1f} of {:2.0f}  {:4.0f} {:4.0f}  {}  \"{}\"\n", size, text->fontSize(), place.x,
                           place.y, path, text->text());
            }
        }
    }
    /// Held until it lifts, and moved aside: the finger stays on it.
    void carry(const std::string& name) {
        const auto place = spotOf(name);
        drag(place, place + vec2(120, 60));
    }
    /// The one finger there is can't come down twice.
    void letGo() {
        // With no finger down this costs no time, so it can be called before any touch.
        if (!_isDown) return;
        point(_finger, InputEvent::Kind::PointerUp);
        pass(0.7);
    }
    void drag(vec2 from, vec2 to) {
        letGo();
        point(from, InputEvent::Kind::PointerMove);
        point(from, InputEvent::Kind::PointerDown);
        // Held still for a second before it moves, so that a thing which lifts on a long press has
        // done so.
        pass(1);
        // Four even moves and not one leap: from 200, 300 to 600, 400 they pass 300, 325 and 400,
        // 350 and 500, 375. The finger stays down at the end.
        for (int i = 1; i <= 4; ++i) point(from + (to - from) * (float(i) / 4), InputEvent::Kind::PointerMove);
    }
    void point(vec2 place, InputEvent::Kind kind) {
        using enum InputEvent::Kind;
        // Kept even if the move is not sent below, since letGo() lifts the finger at this place.
        _finger = place;
        const bool isTouch = Application::current().get<Screen>().isTouch;    // a finger is only there while it presses
        if (isTouch && kind == PointerMove && !_isDown) return;
        // A move leaves the state as it was; a press sets it and a release clears it.
        if (kind != PointerMove) _isDown = kind == PointerDown;
        Application::current().get<InputEvents>().add(
            {.kind = kind, .pointer = isTouch ? 0 : InputEvent::mouse, .position = place});
        // Each event is followed by a frame, so that two of them are not handled at once.
        pass(1 / 60.);
    }
    static Ref<Selectable> controlOf(const std::string& name) {
        auto isWanted = [&](Selectable* one) {
            // The topmost thing at the control's middle must belong to the control itself, or a
            // tap there would reach something else.
            auto* top = Interface::current().hit(one->find<Rect>()->onScreen().middle());
            if (!one->isInteractable() || !top || !top->object().isBelow(one->object())) return false;
            return isNamed(one->object(), name)
                   || std::ranges::any_of(one->object().findAllBelow<Text>(false), [&](auto* text) {
                          // The nearest control above the text must be this one. Otherwise a list
                          // that can be selected would answer to the text of a button inside it.
                          return text->text() == name && text->template findAbove<Selectable>() == one;
                      });
        };
        auto controls = all<Selectable>();
        auto found = std::ranges::find_if(controls, isWanted);
        return found != controls.end() ? *found : nullptr;
    }
    vec2 spotOf(const std::string& name) {
        Ref<Selectable> wanted;
        // The name may be folded away in the hub's menu. Then that menu is opened first; the call
        // to press() comes back here with "MorePlaces", which is visible, so it goes no deeper.
        if (!controlOf(name) && controlOf("MorePlaces"))    // it may be among what the hub has folded away
            for (auto* menu : all<mainmenu::HubMenu>())
                if (std::ranges::any_of(all<Selectable>(),
                                        [&](auto* one) { return isNamed(one->object(), name) && menu->Hides(*one); }))
                    press("MorePlaces");
        // The control is looked up anew in each round and kept from the round that found it. If it
        // doesn't come in time, the error carries its name.
        stepUntil(fmt::format("'{}'", name), [&] { return bool(wanted = controlOf(name)); });
        return wanted->find<Rect>()->onScreen().middle();
    }

    vec2 _finger{0};
    bool _isDown = false;
    bool _isByHand, _isTelling = false;
    double _untold = 0;    // seconds that the server has not heard of
    // Must stand before _running: members are initialised in the order of their declaration, and
    // the thread uses the server as soon as it starts.
    server::GameServer _server;
    std::thread _running;
};

/// A find, seen by somebody whose heroes can use it.
const Picture loot("loot", [] {
    // Not deleted, because the server's thread still works with it while the picture is taken.
    auto* play = new Play(false, false);
    play->take("outfit rich");
    play->take("found MageWeapon");
});
const Picture game("game",
                   [](const std::string& steps) {
                       const std::string_view newcomer = "newcomer", onDay = "on ";
                       const bool isNewcomer = steps.starts_with(newcomer), isOnDay = steps.starts_with(onDay);
                       // A hyphen at the end means that the steps come from the standard input,
                       // one per line, and the server's clock is led by hand.
                       if (steps.ends_with("-")) return (new Play(true, isNewcomer))->takeAll(std::cin);
                       std::istringstream list(steps);
                       std::string first;
                       // The first piece names the player or the day and is taken off here, so it
                       // doesn't reach take() as a step.
                       if (isNewcomer || isOnDay) std::getline(list, first, ';');
                       DateTime day;
                       // "on 2025-12-24T10:00:00Z" is read from its fourth character on, after "on
                       // ".
                       if (isOnDay && !DateTime::parse(first.substr(onDay.size()), day))
                           throw std::invalid_argument(fmt::format("'{}' names no day", first));
                       auto* play =    // its server runs until the process ends
                           isOnDay ? new Play(true, false, day.time) : new Play(false, isNewcomer);
                       for (std::string step; std::getline(list, step, ';');) {
                           // Spaces after a semicolon are dropped. For a piece of nothing but
                           // spaces the search finds no end, so all of it is erased and the piece
                           // is skipped. A step that fails here ends the list, unlike in
                           // takeAll().
                           step.erase(0, step.find_first_not_of(' '));
                           if (!step.empty()) play->take(step);
                       }
                   },
                   {1280, 720});

}
}
