/*
 * Sorts emotes by their place in the enum: only those declared from EmojiAngry to EmojiBigSmile
 * are emojis, so additions belong between them.
 */
#include "protocol/Emotes.h"

namespace tindlewick::match {

EmoteCategory GetCategory(Emote emote) {
    return emote >= Emote::EmojiAngry && emote <= Emote::EmojiBigSmile ? EmoteCategory::Emoji : EmoteCategory::None;
}

std::vector<Emote> AllFor(EmoteCategory category) {
    std::vector<Emote> all;
    for (auto& one : enumeratorsOf<Emote>().declared)
        if (GetCategory(Emote(one.value)) == category) all.push_back(Emote(one.value));
    return all;
}

}
