/*
 * Leads through a list of steps one at a time. Ending a step raises onStepEnd, on which the
 * sequence hides it and shows the next.
 */
#include "game/Kit/Sequence.h"

#include "engine/motion/Tween.h"

namespace tindlewick::kit {

COMPONENT(UISequenceStep, Component)
COMPONENT(UISequence, Component)

void UISequenceStep::Show() {
    sequenceFinished = false;
    SetActiveSafe(&object(), true);
}

void UISequenceStep::End() {
    if (sequenceFinished) return onStepEnd();
    skipSequence = true;
    completeAllTweens();
}

void UISequence::Created() {
    for (auto& step : _steps) step->onStepEnd.add(this, &UISequence::HandleStepEnd);
}

Task<> UISequence::Start() {
    for (auto& step : _steps) SetActiveSafe(&step->object(), false);
    return {};
}

void UISequence::ShowNext() {
    if (_steps.empty()) return;
    _currentStep = _steps.front();
    // Taken off the list as it is shown, so the sequence runs once, and Start(), which hides what
    // is still listed, leaves a step that is already showing alone.
    _steps.erase(_steps.begin());
    _currentStep->Show();
}

void UISequence::HandleStepEnd() {
    SetActiveSafe(&_currentStep->object(), false);
    ShowNext();
}

}
