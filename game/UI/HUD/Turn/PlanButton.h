#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Core/Appearances/Appearances.h"
#include "game/Core/Match/Action.h"
#include "game/Kit/Sides/MatchWidget.h"
#include "game/UI/HUD/Turn/TurnCounters.h"

namespace tindlewick::hud {

/// Sets going what is planned, and says what that is. It always lies where the turn is ended otherwise: under the
/// thumb, and over nobody on the board.
class PlanButton : public MatchWidget {
public:
    /// None while nothing is planned, or while whoever it concerns is still busy.
    const actions::ActionPtr& action() const { return _shown; }
    Button& button() const { return *_button; }

private:
    struct Look {
        LocalizedString text;
        Sprite icon, plate;
        FIELDS(text, icon, plate)
    };
    Task<> Start() override;
    void Follow(match::EventBus& events) override;
    void LateUpdate() override;
    Task<> HandleCanceled(actions::ActionPtr action);
    bool isBusyAt(std::optional<board::BoardCoordinates> square) const;
    void show(actions::ActionPtr action);

    Ref<Button> _button;
    Ref<Image> _icon;
    Ref<Text> _text, _cost;
    Maybe<TurnStamina> _stamina;     // knows what it costs
    Maybe<OpacityGroup> _endTurn;    // gives its place
    Map<actions::ActionType, Look> _looks;
    Asset<appearances::SkillsConfig> _skillsConfig;
    float _fadeDuration = 0.8f;    // until the turn can be ended: a second press on a blow doesn't do it
    FIELDS(_button, _icon, _text, _cost, _stamina, _endTurn, _looks, _skillsConfig, _fadeDuration)

    actions::ActionPtr _planned, _shown;
    bool _isFollowing = false;
};

}
