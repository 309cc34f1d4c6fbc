#pragma once

#include "engine/base/Clock.h"

#include <string_view>

namespace tindlewick {

/// Values that several areas share.
struct Constants {
    static constexpr int MIN_CLAIM_COIN_AMOUNT = 10;
    static constexpr int RANKING_ITEM_BORDERS_AROUND_PLAYER = 2;    // ranks shown above and below one's own
    static constexpr float BACKGROUND_FADE_OUT_DURATION = 0.5f;     // of music, in seconds
    static constexpr float BACKGROUND_FADE_IN_DURATION = 5;
    static constexpr UtcTime UNIX_TIME{};
    static constexpr int QUALITY_MAX_VALUE = 255;
    static constexpr int QUALITY_MERGE_MULTIPLIER = 110;

    static constexpr std::string_view REFLINK_PREFIX = "/ref?referrer=";
    static constexpr std::string_view TELEGRAM_SHARE_TEMPLATE = "https://t.me/share/url?url={URL}&text={TEXT}";
    static constexpr std::string_view TWITTER_SHARE_TEMPLATE = "https://twitter.com/intent/tweet?text={TEXT}&url={URL}";
    static constexpr std::string_view HERO_LEVEL_TEXT_TEMPLATE = "Lv. <color=#ffbb29>{LEVEL}</color>";
    static constexpr std::string_view POLICY_ACCEPTED_KEY = "policy_accepted";    // in the device prefs
};

}
