#pragma once

#include "engine/scene/Scenes.h"

namespace tindlewick {

enum class LoadSceneMode { Single, Additive };

/// Loads assets/Scenes/<key>.yaml, a template whose children become the roots of the scene. It happens at the start of
/// a later frame; who asks meanwhile waits for its turn. Single replaces every loaded scene: the old ones are gone
/// before anything of the new one is created. A file that can't be read fails the task and changes nothing.
Task<Ref<Scene>> LoadScene(std::string key, LoadSceneMode mode = LoadSceneMode::Single);

/// Destroys it completely, at the start of a later frame. Its objects that stay across scenes are no longer in it.
Task<> UnloadScene(Ref<Scene> scene);

}
