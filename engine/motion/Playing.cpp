/*
 * Starts, awaits and fades playables for code that runs as tasks. Reset() brings a node back to a
 * standing start, and the other functions build on it or on the same flags. Blend() drives two
 * weights of a mixer by a tween.
 */
#include "engine/motion/Playing.h"

#include "engine/motion/Tween.h"

namespace tindlewick {

ClipPlayable& AsPlayable(const AnimationClip& clip, AnimationGraph& graph, double speed) {
    auto& playable = graph.create<ClipPlayable>(clip);
    playable.speed = speed;
    Reset(playable);
    return playable;
}

void Reset(Playable& playable) {
    playable.time = 0;
    playable.done = playable.playing = false;
}

Task<> Done(Ref<Playable> playable, float blendOut) {
    // With a duration of 2 and a blendOut of 0.3 it goes on at 1.7, in time for a fade.
    co_await Until([&] { return playable->time >= playable->duration - double(blendOut); });
    playable->done = true;
    playable->playing = false;
}

bool IsPlaying(const Playable& mixer, int index, float weightThreshold) {
    auto& input = mixer.inputs.at(std::size_t(index));
    return input.weight >= weightThreshold && input.node && input.node->playing;
}

Task<> Blend(Ref<Playable> mixer, int fromIdx, int toIdx, float duration, CancellationToken token) {
    if (token && *token) co_return;
    int count = int(mixer->inputs.size());
    if (fromIdx < 0 || toIdx < 0 || fromIdx >= count || toIdx >= count) co_return;

    auto from = mixer->inputs[std::size_t(fromIdx)].node, to = mixer->inputs[std::size_t(toIdx)].node;
    // The input faded to must have a node; the one faded from may be empty.
    Reset(*to);
    to->playing = true;
    // After an interruption the inputs belong to somebody else, though it is noticed here only at the next test.
    auto show = [=](float share) {
        if (token && *token) return;
        mixer->inputs[std::size_t(fromIdx)].weight = 1 - share;
        mixer->inputs[std::size_t(toIdx)].weight = share;
    };
    auto fade = tweenTo([] { return 0.f; }, show, 1, duration).ease(Ease::Linear).target(mixer.get());
    auto cancelled = Until([token] { return token && *token; });
    // Ends with the fade or the interruption, whichever comes first.
    co_await Race({fade.ToPromise(), token ? IPromise(cancelled) : IPromise()});
    // After an interruption the tween may still be running.
    fade.Kill();
    if (from) Reset(*from);
}

}
