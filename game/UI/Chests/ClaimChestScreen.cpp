/*
 * Runs the screen around the chest stage: it uncovers the stage, plays one chest at a time and
 * offers the ways on in between. Init comes first, since it ties the screen to the sequence, whose
 * OnProgress then drives the hint. AnimateChest hides the buttons, lets the sequence play, records
 * what has been seen and hands it to the finds, whose changes refresh the buttons. The canvases
 * switched off at the start stay off until the screen is destroyed.
 */
#include "game/UI/Chests/ClaimChestScreen.h"

#include "engine/scene/Scenes.h"
#include "game/Core/Player/Analytics.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Chests/ClaimChestInput.h"

namespace tindlewick::chests {

COMPONENT(ClaimChestController, mainmenu::ClaimChestController)

using mainmenu::MainMenuFunction;

void ClaimChestController::Init(mainmenu::ClaimChestSequence& sequence) {
    // It has to be a ClaimChestSequenceController: the cast gives null for another kind, and the
    // lines below use the result.
    _sequenceController = dynamic_cast<ClaimChestSequenceController*>(&sequence);
    _sequenceController->Activate();
    _sequenceController->FillScreen();
    _sequenceController->OnProgress.add(this, &ClaimChestController::ShowHint);
    uncoverStage();
    _finds->OnChanged.add(this, &ClaimChestController::ShowButtons);
    _finds->Clear();
    // Activate has set its phase before ShowHint was listening, so the hint is put away by hand.
    _hint->setAlpha(0);
    _hint->setInteractable(false);
    InitChestIcon();
    ShowButtons();
}

// The hub has no picture of its own here: the stage is behind all canvases.
void ClaimChestController::uncoverStage() {
    auto* own = object().findAbove<Canvas>();
    // Climbs from canvas to canvas until there is none above, so that own ends as the outermost
    // one, whose order can be compared with other roots.
    for (auto* above = own; above;
         above = above->object().parent() ? above->object().parent()->findAbove<Canvas>() : nullptr)
        own = above;
    for (auto& scene : Application::current().get<Scenes>().loaded())
        for (auto& root : scene->roots())
            for (auto* canvas : root->findAllBelow<Canvas>(false)) {
                const bool isRoot = !canvas->find<Rect>()->above() && canvas->space() == CanvasSpace::Overlay;
                // Those already off are skipped as well, otherwise Destroyed would switch on what
                // was never visible. Canvases with a higher order than the hub's stay as they are.
                if (!isRoot || !canvas->isEnabled() || canvas == own || canvas->order() > own->order()) continue;
                canvas->setEnabled(false);
                _covered.push_back(canvas);
            }
}
void ClaimChestController::Destroyed() {
    // Puts back just what uncoverStage switched off. A canvas may have gone with its scene by now,
    // hence the check.
    for (auto& canvas : _covered)
        if (canvas) canvas->setEnabled(true);
}

// ---- buttons ------------------------------------------------------------------------------------------------------
void ClaimChestController::ShowButtons() {
    auto& finished = _itemSubsystem->GetChestTransactions().finishedChestTransactions;
    SetActiveSafe(_exitButton, true);
    // One way on is lit.
    _exitButton->find<Image>()->setSprite(finished.empty() && !_finds->IsOffering() ? "Primary" : "Quiet");
    // During an offer both this and the exit are quiet. Without one, this is lit and the exit
    // quiet as long as chests are left. With none left the exit is lit, and this button is hidden
    // below.
    _openNextButton->find<Image>()->setSprite(_finds->IsOffering() ? "Quiet" : "Primary");
    SetActiveSafe(_openNextButton, !finished.empty());
    SetActiveSafe(_buyChestsButton, finished.empty() && ui::UIInstancer::HasMainMenuFunction(MainMenuFunction::Shop));
    int left = 0;
    // Adds up over all finished transactions: two that give 2 and 3 chests show as 5x.
    for (auto& chest : finished) left += chest.GetChests(true);
    _nextButtonChestAmount->setText(Application::current().culture().format(left, "N0") + "x");
}

void ClaimChestController::InitChestIcon() {
    if (auto next = _itemSubsystem->GetNextChest())
        if (auto picture = _itemsConfig->GetAppearance(next->nftType, items::Level::None).image)
            _nextButtonIcon->setSprite(picture);
}

// ---- what a tap does ----------------------------------------------------------------------------------------------
void ClaimChestController::ShowHint() {
    // Runs on each new phase and each revealed card. While Watching, the old text stays in place,
    // so it doesn't change as the hint fades out.
    const auto phase = _sequenceController->phase();
    killTweens(_hint.get());
    _hint->tweenAlpha(phase == Phase::Watching ? 0 : 1, 0.2f);
    _hint->setInteractable(phase != Phase::Watching);
    if (phase == Phase::Watching) return;
    SetActiveSafe(_progress, phase == Phase::Turning);
    _turned->setText(fmt::format("{}/{}", _sequenceController->turned(), _sequenceController->Items().size()));
    _hintText->SetRef(phase == Phase::Opening ? _tapToOpen : _tapToTurn);
}

void ClaimChestController::TurnAll() {
    // The phase is checked here because RevealAll itself doesn't ask for it.
    if (_sequenceController->phase() == Phase::Turning)
        _sequenceController->find<ClaimChestInputController>()->RevealAll().forget();
}

// ---- chests -------------------------------------------------------------------------------------------------------
Task<> ClaimChestController::AnimateNextChest() { return AnimateChest(_itemSubsystem->GetNextChest()); }

Task<> ClaimChestController::AnimateChest(std::optional<wire::PendingChest> chest) {
    co_await scope.join();
    auto playing = _playing.take();
    // A second press during a chest, or no chest left, ends here before any button is touched.
    if (!playing || !chest) co_return;
    _finds->Clear();
    _buttonCanvasGroup->setInteractable(false);
    _buttonCanvasGroup->setTakesPointer(false);
    killTweens(_buttonCanvasGroup.get());
    _buttonCanvasGroup->tweenAlpha(0, _buttonCanvasGroupFadeDuration).ease(_buttonCanvasGroupFadeEase);
    // C++ allows no co_await inside a catch block, so the exception is kept and the message shown
    // after it. Cancelled is passed on instead, and then nothing below runs.
    std::exception_ptr failure;
    try {
        co_await play(*chest);
    } catch (const Cancelled&) { throw; } catch (const std::exception&) {
        failure = std::current_exception();
    }
    if (failure) {
        logFailure(failure);
        co_await ui::UIInstancer::Instance()->SpawnErrorMessage(_claimChestErrorMessage.GetValue());
    }
    // Reached after a failure too, so the player gets the buttons back. The icon is chosen anew,
    // as the next chest may be of another type.
    InitChestIcon();
    ShowButtons();
    _buttonCanvasGroup->setInteractable(true);
    _buttonCanvasGroup->setTakesPointer(true);
    killTweens(_buttonCanvasGroup.get());
    _buttonCanvasGroup->tweenAlpha(1, _buttonCanvasGroupFadeDuration).ease(_buttonCanvasGroupFadeEase);
}

Task<> ClaimChestController::play(wire::PendingChest chest) {
    analytics::LogEvent("open_chest");
    const auto shown = co_await _sequenceController->Animate(chest);
    // Animate returns once the cards are turned, so a chest that fails or is cancelled earlier
    // isn't counted as seen. With 10 items in packages of 5, itemsRead goes from 0 to 5 and the
    // next run starts at the sixth. A dark stage returns nothing and adds 0.
    chest.itemsRead += int(shown.size());
    co_await _itemSubsystem->UpdatePendingChest(chest);
    _finds->Offer(shown);
}

// ---- ways out -----------------------------------------------------------------------------------------------------
// The stage goes first: leaving may bring back the one behind the hub.
void ClaimChestController::leave() {
    _sequenceController->Deactivate();
    ui::UIInstancer::Instance()->LeaveFunction(&object());
}
void ClaimChestController::Exit() { leave(); }

Task<> ClaimChestController::OpenShop() {
    // The hub's function is left before the shop is spawned, with one frame in between.
    leave();
    co_await WaitFor::Frames(1);
    co_await ui::UIInstancer::Instance()->SpawnMainMenuFunction(MainMenuFunction::Shop, {{"tab", "Chests"}});
}

}
