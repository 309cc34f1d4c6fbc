/*
 * Runs a client's match beside the rules' own and tells where the two part. begin hands over the
 * starting state, hear feeds in the json of each later result, and differenceTo puts both sides
 * into text and compares them. The answers enter through the backend that the listener offers, so
 * the mirror changes by the client's own handling of them. differenceTo needs the match that begin
 * creates.
 */
#include "tools/simulation/Follower.h"

#include "engine/base/Json.h"
#include "game/Core/Match/LocalMatch.h"
#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick::simulation {
namespace {

/// Answers come in when they are told, and nothing goes out.
struct Wire : wire::IBackend {
    Task<> SendMatchState(std::string, wire::RequestCode, wire::MatchRequest) override { co_return; }
    Task<wire::RpcResponse> SendRequest(wire::RpcCode, std::string) override { co_return {}; }
};
// The pin is kept after it is offered, because hear pushes the answers straight into this backend.
struct Listener : communication::Communicator {
    Pin<Wire> backend = Create<Wire>();
    void Setup() override { offer(backend); }
};

// Both player and activePlayer become the side whose turn it is, so the client watches from the
// seat of whoever begins. Pawns go over as wire records; ghosts are not handed over, though
// differenceTo compares them too.
match::MatchContext contextOf(const rules::MatchState& state, int turnTime) {
    match::MatchContext context;
    context.phase = state.phase;
    context.layout = *state.layout;
    context.player = context.activePlayer = state.currentPlayer;
    context.turnTime = turnTime;
    context.stamina = state.staminaPoints;
    context.placements = state.placings;
    for (auto& [side, player] : state.players) {
        context.armories.set(side, *player.armory);
        context.pickingSlots.set(side, player.pickingSlots);
    }
    for (auto& pawn : state.pawns) context.pawns.push_back(pawn->ToPawn());
    return context;
}

/// All that a match is judged by, and that both sides of it know.
std::string told(const std::string& name, const wire::GameplayPawn& pawn, bool isGhost) {
    auto text = fmt::format("{} {} at {}, {} hitpoints, range {}{}", name, pawn.id.text(), pawn.coordinates.ToString(),
                            pawn.hitpoints, pawn.range, pawn.inactive ? ", inactive" : "");
    for (auto& effect : pawn.statusEffects) text += toJson(effect);
    if (!isGhost)
        for (auto& skill : pawn.skillStates) text += toJson(skill);
    return text;
}

}

// Members are destroyed from the last to the first, so the application, declared first, outlives
// the match and the listener.
struct Follower::Client {
    Application application;
    Pin<Listener> listener;
    Pin<match::Match> match;

    template <class T> T& single() { return library().single<T>(); }
};

// library() takes no argument, so the application has to be entered before it is used; each public
// method therefore starts with the same line.
Follower::Follower() : _client(std::make_unique<Client>()) {
    Entered here(&_client->application);
    _client->application.log().setSink([](const LogLine&) {});
    library().setSource(std::make_shared<FolderSource>("assets"));
    _client->single<communication::CommunicationSubsystem>().Setup();
    _client->single<config::ConfigSubsystem>().Setup();
    _client->single<commands::CommandsSubsystem>().Setup();
    _client->single<match::MatchSubsystem>().Setup();
    _client->listener = Create<Listener>();
    _client->listener->Setup();
}
// The pins are cleared by hand because here ends with this body, before the members are destroyed.
// Left to them, the match and the listener would be released with the application no longer
// entered.
Follower::~Follower() {
    Entered here(&_client->application);
    _client->single<match::MatchSubsystem>().DisposeMatch();
    _client->match = nullptr, _client->listener = nullptr;
}

// One Follower can take one match after another: the earlier one is disposed of before the next is
// created.
void Follower::begin(const rules::MatchState& state) {
    Entered here(&_client->application);
    auto& matches = _client->single<match::MatchSubsystem>();
    matches.DisposeMatch();
    _client->match = Create<match::Match>(match::MatchType::AI, "followed", match::Profiles(),
                                          _client->single<match::MatchFactory>());
    _client->match->SetCommunicator(*_client->listener);
    matches.Run(_client->match);
    _client->match->Initialize(contextOf(state, _client->single<config::ConfigSubsystem>().gameplay().timePerTurn));
    _client->match->Start();
}

// The client gets only the json and the code of each response, so a value that is lost on the way
// to json can show up as a difference later.
void Follower::hear(const rules::FuncResult& result) {
    Entered here(&_client->application);
    std::vector<wire::ApiResponse> answers;
    for (auto& response : result.responses) answers.push_back({.data = response.json(), .dataType = response.code()});
    for (auto& answer : answers) _client->listener->backend->OnMatchStateResponse(answer);
    _client->application.step(0.01);    // a new phase is shown a frame after it was told
}

std::string Follower::differenceTo(const rules::MatchState& state) const {
    Entered here(&_client->application);
    auto& match = *_client->match;
    auto& mirror = match.state();
    std::string difference;
    // Keeps the first mismatch and ignores the rest. The rules' value comes first here and the
    // mirror's second, but the message turns them round: 8 pawns against 7 reads "the mirror has 7
    // pawns, not 8 pawns".
    auto compare = [&](const std::string& ours, const std::string& theirs) {
        if (difference.empty() && ours != theirs) difference = fmt::format("the mirror has {}, not {}", theirs, ours);
    };
    // Pawns are matched by index, so the same ones in another order differ too. Unequal counts
    // fill difference and keep the loop from starting, and so mirrored[i] stays in range.
    auto comparePawns = [&](auto& own, auto mirrored, bool isGhost) {
        compare(fmt::format("{} pawns", own.size()), fmt::format("{} pawns", mirrored.size()));
        for (std::size_t i = 0; i < own.size() && difference.empty(); ++i) {
            auto pawn = own[i]->ToPawn(), seen = match::recordOf(*mirrored[i]);
            // A skill at its full cooldown of 3 in the rules may stand at 2 in the mirror: the
            // mirror's copy is overwritten with ours and passes. Another gap, such as 3 against 1,
            // stays, and told shows it unless the pawn is a ghost.
            for (std::size_t j = 0; j < pawn.skillStates.size() && j < seen.skillStates.size(); ++j)
                if (auto &ours = pawn.skillStates[j], &theirs = seen.skillStates[j];
                    ours.cooldown == ours.maxCooldown && theirs.cooldown == ours.cooldown - 1)
                    theirs = ours;
            compare(told(pawn.name, pawn, isGhost), told(seen.name, seen, isGhost));
        }
    };
    comparePawns(state.pawns, mirror.Pawns(), false);
    comparePawns(state.ghosts, mirror.Ghosts(), true);

    auto obstacles = mirror.Obstacles();
    compare(fmt::format("{} obstacles", state.obstacles.size()), fmt::format("{} obstacles", obstacles.size()));
    // The comparison of counts guards the index: with unequal sizes difference is already set, and
    // nothing is read.
    for (std::size_t i = 0; i < obstacles.size() && difference.empty(); ++i)
        compare(toJson(state.obstacles[i]),
                toJson(board::Obstacle{obstacles[i].id, obstacles[i].coordinates, obstacles[i].behaviours}));
    auto points = mirror.CapturePoints();
    for (std::size_t i = 0; i < points.size(); ++i)
        compare(toJson(state.capturePoints[i]),
                toJson(board::CapturePoint{points[i].id, points[i].zone, points[i].capturedBy}));
    for (auto& [side, player] : state.players)
        compare(toJson(player.pickingSlots), toJson(mirror.GetPickingSlots(side)));

    // All four values go into one text, so a mismatch in one shows the others with it.
    auto turn = [](wire::Player player, wire::MatchPhase phase, int stamina, int placings) {
        return fmt::format("player {} in phase {} with stamina {} and {} placings", int(player), int(phase), stamina,
                           placings);
    };
    compare(turn(state.currentPlayer, state.phase, state.staminaPoints, state.placings),
            turn(mirror.ActivePlayer(), match.phase(), mirror.stamina, match.placements()));
    return difference;
}

}
