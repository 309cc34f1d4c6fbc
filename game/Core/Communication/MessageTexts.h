#pragma once

#include "engine/localization/LocalizationSettings.h"
#include "protocol/MatchRecords.h"
#include "protocol/Notifications.h"
#include "protocol/Quests.h"

// What a player reads for a code or a kind: tables in assets/Texts whose keys are the members' names.
namespace tindlewick::config {

/// The codes with which the game server refuses a call, and the client's own failures.
class GameErrorMessageLocalizationConfig : public SingleAsset {
public:
    std::string GetMessage(wire::ErrorCode errorCode, const std::string& message) const;    ///< else the message itself
};

/// Why a sign-in failed.
class NakamaErrorMessageLocalizationConfig : public SingleAsset {
public:
    std::string GetMessage(wire::NakamaErrors errorCode) const;
};

class NotificationLocalizationConfig : public SingleAsset {
public:
    std::string GetMessage(wire::NotificationType notificationType, wire::TransactionStatus status) const;
};

/// Daily and weekly quests share the texts of their kind, unless they have their own.
class QuestLocalizationConfig : public SingleAsset {
public:
    std::string GetTitle(wire::QuestGroup questGroup) const;
    std::string GetDescription(wire::QuestGroup questGroup, int maxCompletion) const;

private:
    std::string _completionPlaceholder = "[COMP]";
    FIELDS(_completionPlaceholder)
};

class MatchResultModifierLocalizationConfig : public SingleAsset {
public:
    std::string GetMatchAction(wire::MatchActionType type) const;
    std::string GetMatchScoreModifier(wire::MatchScoreModifierType type) const;
};

}
