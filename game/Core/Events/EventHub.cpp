/*
 * Makes EventHub a data asset based on ScriptableObjectSubsystem.
 */
#include "game/Core/Events/EventHub.h"

namespace tindlewick::events {

DATA_ASSET(EventHub, ScriptableObjectSubsystem)

}
