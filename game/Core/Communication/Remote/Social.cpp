/*
 * Reads one leaderboard in two requests, one after the other: the best records, then those around
 * the player. Only the records of each answer are kept.
 */
#include "game/Core/Communication/Remote/Social.h"

#include "engine/base/Enums.h"

namespace tindlewick::communication {

Task<LeaderboardResult> Social::GetLeaderboard(wire::Leaderboard leaderboard) {
    constexpr int pageSize = 20;
    std::string id(nameOf(leaderboard));
    // The board is asked for by its enum name in lower case.
    for (auto& c : id) c = char(std::tolower(c));
    auto top = co_await backend().WithSession([this, id](net::SessionRef session) {
        return backend().client().ListLeaderboardRecords(session, id, {session->userId}, pageSize);
    });
    auto around = co_await backend().WithSession([this, id](net::SessionRef session) {
        // The session's own user is the centre, so the board must be read as the logged-in player.
        return backend().client().ListLeaderboardRecordsAroundOwner(session, id, session->userId, pageSize);
    });
    co_return LeaderboardResult{top.records, around.records};
}

}
