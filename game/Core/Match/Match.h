#pragma once

#include "game/Core/Communication/CommunicationSubsystem.h"
#include "game/Core/Match/EventBus.h"
#include "game/Core/Match/MatchContext.h"
#include "game/Core/Match/PlayerInfo.h"
#include "game/Core/Match/ServerState.h"

namespace tindlewick::match {

class MatchFactory;

ENUM(MatchType, std::int32_t, None = 0, Local, Online, Tutorial, AI)

/// The client's view of the one match that runs. Screens and the computer's side ask it for what a side wants to do; it
/// changes only by the answers, which first correct the mirror and are then shown on the board.
class Match : public Object {
public:
    static constexpr const char* LAST_SURRENDER_KEY = "LAST_SURRENDER";    ///< when, in the player's own prefs

    Match(MatchType type, std::string id, Profiles profiles, MatchFactory& tools);

    // ---- what it is now
    const std::string& id() const { return _id; }
    MatchType type() const { return _type; }
    MatchPhase phase() const { return _phase; }
    GameMode mode() const { return _mode; }
    int beginnings() const { return _beginnings; }    ///< also after a lost connection
    const board::Layout& layout() const { return _layout; }
    Player player() const { return _player; }    ///< this client's side
    Player opponent() const { return wire::Opponent(_player); }
    Player activePlayer() const { return _activePlayer; }
    bool isPlayerTurn() const { return _activePlayer == _player; }
    bool isOpponentTurn() const { return _activePlayer == opponent(); }
    bool isInPreparationPhase() const { return _phase == MatchPhase::Preparation; }
    bool isInPickingPhase() const { return _phase == MatchPhase::Picking; }
    bool isInPlacingPhase() const { return _phase == MatchPhase::Placing; }
    bool isInPlayingPhase() const { return _phase == MatchPhase::Playing; }
    int turns() const { return _turns; }
    int turnTime() const { return _turnTime; }    ///< seconds
    int stamina() const { return _stamina; }      ///< as the board shows it; the mirror may be ahead
    int placements() const { return _placements; }
    bool resumed() const { return _resumed; }
    bool started() const { return _started; }
    bool ended() const { return _ended; }
    bool paused() const { return _paused; }    ///< asks for nothing and hears no answers
    const std::optional<wire::MatchResultResponse>& result() const { return _result; }
    const std::optional<wire::Attack>& attackPreview() const { return _attackPreview; }
    float normalizedRemainingEmoteCooldown() const;
    const Profiles& profiles() const { return _profiles; }
    PlayerInfo* GetPlayerInfo(Player player);    ///< none before it is initialized
    EventBus& events() const { return *_events; }
    ServerState& state() { return _state; }

    // ---- its course
    void Initialize(const MatchContext& context);
    void SetLayout(board::Layout layout);
    virtual void Start();    ///< the scene is ready
    virtual void Update();
    Task<> Resume(wire::MatchResumeResponse response);
    void ChangeTurn(const wire::TurnChangedResponse& response);
    virtual void ChangeTurn(MatchPhase phase, Player player, int turnTime, int stamina, int placements);
    virtual Task<> End(wire::MatchResultResponse result, bool force);
    virtual void Dispose();
    void setStamina(int stamina);
    void setPaused(bool paused) { _paused = paused; }
    void setOpponentName(std::string name) { _profiles.opponent.userName = std::move(name); }
    void SetCommunicator(communication::Communicator& communicator);
    void RelayCommands();    ///< tells what the board plays by the match's own events; a communicator brings it along
    Scope course;            ///< ends when the match begins anew from the server's state, and with the match

    // ---- what a side wants. Each ends when the request is on its way; the answer is an event. What makes no sense now
    // is not sent, nor anything while the match has no communicator.
    virtual Task<> SignalReady();
    virtual Task<> Pick(std::vector<Guid> ids);
    virtual Task<> Unpick(Guid id);
    virtual Task<> PlaceGhost(Guid id, BoardCoordinates coordinates);
    virtual Task<> PlaceGhosts(Map<Guid, BoardCoordinates> placements);
    virtual Task<> RemoveGhost(Guid id);
    virtual Task<> Move(Guid mover, board::Path path);
    virtual Task<> Attack(Guid attacker, Guid target, wire::TargetType targetType);
    virtual Task<> Heal(Guid healer, Guid target);
    virtual Task<> ExecSkill(Guid executor, BoardCoordinates target, wire::SkillType skill);
    virtual Task<> Preview(Guid attacker, BoardCoordinates target, wire::SkillType skill);
    virtual Task<> EndTurn();
    Task<> Surrender();
    Task<wire::MatchInfoResponse> GetMatchInfo();    ///< fails when no answer comes
    Task<> SendEmote(Emote emote);

    // ---- the answers
    void HandlePicking(const wire::PickingResponse& response);
    void HandleGhostPlaced(const wire::GhostPlacedResponse& response);
    void HandleMultiGhostPlaced(const wire::MultiGhostPlacedResponse& response);
    void HandleGhostRemoved(const wire::GhostRemovedResponse& response);
    void HandleSummon(const wire::SummonResponse& response);
    void HandleMove(const wire::MovePawnResponse& response);
    void HandleAttack(const wire::AttackResponse& response);    ///< a heal too
    void HandleSkill(const wire::ExecSkillResponse& response);
    void HandleTurnChanged(const wire::TurnChangedResponse& response);
    void HandleTimerUpdate(const wire::TimerUpdateResponse& response);
    void HandleAttackPreview(const wire::AttackPreviewResponse& response);
    Task<> HandleMatchResult(wire::MatchResultResponse response);
    void HandleMatchInfo(const wire::MatchInfoResponse& response);

protected:
    MatchFactory& tools() const { return *_tools; }
    bool isOpen() const { return !_paused && !_ended; }
    void setType(MatchType type) { _type = type; }
    /// None while nobody answers but the match itself.
    communication::Gameplay* channel() const { return _communicator ? &_communicator->gameplay() : nullptr; }

private:
    bool mayAsk() const { return isOpen() && channel(); }
    bool mayPrepare(MatchPhase phase) const { return mayAsk() && !isOpponentTurn() && _phase == phase; }
    Task<> JoinChat();
    Task<> HandleActionPlanned(actions::ActionPtr action);
    Task<> ForeseeAfterWalk(actions::ActionPtr walk);
    void HandleChatMessage(const net::ChannelMessage& message);
    void logResult(std::string_view event) const;
    void logRankChange() const;
    const wire::PlayerMatchResult* resultOf(Player player) const;

    std::string _id;
    MatchType _type;
    Ref<MatchFactory> _tools;
    Profiles _profiles;
    Pin<EventBus> _events = Create<EventBus>();
    ServerState _state;
    Ref<communication::Communicator> _communicator;
    Scope _listening;

    MatchPhase _phase = MatchPhase::Preparation;
    GameMode _mode = GameMode::Ranked;
    board::Layout _layout;
    Player _player = Player::None, _activePlayer = Player::A;
    int _beginnings = 0;
    int _turns = 0, _turnTime = 0, _stamina = 0, _placements = 0;
    bool _resumed = false, _started = false, _ended = false, _paused = false;
    Map<Player, PlayerInfo> _playerInfos;
    std::optional<wire::MatchResultResponse> _result;
    std::optional<wire::Attack> _attackPreview;
    Latest _foreseeing;
    std::optional<Promise<wire::MatchInfoResponse>> _matchInfo;
    std::optional<net::Channel> _chatRoom;
    float _remainingEmoteCooldown = 0;
};

class OnlineMatch : public Match {
public:
    OnlineMatch(std::string id, Profiles profiles, MatchFactory& tools);
};

}
