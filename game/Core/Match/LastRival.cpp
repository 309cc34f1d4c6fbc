/*
 * Keeps a note in the preferences about the last ranked opponent. Remember writes it from the
 * result and the mirror of a finished match, and Of reads it back for a user. Remains supplies the
 * judgement whether the winner came through narrowly.
 */
#include "game/Core/Match/LastRival.h"

#include "engine/base/Json.h"
#include "game/Core/Match/SquadPower.h"

namespace tindlewick::match {

// Without a commander among the pawns of this side, both hit point values stay 0, and areFew then
// refuses a KingSlayed ending.
Remains Remains::Of(Match& match, wire::Player player) {
    Remains left;
    for (auto& pawn : match.state().Pawns()) {
        if (pawn->player != player) continue;
        if (pawn->type != wire::PawnType::Commander) ++left.heroes;
        else left.hitpoints = pawn->attributes.hitpoints(), left.maxHitpoints = pawn->attributes.maxHitpoints();
    }
    return left;
}

bool Remains::areFew(wire::MatchResultReason reason) const {
    constexpr float few = 0.2f;    // of the commander's life
    using enum wire::MatchResultReason;
    // The limit itself counts as few: of 100 hit points 20 are few and 21 are not. The reason
    // decides which of the two measures applies.
    return (reason == KingSlayed && hitpoints > 0 && float(hitpoints) <= few * float(maxHitpoints))
           || (reason == LastKnightKilled && heroes == 1);
}

static std::string noteOf(const std::string& userId) { return "last_rival_" + userId; }

std::optional<LastRival> LastRival::Of(const std::string& userId) {
    // No note and one that can't be read both come back as no rival.
    const auto note = Application::current().prefs().text(noteOf(userId));
    if (note.empty()) return {};
    try {
        return fromJson<LastRival>(note);
    } catch (const JsonError&) { return {}; }    // somebody has written into the file
}

void LastRival::Remember(Match& match, const wire::MatchResultResponse& result) {
    const auto winner = result.winningPlayer;
    auto& [own, rival] = match.profiles();
    // On this way out an earlier note stays as it was.
    if (match.type() != MatchType::Online || match.mode() != GameMode::Ranked || rival.userName.empty()
        || winner == wire::Player::None)
        return;
    // The remains are the winner's, whichever side that is, so wasClose also tells of a narrow win
    // of the player's own.
    const LastRival last{rival.userName, winner != match.player(), Remains::Of(match, winner).areFew(result.reason),
                         ArmyPower(match, match.player())};
    Application::current().prefs().setText(noteOf(own.userId), toJson(last));
}

}
