#include "engine/motion/Tween.h"

namespace tindlewick {

struct Tween::State {
    std::function<void()> begin;
    std::function<void(float)> show;
    std::function<void()> onStep, onComplete, onKill;
    struct Part {
        float at;
        std::shared_ptr<State> tween;    // or a callback
        std::function<void()> call;
        bool done = false;
    };
    std::vector<Part> parts;    // of a sequence
    float duration = 0, delay = 0, elapsed = 0, lastAppended = 0;
    int loops = 1;
    LoopType loopType = LoopType::Restart;
    Ease ease = Ease::OutQuad;
    std::optional<Curve> curve;
    Ref<Object> target;
    bool targeted = false, begun = false, isSequence = false, inside = false;
    enum { Waiting, Running, Ended } life = Waiting;

    float total() const { return loops < 0 ? INFINITY : duration * float(loops); }
    void showAt(float seconds);
    void showParts(float seconds);
    void complete();
    void kill();
};

/// All tweens of an application; those made during a pass begin with the next.
class Tweens {
public:
    explicit Tweens(Application& application) : _application(application) {
        application.addPass(Moment::Tweens, [this] { step(); });
    }
    void add(std::shared_ptr<Tween::State> tween) { _all.push_back(std::move(tween)); }
    std::vector<std::shared_ptr<Tween::State>> snapshot() const { return _all; }

private:
    void step() {
        bool ended = false;
        for (std::size_t i = 0, size = _all.size(); i < size; ++i) {
            auto& tween = *_all[i];
            if (tween.life != Tween::State::Ended && !tween.inside) {
                auto keep = _all[i];
                guarded([&] { advance(*keep); });
            }
            ended |= _all[i]->life == Tween::State::Ended || _all[i]->inside;
        }
        if (ended) std::erase_if(_all, [](auto& tween) { return tween->life == Tween::State::Ended || tween->inside; });
    }
    void advance(Tween::State& tween) {
        if (tween.targeted && !tween.target) return tween.kill();
        tween.life = Tween::State::Running;
        tween.elapsed += _application.deltaTime();
        if (tween.elapsed < tween.delay) return;
        float played = tween.elapsed - tween.delay;
        if (played < tween.total()) {
            tween.showAt(played);
            if (tween.onStep) tween.onStep();
        } else tween.complete();
    }

    Application& _application;
    std::vector<std::shared_ptr<Tween::State>> _all;
};

void Tween::State::showAt(float seconds) {
    if (!std::exchange(begun, true) && begin) begin();
    int round = duration > 0 ? int(seconds / duration) : 0;
    if (loops > 0) round = std::min(round, loops - 1);
    float share = duration > 0 ? std::min((seconds - float(round) * duration) / duration, 1.f) : 1;
    if (loopType == LoopType::Yoyo && round % 2) share = 1 - share;
    if (isSequence) return showParts(share * duration);
    float way = curve ? curve->at(share * curve->duration()) : eased(ease, share);
    if (show) show(loopType == LoopType::Incremental ? way + float(round) : way);
}

void Tween::State::showParts(float seconds) {
    for (auto& part : parts) {
        if (seconds < part.at) {
            if (part.done && part.tween) part.done = false, part.tween->showAt(0);    // a loop begins again
            else if (part.call) part.done = false;
            continue;
        }
        if (part.call) {
            if (!std::exchange(part.done, true)) part.call();
            continue;
        }
        auto& tween = *part.tween;
        float played = seconds - part.at - tween.delay;
        if (part.done || played < 0) continue;
        part.done = played >= tween.total();
        tween.showAt(std::min(played, tween.total()));
        if (tween.onStep) tween.onStep();
        if (part.done && tween.onComplete) tween.onComplete();
    }
}

void Tween::State::complete() {
    if (life == Ended) return;
    life = Ended;    // a callback may kill it again
    if (loops >= 0) showAt(total());
    if (onStep) onStep();
    if (auto call = std::exchange(onComplete, nullptr)) call();
    if (auto call = std::exchange(onKill, nullptr)) call();
}

void Tween::State::kill() {
    if (std::exchange(life, Ended) == Ended) return;
    if (auto call = std::exchange(onKill, nullptr)) call();
}

Tween& Tween::ease(Ease ease) { return _state->ease = ease, *this; }
Tween& Tween::ease(Curve curve) { return _state->curve = std::move(curve), *this; }
Tween& Tween::delay(float seconds) { return _state->delay = seconds, *this; }
Tween& Tween::loops(int count, LoopType type) { return _state->loops = count, _state->loopType = type, *this; }
Tween& Tween::target(Object* object) { return _state->target = object, _state->targeted = object != nullptr, *this; }
Tween& Tween::onStep(std::function<void()> call) { return _state->onStep = std::move(call), *this; }
Tween& Tween::onComplete(std::function<void()> call) { return _state->onComplete = std::move(call), *this; }
Tween& Tween::onKill(std::function<void()> call) { return _state->onKill = std::move(call), *this; }

void Tween::Kill(bool complete) {
    if (!_state) return;
    auto keep = _state;
    if (complete && keep->loops >= 0) keep->complete();
    else keep->kill();
}
bool Tween::isActive() const { return _state && _state->life != State::Ended; }

Promise<bool> Tween::ToPromise() const {
    Promise<bool> promise;
    if (!isActive()) return promise;
    auto settle = [promise, late = _state->isSequence](bool completed) {
        if (!late) return promise.Resolve(completed);
        [](Promise<bool> promise, bool completed) -> Task<> {
            co_await WaitFor::Frames(1);
            promise.Resolve(completed);
        }(promise, completed)
                                                         .forget();
    };
    _state->onComplete = [settle] { settle(true); };
    _state->onKill = [settle] { settle(false); };
    return promise;
}

Tween tweenShare(std::function<void()> begin, std::function<void(float)> show, float seconds) {
    auto state = std::make_shared<Tween::State>();
    state->begin = std::move(begin);
    state->show = std::move(show);
    state->duration = std::max(seconds, 0.f);
    Application::current().get<Tweens>().add(state);
    return Tween(state);
}

// ---- sequences
// -----------------------------------------------------------------------------------------------------------
Sequence::Sequence() : Tween(std::make_shared<State>()) {
    _state->isSequence = true;
    Application::current().get<Tweens>().add(_state);
}
Sequence& Sequence::Insert(float at, Tween tween) {
    auto part = std::static_pointer_cast<State>(static_cast<Sequence&>(tween)._state);
    part->inside = true;
    part->life = State::Running;
    _state->duration =
        std::max(_state->duration, at + part->delay + (part->loops < 0 ? part->duration : part->total()));
    _state->parts.push_back({at, std::move(part), nullptr});
    return *this;
}
Sequence& Sequence::Append(Tween tween) {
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
    _state->parts.push_back({at, nullptr, std::move(call)});
    return *this;
}

// ---- values
// ----------------------------------------------------------------------------------------------------------------
float between(float from, float to, float share) { return from + (to - from) * share; }
vec2 between(vec2 from, vec2 to, float share) { return from + (to - from) * share; }
vec3 between(vec3 from, vec3 to, float share) { return from + (to - from) * share; }
vec4 between(vec4 from, vec4 to, float share) { return from + (to - from) * share; }
quat between(quat from, quat to, float share) { return glm::slerp(from, to, share); }

// ---- by target
// ---------------------------------------------------------------------------------------------------------------
void killTweens(const Object* target, bool complete) {
    if (!target) return;
    for (auto& tween : Application::current().get<Tweens>().snapshot())
        if (tween->target == target) Tween(tween).Kill(complete);
}
bool isTweening(const Object* target) {
    for (auto& tween : Application::current().get<Tweens>().snapshot())
        if (target && tween->life != Tween::State::Ended && tween->target == target) return true;
    return false;
}
void completeAllTweens() {
    for (auto& tween : Application::current().get<Tweens>().snapshot())
        if (tween->loops >= 0 && !tween->inside) Tween(tween).Kill(true);
}

}
