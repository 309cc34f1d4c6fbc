/*
 * Runs the emote button of one player and the faces that appear beside it. A click goes through
 * HandleClick(), which mutes or unmutes if the button is the opponent's, and otherwise opens the
 * popup and sends what was chosen. Play() shows an emote by creating an EmoteEffect, which
 * animates and destroys itself. Init() has to name the player first, as the checks for opponent
 * and lock depend on it.
 */
#include "game/UI/HUD/Emotes/EmoteDisplay.h"

#include "engine/motion/TransformTweens.h"
#include "game/Core/Match/Match.h"
#include "game/Kit/Platforms.h"

namespace tindlewick::hud {

COMPONENT(EmoteEffect, Component)
COMPONENT(EmoteDisplay, Panel)

static constexpr auto EMOTES_SILENCED = "EMOTES_SILENCED";

void EmoteEffect::Init(Sprite face) { _icon->setSprite(face); }
Task<> EmoteEffect::Start() {
    co_await scope.join();
    auto& place = transform();
    auto& rect = *find<Rect>();
    const float rest = rect.at().y;
    place.setLocalScale(vec3(0));
    co_await tweenLocalScale(place, vec3(1), _leapDuration).ease(Ease::OutBack);
    // Each nod is one way up and one back. With the defaults, 1.8 - 2 * 0.3 = 1.2 seconds are
    // split into 6 ways of 0.2 each. The even number brings the face back to its resting height
    // before it shrinks.
    tweenTo([&rect] { return rect.at().y; }, [&rect](float y) { rect.setAtY(y); }, rest + _nod,
            (_duration - 2 * _leapDuration) / float(2 * _nods))
        .ease(Ease::InOutSine)
        .loops(2 * _nods, LoopType::Yoyo)
        .target(this);
    co_await WaitFor::Seconds(_duration - 2 * _leapDuration);
    co_await tweenLocalScale(place, vec3(0), _leapDuration).ease(Ease::InBack);
    Destroy(&object());
}

void EmoteDisplay::Follow(match::EventBus& events) {
    auto close = [this](auto&&...) {    // what was being chosen is dropped
        // _popup is emptied before closing starts. HandleClick checks it after its wait and so
        // leaves the destruction to Close().
        if (_popup) std::exchange(_popup, {})->Close().forget();
    };
    events.Gameplay.OnTurnChanged.add(this, [close] { close(); });
    events.Gameplay.OnPreEnd.add(this, [close](auto&) { close(); });
}

bool EmoteDisplay::isOpponent() const {
    auto* match = _matchSubsystem->match();
    return match && _player == match->opponent();
}
bool EmoteDisplay::isSilenced() const {
    auto* match = _matchSubsystem->match();
    // Online the choice is kept in the profile's preferences; in other matches it lasts only as
    // long as this display.
    return match && match->type() == match::MatchType::Online ? _profileSubsystem->prefs().GetBool(EMOTES_SILENCED)
                                                              : _isLocallySilenced;
}
bool EmoteDisplay::isLocked() const {
    return !isOpponent() && !_profileSubsystem->CheckFeatureUnlocked(wire::VipFeatureType::Emojis);
}

void EmoteDisplay::Init(wire::Player player) {
    if (player == wire::Player::None) return;
    _player = player;
    if (isLocked()) return Hide(true).forget();
    showSilence(0);
}

Task<> EmoteDisplay::Show(bool instant) {
    // Keeps the panel hidden for a player without the feature, whoever asks for it to be shown.
    if (!isLocked()) co_await Panel::Show(instant);
}

void EmoteDisplay::showSilence(float seconds) {
    const bool isMute = isOpponent() && isSilenced();
    // Ends fades still running from an earlier click, which would otherwise pull the colour and
    // opacity the other way.
    killTweens(_icon.get());
    killTweens(_silenced.get());
    tweenTo([icon = _icon] { return icon->color(); }, [icon = _icon](Color color) { icon->setColor(color); },
            isMute ? _silencedIconColor : Color{1, 1, 1, 1}, seconds)
        .target(_icon.get());
    // The bool serves as opacity: 1 when muted, 0 when not.
    _silenced->tweenAlpha(isMute, seconds);
}

Task<> EmoteDisplay::HandleClick() {
    co_await scope.join();
    if (match().ended() || !match().isInPlayingPhase()) co_return;
    if (isOpponent()) {
        auto silencing = Silence(!isSilenced());
        co_await IPromise(silencing).settled();    // it holds here, whether it could be stored or not
        co_return showSilence(_silencedTransitionDuration);
    }
    // While a popup is open, further clicks do nothing.
    if (isLocked() || _popup) co_return;
    auto& canvas = Application::current().get<kit::TopLevel>().canvas;
    _popup = Instantiate<EmoteSelectionPopup>(*_emoteSelectionPopupPrefab, canvas ? &canvas->object() : nullptr);
    const auto emote = co_await _popup->Show(match::EmoteCategory::Emoji);
    if (_popup) Destroy(&_popup->object());
    _popup = nullptr;
    co_await match().SendEmote(emote);
}

void EmoteDisplay::Play(match::Emote emote) {
    auto* appearance = _emoteConfig->GetAppearance(emote);
    // Emotes of a muted opponent are dropped here, not kept for later.
    if (!appearance || !appearance->effect || (isOpponent() && isSilenced())) return;
    Instantiate<EmoteEffect>(*appearance->effect, &_emoteLocation->object())->Init(faceOf(match(), _player, emote));
}

Task<> EmoteDisplay::Silence(bool value) {
    if (match().type() == match::MatchType::Online) co_await _profileSubsystem->prefs().SetBool(EMOTES_SILENCED, value);
    else _isLocallySilenced = value;
}

}
