#pragma once

#include "game/Core/Match/LocalMatchSettings.h"
#include "game/Core/Match/Loot.h"
#include "game/Core/Match/MatchSearch.h"
#include "game/Core/Match/SceneBoard.h"
#include "game/Core/Match/TutorialStateId.h"
#include "game/Core/Match/WayBack.h"
#include "game/Core/Scenes/LevelController.h"

namespace tindlewick::match {

/// The scene of the match as it is now. It owns nothing; ask for it anew after a wait. The match doesn't know what its
/// parts are, only who asks for them does: Ref<Board> board = gameplay().Board.
struct Gameplay {
    struct CameraRefs {
        AnyRef Camera, MovableCamera;
    };
    Ref<match::Match> Match;
    AnyRef Board, Arena;
    CameraRefs Cameras;
    AnyRef CameraController, HUD, Feedbacks;
};

/// The one match that runs, and where all ask who want to begin another, come back to it, or know what it brought.
class MatchSubsystem : public ScriptableObjectSubsystem {
public:
    // ---- searching
    Task<> StartSearch() { return _search->Start(); }
    Task<bool> CancelSearch() { return _search->Cancel(); }    ///< false when the server kept the ticket
    Task<bool> CancelSearch(std::string matchMakingToken) { return _search->Cancel(std::move(matchMakingToken)); }
    /// The ticket, which the caller keeps; "" during a ranked search.
    Task<std::string> StartBattleTowerChallenge(std::string opponentId) {
        return _search->StartChallenge(std::move(opponentId));
    }
    Task<std::string> StartTrainingMatch() { return _search->StartTraining(); }
    bool isSearching() const { return _search->isRunning(); }
    int matchmakingBroadening() const { return _search->broadening(); }

    // ---- the match
    Match* match() const { return _match && _match->alive() ? _match.get() : nullptr; }
    template <class T> T* GetMatch() const { return dynamic_cast<T*>(match()); }
    bool isPlaying() const { return _isPlaying; }    ///< the server has begun an online match
    match::Gameplay gameplay() const;
    Task<> NewOnlineMatch(net::MatchmakerMatched matched);
    // Without profiles the player plays as himself. Local matches are for the caller to initialize.
    Match& NewLocalMatch(std::optional<Profiles> profiles = {});
    Match& NewAIMatch(std::optional<Profiles> profiles = {});
    Match& NewTutorialMatch(std::optional<Profiles> profiles = {});
    /// Any of the three, as a designer prepared it. None for another type.
    Match* NewMatch(const LocalMatchSettings& settings);
    Task<profile::Profile> GetProfile(std::string userId);
    Task<> Join(std::string matchId);    ///< on the server
    void Run(Pin<Match> match);          ///< as the one match; an earlier one must have been disposed of
    void DisposeMatch();
    void Cleanup();    ///< no match, no search

    // ---- coming back to it
    Task<std::string> GetRunningMatch() { return _wayBack->GetRunningMatch(); }    ///< its id, or "" for none
    Task<> ResumeOnlineMatch(std::string matchId, bool viaReconnect);
    Task<bool> IsLost(std::string matchId) { return _wayBack->IsLost(std::move(matchId)); }
    Task<> LeaveLostMatch() { return _wayBack->LeaveLost(); }    ///< to the hub, where the player is told why
    Player lastActivePlayerBeforeReconnect() const { return _wayBack->lastActivePlayer; }
    bool DidReconnect() const;    ///< a moment ago

    // ---- what the last match left behind
    bool matchWon = false, didRankUp = false;
    const std::optional<wire::ReceivedReward>& lastLootDrops() const { return _loot.drops(); }
    void AddLootDrop(const wire::ReceivedReward& lootDrop) { _loot.Add(lootDrop); }
    void SetLootDrop(std::optional<wire::ReceivedReward> lootDrop) { _loot.Set(std::move(lootDrop)); }

    // ---- who takes part in the scene tells it here
    void SetBoard(AnyRef board) { _scene.Board = board; }
    void SetArena(AnyRef arena) { _scene.Arena = arena; }
    void SetCamera(AnyRef camera) { _scene.Cameras.Camera = camera; }
    void SetMovableCamera(AnyRef camera) { _scene.Cameras.MovableCamera = camera; }
    void SetCameraController(AnyRef controller) { _scene.CameraController = controller; }
    void SetHeadUpDisplay(AnyRef hud) { _scene.HUD = hud; }
    void SetFeedbacks(AnyRef feedbacks) { _scene.Feedbacks = feedbacks; }
    SceneBoard* sceneBoard() const { return dynamic_cast<SceneBoard*>(_scene.Board.object()); }

    Event<> OnSearchStarted;
    Event<float> OnSearchTick;    ///< seconds searched, once a second
    Event<> OnSearchPaused, OnSearchContinued, OnSearchBroadening, OnSearchCancelled;
    Event<> OnMatchPreEnd;

    void Setup() override;
    void Update() override;
    void LateUpdate() override;
    void OnApplicationStateChanged(bool paused) override;
    void Dispose() override;

private:
    communication::NakamaCommunicator& nakama() const { return _communicationSubsystem->nakama(); }

    Match& begin(Pin<Match> (MatchFactory::*make)(Profiles), Profiles profiles);
    Match& beginTutorial(const LocalMatchSettings& settings, std::optional<Profiles> profiles);
    Profiles namedProfiles(std::string player, std::string opponent) const;

    Task<> HandleMatchFound(net::MatchmakerMatched matched);
    void HandleMatchStart(const wire::MatchStartResponse& response);
    void HandleMatchPresence(const net::MatchPresenceEvent& event);
    void HandleMatchPreEnd(const wire::MatchResultResponse& /*result*/) { OnMatchPreEnd(); }
    Task<> HandleReconnect();
    Task<> HandleApplicationPause(bool paused);
    Task<> HandleError(wire::ErrorCode code, std::string message);

    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<commands::CommandsSubsystem> _commandsSubsystem;
    Asset<GameplayFlow> _gameplayStateMachine;
    Asset<MatchFactory> _matchFactory;
    Asset<MatchSearch> _search;
    Asset<WayBack> _wayBack;
    std::int32_t _msToCheckForReconnect = 0;
    Asset<LocalMatchSettings> _tutorialMatchSettings;
    FIELDS(_configSubsystem, _communicationSubsystem, _profileSubsystem, _commandsSubsystem, _gameplayStateMachine,
           _matchFactory, _search, _wayBack, _msToCheckForReconnect, _tutorialMatchSettings)

    Pin<Match> _match;
    match::Gameplay _scene;    // its Match stays empty
    Scope _listening, _matchEvents;
    bool _isPlaying = false, _wasSearchingBeforePause = false;
    std::string _ownSession;    // as the match knows it; none until the server has answered
    Loot _loot;
};

}
