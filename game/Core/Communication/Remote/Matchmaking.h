#pragma once

#include "game/Core/Communication/Remote/NakamaFeature.h"

namespace tindlewick::communication {

/// The game server's matchmaker and its matches. A search gives a ticket; the match itself comes as an event of the
/// backend. What happens in a match travels by the match channel.
class Match : public NakamaFeature {
public:
    using NakamaFeature::NakamaFeature;

    Task<std::string> Search(int broadening);    ///< ranked
    Task<std::string> StartChallenge(std::string opponentId);
    Task<std::string> StartTraining();
    Task<> CancelSearch(std::string ticket) { return backend().socket().RemoveMatchmaker(std::move(ticket)); }

    Task<net::MatchInfo> Create() { return backend().socket().CreateMatch(); }
    Task<net::MatchInfo> Join(std::string matchId) { return backend().socket().JoinMatch(std::move(matchId)); }
    Task<> Leave(std::string matchId) { return backend().socket().LeaveMatch(std::move(matchId)); }
    Task<> Debug(std::string matchId, std::string payload);    ///< travels as a JSON text

private:
    Task<std::string> AddTicket(net::TextMap texts, Map<std::string, double> numbers = {});
};

}
