/*
 * Plays the sounds of the interface from events alone. Setup subscribes to clicks, to profile
 * refreshes and to panels that open and close, and _listening holds these subscriptions until
 * Dispose ends them. A click picks its sound by the kind of control it hit, a refresh by comparing
 * the new balances with those kept in _purse.
 */
#include "game/Kit/Sounds/InterfaceSounds.h"

#include "engine/widgets/Interface.h"
#include "engine/widgets/Toggle.h"
#include "game/Core/Audio/AudioController.h"
#include "game/Kit/Moments.h"
#include "game/Kit/Switch.h"

namespace tindlewick::sounds {

DATA_ASSET(InterfaceSounds, ScriptableObjectSubsystem)

using audio::AudioController;

void InterfaceSounds::Setup() {
    ScriptableObjectSubsystem::Setup();
    // Ends what an earlier Setup subscribed; otherwise a second one would make each sound play
    // twice.
    _listening.end();
    _listening.on(Interface::current().OnClick, this, &InterfaceSounds::HandleClick);
    _listening.on(_eventHub->OnProfileRefreshed, this, &InterfaceSounds::HandleProfileRefreshed);
    auto plays = [&](Event<>& event, Effect effect) {
        _listening.atEnd(event.add(this, [effect] { AudioController::PlayEffect(effect); }));
    };
    plays(kit::moments().OnPanelOpened, _popupOpen);
    plays(kit::moments().OnPanelClosed, _popupClose);
}

void InterfaceSounds::Dispose() {
    ScriptableObjectSubsystem::Dispose();
    _listening.end();
}

void InterfaceSounds::HandleProfileRefreshed() {
    auto& profile = _profileSubsystem->profile();
    // Replaced before anything is compared, so the next refresh measures from this one even if it
    // returns early.
    auto before =
        std::exchange(_purse, {profile.userId, profile.tokenBalance, profile.premiumBalance, profile.runestoneBalance});
    if (before.userId != _purse.userId) return;                                             // somebody else's
    // From 0 to 50 sounds; from 50 to 20 doesn't, nor from -1 to 50. Several that rise together
    // make one sound.
    auto rose = [](const auto& from, const auto& to) { return from >= 0 && to > from; };    // below: it wasn't known
    if (rose(before.tokens, _purse.tokens) || rose(before.premium, _purse.premium)
        || rose(before.runestones, _purse.runestones))
        AudioController::PlayEffect(_coins);
}

void InterfaceSounds::HandleClick(Ref<SceneObject> clicked) {
    auto play = [](const Effect& effect) { AudioController::PlayEffect(effect); };
    auto* control = clicked->find<Selectable>();
    if (!control) return;
    if (!control->isInteractable()) return play(_refuse);
    // Here isOn() counts as the state before the press: one that is on is about to go off. In a
    // group, pressing the one that is on stays silent.
    if (auto* toggle = clicked->find<Toggle>(); toggle && toggle->toggleGroup()) {
        if (!toggle->isOn()) play(_tab);
    } else if (toggle) play(toggle->isOn() ? _toggleOff : _toggleOn);
    else if (auto* flame = clicked->find<settings::Switch>()) play(flame->isOn() ? _toggleOff : _toggleOn);
    else if (clicked->find<Button>()) play(clicked->name() == "Close" || clicked->name() == "Back" ? _back : _press);
}

}
