/*
 * Plays matches in a MatchRoom from outside, through joining, leaving, requests and ticks, and
 * judges it by its messages, its result and its saved text. The callback given to the room files
 * each message under its receivers in told. known() asks to resume and builds a MatchState from
 * the answer, from which the tests choose their next request. A room must be opened before anybody
 * can join, and begin() does both and signals ready. The refusal tests compare the saved text
 * before and after a request, and some first change that text by hand to get the position they
 * need.
 */
#include "server/rooms/Rooms.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "rules/LegalActions.h"
#include "rules/RulesMatch.h"

#include <gmock/gmock.h>

namespace tindlewick::server {
namespace {

using rules::MatchState, rules::PawnState;
using wire::ErrorCode, wire::MatchPhase, wire::Player, wire::RequestCode, wire::ResponseCode;

// Gives twelve pawns, three of each of four types, as the JSON text a setup holds for an armory.
// The ids are drawn from the caller's generator, so two calls in a row give different pawns while
// a fixed seed repeats them in the next run.
std::string army(Random& random, int hitpoints = 400) {
    using enum wire::PawnType;
    using Skill = wire::SkillType;
    std::vector<wire::GameplayPawn> army;
    for (auto [type, skill] :
         {std::pair(Knight, Skill::Charge), {Archer, Skill::HighShot}, {Mage, Skill::Fireball}, {Cleric, Skill::Curse}})
        for (int i = 0; i < 3; ++i)
            army.push_back({.id = Guid::random(random),
                            .type = type,
                            .range = 4,
                            .maxRange = 4,
                            .hitpoints = hitpoints,
                            .maxHitpoints = hitpoints,
                            .attack = 40,
                            .defense = 45,
                            .accuracy = 1,
                            .skills = {skill}});
    return toJson(army);
}

/// Two seats, of which the second may be the computer's, and what each was told.
struct RoomTest : testing::Test {
    // The static keeps one factory for the whole run, so matchRooms is called once and the tests
    // share what it returns.
    static MakeMatchRoom make() {
        static auto rooms = matchRooms(ASSETS_FOLDER);
        return rooms;
    }
    // The fixed seed makes ids and random choices the same in each run, so a failure can be
    // repeated.
    Random random{7};
    MatchSetup setup{"match", "ranked", 5, {.userId = "ann", .name = "Ann"}, {.userId = "ben", .name = "Ben"}};
    std::unique_ptr<MatchRoom> room;
    // Messages in the order they were sent. One without a receiver is for everybody and is filed
    // under all three names, the stranger's too. Reading with told[name] makes an empty entry,
    // which matters where told.size() is checked.
    std::map<std::string, std::vector<RoomMessage>> told;

    // Starts a new match when state is empty and goes on with a saved one otherwise. Both armories
    // are drawn while a's is still "[]", so opening again keeps the pawns. A test with armies of
    // its own must set both, since setting only b's would be overwritten. What was told before is
    // kept.
    void open(const std::string& state = {}) {
        if (setup.a.armory == "[]") setup.a.armory = army(random), setup.b.armory = army(random);
        room = make()(setup, state, [this](RoomMessage message) {
            for (auto* name : {"ann", "ben", "stranger"})
                if (message.receiver.empty() || message.receiver == name) told[name].push_back(message);
        });
    }
    // Replaces a room that is already there, so a test can call it again for a new match. Both
    // signal ready, after which the first turn begins.
    void begin() {
        open();
        for (auto* name : {"ann", "ben"}) {
            room->join(name);
            room->receive(name, int(RequestCode::SignalReady), "{}");
        }
    }
    void ask(const std::string& who, RequestCode code, const wire::MatchRequest& request = {}) {
        room->receive(who, int(code), toText(request));
    }
    // The tests take a code below zero as a refusal and one above as an answer; 0 means that
    // nothing was heard.
    std::int64_t lastTold(const std::string& who) { return told[who].empty() ? 0 : told[who].back().opCode; }
    // Relies on the room answering within receive(), so that the answer is the last entry. It also
    // lengthens told[who], so counts of messages must be taken before or after it, not across it.
    template <class R> R resume(const std::string& who) {
        ask(who, RequestCode::Resume);
        return fromJson<R>(told[who].back().payload);
    }

    /// The match as somebody knows it who has just come back.
    MatchState known(const std::string& who) {
        auto all = resume<wire::MatchResumeResponse>(who);
        // Only what the answer holds is filled in; the other fields keep their defaults. So
        // whatever is worked out from this state rests on what a player is told.
        MatchState state{.currentPlayer = all.activePlayer,
                         .phase = all.phase,
                         .obstacles = all.layout.obstacles,
                         .capturePoints = all.layout.capturePoints,
                         .staminaPoints = all.stamina,
                         .placings = all.summonings};
        state.layout = all.layout;
        // The result of find() is used unchecked, so the answer must hold picking slots for both
        // players in whatever phase it is asked for.
        state.players.set(Player::A, {.armory = all.armoryA, .pickingSlots = *all.pickingSlots.find(Player::A)});
        state.players.set(Player::B, {.armory = all.armoryB, .pickingSlots = *all.pickingSlots.find(Player::B)});
        for (auto& pawn : all.pawns) state.pawns.emplace_back(PawnState::From(pawn));
        // The answer keeps the ghosts of each side apart, while the state has them in one list.
        for (auto* ghosts : {&all.ghostsA, &all.ghostsB})
            for (auto& ghost : *ghosts) state.ghosts.emplace_back(PawnState::From(ghost));
        return state;
    }
};

TEST_F(RoomTest, NobodyComesToABoardTwiceInARow) {
    for (int match = 0; match < 12; ++match) {
        ++setup.seed;
        open();
        EXPECT_EQ(std::ranges::count(setup.lastBoards, room->board()), 0);
        // The right side is built before the assignment, so lastBoards[0] is still the board of
        // the match before. After boards X and then Y the list is Y, X, and the next match must
        // avoid both.
        setup.lastBoards = {room->board(), setup.lastBoards.empty() ? "" : setup.lastBoards[0]};
    }
}

TEST_F(RoomTest, TwoPlayersPlayAWholeMatchFromWhatTheyAreTold) {
    begin();
    EXPECT_EQ(told["ann"][0].opCode, int(ResponseCode::MatchStart));
    EXPECT_EQ(fromJson<wire::MatchStartResponse>(told["ben"][0].payload).player, Player::B);
    EXPECT_EQ(lastTold("ben"), int(ResponseCode::TurnChanged)) << "both are ready";

    auto gameplay =
        fromJson<wire::GetGameplayConfigurationResponse>(readFile(ASSETS_FOLDER "/Configuration/Gameplay.json"));
    // Has the same configuration file the assets hold, so that legalActions judges by the numbers
    // the game is played with.
    rules::Rules rules{gameplay, random};
    // The limit only keeps a match that doesn't end from running on; the check for a result after
    // the loop then fails.
    for (int i = 0; i < 5000 && !room->result(); ++i) {
        // Ann's knowledge is used for Ben's turns as well, so what she is told must be enough to
        // find a legal action for either side.
        auto state = known("ann");
        std::string who = state.currentPlayer == Player::A ? "ann" : "ben";
        auto actions = legalActions(rules, state);
        auto fights = std::ranges::find_if(actions, [](auto& action) {
            return action.code == RequestCode::AttackPawn || action.code == RequestCode::ExecSkill;
        });
        // A fight is taken whenever there is one, so that pawns fall and the match comes to an
        // end. Otherwise the draw is used as an index, which needs a list that isn't empty and an
        // upper bound that is itself never drawn.
        auto& action = fights != actions.end() ? *fights : actions[std::size_t(random.range(0, int(actions.size())))];
        ask(who, action.code, action.request(state));
        // legalActions offered this action, so a refusal here means that the rules and the room
        // disagree.
        ASSERT_GT(lastTold(who), 0) << told[who].back().payload;
        // This happens at i = 0, 97, 194 and so on. Both players join after each action, not just
        // after a restart, so joining again must not disturb the match.
        if (i % 97 == 0) open(room->save());    // the server was started again
        room->join("ann");
        room->join("ben");
    }
    ASSERT_TRUE(room->result());
    auto result = fromJson<wire::MatchResultResponse>(*room->result());
    // Compared as numbers: a reason that stands after TurnsWithoutFight in the enum fails.
    EXPECT_LE(int(result.reason), int(wire::MatchResultReason::TurnsWithoutFight));
    // Attack has to be the first entry of countsA in the text, as the search includes the opening
    // brace.
    EXPECT_NE(room->result()->find(R"("countsA":{"Attack":)"), std::string::npos) << *room->result();
}

TEST_F(RoomTest, RefusesWhoeverHasNoSayAndChangesNothing) {
    begin();
    auto state = known("ann");
    std::string active = state.currentPlayer == Player::A ? "ann" : "ben", other = active == "ann" ? "ben" : "ann";
    // Taken once for all cases, as none of them may change the match. A trace left by one would
    // show in those after it too.
    auto before = room->save();
    struct Case {
        std::string who;
        std::int64_t code;
        std::string payload;
        ErrorCode refusal;
    };
    // A pawn the active player does own, so the payloads with it are not refused for an unknown id
    // but for naming it twice or for coming in the wrong phase.
    auto pawn = state.player(state.currentPlayer).armory->front().id.text();
    for (auto& [who, code, payload, refusal] :
         std::vector<Case>{{"stranger", 5, "{}", ErrorCode::NoUser},
                           {other, 2, "{}", ErrorCode::NotYourTurn},
                           {active, 13, "[", ErrorCode::Generic},
                           {active, 13, R"({"id":7})", ErrorCode::Generic},
                           {active, 13, R"({"id":"00000000-0000-0000-0000-000000000000"})", ErrorCode::Generic},
                           {active, 15, fmt::format(R"({{"ids":["{0}","{0}"]}})", pawn), ErrorCode::Generic},
                           {active, 3, fmt::format(R"({{"mover":"{}","steps":[]}})", pawn), ErrorCode::NotYourTurn},
                           {active, 0, "{}", ErrorCode::NotYourTurn},
                           {active, -7, "{}", ErrorCode::NotYourTurn}}) {
        told.clear();
        room->receive(who, code, payload);
        ASSERT_EQ(told[who].size(), 1u) << code << payload;
        EXPECT_EQ(told[who][0].opCode, int(refusal)) << code << payload;
        EXPECT_EQ(room->save(), before) << code << payload;
    }
}

// ---- what is refused ----------------------------------------------------------------------------------------------
/// A room's saved match, to be changed by hand and opened again.
struct Saved {
    // Everything but the match stays raw JSON, so it goes back into the text without being
    // interpreted. room must be declared before match, because match is read out of it when the
    // object is built.
    Map<std::string, RawJson> room;
    rules::RunningMatch match;
    explicit Saved(const std::string& text)
        : room(fromJson<Map<std::string, RawJson>>(text)),
          match(fromJson<rules::RunningMatch>(room.find("match")->text)) {}
    // The match is put back into its entry first; without that the text would still hold the match
    // as it was saved.
    std::string text() {
        room.find("match")->text = toJson(match);
        return toJson(room);
    }
};

struct RefusalTest : RoomTest {
    // Whose turn it is and who waits. goTo() sets both, and they are out of date as soon as the
    // turn passes on.
    std::string active, other;

    // Starts a new match and ends turn after turn until the phase is reached, so nobody has
    // picked, placed or moved anything by request. active is set in the body before the loop's
    // last clause ends that player's turn. If the match is over first, it returns without having
    // reached the phase.
    void goTo(MatchPhase phase) {
        for (begin(); !room->result(); ask(active, RequestCode::EndTurn)) {
            auto state = known("ann");
            active = state.currentPlayer == Player::A ? "ann" : "ben", other = active == "ann" ? "ben" : "ann";
            if (state.phase == phase) return;
        }
    }
    void expectRefusal(const std::string& who, RequestCode code, const std::string& payload, ErrorCode refusal) {
        // Cuts the payload after 200 characters, since some of them hold thousands of ids or
        // steps.
        auto what = fmt::format("{} asks {} {:.200}", who, int(code), payload);
        auto before = room->save();
        // Forgets what was said before, so that the single message expected below can only be the
        // answer to this request.
        told.clear();
        room->receive(who, int(code), payload);
        ASSERT_EQ(told[who].size(), 1u) << what;
        EXPECT_EQ(told[who][0].opCode, int(refusal)) << what << " " << told[who][0].payload;
        // This counts names and not messages. The sender has an entry by now in any case, so a
        // second one belongs to somebody else who was told something.
        EXPECT_EQ(told.size(), 1u) << what << ": nobody else hears of it";
        // Compared inside EXPECT_TRUE, so a failure prints the short description and not two whole
        // saved matches.
        EXPECT_TRUE(room->save() == before) << what << " leaves a trace";
    }
};

// Every message, in every phase, from whoever has no say in it.
TEST_F(RefusalTest, EveryMessageHasItsPlace) {
    using enum RequestCode;
    // Whatever isn't for picking or placing counts as belonging to the playing phase, numbers
    // without a name included.
    auto isOf = [](MatchPhase phase, RequestCode code) {
        if (code == Pick || code == Unpick || code == MultiPick) return phase == MatchPhase::Picking;
        if (code == PlaceGhost || code == RemoveGhost || code == MultiPlaceGhost) return phase == MatchPhase::Placing;
        return phase == MatchPhase::Playing;
    };
    // Out of their phase, these are refused with AlreadySelectedFormation and the others with
    // NotYourTurn. In the picking phase, for example, PlaceGhost gets the former and MovePawn the
    // latter.
    auto isPreparing = [](RequestCode code) {
        return code == Pick || code == Unpick || code == MultiPick || code == PlaceGhost || code == RemoveGhost
               || code == MultiPlaceGhost;
    };
    auto sweep = [&](MatchPhase phase) {
        // Goes by number, so it also sends codes whether or not RequestCode has a name for them.
        for (int code = -1; code <= 17; ++code) {
            auto request = RequestCode(code);
            expectRefusal("stranger", request, "{}", ErrorCode::NoUser);
            // These count for their sender at any time.
            if (request == SignalReady || request == Resume || request == GetMatchInfo || request == Surrender
                || request == PreviewAttack)
                continue;
            expectRefusal(other, request, "{}", ErrorCode::NotYourTurn);
            // Before the match begins nobody has the turn, so active is refused just like other.
            // Later, EndTurn is left out for active because it would be obeyed: the turn would
            // pass on, and active and other would be the wrong way round for the rest of the
            // sweep.
            if (phase == MatchPhase::Preparation) expectRefusal(active, request, "{}", ErrorCode::NotYourTurn);
            else if (request != EndTurn && !isOf(phase, request))
                expectRefusal(active, request, "{}",
                              isPreparing(request) ? ErrorCode::AlreadySelectedFormation : ErrorCode::NotYourTurn);
        }
    };
    // Opened without begin(), because two players who are ready would leave the preparation phase
    // at once. goTo() isn't used here either, so active and other are set by hand.
    open();
    active = "ann", other = "ben";
    for (auto* name : {"ann", "ben"}) room->join(name);
    sweep(MatchPhase::Preparation);
    for (auto phase : {MatchPhase::Picking, MatchPhase::Placing, MatchPhase::Playing}) {
        goTo(phase);
        sweep(phase);
    }
}

TEST_F(RefusalTest, WhatIsWrongWithAChoiceIsToldByItsCode) {
    using enum RequestCode;
    // The turn and the phase are right for each request below, so only its content can be the
    // reason for the refusal.
    goTo(MatchPhase::Picking);
    auto state = known("ann");
    auto own = state.player(state.currentPlayer).armory->front().id.text();
    auto foreign = state.player(wire::Opponent(state.currentPlayer)).armory->front().id.text();
    auto id = [](const std::string& id) { return fmt::format(R"({{"id":"{}"}})", id); };
    // Repeats one id count times, so a list of two already names a pawn twice.
    auto ids = [](int count, const std::string& id) {
        return fmt::format(R"({{"ids":["{}"]}})", fmt::join(std::vector(std::size_t(count), id), R"(",")"));
    };
    // Unpick fails with a pawn of one's own because it hasn't been picked. The JSON that has the
    // wrong shape gets the same code as a wrong id.
    for (auto& [code, payload] : std::vector<std::pair<RequestCode, std::string>>{{Pick, id(foreign)},
                                                                                  {Pick, id(Guid().text())},
                                                                                  {Pick, R"({"id":[]})"},
                                                                                  {Pick, "7"},
                                                                                  {Unpick, id(own)},
                                                                                  {MultiPick, ids(2, own)},
                                                                                  {MultiPick, ids(10'000, own)},
                                                                                  {MultiPick, R"({"ids":{}})"}})
        expectRefusal(active, code, payload, ErrorCode::Generic);

    goTo(MatchPhase::Placing);
    // goTo() has begun another match, so the state must be read again. slots refers into it, so
    // state may not be replaced after this.
    state = known("ann");
    auto& slots = state.player(state.currentPlayer).pickingSlots;
    // A's cases use row 1 and B's row 13. Most of them keep to it and are wrong in one other
    // thing, such as column -1, an unknown id or a ghost named twice.
    int home = state.currentPlayer == Player::A ? 1 : 13;
    auto place = [&](int slot, int row, int column) {
        return wire::PlaceGhostRequest{slots[std::size_t(slot)].id, {row, column}};
    };
    wire::MultiPlaceGhostRequest five;
    // Five different slots on five different squares, so the refusal can't come from a repetition.
    // The player needs at least five picking slots here.
    for (int i = 0; i < 5; ++i) five.placements.push_back(place(i, home, i));
    // The last case takes back a ghost that this test never placed.
    for (auto& [code, payload] : std::vector<std::pair<RequestCode, std::string>>{
             {PlaceGhost, toText(place(0, 7, 6))},
             {PlaceGhost, toText(place(0, home, -1))},
             {PlaceGhost, toText(place(0, INT32_MIN, INT32_MAX))},
             {PlaceGhost, toText(wire::PlaceGhostRequest{Guid::random(random), {home, 3}})},
             {MultiPlaceGhost, toText(wire::MultiPlaceGhostRequest{{place(0, home, 3), place(0, home, 3)}})},
             {MultiPlaceGhost, toText(five)},
             {RemoveGhost, id(slots[0].id.text())}})
        expectRefusal(active, code, payload, ErrorCode::InvalidFormation);
}

TEST_F(RefusalTest, WhatIsWrongWithAnActionIsToldByItsCode) {
    using enum RequestCode;
    goTo(MatchPhase::Playing);
    // The position is arranged in the saved text and opened as a new room, since playing up to it
    // would take many turns. Changes to state count only once text() has written them out.
    Saved saved(room->save());
    auto& state = saved.match.state;
    auto seen = known("ann");
    auto side = seen.currentPlayer;
    // Finds the nth pawn of a player, from 0 and without the commander. nth goes down only for
    // pawns that pass the checks before it: with nth = 1 the first such pawn leaves 0 and the
    // second is taken. The list is the one Ann was told, but the reference is to the pawn in the
    // saved match, so changing it changes what is opened.
    auto of = [&](Player player, std::size_t nth) -> PawnState& {
        for (auto& pawn : seen.pawns)
            if (pawn->player() == player && !pawn->isCommander() && nth-- == 0) return *state.pawn(pawn->id);
        throw std::logic_error("no such pawn");
    };
    auto &actor = of(side, 0), &sleeper = of(side, 1), &tired = of(side, 2), &dead = of(side, 3),
         &foe = of(wire::Opponent(side), 0);
    // sleeper stands next to actor, so that a step from {7, 3} to {6, 3} leads onto an occupied
    // square. A step to {8, 4} would be diagonal.
    actor.coordinates = {7, 3}, sleeper.coordinates = {6, 3}, tired.coordinates = {8, 5};
    sleeper.statusEffects = {{Guid::random(random), wire::StatusEffectType::Sleep, 2, 2, false, false}};
    // With the cooldown running, this pawn's own skill is refused with AlreadyMoved, while a skill
    // number it doesn't have gets Generic.
    tired.skillStates.at(0).cooldown = 2, tired.skillStates[0].maxCooldown = 3;
    // The ids are copied as text before dead is removed, as its reference must not be used after
    // that.
    auto deadId = dead.id.text(), actorId = actor.id.text(), sleeperId = sleeper.id.text(), tiredId = tired.id.text(),
         foeId = foe.id.text();
    auto tiredSkill = int(tired.skillStates[0].type);
    auto commander = seen.commander(side)->id.text();
    state.remove(dead);
    open(saved.text());
    // The players have to come in again, for this is another room. begin() would start a new match
    // and lose the position.
    for (auto* name : {"ann", "ben"}) room->join(name);

    auto move = [](const std::string& mover, std::string_view steps) {
        return fmt::format(R"({{"mover":"{}","steps":[{}]}})", mover, steps);
    };
    auto step = [](int row, int column) { return fmt::format(R"({{"row":{},"column":{}}})", row, column); };
    auto attack = [](const std::string& attacker, const std::string& target, int type) {
        return fmt::format(R"({{"attacker":"{}","target":"{}","type":{}}})", attacker, target, type);
    };
    auto skill = [&](const std::string& executor, int row, int column, int type) {
        return fmt::format(R"({{"executor":"{}","target":{},"skill":{}}})", executor, step(row, column), type);
    };
    // Goes to and fro between {7, 3}, where actor stands, and {7, 4}, so that each step leads to a
    // neighbouring square while the path gets very long.
    std::string endless;
    for (int i = 0; i < 20'000; ++i) endless += (i ? "," : "") + step(7, 3 + i % 2);

    struct Case {
        RequestCode code;
        std::string payload;
        ErrorCode refusal;
    };
    // Nothing is accepted, so all cases meet the same position. One cause can have several codes:
    // the sleeper gets InvalidMovement for a step but Generic for an attack. One's own commander
    // counts as NoPawn when told to move or attack, and so does a pawn's id under target type 2 or
    // 99.
    for (auto& [code, payload, refusal] :
         std::vector<Case>{{MovePawn, move(Guid::random(random).text(), step(7, 4)), ErrorCode::NoPawn},
                           {MovePawn, move(deadId, step(7, 4)), ErrorCode::NoPawn},
                           {MovePawn, move(commander, step(7, 4)), ErrorCode::NoPawn},
                           {MovePawn, move(foeId, step(7, 4)), ErrorCode::NotYourPawn},
                           {MovePawn, move(sleeperId, step(6, 4)), ErrorCode::InvalidMovement},
                           {MovePawn, move(actorId, ""), ErrorCode::InvalidMovement},
                           {MovePawn, move(actorId, endless), ErrorCode::InvalidMovement},
                           {MovePawn, move(actorId, step(6, 3)), ErrorCode::InvalidMovement},
                           {MovePawn, move(actorId, step(8, 4)), ErrorCode::InvalidMovement},
                           {MovePawn, move(actorId, step(INT32_MAX, INT32_MIN)), ErrorCode::InvalidMovement},
                           {MovePawn, R"({"mover":7})", ErrorCode::Generic},
                           {MovePawn, "", ErrorCode::Generic},
                           {AttackPawn, attack(deadId, foeId, 1), ErrorCode::NoPawn},
                           {AttackPawn, attack(actorId, deadId, 1), ErrorCode::NoPawn},
                           {AttackPawn, attack(actorId, foeId, 2), ErrorCode::NoPawn},
                           {AttackPawn, attack(actorId, foeId, 99), ErrorCode::NoPawn},
                           {AttackPawn, attack(commander, foeId, 1), ErrorCode::NoPawn},
                           {AttackPawn, attack(foeId, actorId, 1), ErrorCode::NotYourPawn},
                           {AttackPawn, attack(actorId, foeId, 1), ErrorCode::NotEnoughRange},
                           {AttackPawn, attack(sleeperId, foeId, 1), ErrorCode::Generic},
                           {ExecSkill, skill(deadId, 7, 4, tiredSkill), ErrorCode::NoPawn},
                           {ExecSkill, skill(foeId, 7, 4, tiredSkill), ErrorCode::NotYourPawn},
                           {ExecSkill, skill(tiredId, 8, 6, tiredSkill), ErrorCode::AlreadyMoved},
                           {ExecSkill, skill(tiredId, 8, 6, 777), ErrorCode::Generic},
                           {ExecSkill, skill(sleeperId, 6, 3, tiredSkill), ErrorCode::Generic},
                           {ExecSkill, skill(actorId, INT32_MIN, INT32_MIN, int(actor.skillStates.at(0).type)),
                            ErrorCode::NotEnoughRange}})
        expectRefusal(active, code, payload, refusal);
}

// Whatever anybody sends in any phase: it is either a legal move or refused, and a refusal leaves no trace.
TEST_F(RoomTest, NonsenseNeverChangesAMatch) {
    begin();
    int refused = 0;
    for (int i = 0; i < 1500 && !room->result(); ++i) {
        auto state = known("ann");
        // Returns a reference into the list, which must not be empty.
        auto pick = [&](auto& list) -> auto& { return list[std::size_t(random.range(0, int(list.size())))]; };
        // Begins with an empty id and one that nobody has. Ids from the armories, the pawns and
        // the obstacles follow, so a request may be right, name the wrong kind of thing or name
        // nothing at all.
        std::vector<Guid> ids{{}, Guid::random(random)};
        for (auto& [side, player] : state.players) ids.push_back(pick(*player.armory).id);
        for (auto& pawn : state.pawns) ids.push_back(pawn->id);
        for (auto& obstacle : state.obstacles) ids.push_back(obstacle.id);
        // A draw of 0 gives the two ends of the integer range, where sums and differences of
        // coordinates would overflow if they were taken before the range is checked.
        auto square = [&] {
            board::BoardCoordinates c{random.range(-1, 16), random.range(-1, 14)};
            return random.range(0, 9) ? c : board::BoardCoordinates{INT32_MIN, INT32_MAX};
        };
        // The id and the square are drawn once and then copied, so a list of two or more names the
        // same ghost twice.
        std::vector<wire::PlaceGhostRequest> places(std::size_t(random.range(0, 6)), {pick(ids), square()});
        // All of these are built in each round, though just one is sent. The last one pairs a
        // random code with an empty request, so it can also reach codes that have no entry of
        // their own.
        const std::pair<RequestCode, wire::MatchRequest> requests[] = {
            {RequestCode::Pick, wire::PickingRequest{pick(ids)}},
            {RequestCode::Unpick, wire::PickingRequest{pick(ids)}},
            {RequestCode::MultiPick,
             wire::MultiPickingRequest{std::vector(std::size_t(random.range(0, 9)), pick(ids))}},
            {RequestCode::PlaceGhost, wire::PlaceGhostRequest{pick(ids), square()}},
            {RequestCode::MultiPlaceGhost, wire::MultiPlaceGhostRequest{places}},
            {RequestCode::RemoveGhost, wire::RemoveGhostRequest{pick(ids)}},
            {RequestCode::MovePawn, wire::MovePawnRequest{pick(ids), {square(), square()}}},
            {RequestCode::AttackPawn, wire::AttackRequest{pick(ids), pick(ids), wire::TargetType(random.range(0, 4))}},
            {RequestCode::ExecSkill, wire::ExecSkillRequest{pick(ids), square(), wire::SkillType(random.range(0, 4))}},
            {RequestCode::PreviewAttack, wire::ExecSkillRequest{pick(ids), square(), wire::SkillType::Fireball}},
            {RequestCode(random.range(-5, 30)), {}}};
        auto& [code, request] = requests[random.range(0, int(std::size(requests)))];
        // The random code may turn out to be a surrender, which would end the match and the test
        // with it.
        if (code == RequestCode::Surrender) continue;
        // Drawn without regard to whose turn it is, so many requests come from the player who has
        // to wait.
        std::string who = random.range(0, 2) ? "ann" : "ben";
        auto before = room->save();
        told.clear();
        ask(who, code, request);
        // Only a refusal has to leave the match as it was; a request that happens to be legal may
        // change it.
        if (!told[who].empty() && lastTold(who) < 0) {
            ++refused;
            ASSERT_EQ(room->save(), before) << int(code) << toText(request) << told[who].back().payload;
        }
        // Moves the match on through its phases. state is from before the request, so if that has
        // just passed the turn on, this comes from the wrong player and is merely refused.
        if (i % 60 == 0) ask(state.currentPlayer == Player::A ? "ann" : "ben", RequestCode::EndTurn);
    }
    // Makes sure that the comparison above was made often enough to mean something.
    EXPECT_GT(refused, 300);
}

TEST_F(RoomTest, TheClockRestsWhileNobodyIsInAndJudgesWhoStaysAway) {
    begin();
    for (auto* name : {"ann", "ben"}) room->leave(name);
    // Had the clock run on, these ticks would have used up the turn, and timer would no longer
    // equal turnTime below.
    for (int i = 0; i < 1000; ++i) room->tick(1);
    room->join("ann");
    auto all = resume<wire::MatchResumeResponse>("ann");
    EXPECT_EQ(all.timer, all.turnTime);
    // Only Ann is back, so the time now counts against Ben, and he must have lost within 121
    // ticks.
    for (int i = 0; i < 121 && !room->result(); ++i) room->tick(1);
    ASSERT_TRUE(room->result());
    auto result = fromJson<wire::MatchResultResponse>(*room->result());
    EXPECT_EQ(result.reason, wire::MatchResultReason::Disconnect);
    EXPECT_EQ(result.winningPlayer, Player::A);
}

TEST_F(RoomTest, WhoNeverComesHasLostAndASurrenderCountsAtAnyTime) {
    open();
    // Ben neither joins nor signals ready, so the match can't begin and the wait for him must end
    // it within 61 ticks.
    room->join("ann");
    for (int i = 0; i < 61; ++i) room->tick(1);
    ASSERT_TRUE(room->result());
    EXPECT_EQ(fromJson<wire::MatchResultResponse>(*room->result()).reason, wire::MatchResultReason::UserNotJoined);

    // The first room is finished, so the second half needs a new one.
    begin();
    // The player who doesn't have the turn gives up, which shows that a surrender needn't wait for
    // it.
    auto waiting = known("ann").currentPlayer == Player::A ? Player::B : Player::A;
    ask(waiting == Player::A ? "ann" : "ben", RequestCode::Surrender);
    ASSERT_TRUE(room->result());
    EXPECT_EQ(fromJson<wire::MatchResultResponse>(*room->result()).winningPlayer, wire::Opponent(waiting));
}

TEST_F(RoomTest, PracticeWaitsForItsPlayer) {
    setup.mode = "training";
    setup.b.isComputer = true;
    begin();
    auto isAnnsTurn = [&] { return known("ann").currentPlayer == Player::A; };
    // The computer may have the first turn, so it gets up to 60 ticks to finish it.
    for (int i = 0; i < 60 && !isAnnsTurn(); ++i) room->tick(1);
    // Ann is in but does nothing; her turn must neither run out nor cost her the match.
    for (int i = 0; i < 600; ++i) room->tick(1);
    EXPECT_TRUE(isAnnsTurn());
    EXPECT_FALSE(room->result());
}

TEST_F(RoomTest, TheComputerPlaysItsTurnsInAPersonsTime) {
    setup.b.isComputer = true;
    // b's army is set as well, because open() leaves both alone once a's is filled.
    setup.a.armory = army(random, 50), setup.b.armory = army(random);    // they fall before their commander burns
    begin();
    int seconds = 0, actions = 0;
    for (; seconds < 3000 && !room->result(); ++seconds) {
        // Only messages from this tick are counted. The one that known() causes further down comes
        // after the count and before the next start.
        auto before = told["ann"].size();
        room->tick(1);
        int now = 0;
        for (auto i = before; i < told["ann"].size(); ++i)
            now += told["ann"][i].opCode == int(ResponseCode::AttackPawn)
                   || told["ann"][i].opCode == int(ResponseCode::MovePawn);
        EXPECT_LE(now, 1) << "an action begins when the last has been seen";
        actions += now;
        // Ann ends her turns at once and never moves or attacks, so the actions counted are the
        // computer's.
        if (!room->result() && known("ann").currentPlayer == Player::A) ask("ann", RequestCode::EndTurn);
    }
    ASSERT_TRUE(room->result());
    EXPECT_EQ(fromJson<wire::MatchResultResponse>(*room->result()).winningPlayer, Player::B);
    EXPECT_GT(actions, 10);
    // Counts the messages whose speaker is "ben", which is the computer's seat.
    const auto shown = std::ranges::count(told["ann"], "ben", &RoomMessage::speaker);
    EXPECT_GT(shown, 0) << "whoever fells heroes shows that he likes it";
    // Fewer than one in twenty seconds: a match of 600 may have at most 29.
    EXPECT_LT(shown, seconds / 20) << "but doesn't chatter";
}

}
}
