#pragma once

#include "game/Kit/Items/RewardController.h"

namespace tindlewick::items {

/// Stands where the player sees his stock of something: what he receives of it flies there.
class RewardPlace : public Component {
public:
    static Ref<RewardPlace> Of(wire::RewardType type);    ///< the newest that can be seen, or none

private:
    void Enabled() override;
    void Disabled() override;
    wire::RewardType _type{};
    FIELDS(_type)
};

/// Shows what only adds to a stock, as dust, crystals and runestones do, and lets it fly to its place. Nobody needs to
/// close it, and everything below it can be pressed.
class AddItemsFlight : public Component {
public:
    static bool Suits(const rewards::NotificationRewards& rewards);    ///< a few of these, and nothing else
    Task<> Show(rewards::NotificationRewards rewards);                 ///< ends when there is room for the next one

private:
    Task<> Leave(std::vector<int> amounts);
    Task<> Fly(Ref<Rect> piece, vec2 from, Ref<Rect> target);    // from a place on the screen

    Ref<RewardBox> _reward;
    Ref<Rect> _panel, _ownPlace;    // where nothing shows the stock, there is a place for the moment
    Ref<OpacityGroup> _ownPlaceGroup;
    Ref<Image> _ownPicture;
    Asset<SceneObject> _piece;
    float _comeDuration = 0.25f, _stay = 0.7f, _flyDuration = 0.45f, _gap = 0.05f;
    float _spread = 90;    // of the pieces when they set out
    FIELDS(_reward, _panel, _ownPlace, _ownPlaceGroup, _ownPicture, _piece, _comeDuration, _stay, _flyDuration, _gap,
           _spread)
};

}
