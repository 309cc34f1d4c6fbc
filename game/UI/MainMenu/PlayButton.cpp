/*
 * Animates the play button, the plate of a running search, and what replaces the button during a
 * cooldown. PlayButton::Turn sends the old plate away first, swaps the faces halfway through the
 * rotation, and calls up a new plate only when the edges are back. Init sets the same state
 * without turning. Both animated classes wait on their own Latest before they move anything.
 */
#include "game/UI/MainMenu/PlayButton.h"

#include "engine/motion/TransformTweens.h"
#include "engine/widgets/RectTweens.h"

namespace tindlewick::mainmenu {

COMPONENT(SearchMatchPlate, Component)
COMPONENT(PlayButton, Component)
COMPONENT(DisabledPlayButton, Component)

// ---- the plate
Task<> SearchMatchPlate::Show() {
    co_await scope.join();
    co_await _moving.newest();
    auto& rect = *find<Rect>();
    object().setActive(true);
    find<OpacityGroup>()->setAlpha(1);
    _labelText->setAlpha(0);
    _timerText->setAlpha(0);
    // Only y moves, by default from 28 up to 178; the labels stay transparent until the plate has
    // arrived.
    co_await moveTo(rect, {rect.at().x, _searchMatchPlateTargetPositionY}, _animationDuration).ease(Ease::OutCubic);
    co_await drop(_labelText);
    co_await drop(_timerText);
    OnStartSearchAnimated();
}

Task<> SearchMatchPlate::drop(Ref<OpacityGroup> text) {
    auto& rect = *text->find<Rect>();
    const auto resting = rect.at();
    // The default offset is -10, and subtracting it starts the text 10 above its resting place,
    // from where it falls.
    rect.setAt(resting - vec2(0, _textAnimationOffsetY));
    text->tweenAlpha(1, _animationDuration / 2);
    co_await moveTo(rect, resting, _animationDuration / 2).ease(Ease::OutCubic);
}

Task<> SearchMatchPlate::Hide() {
    co_await scope.join();
    co_await _moving.newest();
    // A plate that is already away raises no event and plays no animation.
    if (!object().isActiveSelf()) co_return;
    OnCancelSearchAnimationStarted();
    auto& rect = *find<Rect>();
    find<OpacityGroup>()->tweenAlpha(0, _animationDuration);
    co_await moveTo(rect, {rect.at().x, _searchMatchPlateOriginPositionY}, _animationDuration).ease(Ease::InCubic);
    object().setActive(false);
}

// ---- the button
void PlayButton::show() {
    SetActiveSafe(_playFace, !_isSearching);
    SetActiveSafe(_cancelFace, _isSearching);
}

void PlayButton::Init(bool searching) {
    _isSearching = searching;
    show();
    if (searching) _searchMatchPlate->Show().forget();
}

Task<> PlayButton::slide(float left, float right, Ease easing) {
    // Not awaited: both edges take equally long, so waiting for the right one covers the left.
    moveTo(*_leftEdge, {left, _leftEdge->at().y}, _edgeAnimationDuration).ease(easing);
    co_await moveTo(*_rightEdge, {right, _rightEdge->at().y}, _edgeAnimationDuration).ease(easing);
}

Task<> PlayButton::Turn(bool searching) {
    co_await scope.join();
    // Stores the new state and compares the old one. A repeated call ends here, without
    // OnAnimationEnded, so Turn may be called whenever the search state might have changed.
    if (std::exchange(_isSearching, searching) == searching) co_return;
    co_await _turning.newest();
    if (!searching) _searchMatchPlate->Hide().forget();
    auto& faces = transform();
    const quat aside = glm::angleAxis(glm::half_pi<float>(), vec3(-1, 0, 0)), ahead{1, 0, 0, 0};
    auto yielding = slide(_leftEdgeTargetPositionX, _rightEdgeTargetPositionX, _edgeEasingOut);
    co_await tweenLocalRotation(faces, aside, _animationDuration).ease(Ease::InQuad);
    // The faces stand edge on after the quarter turn, so the swap can't be seen.
    show();
    co_await tweenLocalRotation(faces, ahead, _animationDuration).ease(Ease::OutQuad);
    // By default the turn takes 0.4 seconds and the edges 1 second; they must have arrived before
    // they are sent back.
    co_await yielding;
    co_await slide(_leftEdgeOriginPositionX, _rightEdgeOriginPositionX, _edgeEasingIn);
    if (searching) _searchMatchPlate->Show().forget();
    OnAnimationEnded();
}

// ---- no button
void DisabledPlayButton::Init(UtcTime cooldown) {
    _countdown->Init(cooldown);
    if (auto* reason = _surrenderCooldownReasons.find(_profileSubsystem->profile().surrenderCooldownType))
        _surrenderReason->SetRef(*reason);
}

}
