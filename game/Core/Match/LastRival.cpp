#include "game/Core/Match/LastRival.h"

#include "engine/base/Json.h"

namespace tindlewick::match {

static std::string noteOf(const std::string& userId) { return "last_rival_" + userId; }

std::optional<LastRival> LastRival::Of(const std::string& userId) {
    const auto note = Application::current().prefs().text(noteOf(userId));
    if (note.empty()) return {};
    try {
        return fromJson<LastRival>(note);
    } catch (const JsonError&) { return {}; }    // somebody has written into the file
}

void LastRival::Remember(Match& match, wire::Player winner) {
    auto& [own, rival] = match.profiles();
    if (match.type() != MatchType::Online || match.mode() != GameMode::Ranked || rival.userName.empty()
        || winner == wire::Player::None)
        return;
    Application::current().prefs().setText(noteOf(own.userId),
                                           toJson(LastRival{rival.userName, winner != match.player()}));
}

}
