#pragma once

#include "engine/widgets/Bar.h"
#include "engine/widgets/InputField.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Popups/Popup.h"
#include "game/Kit/TabController.h"

// Popups that announce something. Each component is beside the Popup of its template.
namespace tindlewick::greetings {

/// Gems that were collected for a companion, who comes when there are enough.
class DozEventPopupController : public Component {
public:
    Task<> Claim();

private:
    Task<> Start() override;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<Bar> _gemSlider;
    Ref<Text> _gemText;
    Ref<SceneObject> _checkMark;
    Ref<loading::Loadable> _claimButtonLoadable;
    LocalizedString _claimToastText;
    float _afterClaimDelay = 0.5f, _beforeClaimCloseDelay = 0.1f;
    FIELDS(_profileSubsystem, _gemSlider, _gemText, _checkMark, _claimButtonLoadable, _claimToastText, _afterClaimDelay,
           _beforeClaimCloseDelay)
    OPERATIONS(Claim)
    Busy _claiming;
};

/// A code for an event elsewhere, and the way there.
class SagaFestivalEventPopupController : public Component {
public:
    void CopyCode();
    void OpenEmpower();

private:
    Ref<InputField> _codeInputField;
    std::string _empowerUrl;
    LocalizedString _copyCodeToastText;
    FIELDS(_codeInputField, _empowerUrl, _copyCodeToastText)
    OPERATIONS(CopyCode, OpenEmpower)
};

/// News that lead to a page.
class PublicSaleAnnouncementPopupController : public Component {
public:
    void OpenLink();

private:
    std::string _entityUrl;
    FIELDS(_entityUrl)
    OPERATIONS(OpenLink)
};

/// What can only be done from the title.
class RedGemExchangePopupController : public Component {
public:
    void Quit();

private:
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    FIELDS(_profileSubsystem)
    OPERATIONS(Quit)
};

ENUM(StepTabs, std::int32_t, Step1 = 0, Step2, Step3, Step4)
class StepTabController : public kit::TabController<StepTabs> {
public:
    void ChangeTo(StepTabs tab) override;
    void MoveWithIndexModifier(int indexModifier);    ///< past either end it stays

private:
    Task<> Start() override;
};

/// An introduction of four pages for players of a test.
class AlphaGuidePopupController : public Component {
public:
    static Task<> Greet();    ///< shows it to a player of a test who hasn't seen it
    Task<> SetAlreadySeen();
    void OpenShop();
    void OpenQuests();
    void Next() { _tabs->MoveWithIndexModifier(1); }
    void Previous() { _tabs->MoveWithIndexModifier(-1); }

private:
    void Created() override;
    void Show(StepTabs tab);
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<StepTabController> _tabs;
    Ref<SceneObject> _nextButton, _previousButton;
    Map<StepTabs, Ref<SceneObject>> _containerConfig;
    FIELDS(_profileSubsystem, _tabs, _nextButton, _previousButton, _containerConfig)
    OPERATIONS(SetAlreadySeen, OpenShop, OpenQuests, Next, Previous)
};

}
