/*
 * Steps values over time, once a frame, for single tweens and for sequences of them. One list
 * holds the running states, and its pass adds the frame's time to each. That time becomes a round,
 * a share and an eased way, which goes to the mover or, in a sequence, to its parts. A tween put
 * into a sequence leaves the list and follows the sequence's clock instead. Completing and killing
 * both end a state for good, and the pass then drops it.
 */
#include "engine/motion/Tween.h"

namespace tindlewick {

struct Tween::State {
    struct Part {
        float at;
        std::shared_ptr<State> tween;    // or a callback
        std::function<void()> call;
        bool done = false;
    };
    // What each frame reads stands first.
    double played = 0;                 // less than nothing while it waits
    std::unique_ptr<Moving> moving;    // none: a sequence
    float duration = 0, delay = 0;
    int loops = 1;
    LoopType loopType = LoopType::Restart;
    Ease ease = Ease::OutQuad;
    // `targeted` stays set when the target dies, which tells an orphan from a tween that never had
    // one; `completing` stops a callback from completing again while the end is shown.
    bool targeted = false, begun = false, inside = false, completing = false, ended = false;
    Ref<Object> target;
    std::function<void()> onStep;
    std::optional<Curve> curve;
    std::function<void()> onComplete, onKill;

    std::vector<Part> parts;    // of a sequence, by their time
    float lastAppended = 0, place = 0;
    int round = 0;

    float total() const { return loops < 0 ? INFINITY : duration * float(loops); }
    bool isOverAt(double played) const { return played + 1e-5 >= total(); }    // sums of frames are never exact
    bool isOrphaned() const { return targeted && !target; }

    void advance(float seconds);
    void showAt(float seconds);
    void showStart();
    void complete();
    void kill();

private:
    void showRound(int newRound, float seconds);
    void moveTo(float seconds);
    void showPart(Part& part, float seconds);
    void rewind();
    void endParts();
};

/// All tweens of an application; those made during a pass begin with the next.
class Tweens {
public:
    explicit Tweens(Application& application) : _application(application) {
        application.addPass(Moment::Tweens, [this] { step(); });
    }
    void add(std::shared_ptr<Tween::State> tween) { _all.push_back(std::move(tween)); }

    /// Those that run by themselves, without what the call adds.
    template <class F> void each(F call) {
        for (std::size_t i = 0, size = _all.size(); i < size; ++i)
            if (auto tween = _all[i]; !tween->ended && !tween->inside) call(*tween);
    }

private:
    void step() {
        float seconds = _application.deltaTime();
        bool over = false;
        // Kept outside `go`, so that after a failure the walk goes on behind the tween that failed
        // instead of stepping the earlier ones twice.
        std::size_t i = 0;
        const std::size_t size = _all.size();
        auto go = [&] {
            for (; i < size; ++i) {
                auto& tween = *_all[i];    // stays where it is, whatever its steps add to the list
                if (!tween.ended && !tween.inside) tween.advance(seconds);
                over |= tween.ended || tween.inside;
            }
        };
        // One that fails would fail in every frame, and nobody would ever hear of its end.
        while (!guarded(go)) guarded([&] { _all[i++]->kill(); }), over = true;
        // Only after the walk, as erasing within it would shift the indices. One inside a sequence
        // is held by its part from here on.
        if (over) std::erase_if(_all, [](auto& tween) { return tween->ended || tween->inside; });
    }

    Application& _application;
    std::vector<std::shared_ptr<Tween::State>> _all;
};

void Tween::State::advance(float seconds) {
    if (isOrphaned()) return kill();
    // With a delay of 0.5 and frames of 0.2, `played` goes -0.5, -0.3, -0.1, 0.1, and the first
    // step shows 0.1 seconds.
    played += seconds;
    if (played < 0) return;
    if (isOverAt(played)) return complete();
    showAt(float(played));
    if (onStep) onStep();
}

void Tween::State::showAt(float seconds) {
    // The mover begins here and not when it is made, so after the delay and after whatever ran
    // before it in a sequence.
    if (!begun) {
        begun = true;
        if (moving) moving->begin();
    }
    int now = 0;
    // Three rounds of 2 seconds at 5 seconds: now = 2, one second is left and the share is 0.5. At
    // 6 seconds now would be 3; held at 2 it leaves a share of 1, the end of the last round.
    if (loops != 1 && duration > 0) {
        now = int(seconds / duration);
        if (loops > 0) now = std::min(now, loops - 1);
        seconds -= float(now) * duration;
    }
    float share = duration > 0 ? std::min(seconds / duration, 1.f) : 1;
    // Turned before easing, so that the way back retraces the way there.
    if (loopType == LoopType::Yoyo && now % 2) share = 1 - share;
    float way = curve ? curve->at(share * curve->duration()) : eased(ease, share);
    // In the third incremental round a way of 0.5 becomes 2.5. A sequence's way is clamped, as an
    // ease may overshoot while its parts are laid out between 0 and the duration.
    if (moving) moving->show(loopType == LoopType::Incremental ? way + float(now) : way);
    else showRound(now, std::clamp(way, 0.f, 1.f) * duration);
}

void Tween::State::showRound(int newRound, float seconds) {
    if (newRound < round) rewind();
    while (round < newRound) {    // each round is played to its end
        // Worked out beforehand, because rewind() sets `round` back to 0.
        int next = round + 1;
        moveTo(loopType == LoopType::Yoyo && round % 2 ? 0 : duration);
        if (loopType != LoopType::Yoyo) rewind();
        round = next;
    }
    moveTo(seconds);
}

void Tween::State::moveTo(float seconds) {
    // Backwards the parts are walked from the last, so where two move the same thing the earlier
    // one has the final word.
    bool back = seconds < std::exchange(place, seconds);
    for (std::size_t i = 0; i < parts.size() && !ended; ++i) {
        auto& part = parts[back ? parts.size() - 1 - i : i];
        if (part.call) {
            // Going back past a callback only arms it again; it is called on the way forward.
            if (seconds < part.at) part.done = false;
            else if (!std::exchange(part.done, true)) part.call();
        } else if (!part.tween->ended) showPart(part, seconds - part.at - part.tween->delay);
    }
}

void Tween::State::showPart(Part& part, float seconds) {
    auto& tween = *part.tween;
    if (tween.isOrphaned()) return tween.kill();
    if (seconds < 0) {
        if (std::exchange(part.done, false)) tween.showStart();
        return;
    }
    bool over = tween.isOverAt(seconds);
    // Without this a finished part would raise onStep and onComplete again in later frames.
    if (part.done && over) return;
    part.done = over;
    tween.showAt(std::min(seconds, tween.total()));
    if (tween.onStep) tween.onStep();
    if (over && tween.onComplete) tween.onComplete();
}

void Tween::State::rewind() {
    place = 0;
    round = 0;
    // Last to first, so the start of the earliest part is what remains of a value that several
    // parts move.
    for (auto part = parts.rbegin(); part != parts.rend(); ++part) {
        part->done = false;
        if (part->tween && !part->tween->ended) part->tween->showStart();
    }
}

void Tween::State::showStart() {
    // A tween that never began has no start to go back to.
    if (!begun) return;
    if (moving) moving->show(0);
    else rewind();
}

void Tween::State::complete() {
    if (ended || std::exchange(completing, true)) return;
    // An endless tween has no end to show, so completing it is the same as killing it.
    if (loops < 0 || isOrphaned()) return kill();
    showAt(total());
    if (onStep) onStep();
    // The last step may have killed it, and then its calls are done. Set before onComplete, so the
    // tween is already inactive while that runs.
    if (std::exchange(ended, true)) return;
    if (auto call = std::exchange(onComplete, nullptr)) call();
    endParts();
    if (auto call = std::exchange(onKill, nullptr)) call();
}

void Tween::State::kill() {
    if (std::exchange(ended, true)) return;
    endParts();
    if (auto call = std::exchange(onKill, nullptr)) call();
}

void Tween::State::endParts() {
    for (auto& part : parts)
        if (part.tween) part.tween->kill();
}

Tween& Tween::ease(Ease ease) { return _state->ease = ease, *this; }
Tween& Tween::ease(Curve curve) { return _state->curve = std::move(curve), *this; }
Tween& Tween::delay(float seconds) { return _state->played = -(_state->delay = seconds), *this; }
Tween& Tween::loops(int count, LoopType type) { return _state->loops = count, _state->loopType = type, *this; }
Tween& Tween::target(Object* object) { return _state->target = object, _state->targeted = object != nullptr, *this; }
Tween& Tween::onStep(std::function<void()> call) { return _state->onStep = std::move(call), *this; }
Tween& Tween::onComplete(std::function<void()> call) { return _state->onComplete = std::move(call), *this; }
Tween& Tween::onKill(std::function<void()> call) { return _state->onKill = std::move(call), *this; }

void Tween::Kill(bool complete) {
    auto state = _state;    // a callback may let go of this one
    if (state && complete) state->complete();
    else if (state) state->kill();
}
bool Tween::isActive() const { return _state && !_state->ended; }

static Task<> resolveNextFrame(Promise<bool> promise, bool completed) {
    co_await WaitFor::Frames(1);
    promise.Resolve(completed);
}
Promise<bool> Tween::ToPromise() const {
    Promise<bool> promise;
    if (!isActive()) return promise;
    auto settle = [promise, late = !_state->moving](bool completed) {
        if (late) resolveNextFrame(promise, completed).forget();
        else promise.Resolve(completed);
    };
    // These replace calls set before. complete() raises onComplete before onKill, so a finished
    // tween settles with true first, a killed one just with false.
    _state->onComplete = [settle] { settle(true); };
    _state->onKill = [settle] { settle(false); };
    return promise;
}

Tween tween(std::unique_ptr<Moving> moving, float seconds) {
    auto state = std::make_shared<Tween::State>();
    state->moving = std::move(moving);
    state->duration = std::max(seconds, 0.f);
    // On the list at once, yet nothing moves before the next pass, so ease, delay or target can
    // still be chained on.
    Application::current().get<Tweens>().add(state);
    return Tween(state);
}

Tween tweenShare(std::function<void()> begin, std::function<void(float)> show, float seconds) {
    struct Functions final : Moving {
        std::function<void()> first;
        std::function<void(float)> each;
        void begin() override { first(); }
        void show(float share) override { each(share); }
    };
    auto functions = std::make_unique<Functions>();
    functions->first = std::move(begin), functions->each = std::move(show);
    return tween(std::move(functions), seconds);
}

// ---- sequences ------------------------------------------------------------------------------------------------------
Sequence::Sequence() : Tween(std::make_shared<State>()) {
    // The default ease would bend the time of all parts.
    _state->ease = Ease::Linear;
    Application::current().get<Tweens>().add(_state);
}
void Sequence::place(float at, std::shared_ptr<State> tween, std::function<void()> call) {
    // Behind those of the same time, so equal ones run in the order they were added.
    auto later = std::ranges::upper_bound(_state->parts, at, {}, &State::Part::at);
    _state->parts.insert(later, {at, std::move(tween), std::move(call)});
}
Sequence& Sequence::Insert(float at, Tween tween) {
    if (!tween.isActive()) return *this;
    auto& part = *stateOf(tween);
    part.inside = true;
    // At 1, with a delay of 0.5 and three rounds of 2 seconds, the sequence lasts at least 7.5
    // seconds. An endless part counts one round. Set delay and loops before, as later changes
    // don't lengthen the sequence.
    float length = part.loops < 0 ? part.duration : part.total();
    _state->duration = std::max(_state->duration, at + part.delay + length);
    place(at, stateOf(tween), nullptr);
    return *this;
}
Sequence& Sequence::Append(Tween tween) {
    // The old end is where this one starts, and where a following Join starts too.
    _state->lastAppended = _state->duration;
    return Insert(_state->duration, std::move(tween));
}
Sequence& Sequence::Join(Tween tween) { return Insert(_state->lastAppended, std::move(tween)); }
Sequence& Sequence::AppendInterval(float seconds) {
    _state->lastAppended = _state->duration;
    _state->duration += seconds;
    return *this;
}
Sequence& Sequence::AppendCallback(std::function<void()> call) {
    return InsertCallback(_state->duration, std::move(call));
}
Sequence& Sequence::InsertCallback(float at, std::function<void()> call) {
    _state->duration = std::max(_state->duration, at);
    place(at, nullptr, std::move(call));
    return *this;
}

// ---- values ---------------------------------------------------------------------------------------------------------
vec2 between(vec2 from, vec2 to, float share) { return from + (to - from) * share; }
vec3 between(vec3 from, vec3 to, float share) { return from + (to - from) * share; }
vec4 between(vec4 from, vec4 to, float share) { return from + (to - from) * share; }
quat between(quat from, quat to, float share) { return glm::slerp(from, to, share); }

// ---- shakes ---------------------------------------------------------------------------------------------------------
// Swings out and back again and again, each time to another side; the swings shrink when it fades.
Tween tweenShake(std::function<vec3()> get, std::function<void(vec3)> set, float seconds, const Shake& shake) {
    auto home = std::make_shared<vec3>();
    auto swings = std::make_shared<std::vector<vec3>>();
    auto begin = [=] {
        auto& random = Application::current().random();
        *home = get();
        // A vibrato of 10 over 0.55 seconds gives 5 swings; when fading, their sizes are 1, 0.8,
        // 0.6 and 0.4, and the last is replaced by the way home.
        int count = std::max(2, int(float(shake.vibrato) * seconds));
        float angle = random.range(0.f, 360.f);
        for (int i = 0; i < count; ++i) {
            angle += 180 + random.range(-shake.randomness, shake.randomness);
            float size = shake.fadeOut ? 1 - float(i) / float(count) : 1;
            vec3 way(std::cos(glm::radians(angle)), std::sin(glm::radians(angle)),
                     std::cos(glm::radians(angle * 0.7f)));
            swings->push_back(shake.strength * way * size);
        }
        swings->back() = vec3(0);
    };
    auto show = [=](float share) {
        if (share >= 1) return set(*home);
        // Five swings at a share of 0.5 give 2.5: halfway from the second swing to the third.
        float at = share * float(swings->size());
        auto next = std::min(std::size_t(at), swings->size() - 1);
        set(*home + between(next ? (*swings)[next - 1] : vec3(0), (*swings)[next], at - float(next)));
    };
    return tweenShare(begin, show, seconds).ease(Ease::Linear);
}

// ---- by target ------------------------------------------------------------------------------------------------------
void killTweens(const Object* target, bool complete) {
    // Tweens without a target would match null.
    if (!target) return;
    Application::current().get<Tweens>().each([&](Tween::State& tween) {
        if (tween.target == target) complete ? tween.complete() : tween.kill();
    });
}
bool isTweening(const Object* target) {
    bool found = false;
    if (target)
        Application::current().get<Tweens>().each([&](Tween::State& tween) { found |= tween.target == target; });
    return found;
}
void completeAllTweens() {
    Application::current().get<Tweens>().each([](Tween::State& tween) {
        if (tween.loops >= 0) tween.complete();
    });
}

}
