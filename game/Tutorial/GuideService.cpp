/*
 * Plays lessons about the turn on the shared layer: one explains a framed part until its text is
 * read, the other leads through two presses of the turn button. Both set the kind of hand first,
 * then frame the element, wait, and hide the hand again. ShowTurn() only fetches the turn part of
 * the match display and passes it to Show().
 */
#include "game/Tutorial/GuideService.h"

#include "engine/base/Waits.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/HUD/HeadUpDisplay.h"

namespace tindlewick::tutorial {

DATA_ASSET(GuideService, SingleAsset)

static Task<> frame(TutorialOverlay& overlay, const Rect& element, CutoutStyle style, bool moves) {
    // A hole has to exist before it can slide or jump, so the first call opens one whatever moves
    // says.
    if (!overlay.IsCutoutVisible()) return overlay.ShowCutout(element, style);
    return moves ? overlay.MoveCutout(element, style) : overlay.TeleportCutout(element, style);
}

Task<> GuideService::ShowTurn(Ref<Rect> guideTarget, Speech speech, vec2 guideOffset, bool hideAfter) {
    return Show(_matchSubsystem->gameplay().HUD.as<hud::HeadUpDisplay>()->turn().find<Rect>(), guideTarget,
                std::move(speech), guideOffset, hideAfter);
}

Task<> GuideService::Show(Ref<Rect> framed, Ref<Rect> guideTarget, Speech speech, vec2 guideOffset, bool hideAfter) {
    const Ref<Tutorial> layer = ui::UIInstancer::Instance()->Tutorial();
    auto& guide = layer->Guide();
    auto& overlay = layer->Overlay();
    co_await All({guide.ChangeType(GuideType::Show, true), guide.MoveTo(guideTarget, guideOffset, 0.f)});
    co_await All({overlay.IsVisible() ? Task<>() : overlay.Show(), frame(overlay, *framed, {}, false)});
    co_await guide.Show();
    co_await guide.ShowPopover(std::move(speech));
    // Without hideAfter the dimming and its hole stay, so that ClickEndTurn() can slide the hole
    // on from there.
    co_await All({guide.Hide(), hideAfter ? overlay.Hide() : Task<>()});
}

Task<> GuideService::ClickEndTurn(Speech speech, bool moveCutout) {
    const Ref<Tutorial> layer = ui::UIInstancer::Instance()->Tutorial();
    const Ref<Rect> button = _matchSubsystem->gameplay().HUD.as<hud::HeadUpDisplay>()->turn().button().find<Rect>();
    auto& guide = layer->Guide();
    auto& overlay = layer->Overlay();
    auto& blocker = layer->ClickBlocker();
    blocker.SetActive(true);
    blocker.ClickThroughMode = ClickThrough::First;
    blocker.Allow({&button->object()});
    // The wait begins before the hand and the frame come in, so a press during their entrance is
    // kept.
    const auto first = blocker.WaitForClickOn({&button->object()});    // who is quick needs no words
    co_await guide.ChangeType(GuideType::Click);
    co_await All({overlay.IsVisible() ? Task<>() : overlay.Show(),
                  frame(overlay, *button, {.pixelsPerUnit = 2.5f}, moveCutout), guide.PointAt(button, speech.position),
                  guide.Show()});
    if (!first.IsFinished()) co_await guide.ShowPopover(std::move(speech));
    co_await first;
    // The button gets a frame to react to the first press before it is framed in its new size.
    co_await WaitFor::Frames(1);
    // Armed, it is larger.
    overlay.MoveCutout(*button, {.pixelsPerUnit = 2.5f, .padding = {0.15f, 0.075f, 0, 0.075f}}).forget();
    co_await blocker.WaitForClickOn({&button->object()});
    co_await WaitFor::Frames(1);
    overlay.HideCutout(0.f).forget();
    blocker.Disallow({&button->object()});
    co_await All({guide.Hide(), overlay.Hide()});
}

}
