#pragma once

#include "engine/base/Type.h"

// What two players send each other during a match.
namespace tindlewick::match {

ENUM(MessageType, std::int32_t, Emote = 0)
ENUM(Emote, std::int32_t, None = 0, EmojiAngry, EmojiInjured, EmojiCool, EmojiOwOEyebrows, EmojiStarstruck, EmojiBigSmile)
ENUM(EmoteCategory, std::int32_t, None = 0, Emoji)

/// Any message, before it is known what it holds.
struct Message {
    MessageType type{};
    FIELDS((type, as("Type")))
};

struct EmoteMessage {
    struct Data {
        Emote emote{};
        FIELDS((emote, as("Emote")))
    };
    MessageType type = MessageType::Emote;
    Data payload;
    FIELDS((type, as("Type")), (payload, as("Payload")))
};

EmoteCategory GetCategory(Emote emote);
std::vector<Emote> AllFor(EmoteCategory category);    ///< in their order

}
