/*
 * Drives the listed subsystems through their life. A context sets them up in Created and joins
 * Contexts, starts them in Start and disposes them in Destroyed. Contexts adds three passes to the
 * application, in which the subsystems of each running context are stepped. Calls are guarded one
 * by one, so a failure ends only the call that it happens in.
 */
#include "engine/scene/Subsystem.h"

namespace tindlewick {

DATA_ASSET(ScriptableObjectSubsystem, SingleAsset)
DATA_ASSET(InitializableScriptableObject, SingleAsset)
COMPONENT(ScriptableObjectSubsystemContext, Component)

/// The contexts in the order in which they were made: their subsystems are updated before any component.
class Contexts {
public:
    explicit Contexts(Application& application) {
        application.addPass(Moment::Subsystems, [this] { each(&ScriptableObjectSubsystem::Update); });
        application.addPass(Moment::FixedUpdate, [this] { each(&ScriptableObjectSubsystem::FixedUpdate); });
        application.addPass(Moment::LateUpdate, [this] { each(&ScriptableObjectSubsystem::LateUpdate); });
    }
    std::vector<Ref<ScriptableObjectSubsystemContext>> all;

private:
    void each(void (ScriptableObjectSubsystem::*step)()) {
        std::erase_if(all, [](auto& context) { return !context; });
        // Runs over a copy, because a step may create a context, which appends itself to all.
        for (auto& context : std::vector(all))
            if (context && context->_running)
                for (auto& subsystem : context->_subsystems)
                    if (subsystem) guarded([&] { (subsystem.get()->*step)(); });
    }
};

template <class F> void ScriptableObjectSubsystemContext::each(F call) {
    for (auto& subsystem : std::vector(_subsystems)) guarded([&] { call(*subsystem); });
}

void ScriptableObjectSubsystemContext::Created() {
    // A subsystem whose Setup fails stays in the list and is started like the others.
    for (std::size_t i = 0; i < _subsystems.size(); ++i) try {
            _subsystems[i]->Setup();
        } catch (...) {
            logError("Error in subsystem #{}", i);
            logFailure(std::current_exception());
        }
    for (auto& asset : _scriptableObjects) guarded([&] { asset->Setup(); });
    auto& application = Application::current();
    application.get<Contexts>().all.push_back(this);
    // Heard from here on, so a subsystem can be told of a pause before its Start.
    application.OnPaused.add(this, [this](bool paused) { paused ? Pause() : Unpause(); });
}

Task<> ScriptableObjectSubsystemContext::Start() {
    Application::current().OnLowMemory.add(
        this, [this] { each([](auto& subsystem) { subsystem.OnApplicationLowMemory(); }); });
    each([](auto& subsystem) { subsystem.Start(); });
    // Raised once all have been started; until then the passes skip this context.
    _running = true;
    co_return;
}

void ScriptableObjectSubsystemContext::Pause() {
    _isPaused = true;
    each([](auto& subsystem) { subsystem.OnApplicationStateChanged(true); });
}
void ScriptableObjectSubsystemContext::Unpause() {
    _isPaused = false;
    each([](auto& subsystem) { subsystem.OnApplicationStateChanged(false); });
}

void ScriptableObjectSubsystemContext::Destroyed() {
    // Lowered first, so no pass steps a subsystem that is being disposed.
    _running = false;
    each([](auto& subsystem) { subsystem.Dispose(); });
    for (auto& asset : _scriptableObjects) guarded([&] { asset->Dispose(); });
}

}
