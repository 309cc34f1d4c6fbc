#pragma once

#include "engine/base/MinMax.h"
#include "game/Core/Communication/CommunicationSubsystem.h"
#include "game/Core/Profile/ProfileSubsystem.h"

namespace tindlewick::match {

class MatchSubsystem;

/// Looks for somebody to play against. A ranked search holds a ticket at the server's matchmaker, and gives it back for
/// one that accepts wider pairings from time to time, or while the application is paused. It tells by the events of
/// MatchSubsystem.
class MatchSearch : public SingleAsset {
public:
    void Reset();
    void Tick();    ///< once a frame

    Task<> Start();
    Task<bool> Cancel();    ///< false when the server kept the ticket
    Task<> Pause();
    Task<> Continue();
    bool isRunning() const { return _isRunning; }
    bool hasTicket() const { return !_ticket.empty(); }
    int broadening() const { return _broadening; }

    // Who looks for a rival of the tower, or for practice, keeps the ticket himself; "" during a ranked search.
    Task<std::string> StartChallenge(std::string opponentId);
    Task<std::string> StartTraining();
    Task<bool> Cancel(std::string ticket);

    // A ticket is used up as soon as a match was found for it. The search is over once there is that match.
    void HandleMatchFound();
    void HandleMatchMade() { _isRunning = false; }
    void HandleConnectionLost() { _ticket.clear(); }    ///< with it the server forgot the ticket
    void LogFound(const net::MatchmakerMatched& matched) const;

private:
    communication::Match& matchmaker() const { return _communicationSubsystem->nakama().match(); }
    std::string rank() const;
    float nextInterval() const;
    Task<> PlaceTicket();
    Task<bool> GiveBack(std::string ticket);    ///< false when the server kept it
    Task<> Broaden();

    Asset<MatchSubsystem> _matchSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    MinMax _matchmakingBroadeningInterval{1, 40};    // seconds between two steps
    std::int32_t _maxMatchmakingBroadening = 5;
    FIELDS(_matchSubsystem, _communicationSubsystem, _profileSubsystem, _matchmakingBroadeningInterval,
           _maxMatchmakingBroadening)

    bool _isRunning = false;
    std::string _ticket;    // the ranked one that the matchmaker holds
    int _broadening = 0;
    float _seconds = 0, _sinceStep = 0, _untilStep = 30, _sinceTick = 0;
};

}
