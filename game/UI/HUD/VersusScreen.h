#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Kit/Animations.h"
#include "game/Kit/Sides/MatchWidget.h"
#include "protocol/Protocol.h"

namespace tindlewick::standing {
class CommanderConfig;
}

namespace tindlewick::hud {

/// Sets both commanders against each other, until the match begins. It stays while the opponent is awaited.
class VersusScreen : public MatchWidget {
public:
    void Init(wire::CommanderType left, wire::CommanderType right);
    Task<> Show();
    Task<> Hide();

private:
    Task<> Start() override { return {}; }
    void showName(Text& label, wire::Player player, const std::string& commander);
    Tween slide(Rect& rect, bool in, float seconds, Ease easing);

    Asset<standing::CommanderConfig> _commanderConfig;
    Ref<Image> _background, _leftCommander, _rightCommander;
    Ref<Rect> _leftGradientContainer, _rightGradientContainer, _leftCommanderContainer, _rightCommanderContainer;
    Ref<Rect> _versus;
    Ref<Text> _leftName, _rightName;
    Ref<OpacityGroup> _waitingForOpponent;
    float _stillFrameDuration = 1, _backgroundFadeTarget = 0.95f, _backgroundDuration = 0.15f;
    float _showAnimationDuration = 0.25f, _hideAnimationDuration = 0.25f, _animationDelay = 0.125f;
    Ease _showAnimationEasing = Ease::OutCubic, _hideAnimationEasing = Ease::InCubic;
    FIELDS(_commanderConfig, _background, _leftCommander, _rightCommander, _leftGradientContainer,
           _rightGradientContainer, _leftCommanderContainer, _rightCommanderContainer, _versus, _leftName, _rightName,
           _waitingForOpponent, _stillFrameDuration, _backgroundFadeTarget, _backgroundDuration, _showAnimationDuration,
           _hideAnimationDuration, _animationDelay, _showAnimationEasing, _hideAnimationEasing)
};

}
