/*
 * Plays keyed moves of objects and calls named operations at set times. While playing, each update
 * steps the time, shows the objects there, then calls the signals it passed, and stops at the end.
 * Setting the time shows the objects but calls no signals.
 */
#include "engine/motion/Timeline.h"

#include "engine/motion/Ease.h"

namespace tindlewick {

DATA_ASSET(Timeline, DataAsset)
COMPONENT(TimelineDirector, Component)

void TimelineDirector::Play() {
    if (!timeline) return;
    if (_time >= timeline->duration) _time = 0;
    _isPlaying = true;
}

void TimelineDirector::Stop() {
    // Clearing the flag first keeps a listener that calls Stop() from raising the event again.
    if (std::exchange(_isPlaying, false)) OnStopped();
}

void TimelineDirector::setTime(float seconds) {
    _time = seconds;
    if (timeline) show();
}

void TimelineDirector::Update() {
    if (!_isPlaying) return;
    if (!timeline) return Stop();
    auto playing = timeline;
    float from = std::exchange(_time, std::min(_time + Application::current().deltaTime(), timeline->duration));
    show();
    // A signal may stop it, or put another timeline in its place.
    float to = _time;
    // The frame from 0.48 to 0.5 calls a signal at 0.5 and the next one doesn't, as its start is
    // left out. A signal at 0 would be missed without its own case.
    for (auto& signal : playing->signals)
        if ((signal.at > from || (from == 0 && signal.at == 0)) && signal.at <= to && _isPlaying && timeline == playing)
            guarded([&] { call(signal.call); });
    if (_time >= timeline->duration) Stop();
}

void TimelineDirector::show() {
    for (auto& track : timeline->tracks) {
        auto* moved = track.object.empty() ? &object() : object().at(track.object);
        if (!moved || track.keys.empty()) continue;
        // Keys must be sorted by time. Before the first and after the last, both ends are the same
        // key, so the length is 0 and a share of 1 holds that key.
        auto next = std::ranges::upper_bound(track.keys, _time, {}, &Timeline::Key::at);
        auto& to = next == track.keys.end() ? track.keys.back() : *next;
        auto& from = next == track.keys.begin() ? to : *(next - 1);
        float length = to.at - from.at;
        float share = length > 0 ? eased(Ease::InOutSine, std::clamp((_time - from.at) / length, 0.f, 1.f)) : 1;
        moved->transform().setLocalPosition(glm::mix(from.position, to.position, share));
        moved->transform().setLocalRotation(glm::slerp(fromEuler(from.rotation), fromEuler(to.rotation), share));
    }
}

void TimelineDirector::call(std::string_view name) {
    bool found = false;
    // Every component that knows the name is called, not just the first.
    for (std::size_t i = 0; i < object().components().size(); ++i) {
        auto component = object().components()[i];
        for (auto& operation : component->info().operations)
            if (operation.name == name && operation.count == 0) {
                operation.call(*component, nullptr);
                found = true;
            }
    }
    if (!found) logError("{}: nobody beside the director knows '{}'", timeline->path(), name);
}

}
