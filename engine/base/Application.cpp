/*
 * Runs the game frame by frame. `step` moves the clock, runs posted work, and then the passes of
 * each moment in a fixed order, with the fixed steps, planned actions and waiting flows between
 * them. Posted, planned and waiting lists are emptied into a batch before they run, so that what
 * runs can add to them; the additions wait for a later round. Posting and handing over background
 * jobs take a lock, as they cross threads. `shutDown` takes everything down, once.
 */
#include "engine/base/Application.h"

#include <condition_variable>
#include <thread>

namespace tindlewick {

// One thread is enough: its jobs are searches of a few milliseconds, and their order stays the same.
struct Application::Workers {
    std::mutex mutex;
    std::condition_variable_any wake;
    std::vector<std::function<void()>> jobs;
    // Stands last: it starts when the mutex, the condition and the list exist, and is joined
    // before they go.
    std::jthread thread{[this](std::stop_token stop) {
        for (;;) {
            std::vector<std::function<void()>> batch;
            {
                std::unique_lock lock(mutex);
                wake.wait(lock, stop, [&] { return !jobs.empty(); });
                // A stop ends the wait, but the thread leaves only when no job is queued, so
                // whatever was handed over still runs.
                if (jobs.empty()) return;
                batch.swap(jobs);
            }
            for (auto& job : batch) job();
        }
    }};
};

Application::Application(ApplicationSettings settings)
    : _settings(std::move(settings)),
      _prefs(_settings.dataFolder.empty() ? std::filesystem::path() : _settings.dataFolder / "prefs.json"),
      _random(_settings.seed) {
    if (!_settings.clock) _settings.clock = std::make_shared<SteppedClock>();
    if (!_settings.platform) _settings.platform = std::make_shared<Platform>();
    if (!currentApplication) currentApplication = this;
    Entered here(this);
    if (!_prefs.fault().empty()) logError("{}", _prefs.fault());
}

Application::~Application() {
    shutDown();
    if (currentApplication == this) currentApplication = nullptr;
}

Application& Application::current() {
    if (!currentApplication) throw std::logic_error("no application runs on this thread");
    return *currentApplication;
}

std::size_t Application::nextStateId() {
    static std::atomic<std::size_t> next = 0;
    return next++;
}

void Application::addPass(Moment moment, std::function<void()> pass) {
    _passes[std::size_t(moment)].push_back(std::move(pass));
}

void Application::runPasses(Moment moment) {
    auto& passes = _passes[std::size_t(moment)];
    // Asks for the size each time, so that a pass added to this moment meanwhile still runs in
    // this round.
    for (std::size_t i = 0; i < passes.size(); ++i) guarded(passes[i]);
}

void Application::step(double seconds) {
    currentApplication = this;
    _settings.clock->advance(seconds);
    // While paused, the clock and posted work go on, but frames, time, passes and waits stand
    // still.
    if (_paused) return runPosted();
    ++_frame;
    _time += seconds;
    _deltaTime = float(seconds);

    runPosted();
    runPasses(Moment::Input);
    runPasses(Moment::Start);
    runFixedSteps(seconds);
    // The fixed steps have set it to their own length.
    _deltaTime = float(seconds);

    runPasses(Moment::Subsystems);
    runPasses(Moment::Update);
    runPasses(Moment::Pointer);
    runPlanned();
    runPasses(Moment::Tweens);
    runWaits(_frameWaits, _frame);

    for (auto moment = std::size_t(Moment::Animation); moment < std::size_t(Moment::Count); ++moment)
        runPasses(Moment(moment));
}

void Application::runFixedSteps(double seconds) {
    constexpr int most = 5;    // after a long pause the world goes on from where it stood
    // Time left over is kept for later frames: at 2.5 steps, two run and half a step waits. What
    // goes beyond five steps is lost, so one slow frame can't bring on ever more of them.
    _unstepped = std::min(_unstepped + seconds, most * fixedStep);
    _deltaTime = float(fixedStep);
    // The tiny allowance lets a step run when rounding has left the sum just short of it.
    while (_unstepped >= fixedStep - 1e-9) {
        _unstepped -= fixedStep;
        ++_fixedFrame;
        runPasses(Moment::Physics);
        runPasses(Moment::Contacts);
        runPasses(Moment::FixedUpdate);
        runWaits(_fixedWaits, _fixedFrame);
    }
}

void Application::post(std::function<void()> work) {
    std::lock_guard lock(_postedMutex);
    _posted.push_back(std::move(work));
}

void Application::runPosted() {
    std::vector<std::function<void()>> batch;
    {
        std::lock_guard lock(_postedMutex);
        batch.swap(_posted);
    }
    for (auto& work : batch) guarded(work);
}

void Application::runPlanned() {
    const auto now = float(_time) * 1000;
    // Owned work whose owner is gone is dropped without running; work planned with no owner waits
    // until it is due.
    auto isForgotten = [](auto& planned) { return planned.owned && !planned.owner; };
    // Most frames bring nothing, and must cost nothing.
    if (std::ranges::none_of(_planned, [&](auto& planned) { return now >= planned.due || isForgotten(planned); }))
        return;
    std::vector<Planned> batch, kept;
    batch.swap(_planned);
    for (auto& planned : batch) {
        if (isForgotten(planned)) continue;
        if (now >= planned.due) guarded(planned.action);
        else kept.push_back(std::move(planned));
    }
    for (auto& planned : _planned) kept.push_back(std::move(planned));
    _planned = std::move(kept);
}

void Application::runWaits(Link& waits, std::int64_t frame) {
    Link batch, kept;
    batch.takeAll(waits);
    // Takes the first waiter anew each time and unlinks it before resuming, as a resumed flow can
    // wait again or end. At frame 10, a waiter due at 12 is kept and one due at 10 goes on.
    while (batch.linked()) {
        auto* waiter = static_cast<Waiter*>(batch.next);
        if (waiter->due > frame) kept.append(*waiter);
        else {
            waiter->unlink();
            waiter->flow->resume();
        }
    }
    kept.takeAll(waits);    // what began to wait meanwhile comes last
    waits.takeAll(kept);
}

void Application::runInBackground(std::function<void()> work) {
    if (!_workers) _workers = std::make_unique<Workers>();
    {
        std::lock_guard lock(_workers->mutex);
        _workers->jobs.push_back(std::move(work));
    }
    _workers->wake.notify_one();
}

const Culture& Application::culture() const {
    if (!_culture) _culture = Culture::of(_settings.culture);
    return *_culture;
}

void Application::setCulture(std::string name) {
    _settings.culture = std::move(name);
    _culture = nullptr;
}

void Application::setPaused(bool paused) {
    if (std::exchange(_paused, paused) == paused) return;
    Entered here(this);
    OnPaused(paused);
    if (paused) _prefs.save();    // a phone may end what it can't show
}

std::vector<std::string> Application::waitingFlows() const {
    std::vector<std::string> all;
    for (auto* link = _waitingFlows.next; link != &_waitingFlows; link = link->next) {
        auto& flow = static_cast<const Flow&>(*link);
        bool orphaned = flow.self && !flow.self->alive();
        all.push_back(
            fmt::format("{}:{}{}", flow.at.function_name(), flow.at.line(), orphaned ? " (its object is gone)" : ""));
    }
    return all;
}

void Application::shutDown() {
    if (std::exchange(_closed, true)) return;
    Entered here(this);
    // Goes first, as its last jobs may still post; `runPosted` then runs what they left.
    _workers = nullptr;    // waits for the job that runs
    runPosted();
    // Last added, first run. Each is taken off the list before it runs, so one added meanwhile
    // gets its turn too.
    while (!_closings.empty()) {
        auto closing = std::move(_closings.back());
        _closings.pop_back();
        guarded(closing);
    }
    Flow::closing = true;
    while (_waitingFlows.linked()) Flow::destroy(static_cast<Flow*>(_waitingFlows.next));
    Flow::closing = false;
    _planned.clear();
    _posted.clear();
    for (auto& passes : _passes) passes.clear();
    while (!_stateOrder.empty()) {
        auto state = std::move(_states[_stateOrder.back()]);
        _stateOrder.pop_back();
    }
    // Comes last, so that what closings and states have set on their way out is saved too.
    _prefs.save();
}

}
