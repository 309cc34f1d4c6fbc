#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Image.h"
#include "game/Board/Entities/Overhead/Overhead.h"
#include "game/Core/Appearances/Appearances.h"
#include "game/Core/Match/Action.h"

namespace tindlewick::entities {

/// The button over the target of a planned action. Pressed, it sets the plan going.
class ActionButtonController : public Component {
public:
    static constexpr std::string_view companion = "Rect";
    void ShowConfirm(actions::ActionPtr action);    ///< also in place of another plan
    void Hide();
    void Nudge();    ///< it jumps: here is what sets the plan going
    bool isVisible() const { return bool(_action); }
    const actions::ActionPtr& action() const { return _action; }
    Button* GetButton(actions::ActionType type) const;    ///< none unless it is there for such a plan

    Event<> OnShow, OnHide;

private:
    Task<> Start() override;
    void Confirm();
    void breathe();

    Asset<match::MatchSubsystem> _matchSubsystem;
    Ref<Button> _button;
    Ref<Image> _icon;
    Ref<SceneObject> _surrenderCaption;
    Sprite _plate, _surrenderPlate;
    Map<actions::ActionType, Sprite> _icons;
    Asset<appearances::SkillsConfig> _skillsConfig;
    float _appearDuration = 0.25f, _pulseSize = 1.08f, _pulseDuration = 0.6f, _nudgeSize = 1.4f;
    FIELDS(_matchSubsystem, _button, _icon, _surrenderCaption, _plate, _surrenderPlate, _icons, _skillsConfig,
           _appearDuration, _pulseSize, _pulseDuration, _nudgeSize)

    actions::ActionPtr _action;
};

/// Opens and closes that button as plans come and go. Every pawn and ghost has one, and so has what can be broken.
class ActionsController : public Component {
public:
    void ShowConfirm(actions::ActionPtr action) { _actions->ShowConfirm(std::move(action)); }
    void Hide() { _actions->Hide(); }
    void Nudge() { _actions->Nudge(); }
    Button* GetButton(actions::ActionType type) const { return _actions->GetButton(type); }

private:
    Task<> Start() override;
    board::BoardCoordinates coordinates() const;
    void HandleActionPlanned(actions::ActionPtr action);
    Task<> HandleActionCanceled(actions::ActionPtr action);
    Task<> HandleActionExecutionFinished(actions::ActionPtr action);

    Asset<match::MatchSubsystem> _matchSubsystem;
    Ref<ActionButtonController> _actions;
    FIELDS(_matchSubsystem, _actions)
};

}
