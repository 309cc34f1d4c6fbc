/*
 * Runs a match between two sides, persons or the computer, on top of the rules' match. Players'
 * moves, the computer's choices and what the match reports by itself all go through tell, which
 * counts deeds, works out how long players watch, and sends the answer. Passing time comes in by
 * tick, which also lets the computer play. The match stays in preparation until both sides are
 * ready or have waited long enough. Once there is a result, requests and ticks are ignored. A
 * saved room is continued by the constructor.
 */
#include "server/rooms/Rooms.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "rules/Beginning.h"
#include "rules/LegalActions.h"
#include "rules/RulesMatch.h"
#include "rules/boards/Boards.h"
#include "rules/computer/AI.h"
#include "rules/skills/Skill.h"
#include "server/rooms/Deeds.h"
#include "server/rooms/Mood.h"
#include "server/rooms/Pace.h"

namespace tindlewick::server {
namespace {

using rules::FuncResult;
using wire::ErrorCode, wire::MatchPhase, wire::Player, wire::RequestCode, wire::ResponseCode;

constexpr float patience = 60;    // seconds that who is ready waits for who has come

// What is the same for all matches of a factory. Each room holds a share of it, so it lasts as
// long as any of them.
struct Ground {
    wire::GetGameplayConfigurationResponse gameplay;
    std::vector<board::DrawnBoard> boards;
    wire::GameplayPawn commander;
    std::vector<gameplay::ai::Parameters> strengths;
    Pace pace;

    explicit Ground(const std::filesystem::path& assets)
        : gameplay(readRecord<wire::GetGameplayConfigurationResponse>(assets / "Configuration/Gameplay.json")),
          boards(board::loadBoards(assets)),
          commander(readRecord<wire::GameplayPawn>(assets / "Match/Commander.json")),
          strengths(readRecord<std::vector<gameplay::ai::Parameters>>(assets / "Match/Strengths.json")),
          pace(readRecord<Pace>(assets / "Match/Pace.json")) {}
};

struct Seat {
    bool isReady = false;
    // The army is made anew on a restore, and its commander must get the id that the saved match
    // knows.
    Guid commander;
    FIELDS(isReady, commander)
};
/// What the match itself doesn't hold. Its pawns and its board are made anew from the setup.
struct RoomState {
    std::string board;
    Seat a, b;
    MatchPhase phase = MatchPhase::Preparation;    ///< as the players know it
    float waited = 0;                              ///< in preparation
    float pause = 0;                               ///< until the computer's side goes on
    Deeds deeds;
    // Written only by save, in a copy; while the room runs, _match is what counts.
    RawJson match;
    FIELDS(board, a, b, phase, waited, pause, deeds, match)
};

class Room : public MatchRoom {
public:
    Room(std::shared_ptr<const Ground> ground, MatchSetup setup, const std::string& state, Send send);

    void join(const std::string& userId) override;
    void leave(const std::string& userId) override;
    void receive(const std::string& userId, std::int64_t opCode, const std::string& payload) override;
    void tick(double seconds) override;
    std::optional<std::string> result() const override { return _result; }
    std::string board() const override { return _room.board; }
    std::string save() const override;

private:
    const MatchSide& side(Player player) const { return player == Player::A ? _setup.a : _setup.b; }
    Seat& seat(Player player) { return player == Player::A ? _room.a : _room.b; }
    Player sideOf(const std::string& userId) const;
    bool isIn(Player player) const { return std::ranges::find(_present, player) != _present.end(); }
    bool hasBegun() const { return _room.phase != MatchPhase::Preparation; }
    rules::Army armyOf(Player player);

    void begin();
    std::optional<rules::Error> act(RequestCode code, const wire::MatchRequest& message);
    void play(float seconds);    ///< the computer's side

    template <class R> R everything(Player player) const;
    void tell(const FuncResult& result);
    void wait(const rules::Response& response);    ///< until players have seen it
    void refuse(const std::string& userId, const rules::Error& error) {
        _send({userId, std::int64_t(error.code), error.message});
    }
    template <class R> void tell(Player player, ResponseCode code, const R& record) {
        _send({side(player).userId, std::int64_t(code), toJson(record)});
    }

    std::shared_ptr<const Ground> _ground;
    MatchSetup _setup;
    Send _send;
    Random _dice;
    // Built from _ground and _dice, which therefore have to be declared above it.
    rules::Match _match;
    RoomState _room;
    std::vector<Player> _present;
    std::vector<gameplay::ai::Choice> _plan;    // of the computer's side
    Backlog _backlog;
    float _stillness = 0;    // until another of its heroes may set out, while others still act
    Mood _mood;
    std::optional<std::string> _result;
};

// Sets up a new match or goes on from a saved one. The saved room is read first, as the board's
// name and the commanders' ids come from it. The opening records are made in both cases: a new
// match starts from them, a restored one needs them beside the saved text.
Room::Room(std::shared_ptr<const Ground> ground, MatchSetup setup, const std::string& state, Send send)
    : _ground(std::move(ground)),
      _setup(std::move(setup)),
      _send(std::move(send)),
      _dice(_setup.seed ^ std::hash<std::string>{}(state)),
      _match(_ground->gameplay, _dice) {
    if (!state.empty()) _room = fromJson<RoomState>(state);
    // A new room has no board name yet, so none is found and one is drawn, as also happens if a
    // saved name is no longer among the boards.
    auto board = std::ranges::find(_ground->boards, _room.board, &board::DrawnBoard::name);
    if (board == _ground->boards.end()) {
        // With boards X, Y and Z and last boards X and Z, only Y is left to draw. If the players
        // were on all of them, the first one comes.
        std::vector<decltype(board)> others;
        for (auto one = _ground->boards.begin(); one != _ground->boards.end(); ++one)
            if (!std::ranges::count(_setup.lastBoards, one->name)) others.push_back(one);
        board = others.empty() ? _ground->boards.begin() : others[std::size_t(_dice.range(0, int(others.size())))];
    }
    _room.board = board->name;

    auto fresh = beginMatch(_match.rules(), board->layout, armyOf(Player::A), armyOf(Player::B),
                            _setup.seed % 2 ? Player::A : Player::B);
    if (state.empty()) {
        _match.Init(std::move(fresh));
        for (auto player : {Player::A, Player::B}) {
            auto& its = seat(player);
            // The computer has joined and is ready from the start, so preparation waits for
            // persons alone.
            its.isReady = _match.course().of(player).hasJoined = side(player).isComputer;
            its.commander = _match.state().commander(player)->id;
        }
    } else _match.restore(rules::MatchRecords::From(fresh), _room.match.text);
    // Set last, so that anything reported during the setup would be neither sent nor counted.
    _match.OnEvent = [this](auto& result) { tell(result); };
}

// Takes the armory's text out of the setup, so it works only once for each side.
rules::Army Room::armyOf(Player player) {
    auto text =
        std::exchange((player == Player::A ? _setup.a : _setup.b).armory, {});    // the match has it from here on
    rules::Army army{.armory = fromJson<std::vector<wire::GameplayPawn>>(text), .commander = _ground->commander};
    army.commander.id = seat(player).commander;
    return army;
}

// Plan, mood, backlog and who is present are left out: after a restore the computer plans afresh
// and players have to join again. The pause is kept, so the computer still waits it out.
std::string Room::save() const {
    auto room = _room;
    room.match.text = _match.save();
    return toJson(room);
}

// A computer's side is never given, so nobody can act for it by naming its user id. Strangers get
// None.
Player Room::sideOf(const std::string& userId) const {
    for (auto player : {Player::A, Player::B})
        if (!side(player).isComputer && side(player).userId == userId) return player;
    return Player::None;
}

// ---- coming and going --------------------------------------------------------------------------------------------
void Room::join(const std::string& userId) {
    auto player = sideOf(userId);
    if (player == Player::None) return;
    if (!isIn(player)) _present.push_back(player);
    // Time away counts in one stretch; coming back starts it anew.
    _match.course().of(player).secondsAway = 0;

    // Whoever comes back asks for what it takes to go on.
    if (!std::exchange(_match.course().of(player).hasJoined, true))
        tell(player, ResponseCode::MatchStart, everything<wire::MatchStartResponse>(player));
}

// For a stranger this does nothing, as None is never among those present. From here on tick counts
// the player's time away.
void Room::leave(const std::string& userId) { std::erase(_present, sideOf(userId)); }

// Tells the opening as if a turn had changed. Going through tell gives it its pause on screen and
// moves _room.phase on, which ends the preparation.
void Room::begin() {
    auto& state = _match.state();
    tell(rules::Ok(wire::TurnChangedResponse{.player = state.currentPlayer,
                                             .phase = state.phase,
                                             .time = _ground->gameplay.timePerTurn,
                                             .stamina = state.staminaPoints,
                                             .summonings = state.placings}));
}

// Describes the whole match to one player, for the start as well as for coming back. The two
// records differ in their fields; the requires checks fill in those that R has.
template <class R> R Room::everything(Player player) const {
    auto& state = _match.state();
    R all;
    all.layout = *state.layout;
    all.layout.obstacles = state.obstacles;    // as they stand now
    all.layout.capturePoints = state.capturePoints;
    all.player = player;
    all.activePlayer = state.currentPlayer;
    auto commander = [](auto& side) {
        return wire::MatchCommander{wire::CommanderType(side.commanderType), items::NftType(side.commanderPet)};
    };
    all.commanderA = commander(_setup.a);
    all.commanderB = commander(_setup.b);
    all.armoryA = *state.player(Player::A).armory;
    all.armoryB = *state.player(Player::B).armory;
    for (auto& [side, its] : state.players) all.pickingSlots.set(side, its.pickingSlots);
    for (auto& pawn : state.pawns) {
        const auto skills = rules::toldSkills(*pawn, state.currentPlayer);
        all.pawns.push_back(pawn->ToPawn());
        all.pawns.back().skillStates = skills;
        if constexpr (requires { all.skills; }) all.skills.set(pawn->id, skills);
        else {
            all.skillStates.set(pawn->id, skills);
            all.statusEffects.set(pawn->id, pawn->statusEffects);
        }
    }
    // Not the match's own phase: who joins before the beginning is told that it is still
    // preparation.
    all.phase = _room.phase;
    all.turnTime = _ground->gameplay.timePerTurn;
    all.stamina = state.staminaPoints;
    all.summonings = state.placings;
    all.playerAName = _setup.a.name;
    all.playerBName = _setup.b.name;
    if (auto* mode = enumeratorsOf<wire::GameMode>().find(_setup.mode)) all.mode = wire::GameMode(mode->value);
    if constexpr (requires { all.ghostsA; }) {
        all.matchId = _setup.matchId;
        all.opponentId = side(wire::Opponent(player)).userId;
        for (auto& ghost : state.ghosts)
            (ghost->player() == Player::A ? all.ghostsA : all.ghostsB).push_back(ghost->ToPawn());
        all.timer = _match.timer().timer;
        // A timer of 45 in a turn of 60 seconds gives a tick of 15.
        all.tick = all.turnTime - all.timer;
    }
    return all;
}

// ---- what players ask --------------------------------------------------------------------------------------------
void Room::receive(const std::string& userId, std::int64_t opCode, const std::string& payload) {
    if (_result) return;
    auto player = sideOf(userId);
    if (player == Player::None) return refuse(userId, {ErrorCode::NoUser, "You don't play in this match"});
    auto code = RequestCode(opCode);

    // A ready signal that comes after the beginning must not start the match twice.
    if (code == RequestCode::SignalReady) {
        seat(player).isReady = true;
        if (!hasBegun() && _room.a.isReady && _room.b.isReady) begin();
        return;
    }
    // This and the next two requests are answered in preparation and on the opponent's turn as
    // well.
    if (code == RequestCode::Resume)
        return tell(player, ResponseCode::MatchResume, everything<wire::MatchResumeResponse>(player));
    if (code == RequestCode::GetMatchInfo)
        return tell(player, ResponseCode::MatchInfo,
                    wire::MatchInfoResponse{.surrenderResultsInPlayCooldown = _setup.mode == "ranked"});
    if (code == RequestCode::Surrender) {
        // Calling with 0 seconds gives the match the chance to act on it at once, without moving
        // its clock.
        _match.course().surrendered = player;
        return _match.Tick(0);
    }

    wire::MatchRequest message;
    try {
        message = readMatchRequest(code, payload);
    } catch (const JsonError&) { return refuse(userId, {ErrorCode::Generic, "Invalid payload"}); }
    // Goes round act, because a preview belongs to the asker alone, on either side's turn, and is
    // neither counted nor waited for.
    if (code == RequestCode::PreviewAttack) {
        if (_match.state().phase != MatchPhase::Playing) return;    // one that comes late must not cost a new start
        auto result = _match.Handle(code, message);
        if (result.error) return refuse(userId, *result.error);
        return tell(player, ResponseCode::PreviewAttack,
                    std::get<wire::AttackPreviewResponse>(result.responses[0].data));
    }
    if (!hasBegun()) return refuse(userId, {ErrorCode::NotYourTurn, "The match has not begun"});
    if (player != _match.state().currentPlayer) return refuse(userId, {ErrorCode::NotYourTurn, "Not your turn"});
    if (auto error = act(code, message)) refuse(userId, *error);
}

// The moves of persons and of the computer both come through here. A request is checked before the
// match handles it, and only success is told to all. An error goes back to the caller, who tells
// the player or drops the computer's plan.
std::optional<rules::Error> Room::act(RequestCode code, const wire::MatchRequest& message) {
    if (auto error = refusal(_match.rules(), _match.state(), code, message)) return error;
    auto result = _match.Handle(code, message);
    if (result.isOk()) tell(result);
    return result.error;
}

/// Names the heroes whom each side led into the match: they learn from it.
static wire::MatchResultResponse withFielded(const rules::MatchState& state, wire::MatchResultResponse end) {
    for (auto& result : end.playerResults)
        if (auto* side = state.players.find(result.player))
            for (auto& slot : side->pickingSlots)
                if (auto* pawn = side->armoryPawn(slot.id)) result.heroXPChange.push_back({pawn->heroId, 0, true});
    return end;
}

void Room::tell(const FuncResult& result) {
    for (auto& response : result.responses) {
        // The result is kept for the server to fetch, not sent; other answers of the same batch
        // still go out.
        if (auto* end = std::get_if<wire::MatchResultResponse>(&response.data)) {
            _result = _room.deeds.outcome(withFielded(_match.state(), *end));
            continue;
        }
        // The order matters: wait compares with the phase before this answer, and the mood needs
        // the pause that wait has just raised. So _room.phase moves on only after both.
        _room.deeds.follow(_match.state(), response);
        wait(response);
        for (auto player : {Player::A, Player::B})
            if (side(player).isComputer) _mood.follow(_match.state(), response, player, _room.pause);
        if (auto* turn = std::get_if<wire::TurnChangedResponse>(&response.data)) _room.phase = turn->phase;
        _send({"", std::int64_t(response.code()), response.json()});
    }
}

void Room::wait(const rules::Response& response) {
    const auto& pace = _ground->pace;
    // If a walk is seen after 2.4 seconds and together is 0.8, the pause rises to 2.4 but the
    // stillness only to 0.8. Answers other than walks and blows raise both to the full time.
    // Taking the maximum keeps a short answer from cutting a longer wait.
    const float seen = _backlog.add(response, pace.of(response, _room.phase));
    _room.pause = std::max(_room.pause, seen);
    const bool isPassing = response.code() == ResponseCode::MovePawn || response.code() == ResponseCode::AttackPawn;
    _stillness = std::max(_stillness, isPassing ? std::min(seen, pace.together) : seen);
}

// ---- time --------------------------------------------------------------------------------------------------------
void Room::tick(double passed) {
    // With nobody present the whole match stands still, time away included.
    if (_result || _present.empty()) return;
    auto seconds = float(passed);
    for (auto player : {Player::A, Player::B})
        if (!side(player).isComputer && !isIn(player)) _match.course().of(player).secondsAway += seconds;
    // Practice hurries nobody; only the computer's own turns have an end.
    bool isUnhurried = _setup.mode == "training" && !side(_match.state().currentPlayer).isComputer;
    // The match is called even when its clock must not move; it then gets 0 seconds.
    _match.Tick(hasBegun() && !isUnhurried ? seconds : 0);
    if (_result) return;
    if (hasBegun()) return play(seconds);

    // Time alone isn't enough, both must have joined. If the second comes only after 90 seconds,
    // the next tick begins the match, ready or not.
    _room.waited += seconds;
    auto& course = _match.course();
    if (_room.waited >= patience && course.a.hasJoined && course.b.hasJoined) begin();
}

// Runs on persons' turns too, so that waits run down and emotes show. At most one choice of the
// plan is carried out in a call, apart from ending the turn after a refusal.
void Room::play(float seconds) {
    _room.pause = std::max(0.f, _room.pause - seconds);
    _stillness = std::max(0.f, _stillness - seconds);
    _backlog.pass(seconds);
    if (auto emote = _mood.pass(seconds)) {
        match::EmoteMessage message;
        message.payload.emote = *emote;
        // Only a computer's side feeds the mood, so if A isn't one, B is.
        const auto& computer = _setup.a.isComputer ? _setup.a : _setup.b;
        _send({.payload = toJson(message), .speaker = computer.userId});
    }
    if (!side(_match.state().currentPlayer).isComputer) return _plan.clear();    // what the time cut short
    if (std::min(_stillness, _room.pause) > 0) return;
    if (_plan.empty()) {
        auto& state = _match.state();
        auto strength = side(state.currentPlayer).strength;
        _plan = gameplay::ai::chooseNext(
            _match.rules(), state,
            gameplay::ai::parametersOf(_ground->strengths, strength, state.player(state.currentPlayer).turns), _dice);
    }
    // Only a walk may start beside what is still being watched. With a stillness of 0.8 and a
    // pause of 2.4, a planned walk sets out after 0.8 seconds, while a planned attack stays in the
    // plan until 2.4 have passed.
    if (_plan.front().code != RequestCode::MovePawn && _room.pause > 0) return;
    auto choice = std::move(_plan.front());
    _plan.erase(_plan.begin());
    // The same choice could be planned and refused again on every tick, so the computer gives up
    // its turn instead.
    if (auto error = act(choice.code, choice.request)) {
        logWarning("The computer's side was refused: {}", error->message);
        _plan.clear();
        act(RequestCode::EndTurn, {});
    }
}

}

// The returned function keeps the ground between calls. If reading it throws, nothing is kept and
// the next match tries again.
MakeMatchRoom matchRooms(const std::filesystem::path& assets) {
    // Read for the first match: until then the server has better things to do.
    return [assets, ground = std::shared_ptr<const Ground>()](MatchSetup setup, const std::string& state,
                                                              MatchRoom::Send send) mutable {
        if (!ground) ground = std::make_shared<const Ground>(assets);
        return std::make_unique<Room>(ground, std::move(setup), state, std::move(send));
    };
}

}
