#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Core/Appearances/Appearances.h"
#include "game/Core/Input/InputSubsystem.h"
#include "game/Kit/Popups/Popup.h"
#include "game/Kit/Sides/MatchWidget.h"

namespace tindlewick::hud {

/// How the commander of that side looks then, in the colours that it has for this player.
Sprite faceOf(match::Match& match, wire::Player side, match::Emote emote);

/// One face of the wheel, or the sign of its kind in the middle. After one was sent all fill up again, and until then a
/// press only makes them blush.
class Emote : public Panel {
public:
    void Init(match::EmoteCategory category);
    void Init(match::Emote emote);
    match::Emote emote() const { return _emote; }
    Event<match::Emote> OnClicked;

private:
    void Created() override;
    void LateUpdate() override;
    Task<> HandleClick();
    void show(const appearances::EmoteAppearance* appearance);

    Asset<appearances::EmoteConfig> _emoteConfig;
    Ref<Image> _disabledIcon, _activeIcon;
    Ref<Text> _name;
    Color _inCooldownBlinkColor{1, 0, 0, 1};
    float _inCooldownBlinkDuration = 0.25f;
    FIELDS(_emoteConfig, _disabledIcon, _activeIcon, _name, _inCooldownBlinkColor, _inCooldownBlinkDuration)
    match::Emote _emote = match::Emote::None;
    Busy _blinking;
};

/// The wheel from which one is chosen. A press beside it chooses none.
class EmoteSelectionPopup : public Component {
public:
    Task<match::Emote> Show(match::EmoteCategory category);
    Task<> Close();    ///< chooses none; nobody hears of it

private:
    void Enabled() override;
    void Disabled() override { _listening.end(); }
    void HandleClickOrTap();
    void HandleEmoteClicked(match::Emote emote);
    void arrange(float radius);

    Asset<input::InputSubsystem> _inputSubsystem;
    Ref<Emote> _categoryEmote;
    Ref<Rect> _wheel;
    Asset<SceneObject> _emotePrefab;
    float _targetDistance = 200, _emoteShowDuration = 0.5f;
    Ease _emoteShowEasing = Ease::OutBack;
    FIELDS(_inputSubsystem, _categoryEmote, _wheel, _emotePrefab, _targetDistance, _emoteShowDuration, _emoteShowEasing)
    std::vector<Ref<Emote>> _emotes;
    match::Emote _selectedEmote = match::Emote::None;
    Scope _listening{scope};
};

}
