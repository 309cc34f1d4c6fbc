#pragma once

#include "engine/scene/Library.h"

namespace tindlewick {

/// A long-lived service of the client. One asset of its type, found by references that bind themselves, driven by a
/// context: Setup of all → Start of all → every frame → Dispose. Setup may run again on the same object.
class ScriptableObjectSubsystem : public SingleAsset {
public:
    bool Running() const { return _running; }

    virtual void Setup() { _running = true; }
    virtual void Start() {}
    virtual void Update() {}
    virtual void FixedUpdate() {}
    virtual void LateUpdate() {}
    virtual void OnApplicationStateChanged(bool /*paused*/) {}
    virtual void OnApplicationLowMemory() {}
    virtual void Dispose() { _running = false; }

private:
    bool _running = false;
};

/// An asset that a context sets up after its subsystems, and disposes after them.
class InitializableScriptableObject : public SingleAsset {
public:
    virtual void Setup() = 0;
    virtual void Dispose() = 0;
};

/// Drives the subsystems that its scene lists. One that fails is logged and keeps nobody else from running.
class ScriptableObjectSubsystemContext : public Component {
public:
    void Pause();
    void Unpause();
    bool isPaused() const { return _isPaused; }

protected:
    void Created() override;
    Task<> Start() override;
    void Destroyed() override;

private:
    friend class Contexts;
    template <class F> void each(F call);
    std::vector<Asset<ScriptableObjectSubsystem>> _subsystems;
    std::vector<Asset<InitializableScriptableObject>> _scriptableObjects;
    FIELDS(_subsystems, _scriptableObjects)

    bool _isPaused = false, _running = false;
};

}
