/*
 * Plays the opening of a chest and then lists what was in it. HandleChestController sways the
 * closed picture until AnimateTap runs, swaps it for the open one and fires OnChestOpened.
 * OpenChestController listens for that event, turns the things it got in Init into items and hands
 * them to a new AddItemsController, whose closing also closes the panel.
 */
#include "game/Kit/Items/OpenChestController.h"

#include "engine/motion/TransformTweens.h"

namespace tindlewick::items {

COMPONENT(HandleChestController, Component)
COMPONENT(OpenChestController, Component)

// ---- the chest ---------------------------------------------------------------------------------------------------
void HandleChestController::Init(Sprite closed) {
    _isTapped = false;
    _closeChestImage->setSprite(closed);
    SetActiveSafe(&_closeChestImage->object(), true);
    SetActiveSafe(&_openChestImage->object(), false);
    _tapToOpenText->setAlpha(1);
    StartIdle();
}

void HandleChestController::StartIdle() {
    // Init may run again for another chest, and two endless sways would pull at the same picture.
    _idleTween.Kill();
    auto& chest = _closeChestImage->transform();
    chest.setLocalRotation(fromEuler({0, 0, 0}));
    Sequence sway;
    // The pause is part of the loop: with the default values the chest rests for 2 seconds and
    // sways for 0.3, over and over.
    sway.AppendInterval(_idleAnimationDelay);
    sway.Append(shakeRotation(chest, _idleAnimationDuration, {.strength = {0, 0, _idleAnimationRotationOffset}}));
    sway.loops(-1).target(this);
    _idleTween = sway;
}

// It crouches and trembles before it springs open.
Task<> HandleChestController::AnimateTap() {
    co_await scope.join();
    // The flag is set in the same step as it is read, so a second tap during the animation ends
    // here. Init clears it.
    if (std::exchange(_isTapped, true)) co_return;
    _idleTween.Kill();
    _onChestOpening();
    _tapToOpenText->tweenAlpha(0, 0.3f);
    auto& chest = _closeChestImage->transform();
    const auto scale = chest.localScale();
    // With a wiggle speed of 0.21 the vibrato is int(4.76), thus 4.
    shakeRotation(chest, _tapAnimationDuration,
                  {.strength = {0, 0, _tapWiggleIntensity}, .vibrato = int(1 / _tapWiggleSpeed), .fadeOut = false})
        .delay(_tapAnimationDelay);
    co_await tweenLocalScale(chest, scale * _tapAnticipationScale, _tapAnimationDuration).ease(Ease::InCubic);
    // By default the shake starts 0.1 seconds late and would outlast the squeeze, so it is ended
    // before the scale is put back.
    killTweens(&_closeChestImage->object(), true);
    chest.setLocalScale(scale);
    co_await OpenChest();
}

Task<> HandleChestController::OpenChest() {
    SetActiveSafe(&_closeChestImage->object(), false);
    SetActiveSafe(&_openChestImage->object(), true);
    _onChestOpenImpact();
    co_await Delay(1000);
    OnChestOpened();
}

// ---- the panel ---------------------------------------------------------------------------------------------------
void OpenChestController::Created() { _chest->OnChestOpened.add(this, &OpenChestController::SpawnAddItems); }

void OpenChestController::Init(NftType chestType, std::vector<NFTItem> itemsObtained) {
    _itemsObtained = std::move(itemsObtained);
    _chest->Init(_itemsConfig->GetAppearance(chestType, Level::None).image);
}

void OpenChestController::SpawnAddItems() {
    auto* view = Instantiate<AddItemsController>(*_addItemsTemplate, &object());
    view->OnClose.add(this, &OpenChestController::Close);
    std::vector<Item> obtained;
    // What can't be turned into an item is left out, so the list may be shorter than what was
    // obtained.
    for (auto& thing : _itemsObtained)
        if (auto item = _itemSubsystem->NFTToItem(thing)) obtained.push_back(*item);
    view->Init(std::move(obtained));
}

void OpenChestController::Close() {
    // Listeners are told first, while the panel still exists.
    OnClose();
    Destroy(&object());
}

}
