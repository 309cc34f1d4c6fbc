#pragma once

#include "engine/widgets/Text.h"
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Assets/AssetsSubsystem.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/UI/Loading/Loadable.h"
#include "game/UI/Popups/Popup.h"
#include "game/UI/Shared/Animations.h"

namespace tindlewick::mainmenu {

/// Looks for a ranked opponent, gives the search up again, and tells how long it has taken.
class SearchMatchController : public Component {
public:
    Task<> StartSearch();
    Task<> CancelSearch();

private:
    void Created() override;
    Task<> Start() override;
    void HandleSearchTick(float seconds);
    void ShowButtons();
    void ShowCost();
    Task<> SearchWithValidArmy();

    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<assets::AssetsSubsystem> _assetsSubsystem;
    Ref<Text> _timer, _costText;
    Ref<OpacityGroup> _timerCanvas;
    Ref<Button> _searchButton, _cancelSearchButton;
    shared::AnimationSettings _timerFadeAnimation;
    LocalizedString _unableToCancelSearchErrorMessage;
    FIELDS(_armorySubsystem, _matchSubsystem, _assetsSubsystem, _timer, _costText, _timerCanvas, _searchButton,
           _cancelSearchButton, _timerFadeAnimation, _unableToCancelSearchErrorMessage)
    OPERATIONS(StartSearch, CancelSearch)
};

/// Offers a match without stakes against the computer.
class StartTrainingPopup : public Component {
public:
    Task<> StartPracticeMatch();

private:
    Asset<match::MatchSubsystem> _matchSubsystem;
    Ref<loading::Loadable> _practiceLoadable;
    Ref<OpacityGroup> _canvasGroup;
    FIELDS(_matchSubsystem, _practiceLoadable, _canvasGroup)
    OPERATIONS(StartPracticeMatch)
};

/// Asks before a match is given up. Who gave up a moment ago has to wait.
class SurrenderPopupController : public Component {
public:
    void Init(UtcTime now, std::optional<UtcTime> nextSurrenderTime);
    void Surrender() { find<popups::Popup>()->Yes(); }

private:
    Task<> Start() override;
    void Update() override;
    void ShowCountdown();

    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<Button> _surrenderButton;
    Ref<Text> _surrenderButtonText, _bodyText;
    LocalizedString _localizedSurrenderInCooldownText;
    FIELDS(_communicationSubsystem, _profileSubsystem, _surrenderButton, _surrenderButtonText, _bodyText,
           _localizedSurrenderInCooldownText)
    OPERATIONS(Surrender)
    std::chrono::seconds _countdown{0};
    float _timer = 0;
    LocalizedString _surrenderText;
};

}
