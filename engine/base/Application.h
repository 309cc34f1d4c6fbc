#pragma once

#include "engine/base/Clock.h"
#include "engine/base/Culture.h"
#include "engine/base/Event.h"
#include "engine/base/Log.h"
#include "engine/base/Platform.h"
#include "engine/base/Prefs.h"
#include "engine/base/Random.h"
#include "engine/base/Waits.h"

#include <deque>
#include <mutex>

namespace tindlewick {

/// The named places of a frame, in their order. Delays run between Pointer and Tweens, waiting flows between Tweens and
/// Animation.
enum class Moment : std::uint8_t {
    Input,      // the clock stands; work of other threads has run
    Start,      // first updates of what is new
    Physics,    // these three in every fixed step
    Contacts,
    FixedUpdate,
    Subsystems,
    Update,
    Pointer,
    Tweens,
    Animation,    // with clip events and root motion
    Particles,
    LateUpdate,
    Cameras,
    Facing,    // what turns towards the camera
    Layout,
    World,    // what lies behind the interface
    Drawing,
    Overlay,    // the interface, above the world
    Destruction,
    Count
};

struct ApplicationSettings {
    std::filesystem::path dataFolder;      ///< prefs and caches; none: nothing is kept
    std::shared_ptr<Clock> clock;          ///< none: a SteppedClock
    std::shared_ptr<Platform> platform;    ///< none: a desktop without a window
    std::uint64_t seed = 1;
    std::string culture = "en-US";    ///< how numbers and dates are written for people
    std::string version = "1.0.0";
};

/// One running game, or one test's, or one match's of a simulation. It owns all that is shared: the clock, the flows,
/// prefs and log, and the state that each area keeps in it by type. It knows no area.
///
/// Stepping it makes it the current one of its thread. All its objects belong to that thread; others only post to it.
class Application {
public:
    explicit Application(ApplicationSettings settings = {});
    ~Application();
    Application(const Application&) = delete;
    static Application& current();

    void step(double seconds);
    void shutDown();    ///< what the destructor does, for who wants to look at the remains

    /// The one T of this application, made at the first question with this application or with nothing.
    template <class T> T& get();
    template <class T> T* find() const;
    template <class T> T& set(std::shared_ptr<T> state);

    void addPass(Moment moment, std::function<void()> pass);
    /// Runs at shutdown, newest first, before the waiting flows are thrown away.
    void atShutDown(std::function<void()> closing) { _closings.push_back(std::move(closing)); }
    void post(std::function<void()> work);    ///< from any thread

    std::int64_t frame() const { return _frame; }
    double time() const { return _time; }             ///< game seconds since start, fixed for the frame
    float deltaTime() const { return _deltaTime; }    ///< of this frame; in fixed steps theirs
    std::int64_t fixedFrame() const { return _fixedFrame; }
    bool isPaused() const { return _paused; }
    void setPaused(bool paused);
    void reportLowMemory() { OnLowMemory(); }
    void quit() { _quitting = true; }
    bool isQuitting() const { return _quitting; }

    Clock& clock() { return *_settings.clock; }
    Platform& platform() { return *_settings.platform; }
    const ApplicationSettings& settings() const { return _settings; }
    Prefs& prefs() { return _prefs; }
    Random& random() { return _random; }
    Log& log() { return _log; }
    const Culture& culture() const;
    void setCulture(std::string name);
    void runInBackground(std::function<void()> work);

    /// Every flow that waits, with the place where it does.
    std::vector<std::string> waitingFlows() const;

    Event<bool> OnPaused;
    Event<> OnLowMemory;
    Event<LogLine> OnLog;    ///< on the application's own thread

    static constexpr double fixedStep = 0.02;

private:
    friend struct Flow;
    friend struct WaitFor;
    friend void PlanAction(Object*, std::function<void()>, int);
    friend void PlanAction(std::function<void()>, int);
    struct Planned {
        float due;
        Ref<Object> owner;
        bool owned;
        std::function<void()> action;
    };
    struct State {
        std::shared_ptr<void> object;
    };
    struct Workers;

    void runPasses(Moment moment);
    void runFixedSteps(double seconds);
    void runPosted();
    void runPlanned();
    void runWaits(Link& waits, std::int64_t frame);
    static std::size_t nextStateId();
    template <class T> static std::size_t stateId() {
        static const std::size_t id = nextStateId();
        return id;
    }

    ApplicationSettings _settings;
    Log _log;
    Prefs _prefs;
    Random _random;
    mutable std::shared_ptr<const Culture> _culture;    // made when it is first asked for
    std::int64_t _frame = 0, _fixedFrame = 0;
    double _time = 0, _unstepped = 0;
    float _deltaTime = 0;
    bool _paused = false, _quitting = false, _closed = false;

    Link _waitingFlows, _frameWaits, _fixedWaits;
    std::vector<Planned> _planned;
    std::mutex _postedMutex;
    std::vector<std::function<void()>> _posted;
    std::vector<std::function<void()>> _passes[std::size_t(Moment::Count)];
    std::vector<std::function<void()>> _closings;
    std::vector<State> _states;              // by type
    std::vector<std::size_t> _stateOrder;    // as they were made
    std::unique_ptr<Workers> _workers;
};

template <class T> T* Application::find() const {
    auto id = stateId<T>();
    return id < _states.size() ? static_cast<T*>(_states[id].object.get()) : nullptr;
}
template <class T> T& Application::get() {
    if (auto* state = find<T>()) return *state;
    if constexpr (std::is_constructible_v<T, Application&>) return set(std::make_shared<T>(*this));
    else return set(std::make_shared<T>());
}
template <class T> T& Application::set(std::shared_ptr<T> state) {
    auto id = stateId<T>();
    if (id >= _states.size()) _states.resize(id + 1);
    _stateOrder.push_back(id);
    auto& made = *state;
    _states[id].object = std::move(state);
    return made;
}

}
