#pragma once

#include "game/UI/Login/LoginPopups.h"
#include "tests/online/Hands.h"

namespace tindlewick::online {

/// SEEDS=1-50 plays these matches instead of the usual few.
inline auto seeds(int first, int last) {
    if (auto* wish = std::getenv("SEEDS")) std::sscanf(wish, "%d-%d", &first, &last);
    return testing::Range(first, last + 1);
}

/// STEPS=1-50 tries a mishap at each of these steps; else at a few, and at others in the next run.
inline std::vector<int> steps(int last) {
    constexpr int apart = 9;
    int first = 1 + testing::UnitTest::GetInstance()->random_seed() % apart, each = apart;
    if (auto* wish = std::getenv("STEPS")) std::sscanf(wish, "%d-%d", &first, &last), each = 1;
    std::vector<int> steps;
    for (; first <= last; first += each) steps.push_back(first);
    return steps;
}

/// A player at a device of their own.
struct Seat {
    Seat(server::RunningServer& server, const char* device, std::uint64_t seed)
        : game(server, device), hands(game, seed) {}
    Game game;
    Hands hands;
    int turn = 0, quiet = 0;
    std::pair<int, int> compared;    // turn and deeds

    bool isOnTurn() const { return game.flow->ActiveStateId() == GameplayStateId::PlayerTurn; }
    bool isInHub() {
        Entered here(&game.application);
        auto* levels = scenes::LevelController::Instance();
        return levels->LoadedLevel() == scenes::Level::MainMenu && !levels->IsLoading();
    }
    void awaitFlow(std::vector<GameplayStateId> states, server::Place at = server::Place::current()) {
        game.stepUntil([&] { return std::ranges::count(states, game.flow->ActiveStateId()) > 0; }, 0.02, at);
    }
    /// Board and mirror are the same, and what the server says.
    void compare() {
        Entered here(&game.application);
        auto& match = game.match();
        const auto state = game.flow->ActiveStateId();
        const int turns = match.turns();
        auto all = game.ask();
        for (int quiet = 0; quiet < 12; quiet = game.commands->IsExecuting() ? 0 : quiet + 1) game.step();
        if (match.turns() != turns) return;    // it is told a moment later than the mirror knows it
        if (match.ended() || game.flow->ActiveStateId() != state)
            return;    // the match begins anew: its board is still growing

        std::vector<std::string> seen, mirrored, judged;
        auto line = [](auto& id, auto square, int hitpoints, auto effects, auto skills) {
            auto text = fmt::format("{} {} {}", id.text(), square.ToString(), hitpoints);
            std::ranges::sort(effects, {}, &wire::StatusEffect::type);
            std::ranges::sort(skills, {}, &wire::SkillState::type);
            for (auto& effect : effects) text += fmt::format(" {} for {}", nameOf(effect.type), effect.duration);
            for (auto& skill : skills) text += fmt::format(" {} in {}", nameOf(skill.type), skill.cooldown);
            return text;
        };
        auto isPlaying = match.isInPlayingPhase();
        auto look = [&] {
            seen.clear(), mirrored.clear();
            for (auto* pawn : game.board()->views().Pawns.All())
                seen.push_back(line(pawn->id(), pawn->coordinates(), pawn->attributes().hitpoints(),
                                    pawn->statusEffects().effects(), pawn->skills().states()));
            for (auto& pawn : match.state().Pawns())
                mirrored.push_back(line(pawn->id, pawn->coordinates, pawn->attributes.hitpoints(), pawn->statusEffects,
                                        pawn->skillStates));
            std::ranges::sort(seen), std::ranges::sort(mirrored);
            return seen == mirrored;
        };
        // On a busy machine a turn begins late, and somebody may set out meanwhile.
        for (int i = 0; i < 100 && (!look() || game.commands->IsExecuting()); ++i) game.step();
        if (match.turns() != turns || match.ended()) return;
        auto* chosen = game.board()->selectedPawn.get();
        const bool isForetold = chosen && chosen->plannedAction();    // bars show what a plan would leave
        for (auto* pawn : game.board()->views().Pawns.All()) {
            const auto square = pawn->tile()->transform().position(), place = pawn->transform().position();
            EXPECT_LT(glm::distance(vec2(square.x, square.z), vec2(place.x, place.z)), 0.1f)
                << pawn->id().text() << " at " << pawn->coordinates().ToString() << " in turn " << turns << ", "
                << nameOf(state);
            auto& attributes = pawn->attributes();
            if (isPlaying && !isForetold)
                EXPECT_NEAR(pawn->ui()->healthbar().shown(),
                            float(attributes.hitpoints()) / float(attributes.maxHitpoints()), 0.01f)
                    << pawn->id().text();
        }
        for (auto& point : match.state().CapturePoints())
            if (point.capturedBy != wire::Player::None)
                ++hands.deeds.slot(point.capturedBy == match.player() ? "Capture" : "Loss");
        for (auto& pawn : all.pawns)
            judged.push_back(line(pawn.id, pawn.coordinates, pawn.hitpoints, pawn.statusEffects, pawn.skillStates));
        EXPECT_THAT(mirrored, testing::UnorderedElementsAreArray(judged)) << match.turns();
        EXPECT_THAT(seen, testing::UnorderedElementsAreArray(mirrored))
            << match.turns() << ", " << nameOf(game.flow->ActiveStateId());
    }
};

/// A server and who plays there. The seed decides the board, the armies and the luck.
struct Table : testing::Test {
    server::RunningServer server;

    explicit Table(std::uint64_t seed = 1) : server(settings(seed)) {}
    static server::GameServerSettings settings(std::uint64_t seed) {
        auto settings = server::RunningServer::settings({});
        settings.world.clock =
            std::make_shared<SteppedClock>(SteppedClock().utcNow() + std::chrono::milliseconds(seed * 7919));
        return settings;
    }

    /// From the hub by its buttons: practice for one, a search for two.
    void begin(std::vector<Seat*> seats) {
        for (auto* seat : seats) {
            if (!seat->isInHub()) seat->game.run([] { return login::EnterGame(); });
            seats.size() == 1 ? seat->hands.press("Training") : seat->hands.press("SearchButton");
            if (seats.size() == 1) seat->hands.press("Practice");
        }
        for (auto* seat : seats)
            seat->game.stepUntil(
                [&] {
                    seats[0]->game.control("advance", R"({"seconds":1})");
                    return seat->game.matches->isPlaying();
                },
                0.01);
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
                seat->quiet = isNew || game.match().paused() || game.commands->IsExecuting() ? 0 : seat->quiet + 1;
                isBusy |= seat->quiet < 3;    // a turn begins with what the last one left behind
            }
            if (isBusy) continue;
            for (auto* seat : seats)
                if (const std::pair now(seat->turn, seat->hands.done());
                    seat->game.match().isInPlayingPhase() && std::exchange(seat->compared, now) != now)
                    seat->compare();
            if (isEnough()) return;
            for (auto* seat : seats) isBusy |= seat->hands.play();
            if (!isBusy && i % 5 == 0 && seats.size() == 1) seats[0]->game.control("advance", R"({"seconds":1})");
        }
    }
};

}
