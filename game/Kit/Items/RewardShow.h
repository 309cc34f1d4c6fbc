#pragma once

#include "game/Core/Audio/SoundEffect.h"
#include "game/Kit/Items/RewardController.h"

namespace tindlewick::items {

/// How rewards come wherever some are won: one after the other they fly out of a light and land as cards that glow by
/// their rarity. The best one comes last, after a moment of its own, and gives the light its colour.
class RewardShow : public Component {
public:
    static constexpr std::string_view companion = "Rect";
    Task<> Play(std::vector<Ref<RewardController>> rewards);    ///< ends when the last one is on its way
    bool hasLanded() const { return _flying == 0; }             ///< everything
    void Hurry();                                               ///< lets all land at once

private:
    Task<> wait(float seconds);
    Task<> fly(Ref<RewardController> reward, bool isBest, int show);
    void land(RewardController& reward, bool isBest);
    bool isSeen(const Rect& card) const;

    Ref<kit::Shine> _shine;
    Maybe<ScrollView> _scroll;    // what it hides comes without a sound
    Maybe<SceneObject> _cover;    // takes taps on the cards while they come
    Asset<SceneObject> _comet, _landing;
    Map<Rarity, Asset<audio::SoundEffectDefinition>> _raritySounds;
    Asset<audio::SoundEffectDefinition> _flySound, _goldSound;
    float _firstDelay = 0.2f, _gap = 0.13f, _flyDuration = 0.26f, _bestDelay = 0.4f;
    float _glow = 1.55f, _bestGlow = 1.5f, _loneGlow = 2.3f;               // as many times as large as the card
    float _otherSize = 0.86f, _bestSize = 1.2f, _bestAmongMany = 1.06f;    // beside others, the best one is the largest
    float _besidePresented = 0.74f, _presentedGlow = 1.7f;
    int _mostBesideLarge = 6;    // more stand in rows, which have no room for it
    FIELDS(_besidePresented, _presentedGlow, _otherSize, _bestSize, _bestAmongMany, _mostBesideLarge, _shine, _scroll,
           _cover, _comet, _landing, _raritySounds, _flySound, _goldSound, _firstDelay, _gap, _flyDuration, _bestDelay,
           _glow, _bestGlow, _loneGlow)
    OPERATIONS(Hurry)
    Latest _playing;
    int _amount = 0, _flying = 0, _show = 0;    // _show: the newest, if it is told twice what to show
    bool _isHurried = false, _isBestPresented = false;
};

}
