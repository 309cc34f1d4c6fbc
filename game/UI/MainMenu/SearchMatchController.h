#pragma once

#include "engine/widgets/Text.h"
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

    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<assets::AssetsSubsystem> _assetsSubsystem;
    Ref<Text> _timer, _costText;
    Ref<OpacityGroup> _timerCanvas;
    Ref<Button> _searchButton, _cancelSearchButton;
    shared::AnimationSettings _timerFadeAnimation;
    LocalizedString _unableToCancelSearchErrorMessage;
    FIELDS(_matchSubsystem, _assetsSubsystem, _timer, _costText, _timerCanvas, _searchButton, _cancelSearchButton,
           _timerFadeAnimation, _unableToCancelSearchErrorMessage)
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

}
