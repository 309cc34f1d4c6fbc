/*
 * Shows the skip and settings buttons as the tutorial's state demands, and ends the match once the
 * player has confirmed that he wants to skip. Opened settings hide the content; when they close,
 * the current state goes through the same handler as a real change, so visibility is decided in
 * one place.
 */
#include "game/Tutorial/SkipButton.h"

#include "game/Core/Match/TutorialMatch.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::tutorial {

COMPONENT(SkipButton, hud::MatchWidget)

using match::TutorialStateId;

Task<> SkipButton::Start() {
    co_await scope.join();
    _content->setActive(false);
    _tutorialStateMachine->OnStateChanged.add(this, &SkipButton::HandleStateChanged);
    co_await Until([this] { return gameplay().HUD; });
    auto& display = *gameplay().HUD.as<hud::HeadUpDisplay>();
    display.OnSettingsOpened.add(this, [this] { _content->setActive(false); });
    display.OnSettingsClosed.add(this, [this] {
        const auto state = _tutorialStateMachine->ActiveStateId();
        HandleStateChanged(state, state);
    });
}

void SkipButton::HandleStateChanged(TutorialStateId, TutorialStateId current) {
    using enum TutorialStateId;
    _content->setActive(current == Picking || current == Placing || current == Playing || current == Match);
    _buttons->setActive(current != Picking);
    _middle->setActive(current == Picking);
    _skipButton->object().setActive(current != Match);    // there is nothing left to skip
}

Task<> SkipButton::skip() {
    co_await scope.join();
    auto asking = _asking.take();
    if (!asking) co_return;
    _skipButton->setInteractable(false);
    const auto answer = co_await ui::UIInstancer::Instance()->ShowPopup(player::PopupType::TutorialExit);
    _skipButton->setInteractable(true);
    // Asked for only after the answer, since the match may have ended while the popup was open.
    auto* match = _matchSubsystem->GetMatch<match::TutorialMatch>();
    if (answer != player::PopupResult::Yes || !match || match->ended()) co_return;
    // Has to come before the change of state: on entering, the end state reads this flag for its
    // analytics and its claim.
    match->SetSkipped(true);
    _tutorialStateMachine->Set(TutorialStateId::End);
}

}
