#pragma once

#include "engine/base/MinMax.h"
#include "game/Core/Match/GameplayStateId.h"
#include "game/Core/Match/LocalMatchSettings.h"
#include "game/Core/Match/MatchFactory.h"
#include "game/Core/Match/SceneBoard.h"
#include "game/Core/Match/TutorialStateId.h"
#include "game/Core/Scenes/LevelController.h"

namespace tindlewick {
class Camera;
}
namespace tindlewick::board {
class Board;
}
namespace tindlewick::scenes {
class Arena;
class CameraController;
class MovableCamera;
class Feedbacks;
}
namespace tindlewick::hud {
class HeadUpDisplay;
}

namespace tindlewick::match {

/// The scene of the match as it is now. It owns nothing; ask for it anew after a wait.
struct Gameplay {
    struct CameraRefs {
        Ref<tindlewick::Camera> Camera;
        Ref<scenes::MovableCamera> MovableCamera;
    };
    Ref<match::Match> Match;
    Ref<board::Board> Board;
    Ref<scenes::Arena> Arena;
    CameraRefs Cameras;
    Ref<scenes::CameraController> CameraController;
    Ref<hud::HeadUpDisplay> HUD;
    Ref<scenes::Feedbacks> Feedbacks;
};

/// The one match that runs, and the search for the next. A search holds a ticket at the server's matchmaker, and gives
/// it back for one that accepts wider pairings from time to time, or while the application is paused.
class MatchSubsystem : public ScriptableObjectSubsystem {
public:
    // ---- searching
    Task<> StartSearch();
    Task<bool> CancelSearch();    ///< false when the server kept the ticket
    Task<bool> CancelSearch(std::string matchMakingToken);
    /// The ticket, which the caller keeps; "" during a ranked search.
    Task<std::string> StartBattleTowerChallenge(std::string opponentId);
    Task<std::string> StartTrainingMatch();
    bool isSearching() const { return _isSearching; }
    int matchmakingBroadening() const { return _matchmakingBroadening; }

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
    Task<std::string> GetRunningMatch();    ///< its id, or "" for none
    Task<> ResumeOnlineMatch(std::string matchId, bool viaReconnect);
    Task<bool> IsLost(std::string matchId);    ///< the server knows neither the match nor its result
    Task<> LeaveLostMatch();                   ///< back to the hub, where the player is told why
    Task<profile::Profile> GetProfile(std::string userId);
    void Run(Pin<Match> match);    ///< as the one match; an earlier one must have been disposed of
    void DisposeMatch();
    void Cleanup();    ///< no match, no search
    Player lastActivePlayerBeforeReconnect() const { return _lastActivePlayerBeforeReconnect; }
    bool DidReconnect() const;    ///< a moment ago

    // ---- what the last match left behind
    bool matchWon = false, didRankUp = false;
    const std::optional<wire::ReceivedReward>& lastLootDrops() const { return _lastLootDrops; }
    void AddLootDrop(const wire::ReceivedReward& lootDrop);
    void SetLootDrop(std::optional<wire::ReceivedReward> lootDrop) { _lastLootDrops = std::move(lootDrop); }

    // ---- who takes part in the scene tells it here
    void SetBoard(Ref<board::Board> board, SceneBoard* shown) {
        _scene.Board = board;
        _sceneBoard = shown;
    }
    SceneBoard* sceneBoard() const { return _scene.Board ? _sceneBoard : nullptr; }
    void SetArena(Ref<scenes::Arena> arena) { _scene.Arena = arena; }
    void SetCamera(Ref<tindlewick::Camera> camera) { _scene.Cameras.Camera = camera; }
    void SetMovableCamera(Ref<scenes::MovableCamera> camera) { _scene.Cameras.MovableCamera = camera; }
    void SetCameraController(Ref<scenes::CameraController> controller) { _scene.CameraController = controller; }
    void SetHeadUpDisplay(Ref<hud::HeadUpDisplay> hud) { _scene.HUD = hud; }
    void SetFeedbacks(Ref<scenes::Feedbacks> feedbacks) { _scene.Feedbacks = feedbacks; }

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
    std::string rank() const;

    Task<> TickMatchmakingTimer();
    Task<> BroadenSearch();
    Task<> PauseSearch();
    Task<> ContinueSearch();
    Task<> PlaceTicket();
    Task<bool> GiveBack(std::string ticket);    ///< false when the server kept it
    Task<> HandleMatchFound(net::MatchmakerMatched matched);

    Match& begin(Pin<Match> (MatchFactory::*make)(Profiles), Profiles profiles);
    Match& beginTutorial(const LocalMatchSettings& settings, std::optional<Profiles> profiles);
    Profiles namedProfiles(std::string player, std::string opponent) const;

    void HandleMatchStart(const wire::MatchStartResponse& response);
    Task<wire::MatchResumeResponse> AskForResume(std::string matchId);
    void HandleMatchResume(const wire::MatchResumeResponse& response);
    Task<> HandleReconnect();
    Task<> EnterRunningMatch(std::string matchId);
    void HandleMatchPresence(const net::MatchPresenceEvent& event);
    void HandleMatchPreEnd(const wire::MatchResultResponse& /*result*/) { OnMatchPreEnd(); }
    Task<> HandleApplicationPause(bool paused);
    Task<std::optional<wire::MatchResultResponse>> GetMatchResult(std::string matchId);
    Task<> HandleError(wire::ErrorCode code, std::string message);
    Task<> Resynchronize(std::string matchId, bool viaReconnect);

    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<commands::CommandsSubsystem> _commandsSubsystem;
    Asset<GameplayFlow> _gameplayStateMachine;
    Asset<MatchFactory> _matchFactory;
    MinMax _matchmakingBroadeningInterval{1, 40};    // seconds between two steps
    std::int32_t _maxMatchmakingBroadening = 5;
    std::int32_t _msToCheckForReconnect = 0;
    Asset<LocalMatchSettings> _tutorialMatchSettings;
    FIELDS(_configSubsystem, _communicationSubsystem, _profileSubsystem, _commandsSubsystem, _gameplayStateMachine,
           _matchFactory, _matchmakingBroadeningInterval, _maxMatchmakingBroadening, _msToCheckForReconnect,
           _tutorialMatchSettings)

    Pin<Match> _match;
    match::Gameplay _scene;    // its Match stays empty
    SceneBoard* _sceneBoard = nullptr;
    Scope _listening, _matchEvents;

    bool _isSearching = false, _isPlaying = false, _wasSearchingBeforePause = false;
    std::string _matchMakingToken;    // the ranked ticket that the matchmaker holds
    int _matchmakingBroadening = 0;
    float _matchmakingTimer = 0, _intervalTimer = 0, _nextInterval = 30, _tickTimer = 0;

    std::string _matchId;    // of the online match that was found
    Player _lastActivePlayerBeforeReconnect = Player::None;
    std::optional<Promise<wire::MatchResumeResponse>> _resume;
    Latest _resynchronizing;
    Busy _leaving;
    std::optional<wire::ReceivedReward> _lastLootDrops;
};

}
