#include "engine/base/Screen.h"
#include "engine/graphics/Camera.h"
#include "engine/widgets/Interface.h"
#include "game/Core/Communication/Backend/Local/Match/LegalActions.h"
#include "game/Gameplay/Commands/Command.h"
#include "game/Gameplay/Entities/Overhead/ActionButton.h"
#include "game/UI/HUD/HeadUpDisplay.h"
#include "game/UI/Login/LoginPopups.h"
#include "game/UI/MainMenu/MatchPopups.h"
#include "game/UI/MatchResult/MatchSummaryController.h"
#include "game/UI/Picking/PickingPhase.h"
#include "tests/online/Games.h"

#include <gmock/gmock.h>

namespace tindlewick::online {
namespace {

using board::BoardCoordinates, match::GameplayStateId, wire::RequestCode;

/// Somebody who plays by what can be seen and tapped.
class Hands {
public:
    Hands(Game& game, std::uint64_t seed) : _game(game), _chance(seed) {}

    int done = 0;    ///< moves, blows and heals

    /// Goes on as far as it can at this moment. False while there is nothing to do but wait.
    bool play() {
        Entered here(&_game.application);
        auto& match = _game.match();
        auto state = _game.flow->ActiveStateId();
        bool isOwnTurn = match.isPlayerTurn() && match.state().ActivePlayer() == match.player();
        if (match.ended() || match.paused() || !isOwnTurn) return false;
        if (_game.commands->IsExecuting() || _game.actions->executing()) return false;
        if (match.isInPickingPhase() && state == GameplayStateId::Picking) return pick(), true;
        if (state != GameplayStateId::PlayerTurn) return false;
        match.isInPlacingPhase() ? place() : act();
        return true;
    }

    /// By the flag, and yes. False while there is no answer to give.
    bool giveUp() {
        Entered here(&_game.application);
        if (auto* popup = find<mainmenu::SurrenderPopupController>()) {
            if (!popup->find<popups::Popup>()->isOpen()) return false;
            popup->Surrender().forget();
            return true;
        }
        display().Surrender();
        return false;
    }

    bool isShown(const std::string& text) const {
        Entered here(&_game.application);
        for (auto& scene : _game.application.get<Scenes>().loaded())
            for (auto& root : scene->roots())
                for (auto* label : root->findAllBelow<Text>(false))
                    if (label->text() == localization::translated(text)) return true;
        return false;
    }

    void planMove() {
        Entered here(&_game.application);
        while (!_game.actions->planned() || !_game.actions->planned()->target) act(false);
    }

    /// Through the result, back to the hub.
    void leave() {
        Entered here(&_game.application);
        auto* levels = scenes::LevelController::Instance();
        _game.stepUntil(
            [&] {
                if (find<results::MatchResultStep1Controller>()) tap(vec2(3));
                return levels->LoadedLevel() == scenes::Level::MainMenu;
            },
            0.05);
    }

private:
    void pick() {
        _game.ask();    // the slots of a new turn come behind it
        _game.step();
        auto isOpen = [](auto& slot) { return !slot.locked && !slot.id; };
        auto slots = [&] { return _game.match().state().GetPickingSlots(_game.match().player()); };
        if (std::ranges::any_of(slots(), isOpen)) {
            if (!find<picking::AutoPickButton>()) return;
            press<picking::AutoPickButton>();
            _game.stepUntil([&] { return std::ranges::none_of(slots(), isOpen); }, 0.01);
        }
        auto* confirm = find<picking::ConfirmButton>();
        if (confirm && confirm->findBelow<Button>()->isInteractable()) endTurn([&] { press(*confirm); });
    }
    void place() {
        _game.ask();    // the summoning of the last ghosts comes behind the turn's change
        auto& match = _game.match();
        auto placed = [&] {
            return std::ranges::count(match.state().Ghosts(), match.player(),
                                      [](auto& ghost) { return ghost->player; });
        };
        if (!display().armory().isVisible()) return tap(vec2(3));    // the notice waits for it
        if (placed() != match.placements()) {
            press<hud::AutoPlaceButton>();
            _game.stepUntil([&] { return placed() == match.placements() && !_game.commands->IsExecuting(); }, 0.005);
        }
        if (display().turn().button().isEnabled()) endTurn();
    }

    void act(bool confirms = true) {
        point(vec2(Application::current().get<Screen>().size / 2));    // off the buttons
        const auto state = match::ruledStateOf(_game.match());
        rules::Rules rules{library().single<config::ConfigSubsystem>().gameplay(), _chance};
        auto legal = legalActions(rules, state);
        auto blow = std::ranges::find(legal, _chance.range(0, 2) ? RequestCode::AttackPawn : RequestCode::ExecSkill,
                                      &rules::LegalAction::code);
        const auto action = blow != legal.end() && _chance.range(0, 9) > 0
                                ? *blow
                                : legal[std::size_t(_chance.range(0, int(legal.size())))];
        if (action.code == RequestCode::EndTurn || ++_actions > 6) return endTurn();

        Ref<entities::Pawn> pawn = _game.board()->views().Pawns.Get(action.actor);
        const bool isSkill = action.code == RequestCode::ExecSkill;
        auto target = action.target ? squareOf(state, action.target) : action.square;
        if (!spotOn(pawn->coordinates()) || !spotOn(target)) return;         // hidden behind somebody
        if (_game.board()->selectedPawn && !pawn->selected()) lookAway();    // a tap could mean it as a target
        if (!pawn->selected()) tap(pawn->coordinates());
        ASSERT_TRUE(pawn->selected()) << pawn->coordinates().ToString();
        if (isSkill) choose(action.skill);
        if (!isSkill || target != pawn->coordinates()) tap(target);
        auto planned = _game.actions->planned();
        ASSERT_TRUE(planned && planned->target == target)
            << int(action.code) << " from " << pawn->coordinates().ToString() << " to " << target.ToString();
        if (!confirms) return;
        press(*confirmButton(planned)->findBelow<Button>());
        done += !_game.actions->planned();
    }
    entities::ActionButtonController* confirmButton(const actions::ActionPtr& planned) const {
        for (auto& scene : _game.application.get<Scenes>().loaded())
            for (auto& root : scene->roots())
                for (auto* button : root->findAllBelow<entities::ActionButtonController>(false))
                    if (button->action() == planned) return button;
        throw std::runtime_error("what is planned has no button");
    }
    void choose(wire::SkillType skill) {
        hud::PawnSkill* button = nullptr;
        for (int i = 0; i < 30 && !button; ++i) {    // the panel still slides in
            _game.step();
            for (auto* one : _game.matches->gameplay().HUD->object().findAllBelow<hud::PawnSkill>(false))
                if (one->skill() == skill && one->toggle().isInteractable()) button = one;
        }
        ASSERT_TRUE(button) << int(skill);
        button->toggle().InternalToggle();
        for (int i = 0; i < 5; ++i) _game.step();
    }
    static BoardCoordinates squareOf(rules::MatchState state, const Guid& id) {
        return rules::Target::From(id, state).coordinates;
    }

    /// By two presses on the button, unless another one ends it.
    void endTurn(std::function<void()> press = {}) {
        _actions = 0;
        auto& match = _game.match();
        int before = match.turns();
        if (press) press();
        else
            for (bool isArmed : {true, false}) {
                auto& button = display().turn().button();
                _game.stepUntil([&] { return button.isEnabled(); }, 0.02);
                this->press<hud::TurnButton>();
                if (isArmed) ASSERT_TRUE(button.isArmed());
            }
        _game.stepUntil([&] { return match.turns() != before || match.ended(); }, 0.005);
    }

    // ---- the screens
    hud::HeadUpDisplay& display() const { return *_game.matches->gameplay().HUD; }
    template <class T> T* find() const {
        for (auto& scene : _game.application.get<Scenes>().loaded())
            if (auto* found = scene->template find<T>(false)) return found;
        return nullptr;
    }
    template <class T> void press() { press(*find<T>()); }
    /// Nothing happens when it goes meanwhile: a late answer takes along what was planned before.
    void press(Component& component) {
        Ref<Component> control = &component;
        auto place = [&] { return control->find<Rect>()->onScreen().middle(); };
        auto isThere = [&] {
            auto* top = Interface::current().hit(place());
            auto* button = control->findBelow<Button>();
            return top && top->object().isBelow(control->object()) && (!button || button->isInteractable());
        };
        vec2 before{0};
        for (int i = 0; control && (glm::distance(place(), before) > 1 || !isThere()); ++i) {    // it slides or grows
            if (i > 100) throw std::runtime_error(control->object().name() + " can't be pressed");
            before = place();
            _game.step(0.05);
        }
        if (control) tap(before);
    }

    flow::RaycastResult under(vec2 place) const {
        return library().single<flow::RaycastService>().Cast(input::ClickOrTouchContext::Click(place));
    }
    /// Where a tap means this square, even if the picture trembles a little.
    std::optional<vec2> spotOn(BoardCoordinates square) const {
        auto middle = _game.board()->GetTile(square)->transform().position();
        auto isOnIt = [&](vec2 place) {
            auto result = under(place);
            return result.tile && result.tile->coordinates() == square;
        };
        for (float up : {0.f, 0.6f, 1.f})
            for (float x : {0.f, -0.2f, 0.2f, -0.4f, 0.4f})
                for (float z : {0.f, -0.2f, 0.2f, -0.4f, 0.4f}) {
                    auto place = vec2(Camera::main()->worldToScreen(middle + vec3(x, up, z)));
                    if (isOnIt(place) && isOnIt(place + vec2(7, 0)) && isOnIt(place - vec2(7, 0))
                        && isOnIt(place + vec2(0, 7)) && isOnIt(place - vec2(0, 7)))
                        return place;
                }
        return std::nullopt;
    }
    /// Taps beside the board, until nobody is chosen.
    void lookAway() {
        auto size = Application::current().get<Screen>().size;
        for (vec2 place{4}; place.y < float(size.y) && _game.board()->selectedPawn; place.y += 20)
            for (int i = 0; i < 2 && under(place).clicked == flow::Clicked::Void; ++i) tap(place);
    }
    void tap(BoardCoordinates square) {
        std::optional<vec2> before, place = spotOn(square);
        while (place != before) {    // a blow shakes the picture
            _game.step();
            before = std::exchange(place, spotOn(square));
        }
        tap(place.value());
    }
    void point(vec2 place, InputEvent::Kind kind = InputEvent::Kind::PointerMove) {
        _game.application.get<InputEvents>().add({.kind = kind, .position = place});
        _game.step();
    }
    void tap(vec2 place) {
        point(place);
        point(place, InputEvent::Kind::PointerDown);
        point(place, InputEvent::Kind::PointerUp);
        for (int i = 0; i < 3; ++i) _game.step();
    }

    Game& _game;
    Random _chance;
    int _actions = 0;    // in this turn
};

/// A player at a device of their own.
struct Seat {
    Seat(server::RunningServer& server, const char* device, std::uint64_t seed)
        : game(server, device), hands(game, seed) {}
    Game game;
    Hands hands;
    int turn = 0, compared = 0, quiet = 0;

    bool isOnTurn() const { return game.flow->ActiveStateId() == GameplayStateId::PlayerTurn; }
    void awaitFlow(std::vector<GameplayStateId> states) {
        game.stepUntil([&] { return std::ranges::count(states, game.flow->ActiveStateId()) > 0; }, 0.02);
    }
};

struct Table : testing::Test {
    server::RunningServer server;

    void begin(std::vector<Seat*> seats) {
        for (auto* seat : seats) {
            auto& matches = *seat->game.matches;
            if (seats.size() == 1) seat->game.run([&] { return matches.StartTrainingMatch(); });
            else seat->game.run([&] { return matches.StartSearch(); });
        }
        seats[0]->game.control("advance", R"({"seconds":1})");
        for (auto* seat : seats) seat->game.stepUntil([&] { return seat->game.matches->isPlaying(); });
        auto isPicking = [](Seat* seat) { return seat->game.flow->ActiveStateId() == GameplayStateId::Picking; };
        seats[0]->game.stepUntil([&] {    // each waits for the other
            for (auto* seat : seats) seat->game.step(0.01);
            return std::ranges::all_of(seats, isPicking);
        });
    }

    /// Every seat does what it can, until it is enough or the match has ended.
    template <class F> void play(std::vector<Seat*> seats, F isEnough) {
        for (int i = 0; i < 20000 && !HasFailure(); ++i) {
            bool isBusy = false;
            for (auto* seat : seats) {
                auto& game = seat->game;
                game.step(0.05);
                if (game.match().ended()) return;
                bool isNew = std::exchange(seat->turn, game.match().turns()) != seat->turn;
                seat->quiet = isNew || game.commands->IsExecuting() ? 0 : seat->quiet + 1;
                if (seat->quiet < 3) {    // a turn begins with what the last one left behind
                    isBusy = true;
                    continue;
                }
                // In the own turn nobody else changes anything meanwhile.
                if (game.match().isInPlayingPhase() && game.match().isPlayerTurn()
                    && std::exchange(seat->compared, seat->turn) != seat->turn)
                    compare(game);
                if (isEnough()) return;
                isBusy |= seat->hands.play();
            }
            if (!isBusy && i % 5 == 0 && seats.size() == 1) seats[0]->game.control("advance", R"({"seconds":1})");
        }
    }

    /// Board and mirror are the same, and what the server says.
    void compare(Game& game) {
        Entered here(&game.application);
        auto& match = game.match();
        auto all = game.ask();
        for (int quiet = 0; quiet < 3; quiet = game.commands->IsExecuting() ? 0 : quiet + 1) game.step();

        std::vector<std::string> seen, mirrored, judged;
        auto line = [](auto& id, auto square, int hitpoints) {
            return fmt::format("{} {} {}", id.text(), square.ToString(), hitpoints);
        };
        for (auto* pawn : game.board()->views().Pawns.All())
            seen.push_back(line(pawn->id(), pawn->coordinates(), pawn->attributes().hitpoints()));
        for (auto& pawn : match.state().Pawns())
            mirrored.push_back(line(pawn->id, pawn->coordinates, pawn->attributes.hitpoints()));
        for (auto& pawn : all.pawns) judged.push_back(line(pawn.id, pawn.coordinates, pawn.hitpoints));
        EXPECT_THAT(mirrored, testing::UnorderedElementsAreArray(judged)) << match.turns();
        EXPECT_THAT(seen, testing::UnorderedElementsAreArray(mirrored)) << match.turns();
    }
};

struct ByTaps : Table, testing::WithParamInterface<int> {};

TEST_P(ByTaps, AgainstTheComputer) {
    Seat ann(server, "device-of-ann", std::uint64_t(GetParam()));
    begin({&ann});
    play({&ann}, [] { return false; });
    if (HasFailure()) return;
    ann.awaitFlow({GameplayStateId::End});
    EXPECT_GT(ann.turn, 12);
    EXPECT_GT(ann.hands.done, 10);
    ann.hands.leave();
}
INSTANTIATE_TEST_SUITE_P(Play, ByTaps, testing::Range(1, 3));

TEST_F(Table, TwoPlayersSeeTheSameMatch) {
    Seat ann(server, "device-of-ann", 1), ben(server, "device-of-ben", 2);
    begin({&ann, &ben});
    play({&ann, &ben}, [] { return false; });
    if (HasFailure()) return;
    for (auto* seat : {&ann, &ben}) seat->awaitFlow({GameplayStateId::End});
    EXPECT_EQ(ann.game.match().result()->winningPlayer, ben.game.match().result()->winningPlayer);
    EXPECT_GT(std::min(ann.hands.done, ben.hands.done), 10);
}

// ---- bad days
static const std::vector<GameplayStateId> turns{GameplayStateId::PlayerTurn, GameplayStateId::OpponentTurn};

struct BrokenLine : Table, testing::WithParamInterface<int> {};

TEST_P(BrokenLine, CostsNothingWhenItIsMendedAgain) {
    Seat ann(server, "device-of-ann", std::uint64_t(GetParam()));
    begin({&ann});
    Random chance{std::uint64_t(GetParam())};
    const auto user = ann.game.single<profile::ProfileSubsystem>().profile().userId;
    int moments = chance.range(5, 200), breaks = 0;    // at any moment, also while the last one is being mended
    play({&ann}, [&] {
        if (--moments > 0 || breaks == 6) return false;
        moments = chance.range(5, 200);
        ++breaks;
        ann.game.control("disconnect", fmt::format(R"({{"user":"{}"}})", user));
        for (int i = 0; i < 3; ++i) ann.game.step();
        return false;
    });
    EXPECT_TRUE(ann.game.match().ended());
    EXPECT_GT(breaks, 3);
}
INSTANTIATE_TEST_SUITE_P(Play, BrokenLine, testing::Range(1, 3));

TEST_F(Table, AMatchThatTheServerHasLostLeadsToTheHub) {
    Seat ann(server, "device-of-ann", 1);
    begin({&ann});
    const auto who = fmt::format(R"({{"user":"{}"}})", ann.game.single<profile::ProfileSubsystem>().profile().userId);
    ann.game.control("lose", who);
    ann.game.control("disconnect", who);
    ann.game.stepUntil([&] { return ann.hands.isShown("Popups/MatchLost"); }, 0.02);
    Entered here(&ann.game.application);
    EXPECT_EQ(scenes::LevelController::Instance()->LoadedLevel(), scenes::Level::MainMenu);
    EXPECT_FALSE(ann.game.matches->match());
}

TEST_F(Table, AGameThatIsStartedAgainGoesOn) {
    {
        Seat ann(server, "device-of-ann", 1);
        begin({&ann});
        play({&ann}, [&] { return ann.turn >= 12 && ann.isOnTurn() && ann.hands.done > 2; });
    }
    Seat again(server, "device-of-ann", 2);
    again.game.run([] { return login::EnterGame(); });
    again.awaitFlow(turns);
    play({&again}, [] { return false; });
    again.awaitFlow({GameplayStateId::End});
    EXPECT_GT(again.hands.done, 2);
}

TEST_F(Table, WhoeverIsLeftAloneWins) {
    Seat ann(server, "device-of-ann", 1);
    {
        Seat ben(server, "device-of-ben", 2);
        begin({&ann, &ben});
        play({&ann, &ben}, [&] { return ann.turn >= 6; });
    }
    ann.game.control("advance", R"({"seconds":200})");
    ann.awaitFlow({GameplayStateId::End});
    EXPECT_EQ(ann.game.match().result()->winningPlayer, ann.game.match().player());
}

TEST_F(Table, TimeThatRunsOutTakesThePlanAlong) {
    Seat ann(server, "device-of-ann", 1), ben(server, "device-of-ben", 2);
    begin({&ann, &ben});
    play({&ann, &ben}, [&] { return ann.turn >= 11 && ann.isOnTurn(); });
    ann.hands.planMove();
    EXPECT_FALSE(ann.game.actions->planned()->type == actions::ActionType::None);
    ann.game.control("advance", R"({"seconds":76})");
    ann.awaitFlow({GameplayStateId::OpponentTurn});
    EXPECT_EQ(ann.game.actions->planned()->type, actions::ActionType::None);
    Entered here(&ann.game.application);
    ann.game.step();
    EXPECT_TRUE(ann.game.board()->views().Ghosts.All().empty());
}

TEST(Play, TheFlagGivesUpTheMatch) {
    server::RunningServer server;
    Game game(server, "device-of-ann");
    game.run([&] { return game.matches->StartTrainingMatch(); });
    game.control("advance", R"({"seconds":1})");
    game.stepUntil([&] { return game.matches->isPlaying(); });
    game.stepUntil([&] { return game.flow->ActiveStateId() == GameplayStateId::Picking; }, 0.02);
    Hands hands(game, 1);
    for (int i = 0; i < 2000 && !game.match().isInPlacingPhase(); ++i) {
        game.step(0.05);
        if (!hands.play() && i % 5 == 0) game.control("advance", R"({"seconds":1})");
    }
    game.stepUntil([&] { return game.flow->ActiveStateId() >= GameplayStateId::PlayerTurn; }, 0.05);
    game.stepUntil([&] { return hands.giveUp(); }, 0.1);
    game.stepUntil([&] { return game.match().ended(); }, 0.05);
    EXPECT_EQ(game.match().result()->winningPlayer, game.match().opponent());
}

// When an animation grows longer, the table of the computer's pace must grow with it.
TEST(Play, TheComputerGoesOnWhenItsLastActionHasBeenSeen) {
    server::RunningServer server;
    Game game(server, "device-of-ann");
    game.run([&] { return game.matches->StartTrainingMatch(); });
    game.control("advance", R"({"seconds":1})");
    game.stepUntil([&] { return game.matches->isPlaying(); });
    game.stepUntil([&] { return game.flow->ActiveStateId() == GameplayStateId::Picking; }, 0.01);

    Entered here(&game.application);
    auto listener = Create<Object>();
    auto& events = game.match().events().Commands;
    std::string running;
    int actions = 0;
    auto isAction = [](const Ref<commands::ICommand>& command) {
        auto name = command->info().name;
        return name == "MoveCommand" || name == "AttackCommand" || name == "ExecSkillCommand";
    };
    events.OnCommandPlanned.add(listener.get(), [&](auto& command) {
        if (!isAction(command)) return;
        EXPECT_EQ(running, "") << "still played when " << command->info().name << " came";
        running = command->info().name;
        ++actions;
    });
    events.OnCommandExecuted.add(listener.get(), [&](auto& command) {
        if (isAction(command)) running.clear();
    });
    for (int i = 0; i < 2000 && actions < 15; ++i) {
        if (game.match().isPlayerTurn()) game.match().EndTurn().forget();
        game.control("advance", R"({"seconds":0.2})");
        game.run([&] { return game.match().GetMatchInfo(); });    // its answer comes behind all that was told
        for (int frame = 0; frame < 4; ++frame) game.step(0.05);
    }
    EXPECT_GE(actions, 15);
}

}
}
