/*
 * Picks the emotes of a computer's side. At most one feeling waits at a time, until the event
 * behind it has been seen. Both clocks run only in pass, which therefore has to be called with all
 * the time that goes by.
 */
#include "server/rooms/Mood.h"

namespace tindlewick::server {

using match::Emote;

// The latest feeling is the one that shows.
void Mood::feel(Emote emote, float after) {
    // What would show within the silence is dropped, not put off: with 5 seconds of it left, a
    // kill seen after 3 is passed over and one seen after 6 is kept.
    if (_silence > after) return;
    _next = emote;
    _wait = after;
}

std::optional<Emote> Mood::pass(float seconds) {
    constexpr float betweenTwo = 25;
    _silence = std::max(0.f, _silence - seconds);
    _wait -= seconds;
    if (!_next || _wait > 0) return {};
    // Counted from the showing, so a feeling that was dropped or replaced doesn't lengthen the
    // silence.
    _silence = betweenTwo;
    return std::exchange(_next, {});
}

void Mood::follow(const rules::MatchState& state, const rules::Response& response, wire::Player own, float seenAfter) {
    const wire::Attack* attack = nullptr;
    if (auto* blow = std::get_if<wire::AttackResponse>(&response.data)) attack = &blow->attack;
    if (auto* skill = std::get_if<wire::ExecSkillResponse>(&response.data); skill && skill->attack)
        attack = &*skill->attack;
    if (attack) {
        int lost = 0, felled = 0;
        for (auto& hit : attack->hits) {
            auto fallen = std::ranges::find_if(state.fallen, [&](auto& pawn) { return pawn->id == hit.target; });
            if (hit.type == wire::HitType::Kill && fallen != state.fallen.end())
                ++((*fallen)->player() == own ? lost : felled);
        }
        // A blow that costs both sides pawns counts as a success.
        if (felled > 1) feel(Emote::EmojiBigSmile, seenAfter);
        else if (felled) feel(Emote::EmojiCool, seenAfter);
        else if (lost > 1) feel(Emote::EmojiStarstruck, seenAfter);    // who can do that is admired
        else if (lost) feel(Emote::EmojiAngry, seenAfter);
    }
    if (auto* turn = std::get_if<wire::TurnChangedResponse>(&response.data))
        for (auto& action : turn->actions)
            if (auto* hit = std::get_if<wire::CommanderHitPayload>(&action.data))
                if (auto* commander = state.commander(own); commander && commander->id == hit->target)
                    feel(Emote::EmojiInjured, seenAfter);
}

}
