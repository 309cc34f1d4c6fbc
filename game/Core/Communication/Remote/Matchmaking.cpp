/*
 * Queues the player for two-player matches, each mode being a matchmaker ticket with its own
 * properties, and sends debug payloads into a match.
 */
#include "game/Core/Communication/Remote/Matchmaking.h"

namespace tindlewick::communication {

Task<std::string> Match::AddTicket(net::TextMap texts, Map<std::string, double> numbers) {
    // The query "*" takes any ticket, and 2, 2 is the least and greatest player count; the mode
    // travels as a property, not as a filter.
    co_return (co_await backend().socket().AddMatchmaker("*", 2, 2, std::move(texts), std::move(numbers))).ticket;
}

Task<std::string> Match::Search(int broadening) {
    return AddTicket({{"mode", "ranked"}}, {{"broadening", double(broadening)}});
}
Task<std::string> Match::StartChallenge(std::string opponentId) {
    return AddTicket({{"mode", "battle-tower"}, {"opponent", std::move(opponentId)}});
}
Task<std::string> Match::StartTraining() { return AddTicket({{"mode", "training"}}); }

Task<> Match::Debug(std::string matchId, std::string payload) {
    return backend().socket().SendMatchState(std::move(matchId), std::int64_t(wire::RequestCode::Debug),
                                             toJson(payload));
}

}
