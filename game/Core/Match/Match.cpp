/*
 * Runs one match as the client sees it: requests go out through the communicator's channel, and
 * the answers come back as events that the factory's handlers work into the match. Initialize
 * fills both the mirror in _state and the values that the board shows, Start announces the first
 * turn where no answer will, ChangeTurn carries the course on, and End closes it and reports it to
 * analytics. SetCommunicator ties the match to whoever answers, after Dispose has cut the ties to
 * the one before. Pausing or ending the match closes isOpen, which most requests and board answers
 * check first.
 */
#include "game/Core/Match/Match.h"
#include "game/Core/Match/LastRival.h"
#include "game/Core/Match/LocalMatch.h"
#include "game/Core/Match/MatchFactory.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Core/Player/AnalyticsNames.h"

#include "engine/base/Enums.h"
#include "engine/base/Numbers.h"
#include "rules/Functions.h"

#include <cmath>

namespace tindlewick::match {

Match::Match(MatchType type, std::string id, Profiles profiles, MatchFactory& tools)
    : _id(std::move(id)), _type(type), _tools(&tools), _profiles(std::move(profiles)) {}

OnlineMatch::OnlineMatch(std::string id, Profiles profiles, MatchFactory& tools)
    : Match(MatchType::Online, std::move(id), std::move(profiles), tools) {}

PlayerInfo* Match::GetPlayerInfo(Player player) { return _playerInfos.find(player); }

// 1 right after an emote was sent and 0 when the wait is over: 1.5 left of 3 gives 0.5. It needs
// an emoteCooldown above zero.
float Match::normalizedRemainingEmoteCooldown() const { return _remainingEmoteCooldown / tools().emoteCooldown; }

// ---- its course ---------------------------------------------------------------------------------------------------
void Match::Initialize(const MatchContext& context) {
    // Work that hangs on the course belongs to the state before, so it ends before anything of
    // that state is replaced.
    course.end();
    ++_beginnings;
    _phase = context.phase;
    _mode = context.mode;
    _player = context.player;
    _activePlayer = context.activePlayer;
    _turnTime = context.turnTime;
    _placements = context.placements;
    // The shown stamina and the mirror's must begin equal, as later the mirror may run ahead. This
    // call already raises OnStaminaUpdated, while layout and pawns are still the former ones.
    setStamina(context.stamina);
    _state.stamina = context.stamina;
    SetLayout(context.layout);

    _playerInfos.clear();
    for (auto side : {Player::A, Player::B}) {
        auto& profile = side == _player ? _profiles.player : _profiles.opponent;
        auto* tuning = context.GetParameters(side);
        auto parameters = tuning ? std::optional(*tuning) : std::nullopt;
        _playerInfos.set(side, {profile, context.GetCommander(side), context.GetArmory(side), parameters});
        _state.SetPickingSlots(side, context.GetPickingSlots(side));
        // Initialize also runs on a resumed match, so ghosts and pawns are cleared before the
        // context's are added; otherwise those of the earlier beginning would stay among them.
        _state.ClearGhosts(side);
        _state.ClearPawns(side);
        _state.AddPawns(context.GetPawns(side));
        _state.AddGhosts(context.GetGhosts(side));
    }
    // Effects and skills are looked up by pawn id, so this pass has to wait until the pawns of
    // both sides are in the mirror.
    for (auto& pawn : _state.Pawns()) {
        _state.SetStatusEffects(pawn->id, context.GetStatusEffects(pawn->id));
        _state.SetSkillStates(pawn->id, context.GetSkills(pawn->id));
    }
    _state.setActivePlayer(_activePlayer);
    // Nobody waits for the chat. Until the room is there _chatRoom stays empty, and emotes are
    // neither sent nor received.
    if (_type == MatchType::Online) JoinChat().forget();
}

Task<> Match::JoinChat() {
    auto& social = tools().communication->nakama().social();
    _chatRoom = co_await social.JoinChat(_id, net::ChannelType::Room, false, false);
}

void Match::SetLayout(board::Layout layout) {
    _layout = std::move(layout);
    _state.ClearObstacles();
    _state.ClearCapturePoints();
    // Read from _layout, because the parameter has been moved from by now.
    _state.AddCapturePoints(_layout.capturePoints);
    _state.AddObstacles(_layout.obstacles);
}

void Match::Start() {
    events().Gameplay.OnStarted();
    _started = true;
    // A fresh online match hears its first turn from the answers. The others repeat here what
    // Initialize stored; as the phase is the same as before, Match's own ChangeTurn raises
    // OnTurnChanged but not OnPhaseChanged.
    if (_resumed || _type != MatchType::Online) ChangeTurn(_phase, _activePlayer, _turnTime, _stamina, _placements);
}

void Match::Update() {
    _remainingEmoteCooldown = std::max(0.f, _remainingEmoteCooldown - Application::current().deltaTime());
}

Task<> Match::Resume(wire::MatchResumeResponse response) {
    // Start reads this to know that it must announce the turn itself, even online.
    _resumed = true;
    Initialize(MatchContext::From(response));
    if (isInPreparationPhase()) co_await SignalReady();
}

// Listeners get both values, 5 and 3 when two are spent, and are told even when nothing changed.
void Match::setStamina(int stamina) {
    auto previous = std::exchange(_stamina, stamina);
    events().Gameplay.OnStaminaUpdated(previous, stamina);
}

void Match::ChangeTurn(const wire::TurnChangedResponse& response) {
    ChangeTurn(response.phase, response.player, response.time, response.stamina, response.summonings);
}

// The one place where a turn changes. Nothing happens once the match is paused or ended.
// OnStaminaUpdated is raised midway, when _placements and, in a local match, _player still hold
// the old turn's values; whoever needs the whole new turn must listen to OnTurnChanged.
void Match::ChangeTurn(MatchPhase phase, Player player, int turnTime, int stamina, int placements) {
    if (!isOpen()) return;
    auto previous = std::exchange(_phase, phase);
    _activePlayer = player;
    _turnTime = turnTime;
    setStamina(stamina);
    _placements = placements;
    if (_type == MatchType::Local) _player = player;    // two players at one device

    events().Gameplay.OnTurnChanged();
    // From Placing to Playing both events are raised; from one turn of Playing to the next only
    // OnTurnChanged is.
    if (phase == previous) return;
    events().Gameplay.OnPhaseChanged(phase);
    analytics::LogEvent(analytics::EventPhaseChange, {{"from", nameOf(previous)}, {"to", nameOf(phase)}});
}

// The first result runs the whole ending; a later one only replaces _result and is told as an
// update. While paused, a result that isn't forced leaves no trace. _ended is set before the first
// wait, so answers that come during the ending find the match closed.
Task<> Match::End(wire::MatchResultResponse result, bool force) {
    if (_paused && !force) co_return;
    _ended = true;
    bool isUpdate = _result.has_value();
    // Stored before the waits below, during which an update may replace it. OnEnded then still
    // carries the first result, whereas logResult reads the newer one from _result.
    _result = result;
    if (isUpdate) {
        if (result.hasPlayerResults()) events().Gameplay.OnResultUpdated(result);
        if (_type == MatchType::Online) logResult("match_result_updated");
        co_return;
    }

    LastRival::Remember(*this, result);
    co_await WaitFor::Frames(1);
    events().Gameplay.OnPreEnd(result);
    if (wire::NeedsActionAwait(result.reason) && !force) {    // the blow is still to be seen
        // Waits until the queue has played its commands, but no longer than matchResultTimeout:
        // 2.5 becomes a delay of 2500. Without that limit a command that never finishes would hold
        // back the end for good.
        auto played = While([this] { return tools().commands->IsExecuting(); });
        auto limit = Delay(int(tools().matchResultTimeout * 1000));
        co_await Race({IPromise(played), IPromise(limit)});
    }
    events().Gameplay.OnEnded(result);
    if (_type != MatchType::Online) co_return;
    logResult("match_result");
    if (_mode == GameMode::Ranked) logRankChange();
}

// Also called by SetCommunicator, so the match must stay usable afterwards: it leaves the chat,
// stops listening and ends the course, but keeps its state and result.
void Match::Dispose() {
    if (_chatRoom) tools().communication->nakama().social().LeaveChat(_chatRoom->id).forget();
    _chatRoom.reset();
    _listening.end();
    course.end();
}

// ---- what a side wants --------------------------------------------------------------------------------------------
Task<> Match::SignalReady() {
    if (mayAsk()) co_await channel()->SignalReady(_id);
}
Task<> Match::Pick(std::vector<Guid> ids) {
    // mayPrepare refuses when the opponent is active rather than asking for the player's own turn,
    // so a phase in which Player::None is active lets both sides prepare.
    if (mayPrepare(MatchPhase::Picking)) co_await channel()->Pick(_id, std::move(ids));
}
Task<> Match::Unpick(Guid id) {
    if (mayPrepare(MatchPhase::Picking)) co_await channel()->Unpick(_id, id);
}
Task<> Match::PlaceGhost(Guid id, BoardCoordinates coordinates) {
    Map<Guid, BoardCoordinates> placement;
    placement.set(id, coordinates);
    // Goes through the virtual PlaceGhosts, so a subclass that overrides that one also catches
    // single ghosts.
    co_await PlaceGhosts(std::move(placement));
}
Task<> Match::PlaceGhosts(Map<Guid, BoardCoordinates> placements) {
    if (mayPrepare(MatchPhase::Placing)) co_await channel()->PlaceGhosts(_id, std::move(placements));
}
Task<> Match::RemoveGhost(Guid id) {
    if (mayPrepare(MatchPhase::Placing)) co_await channel()->RemoveGhost(_id, id);
}
Task<> Match::Move(Guid mover, board::Path path) {
    // Unlike mayPrepare, mayAsk looks at neither phase nor turn, only at whether the match is open
    // and has a channel.
    if (mayAsk()) co_await channel()->Move(_id, mover, std::move(path.steps));
}
Task<> Match::Attack(Guid attacker, Guid target, wire::TargetType targetType) {
    if (mayAsk()) co_await channel()->Attack(_id, attacker, target, targetType);
}
Task<> Match::Heal(Guid healer, Guid target) {
    // A heal travels as an attack on a pawn, and its answer comes back through HandleAttack.
    if (mayAsk()) co_await channel()->Attack(_id, healer, target, wire::TargetType::Pawn);
}
Task<> Match::ExecSkill(Guid executor, BoardCoordinates target, wire::SkillType skill) {
    if (mayAsk()) co_await channel()->ExecSkill(_id, executor, target, skill);
}
Task<> Match::Preview(Guid attacker, BoardCoordinates target, wire::SkillType skill) {
    if (channel()) co_await channel()->PreviewAttack(_id, attacker, target, skill);
}
Task<> Match::EndTurn() {
    if (!mayAsk()) co_return;
    analytics::LogEvent(analytics::EventEndTurn);
    co_await channel()->EndTurn(_id);
}
Task<> Match::Surrender() {
    if (mayAsk()) co_await channel()->Surrender(_id);
}

// Sends a request and waits for the promise that HandleMatchInfo resolves. There is one promise
// for all who ask at the same time, and a new one only once the last has finished. Its limit
// counts from the first request: whoever joins after 6,000 of the 10,000 has 4,000 left.
Task<wire::MatchInfoResponse> Match::GetMatchInfo() {
    if (!channel()) throw std::runtime_error("nobody could answer");
    if (!_matchInfo || _matchInfo->IsFinished()) {
        constexpr int limit = 10'000;
        auto& answer = _matchInfo.emplace();
        PlanAction([answer] { answer.Reject(std::runtime_error("the match doesn't answer")); }, limit);
    }
    // A copy, because _matchInfo may be given a new promise while this one is still awaited.
    auto answer = *_matchInfo;    // whoever asks meanwhile shares it
    co_await channel()->GetMatchInfo(_id);
    co_return co_await answer;
}

Task<> Match::SendEmote(Emote emote) {
    if (!_chatRoom || emote == Emote::None) co_return;
    EmoteMessage message;
    message.payload.emote = emote;
    // If writing fails, the exception leaves here, so no cooldown starts and nobody is told of an
    // emote that wasn't sent.
    co_await tools().communication->nakama().social().WriteChatMessage(_chatRoom->id, toJson(message));
    _remainingEmoteCooldown = tools().emoteCooldown;
    events().Messages.OnEmoteSent(emote);
    analytics::LogEvent(analytics::EventSendEmote);
}

// ---- the answers --------------------------------------------------------------------------------------------------
void Match::RelayCommands() {
    auto relay = [this](auto& from, auto& to) {
        // The lambda keeps a reference to an event of the match's own bus. _listening ends the
        // relay, so a second communicator doesn't make each command be told twice.
        _listening.atEnd(from.add(this, [&to](auto& command) { to(command); }));
    };
    auto& queue = *tools().commands;
    relay(queue.OnCommandPlanned, events().Commands.OnCommandPlanned);
    relay(queue.OnCommandExecuting, events().Commands.OnCommandExecuting);
    relay(queue.OnCommandExecuted, events().Commands.OnCommandExecuted);
}

void Match::SetCommunicator(communication::Communicator& communicator) {
    if (_communicator == &communicator) return;
    // Ends the listening to the former communicator, or its answers would still be handled. The
    // chat room and the course go with it.
    Dispose();
    _communicator = &communicator;

    auto& actions = events().Actions;
    // A canceled or confirmed plan needs no preview any more. Ending _foreseeing as well keeps a
    // forecast that is still waiting from bringing one back.
    auto forgetPreview = [this](auto&) {
        _attackPreview.reset();
        _foreseeing.end();
    };
    _listening.on(actions.OnPlanned, this, &Match::HandleActionPlanned);
    _listening.atEnd(actions.OnCanceled.add(this, forgetPreview));
    _listening.atEnd(actions.OnConfirmed.add(this, forgetPreview));

    RelayCommands();
    _listening.on(tools().communication->nakama().OnChannelMessage, this, &Match::HandleChatMessage);

    auto& answers = communicator.gameplay();
    _listening.on(answers.OnTimerUpdate, this, &Match::HandleTimerUpdate);
    _listening.on(answers.OnTurnChanged, this, &Match::HandleTurnChanged);
    _listening.on(answers.OnPicking, this, &Match::HandlePicking);
    _listening.on(answers.OnGhostPlaced, this, &Match::HandleGhostPlaced);
    _listening.on(answers.OnMultiGhostPlaced, this, &Match::HandleMultiGhostPlaced);
    _listening.on(answers.OnGhostRemoved, this, &Match::HandleGhostRemoved);
    _listening.on(answers.OnSummon, this, &Match::HandleSummon);
    _listening.on(answers.OnMove, this, &Match::HandleMove);
    _listening.on(answers.OnAttack, this, &Match::HandleAttack);
    _listening.on(answers.OnSkill, this, &Match::HandleSkill);
    _listening.on(answers.OnAttackPreview, this, &Match::HandleAttackPreview);
    _listening.on(answers.OnMatchResult, this, &Match::HandleMatchResult);
    _listening.on(answers.OnMatchInfo, this, &Match::HandleMatchInfo);

    _listening.atEnd(answers.OnRefused.add(this, [this](wire::ErrorCode code, const std::string& message) {
        events().Errors.OnCommunicationError(code, message);
    }));
}

void Match::HandlePicking(const wire::PickingResponse& response) {
    // An answer that arrives while the match is paused or ended is dropped, not kept for later.
    // The same holds for the handlers below, down to HandleTurnChanged.
    if (isOpen()) tools().picking->Handle(response);
}
void Match::HandleGhostPlaced(const wire::GhostPlacedResponse& response) {
    if (isOpen()) tools().ghostPlaced->Handle(response);
}
void Match::HandleMultiGhostPlaced(const wire::MultiGhostPlacedResponse& response) {
    if (isOpen()) tools().ghostPlaced->Handle(response);
}
void Match::HandleGhostRemoved(const wire::GhostRemovedResponse& response) {
    if (isOpen()) tools().ghostRemoved->Handle(response);
}
void Match::HandleSummon(const wire::SummonResponse& response) {
    if (isOpen()) tools().summon->Handle(response);
}
void Match::HandleMove(const wire::MovePawnResponse& response) {
    if (isOpen()) tools().move->Handle(response);
}
void Match::HandleAttack(const wire::AttackResponse& response) {
    if (isOpen()) tools().attack->Handle(response);
}
void Match::HandleSkill(const wire::ExecSkillResponse& response) {
    if (isOpen()) tools().skill->Handle(response);
}
void Match::HandleTimerUpdate(const wire::TimerUpdateResponse& response) {
    if (isOpen()) tools().timerUpdate->Handle(response);
}
void Match::HandleTurnChanged(const wire::TurnChangedResponse& response) {
    if (!isOpen()) return;
    if (auto* own = GetPlayerInfo(_player)) ++own->turns;
    ++_turns;
    tools().turnChange->Handle(response).forget();
}

// Each new plan first drops the old preview. A blow from where the pawn stands is asked of the
// channel, a walk with a blow after it is worked out here, and a plan without a blow is left with
// no preview.
Task<> Match::HandleActionPlanned(actions::ActionPtr action) {
    _attackPreview.reset();
    _foreseeing.end();
    using actions::ActionType;
    auto kind = action->type;
    if (aimOf(action) != action) co_return co_await ForeseeAfterWalk(action);
    if (!action->target || (kind != ActionType::Attack && kind != ActionType::Heal && kind != ActionType::Skill))
        co_return;
    auto* skill = dynamic_cast<actions::SkillAction*>(action.get());
    // The plan names only a field, so the mirror tells which pawn stands there. A plain attack or
    // heal is asked with SkillType::None.
    if (auto pawn = _state.GetPawnAt(action->origin))
        co_await Preview(pawn->id, *action->target, skill ? skill->skill : wire::SkillType::None);
}
// Who answers foretells only what could be done at once.
Task<> Match::ForeseeAfterWalk(actions::ActionPtr walk) {
    auto state = ruledStateOf(*this);
    auto* pawn = state.pawnAt(walk->origin);
    if (!pawn) co_return;
    // The walk is made only in this local state, so that the rules reckon the blow from where the
    // pawn will stand while the mirror keeps it where it is.
    pawn->coordinates = *walk->target;
    const auto aim = aimOf(walk);
    auto* skill = dynamic_cast<actions::SkillAction*>(aim.get());
    const wire::ExecSkillRequest blow{pawn->id, *aim->target, skill ? skill->skill : wire::SkillType::None};
    const auto foreseen =
        rules::PreviewAttack({tools().config->gameplay(), Application::current().random()}, state, blow);
    // The forecast is already reckoned from the state at the time of planning; what follows only
    // decides whether and when it is shown. A newer plan, a cancel or a new beginning ends the
    // scopes joined here.
    co_await course.join();
    co_await _foreseeing.newest();
    co_await WaitFor::Frames(1);    // everybody has heard of the plan
    // Takes the same way as a preview from the channel, so listeners needn't tell them apart. A
    // blow that the rules refuse shows nothing.
    if (foreseen.isOk()) HandleAttackPreview(std::get<wire::AttackPreviewResponse>(foreseen.responses[0].data));
}
void Match::HandleAttackPreview(const wire::AttackPreviewResponse& response) {
    _attackPreview = response.attack;
    events().Gameplay.OnAttackPreview(response.attack);
}

// The response is taken by value, since the work goes on after the event that brought it has
// returned.
Task<> Match::HandleMatchResult(wire::MatchResultResponse response) {
    // One of the match before may come late. A server may tell more of an id than another message does.
    auto& other = response.matchId;
    // Either id may be the longer one: "m7" and "m7.x" belong together, while "m8" is dropped. A
    // result without an id is taken as this match's.
    if (!other.empty() && !_id.starts_with(other) && !other.starts_with(_id)) co_return;
    auto& subsystem = *tools().match;
    auto own = std::ranges::find(response.playerResults, _player, &wire::PlayerMatchResult::player);
    // Loot adds up, so it is emptied first; an updated result would otherwise count the same drop
    // again. The iterator own points into response and must be used before that is moved into End.
    subsystem.SetLootDrop({});
    if (own != response.playerResults.end() && own->lootDrop) subsystem.AddLootDrop(*own->lootDrop);
    co_await End(std::move(response), false);
}
void Match::HandleMatchInfo(const wire::MatchInfoResponse& response) {
    // An answer that nobody asked for finds no promise and is ignored.
    if (_matchInfo) _matchInfo->Resolve(response);
}

void Match::HandleChatMessage(const net::ChannelMessage& message) {
    // The player's own messages are skipped, as SendEmote has already told of them by OnEmoteSent.
    if (!_chatRoom || message.channelId != _chatRoom->id || message.senderId == _chatRoom->self.userId) return;
    guarded([&] {    // the other side may send anything
        // Only the type is read at first; the content is read again as an EmoteMessage once it is
        // known to be one.
        auto type = fromJson<Message>(message.content).type;
        if (type != MessageType::Emote) return logError("Received unknown match message type: {}", nameOf(type));
        events().Messages.OnEmoteReceived(fromJson<EmoteMessage>(message.content).payload.emote);
    });
}

// ---- what is reported of its end ----------------------------------------------------------------------------------
const wire::PlayerMatchResult* Match::resultOf(Player player) const {
    // Needs _result to be set, so the reports may run only after End has stored it.
    auto found = std::ranges::find(_result->playerResults, player, &wire::PlayerMatchResult::player);
    return found == _result->playerResults.end() ? nullptr : &*found;
}

void Match::logResult(std::string_view event) const {
    auto *own = resultOf(_player), *a = resultOf(Player::A), *b = resultOf(Player::B);
    // Without a result for both sides nothing is logged at all.
    if (!own || !a || !b) return;
    auto& result = *_result;
    bool isA = _player == Player::A;
    auto outcome = result.winningPlayer == _player ? "win" : result.winningPlayer == opponent() ? "loss" : "draw";
    std::vector<analytics::Param> params{{"rank", nameOf(_profiles.player.currentRank)},
                                         {"result", outcome},
                                         {"reason", nameOf(result.reason)},
                                         {"star_change", own->starChange}};

    // Multiplies the modifiers of type Reward and rounds to four decimals: 1.23456 becomes 1.2346.
    // A score without any gives 1.
    auto quality = [](const wire::MatchScore& score) {
        float product = 1;
        for (auto& modifier : score.modifiers)
            if (modifier.rewardType == wire::MatchScoreModifierRewardType::Reward) product *= modifier.modifier;
        return std::nearbyint(product * 10000) / 10000;
    };
    auto power = [&](Player side) {
        int sum = 0;
        if (auto* info = _playerInfos.find(side))
            for (auto& pawn : info->armory) sum += pawn.isCore ? pawn.ancientPower : 0;
        return sum;
    };
    auto& server = tools().config->server();
    auto amount = [&](const BigInteger& tokens) {
        return ToFixed(tokens, server.tokenDecimalPlaces, server.tokenDecimalPlacesDisplay);
    };
    BigInteger tokensA, tokensB;
    // If either token amount can't be read, the event still goes out, with the first four
    // parameters alone.
    if (BigInteger::parse(a->tokenIncrease, tokensA) && BigInteger::parse(b->tokenIncrease, tokensB)) {
        float qualityA = quality(result.matchScorePlayerA), qualityB = quality(result.matchScorePlayerB);
        std::vector<analytics::Param> more{
            {"player", isA ? "PlayerA" : "PlayerB"},
            {"playerAp", power(_player)},
            {"playerQuality", isA ? qualityA : qualityB},
            {"playerScoreFinal", isA ? result.playerAScoreFinal : result.playerBScoreFinal},
            {"zelt_total", amount(tokensA + tokensB)},
            {"zelt_player", amount(isA ? tokensA : tokensB)},
            {"zelt_opponent", amount(isA ? tokensB : tokensA)},
            {"zelt_playerA", amount(tokensA)},
            {"quality_playerA", qualityA},
            {"scoreFinal_playerA", result.playerAScoreFinal},
            {"zelt_playerB", amount(tokensB)},
            {"scoreFinal_playerB", result.playerBScoreFinal},
            {"quality_playerB", qualityB},
            {"match_id", _id},
            {"ap_playerA", power(Player::A)},
            {"ap_playerB", power(Player::B)}};
        params.insert(params.end(), more.begin(), more.end());
    }
    analytics::LogEvent(fmt::format("{}_{}", nameOf(_mode), event), params);
}

void Match::logRankChange() const {
    auto* own = resultOf(_player);
    if (!own || !resultOf(wire::Opponent(_player))) return;
    auto& profile = tools().profile->profile();
    // Counts on the profile still holding the stars from before this match, or the change would be
    // added twice.
    int stars = profile.rankingStars + own->starChange;
    for (auto& [rank, information] : tools().config->server().rankInformation) {
        // The first entry whose minStars is reached decides, so this relies on the ranks running
        // from the highest down. With 48 stars and a change of 3, a rank from 80 is passed over
        // and one from 50 is taken; if the profile already has that rank, nothing is logged.
        if (information.minStars > stars) continue;
        if (profile.currentRank < rank) analytics::LogEvent("rank_up", {{analytics::ParameterRank, nameOf(rank)}});
        if (profile.currentRank > rank) analytics::LogEvent("rank_down", {{analytics::ParameterRank, nameOf(rank)}});
        return;
    }
}

}
