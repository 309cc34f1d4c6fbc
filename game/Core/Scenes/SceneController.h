#pragma once

#include "engine/scene/Component.h"
#include "protocol/Level.h"

namespace tindlewick::scenes {

/// Stands in every main level. When its scene starts it loads the levels that belong to it and the scene's own data,
/// both at once, and then lifts the loading screen, also when some of it failed.
class SceneController : public Component {
public:
    Event<> OnDataLoaded;

protected:
    virtual Task<> Load() { return {}; }
    virtual Task<> Unload() { return {}; }    ///< when the scene goes; nobody waits for it
    Task<> Start() override;
    void Destroyed() override { Unload().forget(); }

private:
    Task<> LoadAdditiveLevels();

    std::vector<Level> _additiveLevels;
    FIELDS(OnDataLoaded, _additiveLevels)
};

class TutorialController : public SceneController {};

}
