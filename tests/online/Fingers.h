/*
 * Plays the game at random against a server of its own and notes what looks broken. `press` picks
 * a control that a pointer can reach, taps it and compares pictures of the interface from before
 * and after. Dead buttons, covered controls, warnings in the log and a missing way back to the hub
 * end up in `complaints`. Time passes through `step`, which also hands new warnings to `listen`.
 * `isCalm` rules what counts: while it is false, warnings and presses without effect are let go.
 * The data of server and game lie in one temporary folder, so either can be started again on what
 * it had.
 */
#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Interface.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Text.h"
#include "engine/widgets/Toggle.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/Tutorial/TutorialClickBlocker.h"
#include "game/UI/MainMenu/HubMenu.h"
#include "game/UI/MainMenu/MatchPopups.h"
#include "tests/game/Start/Games.h"

namespace tindlewick::online {

/// Somebody who presses whatever can be pressed, anywhere in the game, as fast as it comes. He knows no screen, so a
/// new one is under his fingers as soon as it can be reached. What he complains about stands in `complaints`.
class Fingers {
public:
    Fingers(server::GameServerSettings settings, std::uint64_t seed) : _settings(std::move(settings)), _chance(seed) {
        _settings.controlKey = "the control key of the fingers";
        _settings.world.dataFile = _folder / "world.data";
        _server.emplace(_settings);
        // The port is known once the server runs. Kept in the settings, it gives a server that
        // `strike` starts anew the address the game already uses.
        _settings.port = (*_server)->port();
        open();
    }

    ~Fingers() {
        // The game ends before the server it talks to, and the folder goes last, when both are
        // done with it.
        _game.reset();
        _server.reset();
        std::filesystem::remove_all(_folder);
    }

    std::vector<std::string> complaints;    ///< the newest last, each with what was pressed before
    int pressed = 0;
    bool isCalm = true;    ///< nothing goes wrong but what the game does itself

    /// One press anywhere, or now and then a key or a swipe.
    void press() {
        if (_game->application.isQuitting()) reopen("the game was quit");
        Entered here(&_game->application);
        // The upper bound is left out, so this gives 0 to 39. Escape, a swipe and a new screen
        // size each come about once in 40 times, and the rest goes to controls.
        const int dice = _chance.range(0, 40);
        if (dice == 0) return key(escape);
        if (dice == 1) return swipe();
        if (dice == 2) return turnGlass();
        auto controls = pressable();
        if (controls.empty()) {
            // An idle pass plays 0.05 seconds, so going over 400 of them takes twenty seconds.
            // Finding a control sets the count back.
            if (++_idle > 400) complain("there has been nothing to press for twenty seconds"), reopen("it was stuck");
            return step(0.05);
        }
        _idle = 0;
        press(*controls[std::size_t(_chance.range(0, int(controls.size())))]);
        if (isCalm && pressed % 8 == 0 && !_game->application.isQuitting()) lookAround();
    }

    /// Things to press come with things to own, and to be claimed.
    void equip(const std::string& outfit) {
        // Starts from the hub, changes what the account has on the server and then cuts the line
        // so that the game reads it again.
        goHome();
        Entered here(&_game->application);
        control("outfit", fmt::format(R"({{"user":"{}","kind":"{}"}})", user(), outfit));
        if (outfit != "fresh") control("owe", fmt::format(R"({{"user":"{}"}})", user()));
        const bool wasCalm = std::exchange(isCalm, false);
        bool hasHeard = false;    // it may take longer than the game's time does
        auto& line = library().single<communication::CommunicationSubsystem>();
        const auto undo = line.nakama().OnDisconnect.add(&line, [&](bool) { hasHeard = true; });
        control("disconnect", fmt::format(R"({{"user":"{}"}})", user()));    // all is read anew
        // The limit is real time, since the notice comes over a socket. After 30 seconds it goes
        // on without one.
        const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        while (!hasHeard && std::chrono::steady_clock::now() < limit) step(0.01);
        // The callback refers to the local `hasHeard`, so it has to be taken off before this
        // method returns.
        undo();
        // `isCalm` must still be false here: `step` ends in `listen`, which then passes over the
        // warnings of the reconnect. Restored earlier, the flag would turn them into complaints.
        step(3);
        isCalm = wasCalm;
    }

    /// One thing goes wrong.
    void strike() {
        isCalm = false;
        const std::string_view mishaps[] = {"disconnect", "refused", "late", "silence", "server", "window"};
        const auto mishap = mishaps[std::size_t(_chance.range(0, int(std::size(mishaps))))];
        diary.push_back(fmt::format("-- {}", mishap));
        if (mishap == "disconnect" && user().empty()) return;
        if (mishap == "disconnect") control("disconnect", fmt::format(R"({{"user":"{}"}})", user()));
        else if (mishap == "window") reopen("the window was closed");
        else if (mishap == "server") {
            _server.reset();
            // The game plays on for a second without a server. `_server` is empty meanwhile, so
            // nothing that runs in this step may call `control`.
            step(1);
            _server.emplace(_settings);
        } else {
            // Three of the six mishaps become a fault in a call: `refused` is sent as `fail`,
            // `late` as `delay`, and `silence` under its own name.
            const auto kind = mishap == "refused" ? "fail" : mishap == "late" ? "delay" : "silence";
            control("fault", fmt::format(R"({{"function":"","kind":"{}","code":13,"seconds":2,"times":1}})", kind));
        }
    }
    // Ends the faults on the server but leaves `isCalm` as it is, so the caller decides when
    // warnings count again.
    void calmDown() { control("mend"); }

    /// As anybody who wants to go on playing would: back, out of matches, through the title.
    void goHome() {
        // The limit is 400 seconds of play, not of real time. When it has passed, the game is
        // opened anew and this returns without having reached the hub.
        const double limit = _played + 400;
        for (int tries = 1; !isInHub(); ++tries) {
            if (_game->application.isQuitting()) reopen("the game was quit");
            if (isShown("Register"))    // his army has an address now, and nobody knows the password
                reopen("somebody else began", true);
            if (_played > limit) {
                Entered here(&_game->application);
                auto* popup = openPopup();
                auto* spawner = ui::UIInstancer::Instance();
                complain(fmt::format(
                    "no way leads back to the hub from {}, {}; the screen says: {}",
                    tindlewick::nameOf(spawner ? spawner->GetCurrentMainMenuFunction() : ui::MainMenuFunction::None),
                    popup ? popup->object().name() : "without a popup", fmt::join(_game->texts(), " | ")));
                return reopen("there was no way home");
            }
            // In a match `leaveMatch` has the first say. Otherwise three tries out of four press
            // escape, and the fourth looks for a button through `answer`, falling back to escape
            // if there is none.
            Entered here(&_game->application);
            // Back, and only where that leads nowhere, on.
            if (!leaveMatch() && (tries % 4 || !answer())) key(escape);
            step(0.5);
        }
    }
    bool isShown(std::string_view name) {
        Entered here(&_game->application);
        return std::ranges::any_of(pressable(), [&](auto* control) { return control->object().name() == name; });
    }
    bool isInHub() {
        Entered here(&_game->application);
        auto* levels = scenes::LevelController::Instance();
        auto* spawner = ui::UIInstancer::Instance();
        return levels && spawner && levels->LoadedLevel() == scenes::Level::MainMenu && !levels->IsLoading()
               && !levels->object().isActive() && spawner->GetCurrentMainMenuFunction() == ui::MainMenuFunction::None
               && !openPopup();
    }

    std::string story() const {
        // Gives the last eight lines, or what there is: with three lines in the diary, min(3, 8)
        // starts three before the end and not ahead of the beginning.
        return fmt::format("{}",
                           fmt::join(diary.end() - std::min<std::ptrdiff_t>(std::ssize(diary), 8), diary.end(), "\n"));
    }
    std::vector<std::string> diary;

private:
    static constexpr int escape = 41;
    using Look = std::unordered_map<const SceneObject*, std::size_t>;

    // ---- time and tools
    void step(double seconds) {
        // Time goes in strides of 0.05 and is rounded up: 0.01 plays one stride, 0.1 plays two.
        // The 0.001 absorbs what floating point leaves over.
        for (double left = seconds; left > 0.001; left -= 0.05) {
            // The clock stands while an answer is on its way, or on a busy machine every line would seem broken.
            const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(isCalm ? 30 : 3);
            // Steps of 0 let an answer in without moving the game's clock. The wait is bounded
            // because the answer may not come, and it is shorter when not calm, or a struck call
            // could hold up a stride for 30 seconds.
            while (_game->application.get<net::Network>().isWaiting() && std::chrono::steady_clock::now() < limit) {
                _game->application.step(0);
                std::this_thread::yield();
            }
            _game->application.step(0.05);
            _played += 0.05;
            // Leaves without `listen`. The warnings stay in `_warnings`, and the next step that
            // runs to its end takes them up.
            if (_game->application.isQuitting()) return;
        }
        listen();
    }
    void listen() {
        // The index moves on whether it is calm or not, so what was logged in uneasy times isn't
        // brought up later.
        for (; _heard < _warnings.size(); ++_heard)
            if (isCalm) complain("the log says: " + _warnings[_heard]);
    }
    void complain(const std::string& what) {
        // The story is taken before the `!!` line is added, so a complaint doesn't cite itself,
        // while the next one may show it.
        complaints.push_back(fmt::format("{}\n  after:\n{}", what, story()));
        diary.push_back("!! " + what);
    }
    std::string control(const std::string& name, const std::string& body = "{}") {
        return server::Player(*_server, "control-device").control(name, body);
    }
    std::string user() { return library().single<profile::ProfileSubsystem>().profile().userId; }

    void open() {
        _game.emplace(start::Game::at(*_server), _folder / "game");
        // Padded to four digits: `_devices` at 0 gives test-device-0000, and the first somebody
        // else gets test-device-0001.
        _game->device->id = fmt::format("test-device-{:04}", _devices);
        _game->application.log().setSink([this](const LogLine& line) {
            if (line.level != LogLevel::Log) _warnings.push_back(line.text + "\n" + line.trace);
        });
        turnGlass();
        step(1);
    }
    void reopen(const std::string& why, bool asSomebodyElse = false) {
        diary.push_back("== " + why);
        // Counted before the game is taken down, so that the cut below removes what it logs while
        // ending and keeps earlier warnings for `listen`.
        const auto heard = _warnings.size();
        _game.reset();
        // Done while no game runs. An empty folder and a new device id together make the next game
        // start without the former player.
        if (asSomebodyElse) ++_devices, std::filesystem::remove_all(_folder / "game");
        _warnings.resize(heard);    // what was cut off by the end may say so
        open();
    }
    void turnGlass() {
        const glm::ivec2 sizes[] = {{1280, 720}, {2400, 1080}, {1440, 1080}, {2520, 1080}, {1920, 1200}};
        auto& screen = _game->application.get<Screen>();
        screen.size = sizes[std::size_t(_chance.range(0, int(std::size(sizes))))];
        screen.isTouch = _chance.range(0, 2) == 1;
        step(0.1);
    }

    // ---- what can be pressed
    template <class T> std::vector<T*> all() { return _game->all<T>(); }
    static vec2 placeOf(const Component& control) { return control.find<Rect>()->onScreen().middle(); }
    // Asks what a pointer would meet at the middle of the control. If that has a tutorial's
    // blocker, the blocker decides. Otherwise the nearest `Selectable` above the hit must be this
    // control, so a button inside a larger one takes the press for itself.
    bool canPress(Selectable& control) {
        if (!control.isInteractable()) return false;
        auto* top = Interface::current().hit(placeOf(control));
        if (auto* lesson = top ? top->object().find<tutorial::TutorialClickBlocker>() : nullptr)
            return lesson->IsValid(&control.object());
        return top && top->object().isBelow(control.object()) && top->findAbove<Selectable>() == &control;
    }
    std::vector<Selectable*> pressable() {
        auto controls = all<Selectable>();
        std::erase_if(controls, [&](auto* control) { return !canPress(*control); });
        return controls;
    }
    static std::string nameOf(const Component& control) {
        std::string name = control.object().name();
        // Climbs to the root and puts each parent in front, which gives the diary paths like
        // `Hub/Panel/Close "Back"`.
        for (auto* above = control.object().parent(); above; above = above->parent()) name = above->name() + "/" + name;
        auto* label = control.findBelow<Text>();
        return label ? fmt::format("{} \"{}\"", name, label->text()) : name;
    }

    // ---- pressing, and whether anything came of it
    void press(Selectable& control) {
        const auto name = nameOf(control);
        const bool isField = dynamic_cast<InputField*>(&control);
        // A press on what is already chosen, or on the middle of a slider, may rightly change
        // nothing, so it isn't judged.
        const bool isChosen = control.isChosen() || dynamic_cast<Slider*>(&control);
        diary.push_back(name);
        ++pressed;
        // Turns false when the control is destroyed, where the plain reference would dangle. After
        // the first step the code asks this one.
        Ref<Selectable> it = &control;
        const auto before = look();
        step(0.1);
        if (!it || !canPress(*it)) return;    // it went by itself
        const auto at = look();
        // If something in the control moved between the two pictures, before the tap, a change
        // afterwards proves nothing, and the press is let pass.
        const bool isMoving = std::ranges::any_of(it->object().findAllBelow<Rect>(), [&](auto* rect) {
            auto was = before.find(&rect->object()), is = at.find(&rect->object());
            return was != before.end() && (is == at.end() || was->second != is->second);
        });
        const auto pages = _game->device->pages.size();
        // Reading empties the server's record, so the later reading tells just what came after
        // this point.
        if (isCalm) calls();
        tap(placeOf(*it));
        // This gives 0 or 1: about half of the presses on a field go on to type, and the others
        // are judged like a press on a button.
        if (isField && _chance.range(0, 2)) return type();
        // Looks four times after 0.05 seconds and eight times after 0.2, 1.8 seconds in sum, and
        // leaves at the first sign of an effect.
        for (int i = 0; i < 12; ++i) {
            step(i < 4 ? 0.05 : 0.2);
            if (_game->application.isQuitting()) return;
            Entered here(&_game->application);
            if (isChosen || isMoving || hasChanged(before, at, look()) || _game->device->pages.size() != pages) return;
        }
        // A call to the server counts as an effect even if there is nothing to see yet.
        if (!isCalm || calls() != "[]") return;
        // It may have put away what was still coming. A dead one is dead the second time, too.
        if (std::exchange(_isDoubted, true)) complain("nothing came of pressing " + name);
        else if (it) press(*it);
        // A first failure sets the flag and presses again; a second one finds it set and
        // complains. It is cleared here in both cases, also when the repeat had an effect and
        // returned early.
        _isDoubted = false;
    }
    void type() {
        const std::string texts[] = {library().single<profile::ProfileSubsystem>().profile().userName,
                                     "ann@example.org", "a long password", "12"};
        diary.push_back("(types)");
        send({.kind = InputEvent::Kind::Text, .text = texts[std::size_t(_chance.range(0, int(std::size(texts))))]});
    }
    std::string calls() { return control("calls"); }

    // ---- what nobody can press, and what came twice. Whatever still moves is given a moment.
    std::set<std::string> oddities() {
        // Findings are kept as text, so `lookAround` can compare them over several seconds in
        // which the controls may have gone.
        std::set<std::string> found;
        std::set<std::string> open;
        for (auto* popup : all<popups::Popup>())
            if (popup->isOpen() && !open.insert(popup->object().name()).second)
                found.insert(popup->object().name() + " is open twice");
        const auto menus = all<mainmenu::HubMenu>();
        const auto* menu = menus.empty() ? nullptr : menus.front();
        for (auto* control : all<Selectable>()) {
            if (!control->isInteractable() || !isInSight(*control)) continue;
            if (menu && menu->isOpen() && !menu->Holds(*control)) continue;    // its places lie over the hub
            auto* top = Interface::current().hit(placeOf(*control));
            auto* other = top ? top->findAbove<Selectable>() : nullptr;
            // Another control must take the pointer at this one's middle, on the same canvas and
            // with neither inside the other. The three tests at the end let off covers that a
            // player can get around.
            const bool isCovered = other && other != control && !other->object().isBelow(control->object())
                                   && !control->object().isBelow(other->object())
                                   && other->findAbove<Canvas>() == control->findAbove<Canvas>()
                                   && !isBehind(*control, *other) && !isCurtain(*other)
                                   && !canScrollOut(*control, *other);
            if (isCovered) found.insert(fmt::format("{} lies under {}", nameOf(*control), nameOf(*other)));
        }
        return found;
    }
    /// What is pressed to close a list lies all around it.
    static bool isBehind(const Selectable& control, const Selectable& other) {
        const auto around = control.find<Rect>()->onScreen(), inside = other.find<Rect>()->onScreen();
        // More than six times the area counts as lying behind: 600 by 400 is 240000, above the
        // 60000 that a cover of 100 by 100 calls for.
        return around.width * around.height > 6 * inside.width * inside.height;
    }
    /// A press anywhere closes what is open, and frees what lies below.
    static bool isCurtain(const Selectable& other) {
        const auto area = other.find<Rect>()->onScreen();
        const auto screen = Interface::current().screen().size;
        return area.x <= 0 && area.y <= 0 && area.x + area.width >= float(screen.x)
               && area.y + area.height >= float(screen.y);
    }
    /// What lies on the end of a list covers only what can be drawn out from under it.
    static bool canScrollOut(const Selectable& control, const Selectable& other) {
        auto* list = control.findAbove<ScrollView>();
        // Both must be in the same list, with the cover outside its content: the control then
        // moves with the content while the cover doesn't.
        return list && other.findAbove<ScrollView>() == list && !other.object().isBelow(list->content().object());
    }
    static bool isInSight(const Selectable& control) {
        const auto place = placeOf(control);
        // Climbs through the parents. Opacity is judged for each one alone, so 0.6 within 0.6 is
        // still in sight. A list on the way hides the control if its middle falls outside the
        // list.
        for (auto* above = control.find<Rect>(); above; above = above->above()) {
            auto* opacity = above->object().find<OpacityGroup>();
            if (opacity && opacity->alpha() < 0.5f) return false;
            auto* list = above->object().find<ScrollView>();
            if (list && !above->isUnder(place)) return false;
        }
        return true;
    }
    void lookAround() {
        auto left = oddities();
        std::erase_if(left, [&](auto& oddity) { return _told.contains(oddity); });
        Entered here(&_game->application);
        // Six looks, 1.5 seconds apart, make nine seconds at most. An oddity has to be there in
        // each of them; one that is gone even once is dropped.
        for (int i = 0; i < 6 && !left.empty(); ++i) {    // many rewards take their time to land
            step(1.5);
            std::erase_if(left, [now = oddities()](auto& oddity) { return !now.contains(oddity); });
        }
        for (auto& oddity : left) _told.insert(oddity), complain(oddity);
    }

    Look look() {
        Look look;
        for (auto* rect : all<Rect>()) {
            const auto area = rect->onScreen();
            std::size_t sum = std::hash<int>()(int(area.x) * 7919 + int(area.y) * 31 + int(area.width + area.height));
            auto add = [&](std::size_t value) { sum = sum * 1099511628211u + value; };
            if (auto* text = rect->object().find<Text>()) add(std::hash<std::string>()(text->text()));
            if (auto* image = rect->object().find<Image>())
                add(std::size_t(image->sprite().data)), add(std::size_t(image->fillAmount() * 100));
            if (auto* toggle = rect->object().find<Toggle>()) add(toggle->isOn());
            // Cut to twentieths, so a slight drift isn't a change: 0.51 and 0.54 both give 10,
            // while 0.56 gives 11.
            if (auto* group = rect->object().find<OpacityGroup>()) add(std::size_t(group->alpha() * 20));
            look[&rect->object()] = sum;
        }
        return look;
    }
    /// What moves by itself says nothing about a press.
    static bool hasChanged(const Look& earlier, const Look& before, const Look& now) {
        // `press` hands in its two pictures from before the tap as `earlier` and `before`. An
        // object that was the same in both and has since altered or gone is a change, and so is
        // one that is new in `now`.
        for (auto& [object, sum] : before) {
            auto was = earlier.find(object), is = now.find(object);
            if (was == earlier.end() || was->second != sum) continue;
            if (is == now.end() || is->second != sum) return true;
        }
        return std::ranges::any_of(now, [&](auto& it) { return !before.contains(it.first); });
    }

    void send(InputEvent event) {
        _game->application.get<InputEvents>().add(event);
        step(0.05);
    }
    void tap(vec2 place) {
        for (auto kind : {InputEvent::Kind::PointerMove, InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp})
            send({.kind = kind, .position = place});
    }
    void key(int key) {
        diary.push_back("(escape)");
        send({.kind = InputEvent::Kind::KeyDown, .key = key});
        send({.kind = InputEvent::Kind::KeyUp, .key = key});
    }
    void swipe() {
        const auto size = vec2(_game->application.get<Screen>().size);
        // The start lies in the inner 80 percent of the screen, but the end may lie outside: from
        // x 1152 of 1280, 400 more is 1552.
        vec2 from = size * vec2(_chance.range(0.1f, 0.9f), _chance.range(0.1f, 0.9f)), to = from;
        to += vec2(_chance.range(-400.f, 400.f), _chance.range(-300.f, 300.f));
        diary.push_back("(swipe)");
        send({.kind = InputEvent::Kind::PointerMove, .position = from});
        send({.kind = InputEvent::Kind::PointerDown, .position = from});
        for (int i = 1; i <= 5; ++i)
            send({.kind = InputEvent::Kind::PointerMove, .position = from + (to - from) * float(i) / 5.f});
        send({.kind = InputEvent::Kind::PointerUp, .position = to});
    }

    // ---- the way home
    popups::Popup* openPopup() {
        for (auto* popup : all<popups::Popup>())
            if (popup->isOpen()) return popup;
        return nullptr;
    }
    // Returns whether the match has been dealt with in this try. On false, `goHome` goes on to
    // escape or a button.
    bool leaveMatch() {
        auto& matches = library().single<match::MatchSubsystem>();
        if (!matches.match()) return false;
        if (!matches.match()->ended()) {
            auto surrenders = all<mainmenu::SurrenderPopupController>();
            if (!surrenders.empty()) surrenders[0]->Surrender().forget();
            else return pressNamed({"Surrender", "Flag", "Skip"});    // they wait behind open settings
            return true;
        }
        // Without a `Return` button, a tap at (3, 3) is tried instead, and either way no escape
        // follows in this try.
        if (!pressNamed({"Return"})) tap(vec2(3));
        return true;
    }
    /// The button that leads on where escape doesn't.
    bool answer() {
        return pressNamed({"Accept", "StartButton", "Start", "BackToTitle", "Restart", "Confirm", "Choose", "Close"});
    }
    bool pressNamed(std::initializer_list<std::string_view> names) {
        // The order of the names is their rank, wherever the buttons stand on the screen: `answer`
        // takes `Accept` before `Close` if both can be pressed.
        for (auto name : names)
            for (auto* control : pressable())
                if (control->object().name() == name) {
                    diary.push_back(nameOf(*control));
                    tap(placeOf(*control));
                    return true;
                }
        return false;
    }

    server::GameServerSettings _settings;
    std::optional<server::RunningServer> _server;
    std::filesystem::path _folder = std::filesystem::temp_directory_path() / Guid::random().text();
    std::set<std::string> _told;    // each of them once
    std::vector<std::string> _warnings;
    // Index of the first warning that `listen` hasn't taken up yet.
    std::size_t _heard = 0;
    std::optional<start::Game> _game;
    Random _chance;
    // Seconds of play over all games together, since `reopen` doesn't set it back.
    double _played = 0;
    int _idle = 0, _devices = 0;
    bool _isDoubted = false;
};

}
