/*
 * Registers the Ghost component with the engine, and nothing more.
 */
#include "game/Gameplay/Entities/Ghost.h"

namespace tindlewick::entities {

COMPONENT(Ghost, Component)

}
