#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Kit/Animations.h"
#include "game/Kit/Sides/MatchWidget.h"
#include "game/Kit/Standing/PortraitLight.h"
#include "game/Kit/Standing/RankWay.h"
#include "protocol/Protocol.h"

namespace tindlewick::hud {

/// Who somebody is before a match: his name, and as far as it is known his rank and how strong his army is.
class VersusPlate : public MatchWidget {
public:
    void Init(wire::Player player, const std::string& commander);

private:
    Task<> Start() override { return {}; }
    Asset<standing::RanksConfig> _ranksConfig;
    Ref<Text> _name, _rankName;
    Ref<standing::RankIcon> _rankIcon;
    Ref<SceneObject> _rank;
    Map<wire::PawnType, Ref<Text>> _classes;    // how many there are of each
    FIELDS(_ranksConfig, _name, _rankName, _rankIcon, _rank, _classes)
};

/// Between both: who is stronger, and what the player plays for.
class VersusStakes : public MatchWidget {
public:
    void Init();

private:
    Task<> Start() override { return {}; }
    Ref<Text> _own, _foes, _verdict, _growth;
    Ref<Image> _share;
    Ref<SceneObject> _balance, _prize;
    Ref<standing::RankStarController> _stars;
    Ref<standing::RankWay> _way;
    LocalizedString _stronger, _weaker, _even;
    LocalizedString _revenge, _returnMatch;    // instead, when they meet again; they name the {rival}
    LocalizedString _grown;                    // by that {amount} since the last match
    float _evenUpTo = 0.05f;                   // that much more is no advantage
    FIELDS(_own, _foes, _verdict, _growth, _share, _balance, _prize, _stars, _way, _stronger, _weaker, _even, _revenge,
           _returnMatch, _grown, _evenUpTo)
};

/// Sets both commanders against each other, until the match begins. It stays while the opponent is awaited.
class VersusScreen : public MatchWidget {
public:
    void Init(wire::CommanderType left, wire::CommanderType right);
    Task<> Show();
    Task<> Hide();

private:
    Task<> Start() override { return {}; }
    Tween slide(Rect& rect, bool in, float seconds, Ease easing);

    Asset<standing::CommanderConfig> _commanderConfig;
    Ref<Image> _background, _leftCommander, _rightCommander;
    Ref<Image> _leftEdge, _rightEdge;    // both stand before their own colour
    Ref<Rect> _leftGradientContainer, _rightGradientContainer, _leftCommanderContainer, _rightCommanderContainer;
    Ref<Rect> _versus;
    Ref<standing::PortraitLight> _leftLight, _rightLight;
    Ref<VersusPlate> _leftPlate, _rightPlate;
    Ref<VersusStakes> _stakes;
    Ref<OpacityGroup> _names, _waitingForOpponent;
    Event<> _onClash;    // when both stand there
    float _stillFrameDuration = 1, _backgroundFadeTarget = 0.95f, _backgroundDuration = 0.15f;
    float _showAnimationDuration = 0.25f, _hideAnimationDuration = 0.25f, _animationDelay = 0.125f;
    Ease _showAnimationEasing = Ease::OutCubic, _hideAnimationEasing = Ease::InCubic;
    FIELDS(_commanderConfig, _background, _leftCommander, _rightCommander, _leftEdge, _rightEdge,
           _leftGradientContainer, _rightGradientContainer, _leftCommanderContainer, _rightCommanderContainer, _versus,
           _leftLight, _rightLight, _leftPlate, _rightPlate, _stakes, _names, _waitingForOpponent, _stillFrameDuration,
           _backgroundFadeTarget, _backgroundDuration, _showAnimationDuration, _hideAnimationDuration, _animationDelay,
           _onClash, _showAnimationEasing, _hideAnimationEasing)
};

}
