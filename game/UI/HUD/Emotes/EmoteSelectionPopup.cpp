/*
 * Shows the faces a player can choose from, spread in a circle, and gives back the chosen one.
 * Show() creates an Emote for each entry of the category, opens the popup and waits for its
 * answer; a click on a face stores the emote and answers Yes, a click outside the wheel cancels.
 * Each face also shows how much of the cooldown has passed, and passes a click on only when that
 * is over.
 */
#include "game/UI/HUD/Emotes/EmoteSelectionPopup.h"

#include "engine/base/Enums.h"
#include "game/Core/Match/Match.h"

#include <glm/gtc/constants.hpp>

namespace tindlewick::hud {

COMPONENT(Emote, Panel)
COMPONENT(EmoteSelectionPopup, Component)

Sprite faceOf(match::Match& match, wire::Player side, match::Emote emote) {
    auto* info = match.GetPlayerInfo(side);
    // Without info about the player, the name of the default commander type is used.
    auto commander = std::string(nameOf(info ? info->commander.type : wire::CommanderType{}));
    // tolower is undefined for negative values, so each letter is taken as unsigned.
    std::ranges::transform(commander, commander.begin(),
                           [](unsigned char letter) { return char(std::tolower(letter)); });
    return Sprite::named(
        fmt::format("Emotes/{}-{}-{}", commander, side == match.player() ? "blue" : "red", nameOf(emote)));
}

// ---- a face ------------------------------------------------------------------------------------------------------
void Emote::Created() {
    Panel::Created();
    find<Button>()->onClick.add(this, &Emote::HandleClick);
}

void Emote::show(const appearances::EmoteAppearance* appearance) {
    if (!appearance) return;
    _disabledIcon->setSprite(appearance->icon);
    _activeIcon->setSprite(appearance->icon);
    _name->SetRef(appearance->name);
}

void Emote::Init(match::EmoteCategory category) { show(_emoteConfig->GetCategoryAppearance(category)); }
void Emote::Init(match::Emote emote) {
    _emote = emote;
    show(_emoteConfig->GetAppearance(emote));
    // Replaces the icon from the config by the own commander's face. It has to follow show(),
    // which would overwrite it.
    for (auto* icon : {&*_disabledIcon, &*_activeIcon}) icon->setSprite(faceOf(match(), match().player(), emote));
}

void Emote::LateUpdate() {
    auto* match = _matchSubsystem->match();
    // The active icon fills up over the disabled one: with a quarter of the cooldown remaining, it
    // is three quarters full.
    if (match && _emote != match::Emote::None)
        _activeIcon->setFillAmount(1 - match->normalizedRemainingEmoteCooldown());
}

Task<> Emote::HandleClick() {
    co_await scope.join();
    if (_emote == match::Emote::None) co_return;
    if (match().normalizedRemainingEmoteCooldown() <= 0) co_return OnClicked(_emote);
    // During the cooldown a click only makes the icon blink, and not even that if nothing can be
    // taken here.
    auto blinking = _blinking.take();
    if (!blinking) co_return;
    auto blush = [this](Color color, Ease ease) {
        return tweenTo([this] { return _activeIcon->color(); }, [this](Color now) { _activeIcon->setColor(now); },
                       color, _inCooldownBlinkDuration / 2)
            .ease(ease)
            .target(_activeIcon.get());
    };
    co_await blush(_inCooldownBlinkColor, Ease::OutQuint);
    co_await blush({1, 1, 1, 1}, Ease::InQuint);
}

// ---- the wheel ---------------------------------------------------------------------------------------------------
void EmoteSelectionPopup::Enabled() {
    _listening.on(_inputSubsystem->UI().OnClickOrTap, this, &EmoteSelectionPopup::HandleClickOrTap);
}

void EmoteSelectionPopup::arrange(float radius) {
    for (std::size_t i = 0; i < _emotes.size(); ++i) {
        // Sine for x and cosine for y start the circle at the top and go clockwise: of four faces,
        // the first is above, the second to the right.
        const float angle = glm::two_pi<float>() * float(i) / float(_emotes.size());
        if (_emotes[i]) _emotes[i]->find<Rect>()->setAt(radius * vec2(std::sin(angle), std::cos(angle)));
    }
}

Task<match::Emote> EmoteSelectionPopup::Show(match::EmoteCategory category) {
    co_await scope.join();
    // Faces from an earlier call are removed first, so showing again doesn't double them.
    for (auto& emote : std::exchange(_emotes, {}))
        if (emote) Destroy(&emote->object());
    _selectedEmote = match::Emote::None;
    _categoryEmote->Init(category);
    for (auto one : match::AllFor(category)) {
        auto* emote = Instantiate<Emote>(*_emotePrefab, &_wheel->object());
        emote->Init(one);
        emote->Hide(true).forget();
        emote->OnClicked.add(this, &EmoteSelectionPopup::HandleEmoteClicked);
        _emotes.emplace_back(emote);
    }
    // All start in the centre, hidden, and spread out once the popup is open.
    arrange(0);
    auto& popup = *find<popups::Popup>();
    auto answer = popup.Show();
    co_await Until([&popup] { return popup.isOpen(); }, 0);
    for (auto& emote : _emotes) emote->Show(false).forget();
    float radius = 0;
    tweenTo([radius] { return radius; }, [this](float now) { arrange(now); }, _targetDistance, _emoteShowDuration)
        .ease(_emoteShowEasing)
        .target(this);
    // Any answer but Yes counts as no emote, even if a face was clicked.
    co_return co_await answer == player::PopupResult::Yes ? _selectedEmote : match::Emote::None;
}

Task<> EmoteSelectionPopup::Close() {
    co_await scope.join();
    co_await find<popups::Popup>()->Hide(false);
    Destroy(&object());
}

void EmoteSelectionPopup::HandleEmoteClicked(match::Emote emote) {
    // Stored before Yes(), because Show() reads it as soon as the answer is there.
    _selectedEmote = emote;
    find<popups::Popup>()->Yes();
}

void EmoteSelectionPopup::HandleClickOrTap() {
    // A click between the faces but within the wheel's rectangle leaves the popup open.
    if (!_wheel->onScreen().contains(_inputSubsystem->UI().GetTouchOrMousePosition())) find<popups::Popup>()->Cancel();
}

}
