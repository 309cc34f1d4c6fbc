#pragma once

#include "engine/scene/Component.h"

namespace tindlewick::kit {

class IUIStep {
public:
    virtual ~IUIStep() = default;
    virtual void Show() = 0;
    virtual void Skip() = 0;
};

/// One step of a screen that tells something. A tap while its animations run hurries them, the next one leads on.
class UISequenceStep : public Component, public IUIStep {
public:
    void Skip() override { End(); }
    void Show() override;
    virtual void End();
    Event<> onStepEnd;
    bool sequenceFinished = false;    ///< set by the step, when its own animations have run out
    bool skipSequence = false;        ///< what remains should be short

private:
    FIELDS(onStepEnd)
    OPERATIONS(Skip)
};

/// Shows its steps one after the other, once.
class UISequence : public Component {
public:
    void StartSequence() { ShowNext(); }
    void ShowNext();

private:
    void Created() override;
    Task<> Start() override;
    void HandleStepEnd();
    std::vector<Ref<UISequenceStep>> _steps;
    FIELDS(_steps)
    Ref<UISequenceStep> _currentStep;
};

}
