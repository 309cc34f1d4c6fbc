#pragma once

#include "engine/widgets/Text.h"
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Core/Services/AdsSubsystem.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Popups/Popup.h"
#include "game/UI/MainMenu/GameModes.h"

// What is asked before a match begins, and before it is left.
namespace tindlewick::mainmenu {

/// Offers a match without stakes against the computer, and the lessons.
class StartTrainingPopup : public Component {
public:
    Task<> StartPracticeMatch();
    Task<> StartTutorialMatch();

private:
    void Destroyed() override { _search->End().forget(); }

    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Ref<loading::Loadable> _practiceLoadable, _tutorialLoadable;
    Ref<OpacityGroup> _canvasGroup;
    FIELDS(_matchSubsystem, _armorySubsystem, _practiceLoadable, _tutorialLoadable, _canvasGroup)
    OPERATIONS(StartPracticeMatch, StartTutorialMatch)
    Pin<PracticeSearch> _search = Create<PracticeSearch>();
};

/// Stands before a search that an army isn't ready for, and leads to where it can be put in order.
class InvalidArmoryPopup : public Component {
public:
    void OpenArmory();

private:
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    FIELDS(_armorySubsystem)
    OPERATIONS(OpenArmory)
};

/// Asks before a match is given up. Who gave up a moment ago has to wait.
class SurrenderPopupController : public Component {
public:
    /// With the warning when giving up now keeps the player from the next match for a while.
    void Init(UtcTime now, std::optional<UtcTime> nextSurrenderTime, bool includeWarning);
    Task<> Surrender();

private:
    void Update() override;
    void ShowCountdown();

    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<ads::AdsSubsystem> _adsSubsystem;
    Ref<Button> _surrenderButton;
    Ref<Text> _surrenderButtonText, _bodyText;
    Ref<SceneObject> _surrenderWarning, _watchAdContainer;
    LocalizedString _localizedSurrenderInCooldownText;
    FIELDS(_matchSubsystem, _adsSubsystem, _surrenderButton, _surrenderButtonText, _bodyText, _surrenderWarning,
           _watchAdContainer, _localizedSurrenderInCooldownText)
    OPERATIONS(Surrender)
    std::chrono::seconds _countdown{0};
    float _timer = 0;
    LocalizedString _surrenderText;
};

}
