#pragma once

#include "engine/scene/Subsystem.h"

namespace tindlewick::contexts {

/// Drives the services that live through the whole run.
class ProjectContext : public ScriptableObjectSubsystemContext {};

}
