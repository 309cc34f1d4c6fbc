#pragma once

#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/UI/HUD/Emotes/EmoteSelectionPopup.h"

namespace tindlewick::hud {

/// A face that a player shows: it leaps up, stays a moment and goes by itself.
class EmoteEffect : public Component {
public:
    void Init(Sprite face);

private:
    Task<> Start() override;
    Ref<Image> _icon;
    float _duration = 1.8f, _leapDuration = 0.3f, _nod = 12;
    int _nods = 3;
    FIELDS(_icon, _duration, _leapDuration, _nod, _nods)
};

/// The button beside a player's panel, and the place where that player's emotes are seen. The own one opens the wheel,
/// for who has the feature; the opponent's one mutes and unmutes them.
class EmoteDisplay : public Panel {
public:
    void Init(wire::Player player);
    Task<> Show(bool instant);
    void Click() { HandleClick().forget(); }
    void Play(match::Emote emote);
    Task<> Silence(bool value);
    bool isOpponent() const;
    bool isSilenced() const;

private:
    void Follow(match::EventBus& events) override;
    Task<> HandleClick();
    bool isLocked() const;    ///< the own one without the feature
    void showSilence(float seconds);

    Asset<appearances::EmoteConfig> _emoteConfig;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<Rect> _emoteLocation;
    Asset<SceneObject> _emoteSelectionPopupPrefab;
    Ref<Image> _icon, _silenced;
    Color _silencedIconColor;
    float _silencedTransitionDuration = 0.25f;
    FIELDS(_emoteConfig, _profileSubsystem, _emoteLocation, _emoteSelectionPopupPrefab, _icon, _silenced,
           _silencedIconColor, _silencedTransitionDuration)
    OPERATIONS(Click)

    wire::Player _player{};
    Ref<EmoteSelectionPopup> _popup;
    bool _isLocallySilenced = false;
};

}
