/*
 * Turns the island towards the player, and plays an arena's music and sets its weather. The base
 * class turns the island as soon as the match knows its player. The training grounds play one
 * theme; the other arena waits for the match, then follows its events and fades between two
 * themes.
 */
#include "game/Board/Arena/Arena.h"

#include "engine/graphics/World.h"
#include "engine/motion/Tween.h"
#include "rules/boards/EditorLayout.h"

namespace tindlewick::scenes {

COMPONENT(Arena, Component)
COMPONENT(TrainingGroundsArena, Arena)
COMPONENT(VedurevArena, Arena)

using audio::AudioController;
using match::GameplayStateId, wire::MatchPhase;

void Arena::Created() {
    _matchSubsystem->SetArena(this);
    Update();
}

void Arena::Update() {
    auto* match = _matchSubsystem->match();
    if (!match || !_island || match->player() == _facing || match->player() == wire::Player::None) return;
    _facing = match->player();
    const bool isTurned = _facing == wire::Player::B;
    // Half a turn about the origin, then a shift by twice the middle, is half a turn about the
    // middle: with (6, 0, 7) the corner at 0, 0 goes to 12, 14 and the middle stays put.
    _island->transform().setLocalPosition(isTurned ? _middle * 2.f : vec3(0));
    _island->transform().setLocalEuler({0, isTurned ? 180.f : 0.f, 0});
}

Task<> TrainingGroundsArena::Start() {
    AudioController::PlayBackground(_themeClip, _themeMixerGroup, _themeVolume);
    co_return;
}

Task<> VedurevArena::Start() {
    co_await scope.join();
    if (_gameplayStateMachine)
        _gameplayStateMachine->OnStateChanged.add(this, &VedurevArena::HandleGameplayStateChanged);
    // The events belong to the match, so there is nothing to listen to before it exists.
    co_await Until([this] { return _matchSubsystem->match(); });
    findWeather();
    auto& events = _matchSubsystem->match()->events().Gameplay;
    events.OnPhaseChanged.add(this, &VedurevArena::HandlePhaseChanged);
    events.OnEnded.add(this, [this](const wire::MatchResultResponse&) { FadeTo(0, 0, _matchEndFadeDuration); });
}

void VedurevArena::findWeather() {
    for (auto& [field, weather] : _weathers)
        if (library().asset<board::EditorLayout>("Layouts/" + field).isThatOf(_matchSubsystem->match()->layout()))
            Application::current().get<World>().weather = weather.get();
}

void VedurevArena::Destroyed() {
    // The world holds a bare pointer to this arena's weather, so it is cleared when the arena
    // goes.
    Application::current().get<World>().weather = nullptr;
    for (auto& player : {_pickingOrPlacingPhasePlayer, _playingPhasePlayer})
        if (player) player->Stop();
}

void VedurevArena::HandleGameplayStateChanged(GameplayStateId, GameplayStateId current) {
    if (current != GameplayStateId::Start) return;
    // Both themes start at volume 0, and the current phase then raises the right one. The checks
    // keep a second Start from playing them twice.
    if (!_pickingOrPlacingPhasePlayer)
        _pickingOrPlacingPhasePlayer = AudioController::Play(_summoningPhaseThemeClip, _mixerGroup, 0, true);
    if (!_playingPhasePlayer) _playingPhasePlayer = AudioController::Play(_playingPhaseThemeClip, _mixerGroup, 0, true);
    if (auto* match = _matchSubsystem->match()) HandlePhaseChanged(match->phase());
}

void VedurevArena::HandlePhaseChanged(MatchPhase phase) {
    const bool isSummoning = phase == MatchPhase::Picking || phase == MatchPhase::Placing;
    // In any phase but these three, both fade out.
    FadeTo(isSummoning ? _targetVolume : 0, phase == MatchPhase::Playing ? _targetVolume : 0, _phaseChangeFadeDuration);
}

void VedurevArena::FadeTo(float summoning, float playing, float seconds) {
    // An older fade would go on writing the same volumes as the new one.
    killTweens(this);
    auto fade = [&](Ref<AudioSource> player, float volume) {
        if (player)
            tweenTo([player] { return player->volume; }, [player](float now) { player->volume = now; }, volume, seconds)
                .target(this);
    };
    fade(_pickingOrPlacingPhasePlayer, summoning);
    fade(_playingPhasePlayer, playing);
}

}
