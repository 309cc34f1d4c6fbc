/*
 * Registers Commander as a component; its accessors are inline in the header.
 */
#include "game/Gameplay/Entities/Commander.h"

namespace tindlewick::entities {

COMPONENT(Commander, Component)

}
