#pragma once

#include "engine/base/Application.h"
#include "engine/motion/Ease.h"

namespace tindlewick {

class Tweens;
ENUM(LoopType, std::int32_t, Restart = 0, Yoyo, Incremental)

/// A value on its way. The start value is read at the first step; a length of zero ends there, never inside the call.
/// Copies name the same tween, which goes on without them.
///
///     tweenTo([this] { return alpha(); }, [this](float a) { setAlpha(a); }, 1.f, 0.3f).target(this);
class Tween {
public:
    struct State;
    Tween() = default;
    explicit Tween(std::shared_ptr<State> state) : _state(std::move(state)) {}

    Tween& ease(Ease ease);
    Tween& ease(Curve curve);
    Tween& delay(float seconds);
    Tween& loops(int count, LoopType type = LoopType::Restart);    ///< -1: until it is killed
    Tween& target(Object* object);                                 ///< killed with it, and found by it
    Tween& onStep(std::function<void()> call);
    Tween& onComplete(std::function<void()> call);
    Tween& onKill(std::function<void()> call);

    void Kill(bool complete = false);    ///< as it stands, or at its end
    bool isActive() const;
    /// True when it was completed, false when it was killed. Replaces the two callbacks given before.
    Promise<bool> ToPromise() const;
    Awaiter<bool> awaiter(Flow* flow) const { return ToPromise().awaiter(flow); }

protected:
    static const std::shared_ptr<State>& stateOf(const Tween& tween) { return tween._state; }
    std::shared_ptr<State> _state;
};

/// Tweens after and beside each other; it ends them with itself. Its promise settles one frame after its end.
class Sequence : public Tween {
public:
    Sequence();
    Sequence& Append(Tween tween);
    Sequence& Join(Tween tween);    ///< beside the last one appended
    Sequence& Insert(float at, Tween tween);
    Sequence& AppendInterval(float seconds);
    Sequence& AppendCallback(std::function<void()> call);
    Sequence& InsertCallback(float at, std::function<void()> call);

private:
    void place(float at, std::shared_ptr<State> tween, std::function<void()> call);
};

/// What a tween moves: it reads where it begins, then shows shares of its way.
struct Moving {
    virtual ~Moving() = default;
    virtual void begin() {}
    virtual void show(float share) = 0;
};
Tween tween(std::unique_ptr<Moving> moving, float seconds);
/// The same by two functions.
Tween tweenShare(std::function<void()> begin, std::function<void(float share)> show, float seconds);

inline float between(float from, float to, float share) { return from + (to - from) * share; }
vec2 between(vec2 from, vec2 to, float share);
vec3 between(vec3 from, vec3 to, float share);
vec4 between(vec4 from, vec4 to, float share);
quat between(quat from, quat to, float share);    // the short way
inline Color between(Color from, Color to, float share) { return mix(from, to, share); }

template <class Get, class Set, class T = std::invoke_result_t<Get&>>
Tween tweenTo(Get get, Set set, std::type_identity_t<T> to, float seconds) {
    struct Value final : Moving {
        T from, to;
        Get get;
        Set set;
        Value(T to, Get get, Set set) : from(to), to(to), get(std::move(get)), set(std::move(set)) {}
        void begin() override { from = get(); }
        void show(float share) override { set(share == 1 ? to : between(from, to, share)); }
    };
    return tween(std::make_unique<Value>(to, std::move(get), std::move(set)), seconds);
}

/// How something trembles about where it stands.
struct Shake {
    vec3 strength{1};
    int vibrato = 10;         ///< swings a second
    float randomness = 90;    ///< degrees that a swing may leave the line of the one before
    bool fadeOut = true;
};
Tween tweenShake(std::function<vec3()> get, std::function<void(vec3)> set, float seconds, const Shake& shake);

void killTweens(const Object* target, bool complete = false);
bool isTweening(const Object* target);
void completeAllTweens();    ///< of the moment; endless ones stay

}
