#include "game/Start/Contexts.h"

namespace tindlewick::contexts {

COMPONENT(ProjectContext, ScriptableObjectSubsystemContext)

}
