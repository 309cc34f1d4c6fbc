/*
 * Finds the player's texts by building a table key from an enum member's name, at times with a
 * prefix or suffix. A missing key yields "", and on that the fallbacks rest: errors end at a
 * general text, and quests try a shared one. Notifications and match results have no fallback, so
 * a missing entry there gives an empty text.
 */
#include "game/Core/Communication/MessageTexts.h"

#include "engine/base/Enums.h"
#include "engine/base/Replace.h"

namespace tindlewick::config {

DATA_ASSET(GameErrorMessageLocalizationConfig, SingleAsset)
DATA_ASSET(NakamaErrorMessageLocalizationConfig, SingleAsset)
DATA_ASSET(NotificationLocalizationConfig, SingleAsset)
DATA_ASSET(QuestLocalizationConfig, SingleAsset)
DATA_ASSET(MatchResultModifierLocalizationConfig, SingleAsset)

namespace {

// "" for a key that the table lacks.
std::string text(std::string_view table, std::string_view key) {
    return localization::LocalizationSettings::Instance().Translate<std::string>(table, std::string(key));
}

std::string questText(wire::QuestGroup group, const char* part) {
    const std::string name(nameOf(group));
    // The group's full name goes first, then the name without its interval. For a group called
    // XDaily and the part Title, that is XDailyTitle, then XTitle.
    auto found = text("Quests", name + part);
    for (std::string_view interval : {"Daily", "Weekly"})
        if (found.empty() && name.ends_with(interval))
            found = text("Quests", name.substr(0, name.size() - interval.size()) + part);
    return found;
}

// "This offer is gone" is the text ThisOfferIsGone.
std::string keyOf(std::string_view sentence) {
    std::string key;
    bool isFirst = true;
    // Letters are kept, and the first of each word is raised. Other characters end a word and
    // vanish, but an apostrophe doesn't end it: "You can't pay 2 coins" gives YouCantPayCoins.
    for (char c : sentence) {
        if (std::isalpha(static_cast<unsigned char>(c)))
            key += std::exchange(isFirst, false) ? char(std::toupper(static_cast<unsigned char>(c))) : c;
        else if (c != '\'') isFirst = true;
    }
    return key;
}

}

std::string GameErrorMessageLocalizationConfig::GetMessage(wire::ErrorCode errorCode,
                                                           const std::string& message) const {
    // A refusal without a code of its own says in English what it means.
    auto found = errorCode == wire::ErrorCode::Generic ? text("Refusals", keyOf(message))
                                                       : text("GameErrors", nameOf(errorCode));
    // An unlisted text falls back to the message as it came, and the general text appears only if
    // that is empty too.
    if (found.empty()) found = message;
    return found.empty() ? text("ServerErrors", "Unknown") : found;
}

std::string NakamaErrorMessageLocalizationConfig::GetMessage(wire::NakamaErrors errorCode) const {
    auto found = text("ServerErrors", nameOf(errorCode));
    return found.empty() ? text("ServerErrors", nameOf(wire::NakamaErrors::Unknown)) : found;
}

std::string NotificationLocalizationConfig::GetMessage(wire::NotificationType notificationType,
                                                       wire::TransactionStatus status) const {
    // Any status other than the three tested below counts as finished.
    const char* state = "Finished";
    if (status == wire::TransactionStatus::Started || status == wire::TransactionStatus::InProgress) state = "Running";
    if (status == wire::TransactionStatus::Error) state = "Error";
    return text("Notifications", fmt::format("{}{}", nameOf(notificationType), state));
}

std::string QuestLocalizationConfig::GetTitle(wire::QuestGroup questGroup) const {
    return questText(questGroup, "Title");
}

std::string QuestLocalizationConfig::GetDescription(wire::QuestGroup questGroup, int maxCompletion) const {
    // A count of 1 first tries a singular text. If there is none, or for other counts, the general
    // description serves.
    auto description = maxCompletion == 1 ? questText(questGroup, "DescriptionOne") : "";
    if (description.empty()) description = questText(questGroup, "Description");
    // With a maxCompletion of 3, each placeholder becomes "3". A text without one stays as it is,
    // so a singular text may leave the number out.
    replaceAll(description, _completionPlaceholder, std::to_string(maxCompletion));
    return description;
}

std::string MatchResultModifierLocalizationConfig::GetMatchAction(wire::MatchActionType type) const {
    return text("MatchResult", fmt::format("Action{}", nameOf(type)));
}
std::string MatchResultModifierLocalizationConfig::GetMatchScoreModifier(wire::MatchScoreModifierType type) const {
    return text("MatchResult", fmt::format("Modifier{}", nameOf(type)));
}

}
