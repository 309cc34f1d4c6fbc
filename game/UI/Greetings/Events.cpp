/*
 * Holds what happens behind several announcing popups: a claim with its progress, a code to copy,
 * links, a way back to the title and a guide in four steps. Most of them only pass a press on. In
 * the guide, the buttons ask StepTabController for a neighbouring step, and the popup follows its
 * OnKeyChange to switch pages. Whether the claim or the guide is done with is kept in the
 * profile's prefs.
 */
#include "game/UI/Greetings/Events.h"

#include "game/Core/Config/GameServerAddress.h"
#include "game/Core/Config/ProjectConfig.h"
#include "game/Core/Scenes/LevelController.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::greetings {

COMPONENT(DozEventPopupController, Component)
COMPONENT(SagaFestivalEventPopupController, Component)
COMPONENT(PublicSaleAnnouncementPopupController, Component)
COMPONENT(RedGemExchangePopupController, Component)
COMPONENT(kit::TabController<StepTabs>, Component)
COMPONENT(StepTabController, kit::TabController<StepTabs>)
COMPONENT(AlphaGuidePopupController, Component)

// ---- gems for a companion
Task<> DozEventPopupController::Start() {
    auto& gems = _profileSubsystem->profile().pointBalance;
    const int needed = _profileSubsystem->dozMaxGemsNeeded();
    // 150 of 200 gems fill 0.75 of the bar, and 250 stop at 1. The lower bound of 1 keeps a need
    // of zero from dividing by zero. The text below shows the count without this limit.
    _gemSlider->MoveTo(std::min(1.f, float(gems.clamped()) / float(std::max(needed, 1))));
    _gemText->setText(
        fmt::format("{} / {}", culture().format(double(gems.clamped()), "N0"), culture().format(needed, "N0")));
    SetActiveSafe(_checkMark, _profileSubsystem->didCatchDozPet());
    const bool hasCalled = _profileSubsystem->prefs().GetBool(profile::CLAIMED_DOZ_PREFS_KEY);
    // Needs both: the companion has come, and he hasn't been claimed yet.
    SetActiveSafe(&_claimButtonLoadable->object(), _profileSubsystem->didCatchDozPet() && !hasCalled);
    co_return;
}

Task<> DozEventPopupController::Claim() {
    co_await scope.join();
    // Held until the coroutine ends, so a second press during a claim stops at the next line.
    auto claiming = _claiming.take();
    if (!claiming) co_return;
    _claimButtonLoadable->StartLoad(false);
    // Kept for later, because the loading has to end after a failure as well as after a success.
    std::exception_ptr failure;
    try {
        co_await _profileSubsystem->prefs().SetBool(profile::CLAIMED_DOZ_PREFS_KEY, true);
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (!failure) co_await WaitFor::Seconds(_afterClaimDelay);
    _claimButtonLoadable->EndLoad(false, true);
    if (failure) {
        logFailure(failure);
        // Leaves before the toast and before Yes, so the popup stays open after a failure.
        co_return player::playerMessages().ShowErrorMessage(failure);
    }
    player::playerMessages().ShowToast(_claimToastText.GetValue());
    co_await WaitFor::Seconds(_beforeClaimCloseDelay);
    find<popups::Popup>()->Yes();
}

// ---- elsewhere
void SagaFestivalEventPopupController::CopyCode() {
    Application::current().platform().setClipboard(_codeInputField->text());
    player::playerMessages().ShowToast(_copyCodeToastText.GetValue());
}
void SagaFestivalEventPopupController::OpenEmpower() { config::OpenPage(_empowerUrl); }
void PublicSaleAnnouncementPopupController::OpenLink() { config::OpenPage(_entityUrl); }

void RedGemExchangePopupController::Quit() {
    _profileSubsystem->Logout();
    // Comes after Logout, so the title is loaded without the old session.
    scenes::LevelController::Instance()->Load(scenes::Level::Title, true);
}

// ---- the guide
// A popup grows out of nothing, and there nobody can tell where a tab is.
Task<> StepTabController::Start() {
    co_await scope.join();
    while (transform().scale().x <= 0) co_await WaitFor::Frames(1);
    // The base has to be ready before a tab can be chosen.
    co_await TabController::Start();
    ChangeTo(StepTabs::Step1);
}
void StepTabController::ChangeTo(StepTabs tab) {
    MoveToKeyTransform(tab);
    FireChangeKey(tab);
}
void StepTabController::MoveWithIndexModifier(int indexModifier) {
    const int target = int(GetCurrentKey()) + indexModifier;
    // From Step4, which is 3, a step of 1 gives 4 and nothing happens; likewise -1 from Step1.
    if (target >= int(StepTabs::Step1) && target <= int(StepTabs::Step4)) ChangeTo(StepTabs(target));
}

void AlphaGuidePopupController::Created() {
    _tabs->OnKeyChange.add(this, &AlphaGuidePopupController::Show);
    // The tabs wait until the popup has a size, so the first page is set here without them.
    Show(StepTabs::Step1);
}
void AlphaGuidePopupController::Show(StepTabs tab) {
    SetActiveSafe(_nextButton, tab != StepTabs::Step4);
    SetActiveSafe(_previousButton, tab != StepTabs::Step1);
    // Switches all pages and not just two, so it doesn't matter which one was open before.
    for (auto& [step, page] : _containerConfig) SetActiveSafe(page, step == tab);
}
static constexpr auto ALREADY_SEEN_KEY = "ALPHA_GUIDE_ALREADY_SEEN";
Task<> AlphaGuidePopupController::SetAlreadySeen() {
    co_await _profileSubsystem->prefs().SetBool(ALREADY_SEEN_KEY, true);
}
Task<> AlphaGuidePopupController::Greet() {
    // The method is static and has no fields to ask, hence the way through the library.
    const bool isTest = library().single<config::ProjectConfig>().environment() == config::Environment::Testing;
    // Showing the guide doesn't mark it as seen. Until SetAlreadySeen has run, it comes up at the
    // next greeting again.
    if (isTest && !library().single<profile::ProfileSubsystem>().prefs().GetBool(ALREADY_SEEN_KEY))
        co_await ui::UIInstancer::Instance()->ShowPopup(player::PopupType::AlphaGuide);
}
void AlphaGuidePopupController::OpenShop() {
    ui::UIInstancer::Instance()->SpawnMainMenuFunction(ui::MainMenuFunction::Shop).forget();
}
void AlphaGuidePopupController::OpenQuests() {
    ui::UIInstancer::Instance()->SpawnMainMenuFunction(ui::MainMenuFunction::Quests).forget();
}

}
