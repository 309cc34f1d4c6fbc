/*
 * Leads a new player from the first look to a saved commander. Start waits for the preview, shows
 * the commander from the profile, asks for a name if none was set yet, and then fades the cover
 * while the choice appears. ShowCommander is the one place that changes _currentCommander: Next
 * and Previous step from it, and SaveCommander sends it. Until that save, browsing changes nothing
 * in the profile.
 */
#include "game/UI/MainMenu/NewGameController.h"

#include "engine/base/Enums.h"
#include "game/Core/Audio/AudioController.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Player/AnalyticsNames.h"
#include "game/UI/MainMenu/CommanderPreviewController.h"

namespace tindlewick::mainmenu {

COMPONENT(NewGameController, Component)

using wire::CommanderType;

void NewGameController::Created() {
    _cover->setAlpha(1);
    _choice->setAlpha(0);
    // Inactive as well as transparent, so nothing in it can be pressed before Start is through.
    _choice->object().setActive(false);
}

Task<> NewGameController::Start() {
    co_await scope.join();
    // Should the stage not come, the choice is made without it.
    auto stage = Until([] { return CommanderPreviewController::Instance(); }, 0);
    // Waits at most five seconds. The delay may have won the race, so the instance is looked up
    // and checked again below.
    co_await Race({stage, Delay(5000)});
    if (auto* preview = CommanderPreviewController::Instance()) preview->Setup(PreviewMode::Selection);
    ShowCommander(_profileSubsystem->profile().commanderType, false);
    if (!_profileSubsystem->prefs().GetBool(profile::INITIAL_USERNAME_SET_PREF_KEY)) {
        co_await Delay(_firstLook);
        co_await AskForName();
    }
    // The setting is in seconds and Delay takes milliseconds: 0.5 becomes 500.
    co_await Delay(int(_awakeAnimation.delay * 1000));
    // Lets the pointer through before the fade, so a commander can be chosen while the cover is
    // still fading.
    _cover->setTakesPointer(false);
    _choice->object().setActive(true);
    _choice->tweenAlpha(1, _awakeAnimation.duration).ease(_awakeAnimation.easing);
    co_await _cover->tweenAlpha(_awakeAnimation.targetValue, _awakeAnimation.duration).ease(_awakeAnimation.easing);
}

Task<> NewGameController::AskForName() {
    // A copy taken before the popup, since the popup may change the name that it is compared with
    // afterwards.
    const auto given = _profileSubsystem->profile().userName;
    co_await ui::UIInstancer::Instance()->ShowPopup(player::PopupType::WelcomePlayer);
    _profileSubsystem->prefs()
        .SetBool(profile::INITIAL_USERNAME_SET_PREF_KEY, true)
        .forget();    // it is sent until heard
    analytics::LogEvent(analytics::EventNewGameSetUsername,
                        {{"changed", int(_profileSubsystem->profile().userName != given)}});
}

void NewGameController::ShowCommander(CommanderType commander, bool playSfx) {
    if (auto* preview = CommanderPreviewController::Instance())
        if (auto* shown = preview->SetCommander(commander)) shown->animations().SetStance(animations::Stance::Action);
    if (auto appearance = _commanderConfig->GetAppearance(commander)) {
        _commanderName->setText(appearance->name);
        _commanderDescription->SetRef(appearance->description);
    }
    if (auto* effect = _selectionSoundEffects.find(commander); effect && playSfx)
        audio::AudioController::PlayEffect(*effect);
    _currentCommander = commander;
}

Task<> NewGameController::SaveCommander() {
    if (_saveLoadable) _saveLoadable->StartLoad(true);
    std::exception_ptr failure;
    try {
        co_await _profileSubsystem->SetCommander(_currentCommander, {});
        // Written after the commander has been accepted: if SetCommander throws, the flag, the
        // event and the level change are all skipped, and the player can try again.
        co_await _profileSubsystem->prefs().SetBool(profile::FINISHED_COMMANDER_SELECTION_PREF_KEY, true);
        analytics::LogEvent(analytics::EventNewGameChooseCommander,
                            {{"commander", std::string(nameOf(_currentCommander))}});
        scenes::LevelController::Instance()->Load(scenes::Level::MainMenu, true);
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) player::playerMessages().ShowErrorMessage(failure);
    if (_saveLoadable) _saveLoadable->EndLoad(false, true);
}

}
